// Lays types out in memory as the target's compiler does.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "MessageDatabase/type_environment.h"

namespace edb {

// The size of an enum in bytes, which is its alignment too.
using EnumSizeRule = std::function<std::uint8_t(std::string_view name, const EnumDef& definition)>;

// How chunked databases, which don't state it, have it: 2 for the enums that number modules,
// messages and service access points, 4 for all others.
std::uint8_t RawTableEnumSize(std::string_view name, const EnumDef& definition);
std::uint8_t DeclaredEnumSize(std::string_view name, const EnumDef& definition);

// Gives every declaration, struct, union and enum of the environment its size, alignment and
// offset, by the environment's settings. What can't be laid out, because a type is missing or holds
// itself, gets size -1.
void LayOutTypes(TypeEnvironment& environment, const EnumSizeRule& enum_size);

}  // namespace edb
