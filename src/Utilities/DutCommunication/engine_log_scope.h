// Gives the engine's log lines to the trace of the handle that they concern. The engine has one log
// for all connections, so the handle is found by the thread that writes the line.
#pragma once

#include "CommonUtility/handle_trace.h"

// While it lives, the lines of this thread belong to the handle; and for good, those of the threads
// that it starts.
class EngineLogScope {
 public:
  explicit EngineLogScope(const HandleTrace& trace);
  ~EngineLogScope();
  EngineLogScope(const EngineLogScope&) = delete;
  EngineLogScope& operator=(const EngineLogScope&) = delete;

 private:
  const HandleTrace* const outer_;
};

// For when the threads of a handle have ended.
void ForgetEngineThreads(int handle);
