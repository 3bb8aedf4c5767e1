// The modem behind the application processor, on the same handle.
#include <atomic>
#include <future>
#include <thread>
#include <vector>

#include "VelkHandle/handle_table.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/ap/codes/modems.h"
#include "messages/modem/codes/message_ids.h"
#include "sp_velk/modem.h"
#include "support/connected_smartphone.h"
#include "support/plugged_port.h"
#include "velk/baseband.h"
#include "velk/connect.h"
#include "velk/modem_link.h"

namespace {

using enum ap_id::ApMessage;
using enum ap::ApModemOperation;

class ApTunnelTest : public ConnectedSmartphone {
 protected:
  static VELK_COMPORT_INFO PortOf(const simulator::Target& target) {
    return {0, target.Device().c_str(), {}};
  }
  static VELK_RESULT ReadRegister() {
    const RegRead_Req req{};
    RegRead_Cnf cnf{};
    return VELK_BB_RegRead_Ex_r(0, kLong, &req, &cnf);
  }
};
using ApTunnelThreads = ApTunnelTest;

TEST_F(ApTunnelTest, LeadsOnlyToThePhoneThatIsConnected) {
  simulator::Target other;
  EXPECT_EQ(ConnectModem(PortOf(other)), VELK_ALREADY_STARTED);
  const PluggedPort numbered(300, phone_.Device());
  ASSERT_EQ(ConnectModem({300, nullptr, {}}), VELK_SUCCESS);

  // Either side's leave closes both, and each comes back by itself.
  EXPECT_EQ(SP_VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(ReadRegister(), VELK_SUCCESS);
  EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_WaitForTargetReady(kLong, 1), VELK_SUCCESS);

  ASSERT_EQ(Connect(other), VELK_SUCCESS);
  SP_VELK_DisconnectInVelkMode();
  EXPECT_EQ(ReadRegister(), VELK_COMMUNICATION_ERROR) << "not the modem of the phone before";
}

TEST_F(ApTunnelTest, LeavesAModemItsOwnPort) {
  simulator::Target modem;
  ASSERT_EQ(ConnectModem(PortOf(modem), VELK_MODEM_CH_NATIVE), VELK_SUCCESS);
  CVelkAdaptation& link = MHA::Instance().GetHandle(0).link();
  ASSERT_EQ(link.ChangeBaudrate(57600), 0);
  sys::SerialState port;
  ASSERT_EQ(link.GetHostUartDcb(&port, LinkSide::kAp), 0);
  EXPECT_EQ(port.baud_rate, 115200u);

  SP_VELK_DisconnectInVelkMode();
  EXPECT_EQ(ReadRegister(), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_WaitForTargetReady(kLong, 1), VELK_SUCCESS);
  EXPECT_TRUE(link.IsMdFrameCommConnected());

  SP_VELK_DisconnectInVelkMode();
  EXPECT_EQ(ReadRegister(), VELK_SUCCESS);
  EXPECT_EQ(Connect(modem), VELK_SUCCESS) << "unless a connect wants that port";
}

// A search that finds no port gives an empty name.
TEST_F(ApTunnelTest, ReachesNoPhoneAfterAStartWithoutAPort) {
  const auto ask = [] { return SP_VELK_WaitForTargetReady(kLong, 1); };
  ASSERT_EQ(ConnectModem(PortOf(phone_)), VELK_SUCCESS);
  EXPECT_EQ(ConnectModem({}), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(SP_VELK_COMM_Start(0, VELK_NO_FLOWCTRL), VELK_INVALID_ARGUMENTS);
  SP_VELK_DisconnectInVelkMode();
  EXPECT_EQ(ReadRegister(), VELK_SUCCESS) << "it was still connected";
  SP_VELK_DisconnectInVelkMode();
  EXPECT_EQ(ask(), VELK_SUCCESS);

  SP_VELK_DisconnectInVelkMode();
  EXPECT_EQ(ConnectModem({}), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(ReadRegister(), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(ask(), VELK_COMMUNICATION_ERROR);

  ASSERT_EQ(Connect(phone_), VELK_SUCCESS);
  SP_VELK_DisconnectInVelkMode();
  EXPECT_EQ(SP_VELK_COMM_Start(0, VELK_NO_FLOWCTRL), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(ask(), VELK_COMMUNICATION_ERROR);

  // The next phone is connected, but its modem's own port isn't found.
  simulator::Target modem;
  ASSERT_EQ(ConnectModem(PortOf(modem), VELK_MODEM_CH_NATIVE), VELK_SUCCESS);
  VELK_DisconnectInVelkMode();
  ASSERT_EQ(Connect(phone_), VELK_SUCCESS);
  EXPECT_EQ(ConnectModem({}, VELK_MODEM_CH_NATIVE), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(ReadRegister(), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(ask(), VELK_SUCCESS);
}

TEST_F(ApTunnelTest, WaitsForAModemThatBootsButNotForOneThatHasCrashed) {
  phone_.With([](simulator::Phone& phone) {
    phone.ap.modem_state = MODEM_STATE_BOOTING;
    phone.ap.modem_boot_questions = 2;
  });
  EXPECT_EQ(ConnectModem(PortOf(phone_)), VELK_SUCCESS);
  Sent(FT_MODEM_REQ, FT_MODEM_OP_GET_MODEMSTATE, 2);

  phone_.With([](simulator::Phone& phone) {
    phone.ap.modem_state = MODEM_STATE_EXCEPTION;
    phone.ap.modem_report = "ASSERT file: /src/l1/rx.c line: 12\r\n";
  });
  static std::string report;
  SP_VELK_SetSysTraceCallback([](const char* text, void*) { report = text; });
  EXPECT_EQ(ConnectModem(PortOf(phone_)), VELK_FAILED);
  EXPECT_EQ(report, "ASSERT rx.c line: 12");
}

TEST_F(ApTunnelTest, FollowsAPhoneThatRestartsWhileItsModemIsAwaited) {
  phone_.On(modem_id::FT_IS_ALIVE_CNF).HangUp().Then().Set("dummy", 0);
  auto connect = std::async(std::launch::async, [this] { return ConnectModem(PortOf(phone_)); });
  phone_.WaitForRequest(modem_id::FT_IS_ALIVE_REQ);
  EXPECT_EQ(connect.wait_for(std::chrono::seconds(1)), std::future_status::timeout);
  phone_.ComeBack();
  EXPECT_EQ(connect.get(), VELK_SUCCESS);
}

TEST_F(ApTunnelTest, WaitsForNoSilentPhoneThatIsStoppedOrGone) {
  const auto start = std::chrono::steady_clock::now();
  int stop = 0;
  const auto connect_and_ask = [&] {
    phone_.ForgetRequests();
    auto connect = std::async(std::launch::async, [&] {
      return ConnectModem(PortOf(phone_), VELK_MODEM_CH_TUNNEL, &stop);
    });
    while (phone_.Requests().empty()) std::this_thread::yield();
    return connect;
  };
  phone_.Hold();
  auto stopped = connect_and_ask();
  std::atomic_ref(stop).store(BOOT_STOP);
  EXPECT_EQ(stopped.get(), VELK_BOOT_STOPPED);

  phone_.Release();
  stop = 0;
  phone_.SpoilAnswer(1, [](auto&, auto& answer) { answer.hang_up = true, answer.copies = 0; });
  auto restarted = connect_and_ask();
  phone_.ComeBack();
  EXPECT_EQ(restarted.get(), VELK_SUCCESS);
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

TEST_F(ApTunnelTest, LeadsToEachOfTwoModems) {
  const auto two_modems = [](void*) {
    VELK_MD_Query_Result_T word{};
    word.number_of_md = 2;
    word.multi_talk = word.multi_md_capability_support = 1;
    return word;
  };
  ASSERT_EQ(VELK_Init_Ex(nullptr, two_modems, nullptr, nullptr, nullptr), VELK_SUCCESS);
  ASSERT_EQ(ConnectModem(PortOf(phone_)), VELK_SUCCESS);
  On(FT_MODEM_CNF, FT_MODEM_OP_GET_MODEMSTATE).Do([](const auto& request, auto& answer) {
    const bool is_first = request.Get("cmd.get_modem_state_req.modem_index") == 0;
    answer.message.Set("result.get_modem_mode_cnf.mode",
                       is_first ? MODEM_STATE_EXCEPTION : MODEM_STATE_READY);
  });
  ASSERT_EQ(VELK_SwitchCurrentModemEx(kLong, 1, VELK_MODEM_SRV_DHL, VELK_MODEM_CH_TUNNEL, nullptr,
                                      nullptr),
            VELK_SUCCESS);
  EXPECT_EQ(ReadRegister(), VELK_SUCCESS);

  On(FT_MODEM_CNF, FT_MODEM_OP_GET_MODEMSTATE);
  EXPECT_EQ(ConnectModem(PortOf(phone_)), VELK_SUCCESS) << "to the first";
  ASSERT_EQ(VELK_SetInfo4SwitchModemType(1, 0, 0), VELK_SUCCESS);
  EXPECT_EQ(ReadRegister(), VELK_SUCCESS);
}

TEST_F(ApTunnelThreads, GivesEachCallItsOwnAnswerThroughCancelsAndDisconnects) {
  ASSERT_EQ(ConnectModem(PortOf(phone_)), VELK_SUCCESS);
  phone_.On(modem_id::FT_REG_READ_CNF).Do([](const auto& request, auto& answer) {
    answer.message.Set("value", request.Get("addr"));
  });
  On(FT_MODEM_CNF, FT_MODEM_OP_GET_MODEMSTATE).Do([](const auto& request, auto& answer) {
    answer.message.Set("result.get_modem_mode_cnf.mode",
                       request.Get("cmd.get_modem_state_req.modem_index"));
  });
  // A request that leaves just as the port closes gets no answer.
  constexpr unsigned kPatience = 300;
  using Ask = VELK_RESULT (*)(std::uint8_t number, unsigned* told);
  const Ask kAsks[] = {[](std::uint8_t number, unsigned* told) {
                         const MODEM_GET_MODEMSTATE_REQ req{number};
                         MODEM_GET_MODEMSTATE_CNF cnf{};
                         const VELK_RESULT result =
                             SP_VELK_MODEM_Get_ModemState(kPatience, &req, &cnf);
                         *told = cnf.state;
                         return result;
                       },
                       [](std::uint8_t number, unsigned* told) {
                         const RegRead_Req req{number};
                         RegRead_Cnf cnf{};
                         const VELK_RESULT result = VELK_BB_RegRead_Ex(kPatience, &req, &cnf);
                         *told = cnf.value;
                         return result;
                       }};
  std::atomic<bool> done = false;
  std::atomic<int> answers[4] = {};
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&, i] {
      for (std::uint8_t number = i; !done; number += 4) {
        unsigned told;
        const VELK_RESULT result = kAsks[i % 2](number, &told);
        if (result == VELK_SUCCESS) {
          EXPECT_EQ(told, number);
          ++answers[i];
        } else {
          EXPECT_TRUE(result == VELK_CANCELED || result == VELK_COMMUNICATION_ERROR ||
                      result == VELK_TIMEOUT)
              << result;
        }
      }
    });
  }
  for (int round = 0; round < 12; ++round) {
    for (std::atomic<int>& count : answers) {
      for (count = 0; count < 10;) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (round % 3 == 0) SP_VELK_CancelAllBlockingCall();
    if (round % 3 == 1) SP_VELK_DisconnectInVelkMode();
    if (round % 3 == 2) VELK_DisconnectInVelkMode();
  }
  done = true;
  for (std::thread& thread : threads) thread.join();
}

}  // namespace
