// Records as trees of nodes, and their values as text.
#include "velk/nvram_tree.h"

#include <gtest/gtest.h>

#include <vector>

#include "System/text.h"
#include "Utilities/DataLibraryWrapper/data_library_open_db.h"
#include "support/nvram_database.h"
#include "velk/nvram_database.h"
#include "velk/session.h"

namespace {

using Record = std::vector<unsigned char>;

class NvramTreeTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS); }
  void TearDown() override {
    NvramTree_Delete(&tree_);
    NvramTree_DeleteLID(&records_);
    VELK_Deinit();
  }

  // The tree is then all that holds the database.
  void Open(const std::string& path) {
    NvramTree_DeleteLID(&records_);
    NvramTree_Delete(&tree_);
    ASSERT_EQ(VELK_NVRAM_Init(path.c_str(), &number_), VELK_SUCCESS);
    tree_ = NvramTree_New(number_);
    VELK_NVRAM_Init("", nullptr);
    records_ = NvramTree_NewLID(tree_, kAudioLid);
    root_ = NvramTree_GetRecStruct(records_, 0);
    ASSERT_NE(root_, nullptr);
  }
  static NvramTreeNode* Find(NvramTreeNode* node, std::string_view name) {
    if (NvramTree_GetName(node) == name) return node;
    for (unsigned i = 0; i < NvramTree_GetChildCount(node); ++i) {
      if (NvramTreeNode* const found = Find(NvramTree_GetChild(node, i), name)) return found;
    }
    return nullptr;
  }
  // A line for each node. Every value is also written to `copy`.
  std::string Show(NvramTreeNode* node, const Record& record, Record* copy, int depth = 0) {
    const std::string value = NvramTree_GetValue(tree_, node, record.data());
    const std::string type = NvramTree_GetType(tree_, node);
    const char editor = NvramTree_GetEditorType(tree_, node);
    std::string text =
        sys::Format("%*s%s: %s @%d+%d %c%c", depth, "", NvramTree_GetName(node), type.c_str(),
                    NvramTree_GetOffset(node), NvramTree_GetSize(tree_, node),
                    NvramTree_GetMode(node), editor ? editor : '-');
    if (!value.empty()) text += " = " + value;
    for (unsigned i = 0; i < NvramTree_GetComboBoxStringCount(node); ++i) {
      text += std::string(" |") + NvramTree_GetComboBoxString(node, i);
    }
    if (const std::string note = NvramTree_GetDescription(tree_, node); !note.empty()) {
      text += " // " + note;
    }
    text += '\n';
    if (editor != 0) {
      bool is_bit_field;
      EXPECT_TRUE(NvramTree_SetValue(copy->data(), &is_bit_field, tree_, node, value.c_str()));
      EXPECT_EQ(is_bit_field, type == "bit field");
    }
    for (unsigned i = 0; i < NvramTree_GetChildCount(node); ++i) {
      text += Show(NvramTree_GetChild(node, i), record, copy, depth + 1);
    }
    return text;
  }

  ScratchFolder folder_;
  uintptr_t number_ = 0;
  NvramTree* tree_ = nullptr;
  NvramTreeLid* records_ = nullptr;
  NvramTreeNode* root_ = nullptr;
};

TEST_F(NvramTreeTest, ShowsARecordAndTakesEachValueBack) {
  const Record record = {0xFF, 0xFF, 0x42, 0x01, 3,    'A',  1,    2,    3,    0xFC, 0,
                         0,    0xFE, 0xFF, 9,    0,    0,    0,    0,    0x80, 0,    0,
                         0x80, 0x3F, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF};
  const auto xml = DataLibraryOpenDB::Load(*sys::ReadWholeFile(kNvramDatabase));
  const std::string container = folder_.Write("nvram.db", edb::WriteDatabase(*xml).value());
  for (const std::string& path : {std::string(kNvramDatabase), container}) {
    Open(path);
    Record copy(NvramTree_GetRecSize(records_));
    EXPECT_EQ('\n' + Show(root_, record, &copy), R"(
audio_struct: struct @0+32 D-
 volume: unsigned short @0+2 DE = 65535 // of the speaker
 flags: unsigned short @2+2 DE = 322
  muted:2: bit field @2+2 NC = 2:Invalid Bit Value |OFF |ON // the microphone
  gain:3: bit field @2+3 DE = 5 // steps of 3 dB
 mode: enum @4+1 NC = 3:SPEAKER |HANDSET |SPEAKER
 letter: char @5+1 DE = 65
 taps: array @6+4 D-
  taps[0]: array @6+2 D-
   taps[0][0]: char @6+1 DE = 1
   taps[0][1]: char @7+1 DE = 2
  taps[1]: array @8+2 D-
   taps[1][0]: char @8+1 DE = 3
   taps[1][1]: char @9+1 DE = -4
 band: struct @12+4 D- // where it is loudest
  low: short @12+2 DE = -2
  high: short @14+2 DE = 9
 route: union @16+4 DC = pin (union: size 4) |pin |range
  pin: int @16+4 DE = -2147483648
 scale: float @20+4 DE = 0x3f800000
 played: unsigned long long @24+8 DE = 18446744073709551615
)") << path;
    EXPECT_EQ(copy, record);
  }
}

TEST_F(NvramTreeTest, ReadsTexts) {
  Open(kNvramDatabase);
  const struct {
    const char* node;
    const char* text;
    char mode;
    const char* shown;  // null when the text is refused
  } kCases[] = {
      {"volume", "-1", 'H', "0xffff"},
      {"volume", "0x1FfFe", 'D', "65534"},
      {"volume", "'A'", 'C', "0x0041"},
      {"volume", "7", 'N', "0x0041"},
      {"volume", "4294967296", 'D', "65535"},
      {"volume", "0X10", 'D', nullptr},
      {"volume", "1-", 'D', nullptr},
      {"volume", "", 'D', nullptr},
      {"pin", "2147483648", 'D', "2147483647"},
      {"pin", "'\xFF'", 'D', "-1"},
      {"letter", "0x41", 'C', "'A'"},
      {"letter", "''", 'C', "''"},
      {"letter", "'AB'", 'C', nullptr},
      {"scale", "1", 'N', "0x00000001"},
      {"played", "10", 'H', "0x000000000000000a"},
      {"mode", "SPEAKER", 'N', "3:SPEAKER"},
      {"mode", "9:Invalid Enum", 'N', "9:Invalid Enum"},
      {"mode", "4:SPEAKER", 'N', nullptr},
      {"mode", "Invalid Enum", 'N', nullptr},
      {"gain:3", "-3", 'H', "0x05"},
      {"gain:3", "8", 'D', nullptr},
      {"muted:2", "ON", 'N', "ON"},
      {"muted:2", "0x03:Invalid Bit Value", 'H', "0x03:Invalid Bit Value"},
      {"muted:2", "01 03 :Invalid Bit Value", 'C', nullptr},  // as a wide field shows it
      {"muted:2", "1", 'N', nullptr},
      {"taps", "1", 'D', nullptr},
      {"band", "1", 'D', nullptr},
  };
  for (const auto& [name, text, mode, shown] : kCases) {
    SCOPED_TRACE(std::string(name) + " = " + text);
    Record record(32, 0x11);
    NvramTreeNode* const node = Find(root_, name);
    NvramTree_SetMode(node, mode);
    EXPECT_EQ(NvramTree_SetValue(record.data(), nullptr, tree_, node, text), shown != nullptr);
    if (shown != nullptr) {
      EXPECT_STREQ(NvramTree_GetValue(tree_, node, record.data()), shown);
    } else {
      EXPECT_EQ(record, Record(32, 0x11));
    }
  }
}

TEST_F(NvramTreeTest, KeepsValuesWhoseNamesAreShortOfThem) {
  Open(ChangedNvramDatabase(folder_, {{R"(description="ON"/>)", R"(description="ON"/>
                                          <Value value="2" description="OFF"/>)"},
                                      {R"(key="HANDSET" value="0")", R"(key="NONE" value="-1")"}}));
  Record record(32, 0xFF);
  record[2] = 2;
  const Record before = record;
  for (const auto& [name, shown] : {std::pair{"muted:2", "OFF"}, {"mode", "255:NONE"}}) {
    NvramTreeNode* const node = Find(root_, name);
    EXPECT_STREQ(NvramTree_GetValue(tree_, node, record.data()), shown);
    EXPECT_TRUE(NvramTree_SetValue(record.data(), nullptr, tree_, node, shown));
    EXPECT_EQ(record, before);
  }
}

TEST_F(NvramTreeTest, SelectsAUnionsMemberInOneRecordAlone) {
  Open(ChangedNvramDatabase(folder_, {{R"(type_name="route_union"/>)", R"(type_name="route_union">
      <Bits name="side" byte_offset="18" bit_count="1"/></Field>)"}}));
  NvramTreeLid* other = NvramTree_NewLID(tree_, kWideLid);
  NvramTreeNode* const route = Find(root_, "route");
  NvramTreeNode* const pin = Find(route, "pin");
  EXPECT_TRUE(NvramTree_SetValue(nullptr, nullptr, tree_, route, "range"));
  EXPECT_STREQ(NvramTree_GetValue(tree_, route, nullptr), "range (union: size 4)");
  NvramTreeNode* const side = Find(route, "side:1");
  EXPECT_EQ(NvramTree_GetOffset(side), 18);
  EXPECT_TRUE(NvramTree_SetValue(nullptr, nullptr, tree_, route, "range (union: size 4)"));
  EXPECT_EQ(Find(route, "side:1"), side);  // with its mode and mark
  EXPECT_STREQ(NvramTree_GetName(pin), "pin");
  EXPECT_NE(Find(NvramTree_GetRecStruct(records_, 1), "pin"), nullptr);
  EXPECT_TRUE(NvramTree_SetValue(nullptr, nullptr, tree_, route, "none"));
  EXPECT_EQ(NvramTree_GetChildCount(route), 0u);
  NvramTree_DeleteLID(&other);
}

TEST_F(NvramTreeTest, LeavesOutWhatNeverEndsOrLeavesTheRecord) {
  Open(ChangedNvramDatabase(folder_, {{R"(<Field name="scale")", R"(
          <Field name="self" offset="0" size="32" type="struct" type_name="audio_struct"/>
          <Field name="ring" offset="0" size="4" type="int" type_name="ring_t" is_typedef="true"/>
          <Field name="rows" offset="0" size="4" type="int" type_name="rows_t" is_typedef="true"/>
          <Field name="over" offset="30" size="2" type="struct" type_name="band_t"/>
          <Field name="lost" offset="0" size="4" type="enum" type_name="none"/>
          <Field name="scale")"},
                                      {"<Typedefs>", R"(<Typedefs>
          <Typedef name="ring_t" size="4" defined_type_name="ring_t"/>
          <Typedef name="rows_t" size="4" defined_type_name="rows_t" defined_array_sizes="1"/>)"}}));
  for (const char* name : {"self", "ring", "rows[0]", "over", "lost"}) {
    EXPECT_EQ(Find(root_, name), nullptr) << name;
  }
  EXPECT_NE(Find(root_, "played"), nullptr);
}

TEST_F(NvramTreeTest, ListsLidsAndCommands) {
  Open(ChangedNvramDatabase(folder_, {{"<Structs>", R"(<Structs>
          <Struct name="big_struct" size="64001"/><Struct name="a_req_id_struct" size="1"/>
          <Struct name="b_req_id_struct" size="1"/><Struct name="b_cnf_id_struct" size="64000"/>
          <Struct name="big_req_param_struct" size="1"/><Struct name="big_cnf_param_struct" size="1"/>
          <Struct name="b_req_id_req_param_struct" size="1"/>)"},
                                      {"<Enums>", R"(<Enums><Enum name="big_cmd_enum_type"/>
          <Enum name="a_req_id_cmd_enum_type"/><Enum name="b_req_id_cmd_enum_type"/>
          <Enum name="all"><Enumerator key="A_REQ_ID" value="1"/><Enumerator key="Big" value="2"/>
          <Enumerator key="B_REQ_ID" value="3"/></Enum>)"}}));
  EXPECT_EQ(NvramTree_GetCmdCatCount(tree_, "all"), 1);
  EXPECT_STREQ(NvramTree_GetCmdCat(tree_, "all", 0), "B_REQ_ID");
  EXPECT_STREQ(NvramTree_GetCmdCat(tree_, "all", -1), "");
  EXPECT_EQ(NvramTree_GetCmdTypeCount(tree_, "all"), 1);
  EXPECT_STREQ(NvramTree_GetCmdType(tree_, "all", 0), "Big");
  EXPECT_EQ(NvramTree_GetEnumValue(tree_, "all", "Big"), 2);
  EXPECT_EQ(NvramTree_GetEnumValue(tree_, "all", "big"), -1);
  EXPECT_EQ(NvramTree_GetStructSize(tree_, "band_t"), 4);
  EXPECT_EQ(NvramTree_GetTypeDefOffset(tree_, "audio_struct", "taps"), 6);
  EXPECT_EQ(NvramTree_GetTypeDefSize(tree_, "audio_struct", "taps"), 4);

  EXPECT_EQ(NvramTree_GetNextLID(tree_, nullptr), nullptr);
  ASSERT_TRUE(NvramTree_Start2GetAllLIDs(tree_));
  std::string lids;
  unsigned number;
  while (const char* name = NvramTree_GetNextLID(tree_, &number)) {
    NvramTreeLid* records = NvramTree_NewLID(tree_, name);
    const int count = NvramTree_GetRecCount(records);
    lids += sys::Format("%x: %d*%d %s, ", number, count, NvramTree_GetRecSize(records),
                        NvramTree_GetName(NvramTree_GetRecStruct(records, count - 1)));
    EXPECT_EQ(NvramTree_GetRecStruct(records, count), nullptr);
    NvramTree_DeleteLID(&records);
  }
  EXPECT_EQ(lids, "1234: 2*32 audio_struct, 9: 1*16 , 2: 4*8 octet_struct, 11234: 1*4 band_t, ");
  EXPECT_EQ(NvramTree_NewLID(tree_, nullptr), nullptr);

  NvramTree_DeleteLID(&records_);
  records_ = NvramTree_NewGprfStruct(tree_, "audio_struct");
  EXPECT_EQ(NvramTree_GetChildCount(NvramTree_GetRecStruct(records_, 0)), 9u);
  EXPECT_EQ(Find(NvramTree_GetRecStruct(records_, 0), "gain:3"), nullptr);
  NvramTree_DeleteLID(&records_);
  NvramTree_Delete(&tree_);
  EXPECT_EQ(NvramTree_New(number_), nullptr);
  EXPECT_EQ(NvramTree_New(8), nullptr);
}

}  // namespace
