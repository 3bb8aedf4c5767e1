// Records of the modem's non-volatile memory, by logical id and index. A record's bytes follow the
// answer to a read and the request to write.
#pragma once

#include "messages/modem/link.h"

namespace modem {

struct FT_NVRAM_READ_REQ {
  FT_H header;
  uint16_t file_idx;  // the logical id
  uint16_t para;      // the record's index
  uint8_t ciphered_data_valid;
  uint8_t ciphered_data[4] VELK_SECRET;
};
static_assert(offsetof(FT_NVRAM_READ_REQ, ciphered_data) == 13 && sizeof(FT_NVRAM_READ_REQ) == 18);

struct FT_NVRAM_READ_CNF {
  FT_H header;
  uint16_t file_idx;
  uint16_t para;
  uint8_t status;  // 0 when the target did it; so in all answers here
};
static_assert(sizeof(FT_NVRAM_READ_CNF) == 14);

// A write may need several messages; the last one is answered.
struct FT_NVRAM_WRITE_REQ {
  FT_H header;
  uint16_t file_idx;
  uint16_t para;
  uint8_t msg_num;
  uint8_t msg_idx;  // from 0
};
static_assert(sizeof(FT_NVRAM_WRITE_REQ) == 14);

using FT_NVRAM_WRITE_CNF = FT_NVRAM_READ_CNF;

// Newer targets have longer logical ids, and messages of their own for them.
struct FT_NVRAM_4BYTES_LID_READ_REQ {
  FT_H header;
  uint32_t file_idx;
  uint16_t para;
};
static_assert(sizeof(FT_NVRAM_4BYTES_LID_READ_REQ) == 16);

struct FT_NVRAM_4BYTES_LID_READ_CNF {
  FT_H header;
  uint32_t file_idx;
  uint16_t para;
  uint8_t status;
};
static_assert(sizeof(FT_NVRAM_4BYTES_LID_READ_CNF) == 16);

using FT_NVRAM_4BYTES_LID_WRITE_REQ = FT_NVRAM_4BYTES_LID_READ_REQ;
using FT_NVRAM_4BYTES_LID_WRITE_CNF = FT_NVRAM_4BYTES_LID_READ_CNF;

struct FT_NVRAM_RESET_REQ {
  FT_H header;
  uint8_t category;   // 3 resets the logical id alone, 4 everything
  uint16_t file_idx;  // for category 3
};
static_assert(sizeof(FT_NVRAM_RESET_REQ) == 12);

struct FT_NVRAM_RESET_CNF {
  FT_H header;
  uint8_t status;
};
static_assert(sizeof(FT_NVRAM_RESET_CNF) == 10);

struct FT_NVRAM_LOCK_REQ {
  FT_H header;
  uint8_t lock_en;  // 1 the records, 3 the memory that can be written once
};

using FT_NVRAM_LOCK_CNF = FT_NVRAM_RESET_CNF;

struct FT_NVRAM_GET_DISK_INFO_REQ {
  FT_H header;
  uint32_t dummy;
};

// In bytes.
struct FT_NVRAM_GET_DISK_INFO_CNF {
  FT_H header;
  uint8_t status;
  uint32_t diskfilesize;
  uint32_t freespace;
  uint32_t overhead;
};
static_assert(sizeof(FT_NVRAM_GET_DISK_INFO_CNF) == 24);

struct FT_NVRAM_FACTORY_CMD_REQ {
  FT_H header;
  uint32_t cmdType;  // 0 makes a backup
};

struct FT_NVRAM_FACTORY_CMD_CNF {
  FT_H header;
  uint32_t result;
};

}  // namespace modem
