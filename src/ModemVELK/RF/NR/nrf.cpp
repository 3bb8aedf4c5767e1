#include "ModemVELK/RF/NR/nrf.h"

#include <algorithm>

#include "ModemVELK/RF/return_code.h"

namespace {

template <class Normal, class Force>
UnionMembers PuschMembers(std::uint8_t mode, const char* normal_name, const Normal& normal,
                          const char* force_name, const Force& force, const Force& sfft) {
  switch (mode) {
    case NRF_PUSCH_NORMAL: {
      UnionMembers members{normal_name};
      const std::size_t count = std::min<std::size_t>(normal.ulCCNum, std::size(normal.carrier));
      for (const auto& carrier : std::span(normal.carrier, count)) {
        members.push_back(NRF_GetScsEnumName(carrier.txScs));
      }
      return members;
    }
    case NRF_PUSCH_FORCE:
      return {force_name, NRF_GetScsEnumName(force.txScs)};
    case NRF_PUSCH_SFFT_WITH_RX_ROUTE:
      return {"sfftPuschTxReq", NRF_GetScsEnumName(sfft.txScs)};
    default:
      return {};
  }
}

}  // namespace

VELK_RESULT NrfVerdict(const Exchange& exchange) {
  const VELK_RESULT result = CheckReturnCode(exchange, "VELK_NRFCMD_CNF");
  if (result == VELK_FAILED) exchange.trace().Error().Print("VELK_FAILED");
  return result;
}

VELK_RESULT AskNr(const CVELKFunLogSentry& call, std::uint32_t code, std::uint32_t ms_timeout,
                  const RawSource& req, const RawDestination& cnf) {
  return Exchange(call, VELK_NRF_TRANSACTION(code))
      .Require(!cnf.is_null)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

VELK_RESULT ReadSyncStatus(Exchange& exchange, std::uint32_t* status) {
  if (exchange.GetParam(status, {"NRfTestResult_CommonStatus"}) != VELK_SUCCESS) return exchange;
  return JudgeSyncStatus(exchange, *status);
}

VELK_RESULT JudgeSyncStatus(const Exchange& exchange, std::uint32_t status) {
  if (status == 0) return VELK_SUCCESS;
  exchange.trace().Error().Print("L1 sync status(%d) != SUCCESS(0)", static_cast<int>(status));
  return VELK_FAILED;
}

VELK_RESULT RefuseMode(const Exchange& exchange, int mode) {
  exchange.trace().Error().Print("%s(): Not Support this mode: %d!", exchange.function(), mode);
  return VELK_FAILED;
}

const char* NRF_GetScsEnumName(std::uint32_t scs) {
  switch (scs) {
    case NRF_SCS_15KHZ:
      return "scs_15_enum";
    case NRF_SCS_30KHZ:
      return "scs_30_enum";
    case NRF_SCS_60KHZ:
      return "scs_60_enum";
    default:
      return "";
  }
}

const char* NRF_GetFr2ScsEnumName(std::uint32_t scs) {
  switch (scs) {
    case NRF_SCS_60KHZ:
      return "fr2_scs_60_enum";
    case NRF_SCS_120KHZ:
      return "fr2_scs_120_enum";
    case NRF_SCS_240KHZ:
      return "fr2_scs_240_enum";
    default:
      return "";
  }
}

UnionMembers PuschMembers(const NRfTestCmd_StartPuschTxCaV7& req) {
  const auto& input = req.puschTxInput;
  return PuschMembers(req.puschOpMode, "normalPuschTxReq", input.normalPuschTxReq,
                      "forcePuschTxReq", input.forcePuschTxReq, input.sfftPuschTxReq);
}

UnionMembers PuschMembers(const NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam& req) {
  const auto& input = req.puschTxInput;
  return PuschMembers(req.puschOpMode, "normalPuschMcTxReq", input.normalPuschMcTxReq,
                      "forcePuschMcTxReq", input.forcePuschMcTxReq, input.sfftPuschTxReq);
}

UnionMembers ForcedMixRxMembers(const NRfTestCmd_StartMixRxCaV7& req) {
  return {"forceRsrpRsrqCmd", NRF_GetScsEnumName(req.mixRxInput.forceRsrpRsrqCmd.trxScs)};
}
