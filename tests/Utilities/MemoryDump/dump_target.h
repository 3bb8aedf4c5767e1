// A target that answers the commands of a memory dump.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class DumpTarget {
 public:
  explicit DumpTarget(int generation) : generation_(generation) {}

  struct Range {
    std::uint32_t type;
    std::uint32_t address;
    std::string content;
    std::uint32_t missing = 0;  // bytes that it announces besides, and never sends
  };
  std::vector<Range> memory;
  std::string swla_header;  // as it stands in the file

  struct Report {
    std::uint32_t id;
    std::string local;
    std::string peer;
  };
  std::function<void(Report& report)> damage;

  // The contents of the frames that answer a command of this type.
  std::vector<std::string> Answer(std::uint8_t type, std::string_view content) const;

 private:
  std::vector<Report> ListRanges() const;
  Report DescribeSwla() const;
  std::vector<Report> Read(std::string_view command) const;

  const int generation_;
};
