#include "BurnkitLib/host/stream_io_mgr.h"

#include <algorithm>
#include <cstdio>

#include "BurnkitLib/host/trace.h"
#include "System/file.h"

namespace burnkit {
namespace {

constexpr uint32_t kReadAhead = 4 << 20;

class CLocalFileMgr : public Iv_FileMgr {
 public:
  explicit CLocalFileMgr(const std::string& name) : m_file(sys::OpenFile(name, "rb")) {}
  ~CLocalFileMgr() override {
    if (m_file) std::fclose(m_file);
  }
  bool IsOpen() const { return m_file; }

  // Of the open file, whatever its name leads to by now.
  bool GetFileLength(uint64_t* length) override {
    if (std::fseek(m_file, 0, SEEK_END) != 0) return false;
    const long end = std::ftell(m_file);
    if (end < 0) return false;
    *length = static_cast<uint64_t>(end);
    return true;
  }

  bool ReadDataFromFile(uint64_t offset, uint8_t* buffer, uint32_t length) override {
    return std::fseek(m_file, static_cast<long>(offset), SEEK_SET) == 0 &&
           std::fread(buffer, 1, length, m_file) == length;
  }

 private:
  std::FILE* const m_file;
};

class CRemoteFileMgr : public Iv_FileMgr {
 public:
  CRemoteFileMgr(const std::string& name, const FileCallbacks& callbacks)
      : m_name(name), m_callbacks(callbacks) {}

  bool GetFileLength(uint64_t* length) override {
    *length = 0;
    return m_callbacks.get_file_len &&
           m_callbacks.get_file_len(m_name.c_str(), length, m_callbacks.get_file_len_arg) == 0 &&
           *length != 0;
  }

  bool ReadDataFromFile(uint64_t offset, uint8_t* buffer, uint32_t length) override {
    return m_callbacks.read_file_by_package &&
           m_callbacks.read_file_by_package(m_name.c_str(), offset, buffer, length,
                                            m_callbacks.read_file_by_package_arg) == 0;
  }

 private:
  const std::string m_name;
  const FileCallbacks m_callbacks;
};

}  // namespace

std::unique_ptr<Iv_FileMgr> CreateFileMgr(const std::string& name, const FileCallbacks& callbacks) {
  if (IsRemoteFile(name)) return std::make_unique<CRemoteFileMgr>(name, callbacks);
  auto file = std::make_unique<CLocalFileMgr>(name);
  if (file->IsOpen()) return file;
  FuncTrace(TraceKind::kError).Print("invalidate file %s", name.c_str());
  return nullptr;
}

CStreamIoMgr::~CStreamIoMgr() {
  if (m_thread == sys::kNoHandle) return;
  {
    std::lock_guard guard(m_mutex);
    m_stop = true;
  }
  m_changed.notify_all();
  sys::Wait(m_thread, sys::kForever);
  sys::CloseHandle(m_thread);
}

bool CStreamIoMgr::Start(uint64_t start_offset, uint64_t length) {
  uint64_t file_length = 0;
  if (m_package_length == 0 || m_package_length > kReadAhead || !m_file ||
      !m_file->GetFileLength(&file_length) || start_offset > file_length ||
      length > file_length - start_offset) {
    FuncTrace(TraceKind::kError)
        .Print("offset(%llu), length(%llu), package(%u) of a file of %llu",
               static_cast<unsigned long long>(start_offset),
               static_cast<unsigned long long>(length), m_package_length,
               static_cast<unsigned long long>(file_length));
    return false;
  }
  m_left = length != 0 ? length : file_length - start_offset;
  m_position = start_offset;
  m_end = start_offset + m_left;
  m_half_size = kReadAhead / m_package_length * m_package_length;
  m_thread = sys::StartThread([this] { ReadThread(); }, sys::kPriorityInherited);
  return m_thread != sys::kNoHandle;
}

void CStreamIoMgr::ReadThread() {
  for (int half = 0; m_position < m_end; half = 1 - half) {
    {
      std::unique_lock guard(m_mutex);
      m_changed.wait(guard, [&] { return !m_is_full[half] || m_stop; });
      if (m_stop) return;
    }
    const auto size = static_cast<uint32_t>(std::min<uint64_t>(m_half_size, m_end - m_position));
    m_halves[half].resize(size);
    const bool read = m_file->ReadDataFromFile(m_position, m_halves[half].data(), size);
    m_position += size;
    {
      std::lock_guard guard(m_mutex);
      (read ? m_is_full[half] : m_error) = true;
    }
    m_changed.notify_all();
    if (!read) {
      FuncTrace(TraceKind::kError).Print("read file fail");
      return;
    }
  }
}

int64_t CStreamIoMgr::GetNextPackage(const uint8_t** data) {
  *data = nullptr;
  if (m_thread == sys::kNoHandle) return -2;
  if (m_left == 0) return 0;
  std::unique_lock guard(m_mutex);
  if (m_offset != 0 && m_offset == m_halves[m_current].size()) {
    m_is_full[m_current] = false;
    m_changed.notify_all();
    m_current = 1 - m_current;
    m_offset = 0;
  }
  m_changed.wait(guard, [&] { return m_is_full[m_current] || m_error; });
  if (!m_is_full[m_current]) return -1;
  const size_t length = std::min<size_t>(m_package_length, m_halves[m_current].size() - m_offset);
  *data = m_halves[m_current].data() + m_offset;
  m_offset += length;
  m_left -= length;
  return static_cast<int64_t>(length);
}

}  // namespace burnkit
