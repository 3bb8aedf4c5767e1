// The one wait of all blocking calls.
#pragma once

#include <cstdint>
#include <functional>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DutCommunication/cb_map.h"
#include "velk/types.h"

// VELK_TIMEOUT or VELK_CANCELED when there is no confirm; the trace then tells it of `name`. While
// the stop word, if given, holds BOOT_STOP, the wait ends after a second, as if cancelled.
VELK_RESULT WaitConfirmMessage(const HandleTrace& trace, std::uint32_t timeout_ms,
                               std::int16_t token, const char* name, PendingConfirm& pending,
                               Confirm* confirm, const int* stop = nullptr,
                               const HandleTrace::Here& here = HandleTrace::Here::current());

// While it lives, this thread's waits for confirms also end, as if cancelled, soon after the
// condition holds. It is for what nobody announces, such as a caller's stop word, and unlike a
// cancel it leaves the calls of other threads alone.
class WaitsEndWhen {
 public:
  explicit WaitsEndWhen(std::function<bool()> condition);
  ~WaitsEndWhen();
  WaitsEndWhen(const WaitsEndWhen&) = delete;
  WaitsEndWhen& operator=(const WaitsEndWhen&) = delete;

 private:
  const std::function<bool()> condition_;
  const std::function<bool()>* const outer_;
};
