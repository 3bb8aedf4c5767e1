// The headers at the start of signed files: a run of blocks, the first of which describes the file.
#pragma once

#include <cstdint>
#include <span>

namespace burnkit {

enum GFHType : uint16_t {
  GFH_FILE_INFO,
  GFH_TOOL_AUTH_v1 = 5,
};

// Empty when the file has no such headers, or they aren't sound, or the block isn't among them.
std::span<const uint8_t> FindGFHBlock(std::span<const uint8_t> file, GFHType type);

}  // namespace burnkit
