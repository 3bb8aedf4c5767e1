// One file that the download library reads: an image, an agent, a key.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "BurnkitLib/host/remote_file.h"
#include "BurnkitLib/host/stream_io_mgr.h"
#include "BurnkitLib/images/rom_checksum.h"
#include "burnkit/status.h"

namespace burnkit {

// Small files are held in memory; larger ones stay where they are and are read while they are sent
// ("by package"). Copies share the bytes, which go with the last of them.
//
// The owner's lock guards it.
class FileLoadUnit {
 public:
  static constexpr uint64_t kLargestInMemory = 32u << 20;

  void SetCallback(const FileCallbacks& callbacks) { m_callbacks = callbacks; }
  const FileCallbacks& callbacks() const { return m_callbacks; }

  // Replaces what was loaded. After a failure the unit is empty. `stop` is the caller's stop word.
  STATUS_E Load(const std::string& filepath, const int* stop);
  // Uses bytes of the caller's, which must stay as they are until the unit is unloaded.
  void LoadBuf(std::span<const uint8_t> buffer);
  void Unload();

  bool IsLoaded() const { return m_len != 0; }
  bool IsDLByPkg() const { return m_is_need_pkg_buf; }
  const std::string& filepath() const { return m_filepath; }
  // How many bytes are sent: the file's length, made even.
  uint64_t length() const { return m_len; }
  std::span<const uint8_t> buffer() const { return m_buf; }  // empty when read by package

  // Whether the file has changed since it was loaded; never for remote files and buffers.
  bool IsFileUpdated() const;
  // A stretch of the file, wherever it is kept. False when it isn't all there.
  bool GetDLFileContentByOffset(uint64_t offset, std::span<uint8_t> destination) const;

 private:
  std::string m_filepath;
  std::shared_ptr<const std::vector<uint8_t>> m_owned;
  std::span<const uint8_t> m_buf;
  uint64_t m_len = 0;
  uint64_t m_file_len = 0;
  bool m_is_need_pkg_buf = false;
  std::filesystem::file_time_type m_timestamp{};
  FileCallbacks m_callbacks;
};

// Hands out an image packet by packet, in order, and sums what it hands out.
class DLBufReader {
 public:
  // Both must outlive the reader. A packet has `packet_length` bytes, the last one what is left.
  DLBufReader(const FileLoadUnit& unit, uint32_t packet_length, RomUnitCheckSum* checksum);

  STATUS_E Start();
  // Valid until the next call. Empty when the bytes can't be read.
  std::span<const uint8_t> GetDLBuf();

 private:
  const FileLoadUnit& m_unit;
  const uint32_t m_packet_length;
  RomUnitCheckSum* const m_checksum;
  uint64_t m_offset = 0;
  std::unique_ptr<CStreamIoMgr> m_stream_io_mgr;
};

}  // namespace burnkit
