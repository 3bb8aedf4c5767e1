// A device that has a port number while the object lives.
#pragma once

#include <string>
#include <utility>

#include "System/ports.h"

class PluggedPort {
 public:
  PluggedPort(int number, std::string device, std::string hardware_id = "USB\\VID_1234&PID_0001")
      : number_(number) {
    sys::PortInfo port;
    port.device = std::move(device);
    port.instance_id = hardware_id + "\\1";
    port.hardware_ids = {std::move(hardware_id)};
    port.usb = true;
    sys::RegisterPort(number, &port);
  }
  ~PluggedPort() { sys::RegisterPort(number_, nullptr); }
  PluggedPort(const PluggedPort&) = delete;
  PluggedPort& operator=(const PluggedPort&) = delete;

 private:
  const int number_;
};
