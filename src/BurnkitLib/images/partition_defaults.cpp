#include "BurnkitLib/images/partition_defaults.h"

#include <algorithm>

#include "BurnkitLib/images/rom_file.h"

namespace burnkit {
namespace {

struct FileNames {
  std::string_view partition, prefixes, excluded_suffixes = {};
};
constexpr FileNames kFileNames[] = {
    {"PRELOADER", "preloader"},
    {"DSP_BL", "DSP_BL"},
    {"MBR", "MBR"},
    {"EBR1", "EBR1"},
    {"EBR2", "EBR2"},
    {"UBOOT", "uboot,u-boot,lk,bootloader"},
    {"BOOTIMG", "boot", "nonsecure"},
    {"BOOT", "boot", "nonsecure"},
    {"RECOVERY", "recovery", "nonsecure"},
    {"SEC_RO", "secro"},
    {"SECRO", "secro"},
    {"secstatic", "secro"},
    {"ANDROID", "system"},
    {"SYSTEM", "system"},
    {"system", "system"},
    {"LOGO", "logo"},
    {"logo", "logo"},
    {"CACHE", "cache"},
    {"USRDATA", "userdata"},
    {"USERDATA", "userdata"},
    {"data", "userdata"},
    {"TEE1", "tz,tz.img"},
    {"TEE2", "tz,tz.img"},
};

struct Types {
  std::string_view partition;
  uint32_t operation, rom_type;
};
constexpr Types kTypes[] = {
    {"PRELOADER", BOOTLOADERS, SV5_BL_BIN},
    {"DSP_BL", BOOTLOADERS, SV5_BL_BIN},
    {"MBR", UPDATE, NORMAL_ROM},
    {"EBR1", UPDATE, NORMAL_ROM},
    {"EBR2", UPDATE, NORMAL_ROM},
    {"UBOOT", UPDATE, NORMAL_ROM},
    {"BOOTIMG", UPDATE, NORMAL_ROM},
    {"RECOVERY", UPDATE, NORMAL_ROM},
    {"SEC_RO", UPDATE, YAFFS_IMG},
    {"LOGO", UPDATE, NORMAL_ROM},
    {"ANDROID", UPDATE, YAFFS_IMG},
    {"CACHE", UPDATE, YAFFS_IMG},
    {"USRDATA", UPDATE, YAFFS_IMG},
    {"FAT", UPDATE, UBI_IMG},
    {"TEE1", UPDATE, NORMAL_ROM},
    {"TEE2", UPDATE, NORMAL_ROM},
    {"__NODL_NVRAM", BINREGION, NORMAL_ROM},
    {"__NODL_PRO_INFO", PROTECTED, NORMAL_ROM},
    {"__NODL_PROTECT_F", PROTECTED, YAFFS_IMG},
    {"__NODL_PROTECT_S", PROTECTED, YAFFS_IMG},
    {"__NODL_SECCFG", INVISIBLE, NORMAL_ROM},
    {"__NODL_MISC", INVISIBLE, NORMAL_ROM},
    {"__NODL_EXPDB", INVISIBLE, NORMAL_ROM},
    {"__NODL_CACHE", INVISIBLE, NORMAL_ROM},
    {"__NODL_FAT", INVISIBLE, NORMAL_ROM},
    {"__NODL_OTP", RESERVED, NORMAL_ROM},
    {"__NODL_RSV_OTP", RESERVED, NORMAL_ROM},
    {"__NODL_PMT", RESERVED, NORMAL_ROM},
    {"__NODL_RSV_PMT", RESERVED, NORMAL_ROM},
    {"__NODL_BMTPOOL", RESERVED, NORMAL_ROM},
    {"__NODL_RSV_BMTPOOL", RESERVED, NORMAL_ROM},
};

// All other partitions hold a NORMAL_ROM.
struct TypesByStorage {
  std::string_view partition;
  uint32_t on_nand, elsewhere;
};
constexpr TypesByStorage kTypesByStorage[] = {
    {"PRELOADER", SV5_BL_BIN, SV5_BL_BIN},
    {"DSP_BL", SV5_BL_BIN, SV5_BL_BIN},
    {"PROTECT_F", YAFFS_IMG, EXT4_IMG},
    {"PROTECT_S", YAFFS_IMG, EXT4_IMG},
    {"FAT", UBI_IMG, FAT_IMG},
};

template <class Row, size_t size, class Value>
Value Find(const Row (&rows)[size], std::string_view partition, Value Row::*column,
           std::type_identity_t<Value> otherwise) {
  const Row* const row = std::ranges::find(rows, partition, &Row::partition);
  return row == std::end(rows) ? otherwise : row->*column;
}

}  // namespace

std::string_view ImagePrefix(std::string_view partition) {
  return Find(kFileNames, partition, &FileNames::prefixes, {});
}

std::string_view ImageSuffix(std::string_view partition) {
  return Find(kFileNames, partition, &FileNames::excluded_suffixes, {});
}

uint32_t RomOperType(std::string_view partition) {
  return Find(kTypes, partition, &Types::operation, UNKNOWN_PARTITION_OPERATION);
}

uint32_t RomDefaultType(std::string_view partition) {
  return Find(kTypes, partition, &Types::rom_type, UNKNOWN_ROM);
}

uint32_t QueryDefaultRomType(std::string_view storage, std::string_view partition) {
  const auto column =
      storage == "HW_STORAGE_NAND" ? &TypesByStorage::on_nand : &TypesByStorage::elsewhere;
  return Find(kTypesByStorage, partition, column, NORMAL_ROM);
}

}  // namespace burnkit
