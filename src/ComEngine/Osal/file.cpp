#include "ComEngine/Osal/file.h"

#include <filesystem>

#include "ComEngine/Osal/error.h"
#include "ComEngine/engine_log.h"
#include "System/system.h"
#include "System/text.h"

namespace fs = std::filesystem;

namespace {

std::string TempPlace(OsalTempPlace where, std::string_view given) {
  std::error_code ignored;
  switch (where) {
    case OsalTempPlace::kCurrentFolder:
      return fs::current_path(ignored);
    case OsalTempPlace::kProgramFolder:
      return sys::ProgramFolder();
    case OsalTempPlace::kTempFolder:
      return sys::TempFolder();
    default:
      return std::string(given);
  }
}

}  // namespace

int OsalGetTempFileName(OsalTempPlace where, std::string_view prefix, std::string_view folder,
                        std::string* name) {
  const std::string place = TempPlace(where, folder);
  *name = sys::CreateTempFile(place, prefix);
  if (!name->empty()) return 0;
  EngineLogStream("WARNING") << "[OsalFile] Failed in getting temp file " << place
                             << ". code: " << sys::LastError() << "!";
  return -1;
}

bool OsalCreateDirectory(std::string_view path) {
  return !sys::FolderExists(path) && sys::MakeFolders(path);
}

int OsalRemoveDirectory(std::string_view path) {
  if (!sys::FolderExists(path)) return 0;
  for (const std::string& file : OsalListDirectory("", path)) OsalDeleteFile(file);
  std::error_code ignored;
  fs::remove(sys::NativePath(path), ignored);
  return 0;
}

std::vector<std::string> OsalListDirectory(std::string_view suffix, std::string_view folder) {
  std::vector<std::string> files;
  for (const sys::FolderEntry& entry : sys::ListFolder(folder)) {
    const std::string_view name = entry.name;
    if (entry.is_folder || name.size() < suffix.size()) continue;
    if (!sys::EqualsIgnoringCase(name.substr(name.size() - suffix.size()), suffix)) continue;
    files.push_back(std::string(folder) + "/" + entry.name);
  }
  return files;
}

int OsalCopyFile(std::string_view source, std::string_view destination, bool fail_if_exists) {
  if (fail_if_exists && sys::FileExists(destination)) return -1;
  return OsalResult(sys::CopyFile(source, destination));
}

int OsalMoveFile(std::string_view source, std::string_view destination) {
  if (sys::MoveFile(source, destination)) return 0;
  const std::uint32_t error = sys::LastError();
  EngineLogPrintf(1, "[OSMoveFile]Failed in moving %s to %s code:%u!\r\n",
                  std::string(source).c_str(), std::string(destination).c_str(), error);
  EngineLogPrintf(1, "[OSMoveFile] LastError:%u Msg:%s\r\n", error,
                  OsalFormatSystemError(error).c_str());
  return -1;
}

int OsalMoveFileWithProgress(const std::function<void(double)>& callback, std::string_view source,
                             std::string_view destination) {
  const int result = OsalMoveFile(source, destination);
  if (result == 0 && callback) callback(100.0);
  return result;
}

std::int64_t OsalGetFileSize(std::string_view path) {
  const auto size = sys::FileSize(path);
  return size ? static_cast<std::int64_t>(*size) : -1;
}

bool OsalClearReadOnly(std::string_view path) {
  std::error_code error;
  fs::permissions(sys::NativePath(path), fs::perms::owner_write, fs::perm_options::add, error);
  return !error;
}

int OsalDeleteFile(std::string_view path) {
  sys::RemoveFile(path);
  return 0;
}

int OsalReadFileSync(std::FILE* file, void* buffer, std::size_t size, std::size_t* count) {
  *count = std::fread(buffer, 1, size, file);
  return std::ferror(file) == 0 ? 0 : -1;
}

int OsalWriteFileSync(std::FILE* file, const void* data, std::size_t size, std::size_t* count) {
  *count = std::fwrite(data, 1, size, file);
  return *count == size && std::fflush(file) == 0 ? 0 : -1;
}

int OsalSeekFile(std::FILE* file, std::int64_t* position, int origin) {
  if (std::fseek(file, *position, origin) != 0) return -1;
  *position = std::ftell(file);
  return 0;
}

int OsalCloseFile(std::FILE* file) {
  std::fclose(file);
  return 0;
}
