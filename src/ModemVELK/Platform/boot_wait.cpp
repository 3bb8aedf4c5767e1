#include "ModemVELK/Platform/boot_wait.h"

#include <atomic>
#include <memory>

#include "VelkHandle/timeout.h"

namespace {

constexpr int kSkipWait = 0xEEEE;

}  // namespace

VELK_RESULT BootWait::Repeat(const Attempt& attempt) {
  VELK_HANDLE& handle = *call_.handle();
  const HandleTrace& trace = handle.trace();
  for (unsigned number = 0;; ++number) {
    const int word = StopWord();
    if (word == BOOT_STOP) {
      trace.Error().Print("%s(): p_bootstop=BOOT_STOP.", call_.function());
      return VELK_BOOT_STOPPED;
    }
    skipped_ = word == kSkipWait;
    if (skipped_) return VELK_SUCCESS;

    const Clock::time_point begin = Clock::now();
    const std::uint32_t length = attempt.timeout_ms(number);
    const VELK_RESULT result = attempt.make(handle.index(), length);
    if (result == VELK_SUCCESS || result == VELK_INVALID_HANDLE) return result;
    // An attempt that begins after the cancel doesn't notice it.
    if (attempt.heeds_cancel && handle.confirms().cancel_mark() != call_.cancel_mark()) {
      return VELK_CANCELED;
    }
    if (watches_ && QueryModemState(handle, modem_) != VELK_SUCCESS) return VELK_FAILED;
    const auto total = std::chrono::milliseconds(timeout_ms_);
    if (Clock::now() - start_ > total) {
      trace.Error().Print("%s(): wait for target ready timeout! (%u ms)", call_.function(),
                          timeout_ms_);
      return VELK_BOOT_TIMEOUT;
    }
    if (result != VELK_TIMEOUT) {
      // It failed at once, and so would the next one. The port of a target that starts anew goes
      // and comes back; the next attempt opens it again.
      handle.session().DisconnectVelkComm();
      const auto attempt_end =
          begin + std::chrono::milliseconds(GetEffectiveTimeout(handle, length));
      Pause(std::min(attempt_end, start_ + total));
    }
  }
}

bool BootWait::Watch(std::uint32_t modem) {
  VELK_HANDLE& handle = *call_.handle();
  modem_ = modem;
  watches_ = CanQueryModemState(handle);
  return !watches_ || QueryModemState(handle, modem_) == VELK_SUCCESS;
}

int BootWait::StopWord() const {
  if (bootstop_ == nullptr) return 0;
  return std::atomic_ref(*const_cast<int*>(bootstop_)).load(std::memory_order_relaxed);
}

// Nothing answers this token: the wait ends early only when the handle's calls are cancelled.
void BootWait::Pause(Clock::time_point end) const {
  const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now());
  if (left.count() <= 0) return;
  cb_map& confirms = call_.handle()->confirms();
  const CCallbackTokenSentry token(&confirms);
  const auto pause = std::make_shared<PendingConfirm>();
  confirms.InstallCb(token.token(), {}, pause, confirms.cancel_mark());
  Confirm none;
  pause->Wait(static_cast<std::uint32_t>(left.count()), &none);
}
