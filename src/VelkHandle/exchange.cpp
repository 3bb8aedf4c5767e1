#include "VelkHandle/exchange.h"

#include <algorithm>
#include <cstring>
#include <exception>
#include <new>
#include <utility>

#include "CommonUtility/MultiThreadLog.h"
#include "VelkHandle/message_dump.h"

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
      skip_unknown_(message.skip_unknown),
      request_log_(kMsgLogRequest, trace_.handle(), trace_.logger(), here_.file_name(),
                   call_.function(), static_cast<int>(here_.line())),
      confirm_log_(kMsgLogConfirm, trace_.handle(), trace_.logger(), here_.file_name(),
                   call_.function(), static_cast<int>(here_.line())) {}

void Exchange::Run(VELK_RESULT (*step)(void*), void* context) {
  result_ = call_.Run(step, context);
}

Exchange& Exchange::SkipUnknown() {
  skip_unknown_ = true;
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
  const int size = StructSize(struct_name);
  return size < 0 ? VELK_INTERNAL_DB_ERROR : ReservePeer(size);
}

VELK_RESULT Exchange::ReservePeer(std::size_t size) {
  const auto built =
      layout_->FillVelkPrimitivePeerHeader(size, CVelkPrimitive::kMaxControlBuffer, &peer_);
  if (built == CVelkPrimitive::kDone) return VELK_SUCCESS;
  trace_.Error(here_).Print("%s(): %zu bytes don't fit into a message", call_.function(), size);
  return VELK_FAILED;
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
          MsgLogFindOrAddEntry(kMsgLogRequest, trace_.handle(), struct_name)};
}

VELK_RESULT Exchange::Known(bool complete) const {
  return complete || skip_unknown_ ? VELK_SUCCESS : VELK_INTERNAL_DB_ERROR;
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
    return is_whole ? VELK_SUCCESS : VELK_INVALID_ARGUMENTS;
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

Exchange& Exchange::Wait(const Timeout& timeout) {
  return Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    const std::uint32_t timeout_ms = timeout.rule(*handle_, timeout.ms);
    pending_ = std::make_shared<PendingConfirm>();
    handle_->confirms().InstallCb(token_->token(), ExpectedConfirm(), pending_,
                                  call_.cancel_mark());
    if (can_be_denied_) {
      handle_->confirms().InstallCb(token_->token(), {kDeniedNotice, message_.request}, pending_,
                                    call_.cancel_mark());
    }
    VELK_RESULT result = Transmit(timeout_ms);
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
  switch (pending_->Wait(timeout_ms, &confirm)) {
    case PendingConfirm::Result::kTimeout:
      trace_.Error(here_).Print("%s(token=%d): timeout!", waiter(), token_->token());
      return VELK_TIMEOUT;
    case PendingConfirm::Result::kCanceled:
      trace_.Warning(here_).Print("%s(token=%d): Cancel!", waiter(), token_->token());
      return VELK_CANCELED;
    case PendingConfirm::Result::kConfirmed:
      break;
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
    return result == VELK_SUCCESS ? Transmit(0) : result;
  });
}

Exchange& Exchange::Post(std::function<void(const Answer&)> callback, std::int16_t* token,
                         std::uint32_t answers) {
  return Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    if (token != nullptr) *token = token_->token();
    if (callback != nullptr) {
      auto deliver = [handle = handle_, &layout = *layout_,
                      name = processor_.message_name(message_.confirm),
                      callback = std::move(callback)](Confirm confirm) {
        handle->link().callbacks().Post([=, confirm = std::move(confirm)] {
          const HandleTrace& trace = handle->trace();
          CMsgLogSentry log(kMsgLogConfirm, trace.handle(), trace.logger(), __FILE__, name,
                            __LINE__);
          MultiThreadLog::Instance().InsertConfirmThreadId(trace.handle());
          callback(Answer(trace, layout, name, confirm));
        });
      };
      handle_->confirms().InstallCb(token_->token(), ExpectedConfirm(),
                                    std::make_shared<PendingConfirm>(std::move(deliver)),
                                    call_.cancel_mark(), answers);
    }
    const VELK_RESULT result = Transmit(0);
    token_->SetKeep(result == VELK_SUCCESS);
    return result;
  });
}

VELK_RESULT Exchange::Transmit(std::uint32_t timeout_ms) {
  const std::int16_t token = token_->token();
  if (const auto line = trace_.Info(here_)) {
    const char* const operation = processor_.operation_name(message_.request, message_.operation);
    line.Print("------- Request ---->>> ");
    line.Print("%s(): req=%s(%u)->%s(%u), cnf=%s(%u), ms_timeout(%u)", call_.function(),
               message_name_, message_.request, operation != nullptr ? operation : "",
               message_.operation, processor_.message_name(message_.confirm), message_.confirm,
               timeout_ms);
    line.Print("SendPrimitive(): local_param[%zu]:\n%s", local_.size(),
               MessageDump(processor_, message_.request, local_).c_str());
    if (!peer_.empty()) {
      line.Print("SendPrimitive(): record_len(%zu), peer_msg[%zu]:\n%s", Payload().size(),
                 peer_.size(), MessageDump(processor_, message_.request, peer_).c_str());
    }
  }
  request_log_.MsgLogWriteEntries(here_.file_name(), call_.function(),
                                  static_cast<int>(here_.line()));
  if (handle_->timer().running()) handle_->timer().Sent(token);
  if (!processor_.send(*handle_, {local_, peer_})) {
    trace_.Error(here_).Print("%s(token=%d): SendPrimitive(local_len=%zu, peer_len=%zu) fail!",
                              call_.function(), token, local_.size(), peer_.size());
    return VELK_COMMUNICATION_ERROR;
  }
  trace_.Info(here_).Print("%s(token=%d): OK.", call_.function(), token);
  trace_.Info(here_).Print(">>> Request End. ");
  return VELK_SUCCESS;
}

Exchange& Exchange::Expect(std::string_view path, std::uint32_t good, VELK_RESULT otherwise) {
  return Step([&] {
    std::uint32_t value;
    const bool told = answer_->Get(path, &value);
    return told && value == good ? VELK_SUCCESS : Refused(path, told ? value : -1, otherwise);
  });
}

Exchange& Exchange::ExpectSet(std::string_view path, VELK_RESULT otherwise) {
  return Step([&] {
    std::uint32_t value;
    answer_->Get(path, &value);
    return value != 0 ? VELK_SUCCESS : Refused(path, 0, otherwise);
  });
}

VELK_RESULT Exchange::Refused(std::string_view path, int value, VELK_RESULT result) const {
  trace_.Error(here_).Print("%s(token=%d): %.*s(%d)", call_.function(), token_->token(),
                            static_cast<int>(path.size()), path.data(), value);
  return result;
}
