// The numbers in the messages of CDMA2000 targets. None needs alignment, so a struct of them has no
// gaps, and a reference to any member is sound.
#pragma once

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace c2k {

static_assert(std::endian::native == std::endian::little);

template <class Number>
class Unaligned {
 public:
  Unaligned(Number value = 0) : bytes_(std::bit_cast<decltype(bytes_)>(value)) {}
  operator Number() const { return std::bit_cast<Number>(bytes_); }

 private:
  std::array<std::uint8_t, sizeof(Number)> bytes_;
};
using U8 = std::uint8_t;
using S8 = std::int8_t;
using U16 = Unaligned<std::uint16_t>;
using S16 = Unaligned<std::int16_t>;
using U32 = Unaligned<std::uint32_t>;
using U64 = Unaligned<std::uint64_t>;
using F32 = Unaligned<float>;

// A signed 16-bit count of fractions; halves go up. Lists are sent with their unused steps, so no
// value is refused: a large one keeps its low bits, and what has no 32-bit count is 0.
template <int kSteps>
class Scaled {
 public:
  Scaled() = default;
  Scaled(double value) {
    const double count = std::floor(value * kSteps + 0.5);
    if (count >= INT32_MIN && count <= INT32_MAX) count_ = static_cast<std::int32_t>(count);
  }
  operator double() const { return static_cast<double>(count()) / kSteps; }
  int count() const { return count_; }
  int Rounded() const { return static_cast<int>(std::floor(*this + 0.5)); }

 private:
  S16 count_;
};
using Q5 = Scaled<32>;
using Q6 = Scaled<64>;

}  // namespace c2k
