// Small services of the host that the system layer doesn't have in this form.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace burnkit {

// A relative path counts from the library's folder, where the settings files lie.
std::string ResolveLibraryPath(const std::string& path);

// The folder itself, or the full path of the one that holds a file; without a slash at its end.
std::string GetFileFolder(std::string_view path);

// Calls `found` with the name of every file whose path begins with `prefix` ("images/" lists a
// folder), until the caller's stop word ends it. False when nothing at all begins like that, or
// the folder can't be listed.
bool GetFileList(std::string_view prefix, const std::function<void(const std::string& name)>& found,
                 const int* stop);

// What download agents are told as the host's address: always 0.
uint64_t GetMACAddr();

inline namespace Utility {

// What they are told as its time: each of year, month, day, hour, minute and second in one byte.
uint64_t GetSystemTime();

// ASCII letters only.
std::string ToUpper(std::string_view text);

}  // namespace Utility
}  // namespace burnkit
