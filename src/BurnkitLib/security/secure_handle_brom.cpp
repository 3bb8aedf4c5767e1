#include "BurnkitLib/security/secure_handle_brom.h"

#include <array>

#include "BurnkitLib/bootrom/brom_stages.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/target_settings.h"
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

// Tells the log how a command went, and makes `code` of its failure.
STATUS_E Outcome(const char* command, STATUS_E result, STATUS_E code,
                 std::source_location where = std::source_location::current()) {
  if (result == S_DONE) {
    FuncTrace(TraceKind::kDebug, where).Print("%s Pass!", command);
  } else {
    FuncTrace(TraceKind::kError, where).Print("%s fail! Err(%d)", command, result);
  }
  return MapFailure(result, code);
}

template <class Arg>
SLAChallenge ChallengeOf(const Arg& arg) {
  return {arg.m_cb_sla_challenge, arg.m_cb_sla_challenge_arg, arg.m_cb_sla_challenge_end,
          arg.m_cb_sla_challenge_end_arg};
}

}  // namespace

STATUS_E SECURE_HANDLE_BROM::ReadSecConfig() {
  const STATUS_E result = m_sla.BromCmd_GetSecConf(&m_sec_config);
  if (result != S_DONE) return MapFailure(result, S_SECURITY_GET_SEC_CONFIG_FAIL);
  FuncTrace().Print("sec_config = 0x%08X", m_sec_config);
  FuncTrace().Print(m_sec_config & kSecured ? "Secure BB Chip!!" : "Non-secure BB Chip.");
  return S_DONE;
}

// Chips that want no certificate are connected to with an empty handle, or with none.
STATUS_E SECURE_HANDLE_BROM::SendCertificate(const SCERT_HANDLE* certificate) {
  if (!certificate) return S_DONE;
  const rwlock_read_sentry lock(certificate->m_rwlock);
  if (certificate->IsReady(nullptr, false) != S_DONE) return S_DONE;
  certificate->Dump();
  return Outcome("Send CERT file", m_sla.BromCmd_SendCERT(certificate->m_flu.buffer()),
                 S_SECURITY_SEND_CERT_FAIL);
}

STATUS_E SECURE_HANDLE_BROM::Authenticate(const AUTH_HANDLE* auth, const SLAChallenge& challenge) {
  if (!auth) {
    FuncTrace(TraceKind::kError).Print("AUTH_HANDLE is NULL!");
    return S_AUTH_HANDLE_IS_NOT_READY;
  }
  STATUS_E result = S_DONE;
  {
    const rwlock_read_sentry lock(auth->m_rwlock);
    if (auth->IsReady(nullptr, false) != S_DONE) {
      FuncTrace(TraceKind::kError)
          .Print("AUTH_HANDLE(%p) is not ready! Path: %s", auth, auth->m_flu.filepath().c_str());
      return S_AUTH_HANDLE_IS_NOT_READY;
    }
    auth->Dump();
    result = Outcome("Send AUTH file", m_sla.BromCmd_SendAUTH(auth->m_flu.buffer()),
                     S_SECURITY_SEND_AUTH_FAIL);
  }
  // The file alone may have been enough.
  if (result == S_DONE) result = ReadSecConfig();
  if (result != S_DONE || !(m_sec_config & kWantsChallenge)) return result;
  return Outcome("SLA Challenge procedure", m_sla.SerialLinkAuthentication(challenge),
                 S_SECURITY_SLA_FAIL);
}

STATUS_E SECURE_HANDLE_BROM::JumpToBootLoader() {
  FuncTrace().Print("Start to Jump to BL !");
  const STATUS_E result = m_brom.BRom_JumpBLCmd();
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("Jump to BL Failed !");
  return MapFailure(result, S_BROM_CMD_JUMP_BL_FAIL);
}

STATUS_E SECURE_HANDLE_BROM::PrepareJump(BOOT_RESULT* result) {
  if (!m_verified_jump) {
    return Outcome("SetReg_Remap()", m_brom.SetReg_Remap(), S_BROM_SET_REMAP_REG_FAIL);
  }
  return Outcome("BRom_GetFWVer()", m_brom.BRom_GetFWVer(result->m_fw_ver, &result->m_fw_ver_len),
                 S_BROM_GET_FW_VER_FAIL);
}

STATUS_E SECURE_HANDLE_BROM::onDAWillBeDownloaded(bool from_boot_loader,
                                                  const BOOT_BURNKIT_ARG& arg,
                                                  BOOT_RESULT* result) {
  Steps steps;
  if (!from_boot_loader) {
    for (int i = 0; i < 2; ++i) {
      std::array<uint8_t, 64> me{};  // some chips have none
      m_sla.BromCmd_GetME(me);
      ByteReader id(me);
      FuncTrace().Print("ME_ID = 0x%08X, 0x%08X, 0x%08X, 0x%08X", id.U32(0), id.U32(4), id.U32(8),
                        id.U32(12));
    }
    steps.Do(1, [&] { return ReadSecConfig(); });
    steps.Do(2, [&] { return SendCertificate(arg.m_scert_handle); });
  }
  steps.Do(3, [&] { return ReadSecConfig(); });
  if (!steps.ok()) return steps.result();

  m_brom.BRom_GetVer(&result->m_brom_ver);
  m_brom.BRom_GetBootLoaderVer(&result->m_bloader_ver);
  if (!from_boot_loader) {
    if (result->m_brom_ver > BRom_Base::kNewestVersion) {
      FuncTrace(TraceKind::kError)
          .Print("Unsupported BootROM version! m_brom_ver(0x%02X).", result->m_brom_ver);
      return S_UNSUPPORTED_VER_OF_BOOT_ROM;
    }
    if (m_sec_config & (kWantsChallenge | kWantsAuthFile)) {
      steps.Do(4, [&] { return Authenticate(arg.m_auth_handle, ChallengeOf(arg)); });
    }
  }
  if (debugconf::instance().get_bool("sectest.jumpbl", false)) {
    steps.Do(5, [&] { return JumpToBootLoader(); });
  }
  if (steps.ok() && arg.m_usb_cable != 0) {
    FuncTrace().Print(from_boot_loader ? "BOOTLOADER USB DL!!" : "BOOTROM USB DL!!");
    m_verified_jump = !from_boot_loader && arg.m_da_handle->m_is_new_da_magic;
  }
  if (!from_boot_loader) steps.Do(6, [&] { return PrepareJump(result); });
  return steps.result();
}

STATUS_E SECURE_HANDLE_BROM::onDADownloaded(const DALoadRegion& region, const DAEntry& entry,
                                            BOOT_RESULT* result) {
  if (!m_verified_jump) {
    return Outcome("BRom_JumpDACmd()",
                   m_brom.BRom_JumpDACmd(region.m_start_addr, /*waits_for_ack=*/true),
                   S_BROM_CMD_JUMP_DA_FAIL);
  }
  return Outcome(
      "BRom_JumpAndVerify4EndUser()",
      m_brom.BRom_JumpAndVerify4EndUser(region.m_start_addr, entry, &result->m_brom_error_code),
      S_SECURITY_DAA_FAIL);
}

STATUS_E SECURE_HANDLE_BROM::onVelkModeWillBeEntered(const BOOT_ARG& arg, bool* reboots) {
  *reboots = false;
  Steps steps;
  steps.Do(1, [&] { return ReadSecConfig(); });
  const bool was_secured = m_sec_config & kSecured;
  if (IsLoaded(arg.m_scert_handle)) {
    steps.Do(2, [&] { return SendCertificate(arg.m_scert_handle); });
    steps.Do(3, [&] { return ReadSecConfig(); });
    *reboots = steps.ok() && was_secured && !(m_sec_config & kSecured);
  }
  if (m_sec_config & kWantsChallenge) {
    steps.Do(4, [&] { return Authenticate(arg.m_auth_handle, ChallengeOf(arg)); });
  }
  return steps.result();
}

STATUS_E SECURE_HANDLE_BROM::SendSCERT(const BOOT_SCERT_ARG& arg) {
  if (!TargetSettings::Current()->software_reset_key.Need()) return S_UNSUPPORTED_OPERATION;
  Steps steps;
  steps.Fail(RunComInitStage(arg.m_cb_com_init_stage, arg.m_cb_com_init_stage_arg, m_brom));
  steps.Do(1, [&] {
    return Outcome("Disable watchdog timer", m_brom.SetReg_DisableWatchDogTimer(),
                   S_BROM_SET_WATCHDOG_FAIL);
  });
  steps.Do(2, [&] { return ReadSecConfig(); });
  if (IsLoaded(arg.m_scert_handle)) {
    steps.Do(3, [&] { return SendCertificate(arg.m_scert_handle); });
    steps.Do(4, [&] { return ReadSecConfig(); });
  }
  uint8_t version = 0;
  steps.Do(5, [&] {
    return Outcome("Get BROM secured version", m_brom.BRom_GetVer(&version), S_BROM_SEC_VER_FAIL);
  });
  if (steps.ok() && version > BRom_Base::kNewestVersion) {
    FuncTrace(TraceKind::kError)
        .Print("Unsupported BootROM version! BROM version(0x%02X). ", version);
    return S_UNSUPPORTED_VER_OF_BOOT_ROM;
  }
  steps.Do(
      6, [&] { return RunBromStage(arg.m_cb_in_brom_stage, arg.m_cb_in_brom_stage_arg, m_brom); });
  steps.Do(7, [&] {
    return Outcome("Enable watchdog timer", m_brom.SetReg_EnableWatchDogTimer(),
                   S_BROM_SET_WATCHDOG_FAIL);
  });
  return steps.result();
}

}  // namespace burnkit
