// Folders whose contents come from elsewhere, and may hold links that lead out of them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace sys {

// JoinInside for what is read: nothing also unless it is a plain file, reached through no link
// below the folder.
std::optional<std::string> FileInside(std::string_view folder, std::string_view name);

// Where no file is spelt so, the one whose path differs in its case alone: some drives keep no
// capitals. Nothing when there are several.
std::optional<std::string> FileInAnyCase(std::string_view folder, std::string_view name);

// Removes all that is in a folder; of a link only the link. False at the first file that stays or
// folder that can't be read. A subfolder that stays empty is no failure.
bool EmptyFolder(std::string_view path);

// Has what was made, renamed or removed in a folder on the disk. True also where that can't be
// asked for: of a folder that may only be written to, and on some file systems.
bool SyncFolder(const std::string& path);
// MakeFolders, and those that it makes are on the disk when it returns.
bool MakeFoldersDurably(std::string_view path);

// Holds a folder that many files go into, so that its drive can't be unmounted between two of them.
class HeldFolder {
 public:
  // One that can't be opened isn't held.
  explicit HeldFolder(std::string_view path);
  ~HeldFolder();
  HeldFolder(const HeldFolder&) = delete;
  HeldFolder& operator=(const HeldFolder&) = delete;

  // Whether the path leads to another folder by now, as where the drive was pulled out: that has
  // the later files.
  bool IsReplaced() const;

 private:
  const std::string path_;
  const int descriptor_;
};

// With one slash at its end, and with its own name in place of a last "." or "..".
std::string FolderByName(std::string_view path);

// "*" and "?" stand for characters, and their case doesn't count.
bool MatchesPattern(const std::string& name, const std::string& pattern);

}  // namespace sys
