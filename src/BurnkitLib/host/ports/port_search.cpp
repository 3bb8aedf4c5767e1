// The exported functions that find a target's port.
#include <algorithm>
#include <chrono>
#include <set>
#include <source_location>
#include <string>
#include <string_view>
#include <utility>

#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/ports/device_scan.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"
#include "CommonUtility/stop_word.h"
#include "System/serial.h"
#include "System/system.h"

namespace burnkit {
namespace {

// Where an exported function was called: the lines of the log bear its name.
using Where = std::source_location;

constexpr char kRule[] = "======================================";

class Stopwatch {
 public:
  double Seconds() const { return std::chrono::duration<double>(Clock::now() - m_start).count(); }

  // A time-out of 0 is never over.
  bool IsOver(double timeout_s, const FuncTrace& trace) const {
    if (timeout_s == 0.0 || timeout_s >= Seconds()) return false;
    trace.Print("Scan timeout!");
    return true;
  }

 private:
  using Clock = std::chrono::steady_clock;
  const Clock::time_point m_start = Clock::now();
};

void Trace(const FuncTrace& trace, const char* what, const COM_PORT_INFO& port) {
  trace.Print("%s Filter index(%d), Number(COM%u), Friendly(%s), Instance(%s), Symbolic(%s)", what,
              port.m_iFilterIndex, port.m_uNumber, port.m_szFriendly, port.m_szInstanceID,
              port.m_szSymbolic);
}

// All but m_bInterface, which the waiting functions leave to the caller.
void Give(const COM_PORT_INFO& port, COM_PORT_INFO* out) {
  out->m_iFilterIndex = port.m_iFilterIndex;
  out->m_uNumber = port.m_uNumber;
  CopyText(port.m_szFriendly, out->m_szFriendly);
  CopyText(port.m_szInstanceID, out->m_szInstanceID);
  CopyText(port.m_szSymbolic, out->m_szSymbolic);
}

STATUS_E InvalidArguments(const FuncTrace& trace) {
  trace.Print("Invalid arguments!");
  return S_INVALID_ARGUMENTS;
}

bool IsAcceptable(const COM_FILTER_SETTING& filter, COM_PORT_INFO* port) {
  return IsValidCOMPort(filter, false, port) && port->m_uNumber != 0;
}

// --- A port that is new

// The filter's first texts are the most wanted; of equal ports the last one counts.
const COM_PORT_INFO* BestOf(PortList& added, const COM_FILTER_SETTING& filter,
                            const FuncTrace& trace) {
  const COM_PORT_INFO* best = nullptr;
  int index = 0;
  for (COM_PORT_INFO& port : added) {
    Trace(trace, ("Check IsValidCOMPort: vtDiff[" + std::to_string(index++) + "]--").c_str(), port);
    if (!IsAcceptable(filter, &port)) continue;
    if (best && port.m_iFilterIndex > best->m_iFilterIndex) {
      trace.Print("Find the valid COM port and the order index is%d! Don't Record it",
                  best->m_iFilterIndex);
      continue;
    }
    best = &port;
    trace.Print("Find the valid COM port and the order index is (%d)! Record new com info",
                port.m_iFilterIndex);
  }
  return best;
}

// --- A port that can be opened

struct PortSearch {
  bool with_ports_class = true;
  bool check_kind = true;
  int com_number = 0;  // 0: any
};

// Targets show up on USB; other filters may mean an adapter.
bool MeansOtherDevices(const COM_FILTER_SETTING* filter) {
  if (!filter || !filter->m_ppFilter) return false;
  return std::any_of(
      filter->m_ppFilter, filter->m_ppFilter + filter->m_uCount, [](const char* text) {
        return text && (USB_VENDOR_ID_TEXT.empty() ||
                        std::string_view(text).find(USB_VENDOR_ID_TEXT) == std::string_view::npos);
      });
}

bool CanBeOpened(const char* device, const FuncTrace& trace) {
  const sys::Handle port = sys::OpenSerial(device);
  if (port != sys::kNoHandle) return sys::CloseHandle(port);
  const uint32_t error = sys::LastError();
  trace.Print("Create file %s failed, error code [%u]\n", device, error);
  if (error == sys::kErrorBusy) {
    trace.Print("Com port %s is used by others, try search again.", device);
  }
  return false;
}

const COM_PORT_INFO* FirstUsable(PortList& ports, const COM_FILTER_SETTING& filter,
                                 const PortSearch& search, const FuncTrace& trace) {
  // A USB device is listed once more among the ports, where nothing is opened: without these, the
  // caller would get the phone that another station is working on.
  std::set<uint32_t> refused;
  for (COM_PORT_INFO& port : ports) {
    trace.Print("m_uNumber = %d", static_cast<int>(port.m_uNumber));
    if (search.com_number != 0 && port.m_uNumber != uint32_t(search.com_number)) continue;
    if (refused.contains(port.m_uNumber)) continue;
    if (!IsValidCOMPort(filter, search.check_kind, &port)) continue;
    trace.Print("Find the valid COM port!");
    trace.Print("com port %td symbol name is %s, friendly name is %s.\n", &port - ports.data(),
                port.m_szSymbolic, port.m_szFriendly);
    if (port.m_szSymbolic[0] == 0 || CanBeOpened(port.m_szSymbolic, trace)) return &port;
    refused.insert(port.m_uNumber);
  }
  return nullptr;
}

STATUS_E SearchPort(const COM_FILTER_SETTING* filter, COM_PORT_INFO* out, const int* stop,
                    double timeout, const PortSearch& search, Where where = Where::current()) {
  const FuncTrace trace(TraceKind::kDebug, where);
  return WithoutExceptions([&]() -> STATUS_E {
    if (!filter || !out || !DumpParameters(*filter, nullptr, true, stop, timeout)) {
      return InvalidArguments(trace);
    }
    const Stopwatch watch;
    PortList ports = ScanComPorts(search.with_ports_class);
    trace.Print("scan device Number(%zu)", ports.size());
    for (const COM_PORT_INFO& port : ports) {
      trace.Print("Dump the valid COM port!");
      Give(port, out);
      Trace(trace, "COM port:", port);
    }
    while (!HoldsStop(stop)) {
      Pause(100);  // a device is listed a moment before it can be opened
      if (const COM_PORT_INFO* const port = FirstUsable(ports, *filter, search, trace)) {
        Give(*port, out);
        Trace(trace, "New COM port:", *port);
        return S_DONE;
      }
      if (watch.IsOver(timeout, trace)) return S_TIMEOUT;
      ports = ScanComPorts(search.with_ports_class);
    }
    return S_STOP;
  });
}

// --- The ports that are there

// Hands the acceptable ones to `take`, which gives the result.
template <class Take>
STATUS_E CurrentPorts(const COM_FILTER_SETTING* filter, const BURNKIT_GUID* guid,
                      bool interface_mode, bool has_places, const Take& take,
                      Where where = Where::current()) {
  const FuncTrace trace(TraceKind::kDebug, where);
  return WithoutExceptions([&]() -> STATUS_E {
    trace.Print(kRule);
    if (!filter || !has_places ||
        !DumpParameters(*filter, DeviceSet(guid, interface_mode), interface_mode, nullptr, 0.0)) {
      return InvalidArguments(FuncTrace(TraceKind::kError, where));
    }
    const Stopwatch watch;
    trace.Print("Start scan...");
    PortList ports = ScanDevices(guid, interface_mode);
    trace.Print("End scan. Number(%zu)", ports.size());
    trace.Print("Time elapse(%.3f)", watch.Seconds());
    PortList acceptable;
    for (COM_PORT_INFO& port : ports) {
      if (!IsAcceptable(*filter, &port)) continue;
      Trace(trace, "Current valid COM port:", port);
      acceptable.push_back(port);
    }
    const STATUS_E result = take(acceptable);
    if (result == S_DONE) trace.Print(kRule);
    return result;
  });
}

}  // namespace
}  // namespace burnkit

using namespace burnkit;

STATUS_E GetIncrementCOMPortWithFilter(const COM_FILTER_SETTING* filter, COM_PORT_INFO* out,
                                       const BURNKIT_GUID* guid, int interface_mode,
                                       const int* stop, double timeout) {
  const FuncTrace trace;
  return WithoutExceptions([&]() -> STATUS_E {
    trace.Print(kRule);
    if (!filter || !out ||
        !DumpParameters(*filter, DeviceSet(guid, interface_mode), interface_mode, stop, timeout)) {
      return InvalidArguments(FuncTrace(TraceKind::kError));
    }
    trace.Print("Start first scan...");
    PortList known = ScanDevices(guid, interface_mode);
    trace.Print("End first scan. Number(%zu)", known.size());
    const Stopwatch watch;
    while (!HoldsStop(stop)) {
      PortList now = ScanDevices(guid, interface_mode);
      PortList added = DiffPortList(known, now);
      known = std::move(now);
      if (const COM_PORT_INFO* const port = BestOf(added, *filter, trace)) {
        Give(*port, out);
        Trace(trace, "New COM port:", *port);
        return S_DONE;
      }
      Pause(50);
      if (watch.IsOver(timeout, trace)) return S_TIMEOUT;
    }
    trace.Print(kRule);
    return S_STOP;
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
  if (com_number < 1) return InvalidArguments(FuncTrace());
  return SearchPort(filter, out, stop, timeout,
                    {.with_ports_class = MeansOtherDevices(filter), .com_number = com_number});
}

STATUS_E GetCurrentCOMPortNumberWithFilter(const COM_FILTER_SETTING* filter,
                                           const BURNKIT_GUID* guid, int interface_mode,
                                           uint32_t* count) {
  return CurrentPorts(filter, guid, interface_mode, count != nullptr, [&](const PortList& found) {
    *count = static_cast<uint32_t>(found.size());
    return S_DONE;
  });
}

STATUS_E GetCurrentCOMPortInfoWithFilter(const COM_FILTER_SETTING* filter, const BURNKIT_GUID* guid,
                                         int interface_mode, COM_PORT_INFO* ports,
                                         uint32_t* count) {
  return CurrentPorts(filter, guid, interface_mode, ports && count, [&](const PortList& found) {
    FuncTrace().Print("Actual number(%zu)", found.size());
    const uint32_t capacity = std::exchange(*count, static_cast<uint32_t>(found.size()));
    if (found.size() > capacity) {
      FuncTrace(TraceKind::kError).Print("Buffer size is too small!");
      return S_BUF_SIZE_TOO_SMALL;
    }
    std::ranges::copy(found, ports);
    return S_DONE;
  });
}

void GetAllInterfaceInfo(const BURNKIT_GUID* guid, int with_drivers) {
  WithoutExceptions([&] {
    FuncTrace().Print(kRule);
    const Stopwatch watch;
    DumpInterfaceInfo(guid, with_drivers != 0);
    FuncTrace().Print("Time elapse(%.3f)", watch.Seconds());
    FuncTrace().Print(kRule);
    return S_DONE;
  });
}
