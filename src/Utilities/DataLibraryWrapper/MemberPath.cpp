#include "Utilities/DataLibraryWrapper/MemberPath.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <functional>
#include <limits>
#include <utility>

#include "MessageDatabase/TypeWord.h"
#include "System/system.h"
#include "Utilities/DataLibraryWrapper/VelkDbParser.h"

namespace {

// The part of a key between two dots.
struct Component {
  explicit Component(std::string_view part) : text(part), name(part.substr(0, part.find('['))) {
    const std::string_view brackets = text.substr(name.size());
    index_count = brackets.size() / 2;
    well_formed = !name.empty() && brackets.size() % 2 == 0;
    for (std::size_t i = 0; i < index_count; ++i) {
      well_formed = well_formed && brackets.substr(2 * i, 2) == "[]";
    }
  }

  std::string_view text;
  std::string_view name;
  std::size_t index_count;
  bool well_formed;
};

int Refuse(MemberPathError error, const std::string& text) {
  sys::DebugOutput("Error: " + text + "\n");
  return error;
}

// The QBTtype that holds a value; -1 for floating-point numbers, structs and unions.
int ValueTag(std::uint32_t type, int size) {
  if ((type & type_word::kEnum) != 0) return QBTtype::TagOfSize(size > 2 ? 4 : size, false);
  const std::uint32_t ranks[] = {type_word::kChar, type_word::kShort, type_word::kInt,
                                 type_word::kLong, type_word::kLongLong};
  for (int rank = 0; rank < 5; ++rank) {
    if ((type & ranks[rank]) == 0) continue;
    return (type & type_word::kUnsigned) != 0 ? rank + QBTtype::kUChar : rank;
  }
  return QBTtype::kNone;
}

// What is left of a member behind its indices.
DlMember Describe(const CVelkDbParser& database, const DlDef& def, std::size_t index_count,
                  std::int32_t size) {
  DlMember member;
  member.def = &def;
  member.size = size;
  member.element_size = size;
  member.type = def.type;
  if ((def.type & type_word::kTypedef) != 0) {
    const DlDef* type = database.ResolveTypedef(def.type_name);
    member.type = type == nullptr ? def.type & ~type_word::kTypedef : type->type;
  }
  member.dimensions = std::span(def.dimensions).subspan(index_count);
  for (const std::int32_t extent : member.dimensions) {
    member.element_size = extent > 0 ? member.element_size / extent : 0;
  }
  member.tag = ValueTag(member.type, member.element_size);
  return member;
}

}  // namespace

int ResolveMemberPath(const CVelkDbParser& database, std::string_view key,
                      ResolvedMemberPath* resolved) {
  const std::size_t separator = key.find('\0');
  std::string type_name(key.substr(0, separator));
  std::string_view rest = key.substr(separator + 1);
  std::int64_t offset = 0;
  for (;;) {
    bool pointer = false;
    const DlDef* type = database.ResolveTypedef(type_name, &pointer);
    if (type == nullptr) return Refuse(kPathNoType, type_name + " is not a type");
    if (pointer || (type->kind != DlKind::kStruct && type->kind != DlKind::kUnion)) {
      return Refuse(kPathNotAggregate, type_name + " is not a struct/union");
    }

    const std::size_t dot = rest.find('.');
    const bool last = dot == rest.npos;
    const Component component(rest.substr(0, dot));
    if (!component.well_formed) {
      return Refuse(kPathMalformed, "incorrect format (" + std::string(component.text) + ")");
    }
    const DlDef* member = type->GetMemberDef(component.name);
    if (member == nullptr) {
      return Refuse(kPathNoMember, "There is no field(" + std::string(component.name) +
                                       ") in struct(" + type_name + ")");
    }
    const std::size_t dimension_count = member->dimensions.size();
    if (!last && component.index_count == 0 && dimension_count > 0) {
      return Refuse(kPathIndexNeeded, "The array dimension of the parent should be defined ");
    }
    if (component.index_count > dimension_count ||
        (!last && component.index_count < dimension_count)) {
      return Refuse(kPathNoMember, "array dimension doesn't match ");
    }

    offset += member->offset;
    std::int32_t size = member->size;
    for (std::size_t i = 0; i < component.index_count; ++i) {
      const std::int32_t extent = member->dimensions[i];
      if (extent > 0) size /= extent;
      resolved->indices.push_back({extent, size});
    }
    if (last) {
      if (offset > std::numeric_limits<std::int32_t>::max()) return kPathNoMember;
      resolved->key = key;
      resolved->offset = static_cast<std::int32_t>(offset);
      resolved->member = Describe(database, *member, component.index_count, size);
      return 0;
    }
    if ((member->type & type_word::kPointerLevels) != 0) {
      return Refuse(kPathNotAggregate, std::string(component.name) + " is not a struct/union");
    }
    type_name = member->type_name;
    rest.remove_prefix(dot + 1);
  }
}

bool MemberPath::Parse(std::string_view struct_name, std::string_view path) {
  length_ = 0;
  index_count_ = 0;
  if (!Append(struct_name) || !Append({"", 1})) return false;
  for (;;) {
    const std::size_t bracket = path.find('[');
    if (bracket == path.npos) return Append(path);
    if (!Append(path.substr(0, bracket + 1)) || index_count_ == kMostIndices) return false;
    const std::size_t digits = path.find_first_not_of(' ', bracket + 1);
    if (digits == path.npos) return false;
    const char* end = path.data() + path.size();
    const auto number = std::from_chars(path.data() + digits, end, indices_[index_count_++]);
    if (number.ec != std::errc()) return false;
    path.remove_prefix(number.ptr - path.data());
    path.remove_prefix(std::min(path.find_first_not_of(' '), path.size()));
    if (path.empty() || path.front() != ']') return false;
  }
}

bool MemberPath::Append(std::string_view text) {
  if (text.size() > text_.size() - length_) return false;
  std::memcpy(text_.data() + length_, text.data(), text.size());
  length_ += text.size();
  return true;
}

int ResolvedMemberPath::OffsetOf(std::span<const std::int32_t> values) const {
  std::int64_t total = offset;
  for (std::size_t i = 0; i < indices.size(); ++i) {
    if (values[i] < 0 || values[i] >= indices[i].extent) return kPathIndexOutOfRange;
    total += std::int64_t{values[i]} * indices[i].stride;
  }
  return total > std::numeric_limits<int>::max() ? kPathIndexOutOfRange : static_cast<int>(total);
}

MemberPathTable::~MemberPathTable() {
  for (Bucket& bucket : buckets_) {
    for (const ResolvedMemberPath* path = bucket.load(); path != nullptr;) {
      delete std::exchange(path, path->next);
    }
  }
}

const ResolvedMemberPath* MemberPathTable::Find(std::string_view key) const {
  const ResolvedMemberPath* path = buckets_[BucketOf(key)].load(std::memory_order_acquire);
  while (path != nullptr && path->key != key) path = path->next;
  return path;
}

std::size_t MemberPathTable::BucketOf(std::string_view key) {
  return std::hash<std::string_view>()(key) % kBuckets;
}

// Two threads may add the same path; both entries are right, and the later one is found.
const ResolvedMemberPath* MemberPathTable::Add(ResolvedMemberPath path) {
  auto* added = new ResolvedMemberPath(std::move(path));
  Bucket& bucket = buckets_[BucketOf(added->key)];
  added->next = bucket.load();
  while (!bucket.compare_exchange_weak(added->next, added)) {
  }
  return added;
}
