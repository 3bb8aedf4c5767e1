// What a local file was when it was read, to tell later whether it still is.
#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace burnkit {

// Reproducible builds give every file the same time, and images often have the same length. So the
// bytes are compared, too, unless the file hasn't been touched at all.
class FileReading {
 public:
  using TimePoint = std::chrono::system_clock::time_point;
  using Bytes = std::shared_ptr<const std::vector<uint8_t>>;
  struct Times {
    TimePoint written, changed;
  };
  // To be asked before the file is read. Nothing when it isn't there.
  static std::optional<Times> TimesOf(const std::string& path);

  // A file of `length` bytes, of which these stood at `offset`. Those beyond its end fill them up.
  FileReading(std::string path, const Times& times, uint64_t length, Bytes bytes,
              uint64_t offset = 0);
  // The same file, of which other bytes are held.
  std::shared_ptr<const FileReading> With(Bytes bytes, uint64_t offset) const;

  // False for a file that is gone.
  bool HasChanged() const;
  // Whether somebody was still copying the file, all of which is held.
  bool WasCut() const;

 private:
  bool HasOtherBytes() const;

  const std::string m_path;
  const TimePoint m_written;
  mutable std::atomic<TimePoint> m_changed;  // when it last had these bytes
  const uint64_t m_length, m_offset;
  const Bytes m_owner;
  const std::span<const uint8_t> m_bytes;
};

// When the file got its present content, name or rights, which no program can set back. Nothing for
// a file that changed just now: it may do so again before its clock ticks.
FileReading::TimePoint SettledChangeTime(const std::string& path);

}  // namespace burnkit
