// Each way to fail, for each way in which the radios carry a command with a result.
#include <gtest/gtest.h>

#include <future>
#include <string>

#include "support/connected_phone.h"
#include "velk/rf_3g.h"
#include "velk/rf_lte.h"
#include "velk/rf_mmrf.h"
#include "velk/rf_nr.h"

namespace {

constexpr std::uint32_t kLong = 10000;  // ms, for what must not end by the time-out
constexpr std::uint32_t kShort = 30;

struct Form {
  const char* name;
  std::uint16_t request;
  std::uint32_t code;
  // `mark` is a number that the call takes from a good answer, and leaves alone otherwise.
  VELK_RESULT (*call)(std::uint32_t ms_timeout, int* mark);
  std::size_t mark_offset;  // in the message, or in the data after it where there are some
  std::size_t peer_size;
  VELK_RESULT failed, unsupported, timeout, canceled;
  const char* verdict = "result";
  bool whole_peer = true;  // else data shorter than their header count as none
};

void PrintTo(const Form& form, std::ostream* out) { *out << form.name; }

template <class Result, class Call, class Number>
VELK_RESULT Marked(Call call, Number Result::*member, int* mark) {
  Result result{};
  result.*member = *mark;
  const VELK_RESULT code = call(&result);
  *mark = result.*member;
  return code;
}

const Form kForms[] = {
    // Its verdict is a part of the result.
    {"Wcdma", 67, 43,
     [](std::uint32_t ms, int* mark) {
       return Marked([&](auto cnf) { return VELK_3Grf_GetRfTemperature(ms, 1, cnf); },
                     &URfTestResultRfTemperature::sum, mark);
     },
     16, 0, VELK_SUCCESS, VELK_SUCCESS, VELK_TIMEOUT, VELK_CANCELED, "param.ok", false},
    {"LteByPath", 91, 17,
     [](std::uint32_t ms, int* mark) {
       const ERfTestCmdRSSI cmd{};
       return Marked([&](auto result) { return VELK_ERf_Rssi(&cmd, ms, result); },
                     &ERfTestResultRSSI::num_freq, mark);
     },
     0, 290, VELK_FAILED, VELK_FAILED, VELK_TIMEOUT, VELK_CANCELED, "param.result"},
    // Its answer has no verdict, and it doesn't tell failures apart.
    {"LteGeneric", 91, 13,
     [](std::uint32_t ms, int* mark) {
       return Marked([&](auto result) { return VELK_ERf_GetAfcSetting(ms, result); },
                     &ERfFreqAdjustTable::capid, mark);
     },
     0, 8, VELK_SUCCESS, VELK_SUCCESS, VELK_FAILED, VELK_FAILED, "param.result"},
    {"Nr", 101, 11,
     [](std::uint32_t ms, int* mark) {
       const NRfTestCmd_GetDlFreqV7 req{};
       return Marked([&](auto cnf) { return VELK_NRf_GetPuschTxDLFreq_V7_r(0, ms, &req, cnf); },
                     &NRfTestResult_GetDlFreqV7::dlFreq, mark);
     },
     36, 0, VELK_FAILED, VELK_NOT_IMPLEMENTED, VELK_TIMEOUT, VELK_CANCELED},
    {"MultiModeByPath", 95, 88,
     [](std::uint32_t ms, int* mark) {
       return Marked([&](auto result) { return VELK_MMRf_AfcAacCal(ms, result); },
                     &MMRfTestResultAfcAacCal::Aac, mark);
     },
     16, 0, VELK_FAILED, VELK_NOT_IMPLEMENTED, VELK_TIMEOUT, VELK_CANCELED},
    {"MultiModeRaw", 95, 237,
     [](std::uint32_t ms, int* mark) {
       const MMRfTestCmd_En_RssiV8 req{};
       return Marked([&](auto result) { return VELK_MMRf_EN_Rssi_V8_r(0, ms, &req, result); },
                     &MMRfTestResult_En_RssiV8::num_freq, mark);
     },
     0, 76, VELK_FAILED, VELK_NOT_IMPLEMENTED, VELK_TIMEOUT, VELK_CANCELED},
};

class RadioFailureTest : public ConnectedPhone, public testing::WithParamInterface<Form> {
 protected:
  void SetUp() override {
    ConnectedPhone::SetUp();
    VELK_SetAPITimoutValue(kShort, kShort);
  }
  simulator::Script On() { return phone_.On(form_.request, form_.code); }
  // Makes the answer a good one.
  simulator::Script::Step With(char mark) const {
    return [form = form_, mark](const simulator::Message&, simulator::Answer& answer) {
      answer.message.Set(form.verdict, 1);
      std::string payload(form.peer_size, '\0');
      (payload.empty() ? answer.message.local : payload).at(form.mark_offset) = mark;
      answer.message.SetPayload(payload);
    };
  }
  VELK_RESULT Call(std::uint32_t ms_timeout) { return form_.call(ms_timeout, &mark_); }

  const Form form_ = GetParam();
  int mark_ = 9;
};

TEST_P(RadioFailureTest, FollowsTheVerdictOfTheTarget) {
  for (const std::uint32_t verdict : {0, 2, 3}) {
    const VELK_RESULT wanted = verdict == 2 ? form_.unsupported : form_.failed;
    On().Do(With(5)).Result(verdict);
    EXPECT_EQ(Call(kLong), wanted) << verdict;
    EXPECT_EQ(mark_, wanted == VELK_SUCCESS ? 5 : 9) << verdict;
  }
}

TEST_P(RadioFailureTest, TakesNoAnswerButItsOwn) {
  On().Silent();
  EXPECT_EQ(Call(kShort), form_.timeout);
  On().Do(With(5)).WithToken(0x1234);
  EXPECT_EQ(Call(kShort), form_.timeout);
  On().Do(With(5)).Set("type", 1);
  EXPECT_EQ(Call(kShort), form_.timeout);

  // The bad one comes first, so the call has seen it when it ends.
  On().Do(With(5)).CutPeer(7).Also().Do(With(6));
  EXPECT_EQ(mark_, 9);
  EXPECT_EQ(Call(kLong), VELK_SUCCESS);
  EXPECT_EQ(mark_, form_.whole_peer ? 6 : 5) << "data shorter than their header";
}

TEST_P(RadioFailureTest, GivesALateAnswerToNobody) {
  On().Do(With(5)).Then().Do(With(6));
  phone_.Hold();
  EXPECT_EQ(Call(kShort), form_.timeout);
  EXPECT_EQ(mark_, 9);
  auto next = std::async(std::launch::async, [&] { return Call(kLong); });
  phone_.WaitForRequest(form_.request, form_.code, 2);
  phone_.Release();
  EXPECT_EQ(next.get(), VELK_SUCCESS);
  EXPECT_EQ(mark_, 6);
}

TEST_P(RadioFailureTest, EndsWhenItIsCanceled) {
  On().Silent();
  auto call = std::async(std::launch::async, [&] { return Call(10 * kLong); });
  phone_.WaitForRequest(form_.request, form_.code);
  VELK_CancelAllBlockingCall_r(0);
  EXPECT_EQ(call.wait_for(std::chrono::milliseconds(kLong)), std::future_status::ready);
  EXPECT_EQ(call.get(), form_.canceled);
  EXPECT_EQ(mark_, 9);
}

INSTANTIATE_TEST_SUITE_P(Forms, RadioFailureTest, testing::ValuesIn(kForms),
                         testing::PrintToStringParamName());

}  // namespace
