// A chip's I2C buses, through its boot ROM.
#pragma once

#include <memory>
#include <span>

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// One bus. Results are those of BRom_Base, or the codes below. The boot-ROM object must outlive it.
class BRom_I2C {
 public:
  enum Version : uint32_t {
    BRom_I2C_CMDV1 = 1,  // commands of the boot ROM, which knows one bus
    BRom_I2C_CMDV2,      // the same with a channel
    BRom_I2C_RW,         // the controller's registers
  };
  enum Mode : uint32_t { kStandardMode = 0, kHighSpeedMode = 2 };
  static constexpr STATUS_E kTooSlow = 0xA001;
  // Four codes each: no bytes, the interrupts 4 and 2 of the controller, and no end in 200 ms.
  static constexpr STATUS_E kFirstReadError = 0xA002, kFirstWriteError = 0xA006;

  virtual ~BRom_I2C() = default;

  virtual STATUS_E init(uint32_t param) = 0;
  virtual STATUS_E deinit() = 0;
  virtual STATUS_E write8(uint8_t slave, std::span<const uint8_t> data) = 0;
  virtual STATUS_E read8(uint8_t slave, std::span<uint8_t> data) = 0;
  virtual STATUS_E set_speed(uint32_t mode, uint32_t khz) = 0;
};

// Null when the chip has no such bus.
std::unique_ptr<BRom_I2C> CreateBRomI2C(BRom_Base& brom, uint32_t version, uint32_t channel);

}  // namespace burnkit
