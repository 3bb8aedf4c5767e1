// A package as a layout, whose images are stretches of that one file.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "BurnkitLib/images/layout.h"

namespace burnkit {

// The caller's own types for images, by their names. The first of a name counts.
using ImgTypeTable = std::vector<std::pair<std::string, int>>;

// Reads the layout and loads its enabled images, whole or not at all. `package` refers to the file.
STATUS_E ParsePackage(const FileLoadUnit& package, const ImgTypeTable& types, const int* stop,
                      Layout* layout);

}  // namespace burnkit
