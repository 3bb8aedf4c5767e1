#include "MessageDatabase/type_environment.h"

#include <gtest/gtest.h>

#include "MessageDatabase/multi_database.h"
#include "MessageDatabase/sample_image.h"

namespace edb {
namespace {

using namespace type_word;

Declaration Names(std::uint32_t kind, const std::string& type_name) {
  return MakeMember(kind, "", 0, 4, {}, type_name);
}

EnumDef MakeEnum(std::vector<EnumItem> items) {
  EnumDef definition;
  definition.items = std::move(items);
  return definition;
}

TEST(TypeEnvironment, MergeReplacesWhatBothHave) {
  TypeEnvironment target, source;
  target.structs["A"] = MakeStruct("A", 1, {});
  target.structs["S"] = MakeStruct("S", 1, {});
  target.structs["kept"] = MakeStruct("kept", 1, {});
  target.typedefs["T"] = Names(kStruct, "A");
  target.enums.definitions["E1"] = MakeEnum({{"X", 1}});
  source.structs["B"] = MakeStruct("B", 2, {});
  source.structs["S"] = MakeStruct("S", 2, {});
  source.typedefs["T"] = Names(kStruct, "B");
  source.enums.definitions["E0"] = MakeEnum({{"X", 0}, {"@note", 5}});
  source.messages[1] = Names(kStruct, "B");

  target.Merge(source);
  EXPECT_EQ(target.FindStruct("A"), nullptr);
  EXPECT_EQ(target.FindStruct("T")->name, "B");
  EXPECT_EQ(target.FindStruct("S")->size, 2);
  EXPECT_NE(target.FindStruct("kept"), nullptr);
  EXPECT_EQ(target.FindMessage(1), nullptr);
  EXPECT_EQ(target.enums.enumerators, (NameTable<std::int32_t>{{"X", 0}}));
}

TEST(TypeEnvironment, KnowsWhatIsUndefined) {
  TypeEnvironment types;
  types.structs["in"] = MakeStruct("in", 4, {MakeMember(kEnum, "e", 0, 4, {}, "E")});
  types.structs["out"] = MakeStruct("out", 8,
                                    {MakeMember(kStruct | 1, "p", 0, 4, {}, "nowhere"),
                                     MakeMember(kStruct, "s", 4, 4, {}, "in")});
  EXPECT_EQ(types.FindUndefinedType(types.structs["out"]), "E");
  types.enums.definitions["E"];
  EXPECT_EQ(types.FindUndefinedType(types.structs["out"]), "");
}

TEST(TypeEnvironment, PlaceholdersAreNoMessages) {
  TypeEnvironment types;
  types.messages[1] = MakeMember(kInt, "", 0, -1);
  EXPECT_NE(types.FindMessage(1), nullptr);
  types.messages[1].alignment = -2;
  EXPECT_EQ(types.FindMessage(1), nullptr);
}

TEST(MultiDatabase, AlignsStructNamesOfTheTarget) {
  DatabaseImage target, source;
  target.Environment(0).typedefs["T"] = Names(kStruct, "SA");
  source.Environment(0).typedefs["T"] = Names(kTypedef, "T2");
  source.Environment(0).typedefs["T2"] = Names(kStruct, "SB");
  target.triple_texts = {
      {{"SA", "x", 5}, "y"}, {{"SA", "taken", 5}, "old"}, {{"SB", "taken", 5}, "new"}};
  target.pair_texts = {{{"SA", "k"}, "x"}, {{"SA", "other"}, "z"}};
  AlignStructNames(target, source);
  EXPECT_EQ(target.triple_texts,
            (TextTripleMap{
                {{"SB", "x", 5}, "y"}, {{"SA", "taken", 5}, "old"}, {{"SB", "taken", 5}, "new"}}));
  EXPECT_EQ(target.pair_texts, (TextPairMap{{{"SB", "k"}, "x"}, {{"SA", "other"}, "z"}}));
}

TEST(MultiDatabase, Descriptor) {
  DatabaseImage image;
  const auto expect = [&](std::uint32_t kind, int master, int core) {
    const MultiDatabaseDescriptor descriptor = ReadMultiDatabaseDescriptor(image);
    EXPECT_EQ(descriptor.kind, kind);
    EXPECT_EQ(descriptor.master_test, master);
    EXPECT_EQ(descriptor.core_test, core);
  };
  expect(0, 0xFF, 0xFF);
  auto& enums = image.Environment(0).enums.definitions;
  enums["dhl_multiple_db_type"] = MakeEnum({{"MULTI_DB_MASTER", 1}});
  expect(1, 0, 0xFF);
  enums["dhl_multiple_db_desc"] = MakeEnum({{"ANOTHER", 1}});
  expect(2, 0, 1);
}

}  // namespace
}  // namespace edb
