#include "velk/rf_nr.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "ModemVELK/RF/NR/nrf.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"

namespace {

using testing::HasSubstr;
using testing::Not;

class NrRadioTest : public RadioTest {
 protected:
  NrRadioTest() : RadioTest(101) {}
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

TEST_F(NrRadioTest, TellsTheFrequencyAlsoWhenLayer1Fails) {
  const NRfTestCmd_GetDlFreqV7 req{78, 3500000, 0, 4};
  NRfTestResult_GetDlFreqV7 cnf{};
  phone_.On(102, 11).Set("param.getDlFreq.dlFreq", 3600000);
  EXPECT_EQ(VELK_NRf_GetPuschTxDLFreq_V7_r(0, kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(cnf.dlFreq, 3600000u);
  EXPECT_EQ(phone_.WaitForRequest(101, 11).local.substr(12), BytesOf(req));
  phone_.On(102, 11).Set("param.getDlFreq.dlFreq", 5).Set("param.status.l1cStatus", 2);
  EXPECT_EQ(VELK_NRf_GetPuschTxDLFreq_V7_r(0, kLong, &req, &cnf), VELK_FAILED);
  EXPECT_EQ(cnf.dlFreq, 5u);
  EXPECT_EQ(cnf.status, 2u);
}

TEST_F(NrRadioTest, TracesTheFormThatTheModeChooses) {
  RecordedTrace trace;
  NRfTestCmd_StartPuschTxCaV7 req{.puschOpMode = NRF_PUSCH_FORCE, .puschTxInput = {}};
  req.puschTxInput.forcePuschTxReq.txScs = NRF_SCS_60KHZ;
  std::uint32_t status;
  phone_.On(102, 3).Set("param.status.l1cStatus", 7);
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
  phone_.On(102, 3).CutMessage(19);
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
