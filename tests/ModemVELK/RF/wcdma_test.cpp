#include "velk/rf_3g.h"

#include <gtest/gtest.h>

#include <array>
#include <future>

#include "VelkHandle/handle_table.h"
#include "VelkHandle/velk_handle.h"
#include "messages/modem/codes/rf_wcdma.h"
#include "messages/modem/codes/utility.h"
#include "support/radio_test.h"

namespace {

constexpr std::uint16_t kUtility = 14;
constexpr std::uint32_t kTemperature = 43, kCapability = 44;

class WcdmaRadioTest : public RadioTest {
 protected:
  WcdmaRadioTest() : RadioTest(kWcdma) {}

  // Commands with a single number each way; `sent` is the one that the target must get.
  template <class Call>
  void SendsNumber(const Command& command, std::int64_t sent, Call call) {
    SCOPED_TRACE(command.function);
    ExpectSupportRow(command.function, command.code);
    EXPECT_EQ(call(), VELK_SUCCESS);
    const simulator::Message request = WaitForRequest(command.code);
    if (!command.sent.empty()) {
      EXPECT_EQ(request.Get(command.sent), sent);
    }
  }
  template <class Number, class Call>
  void GetsNumber(const Command& command, std::int64_t sent, Number told, Call call) {
    On(command.code).Set(command.answered, told);
    Number result = ~told;
    SendsNumber(command, sent, [&] { return call(&result); });
    EXPECT_EQ(result, told) << command.function;
  }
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
  EXPECT_EQ(WaitForRequest(URF_TEST_CMD_TX_DPCH).Get("param.txdpch.no_loop_ctrl"), 1);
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
      {"VELK_3Grf_RxDRssi", 37, "URfTestCmdRSSI", "URfTestResultRSSIRxD", kNoSupportRow},
      [](auto req, auto cnf) { return VELK_3Grf_RxDRssi(kLong, req, cnf); });
  Gets<VELK_Rf_TemperatureInfo_T>(
      {"VELK_3Grf_GetTemperatureInfo", 48, "", "param.rfTemperatureInfo"},
      [](auto cnf) { return VELK_3Grf_GetTemperatureInfo(kLong, cnf); });
  Exchanges<URfTestCmdRxGainSweep, URfTestResultRxGainSweep>(
      {"VELK_3Grf_RxGainSweep", 49, "URfTestCmdRxGainSweep", "URfTestResultRxGainSweep"},
      [](auto req, auto cnf) { return VELK_3Grf_RxGainSweep(kLong, req, cnf); });
  Exchanges<URfTestCmdLPMRSSI, URfTestResultRSSI>(
      {"VELK_3Grf_Lpm_Rssi", 55, "URfTestCmdLPMRSSI", "URfTestResultRSSI", kNoSupportRow},
      [](auto req, auto cnf) { return VELK_3Grf_Lpm_Rssi(kLong, req, cnf); });
  Exchanges<URfTestCmdLPMRSSI, URfTestResultRSSIRxD>(
      {"VELK_3Grf_Lpm_RxDRssi", 56, "URfTestCmdLPMRSSI", "URfTestResultRSSIRxD", kNoSupportRow},
      [](auto req, auto cnf) { return VELK_3Grf_Lpm_RxDRssi(kLong, req, cnf); });
  Sends<URfTestCmdLPMRSSI>(
      {"VELK_3Grf_Lpm_ContinuousRX", 57, "URfTestCmdLPMRSSI", "", kNoSupportRow},
      [](auto req) { return VELK_3Grf_Lpm_ContinuousRX(kLong, req); });
  Exchanges<URfTestCmdELNARSSI, URfTestResultELNARSSI>(
      {"VELK_3Grf_ELNA_Rssi", 68, "URfTestCmdELNARSSI", "URfTestResultELNARSSI"},
      [](auto req, auto cnf) { return VELK_3Grf_ELNA_Rssi(kLong, req, cnf); });
  Sends<URfTestCmdELNARSSI>(
      {"VELK_3Grf_ELNA_ContinuousRssi", 69, "URfTestCmdELNARSSI", "", kNoSupportRow},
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

TEST_F(WcdmaRadioTest, CarriesSingleNumbers) {
  const std::uint8_t five = 5;
  const std::uint16_t index = 0x1234;
  const std::uint32_t bsi = 0x89ABCDEF;
  GetsNumber<std::uint32_t>({"VELK_3Grf_GetRFID", 8, "", "param.rfid.m_u4Rfid"}, 0, 0xF0000007,
                            [](auto id) { return VELK_3Grf_GetRFID(kLong, id); });
  GetsNumber<std::uint16_t>({"VELK_3Grf_GetPwrDtStep", 10, "", "param.pwr_dt_step.m_u1Result"}, 0,
                            200, [](auto step) { return VELK_3Grf_GetPwrDtStep(kLong, step); });
  GetsNumber<std::uint16_t>({"VELK_3Grf_GetPwrDtDac", 11, "", "param.pwr_dt_dac.m_u2Result"}, 0,
                            0x9234, [](auto dac) { return VELK_3Grf_GetPwrDtDac(kLong, dac); });
  GetsNumber<std::uint8_t>(
      {"VELK_3Grf_GetPwrDtDefaultThr", 12, "param.m_rGetPwrThr.rf_band",
       "param.pwr_dt_default_thr.m_u1Result"},
      5, 9, [&](auto threshold) { return VELK_3Grf_GetPwrDtDefaultThr(kLong, &five, threshold); });
  GetsNumber<std::uint32_t>(
      {"VELK_3Grf_GetImmediateBSI", 14, "param.m_rBSIAddr", "param.bsi_data"}, bsi, 0xFEDCBA98,
      [&](auto data) { return VELK_3Grf_GetImmediateBSI(kLong, &bsi, data); });
  GetsNumber<std::int16_t>(
      {"VELK_3Grf_GetPwrDtMeasureResult", 18, "param.m_u2TxPclIndex", "param.m_s2PwrDetResult"},
      index, -777,
      [&](auto level) { return VELK_3Grf_GetPwrDtMeasureResult(kLong, &index, level); });
  GetsNumber<std::int8_t>(
      {"VELK_3Grf_ReplaceGainTableforCal", 20, "param.m_u1TableType",
       "param.replace_gain_table.m_i1CurGainTableState"},
      5, -3, [&](auto table) { return VELK_3Grf_ReplaceGainTableforCal(kLong, &five, table); });
  GetsNumber<std::uint8_t>({"VELK_3Grf_QueryCurrentLnaMode", 33, "", "param.currentLnaMode"}, 0, 6,
                           [](auto mode) { return VELK_3Grf_QueryCurrentLnaMode(kLong, mode); });
  GetsNumber<std::uint32_t>({"VELK_3Grf_GetMaxCapId", 35, "", "param.m_u4MaxCapId"}, 0, 70000,
                            [](auto cap_id) { return VELK_3Grf_GetMaxCapId(kLong, cap_id); });
  GetsNumber<std::uint8_t>({"VELK_3Grf_QueryCurrentRxDLnaMode", 38, "", "param.currentLnaMode"}, 0,
                           7,
                           [](auto mode) { return VELK_3Grf_QueryCurrentRxDLnaMode(kLong, mode); });

  SendsNumber({"VELK_3Grf_SetImmediateBSI", 13, "param.m_rBSIData"}, bsi,
              [&] { return VELK_3Grf_SetImmediateBSI(kLong, &bsi); });
  SendsNumber({"VELK_3Grf_SetPowerControlMode", 19, "param.m_u1PwrCtrlMode"}, 5,
              [&] { return VELK_3Grf_SetPowerControlMode(kLong, &five); });
  SendsNumber({"VELK_3Grf_SetCapId", 34, "param.m_u4CapId"}, 0x12345678,
              [] { return VELK_3Grf_SetCapId(kLong, 0x12345678); });
  SendsNumber({"VELK_3Grf_SetRxBandwidth", 39, "param.is_5mhz"}, 1,
              [] { return VELK_3Grf_SetRxBandwidth(kLong, 0x101); });
  SendsNumber({"VELK_3Grf_SetRxAntenna", 40, "param.is_main"}, 1,
              [] { return VELK_3Grf_SetRxAntenna(kLong, 0x101); });
  SendsNumber({"VELK_3Grf_SetTxPaDriftCompEnable", 41, "param.is_PaDrift"}, 1,
              [] { return VELK_3Grf_SetTxPaDriftCompEnable(kLong, 0x101); });
  SendsNumber({"VELK_3Grf_Set_Initial_Cellpower", 42, "param.m_i4IcsCellPower"}, -90,
              [] { return VELK_3Grf_Set_Initial_Cellpower(kLong, -90); });
  SendsNumber({"VELK_3Grf_UbinModeSetup", 52, "param.ubin_fdd_mode_init"}, 3,
              [] { return VELK_3Grf_UbinModeSetup(kLong, 0x103); });

  URfTestResultRfTemperature temperature{};
  On(kTemperature).Set("param.rfTemperature.ok", 1).Set("param.rfTemperature.sum", 70000);
  EXPECT_EQ(VELK_3Grf_GetRfTemperature(kLong, 0x12345, &temperature), VELK_SUCCESS);
  EXPECT_EQ(WaitForRequest(kTemperature).Get("param.rfTemperature.measure_count"), 0x2345);
  EXPECT_TRUE(temperature.ok);
  EXPECT_EQ(temperature.sum, 70000u);
}

TEST_F(WcdmaRadioTest, FailsOnARefusalWhereTheCommandHeedsIt) {
  On().Set("param.ok", 0);
  const std::uint8_t byte = 0;
  const std::uint32_t word = 0;
  const URfTestCmdTxPaApc pa{};
  const URfTestCmdDpchTxFixPga pga{};
  const URfTestCmdRSSI rssi{};
  const URfTestCmdLPMRSSI lpm{};
  const URfTestCmdELNARSSI elna{};
  EXPECT_EQ(VELK_3Grf_Set_Tx_PaApc(kLong, &pa), VELK_FAILED);
  EXPECT_EQ(VELK_3Grf_TxDpchFixGain(kLong, &pga), VELK_FAILED);
  EXPECT_EQ(VELK_3Grf_ContinuousRX(kLong, &rssi), VELK_FAILED);
  EXPECT_EQ(VELK_3Grf_Lpm_ContinuousRX(kLong, &lpm), VELK_FAILED);
  EXPECT_EQ(VELK_3Grf_ELNA_ContinuousRssi(kLong, &elna), VELK_FAILED);
  EXPECT_EQ(VELK_3Grf_SetImmediateBSI(kLong, &word), VELK_FAILED);
  EXPECT_EQ(VELK_3Grf_SetPowerControlMode(kLong, &byte), VELK_FAILED);
  EXPECT_EQ(VELK_3Grf_UbinModeSetup(kLong, 0), VELK_FAILED);
  for (const auto set : {VELK_3Grf_SetCapId, VELK_3Grf_SetRxBandwidth, VELK_3Grf_SetRxAntenna,
                         VELK_3Grf_SetTxPaDriftCompEnable, VELK_3Grf_Set_Initial_Cellpower,
                         VELK_3Grf_NSFT_SetILPCStep}) {
    EXPECT_EQ(set(kLong, 0), VELK_FAILED);
  }
  On(URF_TEST_CMD_SET_CAPID).CutMessage(12);
  EXPECT_EQ(VELK_3Grf_SetCapId(kLong, 0), VELK_FAILED) << "it ends before its verdict";
  URfTestResultOk stopped{true};
  EXPECT_EQ(VELK_3Grf_TestStop(kLong, &stopped), VELK_SUCCESS);
  EXPECT_FALSE(stopped.ok);
  On(URF_TEST_CMD_STOP).Set("param.ok", 2);
  EXPECT_EQ(VELK_3Grf_TestStop(kLong, &stopped), VELK_SUCCESS);
  EXPECT_EQ(BytesOf(stopped), "\1");

  std::int8_t table = 0;
  On(URF_TEST_CMD_REPLACE_GAIN_TABLE_FOR_CAL)
      .Set("param.replace_gain_table.ok", 0)
      .Set("param.replace_gain_table.m_i1CurGainTableState", -2);
  EXPECT_EQ(VELK_3Grf_ReplaceGainTableforCal(kLong, &byte, &table), VELK_FAILED);
  EXPECT_EQ(table, -2) << "told all the same";
}

// Where the tables begin, then words of 1 for the first and words of 2 for the second.
std::string Tables(std::uint32_t capability_size, std::uint32_t calibration_size) {
  return BytesOf(std::array<std::uint32_t, 2>{8, 8 + capability_size}) +
         std::string(capability_size, '\1') + std::string(calibration_size, '\2');
}

TEST_F(WcdmaRadioTest, FitsCapabilitiesIntoTheCallersRecord) {
  const auto bytes = [](std::size_t ones, std::size_t twos, std::size_t zeros) {
    std::string tables = std::string(ones, '\1') + std::string(8 - ones, 'x');
    tables += std::string(twos, '\2') + std::string(zeros, '\0');
    tables.resize(104, 'x');
    return tables;
  };
  const struct {
    std::string payload;
    URfTestCmdGetRfCapabilityReq sizes;
    unsigned response_length;
    std::uint32_t flags;
    std::string tables;  // x: not written
  } kCases[] = {
      {Tables(8, 88), {8, 88}, 100, 0, bytes(8, 88, 0)},
      {Tables(8, 88), {4, 84}, 100, 2, bytes(4, 84, 0)},
      {Tables(8, 88), {12, 88}, 104, 4, bytes(8, 88, 0)},
      {Tables(10, 92), {8, 88}, 112, 1, bytes(8, 88, 0)},
      {Tables(8, 40), {8, 88}, 104, 0, bytes(8, 40, 48)},
      {Tables(8, 88), {8, 92}, 112, 4, bytes(8, 88, 4)},
      {Tables(8, 88), {~0u, ~0u}, 104, 4, bytes(8, 88, 0)},
  };
  for (const auto& c : kCases) {
    SCOPED_TRACE(&c - kCases);
    struct {
      URfTestResultGetRfCapabilityCnf cnf;
      std::uint32_t newer[2];
    } room;
    std::memset(&room, 'x', sizeof room);
    On(kCapability).Peer(c.payload);
    EXPECT_EQ(VELK_3Grf_GetRfCapability(kLong, &c.sizes, 8, &room.cnf, c.response_length),
              VELK_SUCCESS);
    EXPECT_EQ(room.cnf.done, 1u);
    EXPECT_EQ(room.cnf.sizeFlags, c.flags);
    EXPECT_EQ(BytesOf(room).substr(8), c.tables);
  }
}

TEST_F(WcdmaRadioTest, RefusesCapabilitiesThatLieOutsideOfTheAnswer) {
  const URfTestCmdGetRfCapabilityReq sizes{8, 88};
  URfTestResultGetRfCapabilityCnf cnf{};
  for (const std::string& payload :
       {std::string(), std::string(4, '\0'), Tables(8, 0).substr(0, 15),
        BytesOf(std::array<std::uint32_t, 3>{12, 8})}) {
    On(kCapability).Peer(payload);
    EXPECT_EQ(VELK_3Grf_GetRfCapability(kLong, &sizes, 8, &cnf, 104), VELK_FAILED)
        << payload.size();
    EXPECT_EQ(cnf.done, 0u);
  }
  for (const int handle : {0, 7}) {
    EXPECT_EQ(VELK_3Grf_GetRfCapability_r(handle, kLong, &sizes, 7, &cnf, 104),
              VELK_INVALID_ARGUMENTS);
  }
}

TEST(WcdmaChipTest, HasANameWithoutAnyHandle) {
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
    On(URF_TEST_CMD_QUERY_TARGET_CAPABILITY)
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
  On(URF_TEST_CMD_QUERY_TARGET_CAPABILITY).CutMessage(16);
  EXPECT_EQ(query(), VELK_FAILED) << "not without a band";
  On(URF_TEST_CMD_QUERY_TARGET_CAPABILITY)
      .Set("param.m_rTargetCapability.capability", 0x40)
      .CutMessage(20);
  EXPECT_EQ(query(), VELK_FAILED);

  // It doesn't know the question.
  phone_.On(kUtility, FT_UTILCMD_CHECK_IF_FUNC_EXIST).Set("status", 1);
  const std::pair<std::uint32_t, std::uint32_t> kChips[] = {{7, 0x13}, {6, 1}};
  for (const auto& [chip, bands] : kChips) {
    On(URF_TEST_CMD_GET_RFID).Set("param.rfid.m_u4Rfid", chip);
    EXPECT_EQ(query(), VELK_SUCCESS);
    EXPECT_EQ(Numbers(cnf), Numbers(URfTargetCapability{0, bands, 0, 0, 0x77777777}));
  }
  // A lost answer isn't that. While the modem traces, the library waits no longer than this.
  ModeTrace& trace = MHA::Instance().GetHandle(0).link().mode_trace();
  ModeTraceParameters relay;
  relay.mode = ModeTraceParameters::kRelay;
  trace.ConfigureVelkModeTrace(relay, false, 1);
  VELK_SetAPITimoutValue(500, 500);
  tell(1);
  phone_.On(kUtility, FT_UTILCMD_CHECK_IF_FUNC_EXIST).Silent().Then().Set("status", 0);
  EXPECT_EQ(query(), VELK_SUCCESS);
  EXPECT_EQ(cnf.band_support, 3u);
  trace.Reset();
  EXPECT_EQ(VELK_3Grf_QueryTargetCapability(kLong, nullptr), VELK_INVALID_ARGUMENTS);

  phone_.ForgetRequests();
  phone_.On(kUtility, FT_UTILCMD_CHECK_IF_FUNC_EXIST).Silent();
  auto canceled = std::async(std::launch::async, query);
  phone_.WaitForRequest(kUtility, FT_UTILCMD_CHECK_IF_FUNC_EXIST);
  VELK_CancelAllBlockingCall();
  EXPECT_EQ(canceled.get(), VELK_CANCELED) << "no reason to guess";
}

TEST_F(WcdmaRadioTest, SaysWhyThereIsNoResult) {
  const URfTestCmdRSSI req{};
  URfTestResultRSSI cnf{};
  On(URF_TEST_CMD_RSSI).Peer(std::string(sizeof cnf - 1, '\1'));
  EXPECT_EQ(VELK_3Grf_Rssi(kLong, &req, &cnf), VELK_FAILED) << "shorter than its struct";
  EXPECT_EQ(VELK_3Grf_Rssi(kLong, nullptr, &cnf), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_3Grf_Rssi(kLong, &req, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_3Grf_Rssi_r(7, kLong, nullptr, &cnf), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_3Grf_TxAccess_r(7, kLong, nullptr, nullptr), VELK_INVALID_ARGUMENTS)
      << "the only one that looks at its request first";
  VELK_SetAPITimoutValue(10, 10);
  On(URF_TEST_CMD_GET_MAX_CAPID).Silent();
  std::uint32_t cap_id = 9;
  EXPECT_EQ(VELK_3Grf_GetMaxCapId(1, &cap_id), VELK_TIMEOUT);
  EXPECT_EQ(cap_id, 0u);
}

}  // namespace
