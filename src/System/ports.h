// Which serial ports there are, and the rule that names them by number.
//
// Port n is /dev/ttyS(n-1) up to 100, /dev/ttyACM(n-101) from 101, /dev/ttyUSB(n-201) from 201.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sys {

struct PortInfo {
  int number = 0;
  std::string device;         // "/dev/ttyACM0"
  std::string friendly_name;  // "Modem diagnostics (COM101)"
  // The most specific first: "USB\VID_1234&PID_5678&REV_0100&MI_02", then the same without the
  // revision. Only ports of composite devices have an interface number (MI).
  std::vector<std::string> hardware_ids;
  std::string instance_id;  // "USB\VID_1234&PID_5678&MI_02\serial"
  std::string service;      // the kernel's driver, "cdc_acm"
  std::string location;     // where it is plugged in, "1-2.3"
  std::string manufacturer;
  std::string description;
  std::uint64_t driver_version = 0;  // four 16-bit parts, the most significant first
  bool usb = false;
};

// Sorted by number. `sysfs` is another place than /sys in tests.
std::vector<PortInfo> ListPorts(std::string_view sysfs = "/sys");

// USB functions that no driver serves: a phone in a mode that the machine doesn't know is one.
struct UnservedDevice {
  std::string description;
  std::string hardware_id;
};
std::vector<UnservedDevice> ListUnservedDevices(std::string_view sysfs = "/sys");

// A port that nobody has registered is named by the rule, whether it exists or not. Empty for
// numbers below 1.
std::string PortDevice(int number);
std::optional<int> PortNumber(std::string_view device);
bool PortExists(std::string_view device);
// Also when one name is a link to the other, as those in /dev/serial are.
bool IsSameDevice(std::string_view one, std::string_view other);

// Lists a device, such as a pseudo-terminal, under a number until it is registered without one.
void RegisterPort(int number, const PortInfo* port);

}  // namespace sys
