#include "BurnkitLib/host/ini_reader.h"

#include <algorithm>
#include <cctype>
#include <locale>
#include <sstream>
#include <stdexcept>

#include "CommonUtility/ini_lines.h"
#include "System/file.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr size_t kNowhere = std::string_view::npos;
constexpr std::string_view kBlanks = " \t";

std::string StripLineBreaks(std::string_view line) {
  std::string stripped(line);
  std::erase_if(stripped, [](char c) { return c == '\r' || c == '\n'; });
  return stripped;
}

bool IsSectionLine(std::string_view line) {
  return line.starts_with('[') && line.find(']') != kNowhere;
}

std::string_view GetSectionName(std::string_view line) {
  return line.substr(1, line.find(']') - 1);
}

// "key = value": a comment may follow, the value is one word. `equals` is where the first "=" is.
bool IsKeyValueLine(std::string_view line, size_t equals) {
  return equals < line.find(';') && line.find_first_not_of(kBlanks) < equals &&
         line.find_first_not_of(" \t=;", equals) != kNowhere;
}

std::string_view GetKeyText(std::string_view line, size_t equals) {
  const size_t first = line.find_first_not_of(kBlanks);
  return line.substr(first, line.find_last_not_of(kBlanks, equals - 1) + 1 - first);
}

std::string_view GetValueText(std::string_view line, size_t equals) {
  const std::string_view rest = line.substr(line.find_first_not_of(kBlanks, equals + 1));
  return rest.substr(0, rest.find_first_of(" \t;"));
}

// What a line begins with that isn't a remark, has no "=" and so can't be a key's.
std::string_view GetStrayWord(std::string_view line) {
  line = line.substr(0, line.find(';'));
  line.remove_prefix(std::min(line.find_first_not_of(kBlanks), line.size()));
  const bool is_remark = line.empty() || !(line[0] == '[' || std::isalnum(uint8_t(line[0])));
  if (is_remark || line.find('=') != kNowhere) return "";
  return line.substr(0, line.find_first_of(" \t:"));
}

}  // namespace

IniReader::IniReader(std::string path) : m_path(std::move(path)) {
  if (const auto text = sys::ReadWholeFile(m_path)) Load(InUtf8(*text));
}

bool IniReader::IsFileExist() const {
  return sys::FileExists(m_path) && sys::CanAccess(m_path, true, false);
}

void IniReader::Load(std::string_view text) {
  std::string section;
  KeyList keys;
  while (!text.empty()) {
    const std::size_t end = std::min(text.find('\n'), text.size() - 1);
    const std::string line = StripLineBreaks(text.substr(0, end + 1));
    text.remove_prefix(end + 1);
    if (IsSectionLine(line) && GetSectionName(line) != section) {
      if (!section.empty()) m_sections.emplace(section, std::exchange(keys, {}));
      section = GetSectionName(line);
    }
    const size_t equals = line.find('=');
    if (IsKeyValueLine(line, equals)) {
      m_has_leading_keys |= section.empty();
      keys.emplace_back(GetKeyText(line, equals), GetValueText(line, equals));
    } else if (const std::string_view word = GetStrayWord(line);
               !word.empty() && !IsSectionLine(line)) {
      m_stray_words.emplace_back(section, word);
    }
  }
  if (!section.empty()) m_sections.emplace(section, std::move(keys));
}

const IniReader::KeyList* IniReader::FindSection(const std::string& section) const {
  const auto [first, end] = m_sections.equal_range(section);
  return first == end ? nullptr : &first->second;
}

size_t IniReader::CountSections() const {
  const auto has_keys = [&](const auto& section) {
    return !section.second.empty() && FindSection(section.first) == &section.second;
  };
  return std::ranges::count_if(m_sections, has_keys) + m_has_leading_keys;
}

std::string IniReader::GetValue(const std::string& section, std::string_view key,
                                const std::string& default_value) const {
  const KeyList* keys = FindSection(section);
  if (!keys) return default_value;
  const auto found =
      std::find_if(keys->begin(), keys->end(), [&](const auto& pair) { return pair.first == key; });
  return found == keys->end() ? default_value : found->second;
}

uint32_t IniReader::GetUInt(const std::string& section, std::string_view key,
                            uint32_t default_value) const {
  const std::string text = GetValue(section, key, std::to_string(default_value));
  std::istringstream number(text);
  number.imbue(std::locale::classic());
  if (text.starts_with("0x") || text.starts_with("0X")) number >> std::hex;
  uint32_t value = 0;
  if (!(number >> value)) throw std::runtime_error("Invalid converstion for: " + text);
  return value;
}

bool IniReader::GetBool(const std::string& section, std::string_view key,
                        bool default_value) const {
  const std::string value = sys::FoldCase(GetValue(section, key, ""));
  if (value == "true" || value == "yes" || value == "1") return true;
  if (value == "false" || value == "no" || value == "0") return false;
  return default_value;
}

}  // namespace burnkit
