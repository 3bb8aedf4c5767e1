#include "BurnkitLib/images/gfh.h"

#include "BurnkitLib/host/byte_reader.h"

namespace burnkit {
namespace {

constexpr uint32_t kMagic = 0x4D4D4D;  // the fourth byte is a version
constexpr uint16_t kBlockHeader = 8;
constexpr uint32_t kMostHeaders = 0x100000;

}  // namespace

std::span<const uint8_t> FindGFHBlock(std::span<const uint8_t> file, GFHType type) {
  ByteReader reader(file);
  const uint32_t file_len = reader.U32(32);
  const uint32_t content_offset = reader.U32(40);
  if (!reader.ok() || reader.U16(6) != GFH_FILE_INFO || reader.Text(8, 12) != "FILE_INFO" ||
      content_offset > kMostHeaders || content_offset > file_len) {
    return {};
  }
  ByteReader headers(reader.Bytes(0, content_offset));
  for (uint32_t offset = 0; offset < headers.size();) {
    const uint32_t magic = headers.U32(offset) & 0xFFFFFF;
    const uint16_t size = headers.U16(offset + 4);
    const std::span<const uint8_t> block = headers.Bytes(offset, size);
    if (!headers.ok() || magic != kMagic || size < kBlockHeader) return {};
    if (headers.U16(offset + 6) == type) return block;
    offset += size;
  }
  return {};
}

}  // namespace burnkit
