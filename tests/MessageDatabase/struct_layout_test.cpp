#include "MessageDatabase/struct_layout.h"

#include <gtest/gtest.h>

#include <cstddef>

#include "MessageDatabase/sample_image.h"

namespace edb {
namespace {

using namespace type_word;

enum Mode : std::uint8_t { kOn };
struct Inner {
  char c;
  double d;
};
union Either {
  char text[11];
  short number;
};
struct Outer {
  char c;
  Inner inner[3];
  short s[2][3];
  Mode mode;
  Inner* pointers[2];
  void (*function)();
  Either either;
  long long l;
  char last;
};

TypeEnvironment HostTypes() {
  TypeEnvironment types;
  types.settings.sizes = {1, 2, 4, 8, 8, 4, 8, 16, 8};
  types.settings.alignments = {1, 2, 4, 8, 8, 4, 8, 16, 8, 16};
  return types;
}

TEST(StructLayout, AgreesWithTheCompiler) {
  TypeEnvironment types = HostTypes();
  types.enums.definitions["Mode"].size = 1;
  types.unions["Either"] = MakeStruct(
      "Either", 0, {MakeMember(kChar, "text", 0, 0, {11}), MakeMember(kShort, "number", 0, 0)});
  types.structs["Inner"] =
      MakeStruct("Inner", 0, {MakeMember(kChar, "c", 0, 0), MakeMember(kDouble, "d", 0, 0)});
  types.typedefs["Inner3"] = MakeMember(kStruct, "", 0, 0, {3}, "Inner");
  types.structs["Outer"] = MakeStruct(
      "Outer", 0,
      {MakeMember(kChar, "c", 0, 0), MakeMember(kTypedef, "inner", 0, 0, {}, "Inner3"),
       MakeMember(kShort, "s", 0, 0, {2, 3}), MakeMember(kEnum, "mode", 0, 0, {}, "Mode"),
       MakeMember(kStruct | 1, "pointers", 0, 0, {2}, "Inner"),
       MakeMember(kFunctionPointer, "function", 0, 0),
       MakeMember(kUnion, "either", 0, 0, {}, "Either"), MakeMember(kLongLong, "l", 0, 0),
       MakeMember(kChar, "last", 0, 0)});
  LayOutTypes(types, DeclaredEnumSize);

  const StructDef& outer = types.structs["Outer"];
  EXPECT_EQ(outer.size, static_cast<int>(sizeof(Outer)));
  EXPECT_EQ(outer.alignment, static_cast<int>(alignof(Outer)));
  EXPECT_EQ(types.unions["Either"].size, static_cast<int>(sizeof(Either)));
  EXPECT_EQ(types.typedefs["Inner3"].size, static_cast<int>(sizeof(Outer::inner)));
  const struct {
    std::size_t offset, size;
  } expected[] = {
      {offsetof(Outer, c), sizeof(Outer::c)},
      {offsetof(Outer, inner), sizeof(Outer::inner)},
      {offsetof(Outer, s), sizeof(Outer::s)},
      {offsetof(Outer, mode), sizeof(Outer::mode)},
      {offsetof(Outer, pointers), sizeof(Outer::pointers)},
      {offsetof(Outer, function), sizeof(Outer::function)},
      {offsetof(Outer, either), sizeof(Outer::either)},
      {offsetof(Outer, l), sizeof(Outer::l)},
      {offsetof(Outer, last), sizeof(Outer::last)},
  };
  ASSERT_EQ(outer.members.size(), std::size(expected));
  for (std::size_t i = 0; i < std::size(expected); ++i) {
    SCOPED_TRACE(outer.members[i].name);
    EXPECT_EQ(outer.members[i].offset, static_cast<int>(expected[i].offset));
    EXPECT_EQ(outer.members[i].size, static_cast<int>(expected[i].size));
  }
}

TEST(StructLayout, ObeysTheLargestAlignment) {
  TypeEnvironment types;
  types.settings.alignments.back() = 1;
  types.structs["packed"] =
      MakeStruct("packed", 0, {MakeMember(kChar, "c", 0, 0), MakeMember(kInt, "i", 0, 0)});
  LayOutTypes(types, RawTableEnumSize);
  EXPECT_EQ(types.structs["packed"].members[1].offset, 1);
  EXPECT_EQ(types.structs["packed"].size, 5);
}

TEST(StructLayout, LeavesOutWhatHasNoSize) {
  TypeEnvironment types;
  const auto one_member = [&](const std::string& name, const Declaration& member) {
    types.structs[name] = MakeStruct(name, 4, {member});
  };
  one_member("itself", MakeMember(kStruct, "m", 0, 0, {}, "itself"));
  one_member("hen", MakeMember(kStruct, "m", 0, 0, {}, "egg"));
  one_member("egg", MakeMember(kStruct, "m", 0, 0, {}, "hen"));
  one_member("missing", MakeMember(kStruct, "m", 0, 0, {}, "nowhere"));
  one_member("huge", MakeMember(kInt, "m", 0, 0, {100000, 100000}));
  one_member("pointer", MakeMember(kStruct | 1, "m", 0, 0, {}, "pointer"));
  // Deeper than a thread's stack would allow.
  for (int i = 0; i < 50000; ++i) {
    one_member("n" + std::to_string(i),
               i == 0 ? MakeMember(kChar, "m", 0, 0)
                      : MakeMember(kStruct, "m", 0, 0, {}, "n" + std::to_string(i - 1)));
  }
  // So many that following each to its end would take minutes.
  for (int i = 0; i < 50000; ++i) {
    types.typedefs["t" + std::to_string(i)] =
        MakeMember(i == 0 ? kInt : kTypedef, "", 0, 0, {}, "t" + std::to_string(i - 1));
  }
  LayOutTypes(types, RawTableEnumSize);
  EXPECT_EQ(types.typedefs["t50"].size, 4);
  EXPECT_EQ(types.typedefs["t49999"].size, -1);
  for (const char* name : {"itself", "hen", "egg", "missing", "huge"}) {
    EXPECT_EQ(types.FindStruct(name), nullptr) << name;
  }
  EXPECT_EQ(types.FindStruct("pointer")->size, 4);
  EXPECT_EQ(types.FindStruct("n49999")->size, 1);
}

}  // namespace
}  // namespace edb
