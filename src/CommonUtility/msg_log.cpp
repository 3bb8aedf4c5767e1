#include "CommonUtility/msg_log.h"

#include <new>

namespace {
thread_local CMsgLogSentry* innermost = nullptr;
}

CMsgLogSentry::CMsgLogSentry(MsgLogKind kind, int handle, TLogger::ILogger* logger,
                             const char* file, const char* function, int line, int style)
    : kind_(kind),
      handle_(handle),
      logger_(logger != nullptr && logger->Wants(TLogger::kMessageLog) ? logger : nullptr),
      file_(file),
      function_(function),
      line_(line),
      style_(style),
      outer_(innermost) {
  innermost = this;
}

CMsgLogSentry::~CMsgLogSentry() {
  MsgLogWriteEntries(file_, function_, line_);
  innermost = outer_;
}

void CMsgLogSentry::MsgLogWriteEntries(const char* file, const char* function, int line) {
  if (entries_.empty()) return;
  try {
    std::string block = '<' + std::to_string(handle_) + "> " +
                        (kind_ == kMsgLogRequest ? "Send command :\n" : "Receive message :\n");
    for (const MsgLogEntry& entry : entries_) block += entry.ToString(style_) + '\n';
    logger_->Log(TLogger::kMessageLog, file, function, line, "%s", block.c_str());
  } catch (const std::bad_alloc&) {
    // The block is lost, not the call that it tells of.
  }
  entries_.clear();
}

MsgLogEntry* MsgLogFindOrAddEntry(MsgLogKind kind, int handle, std::string_view name) {
  CMsgLogSentry* scope = innermost;
  while (scope != nullptr && (scope->kind_ != kind || scope->handle_ != handle))
    scope = scope->outer_;
  if (scope == nullptr || scope->logger_ == nullptr) return nullptr;
  for (MsgLogEntry& entry : scope->entries_)
    if (entry.name() == name) return &entry;
  return &scope->entries_.emplace_back(name);
}
