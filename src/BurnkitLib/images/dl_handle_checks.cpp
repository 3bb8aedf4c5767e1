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
      return rom.m_is_relative_addr
                 ? Refuse(S_DL_SCAT_OFFSET_IS_NOT_WORD_ALIGN,
                          rom.m_name + ", offset value is not WORD alignment !!!")
                 : Refuse(S_DL_SCAT_ADDR_IS_NOT_WORD_ALIGN,
                          rom.m_name + ", region begin address is not WORD alignment !!!");
    }
    if (rom.IsRsv()) {
      FuncTrace(TraceKind::kWarning)
          .Print("_RSV(%s) partition have in normal rom list.", rom.m_name.c_str());
      continue;
    }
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
  const char* const name = rom.m_name.c_str();
  std::string reason;
  if (rom.m_end_addr >= next.m_begin_addr) {
    reason = sys::Format(
        "rom_end_addr >= next rom beigin_addr. \nROM(%s): rom_end_addr(0x%016lx)!\n"
        "Next ROM(%s): m_begin_addr(0x%016lx)",
        name, rom.m_end_addr, next.m_name.c_str(), next.m_begin_addr);
  } else if (rom.m_flu.length() > rom.m_partition_size) {
    reason = sys::Format(
        "rom size >= partition size. \nROM(%s): rom size(0x%016lx), partition size(0x%016lx)", name,
        rom.m_end_addr - rom.m_begin_addr, rom.m_partition_size);
  }
  if (!reason.empty())
    return Refuse(S_DL_LOAD_REGION_IS_OVERLAP, "Boundary Check Failed: " + reason);
  return S_DONE;
}

STATUS_E DL_HANDLE::IsReady(ROM_INFO* rom_info, bool check_if_updated) const {
  const auto refuse = [&](size_t index, STATUS_E status, const char* why) {
    VelkTrace(status == S_BKHND_FILE_IS_UPDATED ? TraceKind::kWarning : TraceKind::kError)
        .Print("DL_HANDLE(%p)::IsReady(): [%zu]: %s(\"%s\")%s", this, index,
               m_rom_list[index].m_name.c_str(), m_rom_list[index].m_flu.filepath().c_str(), why);
    if (rom_info) Rom_GetInfo(static_cast<uint16_t>(index), rom_info);
    return status;
  };
  if (std::ranges::none_of(m_rom_list, &RomFile::m_enable)) {
    FuncTrace(TraceKind::kError).Print("download list is empty or all disabled!");
    return S_BKHND_LIST_IS_EMPTY;
  }
  for (size_t i = 0; i < m_rom_list.size(); ++i) {
    const RomFile& rom = m_rom_list[i];
    if (!rom.m_enable) continue;
    // Where it goes depends on all images since the last absolute address.
    for (size_t j = i; m_rom_list[j].m_is_relative_addr && j > 0; --j) {
      if (m_rom_list[j - 1].IsLoaded()) continue;
      return refuse(j - 1, S_BKHND_FILE_IS_NOT_LOADED_YET,
                    "'s begin_addr and end_addr is not ready yet!");
    }
    if (!rom.m_is_relative_addr && rom.m_region_addr != rom.m_begin_addr) {
      return refuse(i, S_DL_REGION_ADDR_INCONSISTENT_WITH_SCAT,
                    "'s absolute region_addr must be the same with begin_addr!");
    }
    if (!rom.IsLoaded()) return refuse(i, S_BKHND_FILE_IS_NOT_LOADED_YET, " is not loaded yet!");
    if (check_if_updated && rom.m_flu.IsFileUpdated()) {
      return refuse(i, S_BKHND_FILE_IS_UPDATED, " has been updated!");
    }
  }
  return S_DONE;
}

}  // namespace burnkit
