// Time as the engine counts it: 100 ns since 1601, local and not UTC.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

#include "System/system.h"

inline std::int64_t OsalTicksPerSecond() { return 10'000'000; }

// These answer 0, or -1 when the time is no date.
inline int OsalGetLocalFileTime(std::uint64_t* out) {
  *out = sys::LocalFileTime();
  return 0;
}
inline int OsalFileTimeToLocalTime(const std::uint64_t* value, sys::SystemTime* out) {
  *out = sys::FromFileTime(*value);
  return 0;
}
inline int OsalSystemTimeToFileTime(const sys::SystemTime& time, std::uint64_t* out) {
  return sys::ToFileTime(time, out) ? 0 : -1;
}

// Seconds east of UTC, without daylight saving.
inline std::int32_t OsalGetTimeZoneOffset() { return sys::UtcOffsetSeconds(); }

inline std::int64_t OsalQueryPerformanceCounter() {
  return std::chrono::steady_clock::now().time_since_epoch().count();
}
inline std::int64_t OsalQueryPerformanceFrequency() {
  using Period = std::chrono::steady_clock::period;
  return Period::den / Period::num;
}

// "2024-03-05T07:08:09.005+01:00"
std::string OsalFormatIsoTime(const sys::SystemTime& time, std::int32_t offset_seconds);
// The offset in such a text; 0 when it has none.
std::int32_t OsalParseIsoTimeZone(std::string_view text);
