// The entry points for traces: the definitions of the protocol stack's, and the catalogue of those
// of layer 1. edb.h tells what all operations have in common.
#pragma once

#include <array>
#include <cstdint>

#include "MessageDatabase/Edb/rows.h"

namespace edb {

// --- Definitions, by number. Those found in a chunked database can't be changed: -5 ---

constexpr auto EdbCreateTraceDef = op::Create<TraceDef>;
constexpr auto EdbResetTraceDef = op::Reset<TraceDef>;
constexpr auto EdbDeleteTraceDef = op::Delete<TraceDef>;
constexpr auto EdbGetTraceDefId = op::Get<&TraceDef::id>;
constexpr auto EdbGetTraceDefAttribute = op::Get<&TraceDef::attribute>;
constexpr auto EdbGetTraceDefName = op::Get<&TraceDef::name>;
constexpr auto EdbGetTraceDefText = op::Get<&TraceDef::format>;
constexpr auto EdbGetTraceDefValue = op::Get<&TraceDef::value>;
constexpr auto EdbSetTraceDefId = op::Set<&TraceDef::id>;
constexpr auto EdbSetTraceDefAttribute = op::Set<&TraceDef::attribute>;
constexpr auto EdbSetTraceDefName = op::Set<&TraceDef::name>;
constexpr auto EdbSetTraceDefText = op::Set<&TraceDef::format>;
constexpr auto EdbSetTraceDefValue = op::Set<&TraceDef::value>;

constexpr auto EdbGetTraceFieldCount = op::Count<&TraceDef::fields>;
int EdbGetTraceField(const TraceDef* trace, std::uint32_t index, TraceField* field);
constexpr auto EdbAddTraceField = op::Append<&TraceDef::fields>;
constexpr auto EdbClearTraceFields = op::Clear<&TraceDef::fields>;

constexpr auto EdbFindTraceDef = op::Find<&DatabaseImage::traces>;
constexpr auto EdbAddTraceDef = op::Add<&DatabaseImage::traces, &TraceDef::id>;
int EdbRemoveTraceDef(DatabaseHandle* database, std::uint32_t id);
constexpr auto EdbClearTraceDefs = op::Clear<&DatabaseImage::traces>;
constexpr auto EdbFirstTraceDef = op::First<&DatabaseImage::traces>;
constexpr auto EdbNextTraceDef = op::Next<&DatabaseImage::traces>;
constexpr auto EdbFreeTraceDefIterator = op::Free<&DatabaseImage::traces>;
constexpr auto EdbTraceDefAt = op::ValueAt<&DatabaseImage::traces>;

// The numbers of all traces of a name. -1 when there is none.
int EdbGetNameIndexCount(const DatabaseHandle* database, const char* name, std::uint32_t* count);
int EdbGetNameIndexValue(const DatabaseHandle* database, const char* name, std::uint32_t index,
                         std::uint32_t* id);

// --- The catalogue: groups of entries, which have fields ---

constexpr auto EdbCreateCatalogEntry = op::Create<CatalogEntry>;
constexpr auto EdbResetCatalogEntry = op::Reset<CatalogEntry>;
constexpr auto EdbDeleteCatalogEntry = op::Delete<CatalogEntry>;
constexpr auto EdbGetEntryName = op::Get<&CatalogEntry::name>;
constexpr auto EdbGetEntryText = op::Get<&CatalogEntry::format>;
constexpr auto EdbGetEntryThirdText = op::Get<&CatalogEntry::comment>;
constexpr auto EdbGetEntryNumber = op::Get<&CatalogEntry::number>;
constexpr auto EdbGetEntryWord1 = op::Get<&CatalogEntry::word1>;
constexpr auto EdbGetEntryWord2 = op::Get<&CatalogEntry::word2>;
constexpr auto EdbGetEntryGroupIndex = op::Get<&CatalogEntry::group_index>;
constexpr auto EdbGetEntryIndex = op::Get<&CatalogEntry::entry_index>;
constexpr auto EdbSetEntryName = op::Set<&CatalogEntry::name>;
constexpr auto EdbSetEntryText = op::Set<&CatalogEntry::format>;
constexpr auto EdbSetEntryThirdText = op::Set<&CatalogEntry::comment>;
constexpr auto EdbSetEntryNumber = op::Set<&CatalogEntry::number>;
constexpr auto EdbSetEntryWord1 = op::Set<&CatalogEntry::word1>;
constexpr auto EdbSetEntryWord2 = op::Set<&CatalogEntry::word2>;
// 0 to 9 without 3.
std::uint32_t EdbGetEntryKind(const CatalogEntry* entry);
int EdbSetEntryKind(CatalogEntry* entry, std::uint32_t kind);

constexpr auto EdbGetEntryFieldCount = op::Count<&CatalogEntry::fields>;
// These two fail for fields whose codes are out of range.
int EdbGetEntryField(const CatalogEntry* entry, EntryField* field, std::uint32_t index);
int EdbAddEntryField(CatalogEntry* entry, const EntryField* field);
int EdbSetEntryFieldNumber(CatalogEntry* entry, std::uint32_t index, std::uint32_t number);

constexpr auto EdbCreateNamedValue = op::Create<NamedValue>;
constexpr auto EdbResetNamedValue = op::Reset<NamedValue>;
constexpr auto EdbDeleteNamedValue = op::Delete<NamedValue>;
constexpr auto EdbGetNamedValueName = op::Get<&NamedValue::name>;
constexpr auto EdbGetNamedValueValue = op::Get<&NamedValue::value>;
constexpr auto EdbSetNamedValueName = op::Set<&NamedValue::name>;
constexpr auto EdbSetNamedValueValue = op::Set<&NamedValue::value>;

constexpr auto EdbCreateCatalogGroup = op::Create<CatalogGroup>;
int EdbResetCatalogGroup(CatalogGroup* group);  // all but the second text
constexpr auto EdbDeleteCatalogGroup = op::Delete<CatalogGroup>;
constexpr auto EdbGetGroupIndex = op::Get<&CatalogGroup::index>;
constexpr auto EdbGetGroupName = op::Get<&CatalogGroup::name>;
constexpr auto EdbGetGroupText = op::Get<&CatalogGroup::second_text>;
constexpr auto EdbSetGroupName = op::Set<&CatalogGroup::name>;
constexpr auto EdbSetGroupText = op::Set<&CatalogGroup::second_text>;
constexpr auto EdbSetGroupRange = op::Set<&CatalogGroup::range>;
int EdbGetGroupRange(const CatalogGroup* group, std::array<std::uint8_t, 5>* range);
std::uint32_t EdbGetGroupKind(const CatalogGroup* group);  // 0 to 2; 1 for null
int EdbSetGroupKind(CatalogGroup* group, std::uint32_t kind);

constexpr auto EdbGetGroupValueCount = op::Count<&CatalogGroup::values>;
constexpr auto EdbGetGroupValue = op::Item<&CatalogGroup::values>;
constexpr auto EdbAddGroupValue = op::Append<&CatalogGroup::values>;
constexpr auto EdbGetGroupListACount = op::Count<&CatalogGroup::list_a>;
constexpr auto EdbGetGroupListAItem = op::Item<&CatalogGroup::list_a>;
constexpr auto EdbAddGroupListAItem = op::Append<&CatalogGroup::list_a>;
constexpr auto EdbGetGroupListBCount = op::Count<&CatalogGroup::list_b>;
constexpr auto EdbGetGroupListBItem = op::Item<&CatalogGroup::list_b>;
constexpr auto EdbAddGroupListBItem = op::Append<&CatalogGroup::list_b>;
constexpr auto EdbGetGroupEntryCount = op::Count<&CatalogGroup::entries>;
constexpr auto EdbGetGroupEntry = op::Item<&CatalogGroup::entries>;
int EdbAddGroupEntry(CatalogGroup* group, CatalogEntry* entry);  // numbers the entry

constexpr auto EdbGetCatalogGroupCount = op::Count<&Catalog::groups>;
constexpr auto EdbGetCatalogGroup = op::Item<&Catalog::groups>;
constexpr auto EdbClearCatalog = op::Clear<&Catalog::groups>;
int EdbAddCatalogGroup(DatabaseHandle* database, const CatalogGroup* group);
// Puts a group in the place of the one that bears its name.
int EdbReplaceCatalogGroup(DatabaseHandle* database, const CatalogGroup* group);

// --- Compact ids: 16-bit numbers for the entries of the catalogue ---

// A catalogue keeps a list of them from its first group on. One that was stored without such a list
// numbers entries by their place: entry * 256 + group.
int EdbGetCompactId(const DatabaseHandle* database, std::uint32_t group, std::uint32_t entry,
                    std::uint16_t* id);
// Whether a catalogue that is saved has its compact ids with it: it has, if there are any.
bool EdbGetCatalogWriteSwitch(const DatabaseHandle* database);
int EdbSplitCompactId(const DatabaseHandle* database, std::uint16_t id, std::uint16_t* group,
                      std::uint16_t* entry);
CatalogEntry* EdbEntryOfCompactId(DatabaseHandle* database, std::uint16_t id);
// The compact ids of all entries of a name. -1 when there is none.
int EdbGetShortIndexCount(const DatabaseHandle* database, const char* name, std::uint32_t* count);
int EdbGetShortIndexValue(const DatabaseHandle* database, const char* name, std::uint32_t index,
                          std::uint16_t* id);

}  // namespace edb
