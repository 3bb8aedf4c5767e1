// What sets one chip's boot ROM apart from the others', as a row of data. A new chip of a known
// kind is one more row.
#pragma once

#include <cstdint>

namespace burnkit {

struct BRomChipRow {
  uint32_t bbchip_type;
  const char* class_name;  // "BRom_QX2690", for traces
  // A few types share a row's chip with others: they keep the type that was detected.
  bool keeps_identified_type;

  uint32_t watchdog;       // its mode register; 0: nothing to do to disarm it
  uint32_t watchdog_mode;  // what disarms it, below the write key
  bool arms_watchdog;      // by the same register, to reset the target into a new boot mode

  // Where the boot mode is kept: in this register, or in a byte of the boot ROM's reserved region
  // when it is 0.
  uint32_t boot_mode_register;
};

// Null for a chip that has no row.
const BRomChipRow* FindBRomChip(uint32_t bbchip_type);

}  // namespace burnkit
