// The log of the download library.
//
// A line names the place that wrote it. It reaches the observer of its log object, on the thread
// that writes it; nothing is formatted while the log is off. No key, challenge or other secret goes
// into a line.
#pragma once

#include <atomic>
#include <cstddef>
#include <mutex>
#include <source_location>
#include <string>

#include "burnkit/debug.h"

namespace burnkit {

enum class TraceKind { kPlain, kDebug, kWarning, kError };

// A log object. Every function may be called from any thread.
class BromDebug {
 public:
  BromDebug(std::string name, bool debug_output, bool enabled, int threshold = 0)
      : m_name(std::move(name)),
        m_debug_output(debug_output),
        m_enabled(enabled),
        m_threshold(threshold) {}
  BromDebug(const BromDebug&) = delete;

  // The library's own log: off until Brom_DebugOn, its lines go to the observer alone.
  static BromDebug& Library();
  // For objects without a log of their own: on, its lines go to the debugger.
  static BromDebug& Fallback();

  void On() { m_enabled = true; }
  void Off() { m_enabled = false; }
  bool IsOn() const { return m_enabled; }  // ask before building a costly text
  void SetThreshold(int level) { m_threshold = level; }
  int GetThreshold() const { return m_threshold; }
  // A null observer gets nothing. Once this returns, the one before is no longer called.
  void SetObserver(void* context, BROM_LOG_OBSERVER observer);

 private:
  friend class VelkTrace;
  void Write(const char* tag, const std::string& text);

  const std::string m_name;
  const bool m_debug_output;
  std::atomic<bool> m_enabled;
  std::atomic<int> m_threshold;
  std::recursive_mutex m_lock;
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
  void Write(BromDebug& log, const std::string& text) const;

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

// "com_util::Reset": the name of a function as the log has it.
std::string FunctionName(const std::source_location& where);

// Marks the failure of an exported function, by the number that it has for this.
void TraceErrorCheckpoint(int checkpoint, STATUS_E status,
                          std::source_location where = std::source_location::current());

// Brom_Debug_SetLogFilename's name.
std::string GetLogFilename();

}  // namespace burnkit
