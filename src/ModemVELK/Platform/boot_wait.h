// The patience of a connect: a target that still boots doesn't answer yet.
//
// It belongs to the thread that connects. Other threads end it by the caller's stop word, by
// cancelling the handle's calls or by releasing the handle.
#pragma once

#include <chrono>
#include <cstdint>

#include "ModemVELK/Platform/modem_state.h"
#include "VelkHandle/fun_log_sentry.h"

class BootWait {
 public:
  // The time runs from here. `bootstop` may be null.
  BootWait(const CVELKFunLogSentry& call, std::uint32_t timeout_ms, const int* bootstop)
      : call_(call), timeout_ms_(timeout_ms), bootstop_(bootstop) {}

  struct Attempt {
    VELK_RESULT (*make)(int handle, std::uint32_t timeout_ms);
    std::uint32_t (*timeout_ms)(unsigned number);  // of the attempt with this number, from 0
    bool heeds_cancel = true;
  };
  // Until an attempt succeeds. VELK_BOOT_STOPPED, VELK_BOOT_TIMEOUT, VELK_CANCELED,
  // VELK_INVALID_HANDLE, or VELK_FAILED when the modem will never answer.
  VELK_RESULT Repeat(const Attempt& attempt);

  // The caller wants to go on without the modem: Repeat has succeeded, but nothing has answered.
  bool skipped() const { return skipped_; }

  // From now on, each failure has the application processor asked what the modem does. False when
  // it is already known to be of no use to wait.
  bool Watch(std::uint32_t modem);

 private:
  using Clock = std::chrono::steady_clock;

  int StopWord() const;
  void Pause(Clock::time_point end) const;

  const CVELKFunLogSentry& call_;
  const std::uint32_t timeout_ms_;
  const int* const bootstop_;
  const Clock::time_point start_ = Clock::now();
  bool skipped_ = false;
  bool watches_ = false;
  std::uint32_t modem_ = 0;
};
