#include "BurnkitLib/images/layout_enums.h"

#include <algorithm>
#include <iterator>

#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/images/rom_file.h"
#include "System/text.h"

namespace burnkit {
namespace {

struct Word {
  std::string_view text;
  uint32_t value;
};

constexpr Word kStorages[] = {
    {"NOR", HW_STORAGE_NOR},     {"NAND", HW_STORAGE_NAND}, {"EMMC", HW_STORAGE_EMMC},
    {"SDMMC", HW_STORAGE_SDMMC}, {"UFS", HW_STORAGE_UFS},
};

constexpr uint32_t kUnknownBootChannel = 5;
constexpr Word kBootChannels[] = {
    {"MSDC_0", 0}, {"MSDC_1", 1}, {"MSDC_2", 2}, {"MSDC_3", 3}, {"MSDC_4", 4},
};

constexpr Word kRomTypes[] = {
    {"NORMAL_ROM", NORMAL_ROM}, {"SV5_BL_BIN", SV5_BL_BIN}, {"YAFFS_IMG", YAFFS_IMG},
    {"MBR_BIN", MBR_BIN},       {"UBI_IMG", UBI_IMG},       {"EXT4_IMG", EXT4_IMG},
    {"FAT_IMG", FAT_IMG},       {"F2FS_IMG", F2FS_IMG},     {"FTL20_IMG", FTL20_IMG},
};

constexpr Word kPartitionOperations[] = {
    {"BOOTLOADERS", BOOTLOADERS}, {"UPDATE", UPDATE},       {"KEEPVISIBLE", UPDATE},
    {"INVISIBLE", INVISIBLE},     {"PROTECTED", PROTECTED}, {"RESERVED", RESERVED},
    {"BINREGION", BINREGION},
};

constexpr Word kEMMCParts[] = {
    {"EMMC_BOOT_1", EMMC_PART_BOOT1}, {"EMMC_BOOT_2", EMMC_PART_BOOT2},
    {"EMMC_RPMB", EMMC_PART_RPMB},    {"EMMC_GP1", EMMC_PART_GP1},
    {"EMMC_GP2", EMMC_PART_GP2},      {"EMMC_GP3", EMMC_PART_GP3},
    {"EMMC_GP4", EMMC_PART_GP4},      {"EMMC_USER", EMMC_PART_USER},
    {"EMMC_BOOT1_BOOT2", 10},
};

constexpr Word kUFSParts[] = {
    {"UFS_LU0", 1},
    {"UFS_LU1", 2},
    {"UFS_LU2", 3},
    {"UFS_LU0_LU1", 5},
};

constexpr Word kDownloadTypes[] = {{"LOW_PAGE", LOW_PAGE}, {"FULL_PAGE", FULL_PAGE}};

template <size_t size>
uint32_t Find(const Word (&words)[size], std::string_view text, uint32_t unknown) {
  const Word* const word = std::ranges::find(words, text, &Word::text);
  return word == std::end(words) ? unknown : word->value;
}

template <size_t size>
uint32_t FindInAnyCase(const Word (&words)[size], std::string_view text, uint32_t unknown) {
  const Word* const word = std::ranges::find_if(
      words, [&](const Word& word) { return sys::EqualsIgnoringCase(word.text, text); });
  return word == std::end(words) ? unknown : word->value;
}

}  // namespace

uint32_t QueryStorageEnumValue(std::string_view storage) {
  return FindInAnyCase(kStorages, storage, HW_STORAGE_NONE);
}

uint32_t QueryBootChannelEnumValue(std::string_view boot_channel) {
  return FindInAnyCase(kBootChannels, boot_channel, kUnknownBootChannel);
}

uint32_t QueryBBChipEnumValue(std::string_view platform) {
  return BBChipIDMap::FindByName(platform).m_bbchip_type;
}

uint32_t StrToRomType(std::string_view type) { return Find(kRomTypes, type, UNKNOWN_ROM); }

uint32_t StrToPartitionOperation(std::string_view operation) {
  return Find(kPartitionOperations, operation, UNKNOWN_PARTITION_OPERATION);
}

uint32_t StrToEMMCPart(std::string_view region) {
  return Find(kEMMCParts, region, EMMC_PART_UNKNOWN);
}

uint32_t StrToUFSPart(std::string_view region) { return Find(kUFSParts, region, 0); }

uint32_t StrToDownloadType(std::string_view type) { return Find(kDownloadTypes, type, 0); }

uint32_t StringToStorageType(std::string_view text) {
  constexpr std::pair<std::string_view, uint32_t> kWords[] = {
      {"EMMC", HW_STORAGE_EMMC},   {"emmc", HW_STORAGE_EMMC}, {"SDMMC", HW_STORAGE_SDMMC},
      {"sdmmc", HW_STORAGE_SDMMC}, {"NOR", HW_STORAGE_NOR},   {"nor", HW_STORAGE_NOR},
      {"NAND", HW_STORAGE_NAND},   {"nand", HW_STORAGE_NAND}};
  for (const auto& [word, type] : kWords) {
    if (text.find(word) != text.npos) return type;
  }
  return HW_STORAGE_NONE;
}

uint32_t ParsePartitionType(std::string_view* name) {
  constexpr std::pair<std::string_view, uint32_t> kEndings[] = {
      {"_BOOTP1", EMMC_PART_BOOT1}, {"_BOOTP2", EMMC_PART_BOOT2}, {"_RPMB", EMMC_PART_RPMB},
      {"_GP1", EMMC_PART_GP1},      {"_GP2", EMMC_PART_GP2},      {"_GP3", EMMC_PART_GP3},
      {"_GP4", EMMC_PART_GP4},      {"_USER", EMMC_PART_USER}};
  for (const auto& [ending, part] : kEndings) {
    const size_t place = name->find(ending);
    if (place == name->npos) continue;
    *name = name->substr(0, place);
    return part;
  }
  return EMMC_PART_USER;
}

}  // namespace burnkit
