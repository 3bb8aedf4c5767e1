// How long the target takes to answer: while the timer runs, it notes by token when a request left
// and when its confirm came. Any thread may call.
#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <map>
#include <mutex>

#include "CommonUtility/handle_trace.h"

class TokenTimer {
 public:
  void Start();  // forgets all that was noted before
  void Stop() { running_ = false; }
  bool running() const { return running_; }

  // Takes the place of an earlier request with that token, and warns of it.
  void Sent(std::int16_t token, const HandleTrace& trace);
  // False when no such request was noted.
  bool Received(std::int16_t token);

  // Milliseconds from request to confirm by token; 0 while there is no confirm.
  std::map<std::int16_t, std::uint32_t> GetTimes() const;
  std::uint32_t GetTime(std::int16_t token) const;  // 0 also when the request wasn't noted
  std::uint32_t GetReplacedTime() const;            // of those whose token was used again

 private:
  using Clock = std::chrono::steady_clock;
  struct Times {
    Clock::time_point sent;
    Clock::time_point received;
    std::uint32_t Milliseconds() const;
  };

  std::atomic<bool> running_{false};
  mutable std::mutex lock_;
  std::map<std::int16_t, Times> time_map_;
  std::uint32_t replaced_ms_ = 0;
};
