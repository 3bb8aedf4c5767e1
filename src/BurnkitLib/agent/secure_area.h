// What the agent rewrites in a flash on its own: the authentication codes of the downloaded code,
// and the configuration word. Results are those of the agent's commands (commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "burnkit/queries.h"

namespace burnkit {

STATUS_E CMD_PostProcess(DA_cmd& da, const Burnkit_PostProcess_Arg& arg);
STATUS_E CMD_UpdateBurnkitCfg(DA_cmd& da, uint32_t bit_ctrl);

}  // namespace burnkit
