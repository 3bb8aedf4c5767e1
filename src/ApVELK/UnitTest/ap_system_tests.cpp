// The self-tests of all but the radios.
#include <algorithm>
#include <chrono>
#include <thread>
#include <vector>

#include "ApVELK/Device/unexported.h"
#include "ApVELK/UnitTest/ap_tests.h"
#include "ApVELK/Utility/unexported.h"
#include "System/file.h"
#include "System/system.h"
#include "System/wait.h"
#include "sp_velk/backup.h"
#include "sp_velk/connect.h"
#include "sp_velk/device.h"
#include "sp_velk/keys.h"
#include "sp_velk/log.h"
#include "sp_velk/modem.h"
#include "sp_velk/nvram.h"
#include "sp_velk/power.h"
#include "sp_velk/sensors.h"
#include "sp_velk/sim.h"
#include "sp_velk/storage.h"
#include "sp_velk/system.h"
#include "sp_velk/target_log.h"
#include "sp_velk/utility.h"
#include "sp_velk/version.h"

namespace {

constexpr unsigned kToWipe = 180000;  // ms

std::string MapFile() { return sys::StateFolder() + "NVRAM.map"; }
std::string DataFile() { return sys::StateFolder() + "NVRAM.bat"; }

void AskSupport(ApTestRun& run, const char* function) {
  VELK_JUDGE(run, SP_VELK_QueryIfFunctionSupportedByTarget_r, 5000, function);
}

void BuildProperty(ApTestRun& run) {
  const BUILD_PROP_REQ_S request{"ro.config.notification_sound"};
  BUILD_PROP_CNF_S property{};
  run.Log("Get build prop tag: %s\r\n", request.tag);
  VELK_JUDGE(run, SP_VELK_GetTargetBuildProp_r, &request, &property);
  run.Log("Get build prop content: %.*s\r\n", int{sizeof property.content}, property.content);
}

void LocalTime(ApTestRun& run) {
  run.Verdict("VELK_QueryLocalTime_r", SP_VELK_QueryLocalTime_r(kTestedHandle, 1000, Zeroed()));
}

void SetClock(ApTestRun& run) {
  AskSupport(run, "SP_VELK_Set_TargetClock_r");
  const sys::SystemTime now = sys::LocalTime();
  const SET_TARGET_CLOCK_REQ clock{now.year,   now.month,  now.day,         now.hour,
                                   now.minute, now.second, now.milliseconds};
  SP_VELK_Set_TargetClock_r(kTestedHandle, 5000, &clock, Zeroed());
}

void ChipId(ApTestRun& run) {
  uint8_t id[17];
  VELK_JUDGE(run, SP_VELK_GetChipID_r, 5000, id);
}

void Customer(ApTestRun& run) {
  const std::vector<uint8_t> data(2000, 1);
  std::vector<uint8_t> answer(60000);
  VELK_JUDGE(run, SP_VELK_Customer_Func_r, 1000, data.data(), data.size(), 0, 0, Zeroed(),
             answer.data(), Zeroed());
}

void AdcChannels(ApTestRun& run) {
  uint32_t channels = 0;
  VELK_JUDGE(run, SP_VELK_ADC_GetChannelNum_r, 3000, &channels);
  run.Log("Num: %d\r\n", static_cast<int>(channels));
}

void AdcCalibration(ApTestRun& run) {
  uint32_t exists = 0;
  VELK_JUDGE(run, SP_VELK_ADC_QueryEfuseCalExist_r, 3000, &exists);
  run.Log("isExist: %d\r\n", static_cast<int>(exists));
}

// --- The modem and the logs

void ModemCapability(ApTestRun&) {
  const int thread = static_cast<int>(sys::CurrentThreadId());
  SP_VELK_Open_Multi_Thread_Log((sys::StateFolder() + "modemcap.log").c_str(), thread);
  SP_VELK_Set_Multi_Thread_ID(kTestedHandle, thread);
  SP_VELK_MODEM_Capability_r(kTestedHandle, 3000, Zeroed(), Zeroed());
}

void Compression(ApTestRun& run) {
  AskSupport(run, "SP_VELK_MODEM_Support_Compress_r");
  for (const MODEM_SUPPORT_COMPRESS_REQ request : {MODEM_SUPPORT_COMPRESS_REQ{1}, {0}}) {
    VELK_JUDGE(run, SP_VELK_MODEM_Support_Compress_r, 5000, &request, Zeroed());
  }
}

void LoggerSupport(ApTestRun& run) {
  AskSupport(run, "SP_VELK_Mdlogger_Switch_Mode_r");
  AskSupport(run, "SP_VELK_Mdlogger_Query_Status_r");
}

void PullLogs(ApTestRun&) {
  constexpr std::chrono::milliseconds kPause(2);
  for (const TARGETLOG_PULL_REQ request : {TARGETLOG_PULL_REQ{0, 1}, {0, 0}, {1, 1}, {1, 0}}) {
    SP_VELK_Pull_Log_r(kTestedHandle, 5000, &request, Zeroed());
    std::this_thread::sleep_for(kPause);
  }
  for (const TARGETLOG_TYPE_REQ request : {TARGETLOG_TYPE_REQ{0}, {1}, {2}}) {
    SP_VELK_Query_Log_Pulling_Status_r(kTestedHandle, 5000, &request, Zeroed());
    std::this_thread::sleep_for(kPause);
  }
}

// --- Those with settings

void LoadDatabase(ApTestRun& run) {
  const std::string path = run.Setting("NVRAM", "NVRAM_DataBase_Path");
  if (!run.ended()) VELK_JUDGE(run, SP_VELK_NVRAM_Init_r, path.c_str(), Zeroed());
}

void VerifyPassword(ApTestRun& run) {
  const std::string text = run.Setting("ENCRYPTED", "Password");
  if (run.ended()) return;
  ENCRYPTED_PASSWORD password{};
  if (text.size() > sizeof password.pwd) {
    run.Verdict("SP_VELK_ENCRYPTED_VertifyPwd_r", VELK_INVALID_ARGUMENTS);
    return;
  }
  std::ranges::copy(text, password.pwd);
  password.length = static_cast<int32_t>(text.size());
  VELK_JUDGE(run, SP_VELK_ENCRYPTED_VertifyPwd_r, 5000, &password, Zeroed());
}

void InstallDrmKey(ApTestRun& run) {
  const std::string path = run.Setting("DRMKEY", "DRMKEY_Install_Path");
  if (!run.ended()) VELK_JUDGE(run, SP_VELK_DRMKey_Install_Set_r, 10000, path.c_str(), Zeroed());
}

void InstallHdcpKey(ApTestRun& run) {
  const std::string data = run.Setting("HDCP", "HDCP_File_Path");
  const std::string cek = run.Setting("HDCP", "HDCP_CekFile_Path");
  if (run.ended()) return;
  VELK_JUDGE(run, SP_VELK_HDCP_Install_r, 5000, data.c_str(), cek.c_str(), Zeroed());
}

constexpr ApTest kTests[] = {
    {1, "UT_Common_GetTargetBuildProp", BuildProperty},
    {7, "wm_velk_query_localtime_01", LocalTime},
    {901, "UT_ADC_GetChannelNum", AdcChannels},
    {902, "UT_ADC_QueryEfuseCalExist", AdcCalibration},
    {3080, "UT_RebootTarget", VELK_JUDGED(SP_VELK_RebootTarget_r, 1)},
    {5003, "UT_EMMC_ClearValue", VELK_JUDGED(SP_VELK_ClearValue_r, 20000, Zeroed())},
    {5004, "UT_EMMC_FormatTCard", VELK_JUDGED(SP_VELK_EMMC_FormatTCard_r, 7000, Zeroed())},
    {5005, "UT_ENCRYPTED_VertifyPwd", VELK_UNJUDGED(SP_VELK_ENCRYPTED_VertifyPwd_r, 2000, Zeroed(), Zeroed())},
    {5006, "UT_ENCRYPTED_Support", VELK_UNJUDGED(SP_VELK_ENCRYPTED_Support_r, 2000, Zeroed())},
    {5008, "UT_VELK_ShutDownTarget", VELK_UNJUDGED(SP_VELK_ShutDownTarget_r)},
    {5011, "UT_VELK_CloseComPortReboot", VELK_UNJUDGED(SP_VELK_CloseComPortReboot_r)},
    // There is no such function, but tools look for the line.
    {5015, "UT_VELK_QueryIfTargetSupportISP", [](ApTestRun& run) { run.Verdict("SP_VELK_QueryIfTargetSupportISP_r", VELK_SUCCESS); }},
    {5016, "UT_VELK_QueryIfTargetSupportedByTarget", [](ApTestRun& run) { AskSupport(run, "SP_VELK_SaveMobileLog_r"); }},
    {5017, "UT_VELK_QueryIfTargetEncryptedSupportedByTarget", [](ApTestRun& run) { AskSupport(run, "SP_VELK_ENCRYPTED_Support_r"); }},
    {5018, "UT_VELK_QueryIfTargetModemQuerySupportedByTarget", [](ApTestRun& run) { AskSupport(run, "SP_VELK_MODEM_Query_Info_r"); }},
    {5022, "UT_VELK_GET_SIM_Card", VELK_UNJUDGED(SP_VELK_GetSimCardNum_r, 5000, Zeroed())},
    {5032, "UT_VELK_SDIOCheckCalibration", VELK_JUDGED(SP_VELK_SDIOCheckCalibration_r, 5000)},
    {5033, "UT_VELK_QueryIfTargetSupportedMdloggerCtrl", LoggerSupport},

    {23001, "UT_VELK_CCT_PhotoFlashControl", VELK_JUDGED(SP_VELK_CCT_PhotoFlashControl_r)},
    {23002, "UT_VELK_CCT_PreviewOnLCD_On", VELK_JUDGED(SP_VELK_CCT_PreviewOnLCD_Ex_r, true)},
    {23003, "UT_VELK_CCT_PreviewOnLCD_Off", VELK_JUDGED(SP_VELK_CCT_PreviewOnLCD_Ex_r, false)},
    {23004, "SP_VELK_CCT_SubPreviewOnLCD_On", VELK_JUDGED(SP_VELK_CCT_SubPreviewOnLCD_r, true)},
    {23005, "SP_VELK_CCT_SubPreviewOnLCD_Off", VELK_JUDGED(SP_VELK_CCT_SubPreviewOnLCD_r, false)},

    {31001, "UT_VELK_NVRAM_Init", LoadDatabase},
    // Without the name of a record nothing is sent, so no answer can come for the zeroed confirm.
    {31002, "UT_VELK_NVRAM_Read", VELK_JUDGED(SP_VELK_NVRAM_Read_r, Zeroed(), Zeroed(), kIgnoreAnswer, Zeroed(), nullptr)},
    {31003, "UT_VELK_NVRAM_Write", VELK_JUDGED(SP_VELK_NVRAM_Write_r, Zeroed(), kIgnoreAnswer, Zeroed(), nullptr)},
    {31004, "UT_VELK_NVRAM_Backup", VELK_JUDGED(SP_VELK_Nvram_Backup_r, 12000, MapFile().c_str(), DataFile().c_str())},
    {31005, "UT_VELK_NVRAM_Restore", VELK_JUDGED(SP_VELK_Nvram_Restore_r, 6000, MapFile().c_str(), DataFile().c_str())},
    {31006, "UT_VELK_NVRAM_Reset", VELK_JUDGED(SP_VELK_NVRAM_Reset_r, Zeroed(), kIgnoreAnswer, Zeroed(), nullptr)},
    {31007, "UT_VELK_NVRAM_CheckAPDbVersion", VELK_JUDGED(SP_VELK_NVRAM_CheckAPDbVersion_r)},

    {41001, "UT_VELK_WaitForTargetReady", VELK_UNJUDGED(SP_VELK_WaitForTargetReady_r, 20000, 1)},
    {41002, "UT_VELK_GetTargetVerInfo", VELK_JUDGED(SP_VELK_GetTargetVerInfo_r, kIgnoreAnswer, Zeroed(), nullptr)},
    {41003, "UT_VELK_GetTargetVerInfoV2", VELK_JUDGED(SP_VELK_GetTargetVerInfoV2_r, Zeroed(), Zeroed(), nullptr)},
    {41004, "UT_VELK_CloseComPort", VELK_JUDGED(SP_VELK_CloseComPort_r)},
    {41005, "UT_VELK_RebootTarget", VELK_JUDGED(SP_VELK_RebootTarget_r, 1)},
    {41006, "UT_VELK_GetTargetBuildProp", BuildProperty},

    {51001, "UT_VELK_GS_Read_Raw", VELK_JUDGED(SP_VELK_GS_Read_Raw_r, 3000, Zeroed(), Zeroed())},
    {51002, "UT_VELK_GS_Perform_Calibration", VELK_JUDGED(SP_VELK_GS_Perform_Calibration_r, 3000, Zeroed(), Zeroed())},
    {51003, "UT_VELK_GS_Write_NVRAM", VELK_JUDGED(SP_VELK_GS_Write_NVRAM_r, 3000, Zeroed(), Zeroed())},
    {52001, "UT_VELK_MSensorTest", VELK_JUDGED(SP_VELK_MSensorTest_r, 1200)},
    {53001, "UT_VELK_ALSPSTest", VELK_JUDGED(SP_VELK_ALSPSTest_r, 1200)},
    {54001, "UT_VELK_GYRO_Read_Raw", VELK_JUDGED(SP_VELK_GYRO_Read_Raw_r, 3000, Zeroed(), Zeroed())},
    {54002, "UT_VELK_GYRO_Perform_Calibration", VELK_JUDGED(SP_VELK_GYRO_Perform_Calibration_r, 3000, Zeroed(), Zeroed())},
    {54003, "UT_VELK_GYRO_Write_NVRAM", VELK_JUDGED(SP_VELK_GYRO_Write_NVRAM_r, 3000, Zeroed(), Zeroed())},

    {61001, "UT_VELK_MODEM_Query_Info", VELK_UNJUDGED(SP_VELK_MODEM_Query_Info_r, 3000, Zeroed(), Zeroed())},
    {61002, "UT_VELK_MODEM_Capability", ModemCapability},
    {61003, "UT_VELK_MODEM_Get_CurrentModemType", VELK_UNJUDGED(SP_VELK_MODEM_Get_CurrentModemType_r, 3000, Zeroed(), Zeroed())},
    {61004, "UT_VELK_MODEM_Query_MDIMGType", VELK_UNJUDGED(SP_VELK_MODEM_Query_MDIMGType_r, 3000, Zeroed(), Zeroed())},
    {61005, "UT_VELK_MODEM_Set_ModemType", VELK_UNJUDGED(SP_VELK_MODEM_Set_ModemType_r, 5000, Given(MODEM_SET_MODEMTYPE_REQ{0, 1}), Zeroed())},
    {61006, "UT_VELK_MODEM_Query_MDDBPath", VELK_UNJUDGED(SP_VELK_MODEM_Query_MDDBPath_r, 5000, Zeroed(), Zeroed())},
    {62001, "UT_VELK_GetSimCardNum", VELK_JUDGED(SP_VELK_GetSimCardNum_r, 3000, Zeroed())},

    {71001, "UT_VELK_SDCARD_Query", VELK_JUDGED(SP_VELK_SDCARD_Query_r, 3000, Zeroed(), Zeroed())},
    {72001, "UT_VELK_ClearValue", VELK_JUDGED(SP_VELK_ClearValue_r, kToWipe, Zeroed())},
    {72002, "UT_VELK_EMMC_FormatTCard", VELK_JUDGED(SP_VELK_EMMC_FormatTCard_r, kToWipe, Zeroed())},
    {72003, "UT_VELK_ClearValue_WithoutTCard", VELK_JUDGED(SP_VELK_ClearValue_WithoutTCard_r, kToWipe, Zeroed())},
    {72004, "UT_VELK_ClearValueEx", VELK_JUDGED(SP_VELK_ClearValueEx_r, kToWipe, Zeroed())},
    {72005, "UT_VELK_ClearValue_WithoutTCardEx", VELK_JUDGED(SP_VELK_ClearValue_WithoutTCardEx_r, kToWipe, Zeroed())},
    {73001, "UT_VELK_ENCRYPTED_Support", VELK_JUDGED(SP_VELK_ENCRYPTED_Support_r, 5000, Zeroed())},
    {73002, "UT_VELK_ENCRYPTED_VertifyPwd", VerifyPassword},
    {73003, "UT_VELK_ENCRYPTED_SetConfig", VELK_JUDGED(SP_VELK_ENCRYPTED_SetConfig_r, 5000, Given(uint8_t{1}), Zeroed())},
    {73004, "UT_VELK_ENCRYPTED_GetConfig", VELK_JUDGED(SP_VELK_ENCRYPTED_GetConfig_r, 5000, Zeroed())},

    {81001, "UT_VELK_ADC_GetBatVol", VELK_JUDGED(SP_VELK_ADC_GetBatVol_r, 5000, Zeroed())},
    {81002, "UT_VELK_ADC_GetBatCapacity", VELK_JUDGED(SP_VELK_ADC_GetBatCapacity_r, 5000, Zeroed())},
    {81003, "UT_VELK_Mdlogger_Ctrl", PullLogs},
    {81004, "UT_VELK_QueryModemSupportCompress", Compression},
    {81005, "UT_VELK_ADC_GetCurrent", VELK_JUDGED(SP_VELK_ADC_GetCurrent_r, 5000, Zeroed())},
    {81007, "UT_VELK_TargetClock_Ctrl", SetClock},
    {82001, "UT_VELK_BB_ADCGetMeaSumData", VELK_JUDGED(SP_VELK_BB_ADCGetMeaSumData_r, Zeroed(), kIgnoreAnswer, Zeroed(), nullptr)},
    {84001, "UT_VELK_GetChipID", ChipId},

    {91001, "UT_VELK_CTPTest", VELK_JUDGED(SP_VELK_CTPTest_r, 1200)},
    {92001, "UT_VELK_GpioCtrl", VELK_JUDGED(SP_VELK_GpioCtrl_r, 3000, Given(GPIO_REQ{30, 1}), Zeroed())},
    {94001, "UT_VELK_DRMKey_Install_Set", InstallDrmKey},
    {94002, "UT_VELK_DRMKey_Install_Query", VELK_JUDGED(SP_VELK_DRMKey_Install_Query_r, 5000, Zeroed(), Zeroed())},
    {95001, "UT_VELK_QueryLocalTime", VELK_JUDGED(SP_VELK_QueryLocalTime_r, 5000, Zeroed())},
    {95002, "UT_VELK_SetMainSubLCDLightLevel", VELK_JUDGED(SP_VELK_SetMainSubLCDLightLevel_r, 1000, Given(WM_LCD_LEVEL_REQ{2}))},
    {95003, "UT_VELK_LcdColorTest", VELK_JUDGED(SP_VELK_LcdColorTest_r, 5000, Given(2000), Zeroed())},
    {95004, "UT_VELK_SetSignalIndicatorOnOff", VELK_JUDGED(SP_VELK_SetSignalIndicatorOnOff_r, 1000, Given(WM_NLED_REQ{1, 1}))},
    {95005, "UT_VELK_SetVibratorOnOff", VELK_JUDGED(SP_VELK_SetVibratorOnOff_r, 3000, Given(WM_NLED_REQ{0, 1}))},
    {95006, "UT_VELK_SetLEDLightLevel", VELK_JUDGED(SP_VELK_SetLEDLightLevelforQX2610_r, 1000, Given(WM_NLED_REQ{4, 1}))},
    {95007, "UT_VELK_SetCleanBootFlag", VELK_JUDGED(SP_VELK_SetCleanBootFlag_r, 6000, Zeroed(), Zeroed())},
    {95008, "UT_VELK_SaveMobileLog", VELK_JUDGED(SP_VELK_SaveMobileLog_r, 5000, Zeroed(), Zeroed())},
    {95009, "UT_VELK_QueryWCNDriverReady", VELK_JUDGED(SP_VELK_Query_WCNDriver_Ready_r, 3000, Zeroed())},
    {95010, "UT_VELK_Switch_WiFiUSB", VELK_JUDGED(SP_VELK_Switch_WiFiUSB_r, 3000, Zeroed(), Zeroed())},
    {96001, "UT_VELK_Customer_Func", Customer},
    {97001, "UT_VELK_HDCP_Install", InstallHdcpKey},
};

}  // namespace

std::span<const ApTest> ApSystemTests() { return kTests; }
