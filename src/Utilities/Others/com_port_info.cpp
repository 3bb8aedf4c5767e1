#include "Utilities/Others/com_port_info.h"

#include <algorithm>

#include "ComEngine/com_ports.h"
#include "System/ports.h"
#include "System/serial.h"
#include "System/system.h"

namespace {

constexpr char kUnknown[] = "Unknown";

// A driver is a module of the kernel, known by its name.
void GetPortFriendlyNameAndDriverInfo(const HandleTrace& trace, const sys::PortInfo& port) {
  const auto line = trace.Info();
  const char* const name = port.friendly_name.c_str();
  if (port.hardware_ids.empty()) trace.Warning().Print("Get hardware ID failed");
  for (const std::string& id : port.hardware_ids) {
    line.Print("%s (Hardware ID): %s", name, id.c_str());
  }
  line.Print("%s (Driver File Path): %s", name, port.service.c_str());
  line.Print("%s (Driver FileVersion): %s", name, DriverVersionText(port.driver_version).c_str());
  line.Print("%s (Driver File Manufacturer): %s", name, port.manufacturer.c_str());
}

}  // namespace

std::string GetHardwareIdOfComPort(int number) {
  const std::vector<sys::PortInfo> ports = sys::ListPorts();
  const auto port = std::ranges::find(ports, number, &sys::PortInfo::number);
  if (port == ports.end()) return {};
  return port->hardware_ids.empty() ? kUnknown : port->hardware_ids.front();
}

void InitialGetPortsDriverVersion_r(const HandleTrace& trace) {
  const auto line = trace.Info();
  if (!line) return;
  const auto rule = [](int length) { return std::string(length, '='); };
  line.Print("%sOS & Port Version%s", rule(55).c_str(), rule(58).c_str());
  line.Print("OS Version: %s", sys::KernelVersion().c_str());
  for (const sys::PortInfo& port : sys::ListPorts()) GetPortFriendlyNameAndDriverInfo(trace, port);
  line.Print("%sOS & Port Version End%s", rule(55).c_str(), rule(54).c_str());
}

void GetPortsDriverVersion_r(const HandleTrace& trace, int number) {
  const auto line = trace.Info();
  if (!line) return;
  for (const sys::PortInfo& port : sys::ListPorts()) {
    if (port.number != number) continue;
    line.Print("COM port(COM%d) information", number);
    GetPortFriendlyNameAndDriverInfo(trace, port);
  }
}

bool IsComPortReallyExist_r(const HandleTrace& trace, int number) {
  const std::string device = sys::PortDevice(number);
  trace.Info().Print("(COM%d): Start to CreateFile().", number);
  const sys::Handle port = sys::OpenSerial(device);
  if (port == sys::kNoHandle) {
    trace.Error().Print("(COM%d): CreateFile(\"%s\") fail! , Err(%u).", number, device.c_str(),
                        sys::LastError());
    return false;
  }
  trace.Info().Print("(COM%d): Start to CloseHandle().", number);
  sys::CloseHandle(port);
  trace.Info().Print("(COM%d): IsComPortReallyExist() OK!.", number);
  return true;
}
