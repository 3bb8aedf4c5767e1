// Test transmissions of LTE radios whose front end has routes.
#include "ModemVELK/RF/LTE/erf.h"
#include "messages/modem/rf_lte.h"

namespace {

using VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler;

// The common course of the V2 and V5 PUSCH calls, which differ in operation, path and request
// type. GetPuschTxMessageHandler gets l1_status and gives the final result.
template <class Request>
VELK_RESULT StartPusch(const CVELKFunLogSentry& call, ErfOperation code, std::string_view path,
                       std::uint32_t ms_timeout, const Request* req, std::uint32_t* l1_status) {
  // Need stands before the step that writes 0 through l1_status, since that step must not meet a
  // null pointer. The zero is written before the request is put, so the caller's variable holds no
  // old value if the exchange ends early.
  return Exchange(call, ErfStrictCommand(code))
      .Need(req, l1_status)
      .Then([=] { *l1_status = 0; })
      .Put(path, req)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::GetPuschTxMessageHandler, l1_status);
}

}  // namespace

// Sent with ErfCommand, whereas the other V2 transmissions here use ErfStrictCommand. Keep that
// difference when copying one of these calls.
VELK_RESULT VELK_ERf_AfcSingleToneTx_V2_r(int handle, uint32_t ms_timeout,
                                          const ERfTestCmdAfcSingleToneTxV2* cmd) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_AFC_SINGLE_TONE_TX_V2))
      .Put("param.afcSingleToneTxParamV2", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// The return code is the only outcome; nothing is read from the answer beyond it.
VELK_RESULT VELK_ERf_TpcSingleToneTx_V2_r(int handle, uint32_t ms_timeout,
                                          const ERfTestCmdTpcSingleToneTxV2* cmd) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_START_TPC_SINGLE_TONE_TX_V2))
      .Put("param.tpcSingleToneTxParamV2", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// The name is taken here so that the exchange carries this call's __func__ and not that of
// StartPusch.
VELK_RESULT VELK_ERf_TxPusch_V2_r(int handle, uint32_t ms_timeout, const ERfTestCmdPuschTxV2* cmd,
                                  uint32_t* l1_status) {
  return StartPusch({handle, __func__}, ERF_TEST_CMD_START_PUSCH_TX_V2, "param.puschTxParamV2",
                    ms_timeout, cmd, l1_status);
}

// Unlike the PUSCH calls this one has no l1_status to hand back, so a failure is told by the
// result alone.
VELK_RESULT VELK_ERf_TxPucch_V2_r(int handle, uint32_t ms_timeout, const ERfTestCmdPucchTxV2* cmd) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_START_PUCCH_TX_V2))
      .Put("param.pucchTxParamV2", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// The operation and the path under param must name the same kind of transmission; the request's
// type alone does not tie them together.
VELK_RESULT VELK_ERf_TxPrach_V2_r(int handle, uint32_t ms_timeout, const ERfTestCmdPrachTxV2* cmd) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_START_PRACH_TX_V2))
      .Put("param.prachTxParamV2", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// Follows the same course as the PUCCH and PRACH calls, with the return code judged after the
// wait.
VELK_RESULT VELK_ERf_TxSrs_V2_r(int handle, uint32_t ms_timeout, const ERfTestCmdSrsTxV2* cmd) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_START_SRS_TX_V2))
      .Put("param.srsTxParamV2", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// Request and result share the path param.fhcAfcTxCal, so the result is read expressly from
// exchange.answer(). Update tells by a bool whether that worked, and the lambda turns it into a
// result code.
VELK_RESULT VELK_ERf_FhcAfcTxCal_r(int handle, uint32_t ms_timeout,
                                   const ERfTestCmd_FhcAfcTxCal_ReqParam* req,
                                   ERfTestCmd_FhcAfcTxCal_CnfParam* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_FHC_AFC_TX_CAL,
                             "VELK_ERFCMD_CNF::FhcAfcTxCalConfirmMessageHandler"))
      .Need(result)
      .Put("param.fhcAfcTxCal", req)
      .Wait(Effective(ms_timeout))
      .Then([=](const Exchange& exchange) {  // unlike the request, it must have all members
        return exchange.answer().Update("param.fhcAfcTxCal", result) ? VELK_SUCCESS : VELK_FAILED;
      });
}

// Uses StartPusch just as V2 does, so l1_status is cleared and filled in the same way.
VELK_RESULT VELK_ERf_TxPusch_V5_r(int handle, uint32_t ms_timeout,
                                  const ERfTestCmd_StartPuschTxCaV5_ReqParam* req,
                                  uint32_t* l1_status) {
  return StartPusch({handle, __func__}, ERF_TEST_CMD_START_PUSCH_TX_CA_V5, "param.puschTxParamV5",
                    ms_timeout, req, l1_status);
}

// Reports only the return code, as the V2 call does, although the PUSCH call of the same
// generation also hands back a status.
VELK_RESULT VELK_ERf_TxSrs_V5_r(int handle, uint32_t ms_timeout,
                                const ERfTestCmd_StartSrsTxCaV5_ReqParam* req) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_START_SRS_TX_CA_V5))
      .Put("param.srsTxParamV5", req)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// Changes the configuration of a transmission and goes through the same steps as starting one; its
// path is spelled set_txc_cfg.
VELK_RESULT VELK_ERf_TxCfgUpdate_r(int handle, uint32_t ms_timeout,
                                   const ERfTestCmdTxCfgUpdt* req) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_TX_CFG_UPDT))
      .Put("param.set_txc_cfg", req)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// Does not go through StartPusch: request and answer are whole parameters without a path, and the
// verdict is a field of the answer. Nor is l1_status cleared beforehand, so it changes only when
// the last step runs.
VELK_RESULT VELK_ERf_TxSfftPusch_V7_r(int handle, uint32_t ms_timeout,
                                      const ERfTestCmd_StartSfftPuschTxV7_ReqParam* req,
                                      uint32_t* l1_status) {
  // Filled by GetParam and read in the last step, which therefore captures it by reference; a copy
  // would be made before the answer had come.
  modem::ERfTestCmdGeneralResult told;
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_SFFT_PUSCH_TX_V7))
      .Need(l1_status)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .Then([&] {
        *l1_status = told.l1cStatus;
        // Any nonzero result is success here. The status is stored first, so a result of 0 with
        // l1cStatus 5 gives the caller both 5 and VELK_FAILED.
        return told.result != 0 ? VELK_SUCCESS : VELK_FAILED;
      });
}
