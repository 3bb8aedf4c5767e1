/*
 * Resolves dotted paths with array indices to members of nested structs and unions. FindPlace
 * parses one component at a time, looks it up in the current container and adds up offsets until
 * the last component; MemberOffset and MemberType then judge the indices of that last one
 * themselves. FindMemberByPath walks in the same way but takes components as bare names and keeps
 * no offsets.
 */
#include "MessageDatabase/member_path.h"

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

// As a signed char, a zero byte or one above 127 is not positive, so either ends the text.
bool AtEnd(const char* at, const char* end) {
  return at == end || static_cast<signed char>(*at) <= 0;
}

std::int64_t ElementSize(const Declaration& member) { return member.size / member.ElementCount(); }

// Where an element lies in its member; -1 when an index is out of range.
std::int64_t ElementOffset(const Declaration& member, const MemberDesignator& designator) {
  // For dimensions 2 and 3 with elements of 4 bytes, [1][2] gives strides 3 and 1, element 1 * 3 +
  // 2 = 5 and offset 20. With [1] alone it is element 3 at offset 12.
  if (designator.index_count > member.dimensions.size()) return -1;
  const std::int64_t element_size = ElementSize(member);
  if (element_size <= 0) return -1;
  std::int64_t stride = member.ElementCount();
  std::int64_t element = 0;
  for (std::size_t i = 0; i < designator.index_count; ++i) {
    const std::int32_t index = designator.indices[i];
    // Parsed indices are never negative, so what passes this check has a dimension of at least 1.
    // The next division therefore can't be by zero.
    if (index >= member.dimensions[i]) return -1;
    stride /= member.dimensions[i];
    element += index * stride;
  }
  return element * element_size;
}

// The struct or union that a member consists of.
const StructDef* AggregateOf(const TypeEnvironment& environment, const Declaration& member) {
  const Declaration* type = environment.ResolveType(member);
  if (type == nullptr || type->PointerLevel() > 0) return nullptr;
  if (type->IsStruct()) return environment.FindStruct(type->type_name);
  return type->IsUnion() ? environment.FindUnion(type->type_name) : nullptr;
}

// The offset covers the members passed on the way, not the found member's own offset or indices.
// The designator's name is a view into the path, which must outlive it.
struct MemberPlace {
  const Declaration* member = nullptr;  // null when there is none
  std::int64_t container_offset = 0;    // of the struct that holds the member
  MemberDesignator designator;
};

MemberPlace FindPlace(const TypeEnvironment& environment, std::string_view type_name,
                      std::string_view path, int kind) {
  MemberPlace place;
  const StructDef* container = environment.FindAggregate(type_name, kind);
  while (container != nullptr) {
    const std::size_t dot = path.find('.');
    if (!ParseMemberDesignator(path.substr(0, dot), &place.designator)) break;
    const Declaration* member = container->FindMember(place.designator.name);
    if (member == nullptr) break;
    if (dot == path.npos) {
      place.member = member;
      break;
    }
    // Only a single element can be entered, so missing indices end the search here. The last
    // component has left the loop before this check.
    if (place.designator.index_count != member->dimensions.size()) break;
    const std::int64_t element = ElementOffset(*member, place.designator);
    if (element < 0) break;
    // A member at offset 8 with elements of 16 bytes and index 2 adds 8 + 32 = 40.
    place.container_offset += member->offset + element;
    container = AggregateOf(environment, *member);
    // A type larger than its member comes from a damaged database and would lead outside.
    if (container != nullptr && container->size > ElementSize(*member)) break;
    // Each round shortens the path, so the walk ends even if a type contains itself.
    path.remove_prefix(dot + 1);
  }
  return place;
}

}  // namespace

bool ParseMemberDesignator(std::string_view text, MemberDesignator* designator) {
  const char* const end = text.data() + text.size();
  const char* at = SkipSpace(text.data(), end);
  if (at == end || !IsNameStart(*at)) return false;
  const char* const name = at;
  while (at != end && (IsNameStart(*at) || IsDigit(*at))) ++at;

  designator->name = std::string_view(name, at - name);
  designator->index_count = 0;
  for (at = SkipSpace(at, end); !AtEnd(at, end); at = SkipSpace(at, end)) {
    // Leaves before an index would be written past the end of the array.
    if (*at != '[' || designator->index_count == designator->indices.size()) return false;
    at = SkipSpace(at + 1, end);
    // from_chars would accept a minus sign; asking for a digit first keeps indices from being
    // negative.
    if (at == end || !IsDigit(*at)) return false;
    const auto number = std::from_chars(at, end, designator->indices[designator->index_count++]);
    // A number too large for 32 bits is refused here. On any failure the designator may already be
    // partly filled.
    if (number.ec != std::errc()) return false;
    at = SkipSpace(number.ptr, end);
    if (at == end || *at != ']') return false;
    ++at;
  }
  return true;
}

std::int32_t MemberOffset(const TypeEnvironment& environment, std::string_view type_name,
                          std::string_view path, int kind) {
  const MemberPlace place = FindPlace(environment, type_name, path, kind);
  if (place.member == nullptr) return -1;
  const Declaration& member = *place.member;
  // What has no size, as the open array at the end of a message, lies where it begins.
  const std::int64_t element = member.size == 0 ? 0 : ElementOffset(member, place.designator);
  // A container at 40, a member at 4 within it and an element at 8 give 52. The sum is made in 64
  // bits, so that the check below can see when it no longer fits into 32.
  const std::int64_t offset = place.container_offset + member.offset + element;
  if (element < 0 || offset > std::numeric_limits<std::int32_t>::max()) return -1;
  return static_cast<std::int32_t>(offset);
}

bool MemberType(const TypeEnvironment& environment, std::string_view type_name,
                std::string_view path, int kind, Declaration* type) {
  const auto [member, container_offset, designator] = FindPlace(environment, type_name, path, kind);
  if (member == nullptr || designator.index_count > member->dimensions.size()) return false;
  // FindPlace leaves the last component's indices unchecked. They are tested before the output is
  // assigned, which keeps it unchanged on failure.
  for (std::size_t i = 0; i < designator.index_count; ++i) {
    if (designator.indices[i] >= member->dimensions[i]) return false;
  }
  *type = *member;
  // Dimensions 2 and 3 with one index leave 3.
  for (std::size_t i = 0; i < designator.index_count; ++i) type->DropFirstDimension();
  return true;
}

const Declaration* FindMemberByPath(const TypeEnvironment& environment, std::string_view path,
                                    std::string_view type_name, int kind) {
  const StructDef* container = environment.FindAggregate(type_name, kind);
  while (container != nullptr) {
    const std::size_t dot = path.find('.');
    // The component is compared as it stands, so one with an index or white space doesn't match a
    // plain name.
    const Declaration* member = container->FindMember(path.substr(0, dot));
    if (member == nullptr || dot == path.npos) return member;
    container = AggregateOf(environment, *member);
    path.remove_prefix(dot + 1);
  }
  return nullptr;
}

}  // namespace edb
