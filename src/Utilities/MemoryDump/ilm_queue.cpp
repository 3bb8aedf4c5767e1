#include "Utilities/MemoryDump/ilm_queue.h"

#include <chrono>
#include <utility>

#include "Utilities/FrameCodec/dhl_codec.h"

namespace {

constexpr std::size_t kMostQueued = 64 << 20;

}  // namespace

IlmQueue::IlmQueue(const DumpLog& log, const CVelkDbParser& database)
    : log_(log), header_(database, kHeader), msg_id_(database, kHeader, "msg_id") {}

void IlmQueue::OnFrameNotification(std::string_view frame) {
  const auto content = DhlContent(frame);
  PrimitiveMessage parts;
  if (!content || !header_.FindParts(*content, &parts)) {
    log_.Error().Print("frame size does not equal to header's payload size");
    return;
  }
  IlmStruct report{static_cast<std::uint32_t>(msg_id_.Read(content->data())),
                   std::string(parts.local), std::string(parts.peer)};
  {
    std::unique_lock lock(lock_);
    changed_.wait(lock, [this] { return closed_ || size_ < kMostQueued; });
    if (closed_) return;
    size_ += report.size();
    reports_.push_back(std::move(report));
  }
  changed_.notify_all();
}

void IlmQueue::Clear() {
  {
    const std::lock_guard guard(lock_);
    reports_.clear();
    size_ = 0;
  }
  changed_.notify_all();
}

void IlmQueue::Close() {
  {
    const std::lock_guard guard(lock_);
    closed_ = true;
    reports_.clear();
  }
  changed_.notify_all();
}

bool IlmQueue::IsClosed() {
  const std::lock_guard guard(lock_);
  return closed_;
}

std::optional<IlmStruct> IlmQueue::Next(std::uint32_t msg_id, std::uint32_t timeout_ms) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(timeout_ms);
  std::unique_lock lock(lock_);
  while (changed_.wait_until(lock, end, [this] { return closed_ || !reports_.empty(); })) {
    if (closed_) break;
    IlmStruct report = std::move(reports_.front());
    reports_.pop_front();
    size_ -= report.size();
    changed_.notify_all();
    if (report.msg_id == msg_id) return report;
    // A target that sends nothing but its log keeps the queue from running dry.
    if (std::chrono::steady_clock::now() > end) break;
  }
  return std::nullopt;
}
