#include "simulator/frames/stream.h"

#include <snappy.h>

namespace simulator {
namespace {

// In pieces that fit into a frame, even when they can't be compressed.
std::string SendThrough(const Tunnel& tunnel, std::string_view bytes) {
  constexpr std::size_t kPiece = 32768;
  Packet packet;
  packet.content = Packet::kTunnel;
  packet.tunnel = tunnel;
  std::string frames;
  while (!bytes.empty()) {
    packet.local = bytes.substr(0, kPiece);
    bytes.remove_prefix(packet.local.size());
    if (tunnel.compressed) {
      const std::string plain = packet.local;
      snappy::Compress(plain.data(), plain.size(), &packet.local);
    }
    frames += MakeFrame(packet);
  }
  return frames;
}

}  // namespace

void Stream::Read(std::string_view bytes, const Handler& handler) {
  received_ += bytes;
  CutFrames(&received_, std::nullopt, handler);
}

void Stream::ForgetRest() {
  received_.clear();
  tunnels_.clear();
}

void Stream::CutFrames(std::string* received, const std::optional<Tunnel>& tunnel,
                       const Handler& handler) {
  std::string_view rest = *received;
  while (true) {
    Cut cut = CutFrame(rest, tunnel ? FlowControl::kNone : flow_control_);
    if (cut.kind == Cut::kIncomplete) break;
    rest.remove_prefix(cut.size);
    if (cut.kind == Cut::kFiller) continue;
    const bool is_good = cut.kind == Cut::kPacket && Take(&cut.packet, tunnel, handler);
    if (!is_good) rubbish_ += cut.size;
  }
  received->erase(0, received->size() - rest.size());
}

bool Stream::Take(Packet* packet, const std::optional<Tunnel>& tunnel, const Handler& handler) {
  if (packet->content == Packet::kTunnel) {
    if (tunnel) return false;
    std::string bytes = packet->local;
    if (packet->tunnel->compressed &&
        !snappy::Uncompress(packet->local.data(), packet->local.size(), &bytes)) {
      return false;
    }
    if (packet->tunnel->modem == raw_modem_) {
      packet->local = std::move(bytes);
      handler(*packet);
      return true;
    }
    std::string& received = tunnels_[packet->tunnel->modem];
    received += bytes;
    CutFrames(&received, packet->tunnel, handler);
    return true;
  }
  if (protocol_ && packet->protocol != *protocol_) return false;
  packet->tunnel = tunnel;
  handler(*packet);
  return true;
}

std::string Stream::Write(const Packet& packet) const {
  std::string frame = packet.content == Packet::kTunnel ? packet.local : MakeFrame(packet);
  if (packet.tunnel) frame = SendThrough(*packet.tunnel, frame);
  return EscapeForFlowControl(frame, flow_control_);
}

}  // namespace simulator
