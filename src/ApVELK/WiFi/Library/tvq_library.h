// The Wi-Fi test library as a file: its functions, version and date. It is never unloaded.
//
// Any thread may call.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "CommonUtility/handle_trace.h"

// Loads the library when it isn't yet. Null, with a line in the trace, when it or the function is
// missing.
void* FindTvqFunction(const HandleTrace& trace, const char* name);

// Neither loads it: until then the numbers are 0 and the date is empty.

// Major, minor, build and revision: the numbers behind ".so" in the name of its file.
std::array<std::uint32_t, 4> GetTvqDllVer();
// When its file was written.
std::string GetTvqDllBuildDate();
