// Whether layouts and images fit together, before anything is written.
#include <algorithm>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/dl_handle.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr STATUS_E kDownloadWithoutFile = 5080;  // the code has no name

STATUS_E Refuse(STATUS_E status, const std::string& message) {
  FuncTrace(TraceKind::kError).Print("%s", message.c_str());
  SetLastErrorMessage(message);
  return status;
}

STATUS_E CheckFileName(const RomFile& rom) {
  if (!rom.m_is_download || rom.m_file_name != kNoFile) return S_DONE;
  return Refuse(
      kDownloadWithoutFile,
      sys::Format("Partition[%s] should NOT set \"is_download\" to true in scatter file \n"
                  "Please check",
                  rom.m_name.c_str()));
}

}  // namespace

STATUS_E ScatterValidateCheck(const Layout& layout) {
  uint32_t part = EMMC_PART_UNKNOWN;
  uint64_t last_address = 0;  // in this part
  for (const RomFile& rom : layout.m_rom_list) {
    if (rom.m_region_addr % 4 != 0) {
      return Refuse(rom.m_is_relative_addr ? S_DL_SCAT_OFFSET_IS_NOT_WORD_ALIGN
                                           : S_DL_SCAT_ADDR_IS_NOT_WORD_ALIGN,
                    rom.m_name + ", region begin address is not WORD alignment !!!");
    }
    if (rom.m_name.find("_RSV") != std::string::npos) continue;
    if (rom.m_part_id != part) last_address = 0;
    part = rom.m_part_id;
    if (rom.m_is_relative_addr) continue;
    if (last_address != 0 && rom.m_region_addr <= last_address) {
      return Refuse(S_DL_SCAT_ADDR_IS_NOT_ASCENDING_ORDER,
                    rom.m_name + ", region begin address is not ascending sorting sequence !!!");
    }
    last_address = rom.m_region_addr;
    const STATUS_E result = CheckFileName(rom);
    if (result != S_DONE) return result;
  }
  for (const RomFile& rom : layout.m_rsv_rom_list) {
    const STATUS_E result = CheckFileName(rom);
    if (result != S_DONE) return result;
  }
  return S_DONE;
}

STATUS_E DL_HANDLE::RomFileAddressLegalCheck(uint16_t index) const {
  const RomFile& rom = m_rom_list[index];
  // A layout asks for the check only where another partition follows.
  if (!rom.m_boundary_check || size_t{index} + 1 >= m_rom_list.size()) return S_DONE;
  const RomFile& next = m_rom_list[index + 1];
  if (!rom.IsLoaded() || rom.m_part_id != next.m_part_id) return S_DONE;
  if (rom.m_end_addr >= next.m_begin_addr || rom.m_begin_addr >= next.m_begin_addr) {
    return Refuse(
        S_DL_LOAD_REGION_IS_OVERLAP,
        sys::Format("Boundary Check Failed: rom_end_addr >= next rom beigin_addr. \n"
                    "ROM(%s): rom_end_addr(0x%016llx)!\n"
                    "Next ROM(%s): m_begin_addr(0x%016llx)",
                    rom.m_name.c_str(), static_cast<unsigned long long>(rom.m_end_addr),
                    next.m_name.c_str(), static_cast<unsigned long long>(next.m_begin_addr)));
  }
  if (rom.m_flu.length() > rom.m_partition_size) {
    return Refuse(
        S_DL_LOAD_REGION_IS_OVERLAP,
        sys::Format("Boundary Check Failed: rom size >= partition size. \n"
                    "ROM(%s): rom size(0x%016llx), partition size(0x%016llx)",
                    rom.m_name.c_str(), static_cast<unsigned long long>(rom.m_flu.length()),
                    static_cast<unsigned long long>(rom.m_partition_size)));
  }
  return S_DONE;
}

STATUS_E DL_HANDLE::IsReady(ROM_INFO* rom_info, bool check_if_updated) const {
  const auto refuse = [&](size_t index, STATUS_E status) {
    FuncTrace(TraceKind::kWarning)
        .Print("[%zu]: %s(\"%s\"): \"%s\"", index, m_rom_list[index].m_name.c_str(),
               m_rom_list[index].m_flu.filepath().c_str(), StatusToString(status));
    if (rom_info) Rom_GetInfo(static_cast<uint16_t>(index), rom_info);
    return status;
  };
  bool is_any_enabled = false;
  for (size_t i = 0; i < m_rom_list.size(); ++i) {
    const RomFile& rom = m_rom_list[i];
    if (!rom.m_enable) continue;
    is_any_enabled = true;
    // Where it goes depends on all images since the last absolute address.
    for (size_t j = i; m_rom_list[j].m_is_relative_addr && j > 0; --j) {
      if (!m_rom_list[j - 1].IsLoaded()) return refuse(j - 1, S_BKHND_FILE_IS_NOT_LOADED_YET);
    }
    if (!rom.m_is_relative_addr && rom.m_region_addr != rom.m_begin_addr) {
      return refuse(i, S_DL_REGION_ADDR_INCONSISTENT_WITH_SCAT);
    }
    if (!rom.IsLoaded()) return refuse(i, S_BKHND_FILE_IS_NOT_LOADED_YET);
    if (check_if_updated && rom.m_flu.IsFileUpdated()) return refuse(i, S_BKHND_FILE_IS_UPDATED);
  }
  return is_any_enabled ? S_DONE : S_BKHND_LIST_IS_EMPTY;
}

STATUS_E DL_HANDLE_LIST::Add(DL_HANDLE* handle) {
  const STATUS_E result = CheckChip(handle);
  if (result == S_DONE) m_handles.push_back(handle);
  return result;
}

STATUS_E DL_HANDLE_LIST::CheckChip(const DL_HANDLE* handle) const {
  if (!handle) return S_INVALID_ARGUMENTS;
  const auto chip_of = [](const DL_HANDLE* dl) {
    const rwlock_read_sentry lock(dl->m_rwlock);
    return GetBaseBBChipType(dl->m_bbchip_type);
  };
  return std::ranges::count(m_handles, chip_of(handle), chip_of) == 0 ? S_DONE
                                                                      : S_DLIST_SAME_BBCHIP_SW_VER;
}

STATUS_E DL_HANDLE_LIST::CheckAllHandleReady(ROM_INFO* rom_info, bool check_if_updated) const {
  for (const DL_HANDLE* handle : m_handles) {
    const rwlock_read_sentry lock(handle->m_rwlock);
    const STATUS_E result = handle->IsReady(rom_info, check_if_updated);
    if (result != S_DONE) return result;
  }
  return m_handles.empty() ? S_INVALID_ARGUMENTS : S_DONE;
}

STATUS_E DL_HANDLE_LIST::CompareAllBBChipHWID(const BBChipID& target, DL_HANDLE** handle) const {
  for (DL_HANDLE* candidate : m_handles) {
    const rwlock_read_sentry lock(candidate->m_rwlock);
    if (GetBaseBBChipType(candidate->m_bbchip_type) != GetBaseBBChipType(target.m_bbchip_type)) {
      continue;
    }
    *handle = candidate;
    return S_DONE;
  }
  FuncTrace(TraceKind::kError).Print("Target's H/W version is inconsistent with ROM files.");
  return m_handles.empty() ? S_INVALID_ARGUMENTS : S_DLIST_BBCHIP_HW_VER_NOT_MATCHED;
}

}  // namespace burnkit
