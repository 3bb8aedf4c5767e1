/*
 * Tests loading a type database and asking it about types, member paths, declarations and stored
 * records. The parameterised tests run the same questions against the demo database in two forms,
 * while the others cover XML input, gzip, keyed containers and use from several threads. Loaders
 * report failure by a null pointer, path lookups by -1, and both have to hold for malformed input
 * as well. Loaded databases are shared between callers, so some tests compare pointers rather than
 * contents.
 */
#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include <atomic>
#include <future>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "MessageDatabase/plain_container.h"
#include "MessageDatabase/typed_value.h"
#include "System/file.h"
#include "Utilities/DataLibraryWrapper/data_folder.h"
#include "Utilities/DataLibraryWrapper/data_library_open_db.h"
#include "Utilities/DataLibraryWrapper/datalibrary_base.h"
#include "Utilities/DataLibraryWrapper/db_text_inflate.h"
#include "Utilities/DataLibraryWrapper/demo_database.h"
#include "support/foreign_container.h"
#include "support/scratch_folder.h"

namespace {

// Opens the database anew for each test and each form. Both forms are built from the same XML, so
// an expectation that holds for one of them alone does not belong in this suite.
class Definitions : public testing::TestWithParam<DemoForm> {
 protected:
  const CVelkDbParser::Pointer database_ = GetParam().open();
};
INSTANTIATE_TEST_SUITE_P(, Definitions, testing::ValuesIn(kDemoForms),
                         [](const auto& form) { return form.param.name; });

// Walks a dotted path from a type to a member, adding offsets on the way. For tab[1][2] that is 8
// for tab, 1 * 3 * 2 for the row and 2 * 2 for the column, 18 in total. The failing paths cover
// unknown names, broken syntax, indexes out of range, and steps through a pointer or an array
// without an index.
TEST_P(Definitions, PathsToMembers) {
  const struct {
    const char* type;
    const char* path;
    int offset;  // -1 when it leads nowhere
    // The first is the size of what the path names, the second that of a single element: tab[1] is
    // a row of 6 bytes made of shorts of 2.
    int size = 0, element_size = 0;
    // Holds the dimensions still open after the indexes in the path, so tab gives 2 and 3, tab[1]
    // gives 3, and a full set of indexes gives none.
    std::vector<std::int32_t> dimensions = {};
    // Stays -1 for structs, unions, pointers and double, which have no tag of a plain value.
    int tag = 0;
  } cases[] = {
      {"demo_rec", "body.pm.gain", 4, 2, 2, {}, QBTtype::kShort},
      {"demo_rec", "body.raw", 0, 8, 1, {8}, QBTtype::kUChar},
      {"demo_rec", "body.raw[7]", 7, 1, 1, {}, QBTtype::kUChar},
      {"demo_rec", "body", 0, 8, 8, {}, -1},
      {"demo_rec", "tab", 8, 12, 2, {2, 3}, QBTtype::kShort},
      {"demo_rec", "tab[1]", 14, 6, 2, {3}, QBTtype::kShort},
      {"demo_rec", "tab[1][2]", 18, 2, 2, {}, QBTtype::kShort},
      {"demo_rec", "tab[ 0 ][1]", 10, 2, 2, {}, QBTtype::kShort},
      {"demo_rec", "mode", 20, 1, 1, {}, QBTtype::kChar},
      {"demo_rec", "cfg", 21, 1, 1, {}, QBTtype::kUChar},
      {"demo_list", "pm[2].gain", 20, 2, 2, {}, QBTtype::kShort},
      {"demo_list", "pm[2]", 16, 8, 8, {}, -1},
      {"demo_list", "next", 24, 4, 4, {}, -1},
      {"demo_list", "ratio", 32, 8, 8, {}, -1},
      {"demo_list", "ticks", 40, 8, 8, {}, QBTtype::kULongLong},
      {"demo_list", "modes[3]", 59, 1, 1, {}, QBTtype::kChar},
      {"demo_list", "nothing", 68, 0, 0, {0}, QBTtype::kInt},
      {"demo_pm_t", "gain", 4, 2, 2, {}, QBTtype::kShort},
      {"demo_u", "pm.power", 0, 4, 4, {}, QBTtype::kInt},

      {"no_such_type", "gain", -1},
      {"demo_mode", "gain", -1},
      {"kal_uint8", "gain", -1},
      {"demo_list", "next.gain", -1},
      {"demo_list", "count.gain", -1},
      {"demo_rec", "", -1},
      {"demo_rec", "body..pm", -1},
      {"demo_rec", "body.pm.", -1},
      {"demo_rec", "tab[1", -1},
      {"demo_rec", "tab[", -1},
      {"demo_rec", "tab[1]x", -1},
      {"demo_rec", "tab[x][0]", -1},
      {"demo_rec", "tab[4294967296][0]", -1},
      {"demo_rec", "[1]", -1},
      {"demo_rec", "gain", -1},
      {"demo_rec", "body.pm.gain'", -1},
      {"demo_rec", "tab[1][2][0]", -1},
      {"demo_rec", "cfg[0]", -1},
      {"demo_list", "pm.gain", -1},
      {"demo_rec", "tab[1][3]", -1},
      {"demo_rec", "tab[-1][0]", -1},
      {"demo_list", "nothing[0]", -1},
  };
  for (int pass = 0; pass < 2; ++pass) {  // the second finds the paths resolved
    for (const auto& c : cases) {
      SCOPED_TRACE(std::string(c.type) + " " + c.path);
      // No case expects 1, so a matching offset proves that the call wrote it, for failures too.
      int offset = 1;
      const DlMember* member = database_->GetMemberDefByPath(c.type, c.path, &offset);
      EXPECT_EQ(offset, c.offset);
      // Ends the test on a mismatch, because the checks below would otherwise follow a null
      // pointer.
      ASSERT_EQ(member != nullptr, c.offset >= 0);
      if (member == nullptr) continue;
      EXPECT_EQ(member->declaration.size, c.size);
      EXPECT_EQ(member->element_size, c.element_size);
      EXPECT_EQ(member->declaration.dimensions, c.dimensions);
      EXPECT_EQ(member->tag, c.tag);
    }
  }
  // A name of 2000 characters has to fail like any other unknown member.
  EXPECT_EQ(database_->GetMemberOffsetByPath("demo_rec", std::string(2000, 'x')), -1);
}

TEST_P(Definitions, NamesAndTypedefs) {
  const edb::TypeEnvironment& types = database_->types();
  // Needs two steps, from demo_pm_t to demo_pm2_t and from there to the struct.
  EXPECT_EQ(types.FindStruct("demo_pm_t")->name, "demo_pm");
  EXPECT_EQ(types.FindStruct("demo_rec")->size, 24) << "a typedef of its own struct";
  EXPECT_EQ(types.FindUnion("demo_u")->size, 8);
  // Compares pointers: a typedef leads to the very same definition, not to an equal copy.
  EXPECT_EQ(types.FindEnum("mode_t"), types.FindEnum("demo_mode"));
  // Lookups are separate by kind, so a union is not found as a struct, nor is a typedef of a plain
  // type.
  EXPECT_EQ(types.FindStruct("demo_u"), nullptr);
  EXPECT_EQ(types.FindStruct("kal_uint8"), nullptr);
  EXPECT_EQ(types.FindStruct("demo'pm"), nullptr);
  // FindTypedef takes a single step, unlike FindStruct, and shows the next typedef's name.
  EXPECT_EQ(types.FindTypedef("demo_pm_t")->type_name, "demo_pm2_t");
  EXPECT_EQ(types.FindTypedef("kal_uint8")->word, type_word::kUnsigned | type_word::kChar);
  // Each enum has its own enumerators.
  EXPECT_EQ(types.FindEnum("other_mode")->ValueOf("MODE_ON")->value, 4);
  EXPECT_EQ(types.FindEnum("other_mode")->ValueOf("MODE_OFF"), nullptr);
}

TEST_P(Definitions, DeclarationsOfMembers) {
  const struct {
    const char* type;
    const char* member;
    const char* text;
  } cases[] = {
      {"demo_rec", "tab", "short tab[2][3]      s( 12 )   a( 0 )   o( 8 )"},
      {"demo_rec", "cfg", "kal_uint8 cfg      s( 1 )   a( 0 )   o( 21 )"},
      {"demo_rec", "body", "union demo_u body      s( 8 )   a( 0 )   o( 0 )"},
      {"demo_list", "next", "struct demo_pm *next      s( 4 )   a( 0 )   o( 24 )"},
      {"demo_list", "pm", "demo_pm_t pm[3]      s( 24 )   a( 0 )   o( 0 )"},
      {"demo_list", "ticks", "unsigned long long ticks      s( 8 )   a( 0 )   o( 40 )"},
  };
  for (const auto& c : cases) {
    // A member declared through a typedef prints the typedef's name alone, as in demo_pm_t pm[3],
    // whereas a direct one carries the word struct or union before the type name.
    EXPECT_EQ(database_->types().FindStruct(c.type)->FindMember(c.member)->DumpLine(), c.text);
  }
  EXPECT_EQ(database_->types().FindStruct("demo_pm")->FindMember("gain")->description, "in dB");
  // Descriptions of union members are dropped, and so is their offset: pm states 4 in the XML, yet
  // body.pm.power is found at 0.
  EXPECT_EQ(database_->types().FindUnion("demo_u")->FindMember("pm")->description, "");
}

TEST_P(Definitions, NvramRecords) {
  const NvramRecordTypeMap& lids = database_->GetNvramLidTable();
  ASSERT_EQ(lids.size(), 2u);
  const NVram_ID& raw = lids.at("NVRAM_EF_RAW_LID");
  EXPECT_EQ(raw.lid_enum, 70000);
  EXPECT_EQ(raw.total, 16);
  // The flag is compared with exact case: the XML says True here, which does not count, and true
  // for the other record.
  EXPECT_FALSE(raw.is_struct);
  const NVram_ID& demo = lids.at("NVRAM_EF_DEMO_LID");
  EXPECT_TRUE(demo.is_struct);
  // The version is reduced to 16 bits, so 70003 becomes 4467, while the id 70000 above is kept
  // whole.
  EXPECT_EQ(demo.lid_ver, 70003 % 65536);
  EXPECT_EQ(demo.struct_name, "demo_rec");
  ASSERT_EQ(demo.Offset_Bit_Map.size(), 2u) << "a field beyond the record is left out";
  // Bit fields are grouped by their byte offset in the record, so sw and lvl share the entry for
  // byte 21.
  const NVram_bitdata_list& fields = demo.Offset_Bit_Map.at(21);
  ASSERT_EQ(fields.size(), 2u);
  EXPECT_EQ(fields[0].Bit_value_description_list[1].description, "ON");
  EXPECT_EQ(fields[1].description, "level");
  EXPECT_EQ(fields[1].bit_offset, 4) << "a gap is kept";
  EXPECT_EQ(demo.Offset_Bit_Map.at(22)[0].name, "next");
}

// Threads that meet on the same new paths must all see whole entries.
TEST(DefinitionsThreads, ResolvePathsAtOnce) {
  for (int round = 0; round < 20; ++round) {
    // Loaded inside the loop, so that a round does not hold on to the pointer of the one before.
    const CVelkDbParser::Pointer database = CVelkDbParser::LoadFromBuffer(kDemoXml);
    std::atomic<int> ready = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
      threads.emplace_back([&] {
        // Each thread counts itself in and then spins until four have done so, which makes the
        // lookups start nearly together. The limit must match the number of threads, or the wait
        // would not end.
        ++ready;
        while (ready < 4) std::this_thread::yield();
        for (int index = 0; index < 3; ++index) {
          const std::string element = "[" + std::to_string(index) + "]";
          EXPECT_EQ(database->GetMemberOffsetByPath("demo_rec", "tab[1]" + element),
                    14 + 2 * index);
          // Elements of pm are 8 bytes apart and gain lies 4 bytes into each, which gives 4, 12
          // and 20.
          EXPECT_EQ(database->GetMemberOffsetByPath("demo_list", "pm" + element + ".gain"),
                    4 + 8 * index);
          EXPECT_EQ(database->GetMemberOffsetByPath("demo_rec", "body.raw" + element), index);
        }
      });
    }
    // The threads use database and ready by reference, so they must end before the round does.
    for (std::thread& thread : threads) thread.join();
  }
}

TEST(DefinitionsThreads, ShareADatabaseThatAllLoadAtOnce) {
  std::vector<std::future<CVelkDbParser::Pointer>> loads;
  for (int i = 0; i < 4; ++i) {
    // Without the async policy a load could be deferred until get is called, and the loads would
    // then run one after another.
    loads.push_back(
        std::async(std::launch::async, [] { return CVelkDbParser::LoadFromBuffer(kDemoXml); }));
  }
  const CVelkDbParser::Pointer first = loads.front().get();
  ASSERT_NE(first, nullptr);
  // A future gives its result once, so the loop starts after the one already taken.
  for (std::size_t i = 1; i < loads.size(); ++i) EXPECT_EQ(loads[i].get(), first);
  // One more newline is enough to make it another database, even while the first is still in use.
  EXPECT_NE(CVelkDbParser::LoadFromBuffer(std::string(kDemoXml) + '\n'), first);
}

// Feeds the loader truncated, unbalanced, deeply nested and foreign input, as well as documents
// with entities or an external document type. Each has to end in a null pointer without output on
// stderr.
TEST(XmlDatabase, RefusesWhatIsNoDatabase) {
  const std::string deep = "<DB>" + std::string(5000, '<') + "</DB>";
  std::string nested;
  for (int i = 0; i < 5000; ++i) nested += "<a>";
  const std::string cases[] = {
      "",
      "CATD\x05",
      "<DB version=\"1.0\"><Structs></DB>",
      "<Settings/>",
      deep,
      nested,
      kDemoXml.substr(0, kDemoXml.size() / 2),
      "<!DOCTYPE DB [<!ENTITY a \"aaaa\"><!ENTITY b \"&a;&a;&a;\">]>"
      "<DB><Platform><Information name=\"x\" value=\"&b;\"/></Platform></DB>",
      "<!DOCTYPE DB SYSTEM \"/etc/passwd\"><DB/>",
      std::string("\xFF\xFE<\0D\0B\0>\0\0\xD8\0\0\0\0\0\0", 18),  // no UTF-16 either
  };
  // Capturing lasts until the text is fetched below, so the calls in between share the demand for
  // silence.
  testing::internal::CaptureStderr();
  for (const std::string& text : cases)
    EXPECT_EQ(CVelkDbParser::LoadFromBuffer(text), nullptr) << text.substr(0, 80);
  EXPECT_EQ(CVelkDbParser::LoadFromFile("/no/such/file"), nullptr);
  EXPECT_EQ(DataLibraryOpenDB::EvaluateXPath(kDemoXml, "/DB/["), std::vector<std::string>());
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
  // The counterpart: a document with a DB root is accepted even without a version and with hardly
  // any content.
  EXPECT_NE(CVelkDbParser::LoadFromBuffer("<DB><Platform/><Union_Tags/></DB>"), nullptr);
}

// Loads definitions that contradict themselves. The database as a whole must still open, and a
// path that cannot be given a valid offset has to answer -1.
TEST(XmlDatabase, SurvivesDefinitionsThatMakeNoSense) {
  const auto database = CVelkDbParser::LoadFromBuffer(R"(<DB version="1.0"><Structs>
    <Struct name="self" size="4"><Field name="me" type="struct" type_name="self" size="4"/>
     <Field name="before" type="int" offset="-4" size="4"/>
     <Field name="negative" type="int" size="-2147483648"/>
     <Field name="far" type="int" array_sizes="2" offset="2147483647" size="8"/>
     <Field name="flat" type="int" array_sizes="1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1" size="4"/>
     <Field name="odd" type="banana" array_sizes="-1,0" pointer_count="99999999" size="4"/></Struct>
    <Struct size="1"/><Struct name="self" size="99"/></Structs>
    <Typedefs><Typedef name="a" defined_type_name="b"/><Typedef name="b" defined_type_name="a"/>
    </Typedefs></DB>)");
  ASSERT_NE(database, nullptr);
  // Two structs are called self, and the first one, of size 4, wins over the later one of size 99.
  EXPECT_EQ(database->types().FindStruct("self")->size, 4);
  // A struct that contains itself is harmless here, as the path decides how deep the lookup goes.
  EXPECT_EQ(database->GetMemberOffsetByPath("self", "me.me.me.me.me"), 0);
  EXPECT_EQ(database->GetMemberOffsetByPath("self", "before"), -1);
  EXPECT_EQ(database->GetMemberOffsetByPath("self", "negative"), -1);
  EXPECT_EQ(database->GetMemberOffsetByPath("self", "flat"), -1);
  // The element would start at 2147483647 + 4, which does not fit a 32-bit signed offset.
  EXPECT_EQ(database->GetMemberOffsetByPath("self", "far[1]"), -1);
  EXPECT_EQ(database->GetMemberOffsetByPath("self", "odd[0]"), -1);
  EXPECT_EQ(database->GetMemberOffsetByPath("a", "x"), -1);
  // The typedefs a and b name each other, so following them has to stop without a result.
  EXPECT_EQ(database->types().FindStruct("a"), nullptr);
}

TEST(XmlDatabase, KeepsNoBitFieldOutsideItsRecord) {
  const auto database = DataLibraryOpenDB::Load(R"(<DB version="1.0"><Structs>
    <Struct name="rec" size="4"><Field name="bits" type="int" offset="0" size="4">
     <NVRAM_Bit_Data byte_offset="3" bit_count="1"/>
     <NVRAM_Bit_Data byte_offset="2147483647" bit_count="1"/></Field></Struct></Structs>
    <NVRAM_LIDs><NVRAM_LID name="LID" id="1" type_name="rec" is_struct="true"/></NVRAM_LIDs></DB>)");
  const auto& fields = database->image.lids.at("LID").Offset_Bit_Map;
  ASSERT_EQ(fields.size(), 1u);
  // Byte 3 is the last one of the 4-byte record and is kept, while the field at byte 2147483647 is
  // left out.
  EXPECT_EQ(fields.begin()->first, 3);
}

TEST(XmlDatabase, ReadsAnEmptyIndexAsTheFirst) {
  // The empty brackets count as 0, so the offset is that of tab[0][1], 8 + 2.
  EXPECT_EQ(CVelkDbParser::LoadFromBuffer(kDemoXml)->GetMemberOffsetByPath("demo_rec", "tab[][1]"),
            10);
}

// Recognises a file by a version 1 tag near its beginning. A tag with another version does not end
// the search, as a matching one may follow. With 244 leading spaces the twelve characters from the
// bracket to the equals sign end at byte 256, and with one more the file is refused.
TEST(XmlDatabase, KnowsItsFilesByTheirStart) {
  const struct {
    std::string text;
    int result;
  } cases[] = {
      {"<?xml version=\"1.0\"?>\n<DB version=\"1.0\">", 0},
      {"<DB version= \"1\"", 0},
      {"<DB version=\"2.0\">", -1},
      {"<DB version=\"2.0\"><DB version=\"1.0\">", 0},
      {std::string(244, ' ') + "<DB version=\"1.0\">", 0},
      {std::string(245, ' ') + "<DB version=\"1.0\">", -1},
      {"<DB version=", -1},
      {"", -1},
  };
  const ScratchFolder folder;
  const std::string path = folder / "database.xml";
  for (const auto& c : cases) {
    ASSERT_TRUE(sys::ReplaceFile(path, c.text));
    EXPECT_EQ(DLCheckDBFile(path.c_str()), c.result) << c.text;
  }
  ASSERT_TRUE(sys::ReplaceFile(path, kDemoXml));
  EXPECT_NE(CVelkDbParser::LoadFromFile(path), nullptr);
  EXPECT_EQ(DLCheckDBFile((folder / "nothing").c_str()), -1);
}

TEST(XmlDatabase, EmbeddedOnesAreSharedWhileInUse) {
  const auto open = [] { return CVelkDbParser::LoadEmbedded(kDemoXml); };
  const auto first = open();
  // The first pointer is still held here, which is what lets the second call return the same
  // database.
  EXPECT_EQ(first, open());
}

TEST(XmlDatabase, AnswersXPath) {
  using Texts = std::vector<std::string>;
  // Matches come in document order and are not merged, so the value 3 appears twice. The enum
  // other_mode has size 4 and is filtered out.
  EXPECT_EQ(DataLibraryOpenDB::EvaluateXPath(kDemoXml, "//Enum[@size=1]/Enumerator/@value"),
            (Texts{"3", "3", "-1"}));
  // A numeric result is returned as a single text without decimals.
  EXPECT_EQ(DataLibraryOpenDB::EvaluateXPath(kDemoXml, "count(/DB/Structs/Struct)"), Texts{"4"});
  EXPECT_EQ(DataLibraryOpenDB::EvaluateXPath("<DB", "/DB"), Texts{});
}

// Packs a text into one gzip stream, as input for the unpacking tests.
std::string Gzip(const std::string& text) {
  z_stream stream{};
  // Adding 16 to the window bits makes zlib write a gzip header and trailer instead of its own.
  deflateInit2(&stream, 9, Z_DEFLATED, 16 + MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
  // The bound covers the worst case, so the single call with Z_FINISH can complete.
  std::string packed(deflateBound(&stream, text.size()), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
  stream.avail_in = static_cast<uInt>(text.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = static_cast<uInt>(packed.size());
  deflate(&stream, Z_FINISH);
  // Cuts off the unused rest of the bound, which would otherwise follow the stream as zero bytes.
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

TEST(Containers, OpenWithTheKeyInTheDataFolder) {
  const ScratchFolder folder;
  const std::string key(256, 'k');
  const std::string container = ForeignContainer(edb::DatabaseImage(), key);
  // The container must fail before the key file exists, or the later success would prove nothing
  // about the key.
  EXPECT_EQ(CVelkDbParser::LoadFromBuffer(container), nullptr);
  sys::ReplaceFile(folder / "database.key", key);
  // DataFolder gives a reference to a setting that outlives this test, so the old value is kept
  // and put back. The check in between is an EXPECT because a failed ASSERT would leave before
  // that happens.
  const std::string data_folder = std::exchange(DataFolder(), folder.path());
  EXPECT_NE(CVelkDbParser::LoadFromBuffer(container), nullptr);
  DataFolder() = data_folder;
  edb::SetPayloadKey("");
}

TEST(DbTextInflate, UnpacksWholeTextsOnly) {
  std::string text = "before";
  // Empty input counts as success and clears the output, unlike damaged input, which leaves it
  // alone.
  EXPECT_EQ(DbTextInflate("", &text), 0);
  EXPECT_EQ(text, "");
  std::string large;
  while (large.size() < 1 << 20) large += kDemoXml;
  const std::string packed = Gzip(large);
  EXPECT_EQ(DbTextInflate(packed, &text), 0);
  EXPECT_EQ(text, large);

  text = "before";
  std::string damaged = packed;
  // The exclusive or with a non-zero value is sure to change the byte.
  damaged[1000] ^= 0x55;
  for (const std::string& bad : {packed.substr(0, 1), packed.substr(0, packed.size() - 1), damaged,
                                 std::string("no gzip")}) {
    EXPECT_EQ(DbTextInflate(bad, &text), -2) << bad.size();
  }
  // The third argument limits the unpacked size: one byte less than needed fails, the exact size
  // passes.
  EXPECT_EQ(DbTextInflate(packed, &text, large.size() - 1), -2);
  // Checked after the whole row of failures, so none of them may have stored a partial text.
  EXPECT_EQ(text, "before");
  EXPECT_EQ(DbTextInflate(packed, &text, large.size()), 0);
  EXPECT_NE(CVelkDbParser::LoadFromBuffer(Gzip(kDemoXml)), nullptr);
  // One layer of gzip is removed, and a second one inside it is not.
  EXPECT_EQ(CVelkDbParser::LoadFromBuffer(Gzip(Gzip(kDemoXml))), nullptr);
}

}  // namespace
