// Beginning and ending the use of the application-processor API. The handles are the modem API's.
#include "sp_velk/session.h"

#include "ApVELK/Platform/brom_log.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/handle_table.h"
#include "velk/session.h"

VELK_RESULT SP_VELK_Init(VELK_ConfirmErrorCallback callback) {
  const VELK_RESULT result = VELK_Init(callback);
  return result == VELK_SUCCESS ? SP_VELK_Init_r(0, callback) : result;
}

// Unlike the modem's, it leaves the default handle and the other callbacks alone.
VELK_RESULT SP_VELK_Init_r(int handle, VELK_ConfirmErrorCallback callback) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  ToolCallbacks callbacks = call.handle()->callbacks();
  callbacks.confirm_error = callback;
  call.handle()->SetCallbacks(callbacks);
  call.handle()->trace().Info().Print("%s(): OK.", __func__);
  AP_StartBromLogObserver(handle);
  return VELK_SUCCESS;
}

VELK_RESULT SP_VELK_GetAvailableHandle(int* handle) {
  return VELK_GetAvailableHandle_Ex(handle, DATA_LIBRARY_MODE_CONTAINER);
}

void SP_VELK_Deinit() {
  int handle = g_DefaultHandle;
  SP_VELK_Deinit_r(&handle);
  g_DefaultHandle = handle;
}

void SP_VELK_Deinit_r(int* handle) {
  // First: once it is released, the handle may be another thread's.
  if (handle != nullptr && MHA::Instance().IsValidHandle(*handle)) {
    ThreadHandleMap::Instance().RemoveHandle(*handle);
  }
  VELK_Deinit_r(handle);
}

void SP_VELK_Cancel_r(int handle, int16_t token) { VELK_Cancel_r(handle, token); }

void SP_VELK_CancelAllBlockingCall_r(int handle) { VELK_CancelAllBlockingCall_r(handle); }

VELK_RESULT SP_VELK_SetSysTraceCallback_r(int handle, VELK_SysTraceCallback callback) {
  const VELK_HANDLE* const owner = MHA::Instance().FindHandle(handle);
  return VELK_SetSysTraceCallback_r(
      handle, callback, owner != nullptr ? owner->sys_trace_callback().argument : nullptr);
}
