// The lists of ports, and the searches for one that turns up.
#include <algorithm>
#include <cstring>

#include "ApVELK/Platform/unexported.h"
#include "ModemVELK/Platform/port_scan.h"
#include "Utilities/Others/com_port_info.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/handle_table.h"

namespace {

bool HasRoom(const std::uint16_t* ports, const std::uint16_t* count) {
  return ports != nullptr && count != nullptr && *count != 0;
}

COM_ENUM_RESULT HandOut(const std::vector<int>& found, std::uint16_t* ports, std::uint16_t* count) {
  const std::uint16_t capacity = std::exchange(*count, static_cast<std::uint16_t>(found.size()));
  if (found.size() > capacity) return COM_ENUM_TOO_SMALL;
  std::fill(std::ranges::copy(found, ports).out, ports + capacity, 0);
  return COM_ENUM_DONE;
}

PortFilter filterComPort(const COM_USB_Valid_ID* filter) {
  constexpr std::size_t kLongestId = 511;
  if (filter == nullptr || filter->count == 0) return PortFilter();
  const auto is_valid = [](const char* id) {
    return id != nullptr && *id != '\0' && std::strlen(id) <= kLongestId;
  };
  if (filter->ids != nullptr && std::all_of(filter->ids, filter->ids + filter->count, is_valid)) {
    return PortFilter(std::span(filter->ids, filter->count));
  }
  LibraryTrace().Error().Print(
      "[AP_VELK] %s(): Arguments COM_USB_Valid_ID id string is NULL or length incorrect", __func__);
  return PortFilter();
}

bool CheckPortPointer(const HandleTrace& trace, const char* function, const std::uint16_t* port) {
  if (port == nullptr) {
    trace.Error().Print("%s(): invalid arguments! , com_port(%p).", function, port);
  }
  return port != nullptr;
}

}  // namespace

COM_ENUM_RESULT SP_VELK_ComPortEnumerate(uint16_t* ports, uint16_t* count) {
  return HasRoom(ports, count) ? HandOut(PortFilter().List(), ports, count)
                               : COM_ENUM_BAD_ARGUMENTS;
}

COM_ENUM_RESULT AP_ComPortEnumerateFromRegistry(std::uint16_t* ports, std::uint16_t* count) {
  const COM_ENUM_RESULT result = SP_VELK_ComPortEnumerate(ports, count);
  return result == COM_ENUM_DONE && *count == 0 ? COM_ENUM_NO_PORT : result;
}

COM_ENUM_RESULT AP_ComPortEnumerateWithFilter(std::uint16_t* ports, std::uint16_t* count,
                                              const COM_USB_Valid_ID* filter) {
  if (!HasRoom(ports, count)) return COM_ENUM_BAD_ARGUMENTS;
  if (sys::ListPorts().empty()) return COM_ENUM_NO_PORT;
  return HandOut(filterComPort(filter).List(), ports, count);
}

bool AP_GetComPortsHardwareId(int port, char* hardware_id, int size) {
  const std::span<char> buffer = ClearedBuffer(hardware_id, size);
  const std::string id = GetHardwareIdOfComPort(port);
  if (!buffer.empty()) id.copy(buffer.data(), buffer.size() - 1);
  return !id.empty();
}

VELK_RESULT SP_VELK_GetDynamicUSBComPort_r(int handle, unsigned ms_scan_time_out,
                                           uint16_t* com_port, int* scanstop) {
  return SP_VELK_GetDynamicUSBComPortEx_r(handle, ms_scan_time_out, com_port, scanstop, nullptr, 0);
}

// The handle only lends its log, so nobody need occupy it.
VELK_RESULT SP_VELK_GetDynamicUSBComPortEx_r(int handle, unsigned ms_scan_time_out,
                                             uint16_t* com_port, int* scanstop, char* hw_id,
                                             int hw_id_size) {
  constexpr char kName[] = "VELK_GetDynamicUSBComPort_r";
  const std::span<char> hardware_id = ClearedBuffer(hw_id, hw_id_size);
  if (handle < 0 || handle >= MHA::kHandles) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = MHA::Instance().GetHandle(handle).trace();
  ClearStopWord(scanstop);
  if (!CheckPortPointer(trace, kName, com_port)) return VELK_INVALID_ARGUMENTS;
  return PortScan(trace, kName, ms_scan_time_out, scanstop)
      .Run({.no_port = VELK_FAILED, .opens_port = false}, PortFilter(), com_port, hardware_id);
}

VELK_RESULT SP_VELK_GetDynamicUSBComPortExWithFilter_r(int handle, unsigned ms_scan_time_out,
                                                       uint16_t* com_port, int* scanstop,
                                                       char* hw_id, int hw_id_size,
                                                       const char* filter) {
  const std::span<char> hardware_id = ClearedBuffer(hw_id, hw_id_size);
  const CVELKFunLogSentry call(handle, __func__);
  if (!CheckPortPointer(LibraryTrace(handle), __func__, com_port)) return VELK_INVALID_ARGUMENTS;
  ClearStopWord(scanstop);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (filter != nullptr) {
    trace.Info().Print("[AP_VELK] %s(): Com Port Enumerate with filter: %s", __func__, filter);
  }
  return call.Run([&] {
    return PortScan(trace, call.function(), ms_scan_time_out, scanstop)
        .Run({.never_opens = VELK_FAILED}, PortFilter(filter), com_port, hardware_id);
  });
}
