// What the commands that the radios share have in common. Each answer tells first what became of
// the request.
#pragma once

#include <cstdint>

#include "ModemVELK/RF/return_code.h"
#include "VelkHandle/exchange.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_mmrf.h"
#include "velk/rf_mmrf.h"

inline VELK_RESULT MmrfVerdict(const Exchange& exchange) {
  return CheckReturnCode(exchange, "VELK_MMRFCMD_CNF");
}

// A command up to V5, whose records travel by the names of their members. The trace names `handler`
// when the answer can't be read.
constexpr Message MmrfCommand(std::uint32_t code, const char* handler = nullptr) {
  return {.request = modem_id::FT_MMRF_TEST_REQ,
          .confirm = modem_id::FT_MMRF_TEST_CNF,
          .operation = code,
          .verdict = MmrfVerdict,
          .waiter = "MMRF",
          .handler = handler};
}

// One from V7 on, whose records travel as they are.
constexpr Message VELK_MMRF_TRANSACTION(std::uint32_t code) {
  Message message = MmrfCommand(code);
  message.failure = "SendCommand fail!";
  return message;
}

// The whole of a command that wants nothing but the verdict. `param` is what PutParam takes.
template <class... Param>
VELK_RESULT VELK_MMRf_SendCommandInternal(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                          std::uint32_t code, const Param&... param) {
  return Exchange(call, VELK_MMRF_TRANSACTION(code)).PutParam(param...).Wait(Effective(ms_timeout));
}
