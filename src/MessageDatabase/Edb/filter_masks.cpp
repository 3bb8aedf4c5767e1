/*
 * Moves switches and levels between database records and packed byte arrays, in both directions.
 * The group functions place an item by its position in the list, the table functions place an
 * entry by its number. The table functions need Holds to pass before they index with a number.
 * Bits count from the lowest bit of the first byte.
 */
#include "MessageDatabase/Edb/filter_masks.h"

#include <algorithm>

namespace edb {
namespace {

constexpr std::size_t kMostItems = 32;
constexpr std::uint8_t kLevelBits = 7;
// The index is the level as stored here: stored byte 0x82 has level 2 and goes out as 0x83, and
// SetLevelBytes turns it back through the position of 3.
constexpr std::array<std::uint8_t, 5> kLevels = {0, 1, 3, 5, 7};  // as the target has them

bool GetBit(std::span<const std::uint8_t> bytes, std::size_t bit) {
  return (bytes[bit / 8] >> (bit % 8) & 1) != 0;
}

void SetBit(std::span<std::uint8_t> bytes, std::size_t bit, bool on) {
  const auto mask = static_cast<std::uint8_t>(1 << (bit % 8));
  bytes[bit / 8] = static_cast<std::uint8_t>(on ? bytes[bit / 8] | mask : bytes[bit / 8] & ~mask);
}

// Whether `bits` bits for each entry reach as far as this number.
bool Holds(std::span<const std::uint8_t> bytes, std::int32_t number, std::size_t bits) {
  // Negative numbers are refused before the cast could make them huge. In 3 bytes at 16 bits each,
  // entry 0 fits, but entry 1 would need 32 of 24 bits.
  return number >= 0 && (static_cast<std::size_t>(number) + 1) * bits <= bytes.size() * 8;
}

}  // namespace

bool GetMask(const ItemGroup& group, ItemGroupMask* mask) {
  mask->fill(0);
  if (group.items.size() > kMostItems) return false;
  (*mask)[0] = group.is_on == 1;
  for (std::size_t i = 0; i < group.items.size(); ++i) {
    // Item 0 is bit 8, the lowest of the second byte, and item 31 is bit 39, the last of the mask.
    SetBit(*mask, 8 + i, group.items[i].is_on == 1);
  }
  return true;
}

bool SetMask(const ItemGroupMask& mask, ItemGroup* group) {
  if (group->items.size() > kMostItems) return false;
  group->is_on = mask[0] == 1;
  for (std::size_t i = 0; i < group->items.size(); ++i) group->items[i].is_on = GetBit(mask, 8 + i);
  return true;
}

void SetEnabledBits(std::span<const std::uint8_t> bits, FlagTable* table) {
  for (auto& [key, entry] : *table) {
    if (Holds(bits, entry.number, 1)) entry.is_on = GetBit(bits, entry.number);
  }
}

void GetClassBytes(const FlagTable& table, std::span<std::uint8_t> bytes) {
  for (const auto& [key, entry] : table) {
    if (!Holds(bytes, entry.number, 16)) continue;
    for (std::size_t i = 0; i < 16; ++i) SetBit(bytes, entry.number * 16 + i, entry.flags[i] != 0);
  }
}

void SetClassBytes(std::span<const std::uint8_t> bytes, FlagTable* table) {
  for (auto& [key, entry] : *table) {
    if (!Holds(bytes, entry.number, 16)) continue;
    for (std::size_t i = 0; i < 16; ++i) entry.flags[i] = GetBit(bytes, entry.number * 16 + i);
  }
}

bool GetLevelBytes(const CodeTable& table, std::span<std::uint8_t> bytes) {
  for (const auto& [key, entry] : table) {
    const std::size_t level = entry.byte & kLevelBits;
    // Tested before the range, so a bad level fails the call even for an entry beyond the array.
    if (level >= kLevels.size()) return false;
    if (!Holds(bytes, entry.number, 8)) continue;
    bytes[entry.number] = static_cast<std::uint8_t>((entry.byte & ~kLevelBits) | kLevels[level]);
  }
  return true;
}

bool SetLevelBytes(std::span<const std::uint8_t> bytes, CodeTable* table) {
  for (auto& [key, entry] : *table) {
    if (!Holds(bytes, entry.number, 8)) continue;
    const std::uint8_t byte = bytes[entry.number];
    const auto level = std::find(kLevels.begin(), kLevels.end(), byte & kLevelBits);
    // Entries visited before this one keep their new bytes.
    if (level == kLevels.end()) return false;
    entry.byte = static_cast<std::uint8_t>((byte & ~kLevelBits) | (level - kLevels.begin()));
  }
  return true;
}

}  // namespace edb
