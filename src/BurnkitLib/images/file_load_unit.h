// One file that the download library reads: an image, an agent, a key.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "BurnkitLib/host/remote_file.h"
#include "BurnkitLib/host/stream_io_mgr.h"
#include "BurnkitLib/images/file_reading.h"
#include "BurnkitLib/images/rom_checksum.h"
#include "burnkit/status.h"

namespace burnkit {

// Whether the caller's stop word ends the loading of a layout or a file. The log then says so.
bool IsLoadStopped(const int* stop);

// Small files are held in memory; larger ones stay where they are and are read while they are sent
// ("by package"). Copies share the bytes, which go with the last of them.
//
// The owner's lock guards it.
class FileLoadUnit {
 public:
  static constexpr uint64_t kLargestInMemory = 32u << 20;

  void SetCallback(const FileCallbacks& callbacks) { m_callbacks = callbacks; }
  const FileCallbacks& callbacks() const { return m_callbacks; }
  // An empty one with the same callbacks, for a file that may fail to take this one's place.
  FileLoadUnit Fresh() const;

  // Replaces what was loaded. After a failure the unit is empty. `stop` is the caller's stop word.
  STATUS_E Load(std::string filepath, const int* stop);
  // Uses bytes of the caller's, which must stay as they are until the unit is unloaded.
  void LoadBuf(std::span<const uint8_t> buffer);
  // Stands for a whole package, which stays in its file. Copies are narrowed to its images.
  STATUS_E ReferToPackage(std::string filepath);
  // Takes such an image into memory, unless it is larger than this.
  STATUS_E SCILoad(uint64_t largest_in_memory);
  void Unload();

  // From here on the unit is this window of what it was: its length, its offsets and what is sent.
  // False, and no change, when the window is empty or isn't all inside.
  bool Narrow(uint64_t offset, uint64_t length);
  // Reads from this open file from here on, whatever becomes of its name. One reader at a time.
  void KeepOpen(std::shared_ptr<Iv_FileMgr> file) { m_open_file = std::move(file); }
  // From here on its bytes are those of `filter`, a file of the same length. False when they can't
  // be read.
  bool ReadThrough(std::shared_ptr<Iv_FileMgr> filter);

  bool IsLoaded() const { return m_len != 0; }
  bool IsDLByPkg() const { return IsLoaded() && m_buf.empty(); }
  const std::string& filepath() const { return m_filepath; }
  // How many bytes are sent. 0xFF fills a local file up to an even length when it is held whole.
  uint64_t length() const { return m_len; }
  uint64_t file_length() const { return m_file_len; }  // of the whole file, when it was loaded
  std::span<const uint8_t> buffer() const { return m_buf; }  // empty when read by package
  // What the caller's callbacks gave beside a file; empty without them.
  const std::vector<uint8_t>& signature() const { return m_sig_buf; }

  // Whether the file has changed since it was loaded; never for remote files and buffers.
  bool IsFileUpdated() const { return m_reading && m_reading->IsFileUpdated(); }
  // Whether somebody was still copying the file when it was loaded.
  bool WasBeingCopied() const { return m_reading && m_reading->WasBeingCopied(); }
  // The window as a file. Null when it is held in memory, or can't be opened.
  std::unique_ptr<Iv_FileMgr> Open() const;
  // A stretch of the file, wherever it is kept. False when it isn't all there.
  bool GetDLFileContentByOffset(uint64_t offset, std::span<uint8_t> destination) const;

 private:
  STATUS_E LoadFile();
  STATUS_E LoadRemoteFile();
  STATUS_E ReadSignature();
  STATUS_E CheckIntegrity();
  STATUS_E Fail(STATUS_E status, const char* what) const;
  void Hold(std::vector<uint8_t> bytes);
  void LeaveInPlace();
  bool RememberHead(Iv_FileMgr& file);

  std::string m_filepath;
  std::shared_ptr<const std::vector<uint8_t>> m_owned;
  std::span<const uint8_t> m_buf;  // of m_owned, or the caller's; empty when read by package
  uint64_t m_len = 0;
  uint64_t m_package_offset = 0;  // where the window begins in a file that is read by package
  std::shared_ptr<Iv_FileMgr> m_open_file;
  uint64_t m_file_len = 0;
  std::optional<FileReading> m_reading;  // of a local file only
  std::vector<uint8_t> m_sig_buf;
  FileCallbacks m_callbacks;
};

// Hands out an image packet by packet, in order, and sums what it hands out.
class DLBufReader {
 public:
  // Both must outlive the reader. A packet has `packet_length` bytes, the last one what is left.
  DLBufReader(const FileLoadUnit& unit, uint32_t packet_length, RomUnitCheckSum* checksum);

  // S_BKHND_FILE_IS_UPDATED when the file isn't the one that was loaded.
  STATUS_E Start();
  // Valid until the next call. Empty when the bytes can't be read, and in place of the last packet
  // when somebody wrote the file while it was read: the unit's IsFileUpdated then tells.
  std::span<const uint8_t> GetDLBuf();

 private:
  std::span<const uint8_t> GetDLPackageBuf();

  const FileLoadUnit& m_unit;
  const uint32_t m_packet_length;
  RomUnitCheckSum* const m_checksum;
  uint64_t m_offset = 0;
  std::unique_ptr<CStreamIoMgr> m_stream_io_mgr;
};

}  // namespace burnkit
