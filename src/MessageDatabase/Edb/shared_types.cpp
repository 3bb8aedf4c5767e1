/*
 * Keeps the type definitions of an image's two environments in step, when types are taken over
 * from another image and when a type gets a new name. Both operations see a definition through
 * PartsOf as a row of declarations, whatever its kind. A merge fills both environments from the
 * source and then lays them out anew. A rename moves the definition and then follows an index of
 * uses, which the caller keeps from one call to the next.
 */
#include "MessageDatabase/Edb/shared_types.h"

#include <algorithm>
#include <span>
#include <utility>

#include "MessageDatabase/struct_layout.h"

namespace edb {
namespace {

// The declarations that a definition consists of.
template <class T>
auto PartsOf(T& definition) {
  // Chosen at compile time by which member the type has; a type with neither is taken to be a
  // declaration itself. The span only refers to the definition, which must outlive it.
  if constexpr (requires { definition.members; }) {
    return std::span(definition.members);
  } else if constexpr (requires { definition.declaration; }) {
    return std::span(&definition.declaration, 1);
  } else {
    return std::span(&definition, 1);
  }
}

// --- Merging ---

template <class T>
void Merge(NameTable<T>& main, NameTable<T>& other, const NameTable<T>& source,
           const NameTable<T>& source_other) {
  for (const auto& [name, definition] : source) {
    for (NameTable<T>* const table : {&main, &other}) {
      // Replaces a definition that already has this name. Both environments first get the version
      // of the source's environment 0.
      T& merged = (*table)[name] = definition;
      // As if they had been read, so that a save knows that both environments had it.
      merged.origin = Owned::Origin::kRawTable;
      for (Declaration& part : PartsOf(merged)) part.origin = Owned::Origin::kRawTable;
    }
    const auto twin = source_other.find(name);
    if (twin == source_other.end()) continue;
    const auto parts = PartsOf(other[name]);
    const auto twins = PartsOf(twin->second);
    for (std::size_t i = 0; i < std::min(parts.size(), twins.size()); ++i) {
      // In a plain source it may be quite another type.
      const bool is_same = parts[i].word == twins[i].word && parts[i].name == twins[i].name &&
                           parts[i].type_name == twins[i].type_name;
      // Only array dimensions are taken from the source's environment 1: a member with 4 elements
      // in one and 8 in the other stays 4 in `main` and becomes 8 in `other`.
      if (is_same) parts[i].dimensions = twins[i].dimensions;
    }
  }
}

// The enums for which environment 1 has other values. Where only one of the two was read, that one
// has been removed.
NameTable<EnumDef> EnumsOfItsOwn(const EnumTable& main, const EnumTable& other) {
  const auto was_read = [](const EnumDef* definition) {
    return definition != nullptr && definition->origin == Owned::Origin::kRawTable;
  };
  NameTable<EnumDef> own;
  for (const auto& [name, definition] : other.definitions) {
    const EnumDef* const twin = main.Find(name);
    if (was_read(twin) != was_read(&definition)) continue;
    if (twin == nullptr || twin->items != definition.items) own.emplace(name, definition);
  }
  return own;
}

// --- Renaming ---

// Calls `visit` with each table whose names are those of structs, unions or enums.
void ForEachNamedTable(DatabaseImage& image, auto visit) {
  for (const int i : {0, 1}) {
    visit(image.Environment(i).structs);
    visit(image.Environment(i).unions);
    visit(image.Environment(i).enums.definitions);
  }
}

}  // namespace

void MergeSharedTypes(DatabaseImage& image, const DatabaseImage& source) {
  // Otherwise environment 1 would be overwritten with the definitions of environment 0.
  if (&source == &image) return;
  TypeEnvironment& main = image.Environment(0);
  TypeEnvironment& other = image.Environment(1);
  const TypeEnvironment& from = source.Environment(0);
  const TypeEnvironment& from_other = source.Environment(1);
  // Copied before the merge, which would overwrite these enums in environment 1.
  const NameTable<EnumDef> own = EnumsOfItsOwn(main.enums, other.enums);
  Merge(main.typedefs, other.typedefs, from.typedefs, from_other.typedefs);
  Merge(main.structs, other.structs, from.structs, from_other.structs);
  Merge(main.unions, other.unions, from.unions, from_other.unions);
  Merge(main.enums.definitions, other.enums.definitions, from.enums.definitions,
        from_other.enums.definitions);
  // Put back last, so environment 1's own values win even over an enum of the same name from the
  // source.
  for (const auto& [name, definition] : own) other.enums.definitions[name] = definition;
  for (TypeEnvironment* const types : {&main, &other}) {
    // Waits until the tables are final, so that the enums just put back are included.
    types->enums.RebuildEnumerators();
    LayOutTypes(*types, RawTableEnumSize);
  }
}

// Renames a struct, union or enum in both environments, along with its noted uses. False means
// that nothing was changed, because one table has both names. Only type names that start with one
// of `placeholders` are noted as uses. The notes refer to tables of `image`, so `users` must be
// used with that image alone and not outlive it.
bool RenameSharedType(DatabaseImage& image, std::optional<TypeUsers>& users,
                      std::initializer_list<std::string_view> placeholders, const std::string& name,
                      const std::string& new_name) {
  const auto note_uses = [&](auto& table, auto& entry) {
    for (const Declaration& part : PartsOf(entry.second)) {
      const auto starts_it = [&](std::string_view start) {
        return part.type_name.starts_with(start);
      };
      if (std::ranges::none_of(placeholders, starts_it)) continue;
      // The note holds the user's key, not its address, and looks it up when called. If the user
      // itself has been renamed meanwhile, the note finds nothing and does no harm.
      users->emplace(part.type_name, [&table, key = entry.first](const auto& from, const auto& to) {
        const auto user = table.find(key);
        if (user == table.end()) return;
        for (Declaration& used : PartsOf(user->second)) {
          if (used.type_name == from) used.type_name = to;
        }
      });
    }
  };

  bool is_free = true;
  ForEachNamedTable(image, [&](const auto& table) {
    // A new name that is taken only in a table without the old name is no obstacle.
    is_free = is_free && !(table.contains(name) && table.contains(new_name));
  });
  if (!is_free) return false;

  // The image is searched once and later calls reuse the notes. Definitions added in between by
  // other code are not known until the caller passes an empty optional.
  if (!users) {
    users.emplace();
    const auto note_all = [&](auto& table) {
      for (auto& entry : table) note_uses(table, entry);
    };
    ForEachNamedTable(image, note_all);
    for (const int i : {0, 1}) {
      note_all(image.Environment(i).typedefs);
      note_all(image.Environment(i).messages);
    }
  }
  ForEachNamedTable(image, [&](auto& table) {
    // Moves the node with its definition under the new key; the check above ensures that the key
    // is free in this table.
    auto node = table.extract(name);
    if (node.empty()) return;
    node.key() = new_name;
    // Its earlier notes look for the old key, so it is noted again under the new one. This must
    // precede the loop below, or a struct that refers to itself would keep the old name inside.
    note_uses(table, *table.insert(std::move(node)).position);
  });
  // Takes out one note at a time until none is left under the old name. After A becomes B, the
  // notes stand under B, where a rename from B to C finds them.
  while (auto user = users->extract(name)) {
    user.mapped()(name, new_name);
    user.key() = new_name;  // it may be renamed again
    users->insert(std::move(user));
  }
  return true;
}

}  // namespace edb
