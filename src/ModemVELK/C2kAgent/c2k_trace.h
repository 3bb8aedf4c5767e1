// The lines of both CDMA2000 APIs in a handle's trace: "[C2K] text (file:line)".
#pragma once

#include <cstdarg>
#include <cstdint>
#include <string>

#include "CommonUtility/handle_trace.h"
#include "Utilities/Records/record_table.h"

class C2kTrace {
 public:
  using Here = HandleTrace::Here;

  static C2kTrace Info(const HandleTrace& trace, const Here& here = Here::current()) {
    return {trace.Info(here), "C2K", here};
  }
  static C2kTrace Error(const HandleTrace& trace, const Here& here = Here::current()) {
    return {trace.Info(here), "C2K ERROR", here};
  }

  // False when nobody reads it.
  explicit operator bool() const { return static_cast<bool>(line_); }
  [[gnu::format(printf, 2, 3)]] void Print(const char* format, ...) const;
  // "req->band=1" for each number of a caller's record, where "req->" is the prefix. Long arrays
  // and tables are left out.
  void PrintMembers(const std::string& prefix, const records::Record& record,
                    const void* values) const;

 private:
  C2kTrace(const HandleTrace::Line& line, const char* tag, const Here& here)
      : line_(line), tag_(tag), here_(here) {}

  const HandleTrace::Line line_;
  const char* const tag_;
  const Here here_;
};

namespace c2k {

inline const char* TextOf(bool value) { return value ? "true" : "false"; }
// For "0x%08lX".
inline unsigned long AddressOf(const void* pointer) {
  return reinterpret_cast<std::uintptr_t>(pointer);
}

}  // namespace c2k
