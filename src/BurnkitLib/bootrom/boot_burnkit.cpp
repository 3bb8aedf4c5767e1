// The way from a chip's boot ROM to its running download agent.
#include "BurnkitLib/bootrom/brom_qx2550.h"
#include "BurnkitLib/host/com_sentry.h"
#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/stop.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/security/secure_handle_brom.h"

namespace burnkit {

STATUS_E BRom_QX2550::Boot_Burnkit(const BOOT_BURNKIT_ARG& arg, BOOT_RESULT* result) {
  if (!arg.m_da_handle) return S_DA_HANDLE_IS_NOT_READY;
  const DA_HANDLE& agents = *arg.m_da_handle;
  const rwlock_read_sentry lock(agents.m_rwlock);
  const STATUS_E ready = agents.IsReady(nullptr, false);
  if (ready != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("DA_HANDLE is not ready to download! \"%s\"(%d).", StatusToString(ready), ready);
    return S_DA_HANDLE_IS_NOT_READY;
  }
  if (arg.m_cb_com_init_stage &&
      arg.m_cb_com_init_stage(com().hCOM(), arg.m_cb_com_init_stage_arg) != 0) {
    return S_BKHND_CALLBACK_COM_INIT_STAGE_FAIL;
  }

  for (uint32_t retry = 0;; ++retry) {
    const bool from_boot_loader = BRom_GetBootLoaderVer(&result->m_bloader_ver) == S_DONE;
    BRom_PowerKeyLockSentry power_key(*this);
    if (!power_key.locked()) {
      if (retry < m_settings.max_start_cmd_retry_count && !IsStopRequested(m_settings.p_bootstop)) {
        continue;
      }
      return S_BROM_LOCK_POWERKEY_FAIL;
    }
    const STATUS_E started = StartAgent(from_boot_loader, arg, result);
    // The agent goes on holding it.
    if (started == S_DONE) power_key.Dismiss();
    return started;
  }
}

STATUS_E BRom_QX2550::StartAgent(bool from_boot_loader, const BOOT_BURNKIT_ARG& arg,
                                 BOOT_RESULT* result) {
  SECURE_HANDLE_BROM security(*this);
  const STATUS_E status = security.onDAWillBeDownloaded(from_boot_loader, arg, result);
  if (status != S_DONE) return status;
  if (arg.m_cb_in_brom_stage &&
      arg.m_cb_in_brom_stage(this, com().hCOM(), arg.m_cb_in_brom_stage_arg) != 0) {
    return STATUS_CALLBACK_BROM_STAGE_FAIL;
  }

  const auto& die = m_bbchip_id.DigitalDie;
  const DAEntry* const entry = arg.m_da_handle->m_da_entry_set.GetDAEntry(die.hw_code, die.sw_ver);
  if (!entry) return S_UNSUPPORTED_VER_OF_DA;
  DALoadRegion region;
  Steps steps;
  steps.Do(1, [&] { return entry->QueryDALoadRegion(DA_SECTION_DA_INIT, &region); });
  if (steps.ok() && arg.m_cb_download_da_init) {
    arg.m_cb_download_da_init(arg.m_cb_download_da_init_arg);
  }
  steps.Do(2, [&] {
    const STATUS_E sent = BRom_WriteBuf({region.m_start_addr, region.m_buf, region.m_sig_len},
                                        arg.m_cb_download_da, arg.m_cb_download_da_arg);
    return sent == S_BROM_CHKSUM16_MEM_RESULT_DIFF ? sent
                                                   : MapFailure(sent, S_BROM_DOWNLOAD_DA_FAIL);
  });
  steps.Do(3, [&] { return security.onDADownloaded(region, *entry, result); });
  return steps.result();
}

}  // namespace burnkit

STATUS_E Boot_Burnkit(BURNKIT_HCOM hcom, const BOOT_BURNKIT_ARG* arg, BOOT_RESULT* result,
                      int* p_bootstop) {
  using namespace burnkit;
  return Export(400, [&]() -> STATUS_E {
    ClearStop(p_bootstop);
    if (!arg || !result) return S_INVALID_ARGUMENTS;
    const auto com = std::make_shared<com_sentry>(100, 1500);
    if (com->Adopt(hcom, arg->m_baud_rate) != 0) return S_COM_PORT_OPEN_FAIL;
    std::unique_ptr<BRom_Base> brom;
    const STATUS_E found =
        CreateBromObject_Internal("Boot_Burnkit", arg->m_bbchip_type,
                                  BRomSettings::From(*arg, com, p_bootstop), result, &brom);
    return found == S_DONE ? brom->Boot_Burnkit(*arg, result) : found;
  });
}
