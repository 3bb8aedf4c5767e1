#include "BurnkitLib/host/ports/com_util.h"

#include <algorithm>

#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/ports/com_functions.h"
#include "BurnkitLib/host/trace.h"
#include "System/serial.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint32_t kQueueSize = 8192;

CBurnkit_Com& Com() { return CBurnkit_Com::Instance(); }

bool IsSet(const char* setting) { return debugconf::instance().get_bool(setting, false); }

std::string FirstBytes(const void* buffer, uint32_t length) {
  std::string bytes = "[ ";
  for (uint32_t i = 0; i < std::min(length, 8u); ++i) {
    bytes += sys::Format("%02X ", static_cast<const uint8_t*>(buffer)[i]);
  }
  return bytes + ']';
}

// The number in the bits of `mask`.
int Field(uint32_t flags, uint32_t mask) {
  return static_cast<int>((flags & mask) / (mask & -mask));
}

}  // namespace

std::string com_util::Label() const { return sys::Format("%p", address()); }

uint32_t com_util::TakeError(uint32_t* error) {
  m_last_error = Com().GetLastError();
  if (error) *error = m_last_error;
  return m_last_error;
}

void com_util::Refused(const char* text, uint32_t* error, Where where) {
  TakeError(error);
  VelkTrace(TraceKind::kError, where).Print(text, Label().c_str(), m_last_error);
}

int com_util::SetCommTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms) {
  BURNKIT_COM_TIMEOUTS timeouts{};  // where two zeros would mean "without end"
  timeouts.read_constant = read_timeout_ms == 0 ? kSliceMs : std::min(read_timeout_ms, kSliceMs);
  timeouts.write_multiplier = 1;
  timeouts.write_constant = write_timeout_ms == 0 ? kSliceMs : write_timeout_ms;
  if (!Com().SetCommTimeouts(m_hCOM, timeouts)) {
    VelkTrace(TraceKind::kError)
        .Print(
            "    com_util::SetCommTimeout(%p): SetCommTimeout() fail! , "
            "COMMTIMEOUTS={ %u, %u, %u, %u, %u }, Err(%u).",
            address(), timeouts.read_interval, timeouts.read_multiplier, timeouts.read_constant,
            timeouts.write_multiplier, timeouts.write_constant, TakeError());
    return 1;
  }
  m_read_timeout = read_timeout_ms;
  m_write_timeout = write_timeout_ms;
  return 0;
}

void com_util::GetCommTimeout(uint32_t* read_timeout_ms, uint32_t* write_timeout_ms) const {
  *read_timeout_ms = m_read_timeout;
  *write_timeout_ms = m_write_timeout;
}

void com_util::ApplyLineState(BURNKIT_COM_STATE* state, uint32_t baud_rate) {
  if (baud_rate != 0) state->baud_rate = baud_rate;
  state->byte_size = 8;
  state->parity = 0;
  state->stop_bits = 0;
  state->flags &= ~(sys::kSerialParityCheck | sys::kSerialCtsOutput | sys::kSerialDsrOutput |
                    sys::kSerialDtrMask | sys::kSerialDsrSensitive | sys::kSerialXonXoffOutput |
                    sys::kSerialXonXoffInput | sys::kSerialRtsMask | sys::kSerialAbortOnError);
  state->flags |= sys::kSerialDtrEnable | sys::kSerialRtsEnable;
}

int com_util::ChangeCommState(uint32_t baud_rate) {
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommState(m_hCOM, &state)) {
    Refused("    com_util::ChangeCommState(%s): GetCommState() fail! , Err(%u).");
    return 1;
  }
  ApplyLineState(&state, baud_rate);
  if (!Com().SetCommState(m_hCOM, state)) {
    VelkTrace(TraceKind::kError)
        .Print(
            "    com_util::ChangeCommState(%p): SetCommState() fail! , dcb.BaudRate(%u), Err(%u).",
            address(), state.baud_rate, TakeError());
    return 2;
  }
  m_baud_rate = state.baud_rate;
  if (!Com().EscapeCommFunction(m_hCOM, int(sys::SerialLine::kSetRts))) {
    Refused("    com_util::ChangeCommState(%s): EscapeCommFunction(SETRTS) fail! , Err(%u).");
    return 3;
  }
  if (!Com().EscapeCommFunction(m_hCOM, int(sys::SerialLine::kSetDtr))) {
    Refused("    com_util::ChangeCommState(%s): EscapeCommFunction(SETDTR) fail! , Err(%u).");
    return 4;
  }
  if (!Com().PurgeComm(m_hCOM, sys::kPurgeAll)) {
    Refused("    com_util::ChangeCommState(%s): PurgeComm() fail! , Err(%u).");
    return 5;
  }
  return 0;
}

int com_util::ResetLine(const char* owner, uint32_t baud_rate) {
  const auto failed = [&](int step, const char* call) {
    TakeError();
    VelkTrace(TraceKind::kError)
        .Print("    %s::Reset(%s): %s() fail! , Err(%u).", owner, Label().c_str(), call,
               m_last_error);
    return step;
  };
  uint32_t errors = 0;
  BURNKIT_COM_STATUS status{};
  if (!Com().ClearCommError(m_hCOM, &errors, &status)) return failed(2, "ClearCommError");
  if (errors != 0) {
    const auto bit = [&](int index) { return Field(status.flags, 1u << index); };
    VelkTrace(TraceKind::kWarning)
        .Print(
            "    %s::Reset(%s): ClearCommError(): ComError=0x%08X, "
            "ComState={ (%d,%d,%d,%d,%d,%d,%d), %u, %u }.",
            owner, Label().c_str(), errors, bit(0), bit(1), bit(2), bit(3), bit(4), bit(5), bit(6),
            status.in_queue, status.out_queue);
  }
  if (!Com().SetupComm(m_hCOM, kQueueSize, kQueueSize)) return failed(3, "SetupComm");
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommState(m_hCOM, &state)) return failed(4, "GetCommState");
  ApplyLineState(&state, baud_rate);
  if (!Com().SetCommState(m_hCOM, state)) return failed(5, "SetCommState");
  m_baud_rate = state.baud_rate;
  if (!Com().ClearCommBreak(m_hCOM)) return failed(6, "ClearCommBreak");
  if (!Com().PurgeComm(m_hCOM, sys::kPurgeAll)) return failed(7, "PurgeComm");
  return 0;
}

bool com_util::WriteComm(const void* buffer, uint32_t length, uint32_t* bytes_written,
                         uint32_t* error) {
  static const struct {
    int retry_max = debugconf::instance().get_int("com_util.writecomm.retry_max", 1);
    int reset_max = debugconf::instance().get_int("com_util.writecomm.reset_max", 1);
    bool dumpbuf = IsSet("com_util.writecomm.dumpbuf");
    bool debug = IsSet("com_util.writecomm.debug");
  } settings;
  if (settings.debug) {
    VelkTrace().Print("    com_util::WriteComm(%p): (%p, %5u, %p).", address(), buffer, length,
                      bytes_written);
  }
  if (!IsOpen()) return true;
  int retries = 0;
  int resets = 0;
  uint32_t sent = 0;
  while (true) {
    uint32_t count = 0;
    const bool done =
        Com().WriteFile(m_hCOM, static_cast<const uint8_t*>(buffer) + sent, length - sent, &count);
    // What a failed call has sent is on its way: the rest follows it.
    sent += std::min(count, length - sent);
    if (done) break;
    VelkTrace(TraceKind::kError)
        .Print("    com_util::WriteComm(%p): retry(%d), reset(%d), Err(%u).", address(), retries,
               resets, TakeError());
    if (retries++ < settings.retry_max) continue;
    if (resets++ >= settings.reset_max) {
      if (error) *error = m_last_error;
      DumpState("com_util.dumpstate");
      return false;
    }
    if (ResetLine("com_util", 0) == 0) {
      VelkTrace().Print("    com_util::Reset(%p): OK!, baudrate(%u).", address(), m_baud_rate);
    }
    retries = 0;
  }
  if (bytes_written) *bytes_written = sent;
  if (settings.dumpbuf) {
    VelkTrace().Print("    com_util::WriteComm(%p): len(%5u), %s", address(), sent,
                      FirstBytes(buffer, length).c_str());
  }
  return true;
}

bool com_util::ReadComm(void* buffer, uint32_t length, uint32_t* bytes_read, uint32_t* error) {
  if (!IsOpen()) return true;
  static const bool dumpbuf = IsSet("com_util.readcomm.dumpbuf");
  uint32_t count = 0;
  if (!Com().ReadFile(m_hCOM, buffer, length, &count)) {
    Refused("    com_util::ReadComm(%s): return FALSE!, Err(%u).", error);
    return false;
  }
  count = std::min(count, length);
  if (bytes_read) *bytes_read = count;
  if (dumpbuf) {
    VelkTrace().Print("    com_util::ReadComm (%p): len(%5u), %s", address(), count,
                      FirstBytes(buffer, count).c_str());
  }
  return true;
}

bool com_util::FlushComm(uint32_t* error) {
  if (Com().FlushFileBuffers(m_hCOM)) return true;
  Refused("    com_util::FlushComm(%s) fail!, Err(%u).", error);
  return false;
}

bool com_util::PurgeComm(uint32_t* error) {
  if (Com().PurgeComm(m_hCOM, sys::kPurgeAll)) return true;
  Refused("    com_util::PurgeComm(%s) fail! , Err(%u).", error);
  return false;
}

uint32_t com_util::InputLength() { return IsOpen() ? Com().InputLength(m_hCOM) : 0; }

uint32_t com_util::DropInput() {
  const uint32_t length = InputLength();
  uint32_t dropped = 0;
  while (dropped < length) {
    uint8_t bytes[256];
    const uint32_t size = std::min<uint32_t>(length - dropped, sizeof(bytes));
    uint32_t count = 0;
    if (!ReadComm(bytes, size, &count) || count == 0) break;
    dropped += count;
  }
  return dropped;
}

bool com_util::GetCommBaudrate(uint32_t* baud_rate, uint32_t* error) {
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommState(m_hCOM, &state)) {
    Refused("    com_util::GetCommBaudrate(%s): GetCommState() fail! , Err(%u).", error);
    return false;
  }
  if (baud_rate) *baud_rate = state.baud_rate;
  return true;
}

bool com_util::SetCommBaudrate(uint32_t baud_rate) {
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommState(m_hCOM, &state)) {
    Refused("    com_util::SetCommBaudrate(%s): fail! , Err(%u).");
    return false;
  }
  state.baud_rate = baud_rate;
  if (!Com().SetCommState(m_hCOM, state)) {
    VelkTrace(TraceKind::kError)
        .Print("    com_util::SetCommBaudrate(%p): fail! , dcb.BaudRate(%u), Err(%u).", address(),
               baud_rate, TakeError());
    return false;
  }
  m_baud_rate = baud_rate;
  VelkTrace().Print("    com_util::SetCommBaudrate(%p): change baudrate to %u. ", address(),
                    baud_rate);
  return true;
}

bool com_util::GetCommPreference(uint64_t total_length, uint32_t* packet_length, uint32_t* accuracy,
                                 uint32_t* error) {
  constexpr uint32_t kPacketLength = 1024;
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommState(m_hCOM, &state)) {
    Refused("    com_util::GetCommPreference(%s): GetCommState() fail! , Err(%u).", error);
    return false;
  }
  // One step for each third of a second on the line.
  const uint32_t bytes_per_step = state.baud_rate / 30;
  const auto steps = static_cast<uint32_t>(
      std::clamp<uint64_t>(bytes_per_step == 0 ? 0 : total_length / bytes_per_step, 1, UINT32_MAX));
  if (packet_length) *packet_length = kPacketLength;
  if (accuracy) *accuracy = steps;
  VelkTrace().Print(
      "    com_util::GetCommPreference(%p): dcb.BaudRate(%u), packet_len(%u), accuracy(%u). ",
      address(), state.baud_rate, kPacketLength, steps);
  return true;
}

void com_util::DumpState(const char* setting) {
  if (!IsSet(setting)) return;
  BURNKIT_COM_PROPERTIES properties{};
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommProperties(m_hCOM, &properties)) {
    return Refused("(%s): GetCommProperties() Err(%u) !!");
  }
  if (!Com().GetCommState(m_hCOM, &state)) return Refused("(%s): GetCommState() Err(%u) !!");
  const std::string label = Label();
  const auto flag = [&](sys::SerialFlag mask) { return Field(state.flags, mask); };
  FuncTrace().Print(
      "(%s): dwMaxTxQueue(%u), dwMaxRxQueue(%u), dwMaxBaud(0x%x), dwProvSubType(0x%x), "
      "dwProvCapabilities(0x%x) ",
      label.c_str(), properties.max_tx_queue, properties.max_rx_queue, properties.max_baud,
      properties.provider_subtype, properties.provider_capabilities);
  FuncTrace().Print(
      "(%s): dwSettableParams(0x%x), dwSettableBaud(0x%x), wSettableData(0x%x), "
      "wSettableStopParity(0x%x), dwCurrentTxQueue(%u), dwCurrentRxQueue(%u)",
      label.c_str(), properties.settable_params, properties.settable_baud, properties.settable_data,
      properties.settable_stop_parity, properties.current_tx_queue, properties.current_rx_queue);
  FuncTrace().Print(
      "(%s): baud(%u), XonLim(%d), XoffLim(%d), ByteSize(%d), Parity(%d), StopBits(%d), "
      "XonChar(%d), XoffChar(%d), ErrorChar(%d), EofChar(%d), EvtChar(%d)",
      label.c_str(), state.baud_rate, state.xon_limit, state.xoff_limit, state.byte_size,
      state.parity, state.stop_bits, state.xon_char, state.xoff_char, state.error_char,
      state.eof_char, state.event_char);
  FuncTrace().Print(
      "(%s): fBinary(%d), fParity(%d), fOutxCtsFlow(%d), fOutxDsrFlow(%d), fDtrControl(%d), "
      "fDsrSensitivity(%d)",
      label.c_str(), flag(sys::kSerialBinary), flag(sys::kSerialParityCheck),
      flag(sys::kSerialCtsOutput), flag(sys::kSerialDsrOutput), flag(sys::kSerialDtrMask),
      flag(sys::kSerialDsrSensitive));
  FuncTrace().Print(
      "(%s): fTXContinueOnXoff(%d), fOutX(%d), fInX(%d), fErrorChar(%d), fNull(%d), "
      "fRtsControl(%d), fAbortOnError(%d)",
      label.c_str(), flag(sys::kSerialTxContinueOnXoff), flag(sys::kSerialXonXoffOutput),
      flag(sys::kSerialXonXoffInput), flag(sys::kSerialErrorChar), flag(sys::kSerialStripNull),
      flag(sys::kSerialRtsMask), flag(sys::kSerialAbortOnError));
}

}  // namespace burnkit
