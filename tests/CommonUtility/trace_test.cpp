/*
 * Drives named loggers through their whole life: composing lines from a pattern, choosing and
 * changing the file, passing lines to listeners, and being released. A configuration is fetched
 * from the logger, edited and then applied, and the edits count only from ApplyConfiguration on.
 * Files are written by the time an auto-flushing logger returns, so those tests read them at once.
 * Listeners are called on another thread, so the tests named TraceThreads use promises to wait for
 * them.
 */
#include "CommonUtility/trace.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <future>
#include <string>
#include <thread>
#include <vector>

#include "System/file.h"
#include "System/system.h"
#include "System/text.h"
#include "System/wait.h"
#include "support/scratch_folder.h"

namespace TLogger {
namespace {

using testing::ElementsAre;

// A file that doesn't exist reads as empty text, so a comparison with "" holds for both cases.
std::string ReadText(const std::string& path) { return sys::ReadWholeFile(path).value_or(""); }

class Trace : public testing::Test {
 protected:
  // Loggers live for ever: each test takes a new one.
  static ILogger* NewLogger(bool auto_flush = true) {
    // GetLogger hands out the existing logger when a name is known, with the configuration it has.
    // Counting up gives "test 1", "test 2" and so on, so no test inherits the settings of another.
    static int count = 0;
    return GetLogger(("test " + std::to_string(++count)).c_str(), true, auto_flush);
  }

  // Changes only the pattern and the path. Other settings, such as the level, stay as the logger
  // has them, which the test of a failed configuration relies on.
  static bool Configure(ILogger* logger, const std::string& path, const char* pattern = "%msg") {
    const auto configuration = logger->GetConfiguration();
    configuration->SetPattern(pattern);
    configuration->SetFilePath(path.c_str());
    return logger->ApplyConfiguration(*configuration);
  }

  // The text goes in as an argument of "%s", so percent signs in it are not taken for format
  // directives.
  static void Log(ILogger* logger, const std::string& text, int level = kInfo) {
    logger->Log(level, "/src/Link.cpp", "void Link()", 88, "%s", text.c_str());
  }

  // The fixture is built anew for each test, so file names such as "log" can't meet those of
  // another test.
  ScratchFolder folder_;
};

TEST_F(Trace, ComposesLinesByPattern) {
  const std::string process = std::to_string(sys::CurrentProcessId());
  const std::string thread = std::to_string(sys::CurrentThreadId());
  // %file gives what follows the last slash or backslash, and nothing for a null path or one
  // without a folder. Placeholders inside a message stay as they are, because the message is put
  // in and not searched again. Unknown placeholders and a lone percent sign are copied. Level 4711
  // uses the pattern set for it below instead of the general one.
  const struct {
    const char* pattern;
    int level;
    const char* file;
    const char* message;
    std::string line;
  } cases[] = {
      {"[%process][%thread]: %msg (%file:%line)", kInfo, "C:\\src\\Link.cpp", "count=5",
       "[" + process + "][" + thread + "]: count=5 (Link.cpp:88)\n"},
      {"%level|%level|%logger|%func", kError, "", "", "Error|Error|patterns|int Run(int)\n"},
      {"%file %msg%msg", kInfo, "/a/b.cpp", "%msg %file %d ",
       "b.cpp %msg %file %d %msg %file %d \n"},
      {"<%file><%level>", kMessageLog, "NoFolder.cpp", "", "<><>\n"},
      {"<%file>%msg", kInfo, nullptr, "x", "<>x\n"},
      {"100% %nothing %", kInfo, "", "", "100% %nothing %\n"},
      {"%msg", 4711, "", "has a pattern of its own", "!has a pattern of its own\n"},
  };
  // The name is fixed here because %logger puts it into the second expected line.
  ILogger* logger = GetLogger("patterns", true, true);
  for (const auto& row : cases) {
    const auto configuration = logger->GetConfiguration();
    configuration->SetPattern(row.pattern);
    configuration->SetLevelPattern(4711, "!%msg");
    configuration->SetFilePath((folder_ / "log").c_str());
    ASSERT_TRUE(logger->ApplyConfiguration(*configuration));
    // The rows share one file, so it is emptied to leave just the line of the current row.
    ASSERT_TRUE(logger->Clear());
    logger->Log(row.level, row.file, "int Run(int)", 88, "%s", row.message);
    EXPECT_EQ(ReadText(folder_ / "log"), row.line) << row.pattern;
  }
}

TEST_F(Trace, PutsMillisecondsBehindTheDate) {
  ILogger* logger = NewLogger();
  // Without a format of its own the date ends in seconds directly followed by milliseconds, hence
  // the five digits at the end of the first expected line.
  Configure(logger, folder_ / "log", "%datetime");
  Log(logger, "");
  const auto configuration = logger->GetConfiguration();
  configuration->SetDateTimeFormat("%m/%d/%y %H:%M:%S.%f");
  logger->ApplyConfiguration(*configuration);
  Log(logger, "");
  EXPECT_THAT(ReadText(folder_ / "log"),
              testing::MatchesRegex("[0-9]{4}-[0-9]{2}-[0-9]{2} [0-9]{2}:[0-9]{2}:[0-9]{5}\n"
                                    "([0-9]{2}/){2}[0-9]{2} ([0-9]{2}:){2}[0-9]{2}\\.[0-9]{3}\n"));
}

TEST_F(Trace, DropsLinesBelowTheThresholdAndWhileDisabled) {
  ILogger* logger = NewLogger();
  Configure(logger, folder_ / "log");
  const std::string long_text(5000, 'x');
  // Logging must not disturb the caller's last error. It is set before the calls and compared at
  // the end, after lines that were written and lines that were dropped.
  sys::SetLastError(sys::kErrorBusy);
  Log(logger, "verbose", kVerbose);
  Log(logger, long_text);
  EXPECT_TRUE(logger->Wants(kInfo));
  EXPECT_FALSE(logger->Wants(kVerbose));
  // Disabling beats the threshold: even kFatal is neither wanted nor written from here on.
  EXPECT_FALSE(logger->SetEnabled(false));
  Log(logger, "disabled", kFatal);
  EXPECT_FALSE(logger->Wants(kFatal));
  EXPECT_EQ(ReadText(folder_ / "log"), long_text + "\n");
  EXPECT_EQ(sys::LastError(), sys::kErrorBusy);
}

TEST_F(Trace, WritesWhereItsPathLeads) {
  ILogger* logger = NewLogger();
  sys::ReplaceFile(folder_ / "a", "old\n");
  ASSERT_TRUE(Configure(logger, folder_ / "a"));
  Log(logger, "1");
  // Applying the same path again goes on in the same file, and what stood there before the first
  // line is kept too.
  ASSERT_TRUE(Configure(logger, folder_ / "a"));
  Log(logger, "2");
  std::filesystem::rename(folder_ / "a", folder_ / "moved");
  // The file has been renamed, so the path no longer leads to the one that is open. Applying the
  // configuration has to notice this and start a new "a" instead of writing on into "moved".
  ASSERT_TRUE(Configure(logger, folder_ / "a"));
  Log(logger, "begins anew");
  std::filesystem::rename(folder_ / "a", folder_ / "moved too");
  // Clear goes by the path as well: the renamed file keeps its line, and the next one lands in a
  // new "a".
  EXPECT_TRUE(logger->Clear());
  Log(logger, "and again");
  ASSERT_TRUE(Configure(logger, folder_ / "b"));
  Log(logger, "3");
  EXPECT_EQ(ReadText(folder_ / "moved"), "old\n1\n2\n");
  EXPECT_EQ(ReadText(folder_ / "moved too"), "begins anew\n");
  EXPECT_EQ(ReadText(folder_ / "a"), "and again\n");
  EXPECT_EQ(ReadText(folder_ / "b"), "3\n");

  // A path that can't be opened changes nothing: the logger keeps writing to "b" and goes on
  // stating it as its path.
  EXPECT_FALSE(Configure(logger, folder_ / "missing/log"));
  Log(logger, "goes on");
  EXPECT_EQ(ReadText(folder_ / "b"), "3\ngoes on\n");
  EXPECT_EQ(logger->GetConfiguration()->GetFilePath(), folder_ / "b");

  // The path that was set last counts, whichever its kind.
  const auto configuration = logger->GetConfiguration();
  configuration->SetFilePathW(sys::Widen(folder_ / "wide ü").c_str());
  ASSERT_TRUE(logger->ApplyConfiguration(*configuration));
  Log(logger, "4");
  EXPECT_EQ(ReadText(folder_ / "wide ü"), "4\n");
  logger->Close();
  Log(logger, "5");
  EXPECT_TRUE(logger->ApplyConfiguration(*logger->GetConfiguration()));
  Log(logger, "6");
  EXPECT_EQ(ReadText(folder_ / "wide ü"), "4\n6\n");
}

TEST_F(Trace, TakesALevelWhenItsFileCantBeMadeAnyMore) {
  ILogger* logger = NewLogger();
  std::filesystem::create_directory(folder_ / "old");
  ASSERT_TRUE(Configure(logger, folder_ / "old/log"));
  logger->Close();
  std::filesystem::remove_all(folder_ / "old");
  const auto configuration = logger->GetConfiguration();
  configuration->SetLevel(kError);
  // The call fails because the folder is gone, yet the new level has to be taken. Configure sets
  // no level afterwards, so only this call can be the reason why "below" is dropped.
  EXPECT_FALSE(logger->ApplyConfiguration(*configuration));
  ASSERT_TRUE(Configure(logger, folder_ / "log"));
  Log(logger, "below");
  Log(logger, "above", kError);
  EXPECT_EQ(ReadText(folder_ / "log"), "above\n");
}

TEST_F(Trace, WritesOnAfterAFullDisk) {
  ILogger* logger = NewLogger();
  // Opening the link succeeds and the first write fails, as on a full disk. Once the link is
  // removed, the next line makes an ordinary file at the same path, without the configuration
  // being applied again.
  std::filesystem::create_symlink("/dev/full", folder_ / "log");
  ASSERT_TRUE(Configure(logger, folder_ / "log"));
  Log(logger, "lost");
  std::filesystem::remove(folder_ / "log");
  Log(logger, "kept");
  EXPECT_EQ(ReadText(folder_ / "log"), "kept\n");
}

TEST_F(Trace, LeavesStandardOutputAloneUntilSwitchedOn) {
  testing::internal::CaptureStdout();
  ILogger* logger = NewLogger();
  Log(logger, "quiet");
  // A new logger has neither a file nor a listener and doesn't use standard output by itself, so
  // it wants nothing and "quiet" is lost.
  EXPECT_FALSE(logger->Wants(kInfo));
  logger->SetEnabled(true);
  EXPECT_TRUE(logger->Wants(kInfo));
  Configure(logger, "");
  Log(logger, "loud");
  // On standard output a line gets a second line break, where a file gets one.
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "loud\n\n");
}

TEST_F(Trace, RefusesAForeignConfiguration) {
  // Implements the whole interface, so the logger can refuse it only for not being a configuration
  // of its own making.
  struct Foreign final : IConfiguration {
    void SetPattern(const char*) override {}
    void SetLevelPattern(int, const char*) override {}
    void SetDateTimeFormat(const char*) override {}
    void SetFilePath(const char*) override {}
    void SetFilePathW(const wchar_t*) override {}
    void SetLevel(int) override {}
    const char* GetFilePath() const override { return ""; }
    const wchar_t* GetFilePathW() const override { return L""; }
    const void* Get(int) const override { return nullptr; }
  } foreign;
  EXPECT_FALSE(NewLogger()->ApplyConfiguration(foreign));
}

TEST_F(Trace, FindsLoggersByNameUntilTheyAreReleased) {
  EXPECT_EQ(GetLogger("handle", false, true), nullptr);
  ILogger* logger = GetLogger("handle", true, false);
  // The third argument counts only when a logger is made. Asking for automatic flushing here
  // changes nothing, as the empty file below shows.
  EXPECT_EQ(GetLogger("handle", false, true), logger);
  Configure(logger, folder_ / "log");
  Log(logger, "buffered");
  EXPECT_EQ(ReadText(folder_ / "log"), "");
  FlushAll();
  EXPECT_EQ(ReadText(folder_ / "log"), "buffered\n");
  Log(logger, "last");
  // Writes out what is still buffered, so "last" arrives. The old pointer can still be called, but
  // its lines go nowhere, and the name is forgotten.
  ReleaseAll();
  Log(logger, "too late");
  EXPECT_EQ(ReadText(folder_ / "log"), "buffered\nlast\n");
  EXPECT_EQ(GetLogger("handle", false, true), nullptr);
}

using TraceThreads = Trace;

TEST_F(TraceThreads, CallTheListenersOfALevelInOrder) {
  ILogger* logger = NewLogger();
  Configure(logger, "");
  std::vector<std::string> calls;
  std::promise<void> done;
  int once = 0;
  EXPECT_EQ(logger->AddListener(kInfo, nullptr), -1);
  // A mask joins several levels under one listener; the callback gets the single level of the
  // line, 2 for kInfo and 64 for kError. The null callback before it has used up no id.
  EXPECT_EQ(logger->AddListener(kInfo | kError,
                                [&](int level, const char* line) {
                                  calls.push_back(std::to_string(level) + " " + line);
                                }),
            2454);
  // A callback may remove its own listener, which can't wait for the running call to end as a
  // removal from elsewhere does. The second kError line therefore reaches just the first listener.
  once = logger->AddListener(kError, [&](int, const char*) {
    calls.push_back("once");
    EXPECT_TRUE(logger->RemoveListener(once));
    Log(logger, "a callback may log", kFatal);
  });
  EXPECT_EQ(once, 2455);
  // This level is logged last and the calls come in the order of the lines, so once it is reached
  // the list can be read without a lock.
  EXPECT_EQ(logger->AddListener(kReport, [&](int, const char*) { done.set_value(); }), 2456);
  EXPECT_FALSE(logger->Wants(kWarning));
  for (const int level : {kInfo, kWarning, kError, kError, kReport}) Log(logger, "line", level);
  done.get_future().wait();
  EXPECT_THAT(calls, ElementsAre("2 line\n", "64 line\n", "once", "64 line\n"));
  EXPECT_FALSE(logger->RemoveListener(once));
}

TEST_F(TraceThreads, RemovingAListenerWaitsForItsCall) {
  ILogger* logger = NewLogger();
  std::promise<void> called, go_on;
  bool ended = false;  // no atomic: the removal itself must order the two threads
  const int id = logger->AddListener(kInfo, [&](int, const char*) {
    called.set_value();
    go_on.get_future().wait();
    ended = true;
  });
  Log(logger, "");
  called.get_future().wait();
  // This has to come before the removal, which would otherwise wait for a callback that nobody
  // lets go on.
  go_on.set_value();
  EXPECT_TRUE(logger->RemoveListener(id));
  EXPECT_TRUE(ended);
}

TEST_F(TraceThreads, AListenerThatFallsFarBehindLosesLinesAndLearnsHowMany) {
  constexpr int kLines = 40;
  ILogger* logger = NewLogger();
  Configure(logger, "");
  std::promise<void> called, go_on, caught_up, done;
  int received = 0;
  std::string notice;
  // Tells the lines apart by their text: "first" and "last" mark the ends, those made of x are the
  // payload, and whatever else arrives must be the notice about lost lines.
  logger->AddListener(kInfo, [&](int, const char* text) {
    const std::string line = text;
    if (line == "first\n") {
      called.set_value();
      go_on.get_future().wait();
    } else if (line == "last\n") {
      done.set_value();
    } else if (line[0] != 'x') {
      notice = line;
    } else if (++received == 1) {
      caught_up.set_value();
    }
  });
  Log(logger, "first");
  // From here on the listener is known to be stuck in its first call, so the 40 lines of 1 MiB
  // pile up behind it.
  called.get_future().wait();
  for (int i = 0; i < kLines; ++i) Log(logger, std::string(1 << 20, 'x'));
  go_on.set_value();
  // Waits until the backlog is being worked off; logged earlier, "last" might itself be among the
  // lines lost and the test would hang.
  caught_up.get_future().wait();
  Log(logger, "last");
  done.get_future().wait();
  EXPECT_GT(received, kLines / 2);
  EXPECT_LT(received, kLines);
  // The notice has to account exactly for the difference: with 30 lines received it must say that
  // 10 were lost.
  EXPECT_EQ(notice, sys::Format("%d lines lost: a listener is too slow\n", kLines - received));
}

TEST_F(TraceThreads, LogWholeLinesWhileTheConfigurationChanges) {
  constexpr int kWriters = 3, kLines = 500;
  ILogger* logger = NewLogger();
  Configure(logger, folder_ / "0");
  std::vector<std::thread> writers;
  for (int writer = 0; writer < kWriters; ++writer) {
    writers.emplace_back([=] {
      for (int i = 0; i < kLines; ++i) Log(logger, "0123456789");
    });
  }
  // Changes the file, the listeners and the buffer state while the writers are busy. The three
  // paths come round again and again, so reopening has to append.
  std::thread switcher([&] {
    for (int i = 0; i < 100; ++i) {
      Configure(logger, folder_ / std::to_string(i % 3));
      logger->RemoveListener(logger->AddListener(kInfo, [](int, const char*) {}));
      logger->Flush();
    }
  });
  for (std::thread& writer : writers) writer.join();
  switcher.join();
  // The lines are identical, so it doesn't matter which file got which. The joined text must be
  // exactly 1500 lines, and a lost, doubled or torn one would show.
  std::string all;
  for (const char* name : {"0", "1", "2"}) all += ReadText(folder_ / name);
  std::string expected;
  for (int i = 0; i < kWriters * kLines; ++i) expected += "0123456789\n";
  EXPECT_EQ(all, expected);
}

}  // namespace
}  // namespace TLogger
