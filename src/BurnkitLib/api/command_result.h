// What an exported function makes of the result of one of the agent's commands.
#pragma once

#include <source_location>

#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {

// The caller gets `code` for the number of a step, so the log has to keep that number.
inline STATUS_E CommandResult(const char* command, STATUS_E result, STATUS_E code,
                              std::source_location where = std::source_location::current()) {
  if (result == S_STOP) {
    FuncTrace(TraceKind::kDebug, where).Print("%s: STOP. ", command);
  } else if (result != S_DONE) {
    FuncTrace(TraceKind::kError, where).Print("%s: fail! ret(%d). ", command, result);
  }
  return MapStepResult(result, code);
}

}  // namespace burnkit
