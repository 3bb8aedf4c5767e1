#include "System/descriptor.h"

#include <fcntl.h>
#include <unistd.h>

namespace sys {

void FillStandardStreams() {
  for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) {
    if (fcntl(stream, F_GETFD) >= 0) continue;
    // It gets the lowest number that is free. Programs that the host starts have it, too.
    const int null = open("/dev/null", O_RDWR);
    if (null > STDERR_FILENO) close(null);  // another thread was faster
  }
}

int OpenDescriptor(const std::string& path, int flags, mode_t mode) {
  FillStandardStreams();
  return open(path.c_str(), flags | O_CLOEXEC, mode);
}

}  // namespace sys
