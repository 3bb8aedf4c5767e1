// What the library knows and doesn't export.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace burnkit {

void PrintOSVersion();  // into the log

// The stored name of the first entry of a folder that fits. The last name in `pattern` may hold "*"
// and "?", and letter case doesn't matter in it.
std::optional<std::string> FindFileName(std::string_view pattern);

inline namespace Utility {

// The number at the beginning of a text, after any white space; 0 when there is none.
uint64_t HexTextToU64(const std::string& text);
uint64_t DecTextToU64(const std::string& text);

}  // namespace Utility
}  // namespace burnkit
