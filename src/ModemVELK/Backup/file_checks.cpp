#include "ModemVELK/Backup/file_checks.h"

#include "ModemVELK/Backup/names.h"
#include "ModemVELK/Backup/unexported.h"
#include "System/folder_tree.h"

namespace {

std::vector<FoundFile> TargetMatches(TargetFat& fat, std::string_view path) {
  std::vector<FoundFile> found;
  if (fat.Find(FolderOfName(path), NameInFolder(path), FAT_FIND_FILE, &found) != VELK_SUCCESS) {
    fat.call().trace().Warning().Print(": check target side file %s, but find start fail.",
                                       std::string(path).c_str());
  }
  return found;
}

}  // namespace

std::vector<sys::FolderEntry> FindPcFiles(const std::string& folder, const std::string& pattern) {
  std::vector<sys::FolderEntry> entries = sys::ListFolder(folder, false);
  std::erase_if(entries, [&](const sys::FolderEntry& entry) {
    return entry.is_folder || !sys::MatchesPattern(entry.name, pattern);
  });
  return entries;
}

std::optional<std::uint64_t> CheckIfPCFileExistOnlyOne(const std::string& path) {
  return sys::CanAccess(path, true, false) ? sys::FileSize(path) : std::nullopt;
}

bool CheckIfPCFileExist_EX(const std::string& folder, const std::string& pattern,
                           std::uint64_t* size, std::size_t* count) {
  const std::vector<sys::FolderEntry> files = FindPcFiles(folder, pattern);
  std::optional<std::uint64_t> last;
  for (const sys::FolderEntry& file : files) {
    last = CheckIfPCFileExistOnlyOne(sys::JoinInside(folder, file.name).value_or(""));
    if (!last) break;
  }
  if (!last) return false;
  *size = *last;
  *count = files.size();
  return true;
}

bool CheckIfFolderEmpty(const std::string& folder) {
  bool is_whole;
  return sys::ListFolder(folder, false, &is_whole).empty() && is_whole;
}

std::size_t GetTargetMatchedFilesNum(TargetFat& fat, std::string_view path) {
  return TargetMatches(fat, path).size();
}

std::optional<std::int32_t> CheckIfTargetFileExistOnlyOne(TargetFat& fat, std::string_view path) {
  const std::vector<FoundFile> found = TargetMatches(fat, path);
  if (found.size() == 1 && found[0].name == path) return found[0].size;
  const HandleTrace trace = fat.call().trace();
  if (found.size() > 1) {
    trace.Error().Print("%s: find more than one files in target :%s", __func__,
                        std::string(path).c_str());
  } else if (!found.empty()) {
    trace.Error().Print(
        "%s: although one one file found, but file name not exactly matched :%s vs %s", __func__,
        found[0].name.c_str(), std::string(path).c_str());
  }
  return std::nullopt;
}
