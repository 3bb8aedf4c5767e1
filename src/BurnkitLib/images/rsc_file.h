// A build's rsc.xml: its runtime-switchable configurations, and where the target keeps the choice.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "burnkit/rsc.h"

namespace burnkit {

// Every failure also sets the last-error message.
struct RSCParser {
  STATUS_E parse(const std::string& path);
  // `count` must be that of the items.
  STATUS_E GetRSCItems(RSC_ITEM* items, uint32_t count) const;

  // What tells the target that this item holds.
  using Record = std::array<uint8_t, 256>;
  Record MakeRecord(const RSC_ITEM& item) const;

  int32_t m_version = 0;
  std::string m_part_name;
  uint64_t m_part_offset = 0;
  std::vector<RSC_ITEM> m_items;
};

}  // namespace burnkit
