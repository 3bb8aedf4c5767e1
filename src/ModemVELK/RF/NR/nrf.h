// What the commands of the NR radio have in common: their requests and results are bytes as they
// are, and each answer tells first what became of the request.
#pragma once

#include <cstdint>

#include "VelkHandle/exchange.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_nr.h"
#include "velk/rf_nr.h"

VELK_RESULT NrfVerdict(const Exchange& exchange);

// The trace names `handler` when the answer can't be read.
constexpr Message VELK_NRF_TRANSACTION(std::uint32_t code, const char* handler = nullptr) {
  return {.request = modem_id::FT_NRF_TEST_REQ,
          .confirm = modem_id::FT_NRF_TEST_CNF,
          .operation = code,
          .verdict = NrfVerdict,
          .waiter = "NRF",
          .handler = handler};
}

// The whole of a command that wants nothing but the verdict. `param` is what PutParam takes.
template <class... Param>
VELK_RESULT VELK_NRf_SendCommandInternal(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                         std::uint32_t code, const Param&... param) {
  return Exchange(call, VELK_NRF_TRANSACTION(code)).PutParam(param...).Wait(Effective(ms_timeout));
}

// The same for one whose result stands in the answer.
VELK_RESULT AskNr(const CVELKFunLogSentry& call, std::uint32_t code, std::uint32_t ms_timeout,
                  const RawSource& req, const RawDestination& cnf);

// Hands the status of layer 1 out. VELK_FAILED unless it is 0.
VELK_RESULT ReadSyncStatus(Exchange& exchange, std::uint32_t* status);
VELK_RESULT JudgeSyncStatus(const Exchange& exchange, std::uint32_t status);
// VELK_FAILED, for a request in a mode that the command doesn't have.
VELK_RESULT RefuseMode(const Exchange& exchange, int mode);

// A target's database has a bandwidth as a union with a member for each spacing of subcarriers.
// These name it for the trace, below 6 GHz and above. Empty for a spacing that doesn't exist there.
const char* NRF_GetScsEnumName(std::uint32_t scs);
const char* NRF_GetFr2ScsEnumName(std::uint32_t scs);

// What the trace shows of a transmission: the member of its mode, then each carrier's bandwidth.
UnionMembers PuschMembers(const NRfTestCmd_StartPuschTxCaV7& req);
UnionMembers PuschMembers(const NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam& req);
// And of a reception on a route that the caller names.
UnionMembers ForcedMixRxMembers(const NRfTestCmd_StartMixRxCaV7& req);
