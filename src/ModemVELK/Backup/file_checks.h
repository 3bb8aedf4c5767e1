// Whether files are there, on this machine and on the target.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ModemVELK/Files/target_fat.h"
#include "System/file.h"

// All but the folders whose names match; of a link the link itself.
std::vector<sys::FolderEntry> FindPcFiles(const std::string& folder, const std::string& pattern);
// The size of a file that can be read.
std::optional<std::uint64_t> CheckIfPCFileExistOnlyOne(const std::string& path);
// False too for one that can't be listed.
bool CheckIfFolderEmpty(const std::string& folder);

// The name in the path may be a pattern. A find that fails has found none.
std::size_t GetTargetMatchedFilesNum(TargetFat& fat, std::string_view path);
// The size of the one file that matches, if the target spells it just so.
std::optional<std::int32_t> CheckIfTargetFileExistOnlyOne(TargetFat& fat, std::string_view path);
