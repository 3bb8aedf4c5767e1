#include "BurnkitLib/images/gfh.h"

#include "BurnkitLib/host/byte_reader.h"

namespace burnkit {
namespace {

constexpr uint16_t kBlockHeader = 8;
constexpr uint32_t kMostHeaders = 0x100000;
constexpr uint8_t kSignatureOnly = 2;  // what authentication files and certificates have
constexpr uint32_t kMostAuthEntries = 10;

// The fourth byte is a version.
bool IsBlockMagic(uint32_t word) { return (word & 0xFFFFFF) == 0x4D4D4D; }

}  // namespace

GFHFileInfo::GFHFileInfo(std::span<const uint8_t> file) {
  if (file.size() < kSize) return;
  ByteReader reader(file);
  m_is_file_info = IsBlockMagic(reader.U32(0)) && reader.U16(6) == GFH_FILE_INFO &&
                   reader.Text(8, 12) == "FILE_INFO";
  m_file_ver = reader.U32(20);
  m_file_type = reader.U16(24);
  m_sig_type = reader.U8(27);
  m_file_len = reader.U32(32);
  m_max_size = reader.U32(36);
  m_content_offset = reader.U32(40);
  m_sig_len = reader.U32(44);
  m_entry_offset = reader.U32(48);
}

GFHResult lib_gfh_find(std::span<const uint8_t> file, GFHType type,
                       std::span<const uint8_t>* block) {
  *block = {};
  const GFHFileInfo info(file);
  if (const GFHResult result = lib_gfh_check_file_info(info)) return result;
  if (info.m_content_offset > file.size()) return GFH_BAD_CONTENT_OFFSET;
  ByteReader headers(file.first(info.m_content_offset));
  for (uint32_t offset = 0; offset < headers.size();) {
    if (!IsBlockMagic(headers.U32(offset))) break;
    const uint16_t size = headers.U16(offset + 4);
    const std::span<const uint8_t> bytes = headers.Bytes(offset, size);
    if (!headers.ok()) return GFH_BLOCK_OVERRUNS;
    if (size < kBlockHeader) break;
    if (headers.U16(offset + 6) == type) {
      *block = bytes;
      return GFH_OK;
    }
    offset += size;
  }
  return GFH_NOT_FOUND;
}

std::span<const uint8_t> FindGFHBlock(std::span<const uint8_t> file, GFHType type) {
  std::span<const uint8_t> block;
  lib_gfh_find(file, type, &block);
  return block;
}

GFHResult lib_gfh_check_file_info(const GFHFileInfo& info) {
  if (!info.m_is_file_info) return GFH_BAD_FILE_INFO;
  if (info.m_content_offset == 0 || info.m_content_offset > kMostHeaders) {
    return GFH_BAD_CONTENT_OFFSET;
  }
  if (info.m_file_len == 0) return GFH_BAD_FILE_LENGTH;
  return info.m_file_len < info.m_content_offset ? GFH_BAD_CONTENT_OFFSET : GFH_OK;
}

GFHResult lib_gfh_check_image(const GFHFileInfo& info) {
  if (const GFHResult result = lib_gfh_check_file_info(info)) return result;
  if (info.m_max_size < info.m_file_len) return GFH_ABOVE_MAX_SIZE;
  if ((info.m_sig_type == 0) != (info.m_sig_len == 0) ||
      info.m_sig_len > info.m_file_len - info.m_content_offset) {
    return GFH_BAD_SIGNATURE_LENGTH;
  }
  const bool enters_content = info.m_entry_offset >= info.m_content_offset &&
                              info.m_entry_offset < info.m_file_len - info.m_sig_len;
  return info.m_entry_offset == 0 || enters_content ? GFH_OK : GFH_BAD_ENTRY_OFFSET;
}

GFHResult lib_gfh_check_auth(const GFHFileInfo& info, std::span<const uint8_t> auth_block) {
  if (info.m_sig_type != kSignatureOnly) return GFH_BAD_AUTH_SIGNATURE_TYPE;
  ByteReader block(auth_block);
  const bool has_entries = block.U32(40) & 1;
  const uint32_t index = block.U32(44), count = block.U32(48);
  if (!block.ok()) return GFH_NO_AUTH;
  if (!has_entries) return GFH_OK;
  if (count == 0 || count > kMostAuthEntries) return GFH_BAD_AUTH_COUNT;
  return index == 0 || index > count ? GFH_BAD_AUTH_INDEX : GFH_OK;
}

GFHResult lib_gfh_check_cert(const GFHFileInfo& info, std::span<const uint8_t> cert_block) {
  if (info.m_sig_type != kSignatureOnly) return GFH_BAD_CERT_SIGNATURE_TYPE;
  ByteReader block(cert_block);
  const std::string marker = block.Text(8, 8);
  if (!block.ok()) return GFH_NO_CERT;
  return marker == "SCTLCERT" ? GFH_OK : GFH_BAD_CERT_MARKER;
}

GFHResult lib_gfh_check_anti_clone(const GFHFileInfo& info,
                                   std::span<const uint8_t> anti_clone_block) {
  ByteReader block(anti_clone_block);
  const uint16_t flags = block.U16(8);
  const int64_t offset = block.U32(12), length = block.U32(16);
  if (!block.ok()) return GFH_NO_ANTI_CLONE;
  if (flags == 0) return GFH_OK;
  const int64_t content = int64_t{info.m_file_len} - info.m_sig_len - info.m_content_offset;
  if (content <= 0) return GFH_NO_CONTENT;
  return offset + length < content ? GFH_OK : GFH_BAD_ANTI_CLONE_REGION;
}

}  // namespace burnkit
