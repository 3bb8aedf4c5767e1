// The values of a map in a YAML file. Each function throws a YAML::Exception that tells line and
// reason when the key is missing or holds something else.
#pragma once

#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <string>
#include <string_view>

#include "BurnkitLib/host/host_info.h"

namespace burnkit::yaml_values {

[[noreturn]] inline void Refuse(const YAML::Node& where, const std::string& reason) {
  throw YAML::RepresentationException(where.Mark(), reason);
}

inline YAML::Node Get(const YAML::Node& map, const char* key) {
  if (!map.IsMap()) Refuse(map, "a list of keys was expected");
  const YAML::Node value = map[key];
  if (!value.IsDefined()) Refuse(map, std::string(key) + " is missing");
  return value;
}

inline std::string Text(const YAML::Node& map, const char* key) {
  const YAML::Node value = Get(map, key);
  if (!value.IsScalar() && !value.IsNull()) Refuse(value, std::string(key) + " is no text");
  return value.Scalar();
}

// Decimal, octal after "0", hexadecimal after "0x"; what follows the number doesn't matter, unless
// the caller asks for it.
template <class T>
T Number(const YAML::Node& map, const char* key, std::string* rest = nullptr) {
  const std::string text = Text(map, key);
  std::string_view digits = text;
  int base = 10;
  if (digits.starts_with("0x") || digits.starts_with("0X")) {
    base = 16;
    digits.remove_prefix(2);
  } else if (digits.starts_with('0')) {
    base = 8;
  }
  T value = 0;
  const auto [end, error] =
      std::from_chars(digits.data(), digits.data() + digits.size(), value, base);
  if (error != std::errc()) Refuse(Get(map, key), std::string(key) + " is no number");
  if (rest) rest->assign(end, digits.data() + digits.size());
  return value;
}

inline std::string_view LeadingWord(std::string_view text) {
  const auto end =
      std::ranges::find_if_not(text, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
  return {text.begin(), end};
}

// Whether what follows a number belongs to it: "16,777,216", "0x100 0000", "16 MB", "16*1024".
// Anything else is a remark, and so is the "16 MB" behind "0x1000000".
inline bool GoesOn(std::string_view rest) {
  constexpr std::string_view kBlanks = " \t\xC2\xA0\xE2\x80\xAF\x89";  // hard and thin ones, too
  constexpr std::string_view kHexDigits = "0123456789ABCDEF";
  if (rest.size() > 1 && std::string_view(",.'").find(rest[0]) != rest.npos) {
    return std::isdigit(static_cast<unsigned char>(rest[1]));
  }
  const auto skip_blanks = [&] {
    rest.remove_prefix(std::min(rest.find_first_not_of(kBlanks), rest.size()));
  };
  skip_blanks();
  const bool is_product = rest.starts_with('*');
  if (is_product) rest.remove_prefix(1);
  skip_blanks();
  const std::string word = ToUpper(LeadingWord(rest));
  if (is_product) return std::isdigit(static_cast<unsigned char>(word[0]));
  if (word.size() > 2 && word.find_first_not_of(kHexDigits) == word.npos) return true;
  if (word[0] == 'X') return word.find_first_not_of(kHexDigits, 1) == word.npos;
  return std::string_view("KMG").find(word[0]) != word.npos &&
         (word.size() == 1 || word.back() == 'B' || word.find("BYTE") != word.npos);
}

}  // namespace burnkit::yaml_values
