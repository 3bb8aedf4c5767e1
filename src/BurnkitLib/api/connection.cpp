// A connection's end, and what can be asked of it meanwhile.
#include <utility>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/storage/storage_checks.h"
#include "CommonUtility/stop_word.h"

using namespace burnkit;

namespace {

STATUS_E Disconnect(const Checkpoint& checkpoint, BURNKIT_API_HANDLE** p_ft_handle, bool finishes) {
  const FuncTrace error(TraceKind::kError, checkpoint.where);
  if (!p_ft_handle || !*p_ft_handle) {
    error.Print(p_ft_handle ? "invalid arguments! *p_ft_handle is NULL"
                            : "invalid arguments! p_ft_handle is NULL");
    TraceErrorCheckpoint(checkpoint.number, S_INVALID_ARGUMENTS, checkpoint.where);
    return S_INVALID_ARGUMENTS;  // outside Export: callers ask later why there is no connection
  }
  return Export(checkpoint, [&]() -> STATUS_E {
    const std::unique_ptr<BURNKIT_API_HANDLE> ft(std::exchange(*p_ft_handle, nullptr));
    const mutex_sentry lock(ft->m_mutex, checkpoint.where);  // calls of other threads end first
    // The first byte of the finish command would have a boot ROM wait for code.
    if (finishes && !ft->m_brom && !ft->m_bDisableFinishCMD &&
        CMD_Finish(ft->m_da_cmd, DISCONNECT_USB_AND_RELEASE_POWERKEY) != S_DONE) {
      error.Print("(%p): da_cmd.CMD_Finish(): fail!", ft.get());
    }
    FuncTrace(TraceKind::kDebug, checkpoint.where).Print("successfully done.");
    return S_DONE;  // also when the target has gone
  });
}

}  // namespace

STATUS_E Burnkit_Disconnect(BURNKIT_API_HANDLE** p_ft_handle) {
  return Disconnect(108, p_ft_handle, true);
}

STATUS_E Burnkit_Disconnect_BROM(BURNKIT_API_HANDLE** p_ft_handle) {
  return Disconnect(109, p_ft_handle, false);
}

STATUS_E Burnkit_CloseComport(BURNKIT_API_HANDLE* ft_handle) {
  return ExportOn(0, ft_handle, [](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    ft.m_com->Close();
    return S_DONE;
  });
}

STATUS_E Burnkit_SetDAReport(BURNKIT_API_HANDLE** p_ft_handle, const DA_REPORT* report) {
  if (!p_ft_handle || !*p_ft_handle || !report) return S_INVALID_ARGUMENTS;
  BURNKIT_API_HANDLE& ft = **p_ft_handle;
  ft.m_da_report = *report;
  ft.m_target_storage_type = GetTargetStorageType(ft.m_local_storage_type, *report);
  return S_DONE;
}

STATUS_E Burnkit_GetDAReport(BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* report) {
  if (!p_ft_handle || !*p_ft_handle || !report) return S_INVALID_ARGUMENTS;
  *report = (*p_ft_handle)->m_da_report;
  return S_DONE;
}

int Burnkit_IsToStop(BURNKIT_API_HANDLE* ft_handle) {
  return ft_handle && HoldsStop(ft_handle->m_p_stopflag);
}

const BOOT_RESULT* Burnkit_GetBootResult(BURNKIT_API_HANDLE* ft_handle) {
  return ft_handle ? &ft_handle->m_boot_result : nullptr;
}

STATUS_E Burnkit_IsConnectWithBootRom(BURNKIT_API_HANDLE* ft_handle, int* result) {
  return ExportOn(105, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!result) return S_INVALID_ARGUMENTS;
    *result = ft.m_is_connect_with_bootrom;
    FuncTrace(TraceKind::kError).Print("is_connect_with_bootrom(%s).", *result ? "true" : "false");
    return S_DONE;
  });
}

STATUS_E Burnkit_GetSupportModem(BURNKIT_API_HANDLE* ft_handle, uint32_t* modem_type) {
  if (!ft_handle || !modem_type) return S_INVALID_ARGUMENTS;
  *modem_type = ft_handle->m_modem_type;
  return S_DONE;
}

STATUS_E Burnkit_CheckUSBStatus(BURNKIT_API_HANDLE* ft_handle, const USB_STATUS_ARG* p_arg,
                                uint32_t* p_usb_speed) {
  return ExportOn(114, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_usb_speed) return S_INVALID_ARGUMENTS;
    const STATUS_E result = CMD_CheckUSBStatus(ft.m_da_cmd, p_usb_speed);
    if (result == S_DONE && p_arg && p_arg->m_cb_usb_status) {
      p_arg->m_cb_usb_status(p_arg->m_cb_usb_status_arg, USBSpeedStatusToString(*p_usb_speed));
    }
    return result;
  });
}

STATUS_E Burnkit_GetLastErrorMessage(BURNKIT_API_HANDLE*, char* buffer) {
  if (!buffer) return S_INVALID_ARGUMENTS;
  return WithoutExceptions([&]() -> STATUS_E {
    CopyText(GetLastErrorMessage(), buffer, 512);
    return S_DONE;
  });
}
