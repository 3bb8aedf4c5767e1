// What a transfer with a target reads from or writes to on this side: a file, or memory of the
// caller.
//
// A stream belongs to one transfer and one thread. Functions return false when they fail, and all
// fail on a stream that isn't OK.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "System/file.h"

namespace VELK_IO_BASE {

class IO_Base {
 public:
  virtual ~IO_Base() = default;

  virtual bool IsOK() const = 0;
  // As much as there is. Fails at the end.
  virtual bool Read(std::span<char> buffer, std::size_t* read) = 0;
  // As much as there is room for. Fails when there is none.
  virtual bool Write(std::string_view bytes, std::size_t* written) = 0;
  // Whether all that was written has left the stream: its end doesn't tell.
  virtual bool Flush() { return IsOK(); }
  virtual bool Seek(std::uint64_t offset) = 0;
  virtual bool Tell(std::uint64_t* offset) const = 0;
  virtual std::uint64_t GetLength() const = 0;  // when the stream was opened
  virtual bool IsEnd() const = 0;

  // Writes a text, which is cut at kLongestText bytes. Fails also when only a part finds room.
  static constexpr std::size_t kLongestText = 2047;
  [[gnu::format(printf, 2, 3)]] bool Printf(const char* format, ...);
};

class IO_FILE : public IO_Base {
 public:
  // The modes are those of fopen. A file to read from isn't OK when it is empty. The trace
  // learns why something fails.
  IO_FILE(const std::string& path, const std::string& mode, const HandleTrace& trace = {});

  bool IsOK() const override { return stream_ != nullptr; }
  bool Read(std::span<char> buffer, std::size_t* read) override;
  bool Write(std::string_view bytes, std::size_t* written) override;
  bool Flush() override { return IsOK() && std::fflush(stream_.get()) == 0; }
  bool Seek(std::uint64_t offset) override;
  bool Tell(std::uint64_t* offset) const override;
  std::uint64_t GetLength() const override { return length_; }
  bool IsEnd() const override;

 private:
  const HandleTrace trace_;
  sys::Stream stream_;
  bool is_read_ = true;
  std::uint64_t length_ = 0;
};

class IO_BUFFER : public IO_Base {
 public:
  // The buffer outlives the stream, which isn't OK when there is none.
  IO_BUFFER(char* buffer, std::size_t length)
      : IO_BUFFER(static_cast<const char*>(buffer), length) {
    writable_ = buffer;
  }
  IO_BUFFER(const char* buffer, std::size_t length)
      : content_(buffer != nullptr ? std::string_view(buffer, length) : std::string_view()) {}

  bool IsOK() const override { return !content_.empty(); }
  bool Read(std::span<char> buffer, std::size_t* read) override;
  bool Write(std::string_view bytes, std::size_t* written) override;
  bool Seek(std::uint64_t offset) override;
  bool Tell(std::uint64_t* offset) const override;
  std::uint64_t GetLength() const override { return content_.size(); }
  bool IsEnd() const override { return offset_ >= content_.size(); }

 private:
  const std::string_view content_;
  char* writable_ = nullptr;  // the same bytes, if they may be written
  std::size_t offset_ = 0;
};

}  // namespace VELK_IO_BASE
