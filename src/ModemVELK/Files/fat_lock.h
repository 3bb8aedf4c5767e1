// One thread at a time uses a handle's files. It is a mark of who that is and no mutex, since
// callbacks run under it. Its owner may take it again: what goes through many files holds it
// throughout, so that no other thread ends it half way.
#pragma once

#include <atomic>
#include <cstdint>
#include <thread>

#include "VelkHandle/family.h"
#include "VelkHandle/fun_log_sentry.h"

struct FatOwner final : IHandleState {
  std::atomic<std::thread::id> thread;
};

class FatApiLock {
 public:
  // What goes through many files waits as long as another thread's request may take. All else
  // waits for nobody.
  static constexpr std::uint32_t kForManyFilesMs = 10000;
  explicit FatApiLock(const CVELKFunLogSentry& call, std::uint32_t wait_ms = 0);
  ~FatApiLock();
  FatApiLock(const FatApiLock&) = delete;
  FatApiLock& operator=(const FatApiLock&) = delete;

  // When it isn't held: VELK_INVALID_HANDLE, VELK_BUSY or, if a wait was ended, VELK_CANCELED or
  // VELK_STOPPED_BY_USER.
  VELK_RESULT result() const { return result_; }

 private:
  FatOwner* taken_ = nullptr;  // by this object, and not by one around it
  VELK_RESULT result_ = VELK_SUCCESS;
};
