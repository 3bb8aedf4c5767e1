// Whether the target knows the command behind a function, and how long its answers take.
#include <algorithm>
#include <numeric>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "VelkHandle/mipc_service.h"
#include "velk/utility.h"

namespace {

constexpr Message kCheckIfFuncExist{14, 15, 0};

// These are commands of the MIPC service.
constexpr SupportRow kMipcSupport[] = {
    {"VELK_File_Operation_GetMDDBFileName", 115, 0},
    {"VELK_File_Operation_GetFileSize", 115, 1},
    {"VELK_File_Operation_GetFileContent", 115, 2},
};

const SupportRow* Find(std::span<const SupportRow> rows, std::string_view function) {
  const auto row = std::ranges::find_if(rows, [function](const SupportRow& row) {
    return function.starts_with(row.function) &&
           (function.size() == std::string_view(row.function).size() ||
            function.substr(std::string_view(row.function).size()) == "_r");
  });
  return row != rows.end() ? &*row : nullptr;
}

const SupportRow* Find(std::string_view function) {
  for (const Family* family : Families()) {
    if (const SupportRow* const row = Find(family->support, function)) return row;
  }
  return nullptr;
}

VELK_RESULT VELK_QueryIfFunctionSupportedByFtTask_r(const CVELKFunLogSentry& call,
                                                    unsigned ms_timeout,
                                                    std::string_view function) {
  constexpr unsigned kShortest = 1500, kInstead = 3000;
  const SupportRow* const row = Find(function);
  if (row == nullptr) return VELK_INVALID_ARGUMENTS;
  return Exchange(call, kCheckIfFuncExist)
      .Put("cmd.CheckIfFuncExist.query_ft_msg_id", std::uint32_t{row->message_id})
      .Put("cmd.CheckIfFuncExist.query_op_code", row->operation)
      .Wait(AtMostDebug(ms_timeout < kShortest ? kInstead : ms_timeout))
      .Expect("status", 0, VELK_NOT_IMPLEMENTED);
}

VELK_RESULT VELK_QueryIfFunctionSupportedByMIPC_r(const CVELKFunLogSentry& call,
                                                  unsigned ms_timeout, std::string_view function) {
  const SupportRow* const row = Find(kMipcSupport, function);
  if (row == nullptr) return VELK_INVALID_ARGUMENTS;
  return QueryMipcFunctionSupport(*call.handle(), ms_timeout, row->message_id, row->operation);
}

}  // namespace

VELK_RESULT VELK_QueryIfFunctionSupportedByTarget_r(int handle, unsigned ms_timeout,
                                                    const char* function) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  const std::string_view name = function != nullptr ? function : "";
  VELK_RESULT result = VELK_QueryIfFunctionSupportedByFtTask_r(call, ms_timeout, name);
  const bool is_answered = result == VELK_SUCCESS || result == VELK_NOT_IMPLEMENTED;
  if (!is_answered && call.handle()->link().GetProtocolType() == VELK_MODEM_SRV_MIPC) {
    result = VELK_QueryIfFunctionSupportedByMIPC_r(call, ms_timeout, name);
  }
  trace.Info().Print("%s(): \"%.*s\": %d", __func__, static_cast<int>(name.size()), name.data(),
                     result);
  return result;
}

VELK_RESULT VELK_StartTimer_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  call.handle()->timer().Start();
  return VELK_SUCCESS;
}

VELK_RESULT VELK_StopTimer_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  call.handle()->timer().Stop();
  return VELK_SUCCESS;
}

VELK_RESULT VELK_GetProcessTime_r(int handle, uint32_t* ms, uint16_t* requests) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (ms == nullptr || requests == nullptr) return VELK_INVALID_ARGUMENTS;
  const auto times = call.handle()->timer().GetTimes();
  *ms = std::accumulate(times.begin(), times.end(), std::uint32_t{0},
                        [](std::uint32_t sum, const auto& row) { return sum + row.second; });
  *requests = static_cast<std::uint16_t>(times.size());
  return VELK_SUCCESS;
}

VELK_RESULT VELK_GetLastTransactionTime_r(int handle, uint32_t* ms) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (ms == nullptr) return VELK_INVALID_ARGUMENTS;
  const auto times = call.handle()->timer().GetTimes();
  const auto last = times.find(call.handle()->confirms().last_token());
  *ms = last != times.end() ? last->second : 0;
  return VELK_SUCCESS;
}
