// A byte in hexadecimal, as people type it.
#pragma once

#include <cstdint>
#include <string_view>

// Spaces may stand anywhere, and the last two digits count. False for an empty text, for one with
// anything else in it and for one of more than 255 characters.
bool ParseHexByte(std::string_view text, std::uint8_t* value);
