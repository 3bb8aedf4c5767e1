#include "velk/rf_nr.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "ModemVELK/RF/NR/nrf.h"
#include "ModemVELK/RF/NR/unexported.h"
#include "messages/modem/codes/rf_nr.h"
#include "support/bytes.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"

namespace {

constexpr std::uint32_t kFr2Info = 22, kSetSelfCalibration = 27;

using testing::HasSubstr;
using testing::Not;

class NrRadioTest : public RadioTest {
 protected:
  NrRadioTest() : RadioTest(kNr) {}
};

TEST_F(NrRadioTest, SendsRecordsAsTheyAre) {
  RecordedTrace trace;
  sweep_({"VELK_NRf_TestStop_V7", 1, kNoSupportRow},
         []() { return VELK_NRf_TestStop_V7_r(0, kLong); });
  sweep_({"VELK_NRf_ResetCounter", 12, kNoSupportRow},
         []() { return VELK_NRf_ResetCounter_r(0, kLong); });
  sweep_(
      {"VELK_NRf_TxPusch_V7", 3, kNoSupportRow},
      [](auto req, auto status) { return VELK_NRf_TxPusch_V7_r(0, kLong, req, status); },
      PutParam<NRfTestCmd_StartPuschTxCaV7>(), GetParam<std::uint32_t>());
  sweep_(
      {"VELK_NRf_TxPusch_V8", 59, kNoSupportRow},
      [](auto req, auto status) { return VELK_NRf_TxPusch_V8(0, kLong, req, status); },
      PutParam<NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam>(), GetParam<std::uint32_t>());
  sweep_(
      {"VELK_NRf_GetPuschTxDLFreq_V7", 11, kNoSupportRow},
      [](auto req) {
        NRfTestResult_GetDlFreqV7 cnf;
        return VELK_NRf_GetPuschTxDLFreq_V7_r(0, kLong, req, &cnf);
      },
      PutParam<NRfTestCmd_GetDlFreqV7>());
  sweep_(
      {"VELK_NRf_TrxCfgUpdateCfg", 14},
      [](auto req) { return VELK_NRf_TrxCfgUpdateCfg_r(0, kLong, req); },
      PutParam<NRfTestCmd_TRX_Updt_ReqParam>().With([](auto& req) { req.opMode = 1; }));
  EXPECT_THAT(trace.Take(), Not(HasSubstr("Cannot find specified logging structure")));
}

TEST_F(NrRadioTest, ReceivesAndTestsMillimetreWaves) {
  RecordedTrace trace;
  const auto ask = [&](const char* function, std::uint32_t code, auto call, auto... swept) {
    sweep_(
        {function, code, code == 37}, [=](auto... records) { return call(0, kLong, records...); },
        swept...);
  };
  const auto good = GetParam<std::uint32_t>().With([](auto& status) { status = 0; });
  ask("VELK_NRf_StartMixRx_V7", 7, VELK_NRf_StartMixRx_V7_r,
      PutParam<NRfTestCmd_StartMixRxCaV7>().With([](auto& req) { req.startMixRxOpMode = 3; }),
      good);
  ask("VELK_NRf_GetMixRxReport_V7", 8, VELK_NRf_GetMixRxReport_V7_r,
      GetParam<NRfTestResult_GetMixRxReportV7>());
  ask(
      "VELK_NRf_SetRxDefaultAntMask", 20,
      [](int h, auto ms, auto mask) { return VELK_NRf_SetRxDefaultAntMask_r(h, ms, *mask); },
      PutParam<std::uint8_t>());
  ask("VELK_NRf_StartSensRx_V7", 17, VELK_NRf_StartSensRx_V7_r,
      PutParam<NRfTestCmd_SensitivityQuery_ReqParam>(),
      GetParam<NRfTestCmd_SensitivityQuery_CnfParam>());
  ask("VELK_NRf_StartSensRxEx_V7", 43, VELK_NRf_StartSensRxEx_V7_r,
      PutParam<NRfTestCmd_SensitivityQueryEx_ReqParam>(),
      GetParam<NRfTestCmd_SensitivityQuery_CnfParam>());
  ask("VELK_NRf_DumpSnrJudgement_V7", 37, VELK_NRf_DumpSnrJudgement_V7_r,
      PutParam<NL1TSTCmd_DumpSnrJudgement_ReqParam>(),
      GetParam<NL1TSTCmd_DumpSnrJudgement_CnfParam>(),
      GetPeerBytes<NL1TSTCmd_DumpSnrJudgement_CnfPdu>());
  ask("VELK_NRf_GetMIMOBandInfo_V7", 9, VELK_NRf_GetMIMOBandInfo_V7_r,
      GetParam<NRfTestCmd_GetMimoBandCnfV7>());
  ask("VELK_NRf_GetNsftTxPowerOffset", 15, VELK_NRf_GetNsftTxPowerOffset_r,
      PutParam<NRfTestCmdGetTxPowerOffsetAdjustmentReq>(),
      GetParam<NRfTestCmdGetTxPowerOffsetAdjustmentCnf>());
  ask("VELK_NRf_SetNsftTxPowerOffset", 16, VELK_NRf_SetNsftTxPowerOffset_r,
      PutParam<NRfTestCmdSetTxPowerOffsetAdjustmentReq>());
  ask("VELK_NRf_DS_Endc_Rfscan_V7", 40, VELK_NRf_DS_Endc_Rfscan_V7_r,
      PutParam<modem::NL1TSTCmd_Ds_Endc_Trx_ReqParam>());
  ask("VELK_NRf_DS_Endc_Rfscan_Rpt_V7", 42, VELK_NRf_DS_Endc_Rfscan_Rpt_V7_r,
      GetParam<modem::NL1TSTCmd_Ds_Endc_Rssi_Rpt_CnfParam>());

  ask("VELK_NRf_FR2_TxPusch_2_V8", 80, VELK_NRf_FR2_TxPusch_2_V8_r,
      PutParam<NL1TST_FR2_StartPuschTx_ReqParam_2>(), good);
  ask("VELK_NRf_FR2_StartMixRx_V8", 34, VELK_NRf_FR2_StartMixRx_V8_r,
      PutParam<NRfTestCmd_FR2_StartMixRxCaV8>(), good);
  ask("VELK_NRf_FR2_AwvTraining_V8", 79, VELK_NRf_FR2_AwvTraining_V8_r,
      PutParam<NL1TST_FR2_AwvTraining_ReqParam>(), GetParam<NL1TST_FR2_AwvTraining_CnfParam>());
  ask("VELK_NRf_FR2_HeadCheck_V8", 57, VELK_NRf_FR2_HeadCheck_V8_r,
      PutParam<NL1TST_FR2_HeadCheck_ReqParam>(), GetParam<NL1TST_FR2_HeadCheck_CnfParam>());
  ask("VELK_NRf_FR2_GetChipTemperature_V8", 78, VELK_NRf_FR2_GetChipTemperature_V8_r,
      PutParam<NL1TST_FR2_GetChipTemperature_ReqParam>(),
      GetParam<NL1TST_FR2_GetChipTemperature_CnfParam>());
  ask("VELK_NRf_FR2_Convert_tx_beam", 21, VELK_NRf_FR2_Convert_tx_beam_r,
      PutParam<NL1TST_FR2_TxBeamIdxConvert_ReqParam>(),
      GetParam<NL1TST_FR2_TxBeamIdxConvert_CnfParam>());
  ask("VELK_NRf_FR2_QueryAIMInfo_V8", 91, VELK_NRf_FR2_QueryAIMInfo_V8_r,
      GetParam<NL1TST_FR2_AIMInfo_CnfParam>());
  ask("VELK_NRf_QueryAifFrequency", 32, VELK_NRf_QueryAifFrequency_r,
      PutParam<NRfTestCmd_QueryIfFrequency_ReqParam>(),
      GetParam<NRfTestCmd_QueryIfFrequency_CnfParam>());
  ask("VELK_NRf_FR2_SFFT_List_Mode_Set_timing", 65, VELK_NRf_FR2_SFFT_List_Mode_Set_timing_r,
      PutParam<NL1TST_FR2_Listmode_Timing>());
  ask("VELK_NRf_StartFR2SelfCal", 25, VELK_NRf_StartFR2SelfCal,
      GetParam<NL1TST_FR2_StartSelfCal_CnfParam>());
  EXPECT_THAT(trace.Take(), Not(HasSubstr("Cannot find specified logging structure")));
}

TEST_F(NrRadioTest, JudgesEachAnswerInItsOwnWay) {
  On().Local(16, std::string(44, '\1'));
  std::uint32_t status = 0;
  NRfTestCmd_StartMixRxCaV7 reception{};
  EXPECT_EQ(VELK_NRf_StartMixRx_V7_r(0, kLong, &reception, &status), VELK_FAILED);
  EXPECT_EQ(status, 0x01010101u);
  const NRfTestCmdSetTxPowerOffsetAdjustmentReq offset{};
  EXPECT_EQ(VELK_NRf_SetNsftTxPowerOffset_r(0, kLong, &offset), VELK_FAILED);

  On().Local(16, std::string(44, '\0'));
  const NL1TST_FR2_AwvTraining_ReqParam training{};
  NL1TST_FR2_AwvTraining_CnfParam trained{1, {}};
  EXPECT_EQ(VELK_NRf_FR2_AwvTraining_V8_r(0, kLong, &training, &trained), VELK_FAILED);
  EXPECT_EQ(trained.result, 0);
  reception.startMixRxOpMode = 4;
  EXPECT_EQ(VELK_NRf_StartMixRx_V7_r(0, kLong, &reception, &status), VELK_FAILED);
}

TEST_F(NrRadioTest, ListsTheFr2BandsThatFit) {
  NRfTestCmd_FR2_RfInfo info{};
  ASSERT_EQ(VELK_NRf_FR2_GetRfInfo_V8_r(0, kLong, &info), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(info.band_count, info.supported_info[1].band), std::tuple(2, 260));
  On(kFr2Info)
      .Local(16, Bytes("1100 0000 0000 0000 0100 2000"))
      .Peer(std::string(32, '\1') + std::string(8, '\2'));
  EXPECT_EQ(VELK_NRf_FR2_GetRfInfo_V8_r(0, kLong, &info), VELK_FAILED);
  EXPECT_EQ(std::tuple(info.band_count, info.supported_info[15].band, info.if_info[0].chip_id[1]),
            std::tuple(17, 0x0101, 0x02020202));
}

TEST_F(NrRadioTest, ReadsASelfCalibrationAndWritesItBack) {
  NL1TST_FR2_StartSelfCal_CnfParam started;
  On(25).Local(16, "\1");
  ASSERT_EQ(VELK_NRf_StartFR2SelfCal(0, kLong, &started), VELK_SUCCESS);
  EXPECT_EQ(started.result, 1);
  const NL1TST_FR2_GetRfSelfCalResult_ReqParam wanted{2, {{0, 257, 1, 0}, {0, 260, 1, 0}}};
  NL1TST_FR2_GetRfSelfCalResult_CnfParam items{};
  std::string data(NRF_FR2_SELF_CAL_DATA_SIZE, '-');
  ASSERT_EQ(VELK_NRf_GetFR2SelfCalResult(0, kLong, &wanted, &items, data.data()), VELK_SUCCESS);
  EXPECT_EQ(data.substr(0, 37), "calibrated on n257calibrated on n260-");

  data[items.items[1].mem_offset] = 'C';
  FR2SelfCalDataResult block{36, data.data()};
  NL1TST_FR2_SetRfSelfCalResult_CnfParam written{};
  ASSERT_EQ(VELK_NRf_SetFR2SelfCalResult(0, kLong, &items, &block, &written), VELK_SUCCESS);
  EXPECT_EQ(WaitForRequest(kSetSelfCalibration).local.substr(12), BytesOf(items));
  EXPECT_EQ(std::tuple(written.total_item_cnt, written.items[1].nvram_lid), std::tuple(2, 260));

  NL1TST_FR2_GetRfSelfCalInfo_CnfParam cnf;
  const auto info = std::make_unique<NL1TST_FR2_GetRfSelfCalInfo_CnfPdu>();
  ASSERT_EQ(VELK_NRf_GetFR2SelfCalInfo(0, kLong, &cnf, info.get()), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(cnf.record_count, info->records[1].reserved[0]), std::tuple(2, 'C'));

  NRfFr2SelfCalRecord records[5]{};
  NL1TST_FR2_GetRfSelfCalDbgInfo_CnfPdu list{records, 5, 0};
  for (const VELK_RESULT result : {VELK_SUCCESS, VELK_SUCCESS, VELK_BUFFER_SIZE_MISMATCH}) {
    EXPECT_EQ(VELK_NRf_GetFR2SelfCalDebugInfo(0, kLong, &cnf, &list), result);
  }
  EXPECT_EQ(std::tuple(list.count, records[3].reserved[0], records[4].reserved[0]),
            std::tuple(4, 'C', 0));
}

TEST_F(NrRadioTest, TellsTheFrequencyAlsoWhenLayer1Fails) {
  const NRfTestCmd_GetDlFreqV7 req{78, 3500000, 0, 4};
  NRfTestResult_GetDlFreqV7 cnf{};
  On(NL1TST_VELK_CMD_GET_DL_FREQ).Set("param.getDlFreq.dlFreq", 3600000);
  EXPECT_EQ(VELK_NRf_GetPuschTxDLFreq_V7_r(0, kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(cnf.dlFreq, 3600000u);
  EXPECT_EQ(WaitForRequest(NL1TST_VELK_CMD_GET_DL_FREQ).local.substr(12), BytesOf(req));
  On(NL1TST_VELK_CMD_GET_DL_FREQ).Set("param.getDlFreq.dlFreq", 5).Set("param.status.l1cStatus", 2);
  EXPECT_EQ(VELK_NRf_GetPuschTxDLFreq_V7_r(0, kLong, &req, &cnf), VELK_FAILED);
  EXPECT_EQ(cnf.dlFreq, 5u);
  EXPECT_EQ(cnf.status, 2u);
}

TEST_F(NrRadioTest, TracesTheFormThatTheModeChooses) {
  RecordedTrace trace;
  NRfTestCmd_StartPuschTxCaV7 req{.puschOpMode = NRF_PUSCH_FORCE, .puschTxInput = {}};
  req.puschTxInput.forcePuschTxReq.txScs = NRF_SCS_60KHZ;
  std::uint32_t status;
  On(NL1TST_VELK_CMD_START_PUSCH_TX).Set("param.status.l1cStatus", 7);
  EXPECT_EQ(VELK_NRf_TxPusch_V7_r(0, kLong, &req, &status), VELK_SUCCESS);
  EXPECT_THAT(
      trace.Take(),
      testing::AllOf(HasSubstr("NRfTestCmd_StartPuschTxCaV7:{"), HasSubstr("forcePuschTxReq:{"),
                     HasSubstr("txScs:2"), Not(HasSubstr("normalPuschTxReq")),
                     HasSubstr("NRfTestResult_CommonStatus:{"), HasSubstr("l1cStatus:7")));
  req.puschOpMode = 5;
  EXPECT_EQ(VELK_NRf_TxPusch_V7_r(0, kLong, &req, &status), VELK_SUCCESS);
  EXPECT_THAT(trace.Take(), Not(HasSubstr("NRfTestCmd_StartPuschTxCaV7")));
}

// The bandwidths are unions only in the databases of targets.
TEST(NrTraceTest, NamesTheBandwidthOfEachCarrierThatExists) {
  NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam req{};
  NRfNormalPuschMcTx& normal = req.puschTxInput.normalPuschMcTxReq;
  normal.carrier[0].txScs = NRF_SCS_30KHZ;
  EXPECT_EQ(PuschMembers(req), UnionMembers{"normalPuschMcTxReq"});
  normal.ulCCNum = 255;
  EXPECT_EQ(PuschMembers(req), (UnionMembers{"normalPuschMcTxReq", "scs_30_enum", "scs_15_enum"}));
  req.puschOpMode = NRF_PUSCH_SFFT_WITH_RX_ROUTE;
  req.puschTxInput.sfftPuschTxReq.txScs = NRF_SCS_120KHZ;
  EXPECT_EQ(PuschMembers(req), (UnionMembers{"sfftPuschTxReq", ""}));
}

TEST_F(NrRadioTest, SaysWhyThereIsNoResult) {
  const NRfTestCmd_StartPuschTxCaV7 req{};
  std::uint32_t status = 9;
  On(NL1TST_VELK_CMD_START_PUSCH_TX).CutMessage(19);
  EXPECT_EQ(VELK_NRf_TxPusch_V7_r(0, kLong, &req, &status), VELK_FAILED)
      << "shorter than its result";
  EXPECT_EQ(status, 9u);

  phone_.ForgetRequests();
  NRfTestCmd_TRX_Updt_ReqParam update{.opMode = 2, .updtInput = {}};
  EXPECT_EQ(VELK_NRf_TrxCfgUpdateCfg_r(0, 1, &update), VELK_FAILED);
  EXPECT_EQ(VELK_NRf_TxPusch_V7_r(0, 1, nullptr, &status), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NRf_TxPusch_V7_r(0, 1, &req, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_TRUE(phone_.Requests().empty());
}

}  // namespace
