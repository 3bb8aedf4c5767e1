#include "Utilities/DataLibraryWrapper/DatalibraryBase.h"

#include <algorithm>

#include "MessageDatabase/TypeWord.h"
#include "System/text.h"

namespace {

struct BaseType {
  std::uint32_t bit;
  std::string_view text;
  std::string_view name;  // in traces; none where the type's own name stands
};
constexpr BaseType kBaseTypes[] = {
    {type_word::kChar, "char", "CHAR"},
    {type_word::kShort, "short", "SHORT"},
    {type_word::kInt, "int", "INT"},
    {type_word::kLong, "long", "LONG"},
    {type_word::kLongLong, "long long", "LONGLONG"},
    {type_word::kFloat, "float", "FLOAT"},
    {type_word::kDouble, "double", "DOUBLE"},
    {type_word::kLongDouble, "long double", "LONGDOUBLE"},
    {type_word::kEnum, "enum", ""},
    {type_word::kStruct, "struct", ""},
    {type_word::kUnion, "union", ""},
    {type_word::kVoid, "void", "UNKNOWN"},
    {type_word::kFunctionPointer, "function pointer", "UNKNOWN"},
};
constexpr std::string_view kUnsignedPrefix = "unsigned ";
constexpr std::uint32_t kNamedTypes =
    type_word::kEnum | type_word::kStruct | type_word::kUnion | type_word::kTypedef;

const BaseType* FindBaseType(std::uint32_t type) {
  const auto row = std::find_if(std::begin(kBaseTypes), std::end(kBaseTypes),
                                [type](const BaseType& base) { return (type & base.bit) != 0; });
  return row == std::end(kBaseTypes) ? nullptr : row;
}

template <typename Match>
const DlDef* FindMember(const std::vector<DlDef>& members, Match match) {
  const auto member = std::find_if(members.begin(), members.end(), match);
  return member == members.end() ? nullptr : &*member;
}

// "*name[2][3]"
std::string Declarator(const DlDef& def, const std::string& name) {
  std::string text = std::string(def.type & type_word::kPointerLevels, '*') + name;
  for (const std::int32_t extent : def.dimensions) text += '[' + std::to_string(extent) + ']';
  return text;
}

}  // namespace

const DlDef* DlDef::GetMemberDef(std::string_view member_name) const {
  return FindMember(members, [&](const DlDef& member) { return member.name == member_name; });
}

const std::string* DlDef::GetEnumName(std::int32_t enumerator_value) const {
  const DlDef* enumerator =
      FindMember(members, [&](const DlDef& member) { return member.value == enumerator_value; });
  return kind == DlKind::kEnum && enumerator != nullptr ? &enumerator->name : nullptr;
}

std::string DlDef::GetDeclarator() const { return Declarator(*this, ""); }

std::string DlDef::GetDumpText() const {
  std::string text = TypeText(type) + ' ';
  switch (kind) {
    case DlKind::kStruct:
    case DlKind::kUnion:
      text += name;
      break;
    case DlKind::kTypedef:
      text += type_name + ' ' + Declarator(*this, name);
      break;
    case DlKind::kMember:
      // "struct demo", but a typedef's name alone.
      if (!type_name.empty()) {
        text = ((type & kNamedTypes & ~type_word::kTypedef) != 0 ? text : "") + type_name + ' ';
      }
      text += Declarator(*this, name);
      break;
    default:
      return {};
  }
  return text + sys::Format("      s( %d )   a( %d )   o( %d )", size, alignment, offset);
}

void DlDef::DropDimension() {
  if (dimensions.empty()) return;
  if (dimensions.front() != 0) size /= dimensions.front();
  dimensions.erase(dimensions.begin());
  type -= 1u << type_word::kDimensionShift;
}

bool DlDef::SetMemberValue(void* buffer, const QBTtype& member_value) const {
  if (kind != DlKind::kMember || !QBTtype::IsValueSize(size)) return false;
  member_value.WriteBytes(static_cast<char*>(buffer) + offset, size);
  return true;
}

bool DlDef::GetMemberValue(const void* buffer, QBTtype* member_value) const {
  if (kind != DlKind::kMember || !QBTtype::IsValueSize(size)) return false;
  member_value->tag = QBTtype::TagOfSize(size, (type & type_word::kUnsigned) != 0);
  member_value->ReadBytes(static_cast<const char*>(buffer) + offset, size);
  return true;
}

std::uint32_t TypeBitsFromText(std::string_view text) {
  std::uint32_t sign = 0;
  if (text.substr(0, kUnsignedPrefix.size()) == kUnsignedPrefix) {
    text.remove_prefix(kUnsignedPrefix.size());
    sign = type_word::kUnsigned;
  }
  for (const BaseType& base : kBaseTypes) {
    if (base.text == text) return base.bit | sign;
  }
  return 0;
}

std::string TypeText(std::uint32_t type) {
  const BaseType* base = FindBaseType(type);
  if (base == nullptr) return {};
  std::string text((type & type_word::kUnsigned) != 0 ? kUnsignedPrefix : "");
  return text.append(base->text);
}

std::string TypeNameForTraces(const DlDef& member) {
  if ((member.type & kNamedTypes) != 0) return member.type_name;
  const BaseType* base = FindBaseType(member.type);
  if (base == nullptr) return "UNKNOWN";
  std::string text((member.type & type_word::kUnsigned) != 0 ? "U" : "");
  return text.append(base->name);
}
