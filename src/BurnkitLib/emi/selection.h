// How each family of chips finds its record: the values of EMISetting::select.
#pragma once

#include "BurnkitLib/emi/emi_setting.h"

namespace burnkit {

// By what the flash in the same package says of itself; or a record for a discrete DRAM.
STATUS_E QX2610NandComboEMISetting(EMISetting& emi, DRAM_SETTING* setting);
STATUS_E QX2630ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting);
STATUS_E QX2660ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting);
STATUS_E QX2670ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting);
STATUS_E QX2680ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting);
// By that, and by what the DRAM says.
STATUS_E QX2590ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting);

// These place none.
STATUS_E ByAgent(EMISetting& emi, DRAM_SETTING* setting);
STATUS_E RefuseVersion(EMISetting& emi, DRAM_SETTING* setting);
STATUS_E DummyEMISetting(EMISetting& emi, DRAM_SETTING* setting);

}  // namespace burnkit
