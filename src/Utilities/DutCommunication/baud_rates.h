// The baud rates that callers and targets name by an index.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

inline constexpr std::array<std::uint32_t, 11> kBaudRates = {
    2400, 4800, 9600, 14400, 19200, 57600, 115200, 230400, 460800, 921600, 1500000};

// 921600 for an index that has none.
constexpr std::uint32_t GetBaudRateByIndex(std::size_t index) {
  return index < kBaudRates.size() ? kBaudRates[index] : 921600;
}
