// Ports as connections use them: on a real pseudo-terminal, and on functions of the caller's.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <deque>
#include <string>
#include <thread>

#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/ports/com_functions.h"
#include "BurnkitLib/host/ports/com_sentry.h"
#include "System/ports.h"
#include "support/pty_peer.h"

namespace burnkit {
namespace {

using testing::ElementsAre;

constexpr BURNKIT_HCOM kPort = 7;

// A port of the caller's, which fails as a test wants.
class ComPortTest : public testing::Test {
 protected:
  ComPortTest() {
    port = this;
    state.flags = 0x0801 | 0x4000;
    LimitPauses(0);
    Burnkit_RegComFunctions(
        [](const char* name, const char*, uint32_t) {
          port->opened.push_back(name);
          return port->opens ? kPort : BURNKIT_INVALID_HCOM;
        },
        nullptr, [](BURNKIT_HCOM, const char*, uint32_t) { return ++port->closed, 1; },
        [](BURNKIT_HCOM, const void* data, uint32_t size, uint32_t* written, const char*,
           uint32_t) {
          ++port->writes;
          int takes = static_cast<int>(size);
          if (!port->write_results.empty()) {
            takes = port->write_results.front();
            port->write_results.pop_front();
          }
          const bool fails = takes < 0;
          *written = static_cast<uint32_t>(fails ? -takes - 1 : takes);
          port->written.append(static_cast<const char*>(data), *written);
          return fails ? 0 : 1;
        },
        nullptr, [](const char*, uint32_t) { return 31u; }, nullptr,
        [](BURNKIT_HCOM, const char*, uint32_t) { return port->Called("break"); },
        [](BURNKIT_HCOM, uint32_t*, BURNKIT_COM_STATUS*, const char*, uint32_t) {
          return ++port->resets, port->Called("errors");
        },
        [](BURNKIT_HCOM, uint32_t, uint32_t, const char*, uint32_t) {
          return port->Called("queues");
        },
        [](BURNKIT_HCOM, uint32_t function, const char*, uint32_t) {
          return port->Called(function == 3 ? "RTS" : function == 5 ? "DTR" : "?");
        },
        nullptr,
        [](BURNKIT_HCOM, BURNKIT_COM_STATE* state, const char*, uint32_t) {
          return *state = port->state, port->Called("get");
        },
        nullptr,
        [](BURNKIT_HCOM, uint32_t, const char*, uint32_t) { return port->Called("purge"); },
        [](BURNKIT_HCOM, const BURNKIT_COM_STATE* state, const char*, uint32_t) {
          return port->state = *state, port->Called("set");
        },
        [](BURNKIT_HCOM, const BURNKIT_COM_TIMEOUTS* timeouts, const char*, uint32_t) {
          return port->timeouts = *timeouts, 1;
        });
  }
  ~ComPortTest() override {
    Burnkit_UnRegComFunctions();
    LimitPauses(UINT32_MAX);
  }

  int Called(const std::string& call) {
    calls.push_back(call);
    return call != refused;
  }

  static inline ComPortTest* port;
  bool opens = true;
  std::string refused;
  std::vector<std::string> opened, calls;
  int closed = 0, resets = 0, writes = 0;
  std::deque<int> write_results;  // bytes taken; -1 - bytes for a failure
  std::string written;
  BURNKIT_COM_STATE state{};
  BURNKIT_COM_TIMEOUTS timeouts{};
};

TEST_F(ComPortTest, BringsTheLineIntoItsUsualState) {
  com_sentry com(50, 0);
  ASSERT_EQ(com.Open(12, 115200), 0);
  EXPECT_THAT(opened, ElementsAre("\\\\.\\COM12"));
  EXPECT_THAT(calls, ElementsAre("errors", "queues", "get", "set", "break", "purge", "RTS", "DTR"));
  EXPECT_EQ(state.baud_rate, 115200u);
  EXPECT_EQ(state.byte_size, 8);
  EXPECT_EQ(state.flags, 0x0801u | 0x1010u);  // keeps binary and null stripping
  // No transfer waits without end, nor so long that a stop request goes unseen.
  EXPECT_EQ(timeouts.read_constant, 50u);
  EXPECT_EQ(timeouts.write_constant, 100u);
  com.SetTimeout(60000, com_sentry::kKeep);
  EXPECT_EQ(timeouts.read_constant, 100u);
  uint32_t read_timeout = 0, write_timeout = 1;
  com.GetCommTimeout(&read_timeout, &write_timeout);
  EXPECT_EQ(read_timeout, 60000u);
  EXPECT_EQ(write_timeout, 0u);
}

TEST_F(ComPortTest, GivesUpOnAPortThatCannotBeUsed) {
  com_sentry com(100, 1500);
  EXPECT_EQ(com.Open(std::string(260, 'x'), 115200), S_INVALID_ARGUMENTS);
  opens = false;
  EXPECT_EQ(com.Open("/dev/x", 115200), 1);
  EXPECT_EQ(opened.size(), 300u);
  EXPECT_EQ(NewCOMUtil().Open("/dev/x"), 1);
  EXPECT_EQ(opened.size(), 321u);
  opens = true;
  refused = "set";
  EXPECT_EQ(com.Open("/dev/x", 115200), 2);
  EXPECT_EQ(closed, 1);
  EXPECT_FALSE(com.IsOpen());
  uint32_t count = 5;
  EXPECT_TRUE(com.WriteComm("abc", 3, &count));
  EXPECT_EQ(count, 5u);
  EXPECT_EQ(writes, 0);
}

TEST_F(ComPortTest, TellsWhichStepThePortRefused) {
  com_sentry com(100, 1500);
  EXPECT_EQ(com.SetTimeout(1, 1), 1);
  EXPECT_EQ(com.ChangeBaudRate(9600), 1);
  for (const char* const call :
       {"errors", "queues", "get", "set", "break", "purge", "RTS", "DTR"}) {
    refused = call;
    closed = 0;
    EXPECT_EQ(com.Open(1, 115200), 2) << call;
    EXPECT_EQ(closed, 1) << call;
  }
  refused = "";
  ASSERT_EQ(com.Open(1, 115200), 0);
  int step = 0;
  for (const char* const call : {"get", "set", "RTS", "DTR", "purge"}) {
    refused = call;
    EXPECT_EQ(com.ChangeCommState(9600), ++step) << call;
  }
  EXPECT_EQ(com.last_error(), 31u);

  refused = "";
  com_sentry hooked(100, 1500, [](com_sentry&) { return 5; });
  EXPECT_EQ(hooked.Open(1, 115200), 2);
  EXPECT_EQ(hooked.last_error(), 5u);
}

TEST_F(ComPortTest, ReopensAsItWasLeft) {
  com_sentry com(100, 1500);
  ASSERT_EQ(com.Open(1, 115200), 0);
  ASSERT_EQ(com.ChangeBaudRate(921600), 0);
  ASSERT_EQ(com.SetTimeout(20, 300), 0);
  state.baud_rate = 9600;
  ASSERT_EQ(com.Reopen(), 0);
  EXPECT_THAT(opened, ElementsAre("\\\\.\\COM1", "\\\\.\\COM1"));
  EXPECT_EQ(state.baud_rate, 921600u);
  EXPECT_EQ(timeouts.write_constant, 300u);
  state.baud_rate = 9600;
  ASSERT_EQ(com.SyncDCB(), 0);
  ASSERT_EQ(com.Reopen(), 0);
  EXPECT_EQ(state.baud_rate, 9600u);
}

TEST_F(ComPortTest, APortForHandshakesKeepsNoSettingsAndWritesOnce) {
  NewCOMUtil com;
  ASSERT_EQ(com.Open("COM1"), 0);
  state.xon_char = 0x11;
  ASSERT_EQ(com.ChangeCommState(115200), 0);
  EXPECT_THAT(calls, ElementsAre("errors", "get", "set", "purge"));
  EXPECT_EQ(state.flags, 0x1011u);  // without null stripping
  EXPECT_EQ(state.xon_char, 0);
  write_results = {-1};
  EXPECT_FALSE(com.WriteComm("abc", 3, nullptr));
  EXPECT_EQ(writes, 1);
}

TEST_F(ComPortTest, LeavesAnAdoptedPortOpen) {
  {
    com_sentry com(100, 1500);
    ASSERT_EQ(com.Adopt(kPort, 115200), 0);
    EXPECT_EQ(com.Reopen(), 0);
    EXPECT_EQ(com.hCOM(), kPort);
  }
  EXPECT_EQ(closed, 0);
  EXPECT_TRUE(opened.empty());
}

TEST_F(ComPortTest, WritesAgainWhatAFailingPortHasNotTaken) {
  struct {
    std::deque<int> results;
    bool succeeds;
    int writes, resets;
  } const kCases[] = {
      {{}, true, 1, 0},           {{4}, true, 1, 0},      // a short count isn't a failure
      {{-1, 10}, true, 2, 0},     {{-5, 6}, true, 2, 0},  // 4 bytes had left before the failure
      {{-1, -1, 10}, true, 3, 1}, {{-1, -1, -1, -1, 10}, false, 4, 1},
  };
  com_sentry com(100, 1500);
  ASSERT_EQ(com.Open(1, 115200), 0);
  for (const auto& [results, succeeds, tries, recoveries] : kCases) {
    write_results = results;
    written.clear();
    writes = resets = 0;
    uint32_t count = 0, error = 0;
    EXPECT_EQ(com.WriteComm("0123456789", 10, &count, &error), succeeds);
    EXPECT_EQ(writes, tries);
    EXPECT_EQ(resets, recoveries);
    EXPECT_EQ(error, succeeds ? 0u : 31u);
    EXPECT_EQ(written.substr(0, count), std::string("0123456789").substr(0, count));
  }
}

TEST_F(ComPortTest, ReportsProgressThreeTimesASecond) {
  com_sentry com(100, 1500);
  ASSERT_EQ(com.Open(1, 115200), 0);
  uint32_t packet_length = 0, steps = 0;
  EXPECT_TRUE(com.GetCommPreference(100000, &packet_length, &steps));
  EXPECT_EQ(packet_length, 1024u);
  EXPECT_EQ(steps, 26u);
  EXPECT_TRUE(com.GetCommPreference(1000, nullptr, &steps));
  EXPECT_EQ(steps, 1u);
  state.baud_rate = 0;
  EXPECT_TRUE(com.GetCommPreference(100000, nullptr, &steps));
  EXPECT_EQ(steps, 1u);
}

TEST(ComPtyTest, TransfersBytesAndReopens) {
  PtyPeer peer;
  com_sentry com(1, 1500);
  ASSERT_EQ(com.Open(peer.Device(), 115200), 0);
  uint32_t count = 0;
  ASSERT_TRUE(com.WriteComm("hello", 5, &count));
  EXPECT_EQ(count, 5u);
  EXPECT_EQ(peer.Receive(5), "hello");

  char buffer[8] = {};
  ASSERT_TRUE(com.ReadComm(buffer, 8, &count));
  EXPECT_EQ(count, 0u);
  ASSERT_EQ(com.Reopen(), 0);
  com.SetTimeout(100, com_sentry::kKeep);
  peer.Send("agent");
  std::string received;
  for (int slices = 0; received.size() < 5 && slices < 300; ++slices) {
    ASSERT_TRUE(com.ReadComm(buffer, 5, &count));
    received.append(buffer, count);
  }
  EXPECT_EQ(received, "agent");

  peer.HangUp();
  uint32_t error = 0;
  EXPECT_FALSE(com.ReadComm(buffer, 8, &count, &error));
  EXPECT_NE(error, 0u);
}

TEST(ComPtyTest, WaitsForAPortThatIsStillInUse) {
  PtyPeer peer;
  NewCOMUtil other;
  ASSERT_EQ(other.Open(peer.Device()), 0);
  std::thread leaves([&] { other.Close(); });
  com_sentry com(100, 1500);
  EXPECT_EQ(com.Open(peer.Device(), 115200), 0);
  leaves.join();
}

TEST(ComPtyTest, KnowsPortsByTheirNumbers) {
  PtyPeer peer;
  sys::PortInfo info;
  info.device = peer.Device();
  sys::RegisterPort(977, &info);
  com_sentry com(100, 1500);
  EXPECT_EQ(com.Open(977, 115200), 0);
  EXPECT_EQ(com.Open("com977", 115200), 0);
  com.Close();
  sys::RegisterPort(977, nullptr);
}

}  // namespace
}  // namespace burnkit
