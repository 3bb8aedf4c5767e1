#include "MessageDatabase/Edb/traces.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

namespace edb {
namespace {

template <class Item>
int CopyItem(const std::vector<Item>* items, std::uint32_t index, Item* item) {
  if (items == nullptr || item == nullptr || index >= items->size()) return kFailed;
  *item = (*items)[index];
  return kOk;
}

// Answers a question for the number of values, or for one of them.
template <class Value>
int CountOf(const std::vector<Value>& values, std::uint32_t* count) {
  if (values.empty() || count == nullptr) return kFailed;
  *count = static_cast<std::uint32_t>(values.size());
  return kOk;
}

std::vector<std::uint32_t> TracesOfName(const DatabaseHandle* database, const char* name) {
  std::vector<std::uint32_t> ids;
  if (database == nullptr || name == nullptr) return ids;
  for (const auto& [id, trace] : database->image.traces) {
    if (trace.name == name) ids.push_back(id);
  }
  return ids;
}

std::vector<std::uint16_t> EntriesOfName(const DatabaseHandle* database, const char* name) {
  std::vector<std::uint16_t> ids;
  if (database == nullptr || name == nullptr) return ids;
  for (const CatalogGroup& group : database->image.catalog.groups) {
    for (const CatalogEntry& entry : group.entries) {
      std::uint16_t id = 0;
      if (entry.name == name &&
          EdbGetCompactId(database, entry.group_index, entry.entry_index, &id) == kOk) {
        ids.push_back(id);
      }
    }
  }
  return ids;
}

// What an entry stores for each kind that callers know; -1 for none.
constexpr std::int64_t kStoredKinds[] = {0, 1, 2, -1, 6, 7, 8, 9, 10, 11};

bool HasSoundCodes(const EntryField& field) { return field.code_a <= 3 && field.code_b <= 8; }

// Null when the catalogue has no list of its own.
const CompactIds* ListedIds(const DatabaseHandle* database) {
  if (database == nullptr || database->image.catalog.compact_ids.empty()) return nullptr;
  return &database->image.catalog.compact_ids;
}

// Gives the entries of a group from `first` to `end` their compact ids. False, with nothing
// changed, when there are too few.
bool ListIds(Catalog& catalog, std::uint32_t group, std::size_t first, std::size_t end) {
  if (!catalog.groups.empty() && catalog.compact_ids.empty()) return true;  // it has no list
  if (group > 0xFFFF || end > 0x10000) return false;
  std::vector<CompactIds::Pair> pairs;
  for (std::size_t entry = first; entry < end; ++entry) {
    const CompactIds::Pair pair(group, entry);
    if (!catalog.compact_ids.Find(pair)) pairs.push_back(pair);
  }
  if (pairs.size() > catalog.compact_ids.room()) return false;
  for (const auto& pair : pairs) catalog.compact_ids.Add(pair);
  return true;
}

CatalogGroup PlacedAt(std::uint32_t index, const CatalogGroup& group) {
  CatalogGroup placed = group;
  placed.index = index;
  for (std::size_t i = 0; i < placed.entries.size(); ++i) {
    placed.entries[i].group_index = index;
    placed.entries[i].entry_index = static_cast<std::uint32_t>(i);
  }
  return placed;
}

}  // namespace

// --- Definitions ---

int EdbGetTraceField(const TraceDef* trace, std::uint32_t index, TraceField* field) {
  return CopyItem(op::Reach<&TraceDef::fields>(trace), index, field);
}
int EdbRemoveTraceDef(DatabaseHandle* database, std::uint32_t id) {
  if (database == nullptr) return kFailed;
  const bool was_there = database->image.traces.erase(id) != 0;
  return was_there || database->form == DatabaseForm::kChunked ? kOk : kFailed;
}
int EdbGetNameIndexCount(const DatabaseHandle* database, const char* name, std::uint32_t* count) {
  return CountOf(TracesOfName(database, name), count);
}
int EdbGetNameIndexValue(const DatabaseHandle* database, const char* name, std::uint32_t index,
                         std::uint32_t* id) {
  const std::vector<std::uint32_t> ids = TracesOfName(database, name);
  return CopyItem(&ids, index, id);
}

// --- The catalogue ---

std::uint32_t EdbGetEntryKind(const CatalogEntry* entry) {
  const auto* end = std::end(kStoredKinds);
  const auto* kind =
      std::find(std::begin(kStoredKinds), end, std::int64_t{op::Get<&CatalogEntry::kind>(entry)});
  return kind == end ? 0 : static_cast<std::uint32_t>(kind - std::begin(kStoredKinds));
}
int EdbSetEntryKind(CatalogEntry* entry, std::uint32_t kind) {
  if (kind >= std::size(kStoredKinds) || kStoredKinds[kind] < 0) return kFailed;
  return op::Set<&CatalogEntry::kind>(entry, kStoredKinds[kind]);
}

int EdbGetEntryField(const CatalogEntry* entry, EntryField* field, std::uint32_t index) {
  EntryField found;
  if (field == nullptr || CopyItem(op::Reach<&CatalogEntry::fields>(entry), index, &found) != kOk ||
      !HasSoundCodes(found)) {
    return kFailed;
  }
  *field = std::move(found);
  return kOk;
}
int EdbAddEntryField(CatalogEntry* entry, const EntryField* field) {
  if (field == nullptr || !HasSoundCodes(*field)) return kFailed;
  return op::Append<&CatalogEntry::fields>(entry, field);
}
int EdbSetEntryFieldNumber(CatalogEntry* entry, std::uint32_t index, std::uint32_t number) {
  return op::Set<&EntryField::number>(op::Item<&CatalogEntry::fields>(entry, index), number);
}

int EdbResetCatalogGroup(CatalogGroup* group) {
  if (group == nullptr) return kFailed;
  std::string text = std::move(group->second_text);
  op::Reset(group);
  group->second_text = std::move(text);
  return kOk;
}
int EdbGetGroupRange(const CatalogGroup* group, std::array<std::uint8_t, 5>* range) {
  if (group == nullptr || range == nullptr) return kFailed;
  *range = group->range;
  return kOk;
}
std::uint32_t EdbGetGroupKind(const CatalogGroup* group) {
  return group == nullptr || group->kind > 2 ? 1 : group->kind;
}
int EdbSetGroupKind(CatalogGroup* group, std::uint32_t kind) {
  return kind > 2 ? kFailed : op::Set<&CatalogGroup::kind>(group, kind);
}
int EdbAddGroupEntry(CatalogGroup* group, CatalogEntry* entry) {
  if (group == nullptr || entry == nullptr) return kFailed;
  entry->entry_index = EdbGetGroupEntryCount(group);
  return op::Append<&CatalogGroup::entries>(group, entry);
}

int EdbAddCatalogGroup(DatabaseHandle* database, const CatalogGroup* group) {
  if (database == nullptr || group == nullptr) return kFailed;
  Catalog& catalog = database->image.catalog;
  const auto index = static_cast<std::uint32_t>(catalog.groups.size());
  // Ids are kept free for the entries up to the next multiple of ten; for an empty group from entry
  // 1 on, as existing catalogues have it.
  const std::size_t count = group->entries.size();
  const std::size_t end = std::max<std::size_t>((count + 9) / 10 * 10, 10);
  if (!ListIds(catalog, index, count == 0 ? 1 : 0, end)) return kFailed;
  catalog.groups.push_back(PlacedAt(index, *group));
  return kOk;
}
int EdbReplaceCatalogGroup(DatabaseHandle* database, const CatalogGroup* group) {
  if (database == nullptr || group == nullptr) return kFailed;
  Catalog& catalog = database->image.catalog;
  const auto old = std::find_if(catalog.groups.begin(), catalog.groups.end(),
                                [&](const CatalogGroup& g) { return g.name == group->name; });
  if (old == catalog.groups.end() || !ListIds(catalog, old->index, 0, group->entries.size())) {
    return kFailed;
  }
  *old = PlacedAt(old->index, *group);
  return kOk;
}

// --- Compact ids ---

int EdbGetCompactId(const DatabaseHandle* database, std::uint32_t group, std::uint32_t entry,
                    std::uint16_t* id) {
  if (id == nullptr) return kFailed;
  const CompactIds* list = ListedIds(database);
  const auto found = list == nullptr ? static_cast<std::uint16_t>(entry * 256 + group)
                                     : list->Find(CompactIds::Pair(group, entry));
  if (!found) return kFailed;
  *id = *found;
  return kOk;
}
bool EdbGetCatalogWriteSwitch(const DatabaseHandle* database) {
  return database != nullptr && !database->image.catalog.compact_ids.ids().empty();
}
int EdbSplitCompactId(const DatabaseHandle* database, std::uint16_t id, std::uint16_t* group,
                      std::uint16_t* entry) {
  if (group == nullptr || entry == nullptr) return kFailed;
  const CompactIds* list = ListedIds(database);
  const auto found = list == nullptr ? CompactIds::Pair(id & 0xFF, id >> 8) : list->Split(id);
  if (!found) return kFailed;
  std::tie(*group, *entry) = *found;
  return kOk;
}
CatalogEntry* EdbEntryOfCompactId(DatabaseHandle* database, std::uint16_t id) {
  std::uint16_t group = 0, entry = 0;
  if (EdbSplitCompactId(database, id, &group, &entry) != kOk) return nullptr;
  return EdbGetGroupEntry(EdbGetCatalogGroup(database, group), entry);
}
int EdbGetShortIndexCount(const DatabaseHandle* database, const char* name, std::uint32_t* count) {
  return CountOf(EntriesOfName(database, name), count);
}
int EdbGetShortIndexValue(const DatabaseHandle* database, const char* name, std::uint32_t index,
                          std::uint16_t* id) {
  const std::vector<std::uint16_t> ids = EntriesOfName(database, name);
  return CopyItem(&ids, index, id);
}

}  // namespace edb
