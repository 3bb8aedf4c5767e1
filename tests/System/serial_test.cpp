#include "System/serial.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <cstring>
#include <optional>
#include <thread>

#include "System/system.h"
#include "support/pty_peer.h"

namespace {

using namespace std::string_literals;
using Clock = std::chrono::steady_clock;

constexpr sys::SerialTimeouts kFirstBytes{.read_interval = 1, .read_constant = 2000};

class SerialTest : public testing::Test {
 protected:
  void SetUp() override {
    port = sys::OpenSerial(peer.Device());
    ASSERT_NE(port, sys::kNoHandle);
    ASSERT_TRUE(sys::SetSerialTimeouts(port, kFirstBytes));
  }
  void TearDown() override { sys::CloseHandle(port); }

  // Nothing when the read fails.
  std::optional<std::string> Read(std::uint32_t size = 100) {
    std::string buffer(size, '\0');
    std::uint32_t count = 0;
    if (!sys::ReadSerial(port, buffer.data(), size, &count)) return std::nullopt;
    buffer.resize(count);
    return buffer;
  }
  bool Write(std::string_view data, std::uint32_t* count) {
    return sys::WriteSerial(port, data.data(), static_cast<std::uint32_t>(data.size()), count);
  }

  // Runs the call while `interrupt` ends it, and gives the call's last error.
  template <class Call, class Interrupt>
  std::uint32_t ErrorOfInterrupted(Call call, Interrupt interrupt) {
    std::uint32_t error = sys::kErrorNone;
    std::atomic<bool> done = false;
    std::thread caller([&] {
      if (!call()) error = sys::LastError();
      done = true;
    });
    while (!done) {
      sys::Sleep(1);
      interrupt();
    }
    caller.join();
    return error;
  }

  PtyPeer peer;
  sys::Handle port = sys::kNoHandle;
};

std::string AllBytes() {
  std::string bytes;
  for (int i = 0; i < 256; ++i) bytes += static_cast<char>(i);
  return bytes;
}

TEST_F(SerialTest, CarriesEveryByteBothWays) {
  std::uint32_t count = 0;
  EXPECT_TRUE(Write(AllBytes(), &count));
  EXPECT_EQ(count, 256u);
  EXPECT_EQ(peer.Receive(256), AllBytes());
  peer.Send(AllBytes());
  sys::SetSerialTimeouts(port, {.read_constant = 5000});
  EXPECT_EQ(Read(256), AllBytes());
}

TEST_F(SerialTest, ReadsAsTheTimeoutsSay) {
  struct Case {
    const char* name;
    sys::SerialTimeouts timeouts;
    std::string sent;
    std::string read;
    int least_ms;
    int most_ms;
  } const cases[] = {
      {"waits for all", {.read_interval = 0, .read_constant = 40}, "abc", "abc", 40, 2000},
      {"per byte", {.read_interval = 0, .read_multiplier = 4}, "abc", "abc", 40, 2000},
      {"all are there", {.read_interval = 0}, "0123456789", "0123456789", 0, 2000},
      {"first bytes", {.read_interval = 1, .read_constant = 60000}, "abc", "abc", 0, 2000},
      {"no first byte", {.read_interval = 1, .read_constant = 40}, "", "", 40, 2000},
      {"what is there", {.read_interval = sys::kForever}, "", "", 0, 30},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    sys::SetSerialTimeouts(port, c.timeouts);
    peer.Send(c.sent);
    const auto start = Clock::now();
    EXPECT_EQ(Read(10), c.read);
    const auto taken = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start);
    EXPECT_GE(taken.count(), c.least_ms);
    EXPECT_LE(taken.count(), c.most_ms);
  }
}

TEST_F(SerialTest, WriteToABlockedPeerEndsShort) {
  sys::SetSerialTimeouts(port, {.write_constant = 50});
  const std::string much(1 << 20, 'x');
  std::uint32_t count = 0;
  EXPECT_TRUE(Write(much, &count));
  EXPECT_GT(count, 0u);
  EXPECT_LT(count, much.size());
  // What was counted as written arrives, also after a purge.
  EXPECT_TRUE(sys::PurgeSerial(port, sys::kPurgeAll));
  EXPECT_EQ(peer.Receive(much.size(), 100).size(), count);
}

TEST_F(SerialTest, SecondOpenerIsRefusedUntilTheFirstCloses) {
  EXPECT_EQ(sys::OpenSerial(peer.Device()), sys::kNoHandle);
  EXPECT_EQ(sys::LastError(), sys::kErrorBusy);
  sys::CloseHandle(port);
  port = sys::OpenSerial(peer.Device());
  EXPECT_NE(port, sys::kNoHandle);
}

TEST_F(SerialTest, OpensNothingButSerialPorts) {
  EXPECT_EQ(sys::OpenSerial("/dev/no-such-port"), sys::kNoHandle);
  EXPECT_EQ(sys::LastError(), sys::kErrorNotFound);
  EXPECT_EQ(sys::OpenSerial("/dev/null"), sys::kNoHandle);
}

TEST_F(SerialTest, HangUpFailsReadsAndWrites) {
  peer.HangUp();
  std::uint32_t count = 0;
  EXPECT_EQ(Read(), std::nullopt);
  EXPECT_EQ(sys::LastError(), sys::kErrorDeviceFailure);
  EXPECT_FALSE(Write("x", &count));
  EXPECT_EQ(sys::LastError(), sys::kErrorDeviceFailure);
}

TEST_F(SerialTest, PurgeDropsWhatWasReceived) {
  peer.Send("old");
  EXPECT_EQ(Read(1), "o");
  EXPECT_TRUE(sys::PurgeSerial(port, sys::kPurgeRxClear));
  peer.Send("new");
  EXPECT_EQ(Read(), "new");
}

TEST_F(SerialTest, StateReadsBackAsWritten) {
  sys::SerialState state;
  EXPECT_TRUE(sys::GetSerialState(port, &state));
  state.baud_rate = 1843200;  // no standard rate
  state.flags |= sys::kSerialXonXoffOutput | sys::kSerialXonXoffInput | sys::kSerialStripNull;
  state.event_char = 7;
  EXPECT_TRUE(sys::SetSerialState(port, state));
  sys::SerialState read;
  EXPECT_TRUE(sys::GetSerialState(port, &read));
  EXPECT_EQ(std::memcmp(&read, &state, sizeof state), 0);

  peer.Send(
      "a\x11\x13"
      "b\x11");  // the driver acts on XON and XOFF and keeps them
  sys::SetSerialTimeouts(port, {.read_constant = 50});
  EXPECT_EQ(Read(), "ab");

  state.baud_rate = 0;
  EXPECT_FALSE(sys::SetSerialState(port, state));
}

using SerialThreads = SerialTest;

TEST_F(SerialThreads, CancelEndsTheCallUnderWayOnly) {
  sys::SetSerialTimeouts(port, {});  // endless
  const std::string much(1 << 20, 'x');
  std::uint32_t count = 0;
  const auto cancel = [&] { sys::CancelSerial(port); };
  EXPECT_EQ(ErrorOfInterrupted([&] { return Read().has_value(); }, cancel), sys::kErrorCancelled);
  EXPECT_EQ(ErrorOfInterrupted([&] { return Write(much, &count); }, cancel), sys::kErrorCancelled);
  sys::CancelSerial(port);
  peer.Send("x");
  EXPECT_EQ(Read(1), "x");
}

TEST_F(SerialThreads, CloseEndsTheCallUnderWay) {
  sys::SetSerialTimeouts(port, {});
  EXPECT_NE(ErrorOfInterrupted([&] { return Read().has_value(); }, [&] { sys::CloseHandle(port); }),
            sys::kErrorNone);
}

}  // namespace
