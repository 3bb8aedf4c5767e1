// Bytes as "01 AB" and back.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

std::string HexByteText(std::span<const std::uint8_t> bytes);
// Nothing when the text is anything but pairs of digits with one space after each.
std::optional<std::vector<std::uint8_t>> HexTextBytes(std::string_view text);
