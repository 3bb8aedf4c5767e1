#include "MessageDatabase/layout_match.h"

#include <algorithm>
#include <cstdint>

namespace edb {
namespace {

// What a member consists of, with typedefs followed.
struct Shape {
  // In bytes. Of an int[2][3], these are the sizes of the whole, of an int[3] and of an int.
  std::int64_t size = 0, row = 0, element = 0;
  const StructDef* aggregate = nullptr;
  bool is_enum = false;

  bool is_single() const { return size == element; }
  bool is_bytes() const { return aggregate == nullptr && element == 1; }
};

const StructDef* FindEither(const TypeEnvironment& types, std::string_view name) {
  const StructDef* const found = types.FindStruct(name);
  return found != nullptr ? found : types.FindUnion(name);
}

Shape ShapeOf(const TypeEnvironment& types, const Declaration& member) {
  Shape shape{member.size, member.size, member.size};
  const Declaration* const type = types.ResolveType(member);
  if (type == nullptr) return shape;
  const auto& dimensions = member.dimensions.empty() ? type->dimensions : member.dimensions;
  if (!dimensions.empty()) shape.row = member.size / std::max(dimensions.front(), 1);
  shape.element = type->size / type->ElementCount();
  shape.is_enum = type->IsEnum();
  if (type->PointerLevel() == 0 && (type->IsStruct() || type->IsUnion())) {
    shape.aggregate = FindEither(types, type->type_name);
  }
  return shape;
}

// What fills a gap has no meaning by which it could be found again.
bool IsFiller(std::string_view name) {
  constexpr std::string_view kFillers[] = {"reserve", "padding", "dummy", "spare"};
  return std::ranges::any_of(kFillers, [&](auto filler) { return name.starts_with(filler); });
}

class Match {
 public:
  Match(const TypeEnvironment& one, const TypeEnvironment& other) : one_(one), other_(other) {}

  bool Members(const StructDef& one, const StructDef& other) const {
    return std::ranges::all_of(one.members, [&](const Declaration& member) {
      const Declaration* const same =
          IsFiller(member.name) ? nullptr : other.FindMember(member.name);
      return same == nullptr || (same->offset == member.offset &&
                                 Shapes(ShapeOf(one_, member), ShapeOf(other_, *same)));
    });
  }

 private:
  bool Shapes(const Shape& one, const Shape& other) const {
    const bool are_single = one.is_single() && other.is_single();
    const bool are_aggregates = one.aggregate != nullptr && other.aggregate != nullptr;
    if (are_aggregates && are_single) return Members(*one.aggregate, *other.aggregate);
    // The same bytes may be grouped in another way. An array may have more elements than the other,
    // each at its place.
    const bool have_equal_elements = one.element == other.element;
    const bool are_alike = one.size == other.size || (have_equal_elements && one.row == other.row);
    if (are_aggregates && have_equal_elements)
      return are_alike && Members(*one.aggregate, *other.aggregate);
    // Mere bytes tell nothing of what they hold, and an enum's width is up to the compiler.
    const Shape& longer = one.size > other.size ? one : other;
    return are_alike || longer.is_bytes() || (are_single && (one.is_enum || other.is_enum));
  }

  const TypeEnvironment& one_;
  const TypeEnvironment& other_;
};

}  // namespace

bool LaysOutAlike(const TypeEnvironment& one, const TypeEnvironment& other, std::string_view name,
                  bool in_a_row) {
  const StructDef* const ours = FindEither(one, name);
  const StructDef* const theirs = FindEither(other, name);
  if (ours == nullptr || theirs == nullptr || ours == theirs) return true;
  return (!in_a_row || ours->size == theirs->size) && Match(one, other).Members(*ours, *theirs);
}

}  // namespace edb
