#include "BurnkitLib/images/rb_handle.h"

#include <algorithm>

#include "BurnkitLib/host/copy_text.h"

namespace burnkit {
namespace {

constexpr uint32_t kLongestPacket = 10 << 20;

}  // namespace

STATUS_E RB_ENTRY::IsReady() const {
  if (m_rb_type == RB_TO_FILE) {
    return m_filepath.empty() || m_readback_len == 0 ? S_FILEPATH_NOT_SPECIFIED_YET : S_DONE;
  }
  if (!m_buf) return S_BUF_IS_NULL;
  if (m_buf_len == 0) return S_BUF_LEN_IS_ZERO;
  return m_buf_len < m_readback_len ? S_BUF_SIZE_TOO_SMALL : S_DONE;
}

STATUS_E RB_HANDLE::Append(const char* filepath, uint64_t address, uint64_t length) {
  if (!filepath || !*filepath || length == 0) return S_INVALID_ARGUMENTS;
  RB_ENTRY& entry = m_rb_list.emplace_back();
  entry.m_filepath = filepath;
  entry.m_readback_addr = address;
  entry.m_readback_len = length;
  return S_DONE;
}

STATUS_E RB_HANDLE::Append_ReadToBuf(uint64_t address, uint64_t length, uint8_t* buf,
                                     uint64_t buf_len) {
  if (!buf || length == 0 || length > buf_len) return S_INVALID_ARGUMENTS;
  RB_ENTRY& entry = m_rb_list.emplace_back();
  entry.m_rb_type = RB_TO_BUF;
  entry.m_buf = buf;
  entry.m_buf_len = buf_len;
  entry.m_readback_addr = address;
  entry.m_readback_len = length;
  return S_DONE;
}

STATUS_E RB_HANDLE::Delete(uint16_t index) {
  if (index >= m_rb_list.size()) return S_BKHND_ILLEGAL_INDEX;
  m_rb_list.erase(m_rb_list.begin() + index);
  return S_DONE;
}

STATUS_E RB_HANDLE::IsReady(RB_INFO* info) const {
  if (m_rb_list.empty()) return S_BKHND_LIST_IS_EMPTY;
  for (size_t i = 0; i < m_rb_list.size(); ++i) {
    const STATUS_E result = m_rb_list[i].m_enable ? m_rb_list[i].IsReady() : S_DONE;
    if (result == S_DONE) continue;
    if (info) GetInfo(static_cast<uint16_t>(i), info);
    return result;
  }
  return S_DONE;
}

STATUS_E RB_HANDLE::GetInfo(uint16_t index, RB_INFO* info) const {
  if (!info) return S_INVALID_ARGUMENTS;
  if (index >= m_rb_list.size()) return S_BKHND_ILLEGAL_INDEX;
  const RB_ENTRY& entry = m_rb_list[index];
  *info = {};
  info->rb_type = entry.m_rb_type;
  CopyText(entry.m_filepath, info->filepath);
  info->buf = entry.m_buf;
  info->readback_addr = entry.m_readback_addr;
  info->readback_len = entry.m_readback_len;
  info->readback_part = entry.m_readback_part;
  info->enable = entry.m_enable;
  info->index = index;
  info->read_flag = entry.m_read_flag;
  return S_DONE;
}

STATUS_E RB_HANDLE::GetInfoAll(RB_INFO* infos, uint16_t capacity) const {
  if (!infos || m_rb_list.size() > capacity) return S_INVALID_ARGUMENTS;
  for (size_t i = 0; i < m_rb_list.size(); ++i) GetInfo(static_cast<uint16_t>(i), &infos[i]);
  return S_DONE;
}

STATUS_E RB_HANDLE::GetAddrTypeFlag(uint32_t* addr_type) const {
  if (!addr_type) return S_INVALID_ARGUMENTS;
  if (m_rb_list.empty()) return S_BKHND_ILLEGAL_INDEX;
  *addr_type = m_rb_list[0].m_addr_type;
  return S_DONE;
}

STATUS_E RB_HANDLE::SetPacketLength(uint32_t length) {
  if (length == 0) return S_INVALID_ARGUMENTS;
  m_packet_length = (std::min(length, kLongestPacket) + 255) / 256 * 256;
  return S_DONE;
}

STATUS_E RB_HANDLE::SetFilepath(uint16_t index, const char* filepath) {
  if (!filepath || !*filepath) return S_INVALID_ARGUMENTS;
  if (index >= m_rb_list.size()) return S_BKHND_ILLEGAL_INDEX;
  if (m_rb_list[index].m_rb_type == RB_TO_FILE) m_rb_list[index].m_filepath = filepath;
  return S_DONE;
}

STATUS_E RB_HANDLE::SetReadbackLength(uint16_t index, uint64_t length) {
  return length == 0 ? S_INVALID_ARGUMENTS : Set(index, &RB_ENTRY::m_readback_len, length);
}

}  // namespace burnkit
