// Small services of the host.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace burnkit {

// A relative path counts from the library's folder, where the settings files lie.
std::string ResolveLibraryPath(const std::string& path);

// Calls `found` with the name of every file whose path begins with `prefix` ("images/" lists a
// folder), until the caller's stop word ends it. False when the folder can't be listed.
bool GetFileList(std::string_view prefix, const std::function<void(const std::string& name)>& found,
                 const int* stop);

// What download agents are told of the host: the local time, each of year, month, day, hour, minute
// and second in one byte, and an address that is always 0.
uint64_t GetSystemTime();
uint64_t GetMACAddr();

// ASCII letters only.
std::string ToUpper(std::string_view text);

}  // namespace burnkit
