#include "ComEngine/channel.h"

#include <cstring>
#include <utility>

#include "ComEngine/Osal/thread.h"
#include "ComEngine/com_engine.h"

CommChannel::CommChannel(std::atomic<std::uint64_t>* received_bytes)
    : received_bytes_(received_bytes), stop_event_(OsalCreateEvent()) {
  *received_bytes_ = 0;
}

CommChannel::~CommChannel() { OsalCloseEvent(stop_event_); }

void CommChannel::RequestStop() { OsalSetEvent(stop_event_); }

bool CommChannel::StopRequested(std::uint32_t wait_ms) const {
  return sys::Wait(stop_event_, wait_ms).status != sys::WaitStatus::kTimeout;
}

bool CommChannel::StartReceiveThread(std::function<void()> body) {
  OsalResetEvent(stop_event_);
  stopped_ = false;
  const auto run = [this, body = std::move(body)] {
    body();
    stopped_ = true;
  };
  thread_ = OsalCreateThread(run, sys::kPriorityInherited, &thread_id_);
  if (thread_ == sys::kNoHandle) stopped_ = true;
  return thread_ != sys::kNoHandle;
}

bool CommChannel::StopReceiveThread() {
  RequestStop();
  if (OsalIsSameThread(sys::CurrentThreadId(), thread_id_) || thread_ == sys::kNoHandle) {
    return false;
  }
  // A request may end just the transfer under way, and the next may have begun in that moment.
  while (sys::Wait(thread_, 100).status == sys::WaitStatus::kTimeout) RequestStop();
  OsalCloseThread(std::exchange(thread_, sys::kNoHandle));
  return true;
}

int CommChannel::DispatchIoctl(std::uint32_t code, void* first, void* second) {
  switch (code) {
    case kInjectReceived:
      return Inject(static_cast<const std::uint8_t*>(first),
                    static_cast<const std::uint32_t*>(second));
    case kSetReceiveHook:
      return receive_hook_.Set(first);
    case kSetStatusCallback:
      return status_callback_.Set(first);
    case kGetDescription:
      return CopyDescription(GetDescription(), static_cast<char*>(first),
                             static_cast<std::uint32_t*>(second));
    default:
      return Ioctl(code, first, second);
  }
}

int CommChannel::Inject(const std::uint8_t* data, const std::uint32_t* length) {
  if (!receiver_ || !data || !length) return -1;
  if (!PassReceiveHook(data, *length)) return 0;
  if (!receiver_->Feed(data, *length)) return -1;
  CountReceived(*length);
  return 0;
}

int CommChannel::CopyDescription(const std::string& text, char* buffer, std::uint32_t* size) {
  if (!size) return -1;
  const std::uint32_t available = *size;
  *size = static_cast<std::uint32_t>(text.size() + 1);
  if (!buffer) return 0;
  if (available < *size) return -1;
  std::memcpy(buffer, text.c_str(), *size);
  return 0;
}

bool CommChannel::PassReceiveHook(const std::uint8_t* data, std::uint32_t length) {
  const ChannelReceiveHook hook = receive_hook_.Get();
  return !hook.function || hook.function(data, length, hook.context) == 1;
}

void CommChannel::ReportStatus(ChannelStatus status) {
  const ChannelStatusCallback callback = status_callback_.Get();
  if (callback.function) callback.function(status, callback.context);
}
