// The patience of a connect: a target that still boots doesn't answer yet.
//
// It belongs to the thread that connects. Other threads end it by the caller's stop word, by
// cancelling the handle's calls or by releasing the handle.
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>

#include "CommonUtility/stop_word.h"
#include "ModemVELK/Platform/Connection/modem_connection.h"
#include "VelkHandle/fun_log_sentry.h"

class BootWait {
 public:
  // The time runs from here. All arguments outlive the wait; `bootstop` may be null.
  BootWait(const CVELKFunLogSentry& call, const HandleSession::Claim& claim,
           const ModemConnectRequest& request, const int* bootstop);

  struct Attempt {
    const char* name;  // in the trace
    VELK_RESULT (*make)(VELK_HANDLE& handle, std::uint32_t timeout_ms);
    std::uint32_t (*timeout_ms)(unsigned number);  // of the attempt with this number, from 0
    bool heeds_cancel = true;
    // Also a caller who goes on without the modem needs it: he gets one attempt, and its result.
    bool is_needed = false;
  };
  // Until an attempt succeeds. VELK_BOOT_STOPPED, VELK_BOOT_TIMEOUT, VELK_CANCELED,
  // VELK_INVALID_HANDLE, or VELK_FAILED when the modem will never answer.
  VELK_RESULT Repeat(const Attempt& attempt);

  // The caller wants to go on without the modem: Repeat has succeeded, but nothing has answered.
  bool skipped() const { return skipped_; }

  // The caller has written the stop word.
  bool IsStopped() const;

  // Time that isn't taken from the target's.
  void Sleep(std::uint32_t ms);
  // From now on, each failure has the application processor asked what the modem does, if there is
  // one that tells. False when it is already known to be of no use to wait.
  bool Watch();

  const CVELKFunLogSentry& call() const { return call_; }
  VELK_HANDLE& handle() const { return *call_.handle(); }
  const HandleSession::Claim& claim() const { return claim_; }
  const ModemConnectRequest& request() const { return request_; }
  const char* port() const { return port_.c_str(); }  // as the trace names it

 private:
  using Clock = std::chrono::steady_clock;

  // After an attempt that failed: VELK_SUCCESS when another one is worth making.
  VELK_RESULT CheckPatience(const Attempt& attempt, VELK_RESULT failure) const;
  void Pause(Clock::time_point end) const;

  const CVELKFunLogSentry& call_;
  const HandleSession::Claim& claim_;
  const ModemConnectRequest& request_;
  const int* const bootstop_;
  const std::string port_;
  Clock::time_point start_ = Clock::now();
  bool skipped_ = false;
  std::optional<std::uint32_t> watched_modem_;
};
