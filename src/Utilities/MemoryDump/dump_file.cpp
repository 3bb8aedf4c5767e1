#include "Utilities/MemoryDump/dump_file.h"

#include <utility>

#include "MessageDatabase/byte_stream.h"
#include "System/new_file.h"

bool DumpFileWriter::OnDumpBegin(const std::string& path) {
  path_ = path;
  left_ = 0;
  sys::MakeOwnFile(path);
  stream_.reset(sys::OpenFile(path, "ab"));
  return ok();
}

bool DumpFileWriter::WriteHead() {
  if (path_.empty()) return ok();
  stream_.reset(sys::OpenFile(std::exchange(path_, {}), "wb"));
  constexpr std::uint32_t kVersion = 2;
  edb::ByteWriter head;
  head.Append("EDBGINFO");
  head(kVersion);
  return Write(head.bytes());
}

bool DumpFileWriter::BeginEntry(std::string_view name, std::uint32_t size) {
  if (!WriteHead() || !EndEntry()) return false;
  edb::ByteWriter head;
  head(~static_cast<std::uint32_t>(name.size()) + 8);
  // The name stands there backwards, with all bits the other way.
  for (auto letter = name.rbegin(); letter != name.rend(); ++letter) {
    head(static_cast<char>(~*letter));
  }
  head(size);
  left_ = size;
  return Write(head.bytes());
}

bool DumpFileWriter::WriteContent(std::string_view bytes) {
  if (bytes.size() > left_) return false;
  left_ -= static_cast<std::uint32_t>(bytes.size());
  return Write(bytes);
}

bool DumpFileWriter::EndEntry() {
  if (stream_ == nullptr || left_ == 0) return ok();
  // Takes no room on the disk.
  if (std::fseek(stream_.get(), static_cast<long>(left_) - 1, SEEK_CUR) != 0) stream_ = nullptr;
  left_ = 0;
  return Write({"", 1});
}

bool DumpFileWriter::Close() { return EndEntry() && std::fclose(stream_.release()) == 0; }

bool DumpFileWriter::Write(std::string_view bytes) {
  if (stream_ != nullptr &&
      std::fwrite(bytes.data(), 1, bytes.size(), stream_.get()) != bytes.size()) {
    stream_ = nullptr;
  }
  return ok();
}
