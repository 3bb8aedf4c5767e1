#include "MessageDatabase/multi_database.h"

#include <map>
#include <string>
#include <utility>

namespace edb {
namespace {

// From a struct name of the target to one of the source.
std::map<std::string, std::string> RenamedStructs(const TypeEnvironment& target,
                                                  const TypeEnvironment& source) {
  std::map<std::string, std::string> new_names;
  for (const auto* entry : InKeyOrder(source.typedefs)) {
    const auto& [name, declaration] = *entry;
    const Declaration* there =
        declaration.IsTypedef() ? source.ResolveTypedef(declaration.type_name) : &declaration;
    const Declaration* here = target.ResolveTypedef(name);
    if (there == nullptr || here == nullptr || !here->IsStruct()) continue;
    if (here->type_name != there->type_name) new_names[here->type_name] = there->type_name;
  }
  return new_names;
}

// Unless an entry has the new key already.
template <class Map>
void ChangeKey(Map& map, const typename Map::key_type& old_key,
               const typename Map::key_type& new_key) {
  if (map.count(new_key) != 0) return;
  auto entry = map.extract(old_key);
  if (entry.empty()) return;
  entry.key() = new_key;
  map.insert(std::move(entry));
}

}  // namespace

MultiDatabaseDescriptor ReadMultiDatabaseDescriptor(const DatabaseImage& image) {
  MultiDatabaseDescriptor descriptor;
  const TypeEnvironment& types = image.Environment(0);
  if (const EnumDef* type = types.FindEnum("dhl_multiple_db_type")) {
    descriptor.master_test = type->ValueOf("MULTI_DB_MASTER") == nullptr;
    descriptor.kind = 1;
  }
  if (const EnumDef* description = types.FindEnum("dhl_multiple_db_desc")) {
    descriptor.core_test = description->ValueOf("PCORE_DATABSE") == nullptr;
    descriptor.kind = 2;
  }
  return descriptor;
}

void AlignStructNames(DatabaseImage& target, const DatabaseImage& source) {
  const auto new_names = RenamedStructs(target.Environment(0), source.Environment(0));
  if (new_names.empty()) return;
  // The walks go over copies: what has got its new name isn't renamed again.
  const TextPairMap pairs = target.pair_texts;
  for (const auto& [triple, value] : TextTripleMap(target.triple_texts)) {
    const auto& [struct_name, text, number] = triple;
    const auto renamed = new_names.find(struct_name);
    if (renamed == new_names.end()) continue;
    for (auto pair = pairs.lower_bound({struct_name, ""});
         pair != pairs.end() && pair->first.first == struct_name; ++pair) {
      if (pair->second != text) continue;
      ChangeKey(target.pair_texts, pair->first, {renamed->second, pair->first.second});
    }
    ChangeKey(target.triple_texts, triple, {renamed->second, text, number});
  }
}

}  // namespace edb
