// The channel to the agent, and its short commands.
#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/unexported.h"

#include <gmock/gmock.h>

#include "BurnkitLib/script.h"
#include "BurnkitLib/session.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::Stage;

TEST(AgentChannelTest, SaysWhyATransferFails) {
  Session session;
  const auto com = std::make_shared<com_sentry>(100, 100);
  DA_cmd da(com, &session.stop);
  const ScriptedTarget target(com.get(), {{Bytes("00000001 00000002"), "abc"}});
  std::string buffer = "?????";
  EXPECT_EQ(da.WriteData(nullptr, 1), 1);
  EXPECT_EQ(da.ReadData(buffer.data(), 0), 1);
  session.stop = BOOT_STOP;
  EXPECT_EQ(da.WriteNumber<uint8_t>(9), S_STOP);
  EXPECT_EQ(da.WriteNumber((uint64_t{1} << 32) + 2, DA_cmd::kTimeout, false), S_DONE);
  session.stop = 0;
  EXPECT_EQ(da.ReadData(buffer.data(), 1), S_DONE);
  EXPECT_EQ(da.ReadData(buffer.data() + 1, 4, 50), 99);
  EXPECT_EQ(buffer, std::string("abc\0\0", 5));
  com->Close();
  EXPECT_EQ(da.ReadData(buffer.data(), 1), 3);
}

TEST(AgentChannelTest, GivesUpALongTransferThatStandsStill) {
  const auto com = std::make_shared<com_sentry>(100, 100);
  DA_cmd da(com, nullptr);
  std::string packet(1 << 20, 'x');
  const ScriptedTarget target(com.get(), {{"", packet.substr(1)}});
  // The bytes that came would allow it far more time than a test has.
  EXPECT_EQ(da.ReadData(packet.data(), packet.size(), 2000), 99);
}

TEST(AgentCommandTest, LoopsBytesBack) {
  Session session({.stage = Stage::kAgent});
  session.Attach();
  DA_cmd& da = session.ft->m_da_cmd;
  for (const uint8_t type : {1, 2, 3}) EXPECT_EQ(Burnkit_Loopback(da, type, 3000), S_DONE) << +type;
  session.target.Spoil(Command::kLoopback, 1, {.damaged = true});
  EXPECT_EQ(Burnkit_Loopback(da, kLoopbackRead | kLoopbackWrite, 3000), S_BK_DA_INIT_SYNC_ERROR);
  session.target.Spoil(Command::kLoopback, 3, {.damaged = true});
  EXPECT_EQ(Burnkit_Loopback(da, kLoopbackWrite, 10), S_BK_DA_INIT_SYNC_ERROR);
}

TEST(AgentCommandTest, FinishesAtTheEndOfAScope) {
  const struct {
    const char* answer;
    STATUS_E before, after;
  } kCases[] = {{"\x5A", S_DONE, S_DONE},
                {"\xA5", S_DONE, S_BK_FINISH_CMD_FAIL},
                {"\xA5", S_TIMEOUT, S_TIMEOUT}};
  for (auto [answer, result, expected] : kCases) {
    const auto com = std::make_shared<com_sentry>(100, 100);
    const ScriptedTarget target(com.get(), {{"\xD9", answer}});
    DA_cmd da(com, nullptr);
    { const DA_FinishCmd_Sentry sentry(da, &result); }
    EXPECT_EQ(result, expected);
  }
}

}  // namespace
}  // namespace burnkit
