#include "VelkHandle/exchange.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "CommonUtility/multi_thread_log.h"
#include "System/text.h"
#include "VelkHandle/confirm_wait.h"
#include "VelkHandle/message_dump.h"

namespace {

// No confirm has this key. It stays registered until the callback is about to run, so that a
// request can still be cancelled while its answer waits behind other callbacks.
constexpr ConfirmKey kStillWanted{0xFFFF};

// Moves each confirm from the thread that serves the link to that of the callbacks. Handle and
// layout live as long as the library.
PendingConfirm::Callback Deliverer(VELK_HANDLE* handle, const CVelkPrimitive* layout,
                                   const char* name, std::function<void(const Answer&)> callback) {
  return [=, callback = std::move(callback)](Confirm confirm) {
    handle->link().callbacks().Post([=, confirm = std::move(confirm)]() mutable {
      if (handle->confirms().Get_cb(kStillWanted, confirm.token) == nullptr) return;
      const HandleTrace& trace = handle->trace();
      CMsgLogSentry log(kMsgLogConfirm, trace.handle(), trace.logger(), __FILE__, name, __LINE__);
      MultiThreadLog::Instance().InsertConfirmThreadId(trace.handle());
      callback(Answer(trace, *layout, name, std::move(confirm)));
    });
  };
}

}  // namespace

Exchange::Exchange(int handle, const char* function, const Message& message,
                   const Processor& processor, const Here& here)
    : Exchange(nullptr, handle, function, message, processor, here) {}

Exchange::Exchange(const CVELKFunLogSentry& call, const Message& message,
                   const Processor& processor, const Here& here)
    : Exchange(&call, 0, nullptr, message, processor, here) {}

Exchange::Exchange(const CVELKFunLogSentry* call, int handle, const char* function,
                   const Message& message, const Processor& processor, const Here& here)
    : own_call_(call != nullptr
                    ? std::optional<CVELKFunLogSentry>()
                    : std::optional<CVELKFunLogSentry>(std::in_place, handle, function)),
      call_(call != nullptr ? *call : *own_call_),
      message_(message),
      processor_(processor),
      here_(here),
      message_name_(processor.message_name(message.request)),
      handle_(call_.handle()),
      trace_(handle_ != nullptr ? handle_->trace() : HandleTrace()),
      result_(handle_ != nullptr ? VELK_SUCCESS : VELK_INVALID_HANDLE),
      request_log_(kMsgLogRequest, trace_.handle(), trace_.logger(), here_.file_name(),
                   call_.function(), static_cast<int>(here_.line())),
      confirm_log_(kMsgLogConfirm, trace_.handle(), trace_.logger(), here_.file_name(),
                   call_.function(), static_cast<int>(here_.line())) {}

Exchange& Exchange::Require(bool is_met, const char* complaint) {
  if (result_ == VELK_SUCCESS && !is_met) {
    trace_.Error(here_).Print("%s(): %s", call_.function(), complaint);
    result_ = VELK_INVALID_ARGUMENTS;
  }
  return *this;
}

VELK_RESULT Exchange::Begin() {
  if (token_) return VELK_SUCCESS;
  layout_ = processor_.layout(*handle_);
  token_.emplace(&handle_->confirms());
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
  return Fill(local_, message_name_, route->operation, message_.operation);
}

VELK_RESULT Exchange::BeginPeer(const char* struct_name) {
  if (const VELK_RESULT result = Begin()) return result;
  if (peer_struct_ == struct_name) return VELK_SUCCESS;
  peer_struct_ = struct_name;
  const int size = StructSize(struct_name);
  return size < 0 ? VELK_INTERNAL_DB_ERROR : ReservePeer(size);
}

VELK_RESULT Exchange::ReservePeer(std::size_t size) {
  const auto built =
      layout_->FillVelkPrimitivePeerHeader(size, CVelkPrimitive::kMaxControlBuffer, &peer_);
  if (built == CVelkPrimitive::kDone) return VELK_SUCCESS;
  trace_.Error(here_).Print("%s(): %zu bytes don't fit into a message", call_.function(), size);
  return message_.peer_too_long;
}

std::span<char> Exchange::Payload() {
  return std::span(peer_).subspan(layout_->peer_header_length());
}

int Exchange::StructSize(const char* name) const {
  const edb::TypeEnvironment& types = layout_->database().types();
  const edb::StructDef* const def =
      types.FindStruct(name) ? types.FindStruct(name) : types.FindUnion(name);
  if (def != nullptr) return def->size;
  trace_.Error(here_).Print("%s(): the database has no \"%s\"", call_.function(), name);
  return -1;
}

MessageLayout Exchange::Layout(const char* struct_name) const {
  return {layout_->database(), struct_name, trace_,
          MsgLogFindOrAddEntry(kMsgLogRequest, trace_.handle(), struct_name),
          message_.skip_unknown};
}

VELK_RESULT Exchange::CheckAnswerHas(const records::Record& record, void* probe) {
  if (const VELK_RESULT result = Begin()) return result;
  const char* const name = processor_.message_name(message_.confirm);
  const int size = StructSize(name);
  return Known(size >= 0 &&
               GetMembers({layout_->database(), name, trace_, nullptr, message_.skip_unknown},
                          std::string(size, '\0'), {}, record, probe));
}

Exchange& Exchange::PutMessage(std::string_view local, std::string_view peer) {
  return Step([&] {
    layout_ = processor_.layout(*handle_);
    if (layout_ == nullptr) return VELK_INTERNAL_DB_ERROR;
    token_.emplace(&handle_->confirms());
    local_ = local;
    peer_ = peer;
    const bool is_whole = layout_->WriteToken(token_->token(), &local_) &&
                          (peer_.empty() || peer_.size() >= layout_->peer_header_length());
    return VELK_RESULT(Require(is_whole, "a part of the message is shorter than its header"));
  });
}

Exchange& Exchange::OrDenied() {
  can_be_denied_ = true;
  return *this;
}

Exchange& Exchange::TellToken(std::int16_t* token) {
  return Step([&] {
    const VELK_RESULT result = Begin();
    if (result == VELK_SUCCESS && token != nullptr) *token = token_->token();
    return result;
  });
}

void Exchange::Register(ConfirmKey key, std::uint32_t answers) {
  handle_->confirms().InstallCb(token_->token(), key, pending_, call_.cancel_mark(), answers);
}

Exchange& Exchange::Wait(const Timeout& timeout) {
  return Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    const std::uint32_t timeout_ms = timeout.rule(*handle_, timeout.ms);
    // All pieces of a transfer share it, so that a disconnect between two of them is noticed.
    if (pending_ == nullptr) {
      pending_ = std::make_shared<PendingConfirm>();
      Register(ExpectedConfirm());
      if (can_be_denied_) Register({kDeniedNotice, message_.request});
    }
    // After a cancel the handle may already lead to another owner's target.
    VELK_RESULT result = pending_->Restart() ? Transmit(timeout_ms) : VELK_SUCCESS;
    if (result == VELK_SUCCESS) result = AwaitConfirm(timeout_ms);
    if (result != VELK_SUCCESS && message_.failure != nullptr) {
      trace_.Error(here_).Print("%s(): %s", function(), message_.failure);
    }
    return result;
  });
}

Exchange& Exchange::WaitForNext(const Timeout& timeout) {
  return Step([&] { return AwaitConfirm(timeout.rule(*handle_, timeout.ms)); });
}

VELK_RESULT Exchange::AwaitConfirm(std::uint32_t timeout_ms) {
  Confirm confirm;
  if (const VELK_RESULT result = WaitConfirmMessage(trace_, timeout_ms, token_->token(), waiter(),
                                                    *pending_, &confirm, here_)) {
    return result;
  }
  if (can_be_denied_ && confirm.key.id == kDeniedNotice) return Denied(confirm);
  answer_.emplace(trace_, *layout_, processor_.message_name(message_.confirm), std::move(confirm));
  trace_.Info(here_).Print("%s(): Confirm End. ", call_.function());
  return message_.verdict != nullptr ? message_.verdict(*this) : VELK_SUCCESS;
}

VELK_RESULT Exchange::RefuseNoDestination() const {
  trace_.Error(here_).Print("%s: without confirm buffer to fetch result.", handler());
  return VELK_FAILED;
}

VELK_RESULT Exchange::CheckPeerHolds(const char* struct_name) const {
  const int size = StructSize(struct_name);
  if (size < 0) return VELK_FAILED;
  return std::cmp_less(answer_->payload().size(), size) ? RefusePeer(size) : VELK_SUCCESS;
}

VELK_RESULT Exchange::Denied(const Confirm& notice) const {
  std::uint32_t status;
  Answer(trace_, *layout_, processor_.message_name(kDeniedNotice), notice).Get("status", &status);
  trace_.Warning(here_).Print("%s(token=%d): Denied!", call_.function(), token_->token());
  switch (status) {
    case 2:
      return VELK_NVRAM_LID_DENIED;
    case 3:
      return VELK_NVRAM_DENIED;
    default:
      return VELK_FAILED;
  }
}

Exchange& Exchange::Send() {
  return Step([&] {
    const VELK_RESULT result = Begin();
    return result == VELK_SUCCESS ? Transmit({}) : result;
  });
}

Exchange& Exchange::Post(std::function<void(const Answer&)> callback, std::int16_t* token,
                         std::uint32_t answers) {
  return Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    if (token != nullptr) *token = token_->token();
    if (callback != nullptr) {
      pending_ = std::make_shared<PendingConfirm>(Deliverer(
          handle_, layout_, processor_.message_name(message_.confirm), std::move(callback)));
      Register(kStillWanted, answers);
      Register(ExpectedConfirm(), answers);
    }
    const VELK_RESULT result = Transmit({});
    token_->SetKeep(result == VELK_SUCCESS);
    return result;
  });
}

VELK_RESULT Exchange::Transmit(std::optional<std::uint32_t> timeout_ms) {
  const std::int16_t token = token_->token();
  if (const auto line = trace_.Info(here_)) TraceRequest(line, timeout_ms);
  request_log_.MsgLogWriteEntries(here_.file_name(), call_.function(),
                                  static_cast<int>(here_.line()));
  if (handle_->timer().running()) handle_->timer().Sent(token, trace_);
  if (processor_.send(*handle_, {local_, peer_})) {
    if (const auto line = trace_.Info(here_)) {
      line.Print("%s(token=%d): OK.", call_.function(), token);
      line.Print(">>> Request End. ");
    }
    return VELK_SUCCESS;
  }
  if (peer_.empty()) {
    trace_.Error(here_).Print("%s(token=%d): SendPrimitive(size=%zu) fail!", call_.function(),
                              token, local_.size());
  } else {
    trace_.Error(here_).Print("%s(token=%d): SendPrimitive(local_len=%zu, peer_len=%zu) fail!",
                              call_.function(), token, local_.size(), peer_.size());
  }
  return VELK_COMMUNICATION_ERROR;
}

void Exchange::TraceRequest(const HandleTrace::Line& line,
                            std::optional<std::uint32_t> timeout_ms) {
  // A caller's own message may be another one than it claims to be, and hold secrets.
  std::uint16_t id = message_.request;
  std::int16_t token;
  layout_->ReadFtHeader(local_, &id, &token);
  const ConfirmRoute* const route = processor_.routes().Find(message_.confirm);
  const bool has_type = route != nullptr && route->operation != nullptr &&
                        message_.operation != ConfirmKey::kAnyOperation;
  const char* const type = has_type ? processor_.operation_name(id, message_.operation) : "NO_TYPE";
  const std::string timeout = timeout_ms ? sys::Format(", ms_timeout(%u)", *timeout_ms) : "";
  line.Print("------- Request ---->>> ");
  line.Print("%s(): req=%s(%u)->%s(%u), cnf=%s(%u)%s", call_.function(),
             processor_.message_name(id), id, type != nullptr ? type : "",
             has_type ? message_.operation : 0, processor_.message_name(message_.confirm),
             message_.confirm, timeout.c_str());
  line.Print(
      "ConstructPrimitive(): FT Message ID (%d), Token (%u), Local Len(%zu), PDU Len(%zu), success",
      id, token_->token(), local_.size(), peer_.empty() ? 0 : Payload().size());
  line.Print("SendPrimitive(): local_param[%zu]:\n%s", local_.size(),
             MessageDump(processor_, id, local_).c_str());
  if (!peer_.empty()) {
    line.Print("SendPrimitive(): record_len(%zu), peer_msg[%zu]:\n%s", Payload().size(),
               peer_.size(), MessageDump(processor_, id, peer_).c_str());
  }
}

Exchange& Exchange::Expect(std::string_view path, std::uint32_t good, VELK_RESULT otherwise) {
  return Step([&] {
    std::uint32_t value;
    const bool told = answer_->Get(path, &value);
    return told && value == good ? VELK_SUCCESS : Refused(path, told ? value : -1, otherwise);
  });
}

Exchange& Exchange::ExpectSet(std::string_view path, const char* complaint) {
  return Step([&] {
    std::uint32_t value;
    answer_->Get(path, &value);
    if (value != 0) return VELK_SUCCESS;
    trace_.Error(here_).Print("%s(token=%d): %s", call_.function(), token_->token(), complaint);
    return VELK_FAILED;
  });
}

VELK_RESULT Exchange::Refused(std::string_view path, int value, VELK_RESULT result) const {
  trace_.Error(here_).Print("%s(token=%d): %.*s(%d)", call_.function(), token_->token(),
                            static_cast<int>(path.size()), path.data(), value);
  return result;
}
