// What the headers at the start of a boot loader say of it.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

namespace burnkit {

// The kinds of boot loader that the host tells apart.
enum : uint16_t { kPreloaderFile = 1, kDspLoaderFile = 3 };

// All zero where the image has no such header.
struct BootLoaderHeaders {
  // GFH_FILE_INFO
  uint16_t m_file_type = 0;
  uint8_t m_flash_dev = 0;
  uint32_t m_file_len = 0;
  uint32_t m_max_size = 0;
  uint32_t m_content_offset = 0;
  // GFH_BL_INFO
  uint32_t m_bl_attr = 0;
  // GFH_ANTI_CLONE
  uint8_t m_ac_enable = 0;
  uint32_t m_ac_offset = 0;  // from the content
  uint32_t m_ac_len = 0;
  // GFH_CHECK_CONFIG, of a DSP's boot loader
  struct CheckConfig {
    uint32_t m_product_ver = 0;
    uint32_t m_image_type = 0;
    std::string m_platform_id, m_project_id;
  };
  std::optional<CheckConfig> m_check_config;

  std::array<uint8_t, 32> m_key_hash{};  // SHA-256 of the key in GFH_BL_SEC_KEY
};

}  // namespace burnkit
