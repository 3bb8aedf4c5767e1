// The 16-bit registers of a power-management chip, through the boot ROM's wrapper for it.
#pragma once

#include <optional>

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// Results are those of BRom_Base, which must outlive it.
class BRom_PWR {
 public:
  static constexpr uint32_t kUsualConfig = 0x80000000;

  explicit BRom_PWR(BRom_Base& brom) : m_brom(brom) {}

  STATUS_E init(uint32_t config = kUsualConfig, uint32_t timeout = 0);
  STATUS_E deinit();
  STATUS_E write16(uint16_t address, uint16_t data);
  STATUS_E read16(uint16_t address, uint16_t* data);

 private:
  BRom_Base& m_brom;
};

// Nothing when the chip's boot ROM has no such commands. 1 is the only version.
std::optional<BRom_PWR> CreateBRomPWR(BRom_Base& brom, uint32_t version = 1);

}  // namespace burnkit
