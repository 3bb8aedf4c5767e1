// The modem's non-volatile memory, and the database that describes it.
#ifndef VELK_NVRAM_H
#define VELK_NVRAM_H

#include "velk/types.h"

// Writes a file that the loaded database holds under a name. VELK_NVRAM_DB_NOT_LOADED without a
// database, VELK_INTERNAL_DB_ERROR when it has no such file or that can't be written.
VELK_API VELK_RESULT VELK_NVRAM_GetFilebyEnum_r(int handle, const char* file_path,
                                                const char* name);
VELK_API VELK_RESULT VELK_NVRAM_GetFilebyEnum_rW(int handle, const wchar_t* file_path,
                                                 const char* name);

#endif
