#include "ComEngine/Osal/file.h"

#include <gtest/gtest.h>

#include "ComEngine/Osal/serial.h"
#include "ComEngine/Osal/system.h"
#include "ComEngine/Osal/text.h"
#include "ComEngine/Osal/time.h"
#include "ComEngine/engine_log.h"
#include "support/scratch_folder.h"

namespace {

std::string g_log;

TEST(OsalFile, TreatsFoldersAsTheEngineExpects) {
  const ScratchFolder scratch;
  const std::string folder = scratch / "a/b";
  EXPECT_TRUE(OsalCreateDirectory(folder));
  EXPECT_FALSE(OsalCreateDirectory(folder));
  EXPECT_TRUE(OsalCreateDirectory(folder + "/sub/"));
  for (const char* name : {"/1.INI", "/2.ini", "/3.txt"}) {
    ASSERT_TRUE(sys::ReplaceFile(folder + name, "12345"));
  }
  EXPECT_EQ(OsalListDirectory(".ini", folder),
            (std::vector<std::string>{folder + "/1.INI", folder + "/2.ini"}));

  EXPECT_EQ(OsalCopyFile(folder + "/1.INI", folder + "/2.ini", true), -1);
  EXPECT_EQ(OsalCopyFile(folder + "/1.INI", folder + "/4.ini", true), 0);
  EXPECT_EQ(OsalGetFileSize(folder + "/4.ini"), 5);
  EXPECT_EQ(OsalGetFileSize(folder + "/5.ini"), -1);

  EXPECT_EQ(OsalRemoveDirectory(folder), 0);  // one is left: it has a folder in it
  EXPECT_EQ(OsalListDirectory("", folder).size(), 0u);
  EXPECT_TRUE(OsalDirectoryExists(folder));
  EXPECT_EQ(OsalRemoveDirectory(folder + "/sub"), 0);
  EXPECT_EQ(OsalRemoveDirectory(folder), 0);
  EXPECT_FALSE(OsalDirectoryExists(folder));
}

TEST(OsalFile, LogsWhatItCannotMoveOrMake) {
  const ScratchFolder scratch;
  EngineLogSetCallback([](const char* text, std::int32_t, std::uint16_t) { g_log += text; });
  double moved = 0;
  EXPECT_EQ(OsalMoveFileWithProgress([&](double percent) { moved = percent; }, scratch / "a",
                                     scratch / "b"),
            -1);
  EXPECT_EQ(moved, 0);
  std::string name;
  EXPECT_EQ(OsalGetTempFileName(OsalTempPlace::kGivenFolder, "x", scratch / "none", &name), -1);
  EXPECT_EQ(OsalGetTempFileName(OsalTempPlace::kGivenFolder, "x", scratch.path(), &name), 0);
  EngineLogSetCallback(nullptr);
  EXPECT_TRUE(sys::FileExists(name));
  EXPECT_EQ(g_log, "[OSMoveFile]Failed in moving " + scratch / "a" + " to " + scratch / "b" +
                       " code:2!\r\n[OSMoveFile] LastError:2 Msg:The file or device was not "
                       "found.\r\n[OsalFile] Failed in getting temp file " +
                       scratch / "none" + ". code: 2!");
}

TEST(OsalFile, ReadsWritesAndSeeks) {
  const ScratchFolder scratch;
  std::FILE* const file = sys::OpenFile(scratch / "file", "w+b");
  ASSERT_NE(file, nullptr);
  std::size_t count = 0;
  EXPECT_EQ(OsalWriteFileSync(file, "12345", 5, &count), 0);
  std::int64_t position = -2;
  EXPECT_EQ(OsalSeekFile(file, &position, SEEK_END), 0);
  EXPECT_EQ(position, 3);
  char buffer[4];
  EXPECT_EQ(OsalReadFileSync(file, buffer, 4, &count), 0);
  EXPECT_EQ(count, 2u);
  OsalCloseFile(file);
}

TEST(OsalTime, WritesAndReadsZones) {
  const sys::SystemTime time{2024, 3, 2, 5, 7, 8, 9, 5};
  const std::pair<std::int32_t, const char*> cases[] = {
      {3600, "+01:00"}, {-12600, "-03:30"}, {0, "+00:00"}};
  for (const auto& [offset, zone] : cases) {
    const std::string text = OsalFormatIsoTime(time, offset);
    EXPECT_EQ(text, std::string("2024-03-05T07:08:09.005") + zone);
    EXPECT_EQ(OsalParseIsoTimeZone(text), offset);
  }
  EXPECT_EQ(OsalParseIsoTimeZone("2024-03-05T07:08:09.005"), 0);
}

TEST(OsalText, NeverOverrunsAPath) {
  char path[kOsalPathSize] = "ab";
  EXPECT_EQ(OsalStrCat(path, "cd"), 0);
  EXPECT_STREQ(path, "abcd");
  EXPECT_EQ(OsalStrCat(path, std::string(255, 'x').c_str()), 0);
  EXPECT_EQ(OsalStrCat(path, "x"), ERANGE);
  EXPECT_STREQ(path, "");
}

TEST(OsalSystem, ShowsNothingWhileSuppressed) {
  static std::string seen;
  sys::SetDebugSink([](std::string_view text) { seen += text; });
  OsalMessageBox(1, "Mind the gap");
  EXPECT_TRUE(OsalSetMessageBoxSuppressed(true));
  OsalMessageBox(2, "hidden");
  OsalSetMessageBoxSuppressed(false);
  sys::SetDebugSink(nullptr);
  EXPECT_EQ(seen, "Warning: Mind the gap\n");
  EXPECT_TRUE(OsalIsBadReadPtr(nullptr));
  EXPECT_FALSE(OsalIsBadReadPtr("abc"));
}

}  // namespace
