#include "ComEngine/replay_channel.h"

#include <gtest/gtest.h>

#include "channel_recorder.h"

namespace {

TEST(ReplayChannel, GivesBackWhatIsWritten) {
  std::atomic<std::uint64_t> received = 0;
  ReplayChannel channel(&received);
  ChannelRecorder whole, routed;
  const std::uint8_t block[] = {'\3', 'a', 'b'};
  EXPECT_FALSE(channel.Write(block, 3));
  ASSERT_TRUE(channel.Start());
  EXPECT_FALSE(channel.Write(block, 3));  // nobody to receive
  whole.Attach(&channel);
  EXPECT_TRUE(channel.Write(block, 3));
  EXPECT_EQ(whole.WaitForData("b"), "\3ab");

  channel.AddRoute(3, &routed);
  EXPECT_TRUE(channel.Write(block, 3));
  EXPECT_FALSE(channel.Write(block + 1, 2));  // no route 'a'
  EXPECT_EQ(routed.WaitForData("b"), "ab");
  EXPECT_EQ(channel.GetRxByteCount(), 5);
  channel.Close();
  EXPECT_FALSE(channel.Write(block, 3));
}

}  // namespace
