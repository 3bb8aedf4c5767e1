// Records of the application processor's non-volatile memory, by logical id and index. A record's
// bytes follow the answer to a read and the request to write.
#pragma once

#include "messages/ap/link.h"

namespace ap {

struct FT_AP_Editor_read_req {
  AP_FT_H header;
  uint16_t file_idx;  // the logical id
  uint16_t para;      // the record's index
};

struct FT_AP_Editor_read_cnf {
  AP_FT_H header;
  uint16_t file_idx;
  uint16_t para;
  uint8_t read_status;
  uint8_t status;  // 0 when the target did it; so in all answers here
};

using FT_AP_Editor_write_req = FT_AP_Editor_read_req;

struct FT_AP_Editor_write_cnf {
  AP_FT_H header;
  uint16_t file_idx;
  uint16_t para;
  uint8_t write_status;
  uint8_t status;
};

struct ft_AP_Editor_reset_req {
  AP_FT_H header;
  uint8_t category;   // 3 resets the logical id alone, 4 everything
  uint16_t file_idx;  // for category 3
};
static_assert(offsetof(ft_AP_Editor_reset_req, file_idx) == 6);

struct ft_AP_Editor_reset_cnf {
  AP_FT_H header;
  uint8_t reset_status;
  uint8_t status;
};
static_assert(sizeof(ft_AP_Editor_reset_cnf) == 6);

struct FT_NVRAM_LOCK_REQ {
  AP_FT_H header;
  uint8_t lock_en;  // 1 the records, 3 the memory that can be written once
};

struct FT_NVRAM_LOCK_CNF {
  AP_FT_H header;
  uint8_t status;
};

struct FT_NVRAM_GET_DISK_INFO_REQ {
  AP_FT_H header;
  uint32_t dummy;
};

// In bytes.
struct FT_NVRAM_GET_DISK_INFO_CNF {
  AP_FT_H header;
  uint8_t status;
  uint32_t diskfilesize;
  uint32_t freespace;
  uint32_t overhead;
};
static_assert(sizeof(FT_NVRAM_GET_DISK_INFO_CNF) == 20);

}  // namespace ap
