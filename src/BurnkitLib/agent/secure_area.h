// What the agent rewrites in a flash on its own: the authentication codes of the downloaded code,
// the configuration word, and the secure read-only area (SEC_RO). Results are those of the agent's
// commands (commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "burnkit/queries.h"

namespace burnkit {

STATUS_E CMD_PostProcess(DA_cmd& da, const Burnkit_PostProcess_Arg& arg);
STATUS_E CMD_UpdateBurnkitCfg(DA_cmd& da, uint32_t bit_ctrl);

struct SecROInfo {
  uint32_t address = 0, length = 0;
};
STATUS_E CMD_SecRO_GetInfo(DA_cmd& da, SecROInfo* info);
// `length` tells how much of the buffer has been filled. One that is too small gets nothing, and
// the agent takes commands again.
STATUS_E CMD_SecRO_Read(DA_cmd& da, std::span<uint8_t> buffer, uint32_t* length);
STATUS_E CMD_SecRO_Write(DA_cmd& da, std::span<const uint8_t> data);

}  // namespace burnkit
