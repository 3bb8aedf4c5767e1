// Merging and renaming the types of a chunked database, which its two environments share.
#pragma once

#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "MessageDatabase/database_image.h"

namespace edb {

// Takes over the source's types, which replace those of the same names. Environment 1 gets them
// from the source's environment 0, too, but with its own array extents, and keeps the enums for
// which it has other values.
void MergeSharedTypes(DatabaseImage& image, const DatabaseImage& source);

// Where types with generated names are used, by these names. Each function renames the type in one
// definition, which it looks up anew, as it may be gone by then.
using TypeUsers = std::unordered_multimap<
    std::string, std::function<void(const std::string& name, const std::string& new_name)>>;

// Renames a struct, union or enum for all that use it too. `placeholders` are what generated names
// begin with; no others are renamed. The first call finds the `users` for those that follow. False
// when the new name is taken in either environment.
bool RenameSharedType(DatabaseImage& image, std::optional<TypeUsers>& users,
                      std::initializer_list<std::string_view> placeholders, const std::string& name,
                      const std::string& new_name);

}  // namespace edb
