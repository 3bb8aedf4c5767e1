#include "BurnkitLib/host/stream_io_mgr.h"

#include <algorithm>
#include <cinttypes>
#include <cstdio>

#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/trace.h"
#include "System/callback.h"
#include "System/file.h"
#include "System/system.h"

namespace burnkit {
namespace {

constexpr uint32_t kReadAhead = 4 << 20;

class CLocalFileMgr : public Iv_FileMgr {
 public:
  explicit CLocalFileMgr(sys::Stream file) : m_file(std::move(file)) {}

  // Of the open file, whatever its name leads to by now.
  bool GetFileLength(uint64_t* length) override {
    if (std::fseek(m_file.get(), 0, SEEK_END) != 0) return false;
    const long end = std::ftell(m_file.get());
    if (end < 0) return false;
    *length = static_cast<uint64_t>(end);
    return true;
  }

  bool ReadDataFromFile(uint64_t offset, uint8_t* buffer, uint32_t length) override {
    return std::fseek(m_file.get(), static_cast<long>(offset), SEEK_SET) == 0 &&
           std::fread(buffer, 1, length, m_file.get()) == length;
  }

 private:
  const sys::Stream m_file;
};

class CRemoteFileMgr : public Iv_FileMgr {
 public:
  CRemoteFileMgr(const std::string& name, const FileCallbacks& callbacks)
      : m_name(name), m_callbacks(callbacks) {}

  bool GetFileLength(uint64_t* length) override {
    *length = 0;
    const auto ask = m_callbacks.get_file_len;
    const int result = ask ? ask(m_name.c_str(), length, m_callbacks.get_file_len_arg) : -1;
    if (result == 0 && *length != 0) return true;
    FuncTrace(TraceKind::kError)
        .Print("CALLBACK_REMOTE_GET_FILE_LEN(%p): m_len(%" PRIu64 "), nRet(%d). ",
               reinterpret_cast<void*>(ask), *length, result);
    FuncTrace(TraceKind::kError)
        .Print(
            "fail to get file length from \"%s\" !!!    S_BKHND_CALLBACK_REMOTE_GET_FILE_LEN_FAIL ",
            m_name.c_str());
    return false;
  }

  bool ReadDataFromFile(uint64_t offset, uint8_t* buffer, uint32_t length) override {
    const auto read = m_callbacks.read_file_by_package;
    if (!read) {
      FuncTrace(TraceKind::kError)
          .Print("Invalidate argument. buffer is (%p),remote read file by package(0x0)", buffer);
      return false;
    }
    const sys::HostSignals signals;
    const STATUS_E result =
        read(m_name.c_str(), offset, buffer, length, m_callbacks.read_file_by_package_arg);
    if (result == S_DONE) return true;
    FuncTrace(TraceKind::kError)
        .Print("remote read file by package fail %s(%d)", StatusToString(result), result);
    return false;
  }

 private:
  const std::string m_name;
  const FileCallbacks m_callbacks;
};

}  // namespace

std::unique_ptr<Iv_FileMgr> CreateFileMgr(const std::string& name, const FileCallbacks& callbacks) {
  const bool remote = IsRemoteFile(name);
  FuncTrace().Print("file name(%s),remote file(%s)", name.c_str(), remote ? "true" : "false");
  if (remote) return std::make_unique<CRemoteFileMgr>(name, callbacks);
  if (sys::Stream file{sys::OpenFile(name, "rb")}) {
    return std::make_unique<CLocalFileMgr>(std::move(file));
  }
  FuncTrace(TraceKind::kError)
      .Print("invalidate file %s,GetLastError(%u)", name.c_str(), sys::LastError());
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
  if (m_thread != sys::kNoHandle) return true;
  if (!m_file) {
    FuncTrace(TraceKind::kError).Print("sp file mgr is NULL");
    return false;
  }
  uint64_t file_length = 0;
  if (m_package_length == 0 || m_package_length > kReadAhead ||
      !m_file->GetFileLength(&file_length) || start_offset > file_length ||
      length > file_length - start_offset) {
    FuncTrace(TraceKind::kError)
        .Print("offset(%" PRIu64 "), length(%" PRIu64 "), package(%u) of a file of %" PRIu64,
               start_offset, length, m_package_length, file_length);
    return false;
  }
  m_left = length != 0 ? length : file_length - start_offset;
  m_position = start_offset;
  m_end = start_offset + m_left;
  m_half_size = kReadAhead / m_package_length * m_package_length;
  m_thread = sys::StartThread([this] { ReadThread(); }, sys::kPriorityInherited);
  return m_thread != sys::kNoHandle;
}

// On this thread nobody else would catch what a callback throws, and the program would end.
bool CStreamIoMgr::Fill(std::vector<uint8_t>& half, uint32_t size) {
  const auto read = [&] {
    half.resize(size);
    return m_file->ReadDataFromFile(m_position, half.data(), size) ? S_DONE
                                                                   : S_BKHND_FILE_LOAD_FAIL;
  };
  return WithoutExceptions(read) == S_DONE;
}

void CStreamIoMgr::ReadThread() {
  for (int half = 0; m_position < m_end; half = 1 - half) {
    {
      std::unique_lock guard(m_mutex);
      m_changed.wait(guard, [&] { return !m_is_full[half] || m_stop; });
      if (m_stop) return;
    }
    const auto size = static_cast<uint32_t>(std::min<uint64_t>(m_half_size, m_end - m_position));
    const bool read = Fill(m_halves[half], size);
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
