#include "Utilities/DutCommunication/callback_thread.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "System/callback.h"

namespace {

// An interpreter that has shut down ends each thread that calls it, so what must happen after a
// callback happens in a destructor.
template <class Action>
struct AtEnd {
  ~AtEnd() { action(); }
  const Action action;
};

}  // namespace

CallbackThread::~CallbackThread() {
  Close();
  Join();
}

void CallbackThread::Open() {
  {
    const std::lock_guard guard(lock_);
    open_ = !deadline_;
  }
  changed_.notify_all();  // the thread of the last link goes on
}

void CallbackThread::Post(std::function<void()> callback) {
  const std::lock_guard guard(lock_);
  Add(std::move(callback), 0);
}

void CallbackThread::PostUnlessBehind(std::size_t bytes, std::function<void()> callback,
                                      std::function<void(std::size_t lost)> tell_lost) {
  const std::lock_guard guard(lock_);
  bytes += sizeof(Queued);
  if (queued_bytes_ + bytes > kMostQueued) {
    if (tell_lost != nullptr) ++lost_;
    return;
  }
  if (lost_ != 0 && tell_lost != nullptr) {
    Add([tell = std::move(tell_lost), lost = std::exchange(lost_, 0)] { tell(lost); }, 0);
  }
  Add(std::move(callback), bytes);
}

void CallbackThread::Add(std::function<void()> callback, std::size_t bytes) {
  if (!open_) return;
  if (thread_id_ == 0) {
    if (thread_ != sys::kNoHandle) sys::CloseHandle(thread_);
    thread_ = sys::StartThread([this] { Run(); }, sys::kPriorityInherited, &thread_id_);
  }
  queued_bytes_ += bytes;
  queue_.push_back({std::move(callback), bytes});
  changed_.notify_all();
}

void CallbackThread::Close() {
  std::deque<Queued> forgotten;
  {
    const std::lock_guard guard(lock_);
    open_ = false;
    forgotten.swap(queue_);
    queued_bytes_ = lost_ = 0;
  }
  changed_.notify_all();
}

void CallbackThread::WaitUntilIdle() {
  if (IsCurrent()) return;
  std::unique_lock lock(lock_);
  const auto is_over = [this, last = started_] {
    return thread_id_ == 0 || (open_ && done_ >= last);
  };
  changed_.wait(lock, [&] { return is_over() || deadline_; });
  if (deadline_) changed_.wait_until(lock, *deadline_, is_over);
}

bool CallbackThread::IsCurrent() const {
  const std::lock_guard guard(lock_);
  return thread_id_ == sys::CurrentThreadId();
}

bool CallbackThread::HasThread() const {
  const std::lock_guard guard(lock_);
  return thread_id_ != 0;
}

void CallbackThread::EndBy(Clock::time_point deadline) {
  {
    const std::lock_guard guard(lock_);
    deadline_ = deadline;
  }
  Close();
}

void CallbackThread::Join() {
  if (IsCurrent()) return;  // a callback that ends the process never comes back
  std::unique_lock lock(lock_);
  const sys::Handle thread = std::exchange(thread_, sys::kNoHandle);
  std::uint32_t timeout_ms = sys::kForever;
  if (deadline_) {
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(*deadline_ - Clock::now());
    timeout_ms = static_cast<std::uint32_t>(std::max<std::int64_t>(left.count(), 0));
  }
  lock.unlock();
  if (thread == sys::kNoHandle) return;
  sys::Wait(thread, timeout_ms);
  sys::CloseHandle(thread);
}

void CallbackThread::Run() {
  std::unique_lock lock(lock_);
  const AtEnd ended{[this] {
    open_ = false;  // an interpreter that is gone takes no further calls
    thread_id_ = 0;
    changed_.notify_all();
  }};
  for (;;) {
    changed_.wait(lock, [this] { return !open_ || !queue_.empty(); });
    if (!open_) return;
    ++started_;
    queued_bytes_ -= queue_.front().bytes;
    const AtEnd done{[&] {
      lock.lock();
      done_ = started_;
      changed_.notify_all();
    }};
    const std::function<void()> callback = std::move(queue_.front().callback);
    queue_.pop_front();
    lock.unlock();
    try {
      const sys::HostSignals signals;
      callback();
    } catch (const std::exception& error) {
      trace_.Error().Print("%s(): %s", __func__, error.what());
    }
  }
}
