// A connect that goes wrong, wherever it does, says so and leaves nothing behind.
#include <gmock/gmock.h>

#include <cstring>
#include <filesystem>

#include "BurnkitLib/session.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using testing::AnyOf;

std::ptrdiff_t OpenDescriptors() {
  return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {});
}

class ConnectFaultTest : public testing::Test {
 protected:
  void TearDown() override {
    Brom_DebugOff();
    EXPECT_EQ(OpenDescriptors(), descriptors);
  }

  const std::ptrdiff_t descriptors = OpenDescriptors();
};

TEST_F(ConnectFaultTest, CutAtAnyByte) {
  // Until a cut lies behind the connect's last byte.
  for (uint64_t cut = 0;; ++cut) {
    Session session;
    session.LoadAgents({.first_stage = 8, .second_stage = 8});
    session.arg.m_boot_arg.ms_boot_timeout = 0;  // the pulled cable alone must end it
    if (cut % 2 == 1) session.arg.m_boot_arg.m_ext_clock = EXT_26M;
    session.target.CutAfter(cut);
    const STATUS_E result = session.Connect();
    if (result == S_DONE) {
      EXPECT_LE(session.target.Traffic(), cut);
      EXPECT_EQ(session.target.Requests().back().command, Command::kGetDspVersion);
      break;
    }
    ASSERT_THAT(result,
                AnyOf(S_BROM_CMD_STARTCMD_FAIL, S_UNDEFINED_ERROR, S_SECURITY_GET_SEC_CONFIG_FAIL,
                      S_BROM_DOWNLOAD_DA_FAIL, S_BROM_CMD_JUMP_DA_FAIL, S_COM_PORT_SET_TIMEOUT_FAIL,
                      AnyOf(S_BK_DA_NO_RESPONSE, S_BK_DA_INIT_SYNC_ERROR, S_TIMEOUT,
                            S_BROM_FAIL_TO_GET_BBCHIP_HW_VER)))
        << cut;
    ASSERT_EQ(session.ft, nullptr) << cut;
  }
}

TEST_F(ConnectFaultTest, WrongEcho) {
  const struct {
    Command command;
    int echoes;
    STATUS_E expected;
  } kCases[] = {
      {Command::kGetChip, 1, S_UNDEFINED_ERROR},
      {Command::kGetVersions, 1, S_UNDEFINED_ERROR},
      {Command::kWrite32, 3, S_BROM_SET_WATCHDOG_FAIL},
      {Command::kGetSecurity, 1, S_SECURITY_GET_SEC_CONFIG_FAIL},
      {Command::kSendAgent, 4, S_BROM_DOWNLOAD_DA_FAIL},
      {Command::kJumpToAgent, 2, S_BROM_CMD_JUMP_DA_FAIL},
  };
  for (const auto& [command, echoes, expected] : kCases) {
    for (int echo = 0; echo < echoes; ++echo) {
      SCOPED_TRACE(testing::Message() << std::hex << int(command) << ", echo " << echo);
      Session session;
      session.target.Spoil(command, echo, {.damaged = true});
      const STATUS_E found = session.FindChip();
      EXPECT_EQ(found == S_DONE ? session.StartAgent() : found, expected);
      EXPECT_EQ(session.ft != nullptr, found == S_DONE);
      Burnkit_Disconnect_BROM(&session.ft);
      session.target.Restart();
      EXPECT_EQ(session.Connect(), S_DONE);
    }
  }
}

// The log has a line between any two things that happen, so each is a moment to stop at.
class StoppedConnect {
 public:
  // A chip that is asked more than most.
  explicit StoppedConnect(int line) : session({.hw_code = 0x2770}), m_lines_left(line) {
    session.LoadAgents({.hw_code = 0x2770, .first_stage = 8, .second_stage = 8});
    session.layout.m_bbchip_type = 155;
    session.layout.m_general_setting.ext_id_check = true;
  }
  ~StoppedConnect() { Brom_Debug_SetVelkCoreLogObserver(nullptr, nullptr); }

  void BeginToCount() {
    Brom_DebugOn();
    Brom_Debug_SetVelkCoreLogObserver(this, [](void* context, auto, const char* text) {
      StoppedConnect& self = *static_cast<StoppedConnect*>(context);
      // Calls clear the stop word under their lock; after the DSP's version nothing is asked.
      self.m_is_over |= std::strstr(text, "DSP_VER(") != nullptr;
      if (self.m_is_over || std::strstr(text, "mutex: LOCK") || self.m_lines_left-- != 0) return;
      self.session.stop = BOOT_STOP;
    });
  }
  bool was_stopped() const { return m_lines_left < 0; }

  Session session;

 private:
  int m_lines_left;
  bool m_is_over = false;
};

TEST_F(ConnectFaultTest, StoppedAtAnyMoment) {
  int line = 0;
  for (;; ++line) {
    StoppedConnect connect(line);
    Session& s = connect.session;
    connect.BeginToCount();
    const STATUS_E result =
        Burnkit_Connect_ByName(s.target.Device().c_str(), &s.arg, &s.report, 0, &s.stop, &s.ft, 1);
    ASSERT_EQ(result, connect.was_stopped() ? S_STOP : S_DONE) << line;
    ASSERT_EQ(s.ft == nullptr, connect.was_stopped()) << line;
    if (!connect.was_stopped()) break;
  }
  EXPECT_GT(line, 100);
}

TEST_F(ConnectFaultTest, StoppedBetweenTheAgentsStages) {
  for (int line = 0;; ++line) {
    StoppedConnect connect(line);
    Session& s = connect.session;
    ASSERT_EQ(s.FindChip(), S_DONE);
    connect.BeginToCount();
    const STATUS_E result = Burnkit_Connect_Download_DA(&s.arg, &s.ft, &s.report, &s.stop, 1);
    ASSERT_EQ(result, connect.was_stopped() ? S_STOP : S_DONE) << line;
    if (!connect.was_stopped()) break;
  }
}

// The boot ROM's own codes begin where the library's go on, so none may reach the caller.
TEST_F(ConnectFaultTest, RefusedRegister) {
  const struct {
    uint16_t hw_code;
    uint32_t bbchip_type;
    Command command;
    STATUS_E expected;
  } kCases[] = {{0x2690, 140, Command::kRead32, S_CHIP_TYPE_NOT_MATCH},
                {0x3250, 161, Command::kWrite32, S_BROM_CMD_WRITE32_REG_FAIL},
                {0x2770, 155, Command::kRead32, S_BROM_CMD_READ32_REG_FAIL}};
  for (const auto& [hw_code, bbchip_type, command, expected] : kCases) {
    Session s({.hw_code = hw_code});
    s.layout.m_bbchip_type = bbchip_type;
    s.layout.m_general_setting.ext_id_check = true;
    s.target.Spoil(command, 3, {.instead = "\x1D\x04"});
    EXPECT_EQ(Burnkit_Connect_BROM_ByName(s.target.Device().c_str(), &s.arg, &s.ft, &s.stop, 1),
              expected)
        << bbchip_type;
  }
}

}  // namespace
}  // namespace burnkit
