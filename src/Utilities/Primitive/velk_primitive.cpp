#include "Utilities/Primitive/velk_primitive.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "Utilities/Primitive/ft_names.h"

std::unique_ptr<const CVelkPrimitive> CVelkPrimitive::Bind(CVelkDbParser::Pointer database) {
  if (database == nullptr) return nullptr;
  std::unique_ptr<const CVelkPrimitive> primitive(new CVelkPrimitive(std::move(database)));
  const bool complete = primitive->header_ref_count_.known() &&
                        primitive->header_msg_len_.known() && primitive->token_.known() &&
                        primitive->id_.known() && primitive->pdu_len_.known() &&
                        primitive->peer_ref_count_.known();
  if (!complete) primitive.reset();
  return primitive;
}

CVelkPrimitive::CVelkPrimitive(CVelkDbParser::Pointer database)
    : database_(std::move(database)),
      header_ref_count_(*database_, "FT_H", "header.ref_count"),
      header_msg_len_(*database_, "FT_H", "header.msg_len"),
      token_(*database_, "FT_H", "token"),
      id_(*database_, "FT_H", "id"),
      pdu_len_(*database_, "peer_buff_struct", "pdu_len"),
      peer_ref_count_(*database_, "peer_buff_struct", "ref_count") {
  const edb::StructDef* const peer_header = database_->types().FindStruct("peer_buff_struct");
  if (peer_header != nullptr) peer_header_length_ = peer_header->size;
}

CVelkPrimitive::Result CVelkPrimitive::FillVelkPrimitiveFtHeader(std::int16_t token,
                                                                 std::uint16_t id,
                                                                 std::string* local) const {
  const edb::StructDef* const message = database_->types().FindStruct(GetFtMessageIdName(id));
  if (message == nullptr || message->size > UINT16_MAX || !HoldsHeader(message->size)) {
    return kNoStruct;
  }
  local->assign(message->size, '\0');
  header_ref_count_.Write(local->data(), 1);
  header_msg_len_.Write(local->data(), local->size());
  token_.Write(local->data(), static_cast<std::uint16_t>(token));
  id_.Write(local->data(), id);
  return kDone;
}

CVelkPrimitive::Result CVelkPrimitive::FillVelkPrimitivePeerHeader(std::size_t payload_length,
                                                                   std::size_t limit,
                                                                   std::string* peer) const {
  const std::size_t most = std::min<std::size_t>(limit, UINT16_MAX);  // frames count both together
  if (payload_length > most || payload_length + peer_header_length_ > most) return kTooLong;
  peer->assign(peer_header_length_ + payload_length, '\0');
  pdu_len_.Write(peer->data(), payload_length);
  peer_ref_count_.Write(peer->data(), 1);
  return kDone;
}

bool CVelkPrimitive::ReadFtHeader(std::string_view local, std::uint16_t* id,
                                  std::int16_t* token) const {
  if (!HoldsHeader(local.size())) return false;
  *id = static_cast<std::uint16_t>(id_.Read(local.data()));
  *token = static_cast<std::int16_t>(token_.Read(local.data()));
  return true;
}

bool CVelkPrimitive::WriteToken(std::int16_t token, std::string* local) const {
  if (!HoldsHeader(local->size())) return false;
  token_.Write(local->data(), static_cast<std::uint16_t>(token));
  return true;
}

bool CVelkPrimitive::HoldsHeader(std::size_t length) const {
  return length >=
         std::max({header_ref_count_.end(), header_msg_len_.end(), token_.end(), id_.end()});
}
