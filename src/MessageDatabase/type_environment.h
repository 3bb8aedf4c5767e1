// One set of C definitions of a message database, with the target's type sizes.
//
// All look-ups are const, need no lock and answer null for what they don't find. Pointers that
// they return stay valid until the entry is removed.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "MessageDatabase/c_type.h"

namespace edb {

struct TextHash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const {
    return std::hash<std::string_view>()(text);
  }
};

// Found by hash; walks and stored forms go through InKeyOrder.
template <class T>
using NameTable = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

// Pointers to the entries of a table, in ascending order of their keys.
template <class Table>
auto InKeyOrder(Table& table) {
  std::vector<decltype(&*table.begin())> entries;
  entries.reserve(table.size());
  for (auto& entry : table) entries.push_back(&entry);
  if constexpr (requires { table.hash_function(); }) {
    std::sort(entries.begin(), entries.end(),
              [](const auto* a, const auto* b) { return a->first < b->first; });
  }
  return entries;
}

// In the order char, short, int, long, long long, float, double, long double, pointer; the last
// alignment is the largest that a struct member gets.
struct TypeEnvironmentSettings {
  std::array<std::uint32_t, 9> sizes = {1, 2, 4, 4, 8, 4, 8, 8, 4};
  std::array<std::uint32_t, 10> alignments = {1, 2, 4, 4, 4, 4, 4, 4, 4, 4};
  std::uint32_t option = 0;
  std::uint16_t value = 8;
  std::uint32_t big_endian = 0;  // the target stores the most significant byte first
  bool operator==(const TypeEnvironmentSettings&) const = default;
};

struct EnumTable {
  NameTable<EnumDef> definitions;
  NameTable<std::int32_t> enumerators;  // of all enums together

  const EnumDef* Find(std::string_view name) const;
  // Of two items with one name the first counts, and in raw tables the last. Names that begin with
  // '@' are notes, not C.
  void AddEnumeratorsOf(std::string_view enum_name, const EnumDef& definition);
  void RebuildEnumerators();
  void ReplaceAll(const EnumTable& source);
  bool operator==(const EnumTable&) const = default;
};

class TypeEnvironment {
 public:
  TypeEnvironmentSettings settings;
  // The enums that number modules, service access points and messages. Empty means "module_type",
  // "sap_type" and "msg_type".
  std::string module_type_name;
  std::string sap_type_name;
  std::string msg_type_name;

  NameTable<StructDef> structs;
  NameTable<StructDef> unions;
  EnumTable enums;
  NameTable<Declaration> typedefs;
  std::map<std::uint32_t, Declaration> messages;

  // These follow typedefs when no definition bears the name itself.
  const StructDef* FindStruct(std::string_view name) const;
  const StructDef* FindUnion(std::string_view name) const;
  const StructDef* FindAggregate(std::string_view name, int kind) const;
  const EnumDef* FindEnum(std::string_view name) const;
  const EnumDef* ModuleTypeEnum() const;
  const EnumDef* SapTypeEnum() const;
  const EnumDef* MsgTypeEnum() const;

  const Declaration* FindTypedef(std::string_view name) const;
  // The last declaration of a chain of typedefs; null when the chain breaks off or never ends.
  const Declaration* ResolveTypedef(std::string_view name) const;
  // What an entity consists of: typedefs are followed as far as they don't stand for a pointer.
  const Declaration* ResolveType(const Declaration& declaration) const;
  const Declaration* FindMessage(std::uint32_t id) const;

  // The name of the first type that a definition uses, at any depth, without its being defined;
  // empty when all are there.
  std::string FindUndefinedType(const StructDef& definition) const;

  // Takes over the source's typedefs, structs, unions and enums, which replace those of the same
  // names. What a replaced typedef stood for goes with it. Messages stay.
  void Merge(const TypeEnvironment& source);

  bool operator==(const TypeEnvironment&) const = default;
};

}  // namespace edb
