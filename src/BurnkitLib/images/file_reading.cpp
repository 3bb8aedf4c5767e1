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
  return sys::FileChangeTime(m_path) != m_change_time && CountEqual() != m_bytes.size();
}

// Then the file has gone on where it ended. Some copies give it its whole length first, of zeros.
bool FileReading::WasBeingCopied() const {
  if (m_offset != 0 || !IsFileUpdated()) return false;
  const auto zeros =
      std::find_if(m_bytes.rbegin(), m_bytes.rend(), [](uint8_t b) { return b != 0; });
  const size_t copied = m_bytes.rend() - zeros;
  const uint64_t length = sys::FileSize(m_path).value_or(0);
  const size_t equal = CountEqual();
  const bool has_more = length > m_length || (length == m_length && equal < m_bytes.size());
  return equal >= copied && has_more;
}

// How many of the bytes the file still has before the first that differs. All when it can't be
// opened any more.
size_t FileReading::CountEqual() const {
  const sys::Stream file{sys::OpenFile(m_path, "rb")};
  if (!file || std::fseek(file.get(), static_cast<long>(m_offset), SEEK_SET) != 0) {
    return m_bytes.size();
  }
  std::vector<uint8_t> piece(1 << 18);
  size_t equal = 0;
  while (equal < m_bytes.size()) {
    const auto rest = m_bytes.subspan(equal, std::min(piece.size(), m_bytes.size() - equal));
    const auto read = std::span(piece).first(std::fread(piece.data(), 1, rest.size(), file.get()));
    const size_t more = std::ranges::mismatch(rest, read).in1 - rest.begin();
    equal += more;
    if (more < rest.size()) break;
  }
  return equal;
}

}  // namespace burnkit
