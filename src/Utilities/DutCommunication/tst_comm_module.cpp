#include "Utilities/DutCommunication/tst_comm_module.h"

#include <snappy.h>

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

void CVelkTstFrameCommModule::TargetFrameRxHandler(std::uint16_t type, std::string_view frame,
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
  std::size_t length;
  std::string plain;
  if (!snappy::GetUncompressedLength(data.data(), data.size(), &length) ||
      length > kLongestUncompressed) {
    trace_.Error().Print("Can not calculate uncompressed length");
  } else if (!snappy::Uncompress(data.data(), data.size(), &plain)) {
    trace_.Error().Print("Uncompression failed");
  } else {
    if (const auto line = trace_.Info()) {
      line.Print("%s(): Uncompressed frameBuffer[%zu]:\n%s", __func__, length,
                 PortableHexDumpToString(plain.data(), length).c_str());
    }
    tunnel_->VirtualChannelRxDispatcher(channel, plain);
  }
}

// The other end joins the pieces again. They are written at once, since others write too.
bool CVelkTstFrameCommModule::SendRequestMessageByTunneling(std::uint8_t channel,
                                                            std::string_view data, bool compress) {
  // What can't be compressed becomes longer, and still has to fit.
  const std::size_t longest = compress ? 56000 : 65535;
  std::string frames;
  do {
    const std::string_view plain = data.substr(0, longest);
    data.remove_prefix(plain.size());
    std::string piece(plain);
    if (compress) {
      snappy::Compress(plain.data(), plain.size(), &piece);
      if (const auto line = trace_.Info()) {
        line.Print("%s(): Compressed[%zu]:\n%s", __func__, piece.size(),
                   PortableHexDumpToString(piece.data(), piece.size()).c_str());
      }
    }
    std::string frame;
    if (!CVelkTstFrameEncoder::EncodeTunnelFrame(channel, piece, &frame)) return false;
    frames += frame;
  } while (!data.empty());
  return ChannelTx(frames);
}

// For the viewer of such files: its version, no time, no flow control.
std::string CVelkTstFrameCommModule::TrafficFileHeader() const {
  return std::string("\x15\0\0\0", 4) + std::string(8, '\xFF') + '\0';
}
