#include "ModemVELK/Files/fat_lock.h"

#include "ModemVELK/Files/fat_request.h"
#include "System/wait.h"
#include "VelkHandle/velk_handle.h"

FatApiLock::FatApiLock(const CVELKFunLogSentry& call, bool waits) {
  if (call.handle() == nullptr) {
    result_ = VELK_INVALID_HANDLE;
    return;
  }
  FatOwner& owner = call.handle()->Get<FatOwner>();
  const std::thread::id self = std::this_thread::get_id();
  if (owner.thread.load() == self) return;
  const auto take = [&] {
    std::thread::id nobody;
    return owner.thread.compare_exchange_strong(nobody, self);
  };
  bool is_taken = (waits || owner.waiting == 0) && take();
  if (waits && !is_taken) {
    ++owner.waiting;
    for (std::uint32_t ms = 0; !is_taken && ms < kFatTimeoutMs && !call.WasCanceled(); ++ms) {
      sys::Sleep(1);
      is_taken = take();
    }
    --owner.waiting;
  }
  if (is_taken) {
    taken_ = &owner;
  } else {
    call.trace().Error().Print("%s(): FAT API is occupired by another thread now.",
                               call.function());
    result_ = VELK_BUSY;
  }
}

FatApiLock::~FatApiLock() {
  if (taken_ != nullptr) taken_->thread = std::thread::id();
}
