// Engineers may let one chip pass for another, by their debug settings:
//
//   ChipRemap.items_num = 1
//   ChipRemap.items[0] = 0x2690,0x8A00,0xCA00,0x0000,0x2690,0x8A00,0xCB00,0x0001,0
//
// gives hardware code, sub-code, hardware and software version before and after; 1 at the end
// takes any chip.
#pragma once

#include <array>
#include <vector>

#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/host/debugconf.h"

namespace burnkit {

class ChipRemap {
 public:
  explicit ChipRemap(const debugconf& settings);
  static const ChipRemap& Instance();

  // Changes the chip as the first item says that fits it. False when none does.
  bool lookup(BBChipID* chip) const;

 private:
  using Identity = std::array<uint16_t, 4>;
  struct Item {
    Identity from, to;
    bool match_any;
  };
  std::vector<Item> m_items;
};

}  // namespace burnkit
