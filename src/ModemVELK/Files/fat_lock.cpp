#include "ModemVELK/Files/fat_lock.h"

#include "CommonUtility/stop_word.h"
#include "System/wait.h"
#include "VelkHandle/velk_handle.h"

FatApiLock::FatApiLock(const CVELKFunLogSentry& call, std::uint32_t wait_ms) {
  if (call.handle() == nullptr) {
    result_ = VELK_INVALID_HANDLE;
    return;
  }
  FatOwner& owner = call.handle()->Get<FatOwner>();
  const std::thread::id self = std::this_thread::get_id();
  std::thread::id holder;
  for (std::uint32_t ms = 0; !owner.thread.compare_exchange_strong(holder, self); ++ms) {
    if (holder == self) return;
    if (ms == wait_ms || call.WasCanceled() || HoldsStop(call.stop())) {
      call.trace().Error().Print("%s(): FAT API is occupired by another thread now.",
                                 call.function());
      result_ = ms == wait_ms        ? VELK_BUSY
                : call.WasCanceled() ? VELK_CANCELED
                                     : VELK_STOPPED_BY_USER;
      return;
    }
    sys::Sleep(1);
    holder = {};
  }
  taken_ = &owner;
}

FatApiLock::~FatApiLock() {
  if (taken_ != nullptr) taken_->thread = std::thread::id();
}
