// Moves a whole file between a stream and the target: piece by piece, all under the token of one
// exchange, each waiting for its answer.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

#include "CommonUtility/io_streams.h"
#include "CommonUtility/stop_word.h"
#include "System/file_replacement.h"
#include "velk/fat_types.h"

class Exchange;

// The caller's part in a transfer.
struct TransferWatch {
  using Progress =
      std::function<void(int percent, std::int64_t done, std::int64_t total, std::int16_t token)>;

  Progress progress = {};
  const int* stop = nullptr;  // at BOOT_STOP no further piece is asked for: VELK_STOPPED_BY_USER
};
TransferWatch WatchFor(FatProgressCallback callback, void* user, const int* stop = nullptr);

// Where a protocol has the members of a piece.
struct PieceMembers {
  const char* asked_offset;
  const char* answered_offset;
  const char* is_last;
  VELK_RESULT (*judge)(Exchange& exchange);  // what the status of an answer means
};

// The exchange has all of the request but the offset. VELK_FAILED when the target ends before
// `size` bytes, or goes on answering for other offsets; VELK_BUFFER_SIZE_MISMATCH when the stream
// is full. After a success the stream is flushed.
VELK_RESULT ReadPieces(Exchange& exchange, const PieceMembers& members, std::int64_t size,
                       VELK_IO_BASE::IO_Base& io, const TransferWatch& watch);
VELK_RESULT WritePieces(Exchange& exchange, const PieceMembers& members, std::size_t piece_size,
                        VELK_IO_BASE::IO_Base& io, const TransferWatch& watch);

// A file to read into, which takes the place of the one at its path when it is flushed. For
// `new_files`, which may be null, see FileReplacement::Commit.
class ReplacingFile final : public VELK_IO_BASE::IO_Base {
 public:
  explicit ReplacingFile(const std::string& path, sys::NewFiles* new_files = nullptr)
      : file_(path), new_files_(new_files) {}

  bool IsOK() const override { return file_.IsOpen(); }
  bool Read(std::span<char>, std::size_t*) override { return false; }
  bool Write(std::string_view bytes, std::size_t* written) override {
    *written = bytes.size();
    return file_.Write(bytes);
  }
  bool Flush() override { return file_.Commit(new_files_); }
  bool Seek(std::uint64_t) override { return false; }
  bool Tell(std::uint64_t* offset) const override {
    *offset = file_.size();
    return true;
  }
  std::uint64_t GetLength() const override { return 0; }
  bool IsEnd() const override { return false; }

 private:
  sys::FileReplacement file_;
  sys::NewFiles* const new_files_;
};
