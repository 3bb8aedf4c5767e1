#include "BurnkitLib/security/secure_da_cmd.h"

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/security/auth_wrapper.h"

namespace burnkit {
namespace {

constexpr uint32_t kUpdateTime = 200000;

}  // namespace

STATUS_E SECURE_DA_Cmd::CMD_Secure_USB_ReCheck() {
  FuncTrace().Print("current sec_config (0x%x)", m_sec_config);
  AgentExchange x(m_da);
  x.Write8(S_SECURITY_SECURE_USB_DL_CHECK_TARGET_STATUS_FAIL, DA_SECURE_USB_RECHECK_CMD);
  x.Write32(S_SECURITY_SECURE_USB_DL_SEND_CHIP_STATUS_FAIL, m_sec_config);
  m_status = static_cast<STATUS_E>(x.Read32(S_SECURITY_SECURE_USB_DL_CHECK_TARGET_STATUS_FAIL));
  if (!x.ok()) return x.result();
  FuncTrace().Print("S-USBDL Status (0x%x)", m_status);
  if (!IsStatusKnown()) {
    FuncTrace().Print("Unknown USBDL status");
    return S_DONE;
  }
  FuncTrace().Print(IsSecureUSBDL() ? "S-USBDL enabled" : "S-USBDL disabled");

  uint8_t modulus[256], exponent[5];  // of the key that signed images would be checked with
  x.Read(S_SECURITY_SECURE_USB_DL_IMAGE_PUBLIC_N_KEY_READ_FAIL, modulus, sizeof(modulus));
  x.Read(S_SECURITY_SECURE_USB_DL_IMAGE_PUBLIC_E_KEY_READ_FAIL, exponent, sizeof(exponent));
  if (x.ok() && !Auth_Challenge()) {
    FuncTrace(TraceKind::kError).Print("challenge for authentication.dll failed");
    return S_SECURITY_SECURE_USB_DL_FAIL;
  }
  char project_id[16];
  x.Read(S_SECURITY_SECURE_USB_DL_FAIL, project_id, sizeof(project_id));
  if (x.ok()) FuncTrace().Print("project id '%.16s'", project_id);
  return x.result();
}

STATUS_E SECURE_DA_Cmd::CMD_Secure_USB_UpdateROMInfo() {
  constexpr STATUS_E kFailed = S_SECURITY_SECURE_USB_DL_ROM_INFO_UPDATE_REQUEST_FAIL;
  AgentExchange x(m_da);
  x.Write8(kFailed, DA_SECURE_USB_UPDATE_ROM_INFO_CMD);
  x.Ack(kFailed, kFailed, kUpdateTime);
  x.Ack(kFailed, kFailed, kUpdateTime);
  if (!x.ok()) return x.result();
  const STATUS_E result = CMD_Secure_USB_ReCheck();
  if (result == S_STOP || (result == S_DONE && IsStatusKnown())) return result;
  FuncTrace(TraceKind::kError)
      .Print("Unknown Status (0x%x)!", result == S_DONE ? m_status : result);
  return S_SECURITY_SECURE_USB_DL_DA_RETURN_INVALID_TYPE;
}

STATUS_E SECURE_DA_Cmd::CMD_Secure_CheckCustName(std::string* customer_name) {
  uint8_t name[32] = {};
  AgentExchange x(m_da);
  x.Write8(S_BK_DA_NO_RESPONSE, DA_SECURE_CHECK_CUST_NAME_CMD);
  x.Read(S_BK_DA_NO_RESPONSE, name, sizeof(name));
  *customer_name = ByteReader(name).Text(0, sizeof(name));
  FuncTrace().Print("ROM's cust name = %s", customer_name->c_str());
  return x.result();
}

}  // namespace burnkit
