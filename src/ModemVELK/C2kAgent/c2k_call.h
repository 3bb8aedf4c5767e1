// The frame of an exported function of both CDMA2000 APIs, as a chain of steps:
//
//   return AgentCall(handle, __func__, ms_timeout)
//       .Tell("flag=%d", flag)
//       .Ask(kSetCalibrationFlag, flag);
//
// The first step that fails gives the result, and those after it do nothing. Their arguments are
// still worked out, so a command leaves before it reads through a pointer that was refused. A call
// that has told its arguments ends with a line about its result.
#pragma once

#include <concepts>
#include <cstdint>

#include "ModemVELK/C2kAgent/bytes.h"
#include "ModemVELK/C2kAgent/c2k_trace.h"
#include "VelkHandle/fun_log_sentry.h"

namespace c2k {

class C2kCall {
 public:
  using Here = C2kTrace::Here;

  C2kCall(const C2kCall&) = delete;
  C2kCall& operator=(const C2kCall&) = delete;

  // VELK_INVALID_ARGUMENTS unless it holds. The complaint is then all that the trace gets.
  C2kCall& Need(bool is_met, const char* complaint = nullptr);
  C2kCall& Check(bool is_met, VELK_RESULT otherwise) {
    return Then([&] { return is_met ? VELK_SUCCESS : otherwise; });
  }
  // Sends a request and waits for the answer with its id, which must fill the room.
  C2kCall& Ask(std::uint16_t id, Bytes request = {}, Room answer = {}) {
    return Then([&] { return Transact(id, request, answer); });
  }
  // Anything else. A function that returns nothing may take steps itself.
  template <class Function>
  C2kCall& Then(Function function) {
    if (failed()) return *this;
    const VELK_RESULT result = sentry_.Run([&] {
      if constexpr (std::same_as<decltype(function()), void>) {
        function();
        return VELK_SUCCESS;
      } else {
        return static_cast<VELK_RESULT>(function());
      }
    });
    if (!failed()) result_ = result;
    return *this;
  }
  // Takes that failure back, and tells whether it was the call's.
  bool Forgive(VELK_RESULT failure);
  // Lets the radio settle, also after a request that failed. VELK_CANCELED when that is cut short.
  C2kCall& Pause(std::uint32_t ms);

  // For the trace: the arguments, behind the function's name; any other line; a record's members.
  [[gnu::format(printf, 2, 3)]] C2kCall& Tell(const char* format, ...);
  C2kCall& Tell() { return Tell("%s", ""); }
  [[gnu::format(printf, 2, 3)]] C2kCall& Note(const char* format, ...);
  template <class Record>
  C2kCall& Show(const char* prefix, const Record* record) {
    if (!is_traced()) return *this;
    return Then([&] { Info().PrintMembers(prefix, records::RecordOf(record), record); });
  }
  // A number that the call gives back: "*flag=1".
  C2kCall& ShowNumber(const char* name, const auto* number) {
    return failed() ? *this : Note("*%s=%d", name, *number);
  }
  C2kCall& ShowBits(const char* name, const std::uint32_t* bits) {
    return failed() ? *this : Note("*%s=%d(0x%X)", name, *bits, *bits);
  }
  bool is_traced() const { return !failed() && static_cast<bool>(Info()); }

  bool failed() const { return result_ != VELK_SUCCESS; }
  operator VELK_RESULT() const { return result_; }

 protected:
  // VELK_INVALID_HANDLE only for an index that no handle has.
  C2kCall(int handle, const char* function, std::uint32_t ms_timeout, const Here& here);
  ~C2kCall();

  virtual VELK_RESULT Transact(std::uint16_t id, Bytes request, Room answer) = 0;

  C2kTrace Info() const { return C2kTrace::Info(trace_, here_); }
  C2kTrace Error() const { return C2kTrace::Error(trace_, here_); }

  const CVELKFunLogSentry sentry_;
  const std::uint32_t ms_timeout_;

 private:
  const HandleTrace trace_;
  const Here here_;
  VELK_RESULT result_;
  bool tells_result_ = false;
};

bool IsHandleIndex(int index);

}  // namespace c2k
