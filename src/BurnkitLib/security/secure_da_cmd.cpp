#include "BurnkitLib/security/secure_da_cmd.h"

#include "BurnkitLib/agent/exchange.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr uint32_t kUpdateTime = 200000;

}  // namespace

STATUS_E SECURE_DA_Cmd::CMD_Secure_USB_ReCheck() {
  constexpr STATUS_E kNoKey = S_SECURITY_SECURE_USB_DL_IMAGE_PUBLIC_N_KEY_READ_FAIL;
  Exchange x(m_da);
  x.Write8(S_SECURITY_SECURE_USB_DL_CHECK_TARGET_STATUS_FAIL, 0xB4);
  x.Write32(S_SECURITY_SECURE_USB_DL_SEND_CHIP_STATUS_FAIL, m_sec_config);
  const STATUS_E status =
      static_cast<STATUS_E>(x.Read32(S_SECURITY_SECURE_USB_DL_CHECK_TARGET_STATUS_FAIL));
  FuncTrace().Print("S-USBDL Status (%d)", status);
  m_bSecureUSBDL = status == S_SECURITY_SECURE_USB_DL_ENABLED;
  if (m_bSecureUSBDL || status == S_SECURITY_SECURE_USB_DL_DISABLED) {
    uint8_t modulus[256], exponent[5], project_id[16];
    x.Read(kNoKey, modulus, sizeof(modulus));
    x.Read(S_SECURITY_SECURE_USB_DL_IMAGE_PUBLIC_E_KEY_READ_FAIL, exponent, sizeof(exponent));
    x.Read(S_SECURITY_SECURE_USB_DL_FAIL, project_id, sizeof(project_id));
  }
  return x.result();
}

STATUS_E SECURE_DA_Cmd::CMD_Secure_USB_UpdateROMInfo() {
  constexpr STATUS_E kFailed = S_SECURITY_SECURE_USB_DL_ROM_INFO_UPDATE_REQUEST_FAIL;
  Exchange x(m_da);
  x.Write8(kFailed, 0xBB);
  x.Ack(kFailed, kFailed, kUpdateTime);
  x.Ack(kFailed, kFailed, kUpdateTime);
  x.Do(kFailed, [&] { return CMD_Secure_USB_ReCheck(); });
  return x.result();
}

STATUS_E SECURE_DA_Cmd::CMD_Secure_CheckCustName(std::string* customer_name) {
  uint8_t name[32] = {};
  Exchange x(m_da);
  x.Write8(S_BK_DA_NO_RESPONSE, 0xBC);
  x.Read(S_BK_DA_NO_RESPONSE, name, sizeof(name));
  *customer_name = ByteReader(name).Text(0, sizeof(name));
  FuncTrace().Print("ROM's cust name = %s", customer_name->c_str());
  return x.result();
}

}  // namespace burnkit
