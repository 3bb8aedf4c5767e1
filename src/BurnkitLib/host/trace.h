// The log of the download library.
//
// A line names the place that wrote it. It reaches the observer of its log object, on the thread
// that writes it; nothing is formatted while the log is off. No key, challenge or other secret goes
// into a line. Writing one never throws, so destructors and the holders of locks may do it.
#pragma once

#include <atomic>
#include <cstdarg>
#include <cstddef>
#include <cstdio>
#include <mutex>
#include <source_location>
#include <string>

#include "burnkit/debug.h"

namespace burnkit {

// kWarn is a warning of the command sets, which have a tag of their own for it.
enum class TraceKind { kPlain, kDebug, kWarning, kWarn, kError };

// A log object. Every function may be called from any thread.
class BromDebug {
 public:
  BromDebug(std::string name, bool debug_output, bool enabled, int threshold = 0)
      : m_name(std::move(name)),
        m_debug_output(debug_output),
        m_enabled(enabled),
        m_threshold(threshold) {}
  ~BromDebug() { CloseFile(); }
  BromDebug(const BromDebug&) = delete;

  // The library's own log: off until Brom_DebugOn, its lines go to the observer alone.
  static BromDebug& Library();
  // For lines that the library's log gets as well. They go to the debugger while that is off or has
  // no observer.
  static BromDebug& Fallback();

  void On() { m_enabled = true; }
  void Off() { m_enabled = false; }
  bool IsOn() const { return m_enabled; }  // ask before building a costly text
  void SetThreshold(int level) { m_threshold = level; }
  int GetThreshold() const { return m_threshold; }
  // A null observer gets nothing. Once this returns, the one before is no longer called.
  void SetObserver(void* context, BROM_LOG_OBSERVER observer);
  bool HasObserver() const;

  // A log may keep a file for its owner; lines don't go there. 0 is success, 1 a missing name.
  bool HasFile() const;
  int OpenFile(const std::string& path, const std::string& mode);  // 2: it doesn't open
  int SetStdStream(std::FILE* stream);                             // 2: it is no standard stream
  void CloseFile();
  int RestartFile();  // empties it. 2: that fails; 3: it doesn't open again

 private:
  friend class VelkTrace;
  void Write(const char* tag, const std::string& text);

  const std::string m_name;
  const bool m_debug_output;
  std::atomic<bool> m_enabled;
  std::atomic<int> m_threshold;
  mutable std::recursive_mutex m_lock;  // guards what follows
  std::string m_filename, m_mode;
  std::FILE* m_file = nullptr;
  void* m_observer_context = nullptr;
  BROM_LOG_OBSERVER m_observer = nullptr;
};

// One line: VelkTrace(TraceKind::kError).Print("wrong answer 0x%02X", answer);
class VelkTrace {
 public:
  explicit VelkTrace(TraceKind kind = TraceKind::kPlain,
                     std::source_location where = std::source_location::current())
      : m_kind(kind), m_where(where) {}

  [[gnu::format(printf, 2, 3)]] void Print(const char* format, ...) const;
  [[gnu::format(printf, 3, 4)]] void PrintTo(BromDebug& log, const char* format, ...) const;

  // Lines of 16 bytes: a tab, the offset, the bytes in hexadecimal and as characters.
  static std::string HexDump(const void* data, std::size_t size);

 protected:
  bool Wanted(const BromDebug& log) const;
  [[gnu::format(printf, 4, 0)]] void Write(BromDebug& log, bool with_function, const char* format,
                                           va_list arguments) const;

  TraceKind m_kind;
  std::source_location m_where;
};

// The same with the name of the calling function before the text: "DA_cmd::ReadData(): timeout!".
class FuncTrace : private VelkTrace {
 public:
  explicit FuncTrace(TraceKind kind = TraceKind::kDebug,
                     std::source_location where = std::source_location::current())
      : VelkTrace(kind, where) {}

  [[gnu::format(printf, 2, 3)]] void Print(const char* format, ...) const;
};

// A line where a scope begins and one where it ends, however it is left. The texts are constant; an
// empty one is left out.
class ScopeTrace {
 public:
  ScopeTrace(const char* enter, const char* leave,
             std::source_location where = std::source_location::current())
      : m_trace(TraceKind::kPlain, where), m_leave(leave) {
    if (*enter) m_trace.Print("%s", enter);
  }
  ~ScopeTrace() {
    if (*m_leave) m_trace.Print("%s", m_leave);
  }
  ScopeTrace(const ScopeTrace&) = delete;

 private:
  const VelkTrace m_trace;
  const char* const m_leave;
};

// While one lives, the lines of its thread are dropped: for commands that trace the words they
// move, when those are a key.
class SecretScope {
 public:
  SecretScope();
  ~SecretScope();
  SecretScope(const SecretScope&) = delete;
};

// "com_util::Reset": the name of a function as the log has it.
std::string FunctionName(const std::source_location& where);

// Marks the failure of an exported function, by the number that it has for this.
void TraceErrorCheckpoint(int checkpoint, STATUS_E status,
                          std::source_location where = std::source_location::current());

// The file from whose name the place of the eFuse logs derives (EfuseLogger::FolderFor).
std::string GetLogFilename();
void SetLogFilename(std::string name);

}  // namespace burnkit
