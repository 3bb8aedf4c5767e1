// The phone's files, and the backup of its NVRAM. The bytes of a block follow its message.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/files.h"

namespace ap {

// The bits of a block's stage. The second stays once it is set: 5 alone, or else 3, 2, ..., 6.
inline constexpr uint8_t kFirstBlock = 1, kMoreBlocks = 2, kLastBlock = 4;

struct FILE_STREAM_BLOCK {
  uint32_t file_size;
  uint8_t stage;
};

struct FILE_OPERATION_SENDFILE_REQ {
  char dest_file_name[256];
  FILE_STREAM_BLOCK stream_block;
};

struct FILE_OPERATION_SENDFILE_CNF {
  uint32_t send_result;
};

struct FILE_OPERATION_RECEIVEFILE_REQ {
  char source_file_name[256];
};

struct FILE_OPERATION_RECEIVEFILE_CNF {
  FILE_STREAM_BLOCK stream_block;
  uint32_t receive_result;
};

struct FT_FILE_OPERATION_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    FILE_OPERATION_PARSE_REQ parse_req;
    FILE_OPERATION_GETFILEINFO_REQ getfileinfo_req;
    FILE_OPERATION_SENDFILE_REQ sendfile_req;
    FILE_OPERATION_RECEIVEFILE_REQ receivefile_req;
  } cmd;
};

struct FT_FILE_OPERATION_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    FILE_OPERATION_PARSE_CNF parse_cnf;
    FILE_OPERATION_GETFILEINFO_CNF getfileinfo_cnf;
    FILE_OPERATION_SENDFILE_CNF sendfile_cnf;
    FILE_OPERATION_RECEIVEFILE_CNF receivefile_cnf;
  } result;
};

inline constexpr uint8_t kMapFileId = 0, kDataFileId = 1;

struct FT_STREAM_BLOCK {
  uint32_t file_size;  // in the last block
  uint8_t file_ID;
  uint8_t stage;
};

struct FT_NVRAM_BACKUP_REQ {
  AP_FT_H header;
  char buffer[1024];
  int32_t count;
  int32_t mode;
};

struct FT_NVRAM_BACKUP_CNF {
  AP_FT_H header;
  FT_STREAM_BLOCK block;
  uint8_t status;
};

struct FT_NVRAM_RESTORE_REQ {
  AP_FT_H header;
  FT_STREAM_BLOCK block;
};

struct FT_NVRAM_RESTORE_CNF {
  AP_FT_H header;
  int32_t status;
};

}  // namespace ap
