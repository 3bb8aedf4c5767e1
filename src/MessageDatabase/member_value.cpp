/*
 * Moves a member's value between raw bytes and a tagged value, with the tag chosen by size and
 * sign. Sizes other than 1, 2, 4 and 8 have no tag, and reading or writing them returns false with
 * nothing changed.
 */
#include "MessageDatabase/member_value.h"

namespace edb {

std::int32_t MemberTag(const Declaration& member) {
  // An unsigned member of 4 bytes gets kUChar + kInt, which needs the unsigned tags to follow one
  // another as the signed ones do.
  const int first = member.IsUnsigned() ? QBTtype::kUChar : QBTtype::kChar;
  switch (member.size) {
    case 1:
      return first + QBTtype::kChar;
    case 2:
      return first + QBTtype::kShort;
    case 4:
      return first + QBTtype::kInt;
    case 8:
      return first + QBTtype::kLongLong;
    default:
      return QBTtype::kNone;
  }
}

bool ReadMemberValue(const Declaration& member, const void* bytes, bool big_endian,
                     QBTtype* value) {
  const std::int32_t tag = MemberTag(member);
  if (tag == QBTtype::kNone) return false;
  value->tag = tag;
  value->ReadBytes(bytes, member.size, big_endian);
  return true;
}

bool WriteMemberValue(const Declaration& member, void* bytes, bool big_endian,
                      const QBTtype& value) {
  if (MemberTag(member) == QBTtype::kNone) return false;
  value.WriteBytes(bytes, member.size, big_endian);
  return true;
}

}  // namespace edb
