// Files for what a device sends, which may be keys: only the user may read them.
#pragma once

#include <string>

namespace sys {

// Makes an empty one. False when there is a file of that name already.
bool MakeOwnFile(const std::string& path);

// The same for a name after the time, where several devices may begin a file in the same second,
// also in several programs. When there is one of that name, a number follows `stem`. Gives the
// path, also when no file can be made.
std::string MakeNewFile(const std::string& stem, const std::string& extension);

}  // namespace sys
