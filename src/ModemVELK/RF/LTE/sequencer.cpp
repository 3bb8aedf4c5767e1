// The LTE radio's lists of steps.
#include "ModemVELK/RF/sequencer.h"

#include "ModemVELK/RF/LTE/erf.h"
#include "messages/modem/rf_lte.h"

namespace {

void PrintPuschStatus(Exchange& exchange, const std::uint32_t& status) {
  exchange.trace().Info().Print("PUSCH TX status:{ L1Status: %u }", status);
}

void PrintMixRx(Exchange& exchange, const ERFTestCmd_StartMixRxCaV5_ReqParam& req) {
  exchange.TraceStructure(
      &req, {"ERfTestCmdStartMixRxCaV5", [] { return UnionMembers{"mix_rx_tx_force_mode"}; }});
}

void PrintGeneralResult(Exchange& exchange, const modem::ERfTestCmdGeneralResult& told) {
  exchange.trace().Info().Print(
      "EL1TST_CMD_GENERAL_RESULT_WITHOUT_DEBUG_INFO:{ result: %u, L1Status: %u }", told.result,
      told.l1cStatus);
}

constexpr StepBlock kPuschStatus = Printed<std::uint32_t, PrintPuschStatus>();
constexpr StepBlock kGeneralResult = Printed<modem::ERfTestCmdGeneralResult, PrintGeneralResult>();
constexpr StepBlock kMixRxReport = Shown<ERfTestResultGetMixRxRpt_CaMode_V5>();
constexpr StepBlock kSensitivity = Shown<ERfTestCmdSensitivityQueryCnfParam>();

constexpr StepType kSteps[] = {
    {ERF_STEP_SFFT_PUSCH_TX, Shown<ERfTestCmd_StartSfftPuschTxV7_ReqParam>(), kPuschStatus},
    {ERF_STEP_PUSCH_TX, Shown<ERfTestCmd_StartPuschTxCaV5_ReqParam>(), kPuschStatus},
    {ERF_STEP_TX_CFG_UPDATE, Shown<ERfTestCmdTxCfgUpdt>("ERfTestCmdSetTxCfg")},
    {ERF_STEP_FETCH_TX_INDICATOR, Shown<ERfTestCmd_FetchTxIndicator_ReqParam>(),
     Shown<ERfTestCmd_FetchTxIndicator_CnfParam>()},
    {ERF_STEP_MIX_RX, Printed<ERFTestCmd_StartMixRxCaV5_ReqParam, PrintMixRx>(), kGeneralResult,
     kGeneralResult},
    {ERF_STEP_MIX_RX_REPORT, {}, kMixRxReport, kMixRxReport},
    {ERF_STEP_RX_CFG_UPDATE, Shown<ERfTestCmdSetRxCfg>()},
    {ERF_STEP_SENSITIVITY, Shown<ERfTestCmd_SensitivityQueryEx_ReqParam>(), kSensitivity,
     kSensitivity},
    {ERF_STEP_SENSITIVITY_V4,
     Shown<ERfTestCmd_SensitivityQueryV4_ReqParam>(),
     {},
     Shown<ERfTestCmd_SensitivityQueryV4_CnfParam>()},
    {ERF_STEP_RX_TRIGGER, Shown<MMRfTestCmd_EnRxTrigger_ReqParam>(),
     Shown<MMRfTestCmd_EnRxTrigger_CnfParam>()},
};

constexpr Sequencer kLte{
    .start = VELK_ERF_TRANSACTION(ERF_TEST_CMD_LISTMODE_V8),
    .trigger = VELK_ERF_TRANSACTION(ERF_TEST_RX_TRIGGER_CMDLINE_LISTMODE_V9),
    .query = VELK_ERF_TRANSACTION(ERF_TEST_CMDLINE_LISTMODE_REPORT_QUERY_V9),
    .steps = kSteps,
    .change_frequency = ERF_STEP_CHANGE_FREQUENCY,
    .prefix = "EL1TST",
    .list = "EL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T",
    .triggered_list = "ERfTestCmd_RxtriggerListMode_V9_ReqParam",
    .mismatch = "Req and cnf count mismatch",
};

}  // namespace

VELK_RESULT VELK_ERf_SfftListModeStart_V8_r(int handle, uint32_t ms_timeout,
                                            const EL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T* req,
                                            const void* req_pdu, int req_pdu_len,
                                            EL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T* cnf,
                                            void* cnf_pdu, int cnf_pdu_len) {
  return RunList({handle, __func__}, kLte, ms_timeout, req, req_pdu, req_pdu_len, cnf, cnf_pdu,
                 cnf_pdu_len);
}

VELK_RESULT VELK_ERf_RxTriggerSfftListModeStart_r(
    int handle, uint32_t ms_timeout, const ERfTestCmd_RxtriggerListMode_V9_ReqParam* req,
    const void* req_pdu, int req_pdu_len, MMRfTestCmd_EnRxTrigger_CnfParam* cnf) {
  return StartTriggeredList({handle, __func__}, kLte, ms_timeout, req, req_pdu, req_pdu_len, cnf);
}

VELK_RESULT VELK_ERf_SfftListModeReportQuery_V9_r(int handle, uint32_t ms_timeout,
                                                  uint16_t* step_types, uint32_t step_count,
                                                  EL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T* cnf,
                                                  void* cnf_pdu, int cnf_pdu_len) {
  return QueryListReport({handle, __func__}, kLte, ms_timeout, {step_types, step_count}, cnf,
                         cnf_pdu, cnf_pdu_len);
}
