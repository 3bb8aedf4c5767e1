// A channel without a link: what is written to it comes back at once as received, on the writing
// thread. It replays recorded traffic, and carries connections whose bytes travel inside another.
#pragma once

#include <atomic>
#include <map>

#include "ComEngine/channel.h"

class ReplayChannel final : public CommChannel {
 public:
  using CommChannel::CommChannel;

  // Before Start. With routes, the first byte of a written block says which receiver gets the rest.
  void AddRoute(std::uint8_t key, DataReceiver* receiver) { routes_[key] = receiver; }

  bool Start() override;
  void Close() override { connected_ = false; }
  bool Write(const std::uint8_t* data, std::uint32_t length) override;
  std::string GetDescription() const override { return "Replay"; }

 private:
  std::atomic<bool> connected_{false};
  std::map<std::uint8_t, DataReceiver*> routes_;
};
