#include "simulator/frames/framing.h"

#include <algorithm>

#include "simulator/frames/protocols.h"

namespace simulator {
namespace {

constexpr std::string_view kFlowControl = "\x11\x13";
constexpr char kTstStart = 0x55;
constexpr std::string_view kMipcStart = "\x84\x19\x54\x24";

// Whether the bytes are the mark, or may become it.
bool MayBegin(std::string_view bytes, std::string_view mark) {
  return mark.starts_with(bytes.substr(0, mark.size()));
}

}  // namespace

Cut CutFrame(std::string_view bytes, FlowControl flow_control) {
  if (bytes.empty()) return {};
  if (kFlowControl.find(bytes[0]) != kFlowControl.npos) return {Cut::kFiller, 1};
  if (bytes[0] == kTstStart) return CutTstFrame(bytes, flow_control);
  if (MayBegin(bytes, kMipcStart)) return CutMipcFrame(bytes, flow_control);
  if (!MayBegin(bytes, kSynchronisation)) return {Cut::kRubbish, 1};

  // The word also wakes the target, whatever the protocol. So what follows tells its meaning.
  const std::string_view next = bytes.substr(std::min(bytes.size(), kSynchronisation.size()));
  if (next.empty()) return {};
  const bool is_alone = kFlowControl.find(next[0]) != kFlowControl.npos || next[0] == kTstStart ||
                        next[0] == kMipcStart[0] || next[0] == kSynchronisation[0];
  if (is_alone) return {Cut::kFiller, kSynchronisation.size()};
  Cut cut = CutDhlFrame(next, flow_control);
  if (cut.kind != Cut::kIncomplete) cut.size += kSynchronisation.size();
  return cut;
}

std::string MakeFrame(const Packet& packet) {
  switch (packet.protocol) {
    case Protocol::kTst:
      return MakeTstFrame(packet);
    case Protocol::kDhl:
      return MakeDhlFrame(packet);
    case Protocol::kMipc:
      return MakeMipcFrame(packet);
  }
  return {};
}

bool CutParts(std::string_view bytes, std::size_t local_length, std::size_t peer_length,
              Packet* packet) {
  if (bytes.size() < local_length + peer_length) return false;
  packet->local = bytes.substr(0, local_length);
  packet->peer = bytes.substr(local_length, peer_length);
  return true;
}

}  // namespace simulator
