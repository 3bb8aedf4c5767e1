// How long calls wait for the target. Each command names the rule that turns its caller's time-out
// into the one that counts.
#pragma once

#include <atomic>
#include <cstdint>

class VELK_HANDLE;

struct Timeout {
  std::uint32_t ms;
  std::uint32_t (*rule)(VELK_HANDLE& handle, std::uint32_t ms);
};

Timeout Exactly(std::uint32_t ms);
Timeout AtLeastMinimum(std::uint32_t ms);
// At least the minimum, or the longer floor while the modem traces its test mode. Most commands
// wait like this.
Timeout Effective(std::uint32_t ms);
// At least the minimum, but just the longer floor while the modem traces.
Timeout AtMostDebug(std::uint32_t ms);
std::uint32_t GetEffectiveTimeout(VELK_HANDLE& handle, std::uint32_t ms);

// For the whole process; callers may change them.
struct TimeoutFloors {
  static constexpr std::uint32_t kMinimum = 300;
  static constexpr std::uint32_t kDebug = 10000;
  std::atomic<std::uint32_t> minimum{kMinimum};
  std::atomic<std::uint32_t> debug{kDebug};
};
extern TimeoutFloors g_timeout_floors;
