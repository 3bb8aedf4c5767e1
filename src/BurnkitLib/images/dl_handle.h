// A layout with its images: what a download writes, and where.
#pragma once

#include <list>
#include <string>

#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/host/locks.h"
#include "BurnkitLib/images/bl_handle.h"
#include "BurnkitLib/images/layout.h"
#include "BurnkitLib/images/sci_package.h"
#include "burnkit/handles.h"

namespace burnkit {

// The exported functions take m_rwlock: to read for queries and downloads, to write for changes.
// The operations themselves take no lock. An image's index is its place in m_rom_list.
struct DL_HANDLE : Layout {
  DL_HANDLE() = default;
  DL_HANDLE(const DL_HANDLE&) = delete;

  // Replaces the layout and unloads all images. A layout that doesn't load whole leaves the handle
  // as it was.
  STATUS_E LoadScatter(const char* scatter_filepath, const char* bbchip_name);
  // The same from a package, whose images are loaded with it and can't be replaced.
  STATUS_E LoadSCIScatter(const char* sci_filepath);

  // Puts an image into a partition and enables it. After a failure the partition holds none.
  STATUS_E Rom_Load(uint16_t index, const char* filepath);
  STATUS_E Rom_Unload(uint16_t index);
  void Rom_UnloadAll();
  // Loads the enabled images again whose files have changed, up to the first that can't be loaded
  // now. Not for packages: another one may have other partitions.
  STATUS_E AutoReloadUpdatedImage();
  // Loads the images that lie beside the layout file, under the names that it gives them; beside a
  // text layout those whose names fit a partition's.
  STATUS_E AutoLoadRomImages(const char* scatter_filepath);
  // Loads the images that are called like their partitions, of the types in the mask, from a
  // folder or from that of a file.
  STATUS_E AutoLoadByScatRegionName(const char* folder, uint8_t rom_type_mask);
  STATUS_E Rom_SetEnableAttr(uint16_t index, uint32_t enable);  // reserved partitions count behind
  STATUS_E Rom_SetEnableAttrByRomName(const char* name, uint32_t enable);

  // The caller's own types for the images of packages, by name.
  STATUS_E ImgTypeTblEntryAdd(const char* name, int rom_type);
  void ImgTypeTblEntryList() const;  // to the log

  // Whether a download may begin. `rom_info`, when given, tells the image that isn't ready.
  STATUS_E IsReady(ROM_INFO* rom_info, bool check_if_updated) const;

  // Compares an image with the sum that the caller expects. A download then compares what it sends.
  STATUS_E VerifyROMMemBuf(const RomChecksumArg* arg);
  // Loads a layout with its images and sums them.
  STATUS_E CalculateROMsMemBuf(const ROMS_MEM_BUF_ARG* arg, ROMS_MEM_BUF_RESULT* result);

  STATUS_E Rom_GetInfo(uint16_t index, ROM_INFO* info) const;
  STATUS_E Rom_GetInfoAll(ROM_INFO* infos, uint16_t capacity) const;  // reserved partitions, too
  size_t GetAllRomPartCount() const {
    return m_rom_list.size() + m_super_boost_map.size() + m_rsv_rom_list.size();
  }
  STATUS_E GetPlatformInfo(PlatformInfo* info) const;
  STATUS_E GetScatterInfo(ScatterInfo* info) const;

  STATUS_E SetPacketLength(uint16_t length);
  void SetCallback(const FileCallbacks& callbacks);
  void DumpDebug() const;  // all images, to the log

  std::string m_scatter_filepath;

  uint8_t m_checksum_level = 0;  // bit 1: kVerifyAtEnd
  // Callers can set these two, but nothing goes by them.
  uint32_t m_packet_length = 1024;
  bool m_bCompareProjectId = true;
  FileCallbacks m_callbacks;  // for every image
  ImgTypeTable m_img_type_tbl;
  BL_HANDLE m_bl_handle;
  int* m_p_stop_flag = nullptr;

  mutable rwlock_class m_rwlock{"DL_HANDLE->"};

  // For connections, which may outlive it: they hold weak pointers to it.
  const std::shared_ptr<DL_HANDLE> m_self{std::make_shared<char>(), this};
  // The connection that used it last, null once that has ended. Connections may share a layout, so
  // this has a lock of its own.
  void SetConnection(std::weak_ptr<BURNKIT_API_HANDLE> connection);
  std::shared_ptr<BURNKIT_API_HANDLE> GetConnection() const;

 private:
  STATUS_E ReadLayoutFile(const std::string& filepath, std::string* text) const;
  void Adopt(Layout layout);
  STATUS_E LoadScatterRomImages(const std::string& folder);           // beside a text layout
  STATUS_E LoadCfgRomImage(const std::string& folder);                // beside a YAML layout
  STATUS_E TryRom_Load(uint16_t index, const std::string& filepath);  // a failure changes no image
  STATUS_E LoadRomFile(uint16_t index, const std::string& filepath);
  STATUS_E LoadIdentity(RomFile* rom);
  STATUS_E CheckIdentity(const RomFile& rom) const;
  STATUS_E ReloadIfUpdated(uint16_t index);  // after a failure the image is the one before
  void UpdateRomFileInfoByFileLoadUnit(uint16_t index);
  STATUS_E RomFileAddressLegalCheck(uint16_t index) const;
  void Describe(const RomFile& rom, size_t index, ROM_INFO* info) const;
  void DumpDebug(size_t index) const;

  std::vector<ROM_CHECKSUM_INFO> m_checksum_list;  // of the last calculation
  mutable std::mutex m_connection_lock;
  std::weak_ptr<BURNKIT_API_HANDLE> m_bk_handle;
};

// `index` is for the functions that take one.
void UpdateRomInfoValueByRomFile(const RomFile& rom, size_t index, ROM_INFO* info);

// Layouts for several chips. They stay the caller's. The functions take the lock of each layout
// while they look at it.
struct DL_HANDLE_LIST {
  STATUS_E Add(DL_HANDLE* handle);
  STATUS_E Delete(DL_HANDLE* handle);
  STATUS_E CheckHandle(const DL_HANDLE* handle) const;  // S_DONE when it isn't in the list
  // S_DLIST_SAME_BBCHIP_SW_VER when there is a layout for the same chip.
  STATUS_E CheckChip(const DL_HANDLE* handle) const;

  // The first failure.
  STATUS_E CheckAllHandleReady(ROM_INFO* rom_info, bool check_if_updated) const;
  // The first layout that was made for the target's chip. Here as above, one with an image "ROM"
  // is for the revision that this names.
  STATUS_E CompareAllBBChipHWID(const BBChipID& target, DL_HANDLE** handle) const;

  std::list<DL_HANDLE*> m_handles;
  mutable rwlock_class m_rwlock{"DL_HANDLE_LIST->"};
};

}  // namespace burnkit
