#include "ComEngine/comm_io_rs232_channel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "channel_recorder.h"
#include "support/pty_peer.h"

namespace {

using testing::HasSubstr;
using testing::Not;

std::atomic<std::uint64_t> received_bytes;

bool Write(CommChannel* channel, std::string_view text) {
  return channel->Write(reinterpret_cast<const std::uint8_t*>(text.data()),
                        static_cast<std::uint32_t>(text.size()));
}

TEST(CommIoRs232ChannelThreads, CarriesThePortThroughTheUsersLibrary) {
  ChannelRecorder recorder;
  ComConnectionConfig config;
  config.port_number = 5;
  config.name = "echo";
  {
    CommIoRs232Channel channel(&received_bytes, config, 115200, 0, 5, {COMM_IO_LIBRARY});
    recorder.Attach(&channel);
    channel.DispatchIoctl(kDisableConnectPattern, nullptr, nullptr);
    ASSERT_TRUE(channel.Start());
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(Write(&channel, std::to_string(i) + " "));
    EXPECT_EQ(channel.DispatchIoctl(kCheckCable, nullptr, nullptr), 0) << "without settings, too";
    EXPECT_EQ(recorder.WaitForData("19 "), "0 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18 19 ");
  }
  const std::string log = recorder.WaitForLog("done");
  EXPECT_THAT(log, HasSubstr("Load QbtCommIOPurgeComm failed"));
  EXPECT_THAT(log, Not(HasSubstr("Load QbtCommIOWrite failed")));
  EXPECT_THAT(log, HasSubstr("../configs/IOChannel.ini"));
  EXPECT_THAT(log, HasSubstr("[WARNING][CustomizedIO DLL] closed 1"));

  config.port_number = 6;
  CommIoRs232Channel refused(&received_bytes, config, 115200, 0, 5, {COMM_IO_LIBRARY});
  recorder.Attach(&refused);
  EXPECT_FALSE(refused.Start());
  EXPECT_EQ(refused.GetState(), 4);
}

TEST(CommIoRs232ChannelTest, IsAPlainSerialChannelWithoutALibrary) {
  PtyPeer peer;
  ChannelRecorder recorder;
  ComConnectionConfig config;
  config.name = peer.Device();
  CommIoRs232Channel channel(&received_bytes, config, 115200, 0, 5);
  EXPECT_THAT(recorder.WaitForLog("load IOChannel.dll"), HasSubstr("Not found QbtCommIODLL.dll"));
  recorder.Attach(&channel);
  ASSERT_TRUE(channel.Start());
  peer.Send("hello");
  EXPECT_EQ(recorder.WaitForData("hello"), "hello");
}

}  // namespace
