#include "BurnkitLib/images/file_reading.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "System/file.h"

namespace burnkit {

FileReading::FileReading(std::string path)
    : m_path(std::move(path)),
      m_write_time(sys::FileWriteTime(m_path)),
      m_change_time(sys::FileChangeTime(m_path)) {}

void FileReading::Remember(uint64_t length, Bytes bytes, uint64_t offset) {
  m_length = length;
  m_offset = offset;
  m_owner = std::move(bytes);
  m_bytes = std::span(*m_owner).first(std::min<uint64_t>(m_owner->size(), length - offset));
}

bool FileReading::IsFileUpdated() const {
  const Time write_time = sys::FileWriteTime(m_path);
  if (!write_time) return false;
  if (write_time != m_write_time || sys::FileSize(m_path).value_or(m_length) != m_length) {
    return true;
  }
  if (sys::FileChangeTime(m_path) == m_change_time) return false;
  const std::vector<uint8_t> now = ReadAgain();
  return !now.empty() && !std::ranges::equal(now, m_bytes);
}

bool FileReading::WasBeingCopied() const {
  // With an offset it is an image in a package. The next package may be longer, and have the same
  // bytes here.
  if (m_offset != 0 || !IsFileUpdated()) return false;
  const uint64_t length = sys::FileSize(m_path).value_or(0);
  const std::vector<uint8_t> now = ReadAgain();
  const auto changed = std::ranges::mismatch(m_bytes, now).in1;
  if (changed == m_bytes.end()) return length > m_length;
  // Some copies give a file its whole length first, of zeros.
  return length >= m_length &&
         std::all_of(changed, m_bytes.end(), [](uint8_t b) { return b == 0; });
}

// What stands in the file now in place of the bytes. Empty when it can't be opened any more.
std::vector<uint8_t> FileReading::ReadAgain() const {
  const sys::Stream file{sys::OpenFile(m_path, "rb")};
  if (!file || std::fseek(file.get(), static_cast<long>(m_offset), SEEK_SET) != 0) return {};
  std::vector<uint8_t> bytes(m_bytes.size());
  bytes.resize(std::fread(bytes.data(), 1, bytes.size(), file.get()));
  return bytes;
}

}  // namespace burnkit
