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
// A byte as people type it: spaces may stand anywhere, and the last two digits count. False for an
// empty text, for one with anything else in it and for one of more than 255 characters.
bool ParseHexByte(std::string_view text, std::uint8_t* value);
