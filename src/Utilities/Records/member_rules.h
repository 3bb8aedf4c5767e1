// What a command says of members that aren't copied in the usual way. A rule names a member of the
// caller's record, and holds at any depth. What is true of a record wherever it goes is better a
// mark in its header (VELK_COUNTED_BY and those beside it in velk/types.h).
#pragma once

#include <cstddef>
#include <initializer_list>
#include <span>
#include <string_view>

#include "Utilities/Records/record_table.h"

struct MemberRule {
  enum Kind { kLeftOut, kMayBeMissing, kCalled, kFirst, kFirstRows, kArm };

  Kind kind;
  std::string_view member;
  std::string_view name = {};  // of kCalled and kArm
  std::size_t count = 0;       // of kFirst and kFirstRows

  // Of ArmBy: `choose` calls `function` with a record of the type `owner`.
  const records::Record* owner = nullptr;
  void (*function)() = nullptr;
  const char* (*choose)(void (*function)(), const void* record) = nullptr;
};

constexpr MemberRule LeftOut(std::string_view member) { return {MemberRule::kLeftOut, member}; }
// A database without it is no failure. Without a name it is what the command's path leads to.
constexpr MemberRule MayBeMissing(std::string_view member = {}) {
  return {MemberRule::kMayBeMissing, member};
}
// The database knows it by another name, or by a path.
constexpr MemberRule Called(std::string_view member, std::string_view name) {
  return {MemberRule::kCalled, member, name};
}
// No more than so many elements of an array's last dimension. More than it has is a bad count.
constexpr MemberRule First(std::string_view member, std::size_t count) {
  return {MemberRule::kFirst, member, {}, count};
}
// The same for its first dimension.
constexpr MemberRule FirstRows(std::string_view member, std::size_t count) {
  return {MemberRule::kFirstRows, member, {}, count};
}
// Of a union only this arm travels, by its names; with an empty name nothing does. Without a rule a
// union is copied as bytes, which needs one of the same size on the other side.
constexpr MemberRule Arm(std::string_view member, std::string_view arm) {
  return {MemberRule::kArm, member, arm};
}
// The same where the struct around the union tells the arm, as in each step of a list. When an
// answer is read, the function finds that struct's plain members read already.
template <class Owner>
MemberRule ArmBy(std::string_view member, const char* (*arm_of)(const Owner&)) {
  return {.kind = MemberRule::kArm,
          .member = member,
          .owner = &records::RecordOf(static_cast<const Owner*>(nullptr)),
          .function = reinterpret_cast<void (*)()>(arm_of),
          .choose = [](void (*function)(), const void* record) {
            return reinterpret_cast<decltype(arm_of)>(function)(*static_cast<const Owner*>(record));
          }};
}

// A view. A list in braces lives until the end of its statement, so it is for arguments alone.
struct MemberRules : std::span<const MemberRule> {
  using span::span;
  constexpr MemberRules(std::initializer_list<MemberRule> rules)
      : span(rules.begin(), rules.size()) {}
};
