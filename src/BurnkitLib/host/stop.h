// The caller's stop word.
#pragma once

#include <atomic>

#include "burnkit/types.h"

namespace burnkit {

// Whether another thread of the caller asks the running call to end with S_STOP. `stop` may be
// null.
inline bool IsStopRequested(const int* stop) {
  return stop &&
         std::atomic_ref<int>(*const_cast<int*>(stop)).load(std::memory_order_relaxed) == BOOT_STOP;
}

// Every long call begins with this.
inline void ClearStop(int* stop) {
  if (stop) std::atomic_ref<int>(*stop).store(0, std::memory_order_relaxed);
}

}  // namespace burnkit
