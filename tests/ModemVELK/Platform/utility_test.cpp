// The small commands: what each sends, and what its caller gets.
#include "velk/utility.h"

#include <gtest/gtest.h>

#include <functional>

#include "CommonUtility/library_info.h"
#include "System/wait.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/utility.h"
#include "support/connected_phone.h"
#include "velk/baseband.h"
#include "velk/files.h"

namespace {

using enum modem_id::ModemMessage;

using UtilityTest = ConnectedPhone;

constexpr unsigned kLong = 10000;

TEST_F(UtilityTest, SendsEachCommandAndReadsItsAnswer) {
  const std::uint32_t second = 1000, forever = 0xFFFFFFFF;
  const std::uint8_t seven = 7;
  const VelkLcdLightLevel levels{5, 6};
  const VelkAssertCheckParas paras{{7, 8, 9}};
  std::uint8_t byte = 0;
  std::uint16_t word = 0;
  std::uint32_t number = 0;
  struct Case {
    std::uint32_t operation;
    std::function<VELK_RESULT()> call;
    std::uint32_t sent = 0;  // the four bytes behind the operation
    std::function<std::uint32_t()> received = nullptr;
    std::uint32_t value = 0xA1B2C3D4;  // of the four bytes that the target answers
  };
  const auto got_byte = [&] { return std::uint32_t{byte}; };
  const auto got_number = [&] { return number; };
  const Case kCases[] = {
      {3, [&] { return VELK_EnableWatchDogTimer(kLong, &second); }, 64},
      {3, [&] { return VELK_EnableWatchDogTimer(kLong, &forever); }, 65535},
      {4, [] { return VELK_QueryIfTargetSupportAcoustic16level(kLong); }},
      {5, [] { return VELK_QueryIfTargetSupportAudioParam45Tap(kLong); }},
      {6, [] { return VELK_QueryIfTargetIsLowCostSingleBankFlash(kLong); }},
      {7, [&] { return VELK_QueryPMICID(kLong, &byte); }, 0, got_byte, 0xD4},
      {9, [&] { return VELK_SetLEDLightLevel(kLong, &seven); }, 7},
      {10, [&] { return VELK_SetVibratorOnOff(kLong, &seven); }, 7},
      {12, [] { return VELK_QueryIfTargetSupportWifiALC(kLong); }},
      {13, [&] { return VELK_QueryITC_PCL(kLong, &number); }, 0, got_number},
      {14, [] { return VELK_QueryIfTargetSupportDRC(kLong); }},
      {15, [] { return VELK_QueryIfBTPowerOn(kLong); }},
      {16, [&] { return VELK_SetMainSubLCDLightLevel(kLong, &levels); }, 0x0605},
      {17, [] { return VELK_Check_ULC_support(kLong); }},
      {18, [] { return VELK_Check_SmartPhoneModem_support(kLong); }},
      {20, [&] { return VELK_Util_SetTargetAssertCheckParas(kLong, &paras); }, 0x090807},
      {21, [&] { return VELK_Util_CheckIfTargetNVSecOn(kLong, &byte); }, 0, got_byte, 1},
      {22, [] { return VELK_Util_RebootToNormalMode(kLong, 65535); }, 4200},
      {23, [&] { return VELK_Util_QueryBTWiFiSingleAntennaCap(kLong, &byte); }, 0, got_byte, 1},
      {24, [] { return VELK_Util_SetAntennaPathToBT(kLong); }},
      {25, [] { return VELK_Util_SetAntennaPathToWiFi(kLong); }},
      {26, [&] { return VELK_Util_QueryTargetOptionInfo(kLong, &number); }, 0, got_number},
      {27, [&] { return VELK_Util_QueryTargetLimitedStateIndicator(kLong, &number); }, 0,
       got_number},
      {29, [&] { return VELK_Util_QueryDriveAvailableForFileSize(kLong, 123456, &word); }, 123456,
       [&] { return std::uint32_t{word}; }, 0xC3D4},
      {30, [&] { return VELK_Util_QueryMaxControlBuffer(kLong, &number); }, 0, got_number},
      {31, [&] { return VELK_Util_QueryAdcModuleSupport(kLong, &byte); }, 0, got_byte, 0xD4},
      {32, [&] { return VELK_Util_QueryRtcModuleSupport(kLong, &byte); }, 0, got_byte, 0xD4},
      {33, [&] { return VELK_Util_QueryTstVelkTraceMode(kLong, &byte); }, 0, got_byte, 0xD4},
      {34, [] { return VELK_Util_EnableTstVelkTraceMode(kLong, 3); }, 3},
      {35, [&] { return VELK_Util_QueryCurrentModemMode(0, kLong, &byte); }, 0, got_byte, 0xD4},
  };
  for (const Case& row : kCases) {
    SCOPED_TRACE(row.operation);
    for (const std::uint32_t status : {0, 5}) {
      byte = word = number = 0;
      phone_.ForgetRequests();
      phone_.On(FT_UTILITY_COMMAND_CNF, row.operation)
          .Set("result.value32", 0xA1B2C3D4)
          .Set("status", status);
      EXPECT_EQ(row.call(), status == 0 ? VELK_SUCCESS : VELK_FAILED);
      EXPECT_EQ(phone_.WaitForRequest(FT_UTILITY_COMMAND_REQ, row.operation).Get("cmd.value32"),
                row.sent);
      if (row.received != nullptr) {
        EXPECT_EQ(row.received(), row.value) << "also when the target refuses";
      }
    }
  }
}

TEST_F(UtilityTest, TellsWhetherTheLibraryIsNewEnough) {
  const VelkRequiredVersion_Req own{1, 77, 77, 77};
  VelkRequiredVersion_Cnf cnf{};
  EXPECT_EQ(VELK_Util_CheckTargetRequiredVersion(kLong, &own, &cnf), VELK_SUCCESS);
  EXPECT_EQ(
      phone_.WaitForRequest(FT_UTILITY_COMMAND_REQ, FT_UTILCMD_CHECK_TARGET_VELK_REQUIRED_VERS)
          .Get("cmd.required_version.major_version"),
      kLibraryVersion.major);
  EXPECT_EQ(cnf.fulfilled, 1);
  phone_.On(FT_UTILITY_COMMAND_CNF, FT_UTILCMD_CHECK_TARGET_VELK_REQUIRED_VERS).Peer("");
  EXPECT_EQ(VELK_Util_CheckTargetRequiredVersion(kLong, &own, &cnf),
            VELK_REQUIRED_VERSION_MISMATCH);
  EXPECT_EQ(VELK_Util_CheckTargetRequiredVersion(kLong, nullptr, &cnf), VELK_INVALID_ARGUMENTS);
}

TEST_F(UtilityTest, KnowsVoltagesWithoutTheTarget) {
  VelkVpaVoltageList list;
  EXPECT_EQ(VELK_Util_QueryVpaVoltageList(0, &list), VELK_SUCCESS);
  EXPECT_EQ(list.count, 55u);
  EXPECT_EQ(list.level[0], -8);
  EXPECT_EQ(list.voltage[54], 5500000u);
  EXPECT_EQ(list.level[54], 100);
  EXPECT_EQ(VELK_Util_QueryVpaVoltageList(0, nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(UtilityTest, AsksWhetherTheTargetKnowsAFunction) {
  struct Case {
    const char* function;
    VELK_RESULT result;
  } constexpr kCases[] = {
      {"VELK_BB_RegRead_r", VELK_SUCCESS},
      {"VELK_BB_RegRead", VELK_SUCCESS},
      {"VELK_Util_QueryCurrentModemMode", VELK_SUCCESS},
      {"VELK_Util_QueryVpaVoltageList_r", VELK_NOT_IMPLEMENTED},
      {"VELK_StartTimer_r", VELK_INVALID_ARGUMENTS},
      {"VELK_BB_Reg", VELK_INVALID_ARGUMENTS},
      {"VELK_VerifySla", VELK_INVALID_ARGUMENTS},  // there is only the form with a handle
      {"VELK_Util_QueryCurrentModemMode_r", VELK_INVALID_ARGUMENTS},
      {"VELK_File_Operation_GetFileSize_r", VELK_INVALID_ARGUMENTS},
      {"", VELK_INVALID_ARGUMENTS},
      {nullptr, VELK_INVALID_ARGUMENTS},
  };
  for (const auto& [function, result] : kCases) {
    EXPECT_EQ(VELK_QueryIfFunctionSupportedByTarget(kLong, function), result)
        << (function != nullptr ? function : "null");
  }
  // Over MIPC there are commands that are no messages.
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  VELK_ConnectModemRequest request = RequestFor(phone_);
  request.md_srv = VELK_MODEM_SRV_MIPC;
  ASSERT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_SUCCESS);
  EXPECT_EQ(VELK_QueryIfFunctionSupportedByTarget(kLong, "VELK_File_Operation_GetFileSize_r"),
            VELK_SUCCESS);
}

TEST_F(UtilityTest, SendsNothingWithoutItsArguments) {
  phone_.ForgetRequests();
  EXPECT_EQ(VELK_QueryPMICID(kLong, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_SetLEDLightLevel(kLong, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_EnableWatchDogTimer(kLong, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_Util_QueryMaxControlBuffer_r(32, kLong, nullptr), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_QueryIfBTPowerOn(kLong), VELK_SUCCESS);
  EXPECT_EQ(phone_.Requests().size(), 1u);
}

TEST_F(UtilityTest, WaitsJustTheDebugTimeWhileTheModemTraces) {
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  VELK_ConnectModemRequest request = RequestFor(phone_);
  request.trace_para.mode = 1;
  ASSERT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_SUCCESS);
  VELK_SetAPITimoutValue(0, 20);
  phone_.On(FT_UTILITY_COMMAND_CNF, FT_UTILCMD_CHECK_IF_BT_POWERON).After(std::chrono::seconds(60));
  EXPECT_EQ(VELK_QueryIfBTPowerOn(100'000), VELK_TIMEOUT);
}

TEST_F(UtilityTest, MeasuresHowLongAnswersTake) {
  std::uint32_t ms = 1;
  std::uint16_t requests = 1;
  EXPECT_EQ(VELK_StartTimer(), VELK_SUCCESS);
  EXPECT_EQ(VELK_GetLastTransactionTime(&ms), VELK_SUCCESS) << "and it counts as no request";
  EXPECT_EQ(VELK_GetProcessTime(&ms, &requests), VELK_SUCCESS);
  EXPECT_EQ(ms + requests, 0u);
  phone_.On(FT_UTILITY_COMMAND_CNF, FT_UTILCMD_QUERY_PMIC_ID).After(std::chrono::milliseconds(20));
  std::uint8_t id;
  EXPECT_EQ(VELK_QueryPMICID(kLong, &id), VELK_SUCCESS);
  EXPECT_EQ(VELK_GetLastTransactionTime(&ms), VELK_SUCCESS);
  EXPECT_GE(ms, 19u);
  EXPECT_EQ(VELK_StopTimer(), VELK_SUCCESS);
  EXPECT_EQ(VELK_QueryPMICID(kLong, &id), VELK_SUCCESS);
  std::uint32_t all;
  EXPECT_EQ(VELK_GetProcessTime(&all, &requests), VELK_SUCCESS);
  EXPECT_EQ(all, ms);
  EXPECT_EQ(requests, 1);

  EXPECT_EQ(VELK_StartTimer(), VELK_SUCCESS);
  const std::uint32_t begin = sys::TickCount();
  for (int i = 0; i < 300; ++i) VELK_QueryIfBTPowerOn(kLong);
  const std::uint32_t taken = sys::TickCount() - begin;
  EXPECT_EQ(VELK_GetProcessTime(&all, &requests), VELK_SUCCESS);
  EXPECT_GT(all, taken / 4) << "though hardly any takes a millisecond";
}

}  // namespace
