#include "System/text.h"

#include <gtest/gtest.h>

#include <random>
#include <string>

namespace sys {
namespace {

using namespace std::string_literals;

TEST(Text, ConvertsEveryPlane) {
  EXPECT_EQ(Widen("aé€😀"), L"aé€😀");
  EXPECT_EQ(Narrow(L"aé€😀"), "aé€😀");
  EXPECT_EQ(ToUtf16("aé€😀"), u"aé€😀");
  EXPECT_EQ(FromUtf16(u"aé€😀"), "aé€😀");
  EXPECT_EQ(Widen("a\0b"s), L"a\0b"s);
  EXPECT_EQ(Narrow(L"\xD800\x110000"), "��");
}

TEST(Text, BytesThatAreNoTextComeBack) {
  std::vector<std::string> cases = {
      "\x80",         "caf\xE9",      "\xC3",         "\xC0\x80",         "\xE2\x82",
      "\xED\xA0\x80", "\xED\xB2\x80", "\xF0\x9F\x98", "\xF4\x90\x80\x80", "\xFF\xFE",
      "😀\x80\xBF",
  };
  std::mt19937 random(1);
  for (int i = 0; i < 2000; ++i) {
    std::string text(random() % 12, '\0');
    // Mostly lead and following bytes, so that many sequences are nearly right.
    for (char& c : text) c = static_cast<char>(random() % 4 ? 0x80 + random() % 128 : random());
    cases.push_back(text);
  }
  for (const std::string& text : cases) {
    EXPECT_EQ(Narrow(Widen(text)), text);
    EXPECT_EQ(FromUtf16(ToUtf16(text)), text);
  }
}

TEST(Text, FoldsCaseInAnyLocale) {
  EXPECT_EQ(FoldCase("AbZ[ÀÖ×ÞßŁŸΆΩЯЁԱＡ\xC4"), "abz[àö×þßłÿάωяёաａ\xC4");
  EXPECT_TRUE(EqualsIgnoringCase("Größe", "GRÖßE"));
  EXPECT_FALSE(EqualsIgnoringCase("ab", "abc"));
  EXPECT_FALSE(EqualsIgnoringCase("[", "{"));
}

TEST(Text, TellsMisspellings) {
  for (const char* text : {"mac  addr", "Mac-Addr", "MACADDR", "MAC\u00A0ADDR"}) {
    EXPECT_TRUE(IsMisspelling(text, "MAC ADDR")) << text;
  }
  for (const char* text : {"", "MAC ADDR", "_MAC ADDR", "MAC ADDR 2", "MAC ADDRESS"}) {
    EXPECT_FALSE(IsMisspelling(text, "MAC ADDR")) << text;
  }
}

TEST(Text, ReadsAndWritesNumbers) {
  const struct {
    const char* text;
    std::optional<double> value;
  } kCases[] = {{"1.5", 1.5},          {"+2", 2.0},
                {"-1e3", -1000.0},     {"", std::nullopt},
                {"1,5", std::nullopt}, {"1.5 ", std::nullopt},
                {"+-1", std::nullopt}, {"1e999", std::nullopt}};
  for (const auto& c : kCases) EXPECT_EQ(ParseDouble(c.text), c.value) << c.text;
  for (const double value : {0.1, -1e300, 1.0 / 3}) {
    EXPECT_EQ(ParseDouble(FormatDouble(value)), value);
  }
  EXPECT_EQ(ParseDigits("4294967295"), 4294967295u);
  for (const char* text : {"4294967296", "", "-1", "+1", " 1", "1 "}) {
    EXPECT_EQ(ParseDigits(text), std::nullopt) << text;
  }
}

TEST(Text, FormatsAnyLength) {
  EXPECT_EQ(Format("%d-%s", 7, "x"), "7-x");
  const std::string longer(5000, 'y');
  EXPECT_EQ(Format("%s!", longer.c_str()), longer + "!");
  EXPECT_EQ(Format("lost %ls", L"€"), "lost %ls");
}

}  // namespace
}  // namespace sys
