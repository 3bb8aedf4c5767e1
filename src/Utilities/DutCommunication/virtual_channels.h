// What arrives for the modems on a tunnel: one receiver for each.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DutCommunication/callback_thread.h"
#include "velk/modem_link.h"

class VirtualChannels {
 public:
  VirtualChannels(const HandleTrace& trace, CallbackThread* callbacks)
      : trace_(trace), callbacks_(callbacks) {}

  // Null removes it. False for a modem that doesn't exist. Any thread may call.
  bool SetVCRxCb(unsigned modem, VELK_VCReceiveHandler handler, void* argument);
  // The same for a part of the link. It runs on the thread that serves the link.
  using Receiver = std::function<void(std::string_view data)>;
  bool SetReceiver(unsigned modem, Receiver receiver) {
    return Set(modem, {}, std::move(receiver));
  }
  void Clear();

  // Gives the data to the receiver of the channel's modem.
  void VirtualChannelRxDispatcher(std::uint8_t channel, std::string_view data);

 private:
  static constexpr std::size_t kModems = 9;
  struct ToolHandler {
    VELK_VCReceiveHandler function = nullptr;
    void* argument = nullptr;
  };

  bool Set(unsigned modem, const ToolHandler& handler, Receiver receiver);
  void CallTool(unsigned modem, const std::string& data);

  const HandleTrace trace_;
  CallbackThread* const callbacks_;
  std::mutex lock_;
  std::array<std::shared_ptr<const Receiver>, kModems> receivers_;
  std::array<ToolHandler, kModems> handlers_;  // for the receivers that belong to the tool
};
