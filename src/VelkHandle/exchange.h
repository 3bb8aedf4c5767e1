// A request to the target and its answer. Every command of the APIs is such an exchange.
//
// A command is written as a chain of steps that say what is special about it:
//
//   VELK_RESULT VELK_ERf_Rssi_r(int handle, const ERfTestCmdRSSI* cmd, uint32_t ms_timeout,
//                               ERfTestResultRSSI* result) {
//     return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_RSSI, ...))
//         .Need(cmd, result)
//         .Put("param.rssiRxParam", cmd)
//         .Wait(Effective(ms_timeout))
//         .Then(ReturnCodeConfirmMessageHandler)
//         .GetPeer("ERfTestResultRSSI", result);
//   }
//
// The first step that fails gives the result, and those after it do nothing, so no caller's record
// is written without an answer. Their arguments are still worked out: `cmd->band` belongs into a
// function that Then calls. Members are found by their names in the message database
// (Utilities/Records/member_copy.h). There are steps for the message and for the data after it:
//
//                    in the message        after it
//   by names         Put, Get, Update      PutPeer, GetPeer
//   as they are      PutParam, GetParam    PutPeerBytes, GetPeerBytes
//   at offsets       PutAt, GetAt          PutData, GetData (message_data.h)
//
// An exchange belongs to the thread that makes it. It is gone before its call returns, and with it
// all that waits for the target; only Post and ListenOn reach further.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <span>
#include <string>
#include <string_view>

#include "CommonUtility/msg_log.h"
#include "VelkHandle/answer.h"
#include "VelkHandle/family.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/message.h"
#include "VelkHandle/message_data.h"
#include "VelkHandle/subscription.h"
#include "VelkHandle/timeout.h"
#include "messages/modem/codes/message_ids.h"

// The modem's notice that it refused a request.
inline constexpr std::uint16_t kDeniedNotice = modem_id::FT_DENIED_MSG_ID_CNF;

class Exchange {
 public:
  using Here = std::source_location;
  using Callback = std::function<void(const Answer&)>;

  Exchange(int handle, const char* function, const Message& message,
           const Here& here = Here::current());
  // One of several in a call.
  Exchange(const CVELKFunLogSentry& call, const Message& message,
           const Here& here = Here::current());
  ~Exchange();
  Exchange(const Exchange&) = delete;
  Exchange& operator=(const Exchange&) = delete;

  // --- The arguments. VELK_INVALID_ARGUMENTS when they won't do.

  // No pointer is null. Those that a later step sends need not be named.
  template <class... Pointee>
  Exchange& Need(const Pointee*... pointers) {
    return Require((pointers && ...));
  }
  // The same for commands that look at their pointers before they look at the handle.
  template <class... Pointee>
  Exchange& NeedFirst(const Pointee*... pointers) {
    if (handle_ == nullptr && !(pointers && ...)) result_ = VELK_INVALID_ARGUMENTS;
    return Need(pointers...);
  }
  // Any other demand. The complaint is for the trace.
  Exchange& Require(bool is_met, const char* complaint = "invalid arguments!");

  // --- The request by names. VELK_INTERNAL_DB_ERROR when the target lacks a member, or when a
  // value doesn't fit; VELK_INVALID_ARGUMENTS for a count, span or text beyond its array.

  Exchange& Put(std::string_view path, const Source& source, MemberRules rules = {});
  // The data after the message are one struct. Further steps add to it.
  Exchange& PutPeer(const char* struct_name, std::string_view path, const Source& source,
                    MemberRules rules = {});
  // Without a path the record's members are those of the struct itself.
  Exchange& Put(const Source& source) { return Put({}, source); }
  Exchange& PutPeer(const char* struct_name, const Source& source) {
    return PutPeer(struct_name, {}, source);
  }

  // --- The request as it is, for records that the target lays out as callers do. The trace shows
  // them, and those of GetParam and GetPeerBytes. VELK_INTERNAL_DB_ERROR, in both directions, when
  // the target's database knows such a record and lays it out otherwise.

  // The record takes the place of the message's "param", and the message ends behind it.
  Exchange& PutParam(const RawSource& source = {}, const ShownAs& shown = {});
  // No bytes mean no data, not even their header.
  Exchange& PutPeerBytes(const RawSource& source, const ShownAs& shown = {});
  // Bytes over those at a fixed place of the message, which keeps its length.
  Exchange& PutAt(std::size_t offset, std::string_view bytes);
  // Data of several parts, which `write` puts together.
  Exchange& PutData(const std::function<void(RequestData&)>& write);
  // A whole message of the caller's own making, with its headers. Only the token is ours.
  // VELK_INVALID_ARGUMENTS when a part is shorter than its header; the second one may be empty.
  Exchange& PutMessage(std::string_view local, std::string_view peer);

  // --- The target's turn. VELK_COMMUNICATION_ERROR when the request can't be sent, VELK_CANCELED
  // after a cancel, when nothing is.

  // Tells the request's token before it is sent. The pointer may be null.
  Exchange& TellToken(std::int16_t* token);
  // The modem may also refuse the request by a notice (modem::FT_DENIED_MSG_ID_CNF):
  // VELK_NVRAM_LID_DENIED, VELK_NVRAM_DENIED. For a request that gets no confirm then.
  Exchange& OrDenied();
  // For a request that leaves something behind on the target. If a wait for its answer ends without
  // one, that goes to the callback, on the handle's callback thread, and no Retry gets it.
  Exchange& IfLate(Callback callback);
  // VELK_TIMEOUT, or what the message's verdict makes of the answer. A transfer in pieces calls it
  // for each: it sends the request again, with what was put since, under the same token, and
  // forgets the answers that nobody took.
  Exchange& Wait(const Timeout& timeout);
  // For one more answer to what was sent.
  Exchange& WaitForNext(const Timeout& timeout);
  // Without waiting. If an answer comes, it is kept for the next wait.
  Exchange& Send();
  // Forgets a time-out, so that Wait sends the request again. An answer to any attempt counts.
  //   while (exchange.Wait(timeout) == VELK_TIMEOUT && has_time()) exchange.Retry();
  Exchange& Retry();
  // Sends, and the callback gets the first answer, or as many as it may, on the handle's callback
  // thread. Without one nobody does. It outlives the call, so it must own what it uses.
  Exchange& Post(Callback callback, std::int16_t* token, std::uint32_t answers = 1);
  template <class Record>
  Exchange& Post(void (*callback)(const Record* cnf, std::int16_t token, void* user),
                 std::int16_t* token, void* user) {
    if (callback == nullptr) return Post(nullptr, token);
    // Afterwards nobody could be told that the status was never read.
    Record probe{};
    Step([&] { return CheckAnswerHas(&probe); });
    return Post(
        [callback, user](const Answer& answer) {
          Record record;
          answer.Get({}, &record);
          callback(&record, answer.confirm().token, user);
        },
        token);
  }
  // After the last wait: such a callback gets all further answers, in order and none lost, until
  // the subscription ends or goes to another request.
  Exchange& ListenOn(Subscription& subscription, Callback callback);
  // All of it for the many commands that send one record and get another.
  template <class Request, class Confirm>
  Exchange& Ask(const Request* request, const Timeout& timeout, Confirm* confirm) {
    return Need(confirm).Put(request).Wait(timeout).Get(confirm);
  }

  // --- The verdict, where the message has none for all its answers.

  // The answer must have the number `good` at the path.
  Exchange& Expect(std::string_view path, std::uint32_t good, VELK_RESULT otherwise = VELK_FAILED);
  // Or any number but 0; else VELK_FAILED, with the complaint in the trace.
  Exchange& ExpectSet(std::string_view path, const char* complaint);
  // Whatever has failed so far, the handle too, gives this result. Refused arguments keep theirs.
  Exchange& FailAs(VELK_RESULT result);

  // --- The answer by names. VELK_FAILED when it lacks a member, when a value doesn't fit or a
  // count exceeds its array, or when the destination is null.

  // What isn't read stays as it was.
  Exchange& Update(std::string_view path, const Destination& destination, MemberRules rules = {});
  // What isn't read becomes 0.
  Exchange& Get(std::string_view path, const Destination& destination, MemberRules rules = {});
  Exchange& Get(const Destination& destination) { return Get({}, destination); }
  // Data that are shorter than their struct always fail, and nothing is written then.
  Exchange& GetPeer(const char* struct_name, const Destination& destination,
                    MemberRules rules = {});

  // --- The answer as it is. VELK_FAILED when it doesn't fill the record, unless that is Padded.

  Exchange& GetParam(const RawDestination& record, const ShownAs& shown = {});
  Exchange& GetPeerBytes(const RawDestination& record, const ShownAs& shown = {});
  Exchange& GetAt(std::size_t offset, const RawDestination& record);
  // Data of several parts, which `read` takes apart.
  Exchange& GetData(const std::function<void(AnswerData&)>& read);
  // The same for the message from its "param" on.
  Exchange& GetParamData(const std::function<void(AnswerData&)>& read);

  // --- Anything else that a command does between its steps, and what it has for that.

  // Calls function(exchange, arguments...), or function() where it takes nothing, for a
  // VELK_RESULT. One that can't fail may return nothing.
  template <class Function, class... Arguments>
  Exchange& Then(Function function, const Arguments&... arguments) {
    const auto call = [&]() -> decltype(auto) {
      if constexpr (std::invocable<Function>) {
        return function(arguments...);
      } else {
        return function(*this, arguments...);
      }
    };
    return Step([&]() -> VELK_RESULT {
      if constexpr (std::is_void_v<decltype(call())>) {
        call();
        return result_;
      } else {
        return call();
      }
    });
  }
  // Shows records that a command carries by itself.
  Exchange& TraceStructure(const RawSource& source, const ShownAs& shown = {});
  // Whether the target lays such a record out as callers do, as far as its database tells.
  bool KeepsOurLayout(const RawBytes& record) const;
  // A demand of commands that put such records together, or take them apart, as mere bytes.
  Exchange& NeedOurLayout(const RawBytes& record) {
    return Step([&] {
      const VELK_RESULT result = Begin();
      return result == VELK_SUCCESS ? CheckLayout(record) : result;
    });
  }
  // VELK_FAILED, with a line that the data after the answer haven't the size that they should have.
  VELK_RESULT RefusePeer(std::size_t struct_size) const;

  operator VELK_RESULT() const { return result_; }
  const Answer& answer() const { return *answer_; }  // after Wait
  const CVELKFunLogSentry& call() const { return call_; }
  const HandleTrace& trace() const { return trace_; }
  const char* function() const { return call_.function(); }
  const char* handler() const { return message_.handler ? message_.handler : function(); }
  const Message& message() const { return message_; }

 private:
  friend MessageData;
  friend RequestData;
  friend AnswerData;

  Exchange(const CVELKFunLogSentry* call, int handle, const char* function, const Message& message,
           const Here& here);

  // Runs the function unless an earlier step has failed.
  template <class Function>
  Exchange& Step(Function function) {
    if (result_ == VELK_SUCCESS) result_ = call_.Run(function);
    return *this;
  }

  // The request and the answer's contents: exchange_records.cpp.
  VELK_RESULT Begin();  // makes the message when it is first needed
  VELK_RESULT Fill(std::span<char> bytes, const char* struct_name, std::string_view path,
                   const Values& source, MemberRules rules);
  VELK_RESULT WriteData(const std::function<void(RequestData&)>& write);
  VELK_RESULT CheckLayout(const RawBytes& record) const;
  VELK_RESULT CheckDataFit(std::size_t data_size, std::size_t message_size = 0) const;
  VELK_RESULT Assemble();
  VELK_RESULT CheckAnswerHas(const Destination& probe);
  VELK_RESULT ReadData(std::string_view bytes, const std::function<void(AnswerData&)>& read);
  VELK_RESULT TakeLocal(std::string_view bytes, const RawDestination& record) const;
  VELK_RESULT Show(std::string_view bytes, const RawBytes& record, const ShownAs& shown);
  VELK_RESULT RefuseArguments() const;
  VELK_RESULT RefuseNoDestination() const;
  int StructSize(const char* name) const;

  // The conversation: exchange.cpp.
  ConfirmKey ExpectedConfirm() const { return {message_.confirm, message_.operation}; }
  void Register(ConfirmKey key, std::uint32_t answers = cb_map::kUnlimited);
  void DeliverTo(Callback callback, std::uint32_t answers);
  VELK_RESULT SendRegistered(std::optional<std::uint32_t> timeout_ms);
  VELK_RESULT Transmit(std::optional<std::uint32_t> timeout_ms);
  void TraceRequest(const HandleTrace::Line& line, std::optional<std::uint32_t> timeout_ms);
  VELK_RESULT AwaitConfirm(std::uint32_t timeout_ms);
  VELK_RESULT Denied(const Confirm& notice) const;
  VELK_RESULT Refused(std::string_view path, int value, VELK_RESULT result) const;
  const char* waiter() const { return message_.waiter ? message_.waiter : function(); }

  const std::optional<CVELKFunLogSentry> own_call_;
  const CVELKFunLogSentry& call_;
  const Message message_;
  const Processor& processor_;
  const Here here_;
  const char* const message_name_;
  VELK_HANDLE* const handle_;
  const HandleTrace trace_;
  VELK_RESULT result_;

  const CVelkPrimitive* layout_ = nullptr;
  CMsgLogSentry request_log_;
  std::optional<CCallbackTokenSentry> token_;
  std::string local_;
  std::optional<std::size_t> param_end_;  // in local_, after PutParam
  std::string data_;
  std::string data_struct_;    // that lays data_ out, after PutPeer
  std::string peer_;           // data_ behind their header
  bool is_assembled_ = false;  // by the caller, after PutMessage

  Callback late_callback_;
  bool can_be_denied_ = false;
  bool keeps_answers_ = false;       // for the next Wait, after Send and Retry
  std::uint32_t stray_answers_ = 0;  // that may come when the call has gone, and are no error
  std::shared_ptr<PendingConfirm> pending_;
  CMsgLogSentry confirm_log_;
  std::optional<Answer> answer_;
};
