#include "ModemVELK/Platform/Connection/modem_state.h"

#include "CommonUtility/Portable/text.h"
#include "System/text.h"
#include "VelkHandle/velk_handle.h"

std::atomic<const ApModemQueries*> g_ap_modem_queries{nullptr};

namespace {

constexpr std::uint32_t kTimeout = 5000;
constexpr std::uint32_t kExceptionDelay = 3000;  // the modem writes its report first

enum ModemState : std::uint32_t { kRuns = 0, kBoots = 1, kBooted = 2, kHasException = 3 };

void TriggerSyterEdedeCallBack(VELK_HANDLE& handle, std::string text) {
  const SysTraceCallback callback = handle.sys_trace_callback();
  if (callback.function == nullptr) return;
  handle.trace().Info().Print("%s() memory dump occured!", __func__);
  PortableTrimTrailingControl(text);
  const std::string report = TrimSourcePath(text);
  handle.trace().Info().Print("%s() %s", __func__, report.c_str());
  callback.function(report.c_str(), callback.argument);
}

// Whether the modem has stopped for good.
bool QueryModemExceptionInfo(VELK_HANDLE& handle, const ApModemQueries& queries,
                             std::uint32_t modem) {
  const HandleTrace& trace = handle.trace();
  std::string text;
  if (queries.get_exception(handle.index(), kTimeout, modem, &text) != VELK_SUCCESS) {
    trace.Info().Print("SP_VELK_MODEM_Get_EEInfo_r get Exception info failed! ... ");
    return false;
  }
  if (text.empty() || text[0] == '\r' || text[0] == '\n' || text[0] == '\0') {
    trace.Info().Print("SP_VELK_MODEM_Get_EEInfo_r get Exception info NULL ! ... ");
    return false;
  }
  const std::string lower = sys::FoldCase(text);
  if (lower.find("assert") == lower.npos && lower.find("fatal error") == lower.npos) return false;
  TriggerSyterEdedeCallBack(handle, std::move(text));
  trace.Info().Print("%s: query modem exception info success... ", __func__);
  return true;
}

}  // namespace

bool CanQueryModemState(VELK_HANDLE& handle) {
  const ApModemQueries* const queries = g_ap_modem_queries;
  return queries != nullptr && queries->are_supported(handle.index(), kTimeout);
}

VELK_RESULT QueryModemState(VELK_HANDLE& handle, std::uint32_t modem) {
  const ApModemQueries* const queries = g_ap_modem_queries;
  if (queries == nullptr) return VELK_NOT_IMPLEMENTED;
  const std::uint32_t cancel_mark = handle.confirms().cancel_mark();
  std::uint32_t state = 0;
  const VELK_RESULT result = queries->get_state(handle.index(), kTimeout, modem, &state);
  const HandleTrace& trace = handle.trace();
  if (result != VELK_SUCCESS) {
    trace.Info().Print("SP_VELK_MODEM_GET_ModemState_r get state failed! ... ");
    return result;
  }
  trace.Info().Print("%s: modem status ... %u", __func__, state);
  switch (state) {
    case kRuns:  // in its normal mode, where it doesn't answer
      trace.Info().Print("%s: modem valid now ... ", __func__);
      return VELK_FAILED;
    case kBoots:
      trace.Info().Print("%s: modem still booting ... ", __func__);
      return VELK_SUCCESS;
    case kBooted:
      trace.Info().Print("%s: modem boot ready... ", __func__);
      return VELK_SUCCESS;
    case kHasException:
      trace.Info().Print("%s: modem occured exception... ", __func__);
      break;
    default:  // only its report can tell
      break;
  }
  if (!handle.confirms().Pause(kExceptionDelay, cancel_mark)) return VELK_CANCELED;
  const bool has_stopped = QueryModemExceptionInfo(handle, *queries, modem);
  return has_stopped || state == kHasException ? VELK_FAILED : VELK_SUCCESS;
}

std::string TrimSourcePath(const std::string& text) {
  const std::size_t file = text.find("file");
  if (file == std::string::npos) return text;
  const std::size_t slash = text.rfind('/', text.find("line"));
  const std::size_t end = slash == std::string::npos || slash < file ? text.size() : slash + 1;
  return text.substr(0, file) + text.substr(end);
}
