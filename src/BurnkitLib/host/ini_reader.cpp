#include "BurnkitLib/host/ini_reader.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "System/file.h"
#include "System/text.h"

namespace burnkit {
namespace {

std::string_view TrimBlanks(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  return text.substr(0, text.find_last_not_of(' ') + 1);
}

}  // namespace

IniReader::IniReader(std::string path) : m_path(std::move(path)) {
  if (const auto text = sys::ReadWholeFile(m_path)) Load(*text);
}

bool IniReader::IsFileExist() const { return sys::FileExists(m_path); }

void IniReader::Load(std::string_view text) {
  std::string section;
  KeyList keys;
  while (!text.empty()) {
    const std::size_t end = std::min(text.find('\n'), text.size() - 1);
    std::string line(text.substr(0, end + 1));
    text.remove_prefix(end + 1);
    std::erase_if(line, [](char c) { return c == '\r' || c == '\n'; });

    const std::size_t bracket = line.find(']');
    if (line.starts_with('[') && bracket != std::string::npos) {
      const std::string name = line.substr(1, bracket - 1);
      if (name != section && !section.empty()) {
        m_sections.emplace(section, std::move(keys));
        keys = {};
      }
      section = name;
    }

    // "key = value": a comment may follow, the value is one word.
    const std::size_t equals = line.find('=');
    if (equals == std::string::npos || equals > line.find(';')) continue;
    const std::string_view key = TrimBlanks(std::string_view(line).substr(0, equals));
    std::string_view value = std::string_view(line).substr(equals + 1);
    if (key.empty() || value.find_first_not_of(" =;") == std::string_view::npos) continue;
    value.remove_prefix(value.find_first_not_of(' '));
    keys.emplace_back(key, value.substr(0, value.find_first_of(" ;")));
  }
  if (!section.empty()) m_sections.emplace(section, std::move(keys));
}

const IniReader::KeyList* IniReader::FindSection(const std::string& section) const {
  const auto found = m_sections.find(section);
  return found == m_sections.end() ? nullptr : &found->second;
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
  const bool hexadecimal = text.starts_with("0x") || text.starts_with("0X");
  uint32_t value = 0;
  const auto [end, error] = std::from_chars(
      text.data() + (hexadecimal ? 2 : 0), text.data() + text.size(), value, hexadecimal ? 16 : 10);
  if (error != std::errc()) throw std::runtime_error("Invalid converstion for: " + text);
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
