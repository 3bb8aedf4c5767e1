// Read-back lists.
#include "BurnkitLib/api/handle_export.h"
#include "BurnkitLib/images/rb_handle.h"

using namespace burnkit;

namespace {

// One value of one entry.
template <class Value>
STATUS_E SetEntry(const Checkpoint& checkpoint, RB_HANDLE* handle, uint16_t index,
                  Value RB_ENTRY::*member, std::type_identity_t<Value> value) {
  return Change(checkpoint, handle, &RB_HANDLE::Set<Value>, index, member, value);
}

}  // namespace

STATUS_E RB_Create(RB_HANDLE** handle) { return Create(265, handle); }
STATUS_E RB_Destroy(RB_HANDLE** handle) { return Destroy(266, handle); }

STATUS_E RB_Append(RB_HANDLE* handle, const char* filepath, uint64_t address, uint64_t length) {
  return Change(272, handle, &RB_HANDLE::Append, filepath, address, length);
}

STATUS_E RB_Append_ReadToBuf(RB_HANDLE* handle, uint64_t address, uint64_t length, uint8_t* buffer,
                             uint64_t buffer_length) {
  return Change(273, handle, &RB_HANDLE::Append_ReadToBuf, address, length, buffer, buffer_length);
}

STATUS_E RB_Delete(RB_HANDLE* handle, uint16_t index) {
  return Change(274, handle, &RB_HANDLE::Delete, index);
}

STATUS_E RB_ClearAll(RB_HANDLE* handle) {
  return Change(281, handle, [](RB_HANDLE& list) { list.m_rb_list.clear(); });
}

STATUS_E RB_GetCount(RB_HANDLE* handle, uint16_t* count) {
  return Get(
      268, handle, [](const RB_HANDLE& list) { return list.m_rb_list.size(); }, count);
}

STATUS_E RB_IsReady(RB_HANDLE* handle, RB_INFO* info) {
  return Query(269, handle, &RB_HANDLE::IsReady, info);
}

STATUS_E RB_GetInfo(RB_HANDLE* handle, uint16_t index, RB_INFO* info) {
  return Query(270, handle, &RB_HANDLE::GetInfo, index, info);
}

STATUS_E RB_GetInfoAll(RB_HANDLE* handle, RB_INFO* infos, uint16_t capacity) {
  return Query(271, handle, &RB_HANDLE::GetInfoAll, infos, capacity);
}

STATUS_E RB_SetPacketLength(RB_HANDLE* handle, uint32_t length) {
  return Change(267, handle, &RB_HANDLE::SetPacketLength, length);
}

STATUS_E RB_SetNANDInfo(RB_HANDLE* handle, uint32_t page_size, uint32_t spare_size) {
  return Change(283, handle, [&](RB_HANDLE& list) {
    list.m_nand_page_size = page_size;
    list.m_nand_spare_size = spare_size;
  });
}

STATUS_E RB_SetFilepath(RB_HANDLE* handle, uint16_t index, const char* filepath) {
  return Change(275, handle, &RB_HANDLE::SetFilepath, index, filepath);
}

STATUS_E RB_SetReadbackAddr(RB_HANDLE* handle, uint16_t index, uint64_t address) {
  return SetEntry(278, handle, index, &RB_ENTRY::m_readback_addr, address);
}

STATUS_E RB_SetReadbackLength(RB_HANDLE* handle, uint16_t index, uint64_t length) {
  return Change(279, handle, &RB_HANDLE::SetReadbackLength, index, length);
}

STATUS_E RB_SetReadbackPartition(RB_HANDLE* handle, uint16_t index, uint32_t part) {
  return SetEntry(280, handle, index, &RB_ENTRY::m_readback_part, part);
}

STATUS_E RB_SetReadbackFlag(RB_HANDLE* handle, uint16_t index, uint32_t read_flag) {
  return SetEntry(277, handle, index, &RB_ENTRY::m_read_flag, read_flag);
}

STATUS_E RB_SetAddrTypeFlag(RB_HANDLE* handle, uint16_t index, uint32_t addr_type) {
  return SetEntry(276, handle, index, &RB_ENTRY::m_addr_type, addr_type);
}

STATUS_E RB_GetAddrTypeFlag(RB_HANDLE* handle, uint32_t* addr_type) {
  return Query(0, handle, &RB_HANDLE::GetAddrTypeFlag, addr_type);
}

STATUS_E RB_SetEnableAttr(RB_HANDLE* handle, uint16_t index, uint32_t enable) {
  return SetEntry(282, handle, index, &RB_ENTRY::m_enable, enable == 1);
}
