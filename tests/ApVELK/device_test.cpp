// The battery, the sensors and the other parts of a phone, and its utility commands.
#include <future>

#include "ApVELK/Device/unexported.h"
#include "ApVELK/Power/unexported.h"
#include "ApVELK/Utility/unexported.h"
#include "messages/ap/codes/camera.h"
#include "messages/ap/codes/sensors.h"
#include "messages/ap/codes/system.h"
#include "messages/modem/codes/utility.h"
#include "sp_velk/device.h"
#include "sp_velk/power.h"
#include "sp_velk/sensors.h"
#include "support/connected_smartphone.h"
#include "support/sweep.h"

namespace {

constexpr std::uint16_t kUtility = 14, kCamera = 53, kBattery = 80, kSdCard = 86, kGpio = 90,
                        kChipId = 123, kAdc = 141, kGamma = 165;
constexpr std::uint32_t kStartSubPreview = 259, kStopSubPreview = 260, kPhotoFlash = 261;

using ApDeviceTest = ConnectedSmartphone;
using ApDeviceThreads = ConnectedSmartphone;

TEST_F(ApDeviceTest, ReadsTheAdc) {
  const auto expect_reading = [&]<class Number>(std::uint32_t code,
                                                VELK_RESULT (*read)(int, unsigned, Number*)) {
    SCOPED_TRACE(code);
    On(kAdc, code).Set("cnf.dummy", 1000 + code).Then().Set("status", 1);
    Number value = 7;
    EXPECT_EQ(read(0, kLong, &value), VELK_SUCCESS);
    EXPECT_EQ(value, 1000 + code);
    EXPECT_EQ(read(0, kLong, &value), VELK_FAILED);
    EXPECT_EQ(value, 0);
    EXPECT_EQ(read(0, kLong, nullptr), VELK_INVALID_ARGUMENTS);
  };
  expect_reading(0, SP_VELK_ADC_GetChannelNum_r);
  expect_reading(1, SP_VELK_ADC_QueryEfuseCalExist_r);
  expect_reading(2, SP_VELK_ADC_GetBatVol_r);
  expect_reading(3, SP_VELK_ADC_GetBatCapacity_r);
  expect_reading(4, SP_VELK_ADC_GetCarTuneVal_r);
  expect_reading(6, SP_VELK_ADC_GetCurrent_r);
  expect_reading(7, SP_VELK_ADC_GetCurrent_CIC1_r);
  expect_reading(8, SP_VELK_ADC_GetCurrent_CIC2_r);
  EXPECT_EQ(SP_VELK_ADC_SetCarTuneVal(kLong, -5), VELK_SUCCESS);
  EXPECT_EQ(Sent(kAdc, ap::ADC_OP_SET_CAR_TUNE_VALUE).Get("req.dummy"), 0xFFFFFFFB);
}

TEST_F(ApDeviceThreads, CallsBackWithASumOfMeasurements) {
  phone_.With([](simulator::Phone& phone) { phone.adc[3] = 500; });
  const ADCMeaData_Req req{3, 4};
  std::promise<std::uint32_t> sum;
  const auto tell = [](const ADCMeaData_Cnf* cnf, int16_t, void* user) {
    static_cast<std::promise<std::uint32_t>*>(user)->set_value(cnf->value);
  };
  EXPECT_EQ(SP_VELK_BB_ADCGetMeaSumData(nullptr, tell, nullptr, &sum), VELK_INVALID_ARGUMENTS);
  auto told = sum.get_future();
  ASSERT_EQ(SP_VELK_BB_ADCGetMeaSumData(&req, tell, nullptr, &sum), VELK_SUCCESS);
  EXPECT_EQ(told.get(), 2000);
  SP_VELK_DisconnectInVelkMode();  // the callback has returned then
}

TEST_F(ApDeviceTest, AsksTheFuelGauge) {
  const Sweep sweep(phone_, 80, kToAp);
  const WM_BAT_FW_READ_REQ nothing{};
  sweep(
      {"SP_VELK_Battery_Read_FW_INFO", 0, kNoSupportRow},
      [&](auto cnf) { return SP_VELK_Battery_Read_FW_INFO(kLong, &nothing, cnf); },
      Get<WM_BAT_FW_READ_CNF>("result.m_rWmFwReadResult"));
  sweep(
      {"SP_VELK_Battery_Write_SOC", 2, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_Battery_Write_SOC(kLong, req, cnf); },
      Put<WM_BAT_SOC_WRITE_REQ>("cmd.m_rWmSocWriteReq"),
      Get<WM_BAT_SOC_WRITE_CNF>("result.m_rWmSocWriteResult"));
  sweep({"SP_VELK_Battery_Enable_IT", 3, kNoSupportRow},
        []() { return SP_VELK_Battery_Enable_IT(kLong); });

  const auto read = [](int type, VELK_RESULT result) {
    const WM_BAT_SOC_READ_REQ req{type};
    WM_BAT_SOC_READ_CNF cnf{99, 99, 99};
    EXPECT_EQ(SP_VELK_Battery_Read_SOC(kLong, &req, &cnf), result);
    return std::vector{+cnf.BQ27500_SOC_Threshold, +cnf.BQ27500_SOC_ClearThreshold, cnf.Drv_Status};
  };
  EXPECT_EQ(read(0, VELK_SUCCESS), (std::vector{15, 99, 1}));
  EXPECT_EQ(read(1, VELK_SUCCESS), (std::vector{99, 20, 1}));
  EXPECT_EQ(read(2, VELK_SUCCESS), (std::vector{99, 99, 1}));
  On(kBattery, ap::WM_BAT_READ_SOC)
      .Set("status", 1)
      .Then()
      .Set("result.m_rWmSocReadResult.Drv_Status", 0);
  EXPECT_EQ(read(0, VELK_FAILED), (std::vector{99, 99, 0}));
  EXPECT_EQ(read(0, VELK_FAILED), (std::vector{99, 99, 0}));
}

TEST_F(ApDeviceTest, CarriesTheUtilityCommands) {
  const Sweep sweep(phone_, 14, kToAp);
  UTILITY_CNF unused{77};
  sweep(
      {"SP_VELK_SetLEDLightLevel", 9, kNoSupportRow},
      [](auto req) { return SP_VELK_SetLEDLightLevel(kLong, req); },
      Put<WM_KEYPAD_BK_REQ>("cmd.m_KeypadBKReq"));
  sweep(
      {"SP_VELK_SetLEDLightLevelforQX2610", 9, kNoSupportRow},
      [](auto req) { return SP_VELK_SetLEDLightLevelforQX2610(kLong, req); },
      Put<WM_NLED_REQ>("cmd.m_NLEDReq"));
  sweep(
      {"SP_VELK_SetVibratorOnOff", 10, kNoSupportRow},
      [](auto req) { return SP_VELK_SetVibratorOnOff(kLong, req); },
      Put<WM_NLED_REQ>("cmd.m_NLEDReq"));
  sweep(
      {"SP_VELK_SetSignalIndicatorOnOff", 17, kNoSupportRow},
      [](auto req) { return SP_VELK_SetSignalIndicatorOnOff(kLong, req); },
      Put<WM_NLED_REQ>("cmd.m_NLEDReq"));
  sweep(
      {"SP_VELK_SetMainSubLCDLightLevel", 16, kNoSupportRow},
      [](auto req) { return SP_VELK_SetMainSubLCDLightLevel(kLong, req); },
      Put<WM_LCD_LEVEL_REQ>("cmd.m_LCDReq"));
  sweep(
      {"SP_VELK_QueryLocalTime", 11, kNoSupportRow},
      [](auto cnf) { return SP_VELK_QueryLocalTime(kLong, cnf); },
      Get<WM_LOCAL_TIME_CNF>("result.m_WatchDogCnf"));
  sweep(
      {"SP_VELK_SetLogLevel", 22, kNoSupportRow},
      [&](auto req) { return SP_VELK_SetLogLevel(kLong, req, &unused); },
      Put<SetLogLevel_REQ>("cmd.m_SetlogLevelReq"));
  sweep(
      {"SP_VELK_Switch_WiFiUSB", 26, kNoSupportRow},
      [&](auto req) { return SP_VELK_Switch_WiFiUSB(kLong, req, &unused); },
      Put<UTILITY_FLAG_REQ>("cmd.m_SwitchWiFiUSBReq"));
  sweep(
      {"SP_VELK_Set_ATMFlag", 27},
      [&](auto req) { return SP_VELK_Set_ATMFlag(kLong, req, &unused); },
      Put<UTILITY_FLAG_REQ>("cmd.m_SetATMFlagReq"));
  sweep(
      {"SP_VELK_Set_ProductInfo", 28},
      [&](auto req) { return SP_VELK_Set_ProductInfo(kLong, req, &unused); },
      Put<SetProductInfo_REQ>("cmd.m_SetProductInfo"));
  const SaveMobileLog_REQ save{};
  sweep({"SP_VELK_SaveMobileLog", 20},
        [&]() { return SP_VELK_SaveMobileLog(kLong, &save, &unused); });
  sweep({"SP_VELK_SDIOAutoCalibration", 23}, []() { return SP_VELK_SDIOAutoCalibration(kLong); });
  sweep({"SP_VELK_SDIOCheckCalibration", 25}, []() { return SP_VELK_SDIOCheckCalibration(kLong); });
  sweep({"SP_VELK_GetExternalSDCardPath", 21, kNoSupportRow},
        [&]() { return SP_VELK_GetExternalSDCardPath(kLong, &unused); });
  sweep({"SP_VELK_BT_QueryModuleID", 2, kNoSupportRow},
        [&]() { return SP_VELK_BT_QueryModuleID(kLong, &unused); });
  sweep({"SP_VELK_BTPowerOn", 8, kNoSupportRow}, []() { return SP_VELK_BTPowerOn(kLong); });
  sweep({"SP_VELK_QueryIfTargetSupportWifiALC", 12, kNoSupportRow},
        []() { return SP_VELK_QueryIfTargetSupportWifiALC(kLong); });
  sweep({"SP_VELK_LcdColorTest", 19, kNoSupportRow},
        []() { return SP_VELK_LcdColorTest(kLong, nullptr, nullptr); });
  EXPECT_EQ(unused.result, 77);
  uint32_t ready = 0;
  sweep({"SP_VELK_Query_WCNDriver_Ready", 24},
        [&]() { return SP_VELK_Query_WCNDriver_Ready(kLong, &ready); });
  EXPECT_EQ(ready, 1);
  sweep({"SP_VELK_Print_CusLog", 29},
        [&]() { return SP_VELK_Print_CusLog(kLong, std::string(255, 'x').c_str(), &unused); });
  EXPECT_EQ(Sent(kUtility, ap::kPrintCustomLog).local.substr(8), std::string(255, 'x') + '\0');
  EXPECT_EQ(SP_VELK_Print_CusLog(kLong, std::string(256, 'x').c_str(), &unused),
            VELK_INVALID_ARGUMENTS);
}

TEST_F(ApDeviceTest, StampsTheCleanBootFlagWithTheTime) {
  SetCleanBootFlag_REQ req{5, "what stood here before is longer than a time"};
  SetCleanBootFlag_CNF cnf;
  EXPECT_EQ(SP_VELK_SetCleanBootFlag(kLong, nullptr, &cnf), VELK_INVALID_ARGUMENTS);
  ASSERT_EQ(SP_VELK_SetCleanBootFlag(kLong, &req, &cnf), VELK_SUCCESS);
  std::string time = req.BackupTime;
  EXPECT_EQ(Sent(kUtility, ap::kSetCleanBootFlag).local.substr(12, 64),
            time + std::string(41, '\0'));
  std::ranges::replace_if(
      time, [](char c) { return c >= '0' && c <= '9'; }, 'n');
  EXPECT_EQ(time, "nnnn-nn-nn nn:nn:nn.nnn");
}

TEST_F(ApDeviceTest, FailsWhenADriverSaysZero) {
  On(kUtility).Local(8, std::string(20, '\0'));
  const WM_NLED_REQ led{};
  const WM_KEYPAD_BK_REQ keypad{};
  const WM_LCD_LEVEL_REQ level{};
  const SaveMobileLog_REQ save{};
  const UTILITY_FLAG_REQ flag{};
  SetCleanBootFlag_REQ boot{};
  SetCleanBootFlag_CNF boot_cnf;
  UTILITY_CNF cnf;
  WM_LOCAL_TIME_CNF time{9, 9, 9, 9, 9, 9, 9, 9};
  for (const VELK_RESULT result :
       {SP_VELK_SetVibratorOnOff(kLong, &led), SP_VELK_SetLEDLightLevel(kLong, &keypad),
        SP_VELK_SetMainSubLCDLightLevel(kLong, &level), SP_VELK_SaveMobileLog(kLong, &save, &cnf),
        SP_VELK_Switch_WiFiUSB(kLong, &flag, &cnf),
        SP_VELK_SetCleanBootFlag(kLong, &boot, &boot_cnf), SP_VELK_QueryLocalTime(kLong, &time)}) {
    EXPECT_EQ(result, VELK_FAILED);
  }
  EXPECT_EQ(time.rtc_sec, 9);
  EXPECT_EQ(time.status, 0);
  uint32_t ready = 9;
  EXPECT_EQ(SP_VELK_Query_WCNDriver_Ready(kLong, &ready), VELK_SUCCESS) << "that is its answer";
  EXPECT_EQ(ready, 0);
}

TEST_F(ApDeviceTest, TimesTheAnswers) {
  On(kUtility, FT_UTILCMD_BT_POWER_ON).After(std::chrono::milliseconds(30));
  uint32_t ms = 9;
  uint16_t count = 9;
  ASSERT_EQ(SP_VELK_StartTimer(), VELK_SUCCESS);
  for (int i = 0; i < 2; ++i) SP_VELK_BTPowerOn(kLong);
  ASSERT_EQ(SP_VELK_StopTimer(), VELK_SUCCESS);
  SP_VELK_BTPowerOn(kLong);
  ASSERT_EQ(SP_VELK_GetProcessTime(&ms, &count), VELK_SUCCESS);
  EXPECT_GE(ms, 60);
  EXPECT_EQ(count, 2);
  EXPECT_EQ(SP_VELK_GetProcessTime(nullptr, &count), VELK_INVALID_ARGUMENTS);
}

TEST_F(ApDeviceTest, CarriesTheAccelerationSensor) {
  const Sweep sweep(phone_, 114, kToAp);
  int unused;
  sweep(
      {"SP_VELK_GS_Perform_Calibration", 0, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_GS_Perform_Calibration(kLong, req, cnf); },
      Put<SENSOR_CALI_REQ>("cmd.cali"), Get<SENSOR_AXES>("ack.cali"));
  sweep(
      {"SP_VELK_GS_Read_Raw", 1, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_GS_Read_Raw(kLong, req, cnf); },
      Put<SENSOR_READ_RAW_REQ>("cmd.readraw"), Get<SENSOR_AXES>("ack.readraw"));
  sweep(
      {"SP_VELK_GS_Write_NVRAM", 2, kNoSupportRow},
      [&](auto req) { return SP_VELK_GS_Write_NVRAM(kLong, req, &unused); },
      Put<SENSOR_AXES>("cmd.writenv"));
}

TEST_F(ApDeviceTest, CarriesTheGyroscope) {
  const Sweep sweep(phone_, 131, kToAp);
  int unused;
  sweep(
      {"SP_VELK_GYRO_Perform_Calibration", 0, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_GYRO_Perform_Calibration(kLong, req, cnf); },
      Put<SENSOR_CALI_REQ>("cmd.cali"), Get<SENSOR_AXES>("ack.cali"));
  sweep(
      {"SP_VELK_GYRO_Read_Raw", 1, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_GYRO_Read_Raw(kLong, req, cnf); },
      Put<SENSOR_READ_RAW_REQ>("cmd.readraw"), Get<SENSOR_AXES>("ack.readraw"));
  sweep(
      {"SP_VELK_GYRO_Write_NVRAM", 2, kNoSupportRow},
      [&](auto req) { return SP_VELK_GYRO_Write_NVRAM(kLong, req, &unused); },
      Put<SENSOR_AXES>("cmd.writenv"));
}

TEST_F(ApDeviceTest, RunsThePhonesOwnTests) {
  for (const auto& [id, test] :
       {std::pair{125, &SP_VELK_MSensorTest}, {127, SP_VELK_CTPTest}, {129, SP_VELK_ALSPSTest}}) {
    EXPECT_EQ(test(kLong), VELK_SUCCESS) << id;
    On(id).Set("status", 2);
    EXPECT_EQ(test(kLong), VELK_FAILED) << id;
  }
}

TEST_F(ApDeviceTest, TellsOfCardAndPinAlsoAfterARefusal) {
  Sweep(phone_, 86, kToAp)(
      {"SP_VELK_SDCARD_Query", 0, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_SDCARD_Query(kLong, req, cnf); },
      Put<FT_SDCARD_REQ>(), Get<FT_SDCARD_CNF>().Without("m_status"));
  const FT_SDCARD_REQ card{};
  FT_SDCARD_CNF card_cnf{};
  On(kSdCard, 0).Set("status", 4);
  EXPECT_EQ(SP_VELK_SDCARD_Query(kLong, &card, &card_cnf), VELK_FAILED);
  EXPECT_EQ(card_cnf.m_status, 4);
  EXPECT_EQ(SP_VELK_SDCARD_Query_r(99, kLong, nullptr, &card_cnf), VELK_INVALID_ARGUMENTS);

  const GPIO_REQ pin{30, 2};
  GPIO_CNF pin_cnf{};
  EXPECT_EQ(SP_VELK_GpioCtrl(kLong, &pin, &pin_cnf), VELK_SUCCESS);
  EXPECT_EQ(Sent(kGpio).local.substr(4), std::string("\x1E\0\0\0\x02\0\0\0", 8));
  On(kGpio).Set("status", -1).Set("data", 6);
  EXPECT_EQ(SP_VELK_GpioCtrl(kLong, &pin, &pin_cnf), VELK_FAILED);
  EXPECT_EQ(pin_cnf.status, -1);
  EXPECT_EQ(pin_cnf.data, 6);
}

TEST_F(ApDeviceTest, TellsTheChipsId) {
  std::string id(18, '?');
  const auto read = [&] { return SP_VELK_GetChipID(kLong, reinterpret_cast<uint8_t*>(id.data())); };
  On(kChipId).Set("status", 31).Then().Set("status", 30).Then();
  EXPECT_EQ(read(), VELK_NOT_IMPLEMENTED);
  EXPECT_EQ(read(), VELK_FAILED);
  EXPECT_EQ(id, std::string(18, '?'));
  EXPECT_EQ(read(), VELK_SUCCESS);
  EXPECT_EQ(id, std::string("0123456789ABCDEF\0?", 18));
}

TEST_F(ApDeviceTest, SendsNothingForTheCommandsThatToolsOnlyCall) {
  phone_.ForgetRequests();
  for (const VELK_RESULT result :
       {SP_VELK_ReadUuid(kLong, nullptr, nullptr), SP_VELK_WriteUuid(kLong, nullptr, nullptr),
        SP_VELK_Btldr_Flash_Ver(kLong, nullptr), SP_VELK_EciPortTest(kLong, nullptr),
        SP_VELK_SendMDCmd(kLong, nullptr), SP_VELK_Clean_Boot(kLong), SP_VELK_Mode_Lock(kLong),
        SP_VELK_Nvram2Bin(kLong)}) {
    EXPECT_EQ(result, VELK_SUCCESS);
  }
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(ApDeviceTest, TestsTheSpeakers) {
  const Sweep sweep(phone_, 41, kToAp);
  sweep(
      {"SP_VELK_Audio_Receiver_Test", 28, kNoSupportRow},
      [](auto req) { return SP_VELK_Audio_Receiver_Test(kLong, req); },
      Put<Audio_Receiver_Test>("req.receiver_test"));
  sweep(
      {"SP_VELK_Audio_LoudSpk_Test", 29, kNoSupportRow},
      [](auto req) { return SP_VELK_Audio_LoudSpk_Test(kLong, req); },
      Put<Audio_LoudSpk_Test>("req.loudspk_test"));
  sweep({"SP_VELK_Audio_GetSupportAfeRegAccess", 57, kNoSupportRow},
        []() { return SP_VELK_Audio_GetSupportAfeRegAccess(kLong); });
}

TEST_F(ApDeviceTest, CalibratesTheGamma) {
  const Sweep sweep(phone_, 165, kToAp);
  sweep(
      {"SP_VELK_GAMMA_PQ_ONOFF", 0, kNoSupportRow},
      [](auto req) { return SP_VELK_GAMMA_PQ_ONOFF(kLong, req); },
      Put<GAMMA_PQ_ONOFF_REQ>("cmd.pq_onoff_ctl"));
  sweep(
      {"SP_VELK_GAMMA_SET_DISP_PATTERN", 1, kNoSupportRow},
      [](auto req) { return SP_VELK_GAMMA_SET_DISP_PATTERN(kLong, req); },
      Put<GAMMA_PATTERN_REQ>("cmd.ink_rgb"));
  sweep(
      {"SP_VELK_GAMMA_SET_LUT_SIZE", 2, kNoSupportRow},
      [](auto req) { return SP_VELK_GAMMA_SET_LUT_SIZE(kLong, req); },
      Put<GAMMA_LUT_SIZE_REQ>("cmd.lut_size"));
  sweep(
      {"SP_VELK_GAMMA_WRITE_LUT_FINISH", 4, kNoSupportRow},
      [](auto req) { return SP_VELK_GAMMA_WRITE_LUT_FINISH(kLong, req); },
      Put<GAMMA_LUT_FINISH_REQ>("cmd.lut_save_index"));
  sweep(
      {"SP_VELK_GAMMA_READ_CHECKSUM", 5, kNoSupportRow},
      [](auto cnf) { return SP_VELK_GAMMA_READ_CHECKSUM(kLong, cnf); },
      Get<GAMMA_CHECKSUM_CNF>("result.status_return_checksum"));
  sweep(
      {"SP_VELK_GAMMA_WRITE_GAIN", 6, kNoSupportRow},
      [](auto req) { return SP_VELK_GAMMA_WRITE_GAIN(kLong, req); },
      Put<GAMMA_GAIN_REQ>("cmd.gain_rgb"));
  const GAMMA_LUT_REQ piece{2, {'a', 'b'}};
  ASSERT_EQ(SP_VELK_GAMMA_WRITE_LUT(kLong, &piece), VELK_SUCCESS);
  EXPECT_EQ(Sent(kGamma, ap::kGammaWriteLut).Get("cmd.lut_rgb.rgbindex"), 2);
  EXPECT_EQ(Sent(kGamma, ap::kGammaWriteLut).Payload(), "ab" + std::string(2046, '\0'));
}

TEST_F(ApDeviceThreads, RunsOneCameraCommandAtATime) {
  const FT_CCT_SENSOR sensor{5, 6};
  EXPECT_EQ(VELK_CCT_PreviewOnLCD_Internal(0, true, &sensor), VELK_SUCCESS);
  EXPECT_EQ(Sent(kCamera, ap::FT_CCT_OP_PREVIEW_LCD_START).Get("type"), 5);
  EXPECT_EQ(Sent(kCamera, ap::FT_CCT_OP_PREVIEW_LCD_START).Get("device_id"), 6);
  for (const bool start : {true, false})
    EXPECT_EQ(SP_VELK_CCT_SubPreviewOnLCD(start), VELK_SUCCESS);
  EXPECT_LT(Sent(kCamera, kStartSubPreview).Token(), Sent(kCamera, kStopSubPreview).Token());

  phone_.Hold();
  auto flash = std::async(SP_VELK_CCT_PhotoFlashControl);
  Sent(kCamera, kPhotoFlash);
  EXPECT_EQ(SP_VELK_CCT_PreviewOnLCD_Ex(false), VELK_BUSY);
  phone_.Release();
  EXPECT_EQ(flash.get(), VELK_SUCCESS);
  On(kCamera, ap::FT_CCT_OP_PREVIEW_LCD_STOP).Set("status", 1);
  EXPECT_EQ(SP_VELK_CCT_PreviewOnLCD_Ex(false), VELK_FAILED);
}

}  // namespace
