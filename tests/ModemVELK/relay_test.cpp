// A logging tool that works on the connection of another process.
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <string>

#include "System/shmslot.h"
#include "messages/modem/codes/message_ids.h"
#include "support/connected_phone.h"
#include "velk/baseband.h"
#include "velk/modem_link.h"

namespace {

using enum modem_id::ModemMessage;

constexpr std::uint32_t kSlotSize = 0x10000;

class RelayThreads : public ConnectedPhone {
 protected:
  VELK_RESULT ReadRegister() {
    const RegRead_Req req{1};
    RegRead_Cnf cnf{};
    return VELK_BB_RegRead_Ex(10000, &req, &cnf);
  }

  VELK_RESULT Create() { return VELK_COMM_CreateRelayChannel_r(0, name_.c_str()); }
  VELK_RESULT Close() { return VELK_COMM_CloseRelayChannel_r(0, name_.c_str()); }

  const std::string name_ = "velk-relay-test-" + std::to_string(getpid());
};

TEST_F(RelayThreads, SharesTheTargetWithAnotherProcess) {
  ASSERT_EQ(Create(), VELK_SUCCESS);
  EXPECT_EQ(Create(), VELK_SUCCESS) << "the one that is there";
  const std::string tool = "timeout 60 '" RELAY_TOOL "' " + name_;
  phone_.ForgetRequests();
  EXPECT_EQ(std::system(tool.c_str()), 0);
  EXPECT_EQ(phone_.WaitForRequest(FT_IS_ALIVE_REQ).Get("header.token"), 0x8001)
      << "the tool has really asked";
  EXPECT_EQ(ReadRegister(), VELK_SUCCESS) << "it has gone without a word";
  EXPECT_EQ(Close(), VELK_SUCCESS);
  EXPECT_EQ(Close(), VELK_FAILED);
}

TEST_F(RelayThreads, IsNotHeldUpByAToolThatStalls) {
  const auto start = std::chrono::steady_clock::now();
  ASSERT_EQ(Create(), VELK_SUCCESS);
  sys::SharedSlot tool;
  ASSERT_TRUE(tool.Open(name_ + "_PORT0", kSlotSize));
  tool.SetReady(true);
  for (int request = 0; request < 20; ++request) EXPECT_EQ(ReadRegister(), VELK_SUCCESS);
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
  EXPECT_EQ(Create(), VELK_FAILED) << "there is no connection";
}

}  // namespace
