#include "MessageDatabase/member_path.h"

#include <gtest/gtest.h>

#include "MessageDatabase/sample_image.h"

namespace edb {
namespace {

using namespace type_word;

// struct T { char c; int d; };
// union U { struct T t; short s; };
// struct S { int a; short b[3][4]; struct T t[2]; U_t u; struct T *p; T_alias n; char open[0]; };
TypeEnvironment MakeTypes() {
  TypeEnvironment types;
  types.structs["T"] =
      MakeStruct("T", 8, {MakeMember(kChar, "c", 0, 1), MakeMember(kInt, "d", 4, 4)});
  types.unions["U"] =
      MakeStruct("U", 8, {MakeMember(kStruct, "t", 0, 8, {}, "T"), MakeMember(kShort, "s", 0, 2)});
  types.typedefs["U_t"] = MakeMember(kUnion, "", 0, 8, {}, "U");
  types.typedefs["T_t"] = MakeMember(kStruct, "", 0, 8, {}, "T");
  types.typedefs["T_alias"] = MakeMember(kTypedef, "", 0, 8, {}, "T_t");
  types.typedefs["T_pointer"] = MakeMember(kTypedef | 1, "", 0, 4, {}, "T_t");
  types.typedefs["round"] = MakeMember(kTypedef, "", 0, 8, {}, "about");
  types.typedefs["about"] = MakeMember(kTypedef, "", 0, 8, {}, "round");
  types.structs["S"] = MakeStruct(
      "S", 76,
      {MakeMember(kInt, "a", 0, 4), MakeMember(kShort, "b", 4, 24, {3, 4}),
       MakeMember(kStruct, "t", 28, 16, {2}, "T"), MakeMember(kTypedef, "u", 44, 8, {}, "U_t"),
       MakeMember(kStruct | 1, "p", 52, 4, {}, "T"),
       MakeMember(kTypedef, "n", 56, 8, {}, "T_alias"),
       MakeMember(kTypedef, "q", 64, 4, {}, "T_pointer"),
       MakeMember(kTypedef, "r", 68, 8, {}, "round"), MakeMember(kStruct, "small", 68, 4, {}, "T"),
       MakeMember(kChar, "open", 76, 0, {0})});
  types.structs["S"].IndexMembers();
  return types;
}

TEST(MemberPath, FindsOffsetsAndTypes) {
  const TypeEnvironment types = MakeTypes();
  constexpr int kNone = -1;
  const struct {
    const char* type;
    const char* path;
    int offset;
    int size = 0;  // of what the path names
    std::vector<std::int32_t> dimensions = {};
    int kind = kStructKind;
  } cases[] = {
      {"S", "a", 0, 4},
      {"S", "b", 4, 24, {3, 4}},
      {"S", "b[1]", 12, 8, {4}},
      {"S", "b[1][2]", 16, 2},
      {"S", " b [ 01 ]\t[2]\n", 16, 2},
      {"S", "b[1][2]\x80 whatever", 16, 2},
      {"S", "t[1].d", 40, 4},
      {"S", "u.t.d", 48, 4},
      {"S", "n.d", 60, 4},
      {"S", "open", 76, 0, {0}},
      {"T_alias", "d", 4, 4},
      {"U", "t.d", 4, 4, {}, kUnionKind},
      {"U_t", "s", 0, 2, {}, kUnionKind},

      {"S", "", kNone},
      {"S", ".a", kNone},
      {"S", "a.", kNone},
      {"S", "t[0]..d", kNone},
      {"S", "absent", kNone},
      {"S", "b[3][0]", kNone},
      {"S", "b[1][2][0]", kNone},
      {"S", "b[4294967297]", kNone},
      {"S", "b[-1]", kNone},
      {"S", "b[]", kNone},
      {"S", "b[a]", kNone},
      {"S", "b[0x1]", kNone},
      {"S", "b[1", kNone},
      {"S", "b[1]x", kNone},
      {"S", "b a", kNone},
      {"S", "[1]", kNone},
      {"S", "a.x", kNone},      // not a struct
      {"S", "t.d", kNone},      // an array on the way lacks its index
      {"S", "p.d", kNone},      // through a pointer
      {"S", "q.d", kNone},      // through a typedef's pointer
      {"S", "r.d", kNone},      // a typedef that never ends
      {"S", "small.d", kNone},  // larger than the member that holds it
      {"round", "d", kNone},
      {"U", "s", kNone},  // not among the structs
      {"S", "a", kNone, 0, {}, 3},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.type) + "." + c.path);
    EXPECT_EQ(MemberOffset(types, c.type, c.path, c.kind), c.offset);
    Declaration type;
    EXPECT_EQ(MemberType(types, c.type, c.path, c.kind, &type), c.offset != kNone);
    EXPECT_EQ(type.size, c.size);
    EXPECT_EQ(type.dimensions, c.dimensions);
    EXPECT_EQ(type.DimensionCount(), static_cast<int>(c.dimensions.size()));
  }
}

TEST(MemberPath, PlainNamesNeedNoIndices) {
  const TypeEnvironment types = MakeTypes();
  EXPECT_EQ(FindMemberByPath(types, "t.d", "S", kStructKind),
            types.FindStruct("T")->FindMember("d"));
  EXPECT_EQ(FindMemberByPath(types, "p.d", "S", kStructKind), nullptr);
  EXPECT_EQ(FindMemberByPath(types, "t[0].d", "S", kStructKind), nullptr);
}

}  // namespace
}  // namespace edb
