// What the engine answers for the tests that the radios share.
#include "Utilities/FrameSimulator/confirm_table.h"
#include "messages/modem/codes/rf_mmrf.h"

namespace {

// The parameters of a command that the target has done.
SimulatedConfirm::Member Done(SimulatedConfirm& cnf, const std::string& name) {
  ResultOk(cnf);
  return cnf.Local("param." + name);
}

// Reports whose first members are "<kind>_status" and "<kind>_error_code".
SimulatedConfirm::Member Report(SimulatedConfirm& cnf, const std::string& name,
                                const std::string& kind) {
  const auto report = Done(cnf, name);
  report.Set({{kind + "_status", 1}, {kind + "_error_code", 0}});
  return report;
}

void SetDimensions(const SimulatedConfirm::Member& dimensions, int band, const char* param_type) {
  dimensions.Set({{"rat_idx", 16}, {"rf_band_idx", band}, {param_type, 1}, {"signal_path", 2}});
}

void DpdResult(SimulatedConfirm& cnf) {
  SetDimensions(Report(cnf, "dpd_get_fac_rpt", "dpd").At("dpd_set_get_dim"), 0, "am_pm_param_type");
}

void Cim3Result(SimulatedConfirm& cnf) {
  SetDimensions(Report(cnf, "cim3_get_fac_rpt", "cim3").At("cim3_set_get_dim"), 0,
                "lut_param_type");
}

void PaProfileResult(SimulatedConfirm& cnf) {
  SetDimensions(Report(cnf, "dpd_pa_profile_get_fac_rpt", "dpd_pa").At("dpd_pa_set_get_dim"), 16,
                "pa_param_type");
}

void SelfCalLength(SimulatedConfirm& cnf) {
  cnf.Local("param.getRfSelfKResultLen").Set({{"rat_idx", 1}, {"lid_index", 10}, {"lid_size", 24}});
}

void TadcSetting(SimulatedConfirm& cnf) {
  ResultOk(cnf);
  for (int i = 0; i < 8; ++i) cnf.Peer().At("temp_dac", i).Fill(8, 1);
  cnf.Peer().At("temp_degree").Fill(8, -30, 20);
}

void RfTemperature(SimulatedConfirm& cnf) {
  Done(cnf, "getRfTemp").Set({{"sum[0]", 50}, {"sum[1]", 100}});
}

void TemperatureInformation(SimulatedConfirm& cnf) {
  const auto information = Done(cnf, "getTemperatureInfo");
  for (const char* list : {"status", "tadc_dac", "temperature", "temp_idx"}) {
    information.At(list).Fill(8, 1, 1);
  }
}

// --- Pre-distortion of all paths

constexpr int kDpdRoutes = 6;

void StartDpd(SimulatedConfirm& cnf) {
  Done(cnf, "startDpdPaAndDpdFacCal").Set({{"rat_idx", 64}, {"mm_dpd_cnf.lte_dpd_status", 1}});
}

void DpdPowerControl(const SimulatedConfirm::Member& tpc) {
  tpc.Set({{"rf_band", 10}, {"route_idx", 10}, {"path_select", 1}});
  tpc.Set({{"paControlLevel", 8}, {"calRoomTempIdx", 7}, {"dpd_pa_dpd_cal_done", 1}});
  tpc.Set({{"hysteresisStart0", 0}, {"hysteresisEnd0", 0}});
  tpc.Set({{"hysteresisStart1", 1}, {"hysteresisEnd1", 1}});
  for (const char* levels : {"paMode", "pRf", "paGain", "dc2dcLevel", "vBiasDac", "vm0", "vm1"}) {
    tpc.At(levels).Fill(8, 0, 1);
  }
  for (int s = 0; s < 3; ++s) {
    for (int i = 0; i < 8; ++i) tpc.At("paGainSbWeight", s, i).Fill(15, s + i, 1);
  }
  for (int t = 0; t < 2; ++t) {
    for (int i = 0; i < 5; ++i) tpc.At("dpd_tr", 5 * t + i).Fill(6, t + i, 1);
  }
}

void GetDpd(SimulatedConfirm& cnf) {
  const auto report = Done(cnf, "getDpdPaAndDpdFacCalAll");
  report.At("rat_idx").Set(64);
  report.At("mm_dpd_cnf.lte_dpd_cnf").Set({{"get_status", 1}, {"route_num", 10}});
  for (int c = 0; c < kDpdRoutes; ++c) {
    const auto route = cnf.Peer().At("cnfPeer", c);
    for (const char* tables : {"dpd_peer.am_lut_subband", "dpd_peer.pm_lut_subband"}) {
      for (int s = 0; s < 15; ++s) {
        for (int i = 0; i < 8; ++i) route.At(tables, s).At("lut", i).Fill(16, s + i, 1);
      }
    }
    DpdPowerControl(route.At("dpdtpc_peer"));
  }
}

void SetDpd(SimulatedConfirm& cnf, const char* name) {
  const auto report = Done(cnf, name);
  report.At("rat_idx").Set(64);
  const auto lte = report.At("mm_dpd_cnf.lte_dpd_cnf");
  lte.Set({{"coarse_status", 1}, {"route_num", 10}});
  lte.At("route_status").Fill(kDpdRoutes, 1);
}

void SetPathDelay(SimulatedConfirm& cnf) {
  const auto report = Done(cnf, "setDpdPathDelaySearchRptV2");
  report.At("rat_idx").Set(8);
  report.At("mm_cnf.wcdma_rpt").Set({{"band_num", 2}, {"coarse_status", 1}});
  report.At("mm_cnf.wcdma_rpt.band_status").Fill(5, 1);
}

void StartPathDelay(SimulatedConfirm& cnf) {
  Done(cnf, "startDpdPathDelaySearchRptV2")
      .Set({{"rat_idx", 32}, {"mm_cnf.lte_dpd_delay_status", 1}});
}

void GetPathDelay(SimulatedConfirm& cnf) {
  const auto report = Done(cnf, "getDpdPathDelaySearchRptV2");
  report.At("rat_idx").Set(8);
  report.At("mm_cnf.wcdma_rpt").Set({{"band_num", 2}, {"get_status", 1}});
}

void VerifyChecksum(SimulatedConfirm& cnf) {
  const auto sums = Done(cnf, "verify_check_sum");
  sums.Set({{"total_chksum_cal_lsb", 0x5555}, {"total_chksum_cal_msb", 0x6666}});
  sums.Set({{"total_chksum_curr_cal_lsb", 0x5555}, {"total_chksum_curr_cal_msb", 0x6666}});
}

void CheckMipi(SimulatedConfirm& cnf) {
  Done(cnf, "check_mipi_component").Set({{"entry_count", 2}, {"overall_check_result", 1}});
}

// --- Records that travel as they are

// Their numbers are all below 256, and the rest is 0: so an image is a few bytes at their offsets.
void PutBytes(std::span<char> image,
              std::initializer_list<std::pair<std::size_t, std::uint8_t>> bytes) {
  for (const auto& [offset, value] : bytes) {
    if (offset < image.size()) image[offset] = static_cast<char>(value);
  }
}

template <std::uint8_t kValue>
void FirstParameter(SimulatedConfirm& cnf) {
  constexpr std::size_t kParam = 16;
  ResultOk(cnf);
  PutBytes(cnf.local(), {{kParam, kValue}});
}

void SelfCalStrings(SimulatedConfirm& cnf) {
  FirstParameter<10>(cnf);
  cnf.MakeData(54400);
  constexpr std::string_view kEntry("\5\0\7\0EEEEEEE", 11);
  kEntry.copy(cnf.data().data(), cnf.data().size());
}

void Configuration(SimulatedConfirm& cnf) {
  ResultOk(cnf);
  PutBytes(cnf.data(), {{0, 2}, {4, 1}, {6, 1}, {8, 2}, {10, 1}});
  PutBytes(cnf.data(), {{448, 3}, {450, 1}, {452, 2}});
  PutBytes(cnf.data(), {{5476, 10}, {5478, 2}, {5480, 200}, {5482, 100}});
  PutBytes(cnf.data(), {{5484, 4}, {5486, 2}, {5488, 1}});
}

void DpdCapability(SimulatedConfirm& cnf) {
  ResultOk(cnf);
  cnf.MakeData(4804);
  PutBytes(cnf.data(), {{0, 10}});
}

void TasStates(SimulatedConfirm& cnf) {
  const auto states = Done(cnf, "getTasStateCfgV7");
  states.Set({{"rat_idx", 5}, {"band_cnt", 4}, {"current_forced_flag", 1}});
  states.Set({{"current_tx_state", 7}, {"current_rx_state", 8}});
  PutBytes(cnf.data(), {{0, 1}, {2, 3}, {3, 2}, {4, 5}, {402, 4}, {404, 2}, {405, 3}, {406, 6}});
}

constexpr ConfirmRow kRows[] = {
    {MMRF_TEST_CMD_GET_RF_CAPABILITY, [](SimulatedConfirm& cnf) { cnf.MakeData(16); }},
    {MMRF_TEST_CMD_START_DPD_FAC_CAL,
     [](SimulatedConfirm& cnf) { Report(cnf, "dpd_start_fac_rpt", "dpd"); }},
    {MMRF_TEST_CMD_GET_DPD_FAC_RESULT, DpdResult, "MMRfTestDPDAMLutPerBand"},
    {MMRF_TEST_CMD_SET_DPD_FAC_RESULT,
     [](SimulatedConfirm& cnf) { Report(cnf, "dpd_set_fac_rpt", "dpd"); }},
    {MMRF_TEST_CMD_DPD_FAC_EN_DIS,
     [](SimulatedConfirm& cnf) { Report(cnf, "dpd_en_dis_rpt", "dpd"); }},
    {MMRF_TEST_CMD_START_CIM3_FAC_CAL,
     [](SimulatedConfirm& cnf) { Report(cnf, "cim3_start_fac_rpt", "cim3"); }},
    {MMRF_TEST_CMD_GET_CIM3_FAC_RESULT, Cim3Result, "MMRfTestCIM3LutPerBand"},
    {MMRF_TEST_CMD_SET_CIM3_FAC_RESULT,
     [](SimulatedConfirm& cnf) { Report(cnf, "cim3_set_fac_rpt", "cim3"); }},
    {MMRF_TEST_CMD_CIM3_FAC_EN_DIS,
     [](SimulatedConfirm& cnf) { Report(cnf, "cim3_en_dis_rpt", "cim3"); }},
    {MMRF_TEST_CMD_START_RF_SELF_CAL, ResultOk},
    {MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT, [](SimulatedConfirm&) {}},
    {MMRF_TEST_CMD_SET_RF_SELF_CAL_RESULT, ResultOk},
    {MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT_LEN, SelfCalLength},
    {MMRF_TEST_CMD_START_DPD_PA_PROFILE_FAC_CAL,
     [](SimulatedConfirm& cnf) { Report(cnf, "dpd_pa_profile_start_fac_rpt", "dpd_pa"); }},
    {MMRF_TEST_CMD_GET_DPD_PA_PROFILE_FAC_RESULT, PaProfileResult, "MMRfTestDPDPaProfileFacParam"},
    {MMRF_TEST_CMD_SET_DPD_PA_PROFILE_FAC_RESULT,
     [](SimulatedConfirm& cnf) { Report(cnf, "dpd_pa_profile_set_fac_rpt", "dpd_pa"); }},
    {MMRF_TEST_CMD_GET_TADC_SETTING, TadcSetting, "MMRfTestCmdGetTadcSetting"},
    {MMRF_TEST_CMD_SET_TADC_SETTING, ResultOk},
    {MMRF_TEST_CMD_GET_RF_TEMP, RfTemperature},
    {MMRF_TEST_CMD_GET_TEMPERATURE_INFO, TemperatureInformation},
    {MMRF_TEST_CMD_START_DPD_PA_AND_DPD_FAC_CAL_V2, StartDpd},
    {MMRF_TEST_CMD_GET_DPD_PA_AND_DPD_FAC_CAL_ALL_V2, GetDpd,
     "MMRfTestResultGetDpdPaAndDpdFacCalAllCnfPeer"},
    {MMRF_TEST_CMD_SET_DPD_PA_AND_DPD_FAC_CAL_ALL_V2,
     [](SimulatedConfirm& cnf) { SetDpd(cnf, "setDpdPaAndDpdFacCalAll"); }},
    {MMRF_TEST_CMD_SET_DPD_PA_AND_DPD_FAC_CAL_PARTIAL_V2,
     [](SimulatedConfirm& cnf) { SetDpd(cnf, "setDpdPaAndDpdFacCalPartial"); }},
    {MMRF_TEST_CMD_ET_PA_GAIN_ADJUST,
     [](SimulatedConfirm& cnf) { Report(cnf, "et_pa_gain_adjust_rpt", "pa_gain_adjust"); },
     "MMRfTestEtPaGainAdjustRpt"},
    {MMRF_TEST_CMD_SET_DPD_PATH_DELAY_SEARCH_V2, SetPathDelay},
    {MMRF_TEST_CMD_START_DPD_PATH_DELAY_SEARCH_V2, StartPathDelay},
    {MMRF_TEST_CMD_GET_DPD_PATH_DELAY_SEARCH_V2, GetPathDelay,
     "MMRfTestResultGetLteDpdPathDelaySearchRptPeerV2"},
    {kMmrfSetSelfCalDataV7, ResultOk},
    {kMmrfGetSelfCalDataStringV7, SelfCalStrings},
    {MMRF_TEST_CMD_VERIFY_CHECKSUM, VerifyChecksum},
    {MMRF_TEST_CMD_EN_QUERY_CONFIG, Configuration, "MMRfTestResult_EN_QueryConfigV7"},
    {MMRF_TEST_CMD_CHECK_MIPI_COMPONENT, CheckMipi, "MMRfTestCmd_CheckMipiComponent_CnfPeerData"},
    {MMRF_TEST_CMD_START_DPD_FAC_CAL_V7, FirstParameter<51>},
    {MMRF_TEST_CMD_SET_DPD_FAC_CAL_ALL_V7, FirstParameter<52>},
    {MMRF_TEST_CMD_SET_DPD_FAC_CAL_PARTIAL_V7, FirstParameter<53>},
    {MMRF_TEST_CMD_GET_DPD_RF_CAPABILITY_V7, DpdCapability},
    {MMRF_TEST_CMD_GET_TAS_STATE_CFG_V7, TasStates, "MMRfTestResultGetTasStateCfgV7PeerBuffer"},
};

}  // namespace

std::span<const ConfirmRow> MultiModeConfirms() { return kRows; }
