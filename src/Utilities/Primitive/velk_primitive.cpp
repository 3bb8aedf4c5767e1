#include "Utilities/Primitive/velk_primitive.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "CommonUtility/Portable/system.h"
#include "MessageDatabase/layout_match.h"
#include "Utilities/Primitive/ft_names.h"
#include "Utilities/Records/library_resource.h"

namespace {

constexpr char kPeerHeader[] = "peer_buff_struct";

const char* ApMessageName(unsigned id) {
  const char* const name = GetApMessageIdName(id);
  return name != nullptr ? name : "N/A";
}

}  // namespace

const PrimitiveFormat kModemFormat{"FT_H",         GetFtMessageIdName, true, 0, UINT16_MAX,
                                   kModemDatabase, kModemDatabaseXml};
const PrimitiveFormat kApFormat{"AP_FT_H", ApMessageName, false,         1,
                                61440,     kApDatabase,   kApDatabaseXml};

std::unique_ptr<const CVelkPrimitive> CVelkPrimitive::Bind(CVelkDbParser::Pointer database,
                                                           const HandleTrace& trace,
                                                           const PrimitiveFormat& format) {
  if (database == nullptr) return nullptr;
  std::unique_ptr<CVelkPrimitive> primitive(new CVelkPrimitive(std::move(database), trace, format));
  if (!primitive->InitLocalPart()) {
    PortableDebugPrint("[VELK] Init VELK protocol header (local part) failed\n");
    return nullptr;
  }
  if (!primitive->InitPeerPart()) {
    PortableDebugPrint("[VELK] Init VELK protocol header (peer part) failed\n");
    return nullptr;
  }
  return primitive;
}

CVelkPrimitive::CVelkPrimitive(CVelkDbParser::Pointer database, const HandleTrace& trace,
                               const PrimitiveFormat& format)
    : database_(std::move(database)),
      own_database_(CVelkDbParser::LoadEmbedded(
          BuiltInResource(database_->database().is_xml ? format.xml : format.container))),
      trace_(trace),
      format_(format) {}

bool CVelkPrimitive::InitLocalPart() {
  if (format_.header_counts && FindHeader(__func__, format_.header,
                                          {{"header.ref_count", &header_ref_count_},
                                           {"header.msg_len", &header_msg_len_}}) == nullptr) {
    return false;
  }
  return FindHeader(__func__, format_.header, {{"token", &token_}, {"id", &id_}}) != nullptr;
}

bool CVelkPrimitive::InitPeerPart() {
  NumberField stays_zero;
  const edb::StructDef* const header = FindHeader(__func__, kPeerHeader,
                                                  {{"pdu_len", &pdu_len_},
                                                   {"ref_count", &peer_ref_count_},
                                                   {"free_header_space", &stays_zero},
                                                   {"free_tail_space", &free_tail_space_}});
  if (header != nullptr) peer_header_length_ = header->size;
  return header != nullptr;
}

const edb::StructDef* CVelkPrimitive::FindHeader(const char* function, const char* name,
                                                 Fields fields) const {
  const edb::StructDef* const header = database_->types().FindStruct(name);
  if (header == nullptr) {
    trace_.Error().Print("%s(): can not get DLStructDef of %s from primitiveDbHandle", function,
                         name);
    return nullptr;
  }
  for (const auto& [path, field] : fields) {
    *field = NumberField(*database_, name, path);
    if (field->known()) continue;
    trace_.Error().Print("%s(): can not get %s", function, path);
    return nullptr;
  }
  return header;
}

bool CVelkPrimitive::KeepsOurLayout(std::string_view struct_name, bool in_a_row) const {
  return own_database_ == nullptr || own_database_ == database_ ||
         edb::LaysOutAlike(own_database_->types(), database_->types(), struct_name, in_a_row);
}

CVelkPrimitive::Result CVelkPrimitive::FillVelkPrimitiveFtHeader(std::int16_t token,
                                                                 std::uint16_t id,
                                                                 std::string* local) const {
  const char* const name = format_.message_name(id);
  const edb::StructDef* const message = database_->types().FindStruct(name);
  if (message == nullptr || message->size > UINT16_MAX || !HoldsHeader(message->size)) {
    trace_.Error().Print(
        "Fill_FT_H(token(%u), \"%s\"(%d)): can not get DLStructDef of \"%s\" from "
        "primitiveDbHandle",
        token, name, id, name);
    return kNoStruct;
  }
  local->assign(message->size, '\0');
  if (format_.header_counts) {
    header_ref_count_.Write(local->data(), 1);
    header_msg_len_.Write(local->data(), local->size());
  }
  token_.Write(local->data(), static_cast<std::uint16_t>(token));
  id_.Write(local->data(), id);
  return kDone;
}

CVelkPrimitive::Result CVelkPrimitive::FillVelkPrimitivePeerHeader(std::size_t payload_length,
                                                                   std::size_t limit,
                                                                   std::string* peer) const {
  const std::size_t most = std::min<std::size_t>(limit, UINT16_MAX);  // frames count both together
  const std::size_t room =
      std::min(most - std::min(most, peer_header_length_), format_.longest_payload);
  if (payload_length > room) {
    trace_.Error().Print(
        "%s: requested control buffer size (%zu) is larger than the system setting (%zu)", __func__,
        payload_length, room);
    return kTooLong;
  }
  peer->assign(peer_header_length_ + payload_length, '\0');
  pdu_len_.Write(peer->data(), payload_length);
  peer_ref_count_.Write(peer->data(), 1);
  free_tail_space_.Write(peer->data(), format_.free_tail_space);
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
