#include "Utilities/DutCommunication/callback_thread.h"

#include <exception>
#include <utility>

namespace {
constexpr std::size_t kMostQueued = 1024;
}

void CallbackThread::End() {
  Close();
  {
    const std::lock_guard guard(lock_);
    ended_ = true;
  }
  changed_.notify_all();
  if (thread_ == sys::kNoHandle) return;
  if (IsCurrent()) return;  // a callback that ends the process never comes back
  sys::Wait(thread_, sys::kForever);
  sys::CloseHandle(std::exchange(thread_, sys::kNoHandle));
}

void CallbackThread::Open() {
  const std::lock_guard guard(lock_);
  open_ = true;
}

void CallbackThread::Close() {
  std::deque<std::function<void()>> forgotten;
  {
    const std::lock_guard guard(lock_);
    open_ = false;
    forgotten.swap(queue_);
  }
  changed_.notify_all();
}

void CallbackThread::Post(std::function<void()> callback) {
  const bool may_wait = !IsCurrent();  // nobody else would make room
  {
    std::unique_lock lock(lock_);
    changed_.wait(lock, [&] { return !may_wait || !open_ || queue_.size() < kMostQueued; });
    if (!open_) return;
    if (thread_ == sys::kNoHandle) {
      thread_ = sys::StartThread([this] { Run(); }, sys::kPriorityInherited, &thread_id_);
    }
    queue_.push_back(std::move(callback));
  }
  changed_.notify_all();
}

void CallbackThread::WaitUntilIdle() {
  if (IsCurrent()) return;
  std::unique_lock lock(lock_);
  changed_.wait(lock, [this] { return !running_; });
}

bool CallbackThread::IsCurrent() const {
  const std::lock_guard guard(lock_);
  return thread_id_ == sys::CurrentThreadId();
}

void CallbackThread::Run() {
  std::unique_lock lock(lock_);
  for (;;) {
    changed_.wait(lock, [this] { return ended_ || !queue_.empty(); });
    if (ended_) return;
    std::function<void()> callback = std::move(queue_.front());
    queue_.pop_front();
    running_ = true;
    lock.unlock();
    changed_.notify_all();
    try {
      callback();
    } catch (const std::exception& error) {
      trace_.Error().Print("%s(): %s", __func__, error.what());
    }
    callback = nullptr;
    lock.lock();
    running_ = false;
    changed_.notify_all();
  }
}
