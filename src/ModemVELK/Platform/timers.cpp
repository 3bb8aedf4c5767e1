// How long the target's answers take.
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/velk_handle.h"
#include "velk/utility.h"

VELK_RESULT VELK_StartTimer_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (call.handle()->timer().running()) {
    trace.Warning().Print("%s(): Already start timer, will clear previous time history!", __func__);
  }
  call.handle()->timer().Start();
  trace.Info().Print("%s(): Enable timer flag successfully!", __func__);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_StopTimer_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  call.handle()->timer().Stop();
  call.handle()->trace().Info().Print("%s(): Disable timer flag successfully!", __func__);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_GetProcessTime_r(int handle, uint32_t* pProcessTime, uint16_t* pNumAPIs) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (pProcessTime == nullptr || pNumAPIs == nullptr) {
    trace.Error().Print("%s(): Invalid arguments! ,pProcessTime(%p), pNumAPIs(%p).", __func__,
                        pProcessTime, pNumAPIs);
    return VELK_INVALID_ARGUMENTS;
  }
  return call.Run([&] {
    const auto times = call.handle()->timer().GetTimes();
    const HandleTrace::Line line = trace.Info();
    std::uint32_t total = 0;
    for (const auto& [token, ms] : times) {
      total += ms;
      line.Print("%s(): Token: %3d, Time: %3u ms(Total elapsed time: %6u ms)", call.function(),
                 token, ms, total);
    }
    line.Print("%s(): API count(%zu), Total elapsed time: (%u ms)", call.function(), times.size(),
               total);
    *pProcessTime = total;
    *pNumAPIs = static_cast<std::uint16_t>(times.size());
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_GetLastTransactionTime_r(int handle, uint32_t* transactionTimeInMS) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (transactionTimeInMS == nullptr) {
    trace.Error().Print("%s(): Invalid arguments! ,transactionTimeInMS(%p).", __func__, nullptr);
    return VELK_INVALID_ARGUMENTS;
  }
  const std::int16_t token = call.handle()->confirms().last_token();
  *transactionTimeInMS = call.handle()->timer().GetTime(token);
  trace.Info().Print("%s(): The last token %d : transaction time = %u ms", __func__, token,
                     *transactionTimeInMS);
  return VELK_SUCCESS;
}
