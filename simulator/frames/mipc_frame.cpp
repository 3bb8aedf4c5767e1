// A header of 16 bytes and a list of items: type, length, value, padded to a multiple of 8.
#include "simulator/frames/protocols.h"

namespace simulator {
namespace {

constexpr std::string_view kMagic{"\x84\x19\x54\x24\0\0\0\0\x10\0", 10};

constexpr std::uint16_t kRequest = 0x006D;
constexpr std::uint16_t kConfirm = 0x006E;
constexpr std::uint16_t kTrace = 0x4019;

constexpr std::uint16_t kLocal = 0x0100;
constexpr std::uint16_t kPeer = 0x0101;
constexpr std::uint16_t kChecksum = 0x0102;

// Commands about the port itself have values where others have the checksum.
bool HasChecksum(std::uint16_t id) { return (id & 0xFF00) != 0x0300 && id != kTrace; }

std::string Item(std::uint16_t type, std::size_t length, std::string_view value) {
  std::string item = Little16(type) + Little16(length) + std::string(value);
  item.resize((item.size() + 7) / 8 * 8);
  return item;
}

char ExclusiveOr(std::string_view bytes) {
  char result = 0;
  for (const char byte : bytes) result ^= byte;
  return result;
}

}  // namespace

Cut CutMipcFrame(std::string_view bytes, FlowControl flow_control) {
  HostBytes plain(bytes, flow_control);
  const std::string magic = plain.Next(kMagic.size());
  const std::uint16_t id = plain.NextLittle16();
  const std::uint16_t token = plain.NextLittle16();
  const std::size_t length = plain.NextLittle16();
  const std::string area = plain.Next(length);
  if (plain.RanOut()) return {};

  Cut cut{Cut::kPacket, plain.Used()};
  cut.packet.protocol = Protocol::kMipc;
  cut.packet.content = id == kRequest ? Packet::kModem : Packet::kCommand;
  cut.packet.command = id;
  cut.packet.token = token;
  bool is_whole = magic == kMagic;
  bool is_checked = !HasChecksum(id);
  HostBytes items(area, FlowControl::kNone);
  while (is_whole && items.Used() < area.size()) {
    const std::size_t begin = items.Used();
    const std::uint16_t type = items.NextLittle16();
    const std::size_t size = items.NextLittle16();
    const std::string value = items.Next(size);
    if (type == kLocal) cut.packet.local = value;
    if (type == kPeer) cut.packet.peer = value;
    if (type == kChecksum && !is_checked) {
      is_checked = value == std::string(1, ExclusiveOr(std::string_view(area).substr(0, begin)));
    }
    items.Next((8 - (4 + size) % 8) % 8);
    is_whole = !items.RanOut();
  }
  if (!is_whole || !is_checked) cut.kind = Cut::kRubbish;
  return cut;
}

std::string MakeMipcFrame(const Packet& packet) {
  const std::uint16_t id = packet.content == Packet::kTrace   ? kTrace
                           : packet.content == Packet::kModem ? kConfirm
                                                              : packet.command;
  std::uint16_t token = packet.token;
  if (packet.content == Packet::kModem && packet.local.size() >= 6) {
    token = static_cast<std::uint16_t>(static_cast<std::uint8_t>(packet.local[4]) |
                                       static_cast<std::uint8_t>(packet.local[5]) << 8);
  }
  const std::uint16_t second = packet.content == Packet::kCommand ? kLocal : kPeer;
  std::string area;
  if (!packet.local.empty()) area += Item(kLocal, LengthOf(packet, packet.local), packet.local);
  if (!packet.peer.empty()) area += Item(second, LengthOf(packet, packet.peer), packet.peer);
  if (HasChecksum(id)) {
    area += Item(kChecksum, 1,
                 std::string(1, static_cast<char>(ExclusiveOr(area) ^ packet.damage.checksum)));
  }
  return std::string(kMagic) + Little16(id) + Little16(token) + Little16(area.size()) + area;
}

}  // namespace simulator
