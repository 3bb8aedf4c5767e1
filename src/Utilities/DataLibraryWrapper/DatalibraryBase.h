// One way to ask for definitions (structs, unions, enums, typedefs and NVRAM records), whatever
// form their database has.
//
// A back-end keeps no state: each operation works on its arguments alone. A database never changes
// once it is open, so any number of threads may ask at once. What belongs to a database comes back
// as const and lives until the database is closed; what a caller may change is the caller's own and
// goes back with DLReleaseDef.
//
// Where nothing else is said, operations return 0 or -1, and null when there is nothing. A null
// argument is a failure too.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>

#include "MessageDatabase/NvramRecord.h"

// Handles. Only the back-end that gave one out knows what lies behind it.
struct DlDatabase;
struct DlDef;
struct DlMemberIterator;
struct DlEnumeratorIterator;

enum DlAggregate { kDlStruct = 1, kDlUnion = 2, kDlMember = 3 };

enum DlEnumLookup { kDlModuleEnum = 1, kDlMessageEnum = 2, kDlSapEnum = 3, kDlEnumByName = 4 };

enum DlValueType {
  kDlInt8,
  kDlInt16,
  kDlInt32,
  kDlInt64,
  kDlUInt8,
  kDlUInt16,
  kDlUInt32,
  kDlUInt64
};

class DatalibraryBase {
 public:
  virtual ~DatalibraryBase() = default;

  // Databases. Nothing is kept of the buffer that one is opened from.
  virtual DlDatabase* DLOpenDBFromFile(const char* path) const = 0;
  virtual DlDatabase* DLOpenDBFromBuffer(const void* data, std::size_t size) const = 0;
  virtual int DLCloseDB(DlDatabase* db) const = 0;
  // 0 when this back-end would load the file. -4: the file is of another kind, -3: too new.
  virtual int DLCheckDBFile(const char* path) const = 0;
  // Which of the engine's forms new databases have, for the whole process.
  virtual void DLSelectImplementation(int selector) const = 0;
  virtual const NvramRecordTypeMap* DLGetNvramLidTable(const DlDatabase* db) const = 0;
  // Always ends the text, and cuts it when the buffer is too small. 0 also when the database
  // doesn't have the entry; the buffer then keeps its content.
  virtual int DLGetPlatformInformation(const DlDatabase* db, const char* name, char* buffer,
                                       int size) const = 0;

  // Definitions by name. Resolving follows typedefs to their end.
  virtual const DlDef* DLGetDefByName(const DlDatabase* db, const char* name) const = 0;
  virtual const DlDef* DLGetResolvedDef(const DlDatabase* db, const char* name,
                                        DlAggregate kind) const = 0;
  virtual const DlDef* DLResolveTypedef(const DlDatabase* db, const char* name) const = 0;
  virtual const DlDef* DLGetEnumDef(const DlDatabase* db, DlEnumLookup lookup,
                                    const char* name) const = 0;

  // Structs and unions.
  virtual int DLGetStructDefSize(const DlDef* def) const = 0;
  virtual int DLGetStructDefAlignment(const DlDef* def) const = 0;
  virtual int DLGetStructDefPointerCount(const DlDef* def) const = 0;
  virtual int DLGetStructDefType(const DlDef* def) const = 0;  // a DlAggregate, 0 for others
  virtual const DlDef* DLGetStructDefMemberDef(const DlDef* def, const char* name) const = 0;
  // An iterator stands on a member as long as steps return 0.
  virtual DlMemberIterator* DLGetFirstMemberDef(const DlDef* def) const = 0;
  virtual int DLGetNextMemberDef(const DlDef* def, DlMemberIterator* iterator) const = 0;
  virtual const DlDef* DLGetIteratorMemberDef(const DlMemberIterator* iterator) const = 0;
  virtual int DLFreeMemberIterator(DlMemberIterator* iterator) const = 0;

  // Members. Sizes are those of the whole member, with all elements of an array.
  virtual const char* DLGetMemberDefName(const DlDef* member) const = 0;
  virtual const char* DLGetMemberDefTypeName(const DlDef* member) const = 0;
  virtual const char* DLGetMemberDefDescription(const DlDef* member) const = 0;
  virtual std::uint32_t DLGetMemberDefType(const DlDef* member) const = 0;  // see TypeWord.h
  virtual int DLGetMemberDefSize(const DlDef* member) const = 0;
  virtual int DLGetMemberDefOffset(const DlDef* member) const = 0;
  virtual int DLGetMemberDefAlignment(const DlDef* member) const = 0;
  virtual int DLGetMemberDefDimensionCount(const DlDef* member) const = 0;
  // The outermost first. `count` holds the room and receives the number.
  virtual int DLGetMemberDefDimensions(const DlDef* member, std::int32_t* dimensions,
                                       int* count) const = 0;
  // "*[2][3]". -2 when the buffer is too small.
  virtual int DLGetMemberDefDeclarator(const DlDef* member, char* buffer, int size) const = 0;

  // Members by path, as in "rx[2].level". An offset below 0 is a failure. Give the definition back
  // with DLReleaseDef, whatever form the database has.
  virtual int DLGetMemberOffsetByPath(const DlDatabase* db, const char* struct_name,
                                      const char* path, DlAggregate kind) const = 0;
  virtual const DlDef* DLGetMemberDefByPath(const DlDatabase* db, const char* struct_name,
                                            const char* path) const = 0;
  virtual int DLFillMemberDefByPath(const DlDatabase* db, const char* struct_name, const char* path,
                                    DlAggregate kind, DlDef* member) const = 0;

  // The value of a member in a buffer that begins with its struct, or with the member itself.
  // Reading replaces `type` by the member's own.
  virtual int DLSetMemberValue(const DlDef* member, void* buffer, DlValueType type,
                               const void* value, bool at_offset, const DlDatabase* db) const = 0;
  virtual int DLGetMemberValue(const DlDef* member, const void* buffer, DlValueType* type,
                               void* value, bool at_offset, const DlDatabase* db) const = 0;

  // Enums.
  virtual int DLGetEnumValue(const DlDef* def, const char* name, std::int32_t* value) const = 0;
  virtual int DLGetEnumName(const DlDef* def, char* buffer, int size, std::int32_t value) const = 0;
  virtual DlEnumeratorIterator* DLGetFirstEnumerator(const DlDef* def) const = 0;
  virtual int DLGetNextEnumerator(const DlDef* def, DlEnumeratorIterator* iterator) const = 0;
  virtual int DLGetEnumerator(const DlEnumeratorIterator* iterator, const char** name,
                              std::int32_t* value) const = 0;
  int DLGetEnumeratorAndLength(const DlEnumeratorIterator* iterator, const char** name, int* length,
                               std::int32_t* value) const {
    const int result = DLGetEnumerator(iterator, name, value);
    if (result == 0) *length = static_cast<int>(std::strlen(*name));
    return result;
  }
  virtual int DLFreeEnumeratorIterator(DlEnumeratorIterator* iterator) const = 0;

  // A caller's own definitions.
  virtual DlDef* DLNewDef(DlAggregate kind) const = 0;
  DlDef* DLNewMemberDef() const { return DLNewDef(kDlMember); }
  virtual DlDef* DLCloneDef(const DlDef* def) const = 0;
  DlDef* DLCloneMemberDef(const DlDef* member) const { return DLCloneDef(member); }
  // Takes what DLNewDef, DLCloneDef and DLGetMemberDefByPath gave, and nothing else.
  virtual void DLReleaseDef(const DlDef* def) const = 0;

  virtual void DLResetStructDef(DlDef* def) const = 0;
  virtual int DLSetStructDefName(DlDef* def, const char* name) const = 0;
  virtual int DLSetStructDefSize(DlDef* def, int size) const = 0;
  virtual int DLSetStructDefPointerCount(DlDef* def, int count) const = 0;
  virtual int DLSetStructDefType(DlDef* def, DlAggregate kind) const = 0;
  virtual int DLSetStructDefAlignment(DlDef* def, int alignment) const = 0;
  virtual int DLAddStructDefMemberDef(DlDef* def, const DlDef* member) const = 0;
  virtual int DLClearStructDefMemberDef(DlDef* def) const = 0;
  virtual int DLSetMemberDefSize(DlDef* member, int size) const = 0;
  virtual int DLSetMemberDefTypeName(DlDef* member, const char* name) const = 0;
  virtual int DLSetMemberDefType(DlDef* member, std::uint32_t type) const = 0;
  // What is left describes one element of the outermost dimension.
  virtual int DLDropMemberDefDimension(DlDef* member) const = 0;
};
