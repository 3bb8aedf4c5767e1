// The values of a map in a YAML file. Each function throws a YAML::Exception that tells line and
// reason when the key is missing or holds something else.
#pragma once

#include <yaml-cpp/yaml.h>

#include <charconv>
#include <string>
#include <string_view>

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

}  // namespace burnkit::yaml_values
