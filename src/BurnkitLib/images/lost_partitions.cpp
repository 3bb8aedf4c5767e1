#include "BurnkitLib/images/lost_partitions.h"

#include <algorithm>
#include <sstream>

#include "BurnkitLib/host/yaml_values.h"

namespace burnkit {
namespace {

bool IsPartition(const YAML::Node& item) {
  return item.IsMap() && item["partition_name"].IsDefined();
}

}  // namespace

// The list ends at the first line that begins to the left of its last item's keys. Partitions show
// behind it by their own keys; a note does no harm, and another document is meant to be one.
void RefusePartitionsBehind(const YAML::Node& list, const std::string& text) {
  const YAML::Mark last = list[list.size() - 1].Mark();
  YAML::Mark end = YAML::Mark::null_mark();
  std::istringstream lines(text);
  std::string line;
  for (int number = 0; std::getline(lines, line); ++number) {
    const int column = static_cast<int>(line.find_first_not_of(" \t\r"));
    if (number <= last.line || column < 0 || line[column] == '#') continue;
    if (line.substr(0, line.find_first_of(" \t\r")) == "---") return;
    if (end.is_null() && column < last.column) end.line = number;
    if (!end.is_null() && line.find("partition_") != line.npos) {
      throw YAML::RepresentationException(end, "this belongs to no partition");
    }
  }
}

void RefusePartitionsIn(const YAML::Node& head) {
  const YAML::Node info = head["info"];
  if (IsPartition(head) || std::ranges::any_of(info, IsPartition)) {
    yaml_values::Refuse(head, "the first partition is no item of the list");
  }
}

}  // namespace burnkit
