// The registers of the target's bus and of its power-management chip, reached through the agent.
// Results are those of the agent's commands (commands.h). A value is stored as soon as it is read.
#pragma once

#include "BurnkitLib/agent/da_cmd.h"

namespace burnkit {

STATUS_E CMD_WriteReg32(DA_cmd& da, uint32_t address, uint32_t value);
STATUS_E CMD_ReadReg32(DA_cmd& da, uint32_t address, uint32_t* value);

STATUS_E CMD_WritePwr16(DA_cmd& da, uint16_t address, uint16_t value);
STATUS_E CMD_ReadPwr16(DA_cmd& da, uint16_t address, uint16_t* value);
STATUS_E CMD_WritePwr8(DA_cmd& da, uint8_t address, uint8_t value);
STATUS_E CMD_ReadPwr8(DA_cmd& da, uint8_t address, uint8_t* value);

}  // namespace burnkit
