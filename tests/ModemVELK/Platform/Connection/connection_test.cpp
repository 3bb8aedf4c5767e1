// What callers see of a connection: its life, and calls that meet each other.
#include <gtest/gtest.h>

#include <atomic>
#include <future>
#include <thread>
#include <vector>

#include "System/file.h"
#include "VelkHandle/exchange.h"
#include "VelkHandle/handle_table.h"
#include "VelkHandle/processor.h"
#include "VelkHandle/timeout.h"
#include "messages/modem/codes/message_ids.h"
#include "support/bytes.h"
#include "support/connected_phone.h"
#include "support/scratch_folder.h"
#include "velk/baseband.h"

namespace {

using enum modem_id::ModemMessage;

constexpr unsigned kLong = 10000;

VELK_RESULT ReadRegister(int handle, std::uint32_t address, std::uint16_t* value = nullptr,
                         unsigned timeout_ms = kLong) {
  const RegRead_Req req{address};
  RegRead_Cnf cnf{};
  const VELK_RESULT result = VELK_BB_RegRead_Ex_r(handle, timeout_ms, &req, &cnf);
  if (value != nullptr) *value = cnf.value;
  return result;
}

using ConnectionTest = ConnectedPhone;

TEST_F(ConnectionTest, ConnectsAgain) {
  EXPECT_EQ(VELK_DisconnectWithTarget(), VELK_SUCCESS);
  phone_.WaitForRequest(FT_POWER_OFF_REQ);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(ReadRegister(0, 1), VELK_SUCCESS);
  // A request opens the connection that was closed, but not if it was already on its way then.
  VELK_HANDLE& handle = MHA::Instance().GetHandle(0);
  const std::uint32_t connection = handle.confirms().connection_mark();
  EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(handle.session().ResumeModemConnect(connection), VELK_COMMUNICATION_ERROR);
  EXPECT_FALSE(handle.link().IsMdFrameCommConnected());
  EXPECT_EQ(ReadRegister(0, 1), VELK_SUCCESS);
}

// Another thread connects the handle to the next phone while a request is on its way.
TEST_F(ConnectionTest, SendsNoRequestToTheNextPhone) {
  static simulator::Target* next;
  static VELK_MODEM_CH channel;
  static const auto change_phone = [] {
    VELK_ConnectModemRequest request = RequestFor(*next);
    request.md_ch_type = channel;
    EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
    EXPECT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_SUCCESS);
  };
  Processor modem = kModem, ap = kAp;
  modem.send = [](VELK_HANDLE& handle, const PrimitiveMessage& message, std::uint32_t connection) {
    change_phone();
    return kModem.send(handle, message, connection);
  };
  ap.send = [](VELK_HANDLE& handle, const PrimitiveMessage& message, std::uint32_t connection) {
    change_phone();
    return kAp.send(handle, message, connection);
  };
  constexpr std::uint16_t kPowerOff = 10;
  simulator::Target other;
  for (const VELK_MODEM_CH type : {VELK_MODEM_CH_NATIVE, VELK_MODEM_CH_TUNNEL}) {
    for (const Processor* processor : {&modem, &ap}) {
      next = next == &other ? &phone_ : &other;
      channel = type;
      next->ForgetRequests();
      EXPECT_EQ(Exchange(0, "Late", {.request = kPowerOff, .processor = processor}).Send(),
                VELK_CANCELED);
      EXPECT_EQ(ReadRegister(0, 1), VELK_SUCCESS);
      for (const simulator::Message& request : next->Requests()) EXPECT_NE(request.Id(), kPowerOff);
    }
  }
}

TEST_F(ConnectionTest, DrivesTwoTargets) {
  int handle = -1;
  ASSERT_EQ(VELK_GetAvailableHandle(&handle), VELK_SUCCESS);
  EXPECT_EQ(handle, 1);
  simulator::Target other;
  other.On(FT_REG_READ_CNF).Set("value", 2);
  phone_.On(FT_REG_READ_CNF).Set("value", 1);
  VELK_ConnectModemRequest request = RequestFor(other);
  ASSERT_EQ(VELK_ConnectModem_r(handle, &request, nullptr), VELK_SUCCESS);
  std::uint16_t value;
  EXPECT_EQ(ReadRegister(0, 1, &value), VELK_SUCCESS);
  EXPECT_EQ(value, 1);
  EXPECT_EQ(ReadRegister(handle, 1, &value), VELK_SUCCESS);
  EXPECT_EQ(value, 2);
  VELK_Deinit_r(&handle);
  EXPECT_EQ(handle, -1);
  EXPECT_EQ(ReadRegister(1, 1), VELK_INVALID_HANDLE);
}

TEST_F(ConnectionTest, ReachesTheModemThroughATunnel) {
  CVelkAdaptation& link = MHA::Instance().GetHandle(0).link();
  for (const VELK_MODEM_SRV protocol :
       {VELK_MODEM_SRV_TST, VELK_MODEM_SRV_DHL, VELK_MODEM_SRV_MIPC}) {
    SCOPED_TRACE(protocol);
    ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
    ASSERT_EQ(Connect(0, protocol, VELK_MODEM_CH_TUNNEL), VELK_SUCCESS);
    EXPECT_TRUE(link.IsTunnelConnected());
    for (const bool compressed : {false, true}) {
      link.SetCompressionEnabled(compressed);
      EXPECT_EQ(ReadRegister(0, 0x1234), VELK_SUCCESS);
      // The modem's frame gets longer than one of the tunnel's may be.
      const std::string data(65476, '\x5A');
      phone_.ForgetRequests();
      EXPECT_EQ(Exchange(0, "Send", {FT_UTILITY_COMMAND_REQ}).PutPeerBytes(data).Send(),
                VELK_SUCCESS);
      EXPECT_TRUE(phone_.WaitForRequest(FT_UTILITY_COMMAND_REQ).Payload() == data);
    }
  }
  EXPECT_EQ(phone_.Rubbish(), 0u);
}

TEST_F(ConnectionTest, KeepsItsTrafficInFiles) {
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  const ScratchFolder folder;
  VELK_ConnectModemRequest request = RequestFor(phone_);
  EXPECT_TRUE(VELK_SetModemLogDumpFilePath_r(0, "/missing"));
  EXPECT_TRUE(VELK_SetModemLogDumpFilePath_rW(0, nullptr)) << "which takes it back";
  EXPECT_TRUE(VELK_SetModemLogDumpFileName_rW(0, L"last.dmp"));
  EXPECT_TRUE(VELK_SetModemLogDumpFileName_r(0, nullptr));
  request.trace_para = {.mode = 2, .md_index = 0, .dump_folder = nullptr};
  EXPECT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_COMMUNICATION_ERROR);
  request.trace_para.dump_folder = folder.path().c_str();
  request.comrEdede_para = {.enable = 1, .dump_folder = folder.path().c_str()};
  // Two devices at once, whose files get the same time into their names.
  const simulator::Target other;
  int handle = -1;
  ASSERT_EQ(VELK_GetAvailableHandle(&handle), VELK_SUCCESS);
  VELK_ConnectModemRequest second = request;
  second.port.port_name = other.Device().c_str();
  auto connected = std::async(VELK_ConnectModem_r, handle, &second, nullptr);
  EXPECT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_SUCCESS);
  EXPECT_EQ(connected.get(), VELK_SUCCESS);
  EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  VELK_Deinit_r(&handle);
  // A phone that traces gets more time, the next one doesn't.
  EXPECT_EQ(GetEffectiveTimeout(MHA::Instance().GetHandle(0), 1), TimeoutFloors::kMinimum);
  phone_.On(FT_IS_ALIVE_CNF).After(std::chrono::milliseconds(2 * TimeoutFloors::kMinimum));
  EXPECT_EQ(VELK_WaitForTargetReady(1, 1), VELK_SUCCESS) << "it traces again";
  EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);

  int dumps = 0;
  std::string monitors;
  for (const sys::FolderEntry& file : sys::ListFolder(folder.path())) {
    const std::string content = sys::ReadWholeFile(folder / file.name).value_or("");
    if (file.name.starts_with("Velk_Comport_Dump_")) {
      monitors += content;
      continue;
    }
    ++dumps;
    EXPECT_TRUE(file.name.ends_with("MD1.dmp") || file.name.ends_with("MD1_1.dmp")) << file.name;
    EXPECT_TRUE(content.starts_with(Bytes("15 00 00 00 FF FF FF FF FF FF FF FF 00 55")));
  }
  EXPECT_EQ(dumps, 2);
  EXPECT_LT(monitors.find("<0> [OUT] ====="), monitors.find("<0> [IN] ====="));
  EXPECT_LT(monitors.find("<1> [OUT] ====="), monitors.find("<1> [IN] ====="));
}

TEST_F(ConnectionTest, CancelsWhatWaits) {
  phone_.Hold();
  auto read = std::async(std::launch::async, [] { return ReadRegister(0, 1); });
  phone_.WaitForRequest(FT_REG_READ);
  VELK_CancelAllBlockingCall();
  EXPECT_EQ(read.get(), VELK_CANCELED);
  phone_.Release();
  EXPECT_EQ(ReadRegister(0, 1), VELK_SUCCESS) << "later calls aren't concerned";
}

TEST_F(ConnectionTest, LetsACallbackDoWhatItLikes) {
  struct Results {
    VELK_RESULT read, disconnect, read_again;
    int handle = 0;
  };
  std::promise<Results> promise;
  const auto callback = [](const RegRead_Cnf*, std::int16_t, void* user) {
    Results results{};
    results.read = ReadRegister(0, 1);
    results.disconnect = VELK_DisconnectInVelkMode();
    results.read_again = ReadRegister(0, 1);
    VELK_Deinit_r(&results.handle);
    static_cast<std::promise<Results>*>(user)->set_value(results);
  };
  const RegRead_Req req{1};
  ASSERT_EQ(VELK_BB_RegRead(&req, callback, nullptr, &promise), VELK_SUCCESS);
  const Results results = promise.get_future().get();
  EXPECT_EQ(results.read, VELK_SUCCESS);
  EXPECT_EQ(results.disconnect, VELK_SUCCESS);
  EXPECT_EQ(results.read_again, VELK_SUCCESS);
  EXPECT_EQ(results.handle, -1);
  EXPECT_EQ(ReadRegister(0, 1), VELK_INVALID_HANDLE);
}

TEST_F(ConnectionTest, WaitsForACallbackWithoutBeingHeldUpByIt) {
  struct Shared {
    std::promise<void> entered;
    std::promise<void> go;
    std::atomic<int> finished{0};
  } shared;
  const auto callback = [](const RegRead_Cnf*, std::int16_t, void* user) {
    auto& shared = *static_cast<Shared*>(user);
    shared.entered.set_value();
    shared.go.get_future().wait();
    ++shared.finished;
  };
  const RegRead_Req req{1};
  ASSERT_EQ(VELK_BB_RegRead(&req, callback, nullptr, &shared), VELK_SUCCESS);
  shared.entered.get_future().wait();
  EXPECT_EQ(ReadRegister(0, 1), VELK_SUCCESS);
  auto deinit = std::async(std::launch::async, [] { VELK_Deinit(); });
  shared.go.set_value();
  deinit.wait();
  EXPECT_EQ(shared.finished, 1);
}

TEST_F(ConnectionTest, WaitsForACallbackWithoutHarmToTheNextConnection) {
  std::promise<void> entered, go;
  std::pair callback_gates(&entered, &go);
  const auto callback = [](const RegRead_Cnf*, std::int16_t, void* user) {
    const auto [entered, go] = *static_cast<decltype(callback_gates)*>(user);
    entered->set_value();
    go->get_future().wait();
  };
  const RegRead_Req req{1};
  ASSERT_EQ(VELK_BB_RegRead(&req, callback, nullptr, &callback_gates), VELK_SUCCESS);
  entered.get_future().wait();
  const CVelkAdaptation& link = MHA::Instance().GetHandle(0).link();
  auto disconnect = std::async(std::launch::async, [] { return VELK_DisconnectInVelkMode(); });
  while (link.IsMdFrameCommConnected()) std::this_thread::yield();

  simulator::Target next({.flow_control = simulator::FlowControl::kSoftware});
  VELK_ConnectModemRequest serial = RequestFor(next);
  serial.connection_kind = VELK_IO_CHANNEL_SERIAL;
  EXPECT_EQ(VELK_ConnectModem_r(0, &serial, nullptr), VELK_SUCCESS);
  go.set_value();
  EXPECT_EQ(disconnect.get(), VELK_SUCCESS);
  unsigned is_usb = 2, port;
  EXPECT_EQ(VELK_QueryConnectionMedia(&is_usb, &port), VELK_SUCCESS);
  EXPECT_EQ(is_usb, 0u) << "what the connect has learnt is still there";
}

using ConnectionThreads = ConnectedPhone;

TEST_F(ConnectionThreads, GivesEachCallItsOwnAnswer) {
  using namespace std::chrono_literals;
  const auto echo = [](const simulator::Message& request, simulator::Answer& answer) {
    answer.message.Set("value", request.Get("addr") & 0xFFFF);
  };
  // Some come twice, some late, some damaged; a batch comes in the opposite order.
  phone_.On(FT_REG_READ_CNF).Do(echo).Then().Do(echo).Twice().Then().Do(echo).After(3ms);
  std::atomic<int> answered{0};
  std::vector<std::thread> callers;
  for (std::uint32_t caller = 0; caller < 8; ++caller) {
    callers.emplace_back([&, caller] {
      for (std::uint32_t request = 0; request < 50; ++request) {
        const std::uint32_t address = caller << 8 | request;
        std::uint16_t value = 0;
        const VELK_RESULT result = ReadRegister(0, address, &value, request % 4 == 0 ? 2 : kLong);
        if (result == VELK_SUCCESS) {
          EXPECT_EQ(value, address);
          ++answered;
        } else {
          EXPECT_EQ(result, VELK_TIMEOUT);
        }
      }
    });
  }
  for (std::thread& caller : callers) caller.join();
  EXPECT_GE(answered, 8 * 30);
}

TEST_F(ConnectionThreads, AnswersInAnyOrder) {
  phone_.On(FT_REG_READ_CNF).Do([](const simulator::Message& request, simulator::Answer& answer) {
    answer.message.Set("value", request.Get("addr"));
  });
  phone_.Hold();
  std::vector<std::future<std::uint16_t>> reads;
  for (std::uint16_t address = 0; address < 8; ++address) {
    reads.push_back(std::async(std::launch::async, [address] {
      std::uint16_t value = 0xFFFF;
      EXPECT_EQ(ReadRegister(0, address, &value), VELK_SUCCESS);
      return value;
    }));
  }
  phone_.WaitForRequest(FT_REG_READ, {}, reads.size());
  phone_.Release(simulator::Target::Order::kReversed);
  for (std::uint16_t address = 0; address < 8; ++address) EXPECT_EQ(reads[address].get(), address);
}

TEST_F(ConnectionThreads, SurvivesDisconnectsUnderLoad) {
  std::atomic<bool> done{false};
  std::vector<std::thread> callers;
  for (int caller = 0; caller < 8; ++caller) {
    callers.emplace_back([&] {
      while (!done) {
        const VELK_RESULT result = ReadRegister(0, 1, nullptr, 200);
        EXPECT_TRUE(result == VELK_SUCCESS || result == VELK_TIMEOUT || result == VELK_CANCELED ||
                    result == VELK_COMMUNICATION_ERROR)
            << result;
      }
    });
  }
  for (int time = 0; time < 10; ++time) {
    EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
    Connect();  // unless one of the callers was faster
  }
  done = true;
  for (std::thread& caller : callers) caller.join();
  EXPECT_EQ(ReadRegister(0, 1), VELK_SUCCESS);
}

}  // namespace
