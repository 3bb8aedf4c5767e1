// A file that is named after the time, where several devices may begin one in the same second, also
// in several programs.
#pragma once

#include <string>

namespace sys {

// Makes an empty file. When there is one of that name, a number follows `stem`. Gives the path,
// also when no file can be made.
std::string MakeNewFile(const std::string& stem, const std::string& extension);

}  // namespace sys
