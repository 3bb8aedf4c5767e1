#include "ComEngine/replay_channel.h"

bool ReplayChannel::Start() {
  connected_ = true;
  return true;
}

bool ReplayChannel::Write(const std::uint8_t* data, std::uint32_t length) {
  if (!connected_ || data == nullptr || length == 0) return false;
  DataReceiver* receiver = receiver_;
  if (!routes_.empty()) {
    const auto route = routes_.find(*data);
    receiver = route == routes_.end() ? nullptr : route->second;
    ++data;
    --length;
  }
  if (receiver == nullptr || !receiver->Feed(data, length)) return false;
  CountReceived(length);
  return true;
}
