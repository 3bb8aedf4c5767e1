#include "MessageDatabase/type_environment.h"

#include <algorithm>
#include <set>
#include <utility>

namespace edb {
namespace {

// Of typedefs. No source has one that is near it: it runs in a circle, or a damaged database would
// take hours to open.
constexpr int kLongestChain = 100;

template <class Table>
auto* FindIn(Table& table, std::string_view name) {
  const auto entry = table.find(name);
  return entry == table.end() ? nullptr : &entry->second;
}

// The entry of that name, or the one that the typedef of that name stands for, if its word has the
// bit `kind`. 0 takes any.
template <class T>
const T* FindThroughTypedefs(const TypeEnvironment& environment, const NameTable<T>& table,
                             std::string_view name, std::uint32_t kind) {
  if (const T* found = FindIn(table, name)) return found;
  const Declaration* target = environment.ResolveTypedef(name);
  if (target == nullptr || (target->word & kind) != kind) return nullptr;
  return FindIn(table, target->type_name);
}

const StructDef* WithLayout(const StructDef* definition) {
  return definition != nullptr && definition->size >= 0 ? definition : nullptr;
}

template <class T>
void ReplaceAll(NameTable<T>& target, const NameTable<T>& source) {
  for (const auto& [name, definition] : source) target.insert_or_assign(name, definition);
}

std::string_view OrDefault(const std::string& name, std::string_view fallback) {
  return name.empty() ? fallback : name;
}

}  // namespace

const EnumDef* EnumTable::Find(std::string_view name) const { return FindIn(definitions, name); }

void EnumTable::AddEnumeratorsOf(std::string_view enum_name, const EnumDef& definition) {
  if (enum_name.starts_with('@')) return;
  for (const EnumItem& item : definition.items) {
    if (item.name.starts_with('@')) continue;
    const auto [entry, is_new] = enumerators.emplace(item.name, item.value);
    // Raw tables have no list of their own, and the last item counts.
    if (!is_new && definition.origin == Owned::Origin::kRawTable) entry->second = item.value;
  }
}

void EnumTable::RebuildEnumerators() {
  enumerators.clear();
  for (const auto* entry : InKeyOrder(definitions)) AddEnumeratorsOf(entry->first, entry->second);
}

void EnumTable::ReplaceAll(const EnumTable& source) {
  // They stay what they were, so that the other environment keeps its own.
  edb::ReplaceAll(definitions, source.definitions);
  RebuildEnumerators();
}

const StructDef* TypeEnvironment::FindStruct(std::string_view name) const {
  return WithLayout(FindThroughTypedefs(*this, structs, name, type_word::kStruct));
}

const StructDef* TypeEnvironment::FindUnion(std::string_view name) const {
  return WithLayout(FindThroughTypedefs(*this, unions, name, 0));
}

const StructDef* TypeEnvironment::FindAggregate(std::string_view name, int kind) const {
  return kind == kStructKind ? FindStruct(name) : kind == kUnionKind ? FindUnion(name) : nullptr;
}

const EnumDef* TypeEnvironment::FindEnum(std::string_view name) const {
  return FindThroughTypedefs(*this, enums.definitions, name, 0);
}

const EnumDef* TypeEnvironment::ModuleTypeEnum() const {
  return FindEnum(OrDefault(module_type_name, "module_type"));
}

const EnumDef* TypeEnvironment::SapTypeEnum() const {
  return FindEnum(OrDefault(sap_type_name, "sap_type"));
}

const EnumDef* TypeEnvironment::MsgTypeEnum() const {
  return FindEnum(OrDefault(msg_type_name, "msg_type"));
}

const Declaration* TypeEnvironment::FindTypedef(std::string_view name) const {
  return FindIn(typedefs, name);
}

const Declaration* TypeEnvironment::ResolveTypedef(std::string_view name) const {
  for (int steps = 0; steps < kLongestChain; ++steps) {
    const Declaration* found = FindTypedef(name);
    if (found == nullptr || !found->IsTypedef()) return found;
    name = found->type_name;
  }
  return nullptr;
}

const Declaration* TypeEnvironment::ResolveType(const Declaration& declaration) const {
  const Declaration* type = &declaration;
  for (int steps = 0; steps <= kLongestChain; ++steps) {
    if (type == nullptr || !type->IsTypedef() || type->PointerLevel() > 0) return type;
    type = FindTypedef(type->type_name);
  }
  return nullptr;
}

const Declaration* TypeEnvironment::FindMessage(std::uint32_t id) const {
  const auto entry = messages.find(id);
  return entry == messages.end() || entry->second.IsPlaceholder() ? nullptr : &entry->second;
}

std::string TypeEnvironment::FindUndefinedType(const StructDef& definition) const {
  std::vector<const StructDef*> waiting = {&definition};
  std::set<const StructDef*> seen = {&definition};
  while (!waiting.empty()) {
    const StructDef* current = waiting.back();
    waiting.pop_back();
    for (const Declaration& member : current->members) {
      const Declaration* type = ResolveType(member);
      if (type == nullptr) return member.type_name;
      if (type->PointerLevel() > 0) continue;
      if (type->IsEnum() && enums.Find(type->type_name) == nullptr) return type->type_name;
      if (!type->IsStruct() && !type->IsUnion()) continue;
      const StructDef* inner =
          type->IsStruct() ? FindStruct(type->type_name) : FindUnion(type->type_name);
      if (inner == nullptr) return type->type_name;
      if (seen.insert(inner).second) waiting.push_back(inner);
    }
  }
  return {};
}

void TypeEnvironment::Merge(const TypeEnvironment& source) {
  if (&source == this) return;
  for (const auto* entry : InKeyOrder(source.typedefs)) {
    const auto& [name, declaration] = *entry;
    if (const Declaration* replaced = FindTypedef(name)) {
      if (replaced->IsStruct()) {
        structs.erase(replaced->type_name);
      } else if (replaced->IsUnion()) {
        unions.erase(replaced->type_name);
      } else if (replaced->IsEnum()) {
        enums.definitions.erase(replaced->type_name);
      }
    }
    typedefs.insert_or_assign(name, declaration);
  }
  ReplaceAll(structs, source.structs);
  ReplaceAll(unions, source.unions);
  enums.ReplaceAll(source.enums);
}

}  // namespace edb
