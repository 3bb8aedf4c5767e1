#include "Utilities/MemoryDump/range_reader.h"

#include <algorithm>
#include <utility>

#include "MessageDatabase/byte_stream.h"

namespace {

void AddRange(const MemoryRange& range, MemoryType* memory) {
  std::vector<MemoryRange>& ranges = memory->ranges;
  // Of this type, a target may first report a range and later its size.
  const auto known = memory->name == "sys_mem"
                         ? std::ranges::find(ranges, range.address, &MemoryRange::address)
                         : ranges.end();
  if (known == ranges.end()) {
    ranges.push_back(range);
  } else if (range.size != 0) {
    known->size = range.size;
  }
}

}  // namespace

std::uint64_t MemoryType::Size() const {
  std::uint64_t size = 0;
  for (const MemoryRange& range : ranges) size += range.size;
  return size;
}

std::optional<std::vector<MemoryType>> MemoryRangeReader::GetMemoryRange() && {
  const DumpLog& log = share_.log();
  if (!share_.SendCommand(share_.commands().GetQueryMemoryRangeCommand())) {
    log.Error().Print("Failed to send query_memory_range_command");
    return std::nullopt;
  }
  log.Info().Print("Send query_memory_range_command success");
  while (const auto report = share_.NextReport(kRangeReport)) {
    const auto types = share_.GetMember(*report, kRangeReport, "mem_type_num");
    if (!types || !AddRanges(report->peer, static_cast<std::int32_t>(*types))) {
      log.Error().Print("the report holds fewer ranges than it announces");
      return std::nullopt;
    }
    // Older targets have all in one report.
    if (share_.GetMember(*report, kRangeReport, "last").value_or(1) != 0) return std::move(memory_);
  }
  log.Error().Print("Failed to wait get_memory_range_command response");
  return std::nullopt;
}

bool MemoryRangeReader::AddRanges(std::string_view blocks, std::int32_t types) {
  edb::ByteReader reader(blocks);
  for (; types > 0 && reader.ok(); --types) {
    MemoryType& memory = TypeOf(reader.Number<std::uint32_t>());
    for (auto count = reader.Number<std::int32_t>(); count > 0 && reader.ok(); --count) {
      MemoryRange range;
      reader(range.address, range.size);
      AddRange(range, &memory);
    }
  }
  return reader.ok();
}

MemoryType& MemoryRangeReader::TypeOf(std::uint32_t id) {
  const auto known = std::ranges::find(memory_, id, &MemoryType::id);
  if (known != memory_.end()) return *known;
  return memory_.emplace_back(MemoryType{id, share_.swla().GetMemTypeString(id), {}});
}
