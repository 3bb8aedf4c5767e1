// The target's partition table.
#pragma once

#include "BurnkitLib/images/dl_handle.h"

namespace burnkit {

// A partition as tables hold it on the wire, little-endian, and as callers get it.
struct PART_INFO {
  char name[64];
  uint64_t begin_addr;
  uint64_t length;
  uint16_t part_id;  // EMMC_PART_...
  uint8_t reserved[6];
};
static_assert(sizeof(PART_INFO) == 88);

// The same as agents of older layouts have it.
struct PMT_PART_INFO {
  char name[64];
  uint64_t size;
  uint64_t part_id;
  uint64_t offset;
  uint64_t mask;  // 0
};
static_assert(sizeof(PMT_PART_INFO) == 96);

// The last reserved partition of such a layout is called "SGPT".
bool IsGPTLayout(const DL_HANDLE& dl);
// Such layouts count the eMMC's user area alone as its size.
bool IsNewEMMCLayout(const DL_HANDLE& dl);

}  // namespace burnkit
