// relay_tool NAME: asks the target behind that relay for a sign of life, and waits for the answer.
// It knows the relay from docs/relay.md alone.
#define _GNU_SOURCE
#include <errno.h>
#include <fcntl.h>
#include <limits.h>
#include <linux/futex.h>
#include <pthread.h>
#include <stdatomic.h>
#include <stdbool.h>
#include <stdint.h>
#include <stdio.h>
#include <string.h>
#include <sys/mman.h>
#include <sys/syscall.h>
#include <unistd.h>

struct Slot {
  uint32_t length;
  char bytes[65532];
  pthread_mutex_t mutex;
  _Atomic uint32_t changes;
  bool full;
  bool ready;
};

static struct Slot* Attach(const char* relay, const char* port) {
  char name[256];
  snprintf(name, sizeof name, "/%s_%s_Map", relay, port);
  const int file = shm_open(name, O_RDWR, 0);
  struct flock use = {.l_type = F_RDLCK, .l_len = 1};
  if (file < 0 || fcntl(file, F_OFD_SETLKW, &use) != 0) return NULL;
  void* const slot = mmap(NULL, sizeof(struct Slot), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
  return slot == MAP_FAILED ? NULL : slot;  // the file stays open, and with it the lock
}

static void Lock(struct Slot* slot) {
  if (pthread_mutex_lock(&slot->mutex) == EOWNERDEAD) pthread_mutex_consistent(&slot->mutex);
}

static void Tell(struct Slot* slot) {
  ++slot->changes;
  syscall(SYS_futex, &slot->changes, FUTEX_WAKE, INT_MAX, NULL, NULL, 0);
}

static void WaitUntil(struct Slot* slot, bool full) {
  while (slot->full != full) {
    const uint32_t seen = slot->changes;
    pthread_mutex_unlock(&slot->mutex);
    syscall(SYS_futex, &slot->changes, FUTEX_WAIT, seen, NULL, NULL, 0);
    Lock(slot);
  }
}

int main(int argc, char** argv) {
  static const char kRequest[] =
      "\x55\x00\x12\x64\x03\x00\xC8\x00\x01\x00\x08\x00\x00\x00\x01\x00\x08\x00\x01\x80\x08\x00"
      "\x61";
  static const char kAnswer[] = "\x01\x80\x09";  // the token and the id
  struct Slot* const received = argc == 2 ? Attach(argv[1], "PORT0") : NULL;
  struct Slot* const sent = argc == 2 ? Attach(argv[1], "PORT1") : NULL;
  if (received == NULL || sent == NULL) return 1;

  Lock(received);
  received->ready = true;
  pthread_mutex_unlock(&received->mutex);

  Lock(sent);
  if (!sent->ready) return 1;
  sent->length = sizeof kRequest - 1;
  memcpy(sent->bytes, kRequest, sent->length);
  sent->full = true;
  Tell(sent);
  WaitUntil(sent, false);
  pthread_mutex_unlock(&sent->mutex);

  for (bool is_answered = false; !is_answered;) {
    Lock(received);
    WaitUntil(received, true);
    is_answered = memmem(received->bytes, received->length, kAnswer, sizeof kAnswer) != NULL;
    received->full = false;
    Tell(received);
    pthread_mutex_unlock(&received->mutex);
  }
  return 0;
}
