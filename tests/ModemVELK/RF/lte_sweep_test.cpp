// A row for each LTE command of the later generations, and for each form of its unions.
#include <gtest/gtest.h>

#include "messages/modem/codes/rf_lte.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"
#include "velk/rf_lte.h"

namespace {

class LteSweepTest : public RadioTest {
 protected:
  LteSweepTest() : RadioTest(kLte) {}

  // For the two commonest orders of arguments.
  template <class Request>
  void Row(const Sweep::Command& command, VELK_RESULT (*call)(std::uint32_t, Request*),
           Swept<std::remove_const_t<Request>> sent) {
    sweep_(
        command, [=](auto req) { return call(kLong, req); }, sent);
  }
  template <class Request>
  void Row(const Sweep::Command& command, VELK_RESULT (*call)(Request*, std::uint32_t),
           Swept<std::remove_const_t<Request>> sent) {
    sweep_(
        command, [=](auto req) { return call(req, kLong); }, sent);
  }
  template <class Request, class Result>
  void Row(const Sweep::Command& command,
           VELK_RESULT (*call)(std::uint32_t, const Request*, Result*), Swept<Request> sent,
           Swept<Result> got) {
    sweep_(
        command, [=](auto req, auto result) { return call(kLong, req, result); }, sent, got);
  }
  template <class Request, class Result>
  void Row(const Sweep::Command& command,
           VELK_RESULT (*call)(const Request*, std::uint32_t, Result*), Swept<Request> sent,
           Swept<Result> got) {
    sweep_(
        command, [=](auto req, auto result) { return call(req, kLong, result); }, sent, got);
  }
};

TEST_F(LteSweepTest, Transmits) {
  Row({"VELK_ERf_AfcSingleToneTx_V2", 62}, VELK_ERf_AfcSingleToneTx_V2,
      Put<ERfTestCmdAfcSingleToneTxV2>("param.afcSingleToneTxParamV2"));
  Row({"VELK_ERf_TpcSingleToneTx_V2", 63}, VELK_ERf_TpcSingleToneTx_V2,
      Put<ERfTestCmdTpcSingleToneTxV2>("param.tpcSingleToneTxParamV2"));
  Row({"VELK_ERf_TxPucch_V2", 68}, VELK_ERf_TxPucch_V2,
      Put<ERfTestCmdPucchTxV2>("param.pucchTxParamV2"));
  Row({"VELK_ERf_TxPrach_V2", 69}, VELK_ERf_TxPrach_V2,
      Put<ERfTestCmdPrachTxV2>("param.prachTxParamV2"));
  Row({"VELK_ERf_TxSrs_V2", 70}, VELK_ERf_TxSrs_V2, Put<ERfTestCmdSrsTxV2>("param.srsTxParamV2"));
  Row({"VELK_ERf_TxSrs_V5", 102, kNoSupportRow}, VELK_ERf_TxSrs_V5,
      Put<ERfTestCmd_StartSrsTxCaV5_ReqParam>("param.srsTxParamV5"));
  Row({"VELK_ERf_TxCfgUpdate", 126}, VELK_ERf_TxCfgUpdate,
      Put<ERfTestCmdTxCfgUpdt>("param.set_txc_cfg"));
  Row({"VELK_ERf_FhcAfcTxCal", 106}, VELK_ERf_FhcAfcTxCal,
      Put<ERfTestCmd_FhcAfcTxCal_ReqParam>("param.fhcAfcTxCal"),
      Get<ERfTestCmd_FhcAfcTxCal_CnfParam>("param.fhcAfcTxCal"));
  std::uint32_t status;
  sweep_(
      {"VELK_ERf_TxPusch_V2", 67},
      [&](auto cmd) { return VELK_ERf_TxPusch_V2(kLong, cmd, &status); },
      Put<ERfTestCmdPuschTxV2>("param.puschTxParamV2"));
  sweep_(
      {"VELK_ERf_TxPusch_V5", 101, kNoSupportRow},
      [&](auto req) { return VELK_ERf_TxPusch_V5(kLong, req, &status); },
      Put<ERfTestCmd_StartPuschTxCaV5_ReqParam>("param.puschTxParamV5"));

  ERfTestCmdTpcSingleToneTxV2 tone{};
  tone.pga_mode = 0x1234;
  phone_.ForgetRequests();
  EXPECT_EQ(VELK_ERf_TpcSingleToneTx_V2(kLong, &tone), VELK_SUCCESS);
  EXPECT_EQ(WaitForRequest(ERF_TEST_CMD_START_TPC_SINGLE_TONE_TX_V2)
                .Get("param.tpcSingleToneTxParamV2.pga_mode"),
            0x34);
}

template <int kMode, class Request>
void InMode(Request& req) {
  req.opMode = kMode;
}

TEST_F(LteSweepTest, ReceivesACellInEachMode) {
  using V2 = ERfTestCmdMixRx_CaMode_V2;
  using V3 = ERfTestCmdMixRx_CaMode_V3;
  using V5 = ERFTestCmd_StartMixRxCaV5_ReqParam;
  const std::string normal = "mix_rx_dl_ul_ca_normal_mode", force = "mix_rx_force_mode",
                    tx_force = "mix_rx_tx_force_mode";
  for (const auto& [arm, mode] : {std::pair{normal, &InMode<0, V2>}, {force, InMode<2, V2>}}) {
    Row({"VELK_ERf_StartMixRx_CaMode_V2", 71, kNoSupportRow}, VELK_ERf_StartMixRx_CaMode_V2,
        Put<V2>("param.startMixRxParamV2").Arm("reqParam", arm).With(mode));
  }
  for (const auto& [arm, mode] : {std::pair{normal, &InMode<0, V3>},
                                  {force, InMode<1, V3>},
                                  {tx_force, InMode<2, V3>},
                                  {force, InMode<3, V3>}}) {
    Row({"VELK_ERf_StartMixRx_CaMode_V3", 86, kNoSupportRow}, VELK_ERf_StartMixRx_CaMode_V3,
        Put<V3>("param.startMixRxParamV3").Arm("reqParam", arm).With(mode));
  }
  for (const auto& [arm, mode] : {std::pair{normal, &InMode<0, V5>}, {tx_force, InMode<2, V5>}}) {
    Row({"VELK_ERf_StartMixRx_CaMode_V5", 99, kNoSupportRow}, VELK_ERf_StartMixRx_CaMode_V5,
        Put<V5>("param.startMixRxParamV5").Arm("reqParam", arm).With(mode));
  }

  V2 cmd{};
  auto& carriers = cmd.reqParam.mix_rx_dl_ul_ca_normal_mode;
  for (auto& carrier : carriers.mix_rx_dl_ul_ca_normal_mode_param)
    carrier.band = carrier.mcsMode = 7;
  carriers.numOfDlCC = 1;
  phone_.ForgetRequests();
  EXPECT_EQ(VELK_ERf_StartMixRx_CaMode_V2(kLong, &cmd), VELK_SUCCESS);
  const auto sent = WaitForRequest(ERF_TEST_CMD_START_MIX_RX_V2);
  const std::string path = "param.startMixRxParamV2.reqParam." + normal + "." + normal + "_param";
  EXPECT_EQ(sent.Get(path + "[0].band"), 7);
  EXPECT_EQ(sent.Get(path + "[0].mcsMode"), 0) << "no uplink";
  EXPECT_EQ(sent.Get(path + "[1].band"), 0) << "not counted";
}

template <int kRoute, bool kPartialOn, class Request>
void OnRoute(Request& req) {
  req.routeidx = kRoute;
  req.is_partialon = kPartialOn;
}

// The routes on both sides of the first one that is told gain by gain.
template <int kFirst, class Request>
auto GainForms() {
  return std::vector<std::pair<std::string, void (*)(Request&)>>{{"sc", OnRoute<kFirst - 1, false>},
                                                                 {"gbg", OnRoute<kFirst, false>},
                                                                 {"sc", OnRoute<kFirst, true>}};
}

TEST_F(LteSweepTest, MeasuresInTheFormOfTheRoute) {
  Row({"VELK_ERf_Rssi_V2", 64}, VELK_ERf_Rssi_V2, Put<ERfTestCmdRSSIV2>("param.rssiRxV2Param"),
      GetPeer<ERfTestResultRSSIV2CnfPdu>("ERfTestResultRSSIV2CnfPdu"));
  using Rssi = ERfTestCmd_StartRssiV3_ReqParam_T;
  for (const auto& [form, route] : GainForms<96, Rssi>()) {
    Row({"VELK_ERf_StartRssiV3", 78, kNoSupportRow}, VELK_ERf_StartRssiV3,
        Put<Rssi>("param.startRssiV3").Arm("rssi_start_input", form + "_rxinput").With(route),
        GetPeer<ERfTestCmd_StartRssiV3_CnfPdu_T>("ERfTestCmd_StartRssiV3_CnfPdu_T")
            .Arm("StartRssi_output", form + "_rxoutput"));
  }
  using V3 = ERfTestCmd_GetRxGainInfoV3_ReqParam_T;
  for (const auto& [form, route] : GainForms<96, V3>()) {
    Row({"VELK_ERf_GetRxGainInfoV3", 79, kNoSupportRow}, VELK_ERf_GetRxGainInfoV3,
        Put<V3>("param.getRxGainInfoV3").Arm("rxgaininfo_input", form + "_rxinput").With(route),
        GetPeer<ERfTestCmd_GetRxGainInfoV3_CnfPdu_T>("ERfTestCmd_GetRxGainInfoV3_CnfPdu_T")
            .Arm("rxgaininfo_output", form + "_rxoutput"));
  }
  using V5 = ERfTestCmd_GetRxGainInfoV5_ReqParam;
  for (const auto& [form, route] : GainForms<512, V5>()) {
    Row({"VELK_ERf_GetRxGainInfoV5", 96, kNoSupportRow}, VELK_ERf_GetRxGainInfoV5,
        Put<V5>("param.getRxGainInfoV5").Arm("rxgaininfo_input", form + "_rxinput").With(route),
        GetPeer<ERfTestCmd_GetRxGainInfoV5_CnfPdu>("ERfTestCmd_GetRxGainInfoV5_CnfPdu")
            .Without(form == "sc" ? "rxgaininfo_output.gbg_rxoutput"
                                  : "rxgaininfo_output.sc_rxoutput"));
  }
}

template <int kRoute, class Request>
void Forced(Request& req) {
  req.is_forcedmode = 1;
  OnRoute<kRoute, false>(req.contrx_param.forcedmode);
}

TEST_F(LteSweepTest, ReceivesContinuously) {
  Row({"VELK_ERf_ContRx", 26}, VELK_ERf_ContRx, Put<ERfTestCmdContRx>("param.contRxParam"));
  Row({"VELK_ERf_ContRx_CaMode", 43}, VELK_ERf_ContRx_CaMode,
      Put<ERfTestCmdContRx_CaMode>("param.contRxParamCaMode"));
  const auto normal = [](auto& req) { req.is_forcedmode = 0; };
  const auto v2 = [](const char* arm) {
    return Put<ERfTestCmdContRxV2>("param.contRxParamV2").Arm("contrx_param", arm);
  };
  Row({"VELK_ERf_ContRx_V2", 65}, VELK_ERf_ContRx_V2, v2("forcemode"));
  Row({"VELK_ERf_ContRx_V2", 65}, VELK_ERf_ContRx_V2, v2("normalmode").With(normal));

  const auto forms = [&]<class Request, int kFirst>(const char* path) {
    const auto forced = [&](const char* arm) {
      return Put<Request>(path).Arm("contrx_param", "forcedmode").Arm("cont_rx_input", arm);
    };
    return std::vector{Put<Request>(path).Arm("contrx_param", "normalmode").With(normal),
                       forced("sc_rxinput").With(Forced<kFirst - 1>),
                       forced("gbg_rxinput").With(Forced<kFirst>)};
  };
  for (const auto& form :
       forms.operator()<ERfTestCmd_StartContRxV3_ReqParam_T, 96>("param.startContRxV3")) {
    Row({"VELK_ERf_StartContRxV3", 80, kNoSupportRow}, VELK_ERf_StartContRxV3, form);
  }
  for (const auto& form :
       forms.operator()<ERfTestCmd_StartContRxV5_ReqParam, 512>("param.startContRxV5")) {
    Row({"VELK_ERf_StartContRxV5", 98, kNoSupportRow}, VELK_ERf_StartContRxV5, form,
        Get<ERfTestCmd_StartContRxV5_Cnf>("param.getTxRxRouteInfoParam"));
  }
  Row({"VELK_ERf_GetTxRxRouteInfo", 66}, VELK_ERf_GetTxRxRouteInfo,
      Put<ERfTestCmdGetTxRxRouteInfo>("param.getTxRxRouteInfo"),
      GetPeer<ERfTestResultGetTxRxRouteInfoCnfPdu>("ERfTestResultGetTxRxRouteInfoCnfPdu")
          .Without("get_status"));
  Row({"VELK_ERf_GetTxRxRouteInfoV5", 97}, VELK_ERf_GetTxRxRouteInfoV5,
      Put<ERfTestCmd_GetTxRxRouteInfoV5_ReqParam>("param.getTxRxRouteInfoV5"),
      GetPeer<ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu>("ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu")
          .Without("get_status"));
}

TEST_F(LteSweepTest, CarriesSettings) {
  Row({"VELK_ERf_ForceTasSwitch", 55}, VELK_ERf_ForceTasSwitch,
      Put<ERfTestCmdTasCfg>("param.tas_cfg"));
  Row({"VELK_ERf_SetLnaSrx", 41}, VELK_ERf_SetLnaSrx,
      Put<ERfTestCmdSetRxCommonCfg>("param.setRxCommonParam"));
  Row({"VELK_ERf_SetCoTmsData", 38}, VELK_ERf_SetCoTmsData, Put<ERfCoTmsData>("param.coTmsData"));
  Row({"VELK_ERf_SetTadcSetting", 24, kNoSupportRow}, VELK_ERf_SetTadcSetting,
      PutPeer<ERfTadcSetting>("ERfTadcSetting"));
  Row({"VELK_ERf_SetEtMode", 30}, VELK_ERf_SetEtMode, Put<ERfEtModeSetting>("param.etModeSetting"));
  Row({"VELK_ERf_StartEtPathDelaySearch", 40}, VELK_ERf_StartEtPathDelaySearch,
      Put<ERfTestCmdEtPathDelayStartSetting>("param.etPathDelayStartSetting"));
  Row({"VELK_ERf_SetNsftTxPowerOffset", 111}, VELK_ERf_SetNsftTxPowerOffset,
      Put<ERfTestCmdSetTxPowerOffsetAdjustmentReq>("param.setTxPowerOffset"));
  Row({"VELK_ERf_GetNsftTxPowerOffset", 110}, VELK_ERf_GetNsftTxPowerOffset,
      Put<ERfTestCmdGetTxPowerOffsetAdjustmentReq>("param.getTxPowerOffset"),
      Get<ERfTestCmdGetTxPowerOffsetAdjustmentCnf>("param.txPowerOffsetResult"));
  Row({"VELK_ERf_QueryNVRAMInfo", 36}, VELK_ERf_QueryNVRAMInfo,
      Put<ERfNVRAMInfoReq>("param.nvramInfo"),
      Get<ERfNVRAMInfoCnf>("param.nvramInfo").Without("nvramInfo").With([](auto& cnf) {
        cnf.lid_count = 0;
      }));

  EXPECT_EQ(sweep_({"VELK_ERf_SetToolUsage", 35}, [] { return VELK_ERf_SetToolUsage(300, kLong); })
                .Get("param.tool_usage"),
            300);
  EXPECT_EQ(sweep_({"VELK_ERf_UbinModeSetup", 94}, [] { return VELK_ERf_UbinModeSetup(kLong, 3); })
                .Get("param.ubinModeSetup.ubin_activate"),
            3);
  auto sent = sweep_(
      {"VELK_ERf_GetRfTemperature", 22, kNoSupportRow},
      [](auto result) { return VELK_ERf_GetRfTemperature(kLong, 300, result); },
      Get<ERf_TemperatureResult>("param.rfTemperature"));
  EXPECT_EQ(sent.Get("param.measure_count"), 300);
  sent = sweep_(
      {"VELK_ERf_GetPathLossSetting", 18},
      [](auto result) { return VELK_ERf_GetPathLossSetting(5, kLong, result); },
      GetPeer<ERfRSSIBandGainTable>("ERfRSSIBandGainTable"));
  EXPECT_EQ(sent.Get("param.rxRSSITableBandIndex"), 5);
  sent = sweep_(
      {"VELK_ERf_SetEtCalSetting", 34},
      [](auto setting) { return VELK_ERf_SetEtCalSetting(300, setting, kLong); },
      PutPeer<ERfEtCalSetting>("ERfEtCalSetting"));
  EXPECT_EQ(sent.Get("param.rf_band_idx"), 300);
  sent = sweep_(
      {"VELK_ERf_GetEtCalSetting", 33},
      [](auto result) { return VELK_ERf_GetEtCalSetting(301, kLong, result); },
      GetPeer<ERfEtCalSetting>("ERfEtCalSetting"));
  EXPECT_EQ(sent.Get("param.rf_band_idx"), 301);
}

TEST_F(LteSweepTest, Hops) {
  Row({"VELK_ERf_FHC", 20}, VELK_ERf_FHC, PutPeer<ERf_FHC_Cmd>("ERf_FHC_Cmd"),
      GetPeer<ERf_FHC_TRx_Rpt>("ERf_FHC_TRx_Rpt"));
  auto ca_mode = PutPeer<ERf_FHC_Cmd_CaMode>("ERf_FHC_Cmd_CaMode").With([](auto& cmd) {
    cmd.txCmd.pwr_step_num = 12;
  });
  for (int i = 10; i < 21; ++i) {
    for (const std::string side : {"txCmd", "rxCmd"})
      ca_mode.ignored.push_back(side + ".band_param[" + std::to_string(i) + "]");
  }
  phone_.ForgetRequests();
  Row({"VELK_ERf_FHC_CaMode", 49}, VELK_ERf_FHC_CaMode, ca_mode,
      GetPeer<ERf_FHC_CaMode_Rpt>("ERf_FHC_TRx_CaMode_Rpt"));
  EXPECT_EQ(WaitForRequest(ERF_TEST_CMD_START_FHC_CA_MODE)
                .GetPayload("ERf_FHC_Cmd_CaMode", "txCmd.band_param[10].ul_freq[0]"),
            0);
  Row({"VELK_ERf_FHC_CaModeV2", 59}, VELK_ERf_FHC_CaModeV2,
      PutPeer<ERf_FHC_V2_CaMode_Cmd>("ERf_FHC_V2_CaMode_Cmd"),
      GetPeer<ERf_FHC_V2_CaMode_Rpt>("ERf_FHC_V2_CaMode_Rpt"));
}

TEST_F(LteSweepTest, SendsTheSeventhGenerationAsItIs) {
  RecordedTrace trace;
  std::uint32_t status;
  sweep_(
      {"VELK_ERf_TxSfftPusch_V7", 145, kNoSupportRow},
      [&](auto req) { return VELK_ERf_TxSfftPusch_V7_r(0, kLong, req, &status); },
      PutParam<ERfTestCmd_StartSfftPuschTxV7_ReqParam>());
  sweep_(
      {"VELK_ERf_StartMixRxNormalCA_V7", 131, kNoSupportRow},
      [](auto req) { return VELK_ERf_StartMixRxNormalCA_V7_r(0, kLong, req); },
      PutParam<ERfTestCmd_StartMixRxNormalCaV7_ReqParam>());
  sweep_(
      {"VELK_ERf_TrxCfgUpdateRxCfg", 136},
      [](auto req) { return VELK_ERf_TrxCfgUpdateRxCfg_r(0, kLong, req); },
      PutParam<ERfTestCmd_SetRxCfg_ReqParam>());
  sweep_(
      {"VELK_ERf_SetListModeRouteSwitchTime", 142},
      [](auto req) { return VELK_ERf_SetListModeRouteSwitchTime_r(0, kLong, req); },
      PutParam<ERfTestCmd_NsftRouteSwitchTime_ReqParam>());
  sweep_(
      {"VELK_ERf_SetRxDefaultAntMask", 147},
      [](auto... records) { return VELK_ERf_SetRxDefaultAntMask_r(0, kLong, records...); },
      PutParam<ERFTestCmd_DefaultRxAntMask_ReqParam>(), GetParam<ERFTestCmd_DefaultCnfParam>());
  sweep_(
      {"VELK_ERf_StartSensRx_V7", 144},
      [](auto... records) { return VELK_ERf_StartSensRx_V7_r(0, kLong, records...); },
      PutParam<ERfTestCmd_SensitivityQuery_ReqParam>(),
      GetParam<ERfTestCmd_SensitivityQuery_CnfParam>());
  sweep_(
      {"VELK_ERf_StartSensRxEx_V7", 146, kNoSupportRow},
      [](auto... records) { return VELK_ERf_StartSensRxEx_V7_r(0, kLong, records...); },
      PutParam<ERfTestCmd_SensitivityQueryEx_ReqParam>(),
      GetParam<ERfTestCmd_SensitivityQuery_CnfParam>());
  sweep_(
      {"VELK_ERf_DumpSnrJudgement_V7", 143},
      [](auto... records) { return VELK_ERf_DumpSnrJudgement_V7_r(0, kLong, records...); },
      PutParam<ERfTestCmd_DumpSnrJudgement_ReqParam>(),
      GetParam<ERfTestCmd_DumpSnrJudgement_CnfParam>(),
      GetPeerBytes<ERfTestCmd_DumpSnrJudgement_CnfPdu>());
  sweep_(
      {"VELK_ERf_SetHLTempDc2dc", 139},
      [](auto... records) { return VELK_ERf_SetHLTempDc2dc_r(0, kLong, records...); },
      PutParam<ERFTestCmd_SetHLTempDc2dc_ReqParam>(),
      PutPeerBytes<ERFTestCmd_SetHLTempDc2dc_ReqPdu>(),
      GetParam<ERFTestCmd_SetHLTempDc2dc_CnfParam>());
  sweep_(
      {"VELK_ERf_GetHLTempDc2dc", 140},
      [](auto... records) { return VELK_ERf_GetHLTempDc2dc_r(0, kLong, records...); },
      PutParam<ERFTestCmd_GetHLTempDc2dc_ReqParam>(),
      PutPeerBytes<ERFTestCmd_GetHLTempDc2dc_ReqPdu>(),
      GetParam<ERFTestCmd_GetHLTempDc2dc_CnfParam>(),
      GetPeerBytes<ERFTestCmd_GetHLTempDc2dc_CnfPdu>());
  const std::string text = trace.Take();
  EXPECT_EQ(text.find("Cannot find specified logging structure"), text.npos);
  EXPECT_NE(text.find("VELK_ERf_StartSensRx_V7_r() get debug info, size = 0."), text.npos);
}

TEST_F(LteSweepTest, JudgesEachAnswerInItsOwnWay) {
  std::uint32_t status = 9;
  std::int32_t reading = 0;
  const auto sfft = [&] {
    const ERfTestCmd_StartSfftPuschTxV7_ReqParam req{};
    return VELK_ERf_TxSfftPusch_V7_r(0, kLong, &req, &status);
  };
  const auto mix = [] {
    const ERfTestCmd_StartMixRxNormalCaV7_ReqParam req{};
    return VELK_ERf_StartMixRxNormalCA_V7_r(0, kLong, &req);
  };
  const auto update = [] {
    const ERfTestCmd_SetRxCfg_ReqParam req{};
    return VELK_ERf_TrxCfgUpdateRxCfg_r(0, kLong, &req);
  };
  const auto switch_time = [] {
    const ERfTestCmd_NsftRouteSwitchTime_ReqParam req{};
    return VELK_ERf_SetListModeRouteSwitchTime_r(0, kLong, &req);
  };
  const auto routes = [] {
    const ERfTestCmdGetTxRxRouteInfo req{};
    ERfTestResultGetTxRxRouteInfoCnfPdu result;
    return VELK_ERf_GetTxRxRouteInfo(kLong, &req, &result);
  };
  const auto gains = [] {
    const ERfTestCmd_GetRxGainInfoV5_ReqParam req{};
    ERfTestCmd_GetRxGainInfoV5_CnfPdu result;
    return VELK_ERf_GetRxGainInfoV5(kLong, &req, &result);
  };
  const auto adc = [&] { return VELK_ERf_QueryTempAuxAdc(kLong, &reading); };
  const struct {
    std::uint32_t code;
    std::function<VELK_RESULT()> call;
    std::uint32_t result, status;
    VELK_RESULT wanted;
  } kCases[] = {
      {145, sfft, 5, 3, VELK_SUCCESS},        {145, sfft, 0, 4, VELK_FAILED},
      {131, mix, 1, 3, VELK_FAILED},          {131, mix, 0, 0, VELK_FAILED},
      {136, update, 2, 0, VELK_FAILED},       {136, update, 7, 0, VELK_FAILED},
      {142, switch_time, 0, 0, VELK_SUCCESS}, {66, routes, 7, 0, VELK_SUCCESS},
      {66, routes, 0, 0, VELK_FAILED},        {96, gains, 2, 0, VELK_FAILED},
      {93, adc, 1, 6, VELK_SUCCESS},          {93, adc, 0, 7, VELK_FAILED},
  };
  for (const auto& c : kCases) {
    On(c.code).Result(c.result).Set("param.tempAuxAdc.auxadc_temp", c.status);
    EXPECT_EQ(c.call(), c.wanted) << c.code << " with " << c.result;
  }
  EXPECT_EQ(status, 4u) << "also after a refusal";
  EXPECT_EQ(reading, 6);
  ExpectSupportRow("VELK_ERf_QueryTempAuxAdc", 93);
}

}  // namespace
