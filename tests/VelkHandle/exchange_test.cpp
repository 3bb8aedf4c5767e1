// What commands of every kind ask of an exchange, with messages like those of the radio families.
#include "VelkHandle/exchange.h"

#include <gtest/gtest.h>

#include <array>
#include <cstring>
#include <functional>
#include <future>
#include <stdexcept>

#include "VelkHandle/confirm_dispatcher.h"
#include "occupied_handle.h"
#include "support/rf_messages.h"
#include "support/rf_records.h"

namespace {

using namespace std::string_view_literals;

extern const Processor kFake;
constexpr Message kRssi{91, 92, 17, &kFake};

// A target that answers each request before the call that sends it returns.
struct Target {
  std::unique_ptr<const CVelkPrimitive> layout = CVelkPrimitive::Bind(LoadRfMessages());
  modem::FT_ERF_TEST_REQ request{};
  std::string sent, sent_peer;
  std::string answer_peer;
  std::uint32_t result = 0;
  std::function<bool()> on_request = [] { return true; };  // false: the link is down
  bool silent = false;
};
Target* g_target;

bool TakeRequest(VELK_HANDLE& handle, const PrimitiveMessage& message,
                 std::uint32_t /*connection*/ = 0) {
  Target& target = *g_target;
  target.sent = message.local;
  target.sent_peer = message.peer;
  std::memcpy(&target.request, target.sent.data(),
              std::min(target.sent.size(), sizeof target.request));
  if (!target.on_request()) return false;
  if (target.silent) return true;
  modem::FT_ERF_TEST_CNF confirm{};
  confirm.header = target.request.header;
  confirm.header.id = 92;
  confirm.type = target.request.type;
  confirm.param.result = target.result;
  ConfirmDispatcher(&handle, kFake)
      .Internal_psCB(
          {{reinterpret_cast<const char*>(&confirm), sizeof confirm}, target.answer_peer});
  return true;
}

const Processor kFake = {.message_name = kModem.message_name,
                         .operation_name = kModem.operation_name,
                         .is_secret = kModem.is_secret,
                         .routes = kModem.routes,
                         .layout = [](VELK_HANDLE&) { return g_target->layout.get(); },
                         .send = TakeRequest};

template <class Struct>
std::string Peer(const Struct& data) {
  return std::string(sizeof(modem::peer_buff_struct), '\0') +
         std::string(reinterpret_cast<const char*>(&data), sizeof data);
}

class ExchangeTest : public OccupiedHandle {
 protected:
  void SetUp() override {
    OccupiedHandle::SetUp();
    ASSERT_NE(target_.layout, nullptr);
    g_target = &target_;
  }

  Target target_;
  const RssiCmd cmd_{.band = 7,
                     .num_freq = 1,
                     .dl_freq = {100},
                     .gain = {},
                     .path = {},
                     .reserved = 0,
                     .user = nullptr};
};

TEST_F(ExchangeTest, CarriesARecordInAUnionAndAnAnswerBehindTheMessage) {
  target_.answer_peer = Peer(modem::ERfTestResultRSSI{2, {-50, -60, 0, 0}});
  const auto measure = [&](RssiResult* result) -> VELK_RESULT {
    return Exchange(0, "Measure", kRssi)
        .Put("param.rssiRxParam", cmd_)
        .Wait(Exactly(1000))
        .Expect("param.result", 0, VELK_RF_NOT_FINISHED)
        .GetPeer("ERfTestResultRSSI", result);
  };
  RssiResult result{};
  EXPECT_EQ(measure(&result), VELK_SUCCESS);
  EXPECT_EQ(target_.request.header.id, 91);
  EXPECT_EQ(target_.request.type, 17u);
  EXPECT_EQ(target_.request.param.rssiRxParam.dl_freq[0], 100);
  EXPECT_EQ(result.num_freq, 2);
  EXPECT_EQ(result.rssi[1], -60);

  RssiResult untouched{.num_freq = 9, .rssi = {}};
  target_.result = 1;
  EXPECT_EQ(measure(&untouched), VELK_RF_NOT_FINISHED);
  target_.result = 0;
  target_.answer_peer.resize(20);
  EXPECT_EQ(measure(&untouched), VELK_FAILED) << "shorter than its struct";
  EXPECT_EQ(untouched.num_freq, 9);
}

TEST_F(ExchangeTest, SendsDataAsTheyAreToldTo) {
  using namespace std::string_literals;
  const auto exchange = [] { return std::make_unique<Exchange>(0, "Send", kRssi); };
  const RssiResult data{.num_freq = 1, .rssi = {-7}};
  EXPECT_EQ(exchange()->PutPeer("ERfTestResultRSSI", data).Send(), VELK_SUCCESS);
  EXPECT_EQ(target_.sent_peer.size(), 8 + sizeof(modem::ERfTestResultRSSI));
  EXPECT_EQ(target_.sent_peer.substr(8, 8), "\1\0\0\0\xF9\xFF\xFF\xFF"s);
  EXPECT_EQ(exchange()
                ->PutPeer("ERfTestResultRSSI", data)
                .PutPeer("ERfTestResultRSSI", "rssi[1]", 5)
                .Send(),
            VELK_SUCCESS);
  EXPECT_EQ(target_.sent_peer.substr(8, 9), "\1\0\0\0\xF9\xFF\xFF\xFF\5"s) << "adds to them";

  EXPECT_EQ(exchange()->PutPeerBytes("raw"sv).Send(), VELK_SUCCESS);
  EXPECT_EQ(target_.sent_peer.substr(8), "raw");
  EXPECT_EQ(exchange()->PutPeerBytes(std::string(66000, 'x')).Send(), VELK_FAILED);
  Message telling = kRssi;
  telling.peer_too_long = VELK_PEER_BUFFER_EXCEEDED;
  EXPECT_EQ(Exchange(0, "Send", telling).PutPeerBytes(std::string(66000, 'x')).Send(),
            VELK_PEER_BUFFER_EXCEEDED);

  EXPECT_EQ(exchange()->PutAt(12, "local").Send(), VELK_SUCCESS);
  EXPECT_EQ(target_.sent.substr(12), "local" + std::string(59, '\0'));
  const std::array<char, 65> too_much{};
  EXPECT_EQ(exchange()->PutParam(&too_much).Send(), VELK_INVALID_ARGUMENTS);
}

TEST_F(ExchangeTest, EndsTheMessageBehindItsParameter) {
  const std::uint8_t small = 1;
  const std::uint32_t large = 0x02020202;
  Exchange pieces(0, "Pieces", kRssi);
  EXPECT_EQ(pieces.PutParam(&small).PutPeerBytes("data"sv).Send(), VELK_SUCCESS);
  EXPECT_EQ(target_.sent.substr(12), "\1");
  EXPECT_EQ(pieces.PutParam(&large).PutPeerBytes(""sv).Send(), VELK_SUCCESS);
  EXPECT_EQ(target_.sent.substr(12), "\2\2\2\2");
  EXPECT_EQ(target_.sent_peer, "") << "not even a header";

  Message padded = kRssi;
  padded.pads_param = true;
  EXPECT_EQ(Exchange(0, "Pad", padded).PutParam(&small).Send(), VELK_SUCCESS);
  EXPECT_EQ(target_.sent.substr(12), "\1" + std::string(63, '\0'));
  EXPECT_EQ(Exchange(0, "Pad", padded).PutParam(&small).PutPeerBytes("data"sv).Send(),
            VELK_SUCCESS);
  EXPECT_EQ(target_.sent.substr(12), "\1");
}

TEST_F(ExchangeTest, ChoosesNoUnionMembersWhileTheTraceIsOff) {
  const auto members = [] {
    ADD_FAILURE();
    return UnionMembers();
  };
  const modem::RssiParam param{};
  EXPECT_EQ(Exchange(0, "Quiet", kRssi).PutParam(&param, {.members = members}).Send(),
            VELK_SUCCESS);
}

TEST_F(ExchangeTest, CarriesRecordsThatAreLaidOutLikeTheMessages) {
  const modem::RssiParam param{.band = 9, .num_freq = 1, .dl_freq = {77}, .gain = {}, .path = {}};
  target_.answer_peer = Peer(param);
  target_.result = 5;
  std::uint32_t result = 0;
  modem::RssiParam data{};
  std::array<char, 99> too_much;
  EXPECT_EQ(Exchange(0, "Raw", kRssi)
                .PutParam(&param)
                .PutPeerBytes(&param)
                .Wait(Exactly(1000))
                .GetAt(12, &result)
                .GetPeerBytes(&data),
            VELK_SUCCESS);
  EXPECT_EQ(target_.sent.size(), 12 + sizeof param);
  EXPECT_EQ(target_.request.param.rssiRxParam.dl_freq[0], 77);
  EXPECT_EQ(target_.sent_peer.size(), 8 + sizeof param);
  EXPECT_EQ(result, 5u);
  EXPECT_EQ(data.dl_freq[0], 77);
  EXPECT_EQ(Exchange(0, "Raw", kRssi).Wait(Exactly(1000)).GetPeerBytes(&too_much), VELK_FAILED);
  EXPECT_EQ(Exchange(0, "Raw", kRssi).Wait(Exactly(1000)).GetAt(100, &result), VELK_FAILED);
}

TEST_F(ExchangeTest, SaysWhyARequestWasNotMade) {
  const RssiCmd* const no_command = nullptr;
  RssiCmd wide = cmd_;
  wide.band = 256;  // a byte in the message
  const struct {
    const char* what;
    VELK_RESULT result;
    std::function<void(Exchange&)> steps;
  } kCases[] = {
      {"null pointer", VELK_INVALID_ARGUMENTS, [=](Exchange& e) { e.Need(no_command); }},
      {"null source", VELK_INVALID_ARGUMENTS, [=](Exchange& e) { e.Put("param", no_command); }},
      {"no such path", VELK_INTERNAL_DB_ERROR, [=](Exchange& e) { e.Put("param.x", wide); }},
      {"no such member", VELK_INTERNAL_DB_ERROR, [](Exchange& e) { e.Put("param.x", 1); }},
      {"does not fit", VELK_INTERNAL_DB_ERROR,
       [=](Exchange& e) { e.Put("param.rssiRxParam", wide); }},
      {"beyond the message", VELK_INTERNAL_DB_ERROR, [](Exchange& e) { e.PutAt(75, "ab"); }},
      {"a callback would get what was never read", VELK_INTERNAL_DB_ERROR,
       [](Exchange& e) {
         e.Post(
             +[](const RssiResult*, std::int16_t, void*) {}, nullptr, nullptr);
       }},
      {"no such data", VELK_INTERNAL_DB_ERROR,
       [](Exchange& e) { e.PutPeer("NoSuch", RssiResult{}); }},
      {"thrown", VELK_FAILED,
       [](Exchange& e) { e.Then([]() -> VELK_RESULT { throw std::runtime_error("step"); }); }},
  };
  for (const auto& c : kCases) {
    target_.sent.clear();
    Exchange exchange(0, "Refuse", kRssi);
    c.steps(exchange);
    EXPECT_EQ(exchange.Wait(Exactly(1000)), c.result) << c.what;
    EXPECT_EQ(target_.sent, "") << c.what;
  }
  // Some families leave out what a target doesn't know.
  const Message lenient{.request = 91, .confirm = 92, .processor = &kFake, .skip_unknown = true};
  EXPECT_EQ(Exchange(0, "Skip", lenient).Put("param.rssiRxParam.x", 1).Send(), VELK_SUCCESS);
  EXPECT_EQ(Exchange(0, "Skip", lenient).Put("param.rssiRxParam", wide).Send(),
            VELK_INTERNAL_DB_ERROR)
      << "does not fit, and is not just unknown";
  EXPECT_EQ(Exchange(0, "Unknown", {255, 0, 0, &kFake}).Send(), VELK_INTERNAL_DB_ERROR);
  EXPECT_EQ(Exchange(40, "Handle", kRssi).Send(), VELK_INVALID_HANDLE);
}

TEST_F(ExchangeTest, SaysWhyThereWasNoAnswer) {
  const auto wait = [](std::uint32_t timeout_ms) -> VELK_RESULT {
    return Exchange(0, "Wait", kRssi).Wait(Exactly(timeout_ms));
  };
  target_.on_request = [] { return false; };
  EXPECT_EQ(wait(1000), VELK_COMMUNICATION_ERROR);
  target_.silent = true;
  target_.on_request = [] { return true; };
  EXPECT_EQ(wait(1), VELK_TIMEOUT);
  target_.on_request = [this] {
    handle_.confirms().CancelAll();
    return true;
  };
  EXPECT_EQ(wait(10000), VELK_CANCELED);
}

TEST_F(ExchangeTest, TransfersInPiecesUnderOneToken) {
  Exchange transfer(0, "Transfer", kRssi);
  std::int16_t token = 0;
  transfer.TellToken(&token).Put("param.rssiRxParam.band", 7);
  for (int piece = 1; piece <= 3; ++piece) {
    EXPECT_EQ(transfer.Put("param.rssiRxParam.num_freq", piece).Wait(Exactly(1000)), VELK_SUCCESS);
    EXPECT_EQ(target_.request.header.token, token);
    EXPECT_EQ(target_.request.param.rssiRxParam.band, 7);
    EXPECT_EQ(target_.request.param.rssiRxParam.num_freq, piece);
  }
  // Other transfers get many answers to one request.
  TakeRequest(handle_, {target_.sent, {}});
  EXPECT_EQ(transfer.WaitForNext(Exactly(1000)), VELK_SUCCESS);
  // One that came twice is not the next piece's.
  TakeRequest(handle_, {target_.sent, {}});
  target_.silent = true;
  EXPECT_EQ(transfer.Wait(Exactly(1)), VELK_TIMEOUT);
}

TEST_F(ExchangeTest, EndsATransferWhoseConnectionWentBetweenTwoPieces) {
  Exchange transfer(0, "Transfer", kRssi);
  EXPECT_EQ(transfer.Wait(Exactly(1000)), VELK_SUCCESS);
  handle_.ResetState();
  target_.sent.clear();
  EXPECT_EQ(transfer.Wait(Exactly(1000)), VELK_CANCELED);
  EXPECT_EQ(target_.sent, "");
}

TEST_F(ExchangeTest, TakesNoAnswerForGoodThatItCannotRead) {
  RssiResult result;
  EXPECT_EQ(Exchange(0, "Get", kRssi).Wait(Exactly(1000)).Get(&result), VELK_FAILED);
  target_.answer_peer = Peer(modem::ERfTestResultRSSI{});
  RssiResult* const nowhere = nullptr;
  EXPECT_EQ(Exchange(0, "Get", kRssi).Wait(Exactly(1000)).GetPeer("ERfTestResultRSSI", nowhere),
            VELK_FAILED);
}

// A call of many exchanges ends as a whole, also between two of them.
TEST_F(ExchangeTest, ServesSeveralTimesInOneCall) {
  const std::function<void()> kEnds[] = {[this] { handle_.confirms().CancelAll(); },
                                         [this] { handle_.ResetState(); }};
  for (const auto& end : kEnds) {
    SCOPED_TRACE(&end == kEnds ? "canceled" : "disconnected");
    const CVELKFunLogSentry call(0, "Both");
    EXPECT_EQ(Exchange(call, kRssi).Wait(Exactly(1000)), VELK_SUCCESS);
    end();
    target_.sent.clear();
    EXPECT_EQ(Exchange(call, kRssi).Wait(Exactly(1000)), VELK_CANCELED);
    EXPECT_EQ(target_.sent, "") << "there may be another target by now";
    EXPECT_EQ(Exchange(0, "Later", kRssi).Wait(Exactly(1000)), VELK_SUCCESS);
  }
}

TEST_F(ExchangeTest, CallsBackOnce) {
  struct Seen {
    std::promise<std::int16_t> token;
    int times = 0;
  } seen;
  const auto callback = [&seen](const Answer& answer) {
    std::uint32_t result = 1;
    EXPECT_TRUE(answer.Get("param.result", &result));
    EXPECT_EQ(result, 0u);
    ++seen.times;
    seen.token.set_value(answer.confirm().token);
  };
  std::int16_t token = -1;
  EXPECT_EQ(Exchange(0, "Post", kRssi).Post(callback, &token), VELK_SUCCESS);
  EXPECT_EQ(seen.token.get_future().get(), token);
  TakeRequest(handle_, {target_.sent, target_.sent_peer});  // doubled
  handle_.Reset();
  EXPECT_EQ(seen.times, 1);
}

TEST_F(ExchangeTest, PutsDataTogetherFromBlocks) {
  const std::uint16_t blocks[3] = {0x0101, 0x0202, 0x0303};
  const RssiResult rows[2] = {{1, {-1}}, {2, {5, 6}}};
  const auto send = [&](std::size_t count) -> VELK_RESULT {
    return Exchange(0, "Blocks", kRssi)
        .PutData([&](RequestData& data) {
          EXPECT_EQ(data.AppendBytes(blocks, count), 0);
          const std::size_t offset = data.Append("ERfTestResultRSSI", std::span(rows));
          data.Put({"ERfTestResultRSSI", "rssi[3]", offset}, 9);
          data.Resize(data.size() - 8);
        })
        .Send();
  };
  ASSERT_EQ(send(2), VELK_SUCCESS);
  const modem::ERfTestResultRSSI wanted[2] = {{1, {-1, 0, 0, 9}}, {2, {5, 6}}};
  EXPECT_EQ(target_.sent_peer.substr(8, 5), "\1\1\2\2\1");
  EXPECT_EQ(target_.sent_peer.substr(16, 16), Peer(wanted[0].rssi).substr(8));
  EXPECT_EQ(target_.sent_peer.substr(36), Peer(wanted[1].rssi).substr(8, 8));
  EXPECT_EQ(send(4), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(send(-1), VELK_INVALID_ARGUMENTS);
}

TEST_F(ExchangeTest, CopiesNoBlockUnlessAllAreThere) {
  const modem::ERfTestResultRSSI told[2] = {{1, {-1}}, {2, {5, 6}}};
  target_.answer_peer = Peer(told);
  constexpr struct {
    int offset, count, rows;
    VELK_RESULT result;
  } kCases[] = {{24, 2, 2, VELK_SUCCESS}, {99, 0, 2, VELK_SUCCESS}, {36, 2, 2, VELK_FAILED},
                {0, 3, 2, VELK_FAILED},   {-4, 1, 2, VELK_FAILED},  {0, -1, 2, VELK_FAILED},
                {24, 2, 3, VELK_FAILED}};
  for (const auto& c : kCases) {
    RssiResult rows[3] = {};
    std::int32_t first[1] = {}, numbers[2] = {};
    const auto read = [&](AnswerData& data) {
      data.Rows("ERfTestResultRSSI", 0, c.rows, rows);
      data.Slice(4, 1, first);
      data.Slice(c.offset, c.count, numbers);
    };
    EXPECT_EQ(Exchange(0, "Blocks", kRssi).Wait(Exactly(1000)).GetData(read), c.result) << c.offset;
    const bool is_good = c.result == VELK_SUCCESS;
    EXPECT_EQ(rows[1].rssi[1], is_good ? 6 : 0);
    EXPECT_EQ(first[0], is_good ? -1 : 0);
    EXPECT_EQ(numbers[1], is_good && c.count == 2 ? 6 : 0);
  }
}

TEST_F(ExchangeTest, PadsAShortRecordOnlyWhereItIsTold) {
  target_.answer_peer = Peer(std::uint16_t{0x0102});
  std::uint32_t number = UINT32_MAX;
  const auto get = [](const RawDestination& record) -> VELK_RESULT {
    return Exchange(0, "Short", kRssi).Wait(Exactly(1000)).GetPeerBytes(record);
  };
  EXPECT_EQ(get(&number), VELK_FAILED);
  EXPECT_EQ(get(Padded(&number, 3)), VELK_FAILED);
  EXPECT_EQ(number, UINT32_MAX);
  EXPECT_EQ(get(Padded(&number)), VELK_SUCCESS);
  EXPECT_EQ(number, 0x0102u);
}

TEST_F(ExchangeTest, KeepsAnAnswerThatCameBeforeTheLastPiece) {
  Exchange pieces(0, "Pieces", kRssi);
  target_.result = 7;
  pieces.Send();
  target_.silent = true;
  EXPECT_EQ(pieces.Wait(Exactly(1000)).Expect("param.result", 7), VELK_SUCCESS);
}

TEST_F(ExchangeTest, TakesASlowAnswerToAnEarlierAttempt) {
  target_.silent = true;
  {
    Exchange attempts(0, "Attempts", kRssi);
    ASSERT_EQ(attempts.Wait(Exactly(1)), VELK_TIMEOUT);
    target_.silent = false;
    TakeRequest(handle_, {target_.sent, {}});
    target_.silent = true;
    EXPECT_EQ(attempts.Retry().Wait(Exactly(1000)), VELK_SUCCESS);
  }
  const auto is_expected = [&] {
    return handle_.confirms().Get_cb({92, 17}, target_.request.header.token) != nullptr;
  };
  EXPECT_TRUE(is_expected()) << "the answer to the second attempt is no error";
  EXPECT_FALSE(is_expected());
}

TEST_F(ExchangeTest, CleansUpAfterACancelButNotOnAnotherConnection) {
  Message cleanup = kRssi;
  cleanup.is_cleanup = true;
  const CVELKFunLogSentry call(0, "Procedure");
  handle_.confirms().CancelAll();
  EXPECT_EQ(Exchange(call, kRssi).Send(), VELK_CANCELED);
  EXPECT_EQ(Exchange(call, kRssi).Post(nullptr, nullptr), VELK_CANCELED);
  EXPECT_EQ(target_.sent, "");
  target_.silent = true;
  EXPECT_EQ(Exchange(call, cleanup).Wait(Exactly(100000)), VELK_CANCELED);
  EXPECT_NE(std::exchange(target_.sent, ""), "");
  handle_.ResetState();
  EXPECT_EQ(Exchange(call, cleanup).Wait(Exactly(100000)), VELK_CANCELED);
  EXPECT_EQ(target_.sent, "");
}

TEST_F(ExchangeTest, FoldsAllFailuresButRefusedArguments) {
  target_.silent = true;
  EXPECT_EQ(Exchange(0, "Fold", kRssi).Wait(Exactly(1)).FailAs(VELK_FAILED), VELK_FAILED);
  EXPECT_EQ(Exchange(0, "Fold", kRssi).Require(false).FailAs(VELK_FAILED), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(Exchange(0, "Fold", kRssi).Send().FailAs(VELK_FAILED), VELK_SUCCESS);
}

using ExchangeThreads = ExchangeTest;

TEST_F(ExchangeThreads, ListensOnUntilTheNextRequestTakesOver) {
  Subscription subscription;
  std::vector<std::uint32_t> reports;
  std::promise<void> last;
  const auto report = [&](const std::string& request, std::uint32_t number) {
    target_.result = number;
    TakeRequest(handle_, {request, {}});
  };
  const auto listen = [&](std::uint32_t early_report) {
    Exchange exchange(0, "Listen", kRssi);
    exchange.Wait(Exactly(1000)).Then([&] { report(target_.sent, early_report); });
    EXPECT_EQ(exchange.ListenOn(subscription,
                                [&](const Answer& answer) {
                                  answer.Get("param.result", &reports.emplace_back());
                                  if (reports.back() % 10 == 9) last.set_value();
                                }),
              VELK_SUCCESS);
    return target_.sent;
  };
  const std::string first = listen(1);
  report(first, 9);
  last.get_future().wait();
  handle_.link().callbacks().WaitUntilIdle();
  last = {};
  const std::string second = listen(11);
  report(first, 2);
  report(second, 19);
  last.get_future().wait();
  handle_.Reset();
  EXPECT_EQ(reports, std::vector<std::uint32_t>({1, 9, 11, 19}));
}

}  // namespace
