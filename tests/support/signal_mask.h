// What a program or a thread that is started here would inherit.
#pragma once

#include <pthread.h>

#include <csignal>

inline bool IsBlocked(int signal) {
  sigset_t blocked;
  pthread_sigmask(SIG_BLOCK, nullptr, &blocked);
  return sigismember(&blocked, signal) == 1;
}
