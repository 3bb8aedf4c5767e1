// Radio chips by the ids with which targets name them. Each family numbers them anew.
#pragma once

#include <cstdint>
#include <span>

struct RfChip {
  std::uint32_t id;
  const char* name;
};

// "Unknown ID" for an unknown one. `function` is for the trace.
const char* RfChipName(const char* function, std::span<const RfChip> chips, std::uint32_t id);
