// What the agent is asked and told about its target. Results are those of the agent's commands
// (commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "burnkit/queries.h"

namespace burnkit {

STATUS_E CMD_Read_IMEI_PID_SWV_Info(DA_cmd& da, Burnkit_ProductInfo* info);
STATUS_E CMD_GetProjectId(DA_cmd& da, std::span<char, MAX_ROM_PROJECT_ID_LENGTH> id);
STATUS_E CMD_CheckBatteryInfo(DA_cmd& da, uint32_t* millivolts);

STATUS_E ReadFlashInfo(DA_cmd& da, uint32_t storage_type, Burnkit_FlashStatus_Result* status);
STATUS_E WriteCustFlashInfo(DA_cmd& da, uint32_t storage_type, const Burnkit_CustFlashInfo& info);

STATUS_E CMD_SDMMC_Reset_Disable(DA_cmd& da);

}  // namespace burnkit
