// The entry points of the message database engine.
//
// Operations answer 0 for success, -1 for failure and missing arguments, -2 when a caller's buffer
// is too small, -5 when a list of a chunked database's definition would change; pointers are null
// and counts 0 on failure. Nothing throws or logs.
//
// What Create and Clone operations return is the caller's until the matching Delete operation;
// everything else that is returned belongs to the database, and deleting it does nothing. Adding
// copies. First operations return iterators, which the caller frees; they hold until their table
// changes. Any number of threads may query a database; changing, saving and closing need it alone.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <vector>

#include "MessageDatabase/Database.h"

// A position in a table, whose entries it visits in the order of their keys.
template <class Table>
struct TableIterator {
  Table* table;
  std::vector<typename Table::value_type*> entries;
  std::size_t position = 0;
};
using StructDefIterator = TableIterator<edb::NameTable<edb::StructDef>>;
using EnumDefIterator = TableIterator<edb::NameTable<edb::EnumDef>>;
using TypeDefIterator = TableIterator<edb::NameTable<edb::Declaration>>;
using EnumeratorIterator = TableIterator<edb::NameTable<std::int32_t>>;
using MessageIterator = TableIterator<std::map<std::uint32_t, edb::Declaration>>;

struct StructMemberIterator {
  edb::StructDef* definition;
  std::size_t index;
};
struct EnumItemIterator {
  edb::EnumDef* definition;
  std::size_t index;
};

// --- The implementation, for the whole process: 1 the plain form, any other the chunked too ---

void EdbSelectImplementation(int kind);
int EdbGetImplementationKind();
int EdbGetMaxDatabaseVersion();

// --- Databases ---

// Looks at the start of a database: 0 when the implementation accepts its version. -1 when it can't
// be read, -3 for a version too new, -4 for anything else than a database.
enum EdbSource : int { kEdbFile = 0, kEdbStream = 1, kEdbBuffer = 2 };
int EdbCheckDatabaseFile(int mode, const void* source, std::uint32_t size, std::uint32_t* version);

edb::DatabaseHandle* EdbOpenDatabaseFile(const char* path);  // a null path makes an empty one
edb::DatabaseHandle* EdbOpenDatabaseStream(std::istream* stream);
edb::DatabaseHandle* EdbOpenDatabaseBuffer(const void* buffer, std::size_t size);
int EdbCloseDatabase(edb::DatabaseHandle* database);
// A save that fails leaves an existing file as it was.
int EdbSaveDatabaseFile(const edb::DatabaseHandle* database, const char* path);
int EdbSaveDatabaseStream(const edb::DatabaseHandle* database, std::ostream* stream);
// 1 (a cache of typedefs) and 2 (indexes of the chunked form) are accepted; neither is needed.
int EdbSetDatabaseOption(edb::DatabaseHandle* database, int option, const void* value);
int EdbGetDatabaseForm(const edb::DatabaseHandle* database);  // 1 plain, 2 chunked

// --- Type environments: 0 is the main one, 1 the other ---

int EdbSetTypeEnvironmentSettings(edb::DatabaseHandle* database, int environment,
                                  const edb::TypeEnvironmentSettings* settings);
int EdbGetTypeEnvironmentSettings(const edb::DatabaseHandle* database, int environment,
                                  edb::TypeEnvironmentSettings* settings);
int EdbCopyTypeEnvironment(edb::DatabaseHandle* target, const edb::DatabaseHandle* source,
                           int environment);

// --- Declarations ---

edb::Declaration* EdbCreateDeclaration();
// These two serve definitions of every kind.
edb::Definition* EdbCloneDeclaration(const edb::Definition* definition);
void EdbDeleteDeclaration(edb::Definition* definition);
void EdbResetDeclaration(edb::Declaration* declaration);

std::uint32_t EdbGetDeclarationWord(const edb::Declaration* declaration);
const char* EdbGetDeclarationTypeName(const edb::Declaration* declaration);
const char* EdbGetDeclarationDescription(const edb::Declaration* declaration);
const char* EdbGetDeclarationName(const edb::Declaration* declaration);
std::int32_t EdbGetDeclarationOffset(const edb::Declaration* declaration);
std::int32_t EdbGetDeclarationSize(const edb::Declaration* declaration);
std::int32_t EdbGetDeclarationAlignment(const edb::Declaration* declaration);
std::uint32_t EdbGetDeclarationDimensionCount(const edb::Declaration* declaration);
// `count` is the room in the array, then the number of dimensions.
int EdbGetDeclarationDimensions(const edb::Declaration* declaration, std::int32_t* dimensions,
                                std::uint32_t* count);
int EdbGetDeclaratorText(const edb::Declaration* declaration, char* buffer, std::size_t capacity);
int EdbGetDeclarationTypeText(const edb::Declaration* declaration, char* buffer,
                              std::size_t capacity);
int EdbGetDeclarationLayoutLine(const edb::Declaration* declaration, char* buffer,
                                std::size_t capacity);

int EdbSetDeclarationWord(edb::Declaration* declaration, std::uint32_t word);
int EdbSetDeclarationTypeName(edb::Declaration* declaration, const char* text);
int EdbSetDeclarationDescription(edb::Declaration* declaration, const char* text);
int EdbSetDeclarationName(edb::Declaration* declaration, const char* text);
int EdbSetDeclarationOffset(edb::Declaration* declaration, std::int32_t offset);
int EdbSetDeclarationSize(edb::Declaration* declaration, std::int32_t size);
int EdbSetDeclarationAlignment(edb::Declaration* declaration, std::int8_t alignment);
int EdbAddDeclarationDimension(edb::Declaration* declaration, std::int32_t dimension);
int EdbClearDeclarationDimensions(edb::Declaration* declaration);
int EdbFlattenDeclaration(edb::Declaration* declaration);
int EdbDropOuterDimension(edb::Declaration* declaration);

// The integer types of values that callers pass: 8, 16, 32 and 64 bits, first signed.
enum EdbValueType : std::uint32_t {
  kEdbInt8 = 0,
  kEdbInt16 = 1,
  kEdbInt32 = 2,
  kEdbInt64 = 3,
  kEdbUInt8 = 4,
  kEdbUInt16 = 5,
  kEdbUInt32 = 6,
  kEdbUInt64 = 7,
};
// Between a value and a member's bytes, which start at `buffer` or, with `add_offset`, at the
// member's offset in it. The caller has checked that they lie in its buffer. The database tells the
// byte order; without one it is little-endian.
int EdbWriteMemberValue(const edb::Declaration* member, void* buffer, std::uint32_t type,
                        const void* value, bool add_offset, const edb::DatabaseHandle* database);
// `type` is the type of `value`, then the member's own.
int EdbReadMemberValue(const edb::Declaration* member, const void* buffer, std::uint32_t* type,
                       void* value, bool add_offset, const edb::DatabaseHandle* database);
// 0 to 3 for signed char, short, int and long long, 4 to 7 for the unsigned ones; typedefs are
// followed.
int EdbGetIntegerClass(const edb::DatabaseHandle* database, int environment,
                       const edb::Declaration* declaration, std::int32_t* integer_class);

// --- Structs and unions: kind 1 or 2 ---

edb::StructDef* EdbCreateStructDef();
void EdbResetStructDef(edb::StructDef* definition);
void EdbDeleteStructDef(edb::StructDef* definition);
const char* EdbGetStructDefName(const edb::StructDef* definition);
std::int32_t EdbGetStructDefSize(const edb::StructDef* definition);
std::uint32_t EdbGetStructDefPointerCount(const edb::StructDef* definition);
std::uint32_t EdbGetStructDefDimensionCount(const edb::StructDef* definition);
int EdbGetStructDefDimensions(const edb::StructDef* definition, std::int32_t* dimensions,
                              std::uint32_t* count);
int EdbGetStructDefKind(const edb::StructDef* definition);
std::int32_t EdbGetStructDefAlignment(const edb::StructDef* definition);
edb::Declaration* EdbFindStructDefMember(edb::StructDef* definition, const char* name);
edb::Declaration* EdbGetStructDefMember(edb::StructDef* definition, std::uint32_t index);
std::uint32_t EdbGetStructDefMemberCount(const edb::StructDef* definition);

int EdbSetStructDefName(edb::StructDef* definition, const char* text);
int EdbSetStructDefSize(edb::StructDef* definition, std::int32_t size);
int EdbSetStructDefPointerCount(edb::StructDef* definition, std::uint8_t count);
int EdbSetStructDefKind(edb::StructDef* definition, int kind);
int EdbSetStructDefAlignment(edb::StructDef* definition, std::int8_t alignment);
int EdbAddStructDefMember(edb::StructDef* definition, const edb::Declaration* member);
int EdbClearStructDefMembers(edb::StructDef* definition);
int EdbAddStructDefDimension(edb::StructDef* definition, std::int32_t dimension);
int EdbClearStructDefDimensions(edb::StructDef* definition);

StructMemberIterator* EdbFirstStructMember(edb::StructDef* definition);
StructMemberIterator* EdbFirstStructMemberAt(edb::StructDef* definition, std::uint32_t index);
int EdbNextStructMember(const edb::StructDef* definition, StructMemberIterator* iterator);
int EdbFreeStructMemberIterator(StructMemberIterator* iterator);
edb::Declaration* EdbStructMemberAt(const StructMemberIterator* iterator);

// Finding follows typedefs.
edb::StructDef* EdbFindStructDef(edb::DatabaseHandle* database, int environment, const char* name,
                                 int kind);
int EdbAddStructDef(edb::DatabaseHandle* database, int environment, int kind,
                    const edb::StructDef* definition);
int EdbRemoveStructDef(edb::DatabaseHandle* database, int environment, int kind,
                       const edb::StructDef* definition);
int EdbClearStructDefs(edb::DatabaseHandle* database, int environment, int kind);
std::uint32_t EdbGetStructDefCount(const edb::DatabaseHandle* database, int environment, int kind);
StructDefIterator* EdbFirstStructDef(edb::DatabaseHandle* database, int environment, int kind);
int EdbNextStructDef(const edb::DatabaseHandle* database, int environment, int kind,
                     StructDefIterator* iterator);
void EdbFreeStructDefIterator(StructDefIterator* iterator);
edb::StructDef* EdbStructDefAt(const StructDefIterator* iterator);
// Puts a name in the place of a generated one's "struct_gename" or "union_gename". `mode` is 1.
int EdbRenameGenericStructDef(StructDefIterator* iterator, int mode, const char* new_name);

// --- Typedefs ---

edb::Declaration* EdbFindTypeDef(edb::DatabaseHandle* database, int environment, const char* name);
// The declaration at the end of a chain of typedefs.
edb::Declaration* EdbResolveTypeDef(edb::DatabaseHandle* database, int environment,
                                    const char* name);
int EdbAddTypeDef(edb::DatabaseHandle* database, int environment, const char* name,
                  const edb::Declaration* declaration);
int EdbRemoveTypeDef(edb::DatabaseHandle* database, int environment, const char* name);
int EdbClearTypeDefs(edb::DatabaseHandle* database, int environment);
std::uint32_t EdbGetTypeDefCount(const edb::DatabaseHandle* database, int environment);
TypeDefIterator* EdbFirstTypeDef(edb::DatabaseHandle* database, int environment);
int EdbNextTypeDef(const edb::DatabaseHandle* database, int environment, TypeDefIterator* iterator);
void EdbFreeTypeDefIterator(TypeDefIterator* iterator);
edb::Declaration* EdbTypeDefAt(const TypeDefIterator* iterator, const char** name);

// --- Messages ---

edb::Declaration* EdbFindMessage(edb::DatabaseHandle* database, int environment, std::uint32_t id);
int EdbAddMessage(edb::DatabaseHandle* database, int environment, std::uint32_t id,
                  const edb::Declaration* declaration);
int EdbRemoveMessage(edb::DatabaseHandle* database, int environment, std::uint32_t id);
int EdbClearMessages(edb::DatabaseHandle* database, int environment);
MessageIterator* EdbFirstMessage(edb::DatabaseHandle* database, int environment);
int EdbNextMessage(const edb::DatabaseHandle* database, int environment, MessageIterator* iterator);
edb::Declaration* EdbMessageAt(const MessageIterator* iterator, std::uint32_t* id);
int EdbFreeMessageIterator(MessageIterator* iterator);

// --- Member paths, as "header.items[2].length" ---

std::int32_t EdbGetMemberOffset(const edb::DatabaseHandle* database, const char* struct_name,
                                const char* path, int environment, int kind);
// Fills the declaration with the member's, without the dimensions that the path indexes.
int EdbGetMemberDeclaration(const edb::DatabaseHandle* database, const char* struct_name,
                            const char* path, int environment, int kind,
                            edb::Declaration* declaration);

// --- Enums ---

edb::EnumDef* EdbCreateEnumDef();
void EdbResetEnumDef(edb::EnumDef* definition);
void EdbDeleteEnumDef(edb::EnumDef* definition);
int EdbGetEnumItemValue(const edb::EnumDef* definition, const char* name, std::int32_t* value);
// A name that doesn't fit is cut. `length`, which may be null, counts the terminating zero.
int EdbGetEnumItemName(const edb::EnumDef* definition, char* buffer, std::size_t capacity,
                       std::uint32_t* length, std::int32_t value);
int EdbCopyEnumItemName(const edb::EnumDef* definition, char* buffer, std::int32_t value);
int EdbGetEnumItemNameLength(const edb::EnumDef* definition, std::uint32_t* length,
                             std::int32_t value);
std::uint32_t EdbGetEnumDefSize(const edb::EnumDef* definition);
std::uint32_t EdbGetEnumDefFlag(const edb::EnumDef* definition);
edb::Declaration* EdbGetEnumDefDeclaration(edb::EnumDef* definition);
std::uint32_t EdbGetEnumItemCount(const edb::EnumDef* definition);
int EdbSetEnumDefSize(edb::EnumDef* definition, std::uint8_t size);
int EdbSetEnumDefFlag(edb::EnumDef* definition, std::uint8_t flag);
int EdbSetEnumDefDeclaration(edb::EnumDef* definition, const edb::Declaration* declaration);

// A length of 0 takes the whole name.
int EdbAddEnumItem(edb::EnumDef* definition, const char* name, std::int32_t value,
                   std::size_t length);
int EdbSetEnumItemValue(edb::EnumDef* definition, const char* name, std::int32_t value);
int EdbClearEnumItems(edb::EnumDef* definition);
int EdbRemoveEnumItem(edb::EnumDef* definition, const char* name);
EnumItemIterator* EdbFirstEnumItem(edb::EnumDef* definition);
EnumItemIterator* EdbEnumItemIteratorAt(edb::EnumDef* definition, std::uint32_t index);
int EdbNextEnumItem(const edb::EnumDef* definition, EnumItemIterator* iterator);
int EdbFreeEnumItemIterator(EnumItemIterator* iterator);
int EdbEnumItemAt(const EnumItemIterator* iterator, const char** name, std::int32_t* value);
int EdbEnumItemAtWithLength(const EnumItemIterator* iterator, const char** name,
                            std::uint32_t* length, std::int32_t* value);

// Kind 1 finds the enum of the modules, 2 of the messages, 3 of the service access points, 4 the
// one of the given name. Environment 2 of a chunked database stands for its own further enums.
edb::EnumDef* EdbFindKindEnum(edb::DatabaseHandle* database, int environment, int kind,
                              const char* name);
int EdbAddEnumDef(edb::DatabaseHandle* database, int environment, const char* name,
                  const edb::EnumDef* definition);
int EdbRemoveEnumDef(edb::DatabaseHandle* database, int environment, const char* name);
int EdbClearEnumDefs(edb::DatabaseHandle* database, int environment);
std::uint32_t EdbGetEnumDefCount(const edb::DatabaseHandle* database, int environment);
int EdbSetModuleKindEnumName(edb::DatabaseHandle* database, int environment, const char* text);
int EdbSetMessageKindEnumName(edb::DatabaseHandle* database, int environment, const char* text);
int EdbSetSapKindEnumName(edb::DatabaseHandle* database, int environment, const char* text);
EnumDefIterator* EdbFirstEnumDef(edb::DatabaseHandle* database, int environment);
int EdbNextEnumDef(const edb::DatabaseHandle* database, int environment, EnumDefIterator* iterator);
void EdbFreeEnumDefIterator(EnumDefIterator* iterator);
edb::EnumDef* EdbEnumDefAt(const EnumDefIterator* iterator, const char** name);
int EdbRenameGenericEnum(EnumDefIterator* iterator, int mode, const char* new_name);
const char* EdbFindEnumDefName(edb::DatabaseHandle* database, int environment,
                               const edb::EnumDef* definition);
int EdbCopyFirstEnumItemName(edb::DatabaseHandle* database, const char* enum_name,
                             std::uint32_t* length, std::size_t capacity, char* buffer);

// --- Enumerators of all enums of an environment ---

int EdbFindEnumerator(const edb::DatabaseHandle* database, int environment, const char* name,
                      std::int32_t* value);
int EdbAddEnumerator(edb::DatabaseHandle* database, int environment, const char* name,
                     std::int32_t value);
int EdbSetEnumerator(edb::DatabaseHandle* database, int environment, const char* name,
                     std::int32_t value);
int EdbRemoveEnumerator(edb::DatabaseHandle* database, int environment, const char* name);
int EdbClearEnumerators(edb::DatabaseHandle* database, int environment);
EnumeratorIterator* EdbFirstEnumerator(edb::DatabaseHandle* database, int environment);
int EdbNextEnumerator(const edb::DatabaseHandle* database, int environment,
                      EnumeratorIterator* iterator);
int EdbFreeEnumeratorIterator(EnumeratorIterator* iterator);
int EdbEnumeratorAt(const EnumeratorIterator* iterator, const char** name, std::int32_t* value);

// --- The logical ids of the target's NVRAM records ---

NvramRecordTypeMap* EdbGetLidTable(edb::DatabaseHandle* database);
int EdbReplaceLidTable(edb::DatabaseHandle* database, const NvramRecordTypeMap* lids);
