#include "System/descriptor.h"

#include <fcntl.h>
#include <pthread.h>
#include <sys/stat.h>
#include <unistd.h>

#include <mutex>
#include <vector>

#include "System/fork.h"

namespace sys {
namespace {

struct File {
  int descriptor;
  struct stat opened;  // the host may have closed it, and use its number for a file of its own
};

bool IsStillOpen(const File& file) {
  struct stat now {};
  return fstat(file.descriptor, &now) == 0 && now.st_dev == file.opened.st_dev &&
         now.st_ino == file.opened.st_ino;
}

struct Unshared {
  std::mutex lock;
  std::vector<File> files;
};

// Never destroyed: threads may still open files while the program exits.
Unshared& TheUnshared() {
  static Unshared& unshared = *new Unshared;
  return unshared;
}

void LeaveToParent() {
  std::vector<File>& files = TheUnshared().files;
  const int null = files.empty() ? -1 : open("/dev/null", O_RDWR | O_CLOEXEC);
  if (null >= 0) {
    for (const File& file : files) {
      if (IsStillOpen(file)) dup3(null, file.descriptor, O_CLOEXEC);
    }
    close(null);
  }
  files.clear();
}

[[maybe_unused]] const int held =
    HoldWhileForking([]() -> std::mutex& { return TheUnshared().lock; });
[[maybe_unused]] const int watched = pthread_atfork(nullptr, nullptr, LeaveToParent);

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
  struct stat opened {};
  fstat(file, &opened);
  const std::lock_guard guard(TheUnshared().lock);
  TheUnshared().files.push_back({file, opened});
}

void CloseUnshared(int file) {
  {
    const std::lock_guard guard(TheUnshared().lock);
    std::erase_if(TheUnshared().files,
                  [file](const File& kept) { return kept.descriptor == file; });
  }
  close(file);
}

}  // namespace sys
