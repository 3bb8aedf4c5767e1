#include "Utilities/DataLibraryWrapper/odb/open_db_type.h"

#include <algorithm>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "System/system.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/odb/xml_element.h"

namespace odb {
namespace {

using edb::Declaration;
using edb::TypeEnvironment;

constexpr std::uint32_t kNamedTypes = type_word::kEnum | type_word::kStruct | type_word::kUnion;

struct BaseType {
  std::string_view text;
  std::uint32_t bit;
};
constexpr BaseType kBaseTypes[] = {
    {"char", type_word::kChar},
    {"short", type_word::kShort},
    {"int", type_word::kInt},
    {"long", type_word::kLong},
    {"long long", type_word::kLongLong},
    {"float", type_word::kFloat},
    {"double", type_word::kDouble},
    {"long double", type_word::kLongDouble},
    {"enum", type_word::kEnum},
    {"struct", type_word::kStruct},
    {"union", type_word::kUnion},
    {"void", type_word::kVoid},
    {"function pointer", type_word::kFunctionPointer},
};

void SetBaseType(Declaration* declaration, const char* text) {
  constexpr std::string_view kUnsigned = "unsigned ";
  std::string_view base = text;
  if (base.starts_with(kUnsigned)) {
    base.remove_prefix(kUnsigned.size());
    declaration->word |= type_word::kUnsigned;
  }
  const auto row = std::ranges::find(kBaseTypes, base, &BaseType::text);
  if (row != std::end(kBaseTypes)) {
    declaration->word |= row->bit;
  } else {
    sys::DebugOutput(sys::Format("Error: unknown defined type(%s)\n", text));
  }
}

void SetIsTypedef(Declaration* declaration, const char* text) {
  if (sys::EqualsIgnoringCase(text, "true")) declaration->word |= type_word::kTypedef;
}

void SetPointerCount(Declaration* declaration, const char* text) {
  declaration->word |= std::clamp<std::int32_t>(ToNumber(text), 0, type_word::kPointerLevels);
}

// "6,45"
void SetDimensions(Declaration* declaration, const char* text) {
  std::string_view sizes = text;
  while (!sizes.empty()) {
    declaration->dimensions.push_back(ToNumber(sizes.data()));
    sizes.remove_prefix(std::min(sizes.find(','), sizes.size() - 1) + 1);
  }
}

using Row = Attribute<Declaration>;
constexpr Row kTypedefAttributes[] = {
    {"name", Set<&Declaration::name>},      {"size", Set<&Declaration::size>},
    {"defined_type", SetBaseType},          {"defined_type_name", Set<&Declaration::type_name>},
    {"defined_array_sizes", SetDimensions}, {"defined_pointer_count", SetPointerCount}};
constexpr Row kStructFieldAttributes[] = {{"offset", Set<&Declaration::offset>},
                                          {"description", Set<&Declaration::description>},
                                          {"name", Set<&Declaration::name>},
                                          {"size", Set<&Declaration::size>},
                                          {"type", SetBaseType},
                                          {"type_name", Set<&Declaration::type_name>},
                                          {"is_typedef", SetIsTypedef},
                                          {"array_sizes", SetDimensions},
                                          {"pointer_count", SetPointerCount}};
// All but the first two.
constexpr std::span<const Row> kUnionFieldAttributes = std::span(kStructFieldAttributes).subspan(2);

constexpr Attribute<edb::StructDef> kAggregateAttributes[] = {{"name", Set<&edb::StructDef::name>},
                                                              {"size", Set<&edb::StructDef::size>}};

// An element that needs no more than this; `name` also takes the key of an enumerator.
struct Named {
  std::string name;
  std::string text;
  std::int32_t number = 0;
};
constexpr Attribute<Named> kNamedAttributes[] = {{"name", Set<&Named::name>},
                                                 {"size", Set<&Named::number>}};
constexpr Attribute<Named> kEnumeratorAttributes[] = {{"key", Set<&Named::name>},
                                                      {"value", Set<&Named::number>}};
constexpr Attribute<Named> kInformationAttributes[] = {{"name", Set<&Named::name>},
                                                       {"value", Set<&Named::text>}};

// Nothing when it has more dimensions than the type word has room for.
bool ReadDeclaration(const xmlNode* element, std::span<const Row> attributes,
                     Declaration* declaration) {
  ReadAttributes(element, attributes, declaration);
  declaration->word |= declaration->dimensions.size() << type_word::kDimensionShift;
  return declaration->dimensions.size() <= 15;
}

edb::StructDef ReadAggregate(const xmlNode* element, std::span<const Row> field_attributes) {
  edb::StructDef aggregate;
  ReadAttributes(element, kAggregateAttributes, &aggregate);
  ForEachElement(element, "Field", [&](const xmlNode* field) {
    Declaration member;
    if (ReadDeclaration(field, field_attributes, &member)) {
      aggregate.members.push_back(std::move(member));
    }
  });
  return aggregate;
}

void ReadStruct(const xmlNode* element, TypeEnvironment* types) {
  edb::StructDef definition = ReadAggregate(element, kStructFieldAttributes);
  std::string name = definition.name;
  types->structs.emplace(std::move(name), std::move(definition));
}

void ReadUnion(const xmlNode* element, TypeEnvironment* types) {
  edb::StructDef definition = ReadAggregate(element, kUnionFieldAttributes);
  definition.kind = 1;
  std::string name = definition.name;
  types->unions.emplace(std::move(name), std::move(definition));
}

void ReadEnum(const xmlNode* element, TypeEnvironment* types) {
  Named named;
  ReadAttributes(element, kNamedAttributes, &named);
  edb::EnumDef definition;
  definition.size = static_cast<std::uint8_t>(named.number);
  definition.declaration.size = named.number;
  definition.declaration.word = named.number == 1   ? type_word::kChar
                                : named.number == 2 ? type_word::kShort
                                                    : type_word::kInt;
  ForEachElement(element, "Enumerator", [&](const xmlNode* enumerator) {
    Named item;
    ReadAttributes(enumerator, kEnumeratorAttributes, &item);
    definition.items.push_back({std::move(item.name), item.number});
  });
  types->enums.definitions.emplace(std::move(named.name), std::move(definition));
}

void ReadTypedef(const xmlNode* element, TypeEnvironment* types) {
  Declaration target;
  if (!ReadDeclaration(element, kTypedefAttributes, &target)) return;
  std::string name = target.name;
  types->typedefs.emplace(std::move(name), std::move(target));
}

void ReadInformation(const xmlNode* element, TypeEnvironment* types) {
  Named entry;
  ReadAttributes(element, kInformationAttributes, &entry);
  if (entry.name.starts_with('@')) {
    edb::EnumDef text;
    text.items = {{std::move(entry.text), 0}};
    types->enums.definitions.emplace(std::move(entry.name), std::move(text));
  } else {
    Declaration text;
    text.name = std::move(entry.text);
    types->typedefs.emplace(std::move(entry.name), std::move(text));
  }
}

struct ElementRow {
  std::string_view section;
  std::string_view element;
  void (*read)(const xmlNode* element, TypeEnvironment* types);
};
constexpr ElementRow kElements[] = {
    {"Structs", "Struct", ReadStruct},
    {"Unions", "Union", ReadUnion},
    {"Enums", "Enum", ReadEnum},
    {"Typedefs", "Typedef", ReadTypedef},
    {"Platform", "Information", ReadInformation},
};

// The document gives what is behind a typedef together with the typedef's name; a database in other
// forms has the name alone. Without that typedef, what is behind it has to do.
void SettleNamedType(const TypeEnvironment& types, Declaration* declaration) {
  const std::string& name = declaration->type_name;
  const std::uint32_t word = declaration->word;
  const bool is_defined = ((word & type_word::kStruct) != 0 && types.structs.contains(name)) ||
                          ((word & type_word::kUnion) != 0 && types.unions.contains(name)) ||
                          ((word & type_word::kEnum) != 0 && types.enums.Find(name) != nullptr);
  const bool may_be_typedef =
      (word & (kNamedTypes | type_word::kTypedef)) != 0 || (word & type_word::kKinds) == 0;
  declaration->word &= ~type_word::kTypedef;
  if (!may_be_typedef || is_defined || !types.typedefs.contains(name)) return;
  declaration->word &= ~(type_word::kKinds | type_word::kUnsigned);
  declaration->word |= type_word::kTypedef;
}

}  // namespace

void ReadType(std::string_view section, const xmlNode* element, TypeEnvironment* types) {
  for (const ElementRow& row : kElements) {
    if (row.section == section && row.element == ElementName(element)) row.read(element, types);
  }
}

void SettleTypes(TypeEnvironment* types) {
  for (auto* aggregates : {&types->structs, &types->unions}) {
    for (auto& [name, aggregate] : *aggregates) {
      for (Declaration& member : aggregate.members) SettleNamedType(*types, &member);
    }
  }
  for (auto& [name, target] : types->typedefs) SettleNamedType(*types, &target);
}

}  // namespace odb
