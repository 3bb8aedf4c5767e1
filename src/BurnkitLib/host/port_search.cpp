// The exported functions that find a target's port.
#include <algorithm>
#include <chrono>
#include <functional>
#include <string_view>

#include "BurnkitLib/host/device_scan.h"
#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/stop.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"
#include "System/ports.h"
#include "System/serial.h"
#include "System/system.h"

namespace burnkit {
namespace {

// Looks again and again, until a port is found, the time is up or the caller stops it.
STATUS_E Search(const std::function<bool()>& found, uint32_t pause_ms, const int* stop,
                double timeout_s) {
  const auto start = std::chrono::steady_clock::now();
  while (!IsStopRequested(stop)) {
    if (found()) return S_DONE;
    Pause(pause_ms);
    const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - start;
    if (timeout_s != 0.0 && timeout_s < elapsed.count()) {
      FuncTrace().Print("Scan timeout!");
      return S_TIMEOUT;
    }
  }
  return S_STOP;
}

bool CanBeOpened(const char* device) {
  const sys::Handle port = sys::OpenSerial(device);
  if (port != sys::kNoHandle) return sys::CloseHandle(port);
  FuncTrace().Print("Create file %s failed, error code [%u]", device, sys::LastError());
  return false;
}

void Trace(const COM_PORT_INFO& port) {
  FuncTrace().Print("Filter index(%d), Number(COM%u), Friendly(%s), Instance(%s), Symbolic(%s)",
                    port.m_iFilterIndex, port.m_uNumber, port.m_szFriendly, port.m_szInstanceID,
                    port.m_szSymbolic);
}

struct PortSearch {
  bool with_ports_class = true;
  bool check_kind = true;
  int com_number = 0;  // 0: any
};

STATUS_E SearchPort(const COM_FILTER_SETTING* filter, COM_PORT_INFO* out, const int* stop,
                    double timeout, const PortSearch& search) {
  return WithoutExceptions([&]() -> STATUS_E {
    if (!out || !DumpParameters(filter)) return S_INVALID_ARGUMENTS;
    const auto found = [&] {
      for (COM_PORT_INFO& port : ScanComPorts(search.with_ports_class)) {
        if (search.com_number != 0 && port.m_uNumber != uint32_t(search.com_number)) continue;
        if (!IsValidCOMPort(*filter, search.check_kind, &port)) continue;
        if (port.m_szSymbolic[0] != 0 && !CanBeOpened(port.m_szSymbolic)) continue;
        *out = port;
        Trace(port);
        return true;
      }
      return false;
    };
    return Search(found, 100, stop, timeout);
  });
}

// Targets show up on USB; other filters may mean an adapter.
bool MeansOtherDevices(const COM_FILTER_SETTING* filter) {
  if (!filter || !filter->m_ppFilter) return false;
  return std::any_of(
      filter->m_ppFilter, filter->m_ppFilter + filter->m_uCount, [](const char* text) {
        return text && (USB_VENDOR_ID_TEXT.empty() ||
                        std::string_view(text).find(USB_VENDOR_ID_TEXT) == std::string_view::npos);
      });
}

// The acceptable ones of the ports that are there.
PortList CurrentPorts(const COM_FILTER_SETTING& filter, const BURNKIT_GUID* guid,
                      int interface_mode) {
  PortList ports = ScanDevices(guid, interface_mode != 0);
  std::erase_if(ports, [&](COM_PORT_INFO& port) {
    return !IsValidCOMPort(filter, false, &port) || port.m_uNumber == 0;
  });
  for (const COM_PORT_INFO& port : ports) Trace(port);
  return ports;
}

}  // namespace
}  // namespace burnkit

using namespace burnkit;

STATUS_E GetIncrementCOMPortWithFilter(const COM_FILTER_SETTING* filter, COM_PORT_INFO* out,
                                       const BURNKIT_GUID* guid, int interface_mode,
                                       const int* stop, double timeout) {
  return WithoutExceptions([&]() -> STATUS_E {
    if (!out || !DumpParameters(filter)) return S_INVALID_ARGUMENTS;
    PortList known = ScanDevices(guid, interface_mode != 0);
    const auto found = [&] {
      PortList now = ScanDevices(guid, interface_mode != 0);
      PortList added = DiffPortList(known, now);
      known = std::move(now);
      std::erase_if(added, [&](COM_PORT_INFO& port) {
        return !IsValidCOMPort(*filter, false, &port) || port.m_uNumber == 0;
      });
      if (added.empty()) return false;
      // The filter's first texts are the most wanted; of equal ports the last one counts.
      *out = *std::min_element(added.rbegin(), added.rend(),
                               [](const COM_PORT_INFO& a, const COM_PORT_INFO& b) {
                                 return a.m_iFilterIndex < b.m_iFilterIndex;
                               });
      Trace(*out);
      return true;
    };
    return Search(found, 50, stop, timeout);
  });
}

STATUS_E GetCOMPortWithFilter(const COM_FILTER_SETTING* filter, COM_PORT_INFO* out, const int* stop,
                              double timeout) {
  return SearchPort(filter, out, stop, timeout, {.with_ports_class = MeansOtherDevices(filter)});
}

STATUS_E GetUSBCOMPortWithFilter(const COM_FILTER_SETTING* filter, COM_PORT_INFO* out, int usb_only,
                                 const int* stop, double timeout) {
  return SearchPort(filter, out, stop, timeout,
                    {.with_ports_class = usb_only == 0, .check_kind = false});
}

STATUS_E GetSpecialCOMPortWithFilter(const COM_FILTER_SETTING* filter, int com_number,
                                     COM_PORT_INFO* out, const int* stop, double timeout) {
  if (com_number < 1) return S_INVALID_ARGUMENTS;
  return SearchPort(filter, out, stop, timeout,
                    {.with_ports_class = MeansOtherDevices(filter), .com_number = com_number});
}

STATUS_E GetCurrentCOMPortNumberWithFilter(const COM_FILTER_SETTING* filter,
                                           const BURNKIT_GUID* guid, int interface_mode,
                                           uint32_t* count) {
  return WithoutExceptions([&]() -> STATUS_E {
    if (!count || !DumpParameters(filter)) return S_INVALID_ARGUMENTS;
    *count = static_cast<uint32_t>(CurrentPorts(*filter, guid, interface_mode).size());
    return S_DONE;
  });
}

STATUS_E GetCurrentCOMPortInfoWithFilter(const COM_FILTER_SETTING* filter, const BURNKIT_GUID* guid,
                                         int interface_mode, COM_PORT_INFO* ports,
                                         uint32_t* count) {
  return WithoutExceptions([&]() -> STATUS_E {
    if (!ports || !count || !DumpParameters(filter)) return S_INVALID_ARGUMENTS;
    const PortList found = CurrentPorts(*filter, guid, interface_mode);
    const bool fits = found.size() <= *count;
    if (fits) std::copy(found.begin(), found.end(), ports);
    *count = static_cast<uint32_t>(found.size());
    return fits ? S_DONE : S_BUF_SIZE_TOO_SMALL;
  });
}

void GetAllInterfaceInfo(const BURNKIT_GUID* guid, int with_drivers) {
  WithoutExceptions([&]() -> STATUS_E {
    for (const COM_PORT_INFO& port : ScanDevices(guid, true)) Trace(port);
    if (!with_drivers) return S_DONE;
    for (const sys::PortInfo& port : sys::ListPorts()) {
      FuncTrace().Print("DrvDescription(%s), %s", port.service.c_str(), port.device.c_str());
    }
    return S_DONE;
  });
}
