// Small services of the host.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace burnkit {

// The path of the library's file; the settings files lie beside it.
const std::string& LoadPath();
// A relative path counts from the library's folder.
std::string ResolveLibraryPath(const std::string& path);

// Calls `found` with the name of every file whose path begins with `prefix` ("images/" lists a
// folder), until `stop` asks to end. False when the folder can't be listed.
bool GetFileList(std::string_view prefix, const std::function<void(const std::string& name)>& found,
                 const int* stop);

// What the download agent is told about the host: the local time, two hexadecimal digits each for
// year, month, day, hour, minute and second, and an address that is always zero.
namespace Utility {
std::string GetSystemTime();
}
std::string GetMACAddr();

// The number that a text begins with, after blanks; 0 without one.
uint64_t HexTextToU64(std::string_view text);
uint64_t DecTextToU64(std::string_view text);

// ASCII letters only.
std::string ToUpper(std::string_view text);

}  // namespace burnkit
