#include "VelkHandle/confirm_wait.h"

#include <algorithm>
#include <utility>

#include "CommonUtility/stop_word.h"
#include "System/wait.h"
#include "VelkHandle/timeout.h"

namespace {

thread_local const std::function<bool()>* g_end_condition = nullptr;

PendingConfirm::Result Wait(PendingConfirm& pending, std::uint32_t timeout_ms, const int* stop,
                            Confirm* confirm) {
  using Result = PendingConfirm::Result;
  constexpr std::uint32_t kSliceMs = 20;
  if (g_end_condition == nullptr && stop == nullptr) return pending.Wait(timeout_ms, confirm);
  const std::uint32_t start = sys::TickCount();
  std::uint32_t waited = 0;
  // The target may be opening a file, which stays open if nobody waits to close it. A tool may have
  // raised the minimum.
  const auto least = 3 * std::min<std::uint32_t>(g_timeout_floors.minimum, TimeoutFloors::kMinimum);
  const auto is_over = [&] {
    return (g_end_condition != nullptr && (*g_end_condition)()) ||
           (waited >= least && HoldsStop(stop));
  };
  while (!is_over()) {
    const Result result = pending.Wait(std::min(timeout_ms - waited, kSliceMs), confirm);
    waited = sys::TickCount() - start;
    if (result != Result::kTimeout || waited >= timeout_ms) return result;
  }
  return Result::kCanceled;
}

}  // namespace

WaitsEndWhen::WaitsEndWhen(std::function<bool()> condition)
    : condition_([condition = std::move(condition), outer = g_end_condition] {
        return condition() || (outer != nullptr && (*outer)());
      }),
      outer_(std::exchange(g_end_condition, &condition_)) {}

WaitsEndWhen::~WaitsEndWhen() { g_end_condition = outer_; }

VELK_RESULT WaitConfirmMessage(const HandleTrace& trace, std::uint32_t timeout_ms,
                               std::int16_t token, const char* name, PendingConfirm& pending,
                               Confirm* confirm, const int* stop, const HandleTrace::Here& here) {
  switch (Wait(pending, timeout_ms, stop, confirm)) {
    case PendingConfirm::Result::kTimeout:
      trace.Error(here).Print("%s(token=%d): WaitForMultipleObjects() timeout!", name, token);
      return VELK_TIMEOUT;
    case PendingConfirm::Result::kCanceled:
      trace.Warning(here).Print("%s(token=%d): Cancel!", name, token);
      return VELK_CANCELED;
    case PendingConfirm::Result::kConfirmed:
      break;
  }
  return VELK_SUCCESS;
}
