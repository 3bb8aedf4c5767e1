// The block at the end of a preloader that holds its records for the memory controller.
#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace burnkit {

// It points into the preloader's bytes.
struct EMIBloaderInfo {
  static constexpr int kUnknownVersion = 24;
  static constexpr int kUnknownSubVersion = 9;
  static constexpr size_t kHeaderSize = 112;

  std::string m_emi_cfg_file;
  int m_bloader_ver = kUnknownVersion;  // 0: the preloader has no records of its own
  int m_bloader_sub_ver = kUnknownSubVersion;
  uint32_t m_num_emi_settings = 0;
  uint32_t m_emi_cfg_info_length = 0;  // of the block, with its header
  std::span<const uint8_t> m_records;  // from behind the header to the end of the preloader
};

// A block that doesn't lie inside the image has the unknown version.
EMIBloaderInfo ParseEMIInforFromBloaderBuff(const std::string& file,
                                            std::span<const uint8_t> image);

std::string BloaderInfoVerToString(int version);
std::string BloaderInfoSubVerToString(int sub_version);

}  // namespace burnkit
