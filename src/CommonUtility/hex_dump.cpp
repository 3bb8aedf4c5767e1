#include "CommonUtility/hex_dump.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace {

constexpr std::size_t kRow = 16;
constexpr std::size_t kAddressWidth = 11;  // "\t00000010: "

char* PutHex(std::size_t value, int digits, char* out) {
  for (int i = digits - 1; i >= 0; --i) *out++ = "0123456789ABCDEF"[value >> 4 * i & 0x0F];
  return out;
}

char* PutBytes(std::span<const std::uint8_t> bytes, char* out) {
  for (const std::uint8_t byte : bytes) {
    out = PutHex(byte, 2, out);
    *out++ = ' ';
  }
  return out;
}

char* PutRow(std::size_t offset, std::span<const std::uint8_t> bytes, char* out) {
  *out++ = '\t';
  out = PutHex(offset, 8, out);
  *out++ = ':';
  *out++ = ' ';
  return PutBytes(bytes, out);
}

std::string Address(std::size_t offset) {
  std::string text(8, '0');
  PutHex(offset, 8, text.data());
  return text;
}

// The bytes of the row that begins at an offset.
std::span<const std::uint8_t> RowAt(const void* data, std::size_t length, std::size_t offset) {
  return {static_cast<const std::uint8_t*>(data) + offset, std::min(kRow, length - offset)};
}

}  // namespace

void AppendHexBytes(std::span<const std::uint8_t> bytes, std::string* text) {
  const std::size_t start = text->size();
  text->resize(start + 3 * bytes.size());
  PutBytes(bytes, text->data() + start);
}

std::string PortableHexDumpToString(const void* data, std::size_t length) {
  std::string text;
  std::size_t offset = 0;
  std::size_t zeros = 0;  // rows before it that aren't written yet
  const auto end_zeros = [&](std::size_t last) {
    const bool range = zeros > 1 || offset >= length;
    text += '\t' + Address(offset - zeros * kRow) + (range ? " - " + Address(last) : "");
    text += ": 00 ...\n";
    zeros = 0;
  };
  for (; offset < length; offset += kRow) {
    const auto row = RowAt(data, length, offset);
    if (std::all_of(row.begin(), row.end(), [](std::uint8_t byte) { return byte == 0; })) {
      ++zeros;
      continue;
    }
    if (zeros > 0) end_zeros(offset - kRow);
    char line[kAddressWidth + 3 * kRow + 1];
    char* end = PutRow(offset, row, line);
    *end++ = '\n';
    text.append(line, end);
  }
  if (zeros > 0) end_zeros(length - 1);
  return text;
}

char* PortableHexDumpAlloc(const void* data, std::size_t length, bool with_text) {
  const std::size_t rows = (length + kRow - 1) / kRow;
  const std::size_t width = kAddressWidth + 3 * kRow + 1 + (with_text ? 2 + kRow : 0);
  char* const block = rows > 0 ? static_cast<char*>(std::malloc(rows * width)) : nullptr;
  if (!block) return nullptr;
  std::memset(block, ' ', rows * width);
  for (std::size_t i = 0; i < rows; ++i) {
    const auto row = RowAt(data, length, i * kRow);
    char* const line = block + i * width;
    PutRow(i * kRow, row, line);
    if (with_text) {
      char* const column = line + kAddressWidth + 3 * kRow;
      *column = ';';
      std::transform(row.begin(), row.end(), column + 2, [](std::uint8_t byte) {
        return byte >= 0x20 && byte < 0x7F ? static_cast<char>(byte) : '.';
      });
    }
    line[width - 1] = i + 1 < rows ? '\n' : '\0';
  }
  return block;
}
