// What the library knows and doesn't export.
#pragma once

#include <cstdint>
#include <string>

#include "CommonUtility/handle_trace.h"

// For the map file of an NVRAM backup that has no checksum yet: puts it before the map, and "/data"
// before each name in it. False leaves the file as it was.
bool NVM_SetCheckSum(const HandleTrace& trace, const std::string& map_path, std::uint32_t checksum);
