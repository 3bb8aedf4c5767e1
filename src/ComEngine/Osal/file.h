// Files and folders with the engine's results: 0 for success and -1 for failure where a line says
// nothing else. Both kinds of slash are accepted.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "ComEngine/Osal/thread.h"
#include "System/file.h"

// Folders are told with a slash at their end.
inline std::string OsalGetTempPath() { return sys::TempFolder(); }
enum class OsalTempPlace { kCurrentFolder, kProgramFolder, kTempFolder, kGivenFolder };
// Makes the file and tells its path.
int OsalGetTempFileName(OsalTempPlace where, std::string_view prefix, std::string_view folder,
                        std::string* name);
// The folder of this library.
inline std::string OsalGetModuleDirectory() { return sys::ModuleFolder(); }

// With its missing parents; false also for a folder that was there already.
bool OsalCreateDirectory(std::string_view path);
// Removes the files in a folder and then the folder; one that has subfolders stays. Always 0.
int OsalRemoveDirectory(std::string_view path);
// The paths of the files whose names end with `suffix`, in any case.
std::vector<std::string> OsalListDirectory(std::string_view suffix, std::string_view folder);
inline bool OsalDirectoryExists(std::string_view path) { return sys::FolderExists(path); }
inline bool OsalIsPathSeparator(const char* c) { return *c == '/' || *c == '\\'; }
inline bool OsalIsRelativePath(std::string_view path) {
  return path.empty() || !OsalIsPathSeparator(path.data());
}

struct OsalDrive {
  std::string root;
  std::uint32_t type;  // 3: fixed
};
// Everything hangs below one root here.
inline std::vector<OsalDrive> OsalGetDriveTypes() { return {{"/", 3}}; }

int OsalCopyFile(std::string_view source, std::string_view destination, bool fail_if_exists);
// A failure is logged. The callback learns the percentage that has been moved.
int OsalMoveFile(std::string_view source, std::string_view destination);
int OsalMoveFileWithProgress(const std::function<void(double)>& callback, std::string_view source,
                             std::string_view destination);
std::int64_t OsalGetFileSize(std::string_view path);  // -1 when it can't be told
bool OsalClearReadOnly(std::string_view path);
int OsalDeleteFile(std::string_view path);  // always 0

// Files that sys::OpenFile has opened.
int OsalReadFileSync(std::FILE* file, void* buffer, std::size_t size, std::size_t* count);
int OsalWriteFileSync(std::FILE* file, const void* data, std::size_t size, std::size_t* count);
// `position` counts from `origin` and receives the new position in the file.
int OsalSeekFile(std::FILE* file, std::int64_t* position, int origin);
int OsalCloseFile(std::FILE* file);  // always 0
