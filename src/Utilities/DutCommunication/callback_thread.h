// Runs the callbacks of callers, one after the other, away from the threads that serve the link. So
// a slow callback holds back other callbacks alone, and may use the library as any thread may.
//
// The thread starts with the first callback: tools that only make blocking calls never have it.
#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>

#include "CommonUtility/handle_trace.h"
#include "System/wait.h"

class CallbackThread {
 public:
  explicit CallbackThread(const HandleTrace& trace) : trace_(trace) {}
  ~CallbackThread() { End(); }
  CallbackThread(const CallbackThread&) = delete;
  CallbackThread& operator=(const CallbackThread&) = delete;

  void Open();
  // Waits while too many are queued. Does nothing when closed.
  void Post(std::function<void()> callback);
  // Forgets what is queued, and takes nothing more.
  void Close();
  // Closes, and ends the thread for good.
  void End();
  // Waits for the callback under way, unless that is the one which asks.
  void WaitUntilIdle();
  bool IsCurrent() const;  // whether a callback of this thread asks

 private:
  void Run();

  const HandleTrace trace_;
  mutable std::mutex lock_;
  std::condition_variable changed_;
  std::deque<std::function<void()>> queue_;
  bool open_ = false;
  bool running_ = false;  // a callback
  bool ended_ = false;
  sys::Handle thread_ = sys::kNoHandle;
  std::uint32_t thread_id_ = 0;
};
