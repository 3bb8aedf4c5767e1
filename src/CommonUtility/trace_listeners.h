// The listeners of one logger and the thread that calls them.
//
// The thread shares this object, so a callback that doesn't return in time never outlives what it
// uses. No lock is held while a callback runs: it may call the logger.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "CommonUtility/trace.h"
#include "System/wait.h"

namespace TLogger {

class Listeners : public std::enable_shared_from_this<Listeners> {
 public:
  int Add(int level_mask, LogListenerCallback callback);  // starts the thread when it is the first
  bool Remove(int id);
  bool Want(int level) const;
  // A line is lost while listeners are behind by more than kMostQueued bytes. They learn how many.
  void Post(int level, std::string line);
  static constexpr std::size_t kMostQueued = 32 << 20;
  void Stop();  // drops the lines that are still queued

 private:
  struct Listener {
    int level_mask;
    LogListenerCallback callback;
  };
  struct QueuedLine {
    int level;
    std::string text;
  };

  void Run();
  void Deliver(const QueuedLine& line, std::unique_lock<std::mutex>* lock);

  mutable std::mutex lock_;
  std::condition_variable changed_;
  std::map<int, Listener> listeners_;  // by id, which is the order of registration
  std::vector<QueuedLine> queue_;
  std::size_t queued_bytes_ = 0;
  std::size_t lost_lines_ = 0;
  int next_id_ = 2454;
  int called_id_ = 0;  // the listener whose callback runs now
  bool stopped_ = false;
  sys::Handle thread_ = sys::kNoHandle;
  std::uint32_t thread_id_ = 0;
};

}  // namespace TLogger
