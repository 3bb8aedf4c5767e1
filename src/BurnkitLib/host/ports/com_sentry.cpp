#include "BurnkitLib/host/ports/com_sentry.h"

#include <algorithm>

#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/ports/com_functions.h"
#include "BurnkitLib/host/trace.h"
#include "CommonUtility/stop_word.h"
#include "System/serial.h"

namespace burnkit {
namespace {

constexpr std::size_t kLongestName = 259;

CBurnkit_Com& Com() { return CBurnkit_Com::Instance(); }

}  // namespace

std::string com_sentry::Label() const { return m_name + ", " + com_util::Label(); }

int com_sentry::Open(uint32_t number, uint32_t baud_rate, const int* stop) {
  return Open("\\\\.\\COM" + std::to_string(number), baud_rate, stop);
}

int com_sentry::Open(const std::string& name, uint32_t baud_rate, const int* stop) {
  if (name.size() > kLongestName) {
    VelkTrace(TraceKind::kError)
        .Print("    com_sentry::Open(%s) name is too long (%zu >= %zu)", name.c_str(), name.size(),
               kLongestName + 1);
  }
  if (name.empty() || name.size() > kLongestName) return S_INVALID_ARGUMENTS;
  Close();
  m_name = name;
  VelkTrace().Print("    com_sentry::Open(%s, %u)", Label().c_str(), baud_rate);
  // A port that was just plugged in, or that another program is about to leave, needs a moment.
  int failures = 0;
  while ((m_hCOM = Com().CreateFile(m_name.c_str())) == BURNKIT_INVALID_HCOM) {
    TakeError();
    if (HoldsStop(stop)) return S_STOP;
    if (++failures == 300) break;
    Pause(10);
  }
  VelkTrace().Print("    hCOM = 0x%zx, retry [%d] times", m_hCOM, failures);
  if (!IsOpen()) {
    VelkTrace(TraceKind::kError)
        .Print("    com_sentry::Open(): CreateFile(\"%s\") fail! , Err(%u).", m_name.c_str(),
               m_last_error);
    return 1;
  }
  const int result = SetUp(baud_rate);
  if (result == 0) {
    VelkTrace().Print("    com_sentry::Open(%s): CreateFile(\"%s\") OK!, baudrate(%u).",
                      Label().c_str(), m_name.c_str(), m_baud_rate);
  }
  return result;
}

int com_sentry::Adopt(BURNKIT_HCOM port, uint32_t baud_rate) {
  Close();
  m_name.clear();
  m_hCOM = port;
  m_borrowed = true;
  return SetUp(baud_rate);
}

int com_sentry::SetUp(uint32_t baud_rate) {
  if (Reset(baud_rate) != 0 || SetTimeout(kKeep, kKeep) != 0) {
    Close();
    return 2;
  }
  DumpState("com_base.dumpstate");
  return 0;
}

int com_sentry::Reset(uint32_t baud_rate) {
  if (!IsOpen()) {
    VelkTrace(TraceKind::kError)
        .Print("    com_sentry::Reset(%s): hCOM(-1)=INVALID_HANDLE_VALUE! ", Label().c_str());
    return 1;
  }
  if (const int step = ResetLine("com_sentry", baud_rate)) return step;
  if (const int result = m_cb_post_setup ? m_cb_post_setup(*this) : 0) {
    m_last_error = static_cast<uint32_t>(result);
    VelkTrace(TraceKind::kError)
        .Print("    com_sentry::Reset(%s): user callback fail!, Err(%u).", Label().c_str(),
               m_last_error);
    return 8;
  }
  VelkTrace().Print("    com_sentry::Reset(%s): OK!, baudrate(%u).", Label().c_str(), m_baud_rate);
  return 0;
}

int com_sentry::Reopen() {
  const ScopeTrace scope("    com_sentry::Reopen(): Enter ...", "    com_sentry::Reopen(): Leave.");
  const uint32_t read_timeout = m_read_timeout;
  const uint32_t write_timeout = m_write_timeout;
  const int result = m_borrowed ? Adopt(m_hCOM, m_baud_rate) : Open(m_name, m_baud_rate);
  if (result != 0) return result;
  return SetCommTimeout(read_timeout, write_timeout) == 0 ? 0 : 2;
}

void com_sentry::Close() {
  if (IsOpen() && !m_borrowed) {
    Com().CloseHandle(m_hCOM);
    VelkTrace().Print("    com_sentry::Close(%s, %p): OK!", m_name.c_str(), address());
  }
  m_hCOM = BURNKIT_INVALID_HCOM;
  m_borrowed = false;
}

bool com_sentry::IsReady(Where where) const {
  if (IsOpen()) return true;
  FuncTrace(TraceKind::kError, where).Print("(%s): invalid com port handle !!", Label().c_str());
  return false;
}

int com_sentry::SetTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms) {
  if (!IsReady()) return 1;
  if (SetCommTimeout(read_timeout_ms >= kKeep ? m_initial_read_timeout : read_timeout_ms,
                     write_timeout_ms >= kKeep ? m_initial_write_timeout : write_timeout_ms) != 0) {
    return 2;
  }
  FuncTrace().Print("(%s, %p): OK! , ms_read_timeout(%u), ms_write_timeout(%u).", m_name.c_str(),
                    address(), m_read_timeout, m_write_timeout);
  return 0;
}

int com_sentry::ChangeBaudRate(uint32_t baud_rate) {
  if (!IsReady()) return 1;
  return SetCommBaudrate(baud_rate) ? 0 : 2;
}

int com_sentry::SyncDCB() {
  if (!IsReady()) return 1;
  if (!GetCommBaudrate(&m_baud_rate)) return 2;
  VelkTrace().Print("    com_base::SyncDCB(%s): OK!", Label().c_str());
  return 0;
}

int com_sentry::SetRTS() {
  if (Com().EscapeCommFunction(m_hCOM, int(sys::SerialLine::kSetRts))) return 0;
  Refused("    com_sentry::SetRTS(%s): EscapeCommFunction(SETRTS) fail! , Err(%u).");
  return 1;
}

int com_sentry::SetDTR() {
  if (Com().EscapeCommFunction(m_hCOM, int(sys::SerialLine::kSetDtr))) return 0;
  Refused("    com_sentry::SetRTS(%s): EscapeCommFunction(SETDTR) fail! , Err(%u).");
  return 1;
}

int com_sentry::SetRTSDTR() {
  if (SetRTS() != 0) return 1;
  if (SetDTR() != 0) return 2;
  VelkTrace().Print("    com_sentry::SetRTS(%s): successfully pull high RTS and DTR!",
                    Label().c_str());
  return 0;
}

int NewCOMUtil::Open(const std::string& name, const int* stop) {
  constexpr uint32_t kRetries = 20;
  for (uint32_t retry = 1; (m_hCOM = Com().CreateFile(name.c_str())) == BURNKIT_INVALID_HCOM;
       ++retry) {
    TakeError();
    if (HoldsStop(stop)) return S_STOP;
    if (retry > kRetries) {
      FuncTrace(TraceKind::kError)
          .Print("Open COM port fail! Err(%u), Port name(%s).", m_last_error, name.c_str());
      return 1;
    }
    Pause(200);
    FuncTrace(TraceKind::kWarning)
        .Print("Open COM port fail! Err(%u), Start to retry(%u/%u)...", m_last_error, retry,
               kRetries);
  }
  return 0;
}

int NewCOMUtil::Close() {
  const bool closed = Com().CloseHandle(m_hCOM);
  if (!closed) FuncTrace(TraceKind::kError).Print("Close COM port  fail! Err(%u).", TakeError());
  m_hCOM = BURNKIT_INVALID_HCOM;
  return !closed;
}

void NewCOMUtil::ClearErrors() {
  uint32_t errors = 0;
  BURNKIT_COM_STATUS status{};
  Com().ClearCommError(m_hCOM, &errors, &status);
}

int NewCOMUtil::SetupCommBuffer(uint32_t input_size, uint32_t output_size) {
  ClearErrors();
  if (Com().SetupComm(m_hCOM, input_size, output_size)) return 0;
  Refused("NewCOMUtil::SetupCommBuffer(): Setup buffer fail! Handle(%s), Err(%u).");
  return 1;
}

int NewCOMUtil::SetCommTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms) {
  const BURNKIT_COM_TIMEOUTS timeouts{0xFFFFFFFF, 0, read_timeout_ms, 0, write_timeout_ms};
  if (!Com().SetCommTimeouts(m_hCOM, timeouts)) {
    FuncTrace(TraceKind::kError)
        .Print("Set timeout fail! Handle(%p), COMMTIMEOUTS={ %u, 0, %u, 0, %u }, Err(%u).",
               address(), timeouts.read_interval, read_timeout_ms, write_timeout_ms, TakeError());
    return 1;
  }
  m_read_timeout = read_timeout_ms;
  m_write_timeout = write_timeout_ms;
  return 0;
}

int NewCOMUtil::ChangeCommState(uint32_t baud_rate) {
  ClearErrors();
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommState(m_hCOM, &state)) {
    Refused("NewCOMUtil::ChangeCommState(): Get state fail! Handle(%s), Err(%u).");
    return 1;
  }
  state.length = sizeof state;
  state.flags = sys::kSerialBinary;
  state.xon_char = state.xoff_char = state.error_char = state.eof_char = state.event_char = 0;
  ApplyLineState(&state, baud_rate);
  if (!Com().SetCommState(m_hCOM, state)) {
    Refused("NewCOMUtil::ChangeCommState(): Set state fail! Handle(%s), Err(%u).");
    return 2;
  }
  m_baud_rate = state.baud_rate;
  if (!Com().PurgeComm(m_hCOM, sys::kPurgeAll)) {
    Refused("NewCOMUtil::ChangeCommState(): Purge fail! Handle(%s), Err(%u).");
    return 3;
  }
  return 0;
}

bool NewCOMUtil::WriteComm(const void* buffer, uint32_t length, uint32_t* bytes_written,
                           uint32_t* error) {
  uint32_t count = 0;
  if (!Com().WriteFile(m_hCOM, buffer, length, &count)) {
    Refused("NewCOMUtil::WriteComm(): Write fail! Handle(%s), Err(%u).", error);
    return false;
  }
  if (bytes_written) *bytes_written = std::min(count, length);
  return true;
}

}  // namespace burnkit
