// The steps of an exchange that carry bytes as they are.
#include <algorithm>
#include <cstdint>
#include <cstring>

#include "VelkHandle/exchange.h"

Exchange& Exchange::PutParam(std::string_view bytes) {
  return Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    const int offset = layout_->database().GetMemberOffsetByPath(message_name_, "param");
    if (offset < 0) return VELK_INTERNAL_DB_ERROR;
    // Not the length that it has now: an earlier piece may have cut it.
    const std::size_t size = StructSize(message_name_);
    if (offset + bytes.size() > size) {
      trace_.Error(here_).Print("%s(): %zu bytes don't fit into %s", function(), bytes.size(),
                                message_name_);
      return VELK_INVALID_ARGUMENTS;
    }
    local_.resize(offset);
    local_.append(bytes);
    param_end_ = local_.size();
    if (message_.pads_param && peer_.empty()) local_.resize(size);
    return VELK_SUCCESS;
  });
}

Exchange& Exchange::PutAt(std::size_t offset, std::string_view bytes) {
  return Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    if (offset + bytes.size() > local_.size()) {
      trace_.Error(here_).Print("%s(): \"%s\" is too short", call_.function(), message_name_);
      return VELK_INTERNAL_DB_ERROR;
    }
    bytes.copy(local_.data() + offset, bytes.size());
    return VELK_SUCCESS;
  });
}

Exchange& Exchange::PutPeerBytes(std::string_view bytes) {
  return Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    peer_.clear();
    peer_struct_.clear();
    if (bytes.empty()) return VELK_SUCCESS;
    if (const VELK_RESULT result = ReservePeer(bytes.size())) return result;
    std::ranges::copy(bytes, Payload().begin());
    if (param_end_) local_.resize(*param_end_);
    return VELK_SUCCESS;
  });
}

Exchange& Exchange::GetParam(std::span<char> record, std::string_view name, const ShownAs& shown) {
  return Step([&]() -> VELK_RESULT {
    if (const VELK_RESULT result = CopyLocal(answer_->param(), 0, record)) return result;
    return TraceStructure(answer_->param(), name, shown);
  });
}

Exchange& Exchange::GetPeerBytes(std::span<char> record, std::string_view name,
                                 const ShownAs& shown) {
  return Step([&]() -> VELK_RESULT {
    const std::string_view payload = answer_->payload();
    if (payload.size() < record.size()) return RefusePeer(record.size());
    payload.copy(record.data(), record.size());
    return TraceStructure(payload, name, shown);
  });
}

VELK_RESULT Exchange::CopyLocal(std::string_view bytes, std::size_t offset,
                                std::span<char> record) const {
  bytes.remove_prefix(std::min(offset, bytes.size()));
  if (bytes.size() < record.size()) {
    trace_.Error(here_).Print("%s() extract result fail: localBufferLen(%zu), struct_size(%zu)",
                              function(), bytes.size(), record.size());
    return VELK_FAILED;
  }
  bytes.copy(record.data(), record.size());
  return VELK_SUCCESS;
}

VELK_RESULT Exchange::RefusePeer(std::size_t struct_size) const {
  const std::string_view payload = answer_->payload();
  trace_.Error(here_).Print(
      "%s() extract result fail: peer_data(0x%08X), peer_data_len(%zu), struct_size(%zu)",
      handler(), static_cast<unsigned>(reinterpret_cast<std::uintptr_t>(payload.data())),
      payload.size(), struct_size);
  return VELK_FAILED;
}

Exchange& Exchange::TraceStructure(std::string_view bytes, std::string_view name,
                                   const ShownAs& shown) {
  if (trace_.logger() == nullptr || !trace_.logger()->Wants(TLogger::kMessageLog)) return *this;
  return Step([&] {
    if (!shown.name.empty()) name = shown.name;
    const UnionMembers members = shown.members ? shown.members() : UnionMembers();
    if (!name.empty() && (!shown.members || !members.empty())) {
      handle_->TraceStructure(name, std::as_bytes(std::span(bytes)), members, false, here_);
    }
    return VELK_SUCCESS;
  });
}
