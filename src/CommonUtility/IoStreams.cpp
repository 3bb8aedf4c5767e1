#include "CommonUtility/IoStreams.h"

namespace VELK_IO_BASE {

IO_FILE::IO_FILE(const std::string& path, const std::string& mode)
    : stream_(sys::OpenFile(path, mode)), is_read_(mode.find_first_of("wa") == mode.npos) {
  if (stream_ == nullptr) return;
  length_ = sys::FileSize(path).value_or(0);
  if (!is_read_) {
    std::setvbuf(stream_.get(), nullptr, _IONBF, 0);  // a full disk shows at once
  } else if (length_ == 0) {
    stream_ = nullptr;
  }
}

bool IO_FILE::Read(std::span<char> buffer, std::size_t* read) {
  *read = 0;
  if (IsEnd()) return false;
  *read = std::fread(buffer.data(), 1, buffer.size(), stream_.get());
  return *read > 0;
}

bool IO_FILE::Write(std::string_view bytes, std::size_t* written) {
  *written = 0;
  if (!IsOK() || bytes.empty()) return false;
  *written = std::fwrite(bytes.data(), 1, bytes.size(), stream_.get());
  return *written == bytes.size();
}

bool IO_FILE::Seek(std::uint64_t offset) {
  return IsOK() && std::fseek(stream_.get(), static_cast<long>(offset), SEEK_SET) == 0;
}

bool IO_FILE::Tell(std::uint64_t* offset) const {
  const long position = IsOK() ? std::ftell(stream_.get()) : -1;
  if (position >= 0) *offset = static_cast<std::uint64_t>(position);
  return position >= 0;
}

bool IO_FILE::IsEnd() const {
  if (!is_read_) return false;
  std::uint64_t offset;
  return !Tell(&offset) || offset >= length_;
}

bool IO_BUFFER::Read(std::span<char> buffer, std::size_t* read) {
  *read = content_.substr(offset_).copy(buffer.data(), buffer.size());
  offset_ += *read;
  return *read > 0;
}

bool IO_BUFFER::Write(std::string_view bytes, std::size_t* written) {
  *written = 0;
  if (writable_ == nullptr) return false;
  *written = bytes.copy(writable_ + offset_, content_.size() - offset_);
  offset_ += *written;
  return *written > 0;
}

bool IO_BUFFER::Seek(std::uint64_t offset) {
  if (!IsOK() || offset > content_.size()) return false;
  offset_ = offset;
  return true;
}

bool IO_BUFFER::Tell(std::uint64_t* offset) const {
  *offset = offset_;
  return IsOK();
}

}  // namespace VELK_IO_BASE
