// The trace of handle 0, on for as long as the object lives.
#pragma once

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

#include "CommonUtility/trace.h"
#include "support/scratch_folder.h"
#include "velk/log.h"

class RecordedTrace {
 public:
  RecordedTrace() { EXPECT_EQ(VELK_DebugOn_With_FilePath(path_.c_str()), VELK_SUCCESS); }
  ~RecordedTrace() { VELK_DebugOff(); }

  // What was written since the last time.
  std::string Take() {
    TLogger::FlushAll();
    std::ostringstream all;
    all << std::ifstream(path_).rdbuf();
    const std::string text = all.str().substr(taken_);
    taken_ += text.size();
    return text;
  }

  // The same, which must have all these texts.
  std::string Expect(const std::vector<std::string_view>& texts) {
    const std::string written = Take();
    for (const std::string_view text : texts) {
      EXPECT_NE(written.find(text), written.npos) << "the trace lacks " << text;
    }
    return written;
  }

 private:
  const ScratchFolder folder_;
  const std::string path_ = folder_ / "trace.log";
  std::size_t taken_ = 0;
};
