// One reader and one writer for each protocol. A reader gets bytes that begin as the protocol's
// frames do; those of DHL without the word before them.
#pragma once

#include "simulator/Framing.h"

namespace simulator {

// Stands before each DHL frame, and wakes a target.
inline constexpr std::string_view kSynchronisation = "\xAC\xDB\xCF\xE5";

Cut CutTstFrame(std::string_view bytes, FlowControl flow_control);
Cut CutDhlFrame(std::string_view bytes, FlowControl flow_control);
Cut CutMipcFrame(std::string_view bytes, FlowControl flow_control);

std::string MakeTstFrame(const Packet& packet, bool damaged);
std::string MakeDhlFrame(const Packet& packet, bool damaged);
std::string MakeMipcFrame(const Packet& packet, bool damaged);

// For those who build frames.
inline std::string Little16(std::size_t value) {
  return {static_cast<char>(value), static_cast<char>(value >> 8)};
}
inline std::string Little32(std::size_t value) { return Little16(value) + Little16(value >> 16); }
template <class Struct>
std::string BytesOf(const Struct& value) {
  return {reinterpret_cast<const char*>(&value), sizeof value};
}

// Parts that a header's lengths cut out of what follows it; false when there is less.
bool CutParts(std::string_view bytes, std::size_t local_length, std::size_t peer_length,
              Packet* packet);

}  // namespace simulator
