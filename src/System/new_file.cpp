#include "System/new_file.h"

#include "System/file.h"

namespace sys {

std::string MakeNewFile(const std::string& stem, const std::string& extension) {
  std::string path = stem + extension;
  for (int number = 1; Stream(OpenFile(path, "wx")) == nullptr && FileExists(path); ++number) {
    path = stem + '_' + std::to_string(number) + extension;
  }
  return path;
}

}  // namespace sys
