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
//         .Expect("param.result", 0)
//         .GetPeer("ERfMeasureResult", result);
//   }
//
// The first step that fails gives the result, and those after it do nothing, so no caller's record
// is written without an answer. Members are found by their names in the message database
// (Utilities/Records/MemberCopy.h).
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

#include "CommonUtility/MsgLog.h"
#include "Utilities/Records/MemberCopy.h"
#include "VelkHandle/answer.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/processor.h"
#include "VelkHandle/timeout.h"

// The modem's notice that it refused a request.
inline constexpr std::uint16_t kDeniedNotice = 112;

struct Message {
  std::uint16_t request;
  std::uint16_t confirm = 0;  // 0 when there is no answer
  std::uint32_t operation = 0;
  VELK_RESULT peer_too_long = VELK_FAILED;  // when the data after the request don't fit
  // Leaves members out of the request that the target's database lacks, from the beginning.
  bool skip_unknown = false;
  // The member of every answer that tells what became of the request: 1 for success, 2 when the
  // target doesn't know the command. Null where that differs from command to command.
  const char* result = nullptr;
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

  // As Need, for commands that look at their pointers before they look at the handle.
  template <class... Pointee>
  Exchange& NeedFirst(const Pointee*... pointers) {
    if (handle_ == nullptr && !(pointers && ...)) result_ = VELK_INVALID_ARGUMENTS;
    return Need(pointers...);
  }
  // VELK_INVALID_ARGUMENTS when a pointer is null.
  template <class... Pointee>
  Exchange& Need(const Pointee*... pointers) {
    return Step([&] { return (pointers && ...) ? VELK_SUCCESS : VELK_INVALID_ARGUMENTS; });
  }

  // Tells the request's token before it is sent. The pointer may be null.
  Exchange& TellToken(std::int16_t* token);

  // --- The request. A source is a record, a number, or a pointer to one, which can't be null.

  // VELK_INTERNAL_DB_ERROR when the target's database lacks a member that the source has.
  template <class Source>
  Exchange& Put(const Source& source) {
    return Put({}, source);
  }
  template <class Source>
  Exchange& Put(std::string_view path, const Source& source) {
    return Step([&] {
      const VELK_RESULT result = Begin();
      return result == VELK_SUCCESS ? Fill(local_, message_name_, path, source) : result;
    });
  }
  // From here on, members that the database lacks are left out of the request instead.
  Exchange& SkipUnknown();
  // Data after the message, laid out by a struct of their own.
  template <class Source>
  Exchange& PutPeer(const char* struct_name, const Source& source) {
    return Step([&] {
      const VELK_RESULT result = BeginPeer(struct_name);
      return result == VELK_SUCCESS ? Fill(Payload(), struct_name, {}, source) : result;
    });
  }
  // A record that the target lays out as callers do: its bytes take the place of the message's
  // "param", and the message ends behind them. Without a record it ends before them.
  template <class Record>
  Exchange& PutParam(const Record* record) {
    static_assert(std::is_trivially_copyable_v<Record>);
    return Need(record).PutParam({reinterpret_cast<const char*>(record), sizeof *record});
  }
  Exchange& PutParam() { return PutParam(std::string_view()); }
  // Bytes as they are, of a record too: into the message, which then ends behind them, and after
  // it.
  Exchange& PutBytes(std::size_t offset, std::string_view bytes);
  Exchange& PutPeerBytes(std::string_view bytes);
  template <class Record>
  requires std::is_class_v<Record> Exchange& PutBytes(std::size_t offset, const Record* record) {
    return Need(record).PutBytes(offset, {reinterpret_cast<const char*>(record), sizeof *record});
  }
  template <class Record>
  requires std::is_class_v<Record> Exchange& PutPeerBytes(const Record* record) {
    return Need(record).PutPeerBytes({reinterpret_cast<const char*>(record), sizeof *record});
  }

  // A whole message of the caller's own making, with its headers. Only the token is ours.
  // VELK_INVALID_ARGUMENTS when a part is shorter than its header; the second one may be empty.
  Exchange& PutMessage(std::string_view local, std::string_view peer);

  // The modem may also refuse the request by a notice (modem::FT_DENIED_MSG_ID_CNF):
  // VELK_NVRAM_LID_DENIED, VELK_NVRAM_DENIED. For a request that gets no confirm then.
  Exchange& OrDenied();

  // --- The target's turn. VELK_COMMUNICATION_ERROR when the request can't be sent.

  // VELK_TIMEOUT, VELK_CANCELED; VELK_FAILED or VELK_NOT_IMPLEMENTED as the answer's result says. A
  // transfer in pieces calls it for each: it sends the request again, with what was put since,
  // under the same token.
  Exchange& Wait(const Timeout& timeout);
  // For one more answer to what was sent.
  Exchange& WaitForNext(const Timeout& timeout);
  // For a request without an answer.
  Exchange& Send();
  // The callback gets the first answer, or as many as it may, on the handle's callback thread.
  // Without one nobody does.
  Exchange& Post(std::function<void(const Answer&)> callback, std::int16_t* token,
                 std::uint32_t answers = 1);
  template <class Record>
  Exchange& Post(void (*callback)(const Record* cnf, std::int16_t token, void* user),
                 std::int16_t* token, void* user) {
    if (callback == nullptr) return Post(nullptr, token);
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

  // --- The answer. Members that it lacks become 0.

  template <class Destination>
  Exchange& Get(Destination* destination) {
    return Get({}, destination);
  }
  template <class Destination>
  Exchange& Get(std::string_view path, Destination* destination) {
    return Step([&] {
      answer_->Get(path, destination);
      return VELK_SUCCESS;
    });
  }
  // VELK_FAILED when the answer lacks a member, or when there is nowhere to put them.
  template <class Destination>
  Exchange& GetWhole(std::string_view path, Destination* destination) {
    return Step([&] {
      return destination != nullptr && answer_->Get(path, destination) ? VELK_SUCCESS : VELK_FAILED;
    });
  }
  // The data after the message. VELK_FAILED when they are shorter than their struct.
  template <class Destination>
  Exchange& GetPeer(const char* struct_name, Destination* destination) {
    return Step([&] {
      const int size = StructSize(struct_name);
      if (size < 0 || !Holds(answer_->payload(), size)) return VELK_FAILED;
      answer_->GetPeer(struct_name, {}, destination);
      return VELK_SUCCESS;
    });
  }
  // Bytes as they are, from the message or after it. VELK_FAILED when they don't fill the record.
  template <class Record>
  Exchange& GetBytes(std::size_t offset, Record* record) {
    return Step(
        [&] { return CopyBytes(answer_->confirm().local, offset, record, sizeof *record); });
  }
  template <class Record>
  Exchange& GetPeerBytes(Record* record) {
    return Step([&] { return CopyBytes(answer_->payload(), 0, record, sizeof *record); });
  }
  // As PutParam.
  template <class Record>
  Exchange& GetParam(Record* record) {
    return Step([&] { return CopyBytes(answer_->param(), 0, record, sizeof *record); });
  }
  // The target's verdict: the answer must have the number `good` at the path.
  Exchange& Expect(std::string_view path, std::uint32_t good, VELK_RESULT otherwise = VELK_FAILED);
  // Or any number but 0; else VELK_FAILED, with the complaint in the trace.
  Exchange& ExpectSet(std::string_view path, const char* complaint);

  // Anything else that a command does between its steps. Returns a VELK_RESULT.
  template <std::invocable Function>
  Exchange& Step(Function&& function) {
    if (result_ == VELK_SUCCESS) {
      Run(
          [](void* context) -> VELK_RESULT {
            return (*static_cast<std::remove_reference_t<Function>*>(context))();
          },
          std::addressof(function));
    }
    return *this;
  }
  // A step with a name, which commands may share: function(exchange, arguments...).
  template <class Function, class... Arguments>
  Exchange& Then(Function function, const Arguments&... arguments) {
    return Step([&]() -> VELK_RESULT { return function(*this, arguments...); });
  }

  operator VELK_RESULT() const { return result_; }
  const Answer& answer() const { return *answer_; }  // after Wait
  const HandleTrace& trace() const { return trace_; }
  const char* function() const { return call_.function(); }

 private:
  Exchange(const CVELKFunLogSentry* call, int handle, const char* function, const Message& message,
           const Processor& processor, const Here& here);

  // Both make a part of the request when it is first needed.
  VELK_RESULT Begin();
  VELK_RESULT BeginPeer(const char* struct_name);
  VELK_RESULT ReservePeer(std::size_t size);
  Exchange& PutParam(std::string_view bytes);
  std::span<char> Payload();

  template <class Source>
  VELK_RESULT Fill(std::span<char> bytes, const char* struct_name, std::string_view path,
                   const Source& source) {
    if constexpr (std::is_pointer_v<Source>) {
      return source != nullptr ? Fill(bytes, struct_name, path, *source) : VELK_INVALID_ARGUMENTS;
    } else if constexpr (std::is_class_v<Source> || std::is_union_v<Source>) {
      return Known(
          FillMembers(Layout(struct_name), bytes, path, records::RecordOf(&source), &source));
    } else {
      return Known(FillMemberField(Layout(struct_name), bytes, NumberAt<Source>(path), &source));
    }
  }
  MessageLayout Layout(const char* struct_name) const;
  VELK_RESULT Known(bool complete) const;

  void Run(VELK_RESULT (*step)(void*), void* context);
  ConfirmKey ExpectedConfirm() const { return {message_.confirm, message_.operation}; }
  VELK_RESULT Transmit(std::uint32_t timeout_ms);
  VELK_RESULT AwaitConfirm(std::uint32_t timeout_ms);
  VELK_RESULT Denied(const Confirm& notice) const;
  VELK_RESULT CheckResult() const;
  VELK_RESULT Refused(std::string_view path, int value, VELK_RESULT result) const;
  int StructSize(const char* name) const;
  bool Holds(std::string_view bytes, std::size_t size) const;
  VELK_RESULT CopyBytes(std::string_view bytes, std::size_t offset, void* destination,
                        std::size_t size) const;

  const std::optional<CVELKFunLogSentry> own_call_;
  const CVELKFunLogSentry& call_;
  const Message message_;
  const Processor& processor_;
  const Here here_;
  const char* const message_name_;
  VELK_HANDLE* const handle_;
  const HandleTrace trace_;
  VELK_RESULT result_;
  bool skip_unknown_;
  bool can_be_denied_ = false;

  const CVelkPrimitive* layout_ = nullptr;
  CMsgLogSentry request_log_;
  std::optional<CCallbackTokenSentry> token_;
  std::string local_;
  std::string peer_;
  std::shared_ptr<PendingConfirm> pending_;
  CMsgLogSentry confirm_log_;
  std::optional<Answer> answer_;
};
