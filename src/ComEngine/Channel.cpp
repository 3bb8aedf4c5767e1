#include "ComEngine/Channel.h"

#include <cstring>

#include "ComEngine/ComEngine.h"

namespace {

template <class Hook>
int Store(std::mutex& lock, const void* from, Hook* to) {
  if (!from) return -1;
  std::lock_guard guard(lock);
  *to = *static_cast<const Hook*>(from);
  return 0;
}

template <class Hook>
Hook Copy(std::mutex& lock, const Hook& hook) {
  std::lock_guard guard(lock);
  return hook;
}

}  // namespace

CommChannel::CommChannel(std::atomic<std::uint64_t>* received_bytes)
    : received_bytes_(received_bytes) {
  *received_bytes_ = 0;
}

int CommChannel::DispatchIoctl(std::uint32_t code, void* first, void* second) {
  switch (code) {
    case kInjectReceived:
      return Inject(static_cast<const std::uint8_t*>(first),
                    static_cast<const std::uint32_t*>(second));
    case kSetReceiveHook:
      return Store(hooks_lock_, first, &receive_hook_);
    case kSetStatusCallback:
      return Store(hooks_lock_, first, &status_callback_);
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
  const ChannelReceiveHook hook = Copy(hooks_lock_, receive_hook_);
  return !hook.function || hook.function(data, length, hook.context) == 1;
}

void CommChannel::ReportStatus(ChannelStatus status) {
  const ChannelStatusCallback callback = Copy(hooks_lock_, status_callback_);
  if (callback.function) callback.function(status, callback.context);
}
