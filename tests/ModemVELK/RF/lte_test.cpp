#include "velk/rf_lte.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "messages/modem/codes/rf_lte.h"
#include "support/bytes.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"

namespace {

constexpr std::uint32_t kMimoBands = 133;

using testing::HasSubstr;

class LteRadioTest : public RadioTest {
 protected:
  LteRadioTest() : RadioTest(kLte) {}
};

TEST_F(LteRadioTest, CarriesEachMemberByPath) {
  Sends<ERfTestCmdPuschTx>({"VELK_ERf_TxPusch", 0, "param.puschTxParam"},
                           [](auto cmd) { return VELK_ERf_TxPusch(cmd, kLong); });
  Sends<ERfTestCmdPuschTx>(
      {"VELK_ERf_StartTraditionalTxNSFT", 0, "param.puschTxParam", "", kNoSupportRow},
      [](auto cmd) { return VELK_ERf_StartTraditionalTxNSFT(cmd, kLong, nullptr); });
  Sends<ERfTestCmdPucchTx>({"VELK_ERf_TxPucch", 1, "param.pucchTxParam"},
                           [](auto cmd) { return VELK_ERf_TxPucch(cmd, kLong); });
  Sends<ERfTestCmdPrachTx>({"VELK_ERf_TxPrach", 2, "param.prachTxParam"},
                           [](auto cmd) { return VELK_ERf_TxPrach(cmd, kLong); });
  Sends<ERfTestCmdSrsTx>({"VELK_ERf_TxSrs", 3, "param.srsTxParam"},
                         [](auto cmd) { return VELK_ERf_TxSrs(cmd, kLong); });
  Sends<ERfTestCmdMixRx>({"VELK_ERf_StartMixRx", 4, "param.mixRxParam"},
                         [](auto cmd) { return VELK_ERf_StartMixRx(cmd, kLong); });
  Sends<ERfTestCmdMixRx_CaMode>({"VELK_ERf_StartMixRx_CaMode", 46, "param.mixRxParamCaMode"},
                                [](auto cmd) { return VELK_ERf_StartMixRx_CaMode(cmd, kLong); });
  Sends<ERfTestAntSel>({"VELK_ERf_SetRxAntenna", 74, "param"},
                       [](auto cmd) { return VELK_ERf_SetRxAntenna(kLong, cmd); });
  Sends<ERfTestCmdAfcSingleToneTx>({"VELK_ERf_AfcSingleToneTx", 11, "param.afcSingleToneTxParam"},
                                   [](auto cmd) { return VELK_ERf_AfcSingleToneTx(cmd, kLong); });
  Sends<ERfTestCmdTpcSingleToneTx>({"VELK_ERf_ApcSingleToneTx", 14, "param.tpcSingleToneTxParam"},
                                   [](auto cmd) { return VELK_ERf_ApcSingleToneTx(cmd, kLong); });
  Sends<ERfTestCmdSetTpcPaGain>({"VELK_ERf_UpdateRunTimePaGains", 15, "param.tpcPaGainSetting"},
                                [](auto cmd) { return VELK_ERf_UpdateRunTimePaGains(cmd, kLong); });
  Sends<ERfFreqAdjustTable>({"VELK_ERf_SetAfcSetting", 12, "ERfFreqAdjustTable"},
                            [](auto table) { return VELK_ERf_SetAfcSetting(table, kLong); });
  Sends<ERfRSSIBandGainTable>(
      {"VELK_ERf_SetPathLossSetting", 19, "ERfRSSIBandGainTable"},
      [](auto table) { return VELK_ERf_SetPathLossSetting(5, table, kLong); });
  EXPECT_EQ(WaitForRequest(ERF_TEST_CMD_SET_RSSI_SETTING).Get("param.rxRSSITableBandIndex"), 5);
  Sends<ERfTestCmdGetSetTpcSetting>(
      {"VELK_ERf_SetTpcSetting", 8, "ERfTestCmdGetSetTpcSetting"},
      [](auto setting) { return VELK_ERf_SetTpcSetting(7, setting, kLong); });
  EXPECT_EQ(WaitForRequest(ERF_TEST_CMD_SET_TX_TPC_SETTING).Get("param.tpcSettingBandIndex"), 7);
  Gets<ERfTestCmdGetSetTpcSetting>(
      {"VELK_ERf_GetTpcSetting", 9, "", "ERfTestCmdGetSetTpcSetting"},
      [](auto setting) { return VELK_ERf_GetTpcSetting(9, kLong, setting); });
  EXPECT_EQ(WaitForRequest(ERF_TEST_CMD_GET_TX_TPC_SETTING).Get("param.tpcSettingBandIndex"), 9);
  Exchanges<ERfTestCmdRSSI, ERfTestResultRSSI>(
      {"VELK_ERf_Rssi", 17, "param.rssiRxParam", "ERfTestResultRSSI"},
      [](auto cmd, auto result) { return VELK_ERf_Rssi(cmd, kLong, result); });
  Exchanges<ERfTestCmdRSSI_CaMode, ERfTestResultRSSI_CaMode>(
      {"VELK_ERf_Rssi_CaMode", 42, "param.rssiRxParamCaMode", "ERfTestResultRSSI_CaMode"},
      [](auto cmd, auto result) { return VELK_ERf_Rssi_CaMode(cmd, kLong, result); });
}

// Results whose bytes are the answer's.
template <class Result>
struct Report {
  const char* function;
  std::uint32_t code;
  VELK_RESULT (*get)(std::uint32_t, Result*);
  bool behind;
  bool has_support_row = true;
};

TEST_F(LteRadioTest, HandsReportsOutAsTheyAre) {
  RecordedTrace trace;
  const auto check = [&]<class Result>(const Report<Result>& report) {
    SCOPED_TRACE(report.function);
    ExpectSupportRow(report.function, report.code, report.has_support_row);
    std::string bytes(sizeof(Result), '\0');
    for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<char>(i * 7 + 1);
    const auto answer = [&](const std::string& told) {
      if (report.behind) {
        On(report.code).Peer(told);
      } else {
        On(report.code).Local(12, told);
      }
    };
    Result result;
    answer(bytes + "more");
    EXPECT_EQ(report.get(kLong, &result), VELK_SUCCESS);
    EXPECT_EQ(BytesOf(result), bytes);
    EXPECT_THAT(trace.Take(), testing::ContainsRegex("ERf[A-Za-z0-9_]+:\\{")) << "member by member";
    answer(bytes.substr(0, bytes.size() - 1));
    EXPECT_EQ(report.get(kLong, &result), VELK_SUCCESS);
    bytes.back() = 0;
    EXPECT_EQ(BytesOf(result), bytes) << "what the target leaves out is 0";
    EXPECT_EQ(report.get(kLong, nullptr), VELK_SUCCESS);
    trace.Take();
  };
  check(Report{"VELK_ERf_GetMixRxReport", 5, VELK_ERf_GetMixRxReport, false});
  check(Report{"VELK_ERf_GetMixRxReport_CaMode", 47, VELK_ERf_GetMixRxReport_CaMode, false});
  check(Report{"VELK_ERf_GetMixRxReport_CaMode_V2", 72, VELK_ERf_GetMixRxReport_CaMode_V2, false,
               kNoSupportRow});
  check(Report{"VELK_ERf_GetMixRxReport_CaMode_V3", 87, VELK_ERf_GetMixRxReport_CaMode_V3, false,
               kNoSupportRow});
  check(Report{"VELK_ERf_GetMixRxReport_CaMode_V5", 100, VELK_ERf_GetMixRxReport_CaMode_V5, false,
               kNoSupportRow});
  check(Report{"VELK_ERf_GetAfcSetting", 13, VELK_ERf_GetAfcSetting, true});
  check(Report{"VELK_ERf_GetPowerDectorValue", 16, VELK_ERf_GetPowerDectorValue, false});
  check(Report{"VELK_ERf_GetTadcSetting", 23, VELK_ERf_GetTadcSetting, true, kNoSupportRow});
  check(Report{"VELK_ERf_GetTemperatureInfo", 29, VELK_ERf_GetTemperatureInfo, false});
  check(Report{"VELK_ERf_GetCoTmsData", 37, VELK_ERf_GetCoTmsData, false});
  check(Report{"VELK_ERf_GetEtPathDelayCheckResult", 39, VELK_ERf_GetEtPathDelayCheckResult, true});
  check(Report{"VELK_ERf_GetEtRfCapability_V5", 109, VELK_ERf_GetEtRfCapability_V5, true});
  check(Report{"VELK_ERf_GetDpdRfCapability_V5", 108, VELK_ERf_GetDpdRfCapability_V5, true});
  check(Report{"VELK_ERf_GetPaBiasBandInfo", 125, VELK_ERf_GetPaBiasBandInfo, true});
  check(Report{"VELK_ERf_GetHpueRouteInfo", 130, VELK_ERf_GetHpueRouteInfo, false});

  ERfTestCmd_GetMimoBandInfo_CnfParam mimo;
  On(kMimoBands).Local(12, Bytes("FF 00 07 00"));
  EXPECT_EQ(VELK_ERf_GetMIMOBandInfo_V7_r(0, kLong, &mimo), VELK_SUCCESS);
  EXPECT_EQ(mimo.band[0], 7);
  EXPECT_THAT(trace.Take(), HasSubstr("ERfTestResultGetMimoBandInfoCnf:{"));
  EXPECT_EQ(VELK_ERf_GetMIMOBandInfo_V7_r(0, kLong, nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(LteRadioTest, RunsCommandsThatNeedNothing) {
  const struct {
    const char* function;
    std::uint32_t code;
    VELK_RESULT (*run)(std::uint32_t);
  } kCases[] = {
      {"VELK_ERf_ResetCounter", 6, VELK_ERf_ResetCounter},
      {"VELK_ERf_StopTestMode", 7, VELK_ERf_StopTestMode},
      {"VELK_ERf_SetPathFlag", 31, VELK_ERf_SetPathFlag},
      {"VELK_ERf_StartEtCal", 32, VELK_ERf_StartEtCal},
      {"VELK_ERf_SetHrmFlag", 50, VELK_ERf_SetHrmFlag},
  };
  for (const auto& c : kCases) {
    ExpectSupportRow(c.function, c.code);
    EXPECT_EQ(c.run(kLong), VELK_SUCCESS) << c.function;
    On(c.code).Result(2);
    EXPECT_EQ(c.run(kLong), VELK_FAILED) << c.function;
  }
  VELK_SetAPITimoutValue(1, 1);
  On(ERF_TEST_CMD_STOP_TEST_MODE).Silent();
  EXPECT_EQ(VELK_ERf_StopTestMode(1), VELK_FAILED) << "whatever the reason";
}

TEST_F(LteRadioTest, TellsTheStatusOfLayer1) {
  const ERfTestCmdPuschTx cmd{};
  const ERfTestCmdMixRx reception{};
  const struct {
    std::uint32_t result, status;
    VELK_RESULT wanted;
  } kCases[] = {
      {1, 0, VELK_SUCCESS}, {1, 3, VELK_FAILED}, {0, 5, VELK_FAILED}, {0, 0, VELK_FAILED}};
  for (const auto& c : kCases) {
    On(ERF_TEST_CMD_START_PUSCH_TX).Result(c.result).Set("param.generalResult.l1cStatus", c.status);
    std::uint32_t status = 99;
    EXPECT_EQ(VELK_ERf_StartTraditionalTxNSFT(&cmd, kLong, &status), c.wanted);
    EXPECT_EQ(status, c.status);
    EXPECT_EQ(VELK_ERf_TxPusch(&cmd, kLong), c.wanted);
    On(ERF_TEST_CMD_START_MIX_RX).Result(c.result).Set("param.generalResult.l1cStatus", c.status);
    EXPECT_EQ(VELK_ERf_StartMixRx(&reception, kLong), c.wanted);
  }
  std::uint32_t status = 99;
  On(ERF_TEST_CMD_START_PUSCH_TX).CutMessage(16);
  EXPECT_EQ(VELK_ERf_StartTraditionalTxNSFT(&cmd, kLong, &status), VELK_SUCCESS) << "none is told";
  EXPECT_EQ(status, 0u);
}

TEST_F(LteRadioTest, ReadsTheCompactPowerControlOfOlderTargets) {
  std::string compact(1272, '\0');
  const auto put = [&compact](std::size_t offset, std::int16_t value) {
    std::memcpy(&compact[offset], &value, sizeof value);
  };
  put(2, -1);          // hysteresisStart0
  put(1146 + 40, 77);  // powerDetectorHigh[20]
  put(1230, 78);       // powerDetectorLow[0]
  On(ERF_TEST_CMD_GET_TX_TPC_SETTING).Peer(compact);
  ERfTestCmdGetSetTpcSetting setting{};
  setting.powerDetectorHigh[2][20] = 5;
  EXPECT_EQ(VELK_ERf_GetTpcSetting(1, kLong, &setting), VELK_SUCCESS);
  EXPECT_EQ(setting.hysteresisStart0, -32);
  EXPECT_EQ(setting.calRoomTempIdx, 3);
  EXPECT_EQ(setting.powerDetectorHigh[3][20], 77);
  EXPECT_EQ(setting.powerDetectorLow[3][0], 78);
  EXPECT_EQ(setting.powerDetectorHigh[2][20], 5) << "other temperatures stay";
  for (const std::size_t size : {1271, 1273, 2153, 2155}) {
    On(ERF_TEST_CMD_GET_TX_TPC_SETTING).Peer(std::string(size, '\1'));
    EXPECT_EQ(VELK_ERf_GetTpcSetting(1, kLong, &setting), VELK_FAILED) << size;
  }
  EXPECT_EQ(setting.paControlLevel, 0);
  EXPECT_EQ(VELK_ERf_GetTpcSetting(0, kLong, &setting), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_ERf_SetTpcSetting(0, &setting, kLong), VELK_INVALID_ARGUMENTS);
}

TEST_F(LteRadioTest, FitsCapabilitiesIntoTheCallersRecord) {
  ExpectSupportRow("VELK_ERf_GetRfCapability", 10);
  std::string payload(12, '\0');
  const auto put = [&payload](std::size_t offset, std::uint32_t value) {
    std::memcpy(&payload[offset], &value, sizeof value);
  };
  put(0, 5);
  put(4, 12);
  put(8, 12 + 60);
  payload += std::string(60, '\1') + std::string(268, '\2');
  On(ERF_TEST_CMD_GET_RF_CAPABILITY).Peer(payload);
  struct {
    ERfTestCmdRfCapabilityCnf cnf;
    std::uint32_t behind;
  } room{};
  const auto get = [&](const ERfTestCmdRfCapabilityReq& req, std::uint32_t response_length) {
    std::memset(&room, 0x77, sizeof room);
    return VELK_ERf_GetRfCapability(kLong, &req, sizeof req, &room.cnf, response_length);
  };
  const struct {
    ERfTestCmdRfCapabilityReq sizes;
    std::uint32_t flags;
  } kCases[] = {{{56, 268}, 1}, {{40, 268}, 3}, {{60, 100}, 5}};
  for (const auto& c : kCases) {
    EXPECT_EQ(get(c.sizes, sizeof room.cnf), VELK_SUCCESS);
    EXPECT_EQ(room.cnf.sizeFlags, c.flags);
    EXPECT_STREQ(VELK_ERf_GetRfChipIdName(room.cnf.rfId), "ERF_RF_ID_QX2220M");
    EXPECT_EQ(room.cnf.capabilityItems[13], 0x01010101u);
    EXPECT_EQ(room.cnf.calibrationItems[66], 0x02020202u);
  }
  EXPECT_EQ(get({56, 268}, 300), VELK_SUCCESS);
  EXPECT_EQ(room.cnf.calibrationItems[57], 0x02020202u);
  EXPECT_EQ(room.cnf.calibrationItems[58], 0x77777777u) << "not the caller's any more";

  put(8, 5000);
  On(ERF_TEST_CMD_GET_RF_CAPABILITY).Peer(payload);
  EXPECT_EQ(get({56, 268}, sizeof room.cnf), VELK_FAILED) << "a table outside of the data";
  EXPECT_EQ(room.cnf.done, 0u);
  for (const std::size_t size : {0, 4}) {
    On(ERF_TEST_CMD_GET_RF_CAPABILITY).Peer(std::string(size, '\0'));
    EXPECT_EQ(get({56, 268}, sizeof room.cnf), VELK_FAILED) << "no places of tables in " << size;
  }
  ERfTestCmdRfCapabilityReq req{};
  EXPECT_EQ(VELK_ERf_GetRfCapability(kLong, &req, 7, &room.cnf, sizeof room.cnf),
            VELK_INVALID_ARGUMENTS);
  EXPECT_STREQ(VELK_ERf_GetRfChipIdName(18), "Unknown ID");
}

TEST_F(LteRadioTest, ReadsNoMoreLevelsThanAreToldAndFit) {
  const ERfTestCmdRSSI cmd{};
  ERfTestResultRSSI result;
  for (const int count : {3, 36}) {
    On(ERF_TEST_CMD_START_RSSI).Peer(static_cast<char>(count) + std::string(289, '\1'));
    std::memset(&result, 0x77, sizeof result);
    EXPECT_EQ(VELK_ERf_Rssi(&cmd, kLong, &result), VELK_SUCCESS);
    EXPECT_EQ(std::ranges::count(result.rssi, 0x0101), count);
    EXPECT_EQ(std::ranges::count(result.rssi, 0), 36 - count);
  }
  On(ERF_TEST_CMD_START_RSSI).Peer(char{37} + std::string(289, '\1'));
  EXPECT_EQ(VELK_ERf_Rssi(&cmd, kLong, &result), VELK_FAILED);
}

TEST_F(LteRadioTest, SaysWhyThereIsNoResult) {
  const ERfTestCmdRSSI cmd{};
  ERfTestResultRSSI result{};
  result.num_freq = 9;
  On(ERF_TEST_CMD_START_RSSI).Peer(std::string(289, '\1'));
  EXPECT_EQ(VELK_ERf_Rssi(&cmd, kLong, &result), VELK_FAILED) << "shorter than its struct";
  EXPECT_EQ(result.num_freq, 9);
  EXPECT_EQ(VELK_ERf_Rssi(nullptr, 1, &result), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_ERf_Rssi(&cmd, 1, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_ERf_Rssi_r(5, &cmd, 1, &result), VELK_INVALID_HANDLE);
}

}  // namespace
