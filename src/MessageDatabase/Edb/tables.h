// The entry points for the smaller tables of a database: entries by name or number, translations of
// texts, field sets, NVRAM ids and attributes. edb.h tells what all operations have in common.
#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "MessageDatabase/Edb/filter_masks.h"
#include "MessageDatabase/Edb/rows.h"

namespace edb {

// --- Declaration entries, by name ---

constexpr auto EdbCreateDeclEntry = op::Create<DeclEntry>;
constexpr auto EdbResetDeclEntry = op::Reset<DeclEntry>;
constexpr auto EdbDeleteDeclEntry = op::Delete<DeclEntry>;
constexpr auto EdbGetDeclEntryName = op::Get<&DeclEntry::name>;
constexpr auto EdbGetDeclEntryIndex = op::Get<&DeclEntry::index>;
constexpr auto EdbGetDeclEntryFlag = op::Get<&DeclEntry::flag>;
constexpr auto EdbGetDeclEntryValue1 = op::Get<&DeclEntry::value1>;
constexpr auto EdbGetDeclEntryValue2 = op::Get<&DeclEntry::value2>;
constexpr auto EdbGetDeclEntryValue3 = op::Get<&DeclEntry::value3>;
Declaration* EdbGetDeclEntryDeclaration(const DatabaseHandle* database, DeclEntry* entry);
constexpr auto EdbSetDeclEntryName = op::Set<&DeclEntry::name>;
constexpr auto EdbSetDeclEntryIndex = op::Set<&DeclEntry::index>;
constexpr auto EdbSetDeclEntryFlag = op::Set<&DeclEntry::flag>;
constexpr auto EdbSetDeclEntryValue1 = op::Set<&DeclEntry::value1>;
constexpr auto EdbSetDeclEntryValue2 = op::Set<&DeclEntry::value2>;
constexpr auto EdbSetDeclEntryValue3 = op::Set<&DeclEntry::value3>;
constexpr auto EdbSetDeclEntryDeclaration = op::Set<&DeclEntry::declaration>;
constexpr auto EdbGetDeclEntryValueCount = op::Count<&DeclEntry::values>;
// `count` is the room in the array, then the number of values.
int EdbGetDeclEntryValues(const DeclEntry* entry, std::uint32_t* values, std::uint32_t* count);
constexpr auto EdbAddDeclEntryValue = op::Append<&DeclEntry::values>;
constexpr auto EdbClearDeclEntryValues = op::Clear<&DeclEntry::values>;

constexpr auto EdbFindDeclEntry = op::Find<&DatabaseImage::decl_entries>;
constexpr auto EdbAddDeclEntry = op::Add<&DatabaseImage::decl_entries, &DeclEntry::name>;
constexpr auto EdbClearDeclEntries = op::Clear<&DatabaseImage::decl_entries>;
constexpr auto EdbFirstDeclEntry = op::First<&DatabaseImage::decl_entries>;
constexpr auto EdbNextDeclEntry = op::Next<&DatabaseImage::decl_entries>;
constexpr auto EdbFreeDeclEntryIterator = op::Free<&DatabaseImage::decl_entries>;
constexpr auto EdbDeclEntryAt = op::ValueAt<&DatabaseImage::decl_entries>;

// --- Flag entries, by number: a switch and 16 flags, whose names the whole database shares ---

FlagEntry* EdbCreateFlagEntry(const DatabaseHandle* database);
constexpr auto EdbResetFlagEntry = op::Reset<FlagEntry>;
constexpr auto EdbDeleteFlagEntry = op::Delete<FlagEntry>;
constexpr auto EdbGetFlagEntryName = op::Get<&FlagEntry::name>;
constexpr auto EdbGetFlagEntryNumber = op::Get<&FlagEntry::number, -1>;
constexpr auto EdbGetFlagEntrySwitch = op::IsOn<&FlagEntry::is_on>;
constexpr auto EdbSetFlagEntryName = op::Set<&FlagEntry::name>;
constexpr auto EdbSetFlagEntryNumber = op::Set<&FlagEntry::number>;
constexpr auto EdbSetFlagEntrySwitch = op::Switch<&FlagEntry::is_on>;
int EdbGetFlagEntryFlag(const FlagEntry* entry, std::uint32_t flag);
int EdbSetFlagEntryFlag(FlagEntry* entry, std::uint32_t flag, std::uint32_t value);
constexpr auto EdbGetFlagName = op::Item<&DatabaseImage::flag_names>;
int EdbSetFlagName(DatabaseHandle* database, std::uint32_t flag, const char* text);

FlagTable* EdbGetFlagEntryTable(DatabaseHandle* database);
constexpr auto EdbFindFlagEntry = op::Find<&DatabaseImage::flag_entries>;
constexpr auto EdbAddFlagEntry = op::Add<&DatabaseImage::flag_entries, &FlagEntry::number>;
int EdbRemoveFlagEntry(DatabaseHandle* database, const FlagEntry* entry);
constexpr auto EdbClearFlagEntries = op::Clear<&DatabaseImage::flag_entries>;
constexpr auto EdbFirstFlagEntry = op::First<&DatabaseImage::flag_entries>;
constexpr auto EdbNextFlagEntry = op::Next<&DatabaseImage::flag_entries>;
constexpr auto EdbFreeFlagEntryIterator = op::Free<&DatabaseImage::flag_entries>;
constexpr auto EdbFlagEntryAt = op::ValueAt<&DatabaseImage::flag_entries>;
constexpr auto EdbFlagEntryKeyAt = op::KeyAt<&DatabaseImage::flag_entries>;

// --- Code entries, by number ---

constexpr auto EdbCreateCodeEntry = op::Create<CodeEntry>;
constexpr auto EdbResetCodeEntry = op::Reset<CodeEntry>;
constexpr auto EdbDeleteCodeEntry = op::Delete<CodeEntry>;
constexpr auto EdbGetCodeEntryName = op::Get<&CodeEntry::name>;
constexpr auto EdbGetCodeEntryNumber = op::Get<&CodeEntry::number, -1>;
constexpr auto EdbGetCodeEntryByte = op::Get<&CodeEntry::byte>;
constexpr auto EdbGetCodeEntrySwitch = op::IsOn<&CodeEntry::is_on>;
constexpr auto EdbSetCodeEntryName = op::Set<&CodeEntry::name>;
constexpr auto EdbSetCodeEntryNumber = op::Set<&CodeEntry::number>;
constexpr auto EdbSetCodeEntryByte = op::Set<&CodeEntry::byte>;
constexpr auto EdbSetCodeEntrySwitch = op::Switch<&CodeEntry::is_on>;

constexpr auto EdbFindCodeEntry = op::Find<&DatabaseImage::code_entries>;
constexpr auto EdbAddCodeEntry = op::Add<&DatabaseImage::code_entries, &CodeEntry::number>;
constexpr auto EdbClearCodeEntries = op::Clear<&DatabaseImage::code_entries>;
constexpr auto EdbFirstCodeEntry = op::First<&DatabaseImage::code_entries>;
constexpr auto EdbNextCodeEntry = op::Next<&DatabaseImage::code_entries>;
constexpr auto EdbFreeCodeEntryIterator = op::Free<&DatabaseImage::code_entries>;
constexpr auto EdbCodeEntryAt = op::ValueAt<&DatabaseImage::code_entries>;
constexpr auto EdbCodeEntryKeyAt = op::KeyAt<&DatabaseImage::code_entries>;

// --- Groups of items that can be switched ---

constexpr auto EdbCreateItemEntry = op::Create<ItemEntry>;
int EdbResetItemEntry(ItemEntry* item);  // keeps its number
constexpr auto EdbDeleteItemEntry = op::Delete<ItemEntry>;
constexpr auto EdbGetItemEntryName = op::Get<&ItemEntry::name>;
constexpr auto EdbGetItemEntryNumber = op::Get<&ItemEntry::number, -1>;
constexpr auto EdbGetItemEntrySwitch = op::Get<&ItemEntry::is_on>;
constexpr auto EdbSetItemEntryName = op::Set<&ItemEntry::name>;
constexpr auto EdbSetItemEntryNumber = op::Set<&ItemEntry::number>;
constexpr auto EdbSetItemEntrySwitch = op::Set<&ItemEntry::is_on>;

constexpr auto EdbCreateItemGroup = op::Create<ItemGroup>;
constexpr auto EdbResetItemGroup = op::Reset<ItemGroup>;
constexpr auto EdbDeleteItemGroup = op::Delete<ItemGroup>;
constexpr auto EdbGetItemGroupName = op::Get<&ItemGroup::name>;
constexpr auto EdbGetItemGroupNumber = op::Get<&ItemGroup::number, -1>;
constexpr auto EdbGetItemGroupSwitch = op::Get<&ItemGroup::is_on>;
constexpr auto EdbSetItemGroupName = op::Set<&ItemGroup::name>;
constexpr auto EdbSetItemGroupNumber = op::Set<&ItemGroup::number>;
constexpr auto EdbSetItemGroupSwitch = op::Set<&ItemGroup::is_on>;
// Groups of more than 32 items have no mask: theirs is zero, and they ignore any other.
int EdbGetItemGroupMask(const ItemGroup* group, ItemGroupMask* mask);
int EdbSetItemGroupMask(ItemGroup* group, const ItemGroupMask* mask);
constexpr auto EdbGetItemCount = op::Count<&ItemGroup::items>;
constexpr auto EdbGetItem = op::Item<&ItemGroup::items>;
constexpr auto EdbAddItem = op::Append<&ItemGroup::items>;
constexpr auto EdbClearItems = op::Clear<&ItemGroup::items>;

constexpr auto EdbGetItemGroupCount = op::Count<&DatabaseImage::item_groups>;
constexpr auto EdbGetItemGroup = op::Item<&DatabaseImage::item_groups>;
constexpr auto EdbAddItemGroup = op::Append<&DatabaseImage::item_groups>;
constexpr auto EdbClearItemGroups = op::Clear<&DatabaseImage::item_groups>;

// --- The logical ids of the target's NVRAM records; edb.h has the whole table ---

int EdbGetLidNumber(const DatabaseHandle* database, const char* name, std::int32_t* number);
int EdbGetLidName(const DatabaseHandle* database, std::int32_t number, std::string* name);
int EdbGetLidFormatName(const DatabaseHandle* database, std::int32_t number, std::string* name);
int EdbMergeLidTable(DatabaseHandle* database, const NvramRecordTypeMap* lids);

// --- Texts by two texts, or by two texts and a number ---

const char* EdbFindPairText(const DatabaseHandle* database, const char* text1, const char* text2);
int EdbAddPairText(DatabaseHandle* database, const char* text1, const char* text2,
                   const char* value);
int EdbRemovePairText(DatabaseHandle* database, const char* text1, const char* text2);
constexpr auto EdbClearPairTexts = op::Clear<&DatabaseImage::pair_texts>;
constexpr auto EdbFirstPairText = op::First<&DatabaseImage::pair_texts>;
constexpr auto EdbNextPairText = op::Next<&DatabaseImage::pair_texts>;
constexpr auto EdbFreePairTextIterator = op::Free<&DatabaseImage::pair_texts>;
int EdbPairTextAt(const TableIterator<TextPairMap>* iterator, const char** text1,
                  const char** value, const char** text2);

const char* EdbFindTripleText(const DatabaseHandle* database, const char* text1, const char* text2,
                              std::uint32_t number);
int EdbAddTripleText(DatabaseHandle* database, const char* text1, const char* text2,
                     const char* value, std::uint32_t number);
int EdbRemoveTripleText(DatabaseHandle* database, const char* text1, const char* text2,
                        std::uint32_t number);
constexpr auto EdbClearTripleTexts = op::Clear<&DatabaseImage::triple_texts>;
constexpr auto EdbFirstTripleText = op::First<&DatabaseImage::triple_texts>;
constexpr auto EdbNextTripleText = op::Next<&DatabaseImage::triple_texts>;
constexpr auto EdbFreeTripleTextIterator = op::Free<&DatabaseImage::triple_texts>;
int EdbTripleTextAt(const TableIterator<TextTripleMap>* iterator, const char** text1,
                    const char** text2, std::uint32_t* number, const char** value);

// --- Field sets: sets of groups of entries, for messages ---

using NumberedText = std::pair<const char*, std::uint32_t>;
using NumberPair = std::pair<std::uint32_t, std::uint32_t>;

constexpr auto EdbCreateFieldEntry = op::Create<FieldEntry>;
constexpr auto EdbResetFieldEntry = op::Reset<FieldEntry>;
constexpr auto EdbDeleteFieldEntry = op::Delete<FieldEntry>;
int EdbGetFieldEntryText(const FieldEntry* entry, NumberedText* text);
int EdbGetFieldEntryValues(const FieldEntry* entry, NumberPair* values);
int EdbSetFieldEntryText(FieldEntry* entry, const NumberedText* text);
int EdbSetFieldEntryValues(FieldEntry* entry, const NumberPair* values);

constexpr auto EdbCreateFieldGroup = op::Create<FieldGroup>;
constexpr auto EdbResetFieldGroup = op::Reset<FieldGroup>;
constexpr auto EdbDeleteFieldGroup = op::Delete<FieldGroup>;
constexpr auto EdbGetFieldGroupTextA = op::Get<&FieldGroup::text_a>;
constexpr auto EdbGetFieldGroupTextB = op::Get<&FieldGroup::text_b>;
constexpr auto EdbGetFieldGroupKind = op::IsOn<&FieldGroup::kind>;
constexpr auto EdbGetFieldGroupNumber = op::Get<&FieldGroup::number>;
constexpr auto EdbSetFieldGroupTextA = op::Set<&FieldGroup::text_a>;
constexpr auto EdbSetFieldGroupTextB = op::Set<&FieldGroup::text_b>;
int EdbSetFieldGroupKind(FieldGroup* group, std::uint32_t kind);  // 0 or 1
constexpr auto EdbSetFieldGroupNumber = op::Set<&FieldGroup::number>;
constexpr auto EdbGetFieldEntryCount = op::Count<&FieldGroup::entries>;
constexpr auto EdbGetFieldEntry = op::Item<&FieldGroup::entries>;
constexpr auto EdbAddFieldEntry = op::Append<&FieldGroup::entries>;

constexpr auto EdbCreateFieldSet = op::Create<FieldSet>;
constexpr auto EdbResetFieldSet = op::Reset<FieldSet>;
constexpr auto EdbDeleteFieldSet = op::Delete<FieldSet>;
constexpr auto EdbGetFieldSetTextA = op::Get<&FieldSet::text_a>;
constexpr auto EdbGetFieldSetTextB = op::Get<&FieldSet::text_b>;
constexpr auto EdbGetFieldSetTextC = op::Get<&FieldSet::text_c>;
constexpr auto EdbGetFieldSetNumber1 = op::Get<&FieldSet::number1>;
constexpr auto EdbGetFieldSetNumber2 = op::Get<&FieldSet::number2>;
constexpr auto EdbSetFieldSetTextA = op::Set<&FieldSet::text_a>;
constexpr auto EdbSetFieldSetTextB = op::Set<&FieldSet::text_b>;
constexpr auto EdbSetFieldSetTextC = op::Set<&FieldSet::text_c>;
constexpr auto EdbSetFieldSetNumber1 = op::Set<&FieldSet::number1>;
constexpr auto EdbSetFieldSetNumber2 = op::Set<&FieldSet::number2>;
constexpr auto EdbGetFieldGroupCount = op::Count<&FieldSet::groups>;
constexpr auto EdbGetFieldGroup = op::Item<&FieldSet::groups>;
constexpr auto EdbAddFieldGroup = op::Append<&FieldSet::groups>;

constexpr auto EdbGetFieldSetCount = op::Count<&DatabaseImage::field_sets>;
constexpr auto EdbGetFieldSet = op::Item<&DatabaseImage::field_sets>;
constexpr auto EdbAddFieldSet = op::Append<&DatabaseImage::field_sets>;
constexpr auto EdbClearFieldSets = op::Clear<&DatabaseImage::field_sets>;

// The same by position. The name of the message's struct is null when its type is none.
int EdbGetFieldSetInfo(DatabaseHandle* database, std::uint32_t set, const char** text_a,
                       const char** text_c, std::uint32_t* number2, const char** text_b,
                       const char** struct_name);
std::uint32_t EdbGetFieldSetGroupCount(DatabaseHandle* database, std::uint32_t set);
int EdbGetFieldSetGroupInfo(DatabaseHandle* database, std::uint32_t set, std::uint32_t group,
                            const char** text_b, const char** text_a, std::uint32_t* number,
                            std::uint32_t* kind);
std::uint32_t EdbGetFieldSetEntryCount(DatabaseHandle* database, std::uint32_t set,
                                       std::uint32_t group);
int EdbGetFieldSetEntryText(DatabaseHandle* database, std::uint32_t set, std::uint32_t group,
                            std::uint32_t entry, const char** text, std::uint32_t* number);
int EdbGetFieldSetEntryValues(DatabaseHandle* database, std::uint32_t set, std::uint32_t group,
                              std::uint32_t entry, std::uint32_t* value_a, std::uint32_t* value_b);

// --- Attributes, by section and key; only chunked databases have them ---

using AttributeIterator = TableIterator<AttributeStore::mapped_type>;
int EdbAddSectionAttribute(DatabaseHandle* database, const char* section, const char* key,
                           const char* value);
int EdbGetSectionAttribute(DatabaseHandle* database, const char* section, const char* key,
                           const char** value);
AttributeIterator* EdbFirstSectionAttribute(DatabaseHandle* database, const char* section);
int EdbNextSectionAttribute(AttributeIterator* iterator);
void EdbFreeAttributeIterator(AttributeIterator* iterator);
int EdbSectionAttributeAt(const AttributeIterator* iterator, const char** key, const char** value);

}  // namespace edb
