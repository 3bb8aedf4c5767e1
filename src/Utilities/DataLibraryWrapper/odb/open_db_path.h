// Members by path in an XML database. Unlike in a container, a path begins at a struct or a union
// alike, an index without digits is 0, and an array has all its indices or none.
#pragma once

#include <cstdint>
#include <string_view>

#include "MessageDatabase/type_environment.h"

namespace odb {

enum PathError : std::int32_t {
  kNoType = -2,
  kNoAggregate = -3,
  kMalformed = -4,
  kNoMember = -5,  // or not with so many indices
  kIndicesMissing = -6,
  kOutOfRange = -7,
};

// The byte offset from the start of the type, or a PathError. `element`, if given, becomes the
// member's declaration without the dimensions that the path indexes.
std::int32_t FollowPath(const edb::TypeEnvironment& types, std::string_view type_name,
                        std::string_view path, edb::Declaration* element = nullptr);

}  // namespace odb
