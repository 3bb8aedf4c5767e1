// Runs the record reader as the build does.
#include <gtest/gtest.h>

#include <cstddef>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

#include "Utilities/Records/record_table.h"
#include "tests/tools/fixture_records.h"

namespace {

using records::Kind;

class RecordReaderTest : public testing::Test {
 protected:
  RecordReaderTest() {
    char name[] = "/tmp/record_reader_XXXXXX";
    folder_ = mkdtemp(name);
  }
  ~RecordReaderTest() override { std::filesystem::remove_all(folder_); }

  void Write(const std::string& name, const std::string& text) {
    std::ofstream(folder_ / name) << text;
  }
  std::string Read(const std::string& name) {
    std::ifstream file(folder_ / name);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  // Answers whether it succeeded; what it said is in the file "errors".
  bool Run(const std::string& arguments) {
    const std::string command = "cd " + folder_.string() + " && '" RECORD_READER "' " + arguments +
                                " -I. -I'" SOURCE_FOLDER "' -I'" SOURCE_FOLDER "/include' 2>errors";
    return std::system(command.c_str()) == 0;
  }

  std::filesystem::path folder_;
};

TEST_F(RecordReaderTest, WritesAMessageDatabase) {
  Write("messages.h", R"(
#include "tests/tools/fixture_records.h"
namespace modem {
enum Band : uint8_t { kLow = 1, kHigh };
struct FT_SAMPLE {
  struct { uint16_t id; } header;
  Band band;
  bool on;
  int8_t power[3][2];
  union { int64_t word; FixturePoint point; } param;
  uint8_t key[16] VELK_SECRET;
  float gain;
};
struct FixtureRecord { uint16_t other_than_the_callers; };
using FT_ALIAS = FT_SAMPLE;
typedef unsigned short kal_uint16;
}
)");
  Write("a platform.xml", "\t<Platform/>\n");
  ASSERT_TRUE(Run("database out.xml '-append=a platform.xml' messages.h")) << Read("errors");
  const std::string written = Read("out.xml");
  EXPECT_EQ(written.substr(0, written.find("\t<Structs>")),
            "<?xml version=\"1.0\"?>\n<DB version=\"1.0\">\n");
  for (const char* part : {R"(
		<Struct name="FixturePoint" size="4">
			<Field name="power" type="short" offset="0" size="2"/>
			<Field name="valid" type="unsigned char" offset="2" size="1"/>
		</Struct>
)",
                           R"(
		<Struct name="FT_SAMPLE" size="48">
			<Field name="header" type="struct" type_name="FT_SAMPLE_header" offset="0" size="2"/>
			<Field name="band" type="enum" type_name="Band" offset="2" size="1"/>
			<Field name="on" type="unsigned char" offset="3" size="1"/>
			<Field name="power" type="char" array_sizes="3,2" offset="4" size="6"/>
			<Field name="param" type="union" type_name="FT_SAMPLE_param" offset="16" size="8"/>
			<Field name="key" type="unsigned char" array_sizes="16" offset="24" size="16" description="secret"/>
			<Field name="gain" type="float" offset="40" size="4"/>
		</Struct>
		<Struct name="FixtureRecord" size="2">
			<Field name="other_than_the_callers" type="unsigned short" offset="0" size="2"/>
		</Struct>
	</Structs>
	<Unions>
)",
                           R"(
		<Union name="FT_SAMPLE_param" size="8">
			<Field name="word" type="long long" size="8"/>
			<Field name="point" type="struct" type_name="FixturePoint" size="4"/>
		</Union>
)",
                           R"(
		<Enum name="Band" size="1">
			<Enumerator key="kLow" value="1"/>
			<Enumerator key="kHigh" value="2"/>
		</Enum>
	</Enums>
	<Typedefs>
		<Typedef name="FT_ALIAS" size="48" defined_type="struct" defined_type_name="FT_SAMPLE"/>
		<Typedef name="kal_uint16" size="2" defined_type="unsigned short"/>
	</Typedefs>
	<Union_Tags/>
	<Platform/>
</DB>
)"}) {
    EXPECT_NE(written.find(part), std::string::npos) << part << "\nin\n" << written;
  }
  // The build runs the reader again when one of these changes.
  EXPECT_NE(Read("out.xml.d").find("messages.h"), std::string::npos);
  EXPECT_NE(Read("out.xml.d").find("fixture_records.h"), std::string::npos);
  EXPECT_NE(Read("out.xml.d").find("a\\ platform.xml"), std::string::npos);
}

TEST_F(RecordReaderTest, TakesFromIncludedFilesOnlyWhatIsUsed) {
  Write("not_given.h", R"(
struct Used { int x; };
struct Stranger { int x; };
enum Foreign { kForeign };
extern "C" void Elsewhere(void);
)");
  Write("given.h", R"(
#include "not_given.h"
struct Own { Used used; };
extern "C" void Here(void);
)");
  ASSERT_TRUE(Run("database out.xml given.h") && Run("exports out.txt given.h")) << Read("errors");
  const std::string written = Read("out.xml");
  EXPECT_NE(written.find("<Struct name=\"Own\""), std::string::npos);
  EXPECT_NE(written.find("<Struct name=\"Used\""), std::string::npos);
  EXPECT_EQ(written.find("Stranger"), std::string::npos);
  EXPECT_EQ(written.find("Foreign"), std::string::npos);
  EXPECT_EQ(Read("out.txt"), "Here\n");
}

TEST_F(RecordReaderTest, AnAliasHidesTheCallersRecordUnlessItMeansIt) {
  Write("messages.h", R"(
struct WRITE_CNF { int of_callers; };
struct Same { int x; };
namespace modem {
struct READ_CNF { int of_targets; };
using WRITE_CNF = READ_CNF;
using Same = ::Same;
}
)");
  ASSERT_TRUE(Run("database out.xml messages.h")) << Read("errors");
  EXPECT_EQ(Read("out.xml").find("of_callers"), std::string::npos);
  EXPECT_NE(Read("out.xml").find("<Struct name=\"Same\""), std::string::npos);
}

TEST_F(RecordReaderTest, RefusesWhatNoPathCouldReach) {
  struct Case {
    const char* header;
    const char* error;
  };
  for (const Case& c : {
           Case{"struct A { int x; union { int a; }; };", "without a member name"},
           Case{"struct A { int x; }; struct B : A {};", "into a base"},
           Case{"struct A { int n; int x[2] VELK_COUNTED_BY(m); };", "nothing called m counts x"},
           Case{"union A { int x VELK_SECRET; };", "mark the whole union"},
           Case{"struct A { int x; }; namespace modem { struct A { ::A a; }; }", "is hidden"},
           Case{"struct A {}; namespace modem { struct A {}; using B = ::A; }", "is hidden"},
           Case{"namespace a { struct A {}; } namespace b { struct A {}; }", "another type"},
           Case{"struct A { int& x; };", "no type like int &"},
           Case{"static_assert(sizeof(int) == 5);", "due to requirement"},
       }) {
    Write("bad.h", std::string("#include \"velk/types.h\"\n") + c.header + "\n");
    EXPECT_FALSE(Run("database out.xml bad.h")) << c.header;
    EXPECT_NE(Read("errors").find(c.error), std::string::npos) << c.header << Read("errors");
    EXPECT_FALSE(std::filesystem::exists(folder_ / "out.xml")) << c.header;
  }
}

TEST_F(RecordReaderTest, WritesTheFormsForTheDefaultHandle) {
  Write("calls.h", R"(
#include "velk/plain_forms.h"
#include "velk/types.h"
extern "C" {
VELK_RESULT Read_r(int handle, const char* name, void (*callback)(int));
VELK_RESULT Read(const char* name, void (*callback)(int));
void Start_r(int handle);
void Start(void) VELK_HAND_WRITTEN;
void Tune_r(int handle, int x);
void Tune(int x) VELK_ON_HANDLE(-1);
void Other_r(int handle, int x);
void Other(void);
void Alone(void);
}
)");
  ASSERT_TRUE(Run("plain out.cpp calls.h")) << Read("errors");
  const std::string written = Read("out.cpp");
  EXPECT_NE(written.find("VELK_RESULT Read(const char * name, void (*callback)(int)) { "
                         "return Read_r(g_DefaultHandle, name, callback); }"),
            std::string::npos)
      << written;
  EXPECT_NE(written.find("return Tune_r(-1, x);"), std::string::npos) << written;
  for (const char* name : {"Start", "Other", "Alone"})
    EXPECT_EQ(written.find(name), std::string::npos) << name;
}

// The build wrote the table of fixture_records.h.
TEST(RecordTable, TellsTheMembersOfARecord) {
  const FixtureRecord* const pointer = nullptr;
  const records::Record& record = records::RecordOf(pointer);
  EXPECT_EQ(&record, records::FindRecord("FixtureRecord"));
  EXPECT_EQ(record.name, "FixtureRecord");
  EXPECT_EQ(record.size, sizeof(FixtureRecord));
  EXPECT_FALSE(record.is_union);

  const records::Member* const member = record.members.data();
  struct Case {
    const char* name;
    std::size_t offset, size;
    Kind kind;
    std::vector<std::uint32_t> extents;
    const records::Record* record;
    const records::Member* count;
  };
  const Case cases[] = {
      {"dl_freq", 0, 4, Kind::kUnsigned, {2, 15}, nullptr, member + 1},
      {"num_freq", offsetof(FixtureRecord, num_freq), 1, Kind::kUnsigned, {}, nullptr, nullptr},
      {"points",
       offsetof(FixtureRecord, points),
       4,
       Kind::kRecord,
       {3},
       records::FindRecord("FixturePoint"),
       nullptr},
      {"mode", offsetof(FixtureRecord, mode), 4, Kind::kSigned, {}, nullptr, nullptr},
      {"id",
       offsetof(FixtureRecord, id),
       8,
       Kind::kRecord,
       {},
       records::FindRecord("FixtureRecord_id"),
       nullptr},
      {"gain", offsetof(FixtureRecord, gain), 8, Kind::kFloat, {}, nullptr, nullptr},
      {"next", offsetof(FixtureRecord, next), 8, Kind::kPointer, {}, nullptr, nullptr},
      {"callback", offsetof(FixtureRecord, callback), 8, Kind::kPointer, {}, nullptr, nullptr},
  };
  ASSERT_EQ(record.members.size(), std::size(cases));
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    SCOPED_TRACE(cases[i].name);
    const auto extents = member[i].Extents();
    EXPECT_EQ(member[i].name, cases[i].name);
    EXPECT_EQ(member[i].offset, cases[i].offset);
    EXPECT_EQ(member[i].size, cases[i].size);
    EXPECT_EQ(member[i].kind, cases[i].kind);
    EXPECT_EQ(std::vector(extents.begin(), extents.end()), cases[i].extents);
    EXPECT_EQ(member[i].record, cases[i].record);
    EXPECT_EQ(member[i].count, cases[i].count);
  }
  EXPECT_TRUE(records::FindRecord("FixtureRecord_id")->is_union);
  EXPECT_EQ(records::FindRecord("FixturePoint")->members[1].kind, Kind::kFlag);
  EXPECT_EQ(records::FindRecord("Fixture"), nullptr);
  EXPECT_EQ(records::FindRecord("zzz"), nullptr);
}

}  // namespace
