// A DRAM that is a chip of its own has no flash to be known by. Either a preloader has one record
// for such DRAMs, or a first that brings any of them up far enough to name its maker.
#pragma once

#include "BurnkitLib/emi/emi_setting.h"

namespace burnkit {

// Of a record's m_type.
inline bool IsDiscrete(uint32_t type) { return (type & 0xFF00) == 0; }

// Places the record as the agent of the preloader's version wants it. `length`, when given, learns
// how long that is.
STATUS_E DiscreteEMISetting(const EMIBloaderInfo& info, EMI_SETTINGS record, DRAM_SETTING* setting,
                            uint32_t* length = nullptr);

// Makes `emi` of the kind kComboDiscrete, and places the first record of the list.
STATUS_E ComboDiscreteEMISetting(EMISetting& emi, std::vector<EMI_SETTINGS> list,
                                 DRAM_SETTING* setting);

// When no record of versions 12 and 13 is for the target's package.
STATUS_E TryDiscreteEMISetting(EMISetting& emi, DRAM_SETTING* setting);

}  // namespace burnkit
