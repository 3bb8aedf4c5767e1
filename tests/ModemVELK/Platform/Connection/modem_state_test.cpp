// A modem behind an application processor that tells what it does.
#include "ModemVELK/Platform/Connection/modem_state.h"

#include <gtest/gtest.h>

#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/message_ids.h"
#include "support/connected_phone.h"

namespace {

using enum modem_id::ModemMessage;

std::uint32_t state;

constexpr ApModemQueries kQueries{
    .are_supported = [](int, std::uint32_t) { return true; },
    .get_state =
        [](int, std::uint32_t, std::uint32_t, std::uint32_t* told) {
          *told = state;
          return VELK_SUCCESS;
        },
    .get_exception =
        [](int, std::uint32_t, std::uint32_t, std::string* text) {
          *text = "ASSERT [file: d:/src/x.c line: 12]\r\n";
          return VELK_SUCCESS;
        },
};

class ModemStateTest : public ConnectedPhone {
 protected:
  void SetUp() override {
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    usual_ = g_ap_modem_queries.exchange(&kQueries);
  }
  void TearDown() override {
    g_ap_modem_queries = usual_;
    ConnectedPhone::TearDown();
  }

  const ApModemQueries* usual_ = nullptr;
};

TEST_F(ModemStateTest, EndsAConnectThatWouldWaitInVain) {
  VELK_SetAPITimoutValue(20, 20);
  phone_.On(FT_IS_ALIVE_CNF).Silent();
  VELK_ConnectModemRequest request = RequestFor(phone_);
  request.md_ch_type = VELK_MODEM_CH_TUNNEL;
  request.connectTimoutInMs = 0;
  state = 1;  // it boots
  EXPECT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_BOOT_TIMEOUT);
  state = 0;  // it runs in its normal mode
  request.connectTimoutInMs = 60000;
  EXPECT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_FAILED);

  state = 7;  // only its report tells that it has stopped
  std::string report;
  VELK_SetSysTraceCallback_r(
      0, [](const char* text, void* kept) { *static_cast<std::string*>(kept) = text; }, &report);
  EXPECT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_FAILED);
  EXPECT_EQ(report, "ASSERT [x.c line: 12]");
}

TEST_F(ModemStateTest, StopsWaitingForAReportWhenItIsCancelled) {
  static ApModemQueries queries = kQueries;
  queries.get_state = [](int handle, std::uint32_t, std::uint32_t, std::uint32_t* told) {
    *told = 3;  // an exception
    VELK_CancelAllBlockingCall_r(handle);
    return VELK_SUCCESS;
  };
  g_ap_modem_queries = &queries;
  phone_.On(FT_IS_ALIVE_CNF).Silent();
  EXPECT_EQ(Connect(0, VELK_MODEM_SRV_TST, VELK_MODEM_CH_TUNNEL), VELK_CANCELED);
}

TEST(SourcePathTest, LosesItsFolders) {
  EXPECT_EQ(TrimSourcePath("[file: d:/src/mod/x.c line: 12]"), "[x.c line: 12]");
  EXPECT_EQ(TrimSourcePath("assert in file x.c"), "assert in ");
  EXPECT_EQ(TrimSourcePath("a/b line 3"), "a/b line 3");
}

}  // namespace
