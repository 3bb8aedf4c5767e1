#include <gtest/gtest.h>

#include <cstdint>
#include <limits>
#include <set>
#include <vector>

#include "CommonUtility/Portable/com_port.h"
#include "CommonUtility/Portable/file.h"
#include "CommonUtility/Portable/system.h"
#include "CommonUtility/Portable/text.h"
#include "support/scratch_folder.h"

namespace {

TEST(PortableText, ClampsNumbersTo32Bits) {
  const struct {
    const char* text;
    int base;
    bool ok;
    std::int32_t number;
    bool unsigned_ok;
    std::uint32_t unsigned_number;
  } kCases[] = {
      {"12x", 10, true, 12, true, 12},
      {" -1", 10, true, -1, true, 0xFFFFFFFF},
      {"0xFFFFFFFF", 0, false, 0x7FFFFFFF, true, 0xFFFFFFFF},
      {"4294967296", 10, false, 0x7FFFFFFF, false, 0xFFFFFFFF},
      {"-4294967296", 10, false, std::numeric_limits<std::int32_t>::min(), false, 0xFFFFFFFF},
      {"99999999999999999999", 10, false, 0x7FFFFFFF, false, 0xFFFFFFFF},
  };
  for (const auto& c : kCases) {
    std::int32_t number = 0;
    std::uint32_t unsigned_number = 0;
    char* end = nullptr;
    EXPECT_EQ(PortableStrToLong(&number, c.text, &end, c.base), c.ok) << c.text;
    EXPECT_EQ(number, c.number) << c.text;
    EXPECT_EQ(PortableStrToULong(&unsigned_number, c.text, nullptr, c.base), c.unsigned_ok)
        << c.text;
    EXPECT_EQ(unsigned_number, c.unsigned_number) << c.text;
    EXPECT_EQ(*end, c.text[2] == 'x' ? 'x' : '\0') << c.text;
  }
  double real = 0;
  EXPECT_TRUE(PortableStrToDbl(&real, "2.5V", nullptr));
  EXPECT_EQ(real, 2.5);
  EXPECT_FALSE(PortableStrToDbl(&real, "1e999", nullptr));
}

TEST(PortableText, FindsNumbersInText) {
  EXPECT_EQ(PortableFirstNumber("COM12"), 12);
  EXPECT_EQ(PortableFirstNumber("-5"), 5);
  EXPECT_EQ(PortableFirstNumber("none"), 0);
  EXPECT_EQ(PortableFirstNumber(std::string(300, ' ').append("99999999999").c_str()), 0x7FFFFFFF);
  EXPECT_EQ(PortableParseHex("0x1F"), 31u);
  EXPECT_EQ(PortableParseHex("12 34"), 0x1234u);
  EXPECT_EQ(PortableParseHex("123456789"), 0x23456789u);
}

TEST(PortableText, CutsAndJoins) {
  std::string text = "\r\n a\tb \r\n";
  EXPECT_EQ(PortableTrimTrailingControl(PortableTrimLeadingControl(text)), " a\tb ");
  text = "\n\n";
  EXPECT_EQ(PortableTrimTrailingControl(text), "");
  EXPECT_EQ(PortableJoin(std::vector<std::int8_t>{-1, 65}, ", "), "-1, 65");
  EXPECT_EQ(PortableJoin(std::set<std::uint16_t>{3, 1}, "|"), "1|3");
  EXPECT_EQ(PortableJoin(std::vector<double>{0.5, 2}, ";"), "0.5;2");
  EXPECT_EQ(PortableJoin(std::vector<std::uint32_t>{}, ";"), "");

  char list[] = ";;a;b";
  char* context = nullptr;
  char* token = nullptr;
  EXPECT_TRUE(PortableStrTok(list, ";", &context, &token));
  EXPECT_STREQ(token, "a");
  EXPECT_TRUE(PortableStrTok(nullptr, ";", &context, &token));
  EXPECT_FALSE(PortableStrTok(nullptr, ";", &context, &token));
}

TEST(PortableText, KeepsOneWideCopy) {
  const wchar_t* const first = PortableGetPooledWideString("é");
  EXPECT_STREQ(first, L"é");
  EXPECT_EQ(PortableGetPooledWideString("é"), first);
  EXPECT_EQ(PortableGetPooledWideString(nullptr), nullptr);
  EXPECT_EQ(PortableAnsiToWide(nullptr), L"");
}

TEST(PortableText, ShowsBitsAndLevels) {
  EXPECT_EQ(PortableBitPattern(4, 0x0F0F, 11), "----1111|0000----");
  EXPECT_EQ(PortableBitPattern(20, 0xFFFF, 10), "11111111|11111111");
  EXPECT_EQ(PortableDc2dcLevelIndex("0.0V", true), 0);
  EXPECT_EQ(PortableDc2dcLevelIndex("5.2V", false), 52);
  for (const char* name : {"0.0V", "5.3V", static_cast<const char*>(nullptr)}) {
    EXPECT_THROW(PortableDc2dcLevelIndex(name, false), std::int32_t);
  }
  EXPECT_STREQ(PortableDc2dcLevelName(17), "1.7V");
  EXPECT_STREQ(PortableDc2dcLevelName(53), "0.0V");
}

TEST(PortableFile, ReportsPartialTransfers) {
  const ScratchFolder folder;
  const std::string path = folder / "file";
  std::FILE* file = PortableFsOpen(path.c_str(), "w+b");
  ASSERT_NE(file, nullptr);
  EXPECT_TRUE(PortableFPrintf(file, "%d:%s", 7, "abc"));
  EXPECT_TRUE(PortableFSeek(file, 2, SEEK_SET));
  char buffer[8] = {};
  std::size_t count = 0;
  EXPECT_FALSE(PortableFRead(buffer, 1, 8, file, &count));
  EXPECT_EQ(count, 3u);
  EXPECT_STREQ(buffer, "abc");
  std::int64_t position = 0;
  EXPECT_TRUE(PortableFTell(file, &position));
  EXPECT_EQ(position, 5);
  EXPECT_TRUE(PortableFClose(file));

  file = PortableWFsOpen(L"\\dev\\full", "w");
  ASSERT_NE(file, nullptr);
  PortableFWrite("x", 1, 1, file);
  EXPECT_FALSE(PortableFFlush(file));
  PortableFClose(file);

  EXPECT_EQ(PortableAccess(path.c_str(), 6), 0);
  EXPECT_EQ(PortableRemoveFile(folder.path().c_str()), -1);
  EXPECT_EQ(PortableRemoveFile(path.c_str()), 0);
  EXPECT_EQ(PortableAccess(path.c_str(), 0), -1);
  EXPECT_EQ(PortableMakeDirectory(path.c_str()), 0);
  EXPECT_EQ(PortableMakeDirectory(path.c_str()), -1);
}

TEST(PortableFile, CutsPaths) {
  const struct {
    const wchar_t *path, *name, *without_extension;
  } kCases[] = {
      {L"C:\\a.b\\file.tar.gz", L"file.tar.gz", L"C:\\a.b\\file.tar"},
      {L"/a.b/file", L"file", L"/a.b/file"},
      {L"a/b/", L"b/", L"a/b/"},
      {L"file.txt", L"file.txt", L"file"},
      {L"", L"", L""},
  };
  for (const auto& c : kCases) {
    std::wstring name = c.path;
    PortableStripPath(&name);
    EXPECT_EQ(name, c.name);
    std::wstring rest = c.path;
    PortableRemoveExtension(&rest);
    EXPECT_EQ(rest, c.without_extension);
  }
}

TEST(PortableSystem, SubtractsTimes) {
  const sys::SystemTime first{2024, 2, 0, 28, 23, 59, 59, 900};
  const sys::SystemTime second{2024, 2, 0, 29, 0, 0, 1, 0};
  EXPECT_EQ(PortableSystemTimeDiffMs(first, second), 1100);
  EXPECT_EQ(PortableSystemTimeDiffMs(second, first), -1100);
  EXPECT_EQ(PortableSystemTimeDiffMs({}, first), 0);
}

TEST(PortableComPort, FailsWithoutAPort) {
  EXPECT_EQ(PortableOpenComPort(0), sys::kNoHandle);
  sys::SerialState state;
  EXPECT_EQ(PortableGetCommState(sys::kNoHandle, &state), -1);
}

}  // namespace
