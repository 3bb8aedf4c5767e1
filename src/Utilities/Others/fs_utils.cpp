#include "Utilities/Others/fs_utils.h"

#include <cstdio>
#include <new>
#include <utility>

#include "System/file.h"
#include "System/system.h"
#include "System/text.h"

namespace {

std::string PathOf(const wchar_t* path) {
  return path != nullptr ? sys::NativePath(sys::Narrow(path)) : std::string();
}

}  // namespace

bool IsPathExistW(const wchar_t* path) { return sys::CanAccess(PathOf(path), false, false); }

bool IsFolderExistW(const wchar_t* path) { return sys::FolderExists(PathOf(path)); }

std::uint32_t CreateFolderRecursivelyW(const wchar_t* path) {
  const std::string folder = PathOf(path);
  if (folder.empty() || sys::MakeFolders(folder)) return sys::kErrorNone;
  return sys::LastError() != sys::kErrorNone ? sys::LastError() : sys::kErrorAccessDenied;
}

ReadFileResult ReadFileToBuffer(const char* path, std::string* content) {
  if (path == nullptr || *path == '\0' || content == nullptr) return ReadFileResult::kNoArgument;
  if (!sys::FileExists(path) || !sys::CanAccess(path, true, false)) {
    return ReadFileResult::kNotOpened;
  }
  try {
    std::optional<std::string> bytes = sys::ReadWholeFile(path, UINT32_MAX);
    if (!bytes) return ReadFileResult::kNotRead;
    if (bytes->empty()) return ReadFileResult::kEmpty;
    *content = std::move(*bytes);
    return ReadFileResult::kDone;
  } catch (const std::bad_alloc&) {
    return ReadFileResult::kNoMemory;
  }
}

WriteFileResult WriteBufferToFile(const wchar_t* path, std::string_view content) {
  const std::string file = PathOf(path);
  if (file.empty() || content.empty()) return WriteFileResult::kNoArgument;
  const std::size_t slash = file.rfind('/');
  const std::string folder = slash == std::string::npos ? "." : file.substr(0, slash + 1);
  if (!sys::MakeFolders(folder) || sys::FolderExists(file)) return WriteFileResult::kNotCreated;
  if (sys::ReplaceFile(file, content)) return WriteFileResult::kDone;
  return sys::LastError() == sys::kErrorAccessDenied ? WriteFileResult::kNotCreated
                                                     : WriteFileResult::kNotWritten;
}

void LogSystemError(const HandleTrace& trace, const char* text, int number,
                    const HandleTrace::Here& here) {
  const std::string error = sys::ErrorText(sys::LastError());
  trace.Error(here).Print("%s (%s: %d)", error.c_str(), text, number);
}

bool GetNtVersionNumbers(unsigned* major, unsigned* minor, unsigned* build) {
  *build = 0;
  return std::sscanf(sys::KernelVersion().c_str(), "%u.%u.%u", major, minor, build) >= 2;
}
