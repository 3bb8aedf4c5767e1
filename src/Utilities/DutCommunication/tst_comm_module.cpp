#include "Utilities/DutCommunication/tst_comm_module.h"

#include <snappy-c.h>

#include "CommonUtility/HexDump.h"
#include "Utilities/FrameCodec/tst_codec.h"

namespace {

constexpr std::size_t kLongestUncompressed = 2 << 20;

bool IsConfirm(std::uint8_t channel) {
  return channel == 0x60 || (channel >= 0xB0 && channel <= 0xB7);
}
bool IsSysTrace(std::uint8_t channel) {
  return channel == 0x65 || (channel >= 0xB8 && channel <= 0xBF);
}

std::unique_ptr<const IVelkFrameDecoder> MakeDecoder(const HandleTrace& trace,
                                                     const CVelkDbParser& database, bool of_ap) {
  if (of_ap) return std::make_unique<CVelkApConfirmTstFrameDecoder>(trace);
  return std::make_unique<CVelkConfirmTstFrameDecoder>(trace, database);
}

}  // namespace

CVelkTstFrameCommModule::CVelkTstFrameCommModule(const HandleTrace& trace,
                                                 const CVelkDbParser& database,
                                                 FrameReceiver* receiver, VirtualChannels* tunnel)
    : IVelkFrameCommBase(trace, kTstEngine, receiver,
                         std::make_unique<CVelkRequestTstFrameEncoder>(trace, database),
                         MakeDecoder(trace, database, tunnel != nullptr)),
      tunnel_(tunnel) {}

void CVelkTstFrameCommModule::OnFrame(std::uint16_t type, std::string_view frame,
                                      const FCRxExtraParam_s& /*extra*/) {
  const std::uint8_t channel = TstFrameChannel(frame);
  if (type == kTstBadChecksum) {
    trace_.Error().Print("Get FrameComm Error Even(0x%x), size(%zu).", channel, frame.size());
  } else if (type != kTstFrame) {
    trace_.Warning().Print("Get Unknown Frame Type(0x%x), size(%zu).", channel, frame.size());
  } else if (IsConfirm(channel)) {
    ReceiveConfirm(frame);
  } else if (IsSysTrace(channel)) {
    ReceiveSysTrace(frame);
  } else if (tunnel_ != nullptr && channel >= 0xF0) {
    OnCompressedData(channel, TstPayload(frame));
  } else if (tunnel_ != nullptr && channel >= 0xD0 && channel <= 0xDF) {
    tunnel_->VirtualChannelRxDispatcher(channel, TstPayload(frame));
  }
}

void CVelkTstFrameCommModule::OnCompressedData(std::uint8_t channel, std::string_view data) {
  std::size_t length = 0;
  if (snappy_uncompressed_length(data.data(), data.size(), &length) != SNAPPY_OK ||
      length > kLongestUncompressed) {
    trace_.Error().Print("Can not calculate uncompressed length");
    return;
  }
  std::string plain(length, '\0');
  if (snappy_uncompress(data.data(), data.size(), plain.data(), &length) != SNAPPY_OK) {
    trace_.Error().Print("Uncompression failed");
    return;
  }
  if (const auto line = trace_.Info()) {
    line.Print("%s(): Uncompressed frameBuffer[%zu]:\n%s", __func__, length,
               PortableHexDumpToString(plain.data(), length).c_str());
  }
  tunnel_->VirtualChannelRxDispatcher(channel, plain);
}

bool CVelkTstFrameCommModule::SendRequestMessageByTunneling(std::uint8_t channel,
                                                            std::string_view data, bool compress) {
  std::string compressed;
  if (compress) {
    std::size_t length = snappy_max_compressed_length(data.size());
    compressed.resize(length);
    if (snappy_compress(data.data(), data.size(), compressed.data(), &length) != SNAPPY_OK) {
      trace_.Error().Print("Compression failed");
      return false;
    }
    compressed.resize(length);
    if (const auto line = trace_.Info()) {
      line.Print("%s(): Compressed[%zu]:\n%s", __func__, length,
                 PortableHexDumpToString(compressed.data(), length).c_str());
    }
    data = compressed;
  }
  std::string frame;
  return CVelkTstFrameEncoder::EncodeTunnelFrame(channel, data, &frame) && ChannelTx(frame);
}

// For the viewer of such files: its version, no time, no flow control.
std::string CVelkTstFrameCommModule::TrafficFileHeader() const {
  return std::string("\x15\0\0\0", 4) + std::string(8, '\xFF') + '\0';
}
