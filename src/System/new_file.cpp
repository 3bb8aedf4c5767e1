#include "System/new_file.h"

#include <fcntl.h>
#include <unistd.h>

#include "System/file.h"

namespace sys {

bool MakeOwnFile(const std::string& path) {
  const int file =
      open(NativePath(path).c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
  if (file >= 0) close(file);
  return file >= 0;
}

std::string MakeNewFile(const std::string& stem, const std::string& extension) {
  std::string path = stem + extension;
  for (int number = 1; !MakeOwnFile(path) && FileExists(path); ++number) {
    path = stem + '_' + std::to_string(number) + extension;
  }
  return path;
}

}  // namespace sys
