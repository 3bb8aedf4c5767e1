#include "MessageDatabase/Edb/traces.h"

#include <gtest/gtest.h>

#include <string>

namespace edb {
namespace {

TEST(EdbTraces, DefinitionsOfChunkedDatabasesAreFixed) {
  const auto database = LDDBImp().CreateDatabase();
  TraceDef* trace = EdbCreateTraceDef();
  EdbSetTraceDefId(trace, 5);
  EdbSetTraceDefName(trace, "name");
  const TraceField field = {{1, 0, 0, 1}, 143, 255, std::string(1500, 'x')};
  EXPECT_EQ(EdbAddTraceField(trace, &field), 0);
  EXPECT_EQ(EdbAddTraceDef(database.get(), trace), 0);
  EXPECT_EQ(EdbAddTraceDef(database.get(), trace), -1);
  EdbDeleteTraceDef(trace);
  FinishLoading(*database);

  trace = EdbFindTraceDef(database.get(), 5);
  TraceField found;
  EXPECT_EQ(EdbGetTraceField(trace, 0, &found), 0);
  EXPECT_EQ(found, field);
  EXPECT_EQ(EdbGetTraceField(trace, 1, &found), -1);
  EXPECT_EQ(EdbSetTraceDefName(trace, "other"), -5);
  EXPECT_EQ(EdbClearTraceFields(trace), -5);
  EXPECT_EQ(EdbResetTraceDef(trace), -1);
  std::uint32_t id = 0;
  EXPECT_EQ(EdbGetNameIndexValue(database.get(), "name", 0, &id), 0);
  EXPECT_EQ(id, 5u);
  EXPECT_EQ(EdbRemoveTraceDef(database.get(), 6), 0);
  database->form = DatabaseForm::kPlain;
  EXPECT_EQ(EdbRemoveTraceDef(database.get(), 6), -1);
}

TEST(EdbTraces, EntriesKnowTheirKinds) {
  CatalogEntry entry;
  for (std::uint32_t kind = 0; kind < 11; ++kind) {
    const bool is_kind = kind != 3 && kind != 10;
    EXPECT_EQ(EdbSetEntryKind(&entry, kind), is_kind ? 0 : -1);
    EXPECT_EQ(EdbGetEntryKind(&entry), kind == 3 ? 2 : kind == 10 ? 9 : kind);
  }
  for (const std::uint32_t stored : {4u, 0xFFFFFFFFu}) {
    entry.kind = stored;
    EXPECT_EQ(EdbGetEntryKind(&entry), 0u);
  }
  EntryField field;
  field.code_b = 9;
  EXPECT_EQ(EdbAddEntryField(&entry, &field), -1);
}

CatalogGroup MakeGroup(const char* name, int entry_count) {
  CatalogGroup group;
  group.name = name;
  for (int i = 0; i < entry_count; ++i) {
    CatalogEntry entry;
    entry.name = name + std::to_string(i);
    EdbAddGroupEntry(&group, &entry);
  }
  return group;
}

TEST(EdbTraces, CompactIdsAreDense) {
  DatabaseHandle database;
  std::uint16_t id = 0, group = 0, entry = 0;
  EXPECT_EQ(EdbGetCompactId(nullptr, 3, 2, &id), 0);
  EXPECT_EQ(id, 515);
  EXPECT_EQ(EdbSplitCompactId(nullptr, 515, &group, &entry), 0);
  EXPECT_EQ(group * 10 + entry, 32);
  EXPECT_FALSE(EdbGetCatalogWriteSwitch(&database));

  const struct {
    const char* name;
    int entries;
    int next_id;
  } groups[] = {{"a", 3, 10}, {"b", 10, 20}, {"c", 0, 29}, {"d", 11, 49}};
  for (const auto& g : groups) {
    const CatalogGroup added = MakeGroup(g.name, g.entries);
    EXPECT_EQ(EdbAddCatalogGroup(&database, &added), 0);
    EXPECT_EQ(EdbSplitCompactId(&database, g.next_id - 1, &group, &entry), 0) << g.name;
    EXPECT_EQ(EdbSplitCompactId(&database, g.next_id, &group, &entry), -1) << g.name;
  }
  EXPECT_EQ(EdbGetCompactId(&database, 1, 0, &id), 0);
  EXPECT_EQ(id, 10);
  EXPECT_TRUE(EdbGetCatalogWriteSwitch(&database));
  EXPECT_STREQ(EdbGetEntryName(EdbEntryOfCompactId(&database, 10)), "b0");
  EXPECT_EQ(EdbEntryOfCompactId(&database, 3), nullptr);  // is kept free
  EXPECT_EQ(EdbGetShortIndexValue(&database, "d1", 0, &id), 0);
  EXPECT_EQ(id, 30);

  const CatalogGroup larger = MakeGroup("a", 12), unknown = MakeGroup("e", 1);
  EXPECT_EQ(EdbReplaceCatalogGroup(&database, &larger), 0);
  EXPECT_STREQ(EdbGetEntryName(EdbEntryOfCompactId(&database, 50)), "a11");
  EXPECT_EQ(EdbReplaceCatalogGroup(&database, &unknown), -1);

  const Catalog before = database.image.catalog;
  const CatalogGroup huge = MakeGroup("f", 65500);
  EXPECT_EQ(EdbAddCatalogGroup(&database, &huge), -1);
  EXPECT_TRUE(database.image.catalog == before);
}

// Its entries would otherwise get other ids than the target's.
TEST(EdbTraces, CataloguesWithoutIdsStayWithout) {
  DatabaseHandle database;
  database.image.catalog.groups.push_back(MakeGroup("a", 3));
  const CatalogGroup added = MakeGroup("b", 3);
  EXPECT_EQ(EdbAddCatalogGroup(&database, &added), 0);
  EXPECT_STREQ(EdbGetEntryName(EdbEntryOfCompactId(&database, 2 * 256 + 1)), "b2");
}

}  // namespace
}  // namespace edb
