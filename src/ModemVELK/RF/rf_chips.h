// Radio chips by the ids with which targets name them. Each family numbers them anew.
#pragma once

#include <algorithm>
#include <cstdint>
#include <ranges>

struct RfChip {
  std::uint32_t id;
  const char* name;
};

template <std::ranges::range Chips>
const char* RfChipName(const Chips& chips, std::uint32_t id) {
  const auto chip = std::ranges::find(chips, id, &RfChip::id);
  return chip != std::ranges::end(chips) ? chip->name : "Unknown ID";
}
