// The operations on single definitions: declarations, structs and unions, enums.
#include <algorithm>
#include <cstring>
#include <iterator>

#include "MessageDatabase/Edb/access.h"
#include "MessageDatabase/member_value.h"

namespace edb {

namespace {

// --- Members and items by position ---

template <class Iterator, class Record, class Items>
Iterator* FirstItem(Record* definition, Items Record::*items, std::size_t index) {
  if (definition == nullptr || index >= (definition->*items).size()) return nullptr;
  return new Iterator{definition, index};
}

template <class Iterator>
int NextItem(Iterator* iterator, std::size_t count) {
  if (iterator == nullptr || iterator->index + 1 >= count) return kFailed;
  ++iterator->index;
  return kOk;
}

EnumItem* FindItem(EnumDef* definition, const char* name) {
  if (definition == nullptr || name == nullptr) return nullptr;
  return Mutable(definition->ValueOf(name));
}

// --- Member values ---

struct ValueRow {
  std::int32_t tag;
  std::size_t size;
};
// By EdbValueType.
constexpr ValueRow kValueTypes[] = {
    {QBTtype::kChar, 1},  {QBTtype::kShort, 2},  {QBTtype::kInt, 4},  {QBTtype::kLongLong, 8},
    {QBTtype::kUChar, 1}, {QBTtype::kUShort, 2}, {QBTtype::kUInt, 4}, {QBTtype::kULongLong, 8}};

bool IsBigEndian(const DatabaseHandle* database) {
  return database != nullptr && database->image.Environment(0).settings.big_endian != 0;
}

}  // namespace

// --- Declarations ---

Declaration* EdbCreateDeclaration() { return ForCaller(std::make_unique<Declaration>()); }

Definition* EdbCloneDeclaration(const Definition* definition) {
  return definition == nullptr ? nullptr : ForCaller(definition->Clone());
}

void EdbDeleteDeclaration(Definition* definition) { Delete(definition); }

void EdbResetDeclaration(Declaration* declaration) {
  ChangeLists(declaration, [&] { *declaration = Declaration(); });
}

std::uint32_t EdbGetDeclarationWord(const Declaration* declaration) {
  return Get(declaration, &Declaration::word);
}
const char* EdbGetDeclarationTypeName(const Declaration* declaration) {
  return Text(declaration, &Declaration::type_name);
}
const char* EdbGetDeclarationDescription(const Declaration* declaration) {
  return Text(declaration, &Declaration::description);
}
const char* EdbGetDeclarationName(const Declaration* declaration) {
  return Text(declaration, &Declaration::name);
}
std::int32_t EdbGetDeclarationOffset(const Declaration* declaration) {
  return Get(declaration, &Declaration::offset);
}
std::int32_t EdbGetDeclarationSize(const Declaration* declaration) {
  return Get(declaration, &Declaration::size);
}
std::int32_t EdbGetDeclarationAlignment(const Declaration* declaration) {
  return Get(declaration, &Declaration::alignment);
}
std::uint32_t EdbGetDeclarationDimensionCount(const Declaration* declaration) {
  return declaration == nullptr ? 0 : static_cast<std::uint32_t>(declaration->dimensions.size());
}
int EdbGetDeclarationDimensions(const Declaration* declaration, std::int32_t* dimensions,
                                std::uint32_t* count) {
  return CopyList(declaration == nullptr ? nullptr : &declaration->dimensions, dimensions, count);
}

int EdbGetDeclaratorText(const Declaration* declaration, char* buffer, std::size_t capacity) {
  if (declaration == nullptr) return kFailed;
  return CopyText(declaration->AbstractDeclarator(), buffer, capacity);
}
int EdbGetDeclarationTypeText(const Declaration* declaration, char* buffer, std::size_t capacity) {
  return declaration == nullptr ? kFailed : CopyText(declaration->TypeText(), buffer, capacity);
}
int EdbGetDeclarationLayoutLine(const Declaration* declaration, char* buffer,
                                std::size_t capacity) {
  return declaration == nullptr ? kFailed : CopyText(declaration->DumpLine(), buffer, capacity);
}

int EdbSetDeclarationWord(Declaration* declaration, std::uint32_t word) {
  return Set(declaration, &Declaration::word, word);
}
int EdbSetDeclarationTypeName(Declaration* declaration, const char* text) {
  return SetText(declaration, &Declaration::type_name, text);
}
int EdbSetDeclarationDescription(Declaration* declaration, const char* text) {
  return SetText(declaration, &Declaration::description, text);
}
int EdbSetDeclarationName(Declaration* declaration, const char* text) {
  return SetText(declaration, &Declaration::name, text);
}
int EdbSetDeclarationOffset(Declaration* declaration, std::int32_t offset) {
  return Set(declaration, &Declaration::offset, offset);
}
int EdbSetDeclarationSize(Declaration* declaration, std::int32_t size) {
  return Set(declaration, &Declaration::size, size);
}
int EdbSetDeclarationAlignment(Declaration* declaration, std::int8_t alignment) {
  return Set(declaration, &Declaration::alignment, alignment);
}
int EdbAddDeclarationDimension(Declaration* declaration, std::int32_t dimension) {
  return ChangeLists(declaration, [&] { declaration->dimensions.push_back(dimension); });
}
int EdbClearDeclarationDimensions(Declaration* declaration) {
  return ChangeLists(declaration, [&] { declaration->dimensions.clear(); });
}
int EdbFlattenDeclaration(Declaration* declaration) {
  if (declaration == nullptr) return kFailed;
  declaration->StripDimensions();
  return kOk;
}
int EdbDropOuterDimension(Declaration* declaration) {
  if (declaration == nullptr) return kFailed;
  declaration->DropFirstDimension();
  return kOk;
}

int EdbWriteMemberValue(const Declaration* member, void* buffer, std::uint32_t type,
                        const void* value, bool add_offset, const DatabaseHandle* database) {
  if (member == nullptr || buffer == nullptr || value == nullptr ||
      type >= std::size(kValueTypes)) {
    return kFailed;
  }
  QBTtype typed(0, kValueTypes[type].tag);
  std::memcpy(&typed.value, value, kValueTypes[type].size);
  auto* bytes = static_cast<char*>(buffer) + (add_offset ? member->offset : 0);
  return WriteMemberValue(*member, bytes, IsBigEndian(database), typed) ? kOk : kFailed;
}

int EdbReadMemberValue(const Declaration* member, const void* buffer, std::uint32_t* type,
                       void* value, bool add_offset, const DatabaseHandle* database) {
  if (member == nullptr || buffer == nullptr || type == nullptr || value == nullptr ||
      *type >= std::size(kValueTypes)) {
    return kFailed;
  }
  QBTtype typed;
  const auto* bytes = static_cast<const char*>(buffer) + (add_offset ? member->offset : 0);
  if (!ReadMemberValue(*member, bytes, IsBigEndian(database), &typed)) return kFailed;
  const auto own_type = std::find_if(std::begin(kValueTypes), std::end(kValueTypes),
                                     [&](const ValueRow& row) { return row.tag == typed.tag; });
  // Only a signed member read as a signed type keeps its sign.
  if (*type >= kEdbUInt8 && IsSignedTag(typed.tag)) typed.tag += QBTtype::kUChar;
  const std::uint64_t bits = typed.AsUInt64();
  std::memcpy(value, &bits, kValueTypes[*type].size);
  *type = static_cast<std::uint32_t>(own_type - std::begin(kValueTypes));
  return kOk;
}

int EdbGetIntegerClass(const DatabaseHandle* database, int environment,
                       const Declaration* declaration, std::int32_t* integer_class) {
  if (declaration == nullptr || integer_class == nullptr) return kFailed;
  const TypeEnvironment* types = Environment(database, environment);
  if (declaration->IsTypedef()) {
    declaration = types == nullptr ? nullptr : types->ResolveTypedef(declaration->type_name);
  }
  const std::uint32_t word = Get(declaration, &Declaration::word);
  constexpr std::uint32_t kClasses[] = {type_word::kChar, type_word::kShort, type_word::kInt,
                                        type_word::kLongLong};
  for (int i = 0; i < 4; ++i) {
    if ((word & kClasses[i]) == 0) continue;
    *integer_class = (word & type_word::kUnsigned) != 0 ? i + 4 : i;
    return kOk;
  }
  *integer_class = -1;
  return kFailed;
}

// --- Structs and unions ---

StructDef* EdbCreateStructDef() { return ForCaller(std::make_unique<StructDef>()); }
void EdbResetStructDef(StructDef* definition) {
  ChangeLists(definition, [&] { *definition = StructDef(); });
}
void EdbDeleteStructDef(StructDef* definition) { Delete(definition); }

const char* EdbGetStructDefName(const StructDef* definition) {
  return Text(definition, &StructDef::name);
}
std::int32_t EdbGetStructDefSize(const StructDef* definition) {
  return Get(definition, &StructDef::size);
}
std::uint32_t EdbGetStructDefPointerCount(const StructDef* definition) {
  return Get(definition, &StructDef::pointer_count);
}
std::uint32_t EdbGetStructDefDimensionCount(const StructDef* definition) {
  return definition == nullptr ? 0 : static_cast<std::uint32_t>(definition->dimensions.size());
}
int EdbGetStructDefDimensions(const StructDef* definition, std::int32_t* dimensions,
                              std::uint32_t* count) {
  return CopyList(definition == nullptr ? nullptr : &definition->dimensions, dimensions, count);
}
int EdbGetStructDefKind(const StructDef* definition) {
  return definition == nullptr || definition->kind > 1 ? 0 : static_cast<int>(definition->kind) + 1;
}
std::int32_t EdbGetStructDefAlignment(const StructDef* definition) {
  return Get(definition, &StructDef::alignment);
}
Declaration* EdbFindStructDefMember(StructDef* definition, const char* name) {
  return definition == nullptr || name == nullptr ? nullptr : Mutable(definition->FindMember(name));
}
Declaration* EdbGetStructDefMember(StructDef* definition, std::uint32_t index) {
  return index < EdbGetStructDefMemberCount(definition) ? &definition->members[index] : nullptr;
}
std::uint32_t EdbGetStructDefMemberCount(const StructDef* definition) {
  return definition == nullptr ? 0 : static_cast<std::uint32_t>(definition->members.size());
}

int EdbSetStructDefName(StructDef* definition, const char* text) {
  return SetText(definition, &StructDef::name, text);
}
int EdbSetStructDefSize(StructDef* definition, std::int32_t size) {
  return Set(definition, &StructDef::size, size);
}
int EdbSetStructDefPointerCount(StructDef* definition, std::uint8_t count) {
  return Set(definition, &StructDef::pointer_count, count);
}
int EdbSetStructDefKind(StructDef* definition, int kind) {
  if (kind != kStructKind && kind != kUnionKind) return kFailed;
  return Set(definition, &StructDef::kind, kind - 1);
}
int EdbSetStructDefAlignment(StructDef* definition, std::int8_t alignment) {
  return Set(definition, &StructDef::alignment, alignment);
}
int EdbAddStructDefMember(StructDef* definition, const Declaration* member) {
  if (member == nullptr) return kFailed;
  return ChangeLists(definition, [&] { definition->members.push_back(Declaration(*member)); });
}
int EdbClearStructDefMembers(StructDef* definition) {
  return ChangeLists(definition, [&] {
    definition->members.clear();
    definition->outside.clear();
  });
}
int EdbAddStructDefDimension(StructDef* definition, std::int32_t dimension) {
  return ChangeLists(definition, [&] { definition->dimensions.push_back(dimension); });
}
int EdbClearStructDefDimensions(StructDef* definition) {
  return ChangeLists(definition, [&] { definition->dimensions.clear(); });
}

StructMemberIterator* EdbFirstStructMember(StructDef* definition) {
  return EdbFirstStructMemberAt(definition, 0);
}
StructMemberIterator* EdbFirstStructMemberAt(StructDef* definition, std::uint32_t index) {
  return FirstItem<StructMemberIterator>(definition, &StructDef::members, index);
}
int EdbNextStructMember(const StructDef* definition, StructMemberIterator* iterator) {
  return NextItem(iterator, EdbGetStructDefMemberCount(definition));
}
int EdbFreeStructMemberIterator(StructMemberIterator* iterator) { return Free(iterator); }
Declaration* EdbStructMemberAt(const StructMemberIterator* iterator) {
  return iterator == nullptr ? nullptr
                             : EdbGetStructDefMember(iterator->definition,
                                                     static_cast<std::uint32_t>(iterator->index));
}

// --- Enums ---

EnumDef* EdbCreateEnumDef() { return ForCaller(std::make_unique<EnumDef>()); }
void EdbResetEnumDef(EnumDef* definition) {
  ChangeLists(definition, [&] { *definition = EnumDef(); });
}
void EdbDeleteEnumDef(EnumDef* definition) { Delete(definition); }

int EdbGetEnumItemValue(const EnumDef* definition, const char* name, std::int32_t* value) {
  const EnumItem* item = FindItem(Mutable(definition), name);
  if (item == nullptr || value == nullptr) return kFailed;
  *value = item->value;
  return kOk;
}
int EdbGetEnumItemName(const EnumDef* definition, char* buffer, std::size_t capacity,
                       std::uint32_t* length, std::int32_t value) {
  const EnumItem* item = definition == nullptr ? nullptr : definition->NameOf(value);
  if (item == nullptr || buffer == nullptr) return kFailed;
  if (length != nullptr) *length = static_cast<std::uint32_t>(item->name.size() + 1);
  if (CopyText(item->name, buffer, capacity) == kOk) return kOk;
  if (capacity > 0) buffer[item->name.copy(buffer, capacity - 1)] = '\0';
  return kTooSmall;
}
int EdbCopyEnumItemName(const EnumDef* definition, char* buffer, std::int32_t value) {
  return EdbGetEnumItemName(definition, buffer, SIZE_MAX, nullptr, value);
}
int EdbGetEnumItemNameLength(const EnumDef* definition, std::uint32_t* length, std::int32_t value) {
  const EnumItem* item = definition == nullptr ? nullptr : definition->NameOf(value);
  if (item == nullptr || length == nullptr) return kFailed;
  *length = static_cast<std::uint32_t>(item->name.size() + 1);
  return kOk;
}
std::uint32_t EdbGetEnumDefSize(const EnumDef* definition) {
  return Get(definition, &EnumDef::size);
}
std::uint32_t EdbGetEnumDefFlag(const EnumDef* definition) {
  return Get(definition, &EnumDef::flag);
}
Declaration* EdbGetEnumDefDeclaration(EnumDef* definition) {
  return definition == nullptr ? nullptr : &definition->declaration;
}
std::uint32_t EdbGetEnumItemCount(const EnumDef* definition) {
  return definition == nullptr ? 0 : static_cast<std::uint32_t>(definition->items.size());
}
int EdbSetEnumDefSize(EnumDef* definition, std::uint8_t size) {
  return Set(definition, &EnumDef::size, size);
}
int EdbSetEnumDefFlag(EnumDef* definition, std::uint8_t flag) {
  return Set(definition, &EnumDef::flag, flag);
}
int EdbSetEnumDefDeclaration(EnumDef* definition, const Declaration* declaration) {
  if (declaration == nullptr) return kFailed;
  return ChangeLists(definition, [&] { definition->declaration = *declaration; });
}

int EdbAddEnumItem(EnumDef* definition, const char* name, std::int32_t value, std::size_t length) {
  if (definition == nullptr || name == nullptr) return kFailed;
  definition->ClearReverseTable();
  definition->items.push_back(
      {length == 0 ? name : std::string(name, strnlen(name, length)), value});
  return kOk;
}
int EdbSetEnumItemValue(EnumDef* definition, const char* name, std::int32_t value) {
  EnumItem* item = FindItem(definition, name);
  if (item == nullptr) return kFailed;
  definition->ClearReverseTable();
  item->value = value;
  return kOk;
}
int EdbClearEnumItems(EnumDef* definition) {
  if (definition == nullptr) return kFailed;
  definition->ClearReverseTable();
  definition->items.clear();
  return kOk;
}
int EdbRemoveEnumItem(EnumDef* definition, const char* name) {
  if (definition == nullptr || name == nullptr) return kFailed;
  if (const EnumItem* item = FindItem(definition, name)) {
    definition->ClearReverseTable();
    definition->items.erase(definition->items.begin() + (item - definition->items.data()));
  }
  return kOk;
}
EnumItemIterator* EdbFirstEnumItem(EnumDef* definition) {
  return EdbEnumItemIteratorAt(definition, 0);
}
EnumItemIterator* EdbEnumItemIteratorAt(EnumDef* definition, std::uint32_t index) {
  return FirstItem<EnumItemIterator>(definition, &EnumDef::items, index);
}
int EdbNextEnumItem(const EnumDef* definition, EnumItemIterator* iterator) {
  return NextItem(iterator, EdbGetEnumItemCount(definition));
}
int EdbFreeEnumItemIterator(EnumItemIterator* iterator) { return Free(iterator); }
int EdbEnumItemAt(const EnumItemIterator* iterator, const char** name, std::int32_t* value) {
  std::uint32_t length;
  return EdbEnumItemAtWithLength(iterator, name, &length, value);
}
int EdbEnumItemAtWithLength(const EnumItemIterator* iterator, const char** name,
                            std::uint32_t* length, std::int32_t* value) {
  if (iterator == nullptr || name == nullptr || length == nullptr || value == nullptr ||
      iterator->index >= iterator->definition->items.size()) {
    return kFailed;
  }
  const EnumItem& item = iterator->definition->items[iterator->index];
  *name = item.name.c_str();
  *length = static_cast<std::uint32_t>(item.name.size());
  *value = item.value;
  return kOk;
}

}  // namespace edb
