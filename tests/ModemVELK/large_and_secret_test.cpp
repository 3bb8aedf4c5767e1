// What of an exchange depends on the real link: how much a frame holds, and what the trace shows.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <tuple>

#include "VelkHandle/exchange.h"
#include "messages/modem/codes/files.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_lte.h"
#include "support/connected_phone.h"
#include "support/recorded_trace.h"

namespace {

using enum modem_id::ModemMessage;

using LinkExchangeTest = ConnectedPhone;

TEST_F(LinkExchangeTest, SendsAllThatAFrameHoldsAndRefusesMore) {
  constexpr std::size_t kMessage = 12;
  const auto send = [](std::size_t size) -> VELK_RESULT {
    return Exchange(0, "Large",
                    {.request = FT_MMRF_TEST_REQ,
                     .confirm = FT_MMRF_TEST_CNF,
                     .peer_too_long = VELK_PEER_BUFFER_EXCEEDED})
        .PutParam()
        .PutPeerBytes(std::string(size - kMessage, 'x'))
        .Wait(Exactly(10000));
  };
  // With headers of the caller's making.
  const auto send_own = [](std::size_t local, std::size_t peer) -> VELK_RESULT {
    return Exchange(0, "Own",
                    {.request = FT_MMRF_TEST_REQ, .peer_too_long = VELK_PEER_BUFFER_EXCEEDED})
        .PutMessage(std::string(local, '\0'), std::string(peer, '\0'))
        .Send();
  };
  for (const auto& [protocol, most, most_own] : {std::tuple(VELK_MODEM_SRV_TST, 65517, 65525),
                                                 {VELK_MODEM_SRV_DHL, 65504, 65512},
                                                 {VELK_MODEM_SRV_MIPC, 65504, 65516}}) {
    VELK_Deinit();
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    ASSERT_EQ(Connect(0, protocol), VELK_SUCCESS);
    EXPECT_EQ(send(most), VELK_SUCCESS) << protocol;
    EXPECT_EQ(send(most + 1), VELK_PEER_BUFFER_EXCEEDED) << protocol;
    EXPECT_EQ(send_own(most_own, 0), VELK_SUCCESS) << protocol;
    EXPECT_EQ(send_own(most_own + 1, 0), VELK_PEER_BUFFER_EXCEEDED) << protocol;
    EXPECT_EQ(send_own(1000, most_own - 1000 + 1), VELK_PEER_BUFFER_EXCEEDED) << protocol;
  }
}

TEST_F(LinkExchangeTest, ShowsNothingOfASecretExchange) {
  RecordedTrace trace;
  phone_.On(FT_ERF_TEST_CNF, ERF_TEST_CMD_START_RSSI).Result(0x54524553);  // "SERT"
  const auto shown = [&](bool is_secret) {
    EXPECT_EQ(Exchange(0, "Key",
                       {.request = FT_ERF_TEST_REQ,
                        .confirm = FT_ERF_TEST_CNF,
                        .operation = ERF_TEST_CMD_START_RSSI,
                        .is_secret = is_secret})
                  .Put("param.rssiRxParam.dl_freq[0]", 31337)
                  .PutPeerBytes(std::string_view("HUSH"))
                  .Wait(Exactly(10000))
                  .Expect("param.result", 0x54524553),
              VELK_SUCCESS);
    const std::string text = trace.Take();
    return std::ranges::count_if(std::array{":31337", "48 55 53 48", "53 45 52 54", "1414677843"},
                                 [&](const char* part) { return text.find(part) != text.npos; });
  };
  EXPECT_EQ(shown(false), 4);
  EXPECT_EQ(shown(true), 0);

  // What the processor calls secret, whatever its database says of the members.
  phone_.On(FT_VERIFY_SLA_RND_CNF);
  constexpr Message kSign{.request = FT_VERIFY_SLA_RND_REQ, .confirm = FT_VERIFY_SLA_RND_CNF};
  EXPECT_EQ(Exchange(0, "Sign", kSign).Put("encrypted_len", 1414677843).Wait(Exactly(10000)),
            VELK_SUCCESS);
  EXPECT_EQ(trace.Take().find("1414677843"), std::string::npos);
}

TEST_F(LinkExchangeTest, TellsOnlyTheLengthOfAFile) {
  RecordedTrace trace;
  constexpr Message kWrite{
      .request = FT_FAT_OPERATION, .confirm = FT_FAT_OPERATION, .operation = FT_FAT_OP_WRITE};
  EXPECT_EQ(
      Exchange(0, "Write", kWrite).PutPeerBytes(std::string_view("HUSH")).Wait(Exactly(10000)),
      VELK_SUCCESS);
  EXPECT_EQ(trace.Expect({"peer_msg[12]:\n(12 bytes)"}).find("48 55 53 48"), std::string::npos);
}

}  // namespace
