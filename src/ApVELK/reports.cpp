#include "ApVELK/reports.h"

#include <chrono>
#include <utility>

VELK_RESULT Reports::Ask(Exchange& exchange, const Timeout& timeout, Listener listener) {
  using Clock = std::chrono::steady_clock;
  using std::chrono::milliseconds;
  if (const VELK_RESULT result = exchange) return result;
  const std::uint64_t turn = NextTurn();
  const std::uint32_t timeout_ms = timeout.rule(*exchange.call().handle(), timeout.ms);
  const Clock::time_point deadline = Clock::now() + milliseconds(timeout_ms);

  std::optional<VELK_RESULT> verdict;
  const auto hear = [&] { verdict = listener.during_call(exchange.answer()); };
  exchange.Wait(Exactly(timeout_ms)).Then(hear);
  while (exchange == VELK_SUCCESS && !verdict) {
    // A phone that reports faster than the callback takes it mustn't keep the call for ever.
    const auto left = std::chrono::ceil<milliseconds>(deadline - Clock::now()).count();
    if (left <= 0) {
      exchange.trace().Error().Print("%s(token=%d): WaitForMultipleObjects() timeout!",
                                     exchange.function(), exchange.answer().confirm().token);
      return VELK_TIMEOUT;
    }
    exchange.WaitForNext(Exactly(static_cast<std::uint32_t>(left))).Then(hear);
  }

  const VELK_RESULT result = verdict.value_or(exchange);
  if (listener.outlasts_timeout) exchange.Retry();
  if (exchange == VELK_SUCCESS && TakeOver(turn, listener.take_over)) {
    exchange.ListenOn(subscription_, std::move(listener.after_call));
  }
  return result;
}

std::uint64_t Reports::NextTurn() {
  const std::lock_guard guard(lock_);
  return ++asked_;
}

// A callback may have sent the next request, which then was the first to end.
bool Reports::TakeOver(std::uint64_t turn, const std::function<void()>& take_over) {
  const std::lock_guard guard(lock_);
  if (turn < listening_) return false;
  listening_ = turn;
  take_over();
  return true;
}

bool IsGoodReport(const HandleTrace& trace, const Answer& report) {
  std::uint32_t status;
  if (!report.Get("status", &status)) {
    TraceUnreadableReport(trace, report);
    return false;
  }
  if (status != 0) {
    trace.Error().Print("[AP_VELK] report(token=%d) dropped: m_Status(%d). ",
                        report.confirm().token, status);
  }
  return status == 0;
}

void TraceUnreadableReport(const HandleTrace& trace, const Answer& report) {
  trace.Error().Print("[AP_VELK] report(token=%d) dropped: it is cut, or too long for its record",
                      report.confirm().token);
}
