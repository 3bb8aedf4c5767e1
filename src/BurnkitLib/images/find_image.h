// Which file in a folder is a partition's image. Each of the three ways to load images has its own
// names for them.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "BurnkitLib/images/rom_file.h"

namespace burnkit {

// `file_name` is what a YAML layout says. A signed or a verified variant goes before the file
// itself. Nothing when none of them is there.
std::optional<std::string> FindNamedImage(const std::string& folder, const std::string& file_name);

// Beside a text layout the names of a partition's images begin in a usual way, but so do those of
// older builds, sums, notes and the like.
struct ImageChoice {
  std::string image;                 // has to load; empty when no name is surely an image's
  std::vector<std::string> guesses;  // only then, the best first: what doesn't load was none
};
// For each partition, out of all names in the layout's folder.
std::vector<ImageChoice> ChooseImages(const std::vector<std::string>& names,
                                      const std::vector<RomFile>& partitions);

// In a folder of files that are called like their partitions. A boot loader at the head of the
// list, and a main code image that stands alone, may have another name.
std::optional<std::string> FindImageByPartition(const std::string& folder,
                                                const std::vector<RomFile>& partitions,
                                                size_t index);

}  // namespace burnkit
