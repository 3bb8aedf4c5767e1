// The values of a YAML layout, beside those of yaml_values.h. People write such files by hand: what
// can be meant is taken, and a slip that would pass for something else throws.
#pragma once

#include <cstdint>
#include <string>

#include "BurnkitLib/host/yaml_values.h"

namespace burnkit::yaml_values {

// Of equal keys the first would count, though somebody may have changed the other one.
void RefuseDoubleKeys(const YAML::Node& map);

YAML::Node List(const YAML::Node& map, const char* key);  // never empty
// An address or a size: half of a misspelt one would put an image elsewhere.
uint64_t WholeNumber(const YAML::Node& map, const char* key);
bool Flag(const YAML::Node& map, const char* key);

// Without the key false, and empty.
bool OptionalFlag(const YAML::Node& map, const char* key);
std::string OptionalText(const YAML::Node& map, const char* key);

}  // namespace burnkit::yaml_values
