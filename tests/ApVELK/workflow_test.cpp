// What all commands of the application processor share.
#include "ApVELK/workflow.h"

#include <vector>

#include "VelkHandle/handle_table.h"
#include "messages/ap/codes/message_ids.h"
#include "sp_velk/modem.h"
#include "support/connected_smartphone.h"
#include "support/heard.h"
#include "support/recorded_trace.h"

namespace {

using enum ap_id::ApMessage;

using namespace std::string_literals;

using ApWorkflowTest = ConnectedSmartphone;
using ApWorkflowThreads = ConnectedSmartphone;

constexpr Message kState = ApCommand(147, 148, 11, nullptr);

TEST_F(ApWorkflowTest, LeavesTheRecordAloneWithoutAGoodStatus) {
  const MODEM_GET_EEINFO_REQ req{};
  MODEM_GET_EEINFO_CNF cnf{"mine"};
  On(FT_MODEM_CNF).Set("status", 3).Then().CutMessage(16).Then().Silent();
  EXPECT_EQ(SP_VELK_MODEM_Get_EEInfo(kLong, &req, &cnf), VELK_FAILED);
  EXPECT_EQ(SP_VELK_MODEM_Get_EEInfo(kLong, &req, &cnf), VELK_FAILED) << "without a status";
  EXPECT_EQ(SP_VELK_MODEM_Get_EEInfo(0, &req, &cnf), VELK_TIMEOUT);
  EXPECT_STREQ(cnf.buffer, "mine");
}

TEST_F(ApWorkflowTest, SendsDataUpToItsLimit) {
  std::string data(61440, 'x');
  EXPECT_EQ(Exchange(0, "Send", kState).PutPeerBytes(data).Wait(Exactly(kLong)), VELK_SUCCESS);
  EXPECT_TRUE(Sent(FT_MODEM_REQ).peer == "\x00\xF0\x01\0\0\0\x01\0"s + data);
  data += 'x';
  EXPECT_EQ(Exchange(0, "Send", kState).PutPeerBytes(data).Wait(Exactly(kLong)), 37);
}

TEST_F(ApWorkflowTest, ReportsConfirmsThatNobodyWaitsFor) {
  static Heard<int> errors;
  SP_VELK_Init_r(0, [](VELK_CNF_ERR_CODE code) { errors.Add(code); });
  for (const std::string& local : {"\x01\0\x94\0\0\0\0\0"s, "\x01\0\xFF\x7F"s, "\x01"s}) {
    phone_.Send({kToAp, 0, local, {}});
  }
  EXPECT_EQ(errors.Await(3), (std::vector{1, 1, 2}));
}

TEST_F(ApWorkflowTest, KeepsKeysOutOfTheTrace) {
  RecordedTrace trace;
  const auto is_shown = [&](char id) {
    phone_.Send({kToAp, 0, "\x01\0"s + id + "\0\xC0\xFF\xEE"s, "\0\0\0\0\0\0\0\0\xC0\xFF\xEE"s});
    const std::string request = "\0\0"s + id + "\0\xC0\xFF\xEE"s;
    Exchange(0, "Send", ApMessage(static_cast<std::uint8_t>(id))).PutMessage(request, {}).Send();
    EXPECT_EQ(SP_VELK_WaitForTargetReady(kLong, 1), VELK_SUCCESS);
    return trace.Take().find("C0 FF EE") != std::string::npos;
  };
  for (const int id : {22, 23, 24, 25, 94, 95, 96, 97, 145, 146, 153, 154, 155, 156, 175, 176}) {
    EXPECT_FALSE(is_shown(static_cast<char>(id))) << id;
  }
  EXPECT_TRUE(is_shown(21));
}

TEST_F(ApWorkflowThreads, LosesNoNotificationRightBehindAnAnswer) {
  constexpr int kNotifications = 50;
  std::vector<int> wanted;
  {
    simulator::Script script = On(FT_MODEM_CNF);
    for (int number = 0; number < kNotifications; ++number) {
      script.Also().Set("result.get_modem_mode_cnf.mode", number);
      wanted.push_back(number);
    }
  }
  Heard<int> heard;
  Subscription subscription;
  const VELK_RESULT result = Exchange(0, "Listen", kState)
                                 .Wait(Exactly(kLong))
                                 .ListenOn(subscription, [&](const Answer& answer) {
                                   int number;
                                   answer.Get("result.get_modem_mode_cnf.mode", &number);
                                   heard.Add(number);
                                 });
  ASSERT_EQ(result, VELK_SUCCESS);
  EXPECT_EQ(heard.Await(kNotifications), wanted);
  SP_VELK_DisconnectInVelkMode();  // no callback runs afterwards
}

}  // namespace
