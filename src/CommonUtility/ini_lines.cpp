#include "CommonUtility/ini_lines.h"

#include <algorithm>
#include <cstring>

#include "System/text.h"

namespace {

std::string_view WithoutBlanks(std::string_view text) {
  text = text.substr(0, text.find_last_not_of(" \t") + 1);
  return text.substr(std::min(text.find_first_not_of(" \t"), text.size()));
}

}  // namespace

std::string InUtf8(std::string_view text) {
  if (text.starts_with("\xEF\xBB\xBF")) return std::string(text.substr(3));
  if (!text.starts_with("\xFF\xFE")) return std::string(text);
  std::u16string units(text.size() / 2 - 1, u'\0');
  std::memcpy(units.data(), text.data() + 2, 2 * units.size());
  return sys::FromUtf16(units);
}

std::vector<IniLine> IniSectionLines(std::string_view text, std::string_view name) {
  const std::string utf8 = InUtf8(text);
  std::vector<IniLine> lines;
  bool is_inside = false;
  int section = -1;
  for (std::string_view line : SplitLines(utf8)) {
    line = WithoutBlanks(line.substr(0, line.find('\0')));
    if (line.starts_with('[')) {
      is_inside = sys::EqualsIgnoringCase(WithoutBlanks(line.substr(1, line.find(']') - 1)), name);
      section += is_inside;
    } else if (is_inside && !line.empty() && line[0] != ';' && line[0] != '#') {
      const std::size_t equals = line.find('=');
      lines.push_back({std::string(WithoutBlanks(line.substr(0, equals))), {}, section});
      if (equals != line.npos) lines.back().value = WithoutBlanks(line.substr(equals + 1));
    }
  }
  return lines;
}

std::vector<std::string_view> SplitLines(std::string_view text) {
  std::vector<std::string_view> lines = SplitAt(text, '\n');
  if (lines.back().empty()) lines.pop_back();
  for (std::string_view& line : lines) {
    if (line.ends_with('\r')) line.remove_suffix(1);
  }
  return lines;
}

std::vector<std::string_view> SplitAt(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1)) {
    pieces.push_back(text.substr(0, end));
  }
  pieces.push_back(text);
  return pieces;
}
