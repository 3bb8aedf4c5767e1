// Paths and files. Both kinds of slash are accepted in every path.
#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sys {

// The path as the operating system wants it.
std::string NativePath(std::string_view path);

// Joins a name that came from a target, a file or a peer to a folder of ours. Nothing when the name
// is empty, absolute or has a ".." anywhere.
std::optional<std::string> JoinInside(std::string_view folder, std::string_view name);

// The folders that the library uses, each with a slash at its end.
std::string ModuleFolder();  // where this library lies; the program, when linked into one
std::string StateFolder();   // ~/.local/state/velk/, created for the user alone when it is missing
std::string ProgramFolder();
std::string TempFolder();
std::string ModuleFile();  // this library's file in ModuleFolder
// Makes an empty file that nobody else uses and tells its path; empty when that fails.
std::string CreateTempFile(std::string_view folder, std::string_view prefix);

// fopen. Lines end with LF here: who reads a text from elsewhere drops the CR.
std::FILE* OpenFile(std::string_view path, std::string_view mode);

// Closes itself. Who has written to it closes it by hand, and so learns whether all went well.
struct StreamCloser {
  void operator()(std::FILE* stream) const { std::fclose(stream); }
};
using Stream = std::unique_ptr<std::FILE, StreamCloser>;

// Reads a whole file; nothing when that fails or the file is larger than `limit`.
std::optional<std::string> ReadWholeFile(std::string_view path,
                                         std::size_t limit = std::size_t{1} << 30);

// Replaces a file in one step: other readers see the old content or the new, never a part. Follows
// links and keeps the file's mode and owner. False leaves the old file as it was.
bool ReplaceFile(std::string_view path, std::string_view content);

bool FileExists(std::string_view path);  // a file, not a folder
bool FolderExists(std::string_view path);
// False only when there is surely nothing of that name. A link that leads nowhere is something.
bool MayExist(std::string_view path);
bool CanAccess(std::string_view path, bool to_read, bool to_write);
bool MakeFolders(std::string_view path);  // with the missing parents; true when it is there
std::optional<std::uint64_t> FileSize(std::string_view path);
std::optional<std::chrono::system_clock::time_point> FileWriteTime(std::string_view path);
// Nobody can set this one: it moves on with each write, but also with a new mode, name or link.
std::optional<std::chrono::system_clock::time_point> FileChangeTime(std::string_view path);
bool RemoveFile(std::string_view path);  // never a folder or a device
// The target is replaced in one step, also when it exists.
bool CopyFile(std::string_view from, std::string_view to);
// Across file systems too; an existing target is replaced.
bool MoveFile(std::string_view from, std::string_view to);

struct FolderEntry {
  std::string name;
  bool is_folder;
  std::uint64_t size;  // 0 for folders
  bool is_file;        // no folder, link, pipe or device
};
// Sorted by name, without "." and "..". Links count as what they point at only when `follow`.
// `is_whole`, if given, learns whether the folder could be read to its end and, unless `follow`,
// each entry be looked at.
std::vector<FolderEntry> ListFolder(std::string_view path, bool follow = true,
                                    bool* is_whole = nullptr);

}  // namespace sys
