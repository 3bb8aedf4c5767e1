#include "velk/rf_mmrf.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "messages/modem/codes/rf_mmrf.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"

namespace {

using testing::HasSubstr;
using testing::Not;

class MultiModeRadioTest : public RadioTest {
 protected:
  MultiModeRadioTest() : RadioTest(kMmrf) {}
};

TEST_F(MultiModeRadioTest, CarriesEachMemberByPath) {
  Gets<MMRfTestResultGetAfcSetting>(
      {"VELK_MMRf_GetAfcSetting", 56, "", "param.getAfcSetting"},
      [](auto result) { return VELK_MMRf_GetAfcSetting(kLong, result); });
  Gets<MMRfTestResultGetAfcSettingV2>(
      {"VELK_MMRf_GetAfcSettingV2", 75, "", "param.getAfcSettingV2"},
      [](auto result) { return VELK_MMRf_GetAfcSettingV2(kLong, result); });
  Gets<MMRfTestResultGetAfcSettingV3>(
      {"VELK_MMRf_GetAfcSettingV3", 89, "", "param.getAfcSettingV3"},
      [](auto result) { return VELK_MMRf_GetAfcSettingV3(kLong, result); });
  Gets<MMRfTestResultAfcAacCal>({"VELK_MMRf_AfcAacCal", 88, "", "param.afcAacCal"},
                                [](auto result) { return VELK_MMRf_AfcAacCal(kLong, result); });
  Gets<MMRfTestResultXtalTmsCalibrated>(
      {"VELK_MMRf_XtalTmsCalibrated", 77, "", "param.xtalTmsCalibrated"},
      [](auto result) { return VELK_MMRf_XtalTmsCalibrated(kLong, result); });
  Gets<MMRfTestResultGetCoTmsData>(
      {"VELK_MMRf_GetCoTmsData", 85, "", "param.getCoTmsData"},
      [](auto result) { return VELK_MMRf_GetCoTmsData(kLong, result); });
  Gets<MMRfTestResultGetCoTmsDataV3>(
      {"VELK_MMRf_GetCoTmsDataV3", 93, "", "param.getCoTmsDataV3"},
      [](auto result) { return VELK_MMRf_GetCoTmsDataV3(kLong, result); });
  Sends<MMRfTestResultGetAfcSetting>(
      {"VELK_MMRf_SetAfcSetting", 57, "param.setAfcSetting"},
      [](auto setting) { return VELK_MMRf_SetAfcSetting(kLong, setting); });
  Sends<MMRfTestResultGetAfcSettingV2>(
      {"VELK_MMRf_SetAfcSettingV2", 76, "param.setAfcSettingV2"},
      [](auto setting) { return VELK_MMRf_SetAfcSettingV2(kLong, setting); });
  Sends<MMRfTestResultGetAfcSettingV3>(
      {"VELK_MMRf_SetAfcSettingV3", 90, "param.setAfcSettingV3"},
      [](auto setting) { return VELK_MMRf_SetAfcSettingV3(kLong, setting); });
  Sends<MMRfTestCmdSetCoTmsData>({"VELK_MMRf_SetCoTmsData", 86, "param.setCoTmsData"},
                                 [](auto data) { return VELK_MMRf_SetCoTmsData(kLong, data); });
  Sends<MMRfTestCmdSetCoTmsDataV3>({"VELK_MMRf_SetCoTmsDataV3", 94, "param.setCoTmsDataV3"},
                                   [](auto data) { return VELK_MMRf_SetCoTmsDataV3(kLong, data); });
  Sends<MMRfTestCmdHeaterControl>(
      {"VELK_MMRf_HeaterControl", 92, "param.heaterControl"},
      [](auto control) { return VELK_MMRf_HeaterControl(kLong, control); });
}

TEST_F(MultiModeRadioTest, SendsNewerRecordsAsTheyAre) {
  RecordedTrace trace;
  sweep_(
      {"VELK_MMRf_EN_TestStop_V7", 103},
      [](auto rat) { return VELK_MMRf_EN_TestStop_V7_r(0, kLong, *rat); }, PutParam<MMTST_RAT_E>());
  sweep_(
      {"VELK_MMRf_EN_FetchTxPdValue_V7", 109},
      [](auto rat, auto value) { return VELK_MMRf_EN_FetchTxPdValue_V7_r(0, kLong, *rat, value); },
      PutParam<MMTST_RAT_E>(), GetParam<std::int16_t>());
  sweep_(
      {"VELK_MMRf_EN_StartSingleToneTx_V7", 108},
      [](auto req) { return VELK_MMRf_EN_StartSingleToneTx_V7_r(0, kLong, req); },
      PutParam<MMRfTestCmd_En_SartTxCwToneV7>());
  sweep_(
      {"VELK_MMRf_EN_Rssi_V7", 111},
      [](auto req, auto result) { return VELK_MMRf_EN_Rssi_V7_r(0, kLong, req, result); },
      PutParam<MMRfTestCmd_En_RssiV7>(), GetPeerBytes<MMRfTestResult_En_RssiV7>());
  sweep_(
      {"VELK_MMRf_EN_Rssi_V8", 237, kNoSupportRow},
      [](auto req, auto result) { return VELK_MMRf_EN_Rssi_V8_r(0, kLong, req, result); },
      PutParam<MMRfTestCmd_En_RssiV8>(), GetPeerBytes<MMRfTestResult_En_RssiV8>());
  sweep_(
      {"VELK_MMRf_EN_ContRx_V7", 112},
      [](auto req) { return VELK_MMRf_EN_ContRx_V7_r(0, kLong, req); },
      PutParam<MMRfTestCmd_En_SartCwContRxV7>());
  sweep_(
      {"VELK_MMRf_EN_GetRxGainInfo_V7", 110},
      [&](auto req) {
        On(MMRF_TEST_CMD_EN_GET_RX_GAIN_INFO).Peer(std::string(22, '\1'));
        MMRfTestResult_En_GetRxGainInfoV7 result;
        return VELK_MMRf_EN_GetRxGainInfo_V7_r(0, kLong, req, &result);
      },
      PutParam<MMRfTestCmd_En_GetRxGainInfoV7>());
  EXPECT_THAT(trace.Take(), Not(HasSubstr("Cannot find specified logging structure")));
}

TEST_F(MultiModeRadioTest, TracesTheFormOfTheReceiver) {
  RecordedTrace trace;
  const struct {
    std::uint16_t route;
    std::uint8_t partial;
    const char* sent;
    std::uint32_t type;
    const char* answered;
  } kCases[] = {{511, 0, "sc", 1, "gbg"}, {512, 1, "sc", 0, "sc"}, {512, 0, "gbg", 0, "sc"}};
  for (const auto& c : kCases) {
    MMRfTestCmd_En_RssiV7 req{};
    req.routeidx = c.route;
    req.is_partialon = c.partial;
    MMRfTestResult_En_RssiV7 result{};
    On(MMRF_TEST_CMD_EN_CW_RSSI)
        .Peer("MMRfTestResult_En_RssiV7",
              {{"rx_struct_type", c.type}, {"output.sc.rssi[0][0]", -480}});
    EXPECT_EQ(VELK_MMRf_EN_Rssi_V7_r(0, kLong, &req, &result), VELK_SUCCESS);
    EXPECT_THAT(trace.Take(), testing::ContainsRegex(
                                  std::string("MMRfTestCmd_En_RssiV7:.*input:\\{\\s*") + c.sent +
                                  ":.*MMRfTestCmd_EnCwRssi_CnfPeerBuf:.*output:\\{\\s*" +
                                  c.answered + ":.*:-480"));
  }
}

TEST_F(MultiModeRadioTest, GivesTheGainsThatBelongToTheReceiver) {
  const MMRfTestCmd_En_GetRxGainInfoV7 req{};
  MMRfTestResult_En_GetRxGainInfoV7 result;
  const std::string gains = "\x05" + std::string(1, '\0') + std::string(20, '\1');
  const auto get = [&](std::uint32_t type, const std::string& told) {
    std::memset(&result, 0x77, sizeof result);
    On(MMRF_TEST_CMD_EN_GET_RX_GAIN_INFO)
        .Set("param.en_rxGainInfo.rx_struct_type", type)
        .Peer(told);
    return VELK_MMRf_EN_GetRxGainInfo_V7_r(0, kLong, &req, &result);
  };
  EXPECT_EQ(get(MMTST_RX_STRUCTURE_TYPE_GBG, gains), VELK_SUCCESS);
  EXPECT_EQ(result.dl_power, 5);
  EXPECT_EQ(result.rx_struct_type, 1u);
  EXPECT_EQ(result.output.gbg.digital_gain[1][1], 0x0101);
  EXPECT_EQ(get(MMTST_RX_STRUCTURE_TYPE_SC, gains), VELK_SUCCESS);
  EXPECT_EQ(result.output.sc.digital_gain[1], 0x0101);
  EXPECT_EQ(result.output.gbg.digital_gain[1][1], 0);
  EXPECT_EQ(get(MMTST_RX_STRUCTURE_TYPE_SC, gains.substr(1)), VELK_FAILED);
  EXPECT_EQ(result.dl_power, 0);
  EXPECT_EQ(WaitForRequest(MMRF_TEST_CMD_EN_GET_RX_GAIN_INFO).local.substr(12), BytesOf(req));
}

TEST_F(MultiModeRadioTest, SaysWhyThereIsNoResult) {
  const MMRfTestCmd_En_RssiV8 req{};
  MMRfTestResult_En_RssiV8 result{};
  result.num_freq = 9;
  const auto measure = [&] { return VELK_MMRf_EN_Rssi_V8_r(0, kLong, &req, &result); };
  On(MMRF_TEST_CMD_EN_CW_RSSI_V8).Peer(std::string(75, '\1'));
  EXPECT_EQ(measure(), VELK_FAILED);
  EXPECT_EQ(result.num_freq, 9);
  On(MMRF_TEST_CMD_EN_CW_RSSI_V8).Peer(std::string(80, '\1'));
  EXPECT_EQ(measure(), VELK_SUCCESS) << "more than its struct";
  EXPECT_EQ(VELK_MMRf_EN_Rssi_V8_r(0, 1, nullptr, &result), VELK_INVALID_ARGUMENTS);

  EXPECT_EQ(VELK_MMRf_GetAfcSetting(kLong, nullptr), VELK_FAILED) << "after the exchange";
  EXPECT_EQ(VELK_MMRf_SetAfcSetting(1, nullptr), VELK_INVALID_ARGUMENTS);
  MMRfTestResultGetAfcSettingV3 setting{};
  setting.CapId = 9;
  On(MMRF_TEST_CMD_GET_AFC_SETTING_V3).Set("param.getAfcSettingV3.AfcDac", 5).CutMessage(20);
  EXPECT_EQ(VELK_MMRf_GetAfcSettingV3(kLong, &setting), VELK_FAILED) << "not the whole record";
  EXPECT_EQ(setting.AfcDac, 5);
  EXPECT_EQ(setting.CapId, 9u) << "what isn't told stays";
}

}  // namespace
