#include "ComEngine/rs232_channel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <future>
#include <thread>

#include "channel_recorder.h"
#include "support/pty_peer.h"

namespace {

using namespace std::string_literals;
using testing::HasSubstr;

const std::string kPattern = "\xAC\xDB\xCF\xE5";

class Rs232ChannelTest : public testing::Test {
 protected:
  explicit Rs232ChannelTest(std::uint32_t flow_control = 0)
      : channel(&received_bytes, Config(), 115200, flow_control, 10000) {
    recorder.Attach(&channel);
  }

  ComConnectionConfig Config() const {
    ComConnectionConfig config;
    config.name = peer.Device();
    return config;
  }
  bool Write(std::string_view text) {
    return channel.Write(reinterpret_cast<const std::uint8_t*>(text.data()),
                         static_cast<std::uint32_t>(text.size()));
  }
  int Ioctl(std::uint32_t code, std::uint8_t value = 0) {
    return channel.DispatchIoctl(code, &value, nullptr);
  }

  PtyPeer peer;
  ChannelRecorder recorder;
  std::atomic<std::uint64_t> received_bytes = 7;
  Rs232Channel channel;
};

TEST_F(Rs232ChannelTest, WakesTheTargetAndCarriesBytes) {
  ASSERT_TRUE(channel.Start());
  EXPECT_EQ(peer.Receive(8), kPattern + kPattern);
  EXPECT_EQ(recorder.WaitForStatuses("1"), "1");
  peer.Send("hello\x11");
  EXPECT_EQ(recorder.WaitForData("\x11"), "hello\x11");
  EXPECT_FALSE(channel.IsDown());
  EXPECT_EQ(channel.GetRxByteCount(), 6u);
  EXPECT_TRUE(Write("a\x11z"));
  EXPECT_EQ(peer.Receive(3), "a\x11z");

  channel.Close();
  EXPECT_TRUE(channel.IsStopped());
  EXPECT_FALSE(Write("late"));
  EXPECT_EQ(recorder.WaitForStatuses("2"), "12");
}

TEST_F(Rs232ChannelTest, SendsNoPatternOnceDisabled) {
  EXPECT_EQ(Ioctl(kDisableConnectPattern), 0);
  ASSERT_TRUE(channel.Start());
  EXPECT_TRUE(Write("x"));
  EXPECT_EQ(peer.Receive(2, 50), "x");
}

TEST_F(Rs232ChannelTest, SecondOpenerIsToldThatThePortIsInUse) {
  ASSERT_TRUE(channel.Start());
  Rs232Channel second(&received_bytes, Config(), 115200, 0, 5);
  EXPECT_FALSE(second.Start());  // nobody to receive
  recorder.Attach(&second);
  EXPECT_FALSE(second.Start());
  EXPECT_THAT(recorder.WaitForLog("Close one"),
              HasSubstr("Multiple KLV connect to the same port. Close one before connecting!"));
  EXPECT_EQ(second.GetDescription(), peer.Device() + " (init failed)");
  EXPECT_EQ(second.GetState(), 4);
}

TEST_F(Rs232ChannelTest, ComesBackAfterAHangUp) {
  EXPECT_EQ(Ioctl(kSetUnplugDetection, 1), 0);
  ASSERT_TRUE(channel.Start());
  recorder.WaitForStatuses("1");
  peer.HangUp();
  EXPECT_EQ(recorder.WaitForStatuses("2"), "152");
  EXPECT_FALSE(Write("x"));
  peer.ComeBack();
  EXPECT_EQ(recorder.WaitForStatuses("211"), "15211");
  EXPECT_EQ(peer.Receive(8), kPattern + kPattern);
  peer.Send("back");
  EXPECT_EQ(recorder.WaitForData("back"), "<reset>back");
}

// A phone that restarts may take its port away just when we have opened it.
TEST_F(Rs232ChannelTest, MissesAPortThatGoesWhileItIsSetUp) {
  struct : Rs232Channel {
    using Rs232Channel::Rs232Channel;
    bool SetupComm(std::uint32_t, std::uint32_t) override {
      peer->HangUp();
      return true;
    }
    PtyPeer* peer = nullptr;
  } vanishing(&received_bytes, Config(), 115200, 0, 5);
  vanishing.peer = &peer;
  recorder.Attach(&vanishing);
  EXPECT_TRUE(!vanishing.Start() || vanishing.DispatchIoctl(kCheckCable, nullptr, nullptr) != 0);
}

TEST_F(Rs232ChannelTest, GivesUpOnABlockedPeer) {
  ASSERT_TRUE(channel.Start());
  sys::SerialTimeouts timeouts{.read_interval = 1, .read_constant = 5, .write_constant = 5};
  EXPECT_EQ(channel.DispatchIoctl(kSetTimeouts, &timeouts, nullptr), 0);
  EXPECT_FALSE(Write(std::string(1 << 20, 'x')));
  EXPECT_THAT(recorder.WaitForLog("timeout("), HasSubstr("WriteFile timeout(Retry:3)"));
}

TEST_F(Rs232ChannelTest, RelayAndMonitorBothSeeTheData) {
  std::string relayed, monitored;
  const auto append = [](const std::uint8_t* data, std::uint32_t length, void* context) {
    static_cast<std::string*>(context)->append(reinterpret_cast<const char*>(data), length);
    return 1;
  };
  ChannelReceiveHook relay{append, &relayed};
  ChannelReceiveHook monitor{append, &monitored};
  EXPECT_EQ(channel.DispatchIoctl(kSetReceiveHook, &relay, nullptr), 0);
  EXPECT_EQ(channel.DispatchIoctl(kSetReceiveMonitor, &monitor, nullptr), 0);
  ASSERT_TRUE(channel.Start());
  peer.Send("seen");
  recorder.WaitForData("seen");
  channel.Close();
  EXPECT_EQ(relayed, "seen");
  EXPECT_EQ(monitored, "seen");

  // Injected data goes through the relay first, which may keep it.
  std::uint32_t length = 3;
  char injected[] = "inj";
  EXPECT_EQ(channel.DispatchIoctl(kInjectReceived, injected, &length), 0);
  EXPECT_EQ(recorder.WaitForData("inj"), "seeninj");
  relay.function = [](const std::uint8_t*, std::uint32_t, void*) { return 0; };
  EXPECT_EQ(channel.DispatchIoctl(kSetReceiveHook, &relay, nullptr), 0);
  EXPECT_EQ(channel.DispatchIoctl(kInjectReceived, injected, &length), 0);
  EXPECT_EQ(recorder.WaitForData("inj"), "seeninj");
}

TEST_F(Rs232ChannelTest, AnswersItsControlCodes) {
  char text[100];
  std::uint32_t size = 3;
  EXPECT_EQ(channel.DispatchIoctl(kGetDescription, text, &size), -1);
  EXPECT_EQ(size, peer.Device().size() + 1);
  EXPECT_EQ(channel.DispatchIoctl(kGetDescription, text, &size), 0);
  EXPECT_EQ(text, peer.Device());
  EXPECT_EQ(channel.DispatchIoctl(kGetDescription, text, nullptr), -1);

  // Time-outs given to a closed port are those of the next start.
  sys::SerialTimeouts timeouts{.read_interval = 9, .read_constant = 6, .write_constant = 7};
  EXPECT_EQ(channel.DispatchIoctl(kSetTimeouts, &timeouts, nullptr), -1);
  ASSERT_TRUE(channel.Start());
  EXPECT_EQ(channel.DispatchIoctl(kGetTimeouts, &timeouts, nullptr), 0);
  EXPECT_EQ(timeouts.read_constant, 6u);
  EXPECT_EQ(timeouts.write_constant, 7u);

  std::uint32_t baud_rate = 921600;
  EXPECT_EQ(channel.DispatchIoctl(kSetBaudRate, &baud_rate, nullptr), 0);
  sys::SerialState state;
  EXPECT_EQ(channel.DispatchIoctl(kGetSerialState, &state, nullptr), 0);
  EXPECT_EQ(state.baud_rate, 921600u);
  for (std::uint32_t code = 0x1000; code <= 0x1010; ++code) {
    const bool without_argument = code == kSendXon || code == kToggleDebug ||
                                  code == kDisableConnectPattern || code == kDisableXonTimer;
    EXPECT_EQ(channel.DispatchIoctl(code, nullptr, nullptr), without_argument ? 0 : -1) << code;
  }
}

class Rs232FlowControlTest : public Rs232ChannelTest {
 protected:
  Rs232FlowControlTest() : Rs232ChannelTest(kNumberedEscapes) {}
};

TEST_F(Rs232FlowControlTest, EscapesAndKeepsTheTargetSending) {
  ASSERT_TRUE(channel.Start());
  const std::string start = "\x11" + kPattern + kPattern;
  EXPECT_EQ(peer.Receive(start.size()), start);
  EXPECT_TRUE(Write("\x13"));
  EXPECT_EQ(peer.Receive(3), "\x77\x02\x11");  // and the next XON
  peer.Send("a\x77");
  recorder.WaitForData("a");
  peer.Send("\x01z");
  EXPECT_EQ(recorder.WaitForData("z"), "a\x11z");

  EXPECT_EQ(Ioctl(kMuteTransmit, 1), 0);
  EXPECT_TRUE(Write(std::string(100000, '\x11')));
}

using Rs232ChannelThreads = Rs232ChannelTest;

TEST_F(Rs232ChannelThreads, ClosesAtOnceWithABlockedWriter) {
  ASSERT_TRUE(channel.Start());
  sys::SerialTimeouts endless{.read_interval = 1};
  EXPECT_EQ(channel.DispatchIoctl(kSetTimeouts, &endless, nullptr), 0);
  std::thread writer([&] { EXPECT_FALSE(Write(std::string(1 << 20, 'x'))); });
  peer.Receive(100);  // the writer is at it
  const auto start = std::chrono::steady_clock::now();
  channel.Close();
  writer.join();
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
}

TEST_F(Rs232ChannelThreads, ReadsWhatATargetSendsBeforeItListens) {
  sys::SerialTimeouts endless{.read_interval = 1};
  channel.DispatchIoctl(kSetTimeouts, &endless, nullptr);
  std::future<bool> written;
  std::function<void()> write_all = [&] {
    written = std::async(std::launch::async, [&] { return Write(std::string(1 << 20, 'x')); });
    EXPECT_THAT(peer.Receive(100), HasSubstr("x"));  // the writer is at it
  };
  // Comes from the receive thread, between the first pattern and the second.
  ChannelStatusCallback on_open{[](int code, void* context) {
                                  if (code != kPortOpen) return;
                                  (*static_cast<std::function<void()>*>(context))();
                                },
                                &write_all};
  channel.DispatchIoctl(kSetStatusCallback, &on_open, nullptr);
  ASSERT_TRUE(channel.Start());
  peer.Send("hello");
  EXPECT_EQ(recorder.WaitForData("hello"), "hello");
  channel.Close();
  EXPECT_FALSE(written.get());

  recorder.Attach(&channel);
  ASSERT_TRUE(channel.Start());  // while the line is still full
  peer.Send("again");
  EXPECT_EQ(recorder.WaitForData("again"), "helloagain");
}

}  // namespace
