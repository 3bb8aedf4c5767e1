// A caller's stop word, which another thread of his writes. Each function takes a null pointer.
#pragma once

#include <atomic>

#include "velk/stop_word.h"

// 0 without a word.
inline int ReadBootStop(const int* stop) {
  return stop != nullptr ? std::atomic_ref(*const_cast<int*>(stop)).load() : 0;
}

inline bool HoldsStop(const int* stop) { return ReadBootStop(stop) == BOOT_STOP; }

inline void ClearStopWord(int* stop) {
  if (stop != nullptr) std::atomic_ref(*stop).store(0);
}
