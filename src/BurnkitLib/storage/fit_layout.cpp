#include "BurnkitLib/storage/fit_layout.h"

#include <algorithm>
#include <ranges>

#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/storage/storage_checks.h"
#include "System/text.h"

namespace burnkit {
namespace {

// In which the addresses of reserved partitions count their sizes, other than on NAND.
constexpr uint32_t kReservedUnit = 0x20000;
// Of a NAND's blocks two hold its table.
constexpr uint64_t kTableBlocks = 2;

bool Has(const RomFile& rom, std::string_view word) {
  return rom.m_name.find(word) != rom.m_name.npos;
}

uint32_t NandBlock(const DA_REPORT& report) {
  return uint32_t{report.m_nand_pagesize} * report.m_nand_pages_per_block;
}

// Takes a length from what is left. False when that isn't enough.
bool Take(uint64_t length, uint64_t* left) {
  if (length > *left) return false;
  *left -= length;
  return true;
}

STATUS_E TooLarge() {
  return RefuseLayout(S_NOT_ENOUGH_STORAGE_SPACE,
                      "The layout is too large for the target's storage.");
}

// Of several storages the layout's own; where that isn't there, a NAND before the others.
uint32_t StorageOf(const DA_REPORT& report, const Layout& layout) {
  const uint32_t type = GetTargetStorageType(layout.m_storage_type, report);
  return type == layout.m_storage_type ? type : GetTargetStorageType(HW_STORAGE_NAND, report);
}

uint64_t GetUsableStorageSize(const DA_REPORT& report, const Layout& layout) {
  const uint32_t type = StorageOf(report, layout);
  uint64_t size = GetStorageSize(report, type, layout.IsNewEMMCLayout());
  return type != HW_STORAGE_NAND || Take(kTableBlocks * NandBlock(report), &size) ? size : 0;
}

// From the last partition's begin up to the reserved ones. Nothing when they overlap.
std::optional<uint64_t> RoomOfLast(const RomFile& last, uint64_t usable, const Layout& layout) {
  for (const RomFile& rom : layout.m_rsv_rom_list) {
    if (!Take(rom.m_partition_size, &usable)) return std::nullopt;
  }
  return Take(OffsetInStorage(layout, last.m_begin_addr), &usable) ? std::optional(usable)
                                                                   : std::nullopt;
}

bool AdjustLastRomLen(uint64_t usable, Layout* layout) {
  const std::vector<const RomFile*> all = layout->FullRomList();
  if (all.empty()) return true;
  const std::optional<uint64_t> room = RoomOfLast(*all.back(), usable, *layout);
  // A super partition keeps the size that is erased.
  for (RomFile& rom : layout->m_rom_list) {
    if (room && &rom == all.back()) rom.m_partition_size = *room;
  }
  return room.has_value();
}

// The last ends at `end`, each other one where the next begins.
template <class Roms>
bool PlaceRsvRomsAtEnd(uint64_t end, Roms&& roms) {
  for (RomFile& rom : roms | std::views::reverse) {
    rom.m_end_addr = end;
    if (!Take(rom.m_partition_size, &end)) return false;
    rom.m_region_addr = rom.m_begin_addr = end;
  }
  return true;
}

// Where the pool for bad blocks has a size of its own, from the layout or from the agent. A layout
// that doesn't know the size of a block has counted them.
void ApplyBmtSize(const Layout::BmtSizeInfo& bmt, uint32_t target_block, RomFile* rom) {
  if (!Has(*rom, "BMTPOOL") || bmt.size == 0 || HasReservedMarker(bmt.size)) return;
  rom->m_partition_size = bmt.block_size != 0 ? bmt.size : uint64_t{bmt.block_count} * target_block;
  rom->m_region_addr = rom->m_begin_addr = 0xFFFF0000 | bmt.block_count;
  FuncTrace().Print("block number of BMT: 0x%lx, size of BMT: 0x%lx", rom->m_begin_addr,
                    rom->m_partition_size);
}

std::vector<RomFile> MergeRomLists(std::vector<RomFile> first, const std::vector<RomFile>& second) {
  if (!first.empty()) first.insert(first.end(), second.begin(), second.end());
  return first;
}

bool IsAtEndOfPackage(const RomFile& rom) { return Has(rom, "flashinfo") || Has(rom, "sgpt"); }

// --- One regulator for each kind of layout and storage. False when the layout is too large.

bool SCIPTInfoRegulator(const DA_REPORT& report, const Layout& layout,
                        std::vector<RomFile>* table) {
  *table = layout.m_sci_rom_list;
  return PlaceRsvRomsAtEnd(report.m_emmc_ua_size, *table | std::views::filter(IsAtEndOfPackage));
}

bool GPTEMMCPTInfoRegulator(uint64_t usable, Layout* layout, std::vector<RomFile>* table) {
  std::vector<RomFile> reserved = layout->m_rsv_rom_list;
  if (!AdjustLastRomLen(usable, layout) || !PlaceRsvRomsAtEnd(usable, reserved)) return false;
  *table = MergeRomLists(layout->m_rom_list, reserved);
  return true;
}

bool PMTNANDPTInfoRegulator(uint64_t usable, uint32_t block, Layout* layout,
                            std::vector<RomFile>* table) {
  std::vector<RomFile>& reserved = layout->m_rsv_rom_list;
  for (RomFile& rom : reserved) {
    rom.m_partition_size = (rom.m_begin_addr & 0xFFFF) * block;
    ApplyBmtSize(layout->m_bmt_size_info, block, &rom);
  }
  if (!AdjustLastRomLen(usable, layout)) return false;
  *table = MergeRomLists(layout->m_rom_list, reserved);
  if (!table->empty() && !reserved.empty() && Has(table->back(), "BMTPOOL")) {
    table->back().m_partition_size = 0;
  }
  return true;
}

bool PMTEMMCPTInfoRegulator(uint64_t usable, Layout* layout, std::vector<RomFile>* table) {
  if (layout->m_layout_file_type == LAYOUT_SCATTER_FILE) {
    for (RomFile& rom : layout->m_rsv_rom_list) {
      rom.m_partition_size = (rom.m_begin_addr & 0xFFFF) * kReservedUnit;
    }
  }
  if (!AdjustLastRomLen(usable, layout)) return false;
  std::vector<RomFile> roms;
  for (const RomFile* const rom : layout->FullRomList()) roms.push_back(*rom);
  *table = MergeRomLists(std::move(roms), layout->m_rsv_rom_list);
  return true;
}

bool Regulate(const DA_REPORT& report, Layout* layout, std::vector<RomFile>* table) {
  const uint64_t usable = GetUsableStorageSize(report, *layout);
  const uint32_t storage = StorageOf(report, *layout);
  const bool is_emmc = storage == HW_STORAGE_EMMC;
  if (layout->m_is_sci_dl && is_emmc) return SCIPTInfoRegulator(report, *layout, table);
  if (layout->IsGPTLayout()) return !is_emmc || GPTEMMCPTInfoRegulator(usable, layout, table);
  if (storage == HW_STORAGE_NAND) {
    return PMTNANDPTInfoRegulator(usable, NandBlock(report), layout, table);
  }
  if (storage == HW_STORAGE_NOR) {
    *table = MergeRomLists(layout->m_rom_list, layout->m_rsv_rom_list);
    return true;
  }
  return storage == HW_STORAGE_NONE || PMTEMMCPTInfoRegulator(usable, layout, table);
}

// A GPT has only the user area, and doesn't list the tables themselves.
bool IsExcludedRom(const RomFile& rom) {
  const std::string name = ToUpper(rom.m_name);
  return rom.m_part_id != EMMC_PART_USER || name == "PGPT" || name == "SGPT" || name == "MBR";
}

// Where the partition of an image ends. The last one's own size is only a placeholder.
class PartitionEnds {
 public:
  PartitionEnds(const DA_REPORT& report, const Layout& layout) {
    const std::vector<const RomFile*> all = layout.FullRomList();
    if (all.empty()) return;
    m_last = all.back();
    m_room_of_last = RoomOfLast(*m_last, GetUsableStorageSize(report, layout), layout).value_or(0);
    if (!layout.m_is_sci_dl || StorageOf(report, layout) != HW_STORAGE_EMMC) return;
    if (layout.m_is_combo_sci) m_limit = report.m_emmc_ua_size;
    for (const RomFile& rom : layout.m_sci_rom_list) {
      if (IsAtEndOfPackage(rom))
        m_limit = std::min(m_limit, report.m_emmc_ua_size) - rom.m_partition_size;
    }
  }

  // `rom` is one of the layout's, or the first block of a super partition.
  uint64_t Of(const RomFile& rom) const {
    const uint64_t end =
        rom.m_begin_addr + (&rom == m_last ? m_room_of_last : rom.m_partition_size);
    return IsAtEndOfPackage(rom) ? end : std::min(end, m_limit);
  }

 private:
  const RomFile* m_last = nullptr;
  uint64_t m_room_of_last = 0;
  uint64_t m_limit = UINT64_MAX;  // where a package's partitions at the end of the user area begin
};

STATUS_E CheckFits(const RomFile& rom, uint64_t length, uint64_t end) {
  if (Take(rom.m_begin_addr, &end) && length <= end) return S_DONE;
  return RefuseRom(
      S_NOT_ENOUGH_STORAGE_SPACE, rom,
      sys::Format("0x%lx bytes at 0x%lx don't fit into its partition.", length, rom.m_begin_addr));
}

void NoteFittedSizes(const std::vector<RomFile>& fitted, std::vector<RomFile>* roms) {
  for (size_t i = 0; i < fitted.size(); ++i) {
    RomFile& rom = (*roms)[i];
    rom.m_fitted_size = fitted[i].m_partition_size;
    rom.m_fitted_addr.reset();
    if (fitted[i].m_begin_addr != rom.m_begin_addr) rom.m_fitted_addr = fitted[i].m_begin_addr;
  }
}

}  // namespace

STATUS_E RegulatePTInfo(const DA_REPORT& report, Layout* layout, std::vector<RomFile>* table) {
  table->clear();
  if (!Regulate(report, layout, table)) return TooLarge();
  if (layout->IsGPTLayout()) std::erase_if(*table, IsExcludedRom);
  return S_DONE;
}

STATUS_E CheckImagesFit(const DA_REPORT& report, const Layout& layout) {
  const PartitionEnds ends(report, layout);
  Steps checks;
  for (const RomFile& rom : layout.m_rom_list) {
    if (rom.m_enable && rom.m_must_fit)
      checks.Fail(CheckFits(rom, GetRomFileRealLen(rom), ends.Of(rom)));
  }
  for (const std::span<const RomFile> blocks : layout.EnabledSuperPartitions()) {
    const RomFile& first = blocks.front();
    // All of its own size is erased.
    checks.Fail(CheckFits(first, first.m_partition_size, ends.Of(first)));
    for (const RomFile& block : blocks) {
      if (checks.ok()) checks.Fail(CheckFits(block, block.m_flu.length(), ends.Of(first)));
    }
  }
  return checks.result();
}

STATUS_E CalcReservedRomSize(const DA_REPORT& report, Layout* layout, uint64_t* reserved) {
  const bool is_nand = layout->m_storage_type == HW_STORAGE_NAND;
  const uint32_t block = is_nand ? NandBlock(report) : kReservedUnit;
  *reserved = is_nand ? kTableBlocks * block : 0;
  uint64_t left = GetStorageSize(report, layout->m_storage_type, layout->IsNewEMMCLayout());
  if (!Take(*reserved, &left)) return TooLarge();

  std::vector<RomFile>& roms = layout->m_rsv_rom_list;
  for (size_t i = 0; i < roms.size(); ++i) {
    RomFile& rom = roms[i];
    ApplyBmtSize(layout->m_bmt_size_info, block, &rom);
    // The addresses count blocks back from the end of the storage.
    if (rom.m_partition_size == 0) {
      const uint32_t next = i + 1 < roms.size() ? roms[i + 1].m_region_addr & 0xFFFF : 0;
      rom.m_partition_size = (static_cast<uint32_t>(rom.m_region_addr & 0xFFFF) - next) * block;
    }
    if (!Take(rom.m_partition_size, &left)) return TooLarge();
    *reserved += rom.m_partition_size;
  }

  const std::vector<const RomFile*> all = layout->FullRomList();
  if (all.empty()) return S_ROM_INFO_NOT_FOUND;
  const RomFile& last = *all.back();
  if (!Take(OffsetInStorage(*layout, last.m_region_addr), &left)) return TooLarge();
  if (const std::optional<size_t> index = layout->GetRomFileFromRomList(last.m_name)) {
    layout->m_rom_list[*index].m_partition_size = left;
  } else {
    // The first block keeps the size that is erased.
    for (RomFile& later : layout->m_super_boost_map.at(last.m_name) | std::views::drop(1)) {
      later.m_partition_size = left;
    }
  }
  return S_DONE;
}

void NoteFittedSizes(const Layout& fitted, Layout* layout) {
  NoteFittedSizes(fitted.m_rom_list, &layout->m_rom_list);
  NoteFittedSizes(fitted.m_rsv_rom_list, &layout->m_rsv_rom_list);
  for (auto& [name, blocks] : layout->m_super_boost_map) {
    NoteFittedSizes(fitted.m_super_boost_map.at(name), &blocks);
  }
}

}  // namespace burnkit
