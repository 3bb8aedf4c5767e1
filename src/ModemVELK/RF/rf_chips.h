// Radio chips by the ids with which targets name them. Each family numbers them anew.
#pragma once

#include <cstdint>
#include <span>

struct RfChip {
  std::uint32_t id;
  const char* name;
};

// "Unknown ID" for an unknown one. Handle and function are for the trace; any handle will do.
const char* RfChipName(int handle, const char* function, std::span<const RfChip> chips,
                       std::uint32_t id);
