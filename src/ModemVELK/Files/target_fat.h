// The modem's files, as one call of the API works with them. Paths are UTF-8.
//
// Each function holds the handle's FatApiLock while it runs, and gives VELK_INVALID_HANDLE or
// VELK_BUSY before it looks at its arguments. An empty path gives VELK_INVALID_ARGUMENTS. All heed
// the cancel of the call, but Close is still sent after one.
#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "ModemVELK/Files/fat_lock.h"
#include "ModemVELK/Files/transfer.h"
#include "VelkHandle/folder_copy.h"
#include "VelkHandle/fun_log_sentry.h"
#include "messages/modem/codes/files.h"
#include "velk/fat_types.h"

struct FoundFile {
  std::string name;  // the whole path
  std::int32_t size;
};

struct DiskInfo {
  FAT_TYPE type;
  std::uint32_t sectors_per_cluster;
  std::uint32_t total_clusters;
  std::uint32_t free_clusters;

  std::uint64_t cluster_size() const { return std::uint64_t{sectors_per_cluster} * 512; }
};

class TargetFat final : public TargetFiles {
 public:
  // `token`, if given, learns that of each request.
  explicit TargetFat(const CVELKFunLogSentry& call, std::int16_t* token = nullptr)
      : call_(call), token_(token) {}

  const CVELKFunLogSentry& call() const { return call_; }

  // --- Files and paths: target_fat.cpp

  VELK_RESULT Open(std::string_view path, FAT_OPEN_MODE mode, int* fs_handle);
  VELK_RESULT Close(int* fs_handle);
  VELK_RESULT GetFileSize(int fs_handle, int* size);
  VELK_RESULT Delete(std::string_view path);
  VELK_RESULT RemoveDir(std::string_view path);
  VELK_RESULT Move(std::string_view path, std::string_view new_path);

  // The whole of an open file, as in transfer.h. Buffers and files may be empty.
  VELK_RESULT ReadToBuffer(int fs_handle, char* buffer, int length,
                           const TransferWatch& watch = {});
  VELK_RESULT ReadToFile(int fs_handle, const std::string& pc_path, const TransferWatch& watch,
                         sys::NewFiles* new_files = nullptr);
  VELK_RESULT WriteBuffer(int fs_handle, const char* buffer, int length,
                          const TransferWatch& watch = {});
  VELK_RESULT WriteByFile(int fs_handle, const std::string& pc_path, const TransferWatch& watch);

  // --- find.cpp

  // Sorted by name, and never empty: that is VELK_FAT_FILE_NOT_FOUND.
  VELK_RESULT Find(std::string_view folder, std::string_view pattern, FAT_FIND_MODE mode,
                   std::vector<FoundFile>* found);

  // --- drives.cpp

  VELK_RESULT GetDiskInfo(wchar_t drive, DiskInfo* info);
  VELK_RESULT GetDriveType(std::uint32_t ms_timeout, wchar_t drive, int* type);
  // For a file or folder of this machine. The room of what it replaces at `replaced`, which may be
  // empty, counts as free.
  VELK_RESULT CheckEnoughSpace(wchar_t drive, const std::string& pc_path,
                               std::string_view replaced);

  // --- folders.cpp

  VELK_RESULT CopyFolder(COPY_SRC source, const std::string& from, const std::string& to,
                         FatProgressCallback progress, void* user, const int* stop);
  VELK_RESULT List(const std::string& folder, const int* stop,
                   std::vector<CopiedFile>* files) override;
  VELK_RESULT Read(const std::string& path, const std::string& local_path, const Progress& progress,
                   const int* stop) override;
  VELK_RESULT Write(const std::string& path, const std::string& local_path,
                    const Progress& progress, const int* stop) override;

 private:
  // Gives steps(exchange) under the lock, if the arguments are good.
  VELK_RESULT Request(FT_FAT_OP operation, bool has_arguments,
                      const std::function<VELK_RESULT(Exchange&)>& steps);
  Exchange& PutPaths(Exchange& exchange, std::initializer_list<std::string_view> paths) const;
  // A request that is nothing but its paths. The last may be one that the file is yet to get.
  // `fs_handle`, if given, learns that of the answer.
  VELK_RESULT AskAbout(FT_FAT_OP operation, std::initializer_list<std::string_view> paths,
                       bool is_new_name = false, int* fs_handle = nullptr);
  // Of the target's file, if there is one, and of its files that a copy of a folder replaces.
  VELK_RESULT AddSizeOfReplacedFile(std::string_view path, std::uint64_t* bytes);
  VELK_RESULT AddSizeOfReplacedFiles(const std::string& pc_folder,
                                     const std::vector<CopiedFile>& files,
                                     const std::string& folder, std::uint64_t* bytes);
  VELK_RESULT VELK_FAT_UTF_Read_Ex(int fs_handle, VELK_IO_BASE::IO_Base& io,
                                   const TransferWatch& watch);
  VELK_RESULT VELK_FAT_UTF_Write_Ex(int fs_handle, VELK_IO_BASE::IO_Base& io,
                                    const TransferWatch& watch);

  const CVELKFunLogSentry& call_;
  std::int16_t* const token_;
  sys::NewFiles copies_;  // of a folder
};

// Whether a file may be given this name. Phones also have others, which can be read and deleted.
bool IsUtf8Name(std::string_view path);

// VELK_INVALID_ARGUMENTS for what is no file that can be read, VELK_FAT_FILE_EMPTY for an empty
// one. Opening a file for writing empties it, so its source is looked at first.
VELK_RESULT CheckSourceFile(const CVELKFunLogSentry& call, const std::string& pc_path);

// A target file that is open while the object lives. It keeps other threads out meanwhile, so that
// none stands in the way of its close.
class FatFileSentry {
 public:
  FatFileSentry(TargetFat& fat, std::string_view path, FAT_OPEN_MODE mode)
      : fat_(fat),
        lock_(fat.call()),
        result_(fat.Open(path, mode, &fs_handle_)),
        is_open_(result_ == VELK_SUCCESS) {}
  ~FatFileSentry() { Close(); }

  VELK_RESULT result() const { return result_; }  // of the open
  int fs_handle() const { return fs_handle_; }
  // For who has written, and must learn whether all went well. It is tried once.
  VELK_RESULT Close() {
    return std::exchange(is_open_, false) ? fat_.Close(&fs_handle_) : VELK_SUCCESS;
  }

 private:
  TargetFat& fat_;
  const FatApiLock lock_;
  int fs_handle_ = -1;
  const VELK_RESULT result_;
  bool is_open_;
};
