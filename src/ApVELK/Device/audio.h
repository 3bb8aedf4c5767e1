// The audio command that isn't exported.
#pragma once

#include "VelkHandle/handle_table.h"
#include "velk/types.h"

// VELK_SUCCESS when the registers of the audio front end can be reached.
VELK_RESULT SP_VELK_Audio_GetSupportAfeRegAccess_r(int handle, unsigned ms_timeout);
inline VELK_RESULT SP_VELK_Audio_GetSupportAfeRegAccess(unsigned ms_timeout) {
  return SP_VELK_Audio_GetSupportAfeRegAccess_r(g_DefaultHandle, ms_timeout);
}
