// An INI file whose sections are lists: their lines keep their order, keys may repeat, and nothing
// is expanded. IniDocument is for settings that are looked up.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Without the blanks around them.
struct IniLine {
  std::string key;
  std::optional<std::string> value;  // all behind the first "="; nothing in a line without one
  int section = 0;                   // which of those with the name
};

// Of a text that is UTF-8, or UTF-16 behind its signature.
std::string InUtf8(std::string_view text);

// Those of all sections with that name, in any case, but for blank ones and comments. The text is
// as InUtf8 takes it.
std::vector<IniLine> IniSectionLines(std::string_view text, std::string_view name);

// The lines of any text, which end with LF or CR LF. The last may lack that.
std::vector<std::string_view> SplitLines(std::string_view text);
// What stands before, between and behind the separators.
std::vector<std::string_view> SplitAt(std::string_view text, char separator);
