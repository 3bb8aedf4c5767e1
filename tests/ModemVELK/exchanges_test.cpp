// Every function that sends one request and gets one answer, in both its forms: what it sends, and
// what it makes of the answer.
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <type_traits>
#include <vector>

#include "CommonUtility/library_info.h"
#include "support/bytes.h"
#include "support/connected_phone.h"
#include "velk/baseband.h"
#include "velk/utility.h"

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
      {"VELK_QueryLocalTime", Forms(VELK_QueryLocalTime, VELK_QueryLocalTime_r, kLong, Record()),
       14, "0B", "0B 00 00 00 01 02 03 04 05 06 07 00 00 00 00 00", "01 02 03 04 05 06 07"},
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

class ExchangesTest : public ConnectedPhone {
 protected:
  static constexpr std::size_t kHeader = 8;

  void Answers(const Exchange& row, const std::function<void(simulator::Script&)>& spoil = {}) {
    simulator::Script script = phone_.On(row.request);
    if (spoil) spoil(script.Local(kHeader, Bytes(row.answer)));
    script.Local(kHeader, Bytes(row.answer));
  }

  void Expect(const Exchange& row, const Call& call) {
    std::string record;
    EXPECT_EQ(call(&record), row.result);
    EXPECT_EQ(Hex(record.substr(0, Bytes(row.received).size())), Hex(Bytes(row.received)));
  }
};

TEST_F(ExchangesTest, SendAndReceiveWhatTheyShould) {
  for (const Exchange& row : Exchanges()) {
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
  for (const Exchange& row : Exchanges()) {
    for (std::size_t length = 0; length < kHeader + Bytes(row.answer).size(); ++length) {
      SCOPED_TRACE(std::string(row.function) + " " + std::to_string(length));
      Answers(row, [length](simulator::Script& script) { script.CutMessage(length).Also(); });
      Expect(row, row.forms.back());
    }
  }
}

}  // namespace
