// A sequence of accesses to a target's registers, one word each.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/host/steps.h"

namespace burnkit {

// The first failure is the result, as the command gave it. After it nothing is sent, and every
// register reads as 0.
class BRomRegisters : public Steps {
 public:
  explicit BRomRegisters(BRom_Base& brom, uint32_t base = 0) : m_brom(brom), m_base(base) {}

  uint16_t Read16(uint32_t offset) {
    uint16_t value = 0;
    if (ok()) Fail(m_brom.BRom_ReadCmd16(m_base + offset, {&value, 1}));
    return ok() ? value : 0;
  }
  uint32_t Read32(uint32_t offset) {
    uint32_t value = 0;
    if (ok()) Fail(m_brom.BRom_ReadCmd32(m_base + offset, {&value, 1}));
    return ok() ? value : 0;
  }
  void Write16(uint32_t offset, uint16_t value) {
    if (ok()) Fail(m_brom.BRom_WriteCmd16(m_base + offset, {&value, 1}));
  }
  void Write32(uint32_t offset, uint32_t value) {
    if (ok()) Fail(m_brom.BRom_WriteCmd32(m_base + offset, {&value, 1}));
  }
  // Clears the bits of `mask`, and sets those of `value`.
  void Update32(uint32_t offset, uint32_t mask, uint32_t value) {
    Write32(offset, (Read32(offset) & ~mask) | value);
  }

 private:
  BRom_Base& m_brom;
  const uint32_t m_base;
};

}  // namespace burnkit
