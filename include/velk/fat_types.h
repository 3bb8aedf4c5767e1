// What the narrow and the wide functions of the modem's file system share.
#ifndef VELK_FAT_TYPES_H
#define VELK_FAT_TYPES_H

#include "velk/types.h"

typedef enum FAT_OPEN_MODE VELK_ENUM {
  FAT_OPEN_READ = 0,   // and any value but the next
  FAT_OPEN_WRITE = 1,  // empties the file
} FAT_OPEN_MODE;

typedef enum FAT_FIND_MODE VELK_ENUM {
  FAT_FIND_FILE = 0,            // what matches in the folder itself
  FAT_FIND_FILE_RECURSIVE = 1,  // files, also in the folders below it
  FAT_FIND_DIR_RECURSIVE = 2,   // folders; so does any other value
} FAT_FIND_MODE;

typedef enum FAT_TYPE VELK_ENUM { FAT12 = 0, FAT16 = 1, FAT32 = 2 } FAT_TYPE;

// What the functions for a drive's type store.
enum { FAT_DRIVE_UNKNOWN = 0, FAT_DRIVE_NOR = 1, FAT_DRIVE_NAND = 2, FAT_DRIVE_REMOVABLE = 3 };

typedef struct FAT_DiskInfo_T {
  FAT_TYPE Type;
  uint32_t SectorsPerCluster;  // a sector has 512 bytes
  uint32_t TotalSize;          // in bytes, as the next
  uint32_t FreeSpace;
} FAT_DiskInfo_T;

// For drives from 4 GiB on: the upper and the lower 32 bits of each number of bytes.
typedef struct FAT_DiskInfo_EX_T {
  FAT_TYPE Type;
  uint32_t SectorsPerCluster;
  uint32_t TotalSize_high;
  uint32_t FreeSpace_high;
  uint32_t TotalSize_low;
  uint32_t FreeSpace_low;
} FAT_DiskInfo_EX_T;

// Called on the thread of the transfer, at most once for each 3,840 bytes. It may use the target's
// files itself. What it returns has no effect.
typedef int (*FatProgressCallback)(unsigned char percent, int bytes_done, int bytes_total,
                                   short token, void* user);

#endif
