// Layouts for several chips.
#include <algorithm>

#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/dl_handle.h"

namespace burnkit {
namespace {

uint32_t ChipOf(const DL_HANDLE* dl) {
  const rwlock_read_sentry lock(dl->m_rwlock);
  return GetBaseBBChipType(dl->m_bbchip_type);
}

}  // namespace

STATUS_E DL_HANDLE_LIST::Add(DL_HANDLE* handle) {
  const STATUS_E result = CheckChip(handle);
  if (result == S_DONE) m_handles.push_back(handle);
  return result;
}

STATUS_E DL_HANDLE_LIST::Delete(DL_HANDLE* handle) {
  return m_handles.remove(handle) != 0 ? S_DONE : S_DLIST_DL_HANDLE_NOT_IN_LIST;
}

STATUS_E DL_HANDLE_LIST::CheckHandle(const DL_HANDLE* handle) const {
  return std::ranges::count(m_handles, handle) == 0 ? S_DONE : S_DLIST_DL_HANDLE_ALREADY_IN_LIST;
}

STATUS_E DL_HANDLE_LIST::CheckChip(const DL_HANDLE* handle) const {
  const bool is_new = std::ranges::count(m_handles, ChipOf(handle), ChipOf) == 0;
  return is_new ? S_DONE : S_DLIST_SAME_BBCHIP_SW_VER;
}

STATUS_E DL_HANDLE_LIST::CheckAllHandleReady(ROM_INFO* rom_info, bool check_if_updated) const {
  for (const DL_HANDLE* handle : m_handles) {
    const rwlock_read_sentry lock(handle->m_rwlock);
    const STATUS_E result = handle->IsReady(rom_info, check_if_updated);
    if (result == S_DONE) continue;
    FuncTrace(TraceKind::kError).Print("DL_HANDLE(%p)->IsReady(): fail! ret(%d). ", handle, result);
    return result;
  }
  return m_handles.empty() ? S_INVALID_ARGUMENTS : S_DONE;
}

STATUS_E DL_HANDLE_LIST::CompareAllBBChipHWID(const BBChipID& target, DL_HANDLE** handle) const {
  if (m_handles.empty()) return S_INVALID_ARGUMENTS;
  const auto found = std::ranges::find(m_handles, GetBaseBBChipType(target.m_bbchip_type), ChipOf);
  if (found == m_handles.end()) {
    FuncTrace(TraceKind::kError)
        .Print("Target's H/W version is inconsistent with ROM files. BBChip: %s",
               target.m_bbchip_name);
    return S_DLIST_BBCHIP_HW_VER_NOT_MATCHED;
  }
  *handle = *found;
  return S_DONE;
}

}  // namespace burnkit
