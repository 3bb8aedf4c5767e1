// The front end up to V5: antenna switch, average power tracking and car kits.
#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/car_kit_trace.h"
#include "ModemVELK/RF/MMRF/lte_part.h"

namespace {

void TakeCarKits(Exchange& exchange, MMRfTestCmdQueryCarKitMappingInfoCnf* cnf) {
  std::memset(cnf, 0, sizeof *cnf);
  constexpr char kReport[] = "param.queryCmrCnf";
  exchange.Get(Path(kReport, "status"), &cnf->status)
      .Get(Path(kReport, "common_info"), &cnf->common_info)
      .GetData([&](AnswerData& data) {
        const auto take = [&](const char* indicator, auto* count, auto& entries) {
          std::uint16_t offset = 0;
          const std::string path = Path(kReport, indicator);
          data.Fail(exchange.Get(Path(path, "count"), count).Get(Path(path, "offset"), &offset));
          data.Slice(offset, *count, entries);
        };
        take("gl1d_cmr_indicator", &cnf->gsm_count, cnf->gsm);
        take("tl1d_cmr_indicator", &cnf->tdscdma_count, cnf->tdscdma);
        take("cl1d_cmr_indicator", &cnf->c2k_count, cnf->c2k);
        take("ul1d_cmr_indicator", &cnf->wcdma_count, cnf->wcdma);
        take("el1d_tx_cmr_indicator", &cnf->lte_tx_count, cnf->lte_tx);
        take("el1d_rx_cmr_indicator", &cnf->lte_rx_count, cnf->lte_rx);
      });
  if (exchange != VELK_SUCCESS) {
    std::memset(cnf, 0, sizeof *cnf);  // no count without its table
    return;
  }
  TraceCarKits(exchange.trace(),
               {{cnf->common_info.carkit_info, cnf->common_info.support_carkit_num},
                {cnf->gsm, cnf->gsm_count},
                {cnf->tdscdma, cnf->tdscdma_count},
                {cnf->c2k, cnf->c2k_count},
                {cnf->wcdma, cnf->wcdma_count},
                {cnf->lte_tx, cnf->lte_tx_count},
                {cnf->lte_rx, cnf->lte_rx_count}});
}

}  // namespace

VELK_RESULT VELK_MMRf_ForceTasSwitch_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmdCfgTas* req, MMRfTestResultCfgTas* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_FORCE_TAS, "GetForceTasMessageHandler"))
      .Put("param.cfg_tas", req)
      .Wait(Effective(ms_timeout))
      .Update("param.cfg_tas", cnf);
}

VELK_RESULT VELK_MMRf_GetTasStateCfg_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmdFGetTasStateCfg* req,
                                       MMRfTestResultGetTasStateCfg* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_TAS_STATE_CFG, "GetTasStateCfgMessageHandler"))
      .Put("param.getTasStateCfg", req)
      .Wait(Effective(ms_timeout))
      .Get("param.getTasStateCfg", cnf)
      .GetData([&](AnswerData& data) {
        data.Get({"MMRfTestResultGetTasStateCfgPeerBuffer", "tas_state_cfg"},
                 UpTo(cnf->tas_state_cfg, cnf->band_cnt));
      });
}

VELK_RESULT VELK_MMRf_GetUtasStateCfg_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmdFGetTasStateCfg* req,
                                        MMRfTestCmdGetTasStateCfgV5Cnf* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_TAS_STATE_CFG_V5, "GetUtasStateCfgMessageHandler"))
      .Put("param.getTasStateCfg", req)
      .Wait(Effective(ms_timeout))
      .Get("param.getUtasStateCfg", cnf)
      .GetData([&](AnswerData& data) {
        data.Get({"MMRfTestCmdGetTasStateCfgV5CnfPdu", "tas_state_cfg"},
                 UpTo(cnf->tas_state_cfg, cnf->band_cnt));
      });
}

// The arm is that of WCDMA, whatever the radio.
VELK_RESULT VELK_MMRf_ForceTradCalIntoAptMode_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdForceTradCalIntoAptModeReq* req,
                                                MMRfTestResultForceTradCalIntoAptModeCnf* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_FORCE_TRAD_CAL_INTO_APT_MODE,
                              "GetForceTradCalIntoAptModeMessageHandler"))
      .Put("param.forceTradCalIntoAptMode", req,
           {Called("exe_status", "mm_trad_cal_info.wcdma_trad_cal_info.exe_status")})
      .Wait(Effective(ms_timeout))
      .Get("param.forceTradCalIntoAptMode", cnf,
           {Called("cmd_status", "mm_trad_cal_info.wcdma_trad_cal_info.cmd_status")});
}

VELK_RESULT VELK_MMRf_SetAptPaSettingV2_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmdSetAptPaSettingV2* req,
                                          MMRfTestResultSetAptPaSettingV2* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_SET_APT_PA_SETTING, "GetSetAptPaSettingV2MessageHandler"));
  PutLte(exchange, {"param.setAptPaSettingV2", "input_param.erf_req"}, req)
      .Wait(Effective(ms_timeout));
  return GetLte(exchange, {"param.setAptPaSettingV2", "output_param.erf_req"}, cnf);
}

VELK_RESULT VELK_MMRf_QueryCarKitMappingInfo_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmdQueryCarKitMappingInfoReq* req,
                                               MMRfTestCmdQueryCarKitMappingInfoCnf* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_QUERY_CMR_INFO, "GetCarKitMappingReportMessageHandler"))
      .Put("param.queryCmrInfo", req)
      .Wait(Effective(ms_timeout))
      .Then(NeedResult, cnf)
      .Then(TakeCarKits, cnf);
}
