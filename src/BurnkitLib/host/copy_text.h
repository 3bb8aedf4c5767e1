// Texts for callers.
#pragma once

#include <algorithm>
#include <cstddef>
#include <string_view>

namespace burnkit {

// As much as fits, always ended by a NUL. `size` isn't 0.
inline void CopyText(std::string_view text, char* buffer, std::size_t size) {
  buffer[text.copy(buffer, size - 1)] = '\0';
}

// Into a field of a record, with nothing of what was there before.
template <std::size_t size>
void CopyText(std::string_view text, char (&field)[size]) {
  std::fill_n(field, size, '\0');
  text.copy(field, size - 1);
}

}  // namespace burnkit
