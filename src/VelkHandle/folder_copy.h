// Copies whole folders between this machine and a target, with their subfolders and without ever
// leaving the destination.
//
// An object serves one copy, on the thread that asks for it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "CommonUtility/handle_trace.h"
#include "velk/types.h"

struct CopiedFile {
  std::string path;
  std::uint64_t size;
};

// The files of a target. Its paths have backslashes. Each function looks at the caller's stop word
// (BOOT_STOP, VELK_STOPPED_BY_USER), which may be null.
class TargetFiles {
 public:
  // How much of the present file is done.
  using Progress = std::function<void(std::uint64_t sent, std::int16_t token)>;

  virtual ~TargetFiles() = default;
  // All files below a folder, with their whole paths.
  virtual VELK_RESULT List(const std::string& folder, const int* stop,
                           std::vector<CopiedFile>* files) = 0;
  virtual VELK_RESULT Read(const std::string& path, const std::string& local_path,
                           const Progress& progress, const int* stop) = 0;
  virtual VELK_RESULT Write(const std::string& path, const std::string& local_path,
                            const Progress& progress, const int* stop) = 0;
};

enum class COPY_SRC { kTarget = 0, kPc = 1 };

class FolderCopy {
 public:
  // Learns how much of the whole copy is done, in per cent and in bytes. What it returns has no
  // effect. May be null.
  using Callback = int (*)(unsigned char percent, int sent, int total, short token, void* argument);

  FolderCopy(const HandleTrace& trace, TargetFiles* target, COPY_SRC source, Callback callback,
             void* argument, const int* stop)
      : trace_(trace),
        target_(*target),
        source_(source),
        callback_(callback),
        argument_(argument),
        stop_(stop) {}

  // The files below a folder of the source. On this machine, links and devices are left out, and a
  // folder that can't be read is VELK_FAILED.
  VELK_RESULT TraverseFolder(const std::string& folder, std::vector<CopiedFile>* files) const;
  // Copies files to the places below `destination` that they have below `folder`, up to the first
  // that fails. VELK_FAT_INVALID_SOURCE_FOLDER, before anything is copied, when one lies elsewhere.
  VELK_RESULT FillInDestFilePathAndCopy(const std::string& folder,
                                        const std::vector<CopiedFile>& files,
                                        const std::string& destination) const;
  // Where it copies a file. Empty for one that lies elsewhere.
  std::string FillInDestinationFilePath(std::string_view path, std::string_view folder,
                                        const std::string& destination) const;

 private:
  VELK_RESULT TraverseLocalFolderImp(const std::string& folder,
                                     std::vector<CopiedFile>* files) const;
  VELK_RESULT CopyFileImp(const std::string& from, const std::string& to,
                          const TargetFiles::Progress& progress) const;
  void CopyProgressCallbackImp(std::uint64_t sent, std::uint64_t total, std::int16_t token) const;
  bool IsStopped(const char* activity) const;

  const HandleTrace trace_;
  TargetFiles& target_;
  const COPY_SRC source_;
  const Callback callback_;
  void* const argument_;
  const int* const stop_;
};
