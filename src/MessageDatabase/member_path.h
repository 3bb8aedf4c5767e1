// Members by path: "header.items[2].length" in a struct or union of a given name.
//
// Every array on the way to a member must have all its indices, the last component may have fewer.
// No path leads through a pointer.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "MessageDatabase/type_environment.h"

namespace edb {

// One component of a path. The name is a view into the text.
struct MemberDesignator {
  std::string_view name;
  std::array<std::int32_t, 15> indices;  // as many as a declaration can have dimensions
  std::size_t index_count = 0;
};

// A name, then any number of "[digits]", with white space between them. Text from the first byte
// above 127 on is ignored.
bool ParseMemberDesignator(std::string_view text, MemberDesignator* designator);

// The byte offset from the start of the type; -1 when there is no such member. `kind` is an
// AggregateKind.
std::int32_t MemberOffset(const TypeEnvironment& environment, std::string_view type_name,
                          std::string_view path, int kind);

// The member's declaration without the dimensions that the path indexes. Its offset is that within
// its own struct. False, with the output unchanged, when there is no such member.
bool MemberType(const TypeEnvironment& environment, std::string_view type_name,
                std::string_view path, int kind, Declaration* type);

// For a path without indices; arrays on the way count as one element.
const Declaration* FindMemberByPath(const TypeEnvironment& environment, std::string_view path,
                                    std::string_view type_name, int kind);

}  // namespace edb
