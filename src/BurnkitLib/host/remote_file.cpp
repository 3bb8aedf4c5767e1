#include "BurnkitLib/host/remote_file.h"

#include <algorithm>
#include <array>

namespace burnkit {

bool IsRemoteFile(std::string_view path) {
  constexpr std::array<std::string_view, 3> kPrefixes = {"http://", "https://", "ftp://"};
  return std::any_of(kPrefixes.begin(), kPrefixes.end(),
                     [&](std::string_view prefix) { return path.starts_with(prefix); });
}

}  // namespace burnkit
