// The modem's file system: one message is request and answer. Paths follow a request in UTF-16,
// each with a terminator. The bytes of a file follow a request to write and the answer to a read.
#pragma once

#include "messages/modem/codes/files.h"
#include "messages/modem/link.h"

namespace modem {

struct FT_FAT_OPERATION {
  FT_H header;
  FT_FAT_OP fat_op;
  int32_t fs_handle;
  int32_t offset;      // of the piece; the answer to FT_FAT_OP_FILESIZE has the size here
  uint8_t last_frame;  // in the last answer of a read or a find
  int32_t status;      // 0 when the target did it, else negative
};
static_assert(offsetof(FT_FAT_OPERATION, fs_handle) == 12);
static_assert(offsetof(FT_FAT_OPERATION, last_frame) == 20 && sizeof(FT_FAT_OPERATION) == 28);

// Follows the answer to FT_FAT_OP_GET_DISK_INFO.
struct FT_FAT_DiskInfo_T {
  uint32_t Type;  // 12, 16 or 32
  uint32_t SectorsPerCluster;
  uint32_t TotalClusters;
  uint32_t FreeClusters;
};

}  // namespace modem
