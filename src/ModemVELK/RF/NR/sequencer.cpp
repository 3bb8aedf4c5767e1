// The NR radio's lists of steps.
#include "ModemVELK/RF/sequencer.h"

#include "ModemVELK/RF/NR/nrf.h"

namespace {

void PrintPusch(Exchange& exchange, const NRfTestCmd_StartPuschTxCaV7& req) {
  if (req.puschOpMode == NRF_PUSCH_NORMAL) return;
  exchange.TraceStructure(&req, {.members = [&] { return PuschMembers(req); }});
}

void PrintMixRx(Exchange& exchange, const NRfTestCmd_StartMixRxCaV7& req) {
  exchange.TraceStructure(&req, {.members = [&] { return ForcedMixRxMembers(req); }});
}

template <class Request>
void PrintSensitivity(Exchange& exchange, const Request& req) {
  exchange.TraceStructure(&req,
                          {.members = [&] { return UnionMembers{NRF_GetScsEnumName(req.scs)}; }});
}
template <class Request>
constexpr StepBlock kSensitivityQuery = Printed<Request, PrintSensitivity<Request>>();

void PrintUpdate(Exchange& exchange, const NL1TSTCmd_TRX_UPDT_V8_ReqParam& req) {
  const auto line = exchange.trace().Info();
  if (req.OpMode != 0) {
    return line.Print("NL1TSTCmd_TRX_UPDT_V8_ReqParam:{ OpMode: %u, RxRoute: %u }", req.OpMode,
                      req.update.rx.RxRoute);
  }
  const auto& tx = req.update.tx;
  line.Print(
      "NL1TSTCmd_TRX_UPDT_V8_ReqParam:{ OpMode: %u, ChangeBit: %u, MCS: %u, TddSlotConfig: %u, "
      "RBStart: %u, RBLength: %u, TxPower: %d, TxRoute: %u }",
      req.OpMode, tx.ChangeBit, tx.MCS, tx.TddSlotConfig, tx.RBStart, tx.RBLength, tx.TxPower,
      tx.TxRoute);
}

void PrintStatus(Exchange& exchange, const NRfTestResult_CommonStatus& told) {
  exchange.trace().Info().Print(
      "NL1TST_CMD_GENERAL_RESULT:{ L1Status: %u, DebugInfo1: %u, DebugInfo2: %u, DebugInfo3: %u }",
      told.l1cStatus, told.debug[0], told.debug[1], told.debug[2]);
}

void PrintMixRxResult(Exchange& exchange, const NRfTestResult_StartMixRxWithReport_CnfParam& told) {
  exchange.trace().Info().Print("NRfTestResult_StartMixRxWithReport_CnfParam:{ L1Status: %u }",
                                told.l1cStatus);
  exchange.TraceStructure(&told.report);
}

constexpr StepBlock kMixRxResult =
    Printed<NRfTestResult_StartMixRxWithReport_CnfParam, PrintMixRxResult>();
constexpr StepBlock kSensitivity = Shown<NRfTestCmdSensitivityQueryCnfParam>();

constexpr StepType kSteps[] = {
    {NRF_STEP_PUSCH_TX, Printed<NRfTestCmd_StartPuschTxCaV7, PrintPusch>(),
     Printed<NRfTestResult_CommonStatus, PrintStatus>()},
    {NRF_STEP_FETCH_TX_INDICATOR, Shown<NL1TSTCmd_FetchTxIndicator_ReqParam>(),
     Shown<NL1TSTCmd_FetchTxIndicator_CnfParam>()},
    {NRF_STEP_MIX_RX, Printed<NRfTestCmd_StartMixRxCaV7, PrintMixRx>(), kMixRxResult, kMixRxResult},
    {NRF_STEP_TRX_UPDATE, Printed<NL1TSTCmd_TRX_UPDT_V8_ReqParam, PrintUpdate>()},
    {NRF_STEP_SENSITIVITY, kSensitivityQuery<NRfTestCmd_SensitivityQueryEx_ReqParam>, kSensitivity,
     kSensitivity},
    {NRF_STEP_SENSITIVITY_V9,
     kSensitivityQuery<NL1TSTCmd_SensitivityQuery_V9_ReqParam>,
     {},
     Shown<NL1TSTCmd_SensitivityQuery_V9_CnfParam>()},
    {NRF_STEP_RX_TRIGGER, Shown<MMRfTestCmd_EnRxTrigger_ReqParam>()},
};

constexpr Sequencer kNr{
    .start = VELK_NRF_TRANSACTION(NL1TST_CMDLINE_LISTMODE_V8),
    .trigger = VELK_NRF_TRANSACTION(NL1TST_RX_TRIGGER_CMDLINE_LISTMODE_V9),
    .query = VELK_NRF_TRANSACTION(NL1TST_CMD_LISTMODE_REPORT_QUERY_V9),
    .steps = kSteps,
    .change_frequency = NRF_STEP_CHANGE_FREQUENCY,
    .prefix = "NL1TST",
    .list = "NL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T",
    .triggered_list = "NL1TSTCmd_RxtriggerListMode_V9_ReqParam",
    .mismatch = "Error : Req and cnf count mismatch",
};

}  // namespace

VELK_RESULT VELK_NRf_Sfft_List_Mode_Start_V8_r(int handle, uint32_t ms_timeout,
                                               const NL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T* req,
                                               const void* req_pdu, int req_pdu_len,
                                               NL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T* cnf,
                                               void* cnf_pdu, int cnf_pdu_len) {
  return RunList({handle, __func__}, kNr, ms_timeout, req, req_pdu, req_pdu_len, cnf, cnf_pdu,
                 cnf_pdu_len);
}

VELK_RESULT VELK_NRf_Rx_Trigger_Sfft_List_Mode_Start_r(
    int handle, uint32_t ms_timeout, const NL1TSTCmd_RxtriggerListMode_V9_ReqParam* req,
    const void* req_pdu, int req_pdu_len, MMRfTestCmd_EnRxTrigger_CnfParam* cnf) {
  return StartTriggeredList({handle, __func__}, kNr, ms_timeout, req, req_pdu, req_pdu_len, cnf);
}

VELK_RESULT VELK_NRf_Sfft_List_Mode_Report_Query_V9_r(int handle, uint32_t ms_timeout,
                                                      uint16_t* step_types, uint32_t step_count,
                                                      NL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T* cnf,
                                                      void* cnf_pdu, int cnf_pdu_len) {
  return QueryListReport({handle, __func__}, kNr, ms_timeout, {step_types, step_count}, cnf,
                         cnf_pdu, cnf_pdu_len);
}
