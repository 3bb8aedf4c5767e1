#include "VelkHandle/exchange.h"

#include <utility>

#include "CommonUtility/multi_thread_log.h"
#include "System/text.h"
#include "VelkHandle/confirm_wait.h"
#include "VelkHandle/message_dump.h"
#include "VelkHandle/processor.h"
#include "VelkHandle/velk_handle.h"

namespace {

// No confirm has this key. It stays registered until the callback is about to run, so that a
// request can still be cancelled while its answer waits behind other callbacks.
constexpr ConfirmKey kStillWanted{0xFFFF};

// So that no command needs to remember what its processor knows.
Message WithSecrecy(Message message) {
  const auto is_secret = message.processor->is_secret;
  message.is_secret |= is_secret(message.request) || is_secret(message.confirm);
  return message;
}

}  // namespace

Exchange::Exchange(int handle, const char* function, const Message& message, const Here& here)
    : Exchange(nullptr, handle, function, message, here) {}

Exchange::Exchange(const CVELKFunLogSentry& call, const Message& message, const Here& here)
    : Exchange(&call, 0, nullptr, message, here) {}

Exchange::Exchange(const CVELKFunLogSentry* call, int handle, const char* function,
                   const Message& message, const Here& here)
    : own_call_(call != nullptr
                    ? std::optional<CVELKFunLogSentry>()
                    : std::optional<CVELKFunLogSentry>(std::in_place, handle, function)),
      call_(call != nullptr ? *call : *own_call_),
      message_(WithSecrecy(message)),
      processor_(*message.processor),
      here_(here),
      message_name_(processor_.message_name(message.request)),
      handle_(call_.handle()),
      trace_(handle_ != nullptr ? handle_->trace() : HandleTrace()),
      result_(handle_ != nullptr ? VELK_SUCCESS : VELK_INVALID_HANDLE),
      request_log_(kMsgLogRequest, trace_.handle(), trace_.logger(), here_.file_name(),
                   call_.function(), static_cast<int>(here_.line())),
      confirm_log_(kMsgLogConfirm, trace_.handle(), trace_.logger(), here_.file_name(),
                   call_.function(), static_cast<int>(here_.line())) {}

Exchange::~Exchange() {
  if (stray_answers_ == 0 || call_.WasDisconnected()) return;
  call_.Run([&] {
    token_->Release();
    pending_ = std::make_shared<PendingConfirm>([](Confirm) {});
    Register(ExpectedConfirm(), stray_answers_);
    token_->SetKeep(true);
    return VELK_SUCCESS;
  });
}

Exchange& Exchange::Require(bool is_met, const char* complaint) {
  if (result_ == VELK_SUCCESS && !is_met) {
    trace_.Error(here_).Print("%s(): %s", call_.function(), complaint);
    result_ = VELK_INVALID_ARGUMENTS;
  }
  return *this;
}

Exchange& Exchange::OrDenied() {
  can_be_denied_ = true;
  return *this;
}

Exchange& Exchange::IfLate(Callback callback) {
  late_callback_ = std::move(callback);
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
  handle_->confirms().InstallCb(token_->token(), key, pending_, call_.cancel_mark(), answers,
                                processor_.side);
}

VELK_RESULT Exchange::SendRegistered(std::optional<std::uint32_t> timeout_ms) {
  // All pieces of a transfer share it, so that a disconnect between two of them is noticed.
  if (pending_ == nullptr) {
    pending_ = std::make_shared<PendingConfirm>();
    if (message_.confirm != 0) Register(ExpectedConfirm());
    if (can_be_denied_) Register({kDeniedNotice, message_.request});
  }
  if (!std::exchange(keeps_answers_, false)) pending_->Restart();
  // After a cancel the handle may already lead to another owner's target.
  const bool is_canceled = call_.WasCanceled() || pending_->IsCanceled();
  if (message_.is_cleanup ? call_.WasDisconnected() : is_canceled) {
    trace_.Warning(here_).Print("%s(token=%d): Cancel!", waiter(), token_->token());
    return VELK_CANCELED;
  }
  const VELK_RESULT result = Transmit(timeout_ms);
  if (is_canceled && result == VELK_SUCCESS && message_.confirm != 0) ++stray_answers_;
  return result;
}

Exchange& Exchange::Wait(const Timeout& timeout) {
  return Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    VELK_RESULT result = SendRegistered(timeout.rule(*handle_, timeout.ms));
    // By the rule again: the request may have opened a connection on which the modem traces.
    if (result == VELK_SUCCESS) result = AwaitConfirm(timeout.rule(*handle_, timeout.ms));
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
                                                    *pending_, &confirm, call_.stop(), here_)) {
    handle_->link().NoteMissedAnswer();
    if (late_callback_ != nullptr && !call_.WasDisconnected()) {
      Register(ExpectedConfirm(), 1);
      DeliverTo(std::exchange(late_callback_, nullptr), 1);
      token_->SetKeep(true);
    }
    return result;
  }
  if (can_be_denied_ && confirm.key.id == kDeniedNotice) return Denied(confirm);
  answer_.emplace(trace_, *layout_, processor_.message_name(message_.confirm), std::move(confirm),
                  message_.is_secret);
  trace_.Info(here_).Print("%s(): Confirm End. ", call_.function());
  return message_.verdict != nullptr ? message_.verdict(*this) : VELK_SUCCESS;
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
    VELK_RESULT result = Begin();
    if (result == VELK_SUCCESS) result = SendRegistered({});
    keeps_answers_ = true;
    return result;
  });
}

Exchange& Exchange::Retry() {
  if (result_ != VELK_TIMEOUT) return *this;
  result_ = VELK_SUCCESS;
  keeps_answers_ = true;
  ++stray_answers_;
  return *this;
}

// Moves each confirm from the thread that serves the link to that of the callbacks. Handle and
// layout live as long as the library.
void Exchange::DeliverTo(Callback callback, std::uint32_t answers) {
  const auto deliver = [handle = handle_, layout = layout_, is_secret = message_.is_secret,
                        name = processor_.message_name(message_.confirm),
                        callback = std::move(callback)](Confirm confirm) {
    handle->link().callbacks().Post([=, confirm = std::move(confirm)]() mutable {
      if (handle->confirms().Get_cb(kStillWanted, confirm.token) == nullptr) return;
      const HandleTrace& trace = handle->trace();
      CMsgLogSentry log(kMsgLogConfirm, trace.handle(), trace.logger(), __FILE__, name, __LINE__);
      MultiThreadLog::Instance().InsertConfirmThreadId(trace.handle());
      callback(Answer(trace, *layout, name, std::move(confirm), is_secret));
    });
  };
  Register(kStillWanted, answers);
  pending_->HandOver(deliver);
  stray_answers_ = 0;
}

Exchange& Exchange::Post(Callback callback, std::int16_t* token, std::uint32_t answers) {
  return Step([&] {
    if (const VELK_RESULT result = Begin()) return result;
    if (token != nullptr) *token = token_->token();
    if (callback != nullptr) {
      if (pending_ == nullptr) pending_ = std::make_shared<PendingConfirm>();
      Register(ExpectedConfirm(), answers);
      DeliverTo(std::move(callback), answers);
    }
    const VELK_RESULT result = call_.WasCanceled() ? VELK_CANCELED : Transmit({});
    token_->SetKeep(result == VELK_SUCCESS);
    return result;
  });
}

Exchange& Exchange::ListenOn(Subscription& subscription, Callback callback) {
  return Step([&] {
    const auto earlier = subscription.Replace({&handle_->confirms(), token_->token(), pending_});
    // Behind its reports that have arrived and still wait for their turn.
    if (!earlier.pending.expired()) handle_->link().callbacks().Post([=] { earlier.Drop(); });
    DeliverTo(std::move(callback), cb_map::kUnlimited);
    token_->SetKeep(!call_.WasDisconnected());
    return VELK_SUCCESS;
  });
}

VELK_RESULT Exchange::Transmit(std::optional<std::uint32_t> timeout_ms) {
  // In this order: a connection that is closed from here on isn't opened again for this request.
  const std::uint32_t connection = handle_->confirms().connection_mark();
  if (call_.WasDisconnected()) return VELK_CANCELED;
  if (const VELK_RESULT result = Assemble()) return result;
  const std::int16_t token = token_->token();
  // What was read of the last piece's answer; else it would pile up for a whole transfer.
  confirm_log_.MsgLogWriteEntries(here_.file_name(), call_.function(),
                                  static_cast<int>(here_.line()));
  if (const auto line = trace_.Info(here_)) TraceRequest(line, timeout_ms);
  request_log_.MsgLogWriteEntries(here_.file_name(), call_.function(),
                                  static_cast<int>(here_.line()));
  if (handle_->timer().running()) handle_->timer().Sent(token, trace_);
  if (processor_.send(*handle_, {local_, peer_}, connection)) {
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
  return call_.WasDisconnected() ? VELK_CANCELED : VELK_COMMUNICATION_ERROR;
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
  const std::size_t data_size = peer_.empty() ? 0 : peer_.size() - layout_->peer_header_length();
  line.Print("------- Request ---->>> ");
  line.Print("%s(): req=%s(%u)->%s(%u), cnf=%s(%u)%s", call_.function(),
             processor_.message_name(id), id, type != nullptr ? type : "",
             has_type ? message_.operation : 0, processor_.message_name(message_.confirm),
             message_.confirm, timeout.c_str());
  line.Print(
      "ConstructPrimitive(): FT Message ID (%d), Token (%u), Local Len(%zu), PDU Len(%zu), success",
      id, token_->token(), local_.size(), data_size);
  line.Print("SendPrimitive(): local_param[%zu]:\n%s", local_.size(),
             MessageDump(processor_, id, local_, message_.is_secret).c_str());
  if (!peer_.empty()) {
    const bool is_secret = message_.is_secret || id == processor_.file_request;
    line.Print("SendPrimitive(): record_len(%zu), peer_msg[%zu]:\n%s", data_size, peer_.size(),
               MessageDump(processor_, id, peer_, is_secret).c_str());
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

Exchange& Exchange::FailAs(VELK_RESULT result) {
  if (result_ != VELK_SUCCESS && result_ != VELK_INVALID_ARGUMENTS) result_ = result;
  return *this;
}

VELK_RESULT Exchange::Refused(std::string_view path, int value, VELK_RESULT result) const {
  trace_.Error(here_).Print("%s(token=%d): %.*s(%d)", call_.function(), token_->token(),
                            static_cast<int>(path.size()), path.data(), value);
  return result;
}
