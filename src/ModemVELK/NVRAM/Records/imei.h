// The IMEI's check digit and its record, on both processors.
#pragma once

#include "ModemVELK/NVRAM/Records/codec.h"
#include "velk/imei.h"

inline constexpr char kImeiStruct[] = "nvram_ef_imei_imeisv_struct";

// Of the first 14 digits; VELK_INVALID_ARGUMENTS unless there are so many, and 15 characters at
// most. It needs no database.
VELK_RESULT CalculateImeiCheckDigit(const CodecCall& call, const char* imei, unsigned short* digit);

// With `check`, 14 digits get their check digit, and a 15th character must be that.
VELK_RESULT ComposeImei(const CodecCall& call, const IMEISV_struct_T* imeisv, char* buf,
                        int buf_len, bool check);
VELK_RESULT DecomposeImei(const CodecCall& call, IMEISV_struct_T* imeisv, const char* buf,
                          int buf_len);
