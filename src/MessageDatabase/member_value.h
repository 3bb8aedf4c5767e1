// Integers between a member's bytes and a typed value.
#pragma once

#include "MessageDatabase/c_type.h"
#include "MessageDatabase/typed_value.h"

namespace edb {

// The type of the member's own width and sign; QBTtype::kNone when it is not 1, 2, 4 or 8 bytes
// wide.
std::int32_t MemberTag(const Declaration& member);

// Both work on the member's own bytes and answer false for members without such a type.
bool ReadMemberValue(const Declaration& member, const void* bytes, bool big_endian, QBTtype* value);
bool WriteMemberValue(const Declaration& member, void* bytes, bool big_endian,
                      const QBTtype& value);

}  // namespace edb
