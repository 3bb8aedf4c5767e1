#include "MessageDatabase/plain_container.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>

#include "MessageDatabase/compression.h"
#include "MessageDatabase/damage.h"
#include "MessageDatabase/image_codec.h"
#include "MessageDatabase/l1_trace_properties.h"
#include "MessageDatabase/rc4.h"
#include "MessageDatabase/sample_image.h"
#include "support/foreign_container.h"

namespace edb {
namespace {

std::string Bytes(std::initializer_list<int> bytes) { return {bytes.begin(), bytes.end()}; }

TEST(PlainContainer, KeepsEveryField) {
  for (const FormatVersion version : {FormatVersion{5, 0}, FormatVersion{7, 1}}) {
    const DatabaseImage image = MakeSampleImage(version);
    const auto stored = WritePlainImage(image);
    ASSERT_TRUE(stored);
    const auto reopened = ReadPlainImage(*stored);
    ASSERT_TRUE(reopened);
    EXPECT_TRUE(*reopened == image) << version.major;
    EXPECT_EQ(WritePlainImage(*reopened), stored);
  }
}

TEST(PlainContainer, RefusesWhatTheVersionCantSay) {
  DatabaseImage image = MakeSampleImage({7, 1});
  image.version = {5, 0};
  EXPECT_FALSE(WritePlainImage(image));
  DatabaseImage with_extra_enum;
  with_extra_enum.extra_enums.definitions["E"].items = {{"ITEM", 1}};
  EXPECT_FALSE(WritePlainImage(with_extra_enum));
}

TEST(PlainContainer, AcceptsKnownVersionsOnly) {
  std::string stored = *WritePlainImage(DatabaseImage());
  const struct {
    int major, minor;
    bool accepted;
  } cases[] = {{5, 0, true}, {5, 9, true}, {7, 2, false}, {8, 0, false}};
  for (const auto& c : cases) {
    stored[4] = static_cast<char>(c.major);
    stored[8] = static_cast<char>(c.minor);
    EXPECT_EQ(ReadPlainImage(stored).has_value(), c.accepted) << c.major << '.' << c.minor;
  }
}

// Versions below 5 hold the body as it is; each knew fewer fields than the next.
TEST(PlainContainer, ReadsOldVersions) {
  const DatabaseImage image = MakeSampleImage({5, 0});
  for (const FormatVersion version : {FormatVersion{2, 0}, {3, 0}, {3, 1}, {4, 0}}) {
    ByteWriter header;
    header(version.major, version.minor);
    const auto reopened = ReadPlainImage("CATD" + header.bytes() + *EncodeImage(image, version));
    ASSERT_TRUE(reopened) << version.major;
    EXPECT_EQ(reopened->Environment(1).messages.size(), image.Environment(1).messages.size());
    EXPECT_EQ(reopened->traces.at(5).format, image.traces.at(5).format);
    EXPECT_EQ(reopened->lids.empty(), version.major < 3);
    EXPECT_EQ(reopened->catalog.compact_ids.empty(), version.major < 4);
  }
}

TEST(PlainContainer, OpensWithItsMakersKey) {
  const std::string key = std::string(200, 'k') + std::string(56, 'y');
  const std::string file = ForeignContainer(MakeSampleImage({5, 0}), key);
  EXPECT_FALSE(ReadPlainImage(file));
  EXPECT_FALSE(SetPayloadKey("too short"));
  EXPECT_TRUE(SetPayloadKey(key));
  EXPECT_TRUE(ReadPlainImage(file));
  EXPECT_TRUE(ReadPlainImage(*WritePlainImage(DatabaseImage()))) << "our own still open";
  EXPECT_TRUE(SetPayloadKey(""));
  EXPECT_FALSE(ReadPlainImage(file));
}

TEST(PlainContainer, SurvivesDamage) {
  int opened = 0;
  const auto open = [&](std::optional<DatabaseImage> image) {
    if (!image) return;
    ++opened;
    DatabaseHandle database;
    database.image = std::move(*image);
    FinishLoading(database);
    Walk(database);
  };
  for (const FormatVersion version : {FormatVersion{5, 0}, FormatVersion{7, 1}}) {
    const DatabaseImage image = MakeSampleImage(version);
    ForEachDamage(*WritePlainImage(image),
                  [&](const std::string& bytes) { open(ReadPlainImage(bytes)); });
    ForEachDamage(*EncodeImage(image, version),
                  [&](const std::string& body) { open(DecodeImage(body, version)); });
  }
  EXPECT_GT(opened, 300);  // most flipped bits only change a value
}

// Writer and reader share their lists of fields, so only literal bytes show a wrong one. Nearly all
// numbers differ, and each has the width that it has in a file.
TEST(ImageCodec, MatchesOtherWriters) {
  using std::operator""s;
  constexpr auto u8 = [](int value) { return static_cast<std::uint8_t>(value); };
  constexpr auto u16 = [](int value) { return static_cast<std::uint16_t>(value); };
  const auto section = [&](const std::string& body) {
    return "LLEN" + Stored(static_cast<int>(body.size())) + body;
  };

  DatabaseImage image;
  Declaration declaration = MakeMember(type_word::kInt, "name", 3, 2, {4}, "type");
  declaration.alignment = 5;
  declaration.description = "description";
  const std::string type = Stored(2, u8(5), 3, 0x80010, 0, "type"s, "name"s, "description"s, 1, 4);
  TypeEnvironment& types = image.Environment(0);
  types.settings = {
      {1, 2, 3, 4, 5, 6, 7, 8, 9}, {11, 12, 13, 14, 15, 16, 17, 18, 19, 20}, 21, 22, 23};
  types.module_type_name = "module";
  types.sap_type_name = "sap";
  types.msg_type_name = "message";
  StructDef& definition = types.structs["S"] = MakeStruct("S", 31, {declaration});
  definition.kind = 1;
  definition.alignment = 32;
  definition.pointer_count = 33;
  definition.dimensions = {34};
  EnumDef& kind = types.enums.definitions["E"];
  kind.size = 41;
  kind.flag = 42;
  kind.declaration = declaration;
  kind.items = {{"X", 43}};
  types.enums.enumerators["Y"] = 44;
  types.typedefs["T"] = types.messages[45] = declaration;
  image.Environment(1) = types;
  std::string expected = Stored(0);  // no keys
  for (const int environment : {0, 1}) {
    expected += Stored(1, 2, 3, 4, 5, 6, 7, 8, 9, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21) +
                Stored(u16(22), 23, "module"s, "sap"s, "message"s, environment) +
                Stored(1, "S"s, 31, u8(32), 1, u8(33), "S"s, 1, 34, 1) + type + Stored(0) +
                Stored(1, "Y"s, 44, 1, "E"s, u8(41), u8(42)) + type + Stored(1, "X"s, 43) +
                Stored(1, "T"s) + type + Stored(1, 45) + type;
  }

  image.flag_names = {"flag"};
  image.flag_entries[51] = {{}, "F", 52, 53, 54, {55}};
  image.code_entries[56] = {{}, "C", 57, 58};
  image.item_groups = {{{}, {{{}, "I", 61, 62}}, 63, 64, "G"}};
  image.field_sets = {
      {{}, "a", "b", "c", 65, 66, {{{}, "d", "e", 67, 68, {{{}, "f", 69, 70, 71}}}}}};
  NVram_bitdata bits;
  bits.name = "bits";
  bits.description = "of it";
  bits.bit_count = 3;
  bits.bit_offset = 2;
  bits.Bit_value_description_list = {{72, "value"}};
  image.lids["L"] = {"L", 73, 74, 75, 76, 77, true, "record", {{78, {bits}}}};
  expected += Stored(1, "flag"s, 1, 51, 52, u8(53), "F"s, u8(54), u8(55)) + std::string(15, '\0') +
              Stored(1, 56, 57, u8(58), "C"s) +
              section(Stored(1, 63, "G"s, u8(64), 1, 61, "I"s, u8(62))) +
              section(Stored(1, "a"s, "b"s, 65, "c"s, 66, 1) + "L1P1" +
                      Stored("d"s, "e"s, 67, 68, 1, "f"s, 69, 70, 71)) +
              Stored(1, "L"s, 73, 74, u16(75), u8(76), u8(77), u8(1), "L"s, "record"s, 1, 78) +
              Stored(1, u8(3), u8(2), "bits"s, "of it"s, 1, 72, "value"s);

  expected += section(std::string(20, '\0'));  // no traces of layer 1
  TraceDef& trace = image.traces[81];
  trace.id = 82;
  trace.attribute = 83;
  trace.name = "trace";
  trace.format.text = "%d";
  trace.value = 84;
  trace.fields = {{{85, 86, 87, 88}, 89, 90, "field"}};
  image.decl_entries["D"] = {{}, 91, 92, 93, 94, 95, {96}, declaration, "D"};
  image.pair_texts[{"a", "b"}] = "c";
  image.triple_texts[{"d", "e", 97}] = "f";
  expected += Stored(1, 81, 82, 83, "trace"s, 0, "%d"s, 84, 1, u8(85), u8(86), u8(87), u8(88)) +
              Stored(89, 90, "field"s, 1, "D"s, 91, u8(92), 94, 93, 95, 1, 96) + type +
              Stored(1, "a"s, "b"s, "c"s, 1, "d"s, "e"s, 97, "f"s) + Stored(0, 0);
  EXPECT_EQ(*EncodeImage(image, {7, 1}), expected);

  CatalogGroup& group = image.catalog.groups.emplace_back();
  group.name = "group";
  group.second_text = "second";
  group.kind = 101;
  group.range = {1, 2, 3, 4, 5};
  group.list_a = {"a"};
  group.list_b = {"b"};
  group.values = {{{}, "value", 102}};
  CatalogEntry& entry = group.entries.emplace_back();
  entry.name = "entry";
  entry.number = 103;
  entry.format.text = "%u";
  entry.kind = 104;
  entry.word1 = 105;
  entry.fields = {{106, 107, 108, 109, {}}};
  image.catalog.compact_ids.Set({110, 111}, 112);
  const std::string catalog =
      Stored(1, "group"s, 101, u8(1), u8(2), u8(3), u8(4), u8(5), 1, "entry"s, 103, 0, "%u"s) +
      Stored(104, u16(105), 1, u8(106), u8(107), 108, 109, 1, "a"s, 1, "b"s, 1, "value"s, 102) +
      Stored(1, 0, u16(110), u16(111), u16(112), 1, 0, "second"s);
  EXPECT_THAT(*EncodeImage(image, {7, 1}), testing::HasSubstr(section(catalog)));
}

// The notes that go beside the layer-1 traces, as other writers of the form lay them out.
TEST(ImageCodec, PacksCommentsOfTraces) {
  DatabaseImage image;
  CatalogGroup& group = image.catalog.groups.emplace_back();
  group.entries.resize(2);
  group.entries[0].comment = "a";
  const std::string body = *EncodeImage(image, {5, 0});
  ByteWriter expected;
  expected(std::string("@L1TrcMsgComment"));
  EXPECT_THAT(body, testing::HasSubstr(expected.bytes()));
  ByteWriter item;
  item(std::uint32_t{1}, Bytes({1, 'a', 0}), std::int32_t{0});
  EXPECT_THAT(body, testing::HasSubstr(item.bytes()));
  EXPECT_EQ(DecodeImage(body, {5, 0})->catalog.groups[0].entries[0].comment, "a");
}

TEST(ImageCodec, NotesOnTracesMayEndEarly) {
  Catalog catalog;
  catalog.groups.resize(1);
  catalog.groups[0].entries.resize(2);
  NameTable<EnumDef> enums;
  enums["@L1TrcMsgArraySize"].items = {{Bytes({3, 0}), 0}};
  ASSERT_TRUE(UnpackL1TraceProperties(&catalog, &enums));
  EXPECT_EQ(catalog.groups[0].entries[0].word2, 3);
  EXPECT_EQ(catalog.groups[0].entries[1].word2, -1);
}

TEST(ImageCodec, PacksTextsOfAnyLength) {
  for (const std::size_t size : {0, 63, 64, 16383, 16384, 4194303, 4194304}) {
    DatabaseImage image;
    CatalogGroup& group = image.catalog.groups.emplace_back();
    group.entries.resize(1);
    group.entries[0].comment.assign(size, 'c');
    const auto reopened = DecodeImage(*EncodeImage(image, {5, 0}), {5, 0});
    ASSERT_TRUE(reopened) << size;
    EXPECT_EQ(reopened->catalog.groups[0].entries[0].comment.size(), size);
  }
}

TEST(Rc4, MatchesPublishedVectors) {
  const struct {
    const char *key, *text;
    std::string cipher;
  } cases[] = {
      {"Key", "Plaintext", Bytes({0xBB, 0xF3, 0x16, 0xE8, 0xD9, 0x40, 0xAF, 0x0A, 0xD3})},
      {"Wiki", "pedia", Bytes({0x10, 0x21, 0xBF, 0x04, 0x20})},
  };
  for (const auto& c : cases) {
    Rc4State state;
    Rc4SetKey(&state, c.key);
    std::string out = c.text;
    Rc4Process(&state, 3, out.data(), out.data());
    Rc4Crypt(&state, out.data() + 3, out.size() - 3, "", 0, out.data() + 3);
    EXPECT_EQ(out, c.cipher);
  }
}

TEST(Compression, GivesBackExactlyWhatWentIn) {
  const std::string data = std::string(100000, 'a') + "end";
  for (const auto method : {CompressionMethod::kLzma, CompressionMethod::kZlib}) {
    const std::string packed =
        method == CompressionMethod::kLzma ? CompressLzma(data) : CompressZlib(data);
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(DecompressByMethod(method, packed, data.size()), data);
    EXPECT_FALSE(DecompressByMethod(method, packed, data.size() + 1));
    EXPECT_FALSE(DecompressByMethod(method, packed, data.size() - 1));
    EXPECT_FALSE(DecompressByMethod(method, packed.substr(0, 20), data.size()));
    EXPECT_FALSE(DecompressByMethod(method, packed, 0xFFFFFFFF));
  }
  EXPECT_FALSE(DecompressByMethod(CompressionMethod::kStored, data, data.size()));
}

}  // namespace
}  // namespace edb
