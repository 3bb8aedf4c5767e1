// The agent's commands, apart from those that write images (storage/image_download.h).
//
// Results: S_DONE, S_STOP, the agent's own status, or the number of the step that failed, which the
// caller turns into the code of its operation (MapStepResult).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/images/rom_id.h"
#include "burnkit/brom.h"
#include "burnkit/download.h"

namespace burnkit {

// Neither form can be stopped. The one without a status is for agents that ask for none.
STATUS_E CMD_Finish(DA_cmd& da, uint32_t device_status);  // a DADeviceStatus
STATUS_E CMD_Finish(DA_cmd& da);

// Finishes such an agent on every way out of a scope. When that fails, a `result` of S_DONE becomes
// S_BK_FINISH_CMD_FAIL.
class DA_FinishCmd_Sentry {
 public:
  DA_FinishCmd_Sentry(DA_cmd& da, STATUS_E* result) : m_da(da), m_result(*result) {}
  ~DA_FinishCmd_Sentry();
  DA_FinishCmd_Sentry(const DA_FinishCmd_Sentry&) = delete;

  void Dismiss() { m_enabled = false; }

 private:
  DA_cmd& m_da;
  STATUS_E& m_result;
  bool m_enabled = true;
};

STATUS_E CMD_GetDSPCode(DA_cmd& da, uint16_t* dsp_ver);
// Completes the chip's identity with what the agent says.
STATUS_E UpdateDSPVersion(DA_cmd& da, BBChipID* chip);
// Tells the agent that the layout carries no security information of its own.
STATUS_E CMD_CheckSecInfo(DA_cmd& da, const ROM_ID_Class& rom_id);
// Traces which blocks of a NAND stand in for bad ones.
STATUS_E CMD_ReadBMT(DA_cmd& da, const DA_REPORT& report);
// The same where a failure is only worth a warning.
void TraceBMT(DA_cmd& da, const DA_REPORT& report);
// Before data commands, for the agents that want it (DA_cmd::m_send_phone_info).
STATUS_E SendPhoneInfo(DA_cmd& da);

STATUS_E CMD_CheckUSBStatus(DA_cmd& da, uint32_t* usb_speed);  // USB_FULL_SPEED, ...

STATUS_E CMD_SDMMC_SwitchPartition(DA_cmd& da, uint32_t part);  // EMMC_PART_...

// Erases a stretch of the storage. `report` is all zero when the agent has nothing to count.
STATUS_E CMD_FormatFlash(DA_cmd& da, const Burnkit_Format_Arg& arg,
                         FormatStatisticsReport_T* report);

}  // namespace burnkit
