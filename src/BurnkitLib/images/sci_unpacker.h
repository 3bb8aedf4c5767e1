// The head of a package: one file with all images of a target, and where each of them goes.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "burnkit/status.h"

namespace burnkit {

// So much of a package holds its header and the beginnings of its boot loaders.
inline constexpr size_t kSCIHeaderBLBufLen = 4 << 20;

// A stretch of the storage, and the stretch of the package that goes there.
struct SCI_PT_REGION_T {
  uint32_t m_cont_type = 0;
  uint64_t m_begin_addr = 0;
  uint64_t m_part_size = 0;
  uint64_t m_file_offset = 0;
  uint64_t m_data_len = 0;
  uint32_t m_part_attr = 0;  // 1 and 2 are the boot parts
  uint32_t m_sb_number = 0;  // not 0: a block of a super partition
};

struct SCI_PT_INFO_T {
  std::string name;
  std::vector<SCI_PT_REGION_T> regions;  // never empty
};

struct SCIContents {
  bool is_combo = false;
  std::string platform_name, storage_type_name;
  std::vector<SCI_PT_INFO_T> partitions;  // the boot loaders first
};

// Whole or not at all; the last-error message says what is wrong.
STATUS_E GeneratePTInfoMap(std::span<const uint8_t> head, SCIContents* contents);

}  // namespace burnkit
