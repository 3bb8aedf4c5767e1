#include "System/descriptor.h"

#include <fcntl.h>
#include <pthread.h>
#include <unistd.h>

#include <mutex>
#include <vector>

namespace sys {
namespace {

struct Unshared {
  std::mutex lock;
  std::vector<int> files;
};

// Never destroyed: threads may still open files while the program exits.
Unshared& TheUnshared() {
  static Unshared& unshared = *new Unshared;
  return unshared;
}

void LeaveToParent() {
  std::vector<int>& files = TheUnshared().files;
  const int null = files.empty() ? -1 : open("/dev/null", O_RDWR | O_CLOEXEC);
  if (null >= 0) {
    for (const int file : files) dup3(null, file, O_CLOEXEC);
    close(null);
  }
  files.clear();
}

[[maybe_unused]] const int watched =
    pthread_atfork([] { TheUnshared().lock.lock(); }, [] { TheUnshared().lock.unlock(); },
                   [] {
                     LeaveToParent();
                     TheUnshared().lock.unlock();
                   });

}  // namespace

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

void KeepFromChildren(int file) {
  const std::lock_guard guard(TheUnshared().lock);
  TheUnshared().files.push_back(file);
}

void CloseUnshared(int file) {
  {
    const std::lock_guard guard(TheUnshared().lock);
    std::erase(TheUnshared().files, file);
  }
  close(file);
}

}  // namespace sys
