// What goes to the modem and to its port besides requests.
#include "velk/modem_link.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>
#include <string>

#include "System/file.h"
#include "System/ports.h"
#include "VelkHandle/handle_table.h"
#include "simulator/frames/framing.h"
#include "support/bytes.h"
#include "support/pty_peer.h"
#include "support/scratch_folder.h"
#include "support/target_database.h"
#include "velk/connect.h"
#include "velk/nvram.h"
#include "velk/nvram_database.h"
#include "velk/session.h"

namespace {

// A connection to nothing but a port.
class ModemLinkTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS); }
  void TearDown() override {
    MHA::Instance().GetHandle(0).link().databases().Remove(0, 0);  // it would outlive the handle
    VELK_Deinit();
  }

  void Open(VELK_MODEM_CH channel, VELK_MODEM_SRV protocol = VELK_MODEM_SRV_TST) {
    VELK_COMM_START_PARAM parameters;
    parameters.link.port_name = peer_.Device();
    parameters.link.protocol = protocol;
    parameters.link.channel_type = channel;
    ASSERT_EQ(MHA::Instance().GetHandle(0).session().VELK_COMM_Start(parameters), VELK_SUCCESS);
  }

  PtyPeer peer_;
  const ScratchFolder folder_;
};

TEST_F(ModemLinkTest, CarriesVirtualChannels) {
  std::promise<std::string> received;
  const auto receive = [](const unsigned char* data, unsigned length, void* argument) {
    static_cast<std::promise<std::string>*>(argument)->set_value({data, data + length});
  };
  EXPECT_EQ(VELK_VC_RegisterReceiveHandler_r(0, 2, receive, &received), VELK_SUCCESS);
  EXPECT_EQ(VELK_VC_RegisterReceiveHandler_r(0, 8, receive, &received), VELK_SUCCESS);
  EXPECT_EQ(VELK_VC_RegisterReceiveHandler_r(0, 9, receive, &received), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_VC_RegisterReceiveHandler_r(0, -1, receive, &received), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_VC_RegisterReceiveHandler_r(0, 2, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_VC_SendData_r(0, 2, "data", 4), VELK_FAILED) << "there is no tunnel";

  Open(VELK_MODEM_CH_TUNNEL);
  EXPECT_EQ(VELK_VC_SendData_r(0, 2, "data", 4), VELK_SUCCESS);
  EXPECT_NE(peer_.ReceiveUntil("data").find(Bytes("55 00 04 D2") + "data"), std::string::npos);
  EXPECT_EQ(VELK_VC_SendData_r(0, 9, "data", 4), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_VC_SendData_r(0, 2, nullptr, 4), VELK_INVALID_ARGUMENTS);
  simulator::Packet packet;
  packet.content = simulator::Packet::kTunnel;
  packet.tunnel = simulator::Tunnel{.modem = 2};
  packet.local = "answer";
  peer_.Send(simulator::MakeFrame(packet));
  EXPECT_EQ(received.get_future().get(), "answer");

  // What waits for its turn goes to the handler that is registered then.
  CVelkAdaptation& link = MHA::Instance().GetHandle(0).link();
  std::promise<void> go_on;
  std::promise<std::string> received_later;
  link.callbacks().Post([&] { go_on.get_future().wait(); });
  link.virtual_channels().VirtualChannelRxDispatcher(0xDA, "late");
  EXPECT_EQ(VELK_VC_RegisterReceiveHandler_r(0, 2, receive, &received_later), VELK_SUCCESS);
  go_on.set_value();
  EXPECT_EQ(received_later.get_future().get(), "late");
}

TEST_F(ModemLinkTest, SendsFilterFilesInTheirFrames) {
  struct Row {
    const char* file;
    const char* sent;  // null when the file is refused
  };
  constexpr Row kRows[] = {
      {"CD AB 54 24 01 00 00 00  00 00 00 00  02 00 00 00 55 5A  00 00 00 00  00 00 00 00  FF",
       "55 00 04 63 05 00 00 00 37  55 00 06 63 02 00 02 00 5A 01 5A 5A 3F"
       "55 00 04 63 04 00 00 00 36  55 00 04 63 03 00 00 00 31"},
      {"CD AB 54 24 02 00 00 00  55 01 02", "55 01 02"},
      {"CD AB 54 24 02 00 00 00", nullptr},
      {"CD AB 54 24 03 00 00 00  55 01 02", nullptr},
      {"24 54 AB CD 02 00 00 00  55 01 02", nullptr},
      {"CD AB 54 24 01 00 00 00  00 00 00 00  FF FF FF FF 55 5A", nullptr},
      {"CD AB 54 24 01 00 00 00  00 00 00 00  00 00 00 00  00 00 00 00", nullptr},
      {"", nullptr},
  };
  Open(VELK_MODEM_CH_NATIVE);
  const std::string path = folder_ / "filter.bin";
  for (const Row& row : kRows) {
    SCOPED_TRACE(row.file);
    ASSERT_TRUE(sys::ReplaceFile(path, Bytes(row.file)));
    const VELK_RESULT result = VELK_MDLogging_SetFilterToTarget(path.c_str());
    EXPECT_EQ(result, row.sent != nullptr ? VELK_SUCCESS : VELK_MDLOGGING_SET_FILTER_FAILED);
    if (row.sent != nullptr) {
      const std::string sent = Bytes(row.sent);
      EXPECT_TRUE(peer_.ReceiveUntil(sent).ends_with(sent));
    }
  }
  ASSERT_TRUE(sys::ReplaceFile(
      path, Bytes("CD AB 54 24 01 00 00 00 FC FF 00 00") + std::string(0xFFFC + 12, '\0')));
  EXPECT_EQ(VELK_MDLogging_SetFilterToTarget(path.c_str()), VELK_MDLOGGING_SET_FILTER_FAILED)
      << "too long for a frame";
  EXPECT_EQ(VELK_MDLogging_SetFilterToTarget(""), VELK_FAILED);
  EXPECT_EQ(VELK_MDLogging_SetFilterToTarget_Unicode(nullptr), VELK_MDLOGGING_SET_FILTER_FAILED);
}

TEST_F(ModemLinkTest, TakesTheDefaultFilterFromTheDatabase) {
  const std::string database = folder_ / "modem.xml";
  EXPECT_EQ(VELK_MDLogging_GetVelkDefaultFilterFile_r(0, database.c_str(), "/"), VELK_FILE_ERROR);
  EXPECT_EQ(VELK_NVRAM_GetFilebyEnum_r(0, database.c_str(), "x"), VELK_NVRAM_DB_NOT_LOADED);
  ASSERT_TRUE(sys::ReplaceFile(database, R"(<DB version="1.0"><Enums>
      <Enum name="@trawlix_filter@velk" size="4"><Enumerator key="the filter" value="0"/></Enum>
      </Enums></DB>)"));
  EXPECT_EQ(VELK_MDLogging_GetVelkDefaultFilterFile_r(0, database.c_str(), folder_.path().c_str()),
            VELK_SUCCESS);
  EXPECT_EQ(sys::ReadWholeFile(folder_ / "trawlix_filter_velk.bin"), "the filter");
  EXPECT_EQ(VELK_NVRAM_GetFilebyEnum_r(0, database.c_str(), "x"), VELK_INTERNAL_DB_ERROR);
  EXPECT_EQ(VELK_MDlogging_GetMemoryDumpFile_r(0, nullptr, database.c_str()), VELK_FAILED)
      << "not over this link";
}

TEST_F(ModemLinkTest, CancelsAMemoryDump) {
  Open(VELK_MODEM_CH_NATIVE, VELK_MODEM_SRV_DHL);
  const std::string path = folder_ / "memory.bin";
  auto dump = std::async(std::launch::async, [&path] {
    return VELK_MDlogging_GetMemoryDumpFile_r(0, TargetDatabasePath(91).c_str(), path.c_str());
  });
  ASSERT_TRUE(peer_.ReceiveUntil("\x31").ends_with("\x31")) << "the question for memory";
  VELK_CancelAllBlockingCall();
  EXPECT_EQ(dump.get(), VELK_CANCELED);
}

class PortScanTest : public ModemLinkTest {
 protected:
  static constexpr int kFirst = 700;

  void TearDown() override {
    for (int number = kFirst; number < next_; ++number) sys::RegisterPort(number, nullptr);
    ModemLinkTest::TearDown();
  }

  void PlugIn(const char* hardware_id) {
    sys::PortInfo port;
    port.device = peer_.Device();
    port.hardware_ids = {hardware_id};
    sys::RegisterPort(next_++, &port);
  }

  std::atomic<int> next_ = kFirst;
  std::uint16_t port_ = 0;
  int stop_ = 1;
  char id_[12] = "old";
};

TEST_F(PortScanTest, FindsAPortThatIsPluggedIn) {
  PlugIn("USB\\VID_1234&PID_0001");
  auto scan = std::async(std::launch::async, [this] {
    return VELK_GetDynamicUSBComPortExWithFilter(10000, &port_, &stop_, id_, sizeof id_,
                                                 "VID_ABCD vid_1234&pid_0002");
  });
  // Ports that are there before the first look don't count.
  while (scan.wait_for(std::chrono::milliseconds(5)) != std::future_status::ready) {
    PlugIn("USB\\VID_1234&PID_0001");
    PlugIn("USB\\VID_1234&PID_0002");
  }
  EXPECT_EQ(scan.get(), VELK_SUCCESS);
  EXPECT_GT(port_, kFirst);
  EXPECT_EQ((port_ - kFirst) % 2, 0) << "the other one is of another device";
  EXPECT_STREQ(id_, "USB\\VID_123");
}

TEST_F(PortScanTest, EndsInTimeOrWhenItIsStopped) {
  EXPECT_EQ(VELK_GetDynamicUSBComPortEx(0, &port_, &stop_, id_, sizeof id_), VELK_TIMEOUT);
  EXPECT_STREQ(id_, "");
  EXPECT_EQ(VELK_GetDynamicUSBComPort(0, &port_, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_GetDynamicUSBComPort_r(5, 0, &port_, &stop_), VELK_INVALID_HANDLE);
  stop_ = SCAN_STOP;
  auto scan = std::async(std::launch::async, [this] {
    return VELK_GetDynamicUSBComPortWithPrefix(10000, &port_, &stop_, "any");
  });
  const std::atomic_ref<int> stop(stop_);
  while (stop != 0) std::this_thread::yield();  // the scan begins
  stop = SCAN_STOP;
  EXPECT_EQ(scan.get(), VELK_USB_ENUMERATION_STOPPED);
}

}  // namespace
