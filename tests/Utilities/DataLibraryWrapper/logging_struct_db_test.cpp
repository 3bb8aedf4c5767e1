/*
 * Checks how raw bytes become log text with the help of struct definitions from a small XML
 * database. The fixture loads the database for each test and fills a buffer in which every byte
 * but one equals its index, so an expected number can be worked out from the offset of its member.
 * Show looks a structure up by name and renders the entries it gets, and the tests compare that
 * text exactly, down to commas and line breaks.
 */
#include "Utilities/DataLibraryWrapper/logging_struct_db.h"

#include <gtest/gtest.h>

#include <array>
#include <cstddef>
#include <string>

namespace {

// The struct by_typedefs has the layout of written_out, with typedef names in place of types. Its
// field lost has no counterpart there, because the typedef ring refers to itself and leads to no
// type. In sample, the long and the pointer at offset 36 are absent from the expected output, and
// key appears by its length alone.
constexpr std::string_view kDatabase = R"(<DB version="1.0">
<Structs>
 <Struct name="pair" size="4">
  <Field name="a" type="char" offset="0" size="1"/>
  <Field name="b" type="unsigned short" offset="2" size="2"/></Struct>
 <Struct name="sample" size="48">
  <Field name="word" type="int" offset="0" size="4"/>
  <Field name="mode" type="enum" type_name="mode_enum" offset="4" size="1"/>
  <Field name="modes" type="enum" type_name="mode_enum" array_sizes="2" offset="5" size="2"/>
  <Field name="tab" type="short" array_sizes="2,2" offset="8" size="8"/>
  <Field name="pairs" type="struct" type_name="pair" array_sizes="2" offset="16" size="8"/>
  <Field name="first" type="union" type_name="choice" offset="24" size="4"/>
  <Field name="second" type="union" type_name="choice" offset="28" size="4"/>
  <Field name="third" type="union" type_name="choice" offset="32" size="4"/>
  <Field name="wide" type="long" offset="36" size="4"/>
  <Field name="text" type="char" pointer_count="1" offset="36" size="4"/>
  <Field name="key" type="unsigned char" array_sizes="4" offset="40" size="4" description="secret"/>
  <Field name="last" type="unsigned char" offset="44" size="1"/></Struct>
 <Struct name="endless" size="4">
  <Field name="again" type="struct" type_name="endless" array_sizes="1" offset="0" size="4"/>
  <Field name="end" type="unsigned int" offset="0" size="4"/></Struct>
 <Struct name="by_typedefs" size="8">
  <Field name="pair" type="struct" type_name="alias" is_typedef="true" offset="0" size="4"/>
  <Field name="byte" type="unsigned char" type_name="u8" is_typedef="true" offset="5" size="1"/>
  <Field name="row" type_name="row_t" is_typedef="true" offset="6" size="2"/>
  <Field name="lost" type_name="ring" is_typedef="true" offset="6" size="2"/></Struct>
 <Struct name="written_out" size="8">
  <Field name="pair" type="struct" type_name="pair" offset="0" size="4"/>
  <Field name="byte" type="unsigned char" offset="5" size="1"/>
  <Field name="row" type="unsigned char" array_sizes="2" offset="6" size="2"/></Struct>
 <Struct name="empty" size="4"/>
</Structs>
<Unions><Union name="choice" size="4">
 <Field name="pair" type="struct" type_name="pair" size="4"/>
 <Field name="number" type="unsigned int" size="4"/></Union></Unions>
<Typedefs><Typedef name="alias" size="4" defined_type="struct" defined_type_name="pair"/>
 <Typedef name="u8" size="1" defined_type="unsigned char"/>
 <Typedef name="row_t" size="2" defined_type_name="u8" defined_array_sizes="2"/>
 <Typedef name="ring" size="2" defined_type_name="ring"/></Typedefs>
</DB>)";

class LoggingStructDbTest : public testing::Test {
 protected:
  LoggingStructDbTest() {
    // Multi-byte members read as little-endian: word at offset 0 covers 00 01 02 03, which is
    // 0x03020100 or 50462976.
    for (std::size_t i = 0; i < bytes_.size(); ++i) bytes_[i] = std::byte(i);
    // Byte 5 is modes[0] of sample, and the expected -1 shows that enum elements are read as
    // signed bytes.
    bytes_[5] = std::byte{0xFF};
  }

  // The entries as the trace shows them, or "unknown".
  std::string Show(std::string_view name, std::size_t size,
                   std::span<const std::string_view> union_members = {}, bool array = false) {
    // The size must stay within the 48 bytes of the buffer, since a span may not be cut longer
    // than it is.
    const auto entries =
        database_.FindStructure(name, std::span(bytes_).first(size), union_members, array);
    if (!entries) return "unknown";
    std::string text;
    for (const MsgLogEntry& entry : *entries) text += entry.ToString(1) + '\n';
    return text;
  }

  const LoggingStructDb database_{CVelkDbParser::LoadFromBuffer(kDatabase)};
  std::array<std::byte, 48> bytes_;
};

TEST_F(LoggingStructDbTest, FollowsTypedefs) {
  const std::string shown = Show("by_typedefs", 8), expected = Show("written_out", 8);
  // Both texts are cut at the first colon because the structure names before it differ. What
  // remains must be identical, so lost may leave no trace.
  EXPECT_EQ(shown.substr(shown.find(':')), expected.substr(expected.find(':')));
}

TEST_F(LoggingStructDbTest, ShowsEachMember) {
  // The choices are used up in order, one per union: first shows number, second shows pair, and
  // third finds none left and stays empty.
  constexpr std::string_view kChosen[] = {"number", "pair"};
  EXPECT_EQ(Show("sample", 48, kChosen), R"(  sample:{
    word:50462976, mode:4, 
    modes:{
      [0]:-1, [1]:6
    },
    tab:{
      [0][0]:2312, [0][1]:2826, [1][0]:3340, [1][1]:3854
    },
    pairs[0]:{
      a:16, b:4882
    },
    pairs[1]:{
      a:20, b:5910
    },
    first:{
      number:454695192
    },
    second:{
      pair:{
        a:28, b:7966
      }
    },
    third:{
    },
    key:(4 bytes), last:44
  }
)");
}

TEST_F(LoggingStructDbTest, LeavesOutWhatTheBytesDoNotHold) {
  // With 19 bytes the last readable offset is 18. The member a of pairs[0] lies at 16 and is
  // shown, while b would need bytes 18 and 19 and is dropped with what follows.
  EXPECT_EQ(Show("sample", 19), R"(  sample:{
    word:50462976, mode:4, 
    modes:{
      [0]:-1, [1]:6
    },
    tab:{
      [0][0]:2312, [0][1]:2826, [1][0]:3340, [1][1]:3854
    },
    pairs[0]:{
      a:16
    }
  }
)");
}

TEST_F(LoggingStructDbTest, ShowsConsecutiveStructures) {
  // Ten bytes hold two whole pairs of 4, and the 2 bytes left over are ignored.
  EXPECT_EQ(Show("pair", 10, {}, true),
            "  pair[0]:{\n    a:0, b:770\n  }\n  pair[1]:{\n    a:4, b:1798\n  }\n");
  // Too few bytes for one element give an empty text, not unknown, because the structure itself
  // was found.
  EXPECT_EQ(Show("pair", 3, {}, true), "");
  EXPECT_EQ(Show("alias", 4), "  alias:{\n    a:0, b:770\n  }\n");
}

TEST_F(LoggingStructDbTest, RefusesWhatTheDatabaseDoesNotKnow) {
  EXPECT_EQ(Show("nothing", 4), "unknown");
  EXPECT_EQ(Show("empty", 4), "unknown");
  // A union is not accepted as the outermost structure, though it may be a member of one.
  EXPECT_EQ(Show("choice", 4), "unknown");
  EXPECT_EQ(LoggingStructDb(nullptr).FindStructure("pair", bytes_), std::nullopt);
}

TEST_F(LoggingStructDbTest, EndsInAStructThatContainsItself) {
  // The inner endless is printed as an empty block, after which the outer one goes on with end.
  EXPECT_EQ(Show("endless", 4), "  endless:{\n    again[0]:{\n    },\n    end:50462976\n  }\n");
}

}  // namespace
