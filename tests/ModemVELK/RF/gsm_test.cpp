#include "velk/rf_gsm.h"

#include <gtest/gtest.h>

#include <future>

#include "support/radio_test.h"

namespace {

class GsmRadioTest : public RadioTest {
 protected:
  GsmRadioTest() : RadioTest(0) {}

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
  const auto mode = static_cast<AFC_SINWAVE_DETECTION_E>(0x102);
  EXPECT_EQ(VELK_Rf_SetAfcSinWaveDetection(kLong, mode), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(0, 17).Get("param.setAfcSinWave.is_sinwave"), 2);
}

TEST_F(GsmRadioTest, CallsBackWithTheAnswer) {
  phone_.On(1, 0)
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

  phone_.On(1, 0).CutMessage(32);  // an older target, without the offsets
  Called<RfPm_Cnf> cut;
  ASSERT_EQ(VELK_Rf_PM(&pm, Called<RfPm_Cnf>::Record, nullptr, &cut), VELK_SUCCESS);
  const RfPm_Cnf without = cut.Get().first;
  EXPECT_EQ(without.power, -480);
  EXPECT_EQ(without.iqOffsetValid, 0u);

  phone_.On(1, 1).Set("param.afc.freqOffset", -9).Set("param.afc.fcb_ok_number", 2);
  const RfAfc_Req afc{};
  Called<RfAfc_Cnf> tuned;
  ASSERT_EQ(VELK_Rf_AFC(&afc, Called<RfAfc_Cnf>::Record, nullptr, &tuned), VELK_SUCCESS);
  const RfAfc_Cnf offset = tuned.Get().first;
  EXPECT_EQ(offset.freqOffset, -9);
  EXPECT_EQ(offset.fcb_ok_number, 2);
  EXPECT_EQ(offset.ok, 1);

  const RfCnRx_Req receive{};
  phone_.On(1, 3).Set("param.ok", 0);
  Called<std::uint8_t> refused;
  ASSERT_EQ(VELK_Rf_CONTINUE_RX(&receive, Called<std::uint8_t>::Ok, nullptr, &refused),
            VELK_SUCCESS);
  EXPECT_EQ(refused.Get().first, 0);
}

TEST_F(GsmRadioTest, SaysWhyThereIsNoResult) {
  const RfSetCrystalCfg_Req req{5};
  phone_.On(1, 13).Set("param.ok", 0);
  EXPECT_EQ(VELK_Rf_SetCrystalCapId(kLong, &req), VELK_FAILED);
  phone_.On(1, 13).Set("param.ok", 7);
  EXPECT_EQ(VELK_Rf_SetCrystalCapId(kLong, &req), VELK_SUCCESS) << "anything but 0";
  EXPECT_EQ(VELK_Rf_SetCrystalCapId(kLong, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_Rf_PM(nullptr, nullptr, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  VELK_SetAPITimoutValue(10, 10);
  phone_.On(1, 13).Silent();
  EXPECT_EQ(VELK_Rf_SetCrystalCapId(1, &req), VELK_TIMEOUT);
}

}  // namespace
