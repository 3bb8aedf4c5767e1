// A request to the target and its answer. Every command of the APIs is such an exchange.
//
// A command is written as a chain of steps that say what is special about it:
//
//   VELK_RESULT VELK_ERf_Measure_r(int handle, unsigned ms_timeout, const MeasureCmd* cmd,
//                                  MeasureResult* result) {
//     return Exchange(handle, __func__, kMeasure)
//         .Need(result)
//         .Put("param.measure", cmd)
//         .Wait(Effective(ms_timeout))
//         .Expect("param.result", 1)
//         .GetPeer("ERfMeasureResult", result);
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
//   at an offset     PutAt, GetAt
//
// An exchange belongs to the thread that makes it. It is gone before its call returns, and with it
// all that waits for the target; only what Post has sent is still answered.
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
#include <type_traits>

#include "CommonUtility/msg_log.h"
#include "Utilities/Records/member_copy.h"
#include "VelkHandle/answer.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/processor.h"
#include "VelkHandle/structure_trace.h"
#include "VelkHandle/timeout.h"
#include "messages/modem/codes/message_ids.h"

// The modem's notice that it refused a request.
inline constexpr std::uint16_t kDeniedNotice = modem_id::FT_DENIED_MSG_ID_CNF;

class Exchange;

// What a command sends and waits for. A family has a function that makes it for a code.
struct Message {
  std::uint16_t request;
  std::uint16_t confirm = 0;  // 0 when there is no answer
  std::uint32_t operation = 0;

  // Members that the target's database or its answer lacks are no failure: they are left out of the
  // request, and are 0 in the caller's record.
  bool skip_unknown = false;
  // PutParam leaves the message its whole length, unless data follow it.
  bool pads_param = false;
  VELK_RESULT peer_too_long = VELK_FAILED;  // when the data after the request don't fit
  // Says what became of the request, where every answer tells that in the same way.
  VELK_RESULT (*verdict)(const Exchange& exchange) = nullptr;

  // For the trace. In place of the function's name: who waits, and who reads the answer.
  const char* waiter = nullptr;
  const char* handler = nullptr;
  // One more line when Wait fails, whatever the reason.
  const char* failure = nullptr;
};

class Exchange {
 public:
  using Here = std::source_location;

  Exchange(int handle, const char* function, const Message& message,
           const Processor& processor = kModem, const Here& here = Here::current());
  // One of several in a call.
  Exchange(const CVELKFunLogSentry& call, const Message& message,
           const Processor& processor = kModem, const Here& here = Here::current());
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

  // --- The request by names. A source is a record, a number, an array of numbers, or a pointer to
  // one. VELK_INTERNAL_DB_ERROR when the target lacks a member, or when a value doesn't fit.

  template <class Source>
  Exchange& Put(std::string_view path, const Source& source) {
    return Step([&] {
      const VELK_RESULT result = Begin();
      return result == VELK_SUCCESS ? Fill(local_, message_name_, path, source) : result;
    });
  }
  // The data after the message have a struct of their own. Further steps add to what is there.
  template <class Source>
  Exchange& PutPeer(const char* struct_name, std::string_view path, const Source& source) {
    return Step([&] {
      const VELK_RESULT result = BeginPeer(struct_name);
      return result == VELK_SUCCESS ? Fill(Payload(), struct_name, path, source) : result;
    });
  }
  // Without a path the record's members are those of the struct itself.
  template <class Source>
  Exchange& Put(const Source& source) {
    return Put({}, source);
  }
  template <class Source>
  Exchange& PutPeer(const char* struct_name, const Source& source) {
    return PutPeer(struct_name, {}, source);
  }

  // --- The request as it is, for records that the target lays out as callers do. The trace shows
  // them, and those of GetParam and GetPeerBytes.

  // The record takes the place of the message's "param", and the message ends behind it.
  template <class Record>
  Exchange& PutParam(const Record* record, const ShownAs& shown = {}) {
    return Need(record)
        .TraceStructure(BytesOf(record), StructNameOf<Record>(), shown)
        .PutParam(BytesOf(record));
  }
  Exchange& PutParam() { return PutParam(std::string_view()); }
  template <class Record>
  requires std::is_class_v<Record> Exchange& PutPeerBytes(const Record* record,
                                                          const ShownAs& shown = {}) {
    return Need(record)
        .TraceStructure(BytesOf(record), StructNameOf<Record>(), shown)
        .PutPeerBytes(BytesOf(record));
  }
  // No bytes mean no data, not even their header.
  Exchange& PutPeerBytes(std::string_view bytes);
  // Bytes over those at a fixed place of the message, which keeps its length.
  Exchange& PutAt(std::size_t offset, std::string_view bytes);
  // A whole message of the caller's own making, with its headers. Only the token is ours.
  // VELK_INVALID_ARGUMENTS when a part is shorter than its header; the second one may be empty.
  Exchange& PutMessage(std::string_view local, std::string_view peer);

  // --- The target's turn. VELK_COMMUNICATION_ERROR when the request can't be sent.

  // Tells the request's token before it is sent. The pointer may be null.
  Exchange& TellToken(std::int16_t* token);
  // The modem may also refuse the request by a notice (modem::FT_DENIED_MSG_ID_CNF):
  // VELK_NVRAM_LID_DENIED, VELK_NVRAM_DENIED. For a request that gets no confirm then.
  Exchange& OrDenied();
  // VELK_TIMEOUT, VELK_CANCELED; or what the message's verdict makes of the answer. A transfer in
  // pieces calls it for each: it sends the request again, with what was put since, under the same
  // token, and forgets the answers that nobody took. After a cancel nothing is sent.
  Exchange& Wait(const Timeout& timeout);
  // For one more answer to what was sent.
  Exchange& WaitForNext(const Timeout& timeout);
  // For a request without an answer.
  Exchange& Send();
  // The callback gets the first answer, or as many as it may, on the handle's callback thread.
  // Without one nobody does. It outlives the call, so it must own what it uses.
  Exchange& Post(std::function<void(const Answer&)> callback, std::int16_t* token,
                 std::uint32_t answers = 1);
  template <class Record>
  Exchange& Post(void (*callback)(const Record* cnf, std::int16_t token, void* user),
                 std::int16_t* token, void* user) {
    if (callback == nullptr) return Post(nullptr, token);
    // Afterwards nobody could be told that the status was never read.
    Record probe{};
    Step([&] { return CheckAnswerHas(records::RecordOf(&probe), &probe); });
    return Post(
        [callback, user](const Answer& answer) {
          Record record;
          answer.Get({}, &record);
          callback(&record, answer.confirm().token, user);
        },
        token);
  }
  // All of it for the many commands that send one record and get another.
  template <class Request, class Confirm>
  Exchange& Ask(const Request* request, const Timeout& timeout, Confirm* confirm) {
    return Need(confirm).Put(request).Wait(timeout).Get(confirm);
  }

  // --- The target's verdict, where the message has none for all its answers.

  // The answer must have the number `good` at the path.
  Exchange& Expect(std::string_view path, std::uint32_t good, VELK_RESULT otherwise = VELK_FAILED);
  // Or any number but 0; else VELK_FAILED, with the complaint in the trace.
  Exchange& ExpectSet(std::string_view path, const char* complaint);

  // --- The answer by names. VELK_FAILED when it lacks a member, when a value doesn't fit, or when
  // the destination is null.

  // What isn't read stays as it was.
  template <class Destination>
  Exchange& Update(std::string_view path, Destination* destination) {
    return Step([&] {
      if (destination == nullptr) return RefuseNoDestination();
      return WasRead(answer_->Update(path, destination, message_.skip_unknown));
    });
  }
  // What isn't read becomes 0.
  template <class Destination>
  Exchange& Get(std::string_view path, Destination* destination) {
    return Step([&] {
      if (destination == nullptr) return RefuseNoDestination();
      return WasRead(answer_->Get(path, destination, message_.skip_unknown));
    });
  }
  template <class Destination>
  Exchange& Get(Destination* destination) {
    return Get({}, destination);
  }
  // Data that are shorter than their struct always fail, and nothing is written then.
  template <class Destination>
  Exchange& GetPeer(const char* struct_name, Destination* destination) {
    return Step([&] {
      if (destination == nullptr) return RefuseNoDestination();
      if (const VELK_RESULT result = CheckPeerHolds(struct_name)) return result;
      return WasRead(answer_->GetPeer(struct_name, {}, destination, message_.skip_unknown));
    });
  }

  // --- The answer as it is. VELK_FAILED when it doesn't fill the record.

  template <class Record>
  Exchange& GetParam(Record* record, const ShownAs& shown = {}) {
    return Need(record).GetParam(RoomOf(record), StructNameOf<Record>(), shown);
  }
  template <class Record>
  Exchange& GetPeerBytes(Record* record, const ShownAs& shown = {}) {
    return Need(record).GetPeerBytes(RoomOf(record), StructNameOf<Record>(), shown);
  }
  template <class Record>
  Exchange& GetAt(std::size_t offset, Record* record) {
    return Need(record).Step(
        [&] { return CopyLocal(answer_->confirm().local, offset, RoomOf(record)); });
  }

  // --- Anything else that a command does between its steps, and what it has for that.

  // Calls function(exchange, arguments...), or function() where it takes nothing, for a
  // VELK_RESULT.
  template <class Function, class... Arguments>
  Exchange& Then(Function function, const Arguments&... arguments) {
    return Step([&]() -> VELK_RESULT {
      if constexpr (std::invocable<Function>) {
        return function(arguments...);
      } else {
        return function(*this, arguments...);
      }
    });
  }
  // Shows bytes that a command carries by itself.
  Exchange& TraceStructure(std::string_view bytes, std::string_view name,
                           const ShownAs& shown = {});
  // VELK_FAILED, with a line that the data after the answer haven't the size that they should have.
  VELK_RESULT RefusePeer(std::size_t struct_size) const;

  operator VELK_RESULT() const { return result_; }
  const Answer& answer() const { return *answer_; }  // after Wait
  const HandleTrace& trace() const { return trace_; }
  const char* function() const { return call_.function(); }
  const char* handler() const { return message_.handler ? message_.handler : function(); }
  const Message& message() const { return message_; }

 private:
  Exchange(const CVELKFunLogSentry* call, int handle, const char* function, const Message& message,
           const Processor& processor, const Here& here);

  // Runs the function unless an earlier step has failed.
  template <class Function>
  Exchange& Step(Function function) {
    if (result_ == VELK_SUCCESS) result_ = call_.Run(function);
    return *this;
  }

  // Both make a part of the request when it is first needed.
  VELK_RESULT Begin();
  VELK_RESULT BeginPeer(const char* struct_name);
  VELK_RESULT ReservePeer(std::size_t size);
  std::span<char> Payload();

  // Both are empty without a record.
  template <class Record>
  static std::string_view BytesOf(const Record* record) {
    static_assert(std::is_trivially_copyable_v<Record>);
    return {reinterpret_cast<const char*>(record), record != nullptr ? sizeof *record : 0};
  }
  template <class Record>
  static std::span<char> RoomOf(Record* record) {
    return {reinterpret_cast<char*>(record), BytesOf(record).size()};
  }
  Exchange& PutParam(std::string_view bytes);
  Exchange& GetParam(std::span<char> record, std::string_view name, const ShownAs& shown);
  Exchange& GetPeerBytes(std::span<char> record, std::string_view name, const ShownAs& shown);
  VELK_RESULT CopyLocal(std::string_view bytes, std::size_t offset, std::span<char> record) const;

  template <class Source>
  VELK_RESULT Fill(std::span<char> bytes, const char* struct_name, std::string_view path,
                   const Source& source) {
    if constexpr (std::is_pointer_v<Source>) {
      if (source == nullptr) return Need(source);
      return Fill(bytes, struct_name, path, *source);
    } else if constexpr (std::is_class_v<Source> || std::is_union_v<Source>) {
      return Known(
          FillMembers(Layout(struct_name), bytes, path, records::RecordOf(&source), &source));
    } else {
      return Known(FillMemberField(Layout(struct_name), bytes, NumberAt<Source>(path), &source));
    }
  }
  MessageLayout Layout(const char* struct_name) const;
  static VELK_RESULT Known(bool complete) {
    return complete ? VELK_SUCCESS : VELK_INTERNAL_DB_ERROR;
  }
  static VELK_RESULT WasRead(bool complete) { return complete ? VELK_SUCCESS : VELK_FAILED; }
  VELK_RESULT CheckPeerHolds(const char* struct_name) const;
  VELK_RESULT CheckAnswerHas(const records::Record& record, void* probe);

  ConfirmKey ExpectedConfirm() const { return {message_.confirm, message_.operation}; }
  void Register(ConfirmKey key, std::uint32_t answers = cb_map::kUnlimited);
  VELK_RESULT Transmit(std::optional<std::uint32_t> timeout_ms);
  void TraceRequest(const HandleTrace::Line& line, std::optional<std::uint32_t> timeout_ms);
  VELK_RESULT AwaitConfirm(std::uint32_t timeout_ms);
  VELK_RESULT Denied(const Confirm& notice) const;
  const char* waiter() const { return message_.waiter ? message_.waiter : function(); }
  VELK_RESULT RefuseNoDestination() const;
  VELK_RESULT Refused(std::string_view path, int value, VELK_RESULT result) const;
  int StructSize(const char* name) const;

  const std::optional<CVELKFunLogSentry> own_call_;
  const CVELKFunLogSentry& call_;
  const Message message_;
  const Processor& processor_;
  const Here here_;
  const char* const message_name_;
  VELK_HANDLE* const handle_;
  const HandleTrace trace_;
  VELK_RESULT result_;
  bool can_be_denied_ = false;

  const CVelkPrimitive* layout_ = nullptr;
  CMsgLogSentry request_log_;
  std::optional<CCallbackTokenSentry> token_;
  std::string local_;
  std::string peer_;
  std::string peer_struct_;               // that lays peer_ out, after PutPeer
  std::optional<std::size_t> param_end_;  // in local_, after PutParam
  std::shared_ptr<PendingConfirm> pending_;
  CMsgLogSentry confirm_log_;
  std::optional<Answer> answer_;
};
