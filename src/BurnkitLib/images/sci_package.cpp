#include "BurnkitLib/images/sci_package.h"

#include <algorithm>

#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/boot_loader.h"
#include "BurnkitLib/images/layout_enums.h"
#include "BurnkitLib/images/sci_unpacker.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint64_t kLargestInMemory = 2 << 20;

constexpr std::pair<std::string_view, uint32_t> kDefaultTypes[] = {
    {"DSP_BOOTLOADER", SV5_BL_BIN}, {"DSP_BL", SV5_BL_BIN}, {"EXT_BOOTLOADER", SV5_BL_BIN},
    {"BOOTLOADER", SV5_BL_BIN},     {"ANDROID", YAFFS_IMG}, {"SEC_RO", YAFFS_IMG},
    {"USRDATA", YAFFS_IMG},         {"android", YAFFS_IMG}, {"sec_ro", YAFFS_IMG},
    {"usrdata", YAFFS_IMG},
};

bool Has(const std::string& name, std::string_view word) { return name.find(word) != name.npos; }

uint32_t PartByAttribute(const SCI_PT_REGION_T& region) {
  const uint32_t part = region.m_part_attr;
  return part == EMMC_PART_BOOT1 || part == EMMC_PART_BOOT2 ? part : uint32_t{EMMC_PART_USER};
}

uint32_t UpdateRomTypeFromImgTypeTable(const RomFile& rom, const ImgTypeTable& types) {
  const auto name = [](const auto& row) -> std::string_view { return row.first; };
  const auto own = std::ranges::find(types, rom.m_name, name);
  if (own != types.end() && own->second != UNKNOWN_ROM) return static_cast<uint32_t>(own->second);
  if (rom.IsPreloader()) return SV5_BL_BIN;
  const auto row = std::ranges::find(kDefaultTypes, rom.BaseName(), name);
  return row == std::end(kDefaultTypes) ? uint32_t{NORMAL_ROM} : row->second;
}

class PackageReader {
 public:
  PackageReader(const FileLoadUnit& package, const ImgTypeTable& types, const int* stop,
                Layout* layout)
      : m_package(package), m_types(types), m_stop(stop), m_layout(*layout) {}

  STATUS_E Read();

 private:
  bool IsSkipped(size_t index, const SCI_PT_REGION_T& region);
  STATUS_E SuperBoostPartitionLegalCheck();
  RomFile EntryOf(size_t index, const SCI_PT_REGION_T& region) const;
  uint64_t PartitionSize(size_t index);
  STATUS_E InitRomFileList();
  STATUS_E SCI_Rom_Load(RomFile* rom, const SCI_PT_REGION_T& region) const;

  const FileLoadUnit& m_package;
  const ImgTypeTable& m_types;
  const int* const m_stop;
  Layout& m_layout;
  std::vector<SCI_PT_INFO_T> m_partitions;
};

// The blocks of a super partition go with the first: one of them may lie at an address that looks
// like a reserved partition's.
bool PackageReader::IsSkipped(size_t index, const SCI_PT_REGION_T& region) {
  const SCI_PT_INFO_T& partition = m_partitions[index];
  const SCI_PT_REGION_T& judged = region.m_sb_number != 0 ? partition.regions.front() : region;
  return m_layout.IsSkipTheScatterRegionInit(partition.name, judged.m_begin_addr,
                                             static_cast<uint32_t>(index));
}

// Regions ascend and don't overlap; those in the boot parts come before the user area's.
STATUS_E PackageReader::SuperBoostPartitionLegalCheck() {
  constexpr uint32_t kNotCompared = 0x5000;
  uint64_t last_begin = 0, last_end = 0;
  for (size_t i = 0; i < m_partitions.size(); ++i) {
    const char* const name = m_partitions[i].name.c_str();
    for (const SCI_PT_REGION_T& region : m_partitions[i].regions) {
      if (IsSkipped(i, region) || (region.m_part_attr & kNotCompared) != 0) continue;
      const uint64_t begin = region.m_begin_addr;
      const bool is_apart = region.m_part_attr != 0;
      if (last_begin != 0 && (last_begin >= begin || is_apart)) {
        return RefuseLayout(
            S_DL_SCAT_ADDR_IS_NOT_ASCENDING_ORDER,
            sys::Format("%s, region begin address is not ascending sorting sequence !!! begin "
                        "address(0X%016lX),last part begin address(0X%016lX).",
                        name, begin, last_begin));
      }
      if (last_end != 0 && (last_end >= begin || is_apart)) {
        return RefuseLayout(S_DL_LOAD_REGION_IS_OVERLAP,
                            sys::Format("%s, shift overlap with other region !!! begin "
                                        "address(0X%016lX),last part end address(0X%016lX).",
                                        name, begin, last_end));
      }
      last_begin = begin;
      if (!is_apart) last_end = std::max<uint64_t>(begin + region.m_data_len, 1) - 1;
    }
  }
  return S_DONE;
}

RomFile PackageReader::EntryOf(size_t index, const SCI_PT_REGION_T& region) const {
  RomFile rom;
  rom.m_name = m_partitions[index].name;
  rom.m_rom_type = UpdateRomTypeFromImgTypeTable(rom, m_types);
  std::string_view base_name = rom.m_name;
  rom.m_part_id = ParsePartitionType(&base_name);
  if (rom.m_rom_type == SV5_BL_BIN && base_name == rom.m_name) {
    rom.m_part_id = PartByAttribute(region);
  }
  rom.m_region_addr = rom.m_begin_addr = region.m_begin_addr;
  const uint32_t type = region.m_cont_type;
  rom.m_enable = type != 6 && type != 7 && type != 9;
  rom.m_is_reserved = type == 9 || Has(rom.m_name, "BMTPOOL") || Has(rom.m_name, "OTP") ||
                      Has(rom.m_name, "flashinfo");
  rom.m_must_fit = rom.m_rom_type != SV5_BL_BIN;
  rom.m_flu = m_package;
  if (!rom.m_flu.Narrow(region.m_file_offset, region.m_data_len)) rom.m_flu.Unload();
  return rom;
}

// Up to the next one where there is such a one, else what the package says.
uint64_t PackageReader::PartitionSize(size_t index) {
  const SCI_PT_REGION_T& first = m_partitions[index].regions.front();
  if (index + 1 == m_partitions.size()) return first.m_part_size;
  const std::vector<SCI_PT_REGION_T>& next = m_partitions[index + 1].regions;
  const bool follows =
      next.front().m_begin_addr > first.m_begin_addr &&
      std::ranges::none_of(next, [&](const auto& region) { return IsSkipped(index + 1, region); });
  return follows ? next.front().m_begin_addr - first.m_begin_addr : first.m_part_size;
}

STATUS_E PackageReader::SCI_Rom_Load(RomFile* rom, const SCI_PT_REGION_T& region) const {
  if (IsLoadStopped(m_stop)) return S_STOP;
  const bool is_loader = rom->m_rom_type == SV5_BL_BIN;
  STATUS_E result = S_DONE;
  if (!rom->m_flu.IsLoaded()) {
    result = region.m_data_len == 0 ? S_INVALID_ARGUMENTS : S_BKHND_FILE_LOAD_FAIL;
  } else if (region.m_sb_number == 0) {
    result = rom->m_flu.SCILoad(is_loader ? FileLoadUnit::kLargestInMemory : kLargestInMemory);
  }
  if (result == S_DONE && is_loader) {
    result = UpdateRomFileInfoByPreloader(rom, m_layout.m_bbchip_type, m_stop);
  }
  if (result != S_DONE) {
    return RefuseLayout(result, sys::Format("rom name(%s) SCILoad fail.%s(%d)", rom->m_name.c_str(),
                                            StatusToString(result), result));
  }
  rom->m_end_addr = rom->m_begin_addr + rom->m_flu.length() - 1;
  return region.m_sb_number == 0 ? CheckWhole(*rom) : S_DONE;
}

STATUS_E PackageReader::InitRomFileList() {
  for (size_t i = 0; i < m_partitions.size(); ++i) {
    const uint64_t size = PartitionSize(i);
    for (const SCI_PT_REGION_T& region : m_partitions[i].regions) {
      RomFile rom = EntryOf(i, region);
      rom.m_partition_size = size;
      if (IsSkipped(i, region) || Has(rom.m_name, "flashinfo")) {
        m_layout.m_rsv_rom_list.push_back(std::move(rom));
        continue;
      }
      // A super partition can be enabled later without being loaded again.
      const bool is_block = region.m_sb_number != 0;
      if (rom.m_enable || (is_block && rom.m_flu.IsLoaded())) {
        const STATUS_E result = SCI_Rom_Load(&rom, region);
        if (result != S_DONE) return result;
      }
      if (!is_block && rom.IsPreloader()) m_layout.m_preloader_index = m_layout.m_rom_list.size();
      (is_block ? m_layout.m_super_boost_map[rom.m_name] : m_layout.m_rom_list).push_back(rom);
    }
  }
  return S_DONE;
}

STATUS_E PackageReader::Read() {
  std::vector<uint8_t> head(std::min<uint64_t>(m_package.length(), kSCIHeaderBLBufLen));
  if (!head.empty() && !m_package.GetDLFileContentByOffset(0, head)) {
    return RefuseLayout(S_BKHND_FILE_LOAD_FAIL, "fail to read file from " + m_package.filepath());
  }
  SCIContents contents;
  STATUS_E result = GeneratePTInfoMap(head, &contents);
  if (result != S_DONE) return result;
  m_partitions = std::move(contents.partitions);
  m_layout.m_is_sci_dl = true;
  m_layout.m_is_combo_sci = contents.is_combo;
  m_layout.m_bbchip_type = BBChipIDMap::FindByName(contents.platform_name).m_bbchip_type;
  m_layout.m_storage_type = StringToStorageType(contents.storage_type_name);
  m_layout.m_names_storage = true;
  for (const auto& [name, regions] : m_partitions) {
    RomFile& partition = m_layout.m_sci_rom_list.emplace_back();
    partition.m_name = name;
    partition.m_begin_addr = regions.front().m_begin_addr;
    partition.m_partition_size = regions.front().m_part_size;
    partition.m_part_id = PartByAttribute(regions.front());
  }
  result = SuperBoostPartitionLegalCheck();
  return result != S_DONE ? result : InitRomFileList();
}

}  // namespace

STATUS_E ParsePackage(const FileLoadUnit& package, const ImgTypeTable& types, const int* stop,
                      Layout* layout) {
  return PackageReader(package, types, stop, layout).Read();
}

}  // namespace burnkit
