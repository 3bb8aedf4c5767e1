// Switches and trace filters of a database, packed into the bytes that a target takes.
//
// The arrays of the filters are indexed by the number of an entry; entries beyond an array's end
// are left out.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <span>

#include "MessageDatabase/database_image.h"

namespace edb {

// One byte for the group, then a bit for each of up to 32 items. A group with more has no mask:
// false, with the group unchanged or the mask all zero.
using ItemGroupMask = std::array<std::uint8_t, 5>;
bool GetMask(const ItemGroup& group, ItemGroupMask* mask);
bool SetMask(const ItemGroupMask& mask, ItemGroup* group);

using FlagTable = std::map<std::uint32_t, FlagEntry>;
void SetEnabledBits(std::span<const std::uint8_t> bits, FlagTable* table);
// Two bytes for each entry.
void GetClassBytes(const FlagTable& table, std::span<std::uint8_t> bytes);
void SetClassBytes(std::span<const std::uint8_t> bytes, FlagTable* table);

// One byte for each entry, whose low three bits are a level: 0 to 4 here, 0, 1, 3, 5 and 7 on the
// target. Any other level ends the walk with false.
using CodeTable = std::map<std::uint32_t, CodeEntry>;
bool GetLevelBytes(const CodeTable& table, std::span<std::uint8_t> bytes);
bool SetLevelBytes(std::span<const std::uint8_t> bytes, CodeTable* table);

}  // namespace edb
