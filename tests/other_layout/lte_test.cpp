// Commands of the LTE radio by path.
#include <gtest/gtest.h>

#include <memory>

#include "other_layout/lte_messages.h"
#include "other_layout/phone.h"
#include "support/bytes.h"
#include "velk/rf_lte.h"

namespace {

constexpr std::uint16_t kLte = 91;

class OtherLteLayoutTest : public OtherLayoutTest {
 protected:
  // Carries out a command that gets this answer, and hands back the parameter that it sent.
  template <class Call>
  auto Sent(target::FT_ERF_TEST_CNF answer, Call call, const std::string& payload = "") {
    AnswerWith(kLte, answer, payload);
    phone_.ForgetRequests();
    EXPECT_EQ(call(), VELK_SUCCESS) << answer.type;
    return phone_.WaitForRequest(kLte, answer.type).As<target::FT_ERF_TEST_REQ>().param;
  }
};

TEST_F(OtherLteLayoutTest, LeavesOutWhatTheTargetLacks) {
  const target::FT_ERF_TEST_CNF done{{}, 17, 0, {1}};
  target::ERfTestResultRSSI told{{-480, -500, 7}, {3, 4}, {300, 40000}, 2};
  AnswerWith(kLte, done, BytesOf(told));
  ERfTestCmdRSSI cmd{200, 7, 2, {300, 40000}, 5, -100, -3000};
  ERfTestResultRSSI result;
  ASSERT_EQ(VELK_ERf_Rssi(&cmd, kLong, &result), VELK_SUCCESS);
  const auto sent = phone_.WaitForRequest(kLte, 17).As<target::FT_ERF_TEST_REQ>().param.rssiRxParam;
  EXPECT_EQ(std::tuple(std::uint8_t(sent.duplexMode), sent.band, sent.num_freq, sent.dl_freq[1],
                       sent.gain1, sent.gain2),
            std::tuple(200, 7, 2, 40000u, -100, -3000));
  const ERfTestResultRSSI wanted{2, {300, std::int16_t(40000)}, {-480, -500}, {3, 4}, {}, {}};
  EXPECT_EQ(Numbers(result), Numbers(wanted));

  told.rssi[1] = -40000;
  AnswerWith(kLte, done, BytesOf(told));
  EXPECT_EQ(VELK_ERf_Rssi(&cmd, kLong, &result), VELK_FAILED) << "not a level of 0";
  cmd.gain1 = -200;
  EXPECT_EQ(VELK_ERf_Rssi(&cmd, kLong, &result), VELK_INTERNAL_DB_ERROR);
}

TEST_F(OtherLteLayoutTest, FindsTheArmsOfUnionsByTheirNames) {
  AnswerWith(kLte, target::FT_ERF_TEST_CNF{{}, 78, 0, {1}},
             BytesOf(target::ERfTestCmd_StartRssiV3_CnfPdu_T{{{{1, 2}}, {{{3, 4}, {5, 6}}}}}));
  const auto sent = [&](std::uint32_t code, std::size_t number) {
    return phone_.WaitForRequest(kLte, code, number).As<target::FT_ERF_TEST_REQ>().param;
  };
  ERfTestCmd_StartRssiV3_ReqParam_T req{};
  ERfTestCmd_StartRssiV3_CnfPdu_T result;
  req.rssi_start_input.sc_rxinput.rf_gain[1] = -7;
  ASSERT_EQ(VELK_ERf_StartRssiV3(kLong, &req, &result), VELK_SUCCESS);
  EXPECT_EQ(BytesOf(sent(78, 1).startRssiV3), BytesOf(std::array{0, -7, 0, 0, 0, 0}));
  EXPECT_EQ(result.StartRssi_output.sc_rxoutput.lna_mode[1], 2);
  req.routeidx = 96;
  req.rssi_start_input.gbg_rxinput = {{}, {{1, 2}, {3, -4}}, {}};
  ASSERT_EQ(VELK_ERf_StartRssiV3(kLong, &req, &result), VELK_SUCCESS);
  EXPECT_EQ(BytesOf(sent(78, 2).startRssiV3), BytesOf(std::array{0, 0, 1, 2, 3, -4}));
  EXPECT_EQ(result.StartRssi_output.gbg_rxoutput.lna_mode[1][0], 5);

  AnswerWith(kLte, target::FT_ERF_TEST_CNF{{}, 65, 0, {1}});
  ERfTestCmdContRxV2 cmd{1, {.forcemode = {9, 0, 0, 0, 0, 0x10003}}};
  ASSERT_EQ(VELK_ERf_ContRx_V2(kLong, &cmd), VELK_SUCCESS);
  EXPECT_EQ(BytesOf(sent(65, 1).contRxParamV2), BytesOf(std::array{3, 9, 0, 0, 0}));
  cmd = {0, {.normalmode = {1, {}, {1, 3, 7, 41}, {0x105}}}};
  ASSERT_EQ(VELK_ERf_ContRx_V2(kLong, &cmd), VELK_SUCCESS);
  EXPECT_EQ(BytesOf(sent(65, 2).contRxParamV2), BytesOf(std::array{1, 3, 7, 41, 5}));
}

TEST_F(OtherLteLayoutTest, SomeCommandsWantEveryMember) {
  const ERfTestCmd_StartSrsTxCaV5_ReqParam srs{};
  const ERfTestCmdTxCfgUpdt update{};
  EXPECT_EQ(VELK_ERf_TxSrs_V5(kLong, &srs), VELK_INTERNAL_DB_ERROR);
  EXPECT_EQ(VELK_ERf_TxCfgUpdate(kLong, &update), VELK_INTERNAL_DB_ERROR);
  static const ERfTestCmdRxTxSetting setting{};
  ERfTestResultSetRxTxSettingCnfParam_T result;
  EXPECT_EQ(VELK_ERf_SetRxTxSetting(false, &setting, kLong, &result), VELK_COMMUNICATION_ERROR);
}

TEST_F(OtherLteLayoutTest, SendsACellsCarriersInTheArmOfTheMode) {
  ERfTestCmdMixRx_CaMode_V2 v2{};
  ERfTestCmdMixRx_CaMode_V3 v3{};
  ERFTestCmd_StartMixRxCaV5_ReqParam v5{};
  const auto start_v2 = [&] { return VELK_ERf_StartMixRx_CaMode_V2(kLong, &v2); };
  const auto start_v3 = [&] { return VELK_ERf_StartMixRx_CaMode_V3(kLong, &v3); };
  const auto start_v5 = [&] { return VELK_ERf_StartMixRx_CaMode_V5(kLong, &v5); };
  v2.reqParam.mix_rx_dl_ul_ca_normal_mode.numOfDlCC = 2;
  v2.reqParam.mix_rx_dl_ul_ca_normal_mode.mix_rx_dl_ul_ca_normal_mode_param[1].band = 41;
  EXPECT_EQ(BytesOf(Sent({{}, 71, 0, {1}}, start_v2).startMixRxParamV2),
            BytesOf(std::array{0, 0, 0, 41}));
  v2 = {1, {.mix_rx_force_mode = {}}};
  v2.reqParam.mix_rx_force_mode.rxRoute = 7;
  EXPECT_EQ(BytesOf(Sent({{}, 71, 0, {1}}, start_v2).startMixRxParamV2),
            BytesOf(std::array{0, 7, 0, 0}));
  v3 = {2, {.mix_rx_tx_force_mode = {}}};
  v3.reqParam.mix_rx_tx_force_mode.txRoute = 8;
  EXPECT_EQ(BytesOf(Sent({{}, 86, 0, {1}}, start_v3).startMixRxParamV3),
            BytesOf(std::array{8, 0, 0, 0}));
  v5.reqParam.mix_rx_dl_ul_ca_normal_mode.mix_rx_dl_ul_ca_normal_mode_param.band = 3;
  EXPECT_EQ(BytesOf(Sent({{}, 99, 0, {1}}, start_v5).startMixRxParamV5), BytesOf(std::array{0, 3}));
  v5 = {1, {.mix_rx_tx_force_mode = {}}};
  v5.reqParam.mix_rx_tx_force_mode.txRoute = 9;
  EXPECT_EQ(BytesOf(Sent({{}, 99, 0, {1}}, start_v5).startMixRxParamV5), BytesOf(std::array{9, 0}));
}

TEST_F(OtherLteLayoutTest, TellsGainsInTheFormOfTheRoute) {
  const std::string gains =
      BytesOf(target::ERfTestCmd_GetRxGainInfoV3_CnfPdu_T{{{{1, -2}}, {{{3, 4}, {5, -6}}}}});
  ERfTestCmd_GetRxGainInfoV3_ReqParam_T v3{0, 0, 95, 0, {.sc_rxinput = {{}, {7, 8}}}};
  ERfTestCmd_GetRxGainInfoV3_CnfPdu_T told_v3;
  const auto get_v3 = [&] { return VELK_ERf_GetRxGainInfoV3(kLong, &v3, &told_v3); };
  EXPECT_EQ(BytesOf(Sent({{}, 79, 0, {1}}, get_v3, gains).getRxGainInfoV3),
            BytesOf(std::array{7, 8, 0, 0}));
  EXPECT_EQ(told_v3.rxgaininfo_output.sc_rxoutput.rf_gain[1], -2);
  v3.routeidx = 96;
  EXPECT_EQ(BytesOf(Sent({{}, 79, 0, {1}}, get_v3, gains).getRxGainInfoV3),
            BytesOf(std::array{0, 0, 7, 8}));
  EXPECT_EQ(told_v3.rxgaininfo_output.gbg_rxoutput.rf_gain[1][1], -6);

  ERfTestCmd_GetRxGainInfoV5_ReqParam v5{0, 0, {}, 512, {.gbg_rxinput = {{}, {7, 8}}}};
  ERfTestCmd_GetRxGainInfoV5_CnfPdu told_v5;
  const auto get_v5 = [&] { return VELK_ERf_GetRxGainInfoV5(kLong, &v5, &told_v5); };
  EXPECT_EQ(BytesOf(Sent({{}, 96, 0, {1}}, get_v5, gains).getRxGainInfoV5),
            BytesOf(std::array{0, 0, 7, 8}));
  EXPECT_EQ(told_v5.rxgaininfo_output.gbg_rxoutput.rf_gain[1][1], -6);
  EXPECT_EQ(told_v5.rxgaininfo_output.sc_rxoutput.rf_gain[1], 0);
}

TEST_F(OtherLteLayoutTest, ReceivesContinuouslyInTheArmOfTheMode) {
  ERfTestCmd_StartContRxV3_ReqParam_T v3{1, {.forcedmode = {}}};
  ERfTestCmd_StartContRxV5_ReqParam v5{1, {.forcedmode = {}}};
  ERfTestCmd_StartContRxV5_Cnf cnf;
  const auto start_v3 = [&] { return VELK_ERf_StartContRxV3(kLong, &v3); };
  const auto start_v5 = [&] { return VELK_ERf_StartContRxV5(kLong, &v5, &cnf); };
  const auto sent_v3 = [&] { return BytesOf(Sent({{}, 80, 0, {1}}, start_v3).startContRxV3); };
  const auto sent_v5 = [&] {
    return BytesOf(Sent({{}, 98, 0, {.getTxRxRouteInfoParam = {1, 5}}}, start_v5).startContRxV5);
  };
  v3.contrx_param.forcedmode.cont_rx_input.sc_rxinput.rf_gain[1] = -7;
  v5.contrx_param.forcedmode.cont_rx_input.sc_rxinput.rf_gain[1] = -7;
  EXPECT_EQ(sent_v3(), BytesOf(std::array{0, 0, -7, 0, 0, 0, 0}));
  EXPECT_EQ(sent_v5(), BytesOf(std::array{0, 0, -7, 0, 0, 0, 0}));
  EXPECT_EQ(cnf.get_status, 5);
  v3.contrx_param.forcedmode.routeidx = 96;
  v5.contrx_param.forcedmode.routeidx = 512;
  v3.contrx_param.forcedmode.cont_rx_input.gbg_rxinput = {{}, {{1, 2}, {3, 4}}};
  v5.contrx_param.forcedmode.cont_rx_input.gbg_rxinput = {{}, {{1, 2}, {3, 4}}};
  EXPECT_EQ(sent_v3(), BytesOf(std::array{0, 0, 0, 1, 2, 3, 4}));
  EXPECT_EQ(sent_v5(), BytesOf(std::array{0, 0, 0, 1, 2, 3, 4}));
  v3 = {0, {.normalmode = {0, 2, {}, {}, {}}}};
  v5 = {0, {.normalmode = {0, {2, {}, {}, {}, {}, 0, {}, {}, {}}}}};
  EXPECT_EQ(sent_v3(), BytesOf(std::array{2, 0, 0, 0, 0, 0, 0}));
  EXPECT_EQ(sent_v5(), BytesOf(std::array{2, 0, 0, 0, 0, 0, 0}));
}

TEST_F(OtherLteLayoutTest, TakesElnaUnitsOfAnySize) {
  phone_.On(kLte, 95)
      .Local(16, Bytes("01 00 B4 00 00000000  00 00 00 00 00000000"))
      .Peer("\7" + std::string(179, 0));
  const auto table = std::make_unique<ERfTestCmdCaConfig_V5>();
  EXPECT_EQ(VELK_ERf_QueryCaConfigTableV5_r(0, kLong, table.get()), VELK_SUCCESS);
  EXPECT_EQ(table->elna_cal_info.elna_info_t1[0].elna_gain[0], 7);
}

TEST_F(OtherLteLayoutTest, KeepsSettingsByNames) {
  const auto payload = [&](std::uint32_t code) {
    return std::string(phone_.WaitForRequest(kLte, code).Payload());
  };
  const ERfFreqAdjustTable crystal{200, 4000, -5};
  ERfFreqAdjustTable crystal_back;
  Sent({{}, 12, 0, {1}}, [&] { return VELK_ERf_SetAfcSetting(&crystal, kLong); });
  EXPECT_EQ(payload(12), BytesOf(target::ERfFreqAdjustTable{-5, 4000, 200}));
  Sent(
      {{}, 13, 0, {1}}, [&] { return VELK_ERf_GetAfcSetting(kLong, &crystal_back); }, payload(12));
  EXPECT_EQ(Numbers(crystal_back), Numbers(crystal));
  const ERfTadcSetting temperatures{{1, 2, 3, 4, 5, 6, 7, 40000}};
  ERfTadcSetting temperatures_back;
  Sent({{}, 24, 0, {1}}, [&] { return VELK_ERf_SetTadcSetting(kLong, &temperatures); });
  Sent(
      {{}, 23, 0, {1}}, [&] { return VELK_ERf_GetTadcSetting(kLong, &temperatures_back); },
      payload(24));
  EXPECT_EQ(Numbers(temperatures_back), Numbers(temperatures));

  ERfTestCmdGetSetTpcSetting tpc{};
  tpc.hysteresisEnd1 = -3;
  tpc.powerDetectorLow[7][20] = -4;
  tpc.paMode[7] = 2;
  Sent({{}, 8, 0, {1}}, [&] { return VELK_ERf_SetTpcSetting(1, &tpc, kLong); });
  target::ERfTestCmdGetSetTpcSetting target_tpc{{}, -3, {0, 0, 0, 0, 0, 0, 0, 2}};
  target_tpc.powerDetectorLow[7][20] = -4;
  EXPECT_EQ(payload(8), BytesOf(target_tpc));
  ERfTestCmdGetSetTpcSetting tpc_back;
  Sent(
      {{}, 9, 0, {1}}, [&] { return VELK_ERf_GetTpcSetting(1, kLong, &tpc_back); }, payload(8));
  EXPECT_EQ(BytesOf(tpc_back), BytesOf(tpc));

  for (const std::uint8_t type : {1, 2}) {
    ERfRSSIBandGainTable_Ex losses{}, back{};
    (type == 1 ? losses.ca_gain_tbl.t1_tbl.subbandFrequency
               : losses.ca_gain_tbl.t2_tbl.subbandFrequency)[14] = 21400;
    ERfTestRSSISetStatus status;
    Sent({{}, 45, 0, {1}},
         [&] { return VELK_ERf_SetPathLossSettingEx(type, &losses, kLong, &status); });
    target::ERfCARSSIBandGainTable told{};
    (type == 1 ? told.ca_gain_tbl.t1_tbl : told.ca_gain_tbl.t2_tbl).subbandFrequency[14] = 21400;
    EXPECT_EQ(payload(45), BytesOf(told));
    Sent(
        {{}, 44, 0, {.caPathlossResult = {1, type}}},
        [&] { return VELK_ERf_GetPathLossSettingEx(0, kLong, &back); }, payload(45));
    EXPECT_EQ(BytesOf(back), BytesOf(losses));
  }

  const auto tables = std::make_unique<ERfTestCmdSetPaMipiDataReq>();
  for (const std::uint16_t config : {0, 1}) {
    *tables = {config, 2, {}, {}};
    auto& usid = config == 0 ? tables->tables.lte_mipi_tpc_sec_table[1].cca[4].mipi_usid
                             : tables->tables.lte_et_mipi_tpc_sec_table[1].cca[4].mipi_usid;
    usid = 6;
    Sent({{}, 114, 0, {1}}, [&] { return VELK_ERf_SetPaMipiData(kLong, tables.get()); });
    const std::size_t route_size = (config == 0 ? 5 : 8) * sizeof(std::uint32_t);
    std::string told(27 * route_size, '\0');
    told[route_size + 4 * sizeof(std::uint32_t)] = 6;
    EXPECT_EQ(payload(114), told);
    usid = 0;
    const ERfTestCmdGetPaMipiDataReq req{config, 2, {}};
    Sent(
        {{}, 113, 0, {.getPaBiasDataResult = {1, 2, config}}},
        [&] { return VELK_ERf_GetPaMipiData(kLong, &req, &tables->tables); }, payload(114));
    EXPECT_EQ(usid, 6);
  }
}

}  // namespace
