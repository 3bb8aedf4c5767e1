// Where users put files that the library prefers to its own.
#pragma once

#include <string>

// share/velk/ beside the library, with a slash at its end. Change it before other threads start.
std::string& DataFolder();
