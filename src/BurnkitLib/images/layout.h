// What a layout file says: the partitions of a target's storage, and which image goes where.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "BurnkitLib/images/general_setting.h"
#include "BurnkitLib/images/rom_file.h"
#include "BurnkitLib/images/rom_id.h"

namespace burnkit {

enum LayoutFileType : uint32_t {
  LAYOUT_SCATTER_FILE,  // the older text form
  LAYOUT_CONFIG_FILE,   // YAML
  LAYOUT_XML_SCATTER_FILE,
  LAYOUT_UNKNWON_FILE,
};
// By a file's first lines.
LayoutFileType UpdateLayoutFileType(std::string_view text);

// The last version in which partitions have linear addresses and belong to no part of the storage.
inline constexpr std::string_view kLastLinearVersion = "V1.1.1";

inline constexpr size_t kMostPartitions = 128;
inline constexpr uint32_t kNoPart = 255;  // the part id of a partition with a linear address

// Such an address is none: its partition is reserved, and its low 16 bits tell a size.
inline bool HasReservedMarker(uint64_t address) { return (address & 0xFFFF0000) == 0xFFFF0000; }

// Copies share the bytes of their images. A download works on one of its own, since it fits the
// partitions to its target.
struct Layout {
  // Behind the others, or among the reserved ones when it is reserved.
  void AddPartition(RomFile rom);

  // Places in m_rom_list. Ordinary images are the enabled ones but boot loaders and boot records.
  std::vector<size_t> OrdinaryImages() const;
  std::vector<size_t> FlashImages() const;  // with the boot records, as NAND and NOR take them
  std::vector<size_t> EnabledImages(uint32_t rom_type) const;

  // The blocks of each super partition that takes part, in the order of their names.
  std::vector<std::span<const RomFile>> EnabledSuperPartitions() const;
  // What a download writes beside boot loaders and boot records, in bytes.
  uint64_t OrdinaryLength() const;
  uint64_t SuperLength() const;
  // All partitions but the reserved ones. A super partition is there as its first block; a
  // package's come in the order of their addresses.
  std::vector<const RomFile*> FullRomList() const;
  // Whether this entry of m_rom_list lies in another part of an eMMC than the one before it. The
  // list begins in the first boot part.
  bool BeginsAnotherPart(size_t index) const;

  // The boot loader's image, which may not be loaded; null when the layout has none.
  const RomFile* Preloader() const {
    return m_preloader_index ? &m_rom_list[*m_preloader_index] : nullptr;
  }

  // The first partition of this name, and the first whose name begins like this.
  std::optional<size_t> GetRomFileFromRomList(std::string_view name) const;
  std::optional<size_t> GetRomIndexByName(std::string_view beginning) const;

  // An OTP area tells its size in the place of its address: the last such partition gets it there.
  void SetOTPSize(uint64_t size);
  // Whether a region of a package is set apart and takes no image. Notes the sizes that the pool
  // for bad blocks and the OTP area tell. `index` is for the log.
  bool IsSkipTheScatterRegionInit(const std::string& name, uint64_t start, uint32_t index);

  // For agents and partition tables.
  bool IsNewCombo() const;       // partitions belong to a part of the storage
  bool IsNewEMMCLayout() const;  // and that is an eMMC: only its user area counts as the storage
  bool IsGPTLayout() const;      // the last partition is the second GPT
  bool IsOnSdmmc() const {
    return m_storage_type == HW_STORAGE_EMMC || m_storage_type == HW_STORAGE_SDMMC;
  }

  std::vector<RomFile> m_rom_list;          // in the layout's order
  std::vector<RomFile> m_rsv_rom_list;      // reserved partitions, which no image goes into
  std::optional<size_t> m_preloader_index;  // in m_rom_list
  ROM_ID_Class m_rom_id;                    // of the main code image that was loaded last

  // Of a package. Its super partitions come in blocks, and take part when their first is enabled.
  bool m_is_sci_dl = false;
  bool m_is_combo_sci = false;
  std::map<std::string, std::vector<RomFile>> m_super_boost_map;
  std::vector<RomFile> m_sci_rom_list;  // all partitions, as its table has them: without images

  LayoutFileType m_layout_file_type = LAYOUT_UNKNWON_FILE;
  GeneralSetting m_general_setting;
  uint32_t m_bbchip_type = UNKNOWN_BBCHIP_TYPE;
  uint32_t m_storage_type = HW_STORAGE_NAND;
  bool m_names_storage = false;  // otherwise it is the connection's, where that isn't a NAND
  uint32_t m_boot_channel = 0;
  struct BmtSizeInfo {
    uint32_t block_count = 0;
    uint32_t block_size = 0;  // 0 in a text layout
    uint64_t size = 0;        // bytes; in a text layout the block count
    bool operator==(const BmtSizeInfo&) const = default;
  } m_bmt_size_info;                           // the pool for bad blocks of a NAND
  std::optional<BmtSizeInfo> m_connected_bmt;  // the same in the NAND that was connected last
  bool m_is_combo_nand = false;
  uint64_t m_otp_block_num = 0;
  std::map<std::string, uint32_t> m_slc_percentage;  // by partition
  bool m_has_ftl20_img = false;
  uint64_t m_ftl20_img_begin_addr = 0;
};

// Opens the files that are read while they are sent, so that one that is moved or deleted during a
// download still arrives. Nothing keeps others from changing one: its reader finds that out.
void CLockAllImageFiles(Layout* layout);

// Reads a YAML layout file, whole or not at all; the last-error message says what is wrong with it.
// `stop` is the caller's stop word.
STATUS_E ParseLayoutConfigFile(const std::string& text, const int* stop, Layout* layout);

// The same for a text layout, whose file name tells chip and storage.
STATUS_E ParseScatterFile(std::string_view text, std::string_view file_name, const int* stop,
                          Layout* layout);

// Say what is wrong with a layout, in the log and in the last-error message: with all of it, with a
// line of its file, counted from 1, or with a partition or its image.
STATUS_E RefuseLayout(STATUS_E status, const std::string& message);
STATUS_E RefuseLine(size_t line, const std::string& reason);
STATUS_E RefuseRom(STATUS_E status, const RomFile& rom, const std::string& reason);

// Whether the addresses can be right: S_DONE, or what is wrong with them.
STATUS_E ScatterValidateCheck(const Layout& layout);

}  // namespace burnkit
