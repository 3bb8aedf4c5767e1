// The service through which a modem that speaks MIPC hands out files, and its operations.
#pragma once

#include <cstdint>

inline constexpr std::uint16_t kMipcFileService = 115;

inline constexpr std::uint32_t kMipcFileName = 0;
inline constexpr std::uint32_t kMipcFileSize = 1;
inline constexpr std::uint32_t kMipcFileContent = 2;
