#include "ModemVELK/RF/return_code.h"

#include <cstdint>

VELK_RESULT CheckReturnCode(const Exchange& exchange, const char* holder) {
  std::uint32_t result;
  if (!exchange.answer().Get("result", &result)) return VELK_FAILED;
  if (result == 1) return VELK_SUCCESS;
  exchange.trace().Error().Print(
      "%s::ReturnCodeConfirmMessageHandler() %s command response retcode is not %s. (%d)", holder,
      exchange.message().waiter, result == 2 ? "support" : "OK", static_cast<int>(result));
  return result == 2 ? VELK_NOT_IMPLEMENTED : VELK_FAILED;
}
