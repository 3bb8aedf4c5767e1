// The partition table on a target: a PMT or a GPT, each kept twice, as main table and mirror.
#pragma once

#include <optional>
#include <vector>

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/images/rom_file.h"
#include "burnkit/files.h"

namespace burnkit {

// Belongs to a connection, and remembers the table that it has read or written last.
// `storage_type` is the target's. All results have names.
class PTCmd {
 public:
  explicit PTCmd(DA_cmd& da) : m_da(da) {}

  // Asks the target only when it doesn't know the table. S_DL_READ_PT_FAIL also when there is none.
  STATUS_E ReadPT(uint32_t storage_type, std::vector<PART_INFO>* records);

  // Reads the target's table, and writes these partitions where it is missing, damaged or has other
  // names, addresses or lengths. Nothing is written after a read that broke off.
  STATUS_E UpdatePT(uint32_t storage_type, bool is_gpt, const std::vector<RomFile>& partitions);

  // The target's PMT up to its first empty record, which ends it.
  STATUS_E load_exist_part_tab(uint32_t storage_type, std::vector<PART_INFO>* records);

 private:
  STATUS_E ReadPTInfos(uint32_t storage_type, uint8_t* kind);
  bool IsPTChanged(const std::vector<PART_INFO>& wanted) const;

  DA_cmd& m_da;
  std::optional<std::vector<PART_INFO>> m_table;
  uint32_t m_storage_type = HW_STORAGE_NONE;  // that holds it
};

}  // namespace burnkit
