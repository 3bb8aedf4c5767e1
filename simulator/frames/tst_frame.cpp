// 55, length, channel, payload, exclusive or of all before. An escape keeps the first byte out of
// the rest.
#include <cstring>
#include <optional>

#include "messages/modem/link.h"
#include "simulator/frames/protocols.h"

namespace simulator {
namespace {

constexpr std::uint8_t kStart = 0x55;
constexpr std::uint8_t kShortStart = 0xA5;  // of frames without escapes, for traces
constexpr std::uint8_t kEscape = 0x5A;

// What the two sides use each channel for, and the channel of modem 0; others follow it.
constexpr std::uint8_t kFirstModem = 0x64;
constexpr std::uint8_t kOtherModems = 0xA0;
constexpr std::uint8_t kAp = 0x66;
constexpr std::uint8_t kTunnel = 0xD0;
constexpr std::uint8_t kCompressedTunnel = 0xF0;

constexpr std::uint8_t kFirstModemAnswer = 0x60;
constexpr std::uint8_t kOtherModemsAnswer = 0xB0;
constexpr std::uint8_t kFirstModemTrace = 0x65;
constexpr std::uint8_t kOtherModemsTrace = 0xB8;
constexpr std::uint8_t kTunnelAnswer = 8;  // more than the request's

bool IsTunnel(std::uint8_t channel) {
  return (channel & 0xF0) == kTunnel || (channel & 0xF0) == kCompressedTunnel;
}

// Each byte counts for the checksum as it was before it was escaped.
class EscapedBytes {
 public:
  explicit EscapedBytes(HostBytes& bytes) : bytes_(bytes) {}

  std::uint8_t Next() {
    std::uint8_t byte = bytes_.Next();
    if (byte == kStart) broken_ = true;
    if (byte == kEscape) {
      byte = bytes_.Next();
      if (byte != kEscape && byte != 1 && !bytes_.RanOut()) broken_ = true;
      if (byte == 1) byte = kStart;
    }
    checksum_ ^= byte;
    return byte;
  }
  std::string Next(std::size_t count) {
    std::string result;
    while (result.size() < count && !bytes_.RanOut() && !broken_) {
      result += static_cast<char>(Next());
    }
    return result;
  }
  std::string NextPlain(std::size_t count) {
    std::string result = bytes_.Next(count);
    for (const char byte : result) checksum_ ^= static_cast<std::uint8_t>(byte);
    return result;
  }
  bool IsBroken() const { return broken_; }
  std::uint8_t checksum() const { return checksum_; }

 private:
  HostBytes& bytes_;
  std::uint8_t checksum_ = kStart;
  bool broken_ = false;
};

bool ReadPayload(std::uint8_t channel, std::string_view payload, Packet* packet) {
  if (IsTunnel(channel)) {
    packet->content = Packet::kTunnel;
    packet->tunnel = Tunnel{channel & 0x0Fu, channel >= kCompressedTunnel};
    packet->local = payload;
    return true;
  }
  if (channel == kAp) {
    std::uint16_t lengths[2];
    if (payload.size() < sizeof lengths) return false;
    std::memcpy(lengths, payload.data(), sizeof lengths);
    packet->content = Packet::kAp;
    return CutParts(payload.substr(sizeof lengths), lengths[0], lengths[1], packet);
  }
  if (channel != kFirstModem && (channel & 0xF8) != kOtherModems) return false;
  modem::tst_inject_primitive_header_struct header;
  if (payload.size() < sizeof header) return false;
  std::memcpy(&header, payload.data(), sizeof header);
  packet->content = Packet::kModem;
  packet->modem = channel == kFirstModem ? 0 : channel - kOtherModems + 1;
  return CutParts(payload.substr(sizeof header), header.local_len, header.peer_len, packet);
}

std::uint8_t ForModem(unsigned modem, std::uint8_t first, std::uint8_t others) {
  return static_cast<std::uint8_t>(modem == 0 ? first : others + modem - 1);
}

std::string MakeTrace(const Packet& packet) {
  modem::tst_sys_trace_header_struct header{};
  header.buf_length = static_cast<std::uint16_t>(packet.local.size());
  const std::string payload =
      static_cast<char>(ForModem(packet.modem, kFirstModemTrace, kOtherModemsTrace)) +
      BytesOf(header) + packet.local;
  std::string frame = static_cast<char>(kShortStart) + Little16(payload.size()) + payload;
  std::uint8_t checksum = packet.damage.checksum;
  for (const char byte : frame) checksum ^= static_cast<std::uint8_t>(byte);
  return frame + static_cast<char>(checksum);
}

std::string Payload(const Packet& packet) {
  if (packet.content == Packet::kTunnel) return packet.local;
  if (packet.content == Packet::kModem) return Primitive<modem::tst_log_prim_header_struct>(packet);
  return Little16(LengthOf(packet, packet.local)) + Little16(LengthOf(packet, packet.peer)) +
         packet.local + packet.peer;
}

std::uint8_t AnswerChannel(const Packet& packet) {
  if (packet.content == Packet::kAp) return kFirstModemAnswer;
  if (packet.content == Packet::kModem) {
    return ForModem(packet.modem, kFirstModemAnswer, kOtherModemsAnswer);
  }
  const Tunnel tunnel = packet.tunnel.value_or(Tunnel{});
  const std::uint8_t first = tunnel.compressed ? kCompressedTunnel : kTunnel;
  return static_cast<std::uint8_t>(first + kTunnelAnswer + tunnel.modem);
}

}  // namespace

Cut CutTstFrame(std::string_view bytes, FlowControl flow_control) {
  HostBytes plain(bytes, flow_control);
  plain.Next();
  EscapedBytes escaped(plain);
  std::size_t length = escaped.Next();
  length = length << 8 | escaped.Next();
  const std::uint8_t channel = escaped.Next();
  const bool begins_again = !IsTunnel(channel) && bytes.find(kStart, 1) != bytes.npos;
  if (bytes.size() <= length && !begins_again) return {};  // spares a long frame's first pieces
  const std::string payload = IsTunnel(channel) ? escaped.NextPlain(length) : escaped.Next(length);
  const std::uint8_t expected = escaped.checksum();
  const std::uint8_t checksum = escaped.Next();
  if (escaped.IsBroken()) return {Cut::kRubbish, 1};
  if (plain.RanOut()) return {};

  Cut cut{Cut::kPacket, plain.Used()};
  cut.packet.protocol = Protocol::kTst;
  if (checksum != expected || !ReadPayload(channel, payload, &cut.packet)) {
    cut.kind = Cut::kRubbish;
  }
  return cut;
}

std::string MakeTstFrame(const Packet& packet) {
  if (packet.content == Packet::kTrace) return MakeTrace(packet);

  std::string frame(1, static_cast<char>(kStart));
  std::uint8_t checksum = kStart ^ packet.damage.checksum;
  const auto add = [&](std::string_view bytes, bool escape) {
    for (const char byte : bytes) {
      const auto value = static_cast<std::uint8_t>(byte);
      if (escape && (value == kShortStart || value == kEscape)) frame += static_cast<char>(kEscape);
      frame += escape && value == kShortStart ? '\1' : byte;
      checksum ^= value;
    }
  };
  const std::string payload = Payload(packet);
  const std::size_t length = payload.size() + 1;  // the target counts the channel too
  add(std::string{static_cast<char>(length >> 8), static_cast<char>(length),
                  static_cast<char>(AnswerChannel(packet))},
      true);
  add(payload, packet.content != Packet::kTunnel);
  add(std::string(1, static_cast<char>(checksum)), true);
  return frame;
}

}  // namespace simulator
