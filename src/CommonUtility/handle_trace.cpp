#include "CommonUtility/handle_trace.h"

#include <cstdarg>
#include <new>
#include <string>

#include "System/text.h"

HandleTrace::Line::Line(const HandleTrace& trace, int level, const char* word, const Here& here)
    : logger_(trace.logger_ != nullptr && trace.logger_->Wants(level) ? trace.logger_ : nullptr),
      handle_(trace.handle_),
      level_(level),
      word_(word),
      here_(here) {}

void HandleTrace::Line::Print(const char* format, ...) const {
  if (logger_ == nullptr) return;
  va_list arguments;
  va_start(arguments, format);
  try {
    const std::string text = sys::FormatV(format, arguments);
    logger_->Log(level_, here_.file_name(), here_.function_name(), static_cast<int>(here_.line()),
                 "%s<%d> %s", word_, handle_, text.c_str());
  } catch (const std::bad_alloc&) {
    // The line is lost, not the call that it tells of.
  }
  va_end(arguments);
}

HandleTrace LibraryTrace(int handle) {
  static TLogger::ILogger* const logger = TLogger::GetLogger(kLibraryLogger, true, true);
  return {handle, logger};
}
