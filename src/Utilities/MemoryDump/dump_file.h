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

  // All functions return false when the file can't be written; it then stays as it is.
  bool OnDumpBegin(const std::string& path);
  // Empties the file. The first entry does it too: until then an earlier dump stays, since that of
  // a crashed target can't be had again.
  bool WriteHead();
  bool BeginEntry(std::string_view name, std::uint32_t size);
  // False also when there is more than the entry's size.
  bool WriteContent(std::string_view bytes);
  bool Close();

  bool ok() const { return stream_ != nullptr; }

 private:
  bool EndEntry();
  bool Write(std::string_view bytes);

  std::string path_;  // until the head is written
  sys::Stream stream_;
  std::uint32_t left_ = 0;  // of the entry
};
