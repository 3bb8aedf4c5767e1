// Commands of the GSM radio, and of those that the radios share, by path.
#include <gtest/gtest.h>

#include <functional>

#include "VelkHandle/exchange.h"
#include "other_layout/messages.h"
#include "other_layout/phone.h"
#include "support/bytes.h"
#include "support/recorded_trace.h"
#include "velk/baseband.h"
#include "velk/rf_3g.h"
#include "velk/rf_gsm.h"
#include "velk/rf_lte.h"
#include "velk/rf_mmrf.h"

namespace {

constexpr std::uint16_t kGsm = 0, kReadRegister = 2, kWcdma = 67, kLte = 91, kMmrf = 95;

class OtherLayoutMultiModeTest : public OtherLayoutTest {
 protected:
  // The parameter of a request.
  auto Asked(std::uint32_t code) {
    return phone_.WaitForRequest(kMmrf, code).As<target::FT_MMRF_TEST_REQ>().param;
  }
};

TEST_F(OtherLayoutTest, TakesAnAnswerThatIsShorterThanOurs) {
  const RegRead_Req req{1};
  RegRead_Cnf cnf{};
  phone_.On(kReadRegister).Do([](auto&, simulator::Answer& answer) {
    answer.message.local.resize(sizeof(modem::FT_H));
    answer.message.local += std::string{0, 7};
  });
  EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(cnf.value, 7);
}

TEST_F(OtherLayoutTest, ShowsCallersRecordsAsTheyAre) {
  RecordedTrace trace;
  const RegRead_Cnf record{0x1234, 5};
  EXPECT_EQ(Exchange(0, "Show", {2, 3}).TraceStructure(&record), VELK_SUCCESS);
  trace.Expect({"RegRead_Cnf", "4660"});
}

TEST_F(OtherLayoutTest, GsmTellsNoResultThatTheDatabaseLacks) {
  std::int32_t error;
  RfBBTXCfg4 settings;
  AnswerWith(kGsm, target::FT_RF_TEST_CNF{{}, 35, {1}});
  EXPECT_EQ(VELK_Rf_32kCalibration(kLong, &error), VELK_FAILED);
  AnswerWith(kGsm, target::FT_RF_TEST_CNF{{}, 32, {1}});
  EXPECT_EQ(VELK_Rf_GetBBTxCfg4(kLong, &settings), VELK_FAILED);
}

TEST_F(OtherLayoutTest, WcdmaLeavesOutWhatAnOlderRadioLacks) {
  UL1D_RF_HWTPC_CONFIG_REQ_T settings{};
  for (std::uint8_t i = 0; i < 9; ++i) settings.frame[i].frame_info.beta_c = 10 + i;
  AnswerWith(kWcdma, target::FT_URF_TEST_CNF{{}, 9, {1}});
  EXPECT_EQ(VELK_3Grf_ConfigHWTPC(kLong, &settings), VELK_SUCCESS);
  EXPECT_EQ(phone_.Requests().back().Payload(), "\x0A\x0B");

  static URfTestCmdSetCalDataV3 tables{};
  tables.tx_count = 2;
  tables.tx_cal_data[1].band = 5;
  AnswerWith(kWcdma, target::FT_URF_TEST_CNF{{}, 78, {1}});
  EXPECT_EQ(VELK_3Grf_SetRxTxCalibrationDataV3(kLong, &tables), VELK_SUCCESS);
  EXPECT_EQ(phone_.Requests().back().Payload(), std::string_view("\0\5", 2));
}

TEST_F(OtherLayoutTest, GsmSendsTheTargetsOwnEnumerators) {
  using Words = std::vector<std::uint32_t>;
  const auto sent = [&](VELK_RESULT result, std::size_t count) {
    EXPECT_EQ(result, VELK_SUCCESS);
    const auto request = phone_.Requests().back().As<target::FT_RF_TEST_REQ>();
    return Words(request.param.words, request.param.words + count);
  };
  RfNsft_Req nsft{};
  nsft.band = FrequencyBand900;
  nsft.epsk_cs = CodingSchemeMCS9;
  EXPECT_EQ(sent(VELK_Rf_NSFT_Start(kLong, &nsft), 2), (Words{30, 59}));
  nsft.band = FrequencyBand1800;
  nsft.epsk_cs = CodingSchemeNone;
  EXPECT_EQ(sent(VELK_Rf_NSFT_Start(kLong, &nsft), 2), (Words{255, 0}));

  // The older commands know fewer patterns.
  RfNbtx_Req burst{};
  burst.burstTypeNB = NB_TX_RANDOM_WITH_TSC;
  EXPECT_EQ(sent(VELK_Rf_NB_TX_Ex(kLong, &burst), 1), Words{71});
  burst.burstTypeNB = NB_TX_FIXED_ALL_ZEROS_WITH_TSC;
  EXPECT_EQ(sent(VELK_Rf_NB_TX_Ex(kLong, &burst), 1), Words{70});
  Rf_MultiSlotTXEx_Req slots{
      0,
      0,
      0,
      {},
      {CodingSchemeCS2, CodingSchemeNone, CodingScheme{-1}, CodingSchemeMCS9},
      0,
      0,
      0,
      NB_TX_FIXED_ALL_ZEROS_WITH_TSC,
      0};
  EXPECT_EQ(sent(VELK_Rf_MultiSlot_TX_Ex(kLong, &slots), 5), (Words{72, 42, 99, 99, 59}));
  const RfCnTx_Req older{0, CONT_TX_PATTERN_WITHOUT_TSC, 1};
  EXPECT_EQ(sent(VELK_Rf_CONTINUE_TX_Ex1(kLong, &older), 1), Words{80});
  const RfCnTxEx_Req newer{0, CONT_TX_PATTERN_WITHOUT_TSC, 0, 1, 0};
  EXPECT_EQ(sent(VELK_Rf_CONTINUE_TX_Ex(kLong, &newer), 1), Words{81});

  // For what the target lacks, nothing else is sent. But it stops.
  phone_.ForgetRequests();
  const RfCnTx_Req ones{0, CONT_TX_ALL_ONES, 1};
  EXPECT_EQ(VELK_Rf_CONTINUE_TX_Ex1(kLong, &ones), VELK_INTERNAL_DB_ERROR);
  burst.burstTypeNB = NB_TX_ALL_ZEROS_WITHOUT_TSC;
  EXPECT_EQ(VELK_Rf_NB_TX_Ex(kLong, &burst), VELK_INTERNAL_DB_ERROR);
  slots.cs[1] = CodingSchemeCS1;
  EXPECT_EQ(VELK_Rf_MultiSlot_TX_Ex(kLong, &slots), VELK_INTERNAL_DB_ERROR);
  const RfMultiSlotTX_Req older_slots{
      0, 0, 0, {}, {CodingSchemeCS2, CodingSchemeCS2, CodingSchemeCS2, CodingSchemeCS1}, 0, 0, 0};
  EXPECT_EQ(VELK_Rf_MultiSlot_TX_Ex1(kLong, &older_slots), VELK_INTERNAL_DB_ERROR);
  const RfCnRx_Req reception{1, 2, 1};
  EXPECT_EQ(VELK_Rf_CONTINUE_RX_Ex(kLong, &reception), VELK_INTERNAL_DB_ERROR);
  const ERfTestAntSel antenna{1};
  EXPECT_EQ(VELK_ERf_SetRxAntenna(kLong, &antenna), VELK_INTERNAL_DB_ERROR);
  EXPECT_TRUE(phone_.Requests().empty());
  EXPECT_EQ(sent(VELK_Rf_Stop_Ex(kLong), 1), Words{0});

  const RfSetTpo_Req offset{};
  EXPECT_EQ(VELK_Rf_SetTpoValue(kLong, &offset), VELK_INTERNAL_DB_ERROR) << "it needs every member";
}

TEST_F(OtherLayoutMultiModeTest, WantsEveryMember) {
  const MMRfTestResultGetAfcSettingV2 setting{4000, -5, 200, -9};
  ASSERT_EQ(VELK_MMRf_SetAfcSettingV2(kLong, &setting), VELK_SUCCESS);
  const auto sent = Asked(76).setAfcSettingV2;
  EXPECT_EQ(std::tuple(sent.AfcDac, sent.SlopeInv, sent.CapId, sent.cload_freq_offset),
            std::tuple(4000u, -5u, 200, -9));
  MMRfTestResultGetAfcSettingV2 told{};
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 75, 1, {{200, -9, -5, 4000}}});
  EXPECT_EQ(VELK_MMRf_GetAfcSettingV2(kLong, &told), VELK_SUCCESS);
  EXPECT_EQ(Numbers(told), Numbers(setting));

  MMRfTestResultGetAfcSettingV3 newer{};
  EXPECT_EQ(VELK_MMRf_SetAfcSettingV3(kLong, &newer), VELK_INTERNAL_DB_ERROR);
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 89, 1, {}});
  EXPECT_EQ(VELK_MMRf_GetAfcSettingV3(kLong, &newer), VELK_FAILED);
}

TEST_F(OtherLayoutMultiModeTest, RecordsHaveTheTargetsSize) {
  static MMRfTestCmdStartDpdPaAndDpdFacCalReq start{
      8, {.wcdma_dpd_req = {2, {1, 5}}}, {.wcdma = {{1, 9750, -3}, {5, 4183, 4}}}};
  target::FT_MMRF_TEST_CNF answer{{}, 40, 1, {.startDpdPaAndDpdFacCal = {8, {1}}}};
  AnswerWith(kMmrf, answer);
  MMRfTestResultStartDpdPaAndDpdFacCalCnf started;
  ASSERT_EQ(VELK_MMRf_StartDpdPaAndDpdFacCal_V2(kLong, &start, &started), VELK_SUCCESS);
  const simulator::Message sent = phone_.WaitForRequest(kMmrf, 40);
  EXPECT_EQ(BytesOf(sent.As<target::FT_MMRF_TEST_REQ>().param.startDpdPaAndDpdFacCal),
            BytesOf(std::array{2, 1, 5, 0, 0, 0, 8}));
  EXPECT_EQ(sent.Payload(), BytesOf(std::array{-3, 9750, 1, 4, 4183, 5}));

  static target::MMRfTestResultGetWcdmaDpdPaAndDpdFacCalAllOneBand bands[2];
  FillDistinct(&bands[1].dpd_peer, 1);
  FillDistinct(&bands[1].dpdtpc_peer, 2);
  answer = {{}, 41, 1, {.getDpdPaAndDpdFacCalAll = {{{1, 2}}, 8}}};
  AnswerWith(kMmrf, answer, BytesOf(bands));
  const MMRfTestCmdGetDpdPaAndDpdFacCalAllReq read{8, {.wcdma_dpd_req = {2, {1, 5}}}};
  static MMRfTestResultGetDpdPaAndDpdFacCalAllCnf told;
  ASSERT_EQ(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2(kLong, &read, &told), VELK_SUCCESS);
  EXPECT_TRUE(BytesOf(told.records.wcdma[1]) ==
              BytesOf(bands[1].dpdtpc_peer) + BytesOf(bands[1].dpd_peer));

  static const MMRfTestCmdSetRfSelfKReqV2 restore{};
  EXPECT_EQ(VELK_MMRf_SetSelfCalData_V2(kLong, &restore, nullptr), VELK_INTERNAL_DB_ERROR);
}

TEST_F(OtherLayoutMultiModeTest, LongRecordsGoByNamesWhereTheyMust) {
  static target::URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3 bands[2];
  bands[1].dpdtpc_peer.rf_band = 5;
  bands[1].dpd_peer.dpdImplicitArray[239] = -7;
  AnswerWith(kMmrf,
             target::FT_MMRF_TEST_CNF{{}, 60, 1, {.getDpdPaAndDpdFacCalAllV3 = {{{1, 2}}, 8}}},
             BytesOf(bands));
  const MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3 read{8, {.wcdma_dpd_req = {2, {1, 5}}}};
  static MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3 told;
  ASSERT_EQ(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3(kLong, &read, &told), VELK_SUCCESS);
  EXPECT_EQ(told.records.wcdma[1].dpdtpc_peer.rf_band, 5);
  EXPECT_EQ(told.records.wcdma[1].dpd_peer.dpdImplicitArray[239], -7);

  // What one record has behind ours does no harm, though no member of it has a name that we know.
  static const target::ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3 longer{{7}};
  AnswerWith(kMmrf,
             target::FT_MMRF_TEST_CNF{
                 {}, 60, 1, {.getDpdPaAndDpdFacCalAllV3 = {{.lte_dpd_cnf = {1, 1}}, MMRF_RAT_LTE}}},
             BytesOf(longer));
  const MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3 route{MMRF_RAT_LTE, {.lte_dpd_req = {1, {}}}};
  ASSERT_EQ(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3(kLong, &route, &told), VELK_SUCCESS);
  EXPECT_EQ(BytesOf(told.records.lte[0]).front(), 7);

  static target::ERfTestEtOneRouteAllDataV5 routes[2];
  routes[1].band = 41;
  routes[1].cal_result.PathDelay[7][9] = -3;
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 79, 1, {.getEtCalResultV5 = {1, 16, {{2, 1}}}}},
             BytesOf(routes));
  const MMRfTestCmdGetEtCalResultReqV5 all{1, MMRF_RAT_LTE, 2, {}};
  static MMRfTestResultGetEtCalResultCnfV5 tracking;
  ASSERT_EQ(VELK_MMRf_GetEtCalResult_V5(kLong, &all, &tracking), VELK_SUCCESS);
  EXPECT_EQ(tracking.routes.all[1].band, 41);
  EXPECT_EQ(tracking.routes.all[1].cal_result.PathDelay[7][9], -3);
}

TEST_F(OtherLayoutMultiModeTest, SendsNoRecordThatWouldMeanSomethingElse) {
  phone_.ForgetRequests();
  const MMRfTestCmd_En_Query_ATC_ReqParam moved{{}, 1};
  MMRfTestCmd_En_Query_ATC_CnfParam antennas;
  EXPECT_EQ(VELK_MMRf_QueryAtcInfo_DQ_cnt_r(0, kLong, &moved, &antennas), VELK_INTERNAL_DB_ERROR);
  const MMRfTestCmd_EnQueryTxPowerOffsetInfo_ReqParam one{1};
  const MMTST_TX_POWER_OFFSET_REQ_T unit{};
  MMRfTestCmd_EnQueryTxPowerOffsetInfo_CnfParam count;
  MMTST_TX_POWER_OFFSET_CNF_T offset;
  EXPECT_EQ(VELK_MMRf_QueryAdjustedTxPowerInfo_r(0, kLong, &one, &unit, sizeof unit, &count,
                                                 &offset, sizeof offset),
            VELK_INTERNAL_DB_ERROR);
  static const MMRfTestCmd_SetDpdCandidateV8_DynSize_T candidates{{}, {{}, {nullptr, 1}, {}}};
  const MMRfTestCmd_SetDpdCandidateV8_ReqParam second_kind{0, 0b10, 0};
  MMRfTestCmd_SetDpdV8_CnfParam chosen;
  EXPECT_EQ(VELK_MMRf_SetDpdCandidate_V8_r(0, kLong, &second_kind, &candidates, &chosen),
            VELK_INTERNAL_DB_ERROR);
  // This one would lose what the target has beyond it.
  static const MMRfTestCmdSetEtCalResultReqV5 shorter{MMRF_RAT_LTE, 1, {}};
  MMRfTestResultSetEtCalResultCnfV5 written;
  EXPECT_EQ(VELK_MMRf_SetEtCalResult_V5(kLong, &shorter, &written), VELK_INTERNAL_DB_ERROR);
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(OtherLayoutMultiModeTest, TakesNoRecordThatWouldMeanSomethingElse) {
  static MMET_EtCapability_V7_PeerInfo capability;
  static MMRfTestResult_EnShareRouteTableV7 shared;
  static ERfTestCmd_GetTxRouteByRxCnfV7 pairs;
  static MMRfTestCmd_En_Get_Tas_CalData_V9 car_kits;
  static MMRfTestCmd_En_Get_Tas_CalData_V9_Confirm compensations;
  static MMRfTestCmd_EnGetMultiCPL which;
  static MMRfTestResult_EnGetMultiCPL couplers;
  const MMRfTestCmd_EN_Band_QueryConfig duplex_modes{MMTST_RAT_LTE, {1}};
  MMRfTestResult_EN_Band_QueryConfig lists{};
  phone_.On(kMmrf, 345).Local(16, Bytes("01000000"));
  const struct {
    std::uint16_t message;
    std::uint32_t code;
    std::function<VELK_RESULT()> call;
    std::string param, data;
  } kCases[] = {
      {kMmrf, 124, [] { return VELK_MMRf_GetEtRfCapability_V7_r(0, kLong, 1, &capability); }, "",
       std::string(sizeof capability, 0)},
      {kMmrf, 139, [] { return VELK_MMRf_GetShareRouteInfo_V7_r(0, kLong, &shared); },
       Bytes("0100"), std::string(8, 0)},
      {kMmrf, 259, [] { return VELK_MMRf_EnGetMultiCPL_r(0, kLong, &which, &couplers); },
       Bytes("0000 0C00"), Bytes("01") + std::string(300, 0)},
      {kMmrf, 295,
       [] { return VELK_MMRf_EN_GetTasSetting_V9_r(0, kLong, &car_kits, &compensations); },
       std::string(136, 0), ""},
      {kMmrf, 346,
       [&] { return VELK_MMRf_EN_Band_Info_Dynamic_Query_cnt_r(0, kLong, &duplex_modes, &lists); },
       Bytes("01000000 00000000 00000000 00000000 0100 0000"), std::string(4, 0)},
      {kLte, 132, [] { return VELK_ERf_GetTxRouteByRx_V7_r(0, kLong, &pairs); },
       Bytes("0100 0300 0400"), ""},
  };
  for (const auto& c : kCases) {
    phone_.On(c.message, c.code).Local(16, c.param).Peer(c.data);
    EXPECT_EQ(c.call(), VELK_INTERNAL_DB_ERROR) << c.code;
  }
}

TEST_F(OtherLayoutMultiModeTest, ReadsAndWritesCalibrationBlocksAsTheTargetHasThem) {
  const MMTST_RX_MULTI_CALDATA_HEADER_T header{MMTST_T_GEAR1_CKT7_RX_CALDATA, 1, 2, 0, {}};
  const std::string item = BytesOf(header) + std::string(sizeof(MMTST_VELK_RX_CARKIT_CALDATA_T), 7);
  const MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam one{MMTST_RAT_NR, 0, 1, 1};
  MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam cnf{MMTST_RAT_NR, {}, 0, 1, 1};
  for (const std::uint32_t code : {315, 316})
    phone_.On(kMmrf, code).Local(16, BytesOf(cnf)).Peer(item);
  std::string read(item.size(), 0);
  EXPECT_EQ(VELK_MMRf_EN_GetMultiTRxCalData_r(0, kLong, &one, &header, sizeof header, &cnf,
                                              read.data(), read.size()),
            VELK_SUCCESS);
  EXPECT_EQ(VELK_MMRf_EN_SetMultiTRxCalData_r(0, kLong, &one, read.data(), read.size(), &cnf),
            VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(kMmrf, 315).Payload(), item);
}

TEST_F(OtherLayoutMultiModeTest, TablesGoByNames) {
  static const target::DpdTable which{1, MMRF_DPD_SUBBAND_FREQ, 3, MMRF_RAT_LTE};  // padded with 0
  static MMRfTestDpdSetFacParamReq table{MMRF_RAT_LTE, 3, MMRF_DPD_SUBBAND_FREQ, 1, {}};
  table.table.tool_set.dpd_subband_freq[14] = 26900;
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 4, 1, {.dpd_set_fac_rpt = {which, 0, 1}}});
  ASSERT_EQ(VELK_MMRf_SetDpdFacCalParam(kLong, &table), VELK_SUCCESS);
  const simulator::Message sent = phone_.WaitForRequest(kMmrf, 4);
  EXPECT_EQ(BytesOf(sent.As<target::FT_MMRF_TEST_REQ>().param.dpd_fac_set_get_dim), BytesOf(which));
  target::MMRfTestDPDFacParamToolSet frequencies{};
  frequencies.dpd_subband_freq[14] = 26900;
  EXPECT_EQ(sent.Payload(),
            BytesOf(frequencies) +
                std::string(sizeof(target::MMRfTestDPDFacIO) - sizeof frequencies, '\0'));

  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 3, 1, {.dpd_get_fac_rpt = {which, 0, 1}}},
             BytesOf(frequencies));
  const MMRfTestDpdGetFacParamReq read{MMRF_RAT_LTE, 3, MMRF_DPD_SUBBAND_FREQ, 1};
  static MMRfTestDpdGetFacParamCnf got;
  ASSERT_EQ(VELK_MMRf_GetDpdFacCalParam(kLong, &read, &got), VELK_SUCCESS);
  EXPECT_TRUE(BytesOf(got) == BytesOf(table));

  table = {MMRF_RAT_LTE, 3, MMRF_DPD_PM_LUT, 1, {}};
  table.table.pm.pm_lut[14].lut[7][31] = -9;
  static target::MMRfTestDPDPMLutPerBand phases;
  phases.pm_lut[14].lut[7][31] = -9;
  const target::DpdTable phases_of{1, MMRF_DPD_PM_LUT, 3, MMRF_RAT_LTE};
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 3, 1, {.dpd_get_fac_rpt = {phases_of, 0, 1}}},
             BytesOf(phases));
  ASSERT_EQ(VELK_MMRf_GetDpdFacCalParam(kLong, &read, &got), VELK_SUCCESS);
  EXPECT_TRUE(BytesOf(got) == BytesOf(table));

  target::MMRfTestCmdGetTasStateCfgV5CnfPdu states{};
  states.tas_state_cfg[1] = {{9}, {7, 8}, 1, 2, 5, 41};
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 115, 1, {.getUtasStateCfg = {2}}},
             BytesOf(states).substr(0, 2 * sizeof states.tas_state_cfg[0]));
  const MMRfTestCmdFGetTasStateCfg radio{MMRF_RAT_LTE};
  MMRfTestCmdGetTasStateCfgV5Cnf told;
  ASSERT_EQ(VELK_MMRf_GetUtasStateCfg(kLong, &radio, &told), VELK_SUCCESS);
  const MMRfTestCmdTasStateConfigV5_Entry_T wanted{41, 5, 2, 1, {7, 8}, {9}};
  EXPECT_EQ(BytesOf(told.tas_state_cfg[1]), BytesOf(wanted));
}

TEST_F(OtherLayoutMultiModeTest, PathDelaysGoByNames) {
  static MMRfTestCmdSetDpdPathDelaySearchV2 setting{MMRF_RAT_LTE, {{2, {}}}};
  auto& route = setting.mm_dpd_delay_req.lte_dpd_delay_req.route_info[1];
  route = {7, 5, 1, {2500}, {}};
  route.dpd_tr[14][5] = -9;
  target::FT_MMRF_TEST_CNF answer{{}, 64, 1, {.set_dpd_delay_cnf = {{{{1, 1}, 1, 2}}, 16}}};
  AnswerWith(kMmrf, answer);
  MMRfTestResultSetDpdPathDelaySearchV3 set;
  ASSERT_EQ(VELK_MMRf_SetDpdPathDelaySearchSettingV3(kLong, &setting, &set), VELK_SUCCESS);
  static target::MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2 routes[2]{{},
                                                                          {{}, {2500}, 1, 5, 7}};
  routes[1].dpd_tr[14][5] = -9;
  EXPECT_TRUE(phone_.WaitForRequest(kMmrf, 64).Payload() == BytesOf(routes));

  static target::MMRfTestResultGetLteDpdPathDelaySearchRptPeerV2 delays;
  delays.route_info[1] = {{}, 1, 5, 7};
  delays.route_info[1].dpd_tr[14][5] = -9;
  answer = {{}, 66, 1, {.get_dpd_delay_cnf = {{{1, 2}}, 16}}};
  AnswerWith(kMmrf, answer, BytesOf(delays).substr(0, 800));
  static const MMRfTestCmdGetDpdPathDelaySearchV3 read{MMRF_RAT_LTE, {{2, {{4, 1}, {5, 1}}}}};
  static MMRfTestResultGetDpdPathDelaySearchV3 found;
  ASSERT_EQ(VELK_MMRf_GetDpdPathDelaySearchResultV3(kLong, &read, &found), VELK_SUCCESS);
  EXPECT_EQ(found.lte.route_info[1].comp_route, 5);
  EXPECT_EQ(found.lte.route_info[1].dpd_tr[14][5], -9);
}

TEST_F(OtherLayoutMultiModeTest, EnvelopeTrackingGoesByNames) {
  static MMRfTestCmdStartEtFacCalReqV3 start{MMRF_RAT_LTE, 2, {3, 7}, 1, {}};
  auto& route = start.routes[1];
  route.band = 7;
  route.step2_define_cal_dly[1][2] = -5;
  route.GrpDelayoffset_0[7][35] = 9;
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 68, 1, {.startEtFacCalV3 = {{{4, 3, 2, 1}}, 16}}});
  MMRfTestResultStartEtFacCalCnfV3 stopped;
  ASSERT_EQ(VELK_MMRf_StartEtCal_V3(kLong, &start, &stopped), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(stopped.status, stopped.band, stopped.route, stopped.subband),
            std::tuple(1u, 2, 3, 4));
  const simulator::Message sent = phone_.WaitForRequest(kMmrf, 68);
  const auto asked = sent.As<target::FT_MMRF_TEST_REQ>().param.startEtFacCalV3;
  const auto& info = asked.start_info.lte_start_info;
  EXPECT_EQ(std::tuple(asked.rat_idx, info.route_num, info.cal_band[1]), std::tuple(16u, 2u, 7));
  static target::ERfTestCmdStartEtFacCalReqPeerOneRouteV3 routes[2];
  routes[1].band = 7;
  routes[1].step2_define_cal_dly[1][2] = -5;
  routes[1].GrpDelayoffset_0[7][35] = 9;
  EXPECT_TRUE(sent.Payload() == BytesOf(routes));

  static target::ERfTestResultGetEtPathDelayCheckResultCnfPeerV3 delays;
  delays.Band[84] = 41;
  delays.SubbandFreq[84][7] = 26900;
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 71, 1, {.getEtPathDelayCheckResultV3 = {{1}, 16}}},
             BytesOf(delays));
  const MMRfTestCmdGetEtPathDelayCheckResultReqV3 check{MMRF_RAT_LTE};
  MMRfTestResultGetEtPathDelayCheckResultCnfV3 told;
  ASSERT_EQ(VELK_MMRf_GetEtPathDelayCheckResult_V3_r(0, kLong, &check, &told), VELK_SUCCESS);
  EXPECT_EQ(told.lte_et_path_delay_check_status, 1u);
  EXPECT_EQ(told.routes.Band[84], 41);
  EXPECT_EQ(told.routes.SubbandFreq[84][7], 26900);
}

TEST_F(OtherLayoutMultiModeTest, RoutesGoByNames) {
  MMRfTestCmd_En_TrxRouteCalculatorV7 carriers{MMTST_RAT_NR, 6, {}, {}, {}, {}, 4, {}, {}, {}};
  carriers.rx_mimo_layer[5] = 2;
  carriers.tx_band[3] = 78;
  target::MMRfTestCmd_En_TrxRouteCalculatorCnfPeerBuf routes{};
  routes.rx_route_info[5][1].comp_route = 300;
  routes.tx_route_info[3].stx = 7;
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 105, 1, {.en_trxRouteCalculatorV7 = {"good", 1}}},
             BytesOf(routes));
  MMRfTestResult_En_TrxRouteCalculatorV7 found;
  ASSERT_EQ(VELK_MMRf_EN_TRxRouteCalculator_V7_r(0, kLong, &carriers, &found), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(found.status, found.status_msg[3], found.rx_route_info[5][1].comp_route,
                       found.tx_route_info[3].stx),
            std::tuple(1, 'd', 300, 7));
  const auto asked = Asked(105).en_trxRouteCalculatorV7;
  EXPECT_EQ(std::tuple(asked.rat, asked.rx_cc_num, asked.rx_mimo_layer[5], asked.tx_band[3]),
            std::tuple(std::uint32_t{MMTST_RAT_NR}, 6u, 2u, 78u));

  static MMRfTestCmd_EnQueryTrxRouteHwSettingV7 which{MMTST_RAT_NR,    0, 0, 2, {}, {},
                                                      {{}, {5, 20000}}};
  const target::MMTST_QUERY_TX_ROUTE_INFO_T settings[2] = {{}, {{9, 8}, 2, 7, 6, 5, "port"}};
  AnswerWith(kMmrf,
             target::FT_MMRF_TEST_CNF{{}, 113, 1, {.en_queryTRxHwSettingV7 = {{4, 2}, {}, {}}}},
             "skip" + BytesOf(settings));
  static MMRfTestResult_EnQueryTrxRouteHwSettingV7 hardware;
  ASSERT_EQ(VELK_MMRf_EN_QueryTxRxRouteHwSetting_V7_r(0, kLong, &which, &hardware), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(kMmrf, 113).Payload(),
            BytesOf(std::array{2, 0, 0, int{MMTST_RAT_NR}, 0, 0, 20000, 5, 0, 0, 0, 0}));
  const MMTST_QUERY_TX_ROUTE_INFO_T wanted{5, 6, "port", 7, 2, {9, 8}};
  EXPECT_EQ(Numbers(hardware.tx_route_info[1]), Numbers(wanted));
}

TEST_F(OtherLayoutMultiModeTest, BlocksOfRoutesAreAnnouncedByNames) {
  static MMRfTestCmd_EN_SetTRxSettingV7 blocks{MMTST_RAT_NR, 1, 1, 0, 2, {}, {}, {}, {}};
  blocks.data_info.rx_t1[0].total_blk_num = 3;
  MMRfTestResult_EN_SetTRxSettingV7 written;
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 106, 1, {}});
  EXPECT_EQ(VELK_MMRf_EN_SetTRxSetting_V7_r(0, kLong, &blocks, &written), VELK_FAILED)
      << "the answer has no status";
  constexpr int kTable = sizeof blocks.data_info, kBlocks = 3 * sizeof blocks.rx_t1_blk_data[0];
  EXPECT_EQ(BytesOf(Asked(106).en_setTRxSettingV7),
            BytesOf(std::array{kTable + kBlocks, 2, kTable + kBlocks, 0, kTable, 1, 1,
                               int{MMTST_RAT_NR}}));
  const MMRfTestCmd_EN_GetTRxSettingV7 read{MMTST_RAT_NR, 1, 2, 3, {}, {}, {}};
  static MMRfTestResult_EN_GetTrxSettingV7 got;
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 107, 1, {}});
  EXPECT_EQ(VELK_MMRf_EN_GetTRxSetting_V7_r(0, kLong, &read, &got), VELK_FAILED) << "no data";
  EXPECT_EQ(BytesOf(Asked(107).en_getTrxSettingV7),
            BytesOf(std::array{3, 2, 1, int{MMTST_RAT_NR}}));

  static MMRfTestCmd_EN_StartFHCV7 plan{MMTST_RAT_NR, 1, 2, 3, {}, {2, {0, 1}, 0}, {}, {}, {}, {}};
  static MMRfTestResult_EN_StartFHCV7 report;
  static const MMTST_FHC_RPT_RX_SC_2X_BLK_T measured{{{{{{-80}}}}}};
  target::FT_MMRF_TEST_CNF answer{{}, 114, 1, {}};
  answer.param.en_startFHCV7 = {{}, {4, {0, 1}, 2}, {}, 1};
  AnswerWith(kMmrf, answer, "skip" + BytesOf(measured));
  ASSERT_EQ(VELK_MMRf_EN_FHC_V7_r(0, kLong, &plan, &report), VELK_SUCCESS);
  const auto planned = Asked(114).en_startFHCV7;
  EXPECT_EQ(std::tuple(planned.rx_instrument_meas_start_offset, planned.rx_sc_2x_data.route_cnt,
                       planned.rx_sc_2x_data.blk_cnt_by_route[1]),
            std::tuple(3u, 2u, 1));
  EXPECT_EQ(BytesOf(report.rx_sc_2x_blk[0]), BytesOf(measured));

  target::MMRfTestResult_EN_TrxBlkInfoByRouteV7 told{3, 2, 1, {}};
  AnswerWith(kMmrf, target::FT_MMRF_TEST_CNF{{}, 118, 1, {}}, BytesOf(told));
  static MMRfTestResult_EN_TrxBlkInfoByRouteV7 counts;
  ASSERT_EQ(VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_r(0, kLong, MMTST_RAT_NR, &counts),
            VELK_SUCCESS);
  EXPECT_EQ(Asked(118).rat, MMTST_RAT_NR);
  EXPECT_EQ(std::tuple(counts.rx_t1_comp_route_used, counts.rx_t2_comp_route_used,
                       counts.tx_comp_route_used),
            std::tuple(1, 2, 3));
}

}  // namespace
