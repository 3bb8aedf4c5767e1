#include "MessageDatabase/c_type.h"

#include <algorithm>
#include <bit>
#include <functional>
#include <utility>

#include "System/system.h"
#include "System/text.h"

namespace edb {
namespace {

// Below this a plain search is as fast as the index.
constexpr std::size_t kFewMembers = 6;

constexpr std::int32_t kMaxReverseTable = 65536;

// Before the type's name, for those that have one.
constexpr std::pair<std::uint32_t, const char*> kKindTexts[] = {
    {type_word::kChar, "char"},
    {type_word::kShort, "short"},
    {type_word::kInt, "int"},
    {type_word::kLong, "long"},
    {type_word::kLongLong, "long long"},
    {type_word::kFloat, "float"},
    {type_word::kDouble, "double"},
    {type_word::kLongDouble, "long double"},
    {type_word::kStruct, "struct "},
    {type_word::kUnion, "union "},
    {type_word::kEnum, "enum "},
    {type_word::kTypedef, ""},
};

std::string Dimensions(const Declaration& declaration) {
  std::string text;
  for (int i = 0; i < declaration.DimensionCount(); ++i) {
    const bool is_there = static_cast<std::size_t>(i) < declaration.dimensions.size();
    text += '[' + std::to_string(is_there ? declaration.dimensions[i] : -1) + ']';
  }
  return text;
}

}  // namespace

std::string Declaration::CTypeName() const {
  const std::string sign = IsUnsigned() ? "unsigned " : "";
  const std::uint32_t kind = word & type_word::kKinds;
  for (const auto& [bit, text] : kKindTexts) {
    if (kind == bit) return sign + text + (bit & type_word::kBasicTypes ? "" : type_name);
  }
  return sign + "undefined";
}

std::string Declaration::Declarator() const {
  return std::string(PointerLevel(), '*') + name + Dimensions(*this);
}

std::string Declaration::AbstractDeclarator() const {
  return std::string(PointerLevel(), '*') + Dimensions(*this);
}

std::string Declaration::DeclarationText() const { return CTypeName() + ' ' + Declarator(); }

std::string Declaration::TypeText() const { return CTypeName() + ' ' + AbstractDeclarator(); }

std::string Declaration::DumpLine() const {
  return DeclarationText() +
         sys::Format("      s( %d )   a( %d )   o( %d )", size, int{alignment}, offset);
}

std::int64_t Declaration::ElementCount() const {
  std::int64_t count = 1;
  for (const std::int32_t dimension : dimensions) {
    // Beyond any size that an array can have; the element size is then 0.
    if (__builtin_mul_overflow(count, std::int64_t{dimension}, &count)) return INT64_MAX;
  }
  return count == 0 ? 1 : count;
}

void Declaration::StripDimensions() {
  size = static_cast<std::int32_t>(size / ElementCount());
  word &= ~type_word::kDimensionCount;
  dimensions.clear();
}

void Declaration::DropFirstDimension() {
  // A stored word may count fewer dimensions than are listed. Paths go by the list.
  if (DimensionCount() > 0) word -= 1u << type_word::kDimensionShift;
  if (dimensions.empty()) return;
  if (dimensions.front() > 0) size /= dimensions.front();
  dimensions.erase(dimensions.begin());
}

bool Declaration::IsSameType(const Declaration& other) const {
  return word == other.word && type_name == other.type_name && name == other.name &&
         dimensions == other.dimensions;
}

std::unique_ptr<Definition> Declaration::Clone() const {
  return std::make_unique<Declaration>(*this);
}

void StructDef::IndexMembers() {
  std::vector<std::int32_t>& slots = by_name_.positions;
  slots.clear();
  if (members.size() <= kFewMembers) return;
  slots.resize(std::bit_ceil(members.size() * 2), -1);
  const std::size_t mask = slots.size() - 1;
  for (std::size_t i = 0; i < members.size(); ++i) {
    std::size_t slot = std::hash<std::string_view>()(members[i].name) & mask;
    // Only the first of a name is ever found.
    while (slots[slot] >= 0 && members[slots[slot]].name != members[i].name) {
      slot = (slot + 1) & mask;
    }
    if (slots[slot] < 0) slots[slot] = static_cast<std::int32_t>(i);
  }
}

const Declaration* StructDef::FindMember(std::string_view member_name) const {
  const std::vector<std::int32_t>& slots = by_name_.positions;
  if (!slots.empty()) {
    const std::size_t mask = slots.size() - 1;
    std::size_t slot = std::hash<std::string_view>()(member_name) & mask;
    for (; slots[slot] >= 0; slot = (slot + 1) & mask) {
      const auto position = static_cast<std::size_t>(slots[slot]);
      if (position < members.size() && members[position].name == member_name) {
        return &members[position];
      }
    }
  }
  // Members may have changed since they were indexed.
  const auto member = std::find_if(members.begin(), members.end(),
                                   [&](const Declaration& m) { return m.name == member_name; });
  return member == members.end() ? nullptr : &*member;
}

std::vector<Declaration> StructDef::StoredMembers() const {
  std::vector<Declaration> all = members;
  for (const auto& [place, member] : outside) {
    all.insert(all.begin() + static_cast<std::ptrdiff_t>(std::min(place, all.size())), member);
  }
  return all;
}

std::unique_ptr<Definition> StructDef::Clone() const { return std::make_unique<StructDef>(*this); }

const EnumItem* EnumDef::NameOf(std::int32_t value) const {
  // Only the raw tables know whether an enum has a sign.
  const bool is_raw = origin == Origin::kRawTable;
  const bool is_signed = is_raw && !declaration.IsUnsigned();
  std::int32_t narrowed = value;
  if (size == 1) narrowed = is_signed ? static_cast<std::int8_t>(value) : value & 0xFF;
  if (size == 2) narrowed = is_signed ? static_cast<std::int16_t>(value) : value & 0xFFFF;
  const std::vector<std::int32_t>& table = by_value_.positions;
  if (!table.empty()) {
    const auto place = static_cast<std::uint32_t>(is_raw && value < 0 ? narrowed : value);
    if (place >= table.size() || table[place] < 0) return nullptr;
    return &items[table[place]];
  }
  const auto item = std::find_if(items.begin(), items.end(), [&](const EnumItem& i) {
    return i.value == value || i.value == narrowed;
  });
  return item == items.end() ? nullptr : &*item;
}

const EnumItem* EnumDef::ValueOf(std::string_view item_name) const {
  const auto item = std::find_if(items.begin(), items.end(),
                                 [&](const EnumItem& i) { return i.name == item_name; });
  return item == items.end() ? nullptr : &*item;
}

void EnumDef::BuildReverseTable() {
  ClearReverseTable();
  if (items.empty()) return;
  std::int32_t largest = 0;
  for (const EnumItem& item : items) {
    if (item.value < 0) return;
    largest = std::max(largest, item.value);
  }
  if (largest >= kMaxReverseTable) {
    sys::DebugOutput(
        sys::Format("Failed in building the reverse ENUM talbe(%s)! Entries over %u!\n",
                    items.front().name.c_str(), kMaxReverseTable - 1));
    return;
  }
  by_value_.positions.assign(largest + 1, -1);
  for (std::size_t i = 0; i < items.size(); ++i) {
    std::int32_t& position = by_value_.positions[items[i].value];
    if (position < 0) position = static_cast<std::int32_t>(i);
  }
}

std::unique_ptr<Definition> EnumDef::Clone() const { return std::make_unique<EnumDef>(*this); }

}  // namespace edb
