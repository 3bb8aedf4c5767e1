#include "BurnkitLib/agent/da_cmd.h"

#include <algorithm>
#include <type_traits>
#include <utility>

#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/trace.h"
#include "CommonUtility/stop_word.h"
#include "System/text.h"

namespace burnkit {
namespace {

// By m_baudrate_id.
constexpr uint32_t kBaudRates[] = {0,     921600, 460800, 230400, 115200, 57600, 38400,
                                   19200, 9600,   4800,   2400,   1200,   300,   110};

}  // namespace

DA_cmd::DA_cmd(std::shared_ptr<com_sentry> com, const int* p_stopflag)
    : m_com(std::move(com)), m_p_stopflag(p_stopflag) {}

// Constant bytes are written, others are read. A slow line may need a millisecond for each byte, so
// the time grows with what has gone over it. But a line that stands still is not slow: a megabyte
// that lacks its last byte would be waited for a quarter of an hour.
template <class Byte>
STATUS_E DA_cmd::Transfer(Byte* bytes, uint32_t length, uint32_t timeout_ms, bool check_stop,
                          std::source_location where) {
  constexpr bool kWrites = std::is_const_v<Byte>;
  m_last_moved = 0;
  if (!bytes || length == 0) {
    FuncTrace(TraceKind::kError, where)
        .Print(kWrites ? "invalid arguments, write_buf(%p), write_len(%u)."
                       : "invalid arguments, read_buf(%p), read_len(%u).",
               bytes, length);
    return 1;
  }
  uint32_t done = 0, asked = 0, count = 0, empty_attempts = 0;
  const auto trace = [&](TraceKind kind, const char* what) {
    FuncTrace(kind, where)
        .Print("Retry(%u): %s(%u/%u): %s, total=(%u/%u).", empty_attempts,
               kWrites ? "WriteComm" : "ReadComm", count, asked, what, done, length);
  };
  const auto fail = [&](STATUS_E result) {
    if constexpr (!kWrites) std::fill(bytes + done, bytes + length, 0);
    return result;
  };
  const uint32_t patience = AnswerTime(timeout_ms);
  Deadline deadline(patience), silence(patience);
  bool was_short = false;
  while (done < length) {
    if (check_stop && HoldsStop(m_p_stopflag)) {
      FuncTrace(TraceKind::kDebug, where)
          .Print("m_p_stopflag(%p)=%u, force to stop!", m_p_stopflag, BOOT_STOP);
      return fail(S_STOP);
    }
    uint32_t error = 0;
    bool moved = m_com->IsOpen();
    count = 0;
    if constexpr (kWrites) {
      asked = std::min(length - done, kLongestWrite);
      moved = moved && m_com->WriteComm(bytes + done, asked, &count, &error);
    } else {
      asked = length - done;
      moved = moved && m_com->ReadComm(bytes + done, asked, &count, &error);
    }
    if (!moved) {
      trace(TraceKind::kError, sys::Format("Err(%u)", error).c_str());
      return fail(3);
    }
    m_last_moved = done += count;
    deadline.Extend(count);
    if (count != 0) silence = Deadline(patience);
    if (count == asked) {
      if (std::exchange(was_short, false)) {
        trace(TraceKind::kDebug, kWrites ? "re-write completely!" : "re-read completely!");
      }
      continue;
    }
    was_short = true;
    empty_attempts += count == 0;
    if (kWrites) trace(TraceKind::kWarn, count == 0 ? "timeout!" : "write incompletely!");
    if (deadline.IsOver() || (count == 0 && silence.IsOver())) {
      trace(TraceKind::kError,
            sys::Format("exceed timeout %u ms, retry %u times fail!", timeout_ms, empty_attempts)
                .c_str());
      return fail(99);
    }
  }
  return S_DONE;
}

STATUS_E DA_cmd::WriteData(const void* data, uint32_t length, uint32_t timeout_ms,
                           bool check_stop) {
  return Transfer(static_cast<const uint8_t*>(data), length, timeout_ms, check_stop);
}

STATUS_E DA_cmd::ReadData(void* buffer, uint32_t length, uint32_t timeout_ms, bool check_stop) {
  return Transfer(static_cast<uint8_t*>(buffer), length, timeout_ms, check_stop);
}

void DA_cmd::DropLateAnswers() {
  const uint32_t length = m_com->DropInput();
  if (length != 0) FuncTrace(TraceKind::kWarn).Print("%u bytes of an earlier answer.", length);
}

bool DA_cmd::AwaitSilence(uint32_t ms, size_t most) {
  size_t taken = m_com->DropInput();
  for (Deadline end(AnswerTime(ms)); taken <= most && !end.IsOver();) {
    uint8_t byte;
    uint32_t count = 0;
    if (!m_com->ReadComm(&byte, 1, &count)) return false;
    if (count == 0) continue;
    taken += count + m_com->DropInput();
    end = Deadline(AnswerTime(ms));
  }
  return taken <= most;
}

uint32_t DA_cmd::BaudRateOf(uint32_t baudrate_id) {
  return baudrate_id < std::size(kBaudRates) ? kBaudRates[baudrate_id] : 0;
}

uint64_t DA_cmd::EstimateProgressSteps(uint64_t total_length) const {
  uint32_t baud_rate = kBaudRates[m_baudrate_id < std::size(kBaudRates) ? m_baudrate_id : 4];
  if (baud_rate > 460800) baud_rate = 563200;  // what such lines reach
  return std::max<uint64_t>(total_length / (baud_rate / 10 / 3), 1);
}

}  // namespace burnkit
