// Whether two databases hold the same definitions, for people who look for differences.
#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>

#include "MessageDatabase/database_image.h"

namespace edb {

struct IdTables {
  std::map<std::int32_t, std::string> modules;
  std::map<std::int32_t, std::string> saps;
};

// These two tell the debug output what differs.
bool MessagesEqual(const TypeEnvironment& a, const TypeEnvironment& b);  // by their numbers alone
bool IdTablesEqual(const IdTables& a, const IdTables& b);

// Wherever C types lie, and whatever else is known of them.
bool IsSameDefinition(const Declaration& a, const Declaration& b);
bool IsSameDefinition(const StructDef& a, const StructDef& b);
bool IsSameDefinition(const EnumDef& a, const EnumDef& b);
bool IsSameDefinition(const DeclEntry& a, const DeclEntry& b);  // the first two values and the flag

// Whether both have the same definitions under the same names.
template <class Table>
bool TablesEqual(const Table& a, const Table& b) {
  return a.size() == b.size() && std::all_of(a.begin(), a.end(), [&](const auto& entry) {
           const auto other = b.find(entry.first);
           return other != b.end() && IsSameDefinition(entry.second, other->second);
         });
}

}  // namespace edb
