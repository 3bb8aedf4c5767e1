#include "velk/rf_3g.h"

#include <gtest/gtest.h>

#include <array>

#include "support/radio_test.h"

namespace {

class WcdmaRadioTest : public RadioTest {
 protected:
  WcdmaRadioTest() : RadioTest(67) {}
};

TEST_F(WcdmaRadioTest, CarriesEachMemberByPath) {
  Exchanges<URfTestCmdTxAccess, URfTestResultOk>(
      {"VELK_3Grf_TxAccess", 0, "param.txaccess", "param"},
      [](auto req, auto cnf) { return VELK_3Grf_TxAccess(kLong, req, cnf); });
  Gets<URfTestResultOk>({"VELK_3Grf_TestStop", 1, "", "param"},
                        [](auto cnf) { return VELK_3Grf_TestStop(kLong, cnf); });
  Exchanges<URfTestCmdTxDpch, URfTestResultOk>(
      {"VELK_3Grf_TxDpch", 2, "param.txdpch", "param"},
      [](auto req, auto cnf) { return VELK_3Grf_TxDpch(kLong, req, cnf); });
  EXPECT_EQ(phone_.WaitForRequest(67, 2).Get("param.txdpch.no_loop_ctrl"), 1);
  Exchanges<URfTestCmdRxDpch, URfTestResultRxDpch>(
      {"VELK_3Grf_RxDpch", 3, "param.rxdpch", "param.rx_dpch"},
      [](auto req, auto cnf) { return VELK_3Grf_RxDpch(kLong, req, cnf); });
  Exchanges<URfTestCmdRSSI, URfTestResultRSSI>(
      {"VELK_3Grf_Rssi", 4, "URfTestCmdRSSI", "URfTestResultRSSI"},
      [](auto req, auto cnf) { return VELK_3Grf_Rssi(kLong, req, cnf); });
  Exchanges<URfTestCmdRSCP, URfTestResultRSCP>(
      {"VELK_3Grf_Rscp", 5, "param.rscp", "URfTestResultRSCP"},
      [](auto req, auto cnf) { return VELK_3Grf_Rscp(kLong, req, cnf); });
  Exchanges<URfTestCmdAFC, URfTestResultAFC>(
      {"VELK_3Grf_AFC", 6, "param.afc", "param.afc"},
      [](auto req, auto cnf) { return VELK_3Grf_AFC(kLong, req, cnf); });
  Sends<URfTestCmdTxPaApc>({"VELK_3Grf_Set_Tx_PaApc", 7, "param.m_rTxPaApc"},
                           [](auto req) { return VELK_3Grf_Set_Tx_PaApc(kLong, req); });
  Sends<URfTestCmdRSSI>({"VELK_3Grf_ContinuousRX", 15, "URfTestCmdRSSI"},
                        [](auto req) { return VELK_3Grf_ContinuousRX(kLong, req); });
  Exchanges<URfTestCmdAFC, URfTestResultAFCEx>(
      {"VELK_3Grf_AFC_Ex", 36, "param.afc", "param.afc_ex"},
      [](auto req, auto cnf) { return VELK_3Grf_AFC_Ex(kLong, req, cnf); });
  Exchanges<URfTestCmdRSSI, URfTestResultRSSIRxD>(
      {"VELK_3Grf_RxDRssi", 37, "URfTestCmdRSSI", "URfTestResultRSSIRxD"},
      [](auto req, auto cnf) { return VELK_3Grf_RxDRssi(kLong, req, cnf); });
  Gets<VELK_Rf_TemperatureInfo_T>(
      {"VELK_3Grf_GetTemperatureInfo", 48, "", "param.rfTemperatureInfo"},
      [](auto cnf) { return VELK_3Grf_GetTemperatureInfo(kLong, cnf); });
  Exchanges<URfTestCmdRxGainSweep, URfTestResultRxGainSweep>(
      {"VELK_3Grf_RxGainSweep", 49, "URfTestCmdRxGainSweep", "URfTestResultRxGainSweep"},
      [](auto req, auto cnf) { return VELK_3Grf_RxGainSweep(kLong, req, cnf); });
  Exchanges<URfTestCmdLPMRSSI, URfTestResultRSSI>(
      {"VELK_3Grf_Lpm_Rssi", 55, "URfTestCmdLPMRSSI", "URfTestResultRSSI"},
      [](auto req, auto cnf) { return VELK_3Grf_Lpm_Rssi(kLong, req, cnf); });
  Exchanges<URfTestCmdLPMRSSI, URfTestResultRSSIRxD>(
      {"VELK_3Grf_Lpm_RxDRssi", 56, "URfTestCmdLPMRSSI", "URfTestResultRSSIRxD"},
      [](auto req, auto cnf) { return VELK_3Grf_Lpm_RxDRssi(kLong, req, cnf); });
  Sends<URfTestCmdLPMRSSI>({"VELK_3Grf_Lpm_ContinuousRX", 57, "URfTestCmdLPMRSSI"},
                           [](auto req) { return VELK_3Grf_Lpm_ContinuousRX(kLong, req); });
  Exchanges<URfTestCmdELNARSSI, URfTestResultELNARSSI>(
      {"VELK_3Grf_ELNA_Rssi", 68, "URfTestCmdELNARSSI", "URfTestResultELNARSSI"},
      [](auto req, auto cnf) { return VELK_3Grf_ELNA_Rssi(kLong, req, cnf); });
  Sends<URfTestCmdELNARSSI>({"VELK_3Grf_ELNA_ContinuousRssi", 69, "URfTestCmdELNARSSI"},
                            [](auto req) { return VELK_3Grf_ELNA_ContinuousRssi(kLong, req); });
  Sends<URfTestCmdDpchTxFixPga>({"VELK_3Grf_TxDpchFixGain", 70, "URfTestCmdDpchTxFixPga"},
                                [](auto req) { return VELK_3Grf_TxDpchFixGain(kLong, req); });
  Exchanges<URfTestCmdRSCPV3, URfTestResultRSCP>(
      {"VELK_3Grf_RscpV3", 79, "param.rscp_v3", "URfTestResultRSCP"},
      [](auto req, auto cnf) { return VELK_3Grf_RscpV3(kLong, req, cnf); });
  Exchanges<URfTestCmdAFCV3, URfTestResultAFCEx>(
      {"VELK_3Grf_AfcV3", 80, "param.afc_v3", "param.afc_ex"},
      [](auto req, auto cnf) { return VELK_3Grf_AfcV3(kLong, req, cnf); });
}

// Commands with a single number each way. Not every answer tells a verdict.
TEST_F(WcdmaRadioTest, CarriesSingleNumbers) {
  static std::uint8_t byte;
  static std::int8_t table;
  static std::uint16_t half;
  static std::int16_t level;
  static std::uint32_t word;
  const std::uint8_t five = 5;
  const std::uint16_t index = 0x1234;
  const std::uint32_t bsi = 0x89ABCDEF;
  const struct {
    const char* function;
    std::uint32_t code;
    std::string sent;
    std::int64_t request;
    std::string answered;
    std::int64_t told;
    std::function<VELK_RESULT()> call;
    std::function<std::int64_t()> result;
  } kCases[] = {
      {"VELK_3Grf_GetRFID", 8, "", 0, "param.rfid.m_u4Rfid", 0xF0000007,
       [] { return VELK_3Grf_GetRFID(kLong, &word); }, [] { return word; }},
      {"VELK_3Grf_GetPwrDtStep", 10, "", 0, "param.pwr_dt_step.m_u1Result", 200,
       [] { return VELK_3Grf_GetPwrDtStep(kLong, &half); }, [] { return half; }},
      {"VELK_3Grf_GetPwrDtDac", 11, "", 0, "param.pwr_dt_dac.m_u2Result", 0x1234,
       [] { return VELK_3Grf_GetPwrDtDac(kLong, &half); }, [] { return half; }},
      {"VELK_3Grf_GetPwrDtDefaultThr", 12, "param.m_rGetPwrThr.rf_band", 5,
       "param.pwr_dt_default_thr.m_u1Result", 9,
       [&] { return VELK_3Grf_GetPwrDtDefaultThr(kLong, &five, &byte); }, [] { return byte; }},
      {"VELK_3Grf_SetImmediateBSI",
       13,
       "param.m_rBSIData",
       0x89ABCDEF,
       "param.ok",
       1,
       [&] { return VELK_3Grf_SetImmediateBSI(kLong, &bsi); },
       {}},
      {"VELK_3Grf_GetImmediateBSI", 14, "param.m_rBSIAddr", 0x89ABCDEF, "param.bsi_data",
       0xFEDCBA98, [&] { return VELK_3Grf_GetImmediateBSI(kLong, &bsi, &word); },
       [] { return word; }},
      {"VELK_3Grf_GetPwrDtMeasureResult", 18, "param.m_u2TxPclIndex", 0x1234,
       "param.m_s2PwrDetResult", -77,
       [&] { return VELK_3Grf_GetPwrDtMeasureResult(kLong, &index, &level); },
       [] { return level; }},
      {"VELK_3Grf_SetPowerControlMode",
       19,
       "param.m_u1PwrCtrlMode",
       5,
       "param.ok",
       1,
       [&] { return VELK_3Grf_SetPowerControlMode(kLong, &five); },
       {}},
      {"VELK_3Grf_QueryCurrentLnaMode", 33, "", 0, "param.currentLnaMode", 6,
       [] { return VELK_3Grf_QueryCurrentLnaMode(kLong, &byte); }, [] { return byte; }},
      {"VELK_3Grf_SetCapId",
       34,
       "param.m_u4CapId",
       0x12345678,
       "param.ok",
       0,
       [] { return VELK_3Grf_SetCapId(kLong, 0x12345678); },
       {}},
      {"VELK_3Grf_GetMaxCapId", 35, "", 0, "param.m_u4MaxCapId", 255,
       [] { return VELK_3Grf_GetMaxCapId(kLong, &word); }, [] { return word; }},
      {"VELK_3Grf_QueryCurrentRxDLnaMode", 38, "", 0, "param.currentLnaMode", 7,
       [] { return VELK_3Grf_QueryCurrentRxDLnaMode(kLong, &byte); }, [] { return byte; }},
      {"VELK_3Grf_SetRxBandwidth",
       39,
       "param.is_5mhz",
       1,
       "param.ok",
       1,
       [] { return VELK_3Grf_SetRxBandwidth(kLong, 0x101); },
       {}},
      {"VELK_3Grf_SetRxAntenna",
       40,
       "param.is_main",
       1,
       "param.ok",
       1,
       [] { return VELK_3Grf_SetRxAntenna(kLong, 0x101); },
       {}},
      {"VELK_3Grf_SetTxPaDriftCompEnable",
       41,
       "param.is_PaDrift",
       1,
       "param.ok",
       1,
       [] { return VELK_3Grf_SetTxPaDriftCompEnable(kLong, 0x101); },
       {}},
      {"VELK_3Grf_Set_Initial_Cellpower",
       42,
       "param.m_i4IcsCellPower",
       -90,
       "param.ok",
       1,
       [] { return VELK_3Grf_Set_Initial_Cellpower(kLong, -90); },
       {}},
      {"VELK_3Grf_UbinModeSetup",
       52,
       "param.ubin_fdd_mode_init",
       3,
       "param.ubinModeSteup.ok",
       1,
       [] { return VELK_3Grf_UbinModeSetup(kLong, 3); },
       {}},
  };
  for (const auto& c : kCases) {
    phone_.On(68, c.code).Set(c.answered, c.told);
    ExpectSupportRow(c.function, c.code);
    EXPECT_EQ(c.call(), VELK_SUCCESS) << c.function;
    const simulator::Message sent = phone_.WaitForRequest(67, c.code);
    if (!c.sent.empty()) {
      EXPECT_EQ(sent.Get(c.sent), c.request) << c.function;
    }
    if (c.result) {
      EXPECT_EQ(c.result(), c.told) << c.function;
    }
  }

  URfTestResultRfTemperature temperature{};
  phone_.On(68, 43).Set("param.rfTemperature.ok", 1).Set("param.rfTemperature.sum", 70000);
  EXPECT_EQ(VELK_3Grf_GetRfTemperature(kLong, 0x12345, &temperature), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(67, 43).Get("param.rfTemperature.measure_count"), 0x2345);
  EXPECT_TRUE(temperature.ok);
  EXPECT_EQ(temperature.sum, 70000u);

  phone_.On(68, 20)
      .Set("param.replace_gain_table.ok", 0)
      .Set("param.replace_gain_table.m_i1CurGainTableState", -2);
  EXPECT_EQ(VELK_3Grf_ReplaceGainTableforCal(kLong, &five, &table), VELK_FAILED);
  EXPECT_EQ(table, -2) << "told all the same";
}

TEST_F(WcdmaRadioTest, FitsCapabilitiesIntoTheCallersRecord) {
  std::string payload = BytesOf(std::array<std::uint32_t, 2>{8, 16});
  payload += std::string(8, '\1') + std::string(88, '\2');
  phone_.On(68, 44).Peer(payload);
  const struct {
    URfTestCmdGetRfCapabilityReq sizes;
    std::uint32_t flags;
    std::uint32_t last;
  } kCases[] = {{{8, 88}, 0, 0x02020202}, {{4, 84}, 2, 0x77777777}, {{12, 88}, 4, 0x02020202}};
  for (const auto& c : kCases) {
    URfTestResultGetRfCapabilityCnf cnf;
    std::memset(&cnf, 0x77, sizeof cnf);
    EXPECT_EQ(VELK_3Grf_GetRfCapability(kLong, &c.sizes, 8, &cnf, 100), VELK_SUCCESS);
    EXPECT_EQ(cnf.done, 1u);
    EXPECT_EQ(cnf.sizeFlags, c.flags);
    EXPECT_EQ(cnf.capabilityItems[0], 0x01010101u);
    EXPECT_EQ(cnf.calibrationItems[21], c.last);
  }
  URfTestResultGetRfCapabilityCnf cnf;
  EXPECT_EQ(VELK_3Grf_GetRfCapability(kLong, &kCases[0].sizes, 7, &cnf, 104),
            VELK_INVALID_ARGUMENTS);
  EXPECT_STREQ(VELK_3Grf_GetRfChipIdName(16), "UL1D_RF_ID_QX2140");
  EXPECT_STREQ(VELK_3Grf_GetRfChipIdName(10), "Unknown ID");
}

TEST_F(WcdmaRadioTest, GuessesWhatOlderTargetsCannotTell) {
  ExpectSupportRow("VELK_3Grf_QueryTargetCapability", 23);
  URfTargetCapability cnf;
  const auto query = [&] {
    std::memset(&cnf, 0x77, sizeof cnf);
    return VELK_3Grf_QueryTargetCapability(kLong, &cnf);
  };
  const auto tell = [this](std::uint32_t capability) {
    phone_.On(68, 23)
        .Set("param.m_rTargetCapability.capability", capability)
        .Set("param.m_rTargetCapability.band_support", 3)
        .Set("param.m_rTargetCapability.rxd_band_support", 4)
        .Set("param.m_rTargetCapability.padrift_band_support", 5)
        .Set("param.m_rTargetCapability.dpd_band_support", 6);
  };
  tell(0x40240);
  EXPECT_EQ(query(), VELK_SUCCESS);
  EXPECT_EQ(Numbers(cnf), Numbers(URfTargetCapability{0x40240, 3, 4, 5, 6}));
  tell(1);
  EXPECT_EQ(query(), VELK_SUCCESS);
  EXPECT_EQ(Numbers(cnf), Numbers(URfTargetCapability{1, 3, 0, 0, 0x77777777}));

  phone_.On(15, 0).Set("status", 1);  // it doesn't know the question
  const std::pair<std::uint32_t, std::uint32_t> kChips[] = {{7, 0x13}, {6, 1}};
  for (const auto& [chip, bands] : kChips) {
    phone_.On(68, 8).Set("param.rfid.m_u4Rfid", chip);
    EXPECT_EQ(query(), VELK_SUCCESS);
    EXPECT_EQ(cnf.capability, 0u);
    EXPECT_EQ(cnf.band_support, bands);
  }
  EXPECT_EQ(VELK_3Grf_QueryTargetCapability(kLong, nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(WcdmaRadioTest, SaysWhyThereIsNoResult) {
  const URfTestCmdRSSI req{};
  URfTestResultRSSI cnf{};
  phone_.On(68, 15).Set("param.ok", 0);
  EXPECT_EQ(VELK_3Grf_ContinuousRX(kLong, &req), VELK_FAILED);
  phone_.On(68, 4).Peer(std::string(20, '\1'));
  EXPECT_EQ(VELK_3Grf_Rssi(kLong, &req, &cnf), VELK_FAILED) << "shorter than its struct";
  EXPECT_EQ(VELK_3Grf_Rssi(kLong, nullptr, &cnf), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_3Grf_Rssi(kLong, &req, nullptr), VELK_INVALID_ARGUMENTS);
  VELK_SetAPITimoutValue(10, 10);
  phone_.On(68, 35).Silent();
  std::uint32_t cap_id = 9;
  EXPECT_EQ(VELK_3Grf_GetMaxCapId(1, &cap_id), VELK_TIMEOUT);
  EXPECT_EQ(cap_id, 0u);
}

}  // namespace
