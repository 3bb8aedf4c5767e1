#include "System/system.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <string>

#include "System/file.h"
#include "System/wait.h"

namespace sys {
namespace {

TEST(System, KeepsTheNumbersThatCallersKnow) {
  const struct {
    int error_number;
    std::uint32_t error;
    const char* text;
  } kCases[] = {{0, kErrnoBase, "Success"},
                {ENOENT, kErrorNotFound, "The file or device was not found."},
                {EPERM, kErrorAccessDenied, "Access is denied."},
                {EBUSY, kErrorBusy, "The device is in use."},
                {ENOSPC, kErrnoBase + ENOSPC, "No space left on device"}};
  for (const auto& c : kCases) {
    SetLastErrorFromErrno(c.error_number);
    EXPECT_EQ(LastError(), c.error);
    EXPECT_EQ(ErrorText(LastError()), c.text);
  }
  EXPECT_EQ(ErrorText(kErrorNone), "");
  EXPECT_EQ(ErrorText(12345), "Unknown error 12345.");
}

TEST(System, ConvertsFileTimes) {
  const struct {
    SystemTime time;
    std::uint64_t file_time;
  } kCases[] = {{{1601, 1, 1, 1, 0, 0, 0, 0}, 0},
                {{1970, 1, 4, 1, 0, 0, 0, 0}, 116444736000000000},
                {{2024, 2, 4, 29, 23, 59, 58, 5}, 133537247980050000},
                {{30827, 12, 5, 31, 0, 0, 0, 0}, 9223149024000000000}};
  for (const auto& c : kCases) {
    std::uint64_t file_time = 1;
    EXPECT_TRUE(ToFileTime(c.time, &file_time));
    EXPECT_EQ(file_time, c.file_time);
    const SystemTime back = FromFileTime(file_time);
    EXPECT_EQ(std::memcmp(&back, &c.time, sizeof(back)), 0);
  }
  for (const SystemTime& bad :
       {SystemTime{2023, 2, 0, 29, 0, 0, 0, 0}, SystemTime{}, SystemTime{1600, 1, 0, 1, 0, 0, 0, 0},
        SystemTime{2024, 1, 0, 1, 24, 0, 0, 0}}) {
    std::uint64_t file_time;
    EXPECT_FALSE(ToFileTime(bad, &file_time));
  }
}

TEST(System, TellsLocalTime) {
  // Daylight saving holds in one of the two, whatever the date.
  for (const char* zone : {"XXX-1YYY,M3.1.0,M10.1.0", "XXX-1YYY,M10.1.0,M3.1.0"}) {
    setenv("TZ", zone, 1);
    tzset();
    EXPECT_EQ(UtcOffsetSeconds(), 3600);
  }
  setenv("TZ", "XXX-5:30", 1);
  tzset();
  EXPECT_EQ(UtcOffsetSeconds(), 19800);
  const double utc_seconds = LocalFileTime() / 1e7 - 11644473600.0 - 19800;
  EXPECT_LT(std::abs(utc_seconds - std::time(nullptr)), 3);
}

TEST(System, FindsLibrariesBesideItself) {
  std::ifstream maps("/proc/self/maps");
  std::string line;
  while (std::getline(maps, line) && !line.ends_with("/libm.so.6")) {
  }
  // Another run of this program may have its link there, too.
  const std::string name = "TestedMaths" + std::to_string(CurrentProcessId());
  const std::string beside = ModuleFolder() + "lib" + name + ".so";
  std::filesystem::remove(beside);
  EXPECT_EQ(LoadLibrary(name + ".dll"), nullptr);
  EXPECT_EQ(LastError(), kErrorNotFound);
  std::filesystem::create_symlink(line.substr(line.find('/')), beside);
  void* maths = LoadLibrary(name + ".dll");
  EXPECT_NE(FindSymbol(maths, "cos"), nullptr);
  EXPECT_EQ(FindSymbol(maths, "no_such_function"), nullptr);
  EXPECT_TRUE(FreeLibrary(maths));
  EXPECT_FALSE(FreeLibrary(nullptr));
  std::filesystem::remove(beside);
}

TEST(System, TellsWhatCanBeRead) {
  EXPECT_TRUE(IsReadable("x"));
  EXPECT_FALSE(IsReadable(nullptr));
  EXPECT_FALSE(IsReadable(reinterpret_cast<const void*>(~std::uintptr_t{0})));
}

TEST(System, TellsWhatIsWrongWithALibraryThatTheLoaderFinds) {
  std::string reason;
  EXPECT_EQ(LoadLibrary("c", &reason), nullptr);  // "libc.so" is a text for the linker
  EXPECT_NE(reason.find("invalid ELF header"), std::string::npos) << reason;
}

TEST(System, DiscardsDebugOutputWithoutASink) {
  DebugOutput("lost");
  std::string seen;
  SetDebugSink([&](std::string_view text) { seen += text; });
  DebugOutput("kept");
  SetDebugSink(nullptr);
  DebugOutput("lost");
  EXPECT_EQ(seen, "kept");
}

}  // namespace
}  // namespace sys
