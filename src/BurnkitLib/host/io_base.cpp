#include "BurnkitLib/host/io_base.h"

#include <algorithm>
#include <cstring>

#include "BurnkitLib/host/trace.h"
#include "System/file.h"

namespace burnkit {
namespace {

enum Result : uint32_t { kDone, kNotOpen, kInvalidArguments, kAtEnd, kRefused };

}  // namespace

IO_FILE::IO_FILE(const std::string& filepath, const char* mode)
    : m_fp(sys::OpenFile(filepath, mode)), m_ReadMode(!std::strchr(mode, 'w')) {
  m_filelength = sys::FileSize(filepath).value_or(0);
  m_bOK = m_fp && (!m_ReadMode || m_filelength != 0);
  if (!m_bOK) {
    VelkTrace(TraceKind::kError)
        .Print("IO_FILE::IO_FILE(): fopen(\"%s\", \"%s\") fail! m_filelength(%llu).",
               filepath.c_str(), mode, static_cast<unsigned long long>(m_filelength));
  }
}

uint32_t IO_FILE::Read(void* buf, uint32_t len_to_read, uint32_t* p_read_len) {
  if (!IsOK()) return kNotOpen;
  if (!buf || len_to_read == 0 || !p_read_len) return kInvalidArguments;
  *p_read_len = 0;
  if (IsEnd()) return kAtEnd;
  *p_read_len = static_cast<uint32_t>(std::fread(buf, 1, len_to_read, m_fp.get()));
  return std::ferror(m_fp.get()) ? kRefused : kDone;
}

uint32_t IO_FILE::Write(const void* buf, uint32_t len_to_write, uint32_t* p_written_len) {
  if (!IsOK()) return kNotOpen;
  if (!buf || len_to_write == 0 || !p_written_len) return kInvalidArguments;
  *p_written_len = static_cast<uint32_t>(std::fwrite(buf, 1, len_to_write, m_fp.get()));
  return *p_written_len == len_to_write ? kDone : kRefused;
}

uint32_t IO_FILE::Seek(uint64_t offset) {
  if (!IsOK()) return kNotOpen;
  return std::fseek(m_fp.get(), static_cast<long>(offset), SEEK_SET) == 0 ? kDone : kRefused;
}

uint64_t IO_FILE::Tell() const {
  return IsOK() ? static_cast<uint64_t>(std::ftell(m_fp.get())) : 0;
}

bool IO_FILE::IsEnd() const {
  return m_ReadMode && (std::feof(m_fp.get()) || Tell() >= m_filelength);
}

uint32_t IO_FILE::Flush() {
  if (!IsOK()) return kNotOpen;
  return std::fflush(m_fp.get()) == 0 ? kDone : kRefused;
}

IO_BUFFER::IO_BUFFER(void* buf, uint64_t len) : m_buf(static_cast<uint8_t*>(buf)), m_buf_len(len) {
  m_bOK = buf && len != 0;
}

uint32_t IO_BUFFER::Read(void* buf, uint32_t len_to_read, uint32_t* p_read_len) {
  if (!IsOK()) return kNotOpen;
  if (!buf || len_to_read == 0 || !p_read_len) return kInvalidArguments;
  *p_read_len = 0;
  if (IsEnd()) return kAtEnd;
  *p_read_len = static_cast<uint32_t>(std::min<uint64_t>(len_to_read, m_buf_len - m_offset));
  std::memcpy(buf, m_buf + m_offset, *p_read_len);
  m_offset += *p_read_len;
  return kDone;
}

uint32_t IO_BUFFER::Write(const void* buf, uint32_t len_to_write, uint32_t* p_written_len) {
  if (!IsOK()) return kNotOpen;
  if (!buf || len_to_write == 0 || !p_written_len) return kInvalidArguments;
  *p_written_len = 0;
  if (IsEnd()) return kAtEnd;
  *p_written_len = static_cast<uint32_t>(std::min<uint64_t>(len_to_write, m_buf_len - m_offset));
  std::memcpy(m_buf + m_offset, buf, *p_written_len);
  m_offset += *p_written_len;
  return kDone;
}

uint32_t IO_BUFFER::Seek(uint64_t offset) {
  if (!IsOK()) return kNotOpen;
  if (offset >= m_buf_len) return kInvalidArguments;
  m_offset = offset;
  return kDone;
}

}  // namespace burnkit
