// What the library knows and doesn't export. The numbers of the serial ports that are there.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace burnkit {

// Whether the port opens, or is there but not for us.
bool ProbeComPort(uint16_t number);

enum COM_ENUM_METHOD : uint32_t {
  COM_ENUM_BY_CREATE_FILE,  // those that pass ProbeComPort
  COM_ENUM_BY_REGISTRY,     // all that the system lists
};

// Each fills an array of *count places, ascending, and sets *count to the number of ports: 0; 1 for
// no array; 2 when there is no port; 3 when the array is too small. With 2 only the functions that
// take prefixes touch *count. A prefix is how a device's name begins: "/dev/ttyACM".
int ComPortEnumerate(COM_ENUM_METHOD method, uint16_t* ports, uint16_t* count);
int UsbComPortEnumerate(uint16_t* ports, uint16_t* count);
int ComPortEnumerateByPrefix(uint16_t* ports, uint16_t* count, std::string_view prefix);

struct ComEnumArguments {
  COM_ENUM_METHOD method = COM_ENUM_BY_REGISTRY;  // counts when there is no prefix
  const char* prefixes[8] = {};
  bool usb_only = false;  // counts for COM_ENUM_BY_REGISTRY
};
using ComPortName = std::array<char, 260>;  // as com_sentry opens it
int ComPortEnumerateByArg(const ComEnumArguments* arguments, ComPortName* names, uint16_t* count);

}  // namespace burnkit
