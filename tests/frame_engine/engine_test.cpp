// A program of its own, because it opens the gate for all its connections.
#include <gtest/gtest.h>

#include <future>
#include <thread>

#include "Utilities/FrameSimulator/frame_ut_engine.h"
#include "support/connected_phone.h"
#include "velk/baseband.h"
#include "velk/customer.h"
#include "velk/rf_3g.h"
#include "velk/rf_gsm.h"
#include "velk/rf_lte.h"

bool IsFrameUtEngineSupported() { return true; }

namespace {

constexpr unsigned kLong = 10000, kShort = 50;

// The phone only lends its port, and must never hear a request.
class FrameEngineThreads : public ConnectedPhone,
                           public testing::WithParamInterface<VELK_MODEM_SRV> {
 protected:
  void SetUp() override {
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    VELK_ConnectModemRequest request = RequestFor(phone_);
    request.md_srv = GetParam();
    const int skip_wait = 0xEEEE;
    ASSERT_EQ(VELK_ConnectModem_r(0, &request, &skip_wait), VELK_SUCCESS);
    VELK_SetAPITimoutValue(kShort, kShort);
  }
  void TearDown() override {
    ConnectedPhone::TearDown();
    EXPECT_TRUE(phone_.Requests().empty());
  }
};
INSTANTIATE_TEST_SUITE_P(, FrameEngineThreads,
                         testing::Values(VELK_MODEM_SRV_TST, VELK_MODEM_SRV_DHL));

TEST_P(FrameEngineThreads, AnswersTheRadiosExports) {
  std::promise<RfPm_Cnf> told;
  const RfPm_Req measure{};
  const auto keep = [](const RfPm_Cnf* cnf, int16_t, void* promise) {
    static_cast<std::promise<RfPm_Cnf>*>(promise)->set_value(*cnf);
  };
  int16_t token;
  ASSERT_EQ(VELK_Rf_PM_r(0, &measure, keep, &token, &told), VELK_SUCCESS);

  const URfTestCmdGetCalInfoV3 bands{2, {1, 8}};
  URfTestResultGetCalInfoV3 info;
  ASSERT_EQ(VELK_3Grf_GetCalInfoV3_r(0, kLong, &bands, &info), VELK_SUCCESS);
  EXPECT_EQ(info.support_band_number, 2);
  EXPECT_EQ(info.band_info_v3[1].band, 8);
  EXPECT_EQ(info.band_info_v3[1].rx_cal_dl_power[10], 10);
  EXPECT_EQ(told.get_future().get().power, -480);

  ERfTestCmdGetMixRxRpt report;
  ASSERT_EQ(VELK_ERf_GetMixRxReport_r(0, kLong, &report), VELK_SUCCESS);
  EXPECT_EQ(report.rssiPath0[0], 89);
  EXPECT_EQ(report.rsrqPath1[9], 148);

  ERfTestCmdGetSetTpcSetting tpc;
  ASSERT_EQ(VELK_ERf_GetTpcSetting_r(0, 44, kLong, &tpc), VELK_SUCCESS);
  EXPECT_EQ(tpc.paControlLevel, 3);
  EXPECT_EQ(tpc.hysteresisEnd1, 46);
  EXPECT_EQ(tpc.powerDetectorLow[7][20], 70);
}

TEST_P(FrameEngineThreads, EchoesEveryByteAndLetsOtherRequestsTimeOut) {
  const RegRead_Req address{};
  RegRead_Cnf value;
  EXPECT_EQ(VELK_BB_RegRead_Ex_r(0, kShort, &address, &value), VELK_TIMEOUT);

  std::vector<unsigned char> sent(2000), echo(2000);
  for (std::size_t i = 0; i < sent.size(); ++i) sent[i] = static_cast<unsigned char>(i);
  int length = 0;
  ASSERT_EQ(VELK_Customer_Func_r(0, kLong, sent.data(), 2000, echo.data(), &length), VELK_SUCCESS);
  EXPECT_EQ(length, 2000);
  EXPECT_EQ(echo, sent);
}

TEST_P(FrameEngineThreads, DisconnectsWithRequestsQueued) {
  const auto ask = [] {
    const RfPm_Req measure{};
    int16_t token;
    return VELK_Rf_PM_r(
        0, &measure, [](const RfPm_Cnf*, int16_t, void*) {}, &token, nullptr);
  };
  for (int i = 0; i < 200; ++i) ASSERT_EQ(ask(), VELK_SUCCESS);
  std::jthread asking([&] {
    for (int i = 0; i < 500; ++i) ask();
  });
  EXPECT_EQ(VELK_COMM_Stop_r(0), VELK_SUCCESS);
}

}  // namespace
