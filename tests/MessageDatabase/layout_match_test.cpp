#include "MessageDatabase/layout_match.h"

#include <gtest/gtest.h>

#include "MessageDatabase/sample_image.h"
#include "MessageDatabase/struct_layout.h"

namespace edb {
namespace {

using namespace type_word;

Declaration Of(std::uint32_t word, const char* name, std::vector<std::int32_t> dimensions = {},
               const char* type_name = "") {
  return MakeMember(word, name, 0, 0, std::move(dimensions), type_name);
}

TypeEnvironment Laid(std::vector<Declaration> members, std::vector<Declaration> pair) {
  TypeEnvironment types;
  types.structs["Record"] = MakeStruct("Record", 0, std::move(members));
  types.structs["Pair"] = MakeStruct("Pair", 0, std::move(pair));
  types.structs["Three"] =
      MakeStruct("Three", 0, {Of(kShort, "first"), Of(kShort, "second"), Of(kShort, "third")});
  types.structs["Start"] = MakeStruct("Start", 0, {Of(kChar, "band"), Of(kShort, "freq", {3})});
  types.unions["Word"] = MakeStruct("Word", 0, {Of(kInt, "number"), Of(kChar, "bytes", {4})});
  types.unions["Word"].kind = 1;
  types.enums.definitions["Level"].size = 4;
  types.enums.definitions["Flag"].size = 1;
  types.typedefs["Frequencies"] = Of(kShort | kUnsigned, "", {3});
  LayOutTypes(types, DeclaredEnumSize);
  return types;
}

TEST(LayoutMatch, OnlyAMemberElsewhereOrOfAnotherWidthTells) {
  const std::vector<Declaration> pair = {Of(kShort, "a"), Of(kShort, "b")};
  const Declaration band = Of(kChar | kUnsigned, "band"), freq = Of(kShort, "freq", {3}),
                    pairs = Of(kStruct, "pairs", {2}, "Pair"), last = Of(kInt, "last");
  const TypeEnvironment ours = Laid({band, freq, pairs, last}, pair);
  const struct {
    const char* what;
    std::vector<Declaration> members, pair;
    bool is_alike, is_alike_in_a_row;
  } cases[] = {
      {"the same", {band, freq, pairs, last}, pair, true, true},
      {"in another order", {freq, band, pairs, last}, pair, false, false},
      {"wider", {band, Of(kInt, "freq", {3}), pairs, last}, pair, false, false},
      {"narrower at the end", {band, freq, pairs, Of(kShort, "last")}, pair, false, false},
      {"more elements before others",
       {band, Of(kShort, "freq", {5}), pairs, last},
       pair,
       false,
       false},
      {"another order inside", {band, freq, pairs, last}, {pair[1], pair[0]}, false, false},
      {"without a member", {band, pairs, last}, pair, false, false},
      {"without the last member", {band, freq, pairs}, pair, true, false},
      {"with one more", {band, freq, pairs, last, Of(kInt, "more")}, pair, true, false},
      {"a narrower enum at the end",
       {band, freq, pairs, Of(kEnum, "last", {}, "Flag")},
       pair,
       true,
       false},
      {"bytes that go on", {band, freq, pairs, Of(kChar, "last", {8})}, pair, true, false},
      {"numbers for structs", {band, freq, Of(kInt, "pairs", {2}), last}, pair, true, true},
      {"other signs, a typedef, an enum",
       {Of(kChar, "band"), Of(kTypedef, "freq", {}, "Frequencies"), pairs,
        Of(kEnum, "last", {}, "Level")},
       pair,
       true,
       true},
      {"padding, a struct for an array, a union",
       {band, Of(kChar, "padding"), Of(kStruct, "freq", {}, "Three"), pairs,
        Of(kUnion, "last", {}, "Word")},
       pair,
       true,
       true},
      {"grouped members, bytes for a number",
       {Of(kStruct, "start", {}, "Start"), pairs, Of(kChar, "last", {4})},
       pair,
       true,
       true},
  };
  for (const auto& other : cases) {
    const TypeEnvironment theirs = Laid(other.members, other.pair);
    EXPECT_EQ(LaysOutAlike(ours, theirs, "Record", false), other.is_alike) << other.what;
    EXPECT_EQ(LaysOutAlike(ours, theirs, "Record", true), other.is_alike_in_a_row) << other.what;
  }
  EXPECT_TRUE(LaysOutAlike(ours, TypeEnvironment(), "Record", true)) << "it isn't there";
}

}  // namespace
}  // namespace edb
