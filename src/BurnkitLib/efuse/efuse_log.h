// The record of what was done to fuses: a file for each run of the host program, which is written
// line by line also while the library's log is off.
#pragma once

#include <source_location>
#include <string>
#include <string_view>

#include "BurnkitLib/host/trace.h"

namespace burnkit {

// Any thread may call.
namespace EfuseLogger {

void Open();         // unless it is open; it stays so
std::string Path();  // empty while it isn't

// Where it goes for a library log of this name: "/opt/tool/log/x.log" gives "/opt/tool_EFUSE/".
// Empty when the name has no folder.
std::string FolderFor(std::string_view library_log);

}  // namespace EfuseLogger

// A FuncTrace that goes to both logs.
class EfuseFuncTrace {
 public:
  explicit EfuseFuncTrace(TraceKind kind = TraceKind::kDebug,
                          std::source_location where = std::source_location::current())
      : m_kind(kind), m_where(where) {}

  [[gnu::format(printf, 2, 3)]] void Print(const char* format, ...) const;

 private:
  const TraceKind m_kind;
  const std::source_location m_where;
};

}  // namespace burnkit
