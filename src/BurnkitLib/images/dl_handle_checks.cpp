// Whether layouts and images fit together, before anything is written.
#include <algorithm>
#include <set>
#include <utility>

#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/dl_handle.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr STATUS_E kDownloadWithoutFile = 5080;  // the code has no name

STATUS_E CheckFileName(const RomFile& rom) {
  if (!rom.m_is_download || rom.m_file_name != kNoFile) return S_DONE;
  return RefuseLayout(
      kDownloadWithoutFile,
      sys::Format("Partition[%s] should NOT set \"is_download\" to true in scatter file \n"
                  "Please check",
                  rom.m_name.c_str()));
}

// Two boot loaders of one kind may only stand in different parts of the storage.
STATUS_E CheckBootLoaderTypes(const std::vector<RomFile>& roms) {
  std::set<uint16_t> seen;
  uint32_t part_before = EMMC_PART_BOOT1;
  for (const RomFile& rom : roms) {
    const uint16_t type = rom.m_bl_headers.m_file_type;
    const bool is_repeated =
        type >= kPreloaderFile && type <= kDspLoaderFile && !seen.insert(type).second;
    if (std::exchange(part_before, rom.m_part_id) == rom.m_part_id && is_repeated) {
      return RefuseLayout(
          S_DL_PC_BL_FILE_TYPE_IS_DUPLICATED,
          sys::Format("Any 2 of all BLs have the same m_file_type (0x%04X) !", type));
    }
  }
  return S_DONE;
}

}  // namespace

STATUS_E ScatterValidateCheck(const Layout& layout) {
  uint32_t part = EMMC_PART_UNKNOWN;
  uint64_t last_address = 0;  // in this part
  for (const RomFile& rom : layout.m_rom_list) {
    if (rom.m_region_addr % 4 != 0) {
      return rom.m_is_relative_addr
                 ? RefuseLayout(S_DL_SCAT_OFFSET_IS_NOT_WORD_ALIGN,
                                rom.m_name + ", offset value is not WORD alignment !!!")
                 : RefuseLayout(S_DL_SCAT_ADDR_IS_NOT_WORD_ALIGN,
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
      return RefuseLayout(
          S_DL_SCAT_ADDR_IS_NOT_ASCENDING_ORDER,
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
  const uint64_t length = GetRomFileRealLen(rom);
  const uint64_t end_addr = rom.m_begin_addr + length - 1;
  if (end_addr >= next.m_begin_addr) {
    reason = sys::Format(
        "rom_end_addr >= next rom beigin_addr. \nROM(%s): rom_end_addr(0x%016lx)!\n"
        "Next ROM(%s): m_begin_addr(0x%016lx)",
        name, end_addr, next.m_name.c_str(), next.m_begin_addr);
  } else if (length > rom.m_partition_size) {
    reason = sys::Format(
        "rom size >= partition size. \nROM(%s): rom size(0x%016lx), partition size(0x%016lx)", name,
        length, rom.m_partition_size);
  }
  if (!reason.empty())
    return RefuseLayout(S_DL_LOAD_REGION_IS_OVERLAP, "Boundary Check Failed: " + reason);
  return S_DONE;
}

STATUS_E DL_HANDLE::CheckIdentity(const RomFile& rom) const {
  if (!rom.IsMainCode() || !m_rom_id.IsCorrupted()) return S_DONE;
  return RefuseLayout(S_SECURITY_DOWNLOAD_FILE_IS_CORRUPTED,
                      rom.m_name + "(\"" + rom.m_flu.filepath() + "\") is invalid or corrupted!  ");
}

STATUS_E DL_HANDLE::IsReady(ROM_INFO* rom_info, bool check_if_updated) const {
  const auto refuse = [&](size_t index, STATUS_E status, const char* why) {
    VelkTrace(status == S_BKHND_FILE_IS_UPDATED ? TraceKind::kWarning : TraceKind::kError)
        .Print("DL_HANDLE(%p)::IsReady(): [%zu]: %s(\"%s\")%s", this, index,
               m_rom_list[index].m_name.c_str(), m_rom_list[index].m_flu.filepath().c_str(), why);
    if (rom_info) Rom_GetInfo(static_cast<uint16_t>(index), rom_info);
    return status;
  };
  if (m_rom_list.empty() || std::ranges::none_of(FullRomList(), &RomFile::m_enable)) {
    FuncTrace(TraceKind::kError).Print("download list is empty or all disabled!");
    return S_BKHND_LIST_IS_EMPTY;
  }
  if (const STATUS_E result = CheckBootLoaderTypes(m_rom_list); result != S_DONE) return result;
  for (size_t i = 0; i < m_rom_list.size(); ++i) {
    const RomFile& rom = m_rom_list[i];
    if (const STATUS_E result = CheckIdentity(rom)) return result;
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
  for (const std::span<const RomFile> blocks : EnabledSuperPartitions()) {
    const bool is_loaded = std::ranges::all_of(blocks, &RomFile::IsLoaded);
    if (is_loaded && !(check_if_updated && blocks.front().m_flu.IsFileUpdated())) continue;
    FuncTrace(TraceKind::kError)
        .Print("super partition(%s) is not ready!", blocks.front().m_name.c_str());
    if (rom_info) Describe(blocks.front(), m_rom_list.size() + m_rsv_rom_list.size(), rom_info);
    return is_loaded ? S_BKHND_FILE_IS_UPDATED : S_BKHND_FILE_IS_NOT_LOADED_YET;
  }
  return S_DONE;
}

}  // namespace burnkit
