#include "BurnkitLib/host/trace.h"

#include <cstdint>
#include <string_view>
#include <utility>

#include "System/file.h"
#include "System/system.h"
#include "System/text.h"
#include "System/wait.h"

namespace burnkit {
namespace {

struct Kind {
  int level;
  const char* tag;
};
constexpr Kind kKinds[] = {
    {0, ""}, {0, " DEBUG:"}, {210, " WARNING:"}, {210, " WARN:"}, {255, " ERROR:"}};

// Observers may keep lines in buffers of these sizes, with their NUL.
constexpr size_t kLongestLine = 0x80000 - 1;
constexpr size_t kLongestFunctionText = 0x10000 - 1;

std::string BaseName(std::string_view path) {
  return std::string(path.substr(path.find_last_of("/\\") + 1));
}

bool IsStdStream(std::FILE* stream) {
  return stream == stdin || stream == stdout || stream == stderr;
}

thread_local int secret_scopes = 0;

std::mutex log_filename_lock;

std::string& LogFilename() {
  static std::string& name = *new std::string;
  return name;
}

}  // namespace

// Never destroyed: threads of the host program may still trace while it exits.
BromDebug& BromDebug::Library() {
  static BromDebug& log = *new BromDebug("VARA_ZOR", false, false);
  return log;
}

BromDebug& BromDebug::Fallback() {
  static BromDebug& log = *new BromDebug("VTRACE", true, true);
  return log;
}

void BromDebug::SetObserver(void* context, BROM_LOG_OBSERVER observer) {
  std::lock_guard guard(m_lock);
  m_observer_context = context;
  m_observer = observer;
}

bool BromDebug::HasObserver() const {
  std::lock_guard guard(m_lock);
  return m_observer != nullptr;
}

bool BromDebug::HasFile() const {
  std::lock_guard guard(m_lock);
  return m_file != nullptr;
}

int BromDebug::OpenFile(const std::string& path, const std::string& mode) {
  if (path.empty() || mode.empty()) return 1;
  std::lock_guard guard(m_lock);
  CloseFile();
  m_file = sys::OpenFile(path, mode);
  if (!m_file) return 2;
  m_filename = path;
  m_mode = mode;
  return 0;
}

int BromDebug::SetStdStream(std::FILE* stream) {
  if (!IsStdStream(stream)) return 2;
  std::lock_guard guard(m_lock);
  CloseFile();
  m_file = stream;
  m_filename = stream == stdin ? "stdin" : stream == stdout ? "stdout" : "stderr";
  return 0;
}

void BromDebug::CloseFile() {
  std::lock_guard guard(m_lock);
  if (m_file && !IsStdStream(m_file)) std::fclose(m_file);
  m_file = nullptr;
  m_filename.clear();
}

int BromDebug::RestartFile() {
  std::lock_guard guard(m_lock);
  if (m_filename.empty()) return 1;
  if (IsStdStream(m_file)) return 0;
  if (m_file) std::fclose(std::exchange(m_file, nullptr));
  if (!sys::Stream(sys::OpenFile(m_filename, "wb"))) return 2;
  m_file = sys::OpenFile(m_filename, m_mode);
  return m_file ? 0 : 3;
}

void BromDebug::Write(const char* tag, const std::string& text) {
  std::lock_guard guard(m_lock);
  if (m_observer) {
    const std::string line = (tag + (' ' + text)).substr(0, kLongestLine);
    m_observer(m_observer_context, sys::CurrentThreadId(), line.c_str());
  }
  if (m_debug_output) {
    const sys::SystemTime now = sys::LocalTime();
    sys::DebugOutput(sys::Format("%02d:%02d:%02d.%03d %s[%u][%u]:%s %s\n", now.hour, now.minute,
                                 now.second, now.milliseconds, m_name.c_str(),
                                 sys::CurrentProcessId(), sys::CurrentThreadId(), tag, text.c_str())
                         .substr(0, kLongestLine));
  }
}

SecretScope::SecretScope() { ++secret_scopes; }

SecretScope::~SecretScope() { --secret_scopes; }

bool VelkTrace::Wanted(const BromDebug& log) const {
  return log.IsOn() && secret_scopes == 0 &&
         kKinds[static_cast<int>(m_kind)].level >= log.GetThreshold();
}

void VelkTrace::Write(BromDebug& log, bool with_function, const char* format,
                      va_list arguments) const {
  const sys::KeepLastError error_of_the_caller;
  try {
    std::string text = sys::FormatV(format, arguments);
    if (with_function)
      text = (FunctionName(m_where) + "(): " + text).substr(0, kLongestFunctionText);
    log.Write(kKinds[static_cast<int>(m_kind)].tag, text + " (" + BaseName(m_where.file_name()) +
                                                        ':' + std::to_string(m_where.line()) + ')');
  } catch (...) {
    // Memory is short or the observer has thrown. The line is lost; the download goes on.
  }
}

void VelkTrace::Print(const char* format, ...) const {
  if (!Wanted(BromDebug::Library())) return;
  va_list arguments;
  va_start(arguments, format);
  Write(BromDebug::Library(), false, format, arguments);
  va_end(arguments);
}

void VelkTrace::PrintTo(BromDebug& log, const char* format, ...) const {
  const BromDebug& library = BromDebug::Library();
  const bool library_tells_it =
      &log == &BromDebug::Fallback() && Wanted(library) && library.HasObserver();
  if (library_tells_it || !Wanted(log)) return;
  va_list arguments;
  va_start(arguments, format);
  Write(log, false, format, arguments);
  va_end(arguments);
}

void FuncTrace::Print(const char* format, ...) const {
  if (!Wanted(BromDebug::Library())) return;
  va_list arguments;
  va_start(arguments, format);
  Write(BromDebug::Library(), true, format, arguments);
  va_end(arguments);
}

std::string VelkTrace::HexDump(const void* data, std::size_t size) {
  const auto* bytes = static_cast<const std::uint8_t*>(data);
  std::string dump;
  for (std::size_t offset = 0; offset < size; offset += 16) {
    if (offset != 0) dump += '\n';
    dump += sys::Format("\t%08zX: ", offset);
    std::string characters;
    for (std::size_t i = offset; i < offset + 16; ++i) {
      dump += i < size ? sys::Format("%02X ", bytes[i]) : "   ";
      characters += i >= size ? ' ' : bytes[i] < ' ' ? '.' : static_cast<char>(bytes[i]);
    }
    dump += "; " + characters;
  }
  return dump;
}

// The compiler gives the signature: "int burnkit::com_util::Reset(uint32_t)".
std::string FunctionName(const std::source_location& where) {
  std::string_view name = where.function_name();
  name = name.substr(0, name.find('('));
  name.remove_prefix(name.find_last_of(" *&") + 1);
  for (const std::string_view scope : {"burnkit::", "{anonymous}::"}) {
    if (name.starts_with(scope)) name.remove_prefix(scope.size());
  }
  return std::string(name);
}

void TraceErrorCheckpoint(int checkpoint, STATUS_E status, std::source_location where) {
  FuncTrace(TraceKind::kError, where)
      .Print("<ERR_CHECKPOINT>[%d][error][%d]</ERR_CHECKPOINT> [%s]", checkpoint, status,
             StatusToString(status));
}

std::string GetLogFilename() {
  std::lock_guard guard(log_filename_lock);
  return LogFilename().empty() ? sys::StateFolder() + "VARA_ZOR_V5.log" : LogFilename();
}

void SetLogFilename(std::string name) {
  std::lock_guard guard(log_filename_lock);
  LogFilename() = std::move(name);
}

}  // namespace burnkit
