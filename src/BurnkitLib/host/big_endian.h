// Numbers as the target's protocols carry them: most significant byte first.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <utility>

namespace burnkit {

template <class Number>
std::array<uint8_t, sizeof(Number)> ToBigEndian(Number value) {
  std::array<uint8_t, sizeof(Number)> bytes;
  for (size_t i = 0; i < bytes.size(); ++i) {
    bytes[i] = static_cast<uint8_t>(value >> (8 * (bytes.size() - 1 - i)));
  }
  return bytes;
}

template <class Number>
Number FromBigEndian(const std::array<uint8_t, sizeof(Number)>& bytes) {
  uint64_t value = 0;
  for (const uint8_t byte : bytes) value = value << 8 | byte;
  return static_cast<Number>(value);
}

// Turns 16-bit words from one byte order into the other.
inline void SwapPairs(std::span<uint8_t> bytes) {
  for (size_t i = 0; i + 1 < bytes.size(); i += 2) std::swap(bytes[i], bytes[i + 1]);
}

}  // namespace burnkit
