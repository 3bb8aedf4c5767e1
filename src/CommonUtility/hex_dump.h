// Bytes as text for the trace, 16 to a line. All traffic passes here while it is traced, so it is
// written without printf.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>

// Appends "01 AB " for 01 AB.
void AppendHexBytes(std::span<const std::uint8_t> bytes, std::string* text);

// Lines like "\t00000010: 01 AB ...\n"; lines of zeros are gathered into one.
std::string PortableHexDumpToString(const void* data, std::size_t length);

// Every row, in a block that the caller frees with free(): 60 characters each, 78 with the
// characters beside the bytes. Null when there is nothing to show or no memory.
char* PortableHexDumpAlloc(const void* data, std::size_t length, bool with_text);
