// The GPS commands that aren't exported.
#pragma once

#include "velk/types.h"

VELK_RESULT SP_VELK_GPS_Stop(unsigned ms_timeout);
VELK_RESULT SP_VELK_GPS_Stop_r(int handle, unsigned ms_timeout);
