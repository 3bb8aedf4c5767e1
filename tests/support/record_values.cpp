#include "support/record_values.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace {

using records::Kind;
using records::Member;

// "[1][0]" for the third of [2][2].
std::string Indexes(const Member& member, std::size_t element) {
  std::string indexes;
  for (int dimension = member.dimensions - 1; dimension >= 0; --dimension) {
    indexes = "[" + std::to_string(element % member.extents[dimension]) + "]" + indexes;
    element /= member.extents[dimension];
  }
  return indexes;
}

std::span<const Member> MembersInUse(const records::Record& record, std::string_view name,
                                     const UnionArms& arms) {
  if (!record.is_union) return record.members;
  const auto chosen = arms.find(name);
  if (chosen == arms.end()) return record.members.first(1);
  const auto arm = std::ranges::find(record.members, chosen->second, &Member::name);
  if (arm == record.members.end()) throw std::invalid_argument("No arm " + chosen->second);
  return {&*arm, 1};
}

void Walk(std::span<const Member> members, char* data, const std::string& path,
          const UnionArms& arms, const std::function<void(const RecordNumber&)>& visit) {
  for (const Member& member : members) {
    if (member.kind == Kind::kPointer || member.Has(records::kUnused)) continue;
    std::size_t count = 1;
    for (const std::uint32_t extent : member.Extents()) count *= extent;
    for (std::size_t i = 0; i < count; ++i) {
      const std::string name = path + std::string(member.name) + Indexes(member, i);
      char* const place = data + member.offset + i * member.size;
      if (member.kind == Kind::kRecord) {
        Walk(MembersInUse(*member.record, member.name, arms), place, name + ".", arms, visit);
      } else {
        visit({name, member, place});
      }
    }
  }
}

// The shortest array that a member counts; 0 when it counts none.
std::uint64_t RoomFor(const Member& count, std::span<const Member> members) {
  std::uint64_t room = 0;
  for (const Member& member : members) {
    if (member.count != &count) continue;
    room = room == 0 ? member.Extents().back()
                     : std::min<std::uint64_t>(room, member.Extents().back());
  }
  return room;
}

void SetCounts(const records::Record& record, std::string_view name, char* data,
               const UnionArms& arms) {
  for (const Member& member : MembersInUse(record, name, arms)) {
    if (const std::uint64_t room = RoomFor(member, record.members)) {
      std::memcpy(data + member.offset, &room, member.size);
    }
    if (member.kind != Kind::kRecord) continue;
    std::size_t count = 1;
    for (const std::uint32_t extent : member.Extents()) count *= extent;
    for (std::size_t i = 0; i < count; ++i) {
      SetCounts(*member.record, member.name, data + member.offset + i * member.size, arms);
    }
  }
}

}  // namespace

void ForEachNumber(const records::Record& record, char* data, const UnionArms& arms,
                   const std::function<void(const RecordNumber&)>& visit) {
  Walk(MembersInUse(record, {}, arms), data, {}, arms, visit);
}

void FillDistinct(const records::Record& record, char* data, std::uint32_t first,
                  const UnionArms& arms) {
  std::memset(data, 0, record.size);
  std::uint32_t next = first;
  ForEachNumber(record, data, arms, [&](const RecordNumber& number) {
    const std::uint32_t value = number.member.kind == Kind::kFlag ? next & 1 : next;
    next += 0x01010107;
    std::memcpy(number.data, &value, std::min<std::size_t>(number.member.size, sizeof value));
  });
  SetCounts(record, {}, data, arms);
}

NumbersByPath Numbers(const records::Record& record, const char* data, const UnionArms& arms) {
  NumbersByPath numbers;
  ForEachNumber(record, const_cast<char*>(data), arms, [&](const RecordNumber& number) {
    std::memcpy(&numbers[number.path], number.data, number.member.size);
  });
  return numbers;
}
