// Serial ports with the engine's results: 0 for success and -1 for failure.
#pragma once

#include <cstdint>

#include "ComEngine/Osal/thread.h"
#include "ComEngine/com_ports.h"
#include "System/serial.h"

// kNoHandle when it can't be opened.
inline sys::Handle OsalOpenComPort(const ComConnectionConfig& config) {
  return sys::OpenSerial(ComPortDevice(config));
}
inline int OsalCloseComPort(sys::Handle port) { return OsalResult(sys::CloseHandle(port)); }
inline int OsalReadFile(sys::Handle port, void* buffer, std::uint32_t size, std::uint32_t* count) {
  return OsalResult(sys::ReadSerial(port, buffer, size, count));
}
inline int OsalWriteFile(sys::Handle port, const void* data, std::uint32_t size,
                         std::uint32_t* count) {
  return OsalResult(sys::WriteSerial(port, data, size, count));
}
inline int OsalSetupComm(sys::Handle port, std::uint32_t in_queue, std::uint32_t out_queue) {
  return OsalResult(sys::SetSerialQueues(port, in_queue, out_queue));
}
inline int OsalPurgeComm(sys::Handle port, std::uint32_t purge_flags) {
  return OsalResult(sys::PurgeSerial(port, purge_flags));
}
inline int OsalClearCommError(sys::Handle port, std::uint32_t* errors, sys::SerialStatus* status) {
  return OsalResult(sys::ClearSerialError(port, errors, status));
}
inline int OsalGetCommState(sys::Handle port, sys::SerialState* state) {
  return OsalResult(sys::GetSerialState(port, state));
}
inline int OsalSetCommState(sys::Handle port, const sys::SerialState& state) {
  return OsalResult(sys::SetSerialState(port, state));
}
inline int OsalSetBaudRate(sys::Handle port, std::uint32_t baud_rate) {
  sys::SerialState state;
  if (!sys::GetSerialState(port, &state)) return -1;
  state.baud_rate = baud_rate;
  return OsalSetCommState(port, state);
}
inline int OsalGetCommTimeouts(sys::Handle port, sys::SerialTimeouts* timeouts) {
  return OsalResult(sys::GetSerialTimeouts(port, timeouts));
}
inline int OsalSetCommTimeouts(sys::Handle port, const sys::SerialTimeouts& timeouts) {
  return OsalResult(sys::SetSerialTimeouts(port, timeouts));
}
inline int OsalGetCommModemStatus(sys::Handle port, std::uint32_t* status) {
  return OsalResult(sys::GetSerialModemStatus(port, status));
}
