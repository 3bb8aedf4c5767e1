// What the library knows and doesn't export.
#pragma once

#include "velk/types.h"

VELK_RESULT SP_VELK_GPS_Stop(unsigned ms_timeout);
VELK_RESULT SP_VELK_GPS_Stop_r(int handle, unsigned ms_timeout);
