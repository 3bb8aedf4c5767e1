#include "Utilities/DutCommunication/tst_comm_module.h"

#include <snappy-c.h>

#include "Utilities/FrameCodec/tst_codec.h"
#include "Utilities/FrameSimulator/frame_ut_engine.h"

namespace {

constexpr char kFrameStart = '\x55';  // frames of the second kind also come within a stalled one
constexpr std::size_t kLongestUncompressed = 2 << 20;
constexpr std::uint8_t kFirstCompressedChannel = 0xF0;

bool IsConfirm(std::uint8_t channel) {
  return channel == 0x60 || (channel >= 0xB0 && channel <= 0xB7);
}
bool IsVirtualChannel(std::uint8_t channel) { return channel >> 4 == 0xD || channel >> 4 == 0xF; }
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

const FrameUtProtocol* CVelkTstFrameCommModule::GetFrameUtProtocol() const {
  return &kTstFrameUtEngine;
}

void CVelkTstFrameCommModule::TargetFrameRxHandler(std::uint16_t type, std::string_view frame,
                                                   const FCRxExtraParam_s& /*extra*/) {
  const std::uint8_t channel = TstFrameChannel(frame);
  if (type == kTstFrame && frame.starts_with(kFrameStart)) got_frame_ = true;
  if (type == kTstUnknown) {
    trace_.Warning().Print("Get Unknown Frame Type(0x%x), size(%zu).", channel, frame.size());
  } else if (type == kTstBadChecksum) {
    trace_.Error().Print("Get FrameComm Error Even(0x%x), size(%zu).", channel, frame.size());
  } else if (type != kTstFrame) {
    trace_.Warning().Print("Get Unknown Frame Type and drop(0x%x), size(%zu).", channel,
                           frame.size());
  } else if (tunnel_ != nullptr && IsVirtualChannel(channel)) {
    ReceiveTunnelData(channel, TstPayload(frame));
  } else if (receiver_ == nullptr) {
    trace_.Warning().Print("Internal error! No AP confirm handler!");
  } else if (IsConfirm(channel)) {
    ReceiveConfirm(frame);
  } else if (IsSysTrace(channel)) {
    ReceiveSysTrace(frame);
  }
}

// A target doesn't escape the start byte. On a port that was opened within a frame, the parser may
// take data for a head and wait for up to 64 KiB, which a quiet target never sends. While good
// frames come it is left alone, since the one under way would be lost.
void CVelkTstFrameCommModule::Resynchronize() {
  if (!got_frame_.exchange(false)) engine_->Ioctl(kResetReceivers, nullptr, nullptr);
}

// The trace gets the length alone, here and for what is sent: a tunnel carries keys like all else.
void CVelkTstFrameCommModule::ReceiveTunnelData(std::uint8_t channel, std::string_view data) {
  if (channel < kFirstCompressedChannel) return tunnel_->VirtualChannelRxDispatcher(channel, data);
  std::size_t length;
  snappy_status status = snappy_uncompressed_length(data.data(), data.size(), &length);
  if (status == SNAPPY_OK && length > kLongestUncompressed) status = SNAPPY_BUFFER_TOO_SMALL;
  if (status != SNAPPY_OK) {
    return trace_.Error().Print("Can not calculate uncompressed length. status: %d", status);
  }
  std::string plain(length, '\0');
  status = snappy_uncompress(data.data(), data.size(), plain.data(), &length);
  if (status != SNAPPY_OK) return trace_.Error().Print("Uncompression failed. status: %d", status);
  trace_.Info().Print("TargetFrameRxHandler(): Uncompressed frameBuffer[%zu]:", length);
  tunnel_->VirtualChannelRxDispatcher(channel, plain);
}

// The other end joins the pieces again. They are written at once, since others write too.
bool CVelkTstFrameCommModule::SendRequestMessageByTunneling(std::uint8_t channel,
                                                            std::string_view data, bool compress) {
  // What can't be compressed becomes longer, and still has to fit.
  const std::size_t longest = compress ? 56000 : 65535;
  std::string frames, frame, compressed;
  do {
    std::string_view piece = data.substr(0, longest);
    data.remove_prefix(piece.size());
    if (compress) {
      std::size_t length = snappy_max_compressed_length(piece.size());
      compressed.resize(length);
      if (const int status =
              snappy_compress(piece.data(), piece.size(), compressed.data(), &length)) {
        trace_.Error().Print("Compression failed. status(%d)", status);
        return false;
      }
      piece = {compressed.data(), length};
      trace_.Info().Print("%s(): Compressed[%zu]:", __func__, length);
    }
    if (!CVelkTstFrameEncoder::EncodeTunnelFrame(channel, piece, &frame)) return false;
    frames += frame;
  } while (!data.empty());
  return ChannelTx(frames);
}

// For the viewer of such files: its version, no time, no flow control.
std::string CVelkTstFrameCommModule::TrafficFileHeader() const {
  return std::string("\x15\0\0\0", 4) + std::string(8, '\xFF') + '\0';
}
