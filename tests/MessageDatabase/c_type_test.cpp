/*
 * Checks C declarations, struct definitions and enums as the message database models them: their
 * text form, the size left when array dimensions are taken off, and lookups by name and by value.
 * The lookups run both with and without their index or table, which must not change the answer for
 * a struct member but may for an enum value.
 */
#include "MessageDatabase/c_type.h"

#include <gtest/gtest.h>

#include <vector>

#include "MessageDatabase/sample_image.h"
#include "System/system.h"

namespace edb {
namespace {

using namespace type_word;

TEST(CType, DeclarationsAsText) {
  // The low bits of the word count the pointers, so kInt | 1 is "int *". Two basic types together,
  // or none, have no text.
  const struct {
    std::uint32_t word;
    std::vector<std::int32_t> dimensions;
    const char* text;
  } cases[] = {
      {kUnsigned | kChar, {}, "unsigned char x"},
      {kInt | 1, {8, 16}, "int *x[8][16]"},
      {kUnsigned | kLongLong, {}, "unsigned long long x"},
      {kStruct, {2}, "struct NAME x[2]"},
      {kTypedef | 2, {}, "NAME **x"},
      {kInt | kLong, {}, "undefined x"},
      {0, {}, "undefined x"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(MakeMember(c.word, "x", 0, 0, c.dimensions, "NAME").DeclarationText(), c.text);
  }
  Declaration member = MakeMember(kInt, "x", 8, 4, {2});
  member.alignment = 4;
  EXPECT_EQ(member.DumpLine(), "int x[2]      s( 4 )   a( 4 )   o( 8 )");
  // The word still says that this is an array although the list of extents is now empty, which
  // shows as -1.
  member.dimensions.clear();
  EXPECT_EQ(member.TypeText(), "int [-1]");
}

TEST(CType, TakesDimensionsOff) {
  // 24 bytes are 2 * 3 ints of 4. Dropping the 2 leaves 12, stripping the 3 leaves 4, and with no
  // dimension left a further drop changes nothing.
  Declaration array = MakeMember(kInt, "x", 0, 24, {2, 3});
  array.DropFirstDimension();
  EXPECT_EQ(array.size, 12);
  EXPECT_EQ(array.TypeText(), "int [3]");
  array.StripDimensions();
  EXPECT_EQ(array.size, 4);
  EXPECT_EQ(array.TypeText(), "int ");
  array.DropFirstDimension();
  EXPECT_EQ(array.size, 4);

  Declaration miscounted = MakeMember(kInt, "x", 0, 24, {2, 3});
  // Takes the array mark out of the word, while the list keeps its two extents; the size is still
  // divided by the first one.
  miscounted.word = kInt;
  miscounted.DropFirstDimension();
  EXPECT_EQ(miscounted.size, 12);

  // An extent of 0 must not be divided by, so the size stays at 24.
  Declaration open_array = MakeMember(kInt, "x", 0, 24, {0, 3});
  open_array.DropFirstDimension();
  open_array.dimensions = {0};
  open_array.StripDimensions();
  EXPECT_EQ(open_array.size, 24);
}

TEST(CType, FindsTheFirstMemberOfAName) {
  StructDef definition;
  // 100 members share 90 names: "m3" occurs at index 3 and again at 93, and the first, at offset
  // 12, must win.
  for (int i = 0; i < 100; ++i) {
    definition.members.push_back(MakeMember(kInt, "m" + std::to_string(i % 90), 4 * i, 4));
  }
  for (const bool indexed : {false, true}) {
    if (indexed) definition.IndexMembers();
    EXPECT_EQ(definition.FindMember("m3")->offset, 12);
    EXPECT_EQ(definition.FindMember("m89")->offset, 4 * 89);
    EXPECT_EQ(definition.FindMember("m90"), nullptr);
  }
  // The index was built before this change and is stale now. Lookups must still find the new name,
  // and below must not reach past the shortened list.
  definition.members[5].name = "renamed";
  EXPECT_EQ(definition.FindMember("renamed")->offset, 20);
  definition.members.resize(2);
  EXPECT_EQ(definition.FindMember("m3"), nullptr);
}

EnumDef MakeEnum(std::uint8_t size, std::vector<EnumItem> items) {
  EnumDef definition;
  definition.size = size;
  definition.items = std::move(items);
  return definition;
}

TEST(CType, EnumItemsByValue) {
  // Of two items with the same value the first is named. In an enum of one byte, 255 answers to -1
  // without a table but not with one, unless a negative item is present: then 200 is found as 200
  // - 256 = -56.
  const struct {
    EnumDef definition;
    bool with_table;
    std::int32_t value;
    const char* name;  // null when there is none
  } cases[] = {
      {MakeEnum(4, {{"A", 0}, {"B", 2}, {"C", 2}}), true, 2, "B"},
      {MakeEnum(4, {{"A", 0}, {"B", 2}}), true, 1, nullptr},
      {MakeEnum(4, {{"A", 0}, {"B", 2}}), true, 3, nullptr},
      {MakeEnum(4, {{"FIRST", 70000}}), true, 70000, "FIRST"},  // too large for a table
      {MakeEnum(1, {{"M", 200}, {"N", 255}}), false, -1, "N"},
      {MakeEnum(1, {{"M", 200}, {"N", 255}}), true, -1, nullptr},
      {MakeEnum(1, {{"M", 200}, {"N", 255}, {"Z", -2}}), true, -56, "M"},
      {MakeEnum(2, {{"N", 65535}}), false, -1, "N"},
      {MakeEnum(4, {}), true, 0, nullptr},
  };
  std::string message;
  sys::SetDebugSink([&](std::string_view text) { message += text; });
  for (const auto& c : cases) {
    EnumDef definition = c.definition;
    if (c.with_table) definition.BuildReverseTable();
    const EnumItem* item = definition.NameOf(c.value);
    EXPECT_EQ(item == nullptr ? "" : item->name, c.name == nullptr ? "" : c.name) << c.value;
  }
  sys::SetDebugSink(nullptr);
  // The messages were collected over all rows, so this also shows that only the item of 70000
  // raised one; its name is found all the same.
  EXPECT_EQ(message, "Failed in building the reverse ENUM talbe(FIRST)! Entries over 65535!\n");
}

}  // namespace
}  // namespace edb
