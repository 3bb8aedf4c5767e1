#include "ComEngine/engine_log.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "System/system.h"

namespace {

struct Line {
  std::string text;
  int kind;
  int flag;
  bool operator==(const Line&) const = default;
};
std::vector<Line> lines;

void Collect(const char* text, std::int32_t kind, std::uint16_t flag) {
  lines.push_back({text, kind, flag});
  sys::SetLastError(sys::kErrorBusy);
}

class EngineLog : public testing::Test {
 protected:
  void SetUp() override {
    lines.clear();
    EngineLogSetCallback(Collect);
  }
  void TearDown() override { EngineLogSetCallback(nullptr); }
};

TEST_F(EngineLog, SendsLinesWithTheirKindAndKeepsTheLastError) {
  sys::SetLastError(sys::kErrorNotFound);
  EngineLogPrintf(1, "port %d: %s", 7, "lost");
  EngineLogStream("INFO") << "100%d of " << 4294967295u;
  EngineLogStream("WARNING") << "drift " << std::int64_t{-5};
  EngineLogStream("ERROR") << "gone";
  EXPECT_EQ(sys::LastError(), sys::kErrorNotFound);
  EXPECT_EQ(lines, (std::vector<Line>{{"port 7: lost", 0, 1},
                                      {"100%d of 4294967295", 0, 1},
                                      {"drift -5", 1, 1},
                                      {"gone", 2, 1}}));
}

TEST_F(EngineLog, CutsLongLines) {
  const std::string text(20000, 'x');
  EngineLogPrintf(1, "%s", text.c_str());
  EngineLogStream("INFO") << text;
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[0].text, std::string(10239, 'x'));
  EXPECT_EQ(lines[1].text, lines[0].text);
}

TEST_F(EngineLog, DiscardsLinesWithoutACallback) {
  EngineLogSetCallback(nullptr);
  EngineLogPrintf(1, "nobody hears %s", "this");
  EngineLogStream("ERROR") << "nor this";
  EXPECT_TRUE(lines.empty());
}

}  // namespace
