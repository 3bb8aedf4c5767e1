// What the library knows and doesn't export.
//
// Lists of ports, handed out as by SP_VELK_ComPortEnumerate.
#pragma once

#include <cstdint>

#include "sp_velk/ports.h"

inline COM_ENUM_RESULT AP_ComPortEnumerate(std::uint16_t* ports, std::uint16_t* count) {
  return SP_VELK_ComPortEnumerate(ports, count);
}
// COM_ENUM_NO_PORT, with a count of 0, when the machine has none.
COM_ENUM_RESULT AP_ComPortEnumerateFromRegistry(std::uint16_t* ports, std::uint16_t* count);

// The beginnings of the hardware ids that are accepted, each of 1 to 511 characters.
struct COM_USB_Valid_ID {
  std::uint32_t count;
  const char* const* ids;
};
// COM_ENUM_NO_PORT, with the count as it was, when the machine has none. A filter that is null or
// invalid accepts all.
COM_ENUM_RESULT AP_ComPortEnumerateWithFilter(std::uint16_t* ports, std::uint16_t* count,
                                              const COM_USB_Valid_ID* filter);

// This system has one list of ports, whatever the method.
enum COM_ENUM_METHOD { kByDeviceNames, kByRegistry, kByUsbInterfaces };
inline COM_ENUM_RESULT AP_ComPortEnumerateByMethod(COM_ENUM_METHOD, std::uint16_t* ports,
                                                   std::uint16_t* count) {
  return SP_VELK_ComPortEnumerate(ports, count);
}
inline COM_ENUM_RESULT ComPortEnumerateWithFilter(COM_ENUM_METHOD, std::uint16_t* ports,
                                                  std::uint16_t* count,
                                                  const COM_USB_Valid_ID* filter) {
  return AP_ComPortEnumerateWithFilter(ports, count, filter);
}

// As far as there is room. False, and an empty text, when there is no such port.
bool AP_GetComPortsHardwareId(int port, char* hardware_id, int size);
