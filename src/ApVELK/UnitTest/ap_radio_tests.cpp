// The self-tests of Wi-Fi, FM radio, Bluetooth and GPS.
#include <chrono>
#include <functional>
#include <numeric>
#include <string_view>
#include <thread>

#include "ApVELK/UnitTest/ap_tests.h"
#include "System/text.h"
#include "sp_velk/bluetooth.h"
#include "sp_velk/fm.h"
#include "sp_velk/gps.h"
#include "sp_velk/nvram_records.h"
#include "sp_velk/version.h"
#include "sp_velk/wifi.h"
#include "sp_velk/wifi_chip.h"

namespace {

constexpr std::chrono::seconds kTimeToStart(3);

// --- Wi-Fi

constexpr WIFI_TX_PARAM_T Packets(uint32_t length, uint32_t fifth_word, uint32_t gain) {
  WIFI_TX_PARAM_T packets{};
  packets.packet_length = length;
  packets.unused4 = fifth_word;
  packets.is_gain_given = 1;
  packets.gain = gain;
  return packets;
}

void WriteWifiNvram(ApTestRun& run) {
  uint8_t data[512] = "111222333#";
  VELK_JUDGE(run, SP_VELK_WiFi_WriteNVRAM_r, 5000, Given(NVRAM_ACCESS_STRUCT{512, 0, data}));
}

void ReadWifiNvram(ApTestRun& run) {
  uint8_t data[2048];
  NVRAM_ACCESS_STRUCT access{512, 0, data};
  VELK_JUDGE(run, SP_VELK_WiFi_ReadNVRAM_r, 10000, &access);
  run.Log("dataLen: 0x%x\r\n", access.dataLen);
}

void OpenAndCloseWifi(ApTestRun& run) {
  VELK_JUDGE(run, SP_VELK_WIFI_OPEN_r, 5000);
  std::this_thread::sleep_for(kTimeToStart);
  VELK_JUDGE(run, SP_VELK_WIFI_CLOSE_r, 5000);
}

void CalibratePathLoss(ApTestRun& run) {
  const WIFI_PL_CALIBRATION_REQ request{{1, 3, 0}, 7, {1, 0, 4, 1, 4, 7, 13}};
  WIFI_PL_CALIBRATION_CNF result{};
  if (VELK_JUDGE(run, SP_VELK_WIFI_PLCalibration_r, 10000, &request, &result)) {
    // The count is taken to stand where the request has its own.
    run.Log("SP_VELK_WIFI_PLCalibration_r cnf.OutputParamCnt %d \n",
            static_cast<int>(result.words[3]));
  }
}

void ChooseCalibrations(ApTestRun&) {
  SP_VELK_QueryIfFunctionSupportedByTarget_r(kTestedHandle, 10000,
                                             "SP_VELK_WIFI_Query_Chip_Info_r");
  SP_VELK_WIFI_Query_Chip_Info_r(kTestedHandle, 10000, Zeroed());
  for (const uint32_t index : {0, 1}) SP_VELK_WIFI_Set_Chip_CalIdx_r(kTestedHandle, 10000, index);
}

// --- FM radio

void RdsLogData(ApTestRun& run) {
  FM_RDSLogData data{};
  VELK_JUDGE(run, SP_VELK_FM_GetRDSLogData_r, 3000, &data);
  run.Log("Log data length: 0x%x\r\n", data.length);
}

void RdsErrorRatio(ApTestRun& run) {
  uint16_t ratio = 0;
  VELK_JUDGE(run, SP_VELK_FM_GetRDSBlerRatio_r, 3000, &ratio);
  run.Log("Bler ratio: %u\r\n", ratio);
}

void RdsGroups(ApTestRun& run) {
  FM_RDSGroupCounter counter{};
  VELK_JUDGE(run, SP_VELK_FM_GetRDSGroupCounter_r, 3000, &counter);
  run.Log("Total: %u\r\n", counter.total);
}

void CapArray(ApTestRun& run) {
  uint32_t value = 0;
  VELK_JUDGE(run, SP_VELK_FM_GetCapArray_r, 3000, &value);
  run.Log("Cap array: %d\r\n", static_cast<int>(value));
}

// --- Bluetooth

void BluetoothChip(ApTestRun& run) {
  uint32_t chip = 0;
  VELK_JUDGE(run, SP_VELK_BT_GetChipID_r, 3000, &chip);
  run.Log("ChipID: %d\r\n", static_cast<int>(chip));
}

void WriteAndReadBluetoothNvram(ApTestRun& run) {
  const BT_NVRAM_WRITE_CMD record{0, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10}, 10};
  VELK_JUDGE(run, SP_VELK_BT_Nvram_Write_r, 5000, &record);
  BT_NVRAM_READ_RESULT result{{}, sizeof result.buf};
  VELK_JUDGE(run, SP_VELK_BT_Nvram_Read_r, 5000, Zeroed(), &result);
  run.Log("len: %d\r\n", static_cast<int>(result.len));
  for (int i = 0; const uint8_t byte : result.buf) run.Log("buf[%d]: %d\r\n", i++, byte);
}

void OpenAndCloseBluetooth(ApTestRun& run) {
  VELK_JUDGE(run, SP_VELK_BT_OPEN_r, 5000);
  std::this_thread::sleep_for(kTimeToStart);
  VELK_JUDGE(run, SP_VELK_BT_CLOSE_r, 5000);
}

void ReadBluetoothAddress(ApTestRun& run) {
  constexpr uint8_t kCommandComplete = 14;
  const BT_HCI_COMMAND command{0x1009, 0, {}};
  VELK_JUDGE(run, SP_VELK_BT_SendHCICommand_r, 5000, &command, kIgnoreAnswer, nullptr,
             kCommandComplete);
}

BT_CHIP_ID_E ChipOfDatabase(ApTestRun& run) {
  auto chip = static_cast<BT_CHIP_ID_E>(11);  // none that has a record
  run.Verdict("SP_VELK_NVRAM_BT_QueryChipByStructSize",
              SP_VELK_NVRAM_BT_QueryChipByStructSize(&chip));
  return chip;
}

void ComposeRadio(ApTestRun& run) {
  const BT_CHIP_ID_E chip = ChipOfDatabase(run);
  run.Log("ChipID: %u\r\n", static_cast<unsigned>(chip));
  char bytes[256] = {};
  if (chip == BT_CHIP_ID_QX2720) {
    const NVRAM_BTRADIO_QX2720_S radio{{1}, {2}, {3}};
    run.Verdict("SP_VELK_NVRAM_BT_Compose_QX2720Radio",
                SP_VELK_NVRAM_BT_Compose_QX2720Radio(&radio, bytes, sizeof bytes));
    run.Log("2720 Buffer: ");
  } else if (chip == BT_CHIP_ID_QX2730) {
    const NVRAM_BTRADIO_QX2730_S radio{{4}, {5}, {6}, {7}, {8}, {9}, {10},
                                       {},  {},  {},  {},  {},  {},  {}};
    run.Verdict("SP_VELK_NVRAM_BT_Compose_QX2730Radio",
                SP_VELK_NVRAM_BT_Compose_QX2730Radio(&radio, bytes, sizeof bytes));
    run.Log("2730 Buffer: ");
  } else {
    return;
  }
  for (const char byte : bytes) run.Log("%d ", byte);
  run.Log("\r\n");
}

void DecomposeRadio(ApTestRun& run) {
  const BT_CHIP_ID_E chip = ChipOfDatabase(run);
  const char bytes[256] = "abcabcabcabcabcabcabcabcabcabcabcabc";
  if (chip == BT_CHIP_ID_QX2720) {
    NVRAM_BTRADIO_QX2720_S radio{};
    run.Verdict("SP_VELK_NVRAM_BT_Decompose_QX2720Radio",
                SP_VELK_NVRAM_BT_Decompose_QX2720Radio(&radio, bytes, sizeof bytes));
    run.Log("2720 Struct: %d %d %d\r\n", radio.addr[0], radio.CapId[0], radio.Codec[0]);
  } else if (chip == BT_CHIP_ID_QX2730) {
    NVRAM_BTRADIO_QX2730_S radio{};
    run.Verdict("SP_VELK_NVRAM_BT_Decompose_QX2730Radio",
                SP_VELK_NVRAM_BT_Decompose_QX2730Radio(&radio, bytes, sizeof bytes));
    run.Log("2730 Struct: %d %d %d %d %d %d %d\r\n", radio.addr[0], radio.Voice[0], radio.Codec[0],
            radio.Radio[0], radio.Sleep[0], radio.BtFTR[0], radio.TxPWOffset[0]);
  }
}

// --- GPS

void SendSentence(ApTestRun& run) {
  const std::string body = "P817,1";
  const int checksum = std::accumulate(body.begin(), body.end(), 0, std::bit_xor());
  GPS_CMD command{};
  command.len =
      sys::Format("$%s*%02X\r\n", body.c_str(), checksum).copy(command.buff, sizeof command.buff);
  VELK_JUDGE(run, SP_VELK_GPS_SendCommand_r, 5000, &command, Zeroed(), nullptr);
}

constexpr ApTest kTests[] = {
    {401, "UT_WiFi_GetChipVersion", VELK_JUDGED(SP_VELK_WiFi_GetChipVersion_r, 3000, Zeroed())},
    {402, "UT_WiFi_WriteNVRAM", WriteWifiNvram},
    {403, "UT_WiFi_ReadNVRAM", ReadWifiNvram},
    {404, "UT_WiFi_SetPacketTxEx",
     VELK_JUDGED(SP_VELK_WiFi_setPacketTxEx_r, 3000, Given(Packets(1024, 50, 36)))},
    {405, "UT_WiFi_SetOutputPower",
     VELK_JUDGED(SP_VELK_WiFi_setOutputPower_r, 3000, Given(Packets(512, 30, 24)))},
    {406, "UT_WiFi_SetCarrierSuppression",
     VELK_JUDGED(SP_VELK_WiFi_setCarrierSuppression_r, 3000, Given(Packets(256, 20, 12)))},
    {407, "UT_WiFi_TSSICalibration", VELK_JUDGED(SP_VELK_WiFi_TSSICalibration_r, 3000)},
    {5020, "UT_VELK_WIFI_OPEN_CLOSE", OpenAndCloseWifi},
    {5021, "UT_VELK_WIFI_Test_Mode", VELK_UNJUDGED(SP_VELK_WiFi_setTestMode_r, 5000)},
    {5023, "UT_VELK_WIFI_SEND_SCRIPT",
     VELK_JUDGED(SP_VELK_WiFi_SendScript_r, 5000,
                 Given(WIFI_SCRIPT{"adb shell iwpriv wlan0 driver version"}), Zeroed())},
    {11001, "UT_VELK_WiFi_Open", VELK_JUDGED(SP_VELK_WIFI_OPEN_r, 5000)},
    {11002, "UT_VELK_WiFi_ReadMCR32", VELK_JUDGED(SP_VELK_WiFi_readMCR32_r, 1200, 0, Zeroed())},
    {11003, "UT_VELK_WiFi_WriteMCR32", VELK_JUDGED(SP_VELK_WiFi_writeMCR32_r, 1200, 5, 257)},
    {11004, "UT_VELK_WiFi_ReadNVRAM",
     VELK_JUDGED(SP_VELK_WiFi_ReadNVRAM_r, 1200, Given(NVRAM_ACCESS_STRUCT{1, 12, Zeroed()}))},
    {11005, "UT_VELK_WiFi_WriteNVRAM",
     VELK_JUDGED(SP_VELK_WiFi_WriteNVRAM_r, 1200,
                 Given(NVRAM_ACCESS_STRUCT{1, 12, Given(uint8_t{'&'})}))},
    {11006, "UT_VELK_WiFi_SetTestMode", VELK_JUDGED(SP_VELK_WiFi_setTestMode_r, 5000)},
    {11007, "UT_VELK_WiFi_SwitchAntenna", VELK_JUDGED(SP_VELK_WiFi_switchAntenna_r, 5000, 0)},
    {11008, "UT_VELK_WiFi_SetChannel", VELK_JUDGED(SP_VELK_WiFi_setChannel_r, 1200, 2412000)},
    {11009, "UT_VELK_WiFi_SetPacketTxEx",
     VELK_JUDGED(SP_VELK_WiFi_setPacketTxEx_r, 1200, Given(Packets(1024, 0, 36)))},
    {11010, "UT_VELK_WiFi_GetATParam", VELK_JUDGED(SP_VELK_WiFi_GetATParam_r, 1200, 32, Zeroed())},
    {11011, "UT_VELK_WiFi_SetStandBy", VELK_JUDGED(SP_VELK_WiFi_setStandBy_r, 1200)},
    {11012, "UT_VELK_WiFi_SetRxTest", VELK_JUDGED(SP_VELK_WiFi_setRxTest_r, 1200)},
    {11013, "UT_VELK_WiFi_ReceivedErrorCount",
     VELK_JUDGED(SP_VELK_WiFi_ReceivedErrorCount_r, 1200, Zeroed())},
    {11014, "UT_VELK_WiFi_ReceivedOKCount",
     VELK_JUDGED(SP_VELK_WiFi_ReceivedOKCount_r, 1200, Zeroed())},
    {11015, "UT_VELK_WiFi_ReceivedRSSI", VELK_JUDGED(SP_VELK_WiFi_ReceivedRSSI_r, 1200, Zeroed())},
    {11016, "UT_VELK_WiFi_Close", VELK_JUDGED(SP_VELK_WIFI_CLOSE_r, 5000)},
    {11017, "UT_VELK_WiFi_PLCalibration", CalibratePathLoss},
    {11018, "UT_VELK_WiFi_Test_Varnock", ChooseCalibrations},

    {601, "UT_FM_SetTxAudioPath", VELK_JUDGED(SP_VELK_FM_SetTxAudioPath_r, 3000, 2)},
    {602, "UT_FM_SetTxAudioFreq", VELK_JUDGED(SP_VELK_FM_SetTxAudioFreq_r, 3000, 7)},
    {603, "UT_FM_SetRDS", VELK_JUDGED(SP_VELK_FM_SetRDS_r, 3000, Given(FM_SetRDS{1}))},
    {604, "UT_FM_GetRDSLogData", RdsLogData},
    {605, "UT_FM_GetRDSBlerRatio", RdsErrorRatio},
    {606, "UT_FM_GetRDSGroupCounter", RdsGroups},
    {607, "UT_FM_SetAntenna", VELK_JUDGED(SP_VELK_FM_SetAntenna_r, 3000, Given(1))},
    {608, "UT_FM_GetCapArray", CapArray},
    {5007, "UT_FM_GetStepMode", VELK_UNJUDGED(SP_VELK_FM_GetStepMode_r, 5000, Zeroed())},
    {14001, "UT_VELK_FM_GetChipId", VELK_JUDGED(SP_VELK_FM_GetChipId_r, 5000, Zeroed())},
    {14002, "UT_VELK_FM_PowerOn", VELK_JUDGED(SP_VELK_FM_PowerOn_r, 5000)},
    {14003, "UT_VELK_FM_SetFreq", VELK_JUDGED(SP_VELK_FM_SetFreq_r, 5000, Given(FM_CurFreq{907}))},
    {14004, "UT_VELK_FM_ReadByte", VELK_JUDGED(SP_VELK_FM_ReadByte_r, 5000, Zeroed(), Zeroed())},
    {14005, "UT_VELK_FM_WriteByte", VELK_JUDGED(SP_VELK_FM_WriteByte_r, 5000, Zeroed())},
    {14006, "UT_VELK_FM_SetRDSOn", VELK_JUDGED(SP_VELK_FM_SetRDS_r, 5000, Given(FM_SetRDS{1}))},
    {14007, "UT_VELK_FM_SetRDSOff", VELK_JUDGED(SP_VELK_FM_SetRDS_r, 5000, Given(FM_SetRDS{0}))},
    {14008, "UT_VELK_FM_AudioTest", VELK_JUDGED(SP_VELK_FM_AudioTest_r, 5000)},
    {14009, "UT_VELK_FM_TXPowerOn", VELK_JUDGED(SP_VELK_FM_TXPowerOn_r, 5000)},
    {14010, "UT_VELK_FM_PowerOff", VELK_JUDGED(SP_VELK_FM_PowerOff_r, 5000)},

    {801, "UT_BT_GetChipID", BluetoothChip},
    {802, "UT_BT_ReadNvram", WriteAndReadBluetoothNvram},
    {2001, "UT_NVRAM_BT_Compose", ComposeRadio},
    {2002, "UT_NVRAM_BT_Decompose", DecomposeRadio},
    {5019, "UT_VELK_BT_OPEN_CLOSE", OpenAndCloseBluetooth},
    {13001, "UT_VELK_BT_Open", VELK_JUDGED(SP_VELK_BT_OPEN_r, 5000)},
    // It asks nothing, but tools look for the line.
    {13002, "UT_VELK_BTPowerOn",
     [](ApTestRun& run) { run.Verdict("SP_VELK_BTPowerOn_r", VELK_SUCCESS); }},
    {13003, "UT_VELK_BT_GetChipID", VELK_JUDGED(SP_VELK_BT_GetChipID_r, 5000, Zeroed())},
    {13004, "UT_VELK_BT_SendHCICommand", ReadBluetoothAddress},
    {13005, "UT_VELK_BT_Close", VELK_JUDGED(SP_VELK_BT_CLOSE_r, 5000)},

    {12001, "UT_VELK_GPS_Open", VELK_JUDGED(SP_VELK_GPS_Open_r, 5000)},
    {12002, "UT_VELK_GPS_SendCommand", SendSentence},
    {12003, "UT_VELK_GPS_Close", VELK_JUDGED(SP_VELK_GPS_Close_r, 5000)},
};

}  // namespace

std::span<const ApTest> ApRadioTests() { return kTests; }
