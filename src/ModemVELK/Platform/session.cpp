// Beginning and ending the use of the modem API.
#include "velk/session.h"

#include <iterator>

#include "System/text.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/handle_table.h"
#include "VelkHandle/timeout.h"

namespace {

VELK_RESULT VELK_Init_Internal_r(const char* function, int handle, const ToolCallbacks& callbacks) {
  const CVELKFunLogSentry call(handle, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  g_DefaultHandle = 0;
  call.handle()->SetCallbacks(callbacks);
  const HandleTrace::Line line = call.handle()->trace().Info();
  const auto show = [&](const char* name, auto* value) {
    line.Print("%s(): %s(%p).", function, name, reinterpret_cast<void*>(value));
  };
  show("m_MdQuery_CB", callbacks.m_MdQuery_CB);
  show("m_MdQuery_CB_Arg", callbacks.m_MdQuery_CB_Arg);
  show("m_MdSwitch_CB", callbacks.m_MdSwitch_CB);
  show("m_MdSwitch_CB_ARg", callbacks.m_MdSwitch_CB_ARg);
  show("m_MdTypeSwitch_CB", callbacks.m_MdTypeSwitch_CB);
  show("m_MdTypeSwitch_CB_Arg", callbacks.m_MdTypeSwitch_CB_Arg);
  line.Print("%s(): OK.", function);
  return VELK_SUCCESS;
}

std::uint32_t OrDefault(std::uint32_t ms, std::uint32_t default_ms, const char* which) {
  if (ms != 0) return ms;
  LibraryTrace().Warning().Print("invalid handle! %s timeout change to default timeout", which);
  return default_ms;
}

}  // namespace

VELK_RESULT VELK_Init(VELK_ConfirmErrorCallback callback) {
  // A call of the last owner that is between two requests must not go on with the next one's
  // target.
  MHA::Instance().GetHandle(0).confirms().CancelAll();
  const int result = MHA::Instance().OccupyHandleByIndex(0, true);
  if (result != MHA::kDone) {
    LibraryTrace().Error().Print("%s(): fail to occupy the 1st handle! ,Err(%d).", __func__,
                                 result);
    return VELK_INVALID_HANDLE;
  }
  return VELK_Init_r(0, callback);
}

VELK_RESULT VELK_Init_r(int handle, VELK_ConfirmErrorCallback callback) {
  return VELK_Init_Internal_r(__func__, handle, {.confirm_error = callback});
}

VELK_RESULT VELK_Init_Ex_r(int handle, VELK_ConfirmErrorCallback callback,
                           VELK_MdQueryCallback query, void* query_argument,
                           VELK_MdSwitchCallback md_switch, void* md_switch_argument) {
  return VELK_Init_Internal_r(__func__, handle,
                              {callback, query, query_argument, md_switch, md_switch_argument});
}

VELK_RESULT VELK_Init_Ex_2_r(int handle, VELK_ConfirmErrorCallback callback,
                             VELK_MdQueryCallback query, void* query_argument,
                             VELK_MdSwitchCallback md_switch, void* md_switch_argument,
                             VELK_MdTypeSwitchCallback type_switch, void* type_switch_argument) {
  return VELK_Init_Internal_r(__func__, handle,
                              {callback, query, query_argument, md_switch, md_switch_argument,
                               type_switch, type_switch_argument});
}

VELK_RESULT VELK_GetAvailableHandle(int* handle) {
  return VELK_GetAvailableHandle_Ex(handle, DATA_LIBRARY_MODE_XML);
}

VELK_RESULT VELK_GetAvailableHandle_Ex(int* handle, DATA_LIBRARY_MODE mode) {
  if (handle == nullptr) {
    LibraryTrace().Error().Print(
        "VELK_GetAvailableHandle(): invalid argument! p_velk_handle(0x00000000)!");
    return VELK_INVALID_ARGUMENTS;
  }
  if (MHA::Instance().GetAvailableHandle(handle, mode) != MHA::kDone) {
    LibraryTrace().Error().Print("VELK_GetAvailableHandle(): no free handle available right now!");
    return VELK_INVALID_HANDLE;
  }
  LibraryTrace(*handle).Info().Print("%s(): OK. p_velk_handle(%p)=%d", __func__, handle, *handle);
  return VELK_SUCCESS;
}

void VELK_Deinit() {
  int handle = g_DefaultHandle;
  VELK_Deinit_r(&handle);
  g_DefaultHandle = handle;
}

void VELK_Deinit_r(int* handle) {
  const int released = handle == nullptr ? -1 : *handle;
  if (!MHA::Instance().IsValidHandle(released)) {
    LibraryTrace(released).Error().Print("%s(): invalid p_velk_handle(%p)=%d!", __func__, handle,
                                         released);
    return;
  }
  VELK_CancelAllBlockingCall_r(released);
  const bool done = MHA::Instance().ReleaseHandle(handle) == MHA::kDone;
  const HandleTrace trace = LibraryTrace(released);
  if (done) {
    trace.Info().Print("%s(): OK.", __func__);
  } else {
    trace.Error().Print("%s(): MHA_ReleaseHandle(): release p_velk_handle(%p)=%d failed!", __func__,
                        handle, released);
  }
}

void VELK_Cancel_r(int handle, int16_t token) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return;
  call.handle()->confirms().UninstallCb(token);
  call.handle()->trace().Info().Print("%s(token=%d): OK.", __func__, token);
}

void VELK_CancelAllBlockingCall_r(int handle) {
  if (handle < 0 || handle >= MHA::kHandles) return;
  LibraryTrace(handle).Info().Print("%s(): Cancel all VELK blocking commands now!", __func__);
  MHA::Instance().GetHandle(handle).confirms().CancelAll();
}

int VELK_ForceCancelAllBlockingCall() {
  for (int index = 0; index < MHA::kHandles; ++index) {
    VELK_HANDLE* const handle = MHA::Instance().FindHandle(index);
    if (handle != nullptr) handle->confirms().CancelAll();
  }
  return 0;
}

VELK_RESULT VELK_SetSysTraceCallback_r(int handle, VELK_SysTraceCallback callback, void* argument) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (callback == nullptr) {
    trace.Error().Print("%s(): the given callback function is NULL.", __func__);
    return VELK_INVALID_ARGUMENTS;
  }
  call.handle()->SetSysTraceCallback({callback, argument});
  trace.Info().Print("%s(): set system trace callback to sys_cb(%p) arg(%p).", __func__,
                     reinterpret_cast<void*>(callback), argument);
  return VELK_SUCCESS;
}

// A tool may say where the trace goes before it takes the handle.
bool VELK_SetModemLogDumpFilePath_r(int handle, const char* folder) {
  if (handle < 0 || handle >= MHA::kHandles) return false;
  MHA::Instance().GetHandle(handle).link().mode_trace().SetVelkModeTraceDumpPath(
      folder != nullptr ? folder : "");
  return true;
}

bool VELK_SetModemLogDumpFilePath_rW(int handle, const wchar_t* folder) {
  return VELK_SetModemLogDumpFilePath_r(handle, folder ? sys::Narrow(folder).c_str() : nullptr);
}

bool VELK_SetModemLogDumpFileName_r(int handle, const char* name) {
  if (handle < 0 || handle >= MHA::kHandles) return false;
  MHA::Instance().GetHandle(handle).link().mode_trace().SetVelkModeTraceDumpName(
      name != nullptr ? name : "");
  return true;
}

bool VELK_SetModemLogDumpFileName_rW(int handle, const wchar_t* name) {
  return VELK_SetModemLogDumpFileName_r(handle, name ? sys::Narrow(name).c_str() : nullptr);
}

const char* VELK_GetModemTypeString(unsigned type) {
  static constexpr const char* kTypes[] = {"Invalid MODEM", "2G",    "3G",   "WG",   "TG",   "LWG",
                                           "LTG",           "SGLTE", "LTG",  "LWG",  "LWTG", "LWCG",
                                           "LWCTG",         "LtTG",  "LfWG", "LfWCG"};
  return type < std::size(kTypes) ? kTypes[type] : "Not Defined";
}

VELK_RESULT VELK_SetFrameUtMode(int /*unused*/) { return VELK_FAILED; }

void VELK_SetAPITimoutValue(uint32_t ms_minimum, uint32_t ms_debug) {
  LibraryTrace().Info().Print("===Set VELK CMD Timeout: min timeout(%u), debug timeout(%u)",
                              ms_minimum, ms_debug);
  g_timeout_floors.minimum = OrDefault(ms_minimum, TimeoutFloors::kMinimum, "min");
  g_timeout_floors.debug = OrDefault(ms_debug, TimeoutFloors::kDebug, "debug");
}
