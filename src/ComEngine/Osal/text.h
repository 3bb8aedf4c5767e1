// The engine's text helpers.
#pragma once

#include <cerrno>
#include <cstddef>
#include <cstring>
#include <string>
#include <string_view>

#include "System/text.h"

inline void OsalAnsiToWide(std::string_view text, std::wstring* out) { *out = sys::Widen(text); }
inline std::u16string OsalUtf8ToBstr(std::string_view text) { return sys::ToUtf16(text); }

inline constexpr std::size_t kOsalPathSize = 260;
// 0, or ERANGE with an empty destination when the text doesn't fit.
inline int OsalStrCat(char (&destination)[kOsalPathSize], const char* source) {
  const std::size_t used = strnlen(destination, kOsalPathSize);
  const std::size_t length = std::strlen(source);
  if (used + length >= kOsalPathSize) {
    *destination = '\0';
    return ERANGE;
  }
  std::memcpy(destination + used, source, length + 1);
  return 0;
}
// Ends the text only when it is shorter than `count`.
inline char* OsalStrNCopy(char* destination, const char* source, std::size_t count) {
  return std::strncpy(destination, source, count);
}
inline int OsalCompareStrings(const char* a, const char* b) { return std::strcmp(a, b); }
