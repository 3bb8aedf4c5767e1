// The lines of a memory dump in its handle's trace. Tools find them by their form.
#pragma once

#include <source_location>

#include "CommonUtility/handle_trace.h"

class DumpLog {
 public:
  using Here = std::source_location;

  class Line {
   public:
    [[gnu::format(printf, 2, 3)]] void Print(const char* format, ...) const;

   private:
    friend DumpLog;
    Line(const HandleTrace& trace, const char* word, const Here& here)
        : line_(trace.Info(here)), word_(word), here_(here) {}

    const HandleTrace::Line line_;
    const char* const word_;
    const Here here_;
  };

  explicit DumpLog(const HandleTrace& trace) : trace_(trace) {}

  Line Info(const Here& here = Here::current()) const { return {trace_, "", here}; }
  Line Error(const Here& here = Here::current()) const { return {trace_, "[Error] ", here}; }
  // Both give what they are given, with an error when it is false.
  bool Check(bool is_done, const char* failure, const Here& here = Here::current()) const;
  bool Found(bool is_found, const char* name, const Here& here = Here::current()) const;
  void UpdateProgress(int percent) const;

 private:
  const HandleTrace trace_;
};
