// The bits of a number as text for the trace: "--------|----0101".
#pragma once

#include <concepts>
#include <cstdint>
#include <string>

// The highest of `bits` bits comes first, and those outside of `low` to `high` are dashes. All are
// shown when that is no range within 32 bits.
std::string BitPicture(std::uint32_t value, int bits, unsigned low, unsigned high);

// As wide as the value's type.
template <std::unsigned_integral Word>
std::string FormatBitRangeString(Word value, unsigned low = 0, unsigned high = 31) {
  static_assert(sizeof value <= 4);
  return BitPicture(value, 8 * sizeof value, low, high);
}
