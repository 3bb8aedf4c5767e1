// One reader and one writer for each protocol. A reader gets bytes that begin as the protocol's
// frames do; those of DHL without the word before them.
#pragma once

#include "simulator/frames/framing.h"

namespace simulator {

// Stands before each DHL frame, and wakes a target.
inline constexpr std::string_view kSynchronisation = "\xAC\xDB\xCF\xE5";

Cut CutTstFrame(std::string_view bytes, FlowControl flow_control);
Cut CutDhlFrame(std::string_view bytes, FlowControl flow_control);
Cut CutMipcFrame(std::string_view bytes, FlowControl flow_control);

std::string MakeTstFrame(const Packet& packet);
std::string MakeDhlFrame(const Packet& packet);
std::string MakeMipcFrame(const Packet& packet);

// For those who build frames.
inline std::string Little16(std::size_t value) {
  return {static_cast<char>(value), static_cast<char>(value >> 8)};
}
inline std::string Little32(std::size_t value) { return Little16(value) + Little16(value >> 16); }
template <class Struct>
std::string BytesOf(const Struct& value) {
  return {reinterpret_cast<const char*>(&value), sizeof value};
}

// What a frame says of one of the packet's parts.
inline std::uint16_t LengthOf(const Packet& packet, const std::string& part) {
  return packet.damage.length.value_or(static_cast<std::uint16_t>(part.size()));
}

// The parts behind the header that TST and DHL frames have for the modem's messages.
template <class Header>
std::string Primitive(const Packet& packet) {
  Header header{};
  header.dest_mod_id = 3;
  header.sap_id = 200;
  header.msg_id = 1;
  header.local_len = LengthOf(packet, packet.local);
  header.peer_len = LengthOf(packet, packet.peer);
  return BytesOf(header) + packet.local + packet.peer;
}

// Parts that a header's lengths cut out of what follows it; false when there is less.
bool CutParts(std::string_view bytes, std::size_t local_length, std::size_t peer_length,
              Packet* packet);

}  // namespace simulator
