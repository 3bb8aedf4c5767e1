#include "ComEngine/com_ports.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <iterator>
#include <map>
#include <mutex>
#include <set>

#include "ComEngine/engine_log.h"
#include "System/ports.h"
#include "System/text.h"

namespace {

std::atomic<bool> g_multi_hardware_id = false;

std::string HardwareIds(const sys::PortInfo& port) {
  if (!g_multi_hardware_id) return port.hardware_ids.empty() ? "" : port.hardware_ids.front();
  std::string ids;
  for (const std::string& id : port.hardware_ids) ids += id + "\n";
  return ids;
}

// Once in the life of the process for each port: ports are enumerated again and again.
void LogDriverOnce(const sys::PortInfo& port) {
  static std::mutex& lock = *new std::mutex;
  static std::set<int>& logged = *new std::set<int>;
  {
    std::lock_guard guard(lock);
    if (port.driver_version == 0 || !logged.insert(port.number).second) return;
  }
  EngineLogStream("INFO") << "[Driver] COM" << static_cast<std::uint32_t>(port.number) << ": "
                          << port.service << " " << DriverVersionText(port.driver_version);
}

}  // namespace

std::vector<ComConnectionConfig> EnumerateComPorts() {
  std::vector<ComConnectionConfig> list;
  for (const sys::PortInfo& port : sys::ListPorts()) {
    LogDriverOnce(port);
    ComConnectionConfig config;
    config.port_number = port.number;
    config.display_name = port.friendly_name;
    config.hardware_ids = HardwareIds(port);
    config.service = port.service;
    config.location = port.location;
    config.manufacturer = port.manufacturer;
    config.description = port.description;
    config.driver_version = port.driver_version;
    list.push_back(std::move(config));
  }
  return list;
}

std::string ComPortDevice(const ComConnectionConfig& config) {
  return config.name.starts_with('/') ? config.name : sys::PortDevice(config.port_number);
}

bool ComPortExists(const ComConnectionConfig& config) {
  return sys::PortExists(ComPortDevice(config));
}

int GetUsbInterfaceNumber(std::string_view hardware_ids) {
  const std::string ids = sys::FoldCase(hardware_ids);
  const std::size_t key = ids.find("mi_");
  if (key == std::string::npos) {
    EngineLogPrintf(1, "[Auto-Connection] No MI Key!\r\n");
    return -1;
  }
  const char* const digits = ids.data() + key + 3;
  const char* const end = ids.data() + ids.size();
  if (digits == end) EngineLogPrintf(1, "[Auto-Connection] Invalid null MI Key!\r\n");
  std::uint32_t number = 0;
  const bool found = std::from_chars(digits, end, number, 16).ec == std::errc();
  return found ? static_cast<int>(number) : -1;
}

int FindActivePort(const std::vector<ComConnectionConfig>& ports,
                   const std::vector<std::string>& filters, std::string_view location,
                   std::uint32_t order) {
  std::map<int, int> port_of_interface;
  for (const std::string& filter : filters) {
    for (const ComConnectionConfig& port : ports) {
      if (port.location.find(location) == std::string::npos ||
          port.hardware_ids.find(filter) == std::string::npos) {
        continue;
      }
      const int interface = GetUsbInterfaceNumber(port.hardware_ids);
      EngineLogPrintf(1, "[Auto-Connection] Find the active port:%d MI:%d dev:%s-%s\r\n",
                      port.port_number, interface, port.display_name.c_str(),
                      port.hardware_ids.c_str());
      const auto [entry, is_new] = port_of_interface.emplace(interface, port.port_number);
      if (is_new) continue;
      entry->second = std::max(entry->second, port.port_number);
      EngineLogPrintf(1,
                      "[Auto-Connection] Duplicate MI(%d) device! Use the last MI device(port:%d)!"
                      "\r\n",
                      interface, entry->second);
    }
    if (order < port_of_interface.size()) {
      const int port = std::next(port_of_interface.begin(), order)->second;
      EngineLogPrintf(1, "[Auto-Connection] Use the active port:%d (MI_ORDER:%u)\r\n", port, order);
      return port;
    }
  }
  return -1;
}

bool OsalSetMultiHardwareIdFlag(bool on) {
  g_multi_hardware_id = on;
  return on;
}

std::string DriverVersionText(std::uint64_t version) {
  return sys::Format("%u.%u.%u.%u", static_cast<unsigned>(version >> 48),
                     static_cast<unsigned>(version >> 32 & 0xFFFF),
                     static_cast<unsigned>(version >> 16 & 0xFFFF),
                     static_cast<unsigned>(version & 0xFFFF));
}
