#include "MessageDatabase/layout_match.h"

#include <algorithm>
#include <cstdint>

namespace edb {
namespace {

// What a member consists of, with typedefs followed.
struct Shape {
  std::int64_t size = 0;     // of all elements together
  std::int64_t row = 0;      // of what the outermost dimension counts
  std::int64_t element = 0;  // of a struct, a union or a number
  const StructDef* aggregate = nullptr;

  bool is_single() const { return size == element; }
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
    const bool are_equally_long = one.size == other.size;
    // An array may have more elements than the other, each at its place. And what one has as an
    // array, the other may have as a whole.
    const bool have_equal_steps = one.element == other.element
                                      ? are_equally_long || one.row == other.row
                                      : are_equally_long && (one.is_single() || other.is_single());
    if (one.aggregate != nullptr && other.aggregate != nullptr) {
      return (have_equal_steps || (one.is_single() && other.is_single())) &&
             Members(*one.aggregate, *other.aggregate);
    }
    return one.aggregate == other.aggregate ? have_equal_steps : are_equally_long;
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
