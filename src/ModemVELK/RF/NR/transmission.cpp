// Test transmissions of the NR radio.
#include "ModemVELK/RF/NR/nrf.h"
#include "messages/modem/rf_nr.h"

namespace {

template <class Request>
VELK_RESULT StartPusch(const CVELKFunLogSentry& call, std::uint32_t code, std::uint32_t ms_timeout,
                       const Request* req, std::uint32_t* status) {
  return Exchange(call, VELK_NRF_TRANSACTION(code))
      .Need(req, status)
      .Then([=](const Exchange& exchange) {
        exchange.trace().Info().Print(
            "req->puschOpMode = %d (0:normal, 1:force, 2:sfftWithRxRoute)", req->puschOpMode);
      })
      .PutParam(req, {.members = [=] { return PuschMembers(*req); }})
      .Wait(Effective(ms_timeout))
      .GetParam(status, {"NRfTestResult_CommonStatus"});
}

VELK_RESULT ReadDlFreq(Exchange& exchange, NRfTestResult_GetDlFreqV7* cnf) {
  modem::NRfTestResult_GetDLFreqV7 told;
  if (exchange.GetParam(&told) != VELK_SUCCESS) return exchange;
  *cnf = {told.status.l1cStatus, told.dlFreq};
  return JudgeSyncStatus(exchange, cnf->status);
}

VELK_RESULT CheckUpdateMode(const Exchange& exchange, const NRfTestCmd_TRX_Updt_ReqParam* req) {
  return req->opMode <= 1 ? VELK_SUCCESS : RefuseMode(exchange, req->opMode);
}

}  // namespace

VELK_RESULT VELK_NRf_TestStop_V7_r(int handle, uint32_t ms_timeout) {
  return VELK_NRf_SendCommandInternal({handle, __func__}, ms_timeout, NL1TST_VELK_CMD_STOP);
}

VELK_RESULT VELK_NRf_ResetCounter_r(int handle, uint32_t ms_timeout) {
  return VELK_NRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                      NL1TST_VELK_CMD_RESET_COUNTER);
}

VELK_RESULT VELK_NRf_TxPusch_V7_r(int handle, uint32_t ms_timeout,
                                  const NRfTestCmd_StartPuschTxCaV7* req, uint32_t* status) {
  return StartPusch({handle, __func__}, NL1TST_VELK_CMD_START_PUSCH_TX, ms_timeout, req, status);
}

VELK_RESULT VELK_NRf_TxPusch_V8(int handle, uint32_t ms_timeout,
                                const NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam* req,
                                uint32_t* status) {
  return StartPusch({handle, __func__}, NL1TST_VELK_CMD_START_PUSCH_TX_MC, ms_timeout, req, status);
}

VELK_RESULT VELK_NRf_GetPuschTxDLFreq_V7_r(int handle, uint32_t ms_timeout,
                                           const NRfTestCmd_GetDlFreqV7* req,
                                           NRfTestResult_GetDlFreqV7* cnf) {
  Exchange exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_GET_DL_FREQ));
  if (exchange.Need(cnf).PutParam(req).Wait(Effective(ms_timeout)) == VELK_NOT_IMPLEMENTED) {
    exchange.trace().Error().Print("L1 confirm status (2) != SUCCESS(0)");
  }
  return exchange.Then(ReadDlFreq, cnf);
}

VELK_RESULT VELK_NRf_TrxCfgUpdateCfg_r(int handle, uint32_t ms_timeout,
                                       NRfTestCmd_TRX_Updt_ReqParam* req) {
  const auto update = [=] { return UnionMembers{req->opMode == 0 ? "puschUpdt" : "mixRxUpdt"}; };
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_TRX_UPDT))
      .Need(req)
      .Then(CheckUpdateMode, req)
      .PutParam(req, {.members = update})
      .Wait(Effective(ms_timeout));
}
