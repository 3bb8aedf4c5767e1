// What the entry points share: access to records, tables and databases that may be null.
#pragma once

#include <algorithm>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "MessageDatabase/Edb/edb.h"

namespace edb {

inline constexpr int kOk = 0;
inline constexpr int kFailed = -1;
inline constexpr int kTooSmall = -2;
inline constexpr int kFixed = -5;

// --- Fields of records that may be null ---

template <class Record, class Field>
Field Get(const Record* record, Field Record::*field) {
  return record == nullptr ? Field() : record->*field;
}

template <class Record>
const char* Text(const Record* record, std::string Record::*field) {
  // The pointer leads into the record's own string and holds only until that text changes or the
  // record goes.
  return record == nullptr ? nullptr : (record->*field).c_str();
}

template <class Record, class Field, class Value>
int Set(Record* record, Field Record::*field, Value value) {
  if (record == nullptr) return kFailed;
  record->*field = static_cast<Field>(value);
  return kOk;
}

template <class Record>
int SetText(Record* record, std::string Record::*field, const char* text) {
  if (record == nullptr || text == nullptr) return kFailed;
  record->*field = text;
  // Replacing any text of a declaration drops all its protected_texts, not just one for the field.
  // The compile-time test lets records of other types, which needn't have that member, share this
  // function.
  if constexpr (std::is_same_v<Record, Declaration>) record->protected_texts.clear();
  return kOk;
}

// Runs `change` on a definition whose lists may change.
template <class Record, class Change>
int ChangeLists(Record* record, Change change) {
  if (record == nullptr) return kFailed;
  if (record->origin == Definition::Origin::kRawTable) return kFixed;
  change();
  return kOk;
}

// `count` carries the room in and the number of elements out. With three elements, a count of 8
// comes back as 3, while a count of 2 answers kFailed, not kTooSmall, and leaves both array and
// count untouched.
template <class Number>
int CopyList(const std::vector<Number>* from, Number* to, std::uint32_t* count) {
  if (from == nullptr || to == nullptr || count == nullptr || *count < from->size()) return kFailed;
  std::copy(from->begin(), from->end(), to);
  *count = static_cast<std::uint32_t>(from->size());
  return kOk;
}

inline int CopyText(const std::string& text, char* buffer, std::size_t capacity) {
  if (buffer == nullptr) return kFailed;
  // The terminating zero needs room too: a text of three characters takes a capacity of 4. A
  // buffer that is too small isn't written to.
  if (capacity <= text.size()) return kTooSmall;
  std::memcpy(buffer, text.c_str(), text.size() + 1);
  return kOk;
}

// What is found in a caller's database is the caller's to change.
template <class T>
T* Mutable(const T* found) {
  return const_cast<T*>(found);
}

// Frees just what ForCaller has marked. A record of any other origin belongs to something else, so
// the call leaves it alone.
template <class Record>
void Delete(Record* record) {
  if (record != nullptr && record->origin == Definition::Origin::kCaller) delete record;
}

// Hands ownership to the caller. The mark has to be set before the pointer goes out, or Delete
// would ignore the record and it would leak. `record` must not be null.
template <class Record>
Record* ForCaller(std::unique_ptr<Record> record) {
  record->origin = Definition::Origin::kCaller;
  return record.release();
}

// --- Tables, which may be null too ---

template <class Handle>
auto* Environment(Handle* database, int index) {
  return database == nullptr || index < 0 || index > 1 ? nullptr
                                                       : &database->image.Environment(index);
}

// The alias only takes the type of the address, so nothing is dereferenced before the null test.
// Structs and unions must share one table type for this to compile, and a kind that is neither
// gives null.
template <class Handle>
auto* StructTable(Handle* database, int environment, int kind) {
  auto* types = Environment(database, environment);
  using Table = decltype(&types->structs);
  if (types == nullptr) return Table{};
  return kind == kStructKind ? &types->structs : kind == kUnionKind ? &types->unions : Table{};
}

template <class Handle, class Table>
auto* TableOf(Handle* database, int environment, Table TypeEnvironment::*table) {
  auto* types = Environment(database, environment);
  return types == nullptr ? nullptr : &(types->*table);
}

template <class Handle>
auto* EnumTableOf(Handle* database, int environment) {
  using Table = decltype(&database->image.extra_enums);
  if (database == nullptr) return Table{};
  // The plain form uses the lowest bit alone, so environment 2 means 0 here. In the other form 2
  // selects extra_enums and any number but 0 and 2 means 1. Unlike Environment, this refuses no
  // number.
  if (database->form == DatabaseForm::kPlain) {
    return &database->image.Environment(environment & 1).enums;
  }
  return environment == 2 ? &database->image.extra_enums
                          : &database->image.Environment(environment == 0 ? 0 : 1).enums;
}

template <class Handle>
auto* EnumsOf(Handle* database, int environment) {
  auto* enums = EnumTableOf(database, environment);
  return enums == nullptr ? nullptr : &enums->definitions;
}

// Goes through Environment rather than EnumTableOf, so environment 2 gives null here although
// EnumsOf accepts it.
template <class Handle>
auto* EnumeratorsOf(Handle* database, int environment) {
  auto* types = Environment(database, environment);
  return types == nullptr ? nullptr : &types->enums.enumerators;
}

template <class Table, class Key, class Value>
int Add(Table* table, const Key& key, const Value* value) {
  if (table == nullptr || value == nullptr) return kFailed;
  // An existing entry is kept as it is and the call fails; it never overwrites.
  return table->try_emplace(key, *value).second ? kOk : kFailed;
}

template <class Table>
int Remove(Table* table, const char* name) {
  if (table == nullptr || name == nullptr) return kFailed;
  return table->erase(name) != 0 ? kOk : kFailed;
}

template <class Table>
int Clear(Table* table) {
  if (table == nullptr) return kFailed;
  table->clear();
  return kOk;
}

template <class Table>
std::uint32_t Count(const Table* table) {
  return table == nullptr ? 0 : static_cast<std::uint32_t>(table->size());
}

template <class Table>
TableIterator<Table>* First(Table* table, DatabaseImage* shared = nullptr) {
  // An empty table gets no iterator, so each one made here holds at least one key and At can index
  // its list from the start.
  if (table == nullptr || table->empty()) return nullptr;
  auto* iterator = new TableIterator<Table>{.table = table, .keys = {}, .shared = shared};
  // The iterator keeps keys instead of pointers to entries, so removing an entry can't leave it
  // with a dangling pointer.
  for (const auto* entry : InKeyOrder(*table)) iterator->keys.push_back(entry->first);
  return iterator;
}

template <class Table>
int Next(TableIterator<Table>* iterator) {
  if (iterator == nullptr) return kFailed;
  // Keys removed since First are skipped: from A in A, B, C, with B gone, the next is C. When none
  // is left, the position stays where it was.
  for (std::size_t next = iterator->position + 1; next < iterator->keys.size(); ++next) {
    if (iterator->table->count(iterator->keys[next]) == 0) continue;
    iterator->position = next;
    return kOk;
  }
  return kFailed;
}

// Null when the entry has been removed since.
template <class Table>
typename Table::value_type* At(const TableIterator<Table>* iterator) {
  if (iterator == nullptr) return nullptr;
  const auto entry = iterator->table->find(iterator->keys[iterator->position]);
  return entry == iterator->table->end() ? nullptr : &*entry;
}

template <class Table>
typename Table::mapped_type* NamedAt(const TableIterator<Table>* iterator, const char** name) {
  auto* entry = At(iterator);
  // `name` is required here. It receives a pointer to the key inside the table, which holds only
  // while the entry keeps that key.
  if (entry == nullptr || name == nullptr) return nullptr;
  *name = entry->first.c_str();
  return &entry->second;
}

template <class Iterator>
int Free(Iterator* iterator) {
  if (iterator == nullptr) return kFailed;
  delete iterator;
  return kOk;
}

// Enters the iterator's entry under a name in which `new_name` stands for the placeholder.
template <class Table>
int RenameGeneric(TableIterator<Table>* iterator, int mode, const char* new_name,
                  std::initializer_list<std::string_view> placeholders) {
  auto* entry = At(iterator);
  if (entry == nullptr || mode != 1 || new_name == nullptr) return kFailed;
  for (const std::string_view placeholder : placeholders) {
    if (!entry->first.starts_with(placeholder)) continue;
    // Only the front is replaced: with the placeholder "struct_gename", "struct_gename12" and the
    // new name "Foo" give "Foo12". The first placeholder that matches decides.
    const std::string name = new_name + entry->first.substr(placeholder.size());
    // A name already taken fails before anything has changed, and that includes renaming an entry
    // to its present name.
    if (iterator->table->count(name) != 0) return kFailed;
    std::string& key = iterator->keys[iterator->position];
    if (iterator->shared != nullptr) {
      if (!RenameSharedType(*iterator->shared, iterator->users, placeholders, key, name)) {
        return kFailed;
      }
    } else {
      // Moving the node keeps the entry at its address, so pointers to its value stay valid. The
      // insertion can't collide, as the name was checked above.
      auto node = iterator->table->extract(key);
      node.key() = name;
      iterator->table->insert(std::move(node));
    }
    // The iterator must follow the rename, or At would look for the old key and return null. The
    // key keeps its place in the list, so the walk goes on in the order First took.
    key = name;
    return kOk;
  }
  return kFailed;
}

}  // namespace edb
