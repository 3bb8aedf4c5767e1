/*
 * Tests the main C-style interface: opening, saving, looking up and editing types, and reading or
 * writing values through a declaration. Most tests start from an empty database, add types and
 * compare the answers, often after a round trip through a stream. Which implementation is selected
 * is state shared by the whole process, so it has to be chosen before a database is created.
 * Further tests cover renaming during a walk, its cost, and queries from two threads.
 */
#include "MessageDatabase/Edb/edb.h"

#include <gtest/gtest.h>

#include <cstring>
#include <ctime>
#include <fstream>
#include <memory>
#include <sstream>
#include <thread>

#include "MessageDatabase/sample_image.h"
#include "support/scratch_folder.h"

namespace edb {
namespace {

using namespace type_word;

// Lets a unique_ptr close the database on each way out of a test, including an early return from a
// failed ASSERT. A null pointer never gets here, as unique_ptr doesn't call its deleter for one.
struct Close {
  void operator()(DatabaseHandle* database) const { EdbCloseDatabase(database); }
};
using Database = std::unique_ptr<DatabaseHandle, Close>;

// What the engine starts with, whatever the test before has chosen.
class Edb : public testing::Test {
 protected:
  void SetUp() override { EdbSelectImplementation(1); }
};
// Gives the threaded test a suite name of its own, while SetUp is inherited.
class EdbThreads : public Edb {};

// A null path asks for a new, empty database instead of a file.
Database Empty() { return Database(EdbOpenDatabaseFile(nullptr)); }

// Saves and opens again, so the result holds only what the written form can carry. The stream can
// be read from its start, since a stringstream keeps separate positions for reading and writing.
Database Reopened(const Database& database) {
  std::stringstream stream;
  EXPECT_EQ(EdbSaveDatabaseStream(database.get(), &stream), 0);
  return Database(EdbOpenDatabaseStream(&stream));
}

// struct S { int a; struct T b[2]; }; struct T { char c; unsigned char d; }; typedef struct S S_t;
void AddTypes(DatabaseHandle* database) {
  // `T` takes 2 bytes, with `c` at 0 and `d` at 1. In `S` the array `b` starts at 4 and has two
  // elements, which makes 8 bytes in all. The offsets expected in later tests follow from this
  // layout.
  const StructDef inner =
      MakeStruct("T", 2, {MakeMember(kChar, "c", 0, 1), MakeMember(kUnsigned | kChar, "d", 1, 1)});
  const StructDef outer =
      MakeStruct("S", 8, {MakeMember(kInt, "a", 0, 4), MakeMember(kStruct, "b", 4, 4, {2}, "T")});
  const Declaration alias = MakeMember(kStruct, "", 0, 8, {}, "S");
  EXPECT_EQ(EdbAddStructDef(database, 0, kStructKind, &inner), 0);
  EXPECT_EQ(EdbAddStructDef(database, 0, kStructKind, &outer), 0);
  // A name that is taken is refused, not overwritten.
  EXPECT_EQ(EdbAddStructDef(database, 0, kStructKind, &outer), -1);
  EXPECT_EQ(EdbAddTypeDef(database, 0, "S_t", &alias), 0);
}

TEST_F(Edb, ImplementationsDifferInWhatTheyAccept) {
  // The fifth byte is the version. Implementation 1 takes 5 but not 6, 2 takes 6 but not 12, and 7
  // takes 11. A version that isn't accepted gives -3. A wrong start, or nothing after the version
  // byte, gives -4.
  const struct {
    const char* start;
    int selected, result;
  } cases[] = {
      {"CATD\5x", 1, 0},    {"CATD\6x", 1, -3}, {"CATD\6x", 2, 0},  {"CATD\x0bx", 7, 0},
      {"CATD\x0cx", 2, -3}, {"CATD\5", 1, -4},  {"DTAC\5x", 1, -4},
  };
  for (const auto& c : cases) {
    EdbSelectImplementation(c.selected);
    std::uint32_t version = 0;
    const auto size = static_cast<std::uint32_t>(std::strlen(c.start));
    EXPECT_EQ(EdbCheckDatabaseFile(kEdbBuffer, c.start, size, &version), c.result) << c.start;
    // The version is reported even when it is refused, so a caller can tell the user which one was
    // found. It stays 0 when the start isn't recognized.
    EXPECT_EQ(version, c.result == -4 ? 0 : static_cast<std::uint32_t>(c.start[4]));
  }
  // 3 is no known kind of source, and the file below doesn't exist; both give -1. The version
  // pointer may be null.
  EXPECT_EQ(EdbCheckDatabaseFile(3, "CATD\5x", 6, nullptr), -1);
  EXPECT_EQ(EdbCheckDatabaseFile(kEdbFile, "/nowhere", 0, nullptr), -1);
}

TEST_F(Edb, SavesWhatWasEditedAfterOpening) {
  const ScratchFolder folder;
  const std::string path = folder / "database";
  Database database = Empty();
  AddTypes(database.get());
  ASSERT_EQ(EdbSaveDatabaseFile(database.get(), path.c_str()), 0);
  EXPECT_EQ(EdbCheckDatabaseFile(kEdbFile, path.c_str(), 0, nullptr), 0);

  database.reset(EdbOpenDatabaseFile(path.c_str()));
  ASSERT_NE(database, nullptr);
  // The typedef leads to `S`: `b` starts at 4, element 1 adds 2 and `d` adds 1, which makes 7.
  EXPECT_EQ(EdbGetMemberOffset(database.get(), "S_t", "b[1].d", 0, kStructKind), 7);
  const StructDef either = MakeStruct("U", 4, {MakeMember(kInt, "i", 0, 4)});
  EXPECT_EQ(EdbAddStructDef(database.get(), 0, kUnionKind, &either), 0);
  EXPECT_EQ(EdbGetMemberOffset(database.get(), "U", "i", 0, 7), 0) << "any other kind is a union";
  // The lookup returns the database's own definition, so setting its size edits the database and
  // has to show up in the next save.
  EXPECT_EQ(EdbSetStructDefSize(EdbFindStructDef(database.get(), 0, "S", kStructKind), 12), 0);
  const Database again = Reopened(database);
  // A struct is also found by the name of its typedef.
  EXPECT_EQ(EdbGetStructDefSize(EdbFindStructDef(again.get(), 0, "S_t", kStructKind)), 12);
  EXPECT_TRUE(again->image == database->image);
}

TEST_F(Edb, FailedSavesSaySo) {
  const ScratchFolder folder;
  const std::string path = folder / "database";
  const Database database = Empty();
  ASSERT_EQ(EdbSaveDatabaseFile(database.get(), path.c_str()), 0);
  EXPECT_EQ(EdbSaveDatabaseFile(database.get(), (folder / "none/database").c_str()), -1);
  // Small output may wait in the stream's buffer, so this error may only appear on a flush. A save
  // that doesn't check after flushing would report success.
  std::ofstream full("/dev/full");
  EXPECT_EQ(EdbSaveDatabaseStream(database.get(), &full), -1);

  // What the form can't say leaves the old file alone.
  database->image.traces[1].format.protected_bytes = "enciphered";
  EXPECT_EQ(EdbSaveDatabaseFile(database.get(), path.c_str()), -1);
  // The refused save went to the path of the first one. Emptying that file before the contents are
  // known to be writable would lose it.
  EXPECT_NE(Database(EdbOpenDatabaseFile(path.c_str())), nullptr);
}

TEST_F(Edb, RefusesDamage) {
  const Database database = Empty();
  AddTypes(database.get());
  const std::string bytes = *WriteDatabase(*database);
  EXPECT_NE(Database(EdbOpenDatabaseBuffer(bytes.data(), bytes.size())), nullptr);
  // A single missing byte at the end is enough for a refusal.
  EXPECT_EQ(EdbOpenDatabaseBuffer(bytes.data(), bytes.size() - 1), nullptr);
  EXPECT_EQ(EdbOpenDatabaseBuffer(bytes.data(), 0), nullptr);
  // The path exists but is a folder, so there are no bytes to read.
  EXPECT_EQ(EdbOpenDatabaseFile("/"), nullptr);
}

TEST_F(Edb, MembersOutsideTheirStructAreSavedButNotFound) {
  const Database database = Empty();
  // Only "good" fits, as it ends at 4 + 4 = 8. "beyond" ends at 9, "before" starts below 0 and
  // "negative" has a dimension of -1. For "far", offset plus size exceeds 32 bits and would wrap
  // to -2, which a careless check against 8 would let through.
  const StructDef definition =
      MakeStruct("S", 8,
                 {MakeMember(kInt, "good", 4, 4), MakeMember(kInt, "beyond", 5, 4),
                  MakeMember(kInt, "before", -4, 4), MakeMember(kInt, "negative", 0, 4, {-1}),
                  MakeMember(kInt, "far", 0x7FFFFFFF, 0x7FFFFFFF)});
  EdbAddStructDef(database.get(), 0, kStructKind, &definition);
  const Database reopened = Reopened(database);
  StructDef* found = EdbFindStructDef(reopened.get(), 0, "S", kStructKind);
  EXPECT_EQ(EdbGetStructDefMemberCount(found), 1u);
  EXPECT_NE(EdbFindStructDefMember(found, "good"), nullptr);
  // The members that were left out must still be written, so the bytes have to match those of a
  // database that never went through loading.
  EXPECT_EQ(*WriteDatabase(*reopened), *WriteDatabase(*database));
}

// Callers hand handles of every kind to one function when they are done.
TEST_F(Edb, DeletesOnlyWhatIsTheCallers) {
  const Database database = Empty();
  AddTypes(database.get());
  StructDef* found = EdbFindStructDef(database.get(), 0, "S", kStructKind);
  // `found` belongs to the database, so this call must leave it alone; both members are still
  // there afterwards.
  EdbDeleteDeclaration(found);
  EXPECT_EQ(EdbGetStructDefMemberCount(found), 2u);
  // A clone is the caller's and is really freed below. It comes back as the base type, hence the
  // cast before comparing it.
  Definition* clone = EdbCloneDeclaration(found);
  EXPECT_TRUE(*dynamic_cast<StructDef*>(clone) == *found);
  EdbDeleteDeclaration(clone);
  EdbDeleteDeclaration(EdbCreateStructDef());
  EdbDeleteDeclaration(EdbCreateDeclaration());
  EdbDeleteDeclaration(nullptr);
}

TEST_F(Edb, ListsOfChunkedDatabasesAreFixed) {
  EdbSelectImplementation(2);
  const Database database = Empty();
  AddTypes(database.get());
  // Adding types works up to this call. From here on the lists of members and dimensions refuse
  // changes with -5.
  FinishLoading(*database);
  StructDef* found = EdbFindStructDef(database.get(), 0, "S", kStructKind);
  EXPECT_EQ(EdbClearStructDefMembers(found), -5);
  EXPECT_EQ(EdbAddDeclarationDimension(EdbFindStructDefMember(found, "b"), 3), -5);
  // A clone is not bound by this: its members can be cleared, and the caller has to delete it.
  auto* clone = dynamic_cast<StructDef*>(EdbCloneDeclaration(found));
  EXPECT_EQ(EdbClearStructDefMembers(clone), 0);
  EdbDeleteStructDef(clone);
}

TEST_F(Edb, ValuesTakeTheWidthOfTheirMember) {
  const Database little = Empty(), big = Empty();
  TypeEnvironmentSettings settings;
  // Byte order is a setting of each environment. Only environment 0 of `big` is changed, while
  // `little` keeps the default.
  settings.big_endian = 1;
  EXPECT_EQ(EdbSetTypeEnvironmentSettings(big.get(), 0, &settings), 0);

  using Bytes = std::vector<std::uint8_t>;
  // The value is first read as its type, then fitted to the member. The signed -1 fills 4 bytes
  // with 0xFF, while the unsigned 255 is filled up with zeros. 0x12345678 in 2 bytes keeps 0x5678,
  // stored as 56 78 in big-endian order. Without a database, little-endian order is used.
  const struct {
    std::uint32_t type;
    std::int64_t value;
    int size;
    Bytes stored;
    const DatabaseHandle* database;
  } writes[] = {
      {kEdbInt8, -1, 4, {0xFF, 0xFF, 0xFF, 0xFF}, little.get()},
      {kEdbUInt8, 255, 4, {0xFF, 0, 0, 0}, nullptr},
      {kEdbInt32, 0x12345678, 2, {0x56, 0x78}, big.get()},
      {kEdbUInt64, 0x0102030405060708, 8, {1, 2, 3, 4, 5, 6, 7, 8}, big.get()},
  };
  for (const auto& c : writes) {
    // The member starts at 1 and is at most 8 bytes wide, so the 10 bytes leave at least one 0xAA
    // on each side to show a stray write.
    Bytes buffer(10, 0xAA);
    const Declaration member = MakeMember(kInt, "m", 1, c.size);
    // With `true` the member's offset is added to the buffer. The reads below pass `false` and
    // point at the value itself.
    EXPECT_EQ(EdbWriteMemberValue(&member, buffer.data(), c.type, &c.value, true, c.database), 0);
    Bytes expected(10, 0xAA);
    std::copy(c.stored.begin(), c.stored.end(), expected.begin() + 1);
    EXPECT_EQ(buffer, expected) << c.value;
  }

  // A negative short is sign-extended only if the type asked for is signed too: FF FF gives
  // 0xFFFFFFFF as Int32 but 0xFFFF as UInt32. An unsigned short is never sign-extended. A narrower
  // type takes the low bytes, so the 8-byte value gives 7.
  const struct {
    std::uint32_t word;
    Bytes stored;
    std::uint32_t type;
    std::int64_t value;  // with the bytes beyond the type as they were: 0
    std::uint32_t own_type;
  } reads[] = {
      {kShort, {0xFF, 0xFF}, kEdbInt32, 0xFFFFFFFF, kEdbInt16},
      {kShort | kUnsigned, {0xFF, 0xFF}, kEdbInt32, 0xFFFF, kEdbUInt16},
      {kShort, {0xFF, 0xFF}, kEdbUInt32, 0xFFFF, kEdbInt16},
      {kLongLong, {7, 1, 1, 1, 1, 1, 1, 1}, kEdbInt8, 7, kEdbInt64},
  };
  for (const auto& c : reads) {
    // An offset of 100 would lie far outside the stored bytes, so these reads fail if it is used
    // in spite of `false`.
    const Declaration member =
        MakeMember(c.word, "m", 100, static_cast<std::int32_t>(c.stored.size()));
    // Goes in as the type wanted and comes back as the member's own, so it has to be set anew for
    // each call.
    std::uint32_t type = c.type;
    std::int64_t value = 0;
    EXPECT_EQ(EdbReadMemberValue(&member, c.stored.data(), &type, &value, false, nullptr), 0);
    EXPECT_EQ(value, c.value);
    EXPECT_EQ(type, c.own_type);
  }

  // No integer type is 3 bytes wide, so both directions refuse this member.
  const Declaration odd = MakeMember(kChar, "m", 0, 3);
  std::uint32_t type = kEdbInt32;
  std::int64_t value = 0;
  EXPECT_EQ(EdbWriteMemberValue(&odd, &value, type, &value, false, nullptr), -1);
  EXPECT_EQ(EdbReadMemberValue(&odd, &value, &type, &value, false, nullptr), -1);
  // The member is fine this time, but 8 is no accepted value type.
  type = 8;
  const Declaration whole = MakeMember(kInt, "m", 0, 4);
  EXPECT_EQ(EdbWriteMemberValue(&whole, &value, type, &value, false, nullptr), -1);
  EXPECT_EQ(EdbReadMemberValue(&whole, &value, &type, &value, false, nullptr), -1);
}

TEST_F(Edb, TextsNeverLeaveTheirBuffer) {
  EnumDef* definition = EdbCreateEnumDef();
  // The last argument limits the name to 5 characters, so "FIVEX" is stored.
  EXPECT_EQ(EdbAddEnumItem(definition, "FIVEX and more", 1, 5), 0);
  char buffer[6] = "?????";
  std::uint32_t length = 0;
  // Four bytes hold three characters and the terminator. The result -2 says that the text was cut,
  // and `length` gives the size needed: 5 characters and the terminator make 6. The byte after the
  // given size stays untouched.
  EXPECT_EQ(EdbGetEnumItemName(definition, buffer, 4, &length, 1), -2);
  EXPECT_STREQ(buffer, "FIV");
  EXPECT_EQ(length, 6u);
  EXPECT_EQ(buffer[4], '?');
  EXPECT_EQ(EdbGetEnumItemName(definition, buffer, 6, nullptr, 1), 0);
  EXPECT_STREQ(buffer, "FIVEX");
  EXPECT_EQ(EdbGetEnumItemName(definition, buffer, 6, nullptr, 2), -1);
  EdbDeleteEnumDef(definition);

  const Declaration array = MakeMember(kInt, "m", 0, 4, {2});
  // "[2]" needs 4 bytes with its terminator, so 3 are too few.
  EXPECT_EQ(EdbGetDeclaratorText(&array, buffer, 3), -2);
  EXPECT_EQ(EdbGetDeclaratorText(&array, buffer, 4), 0);
  EXPECT_STREQ(buffer, "[2]");
  std::int32_t dimensions[1];
  // The count goes in as the room in `dimensions`. The array has one dimension, so 0 is refused
  // and 1 is enough.
  std::uint32_t count = 0;
  EXPECT_EQ(EdbGetDeclarationDimensions(&array, dimensions, &count), -1);
  count = 1;
  EXPECT_EQ(EdbGetDeclarationDimensions(&array, dimensions, &count), 0);
}

TEST_F(Edb, WalksTablesInOrderAndRenames) {
  const Database database = Empty();
  for (const char* name : {"zeta", "struct_gename_17", "alpha"}) {
    const StructDef definition = MakeStruct(name, 1, {});
    EdbAddStructDef(database.get(), 0, kStructKind, &definition);
  }
  std::string names;
  StructDefIterator* iterator = EdbFirstStructDef(database.get(), 0, kStructKind);
  do {
    names += EdbStructDefAt(iterator)->name + ' ';
    // Worked out before the rename, which would change the name it looks at.
    const bool generic = EdbStructDefAt(iterator)->name.starts_with("struct_gename");
    // The new prefix takes the place of `struct_gename` and the rest stays, so `GEN_X` gives
    // `GEN_X_17`. The walk must go on from the old place: after `GEN_X_17` in order comes "alpha",
    // which would be visited again.
    EXPECT_EQ(EdbRenameGenericStructDef(iterator, 1, "GEN_X"), generic ? 0 : -1);
  } while (EdbNextStructDef(database.get(), 0, kStructKind, iterator) == 0);
  EdbFreeStructDefIterator(iterator);
  EXPECT_EQ(names, "alpha struct_gename_17 zeta ");
  EXPECT_NE(EdbFindStructDef(database.get(), 0, "GEN_X_17", kStructKind), nullptr);
  EXPECT_EQ(EdbFindStructDef(database.get(), 0, "struct_gename_17", kStructKind), nullptr);
  EXPECT_EQ(EdbFirstStructDef(database.get(), 0, kUnionKind), nullptr);
}

TEST_F(Edb, ChunkedDatabasesKeepWhatWasRenamed) {
  EdbSelectImplementation(2);
  const Database empty = Empty();
  const StructDef definition = MakeStruct("struct_gename_17", 4, {MakeMember(kInt, "i", 0, 4)});
  // Holds the generic struct by value, so its layout depends on finding that struct by name.
  const StructDef user = MakeStruct(
      "user", 8,
      {MakeMember(kInt, "i", 0, 4), MakeMember(kStruct, "s", 4, 4, {}, definition.name)});
  EdbAddStructDef(empty.get(), 0, kStructKind, &definition);
  EdbAddStructDef(empty.get(), 0, kStructKind, &user);
  const Database database = Reopened(empty);
  StructDefIterator* iterator = EdbFirstStructDef(database.get(), 0, kStructKind);
  EXPECT_EQ(EdbRenameGenericStructDef(iterator, 1, "GEN_X"), 0);
  EdbFreeStructDefIterator(iterator);
  const Database again = Reopened(database);
  // The types were added to environment 0 alone, and one was renamed there. After reopening, both
  // environments are expected to hold them under the new name.
  for (const int environment : {0, 1}) {
    EXPECT_EQ(EdbGetStructDefCount(again.get(), environment, kStructKind), 2u);
    EXPECT_NE(EdbFindStructDef(again.get(), environment, "GEN_X_17", kStructKind), nullptr);
    // `s` starts at 4 and `i` at 0 within it. This only resolves if the member in "user" has
    // followed the rename.
    EXPECT_EQ(EdbGetMemberOffset(again.get(), "user", "s.i", environment, kStructKind), 4);
  }
  // Removing the struct is allowed although "user" still contains it; the save is what fails.
  EXPECT_EQ(EdbRemoveStructDef(again.get(), 0, kStructKind,
                               EdbFindStructDef(again.get(), 0, "GEN_X_17", kStructKind)),
            0);
  std::stringstream stream;
  EXPECT_NE(EdbSaveDatabaseStream(again.get(), &stream), 0) << "its user would lose its layout";
}

TEST_F(Edb, RenamingManyTypesTakesHardlyLongerThanOne) {
  EdbSelectImplementation(2);
  const Database database = Empty();
  constexpr int kCount = 2000;
  StructDef definition = MakeStruct("", 0, std::vector(30, MakeMember(kInt, "i", 0, 0)));
  for (int i = 0; i < kCount; ++i) {
    // Must come before the new name is set, as it takes the name of the struct before. This chains
    // the structs, so that renaming one has a user to update.
    definition.members[0] = MakeMember(kStruct | 1, "previous", 0, 0, {}, definition.name);
    definition.name = "struct_gename_" + std::to_string(i);
    for (const int environment : {0, 1}) {
      EdbAddStructDef(database.get(), environment, kStructKind, &definition);
    }
  }
  const auto rename = [&](int count) {
    // Measures processor time, so waiting for other processes doesn't count.
    const std::clock_t start = std::clock();
    // Starts at the first struct that still has a generic name, since "type_..." sorts after
    // "struct_gename_...". The second run therefore goes on where the first stopped.
    StructDefIterator* iterator = EdbFirstStructDef(database.get(), 0, kStructKind);
    for (int i = 0; i < count; ++i) {
      EXPECT_EQ(EdbRenameGenericStructDef(iterator, 1, "type"), 0);
      EdbNextStructDef(database.get(), 0, kStructKind, iterator);
    }
    EdbFreeStructDefIterator(iterator);
    return std::clock() - start;
  };
  const std::clock_t one = rename(1);
  // If each rename searched all structs for users, 1999 of them would take about 1999 times as
  // long as one. The limit of 50 leaves room for work that is done once, on the first rename.
  EXPECT_LT(rename(kCount - 1), 50 * one);
}

TEST_F(Edb, UsersMayGoOrBeRenamedWhileTheirTypesAre) {
  EdbSelectImplementation(2);
  const Database database = Empty();
  const auto add = [&](int environment, const char* name) {
    // Each struct refers to `struct_gename_3`, including that struct itself, so a rename has to
    // update its own member too.
    const StructDef definition =
        MakeStruct(name, 0, {MakeMember(kStruct | 1, "p", 0, 0, {}, "struct_gename_3")});
    EXPECT_EQ(EdbAddStructDef(database.get(), environment, kStructKind, &definition), 0);
  };
  for (const char* name : {"struct_gename_1", "struct_gename_2", "struct_gename_3"}) add(0, name);
  for (const char* name : {"struct_gename_3", "X_3"}) add(1, name);
  StructDefIterator* iterator = EdbFirstStructDef(database.get(), 0, kStructKind);
  const auto find = [&](const char* name) {
    return EdbFindStructDef(database.get(), 0, name, kStructKind);
  };
  EXPECT_EQ(EdbRenameGenericStructDef(iterator, 1, "X"), 0);
  // Removes a user after the first rename. Anything remembered about users by then must not lead
  // the later renames to this struct.
  EXPECT_EQ(EdbRemoveStructDef(database.get(), 0, kStructKind, find("struct_gename_2")), 0);
  EXPECT_EQ(EdbNextStructDef(database.get(), 0, kStructKind, iterator), 0);
  // `X_3` is free in environment 0 but taken in environment 1, so a name has to be free in both.
  // The refusal leaves the iterator and the old name usable.
  EXPECT_EQ(EdbRenameGenericStructDef(iterator, 1, "X"), -1) << "environment 1 has that name";
  // Two renames from one position: `struct_gename_3` becomes `struct_gename_new_3`, which still
  // has the generic prefix and so can become `Y_new_3`.
  for (const char* new_name : {"struct_gename_new", "Y"}) {
    EXPECT_EQ(EdbRenameGenericStructDef(iterator, 1, new_name), 0);
  }
  // One user was renamed itself before its type was, the other is the type; both have to name the
  // final `Y_new_3`.
  for (const char* user : {"X_1", "Y_new_3"}) {
    ASSERT_NE(find(user), nullptr) << user;
    EXPECT_EQ(find(user)->members[0].type_name, "Y_new_3");
  }
  EdbFreeStructDefIterator(iterator);
}

TEST_F(Edb, FindsEnumsByWhatTheyNumber) {
  const Database database = Empty();
  for (const char* name : {"module_type", "my_messages", "sap_type"}) {
    EnumDef definition;
    definition.items = {{std::string("first of ") + name, 3}};
    EXPECT_EQ(EdbAddEnumDef(database.get(), 0, name, &definition), 0);
  }
  // The enum of message kinds has no fixed name; it is found as kind 2 once it has been named
  // here.
  EdbSetMessageKindEnumName(database.get(), 0, "my_messages");
  // Kinds 1 to 3 need no name. Kind 4 goes by the name asked for and finds nothing without one.
  // Kind 5 finds nothing even with a valid name.
  const struct {
    int kind;
    const char* asked;
    const char* found;
  } cases[] = {{1, nullptr, "module_type"}, {2, nullptr, "my_messages"}, {3, nullptr, "sap_type"},
               {4, "sap_type", "sap_type"}, {4, nullptr, nullptr},       {5, "sap_type", nullptr}};
  for (const auto& c : cases) {
    const EnumDef* found = EdbFindKindEnum(database.get(), 0, c.kind, c.asked);
    // The name is looked up by the address of the definition, so `found` must be the database's
    // own and not a copy. EXPECT_STREQ takes two null pointers as equal.
    EXPECT_STREQ(found == nullptr ? nullptr : EdbFindEnumDefName(database.get(), 0, found),
                 c.found);
  }
  std::int32_t value = 0;
  EXPECT_EQ(EdbFindEnumerator(database.get(), 0, "first of sap_type", &value), 0);
  EXPECT_EQ(value, 3);
}

TEST_F(EdbThreads, QueryOneDatabase) {
  const Database built = Empty();
  AddTypes(built.get());
  const Database database = Reopened(built);
  // Both threads share the database and nothing else: the buffer and the value are local. Lookups
  // that fill a cache on first use would do so from both threads at once.
  const auto query = [&] {
    for (int i = 0; i < 1000; ++i) {
      EXPECT_EQ(EdbGetMemberOffset(database.get(), "S_t", "b[1].d", 0, kStructKind), 7);
      EXPECT_EQ(EdbFindKindEnum(database.get(), 0, 1, nullptr), nullptr);
      std::uint8_t buffer[8] = {};
      const std::int32_t value = i;
      StructDef* definition = EdbFindStructDef(database.get(), 0, "S", kStructKind);
      EdbWriteMemberValue(EdbFindStructDefMember(definition, "a"), buffer, kEdbInt32, &value, true,
                          database.get());
    }
  };
  std::thread other(query);
  query();
  // Needed before the locals go: the thread uses `database` by reference, and destroying a
  // std::thread that wasn't joined ends the program.
  other.join();
}

}  // namespace
}  // namespace edb
