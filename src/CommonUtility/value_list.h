// What the library knows and doesn't export. Lists of numbers or words in one text, as INI files
// hold them: "1,-2,3".
//
// In a text that is read, whatever can't belong to a value separates: commas, blanks, semicolons. A
// minus belongs to a number, so "1-2" is one number, which reads as 1.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "CommonUtility/Portable/text.h"
#include "System/text.h"

enum class TokenKind { kDigits, kNumbers, kWords };
std::vector<std::string> Tokenize(std::string_view text, TokenKind kind);
inline std::vector<std::string> TokenizeNumbers(std::string_view text) {
  return Tokenize(text, TokenKind::kNumbers);
}

template <typename Number>
std::string FormatList(std::span<const Number> values, char delimiter) {
  return PortableJoin(values, {&delimiter, 1});
}

template <typename Real>
std::string FormatRealList(std::span<const Real> values, char delimiter, int precision) {
  std::string text;
  for (const double value : values) text += sys::Format("%.*f%c", precision, value, delimiter);
  return text.substr(0, text.rfind(delimiter));
}

// Unsigned numbers may be written like real ones, "1e3"; the low 32 bits of the whole part.
std::uint32_t UnsignedNumber(const std::string& token);

// What the text holds, `max_count` values at most.
template <typename Value, TokenKind kKind = TokenKind::kNumbers>
std::vector<Value> ParseList(std::string_view text, std::size_t max_count) {
  std::vector<Value> values;
  for (const std::string& token : Tokenize(text, kKind)) {
    if (values.size() == max_count) break;
    if constexpr (std::is_same_v<Value, std::string>) {
      values.push_back(token);
    } else if constexpr (std::is_same_v<Value, char>) {
      values.push_back(token.front());
    } else if constexpr (std::is_floating_point_v<Value>) {
      values.push_back(static_cast<Value>(sys::ParseDouble(token.c_str(), nullptr)));
    } else if constexpr (std::is_same_v<Value, std::uint32_t>) {
      values.push_back(UnsignedNumber(token));
    } else {
      std::int32_t number = 0;
      PortableStrToLong(&number, token.c_str(), nullptr, 10);
      values.push_back(static_cast<Value>(number));
    }
  }
  return values;
}

inline constexpr auto FormatIntList = FormatList<std::int32_t>;
inline constexpr auto FormatUIntList = FormatList<std::uint32_t>;
inline constexpr auto FormatShortList = FormatList<std::int16_t>;
inline constexpr auto FormatUShortList = FormatList<std::uint16_t>;
inline constexpr auto FormatSCharList = FormatList<std::int8_t>;
inline constexpr auto FormatUCharList = FormatList<std::uint8_t>;
std::string FormatCharList(std::span<const char> values, char delimiter);  // the characters as such
inline constexpr auto FormatFloatList = FormatRealList<float>;
inline constexpr auto FormatDoubleList = FormatRealList<double>;

inline constexpr auto ParseIntList = ParseList<std::int32_t>;
inline constexpr auto ParseDigitList = ParseList<std::int32_t, TokenKind::kDigits>;
inline constexpr auto ParseUIntList = ParseList<std::uint32_t>;
inline constexpr auto ParseShortList = ParseList<std::int16_t>;
inline constexpr auto ParseUShortList = ParseList<std::uint16_t>;
inline constexpr auto ParseSCharList = ParseList<std::int8_t>;
inline constexpr auto ParseUCharList = ParseList<std::uint8_t>;
inline constexpr auto ParseFloatList = ParseList<float>;
inline constexpr auto ParseDoubleList = ParseList<double>;
inline constexpr auto ParseCharList = ParseList<char, TokenKind::kWords>;
inline constexpr auto ParseStringList = ParseList<std::string, TokenKind::kWords>;
