// What a local file was when it was read, to tell later whether it still is.
#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace burnkit {

// A new file mostly has another write time or length. Reproducible builds keep both, so bytes are
// remembered, too: they are compared when only the change time has moved.
class FileReading {
 public:
  using Bytes = std::shared_ptr<const std::vector<uint8_t>>;

  // To be made before the file is read: what changes from then on counts.
  explicit FileReading(std::string path);
  // The file had `length` bytes, and these stood at `offset`. Those beyond its end aren't its own.
  void Remember(uint64_t length, Bytes bytes, uint64_t offset = 0);

  // False for a file that is gone.
  bool IsFileUpdated() const;
  // Whether somebody was still copying the file then. It only shows when the copy has gone on.
  bool WasBeingCopied() const;

 private:
  using Time = std::optional<std::chrono::system_clock::time_point>;

  std::vector<uint8_t> ReadAgain() const;

  std::string m_path;
  Time m_write_time, m_change_time;
  uint64_t m_length = 0, m_offset = 0;
  Bytes m_owner;
  std::span<const uint8_t> m_bytes;
};

}  // namespace burnkit
