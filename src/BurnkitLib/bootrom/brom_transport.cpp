// The line to the boot ROM: its settings, and bytes and numbers on it.
#include <algorithm>
#include <array>

#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/host/big_endian.h"
#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {

bool BRom_Base::IsToStop(std::source_location where) const {
  if (!HoldsStop(m_settings.p_bootstop)) return false;
  FuncTrace(TraceKind::kWarn, where)
      .Print("BOOT_STOP!, m_p_bootstop(%p)=%u.", m_settings.p_bootstop, BOOT_STOP);
  return true;
}

STATUS_E BRom_Base::SetBRomCommTimeouts(uint32_t read_timeout_ms, uint32_t write_timeout_ms,
                                        bool scale) {
  const uint32_t divisor = scale ? std::max(ext_clock(), 1u) : 1;
  if (com().SetCommTimeout(read_timeout_ms / divisor, write_timeout_ms / divisor) != 0) return 1;
  FuncTrace().Print("SetCommTimeout() OK! , COMMTIMEOUTS={ %u(%u/%u), %u(%u/%u) }.",
                    read_timeout_ms / divisor, read_timeout_ms, divisor, write_timeout_ms / divisor,
                    write_timeout_ms, divisor);
  return S_DONE;
}

STATUS_E BRom_Base::SetBRomCommState(uint8_t multiple) {
  const uint32_t rate = ext_clock() * multiple * m_baud_rate;
  const int result = com().ChangeCommState(rate);
  if (result != 0) return result;
  FuncTrace().Print("OK!, BaudRate(%u) = %u x EXT_CLOCK(%u) x Multiple(%u).", rate, m_baud_rate,
                    ext_clock(), multiple);
  return S_DONE;
}

STATUS_E BRom_Base::SwitchBaudrate() {
  m_baud_rate = m_baud_rate == 9600 ? 57600 : 9600;
  return MapStepResult(SetBRomCommState(), 1);
}

STATUS_E BRom_Base::WriteData(const void* data, uint32_t length) {
  if (!m_finishes_commands && IsToStop()) return S_STOP;
  uint32_t count = 0, error = 0;
  if (!com().WriteComm(data, length, &count, &error)) {
    FuncTrace(TraceKind::kError).Print("WriteComm() return FALSE!, Err(%u).", error);
    return 2;
  }
  if (count == length) return S_DONE;
  if (count == 0) {
    FuncTrace(TraceKind::kError).Print("WriteComm() timeout!");
    return 3;
  }
  FuncTrace(TraceKind::kError).Print("WriteComm() incomplete!, (%u/%u).", count, length);
  return 4;
}

STATUS_E BRom_Base::Write16Data(uint16_t value) {
  return WriteData(ToBigEndian(value).data(), sizeof(value));
}

STATUS_E BRom_Base::Write32Data(uint32_t value) {
  return WriteData(ToBigEndian(value).data(), sizeof(value));
}

STATUS_E BRom_Base::ReadData(void* buffer, uint32_t length, uint32_t timeout_ms) {
  uint8_t* const bytes = static_cast<uint8_t*>(buffer);
  std::fill_n(bytes, length, uint8_t{0});
  const Deadline deadline(AnswerTime(timeout_ms));
  const Deadline patience(m_finishes_commands ? 2000 : 0);
  uint32_t total = 0;
  do {
    if (patience.IsOver() && IsToStop()) return S_STOP;
    uint32_t count = 0, error = 0;
    if (!com().IsOpen() || !com().ReadComm(bytes + total, length - total, &count, &error)) {
      FuncTrace(TraceKind::kError).Print("ReadComm() return FALSE!, Err(%u).", error);
      return 2;
    }
    total += count;
    if (total == length) return S_DONE;
  } while (!deadline.IsOver());
  return 3;
}

STATUS_E BRom_Base::Read16Data(uint16_t* value, uint32_t timeout_ms) {
  std::array<uint8_t, 2> bytes;
  timeout_ms = debugconf::instance().get_int("sectest.read16.timeout", timeout_ms);
  const STATUS_E result = ReadData(bytes.data(), bytes.size(), timeout_ms);
  *value = result == S_DONE ? FromBigEndian<uint16_t>(bytes) : 0;
  return MapStepResult(result, 1);
}

STATUS_E BRom_Base::Read32Data(uint32_t* value, uint32_t timeout_ms) {
  std::array<uint8_t, 4> bytes;
  const STATUS_E result = ReadData(bytes.data(), bytes.size(), timeout_ms);
  *value = result == S_DONE ? FromBigEndian<uint32_t>(bytes) : 0;
  return MapStepResult(result, 1);
}

template <class Number>
STATUS_E BRom_Base::WriteWithEcho(Number value, uint32_t timeout_ms, std::source_location where) {
  constexpr int kDigits = 2 * sizeof(Number);
  const auto failed = [&](STATUS_E step, const char* call, STATUS_E result) {
    FuncTrace(TraceKind::kError, where)
        .Print("(0x%0*X): %s fail!, Err(%d).", kDigits, value, call, result);
    return MapFailure(result, step);
  };
  auto bytes = ToBigEndian(value);
  STATUS_E result = WriteData(bytes.data(), sizeof(Number));
  if (result != S_DONE) return failed(1, "WriteData()", result);
  if (!com().FlushComm()) return failed(2, "FlushComm()", 1);
  result = ReadData(bytes.data(), sizeof(Number), timeout_ms);
  if (result != S_DONE) return failed(3, "ReadData()", result);
  const Number echo = FromBigEndian<Number>(bytes);
  if (echo == value) return S_DONE;
  FuncTrace(TraceKind::kError, where)
      .Print("bootrom response is incorrect!, cmd(0x%0*X) != result(0x%0*X).", kDigits, value,
             kDigits, echo);
  return kWrongEcho;
}

STATUS_E BRom_Base::Write8DataWithEcho(uint8_t value, uint32_t timeout_ms) {
  if (IsToStop()) return S_STOP;  // a command begins with this byte
  const STATUS_E result = WriteWithEcho(value, timeout_ms);
  if (result == S_DONE) FuncTrace().Print("=%d, cmd(0x%02X)", result, value);
  return result;
}

STATUS_E BRom_Base::Write16DataWithEcho(uint16_t value) {
  return WriteWithEcho(value, kAnswerTime);
}

STATUS_E BRom_Base::Write32DataWithEcho(uint32_t value) {
  return WriteWithEcho(value, kAnswerTime);
}

}  // namespace burnkit
