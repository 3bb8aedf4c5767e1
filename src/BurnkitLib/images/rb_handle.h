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
  uint32_t m_container_len = 0;  // on NAND: when not 0, the agent may end before each packet
  bool m_enable = true;

  STATUS_E IsReady() const;
};

// The exported functions and read-backs take m_rwlock. Indices are places in m_rb_list.
struct RB_HANDLE {
  RB_HANDLE() = default;
  RB_HANDLE(const RB_HANDLE&) = delete;

  STATUS_E Append(const char* filepath, uint64_t address, uint64_t length);
  STATUS_E Append_ReadToBuf(uint64_t address, uint64_t length, uint8_t* buf, uint64_t buf_len);
  STATUS_E Delete(uint16_t index);
  // Whether a read-back may begin. `info`, when given, tells the entry that isn't ready.
  STATUS_E IsReady(RB_INFO* info) const;
  STATUS_E GetInfo(uint16_t index, RB_INFO* info) const;
  STATUS_E GetInfoAll(RB_INFO* infos, uint16_t capacity) const;
  STATUS_E GetAddrTypeFlag(uint32_t* addr_type) const;  // of the first entry
  STATUS_E SetPacketLength(uint32_t length);

  STATUS_E SetFilepath(uint16_t index, const char* filepath);  // does nothing to one with a buffer
  STATUS_E SetReadbackLength(uint16_t index, uint64_t length);
  // The members that take any value: Set(index, &RB_ENTRY::m_readback_addr, address).
  template <class T>
  STATUS_E Set(uint16_t index, T RB_ENTRY::*member, T value) {
    if (index >= m_rb_list.size()) return S_BKHND_ILLEGAL_INDEX;
    m_rb_list[index].*member = value;
    return S_DONE;
  }

  std::vector<RB_ENTRY> m_rb_list;
  uint32_t m_packet_length = 0x100000;
  uint32_t m_nand_page_size = 4096;
  uint32_t m_nand_spare_size = 256;

  mutable rwlock_class m_rwlock{"RB_HANDLE->"};
};

}  // namespace burnkit
