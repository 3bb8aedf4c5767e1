// What a tree's database says of commands, enums and structs.
#include <vector>

#include "ModemVELK/NVRAM/Tree/tree.h"
#include "System/text.h"
#include "velk/nvram_tree.h"

namespace {

// Both get an enumerator in small letters.
bool IsCmdCategory(const edb::TypeEnvironment& types, const std::string& name) {
  constexpr int kLargest = 64000;
  constexpr std::string_view kRequest = "req_id";
  const auto has_struct = [&](const std::string& struct_name) {
    const edb::StructDef* const found = types.FindStruct(struct_name);
    return found != nullptr && found->size <= kLargest;
  };
  std::string struct_name = name + "_struct";
  if (types.FindEnum(name + "_cmd_enum_type") == nullptr || !has_struct(struct_name)) return false;
  const std::size_t request = struct_name.find(kRequest);
  return request == std::string::npos ||
         has_struct(struct_name.replace(request, kRequest.size(), "cnf_id"));
}

bool IsCmdType(const edb::TypeEnvironment& types, const std::string& name) {
  return types.FindStruct(name + "_req_param_struct") != nullptr &&
         types.FindStruct(name + "_cnf_param_struct") != nullptr;
}

using Test = decltype(IsCmdType);

const edb::EnumDef* FindEnum(const NvramTree* tree, const char* name) {
  return tree != nullptr ? tree->database->types().FindEnum(NameOrEmpty(name)) : nullptr;
}

const edb::StructDef* FindStruct(const NvramTree* tree, const char* name) {
  return tree != nullptr ? tree->database->types().FindStruct(NameOrEmpty(name)) : nullptr;
}

const edb::Declaration* FindMember(const NvramTree* tree, const char* struct_name,
                                   const char* member) {
  const edb::StructDef* const found = FindStruct(tree, struct_name);
  return found != nullptr && member != nullptr ? found->FindMember(member) : nullptr;
}

std::vector<const char*> CollectEnumeratorNames(const NvramTree* tree, const char* enum_name,
                                                Test* passes) {
  const edb::EnumDef* const enumeration = FindEnum(tree, enum_name);
  if (enumeration == nullptr) return {};
  return OrElse<std::vector<const char*>>({}, [&] {
    std::vector<const char*> names;
    for (const edb::EnumItem& item : enumeration->items) {
      if (passes(tree->database->types(), sys::FoldCase(item.name))) {
        names.push_back(item.name.c_str());
      }
    }
    return names;
  });
}

const char* NameAt(const std::vector<const char*>& names, int index) {
  return static_cast<std::size_t>(index) < names.size() ? names[index] : "";
}

}  // namespace

int NvramTree_GetCmdCatCount(const NvramTree* tree, const char* enum_name) {
  return static_cast<int>(CollectEnumeratorNames(tree, enum_name, IsCmdCategory).size());
}

const char* NvramTree_GetCmdCat(const NvramTree* tree, const char* enum_name, int index) {
  return NameAt(CollectEnumeratorNames(tree, enum_name, IsCmdCategory), index);
}

int NvramTree_GetCmdTypeCount(const NvramTree* tree, const char* enum_name) {
  return static_cast<int>(CollectEnumeratorNames(tree, enum_name, IsCmdType).size());
}

const char* NvramTree_GetCmdType(const NvramTree* tree, const char* enum_name, int index) {
  return NameAt(CollectEnumeratorNames(tree, enum_name, IsCmdType), index);
}

int NvramTree_GetEnumValue(const NvramTree* tree, const char* enum_name, const char* enumerator) {
  const edb::EnumDef* const found = FindEnum(tree, enum_name);
  const edb::EnumItem* const item = found ? found->ValueOf(NameOrEmpty(enumerator)) : nullptr;
  return item != nullptr ? item->value : -1;
}

int NvramTree_GetStructSize(const NvramTree* tree, const char* struct_name) {
  const edb::StructDef* const found = FindStruct(tree, struct_name);
  return found != nullptr ? found->size : 0;
}

int NvramTree_GetTypeDefOffset(const NvramTree* tree, const char* struct_name, const char* member) {
  const edb::Declaration* const found = FindMember(tree, struct_name, member);
  return found != nullptr ? found->offset : 0;
}

int NvramTree_GetTypeDefSize(const NvramTree* tree, const char* struct_name, const char* member) {
  const edb::Declaration* const found = FindMember(tree, struct_name, member);
  return found != nullptr ? found->size : 0;
}
