#include "Utilities/MemoryDump/dump_target.h"

#include <algorithm>
#include <cstring>

namespace {

std::string Words(std::initializer_list<std::size_t> values) {
  std::string bytes;
  for (const std::size_t value : values) {
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(value >> shift);
  }
  return bytes;
}

std::uint32_t WordAt(std::string_view bytes, std::size_t offset) {
  std::uint32_t value;
  std::memcpy(&value, bytes.substr(offset, sizeof value).data(), sizeof value);
  return value;
}

}  // namespace

std::vector<std::string> DumpTarget::Answer(std::uint8_t type, std::string_view content) const {
  std::vector<Report> reports;
  if (type == 0x31) reports = ListRanges();
  if (type == 0x32) reports = Read(content);
  if (type == 0x33) reports = {DescribeSwla()};
  std::vector<std::string> contents;
  for (Report& report : reports) {
    if (damage) damage(report);
    contents.push_back(
        Words({0, 0, 0, report.id, report.local.size() | report.peer.size() << 16, 0, 0}) +
        report.local + report.peer);
  }
  return contents;
}

// One report for each range; which is the last, only later generations say.
std::vector<DumpTarget::Report> DumpTarget::ListRanges() const {
  if (generation_ == 90) {
    std::string blocks;
    for (const auto& [type, address, content, missing] : memory) {
      blocks += Words({type, 1, address, content.size() + missing});
    }
    return {{700, Words({memory.size()}), blocks}};
  }
  std::vector<Report> reports;
  for (const auto& [type, address, content, missing] : memory) {
    reports.push_back({700, Words({1, reports.size() + 1 == memory.size()}),
                       Words({type, 1, address, content.size() + missing})});
  }
  return reports;
}

DumpTarget::Report DumpTarget::DescribeSwla() const {
  if (generation_ == 92) return {702, Words({swla_header.size()}), swla_header + "more"};
  return {702, swla_header.substr(12) + "more", ""};
}

std::vector<DumpTarget::Report> DumpTarget::Read(std::string_view command) const {
  const std::uint32_t address = WordAt(command, 0);
  const std::uint32_t type = WordAt(command, 12);
  const auto range = std::ranges::find_if(memory, [&](const Range& candidate) {
    return candidate.type == type && candidate.address == address &&
           candidate.content.size() + candidate.missing == WordAt(command, 4);
  });
  if (range == memory.end()) return {};
  const std::size_t chunk = WordAt(command, 8);
  std::uint8_t token = command[17];
  std::vector<Report> reports;
  for (std::size_t at = 0; at < range->content.size(); at += chunk) {
    const std::string bytes = range->content.substr(at, chunk);
    reports.push_back({701, Words({token++, address + at, bytes.size(), type}), bytes});
  }
  return reports;
}
