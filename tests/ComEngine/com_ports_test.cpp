#include "ComEngine/com_ports.h"

#include <gtest/gtest.h>

#include "ComEngine/auto_connection_channel.h"
#include "System/ports.h"
#include "channel_recorder.h"
#include "support/pty_peer.h"

namespace {

ComConnectionConfig Port(int number, const char* hardware_ids, const char* location = "1-1") {
  ComConnectionConfig port;
  port.port_number = number;
  port.hardware_ids = hardware_ids;
  port.location = location;
  return port;
}

TEST(ComPortsTest, ReadsTheUsbInterfaceNumber) {
  const std::pair<const char*, int> cases[] = {{"usb\\vid_0001&pid_0002&mi_0a", 10},
                                               {"USB\\VID_0001&MI_02\nUSB\\VID_0001\n", 2},
                                               {"USB\\VID_0001&MI_", -1},
                                               {"USB\\VID_0001&MI_xy", -1},
                                               {"USB\\VID_0001", -1}};
  for (const auto& [ids, number] : cases) EXPECT_EQ(GetUsbInterfaceNumber(ids), number) << ids;
}

TEST(ComPortsTest, FindsThePortByFilterLocationAndInterfaceOrder) {
  const std::vector<ComConnectionConfig> ports = {
      Port(101, "PID_7&MI_02"), Port(102, "PID_7&MI_00"), Port(103, "PID_7&MI_00"),
      Port(104, "PID_8"), Port(105, "PID_8", "2-4")};
  struct Case {
    std::vector<std::string> filters;
    const char* location;
    std::uint32_t order;
    int port;
  } const cases[] = {
      {{"PID_7"}, "", 0, 103},  // the higher port of one interface number
      {{"PID_7"}, "", 1, 101},          {{"PID_7"}, "", 2, -1},    {{"PID_9", "PID_7"}, "", 0, 103},
      {{"PID_7", "PID_8"}, "", 2, 101},  // ports without an interface number come first
      {{"PID_8"}, "2-4", 0, 105},       {{"PID_7"}, "2-4", 0, -1}, {{}, "", 0, -1},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(FindActivePort(ports, c.filters, c.location, c.order), c.port);
  }
}

TEST(AutoConnectionChannelThreads, FindsItsPortAndFindsItAgain) {
  PtyPeer peer;
  sys::PortInfo port;
  port.device = peer.Device();
  port.hardware_ids = {"TEST\\VID_1234&PID_5678&REV_0100", "TEST\\VID_1234&PID_5678"};
  sys::RegisterPort(300, &port);

  ChannelRecorder recorder;
  std::atomic<std::uint64_t> received_bytes;
  AutoConnectionChannel channel(&received_bytes, 5);
  recorder.Attach(&channel);
  EXPECT_EQ(channel.GetDescription(), "Searching COM port");
  char filter[] = "PID_5678\n";  // ends only the second of several ids
  std::uint8_t on = 1;
  std::uint32_t interval = 1;
  sys::SerialTimeouts timeouts{.read_interval = 1, .read_constant = 7};
  EXPECT_EQ(channel.DispatchIoctl(kAddHardwareIdFilter, filter, nullptr), 0);
  EXPECT_EQ(channel.DispatchIoctl(kSetMultiHardwareId, &on, nullptr), 0);
  EXPECT_EQ(channel.DispatchIoctl(kReuseLastPort, &on, nullptr), 0);
  EXPECT_EQ(channel.DispatchIoctl(kSetStabilityInterval, &interval, nullptr), 0);
  EXPECT_EQ(channel.DispatchIoctl(kSetTimeouts, &timeouts, nullptr), 0);

  ASSERT_TRUE(channel.Start());
  EXPECT_EQ(recorder.WaitForStatuses("1"), "1");
  timeouts = {};
  EXPECT_EQ(channel.DispatchIoctl(kGetTimeouts, &timeouts, nullptr), 0);
  EXPECT_EQ(timeouts.read_constant, 7u);
  peer.Send("one");
  EXPECT_EQ(recorder.WaitForData("one"), "one");

  peer.HangUp();
  EXPECT_EQ(recorder.WaitForStatuses("2"), "12");
  peer.ComeBack();
  EXPECT_EQ(recorder.WaitForStatuses("121"), "121");
  peer.Send("two");
  EXPECT_EQ(recorder.WaitForData("two"), "one<reset>two");

  channel.Close();
  OsalSetMultiHardwareIdFlag(false);
  sys::RegisterPort(300, nullptr);
}

}  // namespace
