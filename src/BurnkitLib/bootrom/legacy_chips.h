// The five oldest chips, whose boot ROMs leave power, clocks and charging to the host.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// Null for any other chip.
std::unique_ptr<BRom_Base> CreateLegacyChip(const BBChipID& chip, const BRomSettings& settings);

}  // namespace burnkit
