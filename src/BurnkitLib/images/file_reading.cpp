#include "BurnkitLib/images/file_reading.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "System/file.h"

namespace burnkit {
namespace {

// How many of these bytes the file has there before the first that differs. Nothing when it can't
// be opened.
std::optional<size_t> CountEqual(const std::string& path, uint64_t offset,
                                 std::span<const uint8_t> bytes) {
  const sys::Stream file{sys::OpenFile(path, "rb")};
  if (!file || std::fseek(file.get(), static_cast<long>(offset), SEEK_SET) != 0) {
    return std::nullopt;
  }
  std::vector<uint8_t> piece(1 << 18);
  for (size_t done = 0; done < bytes.size();) {
    const auto rest = bytes.subspan(done, std::min(piece.size(), bytes.size() - done));
    const size_t read = std::fread(piece.data(), 1, rest.size(), file.get());
    const auto equal = std::ranges::mismatch(rest, std::span(piece).first(read)).in1 - rest.begin();
    done += equal;
    if (static_cast<size_t>(equal) < rest.size()) return done;
  }
  return bytes.size();
}

}  // namespace

FileReading::TimePoint SettledChangeTime(const std::string& path) {
  constexpr std::chrono::milliseconds kTick(20);
  const std::optional<FileReading::TimePoint> time = sys::FileChangeTime(path);
  const bool is_settled = time && *time < std::chrono::system_clock::now() - kTick;
  return is_settled ? *time : FileReading::TimePoint();
}

std::optional<FileReading::Times> FileReading::TimesOf(const std::string& path) {
  const std::optional<TimePoint> written = sys::FileWriteTime(path);
  if (!written) return std::nullopt;
  return Times{*written, SettledChangeTime(path)};
}

FileReading::FileReading(std::string path, const Times& times, uint64_t length, Bytes bytes,
                         uint64_t offset)
    : m_path(std::move(path)),
      m_written(times.written),
      m_changed(times.changed),
      m_length(length),
      m_offset(offset),
      m_owner(std::move(bytes)),
      m_bytes(std::span(*m_owner).first(std::min<uint64_t>(m_owner->size(), length - offset))) {}

std::shared_ptr<const FileReading> FileReading::With(Bytes bytes, uint64_t offset) const {
  return std::make_shared<FileReading>(m_path, Times{m_written, m_changed}, m_length,
                                       std::move(bytes), offset);
}

bool FileReading::HasChanged() const {
  const std::optional<TimePoint> written = sys::FileWriteTime(m_path);
  return written && (written != m_written || sys::FileSize(m_path).value_or(m_length) != m_length ||
                     HasOtherBytes());
}

bool FileReading::HasOtherBytes() const {
  if (sys::FileChangeTime(m_path) == m_changed.load()) return false;
  const auto change_time = SettledChangeTime(m_path);
  const size_t equal = CountEqual(m_path, m_offset, m_bytes).value_or(m_bytes.size());
  if (equal == m_bytes.size()) m_changed = change_time;
  return equal != m_bytes.size();
}

// Then the file goes on where it ended. Some copies give it its whole length first, of zeros.
bool FileReading::WasCut() const {
  if (m_offset != 0 || !HasChanged()) return false;
  const auto zeros =
      std::find_if(m_bytes.rbegin(), m_bytes.rend(), [](uint8_t b) { return b != 0; });
  const size_t copied = m_bytes.rend() - zeros;
  const uint64_t length = sys::FileSize(m_path).value_or(0);
  const std::optional<size_t> equal = CountEqual(m_path, 0, m_bytes);
  return equal && *equal >= copied &&
         (length > m_bytes.size() || (length == m_bytes.size() && *equal < length));
}

}  // namespace burnkit
