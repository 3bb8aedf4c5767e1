// Layouts for several chips.
#include <algorithm>
#include <functional>

#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/dl_handle.h"

namespace burnkit {
namespace {

// What a layout was made for.
struct Chip {
  BBChipID id;    // of its image "ROM"; unknown without one
  uint32_t type;  // that the layout file names

  // By their revisions where both know theirs.
  bool Takes(const Chip& other) const {
    if (!id.IsKnown() || !other.id.IsKnown()) {
      return GetBaseBBChipType(type) == GetBaseBBChipType(other.type);
    }
    // A first revision has no software version, and by the comparison wouldn't even fit itself.
    return id == other.id || id.CompareHWVersion(other.id) == S_DONE;
  }
};

Chip ChipOf(const DL_HANDLE* dl) {
  const rwlock_read_sentry lock(dl->m_rwlock);
  return {dl->m_rom_id.m_bbchip_id, dl->m_bbchip_type};
}

void Trace(TraceKind kind, const std::string& title, const Chip& chip) {
  const auto& die = chip.id.DigitalDie;
  VelkTrace(kind).Print(
      "%s: %-15s H/W: DigitalDie={ hw_ver(0x%04X), sw_ver(0x%04X), hw_code(0x%04X), "
      "dsp_ver(0x%04X) }, AnalogDie={ hw_ver(0x%04X), hw_code(0x%04X) }.    ",
      title.c_str(), chip.id.IsKnown() ? chip.id.m_bbchip_name : BBChipTypeToName(chip.type),
      die.hw_ver, die.sw_ver, die.hw_code, die.dsp_ver, chip.id.AnalogDie.hw_ver,
      chip.id.AnalogDie.hw_code);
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
  const bool is_new =
      std::ranges::none_of(m_handles, std::bind_front(&Chip::Takes, ChipOf(handle)), ChipOf);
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
  const Chip chip{target, target.m_bbchip_type};
  auto found = std::ranges::find_if(m_handles, std::bind_front(&Chip::Takes, chip), ChipOf);
  if (found == m_handles.end()) {
    const auto may_fit = [&](const Chip& layout) {
      return !layout.id.IsKnown() && IsTakenForSameChip(layout.type, chip.type);
    };
    found = std::ranges::find_if(m_handles, may_fit, ChipOf);
  }
  if (found != m_handles.end()) {
    FuncTrace().Print("BBChip's SID and ROM's SID are matched.");
    Trace(TraceKind::kDebug, "BBChip", chip);
    Trace(TraceKind::kDebug, "   ROM", ChipOf(*found));
    *handle = *found;
    return S_DONE;
  }
  const STATUS_E refusal = RefuseLayout(S_DLIST_BBCHIP_HW_VER_NOT_MATCHED,
                                        "Target's H/W version is inconsistent with ROM files.");
  Trace(TraceKind::kError, "BBChip", chip);
  for (int position = 0; const DL_HANDLE* listed : m_handles) {
    Trace(TraceKind::kError, "ROM[" + std::to_string(position++) + "]", ChipOf(listed));
  }
  return refusal;
}

}  // namespace burnkit
