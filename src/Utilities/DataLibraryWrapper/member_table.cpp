#include "Utilities/DataLibraryWrapper/member_table.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <functional>
#include <limits>
#include <utility>

#include "MessageDatabase/member_path.h"
#include "MessageDatabase/typed_value.h"

namespace {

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

// "UCHAR" for "unsigned char".
std::string TypeName(const edb::Declaration& declaration) {
  if ((declaration.word & type_word::kBasicTypes) == 0) {
    return declaration.type_name.empty() ? "UNKNOWN" : declaration.type_name;
  }
  std::string text = declaration.CTypeName();
  if (declaration.IsUnsigned()) text.replace(0, text.find(' '), "u");
  std::string name;
  for (const char letter : text) {
    if (letter != ' ') name += static_cast<char>(letter - 'a' + 'A');
  }
  return name;
}

// "tab[0][0].level" for "tab[][].level".
std::string FirstElement(std::string_view path) {
  std::string first;
  for (const char character : path) {
    first += character;
    if (character == '[') first += '0';
  }
  return first;
}

}  // namespace

bool ResolveMember(const edb::TypeEnvironment& types, std::string_view key,
                   ResolvedMember* resolved) {
  const std::string_view type_name = key.substr(0, key.find('\0'));
  const std::string first = FirstElement(key.substr(type_name.size() + 1));
  const int kind = types.FindStruct(type_name) ? edb::kStructKind : edb::kUnionKind;
  resolved->key = key;
  resolved->offset = edb::MemberOffset(types, type_name, first, kind);
  DlMember& member = resolved->member;
  if (resolved->offset < 0 ||
      !edb::MemberType(types, type_name, first, kind, &member.declaration)) {
    return false;
  }

  const edb::Declaration& declaration = member.declaration;
  const edb::Declaration* end =
      declaration.IsTypedef() ? types.ResolveTypedef(declaration.type_name) : &declaration;
  member.type = end == nullptr ? 0 : end->word;
  member.element_size = static_cast<std::int32_t>(declaration.size / declaration.ElementCount());
  member.tag = ValueTag(member.type, member.element_size);
  member.type_name = TypeName(declaration);

  // The steps of the arrays on the way.
  std::string_view rest = first;
  for (std::string names; !rest.empty(); names += '.') {
    const std::string_view component = rest.substr(0, rest.find('.'));
    rest.remove_prefix(std::min(component.size() + 1, rest.size()));
    edb::MemberDesignator designator;
    edb::ParseMemberDesignator(component, &designator);
    names += designator.name;
    const edb::Declaration* array = edb::FindMemberByPath(types, names, type_name, kind);
    if (array == nullptr) return false;
    std::int32_t size = array->size;
    for (std::size_t i = 0; i < designator.index_count; ++i) {
      size /= array->dimensions[i];
      resolved->indices.push_back({array->dimensions[i], size});
    }
  }
  return true;
}

bool MemberPath::Parse(std::string_view struct_name, std::string_view path,
                       bool index_may_be_empty) {
  length_ = 0;
  index_count_ = 0;
  if (!Append(struct_name) || !Append({"", 1})) return false;
  for (;;) {
    const std::size_t bracket = path.find('[');
    if (bracket == path.npos) return Append(path);
    if (!Append(path.substr(0, bracket + 1)) || index_count_ == kMostIndices) return false;
    const std::size_t digits = path.find_first_not_of(' ', bracket + 1);
    if (digits == path.npos) return false;
    if (index_may_be_empty && path[digits] == ']') {
      indices_[index_count_++] = 0;
      path.remove_prefix(digits);
      continue;
    }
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

int ResolvedMember::OffsetOf(std::span<const std::int32_t> values) const {
  std::int64_t total = offset;
  for (std::size_t i = 0; i < indices.size(); ++i) {
    if (values[i] < 0 || values[i] >= indices[i].extent) return -1;
    total += std::int64_t{values[i]} * indices[i].stride;
  }
  return total > std::numeric_limits<int>::max() ? -1 : static_cast<int>(total);
}

MemberTable::~MemberTable() {
  for (Bucket& bucket : buckets_) {
    for (const ResolvedMember* path = bucket.load(); path != nullptr;) {
      delete std::exchange(path, path->next);
    }
  }
}

const ResolvedMember* MemberTable::Find(std::string_view key) const {
  const ResolvedMember* path = buckets_[BucketOf(key)].load(std::memory_order_acquire);
  while (path != nullptr && path->key != key) path = path->next;
  return path;
}

std::size_t MemberTable::BucketOf(std::string_view key) {
  return std::hash<std::string_view>()(key) % kBuckets;
}

// Two threads may add the same path; both entries are right, and the later one is found.
const ResolvedMember* MemberTable::Add(ResolvedMember member) {
  auto* added = new ResolvedMember(std::move(member));
  Bucket& bucket = buckets_[BucketOf(added->key)];
  added->next = bucket.load();
  while (!bucket.compare_exchange_weak(added->next, added)) {
  }
  return added;
}
