// The digital pre-distortion of V8 and V9.
#include "ModemVELK/RF/MMRF/data_items.h"

namespace {

constexpr EntryKind kItemsV8[] = {
    KindOf<MMDPD_BW_INFO_V8_T>(),
    KindOf<MMTST_DPD_CAL_DATA_CONTROL_V8_T>(),
    KindOf<MMTST_DPD_CAL_DATA_PA_GAIN_V8_T>(),
    KindOf<MMTST_DPD_CAL_DATA_DPD_LUT_V8_T>(),
    KindOf<MMTST_DPD_CAL_DATA_CHEQ_V8_T>(),
};
constexpr EntryKind kItemsV9[] = {
    KindOf<MMDPD_BW_INFO_V9_T>(),
    KindOf<MMTST_DPD_CAL_DATA_CONTROL_V9_T>(),
    KindOf<MMTST_DPD_CAL_DATA_PA_GAIN_V9_T>(),
    KindOf<MMTST_DPD_CAL_DATA_DPD_LUT_V9_T>(),
    KindOf<MMTST_DPD_CAL_DATA_CHEQ_V9_T>(),
    KindOf<MMDPD_TUNING_DATABASE_V99R2_T>(),
    KindOf<MMDPD_CAL_DATABASE_V99R2_T>(),
    KindOf<MMDPD_CHEQ_TUNING_DATABASE_V99R2_T>(),
    KindOf<MMDPD_CHEQ_CAL_DATABASE_V99R2_T>(),
};
constexpr EntryKind kCandidates[] = {
    KindOf<MMDPD_BW_INFO_V8_T>(),
    KindOf<MMTST_DPD_PA_BIAS_CANDIDATE_V8_T>(),
    KindOf<MMTST_DPD_VPA_CANDIDATE_V8_T>(),
};

template <class Request>
VELK_RESULT SetPattern(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, std::uint32_t code,
                       const Request* req, const MMRfTestCmd_SetDpdPatternV8_ReqPdu* pack,
                       MMRfTestCmd_SetDpdPatternV8_CnfParam* cnf) {
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(pack, cnf)
      .PutParam(req)
      .Then(
          [&](Exchange& exchange) { PutCounted(exchange, pack->raw_data, req->current_pack_size); })
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

}  // namespace

VELK_RESULT VELK_MMRf_SetDpd_V8_r(int handle, uint32_t ms_timeout,
                                  const MMRfTestCmd_SetDpdV8_ReqParam* req,
                                  const MMRfTestCmd_DpdDataV8_DynSize_T* data,
                                  MMRfTestCmd_SetDpdV8_CnfParam* cnf) {
  return WriteItems<modem::DB_MMRfTestCmd_SetDpdV8_ReqParam>(
      {handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_DPD_V8, kItemsV8, req, data, cnf);
}

VELK_RESULT VELK_MMRf_SetDpd_V9_r(int handle, uint32_t ms_timeout,
                                  const MMRfTestCmd_SetDpdV9_ReqParam* req,
                                  const MMRfTestCmd_DpdDataV9_DynSize_T* data,
                                  MMRfTestCmd_SetDpdV9_CnfParam* cnf) {
  return WriteItems<modem::DB_MMRfTestCmd_SetDpdV9_ReqParam>(
      {handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_DPD_V9, kItemsV9, req, data, cnf);
}

VELK_RESULT VELK_MMRf_GetDpd_V8_r(int handle, uint32_t ms_timeout,
                                  const MMRfTestCmd_GetDpdV8_ReqParam* req,
                                  const MMRfTestCmd_GetDpdV8_ReqPeer* req_pdu,
                                  MMRfTestCmd_GetDpdV8_CnfParam* cnf,
                                  MMRfTestCmd_DpdDataV8_DynSize_T* data) {
  return ReadItems<modem::DB_MMRfTestCmd_GetDpdV8_CnfParam>({handle, __func__}, ms_timeout,
                                                            MMRF_TEST_CMD_GET_DPD_V8, "dpd",
                                                            kItemsV8, req, req_pdu, cnf, data);
}

VELK_RESULT VELK_MMRf_GetDpd_V9_r(int handle, uint32_t ms_timeout,
                                  const MMRfTestCmd_GetDpdV9_ReqParam* req,
                                  const MMRfTestCmd_GetDpdV9_ReqPeer* req_pdu,
                                  MMRfTestCmd_GetDpdV9_CnfParam* cnf,
                                  MMRfTestCmd_DpdDataV9_DynSize_T* data) {
  return ReadItems<modem::DB_MMRfTestCmd_GetDpdV9_CnfParam>({handle, __func__}, ms_timeout,
                                                            MMRF_TEST_CMD_GET_DPD_V9, "dpd",
                                                            kItemsV9, req, req_pdu, cnf, data);
}

VELK_RESULT VELK_MMRf_SetDpdPattern_V8_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmd_SetDpdPatternV8_ReqParam* req,
                                         const MMRfTestCmd_SetDpdPatternV8_ReqPdu* req_pdu,
                                         MMRfTestCmd_SetDpdPatternV8_CnfParam* cnf) {
  return SetPattern({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_SET_ETDPD_PATTERN_V8, req,
                    req_pdu, cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPattern_V9_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmd_SetDpdPatternV9_ReqParam* req,
                                         const MMRfTestCmd_SetDpdPatternV8_ReqPdu* req_pdu,
                                         MMRfTestCmd_SetDpdPatternV8_CnfParam* cnf) {
  return SetPattern({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_SET_ETDPD_PATTERN_V9, req,
                    req_pdu, cnf);
}

VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartDpdFacCalV8_ReqParam* req,
    const MMRfTestCmd_StartDpdFacCalV8_ReqPeer* req_pdu,
    MMRfTestCmd_StartDpdFacCalV8_CnfParam* cnf) {
  return StartCalibration({handle, __func__}, ms_timeout, MMRF_TEST_CMD_START_DPD_FAC_CAL_V8, req,
                          req_pdu, cnf, ShownByArm("mm_dpd_status"));
}

VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartDpdFacCalV9_ReqParam* req,
    const MMRfTestCmd_StartDpdFacCalV9_ReqPeer* req_pdu,
    MMRfTestCmd_StartDpdFacCalV9_CnfParam* cnf) {
  return StartCalibration({handle, __func__}, ms_timeout, MMRF_TEST_CMD_START_DPD_FAC_CAL_V9, req,
                          req_pdu, cnf, ShownByArm("mm_dpd_status"));
}

VELK_RESULT VELK_MMRf_CheckDpdFunctionality_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_DpdFuncCheck_ReqParam* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout, MMRF_TEST_CMD_DPD_FUNC_CHECK,
                                       req);
}

// --- Smart characterisation

VELK_RESULT VELK_MMRf_DpdSCInitDeinit_V8_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_EnDpdSCInitDeinitV8_ReqParam* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_EN_DPD_SC_INIT_DEINIT_V8, req);
}

VELK_RESULT VELK_MMRf_SetDpdCandidate_V8_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_SetDpdCandidateV8_ReqParam* req,
                                           const MMRfTestCmd_SetDpdCandidateV8_DynSize_T* data,
                                           MMRfTestCmd_SetDpdV8_CnfParam* cnf) {
  return WriteCandidates({handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_DPD_CANDIDATE,
                         kCandidates, req, data, cnf, "MMRfTestCmd_SetDpdCandidateV8_CnfParam");
}

VELK_RESULT VELK_MMRf_EnQueryDpdSmartCharDb_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryDpdSmartCharDb_ReqParam* req,
    const MMRfTestCmd_EnQueryDpdSmartCharDb_ReqPeer* req_pdu,
    MMRfTestCmd_EnQueryDpdSmartCharDb_CnfParam* cnf,
    MMRfTestCmd_EnQueryDpdSmartCharDb_CnfPeer* cnf_pdu) {
  return QueryBlanks({handle, __func__}, ms_timeout,
                     VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_DPD_SMART_CHAR_DB), req, req_pdu,
                     cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_EnQueryDpdSmartCharDb_V8_2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryDpdSmartCharDb_ReqParam* req,
    const MMRfTestCmd_EnQueryDpdSmartCharDbV8_2_ReqPeer* req_pdu,
    MMRfTestCmd_EnQueryDpdSmartCharDb_CnfParam* cnf,
    MMRfTestCmd_EnQueryDpdSmartCharDbV8_2_CnfPeer* cnf_pdu) {
  return QueryBlanks({handle, __func__}, ms_timeout,
                     VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_DPD_SMART_CHAR_DB_V8_2), req,
                     req_pdu, cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_EnQuerySmartCharDb_V9_r(
    int handle, uint32_t ms_timeout, const MMRFTestCmd_EnQuerySmartCharDbV9_ReqParam* req,
    const MMRfTestCmd_EnQuerySmartCharDbV9_ReqPdu* req_pdu,
    MMRfTestCmd_EnQuerySmartCharDbV9_CnfParam* cnf,
    MMRfTestCmd_EnQuerySmartCharDbV9_CnfPdu* cnf_pdu) {
  return QueryBlanks({handle, __func__}, ms_timeout,
                     VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_SMART_CHAR_DB_V9), req, req_pdu,
                     cnf, cnf_pdu);
}

VELK_RESULT VELK_MMRf_SetDpdPaBiasResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetDpdPaBiasTuningResult_ReqParam* req,
    const MMRfTestCmd_SetDpdPaBiasTuningResult_ReqPeer* req_pdu,
    MMRfTestCmd_SetDpdPaBiasTuningResult_CnfParam* cnf,
    MMRfTestCmd_SetDpdPaBiasTuningResult_CnfPeer* cnf_pdu) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_SET_DPD_PA_BIAS_TUNING_RESULT))
      .Need(req, req_pdu, cnf, cnf_pdu)
      .Then([&](Exchange& exchange) {
        AskWithTables(exchange, ms_timeout, {req, req_pdu}, cnf, cnf_pdu, req->pa_data_num,
                      req_pdu->pa_update_tbl, cnf_pdu->pa_update_result_tbl);
      });
}

VELK_RESULT VELK_MMRf_GetDpdFullVpaResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetDpdFullVpaResult_ReqParam* req,
    const MMRfTestCmd_GetDpdFullVpaResult_ReqPeer* req_pdu,
    MMRfTestCmd_GetDpdFullVpaResult_CnfParam* cnf,
    MMRfTestCmd_GetDpdFullVpaResult_CnfPeer* cnf_pdu) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_DPD_FULL_VPA_OPT_RESULT))
      .Need(req, req_pdu, cnf, cnf_pdu)
      .Then([&](Exchange& exchange) {
        AskWithTables(exchange, ms_timeout, {req, req_pdu}, cnf, cnf_pdu, req->vpa_data_num,
                      req_pdu->vpa_update_tbl, cnf_pdu->vpa_update_result_tbl);
      });
}
