/*
 * Tests the C-style functions on the smaller tables of a database: code entries, declaration
 * entries, flags, texts, field sets and section attributes. Most cases fill a table through its
 * add function, then read it back by key or iterator. They pin down the return codes, the walking
 * order and who owns a record.
 */
#include "MessageDatabase/Edb/tables.h"

#include <gtest/gtest.h>

#include <string>

#include "MessageDatabase/Edb/traces.h"
#include "MessageDatabase/sample_image.h"

namespace edb {
namespace {

// Calls an operation without anything to work on.
template <class Result, class... Arguments>
void CallWithNothing(Result (*operation)(Arguments...)) {
  // Each argument is value-initialized: pointers become null and numbers zero. The result is
  // ignored, so the call only has to return.
  operation(Arguments{}...);
}

TEST(EdbTables, NothingIsNoError) {
  // The fold runs the operations from left to right. Each keeps its own function type, so
  // signatures may differ within one call.
  const auto call = [](auto... operations) { (CallWithNothing(operations), ...); };
  // One of each kind, and all that do more than their kind.
  call(EdbResetCodeEntry, EdbDeleteCodeEntry, EdbGetCodeEntryName, EdbGetCodeEntryNumber,
       EdbGetCodeEntrySwitch, EdbSetCodeEntryName, EdbSetCodeEntrySwitch, EdbGetItemCount,
       EdbGetItem, EdbAddItem, EdbClearItems, EdbFindDeclEntry, EdbAddDeclEntry, EdbFirstDeclEntry,
       EdbNextDeclEntry, EdbFreeDeclEntryIterator, EdbDeclEntryAt, EdbCodeEntryKeyAt);
  call(EdbGetTraceField, EdbRemoveTraceDef, EdbGetNameIndexCount, EdbGetNameIndexValue,
       EdbGetEntryKind, EdbSetEntryKind, EdbGetEntryField, EdbAddEntryField, EdbSetEntryFieldNumber,
       EdbGetGroupRange, EdbGetGroupKind, EdbSetGroupKind, EdbAddGroupEntry, EdbAddCatalogGroup,
       EdbReplaceCatalogGroup, EdbGetCompactId, EdbSplitCompactId, EdbEntryOfCompactId,
       EdbGetShortIndexCount, EdbGetShortIndexValue);
  call(EdbGetDeclEntryDeclaration, EdbGetDeclEntryValues, EdbCreateFlagEntry, EdbGetFlagEntryFlag,
       EdbSetFlagEntryFlag, EdbSetFlagName, EdbGetFlagEntryTable, EdbRemoveFlagEntry,
       EdbResetItemEntry, EdbGetItemGroupMask, EdbSetItemGroupMask, EdbGetLidNumber, EdbGetLidName,
       EdbGetLidFormatName, EdbMergeLidTable, EdbFindPairText, EdbAddPairText, EdbRemovePairText,
       EdbPairTextAt, EdbFindTripleText, EdbAddTripleText, EdbRemoveTripleText, EdbTripleTextAt);
  call(EdbGetFieldEntryText, EdbGetFieldEntryValues, EdbSetFieldEntryText, EdbSetFieldEntryValues,
       EdbSetFieldGroupKind, EdbGetFieldSetInfo, EdbGetFieldSetGroupCount, EdbGetFieldSetGroupInfo,
       EdbGetFieldSetEntryCount, EdbGetFieldSetEntryText, EdbGetFieldSetEntryValues,
       EdbAddSectionAttribute, EdbGetSectionAttribute, EdbFirstSectionAttribute,
       EdbNextSectionAttribute, EdbFreeAttributeIterator, EdbSectionAttributeAt);
  EXPECT_EQ(EdbGetCodeEntryNumber(nullptr), -1);
  // With no group the kind reads as 1, not as 0 or -1.
  EXPECT_EQ(EdbGetGroupKind(nullptr), 1u);
}

TEST(EdbTables, RecordsAreMadeFilledAndStored) {
  DatabaseHandle database;
  CodeEntry* entry = EdbCreateCodeEntry();
  EXPECT_EQ(EdbSetCodeEntryName(entry, "name"), 0);
  // The null name is refused and leaves the earlier one in place, as the lookup below confirms.
  EXPECT_EQ(EdbSetCodeEntryName(entry, nullptr), -1);
  EXPECT_EQ(EdbSetCodeEntryNumber(entry, 7), 0);
  // The byte is read back as signed, so 0xFF comes out as -1. The switch is kept as on or off, so
  // 5 comes out as 1.
  EXPECT_EQ(EdbSetCodeEntryByte(entry, 0xFF), 0);
  EXPECT_EQ(EdbSetCodeEntrySwitch(entry, 5), 0);
  EXPECT_EQ(EdbAddCodeEntry(&database, entry), 0);
  // Number 7 is taken by now, and a second entry under it is refused instead of replacing the
  // first.
  EXPECT_EQ(EdbAddCodeEntry(&database, entry), -1);
  // The database keeps a copy of its own. The caller still has to free the entry it created, and
  // the stored one outlives it.
  EdbDeleteCodeEntry(entry);

  CodeEntry* found = EdbFindCodeEntry(&database, 7);
  // Deleting a record that belongs to the database does nothing, so `found` stays usable below.
  EdbDeleteCodeEntry(found);  // isn't ours
  EXPECT_STREQ(EdbGetCodeEntryName(found), "name");
  EXPECT_EQ(EdbGetCodeEntryByte(found), -1);
  EXPECT_EQ(EdbGetCodeEntrySwitch(found), 1);
  EXPECT_EQ(EdbFindCodeEntry(&database, 8), nullptr);
}

TEST(EdbTables, IteratorsPassOverWhatIsGone) {
  DatabaseHandle database;
  // Added out of order on purpose: the walk goes by name, so it starts at "a".
  for (const char* name : {"c", "a", "d", "b"}) {
    DeclEntry entry;
    entry.name = name;
    EdbAddDeclEntry(&database, &entry);
  }
  auto* iterator = EdbFirstDeclEntry(&database);
  EXPECT_STREQ(EdbGetDeclEntryName(EdbDeclEntryAt(iterator)), "a");
  database.image.decl_entries.erase("a");
  database.image.decl_entries.erase("b");
  // An iterator on an erased entry yields null instead of a dangling pointer.
  EXPECT_EQ(EdbDeclEntryAt(iterator), nullptr);
  // The step goes on from "a" although "a" itself is gone, and passes over the erased "b" to "c".
  EXPECT_EQ(EdbNextDeclEntry(&database, iterator), 0);
  EXPECT_STREQ(EdbGetDeclEntryName(EdbDeclEntryAt(iterator)), "c");
  EdbClearDeclEntries(&database);
  EXPECT_EQ(EdbNextDeclEntry(&database, iterator), -1);
  // An iterator that has run out, even over a cleared table, is still the caller's to free.
  EXPECT_EQ(EdbFreeDeclEntryIterator(iterator), 0);
  EXPECT_EQ(EdbFirstDeclEntry(&database), nullptr);
}

TEST(EdbTables, FlagsHaveNamesInCommon) {
  DatabaseHandle database;
  // Before the first name is set there is none to return. Afterwards the numbers up to 15 have
  // one, empty where nothing was set, as 15 shows.
  EXPECT_EQ(EdbGetFlagName(&database, 3), nullptr);
  EXPECT_EQ(EdbSetFlagName(&database, 3, "third"), 0);
  EXPECT_EQ(EdbSetFlagName(&database, 16, "none"), -1);
  EXPECT_STREQ(EdbGetFlagName(&database, 3), "third");
  EXPECT_STREQ(EdbGetFlagName(&database, 15), "");

  FlagEntry entry;
  // A flag is on or off, so 2 is stored as 1. Numbers run from 0 to 15; 16 can't be set and reads
  // as 0.
  EXPECT_EQ(EdbSetFlagEntryFlag(&entry, 15, 2), 0);
  EXPECT_EQ(EdbSetFlagEntryFlag(&entry, 16, 1), -1);
  EXPECT_EQ(EdbGetFlagEntryFlag(&entry, 15), 1);
  EXPECT_EQ(EdbGetFlagEntryFlag(&entry, 16), 0);
}

TEST(EdbTables, TextsAreFoundByAllPartsOfTheirKey) {
  DatabaseHandle database;
  EXPECT_EQ(EdbAddTripleText(&database, "a", "b", "one", 1), 0);
  // The number is part of the key, so this stands beside the first text. The next call repeats the
  // whole key and is refused, which leaves "two" in place.
  EXPECT_EQ(EdbAddTripleText(&database, "a", "b", "two", 2), 0);
  EXPECT_EQ(EdbAddTripleText(&database, "a", "b", "again", 2), -1);
  EXPECT_STREQ(EdbFindTripleText(&database, "a", "b", 2), "two");
  EXPECT_EQ(EdbFindTripleText(&database, "a", "b", 3), nullptr);
  EXPECT_EQ(EdbRemoveTripleText(&database, "a", "b", 3), -1);

  EdbAddPairText(&database, "b", "a", "second");
  EdbAddPairText(&database, "a", "z", "first");
  auto* iterator = EdbFirstPairText(&database);
  const char *text1, *value, *text2;
  EXPECT_EQ(EdbPairTextAt(iterator, &text1, &value, &text2), 0);
  // The walk is ordered by the first text, so ("a", "z") comes before ("b", "a") although it was
  // added later.
  EXPECT_EQ(std::string(text1) + text2 + value, "azfirst");
  EdbFreePairTextIterator(iterator);
}

TEST(EdbTables, FieldSetsNameTheStructOfTheirMessage) {
  DatabaseHandle database;
  TypeEnvironment& types = database.image.Environment(0);
  types.structs["S"] = MakeStruct("S", 0, {});
  types.typedefs["S_t"] = MakeMember(type_word::kStruct, "", 0, 0, {}, "S");
  // The struct of message 1 is reached in two steps: the message names the typedef `S_t`, which in
  // turn names `S`.
  types.messages[1] = MakeMember(type_word::kTypedef, "", 0, 0, {}, "S_t");
  types.messages[2] = MakeMember(type_word::kInt, "", 0, 0);
  const char *a, *b, *c, *struct_name = nullptr;
  std::uint32_t number;
  // The sets refer to messages 1, 2 and 3. The first leads to `S`; the second is an int, which
  // succeeds without a struct name; the third message doesn't exist and gives -1. `struct_name`
  // keeps its value between rounds, so the null expected in the second shows that the call clears
  // it.
  for (std::uint32_t i = 0; i < 3; ++i) {
    FieldSet set;
    set.number1 = i + 1;
    EXPECT_EQ(EdbAddFieldSet(&database, &set), 0);
    EXPECT_EQ(EdbGetFieldSetInfo(&database, i, &a, &c, &number, &b, &struct_name), i < 2 ? 0 : -1);
    EXPECT_STREQ(struct_name, i == 0 ? "S" : nullptr);
  }
  // Three sets were added, so index 3 lies just past the end.
  EXPECT_EQ(EdbGetFieldSetInfo(&database, 3, &a, &c, &number, &b, &struct_name), -1);
}

TEST(EdbTables, OnlyChunkedDatabasesHaveAttributes) {
  const char* value = nullptr;
  DatabaseHandle plain;
  EXPECT_EQ(EdbAddSectionAttribute(&plain, "S", "k", "1"), -1);
  // A database from LDDBImp can take attributes, unlike the plain handle above.
  const auto database = LDDBImp().CreateDatabase();
  EXPECT_EQ(EdbGetSectionAttribute(database.get(), "S", "k", &value), -1);
  EXPECT_EQ(EdbAddSectionAttribute(database.get(), "S", "k", "1"), 0);
  // A key that is already there is refused and keeps its value, "1".
  EXPECT_EQ(EdbAddSectionAttribute(database.get(), "S", "k", "2"), -1);
  EXPECT_EQ(EdbAddSectionAttribute(database.get(), "S", "a", "3"), 0);
  EXPECT_EQ(EdbGetSectionAttribute(database.get(), "S", "k", &value), 0);
  EXPECT_STREQ(value, "1");
  const char* key = nullptr;
  AttributeIterator* iterator = EdbFirstSectionAttribute(database.get(), "S");
  EXPECT_EQ(EdbSectionAttributeAt(iterator, &key, &value), 0);
  // Attributes are walked by key, so "a" comes before "k" although it was added second.
  EXPECT_STREQ(key, "a");
  EdbFreeAttributeIterator(iterator);
}

}  // namespace
}  // namespace edb
