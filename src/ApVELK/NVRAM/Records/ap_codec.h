// The codecs of NVRAM records on the application processor's database.
#pragma once

#include "ApVELK/NVRAM/ap_nvram.h"
#include "ModemVELK/NVRAM/Records/codec.h"
#include "sp_velk/nvram_records.h"

inline CodecCall OnAp(int handle, const char* function) { return {handle, function, kApNvram}; }

inline VELK_RESULT GetNVRAMStructureSize(int handle, const char* function, int* len,
                                         const char* struct_name) {
  return GetRecordLength(OnAp(handle, function), struct_name, len, VELK_FAILED);
}
