// Tables that the GSM and WCDMA radios take as the records that NVRAM stores.
#include "velk/nvram_records.h"

#include <gtest/gtest.h>

#include "ModemVELK/RF/GSM/unexported.h"
#include "messages/modem/codes/rf_gsm.h"
#include "support/codec_sweep.h"
#include "support/connected_phone.h"
#include "support/sweep.h"
#include "velk/gsm/records.h"
#include "velk/nvram_database.h"
#include "velk/wcdma/records.h"

namespace {

constexpr std::uint16_t kGsm = 0;

constexpr unsigned kLong = 10000;  // ms

class RadioRecordsTest : public ConnectedPhone {
 protected:
  void SetUp() override {
    ConnectedPhone::SetUp();
    ASSERT_EQ(VELK_NVRAM_Init(CalibrationDatabase(Layout::kLate).c_str(), nullptr), VELK_SUCCESS);
  }
  void TearDown() override {
    Unload();
    ConnectedPhone::TearDown();
  }
  static void Unload() { VELK_NVRAM_Init("", nullptr); }

  // The data after the request are what the codec makes of the table, over `filler`.
  template <class Table, class Send>
  simulator::Message Sends(std::uint16_t request, const Sweep::Command& command,
                           VELK_RESULT (*compose)(const Table*, char*, int), Send send,
                           char filler = '\0') {
    Table table;
    FillDistinct(&table, 1);
    const simulator::Message sent = Sweep(phone_, request)(command, [&] { return send(&table); });
    std::string record(sent.Payload().size(), filler);
    EXPECT_EQ(compose(&table, record.data(), record.size()), VELK_SUCCESS) << command.function;
    EXPECT_TRUE(sent.Payload() == record) << command.function;
    return sent;
  }
};

TEST_F(RadioRecordsTest, SendsRampsAndRollbacks) {
  EXPECT_EQ(Sends(0, {"VELK_Rf_SetRampTable", 16}, VELK_NVRAM_Compose_rampTable,
                  [](auto table) { return VELK_Rf_SetRampTable(kLong, FrequencyBand1800, table); })
                .Get("param.setRampTable.rf_band"),
            3);
  Sends(0, {"VELK_Rf_SetRampTable_Ex", 16}, VELK_NVRAM_Compose_rampTable_Ex,
        [](auto table) { return VELK_Rf_SetRampTable_Ex(kLong, FrequencyBand1800, table); });
  Sends(0, {"VELK_Rf_SetRampTable_Ex2", 16}, VELK_NVRAM_Compose_rampTable_Ex2,
        [](auto table) { return VELK_Rf_SetRampTable_Ex2(kLong, FrequencyBand1800, table); });
  Sends(0, {"VELK_Rf_EPSK_SetRampTable", 39}, VELK_NVRAM_Compose_rampTable,
        [](auto table) { return VELK_Rf_EPSK_SetRampTable(kLong, FrequencyBand1800, table); });
  Sends(0, {"VELK_Rf_EPSK_SetRampTable_Ex", 39, kNoSupportRow}, VELK_NVRAM_Compose_rampTable_Ex,
        [](auto table) { return VELK_Rf_EPSK_SetRampTable_Ex(kLong, FrequencyBand1800, table); });
  Sends(0, {"VELK_Rf_EPSK_SetRampTable_Ex2", 39, kNoSupportRow}, VELK_NVRAM_Compose_rampTable_Ex2,
        [](auto table) { return VELK_Rf_EPSK_SetRampTable_Ex2(kLong, FrequencyBand1800, table); });
  Sends(0, {"VELK_Rf_SetTXPowerRollbackTableGMSK", 58}, VELK_NVRAM_Compose_TX_Rollback,
        [](auto table) { return VELK_Rf_SetTXPowerRollbackTableGMSK(kLong, table); });
  Sends(0, {"VELK_Rf_SetTXPowerRollbackTableEPSK", 59}, VELK_NVRAM_Compose_TX_Rollback,
        [](auto table) { return VELK_Rf_SetTXPowerRollbackTableEPSK(kLong, table); });
}

TEST_F(RadioRecordsTest, SendsAndReadsCoefficients) {
  Sends(0, {"VELK_Rf_SKY74045_SetSpecialCoef", 23}, VELK_NVRAM_Compose_SKY74045_RFSpecialCoef,
        [](auto coef) { return VELK_Rf_SKY74045_SetSpecialCoef(kLong, coef); });
  Sends(0, {"VELK_Rf_SKY74117_SetSpecialCoef", 23}, VELK_NVRAM_Compose_SKY74117_RFSpecialCoef,
        [](auto coef) { return VELK_Rf_SKY74117_SetSpecialCoef(kLong, coef); });
  Sends(0, {"VELK_Rf_QX2090B_SetSpecialCoef", 23}, VELK_NVRAM_Compose_QX2090B_RFSpecialCoef,
        [](auto coef) { return VELK_Rf_QX2090B_SetSpecialCoef(kLong, coef); });
  Sends(0, {"VELK_Rf_BRIGHT5P_SetSpecialCoef", 23}, VELK_NVRAM_Compose_BRIGHT5P_RFSpecialCoef,
        [](auto coef) { return VELK_Rf_BRIGHT5P_SetSpecialCoef(kLong, coef); });
  int length;
  ASSERT_EQ(VELK_NVRAM_RFSpecialCoef_Len(&length), VELK_SUCCESS);
  std::string record(length, 'x');
  Sends(
      0, {"VELK_Rf_AD6546_SetSpecialCoef", 23}, VELK_NVRAM_Compose_ad6546tx,
      [&](auto coef) { return VELK_Rf_AD6546_SetSpecialCoef(kLong, coef, record.data(), length); },
      'x');
  const ad6546tx tx{};
  EXPECT_EQ(VELK_Rf_AD6546_SetSpecialCoef(kLong, &tx, record.data(), length - 1),
            VELK_INVALID_ARGUMENTS);

  RF_AvgW_Coef_T weights, told;
  FillDistinct(&weights, 1);
  ASSERT_EQ(VELK_NVRAM_Compose_AvgW_RFSpecialCoef(&weights, record.data(), length), VELK_SUCCESS);
  phone_.On(kGsm, RF_TEST_CMD_GET_SPECIALCOEF).Peer(record);
  Sweep(phone_, 0)({"VELK_Rf_GetSpecialCoef", 60},
                   [&] { return VELK_Rf_GetSpecialCoef(kLong, 0x1000000F, &told); });
  EXPECT_EQ(Numbers(told), Numbers(weights));
  EXPECT_EQ(VELK_Rf_GetSpecialCoef(kLong, 0x1000000E, &told), VELK_FAILED);
  phone_.On(kGsm, RF_TEST_CMD_GET_SPECIALCOEF).Peer("short");
  EXPECT_EQ(VELK_Rf_GetSpecialCoef(kLong, 0x10000009, &told), VELK_FAILED);
}

TEST_F(RadioRecordsTest, SendsTheRecordsOfAWcdmaBand) {
  EXPECT_EQ(Sends(67, {"VELK_3Grf_SetTxDacData_B", 17}, VELK_NVRAM_3G_Compose_txdacData_B,
                  [](auto table) {
                    const URfTestCmdSetTxDacData_B req{8, *table};
                    return VELK_3Grf_SetTxDacData_B(kLong, &req);
                  })
                .Get("param.m_u1RfBand"),
            8);
  Sends(67, {"VELK_3Grf_SetTxPaOctLevData", 28}, VELK_NVRAM_3G_Compose_txPaOctLevData,
        [](auto table) {
          const URfTestCmdSetTxPaOctLevData req{8, *table};
          return VELK_3Grf_SetTxPaOctLevData(kLong, &req);
        });
}

TEST_F(RadioRecordsTest, SendsNothingWithoutTheDatabase) {
  Unload();
  phone_.ForgetRequests();
  const l1cal_rampTable_T ramp{};
  EXPECT_EQ(VELK_Rf_SetRampTable(kLong, FrequencyBand900, &ramp), VELK_INTERNAL_DB_ERROR);
  const URfTestCmdSetTxDacData_B dac{};
  EXPECT_EQ(VELK_3Grf_SetTxDacData_B(kLong, &dac), VELK_FAILED);
  EXPECT_TRUE(phone_.Requests().empty());
}

}  // namespace
