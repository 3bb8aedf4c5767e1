// What the modem and the application-processor API share about non-volatile memory (NVRAM).
#ifndef VELK_NVRAM_TYPES_H
#define VELK_NVRAM_TYPES_H

#include "velk/types.h"

// What a reset sets back. 0 to 2 mean what the target makes of them. Beware: any other number is
// taken for NVRAM_RESET_FACTORY, with no more than a warning in the trace.
typedef enum NVRAM_RESET_CATEGORY VELK_ENUM {
  NVRAM_RESET_ONE_LID = 3,
  NVRAM_RESET_FACTORY = 4,
} NVRAM_RESET_CATEGORY;

// A logical id in a software change.
typedef struct LID_Info {
  uint32_t old_ver;   // 65535 when the old software lacks it, or isn't known
  uint32_t new_ver;   // 65535 when the new software lacks it
  char lid_name[64];  // cut to 63 characters
} LID_Info;

typedef enum LID_STATUS VELK_ENUM {
  LID_SAME = 0,
  LID_REPLACED_WITH_DEFAULT = 1,  // by the software change
} LID_STATUS;

// The room for NVRAM in the target's file system, in bytes.
typedef struct NVRAM_GetDiskInfo_Cnf {
  uint32_t diskfilesize;  // of its present files
  uint32_t freespace;
  uint32_t overhead;                   // of the file system
  int32_t new_nvram_size VELK_UNUSED;  // as the last comparison of databases worked it out
  uint8_t status;  // 0 when that fits, 2 when it doesn't; else the target's refusal
} NVRAM_GetDiskInfo_Cnf;
typedef void (*VELK_NVRAM_DiskInfoCallback)(const NVRAM_GetDiskInfo_Cnf* cnf, int16_t token,
                                            void* usrData);

#endif
