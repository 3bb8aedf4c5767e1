// The functions of the flash-download API that this one has too.
#include "sp_velk/flash.h"

#include "ApVELK/Platform/brom_log.h"

namespace {

constexpr int kNoHandle = -1;  // that of the plain forms

template <class Function, class... Arguments>
auto Forward(int handle, Function function, Arguments... arguments) {
  if (handle != kNoHandle) ThreadHandleMap::Instance().Register(handle);
  return function(arguments...);
}

}  // namespace

STATUS_E SP_AUTH_Create_r(int handle, AUTH_HANDLE** auth) {
  return Forward(handle, AUTH_Create, auth);
}

STATUS_E SP_AUTH_Destroy_r(int handle, AUTH_HANDLE** auth) {
  return Forward(handle, AUTH_Destroy, auth);
}

STATUS_E SP_AUTH_Load_r(int handle, AUTH_HANDLE* auth, const char* path) {
  return Forward(handle, AUTH_Load, auth, path);
}

STATUS_E SP_AUTH_Unload_r(int handle, AUTH_HANDLE* auth) {
  return Forward(handle, AUTH_Unload, auth);
}

STATUS_E SP_AUTH_IsReady_r(int handle, AUTH_HANDLE* auth, AUTH_INFO* info,
                           uint8_t check_if_updated) {
  return Forward(handle, AUTH_IsReady, auth, info, check_if_updated);
}

STATUS_E SP_SCERT_Create_r(int handle, SCERT_HANDLE** scert) {
  return Forward(handle, SCERT_Create, scert);
}

STATUS_E SP_SCERT_Destroy_r(int handle, SCERT_HANDLE** scert) {
  return Forward(handle, SCERT_Destroy, scert);
}

STATUS_E SP_SCERT_Load_r(int handle, SCERT_HANDLE* scert, const char* path) {
  return Forward(handle, SCERT_Load, scert, path);
}

STATUS_E SP_SCERT_Unload_r(int handle, SCERT_HANDLE* scert) {
  return Forward(handle, SCERT_Unload, scert);
}

STATUS_E SP_SCERT_IsReady_r(int handle, SCERT_HANDLE* scert, SCERT_INFO* info,
                            uint8_t check_if_updated) {
  return Forward(handle, SCERT_IsReady, scert, info, check_if_updated);
}

STATUS_E SP_BootROM_BootMode_r(int handle, const BOOT_ARG* arg) {
  return Forward(handle, BootROM_BootMode, arg);
}

STATUS_E SP_Preloader_BootMode_r(int handle, const BOOT_ARG* arg) {
  return Forward(handle, Preloader_BootMode, arg);
}

STATUS_E SP_GetIncrementCOMPortWithFilter_r(int handle, const COM_FILTER_SETTING* filter,
                                            COM_PORT_INFO* out, const BURNKIT_GUID* guid,
                                            int interface_mode, const int* stop, double timeout) {
  return Forward(handle, GetIncrementCOMPortWithFilter, filter, out, guid, interface_mode, stop,
                 timeout);
}

STATUS_E SP_GetUSBCOMPortWithFilter_r(int handle, const COM_FILTER_SETTING* filter,
                                      COM_PORT_INFO* out, int usb_only, const int* stop,
                                      double timeout) {
  return Forward(handle, GetUSBCOMPortWithFilter, filter, out, usb_only, stop, timeout);
}

STATUS_E SP_GetCurrentCOMPortNumberWithFilter_r(int handle, const COM_FILTER_SETTING* filter,
                                                const BURNKIT_GUID* guid, int interface_mode,
                                                uint32_t* count) {
  return Forward(handle, GetCurrentCOMPortNumberWithFilter, filter, guid, interface_mode, count);
}

STATUS_E SP_GetCurrentCOMPortInfoWithFilter_r(int handle, const COM_FILTER_SETTING* filter,
                                              const BURNKIT_GUID* guid, int interface_mode,
                                              COM_PORT_INFO* ports, uint32_t* count) {
  return Forward(handle, GetCurrentCOMPortInfoWithFilter, filter, guid, interface_mode, ports,
                 count);
}

void SP_GetAllInterfaceInfo_r(int handle, const BURNKIT_GUID* guid, int with_drivers) {
  Forward(handle, GetAllInterfaceInfo, guid, with_drivers);
}

COM_ENUM_RESULT SP_ComPortEnumerate_r(int handle, uint16_t* ports, uint16_t* count) {
  return Forward(handle, SP_VELK_ComPortEnumerate, ports, count);
}

int SP_Brom_DebugOn() { return 0; }
int SP_Brom_DebugOff() { return 0; }
int SP_Brom_DebugClear() { return 0; }
int SP_Brom_Debug_SetLogFilename(const char* /*name*/) { return 0; }
int SP_Brom_Debug_SetLogPrefix(const char* /*prefix*/) { return 0; }
