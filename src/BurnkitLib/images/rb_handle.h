// What a read-back copies from the target's storage, and where to.
#pragma once

#include <string>
#include <vector>

#include "BurnkitLib/host/locks.h"
#include "burnkit/handles.h"

namespace burnkit {

struct RB_ENTRY {
  uint32_t m_rb_type = RB_TO_FILE;
  std::string m_filepath;
  uint8_t* m_buf = nullptr;  // the caller's
  uint64_t m_buf_len = 0;
  uint64_t m_readback_addr = 0;
  uint64_t m_readback_len = 0;
  uint32_t m_readback_part = EMMC_PART_UNKNOWN;
  uint32_t m_read_flag = NUTL_READ_PAGE_SPARE;
  uint32_t m_addr_type = NUTL_ADDR_LOGICAL;
  bool m_enable = true;
};

// The exported functions and read-backs take m_rwlock.
struct RB_HANDLE {
  RB_HANDLE() = default;
  RB_HANDLE(const RB_HANDLE&) = delete;

  STATUS_E Append(const char* filepath, uint64_t address, uint64_t length);
  STATUS_E Append_ReadToBuf(uint64_t address, uint64_t length, uint8_t* buf, uint64_t buf_len);
  STATUS_E Delete(uint16_t index);
  STATUS_E IsReady(RB_INFO* info) const;
  STATUS_E GetInfo(uint16_t index, RB_INFO* info) const;
  STATUS_E SetPacketLength(uint32_t length);

  std::vector<RB_ENTRY> m_rb_list;
  uint32_t m_packet_length = 0x100000;
  uint32_t m_nand_page_size = 4096;
  uint32_t m_nand_spare_size = 256;

  mutable rwlock_class m_rwlock{"RB_HANDLE->"};
};

}  // namespace burnkit
