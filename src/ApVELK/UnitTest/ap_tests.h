// What the self-tests of SP_VELK_UnitTest are made of. Most are one row with one call.
#pragma once

#include <cstdint>
#include <cstdio>
#include <memory>
#include <span>
#include <string>
#include <type_traits>

#include "ModemVELK/UnitTest/modem_tests.h"

// One run: its log and its settings.
class ApTestRun {
 public:
  explicit ApTestRun(std::FILE* log) : log_(log) {}

  [[gnu::format(printf, 2, 3)]] void Log(const char* format, ...);
  // Tells whether the call has succeeded.
  bool Verdict(const char* function, VELK_RESULT result);
  // For a call that is meant to time out.
  void TimeoutVerdict(const char* function, int measured_ms, int expected_ms);

  // One that is missing or empty ends the run.
  std::string Setting(const char* section, const char* key);
  bool ended() const { return ended_; }

 private:
  std::FILE* const log_;
  bool ended_ = false;
};

struct ApTest {
  uint32_t id;
  const char* name;
  void (*function)(ApTestRun& run);
};

std::span<const ApTest> ApRadioTests();
std::span<const ApTest> ApSystemTests();

// Calls a function on the tested handle, and writes the verdict under the function's name.
#define VELK_JUDGE(run, function, ...) \
  (run).Verdict(#function, function(kTestedHandle __VA_OPT__(, ) __VA_ARGS__))
// The function of a test that does just that, and of one that writes no verdict.
#define VELK_JUDGED(function, ...) \
  [](ApTestRun& run) { VELK_JUDGE(run, function __VA_OPT__(, ) __VA_ARGS__); }
#define VELK_UNJUDGED(function, ...) \
  [](ApTestRun&) { function(kTestedHandle __VA_OPT__(, ) __VA_ARGS__); }

// Two kinds of argument, which last until the call has returned: a record of zeros, of whatever type
// the function points to, and a record with values.
class Zeroed {
 public:
  template <class Record>
  operator Record*() {
    using Stored = std::conditional_t<std::is_void_v<Record>, std::uint64_t, Record>;
    const auto record = std::make_shared<std::remove_const_t<Stored>>();
    record_ = record;
    return record.get();
  }

 private:
  std::shared_ptr<void> record_;
};

template <class Record>
Record* Given(Record&& record) {
  return &record;
}

// A callback of any kind.
inline constexpr auto kIgnoreAnswer = [](const auto*, int16_t, void*) {};
