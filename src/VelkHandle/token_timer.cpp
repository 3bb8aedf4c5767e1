#include "VelkHandle/token_timer.h"

void TokenTimer::Start() {
  const std::lock_guard guard(lock_);
  time_map_.clear();
  running_ = true;
}

void TokenTimer::Sent(std::int16_t token) {
  const std::lock_guard guard(lock_);
  time_map_[token] = {Clock::now(), {}};
}

bool TokenTimer::Received(std::int16_t token) {
  const std::lock_guard guard(lock_);
  const auto found = time_map_.find(token);
  if (found == time_map_.end()) return false;
  found->second.received = Clock::now();
  return true;
}

std::map<std::int16_t, std::uint32_t> TokenTimer::GetTimes() const {
  std::map<std::int16_t, std::uint32_t> milliseconds;
  const std::lock_guard guard(lock_);
  for (const auto& [token, times] : time_map_) milliseconds[token] = times.Milliseconds();
  return milliseconds;
}

std::uint32_t TokenTimer::GetTime(std::int16_t token) const {
  const std::lock_guard guard(lock_);
  const auto found = time_map_.find(token);
  return found != time_map_.end() ? found->second.Milliseconds() : 0;
}

std::uint32_t TokenTimer::Times::Milliseconds() const {
  if (received <= sent) return 0;
  return static_cast<std::uint32_t>((received - sent) / std::chrono::milliseconds(1));
}
