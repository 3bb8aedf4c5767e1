// Asks a target which memory it has to dump.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Utilities/MemoryDump/share_data.h"

struct MemoryType {
  std::uint32_t id;
  std::string name;
  std::vector<MemoryRange> ranges;

  std::uint64_t Size() const;
};

class MemoryRangeReader {
 public:
  explicit MemoryRangeReader(ShareData* share) : share_(*share) {}

  // In the order in which the target first names them. Nothing when its list doesn't come whole.
  std::optional<std::vector<MemoryType>> GetMemoryRange() &&;

 private:
  bool AddRanges(std::string_view blocks, std::int32_t types);
  MemoryType& TypeOf(std::uint32_t id);

  ShareData& share_;
  std::vector<MemoryType> memory_;
};
