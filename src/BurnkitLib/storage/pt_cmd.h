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

// The last reserved partition of such a layout is called "SGPT".
bool IsGPTLayout(const DL_HANDLE& dl);

// Whether a download of this layout may go on: S_DONE when it leaves the target's partition table
// as it is (skip_pmt_operate). Asked before anything is written.
STATUS_E CheckPartitionTable(const DL_HANDLE& dl);

}  // namespace burnkit
