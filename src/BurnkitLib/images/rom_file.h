// One partition of a layout, with the image that goes into it.
#pragma once

#include <optional>
#include <string>

#include "BurnkitLib/images/boot_loader_headers.h"
#include "BurnkitLib/images/file_load_unit.h"
#include "burnkit/enums.h"

namespace burnkit {

enum Partition_Operation_E : uint32_t {
  BOOTLOADERS,
  UPDATE,
  INVISIBLE,
  PROTECTED,
  RESERVED,
  BINREGION,
  UNKNOWN_PARTITION_OPERATION,
};

// Which pages of a NAND's blocks an image goes into.
enum DownloadType : uint32_t { LOW_PAGE = 1, FULL_PAGE };

inline constexpr char kNoFile[] = "NONE";

struct RomFile {
  std::string m_name;       // of the partition
  std::string m_file_name;  // that the layout wants, or kNoFile
  uint64_t m_region_addr = 0;
  bool m_is_relative_addr = false;  // m_region_addr counts from the end of the partition before
  uint64_t m_begin_addr = 0;
  uint64_t m_end_addr = 0;  // of the image's last byte; 0 when none is loaded
  uint64_t m_partition_size = 0;
  // What became of them on the target for which the layout was fitted last. Only queries tell it.
  std::optional<uint64_t> m_fitted_addr, m_fitted_size;
  uint32_t m_rom_type = NORMAL_ROM;
  uint32_t m_part_id = EMMC_PART_UNKNOWN;
  uint32_t m_operation_type = UNKNOWN_PARTITION_OPERATION;
  uint32_t m_download_type = 0;  // 0 when the layout leaves it open
  bool m_enable = false;         // the image is written
  bool m_is_download = false;    // an image may be loaded
  bool m_is_reserved = false;
  bool m_boundary_check = false;  // when it is loaded, against the partition that follows
  bool m_must_fit = false;        // the layout wants that check, also where none follows
  BootLoaderHeaders m_bl_headers;
  FileLoadUnit m_flu;
  HostRomCheckSum m_checksum;

  bool IsRsv() const { return m_name.find("_RSV") != std::string::npos; }  // reserved by its name
  bool IsLoaded() const { return m_flu.IsLoaded() && m_end_addr != 0; }
  // Without the ending by which a package names a part of the storage.
  std::string_view BaseName() const;
  bool IsPreloader() const;
  bool IsMainCode() const;  // the one that carries the phone's identity
};

// What the image takes on the storage: a sparse one is longer there than its file, a signed one
// shorter.
uint64_t GetRomFileRealLen(const RomFile& rom);

// S_BKHND_FILE_LOAD_FAIL for a sparse image that has lost its end, as a copy does that broke off.
// One that is enciphered, or too large to be asked for through callbacks, only shows that when it
// has been sent.
STATUS_E CheckWhole(const RomFile& rom);
STATUS_E RefuseCutImage(const RomFile& rom);  // says so

}  // namespace burnkit
