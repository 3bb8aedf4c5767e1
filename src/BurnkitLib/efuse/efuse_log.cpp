#include "BurnkitLib/efuse/efuse_log.h"

#include <mutex>

#include "System/file.h"
#include "System/system.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr std::string_view kSlashes = "/\\";
constexpr size_t kNowhere = std::string_view::npos;

struct LogFile {
  std::mutex mutex;  // guards the path
  std::string path;
  BromDebug log{"VARA_ZOR", /*debug_output=*/false, /*enabled=*/false};
};

LogFile& TheLog() {
  static LogFile& file = *new LogFile;  // outlives the host program's exit handlers
  return file;
}

// Flushed at once: the last line matters most when the station loses its power.
void WriteLine(void* stream, uint32_t thread, const char* line) {
  std::FILE* const file = static_cast<std::FILE*>(stream);
  const sys::SystemTime now = sys::LocalTime();
  std::fprintf(file, "%02d:%02d:%02d.%03d [%u]%s\n", now.hour, now.minute, now.second,
               now.milliseconds, thread, line);
  std::fflush(file);
}

}  // namespace

std::string EfuseLogger::FolderFor(std::string_view name) {
  if (name == sys::StateFolder() + "VARA_ZOR_V5.log") return sys::StateFolder() + "_EFUSE/";
  const size_t first = name.find_first_of(kSlashes, 2);
  if (first == kNowhere) return {};
  if (name.find_last_of(kSlashes) == first) return std::string(name.substr(0, first + 1));
  for (int level = 0; level < 2; ++level) {
    const size_t last = name.find_last_of(kSlashes);
    if (last == kNowhere || last <= first) break;
    name = name.substr(0, name.find_last_not_of(kSlashes, last) + 1);
  }
  return std::string(name) + "_EFUSE/";
}

void EfuseLogger::Open() {
  LogFile& file = TheLog();
  const std::lock_guard lock(file.mutex);
  if (!file.path.empty()) return;
  const std::string folder = FolderFor(GetLogFilename());
  if (folder.empty() || !sys::MakeFolders(folder)) return;
  const sys::SystemTime now = sys::LocalTime();
  const std::string path =
      folder + sys::Format("efuse_%04d_%02d_%02d_%02d_%02d_%02d_%04d.log", now.year, now.month,
                           now.day, now.hour, now.minute, now.second, now.milliseconds);
  // Another program of the station may have come upon the same name.
  std::FILE* const stream = sys::OpenFile(path, "a");
  if (!stream) return;
  file.path = path;
  file.log.SetObserver(stream, WriteLine);
  file.log.On();
  VelkTrace().PrintTo(file.log, "=== Efuse Writer built on: %s, %s ===", __DATE__, __TIME__);
}

std::string EfuseLogger::Path() {
  const std::lock_guard lock(TheLog().mutex);
  return TheLog().path;
}

void EfuseFuncTrace::Print(const char* format, ...) const {
  va_list arguments;
  va_start(arguments, format);
  try {
    const std::string text = sys::FormatV(format, arguments);
    BromDebug& log = TheLog().log.IsOn() ? TheLog().log : BromDebug::Fallback();
    VelkTrace(m_kind, m_where)
        .PrintTo(log, "%s(): %s", FunctionName(m_where).c_str(), text.c_str());
    FuncTrace(m_kind, m_where).Print("%s", text.c_str());
  } catch (const std::bad_alloc&) {
    // The line is lost; the blow goes on.
  }
  va_end(arguments);
}

}  // namespace burnkit
