// The message log: the structures that one call sends or receives, field by field, written to the
// handle's trace as one block.
//
// A scope collects what its own thread records for its handle and kind, so calls that run side by
// side never mix, and costs nothing while the trace takes no message log.
#pragma once

#include <list>
#include <string_view>

#include "CommonUtility/msg_log_entry.h"
#include "CommonUtility/trace.h"

enum MsgLogKind : unsigned char { kMsgLogConfirm = 0, kMsgLogRequest = 1 };

class CMsgLogSentry {
 public:
  // The logger may be null. `file` and `function` must live as long as the scope.
  CMsgLogSentry(MsgLogKind kind, int handle, TLogger::ILogger* logger, const char* file,
                const char* function, int line, int style = 1);
  ~CMsgLogSentry();
  CMsgLogSentry(const CMsgLogSentry&) = delete;
  CMsgLogSentry& operator=(const CMsgLogSentry&) = delete;

  // Writes what has been collected so far; the scope's end writes the rest.
  void MsgLogWriteEntries(const char* file, const char* function, int line);

 private:
  friend MsgLogEntry* MsgLogFindOrAddEntry(MsgLogKind kind, int handle, std::string_view name);

  const MsgLogKind kind_;
  const int handle_;
  TLogger::ILogger* const logger_;  // null when nobody takes the message log
  const char* const file_;
  const char* const function_;
  const int line_;
  const int style_;
  CMsgLogSentry* const outer_;      // the scope of this thread that was open before
  std::list<MsgLogEntry> entries_;  // takes no memory while it is empty
};

// The entry of a structure in the thread's innermost scope of that kind and handle, for
// AddMember(path, value); valid until the scope is written. Null when nothing is collected.
MsgLogEntry* MsgLogFindOrAddEntry(MsgLogKind kind, int handle, std::string_view name);
