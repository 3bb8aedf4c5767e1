// Flags, type, length, content. Behind it the host sends a second frame with its checksums.
#include <cstring>
#include <numeric>

#include "messages/modem/link.h"
#include "simulator/frames/protocols.h"

namespace simulator {
namespace {

constexpr std::uint8_t kHasChecksumFrame = 0x40;
constexpr std::uint8_t kHasExtension = 0x20;
constexpr std::uint8_t kRequest = 0x01;
constexpr std::uint8_t kConfirm = 0x09;
constexpr std::uint8_t kTrace = 0x03;

constexpr std::string_view kMuxHeader{"\xAC\xCA\x00\xFF", 4};

char Sum(std::string_view bytes) { return std::accumulate(bytes.begin(), bytes.end(), '\0'); }

std::string Content(const Packet& packet) {
  if (packet.content == Packet::kTrace) return std::string(4, '\0') + packet.local;
  if (packet.content == Packet::kCommand) return packet.local;
  return Primitive<modem::dhl_velk_cnf_primitive_header_struct>(packet);
}

// What the target sends is one of several streams on the line.
std::string Multiplex(std::string_view bytes) {
  constexpr std::size_t kLargestBlock = 65535;
  std::string blocks;
  while (!bytes.empty()) {
    const std::string_view block = bytes.substr(0, kLargestBlock);
    blocks += std::string(kMuxHeader) + Little16(block.size()) + std::string(block);
    bytes.remove_prefix(block.size());
  }
  return blocks;
}

}  // namespace

Cut CutDhlFrame(std::string_view bytes, FlowControl flow_control) {
  HostBytes plain(bytes, flow_control);
  const std::string head = plain.Next(4);
  if (plain.RanOut()) return {};
  const std::uint8_t type = static_cast<std::uint8_t>(head[1]);
  const std::size_t length = static_cast<std::uint8_t>(head[2]) | static_cast<std::uint8_t>(head[3])
                                                                      << 8;
  const std::string content = plain.Next(length);
  // Only requests count their head in.
  std::string checksums{"\x00\xFF\x04\x00\x00\x00", 6};
  checksums += Sum(content);
  checksums += type == kRequest ? Sum(head) : '\0';
  const bool has_checksums = (head[0] & kHasChecksumFrame) != 0;
  const std::string received = plain.Next(has_checksums ? checksums.size() : 0);
  if (plain.RanOut()) return {};

  Cut cut{Cut::kPacket, plain.Used()};
  cut.packet.protocol = Protocol::kDhl;
  if (has_checksums && received != checksums) cut.kind = Cut::kRubbish;
  if (type != kRequest) {
    cut.packet.content = Packet::kCommand;
    cut.packet.command = type;
    cut.packet.local = content;
    return cut;
  }
  modem::dhl_cmd_velk_req_primitive_struct header{};
  std::memcpy(&header, content.data(), std::min(content.size(), sizeof header));
  if (!has_checksums || content.size() < sizeof header ||
      !CutParts(std::string_view(content).substr(sizeof header), header.local_len, header.peer_len,
                &cut.packet)) {
    cut.kind = Cut::kRubbish;
  }
  return cut;
}

std::string MakeDhlFrame(const Packet& packet) {
  const std::string content = Content(packet);
  std::string head{static_cast<char>(packet.damage.checksum ? kHasExtension : 0),
                   static_cast<char>(packet.content == Packet::kTrace     ? kTrace
                                     : packet.content == Packet::kCommand ? packet.command
                                                                          : kConfirm)};
  head += Little16(content.size());
  if (packet.damage.checksum) head += std::string(3, '\0') + static_cast<char>(Sum(head) + 1);
  return Multiplex(std::string(kSynchronisation) + head + content);
}

}  // namespace simulator
