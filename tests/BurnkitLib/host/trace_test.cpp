#include "BurnkitLib/host/trace.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>
#include <vector>

#include "BurnkitLib/host/locks.h"
#include "System/file.h"
#include "System/system.h"
#include "burnkit/retired.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

struct Speaker {
  static void Say(TraceKind kind, const char* text) { FuncTrace(kind).Print("%s", text); }
};

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;

class TraceTest : public testing::Test {
 protected:
  TraceTest() {
    Brom_Debug_SetVelkCoreLogObserver(&lines, [](void* context, uint32_t, const char* line) {
      static_cast<std::vector<std::string>*>(context)->push_back(line);
    });
  }
  ~TraceTest() override {
    BromDebug::Library().SetThreshold(0);
    BromDebug::Library().Off();
    Brom_Debug_SetVelkCoreLogObserver(nullptr, nullptr);
  }

  std::vector<std::string> lines;
};

TEST_F(TraceTest, GivesLinesToTheObserverWhileItIsOn) {
  Speaker::Say(TraceKind::kDebug, "before");
  Brom_DebugOn();
  Speaker::Say(TraceKind::kError, "100% wrong");
  EXPECT_THAT(lines, ElementsAre(MatchesRegex(
                         " ERROR: Speaker::Say\\(\\): 100% wrong \\(trace_test.cpp:[0-9]+\\)")));
  Brom_DebugOff();
  lines.clear();
  Speaker::Say(TraceKind::kError, "after");
  EXPECT_THAT(lines, IsEmpty());
}

TEST_F(TraceTest, KeepsLowLevelsBackWhenAsked) {
  Brom_DebugOn();
  BromDebug::Library().SetThreshold(210);
  Speaker::Say(TraceKind::kDebug, "debug");
  Speaker::Say(TraceKind::kWarning, "warning");
  Speaker::Say(TraceKind::kWarn, "of a command");
  EXPECT_THAT(lines, ElementsAre(HasSubstr(" WARNING: "), HasSubstr(" WARN: ")));
}

// Both logs may lead into one file.
TEST_F(TraceTest, GivesALineForBothLogsToOneThatIsRead) {
  std::vector<std::string> debugger;
  sys::SetDebugSink([&](std::string_view line) { debugger.emplace_back(line); });
  const auto say = [] {
    VelkTrace().PrintTo(BromDebug::Fallback(), "blown");
    VelkTrace().Print("blown");
  };
  say();
  EXPECT_THAT(debugger, ElementsAre(HasSubstr("blown")));
  EXPECT_THAT(lines, IsEmpty());
  Brom_DebugOn();
  say();
  EXPECT_EQ(debugger.size(), 1u);
  EXPECT_THAT(lines, ElementsAre(HasSubstr("blown")));
  Brom_Debug_SetVelkCoreLogObserver(nullptr, nullptr);
  say();
  EXPECT_EQ(debugger.size(), 2u);
  sys::SetDebugSink(nullptr);
}

TEST_F(TraceTest, CutsWhatAnObserverHasNoRoomFor) {
  const std::string text(600000, 'x');
  Brom_DebugOn();
  VelkTrace().Print("%s", text.c_str());
  Speaker::Say(TraceKind::kPlain, text.c_str());
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[0].size(), 524287u);
  EXPECT_EQ(lines[1].find(" (trace_test.cpp:"), 1 + 65535u);
}

TEST_F(TraceTest, AnObserverThatThrowsLeavesNoLockHeld) {
  Brom_Debug_SetVelkCoreLogObserver(
      nullptr, [](void*, uint32_t, const char*) { throw std::runtime_error("disk full"); });
  Brom_DebugOn();
  rwlock_class lock("TEST->");
  EXPECT_TRUE(rwlock_write_sentry(lock).locked());
  EXPECT_TRUE(lock.write_trylock());
}

TEST_F(TraceTest, OnlyALogWithAFileCanBeCleared) {
  const ScratchFolder folder;
  const std::string path = folder.Write("log", "old lines");
  Brom_DebugOn();
  EXPECT_EQ(Brom_DebugClear(), 1);
  EXPECT_EQ(BromDebug::Library().OpenFile(folder / "no/log", "a"), 2);
  ASSERT_EQ(BromDebug::Library().OpenFile(path, "a"), 0);
  EXPECT_EQ(Brom_Debug_SetLogFilename("other"), 1);
  EXPECT_EQ(Brom_DebugClear(), 0);
  EXPECT_EQ(sys::FileSize(path), 0u);
  EXPECT_THAT(lines, Contains(MatchesRegex(" \\( *[0-9]+\\) .*")).Times(554));
  Brom_DebugOff();
  EXPECT_EQ(Brom_Debug_SetLogFilename(path.c_str()), 0);
  EXPECT_EQ(GetLogFilename(), path);
}

TEST_F(TraceTest, RetiredFunctionsSaySo) {
  Brom_DebugOn();
  EXPECT_EQ(DL_GetJumpTableInfo(), S_UNSUPPORTED_OPERATION);  // this one doesn't
  EXPECT_EQ(FlashFormat(), S_UNSUPPORTED_OPERATION);
  EXPECT_THAT(lines, ElementsAre(HasSubstr(" ERROR: FlashFormat: API DEPRECATED!")));
}

TEST(HexDumpTest, ShowsBytesInRowsOfSixteen) {
  EXPECT_EQ(VelkTrace::HexDump("A\0\x7F", 3),
            "\t00000000: 41 00 7F " + std::string(39, ' ') + "; A.\x7F" + std::string(13, ' '));
  const std::string two_rows = VelkTrace::HexDump("0123456789abcdefg", 17);
  EXPECT_EQ(two_rows.size(), 77u * 2 + 1);
  EXPECT_EQ(two_rows.find("\n\t00000010: 67 "), 77u);
  EXPECT_EQ(VelkTrace::HexDump(nullptr, 0), "");
}

}  // namespace
}  // namespace burnkit
