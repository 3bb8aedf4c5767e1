#include "ApVELK/GPS/unexported.h"

#include <atomic>
#include <future>
#include <thread>

#include "ApVELK/radio_fixture.h"
#include "System/wait.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/ap/codes/wireless.h"
#include "sp_velk/gps.h"

namespace {

using enum ap_id::ApMessage;
using enum ap::ApGpsOperation;

using GpsThreads = RadioFixture<82>;

void OnAck(const GPS_ACK_BUF* ack, int16_t, void* user) {
  g_heard.Add(std::string(ack->buff, ack->len) + std::to_string(*static_cast<uint32_t*>(user)));
}

auto Sentence(const std::string& text, int driver_status = 1) {
  return [=](simulator::Message& report) {
    report.Set("gps_status", driver_status);
    report.Set("result.len", std::ssize(text));
    report.Set("result.buff", text);
  };
}

TEST_F(GpsThreads, CarriesEveryMemberAndChecksLengthsAndDriver) {
  Row({"SP_VELK_GPS_Open", 0, kNoSupportRow}, SP_VELK_GPS_Open);
  Row({"SP_VELK_GPS_Close", 1, kNoSupportRow}, SP_VELK_GPS_Close);
  Row({"SP_VELK_GPS_Stop", 3, kNoSupportRow}, SP_VELK_GPS_Stop);
  const auto send = [](unsigned ms, auto req, auto cnf) {
    return SP_VELK_GPS_SendCommand(ms, req, cnf, nullptr);
  };
  Row({"SP_VELK_GPS_SendCommand", 2, kNoSupportRow}, send, Put<GPS_CMD>("cmd"),
      Get<GPS_ACK_BUF>("result"));

  GPS_CMD command{1025, {}};
  GPS_ACK_BUF ack{};
  EXPECT_EQ(send(kLong, &command, &ack), VELK_INVALID_ARGUMENTS);
  command.len = 0;
  On(FT_GPS_REQ, GPS_OP_SEND_CMD)
      .Set("result.len", 5000)
      .Then()
      .Set("gps_status", 0)
      .Then()
      .Set("status", 1);
  EXPECT_EQ(send(kLong, &command, &ack), VELK_SUCCESS);
  EXPECT_EQ(send(kLong, &command, &ack), VELK_FAILED);
  EXPECT_EQ(send(kLong, &command, &ack), VELK_FAILED);
  EXPECT_EQ(ack.len, 1024u);
  On(FT_GPS_REQ, GPS_OP_OPEN).Set("gps_status", 0);
  EXPECT_EQ(SP_VELK_GPS_Open(kLong), VELK_FAILED);
}

TEST_F(GpsThreads, DeliversSentencesAfterTheCallAndAfterItsTimeout) {
  const GPS_CMD command{};
  GPS_ACK_BUF ack;
  On(FT_GPS_REQ, GPS_OP_SEND_CMD).Set("result.len", 2).Then().Silent();
  EXPECT_EQ(SP_VELK_GPS_SendCommand(kLong, &command, &ack, OnAck), VELK_SUCCESS);
  Texts wanted{"$P0"};
  Report(Sent(FT_GPS_REQ), Sentence(""));
  Report(Sent(FT_GPS_REQ), Sentence("failed", 0));
  for (int i = 0; i < 300; ++i) {
    Report(Sent(FT_GPS_REQ), Sentence(std::to_string(i)));
    wanted.push_back(std::to_string(i) + "0");
  }
  EXPECT_EQ(g_heard.Await(wanted.size()), wanted);

  static uint32_t user = 7;
  EXPECT_EQ(SP_VELK_GPS_SendCommandMultiThread(0, &command, &ack, OnAck, &user), VELK_TIMEOUT);
  Report(Sent(FT_GPS_REQ, GPS_OP_SEND_CMD, 1), Sentence("replaced"));
  Report(Sent(FT_GPS_REQ, GPS_OP_SEND_CMD, 2), Sentence("late"));
  EXPECT_EQ(g_heard.Await(1), Texts{"late7"});

  const simulator::Message last = Sent(FT_GPS_REQ, GPS_OP_SEND_CMD, 2);
  SP_VELK_DisconnectInVelkMode();
  On(FT_GPS_REQ, GPS_OP_SEND_CMD).Set("result.len", 0).Also().Do([&](auto&, auto& next) {
    Sentence("new")(next.message);
  });
  EXPECT_EQ(SP_VELK_GPS_Open(kLong), VELK_SUCCESS);
  Report(last, Sentence("of the last connection"));
  EXPECT_EQ(SP_VELK_GPS_SendCommand(kLong, &command, &ack, OnAck), VELK_SUCCESS);
  EXPECT_EQ(g_heard.Await(1), Texts{"new0"});
}

// Its caller may have freed what its callback works with.
TEST_F(GpsThreads, GiveNothingToACommandThatWasCancelled) {
  const GPS_CMD command{};
  GPS_ACK_BUF ack;
  static uint32_t kept = 1, freed = 2;
  On(FT_GPS_REQ, GPS_OP_SEND_CMD).Set("result.len", 0).Then().Silent();
  ASSERT_EQ(SP_VELK_GPS_SendCommandMultiThread(kLong, &command, &ack, OnAck, &kept), VELK_SUCCESS);
  const simulator::Message first = Sent(FT_GPS_REQ);
  std::jthread receiver([&](const std::stop_token& stop) {
    for (; !stop.stop_requested(); sys::Sleep(1)) Report(first, Sentence("."));
  });
  for (std::size_t count = 2; count < 5; ++count) {
    auto next = std::async(std::launch::async, [&] {
      return SP_VELK_GPS_SendCommandMultiThread(kLong, &command, &ack, OnAck, &freed);
    });
    Sent(FT_GPS_REQ, GPS_OP_SEND_CMD, count);
    SP_VELK_CancelAllBlockingCall();
    EXPECT_EQ(next.get(), VELK_CANCELED);
  }
  receiver.request_stop();
  receiver.join();
  Report(first, Sentence("last"));
  Texts heard;
  do {
    heard = g_heard.Await(1);
    ASSERT_FALSE(heard.empty());
    for (const std::string& text : heard) EXPECT_TRUE(text.ends_with('1')) << text;
  } while (heard.back() != "last1");
}

TEST_F(GpsThreads, GiveTheNextCommandNoSentenceOfTheOneBefore) {
  const GPS_CMD command{};
  GPS_ACK_BUF ack;
  static uint32_t first = 1, second = 2;
  static std::atomic<bool> is_busy, may_end;
  is_busy = may_end = false;
  const auto slow = [](const GPS_ACK_BUF* sentence, int16_t token, void* user) {
    for (is_busy = true; !may_end; sys::Sleep(1)) {
    }
    OnAck(sentence, token, user);
  };
  On(FT_GPS_REQ, GPS_OP_SEND_CMD).Set("result.len", 0);
  ASSERT_EQ(SP_VELK_GPS_SendCommandMultiThread(kLong, &command, &ack, slow, &first), VELK_SUCCESS);
  for (const char* const text : {"heard", "queued"}) Report(Sent(FT_GPS_REQ), Sentence(text));
  while (!is_busy) sys::Sleep(1);
  ASSERT_EQ(SP_VELK_GPS_SendCommandMultiThread(kLong, &command, &ack, OnAck, &second),
            VELK_SUCCESS);
  Report(Sent(FT_GPS_REQ, GPS_OP_SEND_CMD, 2), Sentence("new"));
  may_end = true;
  EXPECT_EQ(g_heard.Await(2), (Texts{"heard1", "new2"}));
}

}  // namespace
