#include "velk/log.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <future>
#include <sstream>

#include "CommonUtility/library_info.h"
#include "System/system.h"
#include "support/scratch_folder.h"
#include "velk/session.h"

namespace {

// As another program sees the file: no line may wait in a buffer.
std::string Read(const std::string& path) {
  std::ostringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

bool Holds(const std::string& path, const std::string& text) {
  return Read(path).find(text) != std::string::npos;
}

TEST(DebugLogTest, WritesTheLibrarysLogWhereItIsTold) {
  const ScratchFolder folder;
  const std::string path = folder / "velk.log";
  EXPECT_EQ(VELK_DebugOn_With_FilePath(path.c_str()), VELK_SUCCESS);
  EXPECT_TRUE(Holds(path, "runtime trace is ON now."));
  EXPECT_TRUE(Holds(path, GetDllVersionString()));
  EXPECT_EQ(VELK_Print(0, "tag", "%s%n"), VELK_SUCCESS);
  EXPECT_TRUE(Holds(path, "<0> [tag] %s%n"));
  sys::DebugOutput("what a debugger would show\n");
  EXPECT_TRUE(Holds(path, "what a debugger would show"));
  EXPECT_EQ(VELK_DebugClear(), VELK_SUCCESS);
  EXPECT_FALSE(Holds(path, "[tag]"));
  EXPECT_EQ(VELK_DebugOff(), VELK_SUCCESS);
  EXPECT_EQ(VELK_Print(0, "tag", "unseen"), VELK_SUCCESS);
  EXPECT_FALSE(Holds(path, "unseen"));

  // One that can't be opened leaves the log where it is.
  EXPECT_EQ(VELK_DebugOn_With_FilePath(path.c_str()), VELK_SUCCESS);
  EXPECT_EQ(VELK_DebugOn_With_FilePath((folder / "no/such/folder.log").c_str()), VELK_FILE_ERROR);
  EXPECT_EQ(VELK_Print(0, "tag", "still here"), VELK_SUCCESS);
  EXPECT_TRUE(Holds(path, "still here"));
  EXPECT_EQ(VELK_DebugOff(), VELK_SUCCESS);
  EXPECT_EQ(VELK_DebugOn_With_FilePathW(nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_DebugOn_ex2W(2, nullptr), VELK_INVALID_ARGUMENTS);
}

TEST(DebugLogTest, KeepsAHandlesLogOrBeginsItAnew) {
  const ScratchFolder folder;
  const std::string path = folder / "handle.log";
  std::ofstream(path) << "old lines\n";
  EXPECT_EQ(VELK_DebugOn_With_Handle_FilePath_Cumulative(3, path.c_str()), VELK_SUCCESS);
  EXPECT_TRUE(Holds(path, "old lines"));
  EXPECT_EQ(VELK_DebugOn_With_Handle_FilePath(3, path.c_str()), VELK_SUCCESS);
  EXPECT_FALSE(Holds(path, "old lines"));
  EXPECT_EQ(VELK_DebugOff_With_Handle(3), VELK_SUCCESS);
  for (const int handle : {-1, 32}) {
    EXPECT_EQ(VELK_DebugOn_With_Handle_FilePath(handle, path.c_str()), VELK_INVALID_HANDLE);
    EXPECT_EQ(VELK_DebugClear_With_Handle(handle), VELK_INVALID_HANDLE);
  }
}

TEST(DebugLogTest, ClearsALogThatIsOff) {
  EXPECT_EQ(VELK_DebugClear_With_Handle(4), VELK_SUCCESS) << "it never had a file";
  EXPECT_EQ(VELK_DebugOn_With_Handle_FilePath_Cumulative(4, ""), VELK_FILE_ERROR);
  const ScratchFolder folder;
  const std::string path = folder / "handle.log";
  ASSERT_EQ(VELK_DebugOn_With_Handle_FilePath(4, path.c_str()), VELK_SUCCESS);
  ASSERT_EQ(VELK_DebugOff_With_Handle(4), VELK_SUCCESS);
  EXPECT_EQ(VELK_DebugClear_With_Handle(4), VELK_SUCCESS);
  EXPECT_EQ(Read(path), "");
}

TEST(DebugLogTest, TakesANameInThePresentFolder) {
  const ScratchFolder first, second;
  const auto before = std::filesystem::current_path();
  for (const ScratchFolder* const folder : {&first, &second}) {
    std::filesystem::current_path(folder->path());
    EXPECT_EQ(VELK_DebugOn_With_Handle_FilePath(5, "log"), VELK_SUCCESS);
    EXPECT_EQ(VELK_Print(5, "in", folder->path().c_str()), VELK_SUCCESS);
  }
  std::filesystem::current_path(before);
  EXPECT_EQ(VELK_DebugOff_With_Handle(5), VELK_SUCCESS);
  EXPECT_TRUE(Holds(first / "log", "[in] " + first.path()));
  EXPECT_TRUE(Holds(second / "log", "[in] " + second.path()));
}

TEST(DebugLogTest, ShowsItsLinesToAnObserver) {
  static std::promise<std::string> seen;
  seen = {};
  const ScratchFolder folder;
  ASSERT_EQ(VELK_DebugOn_With_FilePath((folder / "velk.log").c_str()), VELK_SUCCESS);
  const int id = VELK_RegisterLogObserver_r(-1, 2, [](int, const char* line) {
    if (std::string_view(line).find("[observed]") != std::string_view::npos) seen.set_value(line);
  });
  ASSERT_GE(id, 0);
  EXPECT_EQ(VELK_Print(0, "observed", "text"), VELK_SUCCESS);
  auto line = seen.get_future();
  ASSERT_EQ(line.wait_for(std::chrono::seconds(10)), std::future_status::ready);
  EXPECT_NE(line.get().find("text"), std::string::npos);
  EXPECT_TRUE(VELK_UnRegisterLogObserver_r(-1, id));
  EXPECT_FALSE(VELK_UnRegisterLogObserver_r(-1, id));
  EXPECT_EQ(VELK_RegisterLogObserver_r(32, 2, [](int, const char*) {}), -1);
  EXPECT_FALSE(VELK_SetDebugLevel_r(-2, 2));
  EXPECT_EQ(VELK_DebugOff(), VELK_SUCCESS);
}

TEST(LibraryTextsTest, NamesNumbers) {
  EXPECT_STREQ(VELK_GetErrorString(VELK_INVALID_HANDLE), "Invalid VELK handle");
  EXPECT_STREQ(VELK_GetErrorString(VELK_RESULT{137}), "");
  EXPECT_STREQ(VELK_GetErrorString(VELK_RESULT{150}), "Legacy modems are no longer supported");
  EXPECT_STREQ(VELK_GetErrorString(VELK_RESULT{151}), "?");
  EXPECT_STREQ(VELK_GetErrorString(VELK_RESULT{-1}), "?");
  EXPECT_STREQ(VELK_BaudrateEnumToName(VELK_BAUD115200), "115200");
  EXPECT_STREQ(VELK_BaudrateEnumToName(VELK_BAUD_END), "?");
  EXPECT_STREQ(VELK_GetModemTypeString(7), "SGLTE");
  EXPECT_STREQ(VELK_GetModemTypeString(16), "Not Defined");

  unsigned major;
  const char* version;
  VELK_GetDLLVer(&major, nullptr, nullptr, nullptr);
  VELK_GetDLLInfo(&version, nullptr, nullptr, nullptr);
  EXPECT_EQ(major, kLibraryVersion.major);
  EXPECT_STREQ(version, GetDllVersionString());
}

}  // namespace
