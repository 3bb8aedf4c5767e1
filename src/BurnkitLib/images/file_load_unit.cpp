#include "BurnkitLib/images/file_load_unit.h"

#include <algorithm>
#include <utility>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"
#include "CommonUtility/stop_word.h"
#include "System/file.h"
#include "System/text.h"

namespace burnkit {
namespace {

// So much is remembered of a larger file. A package tells there what is where.
constexpr uint64_t kHead = 1 << 20;

// A stretch of a file as a file of its own.
class WindowFile : public Iv_FileMgr {
 public:
  WindowFile(std::shared_ptr<Iv_FileMgr> file, uint64_t offset, uint64_t length)
      : m_file(std::move(file)), m_offset(offset), m_length(length) {}

  bool GetFileLength(uint64_t* length) override {
    uint64_t whole = 0;
    if (!m_file->GetFileLength(&whole)) return false;
    *length = std::min(m_length, whole - std::min(whole, m_offset));
    return true;
  }
  bool ReadDataFromFile(uint64_t offset, uint8_t* buffer, uint32_t length) override {
    return offset <= m_length && length <= m_length - offset &&
           m_file->ReadDataFromFile(m_offset + offset, buffer, length);
  }

 private:
  const std::shared_ptr<Iv_FileMgr> m_file;
  const uint64_t m_offset, m_length;
};

}  // namespace

bool IsLoadStopped(const int* stop) {
  if (!HoldsStop(stop)) return false;
  FuncTrace().Print("user stop load scatter");
  return true;
}

STATUS_E FileLoadUnit::Load(std::string filepath, const int* stop) {
  Unload();
  if (filepath.empty()) {
    FuncTrace(TraceKind::kError).Print("invalid filepath!.");
    return S_INVALID_ARGUMENTS;
  }
  if (IsLoadStopped(stop)) return S_STOP;
  m_filepath = std::move(filepath);
  STATUS_E result = IsRemoteFile(m_filepath) ? LoadRemoteFile() : LoadFile();
  if (result == S_DONE) result = IsLoadStopped(stop) ? S_STOP : ReadSignature();
  if (result == S_DONE) result = IsLoadStopped(stop) ? S_STOP : CheckIntegrity();
  if (result != S_DONE) Unload();
  return result;
}

STATUS_E FileLoadUnit::Fail(STATUS_E status, const char* what) const {
  const std::string message = sys::Format("%s from \"%s\"", what, m_filepath.c_str());
  FuncTrace(TraceKind::kError)
      .Print("%s !!! \"%s\"(%d)", message.c_str(), StatusToString(status), status);
  SetLastErrorMessage(message);
  return status;
}

STATUS_E FileLoadUnit::LoadFile() {
  m_reading.emplace(m_filepath);
  const auto file = sys::FileExists(m_filepath) ? CreateFileMgr(m_filepath, m_callbacks) : nullptr;
  if (!file || !file->GetFileLength(&m_file_len) || m_file_len == 0) {
    return Fail(S_BKHND_FILE_LOAD_FAIL, "fail to load");
  }
  if (m_file_len > kLargestInMemory) {
    LeaveInPlace();
    return RememberHead(*file) ? S_DONE : Fail(S_BKHND_FILE_LOAD_FAIL, "fail to read file");
  }
  if (m_file_len % 2 != 0) {
    FuncTrace().Print("\"%s\": padding file_len(%lu) to EVEN number.  ", m_filepath.c_str(),
                      m_file_len);
  }
  std::vector<uint8_t> bytes(m_file_len + m_file_len % 2, 0xFF);
  if (!file->ReadDataFromFile(0, bytes.data(), static_cast<uint32_t>(m_file_len))) {
    return Fail(S_BKHND_FILE_LOAD_FAIL, "fail to read file");
  }
  Hold(std::move(bytes));
  m_reading->Remember(m_file_len, m_owned);
  return S_DONE;
}

STATUS_E FileLoadUnit::LoadRemoteFile() {
  if (!m_callbacks.get_file_len) {
    FuncTrace(TraceKind::kError).Print("callback remote get file len is null");
    return S_INVALID_ARGUMENTS;
  }
  const char* const path = m_filepath.c_str();
  if (m_callbacks.get_file_len(path, &m_file_len, m_callbacks.get_file_len_arg) != 0 ||
      m_file_len == 0) {
    return Fail(S_BKHND_CALLBACK_REMOTE_GET_FILE_LEN_FAIL, "fail to get file length");
  }
  const bool by_package = m_file_len > kLargestInMemory;
  if (by_package ? !m_callbacks.read_file_by_package : !m_callbacks.read_file) {
    FuncTrace(TraceKind::kError).Print("callback remote read file is NULL");
    return S_INVALID_ARGUMENTS;
  }
  if (by_package) {
    LeaveInPlace();
    return S_DONE;
  }
  std::vector<uint8_t> bytes(m_file_len, 0xFF);
  if (m_callbacks.read_file(path, bytes.data(), static_cast<uint32_t>(m_file_len),
                            m_callbacks.read_file_arg) != 0) {
    return Fail(S_BKHND_CALLBACK_REMOTE_READ_FILE_FAIL, "fail to read file");
  }
  Hold(std::move(bytes));
  return S_DONE;
}

STATUS_E FileLoadUnit::ReadSignature() {
  if (!m_callbacks.get_sig_len || !m_callbacks.read_sig) return S_DONE;
  const char* const path = m_filepath.c_str();
  uint32_t length = 0;
  if (m_callbacks.get_sig_len(path, &length, m_callbacks.get_sig_len_arg) != 0 || length == 0 ||
      length > kLargestInMemory) {
    return Fail(S_BKHND_CALLBACK_REMOTE_GET_SIG_LEN_FAIL, "fail to get file's signature length");
  }
  m_sig_buf.resize(length);
  if (m_callbacks.read_sig(path, m_sig_buf.data(), length, m_callbacks.read_sig_arg) != 0) {
    return Fail(S_BKHND_CALLBACK_REMOTE_READ_SIG_FAIL, "fail to read file's signature");
  }
  return S_DONE;
}

// The check may shorten the file: what it cuts off isn't used.
STATUS_E FileLoadUnit::CheckIntegrity() {
  if (!m_callbacks.integrity_check) return S_DONE;
  uint64_t length = m_len;
  if (m_callbacks.integrity_check(m_buf.data(), &length, m_callbacks.integrity_check_arg) != 0 ||
      length == 0 || length > m_len) {
    return Fail(S_BKHND_CALLBACK_FILE_INTEGRITY_CHECK_FAIL, "file integrity check is failed");
  }
  m_len = length;
  if (!IsDLByPkg()) m_buf = m_buf.first(length);
  return S_DONE;
}

void FileLoadUnit::Hold(std::vector<uint8_t> bytes) {
  m_owned = std::make_shared<const std::vector<uint8_t>>(std::move(bytes));
  m_buf = *m_owned;
  m_len = m_buf.size();
}

void FileLoadUnit::LeaveInPlace() {
  FuncTrace().Print("rom(%s) DL by package.", m_filepath.c_str());
  m_len = m_file_len;
}

// Of a file that isn't held. Two builds differ in their first bytes, or early on.
bool FileLoadUnit::RememberHead(Iv_FileMgr& file) {
  const auto head = std::make_shared<std::vector<uint8_t>>(std::min(m_file_len, kHead));
  if (!file.ReadDataFromFile(0, head->data(), static_cast<uint32_t>(head->size()))) return false;
  m_reading->Remember(m_file_len, head);
  return true;
}

void FileLoadUnit::LoadBuf(std::span<const uint8_t> buffer) {
  Unload();
  if (!buffer.data()) return;  // whatever length the caller told
  m_buf = buffer;
  m_len = buffer.size();
}

STATUS_E FileLoadUnit::ReferToPackage(std::string filepath) {
  Unload();
  m_filepath = std::move(filepath);
  if (!IsRemoteFile(m_filepath)) m_reading.emplace(m_filepath);
  const auto file = CreateFileMgr(m_filepath, m_callbacks);
  if (!file) {
    FuncTrace(TraceKind::kError).Print("CreateFileMgr fail!");
    return Fail(S_INVALID_ARGUMENTS, "fail to load");
  }
  if (!file->GetFileLength(&m_file_len)) return S_DL_SCAT_INCORRECT_FORMAT;
  if (m_reading && !RememberHead(*file)) return Fail(S_BKHND_FILE_LOAD_FAIL, "fail to load");
  LeaveInPlace();
  return S_DONE;
}

STATUS_E FileLoadUnit::SCILoad(uint64_t largest_in_memory) {
  if (!IsDLByPkg() || m_len > largest_in_memory) return S_DONE;
  std::vector<uint8_t> bytes(m_len);
  if (!GetDLFileContentByOffset(0, bytes)) {
    return Fail(S_BKHND_FILE_LOAD_FAIL, "fail to read file");
  }
  Hold(std::move(bytes));
  if (m_reading) m_reading->Remember(m_file_len, m_owned, m_package_offset);
  return S_DONE;
}

bool FileLoadUnit::Narrow(uint64_t offset, uint64_t length) {
  if (length == 0 || offset > m_len || length > m_len - offset) return false;
  if (IsDLByPkg()) {
    m_package_offset += offset;
  } else {
    m_buf = m_buf.subspan(offset, length);
  }
  m_len = length;
  return true;
}

bool FileLoadUnit::ReadThrough(std::shared_ptr<Iv_FileMgr> filter) {
  if (IsDLByPkg()) {
    m_package_offset = 0;
    KeepOpen(std::move(filter));
    return true;
  }
  std::vector<uint8_t> bytes(m_len);
  if (!filter->ReadDataFromFile(0, bytes.data(), static_cast<uint32_t>(m_len))) return false;
  Hold(std::move(bytes));
  return true;
}

void FileLoadUnit::Unload() { *this = Fresh(); }

FileLoadUnit FileLoadUnit::Fresh() const {
  FileLoadUnit unit;
  unit.m_callbacks = m_callbacks;
  return unit;
}

std::unique_ptr<Iv_FileMgr> FileLoadUnit::Open() const {
  if (!IsDLByPkg()) return nullptr;
  const std::shared_ptr<Iv_FileMgr> file =
      m_open_file ? m_open_file : CreateFileMgr(m_filepath, m_callbacks);
  return file ? std::make_unique<WindowFile>(file, m_package_offset, m_len) : nullptr;
}

bool FileLoadUnit::GetDLFileContentByOffset(uint64_t offset, std::span<uint8_t> destination) const {
  if (offset > m_len || destination.size() > m_len - offset) {
    FuncTrace().Print("read through the end of file: m_file_len = 0x%lx, offset + buf_len = 0x%lx",
                      m_len, offset + destination.size());
    return false;
  }
  if (!IsDLByPkg()) {
    std::ranges::copy(m_buf.subspan(offset, destination.size()), destination.begin());
    return true;
  }
  const auto file = Open();
  return file && file->ReadDataFromFile(offset, destination.data(),
                                        static_cast<uint32_t>(destination.size()));
}

DLBufReader::DLBufReader(const FileLoadUnit& unit, uint32_t packet_length,
                         RomUnitCheckSum* checksum)
    : m_unit(unit), m_packet_length(packet_length), m_checksum(checksum) {}

STATUS_E DLBufReader::Start() {
  if (!m_unit.IsLoaded()) return S_BKHND_FILE_IS_NOT_LOADED_YET;
  if (m_packet_length == 0) return S_INVALID_ARGUMENTS;
  if (!m_unit.IsDLByPkg()) return S_DONE;
  if (m_unit.IsFileUpdated()) return S_BKHND_FILE_IS_UPDATED;
  m_stream_io_mgr = std::make_unique<CStreamIoMgr>(m_unit.Open(), m_packet_length);
  return m_stream_io_mgr->Start(0, m_unit.length()) ? S_DONE : S_BKHND_FILE_LOAD_FAIL;
}

std::span<const uint8_t> DLBufReader::GetDLBuf() {
  const std::span<const uint8_t> packet =
      m_stream_io_mgr
          ? GetDLPackageBuf()
          : m_unit.buffer().subspan(
                m_offset, std::min<uint64_t>(m_packet_length, m_unit.length() - m_offset));
  m_offset += packet.size();
  m_checksum->UpdateDLBufCheckSum(packet);
  if (m_offset != m_unit.length()) return packet;
  // Nobody may have written the file while it was read: just now, or when it was loaded.
  const bool is_spoilt = m_stream_io_mgr ? m_unit.IsFileUpdated() : m_unit.WasBeingCopied();
  if (!is_spoilt) return packet;
  FuncTrace(TraceKind::kError).Print("file(%s) has changed", m_unit.filepath().c_str());
  return {};
}

std::span<const uint8_t> DLBufReader::GetDLPackageBuf() {
  const uint8_t* data = nullptr;
  const int64_t length = m_stream_io_mgr->GetNextPackage(&data);
  if (length < 0) FuncTrace(TraceKind::kError).Print("GetNextPackage() failed, len(%ld).", length);
  if (length <= 0) return {};
  return {data, static_cast<size_t>(length)};
}

}  // namespace burnkit
