// One thread at a time uses a handle's files. It is a mark of who that is and no mutex, since
// callbacks run under it. Its owner may take it again.
#pragma once

#include <atomic>
#include <thread>

#include "VelkHandle/family.h"
#include "VelkHandle/fun_log_sentry.h"

struct FatOwner final : IHandleState {
  std::atomic<std::thread::id> thread;
  std::atomic<int> waiting = 0;  // threads, which come before others
};

class FatApiLock {
 public:
  // Gives another thread as long as a request may take, if `waits`; else nobody waits for his turn.
  explicit FatApiLock(const CVELKFunLogSentry& call, bool waits = false);
  ~FatApiLock();
  FatApiLock(const FatApiLock&) = delete;
  FatApiLock& operator=(const FatApiLock&) = delete;

  // VELK_INVALID_HANDLE or VELK_BUSY when it isn't held.
  VELK_RESULT result() const { return result_; }

 private:
  FatOwner* taken_ = nullptr;  // by this object, and not by one around it
  VELK_RESULT result_ = VELK_SUCCESS;
};
