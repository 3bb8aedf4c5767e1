#include "Utilities/DataLibraryWrapper/odb/OpenDBType.h"

#include <algorithm>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "MessageDatabase/TypeWord.h"
#include "System/system.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/odb/XmlElement.h"

namespace odb {
namespace {

void SetBaseType(DlDef* def, const char* text) {
  const std::uint32_t bits = TypeBitsFromText(text);
  if (bits == 0) sys::DebugOutput(sys::Format("Error: unknown defined type(%s)\n", text));
  def->type |= bits;
}

void SetIsTypedef(DlDef* def, const char* text) {
  if (sys::EqualsIgnoringCase(text, "true")) def->type |= type_word::kTypedef;
}

void SetPointerCount(DlDef* def, const char* text) {
  def->type |= std::clamp<std::int32_t>(ToNumber(text), 0, type_word::kPointerLevels);
}

// "6,45"
void SetDimensions(DlDef* def, const char* text) {
  std::string_view sizes = text;
  while (!sizes.empty()) {
    def->dimensions.push_back(ToNumber(sizes.data()));
    sizes.remove_prefix(std::min(sizes.find(','), sizes.size() - 1) + 1);
  }
}

using Row = Attribute<DlDef>;
constexpr Row kName = {"name", Set<&DlDef::name>};
constexpr Row kSize = {"size", Set<&DlDef::size>};

constexpr Row kDefinitionAttributes[] = {kName, kSize};
constexpr Row kEnumeratorAttributes[] = {{"key", Set<&DlDef::name>}, {"value", Set<&DlDef::value>}};
constexpr Row kTypedefAttributes[] = {kName,
                                      kSize,
                                      {"defined_type", SetBaseType},
                                      {"defined_type_name", Set<&DlDef::type_name>},
                                      {"defined_array_sizes", SetDimensions},
                                      {"defined_pointer_count", SetPointerCount}};
constexpr Row kStructFieldAttributes[] = {{"offset", Set<&DlDef::offset>},
                                          {"description", Set<&DlDef::description>},
                                          kName,
                                          kSize,
                                          {"type", SetBaseType},
                                          {"type_name", Set<&DlDef::type_name>},
                                          {"is_typedef", SetIsTypedef},
                                          {"array_sizes", SetDimensions},
                                          {"pointer_count", SetPointerCount},
                                          {"bit_count", Set<&DlDef::bit_count>}};
// All but the first two.
constexpr std::span<const Row> kUnionFieldAttributes = std::span(kStructFieldAttributes).subspan(2);

struct MemberRow {
  std::string_view element;
  DlKind kind;
  std::span<const Row> attributes;
};
struct DefinitionRow {
  std::string_view section;
  std::string_view element;
  DlKind kind;
  std::uint32_t type;
  std::span<const Row> attributes;
  MemberRow members;
};
const DefinitionRow kDefinitions[] = {
    {"Structs",
     "Struct",
     DlKind::kStruct,
     type_word::kStruct,
     kDefinitionAttributes,
     {"Field", DlKind::kMember, kStructFieldAttributes}},
    {"Unions",
     "Union",
     DlKind::kUnion,
     type_word::kUnion,
     kDefinitionAttributes,
     {"Field", DlKind::kMember, kUnionFieldAttributes}},
    {"Enums",
     "Enum",
     DlKind::kEnum,
     type_word::kEnum,
     kDefinitionAttributes,
     {"Enumerator", DlKind::kEnumerator, kEnumeratorAttributes}},
    {"Typedefs", "Typedef", DlKind::kTypedef, 0, kTypedefAttributes, {}},
};

void ReadMembers(const xmlNode* element, const MemberRow& row, std::vector<DlDef>* members) {
  members->reserve(xmlChildElementCount(const_cast<xmlNode*>(element)));
  ForEachElement(element, row.element, [&](const xmlNode* child) {
    DlDef member;
    member.kind = row.kind;
    ReadAttributes(child, row.attributes, &member);
    // The type word has room for 15 dimensions, and nothing lies before the start of its struct.
    if (member.offset < 0 || member.size < 0 || member.dimensions.size() > 15) return;
    member.type |= member.dimensions.size() << type_word::kDimensionShift;
    members->push_back(std::move(member));
  });
}

}  // namespace

std::vector<DlDef> ReadDefinitions(const xmlNode* root) {
  std::vector<DlDef> definitions;
  ForEachElement(root, "", [&](const xmlNode* section) {
    for (const DefinitionRow& row : kDefinitions) {
      if (ElementName(section) != row.section) continue;
      ForEachElement(section, row.element, [&](const xmlNode* element) {
        DlDef& definition = definitions.emplace_back();
        definition.kind = row.kind;
        definition.type = row.type;
        ReadAttributes(element, row.attributes, &definition);
        if (row.members.element.empty()) return;
        definition.type_name = definition.name;
        ReadMembers(element, row.members, &definition.members);
      });
    }
  });
  return definitions;
}

}  // namespace odb
