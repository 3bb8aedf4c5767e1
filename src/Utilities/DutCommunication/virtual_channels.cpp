#include "Utilities/DutCommunication/virtual_channels.h"

#include <string>
#include <utility>

#include "CommonUtility/hex_dump.h"

bool VirtualChannels::SetVCRxCb(unsigned modem, VELK_VCReceiveHandler handler, void* argument) {
  if (handler == nullptr) return SetReceiver(modem, nullptr);
  return SetReceiver(modem, [this, handler, argument](std::string_view data) {
    callbacks_->Post([handler, argument, copy = std::string(data)] {
      handler(reinterpret_cast<const unsigned char*>(copy.data()),
              static_cast<unsigned>(copy.size()), argument);
    });
  });
}

bool VirtualChannels::SetReceiver(unsigned modem, Receiver receiver) {
  if (modem >= receivers_.size()) return false;
  auto shared = receiver ? std::make_shared<const Receiver>(std::move(receiver)) : nullptr;
  const std::lock_guard guard(lock_);
  receivers_[modem] = std::move(shared);
  return true;
}

void VirtualChannels::Clear() {
  const std::lock_guard guard(lock_);
  receivers_.fill(nullptr);
}

void VirtualChannels::VirtualChannelRxDispatcher(std::uint8_t channel, std::string_view data) {
  std::shared_ptr<const Receiver> receiver;
  if ((channel & 0xD8) == 0xD8) {  // 0xD8 to 0xDF, and 0xF8 to 0xFF for what came compressed
    const std::lock_guard guard(lock_);
    receiver = receivers_[channel & 0x07];
  }
  if (receiver != nullptr) return (*receiver)(data);
  trace_.Error().Print("%s: Error virtual channel (%d) handler not found", __func__, channel);
  if (const auto line = trace_.Info()) {
    line.Print("%s()[Len:%zu] Dump Unhandled Vitual Channel Data:\n%s", __func__, data.size(),
               PortableHexDumpToString(data.data(), data.size()).c_str());
  }
}
