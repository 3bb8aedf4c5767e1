// Where a loaded library comes from.
#pragma once

#include <string>

namespace sys {

// The file of one that LoadLibrary has given, with all links followed. Empty when unknown.
std::string LibraryFile(void* library);

}  // namespace sys
