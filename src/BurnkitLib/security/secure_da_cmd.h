// The agent's commands for targets that check who may write to them.
#pragma once

#include <string>

#include "BurnkitLib/agent/da_cmd.h"

namespace burnkit {

// Results are those of the agent's commands (agent/commands.h).
class SECURE_DA_Cmd {
 public:
  explicit SECURE_DA_Cmd(DA_cmd& da) : m_da(da) {}

  // Asks whether the agent checks images, too.
  STATUS_E CMD_Secure_USB_ReCheck();
  // Lets the agent note what was written, and asks again.
  STATUS_E CMD_Secure_USB_UpdateROMInfo();
  // The customer that the target belongs to; empty for none.
  STATUS_E CMD_Secure_CheckCustName(std::string* customer_name);

  bool IsSecureUSBDL() const { return m_status == S_SECURITY_SECURE_USB_DL_ENABLED; }

  uint32_t m_sec_config = 0;  // the security word that the boot ROM gave

 private:
  bool IsStatusKnown() const {
    return IsSecureUSBDL() || m_status == S_SECURITY_SECURE_USB_DL_DISABLED;
  }

  DA_cmd& m_da;
  STATUS_E m_status = S_SECURITY_SECURE_USB_DL_DISABLED;  // the agent's last word on it
};

}  // namespace burnkit
