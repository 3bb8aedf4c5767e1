// Connecting to the application processor, and taking leave of it.
#include <sys/inotify.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <future>
#include <vector>

#include "VelkHandle/handle_table.h"
#include "messages/ap/codes/storage.h"
#include "sp_velk/storage.h"
#include "support/connected_smartphone.h"
#include "support/plugged_port.h"
#include "support/recorded_trace.h"

namespace {

constexpr std::uint16_t kIsAlive = 8, kReboot = 118, kEmmc = 143;

CVelkAdaptation& Link() { return MHA::Instance().GetHandle(0).link(); }
bool IsOpen() { return Link().IsTunnelConnected(); }

class ApConnectTest : public ConnectedSmartphone {
 protected:
  static VELK_RESULT Ask() { return SP_VELK_WaitForTargetReady(kLong, 1); }

  WM_VELK_ConnectInVELK_Req uart_{
      300, {VELK_BAUD57600, VELK_BAUD921600, VELK_BAUD115200, VELK_BAUD_END}, {}, 60000};
  WM_VELK_ConnectInVELK_Report report_{};
  simulator::Target other_;
  const PluggedPort other_port_{300, other_.Device()};
};

TEST_F(ApConnectTest, OpensThePortOfTheLastConnectAgain) {
  VELK_ConnectByUSB_Req request{300, {}, kLong};
  VELK_ConnectByUSB_Report report;
  const VELK_COMPORT_INFO named{0, phone_.Device().c_str(), {}};
  for (const VELK_COMPORT_INFO* port : {&named, static_cast<const VELK_COMPORT_INFO*>(nullptr)}) {
    simulator::Target& meant = port != nullptr ? phone_ : other_;
    ASSERT_EQ(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &request, nullptr, &report, port), 0);
    ASSERT_EQ(SP_VELK_DisconnectInVelkMode(), VELK_SUCCESS);
    EXPECT_FALSE(IsOpen());
    meant.ForgetRequests();
    EXPECT_EQ(Ask(), VELK_SUCCESS);
    EXPECT_FALSE(meant.Requests().empty());
  }
  SP_VELK_Init(nullptr);
  EXPECT_EQ(Ask(), VELK_COMMUNICATION_ERROR) << "a new owner has no port";
}

TEST_F(ApConnectTest, ScansTheRatesFromTheLastAndLeavesThePhoneBefore) {
  std::mutex lock;
  std::vector<std::uint32_t> rates;
  other_.On(kIsAlive, {}, kToAp).Do([&](auto&, simulator::Answer& answer) {
    const std::lock_guard guard(lock);
    rates.push_back(Link().GetCurrentCommBaudrate());
    answer.copies = rates.size() > 3 && rates.back() == 921600;
  });
  int stop = BOOT_STOP;  // from an earlier call
  ASSERT_EQ(SP_VELK_ConnectInVelkMode(&uart_, &stop, &report_), VELK_SUCCESS);
  EXPECT_EQ(report_.final_baudrate, VELK_BAUD921600);
  SP_VELK_DisconnectInVelkMode();
  const std::lock_guard guard(lock);
  rates.resize(4);
  EXPECT_EQ(rates, (std::vector<std::uint32_t>{115200, 921600, 57600, 115200}));
}

TEST_F(ApConnectTest, RefusesWhatItCannotUse) {
  VELK_Connect_Req cold{300, {VELK_BAUD115200, VELK_BAUD_END}, 0, {}, {}, 0};
  VELK_Connect_Report cold_report;
  EXPECT_EQ(SP_VELK_ConnectWithTarget(&cold, nullptr, &cold_report), 28);
  EXPECT_EQ(SP_VELK_ConnectInVelkMode_r(32, &uart_, nullptr, &report_), VELK_INVALID_HANDLE);
  EXPECT_EQ(SP_VELK_ConnectInVelkMode_r(32, &uart_, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  uart_.flowctrl = VELK_FLOWCTRL{4};
  EXPECT_EQ(SP_VELK_ConnectInVelkMode(&uart_, nullptr, &report_), VELK_COMMUNICATION_ERROR);
  uart_.baudrate[3] = VELK_BAUD2400;
  EXPECT_EQ(SP_VELK_ConnectInVelkMode(&uart_, nullptr, &report_), VELK_INVALID_ARGUMENTS);
  uart_.baudrate[0] = VELK_BAUD_END;
  EXPECT_EQ(SP_VELK_ConnectInVelkMode(&uart_, nullptr, &report_), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_COMM_Set_Baudrate(VELK_BAUD1500000), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_COMM_Start(0, VELK_NO_FLOWCTRL), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_COMM_Start(300, VELK_FLOWCTRL{4}), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_SetTstMsgFormat(VELK_TST_MSG_FORMAT_3G), VELK_COMMUNICATION_ERROR);

  // All that has left the link as it was, and so does a start on another port.
  static std::promise<void> heard;
  heard = {};
  SP_VELK_SetSysTraceCallback([](const char*, void*) { heard.set_value(); });
  EXPECT_EQ(SP_VELK_COMM_Start(300, VELK_SW_FLOWCTRL), VELK_SUCCESS);
  phone_.Trace("\x77\x77", kToAp);  // would be an escape
  EXPECT_EQ(heard.get_future().wait_for(std::chrono::seconds(10)), std::future_status::ready);
  EXPECT_EQ(SP_VELK_RebootTarget(0x1311), VELK_SUCCESS);
  EXPECT_EQ(Sent(kReboot).Get("delay"), 0x1311) << "without escapes";
  EXPECT_EQ(SP_VELK_SetTstMsgFormat(VELK_TST_MSG_FORMAT_3G), VELK_SUCCESS);
}

// Nor are the calls that follow a failed connect carried out by the phone before.
TEST_F(ApConnectTest, LeavesNoPortOpenAfterAFailure) {
  int stop = BOOT_STOP;
  EXPECT_EQ(Connect(other_, 0, 60000, &stop), VELK_BOOT_STOPPED) << "while it looks for the port";
  EXPECT_FALSE(IsOpen());
  phone_.ForgetRequests();
  EXPECT_EQ(Ask(), VELK_SUCCESS);
  EXPECT_TRUE(phone_.Requests().empty());

  other_.On(kIsAlive, {}, kToAp).Silent();
  EXPECT_EQ(Connect(other_, 0, 0), VELK_BOOT_TIMEOUT);
  EXPECT_FALSE(IsOpen());

  stop = 0;
  other_.ForgetRequests();
  auto connect = std::async([&] { return Connect(other_, 0, 60000, &stop); });
  other_.WaitForRequest(kIsAlive, {}, 1, kToAp);
  SP_VELK_CancelAllBlockingCall();  // ends one attempt
  other_.WaitForRequest(kIsAlive, {}, 3, kToAp);
  std::atomic_ref(stop).store(BOOT_STOP);
  EXPECT_EQ(connect.get(), VELK_BOOT_STOPPED);
  EXPECT_FALSE(IsOpen());

  uart_.com_port = 0;
  ASSERT_EQ(Connect(phone_), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_ConnectInVelkMode(&uart_, nullptr, &report_), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(Ask(), VELK_COMMUNICATION_ERROR);
  uart_.com_port = 300;

  other_.HangUp();
  for (const bool through_tunnel : {false, true}) {
    ASSERT_EQ(Connect(phone_), VELK_SUCCESS);
    ASSERT_EQ(SP_VELK_DisconnectInVelkMode(), VELK_SUCCESS);
    VELK_ConnectModemRequest modem{};
    modem.port.com_port = 300;
    modem.md_ch_type = VELK_MODEM_CH_TUNNEL;
    EXPECT_EQ(through_tunnel ? VELK_ConnectModem_r(0, &modem, nullptr)
                             : SP_VELK_ConnectInVelkMode(&uart_, nullptr, &report_),
              VELK_COMMUNICATION_ERROR);
    EXPECT_EQ(Ask(), VELK_COMMUNICATION_ERROR);
  }
}

TEST_F(ApConnectTest, ConnectsAgainAfterAPulledCable) {
  phone_.HangUp();
  phone_.ComeBack();
  EXPECT_EQ(Connect(phone_), VELK_SUCCESS);

  // Also when it is pulled during a connect, which must not fall back on the phone before.
  other_.On(kIsAlive, {}, kToAp).HangUp().Then();
  auto connect = std::async([&] { return Connect(other_, 0, 60000); });
  other_.WaitForRequest(kIsAlive, {}, 1, kToAp);
  EXPECT_EQ(connect.wait_for(std::chrono::seconds(1)), std::future_status::timeout);
  other_.ComeBack();
  EXPECT_EQ(connect.get(), VELK_SUCCESS);
}

// One that boots may take its port away between the look at it and the start.
TEST_F(ApConnectTest, WaitsForAPortThatGoesOnceMore) {
  const std::string device = other_.Device();
  const std::filesystem::path terminal = std::filesystem::read_symlink(device);
  RecordedTrace trace;
  std::string said;
  while (said.find("COM port is not ready") == said.npos) {  // else the start was faster than we
    const int watch = inotify_init1(IN_CLOEXEC);
    ASSERT_GE(inotify_add_watch(watch, device.c_str(), IN_OPEN), 0);
    auto connect = std::async([&] { return Connect(other_); });
    inotify_event opened;
    EXPECT_EQ(read(watch, &opened, sizeof opened), ssize_t(sizeof opened));
    std::filesystem::remove(device);
    close(watch);
    while (said.find("COM port is not ready") == said.npos &&
           connect.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) {
      said += trace.Take();
    }
    std::filesystem::create_symlink(terminal, device);
    ASSERT_EQ(connect.get(), VELK_SUCCESS);
  }
}

TEST_F(ApConnectTest, TakesASlowAnswerToAnEarlierAttempt) {
  static std::atomic<int> errors;
  SP_VELK_Init_r(0, [](VELK_CNF_ERR_CODE) { ++errors; });
  phone_.ForgetRequests();
  phone_.Hold();
  auto alive = std::async([] { return SP_VELK_WaitForTargetReady(1, 100); });
  EXPECT_EQ(Sent(kIsAlive, {}, 1).Token(), Sent(kIsAlive, {}, 2).Token());
  phone_.Release();
  EXPECT_EQ(alive.get(), VELK_SUCCESS);
  phone_.Send(EmptyAnswer(Sent(kIsAlive)));
  EXPECT_EQ(Ask(), VELK_SUCCESS);

  On(kIsAlive).Silent();
  phone_.ForgetRequests();
  EXPECT_EQ(SP_VELK_WaitForTargetReady(1, 2), VELK_TIMEOUT);
  Sent(kIsAlive, {}, 2);
  EXPECT_EQ(errors, 0) << "a late sign of life is none";
}

TEST_F(ApConnectTest, EndsInEachWay) {
  static std::uint8_t status;
  static VELK_DISCONN_CNF cnf;
  static constexpr auto kDisconnect = [](VELK_DISCONN_REQ req) {
    return SP_VELK_Disconnection_r(0, &req, &cnf);
  };
  const struct {
    VELK_RESULT (*end)();
    std::uint16_t request;
    const char* path;
    std::int64_t value;
    bool closes, unmounts = false;
  } kCases[] = {
      {SP_VELK_ShutDownTarget, 10, "dummy", 0, false},
      {SP_VELK_CloseComPort, 10, "dummy", 1, true},
      {SP_VELK_CloseComPortReboot, 10, "dummy", 2, true},
      {[] { return SP_VELK_DisconnectATMVelk(9); }, 10, "dummy", 3, false},
      {SP_VELK_DisconnectWithTarget, 10, "dummy", 0, true},
      {[] { return SP_VELK_DisconnectWithTarget_Ex_r(0, &status); }, 10, "dummy", 4, true, true},
      {[] { return SP_VELK_Disconneted(0, 77); }, 10, "dummy", 77, true},
      {[] { return SP_VELK_RebootTarget(5); }, 118, "delay", 5, true},
      {[] {
         return kDisconnect({VELK_DISCONN_KEEP_PORT, FT_CTRL_REBOOT_BYDELAY, 8});
       },
       181, "cmd.disconnect_req.delay", 8, false},
      {[] {
         return kDisconnect({VELK_DISCONN_CLOSE_PORT, FT_CTRL_REBOOT, 8});
       },
       181, "cmd.disconnect_req.delay", 0, true},
      {[] {
         return kDisconnect({VELK_DISCONN_UNMOUNT_AND_CLOSE, FT_CTRL_CHECKUSB_POWEROFF, 0});
       },
       181, "type", 5, true, true},
  };
  for (const auto& c : kCases) {
    SCOPED_TRACE(&c - kCases);
    phone_.ForgetRequests();
    EXPECT_EQ(c.end(), VELK_SUCCESS);
    const simulator::Message sent = Sent(c.request);
    EXPECT_EQ(sent.Get(c.path), c.value);
    EXPECT_EQ(sent.Token(), 0);
    EXPECT_EQ(IsOpen(), !c.closes);
    ASSERT_EQ(phone_.Requests().size(), c.unmounts ? 2u : 1u);
    if (c.unmounts) {
      EXPECT_EQ(Sent(kEmmc, ap::FT_EMMC_OP_UNMOUNT).Get("cmd.unmount_req.sign"), '0');
    }
  }
  EXPECT_EQ(status, 1);
  EXPECT_EQ(cnf.unmount_status, 1);

  On(kEmmc).Set("status", 2);
  phone_.ForgetRequests();
  EXPECT_EQ(kDisconnect({VELK_DISCONN_UNMOUNT_AND_CLOSE, FT_CTRL_DONOTHING, 0}), VELK_SUCCESS);
  EXPECT_EQ(cnf.unmount_status, 0);
  EXPECT_EQ(phone_.Requests().size(), 1u);
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(SP_VELK_Disconnection_r(0, nullptr, &cnf), VELK_INVALID_ARGUMENTS);
  On(kEmmc).Set("status", 2);
  EXPECT_EQ(SP_VELK_DisconnectWithTarget_Ex_r(0, &status), VELK_SUCCESS);
  EXPECT_EQ(status, 0) << "that of the phone before";
  phone_.ForgetRequests();
  EXPECT_EQ(SP_VELK_DisconnectWithTarget_Ex_r(0, nullptr), VELK_SUCCESS);
  Sent(kEmmc, ap::FT_EMMC_OP_UNMOUNT);

  phone_.HangUp();
  EXPECT_EQ(SP_VELK_CloseComPort(), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(SP_VELK_DisconnectWithTarget(), VELK_SUCCESS);
}

TEST_F(ApConnectTest, FindsThePortThatAnotherThreadsRequestHasOpened) {
  RecordedTrace trace;
  std::atomic<bool> is_over = false;
  auto requests = std::async([&] {
    while (!is_over) Ask();
  });
  for (int turn = 0; turn < 20; ++turn)
    EXPECT_EQ(Connect(turn % 2 == 0 ? other_ : phone_), VELK_SUCCESS);
  is_over = true;
  requests.get();
  EXPECT_EQ(trace.Take().find("COM port is not ready"), std::string::npos);
}

TEST_F(ApConnectTest, SwitchesTheChannelUnderARequestThatWaits) {
  On(kEmmc).Silent();
  std::uint8_t status;
  auto unmount = std::async([&] { return SP_VELK_Unmount_Data(60000, &status); });
  Sent(kEmmc);
  ASSERT_EQ(Ask(), VELK_SUCCESS);  // so the other thread has finished writing
  EXPECT_EQ(SP_VELK_SwitchUsbChnl(1, &uart_, nullptr, &report_), VELK_SUCCESS);
  EXPECT_EQ(unmount.get(), VELK_CANCELED);
  EXPECT_EQ(SP_VELK_Unmount_Data(kLong, &status), VELK_SUCCESS);
}

}  // namespace
