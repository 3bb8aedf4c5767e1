#include "Utilities/DataLibraryWrapper/logging_struct_db.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>
#include <utility>

#include "MessageDatabase/type_word.h"

namespace {

using Bytes = std::span<const std::byte>;

// As much as there is of it.
Bytes Part(Bytes bytes, std::size_t offset, std::size_t size) {
  bytes = bytes.subspan(std::min(offset, bytes.size()));
  return bytes.first(std::min(size, bytes.size()));
}

template <typename Number>
void AddNumber(std::string_view name, Bytes bytes, MsgLogEntry* entry) {
  Number number;
  if (bytes.size() < sizeof number) return;
  std::memcpy(&number, bytes.data(), sizeof number);
  entry->AddField(name, number);
}

// "[1][2]" for the last of 2 rows of 3.
std::string IndexText(std::size_t element, const std::vector<std::int32_t>& dimensions) {
  std::string text;
  for (auto extent = dimensions.rbegin(); extent != dimensions.rend(); ++extent) {
    text.insert(0, '[' + std::to_string(element % *extent) + ']');
    element /= *extent;
  }
  return text;
}

std::size_t ElementSize(const edb::Declaration& member) {
  std::size_t size = member.size;
  for (const std::int32_t extent : member.dimensions) size = extent > 0 ? size / extent : 0;
  return size;
}

// The member as if it were declared with what its typedefs, which must have an end, stand for.
edb::Declaration WithoutTypedef(const edb::TypeEnvironment& types, edb::Declaration member) {
  while (member.IsTypedef() && member.PointerLevel() == 0) {
    const edb::Declaration& type = *types.FindTypedef(member.type_name);
    // The member's own dimensions may already hold those of its type.
    if (std::cmp_equal(ElementSize(member), type.size)) {
      member.dimensions.insert(member.dimensions.end(), type.dimensions.begin(),
                               type.dimensions.end());
    }
    member.word = type.word;
    member.type_name = type.type_name;
  }
  return member;
}

class Expansion {
 public:
  Expansion(const CVelkDbParser& database, std::span<const std::string_view> union_members)
      : database_(database), union_members_(union_members) {}

  void AddMembers(const edb::StructDef& type, Bytes bytes, MsgLogEntry* entry) {
    // A damaged database may have a struct that contains itself.
    if (std::ranges::count(open_, &type) != 0) return;
    open_.push_back(&type);
    for (const edb::Declaration& member : type.members) AddMember(member, bytes, entry);
    open_.pop_back();
  }

 private:
  void AddMember(const edb::Declaration& member, Bytes bytes, MsgLogEntry* entry) {
    if ((member.word & type_word::kPointerLevels) != 0) return;
    if (member.IsTypedef() && database_.types().ResolveType(member) != nullptr) {
      return AddMember(WithoutTypedef(database_.types(), member), bytes, entry);
    }
    bytes = Part(bytes, member.offset, member.size);
    if (bytes.empty()) return;
    if (member.description == "secret") {
      entry->AddField(member.name, "(" + std::to_string(member.size) + " bytes)");
    } else if (member.dimensions.empty()) {
      AddValue(member, member.name, bytes, entry);
    } else {
      AddArray(member, bytes, entry);
    }
  }

  void AddArray(const edb::Declaration& member, Bytes bytes, MsgLogEntry* entry) {
    const std::size_t element_size = ElementSize(member);
    if (element_size == 0) return;
    const bool is_struct = (member.word & type_word::kStruct) != 0;
    MsgLogEntry* const elements = is_struct ? entry : &entry->AddStructField(member.name);
    for (std::size_t i = 0; i * element_size < bytes.size(); ++i) {
      const Bytes element = Part(bytes, i * element_size, element_size);
      const std::string index = IndexText(i, member.dimensions);
      if (is_struct) {
        AddValue(member, member.name + index, element, elements);
      } else if ((member.word & type_word::kEnum) != 0) {
        AddNumber<std::int8_t>(index, element, elements);
      } else if ((member.word & type_word::kUnion) == 0) {
        AddValue(member, index, element, elements);
      }
    }
  }

  void AddValue(const edb::Declaration& member, std::string_view name, Bytes bytes,
                MsgLogEntry* entry) {
    const bool is_unsigned = (member.word & type_word::kUnsigned) != 0;
    if ((member.word & type_word::kStruct) != 0) {
      const edb::StructDef* type = database_.types().FindStruct(member.type_name);
      MsgLogEntry& nested = entry->AddStructField(name);
      if (type != nullptr) AddMembers(*type, bytes, &nested);
    } else if ((member.word & type_word::kUnion) != 0) {
      AddUnionMember(member.type_name, bytes, &entry->AddStructField(name));
    } else if ((member.word & type_word::kEnum) != 0) {
      if (member.size == 1) AddNumber<std::uint8_t>(name, bytes, entry);
      if (member.size == 2) AddNumber<std::uint16_t>(name, bytes, entry);
      if (member.size == 4) AddNumber<std::int32_t>(name, bytes, entry);
    } else if ((member.word & type_word::kChar) != 0) {
      is_unsigned ? AddNumber<std::uint8_t>(name, bytes, entry)
                  : AddNumber<std::int8_t>(name, bytes, entry);
    } else if ((member.word & type_word::kShort) != 0) {
      is_unsigned ? AddNumber<std::uint16_t>(name, bytes, entry)
                  : AddNumber<std::int16_t>(name, bytes, entry);
    } else if ((member.word & type_word::kInt) != 0) {
      is_unsigned ? AddNumber<std::uint32_t>(name, bytes, entry)
                  : AddNumber<std::int32_t>(name, bytes, entry);
    }
  }

  void AddUnionMember(const std::string& union_name, Bytes bytes, MsgLogEntry* entry) {
    const edb::StructDef* type = database_.types().FindUnion(union_name);
    if (type == nullptr || union_members_.empty()) return;
    const edb::Declaration* member = type->FindMember(union_members_.front());
    if (member == nullptr) return;  // the name is meant for a later union
    union_members_ = union_members_.subspan(1);
    AddMember(*member, bytes, entry);
  }

  const CVelkDbParser& database_;
  std::span<const std::string_view> union_members_;
  std::vector<const edb::StructDef*> open_;
};

}  // namespace

std::optional<std::vector<MsgLogEntry>> LoggingStructDb::FindStructure(
    std::string_view struct_name, std::span<const std::byte> bytes,
    std::span<const std::string_view> union_members, bool array) const {
  const edb::StructDef* type =
      database_ == nullptr ? nullptr : database_->types().FindStruct(struct_name);
  if (type == nullptr || type->members.empty()) return std::nullopt;

  Expansion expansion(*database_, union_members);
  std::vector<MsgLogEntry> entries;
  if (!array) {
    expansion.AddMembers(*type, bytes, &entries.emplace_back(struct_name));
    return entries;
  }
  const std::size_t size = type->size;
  if (size == 0) return std::nullopt;
  for (std::size_t i = 0; i < bytes.size() / size; ++i) {
    const std::string name = std::string(struct_name) + '[' + std::to_string(i) + ']';
    expansion.AddMembers(*type, bytes.subspan(i * size, size), &entries.emplace_back(name));
  }
  return entries;
}
