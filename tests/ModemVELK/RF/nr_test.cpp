#include "velk/rf_nr.h"

#include <gtest/gtest.h>

#include "support/radio_test.h"

namespace {

class NrRadioTest : public RadioTest {
 protected:
  NrRadioTest() : RadioTest(101) {}
};

TEST_F(NrRadioTest, SendsRecordsAsTheyAre) {
  ExchangesRaw<None, None>({"VELK_NRf_TestStop_V7", 1},
                           [](auto, auto) { return VELK_NRf_TestStop_V7_r(0, kLong); });
  ExchangesRaw<None, None>({"VELK_NRf_ResetCounter", 12},
                           [](auto, auto) { return VELK_NRf_ResetCounter_r(0, kLong); });
  ExchangesRaw<NRfTestCmd_StartPuschTxCaV7, std::uint32_t>(
      {"VELK_NRf_TxPusch_V7", 3, "param", "param"},
      [](auto req, auto status) { return VELK_NRf_TxPusch_V7_r(0, kLong, req, status); });
  ExchangesRaw<NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam, std::uint32_t>(
      {"VELK_NRf_TxPusch_V8", 59, "param", "param"},
      [](auto req, auto status) { return VELK_NRf_TxPusch_V8(0, kLong, req, status); });
  ExchangesRaw<NRfTestCmd_TRX_Updt_ReqParam, None>(
      {"VELK_NRf_TrxCfgUpdateCfg", 14, "param"}, [](auto req, auto) {
        req->opMode = 1;
        return VELK_NRf_TrxCfgUpdateCfg_r(0, kLong, req);
      });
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

TEST_F(NrRadioTest, SaysWhyThereIsNoResult) {
  const NRfTestCmd_StartPuschTxCaV7 req{};
  std::uint32_t status = 9;
  const auto start = [&] { return VELK_NRf_TxPusch_V7_r(0, 1, &req, &status); };
  const struct {
    std::uint32_t result;
    VELK_RESULT wanted;
  } kCases[] = {{0, VELK_FAILED}, {2, VELK_NOT_IMPLEMENTED}, {3, VELK_FAILED}};
  for (const auto& c : kCases) {
    phone_.On(102, 3).Result(c.result);
    EXPECT_EQ(start(), c.wanted) << c.result;
  }
  phone_.On(102, 3).CutMessage(19);
  EXPECT_EQ(start(), VELK_FAILED) << "shorter than its result";
  VELK_SetAPITimoutValue(30, 30);
  phone_.On(102, 3).Peer("").CutPeer(7);
  EXPECT_EQ(start(), VELK_TIMEOUT) << "shorter than its header";
  EXPECT_EQ(status, 9u);

  phone_.ForgetRequests();
  NRfTestCmd_TRX_Updt_ReqParam update{.opMode = 2, .updtInput = {}};
  EXPECT_EQ(VELK_NRf_TrxCfgUpdateCfg_r(0, 1, &update), VELK_FAILED);
  EXPECT_EQ(VELK_NRf_TxPusch_V7_r(0, 1, nullptr, &status), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NRf_TxPusch_V7_r(0, 1, &req, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_TRUE(phone_.Requests().empty());
}

}  // namespace
