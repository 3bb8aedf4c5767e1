#include "BurnkitLib/security/secure_handle_brom.h"

#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/da_entry.h"
#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/images/security_files.h"

namespace burnkit {
namespace {

// Bits of a chip's security word.
constexpr uint32_t kSecured = 1;
constexpr uint32_t kWantsChallenge = 2;
constexpr uint32_t kWantsAuthFile = 4;

bool IsLoaded(const SCERT_HANDLE* certificate) {
  if (!certificate) return false;
  const rwlock_read_sentry lock(certificate->m_rwlock);
  return certificate->IsReady(nullptr, false) == S_DONE;
}

}  // namespace

STATUS_E SECURE_HANDLE_BROM::ReadSecConfig() {
  const STATUS_E result = m_sla.BromCmd_GetSecConf(&m_brom.m_sec_config);
  FuncTrace().Print("sec_config = 0x%08X", m_brom.m_sec_config);
  return MapFailure(result, S_SECURITY_GET_SEC_CONFIG_FAIL);
}

// Chips that want no certificate are connected to with an empty handle, or with none.
STATUS_E SECURE_HANDLE_BROM::SendCertificate(const SCERT_HANDLE* certificate) {
  if (!IsLoaded(certificate)) return S_DONE;
  const rwlock_read_sentry lock(certificate->m_rwlock);
  return MapFailure(m_sla.BromCmd_SendCERT(certificate->m_flu.buffer()), S_SECURITY_SEND_CERT_FAIL);
}

STATUS_E SECURE_HANDLE_BROM::Authenticate(const AUTH_HANDLE* auth, const SLAChallenge& challenge) {
  if (!auth) return S_AUTH_HANDLE_IS_NOT_READY;
  {
    const rwlock_read_sentry lock(auth->m_rwlock);
    if (auth->IsReady(nullptr, false) != S_DONE) return S_AUTH_HANDLE_IS_NOT_READY;
    const STATUS_E result = m_sla.BromCmd_SendAUTH(auth->m_flu.buffer());
    if (result != S_DONE) return MapFailure(result, S_SECURITY_SEND_AUTH_FAIL);
  }
  // The file alone may have been enough.
  const STATUS_E result = ReadSecConfig();
  if (result != S_DONE || !(m_brom.m_sec_config & kWantsChallenge)) return result;
  return MapFailure(m_sla.SerialLinkAuthentication(challenge), S_SECURITY_SLA_FAIL);
}

STATUS_E SECURE_HANDLE_BROM::PrepareJump(BOOT_RESULT* result) {
  if (!m_verified_jump) return MapFailure(m_brom.SetReg_Remap(), S_BROM_SET_REMAP_REG_FAIL);
  return MapFailure(m_brom.BRom_GetFWVer(result->m_fw_ver, &result->m_fw_ver_len),
                    S_BROM_GET_FW_VER_FAIL);
}

STATUS_E SECURE_HANDLE_BROM::onDAWillBeDownloaded(bool from_boot_loader,
                                                  const BOOT_BURNKIT_ARG& arg,
                                                  BOOT_RESULT* result) {
  Steps steps;
  if (!from_boot_loader) {
    std::array<uint8_t, 64> me{};  // some chips have none
    for (int i = 0; i < 2; ++i) m_sla.BromCmd_GetME(me);
    VelkTrace().Print("ME_ID:\n%s", VelkTrace::HexDump(me.data(), 16).c_str());
    steps.Do(1, [&] { return ReadSecConfig(); });
    steps.Do(2, [&] { return SendCertificate(arg.m_scert_handle); });
  }
  steps.Do(3, [&] { return ReadSecConfig(); });
  if (!steps.ok()) return steps.result();

  m_brom.BRom_GetVer(&result->m_brom_ver);
  m_brom.BRom_GetBootLoaderVer(&result->m_bloader_ver);
  if (!from_boot_loader) {
    if (result->m_brom_ver > BRom_Base::kNewestVersion) return S_UNSUPPORTED_VER_OF_BOOT_ROM;
    if (m_brom.m_sec_config & (kWantsChallenge | kWantsAuthFile)) {
      const SLAChallenge challenge{arg.m_cb_sla_challenge, arg.m_cb_sla_challenge_arg,
                                   arg.m_cb_sla_challenge_end, arg.m_cb_sla_challenge_end_arg};
      steps.Do(4, [&] { return Authenticate(arg.m_auth_handle, challenge); });
    }
  }
  if (debugconf::instance().get_bool("sectest.jumpbl", false)) {
    steps.Do(5, [&] { return MapFailure(m_brom.BRom_JumpBLCmd(), S_BROM_CMD_JUMP_BL_FAIL); });
  }
  if (!from_boot_loader) {
    m_verified_jump = arg.m_usb_cable != 0 && arg.m_da_handle->m_is_new_da_magic;
    steps.Do(6, [&] { return PrepareJump(result); });
  }
  return steps.result();
}

STATUS_E SECURE_HANDLE_BROM::onVelkModeWillBeEntered(const BOOT_ARG& arg, bool* reboots) {
  *reboots = false;
  Steps steps;
  steps.Do(1, [&] { return ReadSecConfig(); });
  const bool was_secured = m_brom.m_sec_config & kSecured;
  if (IsLoaded(arg.m_scert_handle)) {
    steps.Do(2, [&] { return SendCertificate(arg.m_scert_handle); });
    steps.Do(3, [&] { return ReadSecConfig(); });
    *reboots = was_secured && !(m_brom.m_sec_config & kSecured);
  }
  if (steps.ok() && (m_brom.m_sec_config & kWantsChallenge)) {
    const SLAChallenge challenge{arg.m_cb_sla_challenge, arg.m_cb_sla_challenge_arg,
                                 arg.m_cb_sla_challenge_end, arg.m_cb_sla_challenge_end_arg};
    steps.Do(4, [&] { return Authenticate(arg.m_auth_handle, challenge); });
  }
  return steps.result();
}

STATUS_E SECURE_HANDLE_BROM::onDADownloaded(const DALoadRegion& region, const DAEntry& entry,
                                            BOOT_RESULT* result) {
  if (!m_verified_jump) {
    return MapFailure(m_brom.BRom_JumpDACmd(region.m_start_addr), S_BROM_CMD_JUMP_DA_FAIL);
  }
  return MapFailure(
      m_brom.BRom_JumpAndVerify4EndUser(region.m_start_addr, entry, &result->m_brom_error_code),
      S_SECURITY_DAA_FAIL);
}

}  // namespace burnkit
