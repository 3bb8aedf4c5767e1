// Bytes that come from outside, read without ever leaving them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>

namespace burnkit {

// Reads little-endian numbers, texts and stretches of a file or an answer by their offsets. What
// lies outside the bytes reads as 0 or empty, and ok() is false from then on: a parser reads a
// whole record and asks once, before it uses any of it.
class ByteReader {
 public:
  explicit ByteReader(std::span<const std::uint8_t> bytes) : m_bytes(bytes) {}

  bool ok() const { return m_ok; }
  std::size_t size() const { return m_bytes.size(); }

  std::uint8_t U8(std::uint64_t offset) { return static_cast<std::uint8_t>(Number(offset, 1)); }
  std::uint16_t U16(std::uint64_t offset) { return static_cast<std::uint16_t>(Number(offset, 2)); }
  std::uint32_t U32(std::uint64_t offset) { return static_cast<std::uint32_t>(Number(offset, 4)); }
  std::uint64_t U64(std::uint64_t offset) { return Number(offset, 8); }

  std::span<const std::uint8_t> Bytes(std::uint64_t offset, std::uint64_t size) {
    if (offset > m_bytes.size() || size > m_bytes.size() - offset) {
      m_ok = false;
      return {};
    }
    return m_bytes.subspan(offset, size);
  }

  // The text in a field of `size` bytes, to its first NUL or its end.
  std::string Text(std::uint64_t offset, std::uint64_t size) {
    std::string text;
    for (const std::uint8_t byte : Bytes(offset, size)) {
      if (byte == 0) break;
      text.push_back(static_cast<char>(byte));
    }
    return text;
  }

 private:
  std::uint64_t Number(std::uint64_t offset, std::size_t size) {
    std::uint64_t value = 0;
    const auto bytes = Bytes(offset, size);
    for (std::size_t i = 0; i < bytes.size(); ++i) value |= std::uint64_t{bytes[i]} << (8 * i);
    return value;
  }

  std::span<const std::uint8_t> m_bytes;
  bool m_ok = true;
};

}  // namespace burnkit
