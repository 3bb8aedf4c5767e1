#include "CommonUtility/ini_document.h"

#include <gtest/gtest.h>

#include <string>

#include "support/bytes.h"

namespace {

IniDocument Loaded(std::string_view text) {
  IniDocument document;
  document.LoadFromText(text, IniDocument::Load::kKeepFirst);
  return document;
}

TEST(IniDocument, SavesWhatItLoaded) {
  const struct {
    const char* loaded;
    const char* saved;
  } cases[] = {
      {"", ""},
      {"\xEF\xBB\xBF[A]\nk=v", "[A]\r\nk = v\r\n"},
      {"; c\r\n[ Main menu ] rest\r\n\r\n  key =  a ; b # c \r\n#x=1\r\n[B]\r\nq=\"1\"=2\r\n",
       "[Main menu]\r\nkey = a ; b # c\r\n\r\n\r\n[B]\r\nq = \"1\"=2\r\n"},
      {"[A]\nno equals sign\n=1\nk;x=\n", "[A]\r\nk;x = \r\n"},
      {"[A]\nk=1\n[B]\nk=2\n[a]\nl=3\nK=4\n", "[A]\r\nk = 1\r\nl = 3\r\n\r\n\r\n[B]\r\nk = 2\r\n"},
      {"k=0\n[A]\nk=1\n[]\nl=2\n", "k = 0\r\nl = 2\r\n\r\n\r\n[A]\r\nk = 1\r\n"},
      {"[A]\nk=1\n[no end\nl=2\n", "[A]\r\nk = 1\r\n\r\n\r\n[]\r\nl = 2\r\n"},
      {"[\xC4]\n\xFF=\x80 \xC3\xA4\n", "[\xC4]\r\n\xFF = \x80 \xC3\xA4\r\n"},
      {"[A]\nk=1\rl=2\n", "[A]\r\nk = 1\r\n"},
  };
  for (const auto& row : cases) {
    EXPECT_EQ(Loaded(row.loaded).ToText({}), row.saved) << row.loaded;
    EXPECT_EQ(Loaded(row.saved).ToText({}), row.saved) << row.loaded;
  }
  EXPECT_EQ(Loaded(InUtf16("[A]\r\nk=1")).ToText({}), "[A]\r\nk = 1\r\n");
  const std::string long_line = "[A]\r\nk = " + std::string(300'000, 'x') + "\r\n";
  EXPECT_EQ(Loaded(long_line).ToText({}), long_line);
}

TEST(IniDocument, EndsALineAtAZeroByte) {
  using namespace std::string_view_literals;
  const IniDocument document = Loaded("[A]\nk=v \0hidden\nl\0=2\nm=3"sv);
  EXPECT_EQ(document.LookupValue("A", "k"), "v");
  EXPECT_EQ(document.ListKeys("A"), (std::vector<std::string>{"k", "m"}));
}

// Without a limit this would take centuries.
TEST(IniDocument, GivesUpOnKeysThatAllReferToEachOther) {
  std::string references, text = "[A]\n";
  for (char key = 'a'; key <= 'z'; ++key) references += std::string("${") + key + "}";
  for (char key = 'a'; key <= 'z'; ++key) text += key + ("=<" + references + ">\n");
  const std::string value = Loaded(text).LookupValue("A", "a").value();
  EXPECT_TRUE(value.starts_with("<<") && value.ends_with(">>"));
}

TEST(IniDocument, FollowsBasesAndReferences) {
  const IniDocument document = Loaded(R"(
[Common]
timeout=10
self=<${self}>
empty=
[Device]
${BASE}=common
name=dev${Common:timeout}x${TIMEOUT}${nothing}
open=abc${xyz
odd=a${b:c
nested=${A:Common:empty}${self}|${name}$
last=$
braces=x${
[Ring]
${BASE}=Circle
here=${Circle:there}
[Circle]
${BASE}=Ring
there=(${Ring:here})
)");
  const struct {
    const char* section;
    const char* key;
    const char* value;
  } cases[] = {
      {"device", "TimeOut", "10"},      {"Device", "name", "dev10x10"},
      {"Device", "empty", ""},          {"Device", "open", "abcxyz"},
      {"Device", "odd", "abc"},         {"Device", "nested", "<>|dev10x10$"},
      {"Device", "last", "$"},          {"Device", "braces", "x"},
      {"Common", "self", "<>"},         {"Ring", "there", "()"},
      {"Ring", "here", "()"},           {"Ring", "missing", "default"},
      {"Device", "missing", "default"}, {"None", "timeout", "default"},
  };
  for (const auto& row : cases) {
    EXPECT_EQ(document.LookupValue(row.section, row.key).value_or("default"), row.value)
        << row.section << ' ' << row.key;
  }
  std::string chain = "[A]\n";
  for (int i = 0; i < 50'000; ++i)
    chain += std::to_string(i) + "=${" + std::to_string(i + 1) + "}\n";
  EXPECT_EQ(Loaded(chain).LookupValue("A", "0"), "");
}

TEST(IniDocument, SavesRecordedSectionsAlone) {
  IniDocument document = Loaded("[A]\na=1\n[B]\nb=1\n[C]\nc=1\n");
  EXPECT_EQ(document.ToText({.recorded_only = true}), "");
  document.LoadFromText("[b]\nB=2\nb=3\n", IniDocument::Load::kMerge);
  EXPECT_EQ(document.SetText("c", "C", "2"), IniUpdated);
  EXPECT_EQ(document.SetText("c", "d", "3"), IniInserted);
  EXPECT_EQ(document.ToText({.recorded_only = true, .with_signature = true}),
            "\xEF\xBB\xBF[B]\r\nb = 3\r\n\r\n\r\n[C]\r\nc = 2\r\nd = 3\r\n");
  EXPECT_TRUE(document.ListDuplicates("B").empty());
}

TEST(IniDocument, RefusesTextsThatWouldNotReadBack) {
  IniDocument document;
  const struct {
    const char* section;
    const char* key;
    const char* value;
  } cases[] = {{"A", "k", "1\n[B]"}, {"A", "k", "1\r"}, {"A", "a=b", ""}, {"A", "", ""},
               {"A", ";k", ""},      {"A", "#k", ""},   {"A", "[k", ""},  {"A", " k", ""},
               {"A]", "k", ""},      {"A\n", "k", ""},  {"A ", "k", ""}};
  for (const auto& row : cases)
    EXPECT_EQ(document.SetText(row.section, row.key, row.value), IniFail) << row.key;
  EXPECT_EQ(document.ToText({}), "");
  EXPECT_EQ(document.SetText("", "]", "[x] = ;"), IniInserted);

  for (const char* const key : {"\xEF\xBB\xBFk", "\xFF\xFEk"}) {
    IniDocument marked;
    EXPECT_EQ(marked.SetText("", key, "1"), IniInserted);
    EXPECT_EQ(Loaded(marked.ToText({})).LookupValue("", key), "1");
  }
}

TEST(IniDocument, RemovesKeysAndSections) {
  IniDocument document = Loaded("[A]\na=1\n[B]\nb=1\nc=2\n");
  EXPECT_TRUE(document.Remove("b", "B"));
  EXPECT_FALSE(document.Remove("b", "B"));
  EXPECT_TRUE(document.Remove("a"));
  EXPECT_FALSE(document.Remove("a"));
  EXPECT_EQ(document.ToText({}), "[B]\r\nc = 2\r\n");
}

}  // namespace
