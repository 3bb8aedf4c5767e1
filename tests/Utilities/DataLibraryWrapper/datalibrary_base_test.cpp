#include "Utilities/DataLibraryWrapper/datalibrary_base.h"

#include <gtest/gtest.h>

#include <string>

#include "System/file.h"
#include "Utilities/DataLibraryWrapper/demo_database.h"
#include "support/scratch_folder.h"

namespace {

std::string Container() { return *edb::WriteDatabase(*DataLibraryOpenDB::Load(kDemoXml)); }

// Every operation answers the same on an XML database and on a container.
class DatalibraryBase : public testing::TestWithParam<bool> {
 protected:
  ~DatalibraryBase() override { EXPECT_EQ(DLCloseDB(db_), 0); }

  edb::StructDef* Struct(const char* name) { return DLGetResolvedDef(db_, 0, name, 1); }

  const std::string stored_ = GetParam() ? Container() : kDemoXml;
  edb::DatabaseHandle* const db_ = DLOpenDBFromBuffer(stored_.data(), stored_.size());
};
INSTANTIATE_TEST_SUITE_P(, DatalibraryBase, testing::Bool(), [](const auto& is_container) {
  return is_container.param ? "EDB" : "OpenDB";
});

TEST_P(DatalibraryBase, OpensFiles) {
  const ScratchFolder folder;
  const std::string path = folder / "database";
  ASSERT_TRUE(sys::ReplaceFile(path, stored_));
  EXPECT_EQ(DLCheckDBFile(path.c_str()), 0);
  edb::DatabaseHandle* const opened = DLOpenDBFromFile(path.c_str());
  EXPECT_EQ(DLGetNvramLidTable(opened)->size(), 2u);
  DLCloseDB(opened);
  EXPECT_EQ(DLOpenDBFromFile((folder / "nothing").c_str()), nullptr);
  EXPECT_EQ(DLOpenDBFromFile(nullptr), nullptr);
  EXPECT_EQ(DLCheckDBFile(nullptr), -1);
  EXPECT_EQ(DLCloseDB(nullptr), -1);
}

TEST_P(DatalibraryBase, PlatformInformation) {
  char text[32] = "before";
  EXPECT_EQ(DLGetPlatformInformation(db_, "@DB_SIG", text, sizeof text), 0);
  EXPECT_STREQ(text, "before");
  EXPECT_EQ(DLGetPlatformInformation(db_, "TARGET_SW_VERSION_FOR_TRAWLIX", text, sizeof text), 0);
  EXPECT_STREQ(text, "SIM.V1 & more");
  EXPECT_EQ(DLGetPlatformInformation(db_, "@PROJECT_NAME@QBT", text, 3), 0);
  EXPECT_STREQ(text, "DE");
  EXPECT_EQ(DLGetPlatformInformation(db_, "@PROJECT_NAME@QBT", text, 0), -1);
}

TEST_P(DatalibraryBase, StructsAndTheirMembers) {
  edb::StructDef* const pm = Struct("demo_pm_t");
  ASSERT_NE(pm, nullptr);
  EXPECT_EQ(DLGetStructDefSize(pm), 8);
  EXPECT_EQ(DLGetStructDefType(pm), 1);
  EXPECT_EQ(DLGetStructDefType(DLGetResolvedDef(db_, 0, "demo_u", 2)), 2);
  EXPECT_EQ(DLGetStructDefAlignment(pm), 0);
  EXPECT_EQ(DLGetStructDefPointerCount(pm), 0u);

  edb::StructMemberIterator* const member = DLGetFirstMemberDef(pm);
  EXPECT_STREQ(DLGetMemberDefName(DLGetIteratorMemberDef(member)), "power");
  EXPECT_EQ(DLGetNextMemberDef(pm, member), 0);
  EXPECT_EQ(DLGetIteratorMemberDef(member), DLGetStructDefMemberDef(pm, "gain"));
  EXPECT_EQ(DLGetNextMemberDef(pm, member), -1);
  EXPECT_STREQ(DLGetMemberDefDescription(DLGetIteratorMemberDef(member)), "in dB");
  EXPECT_EQ(DLFreeMemberIterator(member), 0);

  const edb::Declaration* const tab = DLGetStructDefMemberDef(Struct("demo_rec"), "tab");
  std::int32_t extents[2];
  std::uint32_t room = 1;
  EXPECT_EQ(DLGetMemberDefDimensions(tab, extents, &room), -1);
  room = DLGetMemberDefDimensionCount(tab);
  EXPECT_EQ(DLGetMemberDefDimensions(tab, extents, &room), 0);
  EXPECT_EQ(extents[0] * 10 + extents[1], 23);
  char declarator[8];
  EXPECT_EQ(DLGetMemberDefDeclarator(tab, declarator, 6), -2);
  EXPECT_EQ(DLGetMemberDefDeclarator(tab, declarator, sizeof declarator), 0);
  EXPECT_STREQ(declarator, "[2][3]");
  EXPECT_EQ(DLGetMemberDefType(tab), type_word::kShort | 2u << type_word::kDimensionShift);
  EXPECT_EQ(DLGetMemberDefSize(tab), 12);
  EXPECT_EQ(DLGetMemberDefOffset(tab), 8);
  EXPECT_EQ(DLGetMemberDefAlignment(tab), 0);

  EXPECT_STREQ(DLGetMemberDefTypeName(DLGetDefByName(db_, 0, "demo_pm_t")), "demo_pm2_t");
  EXPECT_STREQ(DLGetMemberDefTypeName(DLResolveTypedef(db_, 0, "demo_pm_t")), "demo_pm");
}

TEST_P(DatalibraryBase, PathsAndValues) {
  EXPECT_EQ(DLGetMemberOffsetByPath(db_, "demo_rec", "tab[1][2]", 0, 1), 18);
  edb::Declaration* const row = DLGetMemberDefByPath(db_, "demo_rec", "tab");
  EXPECT_EQ(DLDropMemberDefDimension(row), 0);
  EXPECT_EQ(DLGetMemberDefSize(row), 6);
  EXPECT_EQ(DLDropMemberDefDimension(row), 0);
  EXPECT_EQ(DLGetMemberDefSize(row), 2);
  EXPECT_EQ(DLFillMemberDefByPath(db_, "demo_pm", "gain", 0, 1, row), 0);
  EXPECT_EQ(DLFillMemberDefByPath(db_, "demo_pm", "no_gain", 0, 1, row), -1);
  EXPECT_EQ(DLGetMemberDefByPath(db_, "demo_pm", "no_gain"), nullptr);

  char buffer[8] = {};
  const std::int16_t written = -3;
  EXPECT_EQ(DLSetMemberValue(row, buffer, edb::kEdbInt16, &written, true, db_), 0);
  std::uint32_t type = edb::kEdbInt32;
  std::int32_t read = 0;
  EXPECT_EQ(DLGetMemberValue(row, buffer, &type, &read, true, db_), 0);
  EXPECT_EQ(static_cast<std::int16_t>(read), written);
  EXPECT_EQ(type, edb::kEdbInt16);
  DLReleaseDef(row);
}

TEST_P(DatalibraryBase, Enums) {
  const edb::EnumDef* const mode = DLGetEnumDef(db_, 0, 4, "demo_mode");
  std::int32_t value = 0;
  EXPECT_EQ(DLGetEnumValue(mode, "MODE_OFF", &value), 0);
  EXPECT_EQ(value, -1);
  EXPECT_EQ(DLGetEnumValue(mode, "MODE_NONE", &value), -1);
  char name[16];
  EXPECT_EQ(DLGetEnumName(mode, name, sizeof name, 3), 0);
  EXPECT_STREQ(name, "MODE_ON");
  EXPECT_EQ(DLGetEnumName(mode, name, 7, 3), -2);
  EXPECT_EQ(DLGetEnumName(mode, name, sizeof name, 4), -1);
  EXPECT_EQ(DLGetEnumNameUnbounded(mode, name, -1), 0);
  EXPECT_STREQ(name, "MODE_OFF");

  edb::EnumDef* const other = DLGetEnumDef(db_, 0, 4, "other_mode");
  edb::EnumItemIterator* const item = DLGetFirstEnumerator(other);
  const char* text = nullptr;
  std::uint32_t length = 0;
  EXPECT_EQ(DLGetEnumerator(item, &text, &value), 0);
  EXPECT_EQ(value, 4);
  EXPECT_EQ(DLGetEnumeratorAndLength(item, &text, &length, &value), 0);
  EXPECT_EQ(std::string(text, length), "MODE_ON");
  EXPECT_EQ(DLGetNextEnumerator(other, item), -1);
  EXPECT_EQ(DLFreeEnumeratorIterator(item), 0);
}

TEST_P(DatalibraryBase, DefinitionsOfTheCallersOwn) {
  auto* const copy = dynamic_cast<edb::StructDef*>(DLCloneDef(Struct("demo_pm")));
  ASSERT_NE(copy, nullptr);
  auto* const member = dynamic_cast<edb::Declaration*>(DLNewDef(0));
  EXPECT_EQ(DLSetMemberDefSize(member, 4), 0);
  EXPECT_EQ(DLSetMemberDefType(member, type_word::kStruct), 0);
  EXPECT_EQ(DLSetMemberDefTypeName(member, "demo_pm"), 0);
  EXPECT_EQ(DLClearStructDefMemberDef(copy), 0);
  EXPECT_EQ(DLAddStructDefMemberDef(copy, member), 0);
  EXPECT_EQ(DLSetStructDefName(copy, "copy"), 0);
  EXPECT_EQ(DLSetStructDefSize(copy, 4), 0);
  EXPECT_EQ(DLSetStructDefPointerCount(copy, 1), 0);
  EXPECT_EQ(DLSetStructDefAlignment(copy, 4), 0);
  EXPECT_EQ(DLSetStructDefType(copy, 3), -1);
  EXPECT_EQ(copy->members.size(), 1u);
  EXPECT_EQ(DLGetStructDefSize(Struct("demo_pm")), 8) << "the database keeps its own";
  DLResetStructDef(copy);
  EXPECT_EQ(DLGetStructDefSize(copy), 0);

  edb::Definition* const clone = DLCloneMemberDef(member);
  edb::Definition* const empty = DLNewMemberDef();
  edb::Definition* const new_union = DLNewDef(2);
  EXPECT_EQ(DLGetStructDefType(dynamic_cast<edb::StructDef*>(new_union)), 2);
  for (edb::Definition* own : {static_cast<edb::Definition*>(copy), clone, empty, new_union,
                               static_cast<edb::Definition*>(member)}) {
    DLReleaseDef(own);
  }
  DLReleaseDef(Struct("demo_pm"));
  EXPECT_NE(Struct("demo_pm"), nullptr) << "not the caller's to release";
}

TEST(XmlDatabase, TellsWhyAPathLeadsNowhere) {
  const auto database = DataLibraryOpenDB::Load(kDemoXml);
  const struct {
    const char* type;
    const char* path;
    int result;
  } cases[] = {
      {"demo_u", "pm.gain", 4},
      {"demo_rec", "tab[][1]", 10},
      {"demo_rec", "tab", 8},
      {"demo_list", "pm[2].gain", 20},
      {"demo_rec", nullptr, -1},
      {"no_such_type", "gain", -2},
      {"demo_mode", "gain", -3},
      {"demo_list", "next.gain", -3},
      {"demo_rec", "tab[1", -4},
      {"demo_rec", "body..pm", -4},
      {"demo_rec", "body.", -4},
      {"demo_rec", "gain", -5},
      {"demo_rec", "tab[1]", -5},
      {"demo_list", "pm.gain", -6},
      {"demo_rec", "tab[1][3]", -7},
      {"demo_rec", "tab[-1][0]", -7},
      {"demo_rec", "tab[4294967296][0]", -7},
  };
  for (const auto& [type, path, result] : cases) {
    SCOPED_TRACE(path != nullptr ? path : "");
    EXPECT_EQ(DLGetMemberOffsetByPath(database.get(), type, path, 0, 1), result);
    edb::Declaration* const member = DLGetMemberDefByPath(database.get(), type, path);
    EXPECT_EQ(member != nullptr, result >= 0);
    DLReleaseDef(member);
  }
}

}  // namespace
