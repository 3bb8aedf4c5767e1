// A file on its way to the phone or from it, block by block. No file is held in memory as a whole.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "ApVELK/workflow.h"
#include "System/file.h"
#include "System/file_replacement.h"
#include "messages/ap/files.h"

// A file of the host that is to be sent. The trace learns why a function fails.
class HostFile {
 public:
  explicit HostFile(const CVELKFunLogSentry& call) : call_(call) {}

  // VELK_FILE_ERROR, or VELK_INVALID_ARGUMENTS from 4 GiB on. `kind` is for the trace.
  VELK_RESULT Open(const char* path, const char* kind = "file");
  std::uint32_t size() const { return size_; }
  std::uint32_t remaining() const { return remaining_; }
  // So many bytes, or all that remain. VELK_FILE_ERROR also when the file hasn't the size that it
  // had when it was opened.
  VELK_RESULT Read(std::size_t count, std::string* bytes);

 private:
  const CVELKFunLogSentry& call_;
  sys::Stream stream_;
  std::uint32_t size_ = 0;
  std::uint32_t remaining_ = 0;
};

struct BlockRules {
  std::size_t block_size;
  bool tells_size_in_each;   // or only in the last one
  bool last_block_is_short;  // so a whole number of blocks is followed by an empty one
};
inline constexpr BlockRules kFileBlocks{24576, true, true};
inline constexpr BlockRules kKeyBlocks{1984, true, true};
inline constexpr BlockRules kRestoreBlocks{1984, false, false};

// `send` makes an exchange of its own for each block, so that a doubled confirm can't stand for the
// next one. The first failure ends the transfer.
using BlockSender =
    std::function<VELK_RESULT(const ap::FILE_STREAM_BLOCK& block, std::string_view bytes)>;
VELK_RESULT SendBlocks(HostFile& file, const BlockRules& rules, const BlockSender& send);

// Appends the data of each answer, until the last block. `next` waits for an answer, judges it and
// reads its block. VELK_FAILED when the length isn't the one that the phone tells, VELK_FILE_ERROR
// when a write fails. The Commit is the caller's.
using BlockTaker = std::function<VELK_RESULT(ap::FILE_STREAM_BLOCK* block)>;
VELK_RESULT ReceiveBlocks(const Exchange& exchange, sys::FileReplacement& file,
                          const BlockTaker& next);

// VELK_FILE_ERROR, with a line in the trace.
VELK_RESULT FailOnFile(const CVELKFunLogSentry& call, const char* what, std::string_view path);

// SP_VELK_File_Operation_SendFile_r as a part of another call.
VELK_RESULT AP_VELK_File_Operation_SendFile_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                              const char* host_path, const char* target_path);
