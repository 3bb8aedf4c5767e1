#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

#include "ModemVELK/NVRAM/unexported.h"
#include "support/codec_sweep.h"
#include "support/nvram_database.h"
#include "support/recorded_trace.h"
#include "velk/nvram_database.h"
#include "velk/nvram_records.h"
#include "velk/session.h"

namespace {

using enum Layout;

#define MODEM(name) BOTH_WAYS(VELK_NVRAM_, name)
#define WCDMA(name) BOTH_WAYS(VELK_NVRAM_3G_, name)

class RecordCodecTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS); }
  void TearDown() override {
    VELK_NVRAM_Init("", nullptr);
    VELK_Deinit();
  }
  static void Load(const std::string& file) {
    uintptr_t database;
    ASSERT_EQ(VELK_NVRAM_Init(file.c_str(), &database), VELK_SUCCESS);
  }
  static void Load(Layout layout) { Load(CalibrationDatabase(layout)); }
};

CodecRow Weights(const std::string& receiver) {
  return {"l1cal_rfspecialcoef_T",
          kKeepsBuffer | kKeepsRecord,
          {{"(w_..)(.*)", "RFSpecialCoef.rx." + receiver + ".w_data$2.$1"}}};
}

template <int kLevels>
void WithLastLevels(RF_EPSK_8PA_SPECIAL_Coef_T& table) {
  table.GSM850_8pa_vbias[kLevels - 1].pcl_index = 19;
  table.GSM900_8pa_vbias[kLevels - 1].pcl_index = -1;
  table.DCS1800_8pa_vbias[kLevels - 1].pcl_index = 15;
  table.PCS1900_8pa_vbias[kLevels - 1].pcl_index = 15;
}

TEST_F(RecordCodecTest, CarriesEachMemberOfTheGsmRecords) {
  Load(kLate);
  constexpr int kWhole = kRefusesShortCompose | kRefusesShortDecompose;
  constexpr int kKeepsBoth = kKeepsBuffer | kKeepsRecord;
  SweepCodec(kLate, {"l1cal_agcPathLoss_T", kChecksLength}, MODEM(agcPathLoss));
  SweepCodec(kLate, {"l1cal_lnaPathLoss_T", kChecksLength}, MODEM(lnaPathLoss));
  SweepCodec(kLate, RampRow(11), MODEM(rampTable), WithSharedLevel);
  SweepCodec(kLate, RampRow(63), MODEM(rampTable_Ex), WithSharedLevel);
  SweepCodec(kLate, RampRow(11), MODEM(rampTable_Ex2), WithSharedLevel);
  SweepCodec(kLate, {"l1cal_interRampData_T", kWhole}, MODEM(interRampData));
  SweepCodec(kLate, {"l1cal_EPSK_interRampData_T", kWhole}, MODEM(EPSK_interRampData));
  SweepCodec(kLate, {"l1cal_crystalAfcData_T", kWhole | kKeepsRefusedRecord},
             MODEM(crystalAfcData));
  SweepCodec(kLate, {"sBBTXParameters", kChecksLength | kKeepsBoth}, MODEM(BBTXParameters));
  SweepCodec(kLate, {"sBBTXParameters", kChecksLength | kKeepsBoth}, MODEM(BBTXParametersWideTemp));
  SweepCodec(kLate, {"l1cal_tx_power_rollback_T", kChecksLength | kKeepsRecord},
             MODEM(TX_Rollback));
  SweepCodec(kLate, {"l1cal_txpc_T", kChecksLength | kKeepsRecord}, MODEM(ClosedLoopTXPC));
  SweepCodec(kLate, {"l1cal_temperatureADC_T"}, MODEM(temperatureADC));
  SweepCodec(kLate, {"l1cal_gainrf_T", kKeepsBoth, {{".*\\[6[23]\\]", ""}}}, MODEM(gainRf),
             [](auto& gains) { gains.gain_rf_count = 62; });

  SweepCodec(kLate, CoefficientRow("rx.skyip2"), MODEM(SKY74045_RFSpecialCoef));
  SweepCodec(kLate, CoefficientRow("rx.sky117ip2"), MODEM(SKY74117_RFSpecialCoef));
  SweepCodec(kLate, CoefficientRow("rx.qx2090ip2"), MODEM(QX2090B_RFSpecialCoef));
  SweepCodec(kLate, CoefficientRow("tx.b5ptx.data"), MODEM(BRIGHT5P_RFSpecialCoef));
  SweepCodec(kLate, CoefficientRow("tx.qx2100tx.data", kKeepsBuffer), MODEM(QX2100tx_PaVbias));
  SweepCodec(kLate, CoefficientRow("tx.ad6546tx", kKeepsBuffer), MODEM(ad6546tx));
  SweepCodec(kLate, Weights("qx2500_51rf"), MODEM(AvgW_RFSpecialCoef));
  CodecRow levels = CoefficientRow("tx.qx2560tx.data", kKeepsBoth);
  levels.paths.emplace_back("_8pa", "_pa");
  SweepCodec(kLate, levels, VELK_NVRAM_Compose_EPSKtxPaOctLevData_r,
             VELK_NVRAM_DeCompose_EPSKtxPaOctLevData_r, WithLastLevels<16>);
}

TEST_F(RecordCodecTest, CarriesEachMemberOfTheOtherRecords) {
  Load(kLate);
  constexpr int kTd = kChecksLength | kKeepsRecord;
  SweepCodec(kLate, {"ast_tl1cal_tempdacData_T", kTd}, MODEM(TD_A_TempADC));
  SweepCodec(kLate, {"ast_tl1cal_afcData_T", kTd}, MODEM(TD_A_AFCData));
  SweepCodec(kLate, {"ast_tl1cal_pathlossData_T", kTd}, MODEM(TD_A_PathLossData));
  SweepCodec(kLate, {"ast_tl1cal_txdacData_T", kTd}, MODEM(TD_A_TxDacData));
  SweepCodec(kLate, {"ast_tl1cal_txPdData_T", kTd}, MODEM(TD_A_TxPdData));

  const CodecRow tx_dac{"ul1cal_txdacData_T", 0, {{"dc2dc_dac", "dc2dc_level"}}};
  SweepCodec(kLate, {"ul1cal_tempdacData_T"}, WCDMA(tempdacData));
  SweepCodec(kLate, {"ul1cal_pathlossData_T"}, WCDMA(pathlossData));
  SweepCodec(kLate, {"ul1cal_pathlossRxdData_T"}, WCDMA(pathlossRxdData));
  SweepCodec(kLate, tx_dac, WCDMA(txdacData));
  SweepCodec(kLate, tx_dac, WCDMA(txdacData_B));
  SweepCodec(kLate, {"ul1cal_txPaOctLevData_T"}, WCDMA(txPaOctLevData));
  SweepCodec(kLate, {"ul1cal_txPaDriftCompData_T"}, WCDMA(txPaDriftCompData));
  SweepCodec(kLate, {"ul1cal_txPrachTmCompData_T", 0, {{".*\\[1\\]$", ""}}},
             WCDMA(txPRACHTempCompData));

  const auto with_fast_sim = [](port_setting_struct& ports) { ports.High_Speed_SIM_Enabled = 1; };
  SweepCodec(kLate, {"port_setting_struct", kChecksLength}, MODEM(PortSetting_ex), with_fast_sim);
  SweepCodec(kLate, {"port_setting_struct", kChecksLength, {{".*_dsp", ""}}}, MODEM(PortSetting),
             with_fast_sim);
}

TEST_F(RecordCodecTest, RecognisesOlderLayouts) {
  Load(kEarly);
  CodecRow ramps = RampRow(11);
  ramps.paths.emplace_back(".*battery.*", "");
  SweepCodec(kEarly, ramps, MODEM(rampTable), WithSharedLevel);
  SweepCodec(kEarly,
             {"l1cal_crystalAfcData_T",
              kRefusesShortCompose | kRefusesShortDecompose | kKeepsRefusedRecord,
              {{".*inv_slope", ""}}},
             MODEM(crystalAfcData));
  SweepCodec(kEarly, Weights("qx2490_51rf"), MODEM(AvgW_RFSpecialCoef));
  CodecRow levels = CoefficientRow("tx.qx2560tx.data", kKeepsBuffer | kKeepsRecord);
  levels.paths.insert(levels.paths.end(), {{"_8pa", "_pa"}, {".*\\[([89]|1.)\\].*", ""}});
  SweepCodec(kEarly, levels, VELK_NVRAM_Compose_EPSKtxPaOctLevData_r,
             VELK_NVRAM_DeCompose_EPSKtxPaOctLevData_r, WithLastLevels<8>);
  SweepCodec(kEarly, {"ast_tl1cal_txdacData_T", kChecksLength | kKeepsRecord, {{"maxPa.*", ""}}},
             MODEM(TD_A_TxDacData));
  SweepCodec(kEarly, {"ul1cal_txdacData_T", 0, {{".*(pa_dc2dc|vga_dac\\[\\d\\d).*", ""}}},
             WCDMA(txdacData_B));

  RecordedTrace trace;
  char buf[4096];
  const ul1cal_txdacData_T ninety_values{};
  EXPECT_EQ(VELK_NVRAM_3G_Compose_txdacData(&ninety_values, buf, sizeof buf),
            VELK_INTERNAL_DB_ERROR);
  const l1cal_rampTable_T_Ex2 with_bias{};
  EXPECT_EQ(VELK_NVRAM_Compose_rampTable_Ex2(&with_bias, buf, sizeof buf), VELK_INTERNAL_DB_ERROR);
  EXPECT_NE(trace.Take().find("vbias: no such member"), std::string::npos);
}

TEST_F(RecordCodecTest, SaysWhatIsMissingOrWrong) {
  char buf[4096] = {1};
  int length = -1;
  l1cal_gainrf_T gains{.gain_rf_count = 65, .gain_rf = {}};
  RF_EPSK_8PA_SPECIAL_Coef_T levels{};
  constexpr int kWithoutDatabase = 31;
  EXPECT_EQ(VELK_NVRAM_rampTable_Len_r(32, &length), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_NVRAM_rampTable_Len_r(kWithoutDatabase, nullptr), VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(VELK_NVRAM_Compose_gainRf_r(kWithoutDatabase, nullptr, buf, 1),
            VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(VELK_NVRAM_DeCompose_EPSKtxPaOctLevData_r(kWithoutDatabase, &levels, buf, 1),
            VELK_INTERNAL_DB_ERROR);

  Load(kNvramDatabase);
  EXPECT_EQ(VELK_NVRAM_TX_Rollback_Len(&length), VELK_INTERNAL_DB_ERROR);
  const ul1cal_txPaOctLevData_T no_band{};
  EXPECT_EQ(VELK_NVRAM_3G_Compose_txPaOctLevData(&no_band, buf, sizeof buf), VELK_FAILED);
  EXPECT_EQ(buf[0], 1);

  Load(kLate);
  EXPECT_EQ(VELK_NVRAM_TX_Rollback_Len(&length), VELK_SUCCESS);
  EXPECT_EQ(length, 25);
  EXPECT_EQ(VELK_NVRAM_Compose_gainRf(&gains, buf, sizeof buf), VELK_INVALID_ARGUMENTS);
  WithLastLevels<16>(levels);
  levels.DCS1800_8pa_vbias[15].pcl_index = 19;
  EXPECT_EQ(VELK_NVRAM_Compose_EPSKtxPaOctLevData(&levels, buf, sizeof buf),
            VELK_NVRAM_VALUE_ILLEGAL);
  sTEMPERATURE_ADC_L1CAL narrow;
  std::memset(buf, 1, sizeof buf);
  EXPECT_EQ(VELK_NVRAM_Decompose_temperatureADC(&narrow, buf, sizeof buf), VELK_INTERNAL_DB_ERROR);

  port_setting_struct ports{};
  buf[32] = 2;
  ASSERT_EQ(VELK_NVRAM_Decompose_PortSetting(&ports, buf, 36), VELK_SUCCESS);
  EXPECT_EQ(ports.High_Speed_SIM_Enabled, 1);
  ports.High_Speed_SIM_Enabled = 2;
  ASSERT_EQ(VELK_NVRAM_Compose_PortSetting(&ports, buf, 36), VELK_SUCCESS);
  EXPECT_EQ(buf[32], 0);
}

TEST_F(RecordCodecTest, KeepsTheAfcOffsetInPlaceOfTheLastLevel) {
  Load(kEarly);
  l1cal_rampTable_T table{};
  table.arfcn_weight[11].mid_level = 7;
  table.tx_afc_offset = -3;
  int length;
  ASSERT_EQ(VELK_NVRAM_rampTable_Len(&length), VELK_SUCCESS);
  std::string raw(length, '\0');
  ASSERT_EQ(VELK_NVRAM_Compose_rampTable(&table, raw.data(), length), VELK_SUCCESS);
  ASSERT_EQ(VELK_NVRAM_Decompose_rampTable(&table, raw.data(), length), VELK_SUCCESS);
  EXPECT_EQ(table.tx_afc_offset, -3);
  EXPECT_EQ(table.arfcn_weight[11].mid_level, 0xFFFD);

  table.ramp[2].point[0][7] = 9;  // row 3, column 1 of 16 by 2
  ASSERT_EQ(VELK_NVRAM_Compose_rampTable_for_VB(&table, raw.data(), length), VELK_SUCCESS);
  l1cal_rampTable_T read;
  ASSERT_EQ(VELK_NVRAM_Decompose_rampTable(&read, raw.data(), length), VELK_SUCCESS);
  EXPECT_EQ(read.ramp[2].point[1][3], 9);
  ASSERT_EQ(VELK_NVRAM_Decompose_rampTable_for_VB(&read, raw.data(), length), VELK_SUCCESS);
  EXPECT_EQ(Numbers(read), Numbers(table));
  EXPECT_EQ(VELK_NVRAM_Compose_agcPathLoss_for_VB_r(0, nullptr, raw.data(), length), VELK_FAILED);
}

TEST_F(RecordCodecTest, ReadsARampTableWithoutItsBatteryCompensation) {
  Load(kLate);
  l1cal_rampTable_T table{};
  table.lowest_power = 5;
  table.battery_compensate[0][0] = 1;
  unsigned size, end;
  ASSERT_EQ(VELK_NVRAM_QueryField("l1cal_rampTable_T", "rampData.battery_compensate", &size, &end),
            VELK_SUCCESS);
  std::string raw(end + 100, '\0');
  ASSERT_EQ(VELK_NVRAM_Compose_rampTable(&table, raw.data(), std::ssize(raw)), VELK_SUCCESS);
  EXPECT_EQ(VELK_NVRAM_Decompose_rampTable(&table, raw.data(), end), VELK_SUCCESS);
  EXPECT_EQ(table.lowest_power + table.battery_compensate[0][0], 5);
  EXPECT_EQ(VELK_NVRAM_Decompose_rampTable(&table, raw.data(), end - 1), VELK_INTERNAL_DB_ERROR);

  Load(Layout::kQx2740);  // where it is narrower
  for (const auto& [value, result] :
       {std::pair{255, VELK_SUCCESS}, {256, VELK_INTERNAL_DB_ERROR}}) {
    table.battery_compensate[0][0] = value;
    EXPECT_EQ(VELK_NVRAM_Compose_rampTable(&table, raw.data(), std::ssize(raw)), result);
  }
}

TEST_F(RecordCodecTest, PacksAnImeiWithItsCheckDigit) {
  Load(kLate);
  const struct {
    std::string_view imei;
    bool check;
    VELK_RESULT result;
    std::string_view packed = {};
  } kCases[] = {
      {"49015420323751", true, VELK_SUCCESS, "\x94\x10\x45\x02\x23\x73\x15\xF8"},
      {"351234567890124", true, VELK_SUCCESS, "\x53\x21\x43\x65\x87\x09\x21\xF4"},
      {"A9015420323751", false, VELK_SUCCESS, "\x91\x10\x45\x02\x23\x73\x15\xF0"},
      {"490154203237517", true, VELK_IMEI_CHECK_DIGIT_ERROR},
      {"00000000000000A", true, VELK_IMEI_CHECK_DIGIT_ERROR},
      {"A9015420323751", true, VELK_INVALID_ARGUMENTS},
      {"4901542032375", false, VELK_INVALID_ARGUMENTS},
      {"4901542032375180", false, VELK_INVALID_ARGUMENTS},
  };
  for (const auto& c : kCases) {
    IMEISV_struct_T imeisv{.imei = {}, .svn = 'S', .pad = 'P'};
    c.imei.copy(imeisv.imei, sizeof imeisv.imei);
    std::string raw(11, '.');
    EXPECT_EQ(VELK_NVRAM_Compose_IMEISV_ex(&imeisv, raw.data(), 11, c.check), c.result) << c.imei;
    EXPECT_EQ(raw, c.packed.empty() ? "..........." : "P." + std::string(c.packed) + "S") << c.imei;
  }
  unsigned short digit;
  EXPECT_EQ(VELK_NVRAM_Calculate_IMEI_CD_r(31, "351234567890129", &digit), VELK_SUCCESS);
  EXPECT_EQ(digit, 4);
}

TEST_F(RecordCodecTest, UnpacksAnImeiUpToItsFiller) {
  Load(kLate);
  const struct {
    const char *raw, *imei;
    VELK_RESULT result;
  } kCases[] = {{"P.\x53\x21\x43\x65\x87\x09\x21\x04S", "351234567890124", VELK_SUCCESS},
                {"P.\xF3.......S", "3", VELK_SUCCESS},
                {"P.\x53\x21\x3A.....S", "3512", VELK_FAILED}};
  for (const auto& c : kCases) {
    IMEISV_struct_T imeisv{"old", 'o', 'o'};
    EXPECT_EQ(VELK_NVRAM_Decompose_IMEISV(&imeisv, c.raw, 11), c.result);
    EXPECT_STREQ(imeisv.imei, c.imei);
    EXPECT_EQ(imeisv.svn, c.result == VELK_SUCCESS ? 'S' : 'o');
  }
}

}  // namespace
