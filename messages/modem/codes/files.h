// The operation codes of the modem's file system.
#pragma once

#include <cstdint>

#include "messages/traced_as.h"

// In FT_FAT_OPERATION. The message database has it under this name, and a target that brings its
// own may number it otherwise.
enum FT_FAT_OP : std::uint8_t {
  FT_FAT_OP_OPEN = 1,
  FT_FAT_OP_READ = 2,
  FT_FAT_OP_OPEN_AND_READ VELK_TRACED_AS("FT_FAT_OP_OPEN|FT_FAT_OP_READ") = 3,
  FT_FAT_OP_WRITE = 4,
  FT_FAT_OP_OPEN_AND_WRITE VELK_TRACED_AS("FT_FAT_OP_OPEN|FT_FAT_OP_WRITE") = 5,
  FT_FAT_OP_CLOSE = 8,
  FT_FAT_OP_FILESIZE = 9,
  FT_FAT_OP_DELETE = 10,
  FT_FAT_OP_MOVE = 11,
  FT_FAT_OP_FIND_FILE = 12,
  FT_FAT_OP_FIND_FILE_RECURSIVE = 13,
  FT_FAT_OP_FIND_DIR_RECURSIVE = 14,
  FT_FAT_OP_GET_DISK_INFO = 15,
  FT_FAT_OP_RMDIR = 16,
  FT_FAT_OP_GET_DRIVE_TYPE = 17,
  FT_FAT_OP_END VELK_TRACED_AS("N/A") = 18,
};
