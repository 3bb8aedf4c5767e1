// What the files of a download are put together from.
#pragma once

#include <cstdint>
#include <string>

namespace simulator::chip {

inline std::string Padded(std::string text, std::size_t size) {
  text.resize(size);
  return text;
}

// Numbers in files go least significant byte first.
inline std::string Number(std::uint64_t value, int size) {
  std::string bytes;
  for (int i = 0; i < size; ++i) bytes.push_back(static_cast<char>(value >> (8 * i)));
  return bytes;
}

}  // namespace simulator::chip
