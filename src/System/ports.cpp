#include "System/ports.h"

#include <sys/stat.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <climits>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <utility>

#include "System/system.h"

namespace sys {
namespace {

namespace fs = std::filesystem;

struct NumberRange {
  std::string_view prefix;
  int first;
  int last;
};
constexpr NumberRange kRanges[] = {
    {"/dev/ttyS", 1, 100}, {"/dev/ttyACM", 101, 200}, {"/dev/ttyUSB", 201, INT_MAX}};

struct RegisteredPorts {
  std::mutex lock;
  std::map<int, PortInfo> ports;
};

// Never destroyed: threads may outlive the static objects of a program that exits.
RegisteredPorts& Registered() {
  static RegisteredPorts& registered = *new RegisteredPorts;
  return registered;
}

std::string ReadAttribute(const fs::path& folder, const char* name) {
  std::string text;
  std::getline(std::ifstream(folder / name), text);
  return text;
}

// The name of what a link such as "driver" or "subsystem" leads to.
std::string LinkedName(const fs::path& folder, const char* link) {
  std::error_code error;
  return fs::read_symlink(folder / link, error).filename().string();
}

std::string UpperCase(std::string text) {
  for (char& c : text) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
  return text;
}

// The module's own version where it has one; drivers that come with the kernel have the kernel's.
std::uint64_t DriverVersion(const fs::path& sysfs, const std::string& driver) {
  std::string text = ReadAttribute(sysfs / "module" / driver, "version");
  if (text.empty()) text = KernelVersion();
  std::uint64_t version = 0;
  const char* next = text.data();
  const char* const end = next + text.size();
  for (int shift = 48; shift >= 0; shift -= 16) {
    std::uint16_t part = 0;
    const auto [rest, error] = std::from_chars(next, end, part);
    if (error != std::errc()) break;
    version |= std::uint64_t{part} << shift;
    if (rest == end) break;
    next = rest + 1;
  }
  return version;
}

void DescribeUsbPort(const fs::path& interface, PortInfo* port) {
  const fs::path device = interface.parent_path();
  const auto attribute = [&](const char* name) { return ReadAttribute(device, name); };
  const std::string ids =
      UpperCase("USB\\VID_" + attribute("idVendor") + "&PID_" + attribute("idProduct"));
  const std::string revision = UpperCase("&REV_" + attribute("bcdDevice"));
  // A device of one function may have several interfaces too, but says so by its class.
  const std::string device_class = attribute("bDeviceClass");
  const bool composite = std::atoi(attribute("bNumInterfaces").c_str()) > 1 &&
                         (device_class == "00" || device_class == "ef");
  const std::string function =
      composite ? UpperCase("&MI_" + ReadAttribute(interface, "bInterfaceNumber")) : "";
  const std::string serial = attribute("serial");

  port->usb = true;
  port->location = device.filename().string();
  port->hardware_ids = {ids + revision + function, ids + function};
  port->instance_id = ids + function + "\\" + (serial.empty() ? port->location : serial);
  port->manufacturer = attribute("manufacturer");
  port->description = ReadAttribute(interface, "interface");
  if (port->description.empty()) port->description = attribute("product");
  if (port->description.empty()) port->description = "USB Serial Device";
}

void DescribeBuiltInPort(const fs::path& device, PortInfo* port) {
  std::string id = ReadAttribute(device, "id");
  if (id.empty()) id = device.filename().string();
  port->hardware_ids = {UpperCase(LinkedName(device, "subsystem")) + "\\" + id};
  port->instance_id = port->hardware_ids.front() + "\\" + std::to_string(port->number);
  port->description = "Communications Port";
}

std::optional<PortInfo> DescribePort(const fs::path& sysfs, const fs::path& entry) {
  const std::string device_file = "/dev/" + entry.filename().string();
  const auto number = PortNumber(device_file);
  std::error_code error;
  fs::path device = fs::canonical(entry / "device", error);
  // The kernel keeps a place for UARTs that the machine doesn't have: they are of type 0.
  if (!number || error || ReadAttribute(entry, "type") == "0") return std::nullopt;

  PortInfo port;
  port.number = *number;
  port.device = device_file;
  // Newer kernels put two layers of their own between a UART and its device.
  while (LinkedName(device, "subsystem") == "serial-base") device = device.parent_path();
  fs::path interface = device;
  while (interface.has_relative_path() && !fs::exists(interface / "bInterfaceNumber", error)) {
    interface = interface.parent_path();
  }
  if (interface.has_relative_path()) {
    device = interface;
    DescribeUsbPort(interface, &port);
  } else {
    DescribeBuiltInPort(device, &port);
  }
  port.service = LinkedName(device, "driver");
  port.driver_version = DriverVersion(sysfs, port.service);
  port.friendly_name = port.description + " (COM" + std::to_string(port.number) + ")";
  return port;
}

}  // namespace

std::vector<PortInfo> ListPorts(std::string_view sysfs) {
  std::map<int, PortInfo> ports;
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(fs::path(sysfs) / "class/tty", error)) {
    if (auto port = DescribePort(sysfs, entry.path())) ports[port->number] = std::move(*port);
  }
  {
    RegisteredPorts& registered = Registered();
    std::lock_guard guard(registered.lock);
    for (const auto& [number, port] : registered.ports) {
      if (PortExists(port.device)) ports[number] = port;
    }
  }
  std::vector<PortInfo> list;
  for (auto& [number, port] : ports) list.push_back(std::move(port));
  return list;
}

std::vector<UnservedDevice> ListUnservedDevices(std::string_view sysfs) {
  std::vector<UnservedDevice> devices;
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(fs::path(sysfs) / "bus/usb/devices", error)) {
    const fs::path interface = fs::canonical(entry.path(), error);
    if (!fs::exists(interface / "bInterfaceNumber", error)) continue;
    if (!LinkedName(interface, "driver").empty()) continue;
    PortInfo described;
    DescribeUsbPort(interface, &described);
    devices.push_back({described.description, described.hardware_ids.front()});
  }
  return devices;
}

std::string PortDevice(int number) {
  {
    RegisteredPorts& registered = Registered();
    std::lock_guard guard(registered.lock);
    const auto found = registered.ports.find(number);
    if (found != registered.ports.end()) return found->second.device;
  }
  for (const NumberRange& range : kRanges) {
    if (number >= range.first && number <= range.last) {
      return std::string(range.prefix) + std::to_string(number - range.first);
    }
  }
  return {};
}

std::optional<int> PortNumber(std::string_view device) {
  {
    RegisteredPorts& registered = Registered();
    std::lock_guard guard(registered.lock);
    for (const auto& [number, port] : registered.ports) {
      if (port.device == device) return number;
    }
  }
  for (const NumberRange& range : kRanges) {
    if (!device.starts_with(range.prefix)) continue;
    const std::string_view digits = device.substr(range.prefix.size());
    int index = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), index);
    if (error == std::errc() && end == digits.data() + digits.size() && index >= 0 &&
        index <= range.last - range.first) {
      return range.first + index;
    }
  }
  return std::nullopt;
}

bool PortExists(std::string_view device) {
  struct stat status;
  return stat(std::string(device).c_str(), &status) == 0 && S_ISCHR(status.st_mode);
}

bool IsSameDevice(std::string_view one, std::string_view other) {
  if (one == other) return true;
  std::error_code error;
  const fs::path device = fs::canonical(one, error);
  return !error && device == fs::canonical(other, error);
}

void RegisterPort(int number, const PortInfo* port) {
  RegisteredPorts& registered = Registered();
  std::lock_guard guard(registered.lock);
  if (port) {
    registered.ports[number] = *port;
    registered.ports[number].number = number;
  } else {
    registered.ports.erase(number);
  }
}

}  // namespace sys
