// What the utility commands have in common, and those of them that aren't exported.
#pragma once

#include "ApVELK/workflow.h"
#include "VelkHandle/handle_table.h"
#include "messages/ap/codes/system.h"
#include "messages/modem/codes/utility.h"
#include "sp_velk/utility.h"

constexpr Message ApUtilityCommand(std::uint32_t operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_UTILITY_COMMAND_REQ, ap_id::FT_UTILITY_COMMAND_CNF, operation, leaf);
}

// For ExpectSet, where the phone's driver has a word of its own.
inline constexpr char kDriverFailed[] = "the driver's result is 0!";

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
