#include "ModemVELK/Backup/names.h"

#include <algorithm>

std::string InCapitals(std::string_view text) {
  std::string capitals(text);
  for (char& character : capitals) {
    if (character >= 'a' && character <= 'z') character -= 'a' - 'A';
  }
  return capitals;
}

bool ContainsIgnoringCase(std::string_view text, std::string_view part) {
  return Contains(InCapitals(text), InCapitals(part));
}

std::string_view NameInFolder(std::string_view path) { return path.substr(path.rfind('\\') + 1); }

std::string_view FolderOfName(std::string_view path) {
  const std::size_t last = path.rfind('\\');
  return path.substr(0, last != path.npos ? last : 0);
}

std::string WithoutLastBackslash(std::string_view path) {
  return std::string(path.substr(0, path.size() - path.ends_with('\\')));
}

std::optional<std::string> WithStorageMark(std::string_view path, char mark) {
  constexpr std::size_t kPlace = 4;
  const std::string_view name = NameInFolder(path);
  if (name.size() <= kPlace) return std::nullopt;
  std::string marked(path);
  marked[path.size() - name.size() + kPlace] = mark;
  return marked;
}

bool CheckFilePathCharacters(std::string_view path) {
  return std::ranges::count(path, ':') <= 1 && path.find_first_of("/*?\"<>|") == path.npos;
}

bool CheckFileNameCharacters(std::string_view name) {
  return name.find_first_of("\\/:*?\"<>|") == name.npos;
}

std::string TargetPathToPcMirrorPath(std::string_view path) {
  const std::string start = InCapitals(path.substr(0, 3));
  const bool has_drive = path.size() > 3 && start[0] >= 'A' && start[0] <= 'Z' && start[1] == ':' &&
                         (start[2] == '\\' || start[2] == '/');
  return has_drive ? std::string(path).erase(1, 1) : "";
}
