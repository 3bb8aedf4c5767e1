// Waiting for the port of a target that is plugged in or starts, and ports that lie on other
// machines.
#include <algorithm>
#include <atomic>
#include <functional>
#include <span>
#include <sstream>
#include <string>
#include <vector>

#include "System/ports.h"
#include "System/system.h"
#include "System/text.h"
#include "System/wait.h"
#include "Utilities/Others/com_port_info.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/velk_handle.h"
#include "velk/modem_link.h"

namespace {

constexpr std::uint32_t kPause = 20;       // ms, between two looks at the ports
constexpr std::uint32_t kRetryPause = 50;  // until a new port can be opened

// Beginnings of hardware ids, separated by blanks; without any, all ports are meant.
class PortFilter {
 public:
  explicit PortFilter(const char* text) {
    std::istringstream words(sys::FoldCase(text != nullptr ? text : ""));
    for (std::string word; words >> word;) ids_.push_back(word);
  }

  bool Accepts(const sys::PortInfo& port) const {
    return ids_.empty() || std::ranges::any_of(port.hardware_ids, [this](const std::string& id) {
             const std::string device = sys::FoldCase(id.substr(id.find('\\') + 1));
             return std::ranges::any_of(ids_,
                                        [&](const auto& id) { return device.starts_with(id); });
           });
  }

 private:
  std::vector<std::string> ids_;
};

std::vector<int> AP_ComPortEnumerateWithFilter(const PortFilter& filter) {
  std::vector<int> numbers;
  for (const sys::PortInfo& port : sys::ListPorts()) {
    if (filter.Accepts(port)) numbers.push_back(port.number);
  }
  return numbers;
}

class PortScan {
 public:
  PortScan(const CVELKFunLogSentry& call, std::uint32_t timeout_ms, int* stop)
      : call_(call), timeout_ms_(timeout_ms), stop_(*stop) {}

  // Until a port is there that wasn't, and can be opened.
  VELK_RESULT Run(const PortFilter& filter, std::uint16_t* found) {
    const HandleTrace& trace = call_.handle()->trace();
    std::vector<int> before = AP_ComPortEnumerateWithFilter(filter);
    trace.Info().Print("%s(): Current Port Number: %zu", call_.function(), before.size());
    int number = 0;
    const VELK_RESULT result = Repeat(kPause, [&] {
      std::vector<int> now = AP_ComPortEnumerateWithFilter(filter);
      const auto is_new = [&](int port) { return !std::ranges::binary_search(before, port); };
      const auto port = std::ranges::find_if(now, is_new);
      if (port != now.end()) number = *port;
      before = std::move(now);
      return number != 0;
    });
    if (result != VELK_SUCCESS) return result;
    trace.Info().Print("%s(): Find a new com port : COM%d !", call_.function(), number);
    *found = static_cast<std::uint16_t>(number);
    int retries = 0;
    return Repeat(kRetryPause, [&] {
      if (IsComPortReallyExist_r(trace, number)) return true;
      trace.Info().Print("Retry %d", retries++);
      return false;
    });
  }

 private:
  VELK_RESULT Repeat(std::uint32_t pause_ms, const std::function<bool()>& succeeds) const {
    const HandleTrace& trace = call_.handle()->trace();
    do {
      if (stop_ == SCAN_STOP) {
        trace.Error().Print("%s(): Stop enumerate USB port(): p_scanstop=SCAN_STOP.",
                            call_.function());
        return VELK_USB_ENUMERATION_STOPPED;
      }
      if (succeeds()) return VELK_SUCCESS;
      sys::Sleep(pause_ms);
    } while (sys::TickCount() - start_ <= timeout_ms_);
    trace.Error().Print(
        "%s(): enumerate usb port timeout! ms_scan_timeout(%u) < ms_total_scan_time(%u)",
        call_.function(), timeout_ms_, sys::TickCount() - start_);
    return VELK_TIMEOUT;
  }

  const CVELKFunLogSentry& call_;
  const std::uint32_t timeout_ms_;
  const std::uint32_t start_ = sys::TickCount();
  const std::atomic_ref<int> stop_;
};

// `hardware_id` becomes that of the port, as far as there is room; all zero when none is found.
VELK_RESULT VELK_InternalGetDynamicUSBComPort(const char* function, int handle,
                                              std::uint32_t timeout_ms, std::uint16_t* com_port,
                                              int* stop, const char* filter = nullptr,
                                              std::span<char> hardware_id = {}) {
  std::ranges::fill(hardware_id, '\0');
  const CVELKFunLogSentry call(handle, function);
  if (com_port == nullptr || stop == nullptr) {
    LibraryTrace(handle).Error().Print("%s(): invalid arguments! com_port(%p) p_scanstop(%p).",
                                       function, com_port, stop);
    return VELK_INVALID_ARGUMENTS;
  }
  std::atomic_ref<int>(*stop).store(0);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  trace.Info().Print("%s(): ms_scan_time_out:%u ...", function, timeout_ms);
  if (filter != nullptr) {
    trace.Info().Print("%s(): Com Port Enumerate with filter: %s", function, filter);
  }
  return call.Run([&] {
    const VELK_RESULT result = PortScan(call, timeout_ms, stop).Run(PortFilter(filter), com_port);
    if (result == VELK_SUCCESS && !hardware_id.empty()) {
      GetHardwareIdOfComPort(*com_port).copy(hardware_id.data(), hardware_id.size() - 1);
      trace.Info().Print("%s(): %s", function, hardware_id.data());
    }
    return result;
  });
}

std::span<char> Buffer(char* data, int size) {
  return data != nullptr && size > 0 ? std::span(data, size) : std::span<char>();
}

// A serial I/O library that the user may install reaches ports over the network.
template <class Function>
Function* FindInCommIoLibrary(const char* caller, const char* name) {
  void* const library = sys::LoadLibrary("QbtCommIODLL.dll");  // never unloaded: it keeps the map
  const auto function = reinterpret_cast<Function*>(sys::FindSymbol(library, name));
  if (function == nullptr) {
    if (library != nullptr) LibraryTrace().Info().Print("QBTComIoInit: Load %s failed", name);
    LibraryTrace().Info().Print("%s: p%s is Null", caller, name);
  }
  return function;
}

}  // namespace

VELK_RESULT VELK_GetDynamicUSBComPort_r(int handle, unsigned ms_scan_time_out, uint16_t* com_port,
                                        int* p_scanstop) {
  return VELK_InternalGetDynamicUSBComPort(__func__, handle, ms_scan_time_out, com_port,
                                           p_scanstop);
}

VELK_RESULT VELK_GetDynamicUSBComPortWithPrefix_r(int handle, unsigned ms_scan_time_out,
                                                  uint16_t* com_port, int* p_scanstop,
                                                  const char* /*prefix*/) {
  return VELK_InternalGetDynamicUSBComPort(__func__, handle, ms_scan_time_out, com_port,
                                           p_scanstop);
}

VELK_RESULT VELK_GetDynamicUSBComPortEx_r(int handle, unsigned ms_scan_time_out, uint16_t* com_port,
                                          int* p_scanstop, char* hw_id, int hw_id_size) {
  return VELK_InternalGetDynamicUSBComPort(__func__, handle, ms_scan_time_out, com_port, p_scanstop,
                                           nullptr, Buffer(hw_id, hw_id_size));
}

VELK_RESULT VELK_GetDynamicUSBComPortExWithFilter_r(int handle, unsigned ms_scan_time_out,
                                                    uint16_t* com_port, int* p_scanstop,
                                                    char* hw_id, int hw_id_size,
                                                    const char* filter) {
  return VELK_InternalGetDynamicUSBComPort(__func__, handle, ms_scan_time_out, com_port, p_scanstop,
                                           filter, Buffer(hw_id, hw_id_size));
}

VELK_RESULT VELK_SetIpComPortMap(int com_port, const char* address, int number) {
  using Function = void(int, const char*, int);
  const auto set = FindInCommIoLibrary<Function>(__func__, "QbtCommIOAddModifyPortIpMap");
  if (set != nullptr) set(com_port, address, number);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_ClearIpComPortMap(void) {
  const auto clear = FindInCommIoLibrary<void()>(__func__, "QbtCommIOClearPortIpMap");
  if (clear != nullptr) clear();
  return VELK_SUCCESS;
}
