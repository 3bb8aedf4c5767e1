// The runtime-switchable configurations of a build: its rsc.xml lists them, and names the place on
// the target that tells which one holds. Burnkit_GetLastErrorMessage says what is wrong with a
// file.
#ifndef BURNKIT_RSC_H
#define BURNKIT_RSC_H

#include <assert.h>

#include "burnkit/status.h"

typedef struct RSC_ITEM {
  uint32_t index;
  char pr_name[60];  // the project; a name of 60 characters has no NUL
  char op_name[32];  // the operator
} RSC_ITEM;
static_assert(sizeof(RSC_ITEM) == 96, "part of the binary interface");

VELK_API STATUS_E Burnkit_GetRSCCnt(const char* rsc_file_path, uint32_t* p_count);
// `count` is exactly the file's.
VELK_API STATUS_E Burnkit_GetRSCInfo(const char* rsc_file_path, RSC_ITEM* p_items, uint32_t count);

// Writes the item, in 256 bytes, as Burnkit_WriteFlashMemory does: on a NAND the rest of their
// block becomes 0xFF. It goes to the storage whose partition table names the file's partition at
// that moment, an SD card only when the connection is for one or nothing else was found.
// S_DL_READ_PT_FAIL for a target without a partition table, S_ROM_INFO_NOT_FOUND when that lacks
// the partition, S_DL_RSC_FILE_INVALID when the place isn't inside it, and S_DA_DEVICE_NOT_FOUND
// when the agent has found no storage.
VELK_API STATUS_E Burnkit_SetRSCInfo(BURNKIT_API_HANDLE* ft_handle, const char* rsc_file_path,
                                     const RSC_ITEM* p_item);

#endif
