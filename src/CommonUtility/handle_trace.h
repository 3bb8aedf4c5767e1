// A handle's lines in the trace.
//
// Each begins with the handle's number and, before that, with the word of its level:
// " ERROR: <3> Connect failed". Any thread may write.
#pragma once

#include <source_location>

#include "CommonUtility/trace.h"

class HandleTrace {
 public:
  using Here = std::source_location;

  // A line from the place in the code that asks for it: trace.Error().Print("...").
  class Line {
   public:
    // False when nobody reads it: ask before building a costly text.
    explicit operator bool() const { return logger_ != nullptr; }
    [[gnu::format(printf, 2, 3)]] void Print(const char* format, ...) const;

   private:
    friend HandleTrace;
    Line(const HandleTrace& trace, int level, const char* word, const Here& here);

    TLogger::ILogger* const logger_;  // null when nobody reads the line
    const int handle_;
    const int level_;
    const char* const word_;
    const Here here_;
  };

  HandleTrace() = default;  // writes nothing
  HandleTrace(int handle, TLogger::ILogger* logger) : handle_(handle), logger_(logger) {}

  Line Verbose(const Here& here = Here::current()) const {
    return {*this, TLogger::kVerbose, "", here};
  }
  Line Info(const Here& here = Here::current()) const { return {*this, TLogger::kInfo, "", here}; }
  Line Warning(const Here& here = Here::current()) const {
    return {*this, TLogger::kWarning, " WARNING: ", here};
  }
  Line Error(const Here& here = Here::current()) const {
    return {*this, TLogger::kError, " ERROR: ", here};
  }
  // What the target itself has to say.
  Line System(const Here& here = Here::current()) const {
    return {*this, TLogger::kError, " SYSTEM:", here};
  }

  int handle() const { return handle_; }
  TLogger::ILogger* logger() const { return logger_; }

 private:
  int handle_ = -1;
  TLogger::ILogger* logger_ = nullptr;
};

// Takes the lines that belong to no handle, or to one that nobody occupies. Those of handle 0 go
// into the same log.
inline constexpr char kLibraryLogger[] = "VELK_DLL_HANDLE";
HandleTrace LibraryTrace(int handle = -1);
