// The partitions that a connected target has, and those that a layout would give it.
#ifndef BURNKIT_PARTITIONS_H
#define BURNKIT_PARTITIONS_H

#include "burnkit/files.h"

// The target's table, of 128 records at most. A connection reads it once, and from then on answers
// with what it has read or written last. Where there are two storages, it is the table of the one
// that the last download wrote to, and before a download of the one that the connection was made
// for. S_DL_READ_PT_FAIL, and a count of 0, also for a target that has none. A GPT lists only the
// user area, and not the tables themselves.
VELK_API STATUS_E Burnkit_ReadPartitionCount(BURNKIT_API_HANDLE* ft_handle, uint32_t* count);
// As many as there is room for; `infos` may be null.
VELK_API STATUS_E Burnkit_ReadPartitionInfo(BURNKIT_API_HANDLE* ft_handle, PART_INFO* infos,
                                            uint32_t capacity);

// The functions below fit the layout to the target: its last partition takes what its reserved ones
// leave. The layout's ROM_INFO tells these sizes from then on, unless another call is using it; no
// download goes by them. S_NOT_ENOUGH_STORAGE_SPACE for a layout that is too large.

// The partitions of the table that a download would write. No function takes their `index`.
VELK_API STATUS_E Burnkit_RomGetCount(BURNKIT_API_HANDLE* ft_handle, DL_HANDLE* dl_handle,
                                      uint32_t* count, uint32_t reserved);
// The first `count` of them. S_DL_LOAD_REGION_NOT_FOUND when there are fewer.
VELK_API STATUS_E Burnkit_RomGetInfoAll(BURNKIT_API_HANDLE* ft_handle, DL_HANDLE* dl_handle,
                                        ROM_INFO* infos, uint32_t count, uint32_t reserved);
// The bytes of the reserved partitions, on NAND with the two blocks of the table.
VELK_API STATUS_E Burnkit_GetReservedRomSize(BURNKIT_API_HANDLE* ft_handle, DL_HANDLE* dl_handle,
                                             uint64_t* p_rsv_size);

#endif
