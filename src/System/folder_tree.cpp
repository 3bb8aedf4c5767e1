#include "System/folder_tree.h"

#include <fcntl.h>
#include <fnmatch.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

#include "System/descriptor.h"
#include "System/file.h"
#include "System/system.h"
#include "System/text.h"

namespace fs = std::filesystem;

namespace sys {
namespace {

// Names go as the system has them: a backslash in one is no separator.
bool RemoveEntries(const fs::path& folder) {
  std::error_code error;
  for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
    if (fs::is_directory(at->symlink_status(error))) {
      if (!RemoveEntries(at->path())) return false;
      rmdir(at->path().c_str());
    } else if (unlink(at->path().c_str()) != 0) {
      return false;
    }
  }
  return !error;
}

}  // namespace

std::optional<std::string> FileInside(std::string_view folder, std::string_view name) {
  const std::optional<std::string> path = JoinInside(folder, name);
  if (!path) return std::nullopt;
  std::error_code error;
  for (std::size_t end = folder.size(); (end = path->find('/', end + 1)) != std::string::npos;) {
    if (!fs::is_directory(fs::symlink_status(path->substr(0, end), error))) return std::nullopt;
  }
  return fs::is_regular_file(fs::symlink_status(*path, error)) ? path : std::nullopt;
}

std::optional<std::string> FileInAnyCase(std::string_view folder, std::string_view name) {
  if (auto file = FileInside(folder, name)) return file;
  const std::string path = JoinInside(folder, name).value_or("");
  std::optional<std::string> found;
  std::error_code error;
  for (fs::recursive_directory_iterator at(NativePath(folder), error), end; !error && at != end;
       at.increment(error)) {
    std::error_code gone;
    if (!EqualsIgnoringCase(at->path().native(), path) ||
        !fs::is_regular_file(at->symlink_status(gone)))
      continue;
    if (found) return std::nullopt;
    found = at->path();
  }
  return found;
}

bool EmptyFolder(std::string_view path) { return RemoveEntries(NativePath(path)); }

bool SyncFolder(const std::string& path) {
  const int folder = open((fs::path(path) / ".").c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder < 0) return true;
  const bool is_synced = fsync(folder) == 0 || errno == EINVAL;
  if (!is_synced) SetLastErrorFromErrno();
  close(folder);
  return is_synced;
}

bool MakeFoldersDurably(std::string_view path) {
  fs::path folder;
  for (const fs::path& name : fs::path(NativePath(path))) {
    const fs::path parent = folder;
    folder /= name;
    std::error_code error;
    const bool is_new = fs::create_directory(folder, error);
    if (error) SetLastErrorFromErrno(error.value());
    if (error || (is_new && !SyncFolder(parent))) return false;
  }
  return true;
}

HeldFolder::HeldFolder(std::string_view path)
    : path_(NativePath(path)), descriptor_(OpenDescriptor(path_, O_PATH | O_DIRECTORY)) {}

HeldFolder::~HeldFolder() {
  if (descriptor_ >= 0) close(descriptor_);
}

bool HeldFolder::IsReplaced() const {
  struct stat held {};
  struct stat present {};
  return fstat(descriptor_, &held) == 0 && stat(path_.c_str(), &present) == 0 &&
         (held.st_dev != present.st_dev || held.st_ino != present.st_ino);
}

std::string FolderByName(std::string_view path) {
  std::string folder = NativePath(path);
  folder.erase(folder.find_last_not_of('/') + 1);
  if (const fs::path name = fs::path(folder).filename(); name == "." || name == "..") {
    std::error_code error;
    const fs::path real = fs::canonical(folder, error);
    if (!error) return real / "";
  }
  return folder + '/';
}

bool MatchesPattern(const std::string& name, const std::string& pattern) {
  return fnmatch(pattern.c_str(), name.c_str(), FNM_CASEFOLD | FNM_NOESCAPE) == 0;
}

}  // namespace sys
