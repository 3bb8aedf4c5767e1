// The few serial calls that tools without an engine need; 0 for success and -1 for failure.
#pragma once

#include <cstdint>

#include "System/ports.h"
#include "System/serial.h"

inline sys::Handle PortableOpenComPort(std::int32_t port_number) {
  return sys::OpenSerial(sys::PortDevice(port_number));
}
inline int PortableGetCommState(sys::Handle port, sys::SerialState* state) {
  return sys::GetSerialState(port, state) ? 0 : -1;
}
inline int PortableSetCommTimeouts(sys::Handle port, const sys::SerialTimeouts& timeouts) {
  return sys::SetSerialTimeouts(port, timeouts) ? 0 : -1;
}
inline int PortableReadFile(sys::Handle port, void* buffer, std::uint32_t size,
                            std::uint32_t* count) {
  return sys::ReadSerial(port, buffer, size, count) ? 0 : -1;
}
inline int PortableWriteFile(sys::Handle port, const void* data, std::uint32_t size,
                             std::uint32_t* count) {
  return sys::WriteSerial(port, data, size, count) ? 0 : -1;
}
inline int PortableCloseComPort(sys::Handle port) { return sys::CloseHandle(port) ? 0 : -1; }
