#include "CommonUtility/trace_listeners.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "System/callback.h"
#include "System/text.h"

namespace TLogger {
namespace {
constexpr std::chrono::milliseconds kLongestWait{3000};  // for a callback that is removed
}

int Listeners::Add(int level_mask, LogListenerCallback callback) {
  const std::lock_guard lock(lock_);
  if (!callback || stopped_) return -1;
  if (thread_ == sys::kNoHandle) {
    thread_ = sys::StartThread([self = shared_from_this()] { self->Run(); },
                               sys::kPriorityInherited, &thread_id_);
    if (thread_ == sys::kNoHandle) return -1;
  }
  listeners_.emplace(next_id_, Listener{level_mask, std::move(callback)});
  return next_id_++;
}

bool Listeners::Remove(int id) {
  std::unique_lock lock(lock_);
  if (listeners_.erase(id) == 0) return false;
  if (sys::CurrentThreadId() != thread_id_)
    changed_.wait_for(lock, kLongestWait, [&] { return called_id_ != id; });
  return true;
}

bool Listeners::Want(int level) const {
  const std::lock_guard lock(lock_);
  return std::any_of(listeners_.begin(), listeners_.end(),
                     [&](const auto& entry) { return (entry.second.level_mask & level) != 0; });
}

void Listeners::Post(int level, std::string line) {
  const std::lock_guard lock(lock_);
  if (queued_bytes_ + line.size() > kMostQueued) {
    ++lost_lines_;
    return;
  }
  if (queue_.empty()) changed_.notify_all();
  if (const std::size_t lost = std::exchange(lost_lines_, 0)) {
    queue_.push_back({level, sys::Format("%zu lines lost: a listener is too slow\n", lost)});
  }
  queued_bytes_ += line.size();
  queue_.push_back({level, std::move(line)});
}

void Listeners::Stop() {
  std::unique_lock lock(lock_);
  stopped_ = true;
  changed_.notify_all();
  const sys::Handle thread = std::exchange(thread_, sys::kNoHandle);
  const bool from_callback = sys::CurrentThreadId() == thread_id_;
  lock.unlock();
  if (thread == sys::kNoHandle) return;
  if (!from_callback) sys::Wait(thread, sys::PatienceAtEnd());
  sys::CloseHandle(thread);
}

void Listeners::Run() {
  std::unique_lock lock(lock_);
  while (!stopped_) {
    queued_bytes_ = 0;
    for (const QueuedLine& line : std::exchange(queue_, {})) Deliver(line, &lock);
    changed_.wait(lock, [&] { return stopped_ || !queue_.empty(); });
  }
}

void Listeners::Deliver(const QueuedLine& line, std::unique_lock<std::mutex>* lock) {
  int id = 0;
  for (auto next = listeners_.begin(); next != listeners_.end() && !stopped_;
       next = listeners_.upper_bound(id)) {
    id = next->first;
    if ((next->second.level_mask & line.level) == 0) continue;
    const LogListenerCallback callback = next->second.callback;
    called_id_ = id;
    lock->unlock();
    callback(line.level, line.text.c_str());
    lock->lock();
    called_id_ = 0;
    changed_.notify_all();
  }
}

}  // namespace TLogger
