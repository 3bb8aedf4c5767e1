// What the NR radio receives below 6 GHz.
#include <algorithm>

#include "ModemVELK/RF/NR/nrf.h"
#include "ModemVELK/RF/NR/unexported.h"
#include "ModemVELK/RF/sensitivity.h"

namespace {

constexpr char kSamples[] = "NRfTestCmdSensitivityCnfPdu";

VELK_RESULT CheckMixRxMode(const Exchange& exchange, const NRfTestCmd_StartMixRxCaV7* req) {
  return req->startMixRxOpMode <= 3 ? VELK_SUCCESS : RefuseMode(exchange, req->startMixRxOpMode);
}

}  // namespace

VELK_RESULT VELK_NRf_StartMixRx_V7_r(int handle, uint32_t ms_timeout,
                                     const NRfTestCmd_StartMixRxCaV7* req, uint32_t* status) {
  const auto members = [=] {
    return req->startMixRxOpMode % 2 == 0 ? UnionMembers{"normalRsrpRsrqCmd"}
                                          : ForcedMixRxMembers(*req);
  };
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_START_MIX_RX_TX))
      .Need(req, status)
      .Then(CheckMixRxMode, req)
      .PutParam(req, {.members = members})
      .Wait(Effective(ms_timeout))
      .Then(ReadSyncStatus, status);
}

VELK_RESULT VELK_NRf_GetMixRxReport_V7_r(int handle, uint32_t ms_timeout,
                                         NRfTestResult_GetMixRxReportV7* report) {
  return AskNr({handle, __func__}, NL1TST_VELK_CMD_GET_MIX_RX_RPT, ms_timeout, {}, report);
}

VELK_RESULT VELK_NRf_SetRxDefaultAntMask_r(int handle, uint32_t ms_timeout, uint8_t ant_mask) {
  return VELK_NRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                      NL1TST_VELK_CMD_DEFAULT_RX_MASK, &ant_mask,
                                      ShownAs{"NRfTestCmdDefaultAntMaskReqParam"});
}

VELK_RESULT VELK_NRf_StartSensRx_V7_r(int handle, uint32_t ms_timeout,
                                      const NRfTestCmd_SensitivityQuery_ReqParam* req,
                                      NRfTestCmd_SensitivityQuery_CnfParam* cnf) {
  return QuerySensitivity({handle, __func__},
                          VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_SENSITIVITY_QUERY), ms_timeout, req,
                          cnf, kSamples);
}

VELK_RESULT VELK_NRf_StartSensRxEx_V7_r(int handle, uint32_t ms_timeout,
                                        const NRfTestCmd_SensitivityQueryEx_ReqParam* req,
                                        NRfTestCmd_SensitivityQuery_CnfParam* cnf) {
  const auto bandwidth = [=] {
    return UnionMembers{NRF_GetScsEnumName(std::min<std::uint32_t>(req->scs, NRF_SCS_60KHZ))};
  };
  return QuerySensitivity({handle, __func__},
                          VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_SENSITIVITY_QUERY_2), ms_timeout,
                          req, cnf, kSamples, {.members = bandwidth});
}

VELK_RESULT VELK_NRf_DumpSnrJudgement_V7_r(int handle, uint32_t ms_timeout,
                                           const NL1TSTCmd_DumpSnrJudgement_ReqParam* req,
                                           NL1TSTCmd_DumpSnrJudgement_CnfParam* cnf,
                                           NL1TSTCmd_DumpSnrJudgement_CnfPdu* pdu) {
  return DumpSnrJudgement({handle, __func__},
                          VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_DUMP_SNR_JUDGEMENT), ms_timeout, req,
                          cnf, pdu);
}

VELK_RESULT VELK_NRf_DS_Endc_Rfscan_V7_r(int handle, std::uint32_t ms_timeout,
                                         const modem::NL1TSTCmd_Ds_Endc_Trx_ReqParam* req) {
  return VELK_NRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                      NL1TST_VELK_CMD_DS_ENDC_RFSCAN, req);
}

VELK_RESULT VELK_NRf_DS_Endc_Rfscan_Rpt_V7_r(int handle, std::uint32_t ms_timeout,
                                             modem::NL1TSTCmd_Ds_Endc_Rssi_Rpt_CnfParam* cnf) {
  return AskNr({handle, __func__}, NL1TST_VELK_CMD_GET_DS_ENDC_RFSCAN_RPT, ms_timeout, {}, cnf);
}
