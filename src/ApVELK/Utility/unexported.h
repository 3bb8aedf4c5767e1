// What the library knows and doesn't export.
#pragma once

#include "VelkHandle/handle_table.h"
#include "messages/ap/unexported.h"
#include "sp_velk/utility.h"

VELK_RESULT SP_VELK_SetLEDLightLevel_r(int handle, unsigned ms_timeout,
                                       const WM_KEYPAD_BK_REQ* req);
inline VELK_RESULT SP_VELK_SetLEDLightLevel(unsigned ms_timeout, const WM_KEYPAD_BK_REQ* req) {
  return SP_VELK_SetLEDLightLevel_r(g_DefaultHandle, ms_timeout, req);
}
VELK_RESULT SP_VELK_SetLEDLightLevelforQX2610_r(int handle, unsigned ms_timeout,
                                                const WM_NLED_REQ* req);
inline VELK_RESULT SP_VELK_SetLEDLightLevelforQX2610(unsigned ms_timeout, const WM_NLED_REQ* req) {
  return SP_VELK_SetLEDLightLevelforQX2610_r(g_DefaultHandle, ms_timeout, req);
}
// `cnf` must be given, and isn't written.
VELK_RESULT SP_VELK_GetExternalSDCardPath_r(int handle, unsigned ms_timeout, void* cnf);
inline VELK_RESULT SP_VELK_GetExternalSDCardPath(unsigned ms_timeout, void* cnf) {
  return SP_VELK_GetExternalSDCardPath_r(g_DefaultHandle, ms_timeout, cnf);
}
