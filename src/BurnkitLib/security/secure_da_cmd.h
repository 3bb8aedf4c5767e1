// The agent's commands for targets that check who may write to them.
#pragma once

#include <array>
#include <memory>
#include <string>

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/images/layout.h"
#include "BurnkitLib/security/image_authentication.h"

namespace burnkit {

// Results are those of the agent's commands (agent/commands.h).
class SECURE_DA_Cmd {
 public:
  explicit SECURE_DA_Cmd(DA_cmd& da) : m_da(da) {}

  // Asks whether the agent checks images, too, and learns its key and its project.
  STATUS_E CMD_Secure_USB_ReCheck();
  // Lets the agent note what was written, and asks again.
  STATUS_E CMD_Secure_USB_UpdateROMInfo();
  // The customer that the target belongs to; empty for none.
  STATUS_E CMD_Secure_CheckCustName(std::string* customer_name);
  STATUS_E CMD_Secure_USB_GetBLSecVersion(uint32_t* version);
  // Lets an agent that checks images keep what it has learnt of them.
  STATUS_E CMD_Secure_USB_Write();

  // For such an agent the boot loader must be of its project, and no older than the one it has.
  STATUS_E Secure_USB_CheckPL(const Layout& layout);
  // One image that is deciphered already. A signed one must hold before host and agent, and is its
  // bare content from then on. The first is for agents that check images, and say which; the second
  // for the others.
  STATUS_E Secure_USB_Main(RomFile* rom, bool was_encrypted);
  STATUS_E Secure_USB_Sub(RomFile* rom, bool was_encrypted);

  bool IsSecureUSBDL() const { return m_status == S_SECURITY_SECURE_USB_DL_ENABLED; }

  uint32_t m_sec_config = 0;  // the security word that the boot ROM gave
  std::unique_ptr<Auth_Wrapper> m_auth = MakeAuthWrapper();

 private:
  bool IsStatusKnown() const {
    return IsSecureUSBDL() || m_status == S_SECURITY_SECURE_USB_DL_DISABLED;
  }
  STATUS_E CheckRomInfo(std::span<const uint8_t> record, bool is_written);
  STATUS_E CMD_Secure_CheckBypass(const RomFile& rom, uint32_t* answer);
  STATUS_E Prove(RomFile* rom);
  STATUS_E Secure_USB_ImageInfo_Check(const RomFile& rom, const SecurityInfo& info);

  DA_cmd& m_da;
  STATUS_E m_status = S_SECURITY_SECURE_USB_DL_DISABLED;  // the agent's last word on it
  std::array<uint8_t, 16> m_project_id{};
};

}  // namespace burnkit
