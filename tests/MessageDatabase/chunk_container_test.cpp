/*
 * Takes a type database to bytes and back at three levels: record heaps made of pages, raw tables
 * made of such heaps, and the chunk file that packs the raw tables together with an extension
 * record. MakeSample supplies a database with two type environments to most of the tests, which
 * change it, write it and compare what is read again. Others compare literal bytes, or feed in
 * damaged ones and walk through whatever still opens. Both environments are stored as one set of
 * definitions with separate extents, which explains many of the expected results.
 */
#include "MessageDatabase/chunk_container.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <random>

#include "MessageDatabase/Edb/edb.h"
#include "MessageDatabase/byte_stream.h"
#include "MessageDatabase/compression.h"
#include "MessageDatabase/damage.h"
#include "MessageDatabase/extension_codec.h"
#include "MessageDatabase/raw_tables.h"
#include "MessageDatabase/record_heap.h"
#include "MessageDatabase/sample_image.h"
#include "MessageDatabase/struct_layout.h"

namespace edb {
namespace {

using namespace type_word;
using Database = std::unique_ptr<DatabaseHandle>;

// A type of every kind. Arrays have `extent` elements, and the last item of an enum that value.
void AddTypes(TypeEnvironment& types, std::int32_t extent) {
  // Sizes and offsets are given as 0 here and filled in by LayOutTypes at the end, when the types
  // that name one another are all present.
  types.structs["Inner"] = MakeStruct(
      "Inner", 0,
      {MakeMember(kChar, "c", 0, 0), MakeMember(kLongLong | kUnsigned, "l", 0, 0, {extent, 2})});
  types.structs["Inner"].dimensions = {3, 4};
  types.structs["Inner"].pointer_count = 2;
  types.structs["Inner"].members[1].description = "a description";
  // Holds an array of another struct, a pointer to its own type, two enums and a typedef that
  // leads to a union, so laying it out needs the other definitions as well.
  types.structs["Outer"] = MakeStruct(
      "Outer", 0,
      {MakeMember(kStruct, "inner", 0, 0, {extent}, "Inner"),
       MakeMember(kStruct | 1, "next", 0, 0, {}, "Outer"),
       MakeMember(kEnum, "kind", 0, 0, {}, "Kind"), MakeMember(kEnum, "id", 0, 0, {}, "msg_type"),
       MakeMember(kTypedef, "either", 0, 0, {}, "Either_t")});
  types.structs["Empty"] = MakeStruct("Empty", 0, {});
  types.unions["Either"] = MakeStruct(
      "Either", 0, {MakeMember(kShort, "s", 0, 0), MakeMember(kChar, "text", 0, 0, {extent})});
  types.unions["Either"].kind = 1;
  types.typedefs["Either_t"] = MakeMember(kUnion, "", 0, 0, {extent}, "Either");
  types.messages[7] = MakeMember(kStruct, "body", 0, 0, {}, "Outer");
  // The largest id that 32 bits can hold, on a message without a name.
  types.messages[0xFFFFFFFF] = MakeMember(kInt, "", 0, 0);
  EnumDef& kind = types.enums.definitions["Kind"];
  kind.items = {{"KIND_A", -1}, {"KIND_B", extent}};
  kind.declaration = MakeMember(kInt, "k", 0, 0, {extent});
  types.enums.definitions["msg_type"].items = {{"MSG_A", 7}};
  types.enums.definitions["@NOTE"].items = {};
  LayOutTypes(types, RawTableEnumSize);
}

Database MakeSample() {
  auto database = std::make_unique<DatabaseHandle>();
  database->form = DatabaseForm::kChunked;
  database->image = MakeSampleImage({7, 1});
  for (const int i : {0, 1}) {
    TypeEnvironment types;
    types.sap_type_name = "my_sap_type";
    // Gives 4 for environment 0 and 2 for environment 1, so the same types are laid out
    // differently in the two.
    types.settings.alignments[9] = 4 - i * 2;
    // The extents are 5 and 6; apart from them the definitions agree, as they must to be stored
    // together.
    AddTypes(types, 5 + i);
    database->image.Environment(i) = types;
  }
  for (auto& [id, trace] : database->image.traces) {
    trace.id = id;
    trace.fields[0].number = 8;
  }
  database->extension.emplace();
  // Negative keys and a text of 1500 characters test the widths of the numbers in the record.
  ExtensionValue& value = database->extension->tables[1][-5];
  value.map_a[-1] = "a";
  value.map_b["b"] = {"name", 1, {"x", "y"}, 2, 3, "text2", 4, "text3", 5};
  value.map_d[9] = std::string(1500, 'd');
  database->extension->attributes["A"]["k"] = "v";
  FinishLoading(*database);
  return database;
}

TEST(ChunkContainer, KeepsEverything) {
  const Database database = MakeSample();
  const auto bytes = WriteDatabase(*database);
  ASSERT_TRUE(bytes);
  // The file starts with its tag and the numbers 11 and 6, low byte first. 24 bytes of head and
  // three directory entries of 12 bytes put the first record at 60.
  EXPECT_EQ(bytes->substr(0, 16), std::string("CATD\x0B\0\0\0\6\0\0\0HEAD", 16));
  EXPECT_EQ(bytes->substr(60, 4), "DATA");
  const Database reopened = LDDBImp().ReadDatabase(*bytes);
  ASSERT_NE(reopened, nullptr);
  EXPECT_EQ(reopened->form, DatabaseForm::kChunked);
  EXPECT_TRUE(reopened->image.Environment(0) == database->image.Environment(0));
  EXPECT_TRUE(reopened->image == database->image);
  EXPECT_TRUE(reopened->extension == database->extension);
  // Writing what was read must give the same bytes again, which also catches losses that a
  // comparison of the objects would miss.
  EXPECT_EQ(WriteDatabase(*reopened), bytes);
}

// Tables that claim to shrink are taken as they are. An extension record is unpacked even where
// packing has not made it shorter, but only if it states its size.
TEST(ChunkContainer, KnowsWhatIsPacked) {
  const std::string tables = *WriteRawTables(MakeSample()->image);
  ExtensionRecord extension;
  std::string plain, packed;
  // Adds random characters until packing no longer makes the record shorter. The generator has its
  // default seed, so each run ends with the same record.
  for (std::minstd_rand random; plain.empty() || packed.size() < plain.size();) {
    extension.attributes["A"]["k"] += static_cast<char>(random());
    plain = EncodeExtension(extension);
    packed = CompressZlib(plain);
  }
  // With equal lengths, only the flag can tell the packed form from the plain one.
  ASSERT_EQ(packed.size(), plain.size());

  const auto size = [](const std::string& bytes) {
    return static_cast<std::uint32_t>(bytes.size());
  };
  // Runs the same file once with the packed record and once with the plain one, and both must give
  // the same extension.
  for (const auto& [flags, data] : {std::pair(/*zlib*/ 0x21, packed), {0x20, plain}}) {
    ByteWriter file;
    file.Tag("CATD");
    file(11, 6);
    file.Tag("HEAD");
    // The directory ends at 24 + 2 * 12 = 48, where the first record starts. Records take 20
    // bytes, so the second is at 68 and the data begins at 88.
    file(1, /*chunks*/ 2, /*type*/ 2, /*its record*/ 48, 20, /*type*/ 5, /*its record*/ 68, 20);
    file.Tag("DATA");
    file(/*LZMA*/ 0x41, /*its data*/ 88, size(tables), /*inflated*/ 0);
    file.Tag("DATA");
    file(flags, /*its data*/ 88 + size(tables), size(data), size(plain));
    file.Append(tables + data);
    const Database database = LDDBImp().ReadDatabase(file.bytes());
    ASSERT_NE(database, nullptr);
    EXPECT_NE(database->image.Environment(0).FindStruct("Outer"), nullptr);
    EXPECT_TRUE(database->extension == extension);
  }
}

TEST(ChunkContainer, OpensWithoutItsExtensionRecord) {
  std::string bytes = *WriteDatabase(*MakeSample());
  // The record now ends before its stated length. The types still have to be usable, but the
  // database remembers the loss and refuses to be written.
  bytes.pop_back();  // that of the record, which comes last
  const Database database = LDDBImp().ReadDatabase(bytes);
  ASSERT_NE(database, nullptr);
  EXPECT_NE(database->image.Environment(0).FindStruct("Outer"), nullptr);
  EXPECT_FALSE(WriteDatabase(*database)) << "the record would get lost";
}

TEST(ChunkContainer, PassesOverRecordsThatHoldNoData) {
  std::string bytes = *WriteDatabase(*MakeSample());
  // Entries of 12 bytes start at 24, and the second number of an entry is the place of its record.
  // Overwriting the tag there makes the record one that holds no data.
  const auto with_tag = [&](std::size_t chunk) {
    std::string changed = bytes;
    ByteReader directory(bytes);
    directory.Seek(24 + 12 * chunk + 4);
    return changed.replace(directory.Number<std::uint32_t>(), 4, "INFO");
  };
  const Database database = LDDBImp().ReadDatabase(with_tag(0));
  ASSERT_NE(database, nullptr);
  // The first chunk carries the item groups, which the database can do without; the second carries
  // the types, and without them nothing is opened.
  EXPECT_TRUE(database->image.item_groups.empty());
  EXPECT_EQ(LDDBImp().ReadDatabase(with_tag(1)), nullptr) << "there must be types";
}

// They state another version of the tables, and give up a list that no page holds.
TEST(ChunkContainer, OpensThoseOfOtherWriters) {
  DatabaseImage image;
  image.Environment(0).enums.definitions["E"].items = {{"X", 5}};
  std::string tables = *WriteRawTables(image, 3);
  // Byte 4, right behind the tag, is the version that the tables state; the reader goes by the
  // version passed to it.
  tables[4] = 1;
  ByteReader directory(tables);
  // Leads to the first heap of section 2, the enums: 268 bytes of head, 136 per section, and 8
  // before a section's first entry.
  directory.Seek(268 + 136 * 2 + 8);
  // The handle behind count and name.
  tables.replace(directory.Number<std::uint32_t>() + 2 * kHeapPageSize + 32 + 12, 2, "\xFF\xFF");
  DatabaseImage read;
  ASSERT_TRUE(ReadRawTables(tables, 3, &read));
  const EnumDef* const found = read.Environment(0).FindEnum("E");
  ASSERT_NE(found, nullptr);
  // A list that can't be reached costs only the items, and the enum itself stays.
  EXPECT_TRUE(found->items.empty());
}

TEST(ChunkContainer, HasItsOwnRulesForEnums) {
  const Database database = LDDBImp().ReadDatabase(*WriteDatabase(*MakeSample()));
  EnumDef* const kind = EdbFindKindEnum(database.get(), 0, 4, "Kind");
  // With two bytes, 0xFFFF is read as -1, the value of KIND_A. Once the word says unsigned it
  // means 65535, and no item has that.
  kind->size = 2;
  ASSERT_NE(kind->NameOf(0xFFFF), nullptr);
  EXPECT_EQ(kind->NameOf(0xFFFF)->name, "KIND_A");
  kind->declaration.word |= kUnsigned;
  EXPECT_EQ(kind->NameOf(0xFFFF), nullptr);
  // Asking for -2 has to meet an item stated as 0xFFFE, the same 16 bits, with and without the
  // table.
  kind->items = {{"KIND_C", 0xFFFE}};
  for (const bool has_table : {false, true}) {
    if (has_table) kind->BuildReverseTable();
    ASSERT_NE(kind->NameOf(-2), nullptr) << "read with its sign";
    EXPECT_EQ(kind->NameOf(-2)->name, "KIND_C");
  }

  EXPECT_EQ(EdbRemoveEnumDef(database.get(), 0, "absent"), 0);
  EXPECT_EQ(EdbFirstEnumDef(database.get(), 0, kEdbPlainEnums), nullptr);
  // The form of the database decides the answers: removing an absent enum gives 0 for a chunked
  // one and -1 for a plain one, and only the plain one returns an iterator here.
  database->form = DatabaseForm::kPlain;
  EXPECT_EQ(EdbRemoveEnumDef(database.get(), 0, "absent"), -1);
  EnumDefIterator* const first = EdbFirstEnumDef(database.get(), 0, kEdbPlainEnums);
  EXPECT_NE(first, nullptr);
  // The caller owns the iterator and has to free it.
  EdbFreeEnumDefIterator(first);
}

TEST(RawTables, EnvironmentsShareTheirDefinitions) {
  const Database database = MakeSample();
  TypeEnvironment& main = database->image.Environment(0);
  TypeEnvironment& other = database->image.Environment(1);
  const StructDef added = MakeStruct("S", 4, {MakeMember(kInt, "i", 0, 4)});
  // The changes are spread over both environments on purpose. Whatever is added, erased or
  // replaced in one of them must show up in both after reopening: "Added", "Outer" and "Inner"
  // remain, which makes three structs.
  other.structs["Added"] = added;
  main.structs.erase("Empty");
  other.typedefs.erase("Either_t");
  main.structs.erase("Outer");
  main.structs["Outer"] = added;
  main.messages.clear();
  DatabaseHandle source;  // lays its structs out in another way
  source.image.Environment(0).structs["Inner"] =
      MakeStruct("Inner", 5, {MakeMember(kChar, "c", 0, 1), MakeMember(kInt, "merged", 1, 4)});
  // The merge brings in an "Inner" whose int lies at offset 1. After reopening it is at 4, since
  // the layout comes from the types and not from the source.
  EXPECT_EQ(EdbCopyTypeEnvironment(database.get(), &source, 0), 0);
  DatabaseImage reopened;
  ASSERT_TRUE(ReadRawTables(*WriteRawTables(database->image), kRawTableVersion, &reopened));
  for (const int i : {0, 1}) {
    const TypeEnvironment& types = reopened.Environment(i);
    EXPECT_EQ(types.structs.size(), 3u);
    EXPECT_NE(types.FindStruct("Added"), nullptr);
    EXPECT_NE(types.FindStruct("Outer")->FindMember("i"), nullptr);
    EXPECT_EQ(types.FindStruct("Inner")->FindMember("merged")->offset, 4);
    EXPECT_TRUE(types.typedefs.empty());
    EXPECT_TRUE(types.messages.empty());
  }
}

TEST(RawTables, MergesReplaceOnlyWhatHasTheSameName) {
  const Database database = MakeSample();
  const Database source = MakeSample();
  source->image.Environment(0).typedefs["Either_t"].type_name = "Other";
  // A merge adds and replaces but removes nothing, so a union absent from the source stays in the
  // target.
  source->image.Environment(0).unions.clear();
  // Values of enum items are kept per environment, so 9 appears in environment 1 while environment
  // 0 keeps 5.
  source->image.Environment(1).enums.definitions["Kind"].items[1].value = 9;
  // The pointer count belongs to the shared part of a definition. A change that comes with
  // environment 1 alone must not appear in environment 0.
  source->image.Environment(1).structs["Empty"].pointer_count = 7;
  for (const int i : {0, 1}) EXPECT_EQ(EdbCopyTypeEnvironment(database.get(), source.get(), i), 0);
  EXPECT_NE(database->image.Environment(0).FindUnion("Either"), nullptr) << "once a typedef's";
  const auto bytes = WriteRawTables(database->image);
  DatabaseImage reopened;
  ASSERT_TRUE(bytes && ReadRawTables(*bytes, kRawTableVersion, &reopened));
  EXPECT_EQ(reopened.Environment(0).FindEnum("Kind")->items[1].value, 5);
  EXPECT_EQ(reopened.Environment(1).FindEnum("Kind")->items[1].value, 9);
  EXPECT_EQ(reopened.Environment(0).FindStruct("Empty")->pointer_count, 0) << "it is shared";
}

// Its environments share them, too: environment 1 has its own extents, and what goes from one of
// them goes from both.
TEST(RawTables, MergedTypesAreLikeThoseThatWereRead) {
  const Database database = MakeSample();
  const Database source = MakeSample();
  for (const int i : {0, 1}) {
    TypeEnvironment& types = source->image.Environment(i);
    types.enums.definitions["NewKind"].items = {{"NEW", i}};
    const Declaration kind = MakeMember(kEnum, "kind", 0, 0, {}, "NewKind");
    for (const char* name : {"New", "Removed", "Replaced"}) {
      // The text has 7 characters in environment 0 and 8 in environment 1, which is compared at
      // the end.
      types.structs[name] = MakeStruct(name, 0, {kind, MakeMember(kChar, "text", 0, 0, {7 + i})});
    }
  }
  // Names only environment 0, yet the new types must arrive in both.
  EXPECT_EQ(EdbCopyTypeEnvironment(database.get(), source.get(), 0), 0);
  // Environment 1 keeps its own layout: l is [6][2] there, so l[5][1] is element 5 * 2 + 1 = 11,
  // or 88 bytes in. With an alignment of 2, l starts at 2 behind the char, which makes 90.
  EXPECT_EQ(EdbGetMemberOffset(database.get(), "Inner", "l[5][1]", 1, kStructKind), 90);
  // Removal goes by the name: this definition has no members, unlike the stored one.
  const StructDef removed = MakeStruct("Removed", 0, {});
  const StructDef replaced = MakeStruct("Replaced", 4, {MakeMember(kInt, "i", 0, 4)});
  for (const StructDef* definition : {&removed, &replaced}) {
    EXPECT_EQ(EdbRemoveStructDef(database.get(), 0, kStructKind, definition), 0);
  }
  // Added once, after being removed once, and still found in both environments.
  EXPECT_EQ(EdbAddStructDef(database.get(), 0, kStructKind, &replaced), 0);

  const auto bytes = WriteRawTables(database->image);
  DatabaseImage reopened;
  ASSERT_TRUE(bytes && ReadRawTables(*bytes, kRawTableVersion, &reopened));
  for (const int i : {0, 1}) {
    const TypeEnvironment& types = reopened.Environment(i);
    EXPECT_EQ(types.FindStruct("New")->FindMember("text")->size, 7 + i);
    EXPECT_EQ(types.FindStruct("Removed"), nullptr);
    EXPECT_NE(types.FindStruct("Replaced")->FindMember("i"), nullptr);
  }
}

TEST(RawTables, RefuseWhatWouldComeBackChanged) {
  // Current raw tables don't state sizes and offsets; the reader works them out again. The writer
  // therefore has to refuse a type whose layout would come out differently, and also whatever has
  // no place in the tables or differs between the environments where they share it.
  const struct {
    const char* what;
    std::function<void(TypeEnvironment&)> change;
  } cases[] = {
      {"enum of one byte", [](auto& types) { types.enums.definitions["Kind"].size = 1; }},
      {"packed struct", [](auto& types) { types.structs["Outer"].members[1].offset -= 1; }},
      {"size of a struct", [](auto& types) { types.structs["Outer"].size += 4; }},
      {"flag of an enum", [](auto& types) { types.enums.definitions["Kind"].flag = 1; }},
      {"enciphered names",
       [](auto& types) {
         types.messages[7].protected_texts = {"", "", ""};
       }},
      {"text longer than a page",
       [](auto& types) { types.messages[7].description.assign(131032, 'x'); }},
      {"another member in one environment",
       [](auto& types) { types.structs["Inner"].members[0].name = "d"; }},
  };
  for (const auto& c : cases) {
    // Each row starts from a new sample, so a refusal can come only from the change of that row.
    const Database database = MakeSample();
    c.change(database->image.Environment(1));
    EXPECT_FALSE(WriteRawTables(database->image)) << c.what;
  }
  // What nobody has stated or could find is no loss.
  const Database database = MakeSample();
  TypeEnvironment& types = database->image.Environment(0);
  // Its size is 0 although it has a member, which counts as not stated and not as a contradiction.
  types.structs["New"] = MakeStruct("New", 0, {MakeMember(kChar, "c", 0, 0)});
  // A typedef that leads back to itself has no size to be found, and following it must come to an
  // end.
  types.typedefs["Self"] = MakeMember(kTypedef, "", 0, 0, {}, "Self");
  types.messages[1].size = -1;
  types.messages[1].alignment = -2;
  // With its closing zero this text takes 131031 bytes, the largest record that a heap page holds.
  types.messages[8].description.assign(131030, 'x');
  EXPECT_TRUE(WriteRawTables(database->image));
}

TEST(ChunkContainer, SurvivesDamage) {
  const Database database = MakeSample();
  int opened = 0;
  // Damaged bytes may be refused, which gives null, but whatever opens must stand being walked
  // through completely.
  const auto walk = [&](DatabaseHandle* damaged) {
    if (damaged == nullptr) return;
    ++opened;
    Walk(*damaged);
  };
  const Database small = LDDBImp().CreateDatabase();  // its chunks inflate fast
  small->extension = database->extension;
  ForEachDamage(*WriteDatabase(*small),
                [&](const std::string& bytes) { walk(LDDBImp().ReadDatabase(bytes).get()); });
  // The two versions have different record layouts, so both readers need to be tried.
  for (const int version : {1, kRawTableVersion}) {
    ForEachDamage(*WriteRawTables(database->image, version), [&](const std::string& bytes) {
      DatabaseHandle damaged;
      damaged.form = DatabaseForm::kChunked;
      // Reads the raw tables directly instead of through a chunk file, where damage would mostly
      // hit the packed data before it got to them.
      if (!ReadRawTables(bytes, version, &damaged.image)) return;
      FinishLoading(damaged);
      walk(&damaged);
    });
  }
  // Guards the test itself: if nearly everything were refused, the walk would prove little.
  EXPECT_GT(opened, 500);
}

TEST(RawTables, OldOnesStateTheirLayout) {
  const Database database = MakeSample();
  TypeEnvironment& types = database->image.Environment(1);
  // These changes of layout are refused in the current version. Version 1 has fields for offsets
  // and sizes, so they must come back as they were.
  types.structs["Outer"].members[1].offset -= 1;
  types.enums.definitions["Kind"].size = 1;
  types.enums.enumerators["ANOTHER"] = 5;
  const auto bytes = WriteRawTables(database->image, 1);
  ASSERT_TRUE(bytes);
  DatabaseHandle reopened;
  ASSERT_TRUE(ReadRawTables(*bytes, 1, &reopened.image));
  for (const int i : {0, 1}) {
    const TypeEnvironment& stored = database->image.Environment(i);
    TypeEnvironment& read = reopened.image.Environment(i);
    // The raw tables don't carry the settings and the type name, so these are copied over before
    // the comparison.
    read.settings = stored.settings;
    read.sap_type_name = stored.sap_type_name;
    EXPECT_TRUE(read == stored) << i;
  }
}

// Writer and reader share their lists of fields, so only literal bytes show a wrong one.
TEST(RawTables, MatchOtherWriters) {
  // Stored is given numbers of the width that they have in the record, so the casts decide how
  // many bytes are expected.
  constexpr auto u8 = [](int value) { return static_cast<std::uint8_t>(value); };
  constexpr auto u16 = [](int value) { return static_cast<std::uint16_t>(value); };
  // The first data page is the heap's third.
  const auto at = [&](int slot) { return Stored(u16(2), u16(slot), 0); };
  // The handle of a text that is absent: page 0xFFFF stands for no record.
  const std::string none = Stored(u16(0xFFFF), u16(0), 0);

  DatabaseImage image;
  for (const int i : {0, 1}) {
    TypeEnvironment& types = image.Environment(i);
    // The extents 3 and 4 are the one difference between the environments. In version 6 they lie
    // side by side in a heap of their own, as Stored(3, 4).
    types.structs["S"] = MakeStruct("S", 0, {MakeMember(kInt, "m", 0, 0, {3 + i}, "t")});
    types.structs["S"].pointer_count = 1;
    types.structs["S"].dimensions = {9};
    types.enums.definitions["E"].items = {{"X", 5}};
    types.enums.definitions["E"].declaration = MakeMember(kInt, "", 0, 0);
    types.typedefs["T"] = types.messages[7] = MakeMember(kStruct, "", 0, 0, {}, "S");
    LayOutTypes(types, RawTableEnumSize);
  }
  TraceDef& trace = image.traces[11];
  trace.id = 11;
  trace.attribute = 12;
  trace.name = "trace";
  trace.format = {"%", "hidden"};
  trace.value = 13;
  trace.fields = {{{1, 2, 3, 4}, 14, 6, "E"}};

  struct Row {
    int section, heap;
    std::string record;  // the heap's first
  };
  const auto expect = [&](int version, const std::vector<Row>& rows) {
    const auto bytes = WriteRawTables(image, version);
    ASSERT_TRUE(bytes);
    // The directory takes 268 + 64 * 136 = 8972 bytes, and the first heap follows directly.
    std::uint32_t end = 8972;
    // The 64 sections have 16 heaps each, listed as offset and length. Every heap must begin where
    // the one before it ended; empty ones have the length 0 and take no room.
    for (int block = 0; block < 64 * 16; ++block) {
      ByteReader directory(*bytes);
      directory.Seek(268 + 136 * (block / 16) + 8 + 8 * (block % 16));
      ASSERT_EQ(directory.Number<std::uint32_t>(), end) << "block " << block;
      end += directory.Number<std::uint32_t>();
    }
    EXPECT_EQ(end, bytes->size());
    for (const Row& row : rows) {
      ByteReader block(*bytes);
      block.Seek(268 + 136 * row.section + 8 + 8 * row.heap);
      const auto offset = block.Number<std::uint32_t>();
      // Passes over the heap's first two pages and the 32 bytes at the head of its first data
      // page, where the first record lies.
      block.Seek(offset + 2 * kHeapPageSize + 32);
      EXPECT_EQ(block.Take(row.record.size()), row.record)
          << "version " << version << ", heap " << row.heap << " of section " << row.section;
    }
  };
  // The current version states no sizes or offsets in these records.
  expect(6, {{0, 0, Stored(u8(0), u8(1), u16(0), 1, 1) + at(2) + at(2) + at(3) + Stored(0)},
             {0, 1,
              Stored(u8(0), u8(1), u8(1), u8(0), 0x80010) + at(0) + at(1) + none + at(0) + at(1) +
                  Stored(0)},
             {0, 5, std::string("t\0m\0S", 5)},
             {0, 6, Stored(3, 4)},
             {2, 0, Stored(1) + at(0) + at(0) + at(0) + Stored(0)},
             {2, 1, at(1) + Stored(5)},
             {4, 0, at(0) + at(0)},
             {5, 0, Stored(7) + at(0)},
             {12, 0,
              Stored(11, 12) + at(0) + at(1) + Stored(13, 1) + at(0) +
                  Stored(u8(1), u8(0), u16(0)) + at(3) + at(4) + Stored(0)},
             {12, 1, Stored(u8(1), u8(2), u8(3), u8(4), 6, 14) + at(2)}});
  // The older version states the layout: 12 is the size of three ints of 4 bytes, and the 4 that
  // follows is their alignment.
  expect(1, {{0, 0,
              Stored(1) + at(1) + at(2) + Stored(12, u8(1), u8(0), u8(4), u8(0), 1) + at(2) +
                  Stored(0)},
             {0, 1,
              Stored(0x80010) + at(0) + at(1) + none + Stored(1) + at(0) +
                  Stored(12, 0, u8(4), u8(0), u16(0), 0)},
             {2, 0, at(0) + Stored(1) + at(0) + Stored(u8(4), u8(0), u16(0)) + at(0) + Stored(0)}});
}

TEST(RawTables, EmptyOnesAreADirectory) {
  const std::string bytes = *WriteRawTables(DatabaseImage());
  // Nothing but the directory is left: 268 + 64 * 136 bytes.
  EXPECT_EQ(bytes.size(), 8972u);
  // The numbers are the version 2, the 64 sections, and 268 and 404 as the places of the first two
  // of them, 136 bytes apart.
  EXPECT_EQ(bytes.substr(0, 20), std::string("LTED\2\0\0\0\x40\0\0\0\x0C\1\0\0\x94\1\0\0", 20));
  // An empty heap still states an offset, 0x230C or 8972, which is the end of the file, with a
  // length of 0.
  EXPECT_EQ(bytes.substr(268, 16), std::string("HEAD\x10\0\0\0\x0C\x23\0\0\0\0\0\0", 16));
}

TEST(RecordHeap, LaysRecordsOutInPages) {
  HeapWriter writer;
  // One byte more than a page can take; a record is never split over two pages.
  EXPECT_FALSE(writer.Add(std::string(131032, 'x')));
  const auto first = writer.Add("first"), large = writer.Add(std::string(131031, 'x'));
  // A record that begins with these two bytes is a reference to another one, here to slot 0 of
  // page 2, which is "first".
  const auto moved = writer.Add(std::string("\xFE\xFF\2\0\0\0", 6));
  ASSERT_TRUE(first && large && moved);
  std::string bytes = std::move(writer).Finish();
  // Two pages come before the data, and the large record fills one alone, so the three records
  // take three more.
  EXPECT_EQ(bytes.size(), 5 * kHeapPageSize);
  EXPECT_EQ(bytes.substr(2 * kHeapPageSize + 32, 5), "first");
  // The list of slots grows from the end of the page: this one says that the record starts at 32
  // and has 5 bytes.
  EXPECT_EQ(bytes.substr(3 * kHeapPageSize - 8, 8), std::string("\x20\0\0\0\5\0\0\0", 8));

  bytes[kHeapPageSize + 8] = 1;  // a directory that goes on with itself
  bytes[kHeapPageSize + 9] = bytes[kHeapPageSize + 10] = bytes[kHeapPageSize + 11] = 0;
  HeapReader reader(bytes);
  EXPECT_EQ(reader.Take(*first), "first");
  EXPECT_EQ(reader.Take(*moved), "first");
  // Page 2 has a single slot, and the heap ends before page 9; both handles must give nothing.
  EXPECT_FALSE(reader.Take({2, 1}));
  EXPECT_FALSE(reader.Take({9, 0}));
  int count = 0;
  reader.ForEach([&](std::string_view) { ++count; });
  // The reference is passed over, since its target is visited anyway and would be counted twice.
  EXPECT_EQ(count, 2);
}

TEST(ExtensionCodec, MatchesKnownBytes) {
  ExtensionRecord record;
  // Behind the version 2 comes the length 0x18, or 24, which counts the bytes after it: 4 for the
  // next number and 20 zeros.
  const std::string empty = std::string("\2\0\x18\0\0\0\2\0\0\0", 10) + std::string(20, '\0');
  EXPECT_EQ(EncodeExtension(record), empty);
  // The stated length lets a reader pass over bytes that it doesn't know.
  EXPECT_TRUE(DecodeExtension(empty + "newer") == record);

  record.attributes["A"]["k"] = "v";
  // Texts are stored with their closing zero, which the length includes: "A" has the length 2.
  const std::string attributes("\1\0\0\0\2\0\0\0A\0\1\0\0\0\2\0\0\0k\0\2\0\0\0v\0", 26);
  EXPECT_TRUE(EncodeExtension(record).ends_with(attributes));
  EXPECT_TRUE(DecodeExtension(EncodeExtension(record)) == record);
  // The first version had neither a length nor attributes.
  const std::string old = std::string("\1\0\2\0\0\0", 6) + std::string(16, '\0');
  EXPECT_TRUE(DecodeExtension(old) == ExtensionRecord());
}

}  // namespace
}  // namespace edb
