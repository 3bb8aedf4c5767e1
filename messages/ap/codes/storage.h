// The operation codes of storage and files.
#pragma once

#include <cstdint>

namespace ap {

// In FT_EMMC_REQ.
enum ApEmmcOperation : std::uint32_t {
  FT_EMMC_OP_CLEAR = 0,
  FT_EMMC_OP_FORMAT_TCARD = 1,
  FT_EMMC_OP_CLEAR_WITHOUT_TCARD = 2,
  FT_EMMC_OP_UNMOUNT = 3,
  FT_EMMC_END = 4,
};

// In FT_CRYPTFS_REQ.
enum ApCryptfsOperation : std::uint32_t {
  FT_CRYPTFS_OP_QUERYSUPPORT = 0,
  FT_CRYPTFS_OP_VERITIFY = 1,
  FT_CRYPTFS_OP_SET_CFG = 2,
  FT_CRYPTFS_OP_GET_CFG = 3,
  FT_CRYPTFS_END = 4,
};

// In FT_FILE_OPERATION_REQ.
enum ApFileOperationOperation : std::uint32_t {
  FT_FILE_OP_PARSE = 0,
  FT_FILE_OP_GETFILEINFO = 1,
  FT_FILE_OP_SENDFILE = 2,
  FT_FILE_OP_RECEIVEFILE = 3,
  FT_FILE_OP_END = 4,
};

// In FT_APDB_REQ.
enum ApDatabaseOperation : std::uint32_t {
  FT_APDB_OP_QUERYPATH = 0,
  FT_APDB_OP_END = 1,
};

}  // namespace ap
