// Waiting for the port of a target that is plugged in or starts, and ports that lie on other
// machines.
#include <span>

#include "ModemVELK/Platform/port_scan.h"
#include "System/system.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/velk_handle.h"
#include "velk/modem_link.h"

namespace {

VELK_RESULT VELK_InternalGetDynamicUSBComPort(const char* function, int handle,
                                              std::uint32_t timeout_ms, std::uint16_t* com_port,
                                              int* stop, const char* filter = nullptr,
                                              std::span<char> hardware_id = {}) {
  const CVELKFunLogSentry call(handle, function);
  if (com_port == nullptr || stop == nullptr) {
    LibraryTrace(handle).Error().Print("%s(): invalid arguments! com_port(%p) p_scanstop(%p).",
                                       function, com_port, stop);
    return VELK_INVALID_ARGUMENTS;
  }
  ClearStopWord(stop);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (filter != nullptr) {
    trace.Info().Print("%s(): Com Port Enumerate with filter: %s", function, filter);
  }
  return call.Run([&] {
    return PortScan(trace, function, timeout_ms, stop)
        .Run({}, PortFilter(filter), com_port, hardware_id);
  });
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
                                           nullptr, ClearedBuffer(hw_id, hw_id_size));
}

VELK_RESULT VELK_GetDynamicUSBComPortExWithFilter_r(int handle, unsigned ms_scan_time_out,
                                                    uint16_t* com_port, int* p_scanstop,
                                                    char* hw_id, int hw_id_size,
                                                    const char* filter) {
  return VELK_InternalGetDynamicUSBComPort(__func__, handle, ms_scan_time_out, com_port, p_scanstop,
                                           filter, ClearedBuffer(hw_id, hw_id_size));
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
