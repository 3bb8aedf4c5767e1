// Lists of the machine's serial ports. They keep nothing between calls, so any thread may ask.
//
// *count is the capacity of `ports` on entry. The numbers come in ascending order, with zeros
// behind them.
#pragma once

#include <cstdint>

#include "sp_velk/ports.h"

// Where ports are looked for (AP_EnumByQueryDosDevice, AP_EnumByRegistry, EnumByWinDDK). This
// system has one list of the ports that are present, sys::ListPorts, and that serves all three.
// It tells each port's number and ids, so no name is parsed and no port opened for them
// (AP_IsComPortName, AP_FriendlyNameToComNumber, AP_IsComPortPresent, BeginEnumeratePorts).
enum COM_ENUM_METHOD { kByDeviceNames = 0, kByRegistry = 1, kByUsbInterfaces = 2 };

// The beginnings of the hardware ids that are accepted, each of 1 to 511 characters.
struct COM_USB_Valid_ID {
  std::uint32_t count;
  const char* const* ids;
};

// A machine without ports is no failure.
COM_ENUM_RESULT AP_ComPortEnumerateByMethod(COM_ENUM_METHOD method, std::uint16_t* ports,
                                            std::uint16_t* count);
inline COM_ENUM_RESULT AP_ComPortEnumerate(std::uint16_t* ports, std::uint16_t* count) {
  return AP_ComPortEnumerateByMethod(kByRegistry, ports, count);
}
// Here it is COM_ENUM_NO_PORT, with a count of 0.
COM_ENUM_RESULT AP_ComPortEnumerateFromRegistry(std::uint16_t* ports, std::uint16_t* count);
// And here COM_ENUM_NO_PORT with the count as it was. A filter that is null or invalid accepts all.
COM_ENUM_RESULT ComPortEnumerateWithFilter(COM_ENUM_METHOD method, std::uint16_t* ports,
                                           std::uint16_t* count, const COM_USB_Valid_ID* filter);
inline COM_ENUM_RESULT AP_ComPortEnumerateWithFilter(std::uint16_t* ports, std::uint16_t* count,
                                                     const COM_USB_Valid_ID* filter) {
  return ComPortEnumerateWithFilter(kByRegistry, ports, count, filter);
}

// As far as there is room. False, and an empty text, when there is no such port.
bool AP_GetComPortsHardwareId(int port, char* hardware_id, int size);
