// The speed and the port of a connection, and its end.
#include <gmock/gmock.h>

#include <thread>

#include "BurnkitLib/flash_session.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::Command;
using testing::ElementsAre;

COM_PORT_SETTING Named(const std::string& name) {
  return {COM_PORT_BY_NAME, {.m_name = name.c_str()}};
}

std::pair<uint32_t, uint32_t> TimeoutsOf(const Session& session) {
  std::pair<uint32_t, uint32_t> timeouts;
  session.ft->m_com->GetCommTimeout(&timeouts.first, &timeouts.second);
  return timeouts;
}

TEST(LinkTest, DownloadsGoOnAtAnotherSpeedAndOnAnotherPort) {
  Session session({.usb_delay = std::chrono::seconds(1)});
  session.arg.m_com_ms_read_timeout = 70;
  session.arg.m_com_ms_write_timeout = 900;
  ASSERT_EQ(session.Connect(), S_DONE);
  const std::string image = chip::Image(10000);
  session.AddImage("boot", 0, image);
  const auto downloads = [&] {
    session.target.Storage(EMMC_PART_USER).Clear(0, image.size());
    EXPECT_EQ(session.Download(), S_DONE);
    EXPECT_TRUE(session.target.Storage(EMMC_PART_USER).Read(0, image.size()) == image);
    EXPECT_EQ(TimeoutsOf(session), std::pair(70u, 900u));
  };
  const Burnkit_ChangeBaudrate_Arg faster{UART_BAUD_921600, 0x102, nullptr, nullptr};
  session.target.Spoil(Command::kChangeSpeed, 1, {.instead = "?", .times = 2});
  ASSERT_EQ(Burnkit_ChangeBaudrate(session.ft, &faster), S_DONE);
  EXPECT_THAT(session.target.Requests(Command::kChangeSpeed), ElementsAre(ElementsAre(1, 2)));
  downloads();

  const std::string usb = session.target.UsbDevice();
  const COM_PORT_SETTING port = Named(usb);
  EXPECT_EQ(Burnkit_ChangeCOM_Ex(&session.ft, &port), S_COM_PORT_OPEN_FAIL);
  ASSERT_EQ(Burnkit_SetupUSBDL(&session.ft, 5), S_DONE);
  EXPECT_NE(session.Download(), S_DONE);
  LimitPauses(10);
  ASSERT_EQ(Burnkit_ChangeCOM_Ex(&session.ft, &port), S_DONE);
  downloads();
  EXPECT_THAT(session.target.Requests(Command::kMoveToUsb), ElementsAre(ElementsAre(1)));
}

TEST(LinkTest, ACallbackSwitchesOnlyToHighSpeeds) {
  const auto session = ConnectedTo(HW_STORAGE_EMMC);
  Burnkit_ChangeBaudrate_Arg arg{UART_BAUD_57600, 0,
                                 [](BURNKIT_HCOM, uint32_t, void*) { return 1; }, nullptr};
  EXPECT_EQ(Burnkit_ChangeBaudrate(session->ft, &arg), S_DONE);
  arg.m_baudrate_id = UART_BAUD_460800;
  arg.m_cb_set_high_speed_baudrate = [](BURNKIT_HCOM port, uint32_t, void*) {
    return com_sentry(100, 100).Adopt(port, 460800);
  };
  ASSERT_EQ(Burnkit_ChangeBaudrate(session->ft, &arg), S_DONE);
  uint32_t rate = 0;
  ASSERT_EQ(session->ft->m_com->Reopen(), 0);
  session->ft->m_com->GetCommBaudrate(&rate);
  EXPECT_EQ(rate, 460800u);

  EXPECT_EQ(Burnkit_RelayDA(session->ft, 0), S_DA_UNSUPPORTED_BBCHIP);
  EXPECT_THAT(session->target.Requests(Command::kChangeSpeed).back(), ElementsAre(4, 16));
  for (const uint32_t id : {0, 14, 0x101}) {
    arg.m_baudrate_id = id;
    EXPECT_EQ(Burnkit_ChangeBaudrate(session->ft, &arg), S_BK_CHANGE_BAUDRATE_FAIL);
  }
  session->target.Spoil(Command::kChangeSpeed, 100, {.instead = "?"});  // an echo
  EXPECT_EQ(Burnkit_RelayDA(session->ft, 0), S_BK_CHANGE_BAUDRATE_FAIL);
}

TEST(LinkThreads, AStopEndsTheWaitForAPort) {
  const auto session = ConnectedTo(HW_STORAGE_EMMC);
  const USB_Setup_Info info{2, 0x2000, 0x1234};
  session->target.Spoil(Command::kMoveToUsbPort, 0, {.instead = "\xA5"});
  EXPECT_EQ(Burnkit_SetupUSBDL_EX(&session->ft, &info), S_BK_DA_INIT_SYNC_ERROR);
  EXPECT_THAT(session->target.Requests(Command::kMoveToUsbPort),
              ElementsAre(ElementsAre(1, 0x2000, 0x1234)));
  const std::string usb = session->target.UsbDevice();
  const COM_PORT_SETTING port = Named(usb), handle{COM_PORT_BY_HANDLE, {}};
  EXPECT_EQ(Burnkit_ChangeCOM_Ex(&session->ft, &handle), S_INVALID_ARGUMENTS);
  EXPECT_EQ(Burnkit_ChangeCOM_Ex(nullptr, &port), S_INVALID_ARGUMENTS);
  LimitAnswers(50);
  EXPECT_EQ(Burnkit_ChangeCOM_Ex(&session->ft, &port), S_COM_PORT_OPEN_FAIL);
  LimitAnswers(UINT32_MAX);
  const std::jthread stopper([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    std::atomic_ref(session->stop) = BOOT_STOP;
  });
  EXPECT_EQ(Burnkit_ChangeCOM_Ex(&session->ft, &port), S_STOP);
}

TEST(LinkTest, TheAgentIsFinishedOnceOrLeftAlone) {
  using Ends = std::vector<std::vector<uint64_t>>;
  const auto ends_after = [](const std::function<void(Session&)>& call) {
    const auto session = ConnectedTo(HW_STORAGE_EMMC);
    call(*session);
    Burnkit_Disconnect(&session->ft);
    return session->target.Requests(Command::kFinish);
  };
  EXPECT_EQ(
      ends_after([](Session& s) { Burnkit_Rehabilitate(s.ft, KEEP_USB_AND_RELEASE_POWERKEY); }),
      Ends{{2}});
  EXPECT_EQ(ends_after([](Session& s) {
              for (const int status : {1, 2}) Burnkit_EnableDAFinishCMD(s.ft, status);
            }),
            Ends{});
  for (const uint32_t is_async : {0, 1}) {
    const auto arm = [&](Session& session) {
      const Burnkit_WatchDog_Arg arg{65536 + 5000, is_async, 7, 0, 7};
      EXPECT_EQ(Burnkit_EnableWatchDogTimeout(session.ft, &arg), S_DONE);
      EXPECT_THAT(session.target.Requests(Command::kEnableWatchdog),
                  ElementsAre(ElementsAre(320, 9 + 2 * is_async)));
    };
    EXPECT_EQ(ends_after(arm).size(), is_async);
  }
}

}  // namespace
}  // namespace burnkit
