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
