#include "MessageDatabase/Edb/tables.h"

#include <tuple>

namespace edb {
namespace {

template <class... T>
bool AllThere(const T*... arguments) {
  return ((arguments != nullptr) && ...);
}

// The text under a key; null when there is none.
template <class Map>
const char* FindText(const Map& texts, const typename Map::key_type& key) {
  const auto entry = texts.find(key);
  return entry == texts.end() ? nullptr : entry->second.c_str();
}

template <class Map>
int RemoveText(Map& texts, const typename Map::key_type& key) {
  return texts.erase(key) != 0 ? kOk : kFailed;
}

FieldGroup* FieldGroupAt(DatabaseHandle* database, std::uint32_t set, std::uint32_t group) {
  return EdbGetFieldGroup(EdbGetFieldSet(database, set), group);
}

}  // namespace

// --- Declaration entries ---

Declaration* EdbGetDeclEntryDeclaration(const DatabaseHandle* database, DeclEntry* entry) {
  return AllThere(database, entry) ? &entry->declaration : nullptr;
}
int EdbGetDeclEntryValues(const DeclEntry* entry, std::uint32_t* values, std::uint32_t* count) {
  return CopyList(op::Reach<&DeclEntry::values>(entry), values, count);
}

// --- Flag entries ---

FlagEntry* EdbCreateFlagEntry(const DatabaseHandle* database) {
  return database == nullptr ? nullptr : op::Create<FlagEntry>();
}
int EdbGetFlagEntryFlag(const FlagEntry* entry, std::uint32_t flag) {
  return entry != nullptr && flag < entry->flags.size() && entry->flags[flag] == 1;
}
int EdbSetFlagEntryFlag(FlagEntry* entry, std::uint32_t flag, std::uint32_t value) {
  if (entry == nullptr || flag >= entry->flags.size()) return kFailed;
  entry->flags[flag] = value != 0;
  return kOk;
}
int EdbSetFlagName(DatabaseHandle* database, std::uint32_t flag, const char* text) {
  constexpr std::size_t kFlags = std::tuple_size_v<decltype(FlagEntry::flags)>;
  if (!AllThere(database, text) || flag >= kFlags) return kFailed;
  database->image.flag_names.resize(kFlags);
  database->image.flag_names[flag] = text;
  return kOk;
}
FlagTable* EdbGetFlagEntryTable(DatabaseHandle* database) {
  return op::Reach<&DatabaseImage::flag_entries>(database);
}
int EdbRemoveFlagEntry(DatabaseHandle* database, const FlagEntry* entry) {
  if (!AllThere(database, entry)) return kFailed;
  return database->image.flag_entries.erase(entry->number) != 0 ? kOk : kFailed;
}

// --- Items ---

int EdbResetItemEntry(ItemEntry* item) {
  if (item == nullptr) return kFailed;
  item->name.clear();
  item->is_on = 0;
  return kOk;
}
int EdbGetItemGroupMask(const ItemGroup* group, ItemGroupMask* mask) {
  if (!AllThere(group, mask)) return kFailed;
  GetMask(*group, mask);
  return kOk;
}
int EdbSetItemGroupMask(ItemGroup* group, const ItemGroupMask* mask) {
  if (!AllThere(group, mask)) return kFailed;
  SetMask(*mask, group);
  return kOk;
}

// --- NVRAM ---

int EdbGetLidNumber(const DatabaseHandle* database, const char* name, std::int32_t* number) {
  if (!AllThere(database, name, number)) return kFailed;
  return FindIdByName(database->image.lids, name, number) ? kOk : kFailed;
}
int EdbGetLidName(const DatabaseHandle* database, std::int32_t number, std::string* name) {
  if (!AllThere(database, name)) return kFailed;
  return FindNameById(database->image.lids, number, name) ? kOk : kFailed;
}
int EdbGetLidFormatName(const DatabaseHandle* database, std::int32_t number, std::string* name) {
  if (!AllThere(database, name)) return kFailed;
  return FindTypeNameById(database->image.lids, number, name) ? kOk : kFailed;
}
int EdbMergeLidTable(DatabaseHandle* database, const NvramRecordTypeMap* lids) {
  if (!AllThere(database, lids)) return kFailed;
  MergeRecordTypes(&database->image.lids, *lids);
  return kOk;
}

// --- Texts by texts ---

const char* EdbFindPairText(const DatabaseHandle* database, const char* text1, const char* text2) {
  if (!AllThere(database, text1, text2)) return nullptr;
  return FindText(database->image.pair_texts, {text1, text2});
}
int EdbAddPairText(DatabaseHandle* database, const char* text1, const char* text2,
                   const char* value) {
  if (!AllThere(database, text1, text2, value)) return kFailed;
  return database->image.pair_texts.try_emplace({text1, text2}, value).second ? kOk : kFailed;
}
int EdbRemovePairText(DatabaseHandle* database, const char* text1, const char* text2) {
  if (!AllThere(database, text1, text2)) return kFailed;
  return RemoveText(database->image.pair_texts, {text1, text2});
}
int EdbPairTextAt(const TableIterator<TextPairMap>* iterator, const char** text1,
                  const char** value, const char** text2) {
  const auto* entry = At(iterator);
  if (!AllThere(entry, text1, value, text2)) return kFailed;
  *text1 = entry->first.first.c_str();
  *text2 = entry->first.second.c_str();
  *value = entry->second.c_str();
  return kOk;
}

const char* EdbFindTripleText(const DatabaseHandle* database, const char* text1, const char* text2,
                              std::uint32_t number) {
  if (!AllThere(database, text1, text2)) return nullptr;
  return FindText(database->image.triple_texts, {text1, text2, number});
}
int EdbAddTripleText(DatabaseHandle* database, const char* text1, const char* text2,
                     const char* value, std::uint32_t number) {
  if (!AllThere(database, text1, text2, value)) return kFailed;
  auto& texts = database->image.triple_texts;
  return texts.try_emplace({text1, text2, number}, value).second ? kOk : kFailed;
}
int EdbRemoveTripleText(DatabaseHandle* database, const char* text1, const char* text2,
                        std::uint32_t number) {
  if (!AllThere(database, text1, text2)) return kFailed;
  return RemoveText(database->image.triple_texts, {text1, text2, number});
}
int EdbTripleTextAt(const TableIterator<TextTripleMap>* iterator, const char** text1,
                    const char** text2, std::uint32_t* number, const char** value) {
  const auto* entry = At(iterator);
  if (!AllThere(entry, text1, text2, number, value)) return kFailed;
  *text1 = std::get<0>(entry->first).c_str();
  *text2 = std::get<1>(entry->first).c_str();
  *number = std::get<2>(entry->first);
  *value = entry->second.c_str();
  return kOk;
}

// --- Field sets ---

int EdbGetFieldEntryText(const FieldEntry* entry, NumberedText* text) {
  if (!AllThere(entry, text)) return kFailed;
  *text = {entry->text.c_str(), entry->number};
  return kOk;
}
int EdbGetFieldEntryValues(const FieldEntry* entry, NumberPair* values) {
  if (!AllThere(entry, values)) return kFailed;
  *values = {entry->value_a, entry->value_b};
  return kOk;
}
int EdbSetFieldEntryText(FieldEntry* entry, const NumberedText* text) {
  if (!AllThere(entry, text) || text->first == nullptr) return kFailed;
  entry->text = text->first;
  entry->number = text->second;
  return kOk;
}
int EdbSetFieldEntryValues(FieldEntry* entry, const NumberPair* values) {
  if (!AllThere(entry, values)) return kFailed;
  std::tie(entry->value_a, entry->value_b) = *values;
  return kOk;
}
int EdbSetFieldGroupKind(FieldGroup* group, std::uint32_t kind) {
  return kind > 1 ? kFailed : op::Set<&FieldGroup::kind>(group, kind);
}

int EdbGetFieldSetInfo(DatabaseHandle* database, std::uint32_t set, const char** text_a,
                       const char** text_c, std::uint32_t* number2, const char** text_b,
                       const char** struct_name) {
  const FieldSet* found = EdbGetFieldSet(database, set);
  if (!AllThere(found, text_a, text_c, number2, text_b, struct_name)) return kFailed;
  const TypeEnvironment& types = database->image.Environment(0);
  const Declaration* message = types.FindMessage(found->number1);
  if (message == nullptr) return kFailed;
  *text_a = found->text_a.c_str();
  *text_c = found->text_c.c_str();
  *number2 = found->number2;
  *text_b = found->text_b.c_str();
  *struct_name = EdbGetStructDefName(types.FindStruct(message->type_name));
  return kOk;
}
std::uint32_t EdbGetFieldSetGroupCount(DatabaseHandle* database, std::uint32_t set) {
  return EdbGetFieldGroupCount(EdbGetFieldSet(database, set));
}
int EdbGetFieldSetGroupInfo(DatabaseHandle* database, std::uint32_t set, std::uint32_t group,
                            const char** text_b, const char** text_a, std::uint32_t* number,
                            std::uint32_t* kind) {
  const FieldGroup* found = FieldGroupAt(database, set, group);
  if (!AllThere(found, text_b, text_a, number, kind)) return kFailed;
  *text_b = found->text_b.c_str();
  *text_a = found->text_a.c_str();
  *number = found->number;
  *kind = found->kind;
  return kOk;
}
std::uint32_t EdbGetFieldSetEntryCount(DatabaseHandle* database, std::uint32_t set,
                                       std::uint32_t group) {
  return EdbGetFieldEntryCount(FieldGroupAt(database, set, group));
}
int EdbGetFieldSetEntryText(DatabaseHandle* database, std::uint32_t set, std::uint32_t group,
                            std::uint32_t entry, const char** text, std::uint32_t* number) {
  const FieldEntry* found = EdbGetFieldEntry(FieldGroupAt(database, set, group), entry);
  if (!AllThere(found, text, number)) return kFailed;
  *text = found->text.c_str();
  *number = found->number;
  return kOk;
}
int EdbGetFieldSetEntryValues(DatabaseHandle* database, std::uint32_t set, std::uint32_t group,
                              std::uint32_t entry, std::uint32_t* value_a, std::uint32_t* value_b) {
  const FieldEntry* found = EdbGetFieldEntry(FieldGroupAt(database, set, group), entry);
  if (!AllThere(found, value_a, value_b)) return kFailed;
  *value_a = found->value_a;
  *value_b = found->value_b;
  return kOk;
}

// --- Attributes ---

int EdbAddSectionAttribute(DatabaseHandle* database, const char* section, const char* key,
                           const char* value) {
  if (!AllThere(database, section, key, value) || !database->extension) return kFailed;
  auto& attributes = database->extension->attributes[section];
  return attributes.try_emplace(key, value).second ? kOk : kFailed;
}
int EdbGetSectionAttribute(DatabaseHandle* database, const char* section, const char* key,
                           const char** value) {
  if (!AllThere(database, section, key, value) || !database->extension) return kFailed;
  const auto attributes = database->extension->attributes.find(section);
  if (attributes == database->extension->attributes.end()) return kFailed;
  const char* found = FindText(attributes->second, key);
  if (found == nullptr) return kFailed;
  *value = found;
  return kOk;
}
AttributeIterator* EdbFirstSectionAttribute(DatabaseHandle* database, const char* section) {
  if (!AllThere(database, section) || !database->extension) return nullptr;
  const auto attributes = database->extension->attributes.find(section);
  return attributes == database->extension->attributes.end() ? nullptr : First(&attributes->second);
}
int EdbNextSectionAttribute(AttributeIterator* iterator) { return Next(iterator); }
void EdbFreeAttributeIterator(AttributeIterator* iterator) { Free(iterator); }
int EdbSectionAttributeAt(const AttributeIterator* iterator, const char** key, const char** value) {
  const auto* entry = At(iterator);
  if (!AllThere(entry, key, value)) return kFailed;
  *key = entry->first.c_str();
  *value = entry->second.c_str();
  return kOk;
}

}  // namespace edb
