#include "Utilities/Others/com_port_info.h"

#include <gtest/gtest.h>

#include "System/ports.h"
#include "System/serial.h"
#include "support/pty_peer.h"

namespace {

TEST(ComPortInfoTest, KnowsAPortByItsWholeNumber) {
  const PtyPeer peer;
  sys::PortInfo port;
  port.device = peer.Device();
  sys::RegisterPort(7002, &port);
  port.hardware_ids = {"USB\\VID_1234&REV_1", "USB\\VID_1234"};
  sys::RegisterPort(7001, &port);
  EXPECT_EQ(GetHardwareIdOfComPort(7001), "USB\\VID_1234&REV_1");
  EXPECT_EQ(GetHardwareIdOfComPort(7002), "Unknown");
  EXPECT_EQ(GetHardwareIdOfComPort(700), "");

  EXPECT_TRUE(IsComPortReallyExist_r({}, 7001));
  const sys::Handle held = sys::OpenSerial(peer.Device());
  EXPECT_NE(held, sys::kNoHandle);
  EXPECT_FALSE(IsComPortReallyExist_r({}, 7001));
  sys::CloseHandle(held);
  for (const int number : {7001, 7002}) sys::RegisterPort(number, nullptr);
}

}  // namespace
