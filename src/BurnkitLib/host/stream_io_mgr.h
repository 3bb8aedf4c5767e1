// Large images are read while they are sent, and never held whole.
#pragma once

#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "BurnkitLib/host/remote_file.h"
#include "System/wait.h"

namespace burnkit {

class Iv_FileMgr {
 public:
  virtual ~Iv_FileMgr() = default;
  virtual bool GetFileLength(uint64_t* length) = 0;
  // The whole stretch, or false.
  virtual bool ReadDataFromFile(uint64_t offset, uint8_t* buffer, uint32_t length) = 0;
};

// Opens a file of this computer, or one that the callbacks serve. Null when it can't be opened.
std::unique_ptr<Iv_FileMgr> CreateFileMgr(const std::string& name, const FileCallbacks& callbacks);

// Hands out a stretch of a file in packages. A thread of its own reads up to 4 MiB ahead, so that
// neither the disk nor the link has to wait; callbacks of remote files run on it. One thread uses
// the object.
class CStreamIoMgr {
 public:
  CStreamIoMgr(std::unique_ptr<Iv_FileMgr> file, uint32_t package_length)
      : m_file(std::move(file)), m_package_length(package_length) {}
  ~CStreamIoMgr();

  // Only the first start counts. `length` 0 means to the end of the file. False when the stretch
  // isn't in the file, or a package is empty or longer than 4 MiB.
  bool Start(uint64_t start_offset, uint64_t length = 0);

  // The length of the next package, whose bytes stay valid until the next call; 0 at the end, -1
  // when the file can't be read any more, -2 before Start.
  int64_t GetNextPackage(const uint8_t** data);

 private:
  void ReadThread();
  bool Fill(std::vector<uint8_t>& half, uint32_t size);

  const std::unique_ptr<Iv_FileMgr> m_file;
  const uint32_t m_package_length;
  sys::Handle m_thread = sys::kNoHandle;

  uint64_t m_position = 0;  // where the thread reads
  uint64_t m_end = 0;
  uint32_t m_half_size = 0;  // whole packages

  // While one half is handed out the thread fills the other. An empty half is the thread's, a full
  // one the caller's.
  std::mutex m_mutex;
  std::condition_variable m_changed;
  std::vector<uint8_t> m_halves[2];
  bool m_is_full[2] = {false, false};
  bool m_error = false;
  bool m_stop = false;

  int m_current = 0;
  size_t m_offset = 0;  // in the current half
  uint64_t m_left = 0;  // to hand out
};

}  // namespace burnkit
