// What the programs of this folder have in common. Each feeds one kind of input from outside to the
// library's own reader: first the seeds, then whatever the fuzzer makes of them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The fuzzer's entry point. It returns 0; a fault ends the program.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, std::size_t size);

// Valid inputs, and a few that go another way.
std::vector<std::string> Seeds();

inline std::string_view TextOf(const uint8_t* data, std::size_t size) {
  return {reinterpret_cast<const char*>(data), size};
}
