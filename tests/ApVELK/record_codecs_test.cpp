#include <gtest/gtest.h>

#include <cstring>

#include "CommonUtility/handle_trace.h"
#include "CommonUtility/msg_log.h"
#include "System/file.h"
#include "VelkHandle/handle_table.h"
#include "sp_velk/nvram.h"
#include "sp_velk/nvram_records.h"
#include "support/codec_sweep.h"
#include "support/nvram_database.h"
#include "support/recorded_trace.h"
#include "support/scratch_folder.h"
#include "support/turn.h"
#include "velk/nvram_database.h"
#include "velk/session.h"

namespace {

using enum Layout;

#define AP(name) BOTH_WAYS(SP_VELK_NVRAM_, name)
#define WCDMA(name) BOTH_WAYS(SP_VELK_NVRAM_3G_, name)
#define WIFI(name) BOTH_WAYS(SP_VELK_NVRAM_WiFi_, name)
#define BLUETOOTH(name) BOTH_WAYS(SP_VELK_NVRAM_BT_, name)

constexpr char kCombo[] = "ap_nvram_btradio_qx2710_struct";

class ApRecordCodecTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS); }
  void TearDown() override {
    SP_VELK_NVRAM_Init("", nullptr);
    VELK_NVRAM_Init("", nullptr);
    VELK_Deinit();
  }
  static void Load(const std::string& ap, const std::string& modem = kNvramDatabase) {
    uintptr_t database;
    ASSERT_EQ(SP_VELK_NVRAM_Init(ap.c_str(), &database), VELK_SUCCESS);
    ASSERT_EQ(VELK_NVRAM_Init(modem.c_str(), &database), VELK_SUCCESS);
  }
  static void Load(Layout ap) { Load(CalibrationDatabase(ap)); }
};

TEST_F(ApRecordCodecTest, CarriesEachMemberOfTheRadiosRecords) {
  Load(CalibrationDatabase(kLate), CalibrationDatabase(kLate));
  constexpr int kWhole = kRefusesShortCompose | kRefusesShortDecompose;
  SweepCodec(kLate, {"l1cal_agcPathLoss_T", kChecksLength}, AP(agcPathLoss));
  SweepCodec(kLate, RampRow(11), AP(rampTable), WithSharedLevel);
  SweepCodec(kLate, RampRow(63), AP(rampTable_Ex), WithSharedLevel);
  SweepCodec(kLate, RampRow(11), AP(rampTable_Ex2), WithSharedLevel);
  SweepCodec(kLate, {"l1cal_interRampData_T", kWhole}, AP(interRampData));
  SweepCodec(kLate, {"l1cal_EPSK_interRampData_T", kWhole}, AP(EPSK_interRampData));
  SweepCodec(kLate, {"l1cal_crystalAfcData_T", kWhole | kKeepsRefusedRecord}, AP(crystalAfcData));
  SweepCodec(kLate, {"sBBTXParameters", kChecksLength | kKeepsBuffer | kKeepsRecord},
             AP(BBTXParameters));

  Load(kLate);  // the others don't ask the modem's database
  SweepCodec(kLate, CoefficientRow("rx.skyip2"), AP(SKY74045_RFSpecialCoef));
  SweepCodec(kLate, CoefficientRow("rx.sky117ip2"), AP(SKY74117_RFSpecialCoef));
  SweepCodec(kLate, CoefficientRow("rx.qx2090ip2"), AP(QX2090B_RFSpecialCoef));
  SweepCodec(kLate, CoefficientRow("tx.b5ptx.data"), AP(BRIGHT5P_RFSpecialCoef));
  SweepCodec(kLate, CoefficientRow("tx.qx2100tx.data", kKeepsBuffer), AP(QX2100tx_PaVbias));
  SweepCodec(kLate, {"ul1cal_tempdacData_T"}, WCDMA(tempdacData));
  SweepCodec(kLate, {"ul1cal_pathlossData_T"}, WCDMA(pathlossData));
  SweepCodec(kLate, {"ul1cal_txdacData_T", 0, {{".*pa_dc2dc.*", ""}}}, WCDMA(txdacData));
}

TEST_F(ApRecordCodecTest, CarriesEachMemberOfItsOwnRecords) {
  Load(kLate);
  SweepCodec(kLate, {"FILE_CUSTOM_HDCP_KEY_STRUCT"}, AP(HDCP));
  SweepCodec(kLate, {"WIFI_CFG_PARAM_STRUCT"}, WIFI(MacAddress));
  SweepCodec(kLate, {"wndrv_cal_txpwr_2400M_struct"}, WIFI(TxPower2400M));
  SweepCodec(kLate, {"wndrv_cal_txpwr_5000M_struct"}, WIFI(TxPower5000M));
  SweepCodec(kLate, {"wndrv_cal_dac_dc_offset_struct"}, WIFI(DacDcOffset));
  SweepCodec(kLate, {"wndrv_cal_tx_ALC_2400M_struct"}, WIFI(ALC_2400M));
  SweepCodec(kLate, {"wndrv_cal_ALC_Slope_2400M_struct"}, WIFI(TxALC2400M));
  SweepCodec(kLate, {"nvram_ef_btradio_rfmd3500_struct"}, BLUETOOTH(RFMD3500Radio));
  SweepCodec(kLate, {"nvram_ef_btradio_qx2700_struct"}, BLUETOOTH(QX2700Radio));
}

TEST_F(ApRecordCodecTest, TellsTheBluetoothChipsApart) {
  const auto chip = [] {
    auto id = static_cast<BT_CHIP_ID_E>(-1);
    const VELK_RESULT result = SP_VELK_NVRAM_BT_QueryChipByStructSize(&id);
    EXPECT_EQ(result, id == -1 ? VELK_INTERNAL_DB_ERROR : VELK_SUCCESS);
    return static_cast<int>(id);
  };
  Load(kLate);
  EXPECT_EQ(chip(), 3);
  SweepCodec(kLate, {kCombo}, BLUETOOTH(QX2730Radio));
  Load(kEarly);
  EXPECT_EQ(chip(), 3);
  SweepCodec(kEarly, {kCombo, 0, {{"(Coex|Reserved).*", ""}}}, BLUETOOTH(QX2730Radio));
  Load(kQx2720);
  EXPECT_EQ(chip(), 0);
  SweepCodec(kQx2720, {kCombo}, BLUETOOTH(QX2720Radio));
  Load(kQx2740);
  EXPECT_EQ(chip(), -1);
  SweepCodec(kQx2740, {kCombo}, BLUETOOTH(QX2740Radio));
  SweepCodec(kQx2740, {kCombo}, BLUETOOTH(QX2720Radio));  // whose Codec is the shorter one
  EXPECT_EQ(SP_VELK_NVRAM_BT_QueryChipByStructSize(nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(ApRecordCodecTest, AsksTheRightOneOfTheTwoDatabases) {
  char buf[4096] = {};
  int length = 0;
  const IMEISV_struct_T imeisv{"35123456789012", 0, 0};
  const l1cal_crystalAfcData_T crystal{};
  Load(kLate);
  EXPECT_EQ(SP_VELK_NVRAM_crystalAfcData_Len(&length), VELK_SUCCESS);
  EXPECT_EQ(length, 33 * 12);
  EXPECT_EQ(SP_VELK_NVRAM_Compose_crystalAfcData(&crystal, buf, length), VELK_INTERNAL_DB_ERROR);
  EXPECT_EQ(SP_VELK_NVRAM_Compose_crystalAfcData_r(31, &crystal, buf, length),
            VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(SP_VELK_NVRAM_Compose_IMEISV_r(31, &imeisv, buf, 11), VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(SP_VELK_NVRAM_Compose_IMEISV_ex_r(31, &imeisv, buf, 11, true), VELK_SUCCESS);
  IMEISV_struct_T read;
  EXPECT_EQ(SP_VELK_NVRAM_Decompose_IMEISV(&read, buf, 11), VELK_SUCCESS);
  EXPECT_STREQ(read.imei, "351234567890124");

  Load(CalibrationDatabase(kEarly), CalibrationDatabase(kEarly));
  EXPECT_EQ(SP_VELK_NVRAM_Compose_crystalAfcData(&crystal, buf, length), VELK_INTERNAL_DB_ERROR)
      << "no inv_slope";
  Load(kNvramDatabase);
  EXPECT_EQ(SP_VELK_NVRAM_WiFi_MacAddress_Len(&length), VELK_FAILED);
}

TEST_F(ApRecordCodecTest, KeepsKeysOutOfTheMessageLog) {
  Load(kQx2740);
  RecordedTrace trace;
  const auto is_logged = [&]<class Record>(
                             VELK_RESULT (*compose)(int, const Record*, char*, int),
                             VELK_RESULT (*decompose)(int, Record*, const char*, int)) {
    Record record;
    std::memset(&record, 213, sizeof record);
    char buf[512];
    {
      CMsgLogSentry out(kMsgLogRequest, 0, LibraryTrace().logger(), __FILE__, "Test", __LINE__);
      CMsgLogSentry back(kMsgLogConfirm, 0, LibraryTrace().logger(), __FILE__, "Test", __LINE__);
      EXPECT_EQ(compose(0, &record, buf, sizeof buf), VELK_SUCCESS);
      EXPECT_EQ(decompose(0, &record, buf, sizeof buf), VELK_SUCCESS);
    }
    return trace.Take().find("]:213") != std::string::npos;
  };
  EXPECT_TRUE(is_logged(WIFI(MacAddress)));
  EXPECT_FALSE(is_logged(AP(HDCP)));
  EXPECT_FALSE(is_logged(BLUETOOTH(RFMD3500Radio)));
  EXPECT_FALSE(is_logged(BLUETOOTH(QX2700Radio)));
  EXPECT_FALSE(is_logged(BLUETOOTH(QX2740Radio)));

  // Nor is a byte that a tool picks itself.
  const char buf[288] = {0, '\xD5'};
  std::uint8_t byte = 0;
  {
    CMsgLogSentry back(kMsgLogConfirm, 0, LibraryTrace().logger(), __FILE__, "Test", __LINE__);
    EXPECT_EQ(SP_VELK_NVRAM_GetRecFieldValue("AP_CFG_HDCP_KEY_LID", "HdcpKeyArray[0]", buf,
                                             sizeof buf, &byte, 1),
              VELK_SUCCESS);
  }
  EXPECT_EQ(byte, 213);
  EXPECT_EQ(trace.Take().find("]:213"), std::string::npos);
}

TEST_F(ApRecordCodecTest, TracesNoKeysWhenTheUserAsksForAllNumbers) {
  // A handle looks for the setting when it is first taken, and no other test takes this one.
  int handle = 27;
  {
    const Turn turn(sys::ProgramFolder());
    const std::string setup = sys::ProgramFolder() + "MF_Setup.txt";
    ASSERT_TRUE(sys::ReplaceFile(setup, "[Debug Info]\nTurnOnDebugLog=yes\n"));
    ASSERT_EQ(MHA::Instance().OccupyHandleByIndex(handle, false), MHA::kDone);
    sys::RemoveFile(setup);
  }
  const ScratchFolder folder;
  ASSERT_EQ(VELK_DebugOn_With_Handle_FilePath(handle, (folder / "log").c_str()), VELK_SUCCESS);
  uintptr_t database;
  ASSERT_EQ(SP_VELK_NVRAM_Init_r(handle, CalibrationDatabase(kLate).c_str(), &database),
            VELK_SUCCESS);
  const auto is_traced = [&](const char* lid, const char* field) {
    char buf[512] = {};
    std::uint8_t byte = 0;
    EXPECT_EQ(SP_VELK_NVRAM_SetRecFieldValue_r(handle, lid, field, buf, sizeof buf, &byte, 1),
              VELK_SUCCESS);
    EXPECT_EQ(SP_VELK_NVRAM_GetRecFieldValue_r(handle, lid, field, buf, sizeof buf, &byte, 1),
              VELK_SUCCESS);
    return sys::ReadWholeFile(folder / "log")->find(field + std::string("=")) != std::string::npos;
  };
  EXPECT_FALSE(is_traced("AP_CFG_HDCP_KEY_LID", "HdcpKeyArray[0]"));
  EXPECT_TRUE(is_traced("NVRAM_EF_UL1_TXDAC_BAND3_LID", "txdacData.tx_hysteresis[0].end"));
  VELK_DebugOff_With_Handle(handle);
  VELK_Deinit_r(&handle);
}

}  // namespace
