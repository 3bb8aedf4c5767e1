// What the main code image, the one called "ROM", says of itself.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/images/signed_image.h"

namespace burnkit {

// A new one knows nothing. A header that doesn't fit into the image counts as absent.
struct ROM_ID_Class {
  // A flash device: its manufacturer and three device codes.
  using FlashKey = std::array<uint16_t, 4>;
  struct FATInfo {
    uint32_t address, length;
  };
  struct SecInfo {
    uint32_t version;
    std::array<uint8_t, 84> record;
    Stretch head, tail;  // where the image has it, and its copy
  };
  struct EMIInfo {
    uint32_t version;
    std::vector<uint32_t> registers;  // in the order of that version
  };

  ROM_ID_Class() = default;
  // Reads the head and the tail of the image. What it doesn't find stays unknown.
  explicit ROM_ID_Class(const FileLoadUnit& image);

  // It has security information, but not the identity that belongs to it.
  bool IsCorrupted() const {
    return m_sec_info && !(m_bbchip_id.IsKnown() && m_rom_info_ver >= 5 && (m_rom_flags & 1));
  }

  BBChipID m_bbchip_id;
  std::string m_rom_custom_name, m_rom_bbchip_name, m_rom_platform_id, m_rom_project_id;
  std::map<FlashKey, FATInfo> m_FATInfoMap;
  uint64_t m_rom_tail_len = 0;  // bytes at the image's end that aren't written

  // Of the newer header, near the image's start.
  int m_rom_info_ver = 0;
  Stretch m_rom_info;
  uint32_t m_rom_flags = 0;  // from version 5 on

  std::optional<SecInfo> m_sec_info;
  std::optional<EMIInfo> m_emi_info;
  bool m_is_signature_present = false;  // beside any image of the layout

 private:
  bool LoadID_New(const FileLoadUnit& image, std::span<const uint8_t> head);
  void LoadID_Old(const FileLoadUnit& image);
  void LoadOldFlashes(std::span<const uint8_t> table);
  void LoadSecInfo(std::span<const uint8_t> head);
  void LoadEMIInfo(std::span<const uint8_t> head);
  void SplitPlatformID();
  bool FindChip();
  void DumpFlashes() const;
};

}  // namespace burnkit
