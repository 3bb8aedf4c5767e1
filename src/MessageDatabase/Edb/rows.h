// Operations that are made from a pointer to the member on which they work:
//
//   constexpr auto EdbGetEntryNumber = op::Get<&CatalogEntry::number>;
//
// What belongs to a whole database takes its handle. For null, and for an index that is too large,
// numbers are 0, pointers null and results -1.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "MessageDatabase/Edb/access.h"

namespace edb::op {

// Left without a definition, so that a template argument other than a pointer to member fails to
// compile.
template <class Member>
struct MemberTraits;
template <class Record_, class Type_>
struct MemberTraits<Type_ Record_::*> {
  using Record = Record_;
  using Type = Type_;
};

template <auto member>
using TypeOf = typename MemberTraits<decltype(member)>::Type;

// What callers pass to reach a member.
template <auto member, class Record = typename MemberTraits<decltype(member)>::Record>
using HolderOf =
    std::conditional_t<std::is_same_v<Record, DatabaseImage> || std::is_same_v<Record, Catalog>,
                       DatabaseHandle, Record>;

// Turns what a caller holds into the address of the member: members of DatabaseImage and Catalog
// are found through the handle's image, others directly in the record. A null holder gives a null
// pointer of the member's type, and a const holder a pointer to const.
template <auto member, class Holder>
auto* Reach(Holder* holder) {
  using Record = typename MemberTraits<decltype(member)>::Record;
  if constexpr (std::is_same_v<Record, DatabaseImage>) {
    return holder == nullptr ? nullptr : &(holder->image.*member);
  } else if constexpr (std::is_same_v<Record, Catalog>) {
    return holder == nullptr ? nullptr : &(holder->image.catalog.*member);
  } else {
    return holder == nullptr ? nullptr : &(holder->*member);
  }
}

// The traces of a chunked database can't be changed, only replaced.
inline bool IsFixed(const TraceDef& trace) { return trace.origin == Owned::Origin::kRawTable; }
// Overload resolution prefers the plain function for a TraceDef, so this template answers for the
// other records and for DatabaseHandle.
inline bool IsFixed(const auto&) { return false; }

// --- Values as callers pass them: numbers, C strings, pointers to records ---

template <class Type>
struct ArgumentTraits {
  using Argument = std::conditional_t<std::is_integral_v<Type>, Type, const Type*>;
};
template <>
struct ArgumentTraits<std::string> {
  using Argument = const char*;
};
template <>
struct ArgumentTraits<FormatText> {
  using Argument = const char*;
};
template <class Type>
using Argument = typename ArgumentTraits<Type>::Argument;

// Copies a caller's value into the member. Numbers always succeed; for the other types null gives
// false and leaves the target as it was.
template <class Type>
bool Assign(Type& target, Argument<Type> value) {
  if constexpr (std::is_integral_v<Type>) {
    target = value;
  } else {
    // Has to come first, since a std::string can't be assigned from a null pointer and a record
    // can't be read through one.
    if (value == nullptr) return false;
    if constexpr (std::is_same_v<Type, std::string>) {
      target = value;
    } else if constexpr (std::is_same_v<Type, FormatText>) {
      // Replaces the whole value, so the optional that went with the old text is emptied too.
      target = {value, std::nullopt};
    } else {
      target = *value;
    }
  }
  return true;
}

// --- Records ---

template <class Record>
Record* Create() {
  return ForCaller(std::make_unique<Record>());
}
template <class Record>
int Reset(Record* record) {
  // A fixed trace gives kFailed here, whereas Set, Append and Clear answer kFixed.
  if (record == nullptr || IsFixed(*record)) return kFailed;
  *record = Record();
  return kOk;
}
template <class Record>
int Delete(Record* record) {
  // Qualified, because the plain name would find this template again and recurse.
  edb::Delete(record);
  return kOk;
}

// --- Fields ---

template <auto field, int missing = 0>
auto Get(const HolderOf<field>* record) {
  using Type = TypeOf<field>;
  // The text still belongs to the record, so the pointer is good only until the member changes or
  // the record goes.
  if constexpr (std::is_same_v<Type, std::string>) {
    return record == nullptr ? nullptr : (record->*field).c_str();
  } else if constexpr (std::is_same_v<Type, FormatText>) {
    return record == nullptr ? nullptr : (record->*field).text.c_str();
  } else {
    // Bytes come with their sign.
    using Number = std::conditional_t<sizeof(Type) == 1, std::int8_t, Type>;
    // A null record yields `missing`. A stored byte of 255 comes out as -1.
    return record == nullptr ? static_cast<Number>(missing) : static_cast<Number>(record->*field);
  }
}
template <auto field>
int Set(HolderOf<field>* record, Argument<TypeOf<field>> value) {
  if (record == nullptr) return kFailed;
  // Comes after the null test because it reads the record, and before the value is looked at, so a
  // fixed trace answers kFixed even for a null value.
  if (IsFixed(*record)) return kFixed;
  return Assign(record->*field, value) ? kOk : kFailed;
}
template <auto field>
int IsOn(const HolderOf<field>* record) {
  // Only exactly 1 counts as on; any other number in the field, and a null record, give 0.
  return record != nullptr && record->*field == 1;
}
template <auto field>
int Switch(HolderOf<field>* record, std::uint32_t value) {
  // Reduces the value to 0 or 1, because IsOn compares with 1: a 5 stored as it is would read as
  // off.
  return Set<field>(record, value != 0);
}

// --- Lists ---

template <auto list>
std::uint32_t Count(const HolderOf<list>* holder) {
  return edb::Count(Reach<list>(holder));
}
template <auto list>
auto Item(HolderOf<list>* holder, std::uint32_t index) {
  auto* items = Reach<list>(holder);
  // The index test also covers an empty list. The result points into the list itself, so a later
  // Append or Clear may leave it dangling.
  const bool is_there = items != nullptr && index < items->size();
  if constexpr (std::is_same_v<typename TypeOf<list>::value_type, std::string>) {
    return is_there ? (*items)[index].c_str() : nullptr;
  } else {
    return is_there ? &(*items)[index] : nullptr;
  }
}
template <auto list>
int Append(HolderOf<list>* holder, Argument<typename TypeOf<list>::value_type> value) {
  if (holder == nullptr) return kFailed;
  if (IsFixed(*holder)) return kFixed;
  // The copy is made before the list is touched. A null value therefore adds nothing, and a value
  // that points into this same list is read before push_back can move the items.
  typename TypeOf<list>::value_type item{};
  if (!Assign(item, value)) return kFailed;
  Reach<list>(holder)->push_back(std::move(item));
  return kOk;
}
// Tables too.
template <auto list>
int Clear(HolderOf<list>* holder) {
  if (holder == nullptr) return kFailed;
  // Can be true only when the holder is a TraceDef; tables and lists reached through a
  // DatabaseHandle are never fixed.
  if (IsFixed(*holder)) return kFixed;
  Reach<list>(holder)->clear();
  return kOk;
}

// --- Tables of a database ---

template <auto table>
using KeyOf = Argument<typename TypeOf<table>::key_type>;
template <auto table>
using ValueOf = typename TypeOf<table>::mapped_type;
template <auto table>
using IteratorOf = TableIterator<TypeOf<table>>;

// Looks up without inserting. The key goes through Assign, so a null C string counts as not found.
template <auto table>
ValueOf<table>* Find(DatabaseHandle* database, KeyOf<table> key) {
  typename TypeOf<table>::key_type wanted{};
  if (database == nullptr || !Assign(wanted, key)) return nullptr;
  const auto entry = Reach<table>(database)->find(wanted);
  return entry == Reach<table>(database)->end() ? nullptr : &entry->second;
}
// Stores a copy under the record's `key`, unless that is taken.
template <auto table, auto key>
int Add(DatabaseHandle* database, const ValueOf<table>* record) {
  // The null test guards the read of the key, which is taken from the record and not passed
  // separately.
  return record == nullptr ? kFailed : edb::Add(Reach<table>(database), record->*key, record);
}
template <auto table>
IteratorOf<table>* First(DatabaseHandle* database) {
  return edb::First(Reach<table>(database));
}
template <auto table>
int Next(const DatabaseHandle*, IteratorOf<table>* iterator) {
  return edb::Next(iterator);
}
template <auto table>
int Free(IteratorOf<table>* iterator) {
  return edb::Free(iterator);
}
template <auto table>
ValueOf<table>* ValueAt(const IteratorOf<table>* iterator) {
  auto* entry = At(iterator);
  return entry == nullptr ? nullptr : &entry->second;
}
template <auto table>
std::uint32_t KeyAt(const IteratorOf<table>* iterator) {
  const auto* entry = At(iterator);
  // An entry may also have the key 0, so a 0 alone doesn't prove that there is no entry; a null
  // from ValueAt does.
  return entry == nullptr ? 0 : entry->first;
}

}  // namespace edb::op
