// Runs the callbacks of callers, one after the other, away from the threads that serve the link. So
// a slow callback holds back other callbacks alone, and may use the library as any thread may.
//
// The thread starts with the first callback and ends when the link closes: tools that only make
// blocking calls never have it, nor has a program that disconnects before it forks.
#pragma once

#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>

#include "CommonUtility/handle_trace.h"
#include "System/wait.h"

class CallbackThread {
 public:
  explicit CallbackThread(const HandleTrace& trace) : trace_(trace) {}
  ~CallbackThread();
  CallbackThread(const CallbackThread&) = delete;
  CallbackThread& operator=(const CallbackThread&) = delete;

  void Open();
  // Never waits, since the threads that serve the link call it. Does nothing when closed.
  void Post(std::function<void()> callback);
  // For what a target may say without end: it is lost while such callbacks are behind by more than
  // kMostQueued bytes. `tell_lost` then runs before the next one, and learns how many were.
  void PostUnlessBehind(std::size_t bytes, std::function<void()> callback,
                        std::function<void(std::size_t lost)> tell_lost = nullptr);
  static constexpr std::size_t kMostQueued = 8 << 20;
  // Forgets what is queued, and takes nothing more.
  void Close();
  // Waits for the callback under way, unless that is the one which asks. When closed, the thread
  // has ended then, too.
  void WaitUntilIdle();
  bool IsCurrent() const;  // whether a callback of this thread asks
  bool HasThread() const;

  // For the end of the library: closes for good, and from now on nobody waits for a callback longer
  // than until then.
  using Clock = std::chrono::steady_clock;
  void EndBy(Clock::time_point deadline);
  // Waits for the thread of a closed link.
  void Join();

 private:
  struct Queued {
    std::function<void()> callback;
    std::size_t bytes;
  };

  void Add(std::function<void()> callback, std::size_t bytes);  // with the lock held
  void Run();

  const HandleTrace trace_;
  mutable std::mutex lock_;
  std::condition_variable changed_;
  std::deque<Queued> queue_;
  std::size_t queued_bytes_ = 0;
  std::size_t lost_ = 0;
  bool open_ = false;
  std::uint64_t started_ = 0, done_ = 0;  // callbacks
  std::optional<Clock::time_point> deadline_;
  sys::Handle thread_ = sys::kNoHandle;
  std::uint32_t thread_id_ = 0;  // 0 once it has ended
};
