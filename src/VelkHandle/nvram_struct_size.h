// The size of a record as the modem in operation stores it.
#pragma once

#include "VelkHandle/velk_handle.h"

// VELK_INTERNAL_DB_ERROR, with the size as it was, when there is no NVRAM database or no such
// struct in it. `caller` is for the trace.
VELK_RESULT GetStructSizeByNvramDb(const VELK_HANDLE& handle, const char* name, int* size,
                                   const char* caller);
