// Tuning in the lab: the searches of the envelope tracking of V7, and what is tuned by hand.
#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/transaction.h"

namespace {

// The trace shows the first few inputs, in the form that the search has.
void PutDelaySearch(Exchange& exchange, const MMRfTestCmd_StartEtDelayTuning_V7_ReqParam* req,
                    const MMRfTestCmd_StartEtDelayTuning_V7_ReqPdu* inputs) {
  constexpr int kShownInputs = 4;
  const bool is_initial = req->delay_tuning_item == MMET_DELAY_TUNING_INITIAL;
  const bool is_final = req->delay_tuning_item == MMET_DELAY_TUNING_FINAL;
  exchange
      .PutParam(req, is_initial ? ShownByArm("initial_delay_info")
                     : is_final ? ShownByArm("final_delay_info")
                                : NotShown())
      .PutPeerBytes(inputs, NotShown());
  for (const MMET_DELAY_INPUT_PARAMETER_U& input : UpTo(inputs->delay_input, kShownInputs)) {
    if (is_initial) exchange.TraceStructure(&input.initial_delay_input);
    if (is_final) exchange.TraceStructure(&input.final_delay_input);
  }
}

// The kind of the first entry is that of all.
ShownAs ShownByKind(std::uint8_t kind) {
  constexpr const char* kKinds[] = {"apt_param", "et_param", "dpd_param"};
  return kind < std::size(kKinds) ? ShownByArm(kKinds[kind]) : NotShown();
}

}  // namespace

VELK_RESULT VELK_MMRf_StartEtDelayTuning_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_StartEtDelayTuning_V7_ReqParam* req,
                                           const MMRfTestCmd_StartEtDelayTuning_V7_ReqPdu* req_pdu,
                                           MMRfTestCmd_StartEtDelayTuning_V7_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_START_ET_DELAYTUNING))
      .Need(req, req_pdu, cnf)
      .Then(PutDelaySearch, req, req_pdu)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

VELK_RESULT VELK_MMRf_GetEtDelayTuningResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtDelayTuningResult_V7_ReqParam* req,
    MMRfTestCmd_GetEtDelayTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtDelayTuningResult_V7_CnfPdu* cnf_pdu) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_GET_ET_DELAYTUNING_RESULT, {req}, cnf,
                cnf_pdu);
}

VELK_RESULT VELK_MMRf_GetEtDelayTuningRpt_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_GetEtDelayTuningRpt_V7_ReqParam* req,
                                            MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfParam* cnf,
                                            MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfPdu* cnf_pdu) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_GET_ET_DELAYTUNING_RPT, {req}, cnf,
                cnf_pdu);
}

VELK_RESULT VELK_MMRf_StartEtmBiasTuning_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_StartEtmBiasTuning_V7_ReqParam* req,
                                           const MMRfTestCmd_StartEtmBiasTuning_V7_ReqPdu* req_pdu,
                                           MMRfTestCmd_StartEtmBiasTuning_V7_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_START_ETM_BIAS_TUNING, {req, req_pdu},
                cnf);
}

VELK_RESULT VELK_MMRf_SetEtmBiasTuningResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqParam* req,
    const MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqPdu* req_pdu,
    MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfPdu* cnf_pdu) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_ETM_BIAS_TUNING_RESULT,
                {req, req_pdu}, cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_StartEtPaBiasTuning_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtPaBiasTuning_V7_ReqParam* req,
    const MMRfTestCmd_StartEtPaBiasTuning_V7_ReqPdu* req_pdu,
    MMRfTestCmd_StartEtPaBiasTuning_V7_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_START_ET_PA_BIAS_TUNING,
                {req, req_pdu}, cnf);
}

VELK_RESULT VELK_MMRf_SetEtPaBiasTuningResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqParam* req,
    const MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqPdu* req_pdu,
    MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfPdu* cnf_pdu) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_ET_PA_BIAS_TUNING_RESULT,
                {req, req_pdu}, cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_StartEtGcTuning_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmd_StartEtGcTuning_V7_ReqParam* req,
                                        const MMRfTestCmd_StartEtGcTuning_V7_ReqPdu* req_pdu,
                                        MMRfTestCmd_StartEtGcTuning_V7_CnfParam* cnf,
                                        MMRfTestCmd_StartEtGcTuning_V7_CnfPdu* cnf_pdu) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_START_ET_GC_TUNING, {req, req_pdu},
                cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_GetEtFullGcOptResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtFullGcOptResult_V7_ReqParam* req,
    const MMRfTestCmd_GetEtFullGcOptResult_V7_ReqPdu* req_pdu,
    MMRfTestCmd_GetEtFullGcOptResult_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtFullGcOptResult_V7_CnfPdu* cnf_pdu) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_GET_ET_FULL_GC_OPT_RESULT,
                {req, req_pdu}, cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_EnQueryEtSmartCharDb_r(int handle, uint32_t ms_timeout,
                                             const MMRFTestCmd_EnQueryEtSmartCharDb_ReqParam* req,
                                             const MMRfTestCmd_EnQueryEtSmartCharDb_ReqPdu* req_pdu,
                                             MMRfTestCmd_EnQueryEtSmartCharDb_CnfParam* cnf,
                                             MMRfTestCmd_EnQuerySmartCharDb_CnfPdu* cnf_pdu) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_EN_QUERY_ET_SMART_CHAR_DB, {req, req_pdu},
                cnf, cnf_pdu);
}

// --- By hand

VELK_RESULT VELK_MMRf_GetEtLabTuningParameter_V7_r(
    int handle, uint32_t ms_timeout, uint16_t rat_idx,
    MMRfTestCmd_GetEtlabTuningParameter_Confirm* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_GET_ET_LAB_TUNING_PARAMETER),
                {&rat_idx}, cnf ? &cnf->cnfLocal : nullptr, cnf ? &cnf->cnfPeer : nullptr);
}

VELK_RESULT VELK_MMRf_GetDpdSmartCharParameter_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetDpdSmartCharParam_ReqParam* req,
    MMRfTestCmd_GetEtlabTuningParameter_CnfParam* cnf,
    MMRfTestCmd_GetEtlabTuningParameter_peer* cnf_pdu) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_GET_DPD_SMART_CHAR_PARAM),
                {req}, cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_SetEtDelayOffset_V7_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_SetEtDelayOffset_ReqParam* req,
                                            MMRfTestCmd_SetEtDelayOffset_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_SET_ET_DELAY_OFFSET), {req},
                cnf);
}

VELK_RESULT VELK_MMRf_GetPaBiasTuningFrequency_V7_r(
    int handle, uint32_t ms_timeout, uint8_t rat_idx,
    MMRfTestCmd_GetPaBiasTuningFrequency_CnfParam* cnf,
    MMRfTestCmd_GetPaBiasTuningFrequency_peer* cnf_pdu) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_GET_PA_BIAS_TUNING_FREQUENCY),
                {&rat_idx}, cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_SetPaBias_V7_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmd_SetPaBias_ReqParam* req,
                                     const MMRfTestCmd_SetPaBias_ReqPdu* req_pdu,
                                     MMRfTestCmd_SetPaBias_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_SET_PA_BIAS), {req, req_pdu},
                cnf);
}

VELK_RESULT VELK_MMRf_PaBiasTuningReset_V7_r(int handle, uint32_t ms_timeout, uint8_t rat_idx,
                                             MMRfTestCmd_PaBiasTuningReset_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_PA_BIAS_TUNING_RESET),
                {&rat_idx}, cnf);
}

VELK_RESULT VELK_MMRf_EnGetPaBiasCw_V9_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmd_GetPaBiasCwInfoV9_ReqParam* req,
                                         const MMRfTestCmd_GetPaBiasCwInfoV9_ReqPdu* req_pdu,
                                         MMRfTestCmd_GetPaBiasCwInfoV9_CnfParam* cnf,
                                         MMRfTestCmd_GetPaBiasCwInfoV9_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_PA_BIAS_CW_V9))
      .Need(req, req_pdu, cnf, cnf_pdu)
      .Then([&](Exchange& exchange) {
        exchange.PutParam(req)
            .PutPeerBytes(req_pdu, NotShown())
            .TraceStructure(UpTo(req_pdu->input, req->entry_cnt))
            .Wait(Effective(ms_timeout))
            .GetParam(cnf)
            .GetPeerBytes(cnf_pdu, NotShown())
            .Then([&] {
              exchange.TraceStructure(UpTo(cnf_pdu->result, req->entry_cnt),
                                      ShownByKind(cnf_pdu->result[0].kind));
            });
      });
}

VELK_RESULT VELK_MMRf_EnSetPaBiasCw_V9_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmd_SetPaBiasCwV9_ReqParam* req,
                                         const MMRfTestCmd_SetPaBiasCwV9_ReqPdu* req_pdu,
                                         MMRfTestCmd_SetPaBiasCwV9_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_SET_PA_BIAS_CW_V9))
      .Need(cnf)
      .PutParam(req)
      .PutPeerBytes(req_pdu, NotShown())
      .Then([&](Exchange& exchange) {
        exchange.TraceStructure(UpTo(req_pdu->entries, req->entry_cnt),
                                ShownByKind(req_pdu->entries[0].kind));
      })
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}
