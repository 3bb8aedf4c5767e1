// Bytes that are written as pairs of hexadecimal digits.
#pragma once

#include <array>
#include <charconv>
#include <cstdint>
#include <optional>
#include <string_view>

namespace burnkit {

// Nothing unless the text is just so many pairs.
template <size_t kSize>
std::optional<std::array<uint8_t, kSize>> ParseHexBytes(std::string_view text) {
  if (text.size() != 2 * kSize) return std::nullopt;
  std::array<uint8_t, kSize> bytes{};
  for (size_t i = 0; i < kSize; ++i) {
    const char* const pair = text.data() + 2 * i;
    if (std::from_chars(pair, pair + 2, bytes[i], 16).ptr != pair + 2) return std::nullopt;
  }
  return bytes;
}

}  // namespace burnkit
