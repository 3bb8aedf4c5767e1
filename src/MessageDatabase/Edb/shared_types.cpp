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
  if constexpr (requires { definition.members; }) {
    return std::span(definition.members);
  } else if constexpr (requires { definition.declaration; }) {
    return std::span(&definition.declaration, 1);
  } else {
    return std::span(&definition, 1);
  }
}

// --- Merging ---

// Enters a definition as if it had been read with its database. So a save knows that both
// environments had it, should one lack it by then.
template <class T>
T& Enter(NameTable<T>& table, const std::string& name, const T& definition) {
  T& entered = table.insert_or_assign(name, definition).first->second;
  entered.origin = Owned::Origin::kRawTable;
  for (Declaration& part : PartsOf(entered)) part.origin = Owned::Origin::kRawTable;
  return entered;
}

// Gives arrays the extents that they have in another environment. In a plain database that may hold
// quite another type of the same name.
template <class T>
void TakeExtents(T& definition, const T& other) {
  const auto parts = PartsOf(definition);
  const auto others = PartsOf(other);
  for (std::size_t i = 0; i < std::min(parts.size(), others.size()); ++i) {
    const bool is_same = parts[i].word == others[i].word && parts[i].name == others[i].name &&
                         parts[i].type_name == others[i].type_name;
    if (is_same && !others[i].dimensions.empty()) parts[i].dimensions = others[i].dimensions;
  }
}

template <class T>
void Merge(NameTable<T>& main, NameTable<T>& other, const NameTable<T>& source,
           const NameTable<T>& source_other) {
  for (const auto& [name, definition] : source) {
    Enter(main, name, definition);
    T& entered = Enter(other, name, definition);
    const auto twin = source_other.find(name);
    if (twin != source_other.end()) TakeExtents(entered, twin->second);
  }
}

bool WasRead(const EnumDef* definition) {
  return definition != nullptr && definition->origin == Owned::Origin::kRawTable;
}

// Those of environment 1 that differ from environment 0. Where only one of the two was read, that
// one has been removed.
NameTable<EnumDef> EnumsOfItsOwn(const EnumTable& main, const EnumTable& other) {
  NameTable<EnumDef> own;
  for (const auto& [name, definition] : other.definitions) {
    const EnumDef* const twin = main.Find(name);
    if (WasRead(twin) != WasRead(&definition)) continue;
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

void FindUsers(DatabaseImage& image, std::initializer_list<std::string_view> placeholders,
               TypeUsers& users) {
  users.by_type.clear();
  const auto add = [&](auto& table) {
    for (auto& [key, definition] : table) {
      for (Declaration& part : PartsOf(definition)) {
        const bool is_generated =
            std::any_of(placeholders.begin(), placeholders.end(),
                        [&](std::string_view start) { return part.type_name.starts_with(start); });
        if (is_generated) users.by_type.emplace(part.type_name, &part);
      }
    }
  };
  ForEachNamedTable(image, add);
  for (const int i : {0, 1}) {
    add(image.Environment(i).typedefs);
    add(image.Environment(i).messages);
  }
}

}  // namespace

void MergeSharedTypes(DatabaseImage& image, const DatabaseImage& source) {
  if (&source == &image) return;
  TypeEnvironment& main = image.Environment(0);
  TypeEnvironment& other = image.Environment(1);
  const TypeEnvironment& from = source.Environment(0);
  const TypeEnvironment& from_other = source.Environment(1);
  const NameTable<EnumDef> own = EnumsOfItsOwn(main.enums, other.enums);
  Merge(main.typedefs, other.typedefs, from.typedefs, from_other.typedefs);
  Merge(main.structs, other.structs, from.structs, from_other.structs);
  Merge(main.unions, other.unions, from.unions, from_other.unions);
  Merge(main.enums.definitions, other.enums.definitions, from.enums.definitions,
        from_other.enums.definitions);
  for (const auto& [name, definition] : own) other.enums.definitions[name] = definition;
  for (TypeEnvironment* const types : {&main, &other}) {
    types->enums.RebuildEnumerators();
    LayOutTypes(*types, RawTableEnumSize);
  }
}

bool RenameSharedType(DatabaseImage& image, TypeUsers& users,
                      std::initializer_list<std::string_view> placeholders, const std::string& name,
                      const std::string& new_name) {
  bool is_free = true;
  ForEachNamedTable(image, [&](const auto& table) {
    is_free = is_free && !(table.contains(name) && table.contains(new_name));
  });
  if (!is_free) return false;
  if (users.edits != type_edits) FindUsers(image, placeholders, users);
  ForEachNamedTable(image, [&](auto& table) {
    auto node = table.extract(name);
    if (node.empty()) return;
    node.key() = new_name;
    table.insert(std::move(node));
  });
  while (auto user = users.by_type.extract(name)) {
    user.mapped()->type_name = new_name;
    user.key() = new_name;  // it may be renamed again
    users.by_type.insert(std::move(user));
  }
  users.edits = ++type_edits;
  return true;
}

}  // namespace edb
