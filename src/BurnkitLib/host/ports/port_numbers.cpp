#include "BurnkitLib/host/ports/unexported.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <utility>
#include <vector>

#include "BurnkitLib/host/trace.h"
#include "System/ports.h"
#include "System/serial.h"
#include "System/system.h"
#include "System/text.h"

namespace burnkit {
namespace {

using Numbers = std::vector<uint16_t>;

Numbers List(const std::function<bool(const sys::PortInfo&)>& wanted) {
  Numbers numbers;
  for (const sys::PortInfo& port : sys::ListPorts()) {
    if (port.number <= UINT16_MAX && wanted(port)) {
      numbers.push_back(static_cast<uint16_t>(port.number));
    }
  }
  return numbers;
}

Numbers EnumByRegistry(bool usb_only) {
  return List([&](const sys::PortInfo& port) { return port.usb || !usb_only; });
}

Numbers EnumByRegistryPrefix(std::string_view prefix) {
  return List([&](const sys::PortInfo& port) {
    return sys::EqualsIgnoringCase(port.device.substr(0, prefix.size()), prefix);
  });
}

Numbers EnumByCreateFile() {
  return List(
      [](const sys::PortInfo& port) { return ProbeComPort(static_cast<uint16_t>(port.number)); });
}

void Store(uint16_t number, uint16_t* place) { *place = number; }

void Store(uint16_t number, ComPortName* place) {
  std::snprintf(place->data(), place->size(), "\\\\.\\COM%u", number);
}

template <class Place>
int Deliver(Numbers numbers, Place* places, uint16_t* count) {
  if (!places || !count || *count == 0) return 1;
  if (numbers.empty()) return 2;
  const uint16_t capacity = std::exchange(*count, static_cast<uint16_t>(numbers.size()));
  if (numbers.size() > capacity) return 3;
  std::ranges::sort(numbers);
  std::fill_n(places, capacity, Place{});
  for (const uint16_t number : numbers) Store(number, places++);
  return 0;
}

}  // namespace

bool ProbeComPort(uint16_t number) {
  const sys::Handle port = sys::OpenSerial(sys::PortDevice(number));
  if (port != sys::kNoHandle) return sys::CloseHandle(port);
  const uint32_t error = sys::LastError();
  return error == sys::kErrorAccessDenied || error == sys::kErrorBusy ||
         error == sys::kErrorDeviceFailure;
}

int ComPortEnumerate(COM_ENUM_METHOD method, uint16_t* ports, uint16_t* count) {
  return Deliver(method == COM_ENUM_BY_CREATE_FILE ? EnumByCreateFile() : EnumByRegistry(false),
                 ports, count);
}

int UsbComPortEnumerate(uint16_t* ports, uint16_t* count) {
  return Deliver(EnumByRegistry(true), ports, count);
}

int ComPortEnumerateByPrefix(uint16_t* ports, uint16_t* count, std::string_view prefix) {
  const int result = Deliver(EnumByRegistryPrefix(prefix), ports, count);
  if (result == 2) *count = 0;
  return result;
}

int ComPortEnumerateByArg(const ComEnumArguments* arguments, ComPortName* names, uint16_t* count) {
  if (!arguments || !count) return 1;
  Numbers numbers;
  bool by_prefix = false;
  for (const char* const prefix : arguments->prefixes) {
    if (!prefix) continue;
    by_prefix = true;
    const Numbers found = EnumByRegistryPrefix(prefix);
    VelkTrace().Print("ComPortEnumerateByArg::EnumByRegistryPrefix(%s): %zu found", prefix,
                      found.size());
    numbers.insert(numbers.end(), found.begin(), found.end());
  }
  if (!by_prefix && arguments->method == COM_ENUM_BY_CREATE_FILE) numbers = EnumByCreateFile();
  if (!by_prefix && arguments->method == COM_ENUM_BY_REGISTRY) {
    numbers = EnumByRegistry(arguments->usb_only);
  }
  const uint16_t capacity = *count;
  const int result = Deliver(std::move(numbers), names, count);
  if (result == 2) {
    *count = 0;
    VelkTrace().Print("ComPortEnumerateByArg: NOT FOUND!!");
  } else if (result == 3) {
    VelkTrace().Print("ComPortEnumerateByArg: array too small(%d < %d)", capacity, *count);
  }
  return result;
}

}  // namespace burnkit
