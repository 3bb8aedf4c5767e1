#include "velk/rf_gsm.h"

#include <gtest/gtest.h>

#include <future>

#include "messages/modem/codes/rf_gsm.h"
#include "support/radio_test.h"

namespace {

class GsmRadioTest : public RadioTest {
 protected:
  GsmRadioTest() : RadioTest(kGsm) {}

  // Waits for the callback of a command, and gives what it got.
  template <class Value>
  struct Called {
    std::promise<std::pair<Value, std::int16_t>> promise;
    static void Record(const Value* cnf, std::int16_t token, void* user) {
      static_cast<Called*>(user)->promise.set_value({*cnf, token});
    }
    static void Ok(std::uint8_t ok, std::int16_t token, void* user) {
      static_cast<Called*>(user)->promise.set_value({ok, token});
    }
    std::pair<Value, std::int16_t> Get() { return promise.get_future().get(); }
  };

  // What a measurement calls back with.
  template <class Request, class Record>
  static std::map<std::string, std::int64_t> Measure(VELK_RESULT (*command)(
      const Request*, void (*)(const Record*, std::int16_t, void*), std::int16_t*, void*)) {
    const Request request{};
    Called<Record> called;
    if (command(&request, Called<Record>::Record, nullptr, &called) != VELK_SUCCESS) return {};
    return Numbers(called.Get().first);
  }
};

TEST_F(GsmRadioTest, CarriesEachMemberByPath) {
  Sends<RfPm_Req>({"VELK_Rf_PM", 0, "param.pm"},
                  [](auto req) { return VELK_Rf_PM(req, nullptr, nullptr, nullptr); });
  Sends<RfAfc_Req>({"VELK_Rf_AFC", 1, "param.afc"},
                   [](auto req) { return VELK_Rf_AFC(req, nullptr, nullptr, nullptr); });
  Sends<RfCnRx_Req>({"VELK_Rf_CONTINUE_RX", 3, "param.contRx"},
                    [](auto req) { return VELK_Rf_CONTINUE_RX(req, nullptr, nullptr, nullptr); });
  Sends<RfSetAfcDacValue_Req>({"VELK_Rf_SetAfcDacValue", 10, "param.setAfcDacValue"}, [](auto req) {
    return VELK_Rf_SetAfcDacValue(req, nullptr, nullptr, nullptr);
  });
  Sends<RfSetCrystalCfg_Req>({"VELK_Rf_SetCrystalCapId", 13, "param.setCrystalCfg"},
                             [](auto req) { return VELK_Rf_SetCrystalCapId(kLong, req); });
  ExpectSupportRow("VELK_Rf_SetAfcSinWaveDetection", 17);
  const auto mode = static_cast<AFC_SINWAVE_DETECTION_E>(0x102);
  EXPECT_EQ(VELK_Rf_SetAfcSinWaveDetection(kLong, mode), VELK_SUCCESS);
  EXPECT_EQ(
      WaitForRequest(RF_TEST_CMD_SET_AFC_SINWAVE_DETECTION).Get("param.setAfcSinWave.is_sinwave"),
      2);
}

TEST_F(GsmRadioTest, CallsBackWithTheAnswer) {
  On(RF_TEST_CMD_PM)
      .Set("param.pm.power", -480)
      .Set("param.pm.deviation", 3)
      .Set("param.pm.usedGain", -7)
      .Set("param.pm.ok", 1)
      .Set("param.pm.iOffset", 4)
      .Set("param.pm.qOffset", -5)
      .Set("param.pm.validSamples", 6);
  const RfPm_Req pm{};
  Called<RfPm_Cnf> measured;
  std::int16_t token = -1;
  ASSERT_EQ(VELK_Rf_PM(&pm, Called<RfPm_Cnf>::Record, &token, &measured), VELK_SUCCESS);
  const auto [power, answered] = measured.Get();
  EXPECT_EQ(answered, token);
  const RfPm_Cnf wanted{-480, 3, -7, 1, 1, 4, -5, 6};
  EXPECT_EQ(Numbers(power), Numbers(wanted));

  On(RF_TEST_CMD_AFC)
      .Set("param.afc.fcb_ok_number", 2)
      .Set("param.afc.freqOffset", -9)
      .Set("param.afc.deviation", 70000)
      .Set("param.afc.ok", 0);
  EXPECT_EQ(Measure(VELK_Rf_AFC), Numbers(RfAfc_Cnf{2, -9, 70000, 0}));

  const RfCnRx_Req receive{};
  On(RF_TEST_CMD_CONTINUOUS_RX).Set("param.ok", 0);
  Called<std::uint8_t> refused;
  ASSERT_EQ(VELK_Rf_CONTINUE_RX(&receive, Called<std::uint8_t>::Ok, nullptr, &refused),
            VELK_SUCCESS);
  EXPECT_EQ(refused.Get().first, 0);
}

// Older targets end their answers before the offsets, or before the verdict.
TEST_F(GsmRadioTest, TakesAMissingVerdictForGoodOnlyBehindAMeasurement) {
  const struct {
    std::size_t size;
    RfPm_Cnf wanted;
  } kCases[] = {{32, {-480, 0, 0, 0, 0, 4, 0, 0}},
                {24, {-480, 0, 0, 1, 0, 0, 0, 0}},
                {20, {-480, 0, 0, 0, 0, 0, 0, 0}},
                {12, {}}};
  for (const auto& c : kCases) {
    On(RF_TEST_CMD_PM)
        .Set("param.pm.power", -480)
        .Set("param.pm.ok", 0)
        .Set("param.pm.iOffset", 4)
        .CutMessage(c.size);
    EXPECT_EQ(Measure(VELK_Rf_PM), Numbers(c.wanted)) << c.size;
  }
  On(RF_TEST_CMD_AFC).CutMessage(24);
  EXPECT_EQ(Measure(VELK_Rf_AFC)["ok"], 1);
  On(RF_TEST_CMD_AFC).CutMessage(16);
  EXPECT_EQ(Measure(VELK_Rf_AFC)["ok"], 0);
  const RfAfc_Req req{};
  RfAfc_Cnf cnf;
  EXPECT_EQ(VELK_Rf_AFC_Ex(kLong, &req, &cnf), VELK_FAILED) << "no measurement";
}

// Callers tell the answers apart by the tokens.
TEST_F(GsmRadioTest, GivesEachCallbackItsOwnAnswer) {
  On(RF_TEST_CMD_SET_AFCDACVALUE)
      .Set("param.ok", 5)
      .Then()
      .Set("param.ok", 6)
      .Then()
      .Set("param.ok", 7);
  const RfSetAfcDacValue_Req req{};
  Called<std::uint8_t> called[3];
  std::int16_t tokens[3];
  phone_.Hold();
  for (int i = 0; i < 3; ++i) {
    ASSERT_EQ(VELK_Rf_SetAfcDacValue(&req, Called<std::uint8_t>::Ok, &tokens[i], &called[i]),
              VELK_SUCCESS);
  }
  VELK_Cancel(tokens[2]);
  WaitForRequest(RF_TEST_CMD_SET_AFCDACVALUE, 3);
  phone_.Release(simulator::Target::Order::kReversed);
  EXPECT_EQ(called[0].Get(), std::pair(std::uint8_t{5}, tokens[0]));
  EXPECT_EQ(called[1].Get(), std::pair(std::uint8_t{6}, tokens[1]));
  EXPECT_EQ(called[2].promise.get_future().wait_for(std::chrono::seconds(0)),
            std::future_status::timeout)
      << "its answer came first";
}

TEST_F(GsmRadioTest, SaysWhyThereIsNoResult) {
  const RfSetCrystalCfg_Req req{5};
  On(RF_TEST_CMD_SET_CRYSTAL_CFG).Set("param.ok", 0);
  EXPECT_EQ(VELK_Rf_SetCrystalCapId(kLong, &req), VELK_FAILED);
  On(RF_TEST_CMD_SET_CRYSTAL_CFG).Set("param.ok", 7);
  EXPECT_EQ(VELK_Rf_SetCrystalCapId(kLong, &req), VELK_SUCCESS) << "anything but 0";
  On(RF_TEST_CMD_SET_CRYSTAL_CFG).CutMessage(12);
  EXPECT_EQ(VELK_Rf_SetCrystalCapId(kLong, &req), VELK_FAILED) << "no verdict";
  On(RF_TEST_CMD_SET_AFC_SINWAVE_DETECTION).Set("param.ok", 0);
  EXPECT_EQ(VELK_Rf_SetAfcSinWaveDetection(kLong, AFC_SINWAVE_DETECTION_ON), VELK_FAILED);

  phone_.ForgetRequests();
  for (const int handle : {0, 7}) {  // the pointer counts before the handle
    EXPECT_EQ(VELK_Rf_SetCrystalCapId_r(handle, kLong, nullptr), VELK_INVALID_ARGUMENTS);
    EXPECT_EQ(VELK_Rf_PM_r(handle, nullptr, nullptr, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  }
  EXPECT_EQ(VELK_Rf_SetCrystalCapId_r(7, kLong, &req), VELK_INVALID_HANDLE);
  EXPECT_TRUE(phone_.Requests().empty());
}

// Each answer that isn't the call's own would give VELK_SUCCESS.
TEST_F(GsmRadioTest, WaitsForNoAnswerButItsOwn) {
  const RfSetCrystalCfg_Req req{5};
  const auto set = [&](unsigned ms_timeout) { return VELK_Rf_SetCrystalCapId(ms_timeout, &req); };
  VELK_SetAPITimoutValue(30, 30);
  On(RF_TEST_CMD_SET_CRYSTAL_CFG).Set("param.ok", 1).Then().Set("param.ok", 0);
  phone_.Hold();
  EXPECT_EQ(set(1), VELK_TIMEOUT);
  auto next = std::async(std::launch::async, set, kLong);
  WaitForRequest(RF_TEST_CMD_SET_CRYSTAL_CFG, 2);
  phone_.Release();
  EXPECT_EQ(next.get(), VELK_FAILED) << "after a late one";

  On(RF_TEST_CMD_SET_CRYSTAL_CFG)
      .WithToken(0x1234)
      .Also()
      .Set("param.ok", 1)
      .Set("type", 17)
      .Also()
      .Set("param.ok", 0);
  EXPECT_EQ(set(kLong), VELK_FAILED) << "after one with another token and one of another command";
  On(RF_TEST_CMD_SET_CRYSTAL_CFG).Peer("").CutPeer(7);
  EXPECT_EQ(set(kLong), VELK_SUCCESS) << "data shorter than their header count as none";

  phone_.ForgetRequests();
  On(RF_TEST_CMD_SET_CRYSTAL_CFG).Silent();
  auto canceled = std::async(std::launch::async, set, kLong);
  WaitForRequest(RF_TEST_CMD_SET_CRYSTAL_CFG);
  VELK_CancelAllBlockingCall();
  EXPECT_EQ(canceled.get(), VELK_CANCELED);
}

}  // namespace
