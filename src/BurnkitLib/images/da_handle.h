// A download-agent file.
#pragma once

#include "BurnkitLib/host/locks.h"
#include "BurnkitLib/images/da_entry.h"
#include "BurnkitLib/images/file_load_unit.h"
#include "burnkit/handles.h"

namespace burnkit {

// The exported functions, connects and downloads take m_rwlock. A load that is refused leaves the
// agent that was there before. Without validation any bytes are taken, and the result only tells
// whether they are an agent file.
struct DA_HANDLE {
  DA_HANDLE() = default;
  DA_HANDLE(const DA_HANDLE&) = delete;

  STATUS_E Load(const char* da_filepath, bool da_validation, bool skip_header);
  STATUS_E LoadBuf(std::span<const uint8_t> da_buf, bool da_validation, bool skip_header);
  void Unload();
  void SetDefaultStartAddr(uint32_t address);  // for later loads

  STATUS_E IsReady(DA_INFO* info, bool check_if_updated) const;
  STATUS_E GetInfo(DA_INFO* info) const;
  STATUS_E ParseDA(DA_LOAD_REGIONS* regions, const DA_CHIP_ID& chip) const;
  void Dump() const;

  FileLoadUnit m_flu;
  // The agents by chip. Without validation a file that isn't one holds a single agent for any chip.
  DAEntrySet m_da_entry_set;
  uint32_t m_default_start_addr = 0x40000800;
  bool m_is_new_da_magic = false;  // the boot ROM checks the agent's signatures before it jumps

  mutable rwlock_class m_rwlock{"DA_HANDLE->"};

 private:
  STATUS_E Take(const FileLoadUnit& file, bool da_validation, bool skip_header);
};

}  // namespace burnkit
