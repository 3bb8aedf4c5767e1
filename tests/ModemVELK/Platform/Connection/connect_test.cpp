// Connects, good and bad, over all protocols and with all forms of a request.
#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <filesystem>
#include <functional>
#include <future>
#include <thread>
#include <utility>
#include <vector>

#include "ModemVELK/Platform/Connection/target_versions.h"
#include "System/ports.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/utility.h"
#include "simulator/phone/mipc_commands.h"
#include "support/connected_phone.h"
#include "velk/baseband.h"
#include "velk/modem_link.h"

namespace {

using enum modem_id::ModemMessage;

constexpr unsigned kLong = 10000;  // ms, for what must not end by the time-out
constexpr int kPort = 900;

class ConnectTest : public ConnectedPhone {
 protected:
  void SetUp() override {
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    sys::PortInfo port;
    port.number = kPort;
    port.device = phone_.Device();
    sys::RegisterPort(kPort, &port);
  }
  void TearDown() override {
    ConnectedPhone::TearDown();
    sys::RegisterPort(kPort, nullptr);
  }

  // However slow the machine is.
  static void AskOnlyOnce() { VELK_SetAPITimoutValue(kLong, kLong); }

  std::vector<int> RequestIds() {
    std::vector<int> ids;
    for (const simulator::Message& request : phone_.Requests()) ids.push_back(request.Id());
    return ids;
  }
};

TEST_F(ConnectTest, LivesThroughAConnectionOverEachProtocol) {
  AskOnlyOnce();
  struct Case {
    const char* name;
    std::uint32_t protocol_and_channel;
    std::uint32_t options;  // 1 is USB
  } kCases[] = {
      {"default", 0, 0}, {"TST", 0x11, 0},  {"TST over USB", 0x11, 1},
      {"DHL", 0x12, 0},  {"MIPC", 0x14, 0}, {"MIPC over USB", 0x14, 1},
  };
  for (const auto& [name, protocol_and_channel, options] : kCases) {
    SCOPED_TRACE(name);
    VELK_Connect_Ex_Req request{};
    request.connect.com_port = kPort;
    request.connect.baudrate[0] = VELK_BAUD921600;
    request.connect.ms_connect_timeout = kLong;
    request.connect_options = options;
    request.md_protocol_channel = protocol_and_channel;
    VELK_Connect_Report report;
    std::memset(&report, 0xFF, sizeof report);
    phone_.ForgetRequests();
    ASSERT_EQ(VELK_ConnectWithTargetEx(0, &request, nullptr, &report), VELK_SUCCESS);
    EXPECT_EQ(report.final_baudrate, options ? VELK_BAUD2400 : VELK_BAUD921600);
    EXPECT_EQ(report.velk_ver_required_by_target, 0u);
    // Is it there, its versions, whether it wants a key, and its largest message; before each
    // question, whether it knows it.
    EXPECT_EQ(RequestIds(), (std::vector<int>{8, 14, 123, 14, 14, 14, 14}));

    VerInfo_Cnf version{};
    EXPECT_EQ(VELK_GetTargetVerInfoEx(&version), VELK_SUCCESS);
    EXPECT_STREQ(version.SW_VER, "SIMULATED.W25.08");
    EXPECT_STREQ(version.SW_FLAVOR, "DEFAULT");
    EXPECT_STREQ(version.SW_TIME, "");
    const RegRead_Req read{1};
    RegRead_Cnf value;
    EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &read, &value), VELK_SUCCESS);

    unsigned is_usb, port, protocol, channel;
    EXPECT_EQ(VELK_QueryConnectionMedia(&is_usb, &port), VELK_SUCCESS);
    EXPECT_EQ(is_usb, options);
    EXPECT_EQ(port, unsigned{kPort});
    EXPECT_EQ(VELK_QueryConnectionInfo(&protocol, &channel), VELK_SUCCESS);
    EXPECT_EQ(protocol, protocol_and_channel == 0 ? 1 : protocol_and_channel & 15);
    EXPECT_EQ(channel, unsigned{VELK_MODEM_CH_NATIVE});
    std::uint32_t bytes = 0;
    EXPECT_EQ(VELK_GetReadBytes(&bytes), VELK_SUCCESS);
    EXPECT_GT(bytes, 500u);

    EXPECT_EQ(VELK_DisconnectWithTarget(), VELK_SUCCESS);
    phone_.WaitForRequest(FT_POWER_OFF_REQ);
    EXPECT_EQ(phone_.Rubbish(), 0u);
  }
}

TEST_F(ConnectTest, TakesEveryFormOfARequest) {
  VELK_Connect_Req serial{};
  serial.com_port = kPort;
  serial.baudrate[0] = VELK_BAUD460800;
  serial.ms_connect_timeout = kLong;
  VELK_ConnectInVELK_Req in_velk{};
  in_velk.com_port = kPort;
  in_velk.baudrate[0] = VELK_BAUD460800;
  in_velk.ms_connect_timeout = kLong;
  const VELK_ConnectInVELK_Ex_Req in_velk_ex{in_velk, 0};
  VELK_ConnectByUSB_Req usb{};
  usb.com_port = kPort;
  usb.ms_connect_timeout = kLong;
  // From an older caller: what lies behind its record isn't read.
  VELK_Connect_Ex_Req old{};
  old.connect = serial;
  old.md_protocol_channel = 0xFF;
  VELK_Connect_Report report{};
  VELK_ConnectByUSB_Report usb_report;
  std::memset(&usb_report, 0xFF, sizeof usb_report);
  VELK_ConnectInVELK_Report velk_report{};
  const VELK_ConnectByUSB_Report zeros{};

  const std::function<VELK_RESULT()> kConnects[] = {
      [&] { return VELK_ConnectWithTarget(&serial, nullptr, &report); },
      [&] { return VELK_ConnectWithMultiModeTarget(&old, sizeof serial, nullptr, &report); },
      [&] { return VELK_ConnectInVelkMode(&in_velk, nullptr, &velk_report); },
      [&] { return VELK_ConnectInVelkMode_Ex(&in_velk_ex, nullptr, &velk_report); },
      [&] { return VELK_ConnectWithTargetByUSB(&usb, nullptr, &usb_report); },
      [&] { return VELK_ConnectWithTargetByUSBEx(&usb, nullptr, nullptr, 0); },
      [&] { return VELK_ConnectInVelkModeByUSB(&usb, nullptr, nullptr); },
  };
  for (const auto& connect : kConnects) {
    SCOPED_TRACE(&connect - kConnects);
    EXPECT_EQ(connect(), VELK_SUCCESS);
    EXPECT_EQ(connect(), VELK_SUCCESS) << "it is connected there";
    EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  }
  EXPECT_EQ(report.final_baudrate, VELK_BAUD460800);
  EXPECT_EQ(velk_report.final_baudrate, VELK_BAUD460800);
  EXPECT_EQ(std::memcmp(&usb_report, &zeros, sizeof zeros), 0);

  EXPECT_EQ(VELK_ConnectInVelkMode(&in_velk, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_ConnectWithTarget(nullptr, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  for (const VELK_COMM_BAUDRATE none : {VELK_BAUD_END, VELK_COMM_BAUDRATE{11}}) {
    serial.baudrate[0] = none;
    EXPECT_EQ(VELK_ConnectWithTarget(&serial, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  }
}

// A serial line on which each end steers the other by escaped characters.
TEST_F(ConnectTest, EscapesWhatSteersASerialLine) {
  simulator::Target phone({.flow_control = simulator::FlowControl::kSoftware});
  VELK_ConnectModemRequest request = RequestFor(phone);
  request.connection_kind = VELK_IO_CHANNEL_SERIAL;
  request.baudrate = VELK_BAUD115200;
  ASSERT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_SUCCESS);
  const RegWrite_Req write{0x11137711, 0x1377};
  RegWrite_Cnf written;
  EXPECT_EQ(VELK_BB_RegWrite_Ex(kLong, &write, &written), VELK_SUCCESS);
  EXPECT_EQ(phone.WaitForRequest(FT_REG_WRITE).Get("addr"), 0x11137711);
}

TEST_F(ConnectTest, StartsOnTheNextPortWithNothingOfTheLastPhone) {
  simulator::Target last({.flow_control = simulator::FlowControl::kSoftware});
  VELK_ConnectModemRequest request = RequestFor(last);
  request.connection_kind = VELK_IO_CHANNEL_SERIAL;
  ASSERT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_SUCCESS);
  const TargetVersions& versions = MHA::Instance().GetHandle(0).Get<TargetVersions>();
  EXPECT_NE(versions.Get(0, 0).software, "");
  last.HangUp();
  ASSERT_EQ(VELK_COMM_Start(kPort, 0), VELK_SUCCESS);
  EXPECT_EQ(versions.Get(0, 0).software, "");
  const RegWrite_Req write{0x11137711, 0x1377};
  RegWrite_Cnf written;
  EXPECT_EQ(VELK_BB_RegWrite_Ex(kLong, &write, &written), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(FT_REG_WRITE).Get("addr"), 0x11137711) << "without escapes";
}

TEST_F(ConnectTest, FailsWithoutLeavingAnythingBehind) {
  VELK_SetAPITimoutValue(20, 20);
  const std::string device = phone_.Device();
  const auto silence = [this] { phone_.On(FT_IS_ALIVE_CNF).Silent(); };
  const auto unplug_while_it_waits = [this] {
    phone_.ComeBack();
    phone_.On(FT_IS_ALIVE_CNF).HangUp();
  };
  const auto unplug = [this] { phone_.HangUp(); };
  const auto open_files = [] {
    return std::ranges::distance(std::filesystem::directory_iterator("/proc/self/fd"));
  };
  struct Case {
    const char* name;
    const char* port;
    VELK_RESULT result;
    int bootstop = 0;
    VELK_MODEM_SRV protocol = VELK_MODEM_SRV_TST;
    std::function<void()> trouble = [] {};
  } kCases[] = {
      {"no port", nullptr, VELK_COMMUNICATION_ERROR},
      {"missing port", "/dev/no-such-port", VELK_COMMUNICATION_ERROR},
      {"unknown protocol", device.c_str(), VELK_INVALID_ARGUMENTS, 0, VELK_MODEM_SRV{5}},
      {"stopped", device.c_str(), VELK_BOOT_STOPPED, BOOT_STOP},
      {"silent", device.c_str(), VELK_BOOT_TIMEOUT, 0, VELK_MODEM_SRV_TST, silence},
      {"unplugged", device.c_str(), VELK_COMMUNICATION_ERROR, 0, VELK_MODEM_SRV_TST, unplug},
      {"unplugged soon", device.c_str(), VELK_BOOT_TIMEOUT, 0, VELK_MODEM_SRV_TST,
       unplug_while_it_waits},
  };
  for (const auto& [name, port, result, bootstop, protocol, trouble] : kCases) {
    for (const auto kind : {VELK_IO_CHANNEL_SERIAL, VELK_IO_CHANNEL_USB}) {
      SCOPED_TRACE(std::string(name) + (kind == VELK_IO_CHANNEL_USB ? " on USB" : ""));
      trouble();
      phone_.ForgetRequests();
      const auto opened = open_files();
      VELK_ConnectModemRequest request{};
      request.port.port_name = port;
      request.md_srv = protocol;
      request.connection_kind = kind;
      EXPECT_EQ(VELK_ConnectModem_r(0, &request, &bootstop), result);
      EXPECT_LE(open_files(), opened);
    }
  }
  // The port is free, and so is the handle.
  phone_.ComeBack();
  phone_.On(FT_IS_ALIVE_CNF).Set("dummy", 0);
  int other = -1;
  ASSERT_EQ(VELK_GetAvailableHandle(&other), VELK_SUCCESS);
  EXPECT_EQ(Connect(other), VELK_SUCCESS);
  VELK_Deinit_r(&other);
  EXPECT_EQ(Connect(), VELK_SUCCESS);
  const simulator::Target elsewhere;
  VELK_ConnectModemRequest request = RequestFor(elsewhere);
  EXPECT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_ALREADY_STARTED);
  request.port.port_name = nullptr;
  EXPECT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_COMMUNICATION_ERROR);
  EXPECT_TRUE(MHA::Instance().GetHandle(0).link().IsMdFrameCommConnected());
  const RegRead_Req read{1};
  RegRead_Cnf value;
  EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &read, &value), VELK_SUCCESS) << "the old one is untouched";
}

TEST_F(ConnectTest, WaitsForATargetThatBoots) {
  VELK_SetAPITimoutValue(20, 20);
  phone_.On(FT_IS_ALIVE_CNF).Silent().Then().Silent().Then().Set("dummy", 0);
  VELK_ConnectModemRequest request = RequestFor(phone_);
  EXPECT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_SUCCESS);
  phone_.WaitForRequest(FT_IS_ALIVE_REQ, {}, 3);
  // A caller may also go on without it.
  const int skip = 0xEEEE;
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  phone_.ForgetRequests();
  EXPECT_EQ(VELK_ConnectModem_r(0, &request, &skip), VELK_SUCCESS);
  EXPECT_TRUE(RequestIds().empty());
}

TEST_F(ConnectTest, EndsWhenItsCallerHasEnough) {
  phone_.On(FT_IS_ALIVE_CNF).Silent();
  for (const bool released : {false, true}) {
    auto connect = std::async(std::launch::async, [this] { return Connect(); });
    phone_.WaitForRequest(FT_IS_ALIVE_REQ);
    phone_.ForgetRequests();
    if (released) {
      VELK_Deinit();
    } else {
      VELK_CancelAllBlockingCall();
    }
    const VELK_RESULT result = connect.get();
    EXPECT_TRUE(result == VELK_CANCELED || (released && result == VELK_INVALID_HANDLE)) << result;
  }
}

TEST_F(ConnectTest, HeedsTheStopWordWhileItAsks) {
  VELK_SetAPITimoutValue(60000, 60000);
  phone_.On(FT_UTILITY_COMMAND_REQ).Silent();
  std::atomic<int> commands{0};
  phone_.OnCommand([&](const simulator::Packet&) {
    ++commands;
    return std::vector<simulator::Packet>();
  });
  for (const VELK_MODEM_SRV protocol : {VELK_MODEM_SRV_TST, VELK_MODEM_SRV_MIPC}) {
    int bootstop = 0;
    std::thread user([&] {
      if (protocol == VELK_MODEM_SRV_TST) phone_.WaitForRequest(FT_UTILITY_COMMAND_REQ);
      while (protocol == VELK_MODEM_SRV_MIPC && commands == 0) std::this_thread::yield();
      std::atomic_ref<int>(bootstop).store(BOOT_STOP);
    });
    VELK_ConnectModemRequest request = RequestFor(phone_);
    request.md_srv = protocol;
    EXPECT_EQ(VELK_ConnectModem_r(0, &request, &bootstop), VELK_BOOT_STOPPED);
    user.join();
  }
}

TEST_F(ConnectTest, FailsWhenTheCableIsPulledWhileItAsks) {
  phone_.On(FT_VER_INFO_V2_REQ).HangUp();
  EXPECT_EQ(Connect(), VELK_COMMUNICATION_ERROR);

  phone_.ComeBack();
  phone_.On(FT_VER_INFO_V2_REQ);
  // The last question.
  phone_.On(FT_UTILITY_COMMAND_REQ, FT_UTILCMD_QUERY_MAX_CTRL_BUFFER_SIZE).HangUp();
  EXPECT_EQ(Connect(), VELK_COMMUNICATION_ERROR);
}

TEST_F(ConnectTest, OutlastsACancelOnASerialPort) {
  VELK_SetAPITimoutValue(60000, 60000);  // only the cancel ends the first attempt
  phone_.On(FT_IS_ALIVE_CNF).Silent().Then().Set("dummy", 0);
  VELK_Connect_Req request{};
  request.com_port = kPort;
  request.ms_connect_timeout = 60000;
  auto connect = std::async(std::launch::async,
                            [&] { return VELK_ConnectWithTarget(&request, nullptr, nullptr); });
  phone_.WaitForRequest(FT_IS_ALIVE_REQ);
  VELK_CancelAllBlockingCall();
  EXPECT_EQ(connect.get(), VELK_SUCCESS);
}

TEST_F(ConnectTest, StopsAskingWhenItIsCancelled) {
  AskOnlyOnce();
  phone_.On(FT_UTILITY_COMMAND_CNF).Silent();
  phone_.On(FT_VER_INFO_CNF).Silent();
  auto connect = std::async(std::launch::async, [this] { return Connect(); });
  phone_.WaitForRequest(FT_UTILITY_COMMAND_REQ);
  VELK_CancelAllBlockingCall();
  EXPECT_EQ(connect.get(), VELK_CANCELED);
  EXPECT_EQ(RequestIds(), (std::vector<int>{FT_IS_ALIVE_REQ, FT_UTILITY_COMMAND_REQ}));
}

using ConnectThreads = ConnectTest;

// The wait on a serial port outlasts a cancel, and begins with a pause.
TEST_F(ConnectThreads, LeavesTheNextOwnerOfItsHandleAlone) {
  phone_.On(FT_IS_ALIVE_CNF).Silent();
  simulator::Target next;
  VELK_HANDLE& handle = MHA::Instance().GetHandle(0);
  for (const bool has_asked : {false, true}) {
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    VELK_Connect_Req request{};
    request.com_port = kPort;
    request.baudrate[0] = VELK_BAUD9600;
    request.ms_connect_timeout = 60000;
    phone_.ForgetRequests();
    auto old = std::async(std::launch::async,
                          [&] { return VELK_ConnectWithTarget_r(0, &request, nullptr, nullptr); });
    while (!handle.link().IsMdFrameCommConnected()) std::this_thread::yield();
    if (has_asked) phone_.WaitForRequest(FT_IS_ALIVE_REQ);
    VELK_Deinit();
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    const VELK_ConnectModemRequest own = RequestFor(next);
    EXPECT_EQ(VELK_ConnectModem_r(0, &own, nullptr), VELK_SUCCESS);
    EXPECT_EQ(old.get(), VELK_INVALID_HANDLE);
    EXPECT_TRUE(handle.link().IsMdFrameCommConnected());
    EXPECT_EQ(handle.link().GetCurrentCommBaudrate(), 115200u);
  }
}

TEST_F(ConnectTest, OpensNoPortForAHandleThatIsGone) {
  const auto release = [](void*) {
    VELK_Deinit();
    VELK_MD_Query_Result_T word{};
    word.number_of_md = 1;
    return word;
  };
  ASSERT_EQ(VELK_Init_Ex(nullptr, release, nullptr, nullptr, nullptr), VELK_SUCCESS);
  EXPECT_EQ(Connect(), VELK_INVALID_HANDLE);
  EXPECT_FALSE(MHA::Instance().GetHandle(0).link().IsMdFrameCommConnected());
}

// The target's end of a MIPC port is opened whatever way leads there.
TEST_F(ConnectTest, OpensTheTargetsPort) {
  std::atomic<int> opened{0};
  std::promise<void> asked;
  bool is_booting = true;
  phone_.OnCommand([&](const simulator::Packet& command) {
    if (std::exchange(is_booting, false)) {
      asked.set_value();
      return std::vector<simulator::Packet>();
    }
    opened += command.command == 0x301;
    return simulator::DoMipcCommand({}, command);
  });
  const auto multi_talk = [](void*) {
    VELK_MD_Query_Result_T word{};
    word.number_of_md = 2;
    word.multi_talk = 1;
    return word;
  };
  ASSERT_EQ(VELK_Init_Ex(nullptr, multi_talk, nullptr, nullptr, nullptr), VELK_SUCCESS);
  VELK_ConnectModemRequest request = RequestFor(phone_);
  request.md_srv = VELK_MODEM_SRV_MIPC;
  request.connectTimoutInMs = 60000;
  auto connect =
      std::async(std::launch::async, [&] { return VELK_ConnectModem_r(0, &request, nullptr); });
  asked.get_future().wait();
  phone_.HangUp();
  phone_.ComeBack();
  ASSERT_EQ(connect.get(), VELK_SUCCESS) << "it has restarted";
  EXPECT_EQ(opened, 1);
  ASSERT_EQ(VELK_SwitchCurrentModemEx(kLong, 1, VELK_MODEM_SRV_MIPC, {}, nullptr, nullptr),
            VELK_SUCCESS);
  EXPECT_EQ(opened, 2);
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  const int skip = 0xEEEE;
  ASSERT_EQ(VELK_ConnectModem_r(0, &request, &skip), VELK_SUCCESS);
  EXPECT_EQ(opened, 3);
  VELK_Deinit();
}

TEST_F(ConnectTest, FollowsATargetThatRestarts) {
  VELK_SetAPITimoutValue(20, 20);
  phone_.On(FT_IS_ALIVE_CNF).HangUp().Then().Set("dummy", 0);
  auto connect = std::async(std::launch::async, [this] { return Connect(); });
  phone_.WaitForRequest(FT_IS_ALIVE_REQ);
  phone_.ComeBack();
  EXPECT_EQ(connect.get(), VELK_SUCCESS);
}

TEST_F(ConnectTest, ConnectsAgainOnceTheCableIsBack) {
  for (const auto kind : {VELK_IO_CHANNEL_USB, VELK_IO_CHANNEL_SERIAL}) {
    VELK_Connect_Ex_Req request{};
    request.connect.com_port = kPort;
    request.connect.ms_connect_timeout = 2000;
    request.connect_options = kind == VELK_IO_CHANNEL_USB;
    ASSERT_EQ(VELK_ConnectWithTargetEx(0, &request, nullptr, nullptr), VELK_SUCCESS);
    const CVELKFunLogSentry early(0, "Early");
    phone_.HangUp();
    const RegRead_Req read{1};
    RegRead_Cnf value;
    EXPECT_NE(VELK_BB_RegRead_Ex(100, &read, &value), VELK_SUCCESS);
    phone_.ComeBack();
    EXPECT_EQ(VELK_ConnectWithTargetEx(0, &request, nullptr, nullptr), VELK_SUCCESS);
    EXPECT_TRUE(early.WasCanceled()) << "this may be the next phone";
    EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &read, &value), VELK_SUCCESS);
    EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  }
}

TEST_F(ConnectTest, ConnectsToAnOlderTarget) {
  AskOnlyOnce();
  phone_.With([](simulator::Phone& phone) {
    phone.unknown_requests = {FT_DB_SIG_REQ, FT_VER_INFO_V2_REQ};
  });
  // It knows no command behind any function.
  phone_.On(FT_UTILITY_COMMAND_CNF, FT_UTILCMD_CHECK_IF_FUNC_EXIST).Set("status", 1);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(RequestIds(),
            (std::vector<int>{FT_IS_ALIVE_REQ, FT_UTILITY_COMMAND_REQ, FT_VER_INFO_REQ,
                              FT_UTILITY_COMMAND_REQ, FT_UTILITY_COMMAND_REQ}));
}

}  // namespace
