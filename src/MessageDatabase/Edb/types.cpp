// The operations on the tables of a type environment.
#include <algorithm>

#include "MessageDatabase/Edb/access.h"
#include "MessageDatabase/member_path.h"
#include "MessageDatabase/multi_database.h"
#include "MessageDatabase/struct_layout.h"

namespace edb {
namespace {

// Plain databases know only two kinds.
int KindOfPath(const DatabaseHandle& database, int kind) {
  // A plain database takes each kind but kStructKind for a union; in other forms the kind goes to
  // the lookup unchanged.
  return database.form == DatabaseForm::kPlain && kind != kStructKind ? kUnionKind : kind;
}

// What the iterators over structs and enums get beside their table: the image in the chunked form,
// null in other forms and for a null database.
DatabaseImage* SharedImage(DatabaseHandle* database) {
  const bool is_chunked = database != nullptr && database->form == DatabaseForm::kChunked;
  return is_chunked ? &database->image : nullptr;
}

// The chunked form stores no layout: it follows from the settings.
void LayOutAnew(const DatabaseHandle& database, TypeEnvironment& types) {
  // Other forms keep the layout they have. Callers must first finish their change to the
  // environment, since the sizes and offsets are worked out from what it holds at this moment.
  if (database.form == DatabaseForm::kChunked) LayOutTypes(types, RawTableEnumSize);
}

}  // namespace

// --- Type environments ---

int EdbSetTypeEnvironmentSettings(DatabaseHandle* database, int environment,
                                  const TypeEnvironmentSettings* settings) {
  // Environment has to give null for a null database: the functions here test just its result and
  // then use the database pointer.
  TypeEnvironment* types = Environment(database, environment);
  if (types == nullptr || settings == nullptr) return kFailed;
  types->settings = *settings;
  // The settings must be stored before this, as the new layout is made from them. In the other
  // order the chunked form would keep offsets that fit the old settings.
  LayOutAnew(*database, *types);
  return kOk;
}

int EdbGetTypeEnvironmentSettings(const DatabaseHandle* database, int environment,
                                  TypeEnvironmentSettings* settings) {
  const TypeEnvironment* types = Environment(database, environment);
  // On failure the caller's settings are left as they were.
  if (types == nullptr || settings == nullptr) return kFailed;
  *settings = types->settings;
  return kOk;
}

// Brings the types of one environment from the source into the target. The target's form alone
// decides how: a plain one merges the environment itself, while another one merges the shared
// types for environment 0 and takes over just the enums for the rest.
int EdbCopyTypeEnvironment(DatabaseHandle* target, const DatabaseHandle* source, int environment) {
  TypeEnvironment* types = Environment(target, environment);
  const TypeEnvironment* others = Environment(source, environment);
  if (types == nullptr || others == nullptr) return kFailed;
  // The struct names are aligned in both forms, but for environment 0 alone, and before a merge
  // looks at the definitions.
  if (environment == 0) AlignStructNames(target->image, source->image);
  if (target->form == DatabaseForm::kPlain) {
    types->Merge(*others);
  } else if (environment == 0) {
    MergeSharedTypes(target->image, source->image);
  } else {
    // This replaces the enums instead of merging them, so enums that only the target had are gone.
    // The layout is made anew afterwards, because it has to fit the enums that are now in place.
    types->enums.ReplaceAll(others->enums);  // all else is shared
    LayOutAnew(*target, *types);
  }
  return kOk;
}

// --- Structs and unions ---

StructDef* EdbFindStructDef(DatabaseHandle* database, int environment, const char* name, int kind) {
  const TypeEnvironment* types = Environment(database, environment);
  // The result is the definition itself and not a copy, so what the caller changes in it changes
  // the database.
  return types == nullptr || name == nullptr ? nullptr : Mutable(types->FindAggregate(name, kind));
}
int EdbAddStructDef(DatabaseHandle* database, int environment, int kind,
                    const StructDef* definition) {
  auto* table = StructTable(database, environment, kind);
  // The definition is tested first because its name is read for the key. A missing table is left
  // to Add, which has to fail for it, as the next step uses the table untested.
  if (definition == nullptr || Add(table, definition->name, definition) != kOk) return kFailed;
  // The members are indexed in the entry that the table holds, found again by its name. The
  // caller's definition is const and stays as it is.
  table->find(definition->name)->second.IndexMembers();
  return kOk;
}
int EdbRemoveStructDef(DatabaseHandle* database, int environment, int kind,
                       const StructDef* definition) {
  // The definition only supplies the name. It needn't be the stored object, and a difference in
  // its members doesn't keep the entry from being removed.
  return Remove(StructTable(database, environment, kind), EdbGetStructDefName(definition));
}
int EdbClearStructDefs(DatabaseHandle* database, int environment, int kind) {
  return Clear(StructTable(database, environment, kind));
}
std::uint32_t EdbGetStructDefCount(const DatabaseHandle* database, int environment, int kind) {
  return Count(StructTable(database, environment, kind));
}
StructDefIterator* EdbFirstStructDef(DatabaseHandle* database, int environment, int kind) {
  return First(StructTable(database, environment, kind), SharedImage(database));
}
// The iterator alone knows where it stands; database, environment and kind are ignored. The same
// holds for the other Next functions here.
int EdbNextStructDef(const DatabaseHandle*, int, int, StructDefIterator* iterator) {
  return Next(iterator);
}
void EdbFreeStructDefIterator(StructDefIterator* iterator) { Free(iterator); }
StructDef* EdbStructDefAt(const StructDefIterator* iterator) {
  auto* entry = At(iterator);
  // The name isn't handed out separately, as for typedefs and enums, because a struct definition
  // carries its own.
  return entry == nullptr ? nullptr : &entry->second;
}
int EdbRenameGenericStructDef(StructDefIterator* iterator, int mode, const char* new_name) {
  // The table can be one of structs or one of unions, so both generic names are passed on. Enums
  // need only one.
  return RenameGeneric(iterator, mode, new_name, {"struct_gename", "union_gename"});
}

// --- Typedefs ---

Declaration* EdbFindTypeDef(DatabaseHandle* database, int environment, const char* name) {
  const TypeEnvironment* types = Environment(database, environment);
  return types == nullptr || name == nullptr ? nullptr : Mutable(types->FindTypedef(name));
}
Declaration* EdbResolveTypeDef(DatabaseHandle* database, int environment, const char* name) {
  const TypeEnvironment* types = Environment(database, environment);
  return types == nullptr || name == nullptr ? nullptr : Mutable(types->ResolveTypedef(name));
}
int EdbAddTypeDef(DatabaseHandle* database, int environment, const char* name,
                  const Declaration* declaration) {
  // The name becomes the key of the table, so it is tested before Add; the table and the
  // declaration are left to Add.
  if (name == nullptr) return kFailed;
  return Add(TableOf(database, environment, &TypeEnvironment::typedefs), name, declaration);
}
int EdbRemoveTypeDef(DatabaseHandle* database, int environment, const char* name) {
  return Remove(TableOf(database, environment, &TypeEnvironment::typedefs), name);
}
int EdbClearTypeDefs(DatabaseHandle* database, int environment) {
  return Clear(TableOf(database, environment, &TypeEnvironment::typedefs));
}
std::uint32_t EdbGetTypeDefCount(const DatabaseHandle* database, int environment) {
  return Count(TableOf(database, environment, &TypeEnvironment::typedefs));
}
TypeDefIterator* EdbFirstTypeDef(DatabaseHandle* database, int environment) {
  return First(TableOf(database, environment, &TypeEnvironment::typedefs));
}
int EdbNextTypeDef(const DatabaseHandle*, int, TypeDefIterator* iterator) { return Next(iterator); }
void EdbFreeTypeDefIterator(TypeDefIterator* iterator) { Free(iterator); }
Declaration* EdbTypeDefAt(const TypeDefIterator* iterator, const char** name) {
  // A typedef's name is the key of its entry, so the caller gets it through the second parameter
  // and the declaration as the result.
  return NamedAt(iterator, name);
}

// --- Messages ---

Declaration* EdbFindMessage(DatabaseHandle* database, int environment, std::uint32_t id) {
  const TypeEnvironment* types = Environment(database, environment);
  return types == nullptr ? nullptr : Mutable(types->FindMessage(id));
}
int EdbAddMessage(DatabaseHandle* database, int environment, std::uint32_t id,
                  const Declaration* declaration) {
  return Add(TableOf(database, environment, &TypeEnvironment::messages), id, declaration);
}
int EdbRemoveMessage(DatabaseHandle* database, int environment, std::uint32_t id) {
  auto* messages = TableOf(database, environment, &TypeEnvironment::messages);
  if (messages == nullptr) return kFailed;
  // Erasing a number that isn't there does nothing and still counts as success. The call fails
  // only when there is no table.
  messages->erase(id);
  return kOk;
}
int EdbClearMessages(DatabaseHandle* database, int environment) {
  return Clear(TableOf(database, environment, &TypeEnvironment::messages));
}
MessageIterator* EdbFirstMessage(DatabaseHandle* database, int environment) {
  return First(TableOf(database, environment, &TypeEnvironment::messages));
}
int EdbNextMessage(const DatabaseHandle*, int, MessageIterator* iterator) { return Next(iterator); }
Declaration* EdbMessageAt(const MessageIterator* iterator, std::uint32_t* id) {
  auto* entry = At(iterator);
  // The number is a required output: without a place for it the call gives null, even if the
  // iterator stands on a message.
  if (entry == nullptr || id == nullptr) return nullptr;
  *id = entry->first;
  return &entry->second;
}
int EdbFreeMessageIterator(MessageIterator* iterator) { return Free(iterator); }

// --- Member paths ---

std::int32_t EdbGetMemberOffset(const DatabaseHandle* database, const char* struct_name,
                                const char* path, int environment, int kind) {
  const TypeEnvironment* types = Environment(database, environment);
  if (types == nullptr || struct_name == nullptr || path == nullptr) return kFailed;
  // The database can be dereferenced here, since an environment was found in it. The kind is
  // adapted to its form before the path is followed.
  return MemberOffset(*types, struct_name, path, KindOfPath(*database, kind));
}
int EdbGetMemberDeclaration(const DatabaseHandle* database, const char* struct_name,
                            const char* path, int environment, int kind, Declaration* declaration) {
  const TypeEnvironment* types = Environment(database, environment);
  if (types == nullptr || struct_name == nullptr || path == nullptr || declaration == nullptr) {
    return kFailed;
  }
  kind = KindOfPath(*database, kind);
  // MemberType writes the declaration only when it succeeds, so after kFailed the caller's object
  // is unchanged.
  return MemberType(*types, struct_name, path, kind, declaration) ? kOk : kFailed;
}

// --- Enums ---

EnumDef* EdbFindKindEnum(DatabaseHandle* database, int environment, int kind, const char* name) {
  // Only kind 4 looks an enum up by name, so the name may be null for kinds 1 to 3.
  if (database == nullptr || (kind == 4 && name == nullptr)) return nullptr;
  if (database->form == DatabaseForm::kPlain) {
    // Only the lowest bit of the environment counts in a plain database: 2 becomes 0 and 3 becomes
    // 1.
    environment &= 1;
  } else if (environment == 2 && name != nullptr) {
    // In the other forms, environment 2 with a name goes straight to the extra enums, whatever the
    // kind is. With kind 1 and no name, the same environment goes on to the switch below.
    return Mutable(database->image.extra_enums.Find(name));
  }
  const TypeEnvironment* types = Environment(database, environment);
  if (types == nullptr) return nullptr;
  switch (kind) {
    case 1:
      return Mutable(types->ModuleTypeEnum());
    case 2:
      return Mutable(types->MsgTypeEnum());
    case 3:
      return Mutable(types->SapTypeEnum());
    case 4:
      // The name can't be null here, as the first test has already turned away kind 4 without one.
      return Mutable(types->FindEnum(name));
    default:
      return nullptr;
  }
}
int EdbAddEnumDef(DatabaseHandle* database, int environment, const char* name,
                  const EnumDef* definition) {
  EnumTable* enums = EnumTableOf(database, environment);
  // When Add fails, the function ends before the enumerators are touched, so no values are entered
  // for an enum that was refused.
  if (name == nullptr || Add(EnumsOf(database, environment), name, definition) != kOk) {
    return kFailed;
  }
  // The enumerators are kept in a table of their own, where they are found by name without their
  // enum. They have to be entered along with the definition.
  enums->AddEnumeratorsOf(name, *definition);
  return kOk;
}
int EdbRemoveEnumDef(DatabaseHandle* database, int environment, const char* name) {
  if (database == nullptr || name == nullptr) return kFailed;
  const int result = Remove(EnumsOf(database, environment), name);
  // The chunked form reports success even if Remove failed, so a caller can't tell from the result
  // whether the enum was there. Other forms pass the result on.
  return database->form == DatabaseForm::kChunked ? kOk : result;
}
int EdbClearEnumDefs(DatabaseHandle* database, int environment) {
  return Clear(EnumsOf(database, environment));
}
std::uint32_t EdbGetEnumDefCount(const DatabaseHandle* database, int environment) {
  return Count(EnumsOf(database, environment));
}
int EdbSetModuleKindEnumName(DatabaseHandle* database, int environment, const char* text) {
  return SetText(Environment(database, environment), &TypeEnvironment::module_type_name, text);
}
int EdbSetMessageKindEnumName(DatabaseHandle* database, int environment, const char* text) {
  return SetText(Environment(database, environment), &TypeEnvironment::msg_type_name, text);
}
int EdbSetSapKindEnumName(DatabaseHandle* database, int environment, const char* text) {
  return SetText(Environment(database, environment), &TypeEnvironment::sap_type_name, text);
}
EnumDefIterator* EdbFirstEnumDef(DatabaseHandle* database, int environment, int source) {
  DatabaseImage* const shared = SharedImage(database);
  // A chunked database offers nothing under kEdbPlainEnums. In other forms the source makes no
  // difference.
  if (shared != nullptr && source == kEdbPlainEnums) return nullptr;
  // Environment 2 gets no image even in the chunked form; the other environments of that form do.
  return First(EnumsOf(database, environment), environment == 2 ? nullptr : shared);
}
int EdbNextEnumDef(const DatabaseHandle*, int, EnumDefIterator* iterator, int) {
  return Next(iterator);
}
void EdbFreeEnumDefIterator(EnumDefIterator* iterator) { Free(iterator); }
EnumDef* EdbEnumDefAt(const EnumDefIterator* iterator, const char** name) {
  return NamedAt(iterator, name);
}
int EdbRenameGenericEnum(EnumDefIterator* iterator, int mode, const char* new_name) {
  return RenameGeneric(iterator, mode, new_name, {"enum_gename"});
}
const char* EdbFindEnumDefName(DatabaseHandle* database, int environment,
                               const EnumDef* definition) {
  const auto* enums = EnumsOf(database, environment);
  if (enums == nullptr) return nullptr;
  // The search compares addresses and not contents. It finds only a definition that lies in this
  // table, such as one from EdbEnumDefAt; an equal copy gives null. The text returned is the key
  // of the entry and lasts no longer than that entry.
  const auto entry = std::find_if(enums->begin(), enums->end(),
                                  [&](const auto& e) { return &e.second == definition; });
  return entry == enums->end() ? nullptr : entry->first.c_str();
}
int EdbCopyFirstEnumItemName(DatabaseHandle* database, const char* enum_name, std::uint32_t* length,
                             std::size_t capacity, char* buffer) {
  // The enum is looked up by name, which is kind 4, and always in environment 0.
  const EnumDef* definition = EdbFindKindEnum(database, 0, 4, enum_name);
  if (definition == nullptr || definition->items.empty() || length == nullptr) return kFailed;
  const std::string& name = definition->items.front().name;
  *length = static_cast<std::uint32_t>(name.size());
  // With a capacity of 0 the caller asks for the length alone, and the buffer isn't used. The
  // length doesn't count a final null: "ABC" gives 3. It is set before the copy, so it is there
  // even if CopyText fails.
  return capacity == 0 ? kOk : CopyText(name, buffer, capacity);
}

// --- Enumerators ---

int EdbFindEnumerator(const DatabaseHandle* database, int environment, const char* name,
                      std::int32_t* value) {
  const auto* enumerators = EnumeratorsOf(database, environment);
  // The value is written only when the name is found, so a caller may set a default beforehand.
  if (enumerators == nullptr || name == nullptr || value == nullptr) return kFailed;
  const auto entry = enumerators->find(name);
  if (entry == enumerators->end()) return kFailed;
  *value = entry->second;
  return kOk;
}
int EdbAddEnumerator(DatabaseHandle* database, int environment, const char* name,
                     std::int32_t value) {
  // Add takes a pointer to what it stores, hence the address of the parameter.
  return name == nullptr ? kFailed : Add(EnumeratorsOf(database, environment), name, &value);
}
int EdbSetEnumerator(DatabaseHandle* database, int environment, const char* name,
                     std::int32_t value) {
  auto* enumerators = EnumeratorsOf(database, environment);
  if (enumerators == nullptr || name == nullptr) return kFailed;
  // This overwrites the value of a known name and enters an unknown one, so it succeeds in both
  // cases.
  enumerators->insert_or_assign(name, value);
  return kOk;
}
int EdbRemoveEnumerator(DatabaseHandle* database, int environment, const char* name) {
  auto* enumerators = EnumeratorsOf(database, environment);
  if (enumerators == nullptr || name == nullptr) return kFailed;
  // As with messages, a name that isn't there is no failure.
  enumerators->erase(name);
  return kOk;
}
int EdbClearEnumerators(DatabaseHandle* database, int environment) {
  return Clear(EnumeratorsOf(database, environment));
}
EnumeratorIterator* EdbFirstEnumerator(DatabaseHandle* database, int environment) {
  return First(EnumeratorsOf(database, environment));
}
int EdbNextEnumerator(const DatabaseHandle*, int, EnumeratorIterator* iterator) {
  return Next(iterator);
}
int EdbFreeEnumeratorIterator(EnumeratorIterator* iterator) { return Free(iterator); }
int EdbEnumeratorAt(const EnumeratorIterator* iterator, const char** name, std::int32_t* value) {
  // This is tested before the iterator is read, so a call without a place for the value leaves the
  // name untouched too.
  if (value == nullptr) return kFailed;
  const std::int32_t* found = NamedAt(iterator, name);
  if (found == nullptr) return kFailed;
  *value = *found;
  return kOk;
}

// --- NVRAM ---

NvramRecordTypeMap* EdbGetLidTable(DatabaseHandle* database) {
  // The caller gets the database's own table, so changes to it take effect at once.
  return database == nullptr ? nullptr : &database->image.lids;
}
int EdbReplaceLidTable(DatabaseHandle* database, const NvramRecordTypeMap* lids) {
  if (database == nullptr || lids == nullptr) return kFailed;
  // The contents are assigned to the same object. A pointer from EdbGetLidTable therefore stays
  // valid and shows the new table, but nothing of the old entries is kept.
  database->image.lids = *lids;
  return kOk;
}

}  // namespace edb
