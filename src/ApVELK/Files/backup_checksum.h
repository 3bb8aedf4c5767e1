// The checksum of an NVRAM backup's data file, which the map file has in its first four bytes.
// The trace learns why a function fails.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "CommonUtility/handle_trace.h"

std::optional<std::uint32_t> FileOp_ComputeCheckSum(const HandleTrace& trace,
                                                    const std::string& data_path);
std::optional<std::uint32_t> FileOp_GetCheckSum(const HandleTrace& trace,
                                                const std::string& map_path);
// Whether both can be had, and are the same.
bool NVM_IsCheckSum(const HandleTrace& trace, const std::string& map_path,
                    const std::string& data_path);

// For a map file that has none yet: puts the checksum before it, and "/data" before each name in
// it. False leaves the file as it was.
bool NVM_SetCheckSum(const HandleTrace& trace, const std::string& map_path, std::uint32_t checksum);
