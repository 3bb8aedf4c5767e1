// Whole engines, from written bytes to frame callbacks.
#include "ComEngine/com_engine.h"

#include <gmock/gmock.h>

#include <atomic>
#include <memory>
#include <string>
#include <thread>

#include "ComEngine/ipc_channel.h"
#include "System/wait.h"
#include "frame_collector.h"
#include "support/asleep.h"
#include "support/pty_peer.h"

namespace {

using testing::ElementsAre;

struct Connection {
  explicit Connection(int type) : engine(CreateComEngine(type), DeleteComEngine) {
    config.channel_type = ChannelType::kReplay;
    config.dhl_callbacks.fill(frames.Callback());
    config.tst_callback = config.mipc_callback = frames.Callback();
  }

  bool Open() { return engine->Configure(config) == 0 && engine->Connect() == 0; }
  int Write(const char* hex) {
    const auto bytes = FromHex(hex);
    return engine->Write(bytes.data(), bytes.size());
  }

  FrameCollector frames;
  FrameCommConfig config;
  std::unique_ptr<ComEngine, decltype(&DeleteComEngine)> engine;
};

TEST(ComEngineThreads, CutsTheFramesOfEachProtocol) {
  const struct {
    int type;
    const char* written;
    std::vector<std::string> frames;
  } kCases[] = {
      {kDhlEngine,
       "AC CA 00 FF 0B 00 AC DB CF E5 00 02 03 00 11 22 33",
       {"0/5@6: AC DB CF E5", "0/2@10: 00 02 03 00 11 22 33"}},
      {kTstEngine, "55 00 02 64 41 72", {"0/7@0: 55 00 02 64 41 72"}},
      {kMipcEngine,
       "84 19 54 24 01 00 00 00 00 00 19 40 01 00 00 00",
       {"0/12@0: 84 19 54 24 00 00 00 00 00 00 19 40 01 00 00 00"}},
  };
  for (const auto& c : kCases) {
    Connection connection(c.type);
    for (const bool queued : {true, false}) {
      connection.config.queued = queued;
      EXPECT_EQ(connection.Write(c.written), -1);
      ASSERT_TRUE(connection.Open());
      EXPECT_EQ(connection.Write(c.written), 0);
      EXPECT_EQ(connection.engine->GetRxByteCount(), FromHex(c.written).size());
      EXPECT_EQ(connection.frames.WaitForFrames(c.frames.size()), c.frames);
      connection.frames.Clear();
      EXPECT_EQ(connection.engine->Disconnect(), 0);
    }
    EXPECT_EQ(connection.engine->Connect(), -1);
  }
  EXPECT_EQ(CreateComEngine(3), nullptr);
  DeleteComEngine(nullptr);
}

TEST(ComEngine, RefusesSettingsThatCantWork) {
  Connection connection(kDhlEngine);
  std::uint8_t status[2] = {};  // empty, full
  EXPECT_EQ(connection.engine->Connect(), -1);
  EXPECT_EQ(connection.engine->Ioctl(kGetQueueStatus, status, nullptr), -1);
  EXPECT_EQ(connection.engine->Ioctl(0x1234, nullptr, nullptr), -2);

  auto& config = connection.config;
  for (const int type : {2, 5, 10}) {
    config.channel_type = static_cast<ChannelType>(type);
    EXPECT_FALSE(connection.Open()) << type;
  }
  config.channel_type = ChannelType::kNone;
  EXPECT_TRUE(connection.Open());
  EXPECT_EQ(connection.Write("00"), -1);

  config.mode = 3;
  EXPECT_FALSE(connection.Open());
  config.mode = 1;
  config.dhl_callbacks[6].function = nullptr;
  EXPECT_FALSE(connection.Open());
  config.mode = 0;  // one parser
  EXPECT_TRUE(connection.Open());
  EXPECT_EQ(connection.engine->Ioctl(kGetQueueStatus, status, nullptr), 0);
  EXPECT_THAT(status, ElementsAre(1, 0));
}

TEST(ComEngineThreads, HookMaySendInTheChannelsPlace) {
  Connection connection(kTstEngine);
  ASSERT_TRUE(connection.Open());
  struct {
    int answer;
    std::string sent;
  } sender;
  EngineTxHook hook{[](const std::uint8_t* data, std::uint32_t length, void* context) {
                      auto& self = *static_cast<decltype(sender)*>(context);
                      self.sent += ToHex(data, length);
                      return self.answer;
                    },
                    &sender};
  EXPECT_EQ(connection.engine->Ioctl(kSetTransmitHook, &hook, nullptr), 0);
  EXPECT_EQ(connection.engine->Ioctl(kSetTransmitHook, nullptr, nullptr), -1);
  sender.answer = 2;
  EXPECT_EQ(connection.Write("55 00 02 64 42 71"), 0);
  sender.answer = 1;
  EXPECT_EQ(connection.Write("55 00 02 64 41 72"), 0);
  EXPECT_EQ(sender.sent, " 55 00 02 64 42 71 55 00 02 64 41 72");
  EXPECT_THAT(connection.frames.WaitForFrames(1), ElementsAre("0/7@0: 55 00 02 64 41 72"));
}

// The rest of a payload that was never finished must not swallow what comes after.
TEST(ComEngineThreads, ResetAbandonsTheFrameInProgress) {
  for (const std::uint32_t mode : {0, 1}) {
    Connection connection(kDhlEngine);
    connection.config.mode = mode;
    connection.config.queued = mode == 0;
    ASSERT_TRUE(connection.Open());
    EXPECT_EQ(connection.Write("AC CA 00 FF 40 00 AC DB CF"), 0);
    EXPECT_EQ(connection.engine->Ioctl(kResetReceivers, nullptr, nullptr), 0);
    EXPECT_EQ(connection.Write("AC CA 00 FF 04 00 AC DB CF E5"), 0);
    EXPECT_THAT(connection.frames.WaitForFrames(1), ElementsAre("0/5@15: AC DB CF E5"));
    connection.engine->Disconnect();
    EXPECT_EQ(connection.engine->Ioctl(kResetReceivers, nullptr, nullptr), 0);
  }
}

// A callback that answers each frame and resets the receivers, as a handler that lost its way may.
struct Answerer {
  static void Take(std::uint16_t, const std::uint8_t* data, std::uint32_t size,
                   const FCRxExtraParam_s*, void* context) {
    auto& self = *static_cast<Answerer*>(context);
    self.thread_id = sys::CurrentThreadId();
    self.engine->Ioctl(kResetReceivers, nullptr, nullptr);
    for (int i = 0; i < self.answers; ++i) self.engine->Write(data, size);
  }
  ComEngine* engine;
  int answers;
  std::atomic<std::uint32_t> thread_id;
};

class SerialEngineThreads : public testing::Test {
 protected:
  bool Open(int answers) {
    answerer_.engine = connection_.engine.get();
    answerer_.answers = answers;
    connection_.config.channel_type = ChannelType::kSerial;
    connection_.config.port.name = peer_.Device();
    connection_.config.dhl_callbacks.fill({&Answerer::Take, &answerer_});
    return connection_.Open();
  }

  const std::string marker_ = "\xAC\xDB\xCF\xE5";
  const std::string payload_ = std::string("\xAC\xCA\x00\xFF\x04\x00", 6) + marker_;
  PtyPeer peer_;
  Connection connection_{kDhlEngine};
  Answerer answerer_{};
};

TEST_F(SerialEngineThreads, DisconnectsWhileCallbacksWrite) {
  for (int round = 0; round < 5; ++round) {
    ASSERT_TRUE(Open(1));
    EXPECT_EQ(peer_.Receive(8), marker_ + marker_);
    for (int i = 0; i < 100; ++i) peer_.Send(payload_);
    EXPECT_EQ(peer_.Receive(4), marker_);
    EXPECT_EQ(connection_.engine->Disconnect(), 0);
    while (!peer_.Receive(1000, 20).empty()) {
    }
  }
}

// The target has stopped reading, so the callback is stuck in its write.
TEST_F(SerialEngineThreads, DisconnectsWhileAWriteIsBlocked) {
  ASSERT_TRUE(Open(100'000));
  EXPECT_EQ(peer_.Receive(8), marker_ + marker_);
  peer_.Send(payload_);
  EXPECT_EQ(peer_.Receive(4), marker_);
  AwaitSleep(answerer_.thread_id);
  const std::uint32_t start = sys::TickCount();
  EXPECT_EQ(connection_.engine->Disconnect(), 0);
  EXPECT_LT(sys::TickCount() - start, 3000);
}

class SharedMemoryEngineThreads : public testing::Test {
 protected:
  bool Open(Connection* connection) {
    connection->config.channel_type = ChannelType::kSharedMemory;
    IpcNames names{to_target_.c_str(), to_host_.c_str()};
    std::uint32_t wait_ms = 20;
    auto& engine = *connection->engine;
    return engine.Configure(connection->config) == 0 &&
           engine.Ioctl(kSetIpcNames, &names, nullptr) == 0 &&
           engine.Ioctl(kSetIpcWait, &wait_ms, nullptr) == 0 && engine.Connect() == 0;
  }

  const std::string to_target_ = "velk-test-to-target-" + std::to_string(sys::CurrentProcessId());
  const std::string to_host_ = "velk-test-to-host-" + std::to_string(sys::CurrentProcessId());
};

TEST_F(SharedMemoryEngineThreads, TalksToASimulator) {
  Connection connection(kDhlEngine);
  ASSERT_TRUE(Open(&connection));
  Connection second(kDhlEngine);
  EXPECT_FALSE(Open(&second));  // the first has the name

  CShare in, out;
  ASSERT_TRUE(in.Open(to_target_, 65'536));
  ASSERT_TRUE(out.Open(to_host_, 65'536));
  const auto marker = FromHex("AC DB CF E5");
  EXPECT_EQ(out.Write(marker.data(), 4, sys::kForever), 4);
  EXPECT_THAT(connection.frames.WaitForFrames(1), ElementsAre("0/5@6: AC DB CF E5"));

  EXPECT_EQ(connection.Write("AA"), -1);  // not taken in time
  std::thread reader([&] {
    std::uint8_t message[2] = {};
    EXPECT_EQ(in.Read(message, 2), 1);
    EXPECT_EQ(message[0], 0xBB);
  });
  while (connection.Write("BB") != 0) {
  }
  reader.join();
  EXPECT_EQ(connection.engine->Disconnect(), 0);
  EXPECT_EQ(connection.Write("CC"), -1);
}

}  // namespace
