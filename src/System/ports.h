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
  std::string hardware_id;  // "USB\VID_1234&PID_5678&REV_0100", with "&MI_02" on composite devices
  std::string instance_id;  // "USB\VID_1234&PID_5678\serial"
  std::string service;      // the kernel's driver, "cdc_acm"
  std::string location;     // where it is plugged in, "1-2.3"
  std::string manufacturer;
  std::string description;
  bool usb = false;
};

std::vector<PortInfo> ListPorts();

// A name that begins with "/" is the device itself.
std::string PortDevice(int number);
std::optional<int> PortNumber(std::string_view device);

// Lists a device, such as a pseudo-terminal, under a number until it is registered without one.
void RegisterPort(int number, const PortInfo* port);

}  // namespace sys
