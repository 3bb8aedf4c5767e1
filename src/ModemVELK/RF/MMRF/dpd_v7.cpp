// The digital pre-distortion of V7, and that of the millimetre-wave paths.
#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_blocks.h"

namespace {

template <class Request>
VELK_RESULT Start(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, const Request* req,
                  MMRfTestCmd_StartDpdFacCalV7_CnfParam* cnf) {
  return Exchange(call, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_START_DPD_FAC_CAL_V7))
      .Need(cnf)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf, ShownByArm("mm_dpd_status"));
}

template <class Request, class Blocks, class Result>
VELK_RESULT Write(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, std::uint32_t code,
                  const Request* req, const Blocks* blocks, Result* cnf) {
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(cnf)
      .PutParam(req, ShownByArm("mm_dpd_req"))
      .PutPeerBytes(blocks, ShownByArm("mm_set_peer_info"))
      .Wait(Effective(ms_timeout))
      .GetParam(cnf, ShownByArm("mm_dpd_cnf"));
}

VELK_RESULT ReadAll(Exchange& exchange, MMRfTestCmd_GetDpdFacCalAllV7_CnfLocalPeer* cnf) {
  MMRfTestCmd_GetDpdFacCalAllV7_CnfParam told;
  Clear(cnf);
  return exchange.GetParam(&told, NotShown()).GetPeerBytes(&cnf->cnfPeer, NotShown()).Then([&] {
    cnf->cnfLocal = told;
  });
}

}  // namespace

VELK_RESULT VELK_MMRf_GetDpdRfCapability_V7_r(int handle, uint32_t ms_timeout, uint16_t rat_idx,
                                              MMRfTestCmd_GetDpdRfCapabilityV7_CnfPdu* cnf) {
  const modem::MMRfTestCmd_GetDpdRfCapabilityV7_ReqParam param{rat_idx};
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_DPD_RF_CAPABILITY_V7))
      .Need(cnf)
      .PutParam(&param)
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(cnf, ShownByArm("mm_peer_info"));
}

VELK_RESULT VELK_MMRf_GetDpdRfCapability_V7_2_r(int handle, uint32_t ms_timeout, uint16_t rat_idx,
                                                MMDPD_DpdCapability_V7_2_PeerInfo* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_DPD_CONFIG))
      .Need(cnf)
      .PutParam(&rat_idx)
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(cnf, NotShown())
      .Then([&](const Exchange& exchange) {
        return CheckLimits(exchange, cnf->mm_peer_info.dpd_info, cnf->mm_peer_info.total_route_num);
      });
}

VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V7_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_StartDpdFacCalV7_ReqParam* req,
                                                  MMRfTestCmd_StartDpdFacCalV7_CnfParam* cnf) {
  return Start({handle, __func__}, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V7_Ext_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartDpdFacCalV7_ReqParam_Ext* req,
    MMRfTestCmd_StartDpdFacCalV7_CnfParam* cnf) {
  return Start({handle, __func__}, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetDpdFacCalAllV7_ReqParam* req,
    const MMRfTestCmd_SetDpdFacCalAll_OneRoute_V7* req_pdu,
    MMRfTestCmd_SetDpdFacCalAllV7_CnfParam* cnf) {
  return Write({handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_DPD_FAC_CAL_ALL_V7, req, req_pdu,
               cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetDpdFacCalPartialV7_ReqParam* req,
    const MMRfTestCmd_SetDpdFacCalPartial_OneRoute_V7* req_pdu,
    MMRfTestCmd_SetDpdFacCalPartialV7_CnfParam* cnf) {
  return Write({handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_DPD_FAC_CAL_PARTIAL_V7, req,
               req_pdu, cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V7_Ext_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetDpdFacCalPartialV7_ReqParam* req,
    const MMRfTestCmd_SetDpdFacCalPartial_OneRoute_V7_Ext* req_pdu,
    MMRfTestCmd_SetDpdFacCalPartialV7_CnfParam* cnf) {
  return Write({handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_DPD_FAC_CAL_PARTIAL_V7, req,
               req_pdu, cnf);
}

VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetDpdFacCalAllV7_ReqParam* req,
    MMRfTestCmd_GetDpdFacCalAllV7_CnfLocalPeer* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_DPD_FAC_CAL_ALL_V7))
      .Need(cnf)
      .PutParam(req, NotShown())
      .Wait(Effective(ms_timeout))
      .Then(ReadAll, cnf);
}

// --- FR2. Its functions are named after the NR radio, but it is this radio that gets them.

VELK_RESULT VELK_NRf_QueryFr2DpdConfig_r(int handle, uint32_t ms_timeout,
                                         NRfTestCmd_Fr2QueryDPDConfig_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, NRF_TEST_CMD_FR2_QUERY_DPD_CONFIG, {}, cnf);
}

VELK_RESULT VELK_NRf_SetFr2DpdPattern_V8_r(int handle, uint32_t ms_timeout,
                                           const NRfTestCmd_Fr2SetDpdPattern_ReqParam* req,
                                           const NRfTestCmd_Fr2SetDpdPattern_ReqPdu* req_pdu,
                                           NRfTestCmd_Fr2SetDpdPattern_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, NRF_TEST_CMD_FR2_SET_DPD_PATTERN_V8, {req, req_pdu},
                cnf);
}

VELK_RESULT VELK_NRf_StartFr2DpdFacCal_V8_r(int handle, uint32_t ms_timeout,
                                            const NRfTestCmd_Fr2StartDpdFacCalV8_ReqParam* req,
                                            NRfTestCmd_Fr2StartDpdFacCalV8_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, NRF_TEST_CMD_FR2_START_DPD_FAC_CAL_V8, {req}, cnf);
}

VELK_RESULT VELK_NRf_SetFr2DpdFacCal_V8_r(int handle, uint32_t ms_timeout,
                                          const NRfTestCmd_Fr2SetDpdFacCalV8_ReqParam* req,
                                          const NRfTestCmd_Fr2SetDpdFacCalV8_ReqPdu* req_pdu,
                                          NRfTestCmd_Fr2SetDpdFacCalV8_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(NRF_TEST_CMD_FR2_SET_DPD_FAC_CAL_V8))
      .Need(cnf)
      .PutParam(req)
      .PutPeerBytes(req_pdu, ShownByArm("cal_data_par"))
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

VELK_RESULT VELK_NRf_GetFr2DpdFacCalAll_V8_r(int handle, uint32_t ms_timeout,
                                             const NRfTestCmd_Fr2GetDpdFacCalV8_ReqParam* req,
                                             NRfTestCmd_Fr2GetDpdFacCalV8_CnfParam* cnf,
                                             NRfTestCmd_Fr2GetDpdFacCalV8_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(NRF_TEST_CMD_FR2_GET_DPD_FAC_CAL_V8))
      .Need(req, cnf, cnf_pdu)
      .Then([&](Exchange& exchange) {
        exchange.Require(req->block_num <= std::size(req->block_info));
      })
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then([&](Exchange& exchange) {
        GetTable(exchange, cnf_pdu, cnf_pdu->cal_data, req->block_num)
            .TraceStructure(UpTo(cnf_pdu->cal_data, req->block_num));
      });
}
