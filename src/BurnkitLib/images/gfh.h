// The headers at the start of signed files: a run of blocks, the first of which describes the file.
#pragma once

#include <cstdint>
#include <span>

namespace burnkit {

enum GFHType : uint16_t {
  GFH_FILE_INFO,
  GFH_BL_INFO,
  GFH_ANTI_CLONE,
  GFH_BL_SEC_KEY,
  GFH_SCTRL_CERT_v1,
  GFH_TOOL_AUTH_v1,
  GFH_CHECK_CONFIG = 260,
};

// Failures go into the log by these numbers.
enum GFHResult : uint32_t {
  GFH_OK = 0,
  GFH_NOT_FOUND = 0x1003,
  GFH_BLOCK_OVERRUNS = 0x1005,
  GFH_BAD_FILE_INFO = 0x1006,
  GFH_BAD_CONTENT_OFFSET = 0x1007,
  GFH_BAD_FILE_LENGTH = 0x1008,
  GFH_BAD_SIGNATURE_LENGTH = 0x1009,
  GFH_ABOVE_MAX_SIZE = 0x100A,
  GFH_BAD_ENTRY_OFFSET = 0x100B,
  GFH_NO_CERT = 0x100C,
  GFH_BAD_CERT_MARKER = 0x100D,
  GFH_BAD_CERT_SIGNATURE_TYPE = 0x100E,
  GFH_NO_AUTH = 0x100F,
  GFH_BAD_AUTH_COUNT = 0x1010,
  GFH_BAD_AUTH_INDEX = 0x1011,
  GFH_BAD_AUTH_SIGNATURE_TYPE = 0x1012,
  GFH_NO_ANTI_CLONE = 0x1013,
  GFH_BAD_ANTI_CLONE_REGION = 0x1014,
  GFH_NO_CONTENT = 0x1015,
};

// The first block. The lengths are what the file says of itself: nothing here compares them with
// the bytes that it has.
struct GFHFileInfo {
  static constexpr size_t kSize = 56;

  GFHFileInfo() = default;
  explicit GFHFileInfo(std::span<const uint8_t> file);  // all 0 when it is too short

  bool m_is_file_info = false;  // by its magic, type and name
  uint32_t m_file_ver = 0;
  uint16_t m_file_type = 0;
  uint8_t m_sig_type = 0;  // 0: no signature
  uint32_t m_file_len = 0;
  uint32_t m_max_size = 0;
  uint32_t m_content_offset = 0;  // where the blocks end
  uint32_t m_sig_len = 0;         // at the end of the file
  uint32_t m_entry_offset = 0;
};

// The first block of a type, with its header and as long as that says; empty after a failure.
GFHResult lib_gfh_find(std::span<const uint8_t> file, GFHType type,
                       std::span<const uint8_t>* block);
// The same, for those who needn't know why.
std::span<const uint8_t> FindGFHBlock(std::span<const uint8_t> file, GFHType type);

// A block that is too short for what is checked of it counts as missing.
GFHResult lib_gfh_check_file_info(const GFHFileInfo& info);
GFHResult lib_gfh_check_image(const GFHFileInfo& info);
GFHResult lib_gfh_check_auth(const GFHFileInfo& info, std::span<const uint8_t> auth_block);
GFHResult lib_gfh_check_cert(const GFHFileInfo& info, std::span<const uint8_t> cert_block);
GFHResult lib_gfh_check_anti_clone(const GFHFileInfo& info,
                                   std::span<const uint8_t> anti_clone_block);

}  // namespace burnkit
