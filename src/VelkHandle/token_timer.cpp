#include "VelkHandle/token_timer.h"

void TokenTimer::Start() {
  const std::lock_guard guard(lock_);
  times_.clear();
  running_ = true;
}

void TokenTimer::Sent(std::int16_t token) {
  const std::lock_guard guard(lock_);
  times_[token] = {Clock::now(), {}};
}

bool TokenTimer::Received(std::int16_t token) {
  const std::lock_guard guard(lock_);
  const auto found = times_.find(token);
  if (found == times_.end()) return false;
  found->second.received = Clock::now();
  return true;
}

std::map<std::int16_t, std::uint32_t> TokenTimer::GetTimes() const {
  std::map<std::int16_t, std::uint32_t> milliseconds;
  const std::lock_guard guard(lock_);
  for (const auto& [token, times] : times_) {
    const bool answered = times.received > times.sent;
    const auto time = answered ? times.received - times.sent : Clock::duration(0);
    milliseconds[token] = static_cast<std::uint32_t>(
        std::chrono::duration_cast<std::chrono::milliseconds>(time).count());
  }
  return milliseconds;
}
