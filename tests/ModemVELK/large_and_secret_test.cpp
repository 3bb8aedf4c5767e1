// What of an exchange depends on the real link: how much a frame holds, and what the trace shows.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "VelkHandle/exchange.h"
#include "support/connected_phone.h"
#include "support/recorded_trace.h"

namespace {

using LinkExchangeTest = ConnectedPhone;

TEST_F(LinkExchangeTest, SendsAllThatAFrameHoldsAndRefusesMore) {
  constexpr std::size_t kMessage = 12;
  const auto send = [](std::size_t size) -> VELK_RESULT {
    return Exchange(0, "Large",
                    {.request = 95, .confirm = 96, .peer_too_long = VELK_PEER_BUFFER_EXCEEDED})
        .PutParam()
        .PutPeerBytes(std::string(size - kMessage, 'x'))
        .Wait(Exactly(10000));
  };
  for (const auto& [protocol, most] : {std::pair(VELK_MODEM_SRV_TST, 65517),
                                       {VELK_MODEM_SRV_DHL, 65504},
                                       {VELK_MODEM_SRV_MIPC, 65504}}) {
    VELK_Deinit();
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    ASSERT_EQ(Connect(0, protocol), VELK_SUCCESS);
    EXPECT_EQ(send(most), VELK_SUCCESS) << protocol;
    EXPECT_EQ(send(most + 1), VELK_PEER_BUFFER_EXCEEDED) << protocol;
  }
}

TEST_F(LinkExchangeTest, ShowsNothingOfASecretExchange) {
  RecordedTrace trace;
  phone_.On(92, 17).Result(0x54524553);  // "SERT"
  const auto shown = [&](bool is_secret) {
    EXPECT_EQ(
        Exchange(0, "Key", {.request = 91, .confirm = 92, .operation = 17, .is_secret = is_secret})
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
}

}  // namespace
