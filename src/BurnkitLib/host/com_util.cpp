#include "BurnkitLib/host/com_util.h"

#include <algorithm>
#include <string>

#include "BurnkitLib/host/com_functions.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/trace.h"
#include "System/serial.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint32_t kQueueSize = 8192;

CBurnkit_Com& Com() { return CBurnkit_Com::Instance(); }

// Keeps the binary and null-stripping flags and the special characters that the port had.
void ApplyLineState(BURNKIT_COM_STATE* state, uint32_t baud_rate) {
  if (baud_rate != 0) state->baud_rate = baud_rate;
  state->byte_size = 8;
  state->parity = 0;
  state->stop_bits = 0;
  state->flags &= ~(sys::kSerialParityCheck | sys::kSerialCtsOutput | sys::kSerialDsrOutput |
                    sys::kSerialDtrMask | sys::kSerialDsrSensitive | sys::kSerialXonXoffOutput |
                    sys::kSerialXonXoffInput | sys::kSerialRtsMask | sys::kSerialAbortOnError);
  state->flags |= sys::kSerialDtrEnable | sys::kSerialRtsEnable;
}

// Traces why the port refused a call, and gives the step that this was.
int Refused(BURNKIT_HCOM port, int step, const char* call,
            std::source_location where = std::source_location::current()) {
  VelkTrace(TraceKind::kError, where)
      .Print("    %s(%#zx): %s fail! , Err(%u).", FunctionName(where).c_str(), port, call,
             Com().GetLastError());
  return step;
}

void GiveError(uint32_t* error) {
  if (error) *error = Com().GetLastError();
}

void DumpTransfer(const void* buffer, uint32_t length,
                  std::source_location where = std::source_location::current()) {
  std::string bytes;
  for (uint32_t i = 0; i < std::min(length, 8u); ++i) {
    bytes += sys::Format("%02X ", static_cast<const uint8_t*>(buffer)[i]);
  }
  VelkTrace(TraceKind::kPlain, where)
      .Print("    %s(): len(%5u), [ %s]", FunctionName(where).c_str(), length, bytes.c_str());
}

}  // namespace

int com_util::SetCommTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms) {
  BURNKIT_COM_TIMEOUTS timeouts{};  // where two zeros would mean "without end"
  timeouts.read_constant = read_timeout_ms == 0 ? kSliceMs : std::min(read_timeout_ms, kSliceMs);
  timeouts.write_multiplier = 1;
  timeouts.write_constant = write_timeout_ms == 0 ? kSliceMs : write_timeout_ms;
  if (!Com().SetCommTimeouts(m_hCOM, timeouts)) return Refused(m_hCOM, 1, "SetCommTimeouts()");
  m_read_timeout = read_timeout_ms;
  m_write_timeout = write_timeout_ms;
  return 0;
}

void com_util::GetCommTimeout(uint32_t* read_timeout_ms, uint32_t* write_timeout_ms) const {
  *read_timeout_ms = m_read_timeout;
  *write_timeout_ms = m_write_timeout;
}

int com_util::ChangeCommState(uint32_t baud_rate) {
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommState(m_hCOM, &state)) return Refused(m_hCOM, 1, "GetCommState()");
  ApplyLineState(&state, baud_rate);
  if (!Com().SetCommState(m_hCOM, state)) return Refused(m_hCOM, 2, "SetCommState()");
  m_baud_rate = state.baud_rate;
  if (!Com().EscapeCommFunction(m_hCOM, int(sys::SerialLine::kSetRts))) {
    return Refused(m_hCOM, 3, "EscapeCommFunction(SETRTS)");
  }
  if (!Com().EscapeCommFunction(m_hCOM, int(sys::SerialLine::kSetDtr))) {
    return Refused(m_hCOM, 4, "EscapeCommFunction(SETDTR)");
  }
  if (!PurgeComm()) return 5;
  return 0;
}

bool com_util::Reset(uint32_t baud_rate) {
  uint32_t errors = 0;
  BURNKIT_COM_STATUS status{};
  if (!Com().ClearCommError(m_hCOM, &errors, &status)) {
    return Refused(m_hCOM, false, "ClearCommError()");
  }
  if (errors != 0) {
    VelkTrace(TraceKind::kWarning)
        .Print(
            "    com_util::Reset(%#zx): ClearCommError(): ComError=0x%08X, "
            "ComState={ 0x%02X, %u, %u }.",
            m_hCOM, errors, status.flags, status.in_queue, status.out_queue);
  }
  if (!Com().SetupComm(m_hCOM, kQueueSize, kQueueSize)) {
    return Refused(m_hCOM, false, "SetupComm()");
  }
  if (!Com().ClearCommBreak(m_hCOM)) return Refused(m_hCOM, false, "ClearCommBreak()");
  return ChangeCommState(baud_rate) == 0;
}

bool com_util::WriteComm(const void* buffer, uint32_t length, uint32_t* bytes_written,
                         uint32_t* error) {
  if (!IsOpen()) return true;
  static const int retry_max = debugconf::instance().get_int("com_util.writecomm.retry_max", 1);
  static const int reset_max = debugconf::instance().get_int("com_util.writecomm.reset_max", 1);
  static const bool dumpbuf = debugconf::instance().get_bool("com_util.writecomm.dumpbuf", false);
  int retries = 0;
  int resets = 0;
  uint32_t sent = 0;
  while (true) {
    uint32_t count = 0;
    const bool done =
        Com().WriteFile(m_hCOM, static_cast<const uint8_t*>(buffer) + sent, length - sent, &count);
    const uint32_t code = done ? 0 : Com().GetLastError();
    // What a failed call has sent is on its way: the rest follows it.
    sent += std::min(count, length - sent);
    if (done) break;
    VelkTrace(TraceKind::kError)
        .Print("    com_util::WriteComm(%#zx): retry(%d), reset(%d), Err(%u).", m_hCOM, retries,
               resets, code);
    if (retries++ < retry_max) continue;
    if (resets++ >= reset_max) {
      if (error) *error = code;
      DumpState("com_util.dumpstate");
      return false;
    }
    Reset(0);
    retries = 0;
  }
  if (bytes_written) *bytes_written = sent;
  if (dumpbuf) DumpTransfer(buffer, sent);
  return true;
}

bool com_util::ReadComm(void* buffer, uint32_t length, uint32_t* bytes_read, uint32_t* error) {
  if (!IsOpen()) return true;
  static const bool dumpbuf = debugconf::instance().get_bool("com_util.readcomm.dumpbuf", false);
  uint32_t count = 0;
  if (!Com().ReadFile(m_hCOM, buffer, length, &count)) {
    GiveError(error);
    return Refused(m_hCOM, false, "ReadFile()");
  }
  count = std::min(count, length);
  if (bytes_read) *bytes_read = count;
  if (dumpbuf) DumpTransfer(buffer, count);
  return true;
}

bool com_util::FlushComm(uint32_t* error) {
  if (Com().FlushFileBuffers(m_hCOM)) return true;
  GiveError(error);
  return Refused(m_hCOM, false, "FlushFileBuffers()");
}

bool com_util::PurgeComm(uint32_t* error) {
  if (Com().PurgeComm(m_hCOM, sys::kPurgeAll)) return true;
  GiveError(error);
  return Refused(m_hCOM, false, "PurgeComm()");
}

bool com_util::GetCommBaudrate(uint32_t* baud_rate, uint32_t* error) {
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommState(m_hCOM, &state)) {
    GiveError(error);
    return Refused(m_hCOM, false, "GetCommState()");
  }
  if (baud_rate) *baud_rate = state.baud_rate;
  return true;
}

bool com_util::SetCommBaudrate(uint32_t baud_rate) {
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommState(m_hCOM, &state)) return Refused(m_hCOM, false, "GetCommState()");
  state.baud_rate = baud_rate;
  if (!Com().SetCommState(m_hCOM, state)) return Refused(m_hCOM, false, "SetCommState()");
  m_baud_rate = baud_rate;
  VelkTrace().Print("    com_util::SetCommBaudrate(%#zx): change baudrate to %u. ", m_hCOM,
                    baud_rate);
  return true;
}

bool com_util::GetCommPreference(uint64_t total_length, uint32_t* packet_length, uint32_t* accuracy,
                                 uint32_t* error) {
  uint32_t baud_rate = 0;
  if (!GetCommBaudrate(&baud_rate, error)) return false;
  // One step for each third of a second on the line.
  const uint32_t bytes_per_step = baud_rate / 30;
  const uint64_t steps = bytes_per_step == 0 ? 0 : total_length / bytes_per_step;
  if (packet_length) *packet_length = 1024;
  if (accuracy) *accuracy = static_cast<uint32_t>(std::clamp<uint64_t>(steps, 1, UINT32_MAX));
  return true;
}

void com_util::DumpState(const char* setting) {
  if (!debugconf::instance().get_bool(setting, false)) return;
  BURNKIT_COM_PROPERTIES properties{};
  BURNKIT_COM_STATE state{};
  if (!Com().GetCommProperties(m_hCOM, &properties) || !Com().GetCommState(m_hCOM, &state)) {
    Refused(m_hCOM, 0, "GetCommProperties, GetCommState");
    return;
  }
  FuncTrace().Print(
      "(%#zx): MaxTxQueue(%u), MaxRxQueue(%u), MaxBaud(0x%x), ProvSubType(0x%x), "
      "ProvCapabilities(0x%x), SettableParams(0x%x), SettableBaud(0x%x), SettableData(0x%x), "
      "SettableStopParity(0x%x), CurrentTxQueue(%u), CurrentRxQueue(%u)",
      m_hCOM, properties.max_tx_queue, properties.max_rx_queue, properties.max_baud,
      properties.provider_subtype, properties.provider_capabilities, properties.settable_params,
      properties.settable_baud, properties.settable_data, properties.settable_stop_parity,
      properties.current_tx_queue, properties.current_rx_queue);
  FuncTrace().Print(
      "(%#zx): baud(%u), flags(0x%x), XonLim(%u), XoffLim(%u), ByteSize(%u), Parity(%u), "
      "StopBits(%u), XonChar(%d), XoffChar(%d), ErrorChar(%d), EofChar(%d), EvtChar(%d)",
      m_hCOM, state.baud_rate, state.flags, state.xon_limit, state.xoff_limit, state.byte_size,
      state.parity, state.stop_bits, state.xon_char, state.xoff_char, state.error_char,
      state.eof_char, state.event_char);
}

}  // namespace burnkit
