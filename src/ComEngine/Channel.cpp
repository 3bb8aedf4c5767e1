#include "ComEngine/Channel.h"

#include <cstring>

#include "ComEngine/ComEngine.h"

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
