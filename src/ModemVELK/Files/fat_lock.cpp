#include "ModemVELK/Files/fat_lock.h"

#include "VelkHandle/velk_handle.h"

FatApiLock::FatApiLock(const CVELKFunLogSentry& call) {
  if (call.handle() == nullptr) {
    result_ = VELK_INVALID_HANDLE;
    return;
  }
  FatOwner& owner = call.handle()->Get<FatOwner>();
  std::thread::id holder;
  if (owner.thread.compare_exchange_strong(holder, std::this_thread::get_id())) {
    taken_ = &owner;
  } else if (holder != std::this_thread::get_id()) {
    call.trace().Error().Print("%s(): FAT API is occupired by another thread now.",
                               call.function());
    result_ = VELK_BUSY;
  }
}

FatApiLock::~FatApiLock() {
  if (taken_ != nullptr) taken_->thread = std::thread::id();
}
