#include "BurnkitLib/images/layout_values.h"

#include <algorithm>
#include <cctype>
#include <map>

#include "BurnkitLib/host/host_info.h"
#include "System/text.h"

namespace burnkit::yaml_values {
namespace {

bool IsDigit(char c) { return std::isdigit(static_cast<unsigned char>(c)); }

std::string_view LeadingWord(std::string_view text) {
  const auto end =
      std::ranges::find_if_not(text, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
  return {text.begin(), end};
}

// "K", "MB", "GiB", "kbytes". Plain bytes are what is meant anyway.
bool IsUnit(const std::string& word) {
  return (word.starts_with('K') || word.starts_with('M') || word.starts_with('G')) &&
         (word.size() == 1 || word.ends_with('B') || word.find("BYTE") != word.npos);
}

// Whether a number goes on in what follows it: "16,777,216", "0x100 0000", "16 MB", "16*1024".
// Anything else is a remark, and so is the "16 MB" behind "0x1000000".
bool BelongsToNumber(std::string_view rest) {
  if (rest.size() > 1 && std::string_view(",.'").find(rest[0]) != rest.npos) {
    return IsDigit(rest[1]);
  }
  rest.remove_prefix(std::min(rest.find_first_not_of(" \t"), rest.size()));
  if (rest.starts_with('*')) {
    const size_t factor = rest.find_first_not_of("* \t");
    return factor != rest.npos && IsDigit(rest[factor]);
  }
  const std::string word = ToUpper(LeadingWord(rest));
  const bool is_group = word.size() > 2 && word.find_first_not_of("0123456789ABCDEF") == word.npos;
  return is_group || IsUnit(word);
}

}  // namespace

void RefuseDoubleKeys(const YAML::Node& map) {
  if (!map.IsMap()) return;
  std::map<std::string, std::string> values;
  for (const auto& entry : map) {
    const std::string& key = entry.first.Scalar();
    const std::string& value = entry.second.Scalar();
    const auto [first, is_new] = values.emplace(key, value);
    const bool is_same = entry.second.size() == 0 && first->second == value;
    if (!is_new && !is_same) Refuse(entry.first, key + " is there twice");
  }
}

YAML::Node List(const YAML::Node& map, const char* key) {
  RefuseDoubleKeys(map);
  const YAML::Node list = Get(map, key);
  if (!list.IsSequence() || list.size() == 0) Refuse(list, std::string(key) + " is no list");
  return list;
}

uint64_t WholeNumber(const YAML::Node& map, const char* key) {
  std::string rest;
  const uint64_t value = Number<uint64_t>(map, key, &rest);
  const std::string_view suffix = LeadingWord(rest);  // "UL", as in C
  if (suffix.find_first_not_of("uUlL") != suffix.npos ||
      BelongsToNumber(rest.substr(suffix.size()))) {
    Refuse(Get(map, key), std::string(key) + " is no whole number");
  }
  return value;
}

bool Flag(const YAML::Node& map, const char* key) {
  bool value = false;
  const YAML::Node node = Get(map, key);
  if (!YAML::convert<bool>::decode(node, value)) {
    Refuse(node, std::string(key) + " is neither true nor false");
  }
  return value;
}

// A misspelt key or "true" would change what a download does, so only a missing key means false.
bool OptionalFlag(const YAML::Node& map, const char* key) {
  if (map[key].IsDefined()) return Flag(map, key);
  for (const auto& entry : map) {
    const std::string& written = entry.first.Scalar();
    if (sys::IsMisspelling(written, key)) Refuse(entry.first, written + " should be " + key);
  }
  return false;
}

std::string OptionalText(const YAML::Node& map, const char* key) {
  const YAML::Node value = map[key];
  return value.IsDefined() && value.IsScalar() ? value.Scalar() : "";
}

}  // namespace burnkit::yaml_values
