// A target's partition table, as it travels: an array of records, their numbers least significant
// byte first, unlike those of the agent's commands.
#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>

#include "burnkit/files.h"

namespace burnkit {

// The table of NAND, NOR and the older eMMC layouts. A GPT (Layout::IsGPTLayout) is made of
// PART_INFO.
struct PMT_PART_INFO {
  char name[64];
  uint64_t size;
  uint64_t partID;  // EMMC_PART_...
  uint64_t offset;
  uint64_t mask;  // 0; of no meaning to the host
};
static_assert(sizeof(PMT_PART_INFO) == 96 && offsetof(PMT_PART_INFO, offset) == 80);
static_assert(std::endian::native == std::endian::little, "records are sent as they lie in memory");

// Names are cut to 63 characters, so that they end also when a target's don't.
PART_INFO ToPartInfo(const PMT_PART_INFO& record);
PART_INFO ToPartInfo(const PART_INFO& record);
PMT_PART_INFO ToPmtPartInfo(const PART_INFO& info);

}  // namespace burnkit
