// The power-management chips of the older targets, and charging one that has no battery.
#pragma once

#include <span>

#include "BurnkitLib/bootrom/brom_i2c.h"

namespace burnkit {

inline constexpr uint8_t kPmicSlave = 0xC0;
inline constexpr STATUS_E kI2CTooLong = 0xA101;  // more than 8 bytes in all

// Writes, then reads.
STATUS_E i2c_read(BRom_I2C& i2c, uint8_t slave, std::span<const uint8_t> written,
                  std::span<uint8_t> read);
// Writes both in one transfer.
STATUS_E i2c_write(BRom_I2C& i2c, uint8_t slave, std::span<const uint8_t> first,
                   std::span<const uint8_t> second);

// Opens the bus of the power-management chip.
STATUS_E InitPMIC(BRom_Base& brom);

enum ChargeMode : uint32_t { kChargeOff, kChargeOn, kChargeWithoutBattery };

// By the way to the charger: I2C commands, the boot ROM's wrapper, and registers of the chip's own.
// S_UNSUPPORTED_OPERATION when the chip hasn't that way; the last can't tell whether there is a
// battery.
STATUS_E pmic_fc_i2c(BRom_Base& brom, uint32_t mode);
STATUS_E pmic_fc_wrap(BRom_Base& brom, uint32_t mode);
STATUS_E pmic_fc_builtin(BRom_Base& brom, uint32_t mode);

}  // namespace burnkit
