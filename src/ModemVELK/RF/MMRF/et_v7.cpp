// The factory calibration of the envelope tracking, V7, and its logs.
#include "ModemVELK/RF/MMRF/transaction.h"

namespace {

template <class Value, class Capability>
VELK_RESULT GetCapability(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                          std::uint32_t code, Value rat_idx, Capability* cnf) {
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(cnf)
      .PutParam(&rat_idx)
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(cnf, NotShown())
      .Then([&](const Exchange& exchange) {
        return CheckLimits(exchange, cnf->mm_peer_info.et_info, cnf->mm_peer_info.total_route_num);
      });
}

// The answer has no count of its own.
template <class Results>
VELK_RESULT GetResults(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, std::uint32_t code,
                       const MMRfTestCmd_GetEtCalResultV7_ReqParam* req,
                       MMRfTestCmd_GetEtCalResultV7_CnfParam* cnf, Results* results) {
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(req, cnf, results)
      .Then([&](Exchange& exchange) {
        const auto fits = [](const auto& asked) {
          return asked.num_of_bw <= std::size(asked.bw_info);
        };
        const auto& asked = req->get_req_info;
        exchange.Require(req->is_get_all ? fits(asked.get_all_req_info)
                                         : fits(asked.get_partial_req_info));
      })
      .PutParam(req, NotShown())
      .Wait(Effective(ms_timeout))
      .GetParam(cnf, NotShown())
      .Then([&](Exchange& exchange) {
        const auto& asked = req->get_req_info;
        const auto& blocks = results->get_peer_info;
        if (req->is_get_all) {
          GetTable(exchange, results, blocks.get_all_peer_info.all_cal_result,
                   asked.get_all_req_info.num_of_bw);
        } else {
          GetTable(exchange, results, blocks.get_partial_peer_info.partial_cal_result,
                   asked.get_partial_req_info.num_of_bw);
        }
      });
}

}  // namespace

VELK_RESULT VELK_MMRf_GetEtRfCapability_V7_r(int handle, uint32_t ms_timeout, uint16_t rat_idx,
                                             MMET_EtCapability_V7_PeerInfo* cnf) {
  return GetCapability({handle, __func__}, ms_timeout, MMRF_TEST_CMD_GET_ET_RF_CAPABILITY_V7,
                       rat_idx, cnf);
}

VELK_RESULT VELK_MMRf_GetEtRfCapability_V7_2_r(int handle, uint32_t ms_timeout, uint32_t rat_idx,
                                               MMET_EtCapability_V7_2_PeerInfo* cnf) {
  return GetCapability({handle, __func__}, ms_timeout, MMRF_TEST_CMD_GET_ET_RF_CAPABILITY_V7_2,
                       rat_idx, cnf);
}

VELK_RESULT VELK_MMRf_StartEtCalibration_V7_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_StartEtFacCalV7_ReqParam* req,
                                              const MMRfTestCmd_StartETFacCal_V7_peer* req_pdu,
                                              MMRfTestCmd_StartEtFacCalV7_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_START_ET_FAC_CAL_V7),
                {req, req_pdu}, cnf);
}

VELK_RESULT VELK_MMRf_StartEtCalibration_V7_Ext_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtFacCalV7_ReqParam* req,
    const MMRfTestCmd_StartETFacCal_V7_peer_Ext* req_pdu,
    MMRfTestCmd_StartEtFacCalV7_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_START_ET_FAC_CAL_V7),
                {req, req_pdu}, cnf);
}

VELK_RESULT VELK_MMRf_StartEtCalibration_V7_2_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmd_StartEtFacCalV7_ReqParam* req,
                                                const MMRfTestCmd_StartETFacCal_V7_2_peer* req_pdu,
                                                MMRfTestCmd_StartEtFacCalV7_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_START_ET_FACTORY_V7_2),
                {req, req_pdu}, cnf);
}

VELK_RESULT VELK_MMRf_StartEtCalibration_V7_3_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmd_StartEtFacCalV7_ReqParam* req,
                                                const MMRfTestCmd_StartETFacCal_V7_3_peer* req_pdu,
                                                MMRfTestCmd_StartEtFacCalV7_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_START_ET_FACTORY_V7_3),
                {req, req_pdu}, cnf);
}

VELK_RESULT VELK_MMRf_GetEtCalibrationResult_V7_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_GetEtCalResultV7_ReqParam* req,
                                                  MMRfTestCmd_GetEtCalResultV7_CnfParam* cnf,
                                                  MMRfTestCmdEtCalResult_V7_peer* cnf_pdu) {
  return GetResults({handle, __func__}, ms_timeout, MMRF_TEST_CMD_GET_ET_CAL_RESULT_V7, req, cnf,
                    cnf_pdu);
}

VELK_RESULT VELK_MMRf_GetEtCalibrationResult_V7_2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtCalResultV7_ReqParam* req,
    MMRfTestCmd_GetEtCalResultV7_CnfParam* cnf, MMRfTestCmdEtCalResult_V7_2_peer* cnf_pdu) {
  return GetResults({handle, __func__}, ms_timeout, MMRF_TEST_CMD_GET_ET_FACTORY_V7_2, req, cnf,
                    cnf_pdu);
}

VELK_RESULT VELK_MMRf_GetEtCalibrationResult_V7_3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtCalResultV7_ReqParam* req,
    MMRfTestCmd_GetEtCalResultV7_CnfParam* cnf, MMRfTestCmdEtCalResult_V7_3_peer* cnf_pdu) {
  return GetResults({handle, __func__}, ms_timeout, MMRF_TEST_CMD_GET_ET_FACTORY_V7_3, req, cnf,
                    cnf_pdu);
}

VELK_RESULT VELK_MMRf_SetEtCalibrationResult_V7_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_SetEtCalResultV7_ReqParam* req,
                                                  const MMET_SetEtCalResult_V7_PeerInfo* req_pdu,
                                                  MMRfTestCmd_SetEtCalResultV7_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_SET_ET_CAL_RESULT_V7),
                {req, req_pdu}, cnf);
}

VELK_RESULT VELK_MMRf_SetEtCalibrationResult_V7_2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtCalResultV7_ReqParam* req,
    const MMET_SetEtCalResult_V7_2_PeerInfo* req_pdu, MMRfTestCmd_SetEtCalResultV7_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_SET_ET_FACTORY_V7_2, {req, req_pdu},
                cnf);
}

VELK_RESULT VELK_MMRf_SetEtCalibrationResult_V7_3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtCalResultV7_ReqParam* req,
    const MMET_SetEtCalResult_V7_3_PeerInfo* req_pdu, MMRfTestCmd_SetEtCalResultV7_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, Unshown(MMRF_TEST_CMD_SET_ET_FACTORY_V7_3),
                {req, req_pdu}, cnf);
}

// --- Logs

VELK_RESULT VELK_MMRf_GetEtCalibrationLog_V5_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmd_GetEtCalLog_ReqParam* req,
                                               MMRfTestCmd_GetEtCalLog_CnfParam* cnf,
                                               ERfTestCmd_GetEtCalLog_peer* cnf_pdu) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_ET_CAL_LOG))
      .Need(cnf, cnf_pdu)
      .PutParam(req, NotShown())
      .Wait(Effective(ms_timeout))
      .GetParam(cnf, NotShown())
      .Then([&](Exchange& exchange) {
        GetTable(exchange, cnf_pdu, cnf_pdu->route_info,
                 cnf->cnf_info.lte_cnf_info.total_route_num);
      });
}

VELK_RESULT VELK_MMRf_GetEtCalibrationLog_V7_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmd_GetEtCalLogV7_ReqParam* req,
                                               MMRfTestCmd_GetEtCalLogV7_CnfParam* cnf,
                                               MMRfTestCmd_GetEtCalLogV7_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_ET_CAL_LOG_V7))
      .Need(cnf, cnf_pdu)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then([&](Exchange& exchange) {
        GetTable(exchange, cnf_pdu, cnf_pdu->blk_result, cnf->cnf_info.total_blk_num);
      });
}

VELK_RESULT VELK_MMRf_GetEtCalibrationLog_V8_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmd_GetEtCalLogV8_ReqParam* req,
                                               MMRfTestCmd_GetEtCalLogV8_CnfParam* cnf,
                                               MMRfTestCmd_GetEtCalLogV8_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_ET_CAL_LOG_V8))
      .Need(cnf, cnf_pdu)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .GetPeerBytes(cnf_pdu, NotShown());
}

VELK_RESULT VELK_MMRf_GetEtCalibrationLog_V9_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmd_GetEtCalLogV9_ReqParam* req,
                                               MMRfTestCmd_GetEtCalLogV9_CnfParam* cnf,
                                               MMRfTestCmd_GetEtCalLogV9_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_ET_CAL_LOG_V9))
      .Need(cnf, cnf_pdu)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .GetPeerBytes(cnf_pdu, NotShown());
}
