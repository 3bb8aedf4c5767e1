#include "Utilities/MemoryDump/dump_log.h"

#include <cstdarg>
#include <string>
#include <string_view>

#include "System/text.h"

namespace {

// "Class::Method", from the compiler's whole signature.
std::string FunctionName(std::string_view signature) {
  signature = signature.substr(0, signature.find('('));
  return std::string(signature.substr(signature.rfind(' ') + 1));
}

}  // namespace

void DumpLog::Line::Print(const char* format, ...) const {
  if (!line_) return;
  va_list arguments;
  va_start(arguments, format);
  const std::string text = sys::FormatV(format, arguments);
  va_end(arguments);
  line_.Print("[MEMORY DUMP LOG]: [MemoryDump] File = %s, Line = %u, Function = %s: %s%s",
              here_.file_name(), here_.line(), FunctionName(here_.function_name()).c_str(), word_,
              text.c_str());
}

bool DumpLog::Check(bool is_done, const char* failure, const Here& here) const {
  if (!is_done) Error(here).Print("%s", failure);
  return is_done;
}

bool DumpLog::Found(bool is_found, const char* name, const Here& here) const {
  if (!is_found) Error(here).Print("%s not found", name);
  return is_found;
}

void DumpLog::UpdateProgress(int percent) const {
  trace_.Info().Print("[MEMORY DUMP LOG]: UpdateProgress : %d", percent);
}
