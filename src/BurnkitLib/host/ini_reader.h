// Reads the small INI files that lie beside the library or that callers name.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace burnkit {

// Loads the file once, when it is made; a file that can't be read has no sections. Names are
// case-sensitive, a value is one word, the first of equal keys counts. A section that comes back
// after another one is ignored; keys before the first section belong to it.
class IniReader {
 public:
  using KeyList = std::vector<std::pair<std::string, std::string>>;
  using Sections = std::multimap<std::string, KeyList>;

  explicit IniReader(std::string path);

  bool IsFileExist() const;                                      // and can be read, now
  const KeyList* FindSection(const std::string& section) const;  // null when absent
  const Sections& sections() const { return m_sections; }        // also those that came back
  // The first words of lines that are neither a section, a key nor a remark, each with the section
  // in which it stands.
  const KeyList& stray_words() const { return m_stray_words; }
  // Those that have keys. Here keys before the first section count as one more.
  std::size_t CountSections() const;
  std::string GetValue(const std::string& section, std::string_view key,
                       const std::string& default_value) const;
  // Decimal, or hexadecimal after "0x". Throws std::runtime_error for a value that is no number.
  std::uint32_t GetUInt(const std::string& section, std::string_view key,
                        std::uint32_t default_value) const;
  // true, yes, 1 and false, no, 0 in any letter case; anything else is the default.
  bool GetBool(const std::string& section, std::string_view key, bool default_value) const;

 private:
  void Load(std::string_view text);

  const std::string m_path;
  Sections m_sections;
  KeyList m_stray_words;
  bool m_has_leading_keys = false;
};

}  // namespace burnkit
