// Every function that sends one request and gets one answer, in both its forms: what it sends, and
// what it makes of the answer.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <iterator>
#include <string>
#include <type_traits>
#include <vector>

#include "VelkHandle/library_info.h"
#include "support/bytes.h"
#include "support/connected_phone.h"

namespace {

constexpr unsigned kLong = 10000;  // ms, for what must not end by the time-out

// In the place of a call's argument: the caller's record, which the answer fills.
struct Record {};

template <class Argument, class Value>
Argument Pass(const Value& value, std::string* record) {
  if constexpr (std::is_same_v<Value, Record>) {
    record->assign(sizeof(std::remove_pointer_t<Argument>), '\xEE');
    return reinterpret_cast<Argument>(record->data());
  } else if constexpr (std::is_pointer_v<Argument>) {
    return &value;
  } else {
    return value;
  }
}

using Call = std::function<VELK_RESULT(std::string* record)>;

template <class... Arguments, class... Values>
Call Bind(VELK_RESULT (*function)(Arguments...), Values... values) {
  return [=](std::string* record) { return function(Pass<Arguments>(values, record)...); };
}

// With a handle, and with the default handle if there is such a form.
template <class Function, class... Values>
std::vector<Call> Forms(Function function, Values... values) {
  return {Bind(function, 0, values...)};
}
template <class Plain, class Function, class... Values>
requires std::is_function_v<std::remove_pointer_t<Function>> std::vector<Call> Forms(
    Plain plain, Function function, Values... values) {
  return {Bind(plain, values...), Bind(function, 0, values...)};
}

struct Exchange {
  const char* function;
  std::vector<Call> forms;
  std::uint16_t request;
  std::string sent;      // behind the header, without the zeros at the end
  std::string answer;    // behind the header
  std::string received;  // in the caller's record
  VELK_RESULT result = VELK_SUCCESS;
};

std::string OwnVersion() {
  const auto& [major, minor, build, revision] = kLibraryVersion;
  const std::uint32_t number = major << 24 | minor << 16 | build;
  return Hex({reinterpret_cast<const char*>(&number), sizeof number});
}

// A small command: its operation code, then its arguments; in the answer, its value and its status.
Exchange Utility(const char* function, std::vector<Call> forms, char operation, const char* sent,
                 std::string value = "", std::string received = "",
                 VELK_RESULT result = VELK_SUCCESS, char status = 0) {
  const std::string code = Hex({&operation, 1}) + "00 00 00 ";
  value = Bytes(value);
  value.resize(8);
  return {function,
          std::move(forms),
          14,
          code + sent,
          code + Hex(value) + Hex({&status, 1}) + "00 00 00",
          received,
          result};
}

std::vector<Exchange> UtilityCommands() {
  const VelkRequiredVersion_Req version{0, 1, 2, 3};
  const VelkLcdLightLevel light{3, 4};
  const VelkAssertCheckParas paras{{5, 6, 7}};
  const std::uint8_t level = 9;
  const std::uint32_t ms = 1000, most = UINT32_MAX;
#define FORMS(function, ...) \
#function, Forms(function, function##_r, kLong __VA_OPT__(, ) __VA_ARGS__)
  return {
      Utility(FORMS(VELK_EnableWatchDogTimer, ms), 3, "40"),
      Utility(FORMS(VELK_EnableWatchDogTimer, most), 3, "FF FF"),
      Utility(FORMS(VELK_QueryIfTargetSupportAcoustic16level), 4, ""),
      Utility(FORMS(VELK_QueryIfTargetSupportAudioParam45Tap), 5, ""),
      Utility(FORMS(VELK_QueryIfTargetIsLowCostSingleBankFlash), 6, "", "", "", VELK_FAILED, 1),
      Utility(FORMS(VELK_QueryPMICID, Record()), 7, "", "58", "58"),
      Utility(FORMS(VELK_SetLEDLightLevel, level), 9, "09"),
      Utility(FORMS(VELK_SetVibratorOnOff, level), 10, "09"),
      Utility(FORMS(VELK_QueryLocalTime, Record()), 11, "", "01 02 03 04 05 06 07",
              "01 02 03 04 05 06 07"),
      Utility(FORMS(VELK_QueryIfTargetSupportWifiALC), 12, ""),
      Utility(FORMS(VELK_QueryITC_PCL, Record()), 13, "", "01 02 03 04", "01 02 03 04"),
      Utility(FORMS(VELK_QueryIfTargetSupportDRC), 14, ""),
      Utility(FORMS(VELK_QueryIfBTPowerOn), 15, ""),
      Utility(FORMS(VELK_SetMainSubLCDLightLevel, light), 16, "03 04"),
      Utility(FORMS(VELK_Check_ULC_support), 17, ""),
      Utility(FORMS(VELK_Check_SmartPhoneModem_support), 18, ""),
      Utility(FORMS(VELK_Util_CheckTargetRequiredVersion, version, Record()), 19,
              "00 00 00 00 01 00 00 00 02 00 00 00 03", "", "00", VELK_REQUIRED_VERSION_MISMATCH),
      Utility(FORMS(VELK_Util_SetTargetAssertCheckParas, paras), 20, "05 06 07"),
      Utility(FORMS(VELK_Util_CheckIfTargetNVSecOn, Record()), 21, "", "80", "01"),
      Utility(FORMS(VELK_Util_RebootToNormalMode, std::uint16_t{65535}), 22, "68 10"),
      Utility(FORMS(VELK_Util_QueryBTWiFiSingleAntennaCap, Record()), 23, "", "02", "01"),
      Utility(FORMS(VELK_Util_SetAntennaPathToBT), 24, ""),
      Utility(FORMS(VELK_Util_SetAntennaPathToWiFi), 25, ""),
      Utility(FORMS(VELK_Util_QueryTargetOptionInfo, Record()), 26, "", "01 02 03 04",
              "01 02 03 04", VELK_FAILED, 5),
      Utility(FORMS(VELK_Util_QueryTargetLimitedStateIndicator, Record()), 27, "", "01 02 03 04",
              "01 02 03 04"),
      Utility(FORMS(VELK_Util_QueryDriveAvailableForFileSize, std::uint32_t{0x1234}, Record()), 29,
              "34 12", "43 00", "43 00"),
      Utility(FORMS(VELK_Util_QueryMaxControlBuffer, Record()), 30, "", "00 80", "00 80"),
      Utility(FORMS(VELK_Util_QueryAdcModuleSupport, Record()), 31, "", "01", "01"),
      Utility(FORMS(VELK_Util_QueryRtcModuleSupport, Record()), 32, "", "01", "01"),
      Utility(FORMS(VELK_Util_QueryTstVelkTraceMode, Record()), 33, "", "02", "02"),
      Utility(FORMS(VELK_Util_EnableTstVelkTraceMode, std::uint8_t{2}), 34, "02"),
      Utility("VELK_Util_QueryCurrentModemMode",
              Forms(VELK_Util_QueryCurrentModemMode, kLong, Record()), 35, "", "02", "02"),
  };
#undef FORMS
}

std::vector<Exchange> Exchanges() {
  const RegRead_Req read{0x80000010};
  const RegWrite_Req write{0x80000010, 0x1234};
  const ADCMeaData_Req measure{3, 500};
  return {
      {"VELK_BB_RegRead_Ex", Forms(VELK_BB_RegRead_Ex, VELK_BB_RegRead_Ex_r, kLong, read, Record()),
       2, "10 00 00 80", "34 12 00 00", "34 12 00"},
      {"VELK_BB_RegWrite_Ex",
       Forms(VELK_BB_RegWrite_Ex, VELK_BB_RegWrite_Ex_r, kLong, write, Record()), 4,
       "10 00 00 80 34 12", "05 00", "05", VELK_FAILED},
      {"VELK_BB_ADCGetMeaSumData_Ex",
       Forms(VELK_BB_ADCGetMeaSumData_Ex, VELK_BB_ADCGetMeaSumData_Ex_r, kLong, measure, Record()),
       6, "03 00 F4 01", "40 30 20 10 00 00 00 00", "40 30 20 10"},
      {"VELK_PMIC_RegRead", Forms(VELK_PMIC_RegRead, VELK_PMIC_RegRead_r, kLong, read, Record()),
       63, "10 00 00 80", "34 12 03 00", "34 12 03"},
      {"VELK_PMIC_RegWrite",
       Forms(VELK_PMIC_RegWrite, VELK_PMIC_RegWrite_r, kLong, write, Record()), 65,
       "10 00 00 80 34 12", "03 00", "03"},
      {"VELK_GetTargetRequiredVelkVer",
       Forms(VELK_GetTargetRequiredVelkVer, VELK_GetTargetRequiredVelkVer_r, Record()), 12,
       OwnVersion(), OwnVersion(), OwnVersion()},
      {"VELK_GetTargetRequiredVelkVer",
       Forms(VELK_GetTargetRequiredVelkVer, VELK_GetTargetRequiredVelkVer_r, Record()), 12,
       OwnVersion(), "FF FF 00 01", "FF FF 00 01", VELK_REQUIRED_VERSION_MISMATCH},
      {"VELK_GetTargetRequiredVelkVer",
       Forms(VELK_GetTargetRequiredVelkVer, VELK_GetTargetRequiredVelkVer_r, Record()), 12,
       OwnVersion(), "00 00 01 01", "00 00 01 01", VELK_REQUIRED_VERSION_MISMATCH},
      {"VELK_L4_SwitchVelkModeReady", Forms(VELK_L4_SwitchVelkModeReady_r, kLong, 1u), 99, "01",
       "01 00 00 00 00 00 00 00", ""},
      {"VELK_L4_SwitchVelkModeReady", Forms(VELK_L4_SwitchVelkModeReady_r, kLong, 1u), 99, "01",
       "01 00 00 00 04 00 00 00", "", VELK_L4C_SWITCH_RETRY},
      {"VELK_L4_SwitchVelkModeReady", Forms(VELK_L4_SwitchVelkModeReady_r, kLong, 0u), 99, "",
       "00 00 00 00 05 00 00 00", "", VELK_FAILED},
      {"VELK_GetSlaStatus", Forms(VELK_GetSlaStatus_r, kLong, Record()), 103, "", "02 00 01 00",
       "02 00 01 00"},
  };
}

std::vector<Exchange> AllExchanges() {
  std::vector<Exchange> all = Exchanges();
  std::ranges::move(UtilityCommands(), std::back_inserter(all));
  return all;
}

class ExchangesTest : public ConnectedPhone {
 protected:
  static constexpr std::size_t kHeader = 8;

  void Answers(const Exchange& row, const std::function<void(simulator::Script&)>& spoil = {}) {
    simulator::Script script = phone_.On(row.request);
    if (spoil) spoil(script.Local(kHeader, Bytes(row.answer)));
    script.Local(kHeader, Bytes(row.answer)).Do([](const auto&, simulator::Answer& answer) {
      answer.message.peer.clear();
    });
  }

  void Expect(const Exchange& row, const Call& call) {
    std::string record;
    EXPECT_EQ(call(&record), row.result);
    EXPECT_EQ(Hex(record.substr(0, Bytes(row.received).size())), Hex(Bytes(row.received)));
  }
};

TEST_F(ExchangesTest, SendAndReceiveWhatTheyShould) {
  for (const Exchange& row : AllExchanges()) {
    SCOPED_TRACE(row.function);
    Answers(row);
    for (const Call& call : row.forms) {
      phone_.ForgetRequests();
      Expect(row, call);
      std::string sent = phone_.WaitForRequest(row.request).local.substr(kHeader);
      sent.resize(sent.find_last_not_of('\0') + 1);
      std::string expected = Bytes(row.sent);
      expected.resize(expected.find_last_not_of('\0') + 1);
      EXPECT_EQ(Hex(sent), Hex(expected));
    }
  }
}

// Whatever the length at which an answer is cut: it isn't taken for one.
TEST_F(ExchangesTest, IgnoreAnswersThatAreCut) {
  for (const Exchange& row : AllExchanges()) {
    for (std::size_t length = 0; length < kHeader + Bytes(row.answer).size(); ++length) {
      SCOPED_TRACE(std::string(row.function) + " " + std::to_string(length));
      Answers(row, [length](simulator::Script& script) { script.CutMessage(length).Also(); });
      Expect(row, row.forms.back());
    }
  }
}

// The target is asked about the very request that the function sends.
TEST_F(ExchangesTest, AreKnownToTheSupportQuery) {
  for (const Exchange& row : AllExchanges()) {
    SCOPED_TRACE(row.function);
    const std::string name = std::string(row.function) + "_r";
    const bool has_row = name != "VELK_Util_QueryBTWiFiSingleAntennaCap_r";
    phone_.On(14, 0);
    phone_.ForgetRequests();
    const VELK_RESULT result = VELK_QueryIfFunctionSupportedByTarget(kLong, name.c_str());
    EXPECT_EQ(result, has_row ? VELK_SUCCESS : VELK_INVALID_ARGUMENTS);
    if (!has_row) continue;
    const simulator::Message question = phone_.WaitForRequest(14, 0);
    EXPECT_EQ(question.Get("cmd.CheckIfFuncExist.query_ft_msg_id"), row.request);
    EXPECT_EQ(question.Get("cmd.CheckIfFuncExist.query_op_code"),
              row.request == 14 ? Bytes(row.sent)[0] : 0);
  }
  phone_.On(14, 0).Set("status", 1);
  EXPECT_EQ(VELK_QueryIfFunctionSupportedByTarget(kLong, "VELK_QueryPMICID"), VELK_NOT_IMPLEMENTED);
  for (const char* name : {"", "VELK_StartTimer_r", "VELK_QueryPMICID_rr",
                           "VELK_File_Operation_GetFileSize_r", "no function"}) {
    EXPECT_EQ(VELK_QueryIfFunctionSupportedByTarget(kLong, name), VELK_INVALID_ARGUMENTS) << name;
  }
  EXPECT_EQ(VELK_QueryIfFunctionSupportedByTarget(kLong, nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(ExchangesTest, MeasureHowLongTheTargetTakes) {
  std::uint32_t ms = 7;
  std::uint16_t count = 7;
  EXPECT_EQ(VELK_StartTimer(), VELK_SUCCESS);
  EXPECT_EQ(VELK_GetLastTransactionTime(&ms), VELK_SUCCESS);
  EXPECT_EQ(ms, 0u);
  EXPECT_EQ(VELK_GetProcessTime(&ms, &count), VELK_SUCCESS);
  EXPECT_EQ(count, 0) << "asking adds nothing";
  phone_.On(14).After(std::chrono::milliseconds(20));
  EXPECT_EQ(VELK_QueryIfBTPowerOn(kLong), VELK_SUCCESS);
  EXPECT_EQ(VELK_GetLastTransactionTime(&ms), VELK_SUCCESS);
  EXPECT_GE(ms, 19u);
  EXPECT_EQ(VELK_QueryIfBTPowerOn(kLong), VELK_SUCCESS);
  EXPECT_EQ(VELK_StopTimer(), VELK_SUCCESS);
  EXPECT_EQ(VELK_QueryIfBTPowerOn(kLong), VELK_SUCCESS);
  EXPECT_EQ(VELK_GetProcessTime(&ms, &count), VELK_SUCCESS);
  EXPECT_EQ(count, 2);
  EXPECT_GE(ms, 38u);
}

TEST_F(ExchangesTest, AnswerWithoutTheTarget) {
  VelkVpaVoltageList list;
  EXPECT_EQ(VELK_Util_QueryVpaVoltageList(0, &list), VELK_SUCCESS);
  EXPECT_EQ(list.count, 55u);
  EXPECT_EQ(list.voltage[54], 5500000u);
  EXPECT_EQ(list.level[0], -8);
  EXPECT_EQ(list.level[54], 100);
  EXPECT_EQ(list.voltage[55], 0u);
}

TEST_F(ExchangesTest, CompareVersionsWithTheTarget) {
  VelkRequiredVersion_Req req{1, 9, 9, 9};
  VelkRequiredVersion_Cnf cnf{};
  phone_.On(14, 19).Peer(Bytes("80 00 00 00 01 00 00 00 02 00 00 00 03 00 00 00"));
  EXPECT_EQ(VELK_Util_CheckTargetRequiredVersion(kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(cnf.fulfilled, 1);
  EXPECT_EQ(cnf.build, 3u);
  const simulator::Message sent = phone_.WaitForRequest(14, 19);
  EXPECT_EQ(sent.Get("cmd.required_version.major_version"), kLibraryVersion.major);
  phone_.On(14, 19).Peer(Bytes("01 00 00 00 01 00 00 00 02 00 00 00 03 00 00"));
  EXPECT_EQ(VELK_Util_CheckTargetRequiredVersion(kLong, &req, &cnf), VELK_REQUIRED_VERSION_MISMATCH)
      << "it is cut";
}

}  // namespace
