#include "Utilities/Logger/traffic_relayer.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <string>

namespace {

TEST(TrafficRelayerThreads, CutsLongBlocksAndHasItsNameToItself) {
  const std::string name = "velk-relayer-test-" + std::to_string(getpid());
  const auto start = [&] {
    return CTrafficRelayer::StartEx({}, name + "-to", name + "-from",
                                    [](std::string_view) { return true; });
  };
  const auto relayer = start();
  ASSERT_NE(relayer, nullptr);
  EXPECT_EQ(start(), nullptr);

  ShareMemoryRelayChannel received, sent;
  ASSERT_TRUE(received.Open(name + "-to", 0x10000) && sent.Open(name + "-from", 0x10000));
  EXPECT_EQ(sent.Write("x", 1, 60000, true), 1) << "the first one is still ready";
  received.SetReady(true);
  relayer->Write(std::string(65532, 'a') + std::string(4468, 'b'));
  for (const std::string& expected : {std::string(65532, 'a'), std::string(4468, 'b')}) {
    std::string block(0x10000, '\0');
    block.resize(received.Read(block.data(), 0x10000));
    EXPECT_TRUE(block == expected) << block.size();
  }
}

}  // namespace
