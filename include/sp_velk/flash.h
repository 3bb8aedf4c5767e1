// Some functions of the flash-download API under names of this one. They take and give what their
// namesakes do.
//
// The first _r form that a thread calls binds it to that handle, until SP_VELK_Deinit_r of the
// handle: what the flash-download API logs on this thread goes into the handle's log. The lines of
// other threads go to handle 0; while no thread is bound, to the handle of the last SP_VELK_Init_r.
// The forms without a handle bind nothing, nor does -1.
#ifndef SP_VELK_FLASH_H
#define SP_VELK_FLASH_H

#include "burnkit/boot_mode.h"
#include "burnkit/handles.h"
#include "burnkit/ports.h"
#include "sp_velk/ports.h"
#include "velk/plain_forms.h"

// The authentication file and the certificate of a secured phone (burnkit/handles.h).
VELK_API STATUS_E SP_AUTH_Create(AUTH_HANDLE** auth) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_AUTH_Create_r(int handle, AUTH_HANDLE** auth);
VELK_API STATUS_E SP_AUTH_Destroy(AUTH_HANDLE** auth) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_AUTH_Destroy_r(int handle, AUTH_HANDLE** auth);
VELK_API STATUS_E SP_AUTH_Load(AUTH_HANDLE* auth, const char* path) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_AUTH_Load_r(int handle, AUTH_HANDLE* auth, const char* path);
VELK_API STATUS_E SP_AUTH_Unload(AUTH_HANDLE* auth) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_AUTH_Unload_r(int handle, AUTH_HANDLE* auth);
VELK_API STATUS_E SP_AUTH_IsReady(AUTH_HANDLE* auth, AUTH_INFO* info, uint8_t check_if_updated)
    VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_AUTH_IsReady_r(int handle, AUTH_HANDLE* auth, AUTH_INFO* info,
                                    uint8_t check_if_updated);
VELK_API STATUS_E SP_SCERT_Create(SCERT_HANDLE** scert) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_SCERT_Create_r(int handle, SCERT_HANDLE** scert);
VELK_API STATUS_E SP_SCERT_Destroy(SCERT_HANDLE** scert) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_SCERT_Destroy_r(int handle, SCERT_HANDLE** scert);
VELK_API STATUS_E SP_SCERT_Load(SCERT_HANDLE* scert, const char* path) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_SCERT_Load_r(int handle, SCERT_HANDLE* scert, const char* path);
VELK_API STATUS_E SP_SCERT_Unload(SCERT_HANDLE* scert) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_SCERT_Unload_r(int handle, SCERT_HANDLE* scert);
VELK_API STATUS_E SP_SCERT_IsReady(SCERT_HANDLE* scert, SCERT_INFO* info, uint8_t check_if_updated)
    VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_SCERT_IsReady_r(int handle, SCERT_HANDLE* scert, SCERT_INFO* info,
                                     uint8_t check_if_updated);

// Booting a phone into test mode (burnkit/boot_mode.h).
VELK_API STATUS_E SP_BootROM_BootMode(const BOOT_ARG* arg) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_BootROM_BootMode_r(int handle, const BOOT_ARG* arg);
VELK_API STATUS_E SP_Preloader_BootMode(const BOOT_ARG* arg) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_Preloader_BootMode_r(int handle, const BOOT_ARG* arg);

// Finding its port (burnkit/ports.h).
VELK_API STATUS_E SP_GetIncrementCOMPortWithFilter(const COM_FILTER_SETTING* filter,
                                                   COM_PORT_INFO* out, const BURNKIT_GUID* guid,
                                                   int interface_mode, const int* stop,
                                                   double timeout) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_GetIncrementCOMPortWithFilter_r(int handle, const COM_FILTER_SETTING* filter,
                                                     COM_PORT_INFO* out, const BURNKIT_GUID* guid,
                                                     int interface_mode, const int* stop,
                                                     double timeout);
VELK_API STATUS_E SP_GetUSBCOMPortWithFilter(const COM_FILTER_SETTING* filter, COM_PORT_INFO* out,
                                             int usb_only, const int* stop, double timeout)
    VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_GetUSBCOMPortWithFilter_r(int handle, const COM_FILTER_SETTING* filter,
                                               COM_PORT_INFO* out, int usb_only, const int* stop,
                                               double timeout);
VELK_API STATUS_E SP_GetCurrentCOMPortNumberWithFilter(const COM_FILTER_SETTING* filter,
                                                       const BURNKIT_GUID* guid, int interface_mode,
                                                       uint32_t* count) VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_GetCurrentCOMPortNumberWithFilter_r(int handle,
                                                         const COM_FILTER_SETTING* filter,
                                                         const BURNKIT_GUID* guid,
                                                         int interface_mode, uint32_t* count);
VELK_API STATUS_E SP_GetCurrentCOMPortInfoWithFilter(const COM_FILTER_SETTING* filter,
                                                     const BURNKIT_GUID* guid, int interface_mode,
                                                     COM_PORT_INFO* ports, uint32_t* count)
    VELK_ON_HANDLE(-1);
VELK_API STATUS_E SP_GetCurrentCOMPortInfoWithFilter_r(int handle, const COM_FILTER_SETTING* filter,
                                                       const BURNKIT_GUID* guid, int interface_mode,
                                                       COM_PORT_INFO* ports, uint32_t* count);
VELK_API void SP_GetAllInterfaceInfo(const BURNKIT_GUID* guid, int with_drivers) VELK_ON_HANDLE(-1);
VELK_API void SP_GetAllInterfaceInfo_r(int handle, const BURNKIT_GUID* guid, int with_drivers);

// As SP_VELK_ComPortEnumerate.
VELK_API COM_ENUM_RESULT SP_ComPortEnumerate(uint16_t* ports, uint16_t* count) VELK_ON_HANDLE(-1);
VELK_API COM_ENUM_RESULT SP_ComPortEnumerate_r(int handle, uint16_t* ports, uint16_t* count);

// These do nothing, and give 0. The log is switched in sp_velk/log.h.
VELK_API int SP_Brom_DebugOn(void);
VELK_API int SP_Brom_DebugOff(void);
VELK_API int SP_Brom_DebugClear(void);
VELK_API int SP_Brom_Debug_SetLogFilename(const char* name);
VELK_API int SP_Brom_Debug_SetLogPrefix(const char* prefix);

#endif
