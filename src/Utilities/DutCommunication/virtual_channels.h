// What arrives for the modems on a tunnel: one handler for each.
#pragma once

#include <array>
#include <cstdint>
#include <mutex>
#include <string_view>

#include "CommonUtility/HandleTrace.h"
#include "velk/modem_link.h"

class VirtualChannels {
 public:
  explicit VirtualChannels(const HandleTrace& trace) : trace_(trace) {}

  // Null removes it. False for a modem that doesn't exist. Any thread may call.
  bool SetVCRxCb(unsigned modem, VELK_VCReceiveHandler handler, void* argument);
  void Clear();

  // Gives the data to the handler of the channel's modem, on the receive thread.
  void VirtualChannelRxDispatcher(std::uint8_t channel, std::string_view data);

 private:
  struct Handler {
    VELK_VCReceiveHandler function = nullptr;
    void* argument = nullptr;
  };

  const HandleTrace trace_;
  std::mutex lock_;
  std::array<Handler, 9> handlers_;
};
