// The agent brings the DRAM up with the records that it is sent, and tells what it has found in
// the report. Results are those of the agent's commands (agent/commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/emi/emi_setting.h"

namespace burnkit {

// While the agent starts, in the way that the setting's kind asks for.
STATUS_E DoEnableDramCmd(DA_cmd& da, EMISetting& emi, DA_REPORT* report);

// Once it takes commands.
STATUS_E CMD_EnableDRAM(DA_cmd& da, const DRAM_SETTING& setting, DA_REPORT* report);

}  // namespace burnkit
