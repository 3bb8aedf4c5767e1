#include "ComEngine/queued_receiver.h"

#include <utility>
#include <vector>

#include "ComEngine/Osal/thread.h"
#include "ComEngine/engine_log.h"

namespace {

constexpr std::size_t kBlockSize = 65'536;
constexpr std::uint32_t kReadTimeoutMs = 10;

// The receiver whose thread this is.
thread_local const QueuedReceiver* g_running = nullptr;

}  // namespace

bool QueuedReceiver::Start() {
  Stop();
  if (!queue_.Open(queue_size_)) return false;
  thread_ = OsalCreateThread([this] { Run(); }, sys::kPriorityInherited);
  if (thread_ == sys::kNoHandle) queue_.Close();
  return thread_ != sys::kNoHandle;
}

void QueuedReceiver::Stop() {
  queue_.Close();
  if (thread_ == sys::kNoHandle) return;
  OsalJoinThread(thread_);
  OsalCloseThread(std::exchange(thread_, sys::kNoHandle));
  if (thread_name_ == nullptr) return;
  EngineLogPrintf(1, "[%s] %s thread stop!", thread_name_, thread_name_);
}

bool QueuedReceiver::Feed(const std::uint8_t* data, std::size_t length) {
  const bool taken = queue_.Write(data, length);
  if (!taken && queue_.IsOpen()) {
    EngineLogStream("ERROR") << "Check in to data memory buffer failed";
  }
  return taken;
}

void QueuedReceiver::Reset(std::int32_t argument) {
  if (argument != 0) return;
  const std::lock_guard guard(reset_lock_);
  if (queue_.IsOpen()) ++resets_wanted_;
}

void QueuedReceiver::WaitForReset() {
  if (g_running == this) return;
  std::unique_lock lock(reset_lock_);
  reset_done_.wait(lock, [this, wanted = resets_wanted_] { return resets_done_ >= wanted; });
}

void QueuedReceiver::Run() {
  g_running = this;
  std::vector<std::uint8_t> block(kBlockSize);
  while (queue_.IsOpen()) {
    const std::size_t size = queue_.Read(block.data(), block.size(), kReadTimeoutMs);
    if (size != 0) parser_->Consume({block.data(), size});
    if (queue_.IsEmpty()) ResetIfWanted();
  }
  ResetIfWanted();  // nobody must wait for a thread that has gone
}

void QueuedReceiver::ResetIfWanted() {
  std::unique_lock lock(reset_lock_);
  const std::uint64_t wanted = resets_wanted_;
  if (wanted == resets_done_) return;
  lock.unlock();  // the parser may call back
  parser_->Abandon();
  lock.lock();
  resets_done_ = wanted;
  reset_done_.notify_all();
}
