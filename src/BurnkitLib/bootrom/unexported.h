// What the library knows and doesn't export.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// The counterpart of InitPMIC.
STATUS_E DeInitPMIC(BRom_Base& brom);
// Charging by the I2C controller's registers; pmic.h has the other ways.
STATUS_E pmic_fc_rw(BRom_Base& brom, uint32_t mode);

// Tests of the buses of a QX2670 in an FPGA. 1 for a register that holds something else.
STATUS_E fpga_i2c(BRom_Base& brom);
STATUS_E fpga_pwr(BRom_Base& brom);
STATUS_E fpga_pwr_i2c(BRom_Base& brom);

}  // namespace burnkit
