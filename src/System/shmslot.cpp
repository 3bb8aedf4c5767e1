#include "System/shmslot.h"

#include <fcntl.h>
#include <linux/futex.h>
#include <pthread.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <climits>
#include <cstddef>
#include <cstring>
#include <ctime>
#include <new>

#include "System/descriptor.h"
#include "System/system.h"
#include "System/wait.h"

namespace sys {

struct SlotControl {
  pthread_mutex_t mutex;
  // Waiters sleep on this counter. A condition variable won't do: a process that is killed while
  // it waits can block the others for good.
  std::atomic<std::uint32_t> changes;
  bool full;
  bool ready;

  SlotControl() : changes(0), full(false), ready(false) {
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    pthread_mutexattr_setpshared(&attributes, PTHREAD_PROCESS_SHARED);
    pthread_mutexattr_setrobust(&attributes, PTHREAD_MUTEX_ROBUST);
    pthread_mutex_init(&mutex, &attributes);
    pthread_mutexattr_destroy(&attributes);
  }

  void lock() {
    // After an owner's death all is well: each flag is set in one step, and `full` after the copy.
    if (pthread_mutex_lock(&mutex) == EOWNERDEAD) pthread_mutex_consistent(&mutex);
  }
  void unlock() { pthread_mutex_unlock(&mutex); }

  void WakeAll() {
    ++changes;
    syscall(SYS_futex, &changes, FUTEX_WAKE, INT_MAX, nullptr, nullptr, 0);
  }
};

// Tools of other makers know it too, from docs/relay.md.
static_assert(offsetof(SlotControl, mutex) == 0 && offsetof(SlotControl, changes) == 40 &&
              offsetof(SlotControl, full) == 44 && offsetof(SlotControl, ready) == 45);

namespace {

constexpr std::uint32_t kLengthSize = 4;

// Locks on two bytes of the file, which end with the process: who uses the memory, and who is its
// only reader.
enum : off_t { kUsers = 0, kOnlyReader = 1 };

bool LockByte(int file, off_t byte, short type, int operation = F_OFD_SETLK) {
  struct flock range {};
  range.l_type = type;
  range.l_start = byte;
  range.l_len = 1;
  int result;
  do {
    result = fcntl(file, operation, &range);
  } while (result != 0 && errno == EINTR);
  return result == 0;
}

std::uint8_t* Map(int file, std::size_t size) {
  void* memory = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
  return memory == MAP_FAILED ? nullptr : static_cast<std::uint8_t*>(memory);
}

// The control stands behind the message, where it is aligned.
std::size_t ControlPosition(std::uint32_t slot_size) { return (slot_size + 63) / 64 * 64; }
off_t MemorySize(std::uint32_t slot_size) {
  return ControlPosition(slot_size) + sizeof(SlotControl);
}

bool Create(int file, std::uint32_t slot_size) {
  const off_t size = MemorySize(slot_size);
  if (ftruncate(file, 0) != 0) return false;
  // Unlike ftruncate it fails when there is too little memory, where a later access would crash.
  errno = posix_fallocate(file, 0, size);
  if (errno != 0) return false;
  std::uint8_t* memory = Map(file, size);
  if (memory == nullptr) return false;
  new (memory + ControlPosition(slot_size)) SlotControl;
  munmap(memory, size);
  return true;
}

int CloseAndFail(int file) {
  const int error = errno;
  close(file);
  errno = error;
  return -1;
}

// Opens the memory as one of its users; whoever comes first makes it anew. -1 with errno.
int OpenMemory(const char* name, std::uint32_t slot_size) {
  FillStandardStreams();
  for (;;) {
    const int file = shm_open(name, O_RDWR | O_CREAT, 0600);
    if (file < 0) return -1;
    struct stat status {};
    // Whoever else made it could read all messages, or keep us waiting for the lock.
    if (fstat(file, &status) != 0 || status.st_uid != geteuid()) {
      errno = EACCES;
      return CloseAndFail(file);
    }
    if (LockByte(file, kUsers, F_WRLCK) && !Create(file, slot_size)) {
      const int error = errno;
      shm_unlink(name);
      errno = error;
      return CloseAndFail(file);
    }
    if (!LockByte(file, kUsers, F_RDLCK, F_OFD_SETLKW) || fstat(file, &status) != 0) {
      return CloseAndFail(file);
    }
    if (status.st_nlink != 0) return file;
    close(file);  // the last user has just removed it
  }
}

timespec TimeAfter(std::uint32_t ms) {
  const auto time = std::chrono::steady_clock::now() + std::chrono::milliseconds(ms);
  const std::int64_t nanoseconds = std::chrono::nanoseconds(time.time_since_epoch()).count();
  return {nanoseconds / 1'000'000'000, nanoseconds % 1'000'000'000};
}

}  // namespace

bool SharedSlot::Open(std::string_view name, std::uint32_t size, bool only_reader) {
  Close();
  name_ = "/" + std::string(name) + "_Map";
  file_ = OpenMemory(name_.c_str(), size);
  if (file_ < 0) {
    SetLastErrorFromErrno();
    return false;
  }
  KeepFromChildren(file_);
  size_ = size;
  cancelled_ = false;
  struct stat status {};
  if (only_reader && !LockByte(file_, kOnlyReader, F_WRLCK)) {
    SetLastError(kErrorBusy);
  } else if (fstat(file_, &status) != 0 || status.st_size != MemorySize(size)) {
    SetLastError(kErrorInvalidParameter);
  } else if (memory_ = Map(file_, MemorySize(size)); memory_ == nullptr) {
    SetLastErrorFromErrno();
  } else {
    madvise(memory_, MemorySize(size), MADV_DONTFORK);  // it would keep the locks, too
    control_ = reinterpret_cast<SlotControl*>(memory_ + ControlPosition(size));
    return true;
  }
  Close();
  return false;
}

void SharedSlot::Close() {
  if (memory_ != nullptr) munmap(memory_, MemorySize(size_));
  memory_ = nullptr;
  control_ = nullptr;
  if (file_ < 0) return;
  LockByte(file_, kUsers, F_UNLCK);
  if (LockByte(file_, kUsers, F_WRLCK)) shm_unlink(name_.c_str());  // nobody else uses it
  CloseUnshared(file_);
  file_ = -1;
}

std::int32_t SharedSlot::Write(const void* data, std::uint32_t length, std::uint32_t timeout_ms,
                               bool only_if_ready) {
  if (memory_ == nullptr || length == 0 || length > size_ - kLengthSize) return 0;
  Lock lock(*control_);
  if (only_if_ready && !control_->ready) return -1;
  std::memcpy(memory_, &length, kLengthSize);
  std::memcpy(memory_ + kLengthSize, data, length);
  control_->full = true;
  control_->WakeAll();
  const auto taken = [this] { return !control_->full; };
  if (WaitUntil(taken, &lock, timeout_ms) || taken()) return length;
  control_->full = false;
  return cancelled_ ? -1 : 0;
}

std::uint32_t SharedSlot::Read(void* buffer, std::uint32_t size) {
  if (memory_ == nullptr) return 0;
  Lock lock(*control_);
  if (!WaitUntil([this] { return control_->full; }, &lock, kForever)) return 0;
  std::uint32_t length;
  std::memcpy(&length, memory_, kLengthSize);
  length = std::min({length, size, size_ - kLengthSize});
  std::memcpy(buffer, memory_ + kLengthSize, length);
  control_->full = false;
  control_->WakeAll();
  return length;
}

void SharedSlot::SetReady(bool ready) {
  if (memory_ == nullptr) return;
  const Lock lock(*control_);
  control_->ready = ready;
}

void SharedSlot::Cancel() {
  cancelled_ = true;
  if (control_ != nullptr) control_->WakeAll();
}

// Waits, letting go of the lock meanwhile. False when the time is up or the calls are cancelled.
template <class Condition>
bool SharedSlot::WaitUntil(Condition condition, Lock* lock, std::uint32_t timeout_ms) {
  const timespec end = TimeAfter(timeout_ms);
  for (bool in_time = true;;) {
    const std::uint32_t seen = control_->changes;
    if (cancelled_) return false;
    if (condition()) return true;
    if (!in_time) return false;
    lock->unlock();
    in_time =
        syscall(SYS_futex, &control_->changes, FUTEX_WAIT_BITSET, seen,
                timeout_ms == kForever ? nullptr : &end, nullptr, FUTEX_BITSET_MATCH_ANY) == 0 ||
        errno != ETIMEDOUT;
    lock->lock();
  }
}

}  // namespace sys
