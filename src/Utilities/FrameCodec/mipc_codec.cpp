#include "Utilities/FrameCodec/mipc_codec.h"

#include <algorithm>
#include <cstring>

#include "Utilities/FrameCodec/mipc_tlv.h"

namespace {

constexpr std::uint16_t kRequest = 0x006D;
constexpr std::size_t kTokenOffset = 4;  // in FT_H

}  // namespace

bool CVelkRequestMipcFrameEncoder::Encode(std::uint8_t /*channel*/, const PrimitiveMessage& message,
                                          std::string* frame) const {
  std::uint16_t token;
  if (message.local.size() >= kTokenOffset + sizeof token) {
    std::memcpy(&token, message.local.data() + kTokenOffset, sizeof token);
    const MipcTlvList parts = {{MipcTlvItem::kLocal, message.local},
                               {MipcTlvItem::kPeer, message.peer}};
    if (BuildMipcCommandMessage(kRequest, token, parts, frame)) return true;
  }
  trace_.Error().Print(message.local.empty() && message.peer.empty()
                           ? "%s() local and peer length 0"
                           : "%s() encode fail, return",
                       "CVelkRequestMipcFrameEncoder::Encode");
  return false;
}

bool CVelkConfirmMipcFrameDecoder::Decode(std::string_view frame, PrimitiveMessage* message) const {
  *message = {};
  MipcTlvReader items(frame);
  while (const auto item = items.Next()) {
    if (item->type == MipcTlvItem::kLocal) message->local = item->value;
    if (item->type == MipcTlvItem::kPeer) message->peer = item->value;
  }
  if (!VerifyCheckSum(*message, frame.substr(std::min(frame.size(), kMipcHeaderLength)))) {
    return false;
  }
  if (!items.IsIntact()) trace_.Error().Print("Failed in decoding the confirm message");
  return items.IsIntact();
}

// Besides the parts there is a checksum or nothing, whatever type an item claims: damage to a type
// must neither hide a part nor switch the test off.
bool CVelkConfirmMipcFrameDecoder::VerifyCheckSum(const PrimitiveMessage& message,
                                                  std::string_view items) const {
  constexpr const char* kFunction = "CVelkConfirmMipcFrameDecoder::VerifyCheckSum";
  constexpr std::size_t kChecksumSize = 8, kValueOffset = 4;
  const std::size_t parts = MipcTlvSize(message.local) + MipcTlvSize(message.peer);
  if (items.size() <= parts) return true;
  if (items.size() != parts + kChecksumSize) {
    trace_.Error().Print(
        "%s() Size not matched! totalTlvSize(0x%zx), localPeerTlvSize(0x%zx), "
        "alignment msg len(0x%zx)",
        kFunction, parts + kChecksumSize, parts, items.size());
    return false;
  }
  const std::uint8_t told = items[parts + kValueOffset];
  const std::uint8_t found = MipcTlvChecksum(items.substr(0, parts));
  if (told == found) return true;
  trace_.Error().Print("%s() Checksum fail. goldenCheckSum(0x%x) CheckSum(0x%x)", kFunction, told,
                       found);
  return false;
}

bool CVelkConfirmMipcFrameDecoder::DecodeSysTrace(std::string_view frame, std::string* text) const {
  const auto item = MipcTlvReader(frame).Next();
  if (item && item->type == MipcTlvItem::kLocal) {
    *text = SysTraceText(item->value);
    return true;
  }
  trace_.Error().Print("%s(), type(0x%x) is not MIPC_VELK_CONTROL_IND_T_SYSTRACE",
                       "CVelkConfirmMipcFrameDecoder::DecodeSysTrace", item ? item->type : 0);
  return false;
}
