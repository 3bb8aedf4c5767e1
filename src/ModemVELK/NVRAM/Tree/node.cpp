#include "ModemVELK/NVRAM/Tree/node.h"

#include <utility>

namespace {

using Kind = NvramTreeKind;

constexpr std::string_view kUnionRemark = " (union: size ";

constexpr const char* kTypeTexts[] = {
    "char",          "short",          "int",          "long",          "long long",
    "unsigned char", "unsigned short", "unsigned int", "unsigned long", "unsigned long long",
    "float",         "double",         "long double",  "bit field",     "struct",
    "union",         "enum",           "array",        "pointer",       "typedef",
};

Kind ClassifyMember(const edb::Declaration& member) {
  // A damaged type word has several of these bits; the first counts.
  constexpr struct {
    std::uint32_t bits;
    Kind kind, if_unsigned = kind;
  } kKinds[] = {
      {type_word::kDimensionCount, Kind::kArray},
      {type_word::kPointerLevels, Kind::kPointer},
      {type_word::kStruct, Kind::kStruct},
      {type_word::kUnion, Kind::kUnion},
      {type_word::kTypedef, Kind::kTypedef},
      {type_word::kChar, Kind::kChar, Kind::kUChar},
      {type_word::kDouble, Kind::kDouble},
      {type_word::kEnum, Kind::kEnum},
      {type_word::kFloat, Kind::kFloat},
      {type_word::kInt, Kind::kInt, Kind::kUInt},
      {type_word::kLongDouble, Kind::kLongDouble},
      {type_word::kLongLong, Kind::kLongLong, Kind::kULongLong},
      {type_word::kLong, Kind::kLong, Kind::kULong},
      {type_word::kShort, Kind::kShort, Kind::kUShort},
  };
  for (const auto& [bits, kind, if_unsigned] : kKinds) {
    if ((member.word & bits) != 0) return member.IsUnsigned() ? if_unsigned : kind;
  }
  return Kind::kChar;
}

// Up to an array or a pointer. Null when the chain breaks off or never ends.
const edb::Declaration* FollowTypedefs(const edb::TypeEnvironment& types,
                                       const edb::Declaration* member) {
  for (std::size_t steps = 0; member != nullptr && steps <= types.typedefs.size(); ++steps) {
    if (ClassifyMember(*member) != Kind::kTypedef) return member;
    member = types.FindTypedef(member->type_name);
  }
  return nullptr;
}

// False when the database lacks what the node is made of.
bool FindDefinition(const edb::TypeEnvironment& types, NvramTreeNodeInfo* info) {
  const edb::Declaration& member = info->member;
  switch (info->kind) {
    case Kind::kStruct:
      info->aggregate = types.FindStruct(member.type_name);
      return info->aggregate != nullptr;
    case Kind::kUnion:
      info->aggregate = types.FindUnion(member.type_name);
      if (info->aggregate == nullptr) return false;
      for (const edb::Declaration& arm : info->aggregate->members) {
        if (!arm.name.empty()) info->choices.push_back(arm.name);
      }
      return true;
    case Kind::kEnum:
      info->enumeration = types.FindEnum(member.type_name);
      if (info->enumeration == nullptr) return false;
      for (const edb::EnumItem& item : info->enumeration->items) info->choices.push_back(item.name);
      return true;
    case Kind::kArray:
      return !member.dimensions.empty() && member.dimensions.front() > 0;
    default:
      return true;
  }
}

}  // namespace

const char* TypeText(NvramTreeKind kind) { return kTypeTexts[static_cast<int>(kind)]; }

NvramTreeNode::NvramTreeNode(const NvramTreeLid& records, const NvramTreeNode* parent,
                             NvramTreeNodeInfo info)
    : records_(records), parent_(parent), info_(std::move(info)) {
  if (info_.kind == Kind::kUnion) {
    if (!info_.choices.empty()) SelectUnionMember(info_.choices.front());
  } else if (info_.kind == Kind::kEnum || !info_.choices.empty()) {
    mode = 'N';
  }
}

NvramTreeNode::Pointer NvramTreeNode::ExpandMember(const NvramTreeLid& records,
                                                   const NvramTreeNode* parent,
                                                   const edb::Declaration& member,
                                                   std::int64_t offset, std::string name) {
  const edb::TypeEnvironment& types = records.database->types();
  const edb::Declaration* const type = FollowTypedefs(types, &member);
  if (type == nullptr || type->size < 0 || offset + type->size > records.size) return nullptr;
  NvramTreeNodeInfo info;
  info.name = std::move(name);
  info.description = member.description.empty() ? type->description : member.description;
  info.kind = ClassifyMember(*type);
  info.offset = static_cast<std::int32_t>(offset);
  info.member = *type;
  if (!FindDefinition(types, &info)) return nullptr;
  for (const NvramTreeNode* outer = parent; outer != nullptr; outer = outer->parent_) {
    if (outer->HasTypeOf(info)) return nullptr;
  }
  return std::make_unique<NvramTreeNode>(records, parent, std::move(info));
}

// An array can contain itself too, by way of a typedef.
bool NvramTreeNode::HasTypeOf(const NvramTreeNodeInfo& other) const {
  if (other.kind == Kind::kArray) return other.member.IsTypedef() && other.member == info_.member;
  return other.aggregate != nullptr && other.aggregate == info_.aggregate;
}

const std::vector<NvramTreeNode::Pointer>& NvramTreeNode::children() {
  if (!children_) children_ = MakeChildren();
  return *children_;
}

std::vector<NvramTreeNode::Pointer> NvramTreeNode::MakeChildren() const {
  std::vector<Pointer> children;
  const auto add = [&](const edb::Declaration& member, std::int64_t offset, std::string name) {
    Pointer child = ExpandMember(records_, this, member, info_.offset + offset, std::move(name));
    if (child != nullptr) children.push_back(std::move(child));
  };
  switch (info_.kind) {
    case Kind::kStruct:
      for (const edb::Declaration& member : info_.aggregate->members) {
        add(member, member.offset, member.name);
      }
      break;
    case Kind::kUnion:
      if (selected_ != nullptr) add(*selected_, 0, selected_->name);
      break;
    case Kind::kArray: {
      edb::Declaration element = info_.member;
      element.DropFirstDimension();
      for (std::int64_t i = 0; element.size > 0 && i < info_.member.dimensions.front(); ++i) {
        add(element, i * element.size, info_.name + '[' + std::to_string(i) + ']');
      }
      break;
    }
    case Kind::kEnum:
    case Kind::kBitField:
      break;
    default:
      if (records_.bit_fields == nullptr || !records_.bit_fields->contains(info_.offset)) break;
      for (const NVram_bitdata& bits : records_.bit_fields->at(info_.offset)) {
        if (bits.StorageBytes() > records_.size - info_.offset) continue;
        children.push_back(CreateBitFieldNode(bits));
      }
  }
  return children;
}

NvramTreeNode::Pointer NvramTreeNode::CreateBitFieldNode(const NVram_bitdata& bits) const {
  NvramTreeNodeInfo info;
  info.name = bits.name + ':' + std::to_string(bits.bit_count);
  info.description = bits.description;
  info.kind = Kind::kBitField;
  info.offset = info_.offset;
  info.member = info_.member;
  info.bits = &bits;
  for (const Bit_value_description& entry : bits.Bit_value_description_list) {
    bits.FindDescription(entry.value, &info.choices.emplace_back());
  }
  return std::make_unique<NvramTreeNode>(records_, this, std::move(info));
}

void NvramTreeNode::SelectUnionMember(std::string_view name) {
  name = name.substr(0, name.find(kUnionRemark));
  const edb::Declaration* const member = name.empty() ? nullptr : info_.aggregate->FindMember(name);
  if (member != nullptr && member == selected_) return;
  if (children_) detached_.push_back(std::move(*children_));
  children_.reset();
  selected_ = member;
  if (selected_ == nullptr) return;
  text = selected_->name;
  text.append(kUnionRemark).append(std::to_string(info_.aggregate->size)) += ')';
}
