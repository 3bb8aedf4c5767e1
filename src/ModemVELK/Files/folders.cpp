// The modem's side of a folder copy.
#include "ModemVELK/Files/ask_twice.h"
#include "ModemVELK/Files/target_fat.h"
#include "System/file.h"
#include "velk/log.h"

namespace {

TransferWatch WatchOfFile(const TargetFiles::Progress& progress, const int* stop) {
  return {[&progress](int, std::int64_t done, std::int64_t, std::int16_t token) {
            progress(static_cast<std::uint64_t>(done), token);
          },
          stop};
}

}  // namespace

VELK_RESULT TargetFat::CopyFolder(COPY_SRC source, const std::string& from, const std::string& to,
                                  FatProgressCallback progress, void* user, const int* stop) {
  call_.HeedStop(stop);
  const FatApiLock lock(call_, FatApiLock::kForManyFilesMs);
  if (lock.result() != VELK_SUCCESS) return lock.result();
  if (from.empty() || to.empty()) return VELK_INVALID_ARGUMENTS;
  const FolderCopy copy(call_.trace(), this, source, progress, user, stop);
  std::vector<CopiedFile> files;
  VELK_RESULT result = copy.TraverseFolder(from, &files);
  const bool is_missing =
      source == COPY_SRC::kPc ? !sys::FolderExists(from) : result == VELK_FAT_FILE_NOT_FOUND;
  if (is_missing || (result == VELK_SUCCESS && files.empty())) result = VELK_FAT_EMPTY_SOURCE;
  if (result == VELK_SUCCESS) result = copy.FillInDestFilePathAndCopy(from, files, to);
  if (result == VELK_SUCCESS && !copies_.Sync()) result = VELK_FAILED;
  if (result != VELK_SUCCESS) {
    call_.trace().Error().Print("%s(): VELK_GetErrorString %s", call_.function(),
                                VELK_GetErrorString(result));
  }
  return result;
}

VELK_RESULT TargetFat::List(const std::string& folder, const int* stop,
                            std::vector<CopiedFile>* files) {
  std::vector<FoundFile> found;
  const VELK_RESULT result = AskTwice(&found, &FoundFile::name, stop, [&](auto* list) {
    return Find(folder, "*", FAT_FIND_FILE_RECURSIVE, list);
  });
  if (result != VELK_SUCCESS) return result;
  for (const FoundFile& entry : found) {
    if (HoldsStop(stop)) return VELK_STOPPED_BY_USER;
    const FatFileSentry file(*this, entry.name, FAT_OPEN_READ);
    if (file.result() != VELK_SUCCESS) return file.result();
    int size;
    if (const VELK_RESULT result = GetFileSize(file.fs_handle(), &size)) return result;
    files->push_back({entry.name, static_cast<std::uint32_t>(size)});
  }
  return VELK_SUCCESS;
}

VELK_RESULT TargetFat::Read(const std::string& path, const std::string& local_path,
                            const Progress& progress, const int* stop) {
  const FatFileSentry file(*this, path, FAT_OPEN_READ);
  if (file.result() != VELK_SUCCESS) return file.result();
  return ReadToFile(file.fs_handle(), local_path, WatchOfFile(progress, stop), &copies_);
}

VELK_RESULT TargetFat::Write(const std::string& path, const std::string& local_path,
                             const Progress& progress, const int* stop) {
  if (const VELK_RESULT result = CheckSourceFile(call_, local_path)) return result;
  FatFileSentry file(*this, path, FAT_OPEN_WRITE);
  if (file.result() != VELK_SUCCESS) return file.result();
  const VELK_RESULT result = WriteByFile(file.fs_handle(), local_path, WatchOfFile(progress, stop));
  return result == VELK_SUCCESS ? file.Close() : result;
}
