// The way from a chip's boot ROM to its running download agent.
#include "BurnkitLib/bootrom/brom_qx2550.h"
#include "BurnkitLib/bootrom/brom_security.h"
#include "BurnkitLib/bootrom/brom_stages.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/da_handle.h"

namespace burnkit {

STATUS_E BRom_QX2550::Boot_Burnkit(const BOOT_BURNKIT_ARG& arg, BRomSecurity& security,
                                   BOOT_RESULT* result) {
  m_usb_cable = arg.m_usb_cable != 0;
  if (!arg.m_da_handle) {
    FuncTrace(TraceKind::kError).Print("DA_HANDLE is NULL! ");
    return S_DA_HANDLE_IS_NOT_READY;
  }
  const DA_HANDLE& agents = *arg.m_da_handle;
  const rwlock_read_sentry lock(agents.m_rwlock);
  agents.Dump();
  STATUS_E status = agents.IsReady(nullptr, false);
  if (status != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("DA_HANDLE(%p) is not ready to download! \"%s\"(%d).", &agents,
               StatusToString(status), status);
    return S_DA_HANDLE_IS_NOT_READY;
  }
  FuncTrace().Print(m_usb_cable ? "Cable Type - USB" : "Cable Type - UART");
  FuncTrace().Print("SV5 starts...");
  status = RunComInitStage(arg.m_cb_com_init_stage, arg.m_cb_com_init_stage_arg, *this);
  if (status != S_DONE) return status;

  for (uint32_t retry = 1;; ++retry) {
    const bool from_boot_loader = BRom_GetBootLoaderVer(&result->m_bloader_ver) == S_DONE;
    Brom_RGUDump();
    BRom_PowerKeyLockSentry power_key(*this);
    if (power_key.locked()) {
      status = StartAgent(from_boot_loader, arg, security, result);
      if (status == S_DONE) power_key.Dismiss();  // the agent goes on holding it
      return status;
    }
    status = S_BROM_LOCK_POWERKEY_FAIL;
    if (retry > m_settings.max_start_cmd_retry_count || IsToStop()) return status;
    FuncTrace(TraceKind::kWarn).Print("(%u): fail! ret(%d), go to retry ...", retry, status);
  }
}

STATUS_E BRom_QX2550::StartAgent(bool from_boot_loader, const BOOT_BURNKIT_ARG& arg,
                                 BRomSecurity& security, BOOT_RESULT* result) {
  STATUS_E status = security.onDAWillBeDownloaded(from_boot_loader, arg, result);
  if (status != S_DONE) return status;
  status = RunBromStage(arg.m_cb_in_brom_stage, arg.m_cb_in_brom_stage_arg, *this);
  if (status != S_DONE) return status;

  const auto& die = m_bbchip_id.DigitalDie;
  const DAEntry* const entry = arg.m_da_handle->m_da_entry_set.GetDAEntry(die.hw_code, die.sw_ver);
  DALoadRegion region;
  status = entry ? entry->QueryDALoadRegion(DA_SECTION_DA_INIT, &region) : S_UNSUPPORTED_VER_OF_DA;
  if (status != S_DONE) {
    FuncTrace(TraceKind::kError).Print("Query DA region failed!");
    return status;
  }

  const BRomDataBlock block{region.m_start_addr, region.m_buf, region.m_sig_len};
  status = BRom_WriteBuf({&block, 1}, {arg.m_cb_download_da_init, arg.m_cb_download_da_init_arg,
                                       arg.m_cb_download_da, arg.m_cb_download_da_arg});
  if (status == S_BROM_CHKSUM16_MEM_RESULT_DIFF) return status;
  if (status != S_DONE) return MapFailure(status, S_BROM_DOWNLOAD_DA_FAIL);
  FuncTrace().Print("BRom_WriteBuf() Pass!");
  return security.onDADownloaded(region, *entry, result);
}

}  // namespace burnkit
