#include "Utilities/FrameCodec/primitive_header.h"

#include <algorithm>

namespace {

// Where requests come from and go to in the target's modem.
constexpr int kSourceModule = 3;
constexpr int kDestinationModule = 0;
constexpr int kServiceAccessPoint = 200;
constexpr int kInjectedMessage = 1;

}  // namespace

PrimitiveHeader::PrimitiveHeader(const CVelkDbParser& database, const char* struct_name)
    : src_mod_id_(database, struct_name, "src_mod_id"),
      dest_mod_id_(database, struct_name, "dest_mod_id"),
      sap_id_(database, struct_name, "sap_id"),
      msg_id_(database, struct_name, "msg_id"),
      local_len_(database, struct_name, "local_len"),
      peer_len_(database, struct_name, "peer_len") {
  const edb::StructDef* const header = database.types().FindStruct(struct_name);
  if (header == nullptr) return;
  const auto fields = {src_mod_id_, dest_mod_id_, sap_id_, msg_id_, local_len_, peer_len_};
  const bool complete = std::ranges::all_of(fields, [header](const NumberField& field) {
    return field.known() && field.end() <= static_cast<std::size_t>(header->size);
  });
  if (complete) size_ = header->size;
}

void PrimitiveHeader::AppendRequest(const PrimitiveMessage& message, std::string* frame) const {
  const std::size_t start = frame->size();
  frame->resize(start + size_);
  char* const header = frame->data() + start;
  src_mod_id_.Write(header, kSourceModule);
  dest_mod_id_.Write(header, kDestinationModule);
  sap_id_.Write(header, kServiceAccessPoint);
  msg_id_.Write(header, kInjectedMessage);
  local_len_.Write(header, message.local.size());
  peer_len_.Write(header, message.peer.size());
  frame->append(message.local).append(message.peer);
}

bool PrimitiveHeader::FindParts(std::string_view payload, PrimitiveMessage* message,
                                const HandleTrace& trace) const {
  if (size_ == 0 || payload.size() < size_) {
    trace.Error().Print("Failed in decoding the confirm message");
    return false;
  }
  return CutParts(payload, size_, local_len_.Read(payload.data()), peer_len_.Read(payload.data()),
                  message, trace);
}

bool CutParts(std::string_view payload, std::size_t header_size, std::uint64_t local_length,
              std::uint64_t peer_length, PrimitiveMessage* message, const HandleTrace& trace) {
  const std::string_view parts = payload.substr(header_size);
  if (local_length > parts.size() || peer_length > parts.size() - local_length) {
    trace.Error().Print(
        "Failed in decoding the confirm message: confirmMessageLength(%zu) > "
        "messageBufferSize(%zu)",
        header_size + local_length + peer_length, payload.size());
    return false;
  }
  *message = {parts.substr(0, local_length), parts.substr(local_length, peer_length)};
  return true;
}
