// The envelope tracking of V8 and V9.
#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/data_items.h"

namespace {

constexpr EntryKind kItemsV8[] = {
    KindOf<MMET_BW_INFO_V8_T>(),          KindOf<MMET_FAC_CAL_INFO_V8_T>(),
    KindOf<MMET_CAL_CONTROL_DATA_V8_T>(), KindOf<MMET_ETM_VPA_CONFIG_V8_T>(),
    KindOf<MMET_TPC_CAL_DATA_V8_T>(),     KindOf<MMET_CAL_DATA_V8_T>(),
};
constexpr EntryKind kItemsV9[] = {
    KindOf<MMET_BW_INFO_V9_T>(),
    KindOf<MMET_FAC_CAL_INFO_V9_T>(),
    KindOf<MMET_CAL_CONTROL_DATA_V9_T>(),
    KindOf<MMET_ETM_VPA_CONFIG_V9_T>(),
    KindOf<MMET_TPC_CAL_DATA_V9_T>(),
    KindOf<MMET_CAL_DATA_V9_T>(),
    KindOf<MMET_FAC_CAL_INFO_V99R_T>(),
    KindOf<MMET_CAL_CONTROL_DATA_V99R_T>(),
    KindOf<MMET_ETM_VPA_CONFIG_V99R_T>(),
    KindOf<MMET_TPC_CAL_DATA_V99R_T>(),
    KindOf<MMET_FAC_CAL_DATA_V99R_T>(),
    KindOf<MMET_TUNING_DATABASE_V99R2_T>(),
    KindOf<MMET_CAL_DATABASE_V99R2_T>(),
    KindOf<MMET_FAC_DPD_LUT_V99R2_T>(),
    KindOf<MMET_TUNING_DATABASE_V99R3_T>(),
};
constexpr EntryKind kCandidatesV8[] = {
    KindOf<MMET_BW_INFO_V8_T>(),
    KindOf<MMTST_ET_PA_BIAS_CANDIDATE_V8_T>(),
    KindOf<MMTST_ET_ETM_BIAS_CANDIDATE_V8_T>(),
    KindOf<MMET_LAB_GC_V8_T>(),
    KindOf<MMET_INITIAL_DELAY_INFO_V8_T>(),
    KindOf<MMET_FINAL_DELAY_INFO_V8_T>(),
};
constexpr EntryKind kCandidatesV9R[] = {
    KindOf<MMET_BW_INFO_V8_T>(),
    KindOf<MMTST_ET_PA_BIAS_CANDIDATE_V8_T>(),
    KindOf<MMTST_ET_ETM_BIAS_CANDIDATE_V8_T>(),
    KindOf<MMET_LAB_GC_V99R2_T>(),
    KindOf<MMET_INITIAL_DELAY_INFO_V99R_T>(),
    KindOf<MMET_FINAL_DELAY_INFO_V99R_T>(),
};

constexpr char kCandidatesAnswer[] = "MMRfTestCmd_SetEtCandidate_V8_CnfParam";

}  // namespace

VELK_RESULT VELK_MMRf_SetEt_V8_r(int handle, uint32_t ms_timeout,
                                 const MMRfTestCmd_SetEtV8_ReqParam* req,
                                 const MMRfTestCmd_EtDataV8_DynSize_T* data,
                                 MMRfTestCmd_SetEtV8_CnfParam* cnf) {
  return WriteItems<modem::DB_MMRfTestCmd_SetEtV8_ReqParam>(
      {handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_ET_V8, kItemsV8, req, data, cnf);
}

VELK_RESULT VELK_MMRf_SetEt_V9_r(int handle, uint32_t ms_timeout,
                                 const MMRfTestCmd_SetEtV9_ReqParam* req,
                                 const MMRfTestCmd_EtDataV9_DynSize_T* data,
                                 MMRfTestCmd_SetEtV9_CnfParam* cnf) {
  return WriteItems<modem::DB_MMRfTestCmd_SetEtV9_ReqParam>(
      {handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_ET_V9, kItemsV9, req, data, cnf);
}

VELK_RESULT VELK_MMRf_GetEt_V8_r(int handle, uint32_t ms_timeout,
                                 const MMRfTestCmd_GetEtV8_ReqParam* req,
                                 const MMRfTestCmd_GetEtV8_ReqPeer* req_pdu,
                                 MMRfTestCmd_GetEtV8_CnfParam* cnf,
                                 MMRfTestCmd_EtDataV8_DynSize_T* data) {
  return ReadItems<modem::DB_MMRfTestCmd_GetEtV8_CnfParam>({handle, __func__}, ms_timeout,
                                                           MMRF_TEST_CMD_GET_ET_V8, "et", kItemsV8,
                                                           req, req_pdu, cnf, data);
}

VELK_RESULT VELK_MMRf_GetEt_V9_r(int handle, uint32_t ms_timeout,
                                 const MMRfTestCmd_GetEtV9_ReqParam* req,
                                 const MMRfTestCmd_GetEtV9_ReqPeer* req_pdu,
                                 MMRfTestCmd_GetEtV9_CnfParam* cnf,
                                 MMRfTestCmd_EtDataV9_DynSize_T* data) {
  return ReadItems<modem::DB_MMRfTestCmd_GetEtV9_CnfParam>({handle, __func__}, ms_timeout,
                                                           MMRF_TEST_CMD_GET_ET_V9, "et", kItemsV9,
                                                           req, req_pdu, cnf, data);
}

VELK_RESULT VELK_MMRf_StartEtFacCal_V8_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmd_StartEtFacCalV8_ReqParam* req,
                                         const MMRfTestCmd_StartEtFacCalV8_ReqPeer* req_pdu,
                                         MMRfTestCmd_StartEtFacCalV8_CnfParam* cnf) {
  return StartCalibration({handle, __func__}, ms_timeout, MMRF_TEST_CMD_START_ET_FAC_CAL_V8, req,
                          req_pdu, cnf);
}

VELK_RESULT VELK_MMRf_StartEtFacCal_V9_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmd_StartEtFacCalV9_ReqParam* req,
                                         const MMRfTestCmd_StartEtFacCalV9_ReqPeer* req_pdu,
                                         MMRfTestCmd_StartEtFacCalV9_CnfParam* cnf) {
  return StartCalibration({handle, __func__}, ms_timeout, MMRF_TEST_CMD_START_ET_FAC_CAL_V9, req,
                          req_pdu, cnf);
}

// --- The searches of the lab

VELK_RESULT VELK_MMRf_SetEtCandidate_V8_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmd_SetEtCandidate_V8_ReqParam* req,
                                          const MMRfTestCmd_SetEtCandidate_V8_DynSize_T* data,
                                          MMRfTestCmd_SetEtV8_CnfParam* cnf) {
  return WriteCandidates({handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_ET_CANDIDATE_V8,
                         kCandidatesV8, req, data, cnf, kCandidatesAnswer);
}

VELK_RESULT VELK_MMRf_SetEtCandidate_V9R_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_SetEtCandidate_V8_ReqParam* req,
                                           const MMRfTestCmd_SetEtCandidate_V8_DynSize_T* data,
                                           MMRfTestCmd_SetEtV8_CnfParam* cnf) {
  return WriteCandidates({handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_ET_CANDIDATE_V99R,
                         kCandidatesV9R, req, data, cnf, kCandidatesAnswer);
}

VELK_RESULT VELK_MMRf_GetEtDelayTuningRpt_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtDelayTuningRpt_V7_ReqParam* req,
    MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtDelayTuningRpt_V8_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_ET_DELAYTUNING_RPT_V8))
      .Need(cnf, cnf_pdu)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .GetPeerBytes(cnf_pdu, NotShown());
}

VELK_RESULT VELK_MMRf_GetEtDelayTuningRpt_V9R_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtDelayTuningRpt_V7_ReqParam* req,
    MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtDelayTuningRpt_V99R_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_ET_DELAY_TUNING_RPT_V99R))
      .Need(cnf, cnf_pdu)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .GetPeerBytes(cnf_pdu, {"MMET_LABTUNING_LOG_INFO_V99R_T"});
}

VELK_RESULT VELK_MMRf_SetEtmBiasTuningResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqParam* req,
    const MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqPdu* req_pdu,
    MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_SetEtmBiasTuningResult_V8_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_SET_ETM_BIAS_TUNING_RESULT_V8))
      .Need(req, req_pdu, cnf, cnf_pdu)
      .Then([&](Exchange& exchange) {
        AskWithTables(exchange, ms_timeout, {req, req_pdu}, cnf, cnf_pdu, req->etm_data_num,
                      req_pdu->etm_update_tbl, cnf_pdu->etm_update_result_tbl);
      });
}

VELK_RESULT VELK_MMRf_SetEtPaBiasTuningResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqParam* req,
    const MMRfTestCmd_SetEtPaBiasTuningResult_V8_ReqPdu* req_pdu,
    MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_SetEtPaBiasTuningResult_V8_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_SET_ET_PA_BIAS_TUNING_RESULT_V8))
      .Need(req, req_pdu, cnf, cnf_pdu)
      .Then([&](Exchange& exchange) {
        AskWithTables(exchange, ms_timeout, {req, req_pdu}, cnf, cnf_pdu, req->pa_data_num,
                      req_pdu->pa_update_tbl, cnf_pdu->pa_update_result_tbl);
      });
}

VELK_RESULT VELK_MMRf_GetEtFullGcOptResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtFullGcOptResult_V7_ReqParam* req,
    const MMRfTestCmd_GetEtFullGcOptResult_V8_ReqPdu* req_pdu,
    MMRfTestCmd_GetEtFullGcOptResult_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtFullGcOptResult_V8_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_ET_FULL_GC_OPT_RESULT_V8))
      .Need(req, req_pdu, cnf, cnf_pdu)
      .Then([&](Exchange& exchange) {
        AskWithTables(exchange, ms_timeout, {req, req_pdu}, cnf, cnf_pdu, req->gc_data_num,
                      req_pdu->gc_update_tbl, cnf_pdu->gc_update_result_tbl);
      });
}

// --- Smart characterisation

VELK_RESULT VELK_MMRf_EtSCInitDeinit_V8_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmd_EnEtSCInitDeinitV8_ReqParam* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_EN_ET_SC_INIT_DEINIT_V8, req);
}

VELK_RESULT VELK_MMRf_EtSmartCharEnd_V8_r(int handle, uint32_t ms_timeout) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_ET_SMART_CHAR_END);
}

VELK_RESULT VELK_MMRf_EnQueryEtSmartCharDb_V8_r(
    int handle, uint32_t ms_timeout, const MMRFTestCmd_EnQueryEtSmartCharDb_ReqParam* req,
    const MMRfTestCmd_EnQueryEtSmartCharDb_V8_ReqPdu* req_pdu,
    MMRfTestCmd_EnQueryEtSmartCharDb_CnfParam* cnf,
    MMRfTestCmd_EnQueryEtSmartCharDb_V8_CnfPdu* cnf_pdu) {
  return QueryBlanks({handle, __func__}, ms_timeout,
                     VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_ET_SMART_CHAR_DB_V8), req,
                     req_pdu, cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_EnQueryEtSmartCharDb_V8_2_r(
    int handle, uint32_t ms_timeout, const MMRFTestCmd_EnQueryEtSmartCharDb_ReqParam* req,
    const MMRfTestCmd_EnQueryEtSmartCharDb_V8_2_ReqPdu* req_pdu,
    MMRfTestCmd_EnQueryEtSmartCharDb_CnfParam* cnf,
    MMRfTestCmd_EnQueryEtSmartCharDb_V8_2_CnfPdu* cnf_pdu) {
  return QueryBlanks({handle, __func__}, ms_timeout,
                     VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_ET_SMART_CHAR_DB_V8_2), req,
                     req_pdu, cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_QueryEtCandidateSet_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryEtCandidateSetV8_ReqParam* req,
    MMRfTestCmd_EnQueryEtCandidateSetV8_CnfParam* cnf,
    MMRfTestCmd_EnQueryEtCandidateSetV8_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_ET_CANDIDATE_SET_V8))
      .Need(cnf, cnf_pdu)
      .PutParam(req, NotShown())
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .GetPeerBytes(cnf_pdu, NotShown())
      .Then([&](Exchange& exchange) {
        const auto etm = UpTo(cnf_pdu->etm_set, cnf->etm_set_num);
        const auto pa = UpTo(cnf_pdu->pa_set, cnf->pa_set_num);
        exchange.TraceStructure(etm).TraceStructure(pa);
      });
}

VELK_RESULT VELK_MMRf_QueryEtCandidateResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryEtCandidateResultV8_ReqParam* req,
    const MMRfTestCmd_EnQueryEtCandidateResultV8_ReqPdu* req_pdu,
    MMRfTestCmd_EnQueryEtCandidateResultV8_CnfParam* cnf,
    MMRfTestCmd_EnQueryEtCandidateResultV8_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_ET_CANDIDATE_RESULT_V8))
      .Need(cnf, cnf_pdu)
      .PutParam(req)
      .PutPeerBytes(req_pdu, NotShown())
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .GetPeerBytes(cnf_pdu, NotShown());
}
