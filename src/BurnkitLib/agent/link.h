// The commands that change the link to the agent. Results are those of the agent's commands
// (commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "burnkit/link.h"

namespace burnkit {

// Once the port has been switched, both sides stay at the new speed, proven or not.
STATUS_E CMD_ChangeUartSpeed(DA_cmd& da, const Burnkit_ChangeBaudrate_Arg& arg);
inline STATUS_E CMD_RelayDA() { return S_DA_UNSUPPORTED_BBCHIP; }

// After either the agent listens on another port. Their results have names.
STATUS_E CMD_SetupUSB(DA_cmd& da, bool high_speed);
STATUS_E CMD_SetupUSBCOMPort(DA_cmd& da, const USB_Setup_Info& info);

STATUS_E CMD_EnableWatchDog(DA_cmd& da, uint16_t timeout_ms, uint32_t flags);

}  // namespace burnkit
