// Merging and renaming the types of a chunked database, which its two environments share.
#pragma once

#include <atomic>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <unordered_map>

#include "MessageDatabase/database_image.h"

namespace edb {

// Takes over the source's types, which replace those of the same names. Environment 1 gets them
// from the source's environment 0, too, but with its own array extents, and keeps the enums for
// which it has other values.
void MergeSharedTypes(DatabaseImage& image, const DatabaseImage& source);

// Counts what may change who uses a type, or free a definition: every such edit of any database, as
// definitions don't know theirs.
inline std::atomic<std::uint64_t> type_edits = 1;

// The declarations that use types with generated names, by these names.
struct TypeUsers {
  std::unordered_multimap<std::string, Declaration*> by_type;
  std::uint64_t edits = 0;  // void as soon as `type_edits` is another
};

// Renames a struct, union or enum for all that use it too. `placeholders` are what generated names
// begin with; no others are renamed. False when the new name is taken in either environment.
bool RenameSharedType(DatabaseImage& image, TypeUsers& users,
                      std::initializer_list<std::string_view> placeholders, const std::string& name,
                      const std::string& new_name);

}  // namespace edb
