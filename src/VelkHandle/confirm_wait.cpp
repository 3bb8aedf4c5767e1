#include "VelkHandle/confirm_wait.h"

VELK_RESULT WaitConfirmMessage(const HandleTrace& trace, std::uint32_t timeout_ms,
                               std::int16_t token, const char* name, PendingConfirm& pending,
                               Confirm* confirm, const HandleTrace::Here& here) {
  switch (pending.Wait(timeout_ms, confirm)) {
    case PendingConfirm::Result::kTimeout:
      trace.Error(here).Print("%s(token=%d): WaitForMultipleObjects() timeout!", name, token);
      return VELK_TIMEOUT;
    case PendingConfirm::Result::kCanceled:
      trace.Warning(here).Print("%s(token=%d): Cancel!", name, token);
      return VELK_CANCELED;
    case PendingConfirm::Result::kConfirmed:
      break;
  }
  return VELK_SUCCESS;
}
