// For what came from a target or a caller: a count may exceed its array, and a text may fill its
// field without a terminator.
#pragma once

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <cstring>
#include <span>
#include <string>

// The first entries of an array or span: so many, or all that it has. None for a negative count.
template <class Entries, std::integral Count>
auto UpTo(Entries&& entries, Count count) {
  const std::span all(entries);
  return all.first(count > 0 ? std::min<std::size_t>(count, all.size()) : 0);
}

template <class Character, std::size_t kSize>
requires(sizeof(Character) == 1) std::string FieldText(const Character (&field)[kSize]) {
  const char* const text = reinterpret_cast<const char*>(field);
  return {text, strnlen(text, kSize)};
}
