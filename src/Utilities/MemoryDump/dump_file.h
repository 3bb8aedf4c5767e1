// The file of a memory dump: a head, then entries of a name, a size and as many bytes.
//
// The size stands before the bytes, which may fail to come. What an entry lacks is then zero, so
// that those behind it can be read.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "System/file.h"

class DumpFileWriter {
 public:
  ~DumpFileWriter() { Close(); }

  // Begins the file anew. All functions return false when it can't be written; it then stays as
  // it is.
  bool OnDumpBegin(const std::string& path);
  bool BeginEntry(std::string_view name, std::uint32_t size);
  // False also when there is more than the entry's size.
  bool WriteContent(std::string_view bytes);
  bool Close();

  bool ok() const { return stream_ != nullptr; }

 private:
  bool EndEntry();
  bool Write(std::string_view bytes);

  sys::Stream stream_;
  std::uint32_t left_ = 0;  // of the entry
};
