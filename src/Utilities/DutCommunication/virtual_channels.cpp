#include "Utilities/DutCommunication/virtual_channels.h"

#include "CommonUtility/hex_dump.h"

bool VirtualChannels::SetVCRxCb(unsigned modem, VELK_VCReceiveHandler handler, void* argument) {
  if (handler == nullptr) return SetReceiver(modem, nullptr);
  return Set(modem, {handler, argument}, [this, modem](std::string_view data) {
    callbacks_->Post([this, modem, copy = std::string(data)] { CallTool(modem, copy); });
  });
}

// Whoever is registered now: the tool may have freed what an earlier handler works with.
void VirtualChannels::CallTool(unsigned modem, const std::string& data) {
  std::unique_lock lock(lock_);
  const ToolHandler handler = handlers_[modem];
  lock.unlock();
  if (handler.function == nullptr) return;
  handler.function(reinterpret_cast<const unsigned char*>(data.data()),
                   static_cast<unsigned>(data.size()), handler.argument);
}

bool VirtualChannels::Set(unsigned modem, const ToolHandler& handler, Receiver receiver) {
  if (modem >= kModems) return false;
  auto shared = receiver ? std::make_shared<const Receiver>(std::move(receiver)) : nullptr;
  const std::lock_guard guard(lock_);
  receivers_[modem] = std::move(shared);
  handlers_[modem] = handler;
  return true;
}

void VirtualChannels::Clear() {
  const std::lock_guard guard(lock_);
  receivers_.fill(nullptr);
  handlers_.fill({});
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
