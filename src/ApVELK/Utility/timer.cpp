// How long the phone's answers take. Both processors of a handle share the timer.
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/velk_handle.h"
#include "sp_velk/utility.h"
#include "velk/utility.h"

VELK_RESULT SP_VELK_StartTimer_r(int handle) { return VELK_StartTimer_r(handle); }

VELK_RESULT SP_VELK_StopTimer_r(int handle) { return VELK_StopTimer_r(handle); }

// Unlike the modem's, this sum includes the requests whose token was used again.
VELK_RESULT SP_VELK_GetProcessTime_r(int handle, uint32_t* pProcessTime, uint16_t* pNumAPIs) {
  const CVELKFunLogSentry call(handle, __func__);
  if (const VELK_RESULT result = VELK_GetProcessTime_r(handle, pProcessTime, pNumAPIs))
    return result;
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  *pProcessTime += call.handle()->timer().GetReplacedTime();
  if (*pProcessTime > 0 && *pNumAPIs > 0) {
    call.trace().Info().Print("VELK_GetProcessTime_r(): API number(%d), elapsed time: (%d ms)",
                              *pNumAPIs, *pProcessTime);
  } else {
    call.trace().Error().Print(
        "VELK_GetProcessTime_r(): Weird. API number(%d),elapsed time: (%d ms)", *pNumAPIs,
        *pProcessTime);
  }
  return VELK_SUCCESS;
}
