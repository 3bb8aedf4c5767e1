#include "Utilities/DutCommunication/virtual_channels.h"

#include "CommonUtility/HexDump.h"

bool VirtualChannels::SetVCRxCb(unsigned modem, VELK_VCReceiveHandler handler, void* argument) {
  if (modem >= handlers_.size()) return false;
  const std::lock_guard guard(lock_);
  handlers_[modem] = {handler, argument};
  return true;
}

void VirtualChannels::Clear() {
  const std::lock_guard guard(lock_);
  handlers_.fill({});
}

void VirtualChannels::VirtualChannelRxDispatcher(std::uint8_t channel, std::string_view data) {
  Handler handler;
  if ((channel & 0xD8) == 0xD8) {  // 0xD8 to 0xDF, and 0xF8 to 0xFF for what came compressed
    const std::lock_guard guard(lock_);
    handler = handlers_[channel & 0x07];
  }
  if (handler.function != nullptr) {
    handler.function(reinterpret_cast<const unsigned char*>(data.data()),
                     static_cast<unsigned>(data.size()), handler.argument);
    return;
  }
  trace_.Error().Print("%s: Error virtual channel (%d) handler not found", __func__, channel);
  if (const auto line = trace_.Info()) {
    line.Print("%s()[Len:%zu] Dump Unhandled Vitual Channel Data:\n%s", __func__, data.size(),
               PortableHexDumpToString(data.data(), data.size()).c_str());
  }
}
