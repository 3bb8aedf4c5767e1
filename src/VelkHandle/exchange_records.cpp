// The steps of an exchange that fill the request and read the answer.
#include <algorithm>
#include <cstdint>

#include "VelkHandle/exchange.h"
#include "VelkHandle/processor.h"
#include "VelkHandle/velk_handle.h"

namespace {

// Whether a frame holds a message and what follows it.
bool FitIntoFrame(VELK_MODEM_SRV protocol, std::size_t local, std::size_t peer) {
  if (protocol == VELK_MODEM_SRV_MIPC) {  // each is an item with a head, filled up to eights
    const auto item = [](std::size_t size) { return size == 0 ? 0 : (4 + size + 7) / 8 * 8; };
    return item(local) + item(peer) <= 65520;
  }
  return local + peer <= (protocol == VELK_MODEM_SRV_DHL ? 65512 : 65525);
}

VELK_RESULT WasRead(bool is_complete) { return is_complete ? VELK_SUCCESS : VELK_FAILED; }

}  // namespace

// --- The request

VELK_RESULT Exchange::Begin() {
  if (token_) return VELK_SUCCESS;
  layout_ = processor_.layout(*handle_);
  token_.emplace(&handle_->confirms());
  if (message_.is_secret) handle_->confirms().KeepSecret(token_->token());
  const auto built = layout_ == nullptr ? CVelkPrimitive::kNoStruct
                                        : layout_->FillVelkPrimitiveFtHeader(
                                              token_->token(), message_.request, &local_);
  if (built != CVelkPrimitive::kDone) {
    trace_.Error(here_).Print("%s(): FT Message ID (%u), Token (%d), failed(%d)", call_.function(),
                              message_.request, token_->token(), built);
    return VELK_INTERNAL_DB_ERROR;
  }
  const ConfirmRoute* const route = processor_.routes().Find(message_.confirm);
  if (route == nullptr || route->operation == nullptr) return VELK_SUCCESS;
  return Fill(local_, message_name_, route->operation, Source(message_.operation), {});
}

VELK_RESULT Exchange::Fill(std::span<char> bytes, const char* struct_name, std::string_view path,
                           const Values& source, MemberRules rules) {
  if (source.is_null()) return RefuseArguments();
  MsgLogEntry* const log = message_.is_secret
                               ? nullptr
                               : MsgLogFindOrAddEntry(kMsgLogRequest, trace_.handle(), struct_name);
  const Copied copied =
      FillMembers({layout_->database(), struct_name, trace_, log, message_.skip_unknown, rules},
                  bytes, path, source);
  if (copied == Copied::kBadCount) return RefuseArguments();
  return copied == Copied::kAll ? VELK_SUCCESS : VELK_INTERNAL_DB_ERROR;
}

Exchange& Exchange::Put(std::string_view path, const Source& source, MemberRules rules) {
  return Step([&] {
    const VELK_RESULT result = Begin();
    return result == VELK_SUCCESS ? Fill(local_, message_name_, path, source, rules) : result;
  });
}

Exchange& Exchange::PutParam(const RawSource& source, const ShownAs& shown) {
  return Require(!source.is_null).TraceStructure(source, shown).Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    if (const VELK_RESULT result = CheckLayout(source)) return result;
    const int offset = layout_->database().GetMemberOffsetByPath(message_name_, "param");
    if (offset < 0) return VELK_INTERNAL_DB_ERROR;
    // Not the length that it has now: an earlier piece may have cut it.
    if (std::cmp_greater(offset + source.bytes.size(), StructSize(message_name_))) {
      trace_.Error(here_).Print("%s(): %zu bytes don't fit into %s", function(),
                                source.bytes.size(), message_name_);
      return VELK_INVALID_ARGUMENTS;
    }
    local_.resize(offset);
    local_.append(source.bytes);
    param_end_ = local_.size();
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

VELK_RESULT Exchange::WriteData(const std::function<void(RequestData&)>& write) {
  if (const VELK_RESULT result = Begin()) return result;
  RequestData data(*this, &data_);
  write(data);
  return data.result();
}

Exchange& Exchange::PutData(const std::function<void(RequestData&)>& write) {
  data_.clear();
  data_struct_.clear();
  return Step([&] { return WriteData(write); });
}

Exchange& Exchange::PutPeerBytes(const RawSource& source, const ShownAs& shown) {
  return Require(!source.is_null).TraceStructure(source, shown).PutData([&](RequestData& data) {
    data.AppendBytes(source);
  });
}

Exchange& Exchange::PutPeer(const char* struct_name, std::string_view path, const Source& source,
                            MemberRules rules) {
  return Step([&] {
    if (data_struct_ != struct_name) data_.clear();
    data_struct_ = struct_name;
    return WriteData([&](RequestData& data) {
      data.Resize(data.SizeOf(struct_name));
      data.Put({struct_name, path}, source, rules);
    });
  });
}

Exchange& Exchange::PutMessage(std::string_view local, std::string_view peer) {
  return Step([&] {
    layout_ = processor_.layout(*handle_);
    if (layout_ == nullptr) return VELK_INTERNAL_DB_ERROR;
    token_.emplace(&handle_->confirms());
    local_ = local;
    peer_ = peer;
    is_assembled_ = true;
    const std::size_t header = layout_->peer_header_length();
    const bool is_whole =
        layout_->WriteToken(token_->token(), &local_) && (peer_.empty() || peer_.size() >= header);
    if (Require(is_whole, "a part of the message is shorter than its header")) return result_;
    return CheckDataFit(peer_.empty() ? 0 : peer_.size() - header, local_.size());
  });
}

bool Exchange::KeepsOurLayout(const RawBytes& record) const {
  return record.name.empty() || record.count == 0 ||
         layout_->KeepsOurLayout(record.name, record.count > 1);
}

VELK_RESULT Exchange::CheckLayout(const RawBytes& record) const {
  if (KeepsOurLayout(record)) return VELK_SUCCESS;
  trace_.Error(here_).Print("%s(): the target's database lays \"%.*s\" out otherwise",
                            call_.function(), static_cast<int>(record.name.size()),
                            record.name.data());
  return VELK_INTERNAL_DB_ERROR;
}

VELK_RESULT Exchange::CheckDataFit(std::size_t data_size, std::size_t message_size) const {
  const std::size_t peer_size = data_size == 0 ? 0 : layout_->peer_header_length() + data_size;
  if (FitIntoFrame(handle_->link().GetProtocolType(), message_size, peer_size)) return VELK_SUCCESS;
  trace_.Error(here_).Print("%s(): %zu bytes don't fit into a message", function(),
                            message_size + data_size);
  return message_.peer_too_long;
}

// Only now is it known how long the message is, and whether data follow it.
VELK_RESULT Exchange::Assemble() {
  if (is_assembled_) return VELK_SUCCESS;
  if (param_end_) {
    local_.resize(message_.pads_param && data_.empty() ? StructSize(message_name_) : *param_end_);
  }
  peer_.clear();
  if (data_.empty()) return VELK_SUCCESS;
  if (const VELK_RESULT result = CheckDataFit(data_.size(), local_.size())) return result;
  if (layout_->FillVelkPrimitivePeerHeader(data_.size(), CVelkPrimitive::kMaxControlBuffer,
                                           &peer_) != CVelkPrimitive::kDone) {
    return message_.peer_too_long;
  }
  data_.copy(peer_.data() + layout_->peer_header_length(), data_.size());
  return VELK_SUCCESS;
}

// --- The answer

VELK_RESULT Exchange::CheckAnswerHas(const Destination& probe) {
  if (const VELK_RESULT result = Begin()) return result;
  const char* const name = processor_.message_name(message_.confirm);
  const int size = StructSize(name);
  if (size < 0) return VELK_INTERNAL_DB_ERROR;
  const Copied copied =
      GetMembers({layout_->database(), name, trace_, nullptr, message_.skip_unknown},
                 std::string(size, '\0'), {}, probe);
  return copied == Copied::kAll ? VELK_SUCCESS : VELK_INTERNAL_DB_ERROR;
}

Exchange& Exchange::Update(std::string_view path, const Destination& destination,
                           MemberRules rules) {
  return Step([&] {
    if (destination.is_null()) return RefuseNoDestination();
    return WasRead(answer_->Update(path, destination, message_.skip_unknown, rules));
  });
}

Exchange& Exchange::Get(std::string_view path, const Destination& destination, MemberRules rules) {
  if (result_ == VELK_SUCCESS && !destination.is_null()) destination.Clear();
  return Update(path, destination, rules);
}

VELK_RESULT Exchange::ReadData(std::string_view bytes,
                               const std::function<void(AnswerData&)>& read) {
  AnswerData data(*this, bytes);
  read(data);
  return data.Finish();
}

Exchange& Exchange::GetData(const std::function<void(AnswerData&)>& read) {
  return Step([&] { return ReadData(answer_->payload(), read); });
}

Exchange& Exchange::GetParamData(const std::function<void(AnswerData&)>& read) {
  return Step([&] { return ReadData(answer_->param(), read); });
}

Exchange& Exchange::GetPeer(const char* struct_name, const Destination& destination,
                            MemberRules rules) {
  return GetData([&](AnswerData& data) {
    if (data.Holds(0, 1, data.SizeOf(struct_name))) data.Get(struct_name, destination, rules);
  });
}

Exchange& Exchange::GetPeerBytes(const RawDestination& record, const ShownAs& shown) {
  return Require(!record.is_null).Step([&] {
    if (const VELK_RESULT result = CheckLayout(record)) return result;
    const std::string_view payload = answer_->payload();
    return record.Take(payload) ? Show(payload, record, shown) : RefusePeer(record.shortest);
  });
}

Exchange& Exchange::GetParam(const RawDestination& record, const ShownAs& shown) {
  return Require(!record.is_null).Step([&] {
    if (const VELK_RESULT result = CheckLayout(record)) return result;
    const VELK_RESULT result = TakeLocal(answer_->param(), record);
    return result == VELK_SUCCESS ? Show(answer_->param(), record, shown) : result;
  });
}

Exchange& Exchange::GetAt(std::size_t offset, const RawDestination& record) {
  return Require(!record.is_null).Step([&] {
    const std::string_view local = answer_->confirm().local;
    return TakeLocal(local.substr(std::min(offset, local.size())), record);
  });
}

VELK_RESULT Exchange::TakeLocal(std::string_view bytes, const RawDestination& record) const {
  if (record.Take(bytes)) return VELK_SUCCESS;
  trace_.Error(here_).Print("%s() extract result fail: localBufferLen(%zu), struct_size(%zu)",
                            function(), bytes.size(), record.shortest);
  return VELK_FAILED;
}

// --- The trace

Exchange& Exchange::TraceStructure(const RawSource& source, const ShownAs& shown) {
  return Step([&] { return Show(source.bytes, source, shown); });
}

VELK_RESULT Exchange::Show(std::string_view bytes, const RawBytes& record, const ShownAs& shown) {
  TLogger::ILogger* const logger = trace_.logger();
  const std::string_view name = shown.name.empty() ? record.name : shown.name;
  if (logger == nullptr || !logger->Wants(TLogger::kMessageLog) || name.empty() || record.is_null ||
      (record.is_array && bytes.empty()) || message_.is_secret) {
    return VELK_SUCCESS;
  }
  const UnionMembers members = shown.members ? shown.members() : UnionMembers();
  if (!shown.members || !members.empty()) {
    handle_->TraceStructure(name, std::as_bytes(std::span(bytes)), members, record.is_array, here_);
  }
  return VELK_SUCCESS;
}

int Exchange::StructSize(const char* name) const {
  const int size = SizeOfStruct(layout_->database(), name);
  if (size < 0) trace_.Error(here_).Print("%s(): the database has no \"%s\"", function(), name);
  return size;
}

VELK_RESULT Exchange::RefuseArguments() const {
  trace_.Error(here_).Print("%s(): invalid arguments!", function());
  return VELK_INVALID_ARGUMENTS;
}

VELK_RESULT Exchange::RefuseNoDestination() const {
  trace_.Error(here_).Print("%s: without confirm buffer to fetch result.", handler());
  return VELK_FAILED;
}

VELK_RESULT Exchange::RefusePeer(std::size_t struct_size) const {
  const std::string_view payload = answer_->payload();
  trace_.Error(here_).Print(
      "%s() extract result fail: peer_data(0x%08X), peer_data_len(%zu), struct_size(%zu)",
      handler(), static_cast<unsigned>(reinterpret_cast<std::uintptr_t>(payload.data())),
      payload.size(), struct_size);
  return VELK_FAILED;
}
