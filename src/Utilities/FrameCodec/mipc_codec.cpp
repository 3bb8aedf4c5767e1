#include "Utilities/FrameCodec/mipc_codec.h"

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
  trace_.Error().Print("%s(): local_len(%zu), peer_len(%zu)", __func__, message.local.size(),
                       message.peer.size());
  return false;
}

bool CVelkConfirmMipcFrameDecoder::Decode(std::string_view frame, PrimitiveMessage* message) const {
  *message = {};
  MipcTlvReader items(frame);
  while (const auto item = items.Next()) {
    if (item->type == MipcTlvItem::kLocal) message->local = item->value;
    if (item->type == MipcTlvItem::kPeer) message->peer = item->value;
  }
  if (items.IsIntact()) return true;
  trace_.Error().Print("%s(): the message is damaged, size(%zu)", __func__, frame.size());
  return false;
}

bool CVelkConfirmMipcFrameDecoder::DecodeSysTrace(std::string_view frame, std::string* text) const {
  const auto item = MipcTlvReader(frame).Next();
  if (item && item->type == MipcTlvItem::kLocal) {
    *text = SysTraceText(item->value);
    return true;
  }
  trace_.Error().Print("%s(): type(0x%x) is not MIPC_VELK_CONTROL_IND_T_SYSTRACE", __func__,
                       item ? item->type : 0);
  return false;
}
