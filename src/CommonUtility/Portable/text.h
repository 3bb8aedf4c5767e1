// Text: conversions, numbers, and what else the APIs' code does with it. Narrow text is UTF-8; a
// null text converts to an empty one.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "System/text.h"

inline std::string PortableWideToAnsi(const wchar_t* text) {
  return text ? sys::Narrow(text) : std::string();
}
inline std::string PortableWStringToAnsi(const std::wstring& text) { return sys::Narrow(text); }
inline std::wstring PortableAnsiToWide(const char* text) {
  return text ? sys::Widen(text) : std::wstring();
}
inline std::wstring PortableStringToWide(const std::string& text) { return sys::Widen(text); }

// A wide copy that lives until the pool is cleared; equal texts share one. Null for null.
const wchar_t* PortableGetPooledWideString(const char* text);
void PortableClearWideStringPool();

// The number at the start of a text, and in `end`, when given, where it ends. False when it is out
// of range; `out` is then the nearest number.
bool PortableStrToDbl(double* out, const char* text, char** end);
bool PortableStrToLong(std::int32_t* out, const char* text, char** end, int base);
bool PortableStrToULong(std::uint32_t* out, const char* text, char** end, int base);
bool PortableStrToInt64(std::int64_t* out, const char* text, char** end, int base);
bool PortableStrToUInt64(std::uint64_t* out, const char* text, char** end, int base);

// The first run of decimal digits, or 0.
std::int32_t PortableFirstNumber(const char* text);
int PortableHexDigitValue(char c);  // -1 for no digit
// All hexadecimal digits in a row, whatever stands between them; the low 32 bits.
std::uint32_t PortableParseHex(std::string_view text);

// strtok_r; true while there are tokens.
bool PortableStrTok(char* text, const char* delimiters, char** context, char** token);

std::string& PortableTrimLeadingControl(std::string& text);
std::string& PortableTrimTrailingControl(std::string& text);

// The bits low to high of a value as "----1111|0000----"; all when there is no such range.
std::string PortableBitPattern(std::uint16_t low, std::uint16_t value, std::uint16_t high);

template <class Numbers>
std::string PortableJoin(const Numbers& numbers, std::string_view separator) {
  std::string text;
  for (const auto number : numbers) {
    if (!text.empty()) text += separator;
    if constexpr (std::is_floating_point_v<decltype(number)>) {
      text += sys::Format("%g", number);
    } else {
      text += std::to_string(number);
    }
  }
  return text;
}

// The levels of a DC-DC converter, "0.0V" to "5.2V". A name that is none of them throws -1.
std::int32_t PortableDc2dcLevelIndex(const char* name, bool include_zero);
const char* PortableDc2dcLevelName(std::uint8_t index);  // "0.0V" for no level
