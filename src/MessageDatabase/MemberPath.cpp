/*
 * Finds members of nested structs and unions by a path such as "a[1].b" and tells their offset or
 * their type. FindPlace goes through the path part by part: it parses the name and the indices,
 * looks the member up, adds its offset and steps into the type it consists of. MemberOffset and
 * MemberType both start from the place it finds and then check the indices of the last part
 * themselves. FindMemberByPath is a simpler walk that knows no indices.
 */
#include "MessageDatabase/MemberPath.h"

#include <charconv>
#include <limits>

namespace edb {
namespace {

// Independent of the locale.
bool IsSpace(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsNameStart(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

const char* SkipSpace(const char* at, const char* end) {
  while (at != end && IsSpace(*at)) ++at;
  return at;
}

bool AtEnd(const char* at, const char* end) {
  // As a signed char, a byte from 0x80 on is negative, so it ends the text just as a null does.
  return at == end || static_cast<signed char>(*at) <= 0;
}

std::int64_t ElementSize(const Declaration& member) { return member.size / member.ElementCount(); }

// Where an element lies in its member; -1 when an index is out of range.
std::int64_t ElementOffset(const Declaration& member, const MemberDesignator& designator) {
  if (designator.index_count > member.dimensions.size()) return -1;
  const std::int64_t element_size = ElementSize(member);
  if (element_size <= 0) return -1;
  std::int64_t stride = member.ElementCount();
  std::int64_t element = 0;
  // For dimensions 3 and 4 and a size of 24, an element has 2 bytes. With [1][2] the stride goes
  // from 12 to 4 and then to 1, so the element is 1 * 4 + 2 * 1 = 6 and the offset 12. With [1]
  // alone it is element 4, where the second row begins, at offset 8.
  for (std::size_t i = 0; i < designator.index_count; ++i) {
    const std::int32_t index = designator.indices[i];
    // Only the upper bound needs a test, since the parser accepts no minus sign.
    if (index >= member.dimensions[i]) return -1;
    stride /= member.dimensions[i];
    element += index * stride;
  }
  return element * element_size;
}

// The struct or union that a member consists of.
const StructDef* AggregateOf(const TypeEnvironment& environment, const Declaration& member) {
  const Declaration* type = environment.ResolveType(member);
  // A path can't lead through a pointer: what it points to doesn't lie within the struct and has
  // no offset there.
  if (type == nullptr || type->PointerLevel() > 0) return nullptr;
  if (type->IsStruct()) return environment.FindStruct(type->type_name);
  return type->IsUnion() ? environment.FindUnion(type->type_name) : nullptr;
}

struct MemberPlace {
  const Declaration* member = nullptr;
  MemberDesignator designator;
  std::int64_t container_offset = 0;  // of the struct that holds the member
};

std::optional<MemberPlace> FindPlace(const TypeEnvironment& environment, std::string_view type_name,
                                     std::string_view path, int kind) {
  std::int64_t container_offset = 0;
  const StructDef* container = environment.FindAggregate(type_name, kind);
  // Each round takes one part off the path, so the walk ends even if the types refer to each
  // other.
  while (container != nullptr) {
    const std::size_t dot = path.find('.');
    const auto designator = ParseMemberDesignator(path.substr(0, dot));
    if (!designator) return std::nullopt;
    const Declaration* member = container->FindMember(designator->name);
    if (member == nullptr) return std::nullopt;
    // The last part is returned before its indices are checked, because it may have fewer of them
    // than dimensions and then means a whole row or array.
    if (dot == path.npos) return MemberPlace{member, *designator, container_offset};

    // A part in the middle must name a single element, so it needs an index for each dimension.
    if (designator->index_count != member->dimensions.size()) return std::nullopt;
    const std::int64_t element = ElementOffset(*member, *designator);
    if (element < 0) return std::nullopt;
    // With a at offset 8, three elements of 8 bytes and b at offset 4 in each, "a[1].b" gives 8 +
    // 8 = 16 here, and MemberOffset adds 4 to make 20.
    container_offset += member->offset + element;
    container = AggregateOf(environment, *member);
    // A type larger than its member comes from a damaged database and would lead outside.
    if (container != nullptr && container->size > ElementSize(*member)) return std::nullopt;
    path.remove_prefix(dot + 1);
  }
  return std::nullopt;
}

}  // namespace

std::optional<MemberDesignator> ParseMemberDesignator(std::string_view text) {
  const char* const end = text.data() + text.size();
  const char* at = SkipSpace(text.data(), end);
  if (at == end || !IsNameStart(*at)) return std::nullopt;
  const char* const name = at;
  while (at != end && (IsNameStart(*at) || IsDigit(*at))) ++at;

  MemberDesignator result;
  result.name = std::string_view(name, at - name);
  for (at = SkipSpace(at, end); !AtEnd(at, end); at = SkipSpace(at, end)) {
    if (*at != '[' || result.index_count == result.indices.size()) return std::nullopt;
    at = SkipSpace(at + 1, end);
    // This turns away an empty index and a sign, which from_chars would accept if it were a minus.
    if (at == end || !IsDigit(*at)) return std::nullopt;
    const auto number = std::from_chars(at, end, result.indices[result.index_count++]);
    // A number too large for an index ends up here instead of being cut off.
    if (number.ec != std::errc()) return std::nullopt;
    at = SkipSpace(number.ptr, end);
    if (at == end || *at != ']') return std::nullopt;
    ++at;
  }
  return result;
}

std::int32_t MemberOffset(const TypeEnvironment& environment, std::string_view type_name,
                          std::string_view path, int kind) {
  const auto place = FindPlace(environment, type_name, path, kind);
  if (!place) return -1;
  const Declaration& member = *place->member;
  // What has no size, as the open array at the end of a message, lies where it begins.
  const std::int64_t element = member.size == 0 ? 0 : ElementOffset(member, place->designator);
  const std::int64_t offset = place->container_offset + member.offset + element;
  // The sum is made in 64 bits, so that an offset too large for the result is noticed before the
  // cast.
  if (element < 0 || offset > std::numeric_limits<std::int32_t>::max()) return -1;
  return static_cast<std::int32_t>(offset);
}

bool MemberType(const TypeEnvironment& environment, std::string_view type_name,
                std::string_view path, int kind, Declaration* type) {
  const auto place = FindPlace(environment, type_name, path, kind);
  if (!place || place->designator.index_count > place->member->dimensions.size()) return false;
  // The indices are checked here without ElementOffset, which would refuse a member that has no
  // size.
  for (std::size_t i = 0; i < place->designator.index_count; ++i) {
    if (place->designator.indices[i] >= place->member->dimensions[i]) return false;
  }
  *type = *place->member;
  // Each index takes away one dimension: a member with dimensions 3 and 4 becomes an array of 4
  // with [1] and a single element with [1][2].
  for (std::size_t i = 0; i < place->designator.index_count; ++i) type->DropFirstDimension();
  return true;
}

// The path comes before the type name here, unlike in the functions above, and both have the same
// type, so the compiler won't notice a swap. Each part is taken as a bare name: arrays are passed
// through without an index, and "a[1]" would be looked up as it is written.
const Declaration* FindMemberByPath(const TypeEnvironment& environment, std::string_view path,
                                    std::string_view type_name, int kind) {
  const StructDef* container = environment.FindAggregate(type_name, kind);
  while (container != nullptr) {
    const std::size_t dot = path.find('.');
    const Declaration* member = container->FindMember(path.substr(0, dot));
    if (member == nullptr || dot == path.npos) return member;
    container = AggregateOf(environment, *member);
    path.remove_prefix(dot + 1);
  }
  return nullptr;
}

}  // namespace edb
