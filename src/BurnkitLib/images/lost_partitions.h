// Partitions that a line out of place takes out of a YAML layout's list. YAML sees nothing wrong in
// it, and the phone would go without them. Both functions throw as those of yaml_values.h do.
#pragma once

#include <yaml-cpp/yaml.h>

#include <string>

namespace burnkit {

// Such a line ends the list, and all that follows belongs to nothing.
void RefusePartitionsBehindList(const std::string& text);

// Without its own first line, or with too many blanks, the first partition becomes a part of the
// item before it.
void RefusePartitionsInHead(const YAML::Node& head);

}  // namespace burnkit
