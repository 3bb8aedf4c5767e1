#include "VelkHandle/token_timer.h"

#include <utility>

void TokenTimer::Start() {
  const std::lock_guard guard(lock_);
  time_map_.clear();
  replaced_ms_ = 0;
  running_ = true;
}

void TokenTimer::Sent(std::int16_t token, const HandleTrace& trace) {
  const Clock::time_point now = Clock::now();
  std::unique_lock lock(lock_);
  const auto [row, is_new] = time_map_.try_emplace(token, Times{now, {}});
  if (is_new) return;
  replaced_ms_ += std::exchange(row->second, {now, {}}).Milliseconds();
  const std::uint32_t total = replaced_ms_;
  lock.unlock();
  trace.Warning().Print(
      "%s(): token (%u) already exists in time_map, so remove it! total_elapsed_time:%d (ms)",
      __func__, token, total);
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

std::uint32_t TokenTimer::GetReplacedTime() const {
  const std::lock_guard guard(lock_);
  return replaced_ms_;
}

// Cuts both readings of the clock, not their difference: so the times of many short requests still
// add up to what they took.
std::uint32_t TokenTimer::Times::Milliseconds() const {
  using std::chrono::floor, std::chrono::milliseconds;
  if (received <= sent) return 0;
  return static_cast<std::uint32_t>(
      (floor<milliseconds>(received) - floor<milliseconds>(sent)).count());
}
