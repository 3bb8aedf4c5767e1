// A YAML file that describes a board's DRAM.
#pragma once

#include <string>

#include "burnkit/dram.h"

namespace burnkit {

// Whole or not at all; the last-error message says what is wrong with its contents.
STATUS_E LoadDramConfigFile(const std::string& path, ExternalMemorySetting* setting);

}  // namespace burnkit
