#include "ModemVELK/C2kAgent/c2k_call.h"

#include "System/text.h"
#include "VelkHandle/handle_table.h"
#include "velk/log.h"

namespace c2k {

bool IsHandleIndex(int index) { return index >= 0 && index < MHA::kHandles; }

C2kCall::C2kCall(int handle, const char* function, std::uint32_t ms_timeout, const Here& here)
    : sentry_(handle, function, CVELKFunLogSentry::kAnySlot),
      ms_timeout_(ms_timeout),
      trace_(sentry_.trace()),
      here_(here),
      result_(sentry_.handle() != nullptr ? VELK_SUCCESS : VELK_INVALID_HANDLE) {}

C2kCall::~C2kCall() {
  if (!tells_result_) return;
  if (failed()) {
    Error().Print("%s(): %s", sentry_.function(), VELK_GetErrorString(result_));
  } else {
    Info().Print("%s(): OK.", sentry_.function());
  }
}

C2kCall& C2kCall::Need(bool is_met, const char* complaint) {
  if (failed() || is_met) return *this;
  if (complaint != nullptr) Error().Print("%s(): %s", sentry_.function(), complaint);
  tells_result_ = false;
  result_ = VELK_INVALID_ARGUMENTS;
  return *this;
}

bool C2kCall::Forgive(VELK_RESULT failure) {
  if (result_ != failure) return false;
  result_ = VELK_SUCCESS;
  return true;
}

C2kCall& C2kCall::Pause(std::uint32_t ms) {
  if (sentry_.handle() == nullptr || sentry_.WasDisconnected()) return Check(false, VELK_CANCELED);
  return Check(sentry_.handle()->confirms().Pause(ms, sentry_.cancel_mark()), VELK_CANCELED);
}

C2kCall& C2kCall::Tell(const char* format, ...) {
  if (!failed()) tells_result_ = true;
  if (!is_traced()) return *this;
  va_list arguments;
  va_start(arguments, format);
  Then([&] {
    Info().Print("%s(): %s", sentry_.function(), sys::FormatV(format, arguments).c_str());
  });
  va_end(arguments);
  return *this;
}

C2kCall& C2kCall::Note(const char* format, ...) {
  if (!is_traced()) return *this;
  va_list arguments;
  va_start(arguments, format);
  Then([&] { Info().Print("%s", sys::FormatV(format, arguments).c_str()); });
  va_end(arguments);
  return *this;
}

}  // namespace c2k
