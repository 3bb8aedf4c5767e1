// The entry points of the message database engine.
//
// Operations answer 0 for success, -1 for failure and missing arguments, -2 when a caller's buffer
// is too small, -5 when a list of a chunked database's definition would change; pointers are null
// and counts 0 on failure. Nothing throws or logs.
//
// What Create and Clone operations return is the caller's until the matching Delete operation;
// everything else that is returned belongs to the database, and deleting it does nothing. Adding
// copies. First operations return iterators, which the caller frees; they pass over what has been
// removed since. Any number of threads may query a database; changing, saving and closing need it
// alone.
//
// traces.h and tables.h have the operations on traces and on the smaller tables.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <optional>
#include <vector>

#include "MessageDatabase/Edb/shared_types.h"
#include "MessageDatabase/database.h"

namespace edb {

// A position in a table, whose entries it visits in the order of their keys.
template <class Table>
struct TableIterator {
  Table* table;
  std::vector<typename Table::key_type> keys;
  std::size_t position = 0;
  // That of a chunked database, whose environments share the table's types; else null.
  DatabaseImage* shared = nullptr;
  std::optional<TypeUsers> users = {};  // of those types, once one has been renamed
};
using StructDefIterator = TableIterator<NameTable<StructDef>>;
using EnumDefIterator = TableIterator<NameTable<EnumDef>>;
using TypeDefIterator = TableIterator<NameTable<Declaration>>;
using EnumeratorIterator = TableIterator<NameTable<std::int32_t>>;
using MessageIterator = TableIterator<std::map<std::uint32_t, Declaration>>;

struct StructMemberIterator {
  StructDef* definition;
  std::size_t index;
};
struct EnumItemIterator {
  EnumDef* definition;
  std::size_t index;
};

// --- The implementation, for the whole process: 1 the plain form, any other the chunked too ---

// Nothing else is chosen for the process; the rest follows from each database.
void EdbSelectImplementation(int kind);
int EdbGetImplementationKind();
int EdbGetMaxDatabaseVersion();

// --- Databases ---

// Looks at the start of a database: 0 when the implementation accepts its version. -1 when it can't
// be read, -3 for a version too new, -4 for anything else than a database.
enum EdbSource : int { kEdbFile = 0, kEdbStream = 1, kEdbBuffer = 2 };
int EdbCheckDatabaseFile(int mode, const void* source, std::uint32_t size, std::uint32_t* version);

DatabaseHandle* EdbOpenDatabaseFile(const char* path);  // a null path makes an empty one
DatabaseHandle* EdbOpenDatabaseStream(std::istream* stream);
DatabaseHandle* EdbOpenDatabaseBuffer(const void* buffer, std::size_t size);
int EdbCloseDatabase(DatabaseHandle* database);
// A save that fails leaves an existing file as it was.
int EdbSaveDatabaseFile(const DatabaseHandle* database, const char* path);
int EdbSaveDatabaseStream(const DatabaseHandle* database, std::ostream* stream);
// 1 (a cache of typedefs) and 2 (indexes of the chunked form) are accepted; neither is needed.
int EdbSetDatabaseOption(DatabaseHandle* database, int option, const void* value);
int EdbGetDatabaseForm(const DatabaseHandle* database);  // 1 plain, 2 chunked

// --- Type environments: 0 is the main one, 1 the other ---

// Those of a chunked database share their definitions. What is added to one, or removed from one,
// is so in both when the database has been saved and opened again. It stores no sizes and offsets,
// but works them out: for types that are added without them, set the environment's settings again,
// the same ones will do.

int EdbSetTypeEnvironmentSettings(DatabaseHandle* database, int environment,
                                  const TypeEnvironmentSettings* settings);
int EdbGetTypeEnvironmentSettings(const DatabaseHandle* database, int environment,
                                  TypeEnvironmentSettings* settings);
// Adds the source's types; those of the same names are replaced. In a chunked database environment
// 0 brings all of them to both, and environment 1 its enums alone.
int EdbCopyTypeEnvironment(DatabaseHandle* target, const DatabaseHandle* source, int environment);

// --- Declarations ---

Declaration* EdbCreateDeclaration();
// These two serve definitions of every kind.
Definition* EdbCloneDeclaration(const Definition* definition);
void EdbDeleteDeclaration(Definition* definition);
void EdbResetDeclaration(Declaration* declaration);

std::uint32_t EdbGetDeclarationWord(const Declaration* declaration);
const char* EdbGetDeclarationTypeName(const Declaration* declaration);
const char* EdbGetDeclarationDescription(const Declaration* declaration);
const char* EdbGetDeclarationName(const Declaration* declaration);
std::int32_t EdbGetDeclarationOffset(const Declaration* declaration);
std::int32_t EdbGetDeclarationSize(const Declaration* declaration);
std::int32_t EdbGetDeclarationAlignment(const Declaration* declaration);
std::uint32_t EdbGetDeclarationDimensionCount(const Declaration* declaration);
// `count` is the room in the array, then the number of dimensions.
int EdbGetDeclarationDimensions(const Declaration* declaration, std::int32_t* dimensions,
                                std::uint32_t* count);
int EdbGetDeclaratorText(const Declaration* declaration, char* buffer, std::size_t capacity);
int EdbGetDeclarationTypeText(const Declaration* declaration, char* buffer, std::size_t capacity);
int EdbGetDeclarationLayoutLine(const Declaration* declaration, char* buffer, std::size_t capacity);

int EdbSetDeclarationWord(Declaration* declaration, std::uint32_t word);
int EdbSetDeclarationTypeName(Declaration* declaration, const char* text);
int EdbSetDeclarationDescription(Declaration* declaration, const char* text);
int EdbSetDeclarationName(Declaration* declaration, const char* text);
int EdbSetDeclarationOffset(Declaration* declaration, std::int32_t offset);
int EdbSetDeclarationSize(Declaration* declaration, std::int32_t size);
int EdbSetDeclarationAlignment(Declaration* declaration, std::int8_t alignment);
int EdbAddDeclarationDimension(Declaration* declaration, std::int32_t dimension);
int EdbClearDeclarationDimensions(Declaration* declaration);
int EdbFlattenDeclaration(Declaration* declaration);
int EdbDropOuterDimension(Declaration* declaration);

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
int EdbWriteMemberValue(const Declaration* member, void* buffer, std::uint32_t type,
                        const void* value, bool add_offset, const DatabaseHandle* database);
// `type` is the type of `value`, then the member's own.
int EdbReadMemberValue(const Declaration* member, const void* buffer, std::uint32_t* type,
                       void* value, bool add_offset, const DatabaseHandle* database);
// 0 to 3 for signed char, short, int and long long, 4 to 7 for the unsigned ones; typedefs are
// followed.
int EdbGetIntegerClass(const DatabaseHandle* database, int environment,
                       const Declaration* declaration, std::int32_t* integer_class);

// --- Structs and unions: kind 1 or 2 ---

StructDef* EdbCreateStructDef();
void EdbResetStructDef(StructDef* definition);
void EdbDeleteStructDef(StructDef* definition);
const char* EdbGetStructDefName(const StructDef* definition);
std::int32_t EdbGetStructDefSize(const StructDef* definition);
std::uint32_t EdbGetStructDefPointerCount(const StructDef* definition);
std::uint32_t EdbGetStructDefDimensionCount(const StructDef* definition);
int EdbGetStructDefDimensions(const StructDef* definition, std::int32_t* dimensions,
                              std::uint32_t* count);
int EdbGetStructDefKind(const StructDef* definition);
std::int32_t EdbGetStructDefAlignment(const StructDef* definition);
Declaration* EdbFindStructDefMember(StructDef* definition, const char* name);
Declaration* EdbGetStructDefMember(StructDef* definition, std::uint32_t index);
std::uint32_t EdbGetStructDefMemberCount(const StructDef* definition);

int EdbSetStructDefName(StructDef* definition, const char* text);
int EdbSetStructDefSize(StructDef* definition, std::int32_t size);
int EdbSetStructDefPointerCount(StructDef* definition, std::uint8_t count);
int EdbSetStructDefKind(StructDef* definition, int kind);
int EdbSetStructDefAlignment(StructDef* definition, std::int8_t alignment);
int EdbAddStructDefMember(StructDef* definition, const Declaration* member);
int EdbClearStructDefMembers(StructDef* definition);
int EdbAddStructDefDimension(StructDef* definition, std::int32_t dimension);
int EdbClearStructDefDimensions(StructDef* definition);

StructMemberIterator* EdbFirstStructMember(StructDef* definition);
StructMemberIterator* EdbFirstStructMemberAt(StructDef* definition, std::uint32_t index);
int EdbNextStructMember(const StructDef* definition, StructMemberIterator* iterator);
int EdbFreeStructMemberIterator(StructMemberIterator* iterator);
Declaration* EdbStructMemberAt(const StructMemberIterator* iterator);

// Finding follows typedefs.
StructDef* EdbFindStructDef(DatabaseHandle* database, int environment, const char* name, int kind);
int EdbAddStructDef(DatabaseHandle* database, int environment, int kind,
                    const StructDef* definition);
int EdbRemoveStructDef(DatabaseHandle* database, int environment, int kind,
                       const StructDef* definition);
int EdbClearStructDefs(DatabaseHandle* database, int environment, int kind);
std::uint32_t EdbGetStructDefCount(const DatabaseHandle* database, int environment, int kind);
StructDefIterator* EdbFirstStructDef(DatabaseHandle* database, int environment, int kind);
int EdbNextStructDef(const DatabaseHandle* database, int environment, int kind,
                     StructDefIterator* iterator);
void EdbFreeStructDefIterator(StructDefIterator* iterator);
StructDef* EdbStructDefAt(const StructDefIterator* iterator);
// Puts a name in the place of a generated one's "struct_gename" or "union_gename". `mode` is 1. In
// a chunked database all follow that used the type when the iterator renamed its first one, unless
// another iterator has renamed them since.
int EdbRenameGenericStructDef(StructDefIterator* iterator, int mode, const char* new_name);

// --- Typedefs ---

Declaration* EdbFindTypeDef(DatabaseHandle* database, int environment, const char* name);
// The declaration at the end of a chain of typedefs.
Declaration* EdbResolveTypeDef(DatabaseHandle* database, int environment, const char* name);
int EdbAddTypeDef(DatabaseHandle* database, int environment, const char* name,
                  const Declaration* declaration);
int EdbRemoveTypeDef(DatabaseHandle* database, int environment, const char* name);
int EdbClearTypeDefs(DatabaseHandle* database, int environment);
std::uint32_t EdbGetTypeDefCount(const DatabaseHandle* database, int environment);
TypeDefIterator* EdbFirstTypeDef(DatabaseHandle* database, int environment);
int EdbNextTypeDef(const DatabaseHandle* database, int environment, TypeDefIterator* iterator);
void EdbFreeTypeDefIterator(TypeDefIterator* iterator);
Declaration* EdbTypeDefAt(const TypeDefIterator* iterator, const char** name);

// --- Messages ---

Declaration* EdbFindMessage(DatabaseHandle* database, int environment, std::uint32_t id);
int EdbAddMessage(DatabaseHandle* database, int environment, std::uint32_t id,
                  const Declaration* declaration);
int EdbRemoveMessage(DatabaseHandle* database, int environment, std::uint32_t id);
int EdbClearMessages(DatabaseHandle* database, int environment);
MessageIterator* EdbFirstMessage(DatabaseHandle* database, int environment);
int EdbNextMessage(const DatabaseHandle* database, int environment, MessageIterator* iterator);
Declaration* EdbMessageAt(const MessageIterator* iterator, std::uint32_t* id);
int EdbFreeMessageIterator(MessageIterator* iterator);

// --- Member paths, as "header.items[2].length" ---

std::int32_t EdbGetMemberOffset(const DatabaseHandle* database, const char* struct_name,
                                const char* path, int environment, int kind);
// Fills the declaration with the member's, without the dimensions that the path indexes.
int EdbGetMemberDeclaration(const DatabaseHandle* database, const char* struct_name,
                            const char* path, int environment, int kind, Declaration* declaration);

// --- Enums ---

EnumDef* EdbCreateEnumDef();
void EdbResetEnumDef(EnumDef* definition);
void EdbDeleteEnumDef(EnumDef* definition);
int EdbGetEnumItemValue(const EnumDef* definition, const char* name, std::int32_t* value);
// A name that doesn't fit is cut. `length`, which may be null, counts the terminating zero.
int EdbGetEnumItemName(const EnumDef* definition, char* buffer, std::size_t capacity,
                       std::uint32_t* length, std::int32_t value);
int EdbCopyEnumItemName(const EnumDef* definition, char* buffer, std::int32_t value);
int EdbGetEnumItemNameLength(const EnumDef* definition, std::uint32_t* length, std::int32_t value);
std::uint32_t EdbGetEnumDefSize(const EnumDef* definition);
std::uint32_t EdbGetEnumDefFlag(const EnumDef* definition);
Declaration* EdbGetEnumDefDeclaration(EnumDef* definition);
std::uint32_t EdbGetEnumItemCount(const EnumDef* definition);
int EdbSetEnumDefSize(EnumDef* definition, std::uint8_t size);
int EdbSetEnumDefFlag(EnumDef* definition, std::uint8_t flag);
int EdbSetEnumDefDeclaration(EnumDef* definition, const Declaration* declaration);

// A length of 0 takes the whole name.
int EdbAddEnumItem(EnumDef* definition, const char* name, std::int32_t value, std::size_t length);
int EdbSetEnumItemValue(EnumDef* definition, const char* name, std::int32_t value);
int EdbClearEnumItems(EnumDef* definition);
int EdbRemoveEnumItem(EnumDef* definition, const char* name);
EnumItemIterator* EdbFirstEnumItem(EnumDef* definition);
EnumItemIterator* EdbEnumItemIteratorAt(EnumDef* definition, std::uint32_t index);
int EdbNextEnumItem(const EnumDef* definition, EnumItemIterator* iterator);
int EdbFreeEnumItemIterator(EnumItemIterator* iterator);
int EdbEnumItemAt(const EnumItemIterator* iterator, const char** name, std::int32_t* value);
int EdbEnumItemAtWithLength(const EnumItemIterator* iterator, const char** name,
                            std::uint32_t* length, std::int32_t* value);

// Kind 1 finds the enum of the modules, 2 of the messages, 3 of the service access points, 4 the
// one of the given name. Environment 2 of a chunked database stands for its own further enums.
EnumDef* EdbFindKindEnum(DatabaseHandle* database, int environment, int kind, const char* name);
int EdbAddEnumDef(DatabaseHandle* database, int environment, const char* name,
                  const EnumDef* definition);
// One that is absent is a failure only in a plain database.
int EdbRemoveEnumDef(DatabaseHandle* database, int environment, const char* name);
int EdbClearEnumDefs(DatabaseHandle* database, int environment);
std::uint32_t EdbGetEnumDefCount(const DatabaseHandle* database, int environment);
int EdbSetModuleKindEnumName(DatabaseHandle* database, int environment, const char* text);
int EdbSetMessageKindEnumName(DatabaseHandle* database, int environment, const char* text);
int EdbSetSapKindEnumName(DatabaseHandle* database, int environment, const char* text);
// `source` may ask for the enums of the plain image, of which a chunked database has none: it holds
// all its enums in the raw tables. An iterator stays with its table.
inline constexpr int kEdbPlainEnums = 1;
EnumDefIterator* EdbFirstEnumDef(DatabaseHandle* database, int environment, int source = -1);
int EdbNextEnumDef(const DatabaseHandle* database, int environment, EnumDefIterator* iterator,
                   int source = -1);
void EdbFreeEnumDefIterator(EnumDefIterator* iterator);
EnumDef* EdbEnumDefAt(const EnumDefIterator* iterator, const char** name);
int EdbRenameGenericEnum(EnumDefIterator* iterator, int mode, const char* new_name);
const char* EdbFindEnumDefName(DatabaseHandle* database, int environment,
                               const EnumDef* definition);
int EdbCopyFirstEnumItemName(DatabaseHandle* database, const char* enum_name, std::uint32_t* length,
                             std::size_t capacity, char* buffer);

// --- Enumerators of all enums of an environment ---

int EdbFindEnumerator(const DatabaseHandle* database, int environment, const char* name,
                      std::int32_t* value);
int EdbAddEnumerator(DatabaseHandle* database, int environment, const char* name,
                     std::int32_t value);
int EdbSetEnumerator(DatabaseHandle* database, int environment, const char* name,
                     std::int32_t value);
int EdbRemoveEnumerator(DatabaseHandle* database, int environment, const char* name);
int EdbClearEnumerators(DatabaseHandle* database, int environment);
EnumeratorIterator* EdbFirstEnumerator(DatabaseHandle* database, int environment);
int EdbNextEnumerator(const DatabaseHandle* database, int environment,
                      EnumeratorIterator* iterator);
int EdbFreeEnumeratorIterator(EnumeratorIterator* iterator);
int EdbEnumeratorAt(const EnumeratorIterator* iterator, const char** name, std::int32_t* value);

// --- The logical ids of the target's NVRAM records ---

NvramRecordTypeMap* EdbGetLidTable(DatabaseHandle* database);
int EdbReplaceLidTable(DatabaseHandle* database, const NvramRecordTypeMap* lids);

}  // namespace edb
