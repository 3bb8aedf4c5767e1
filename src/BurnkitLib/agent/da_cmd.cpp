#include "BurnkitLib/agent/da_cmd.h"

#include <algorithm>

#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/stop.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

// A port takes its time for what it was given. Less at once lets a stop request be seen in between.
constexpr uint32_t kLongestWrite = 8192;

// By m_baudrate_id.
constexpr uint32_t kBaudRates[] = {0,     921600, 460800, 230400, 115200, 57600, 38400,
                                   19200, 9600,   4800,   2400,   1200,   300,   110};

}  // namespace

DA_cmd::DA_cmd(std::shared_ptr<com_sentry> com, const int* p_stopflag)
    : m_com(std::move(com)), m_p_stopflag(p_stopflag) {}

// Each call of `move` takes some of the rest and tells how much. A slow line may need a millisecond
// for each byte, so the time grows with what has gone over it.
template <class Move>
STATUS_E DA_cmd::Transfer(uint32_t length, uint32_t timeout_ms, bool check_stop, Move move) {
  if (length == 0) return 1;
  Deadline deadline(AnswerTime(timeout_ms));
  for (uint32_t done = 0; done < length;) {
    if (check_stop && IsStopRequested(m_p_stopflag)) {
      FuncTrace().Print("force to stop! total=(%u/%u).", done, length);
      return S_STOP;
    }
    uint32_t count = 0;
    if (!m_com->IsOpen() || !move(done, &count)) return 3;
    done += count;
    deadline.Extend(count);
    if (done < length && deadline.IsOver()) {
      FuncTrace(TraceKind::kError)
          .Print("exceed timeout %u ms, total=(%u/%u).", timeout_ms, done, length);
      return 99;
    }
  }
  return S_DONE;
}

STATUS_E DA_cmd::WriteData(const void* data, uint32_t length, uint32_t timeout_ms,
                           bool check_stop) {
  const uint8_t* const bytes = static_cast<const uint8_t*>(data);
  return Transfer(length, timeout_ms, check_stop, [&](uint32_t done, uint32_t* count) {
    return m_com->WriteComm(bytes + done, std::min(length - done, kLongestWrite), count);
  });
}

STATUS_E DA_cmd::ReadData(void* buffer, uint32_t length, uint32_t timeout_ms, bool check_stop) {
  uint8_t* const bytes = static_cast<uint8_t*>(buffer);
  return Transfer(length, timeout_ms, check_stop, [&](uint32_t done, uint32_t* count) {
    return m_com->ReadComm(bytes + done, length - done, count);
  });
}

uint64_t DA_cmd::EstimateProgressSteps(uint64_t total_length) const {
  uint32_t baud_rate = kBaudRates[m_baudrate_id < std::size(kBaudRates) ? m_baudrate_id : 4];
  if (baud_rate > 460800) baud_rate = 563200;  // what such lines reach
  return std::max<uint64_t>(total_length / (baud_rate / 10 / 3), 1);
}

}  // namespace burnkit
