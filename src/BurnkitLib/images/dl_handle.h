// A layout with its images: what a download writes, and where.
#pragma once

#include <list>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "BurnkitLib/host/locks.h"
#include "BurnkitLib/images/general_setting.h"
#include "BurnkitLib/images/rom_file.h"
#include "burnkit/handles.h"

namespace burnkit {

enum LayoutFileType : uint32_t {
  LAYOUT_SCATTER_FILE,
  LAYOUT_CONFIG_FILE,
  LAYOUT_XML_SCATTER_FILE,
  LAYOUT_UNKNWON_FILE,
};

// The exported functions take m_rwlock: to read for queries and downloads, to write for changes.
// The operations themselves take no lock. An image's index is its place in m_rom_list.
struct DL_HANDLE {
  DL_HANDLE() = default;
  DL_HANDLE(const DL_HANDLE&) = delete;

  // Replaces the layout and unloads all images. A layout that doesn't load whole leaves the handle
  // as it was.
  STATUS_E LoadScatter(const char* scatter_filepath, const char* bbchip_name);

  STATUS_E Rom_Load(uint16_t index, const char* filepath);
  STATUS_E Rom_Unload(uint16_t index);
  void Rom_UnloadAll();
  STATUS_E AutoLoadRomImages(const char* scatter_filepath);
  STATUS_E Rom_SetEnableAttr(uint16_t index, uint32_t enable);
  STATUS_E Rom_SetEnableAttr(const char* name, uint32_t enable);

  // Whether a download may begin. `rom_info`, when given, tells the image that isn't ready.
  STATUS_E IsReady(ROM_INFO* rom_info, bool check_if_updated) const;

  STATUS_E Rom_GetInfo(uint16_t index, ROM_INFO* info) const;
  STATUS_E Rom_GetInfoAll(ROM_INFO* infos, uint16_t capacity) const;
  size_t GetAllRomPartCount() const { return m_rom_list.size() + m_rsv_rom_list.size(); }
  STATUS_E GetPlatformInfo(PlatformInfo* info) const;
  STATUS_E GetScatterInfo(ScatterInfo* info) const;
  bool IsNewCombo() const;  // for the agents of some chips
  // The boot loader's image, which may not be loaded; null when the layout has none.
  const RomFile* Preloader() const {
    return m_preloader_index ? &m_rom_list[*m_preloader_index] : nullptr;
  }

  STATUS_E SetPacketLength(uint16_t length);
  void SetCallback(const FileCallbacks& callbacks);
  void DumpDebug() const;

  std::vector<RomFile> m_rom_list;          // in the layout's order
  std::vector<RomFile> m_rsv_rom_list;      // reserved partitions, which no image goes into
  std::optional<size_t> m_preloader_index;  // in m_rom_list

  std::string m_scatter_filepath;
  LayoutFileType m_layout_file_type = LAYOUT_UNKNWON_FILE;
  GeneralSetting m_general_setting;
  uint32_t m_bbchip_type = UNKNOWN_BBCHIP_TYPE;
  uint32_t m_storage_type = HW_STORAGE_NAND;
  uint32_t m_boot_channel = 0;
  struct {
    uint32_t block_count = 0;
    uint32_t block_size = 0;
    uint64_t size = 0;
  } m_bmt_size_info;  // the pool for bad blocks of a NAND
  bool m_is_combo_nand = false;
  uint64_t m_otp_block_num = 0;
  std::map<std::string, uint32_t> m_slc_percentage;  // by partition
  bool m_has_ftl20_img = false;
  uint64_t m_ftl20_img_begin_addr = 0;

  uint32_t m_packet_length = 1024;
  uint8_t m_checksum_level = 0;
  bool m_bCompareProjectId = true;
  FileCallbacks m_callbacks;  // for every image
  int* m_p_stop_flag = nullptr;
  BURNKIT_API_HANDLE* m_bk_handle = nullptr;  // the connection that uses it, while there is one

  mutable rwlock_class m_rwlock{"DL_HANDLE->"};
};

// Layouts for several chips. They stay the caller's.
struct DL_HANDLE_LIST {
  std::list<DL_HANDLE*> m_handles;
  mutable rwlock_class m_rwlock{"DL_HANDLE_LIST->"};
};

}  // namespace burnkit
