// Bytes in tests, written as in a protocol's description.
#pragma once

#include <cstdio>
#include <string>
#include <string_view>

// "55 00 1A" as the bytes that it stands for. Anything that is no hexadecimal digit is ignored.
inline std::string Bytes(std::string_view hex) {
  std::string digits;
  for (const char character : hex) {
    if (std::isxdigit(static_cast<unsigned char>(character))) digits += character;
  }
  std::string bytes;
  for (std::size_t i = 0; i + 1 < digits.size(); i += 2) {
    bytes += static_cast<char>(std::stoi(digits.substr(i, 2), nullptr, 16));
  }
  return bytes;
}

// A text as editors save it that call this "Unicode".
inline std::string InUtf16(std::string_view ascii) {
  std::string bytes = "\xFF\xFE";
  for (const char character : ascii) bytes += {character, '\0'};
  return bytes;
}

inline std::string Hex(std::string_view bytes) {
  std::string text;
  for (const unsigned char byte : bytes) {
    char digits[4];
    std::snprintf(digits, sizeof digits, "%02X ", byte);
    text += digits;
  }
  return text;
}
