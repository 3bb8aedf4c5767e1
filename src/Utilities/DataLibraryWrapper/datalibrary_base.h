// The operations of the data library on an open database and its definitions. They are the
// engine's, under the names that callers of the data library know, and serve XML databases and
// containers alike; edb.h tells their arguments, results and who owns what they return.
//
// Connections share databases that never change: they ask a CVelkDbParser. These operations are for
// whoever opens a database for itself, to walk or edit its definitions.
#pragma once

#include <cstddef>
#include <cstdint>

#include "MessageDatabase/Edb/edb.h"

// --- Databases ---

// The content tells the form: a container, XML, or XML that gzip has packed. Null when it is none
// of these or damaged. DLCloseDB takes what these return.
edb::DatabaseHandle* DLOpenDBFromBuffer(const void* buffer, std::size_t size);
edb::DatabaseHandle* DLOpenDBFromFile(const char* path);
inline constexpr auto& DLCloseDB = edb::EdbCloseDatabase;
// 0 when the file begins like a database of a version that is known; -3 when that is too new.
int DLCheckDBFile(const char* path);
// For databases that are opened through the engine itself; those above open in any case.
inline constexpr auto& DLSelectImplementation = edb::EdbSelectImplementation;
inline constexpr auto& DLGetNvramLidTable = edb::EdbGetLidTable;
// A text that the database carries, cut to the buffer and always ended. 0 also when it doesn't have
// the text; the buffer then keeps its content.
int DLGetPlatformInformation(const edb::DatabaseHandle* database, const char* name, char* buffer,
                             std::size_t size);

// --- Definitions by name ---

inline constexpr auto& DLGetResolvedDef = edb::EdbFindStructDef;
inline constexpr auto& DLGetDefByName = edb::EdbFindTypeDef;
inline constexpr auto& DLResolveTypedef = edb::EdbResolveTypeDef;
inline constexpr auto& DLGetEnumDef = edb::EdbFindKindEnum;

// --- Definitions of the caller's own ---

// Of a struct for 1, of a union for 2, else of a member.
edb::Definition* DLNewDef(int kind);
inline constexpr auto& DLNewMemberDef = edb::EdbCreateDeclaration;
inline constexpr auto& DLCloneDef = edb::EdbCloneDeclaration;
inline constexpr auto& DLCloneMemberDef = edb::EdbCloneDeclaration;
inline constexpr auto& DLReleaseDef = edb::EdbDeleteDeclaration;

// --- Structs and unions ---

inline constexpr auto& DLGetStructDefSize = edb::EdbGetStructDefSize;
inline constexpr auto& DLGetStructDefAlignment = edb::EdbGetStructDefAlignment;
inline constexpr auto& DLGetStructDefPointerCount = edb::EdbGetStructDefPointerCount;
inline constexpr auto& DLGetStructDefType = edb::EdbGetStructDefKind;
inline constexpr auto& DLGetStructDefMemberDef = edb::EdbFindStructDefMember;
inline constexpr auto& DLResetStructDef = edb::EdbResetStructDef;
inline constexpr auto& DLSetStructDefName = edb::EdbSetStructDefName;
inline constexpr auto& DLSetStructDefSize = edb::EdbSetStructDefSize;
inline constexpr auto& DLSetStructDefAlignment = edb::EdbSetStructDefAlignment;
inline constexpr auto& DLSetStructDefPointerCount = edb::EdbSetStructDefPointerCount;
inline constexpr auto& DLSetStructDefType = edb::EdbSetStructDefKind;
inline constexpr auto& DLAddStructDefMemberDef = edb::EdbAddStructDefMember;
inline constexpr auto& DLClearStructDefMemberDef = edb::EdbClearStructDefMembers;

inline constexpr auto& DLGetFirstMemberDef = edb::EdbFirstStructMember;
inline constexpr auto& DLGetNextMemberDef = edb::EdbNextStructMember;
inline constexpr auto& DLGetIteratorMemberDef = edb::EdbStructMemberAt;
inline constexpr auto& DLFreeMemberIterator = edb::EdbFreeStructMemberIterator;

// --- Members ---

inline constexpr auto& DLGetMemberDefName = edb::EdbGetDeclarationName;
inline constexpr auto& DLGetMemberDefTypeName = edb::EdbGetDeclarationTypeName;
inline constexpr auto& DLGetMemberDefDescription = edb::EdbGetDeclarationDescription;
inline constexpr auto& DLGetMemberDefDeclarator = edb::EdbGetDeclaratorText;
inline constexpr auto& DLGetMemberDefType = edb::EdbGetDeclarationWord;
inline constexpr auto& DLGetMemberDefSize = edb::EdbGetDeclarationSize;
inline constexpr auto& DLGetMemberDefOffset = edb::EdbGetDeclarationOffset;
inline constexpr auto& DLGetMemberDefAlignment = edb::EdbGetDeclarationAlignment;
inline constexpr auto& DLGetMemberDefDimensionCount = edb::EdbGetDeclarationDimensionCount;
inline constexpr auto& DLGetMemberDefDimensions = edb::EdbGetDeclarationDimensions;
inline constexpr auto& DLDropMemberDefDimension = edb::EdbDropOuterDimension;
inline constexpr auto& DLSetMemberDefTypeName = edb::EdbSetDeclarationTypeName;
inline constexpr auto& DLSetMemberDefType = edb::EdbSetDeclarationWord;
inline constexpr auto& DLSetMemberDefSize = edb::EdbSetDeclarationSize;

inline constexpr auto& DLSetMemberValue = edb::EdbWriteMemberValue;
inline constexpr auto& DLGetMemberValue = edb::EdbReadMemberValue;

// Negative when the path leads nowhere. An XML database tells why, and has no use for the last two
// arguments (odb/open_db_path.h).
std::int32_t DLGetMemberOffsetByPath(const edb::DatabaseHandle* database, const char* struct_name,
                                     const char* path, int environment, int kind);
inline constexpr auto& DLFillMemberDefByPath = edb::EdbGetMemberDeclaration;
// The same as a definition of the caller's own; null when the path leads nowhere.
edb::Declaration* DLGetMemberDefByPath(const edb::DatabaseHandle* database, const char* struct_name,
                                       const char* path);

// --- Enums ---

inline constexpr auto& DLGetEnumValue = edb::EdbGetEnumItemValue;
// -1 without an enumerator of that value, -2 when its name doesn't fit.
int DLGetEnumName(const edb::EnumDef* definition, char* buffer, std::size_t size,
                  std::int32_t value);
inline constexpr auto& DLGetEnumNameUnbounded = edb::EdbCopyEnumItemName;

inline constexpr auto& DLGetFirstEnumerator = edb::EdbFirstEnumItem;
inline constexpr auto& DLGetNextEnumerator = edb::EdbNextEnumItem;
inline constexpr auto& DLGetEnumerator = edb::EdbEnumItemAt;
inline constexpr auto& DLGetEnumeratorAndLength = edb::EdbEnumItemAtWithLength;
inline constexpr auto& DLFreeEnumeratorIterator = edb::EdbFreeEnumItemIterator;
