#include "CommonUtility/io_streams.h"

#include <cerrno>
#include <cstdarg>

#include "System/system.h"
#include "System/text.h"

namespace VELK_IO_BASE {

bool IO_Base::Printf(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  const std::string text = sys::FormatV(format, arguments).substr(0, kLongestText);
  va_end(arguments);
  std::size_t written;
  return Write(text, &written) && written == text.size();
}

IO_FILE::IO_FILE(const std::string& path, const std::string& mode, const HandleTrace& trace)
    : trace_(trace),
      stream_(sys::OpenFile(path, mode)),
      is_read_(mode.find_first_of("wa") == mode.npos) {
  const std::uint32_t status = stream_ == nullptr ? sys::LastError() : 0;
  if (stream_ != nullptr) length_ = sys::FileSize(path).value_or(0);
  if (stream_ == nullptr || (is_read_ && length_ == 0)) {
    stream_ = nullptr;
    trace_.Error().Print("IO_FILE::IO_FILE(): fopen(\"%s\", \"%s\"): m_filelength(0) status(%u).",
                         path.c_str(), mode.c_str(), status);
    return;
  }
  if (!is_read_) std::setvbuf(stream_.get(), nullptr, _IONBF, 0);  // a full disk shows at once
  trace_.Info().Print("IO_FILE::IO_FILE(): fopen(\"%s\", \"%s\"): OK!", path.c_str(), mode.c_str());
}

bool IO_FILE::Read(std::span<char> buffer, std::size_t* read) {
  *read = 0;
  if (!IsOK() || buffer.empty() || IsEnd()) return false;
  *read = std::fread(buffer.data(), 1, buffer.size(), stream_.get());
  if (*read > 0) return true;
  trace_.Error().Print("IO_FILE::Read(): fread(): errno(%d), len_to_read(%zu).", errno,
                       buffer.size());
  return false;
}

bool IO_FILE::Write(std::string_view bytes, std::size_t* written) {
  *written = 0;
  if (!IsOK() || bytes.empty()) return false;
  *written = std::fwrite(bytes.data(), 1, bytes.size(), stream_.get());
  if (*written == bytes.size()) return true;
  trace_.Error().Print(
      "IO_FILE::Write(): fwrite(): errno(%d), len_to_write(%zu), p_written_len=%zu.", errno,
      bytes.size(), *written);
  return false;
}

bool IO_FILE::Seek(std::uint64_t offset) {
  if (!IsOK()) return false;
  if (std::fseek(stream_.get(), static_cast<long>(offset), SEEK_SET) == 0) return true;
  trace_.Error().Print("IO_FILE::Seek(): fseek(): offset(%llu).",
                       static_cast<unsigned long long>(offset));
  return false;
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
