#include "ApVELK/Bluetooth/unexported.h"

#include <future>

#include "ApVELK/radio_fixture.h"
#include "System/text.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/ap/codes/wireless.h"
#include "support/recorded_trace.h"

namespace {

using enum ap_id::ApMessage;
using enum ap::ApBluetoothOperation;

using BluetoothThreads = RadioFixture<61>;
using simulator::Script;

void OnEvent(const BT_HCI_EVENT* event, int16_t, void*) {
  g_heard.Add(sys::Format("event %X", event->event));
}
void OnAuto(const BT_HCI_EVENT* event, int16_t, void*) {
  g_heard.Add(sys::Format("auto %X", event->event));
}
void OnData(const BT_HCI_BUFFER* data, int16_t, void*) {
  g_heard.Add(sys::Format("data %d %.*s", data->con_hdl, data->len, data->buffer));
}
void OnPacket(const BT_HCI_PACKET* packet, int16_t, void*) {
  g_heard.Add(sys::Format("packet %.*s", packet->len, packet->data));
}
template <class Statistics>
void OnStatistics(const Statistics* statistics, int16_t, void*) {
  const auto [time, number] = *statistics;
  g_heard.Add(sys::Format("statistics %u %d", time, number));
}

Script& Event(Script& script, int code) {
  return script.Set("eventtype", 1).Set("result.hcievent.event", code);
}
Script& Data(Script& script, int length = 2) {
  return script.Set("eventtype", 2)
      .Set("result.hcibuffer.con_hdl", 7)
      .Set("result.hcibuffer.len", length)
      .Set("result.hcibuffer.buffer", "hi");
}
Script& Statistics(Script& script, int type, const std::string& member,
                   const char* number = "len") {
  return script.Set("eventtype", type)
      .Set("result." + member + ".used_time", 70000)
      .Set("result." + member + "." + number, 9);
}

VELK_RESULT Command(uint16_t opcode, unsigned ms_timeout, BT_HciEventCallback callback = OnEvent) {
  const BT_HCI_COMMAND command{opcode, 0, {}};
  return SP_VELK_BT_SendHCICommand(ms_timeout, &command, callback, nullptr, 0x0E);
}

TEST_F(BluetoothThreads, CarriesEveryMember) {
  const auto quiet = [](auto function, auto... rest) {
    return [=](unsigned ms_timeout, auto... records) {
      return function(ms_timeout, records..., rest...);
    };
  };
  On(AP_FT_BT_REQ, AP_FT_BT_OP_HCI_SEND_COMMAND).Set("eventtype", 0);
  Row({"SP_VELK_BT_SendHCICommand", 0}, quiet(SP_VELK_BT_SendHCICommand, nullptr, nullptr, 0),
      Put<BT_HCI_COMMAND>("cmd.hci"));
  Row({"SP_VELK_BT_CancelHCICommand", 1}, SP_VELK_BT_CancelHCICommand);
  Row({"SP_VELK_BT_SendHCIData", 2}, quiet(SP_VELK_BT_SendHCIData, OnPacket, nullptr),
      Put<BT_HCI_BUFFER>("cmd.hcibuffer"));
  Row({"SP_VELK_BT_TxPureTest", 3},
      quiet(SP_VELK_BT_TxPureTest, OnStatistics<BT_HCI_TX_PURE_TEST_STAT>, nullptr),
      Put<BT_HCI_TX_PURE_TEST_CMD>("cmd.txpuretest"));
  Row({"SP_VELK_BT_RxTestStart", 4}, quiet(SP_VELK_BT_RxTestStart, nullptr));
  Row({"SP_VELK_BT_RxTestEnd", 5}, SP_VELK_BT_RxTestEnd);
  Row({"SP_VELK_BT_TxPureTest_V2", 6}, quiet(SP_VELK_BT_TxPureTest_V2, nullptr, nullptr),
      Put<BT_HCI_TX_PURE_TEST_CMD>("cmd.txpuretest"));
  Row({"SP_VELK_BT_RxTestStart_V2", 7},
      quiet(SP_VELK_BT_RxTestStart_V2, OnStatistics<BT_HCI_RX_PURE_TEST_STAT>));
  Row({"SP_VELK_BT_EnableNvramOnlineUpdate", 8}, SP_VELK_BT_EnableNvramOnlineUpdate);
  Row({"SP_VELK_BT_DisableNvramOnlineUpdate", 9}, SP_VELK_BT_DisableNvramOnlineUpdate);
  Row({"SP_VELK_BT_EnablePcmClockSyncSignal", 10}, SP_VELK_BT_EnablePcmClockSyncSignal);
  Row({"SP_VELK_BT_DisablePcmClockSyncSignal", 11}, SP_VELK_BT_DisablePcmClockSyncSignal);
  Row({"SP_VELK_BT_OPEN", 13, kNoSupportRow}, SP_VELK_BT_OPEN);
  Row({"SP_VELK_BT_CLOSE", 14, kNoSupportRow}, SP_VELK_BT_CLOSE);
  Row({"SP_VELK_BT_Nvram_Read", 16, kNoSupportRow}, SP_VELK_BT_Nvram_Read,
      Put<BT_NVRAM_READ_CMD>("cmd.nvram_read_cmd"),
      Get<BT_NVRAM_READ_RESULT>("result.nvram_read_result"));
  Row({"SP_VELK_BT_Nvram_Read_V2", 16, kNoSupportRow}, SP_VELK_BT_Nvram_Read_V2,
      Put<BT_NVRAM_READ_CMD>("cmd.nvram_read_cmd"),
      Get<BT_NVRAM_READ_RESULT_V2>("result.nvram_read_result_v2"));
  Row({"SP_VELK_BT_Nvram_Write", 17, kNoSupportRow}, SP_VELK_BT_Nvram_Write,
      Put<BT_NVRAM_WRITE_CMD>("cmd.nvram_write_cmd"));
  Row({"SP_VELK_BT_Nvram_Write_V2", 17, kNoSupportRow}, SP_VELK_BT_Nvram_Write_V2,
      Put<BT_NVRAM_WRITE_CMD_V2>("cmd.nvram_write_cmd_v2"));
  for (const char* name : {"RegisterAutoCallback", "RemoveAutoCallback", "ReceiveHCIData",
                           "RemoveReceiveHCIDataCallback"}) {
    sweep_.ExpectSupportRow({std::string("SP_VELK_BT_") + name, 0});
  }

  uint32_t id = 0;
  uint8_t on = 0;
  On(AP_FT_BT_REQ, AP_FT_BT_OP_GET_CHIP_ID).Set("result.dummy", 0x12345678);
  On(AP_FT_BT_REQ, AP_FT_BT_OP_QUERY_STATUS).Set("result.dummy", 0x4321);
  EXPECT_EQ(SP_VELK_BT_GetChipID(kLong, &id), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_BT_QueryStatus(kLong, &on), VELK_SUCCESS);
  EXPECT_EQ(id, 0x12345678u);
  EXPECT_EQ(on, 0x21);

  const BT_HCI_COMMAND command{0x1009, 3, {1, 2, 3, 4}};
  phone_.ForgetRequests();
  EXPECT_EQ(SP_VELK_BT_SendHCICommand_Modify_r(0, kLong, &command, OnEvent, nullptr, 0),
            VELK_SUCCESS);
  EXPECT_EQ(Sent(AP_FT_BT_REQ).Get("cmd.hci.opcode"), 0);
  EXPECT_EQ(Sent(AP_FT_BT_REQ).Get("cmd.hci.cmd[3]"), 4);
}

TEST_F(BluetoothThreads, RefusesBadArgumentsLengthsAndDrivers) {
  const BT_HCI_BUFFER data{0, 1025, {}};
  const BT_NVRAM_WRITE_CMD write{0, {}, 65};
  EXPECT_EQ(SP_VELK_BT_SendHCIData(kLong, &data, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_BT_SendHCIData_r(32, kLong, nullptr, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_BT_Nvram_Write(kLong, &write), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_BT_RxTestStart_V2(kLong, nullptr), VELK_FAILED);
  EXPECT_EQ(SP_VELK_BT_RegisterAutoCallback(nullptr), VELK_FAILED);
  EXPECT_EQ(SP_VELK_BT_RxTestStart_r(32, kLong, nullptr), VELK_INVALID_HANDLE);
  EXPECT_EQ(SP_VELK_BT_ReceiveHCIData_r(32, OnData), VELK_INVALID_HANDLE);
  EXPECT_EQ(SP_VELK_BT_RemoveAutoCallback_r(-1), VELK_INVALID_HANDLE);
  EXPECT_TRUE(phone_.Requests().empty());

  const BT_NVRAM_READ_CMD read{};
  BT_NVRAM_READ_RESULT field{{7}, 0};
  On(AP_FT_BT_REQ).Set("bt_status", 0);
  EXPECT_EQ(SP_VELK_BT_OPEN(kLong), VELK_FAILED);
  EXPECT_EQ(SP_VELK_BT_Nvram_Read(kLong, &read, &field), VELK_SUCCESS) << "has no such verdict";
  On(AP_FT_BT_REQ).Set("result.nvram_read_result.len", 65);
  EXPECT_EQ(SP_VELK_BT_Nvram_Read(kLong, &read, &field), VELK_FAILED);
  EXPECT_EQ(field.len, 65u);
  EXPECT_EQ(field.buf[0], 7);
}

TEST_F(BluetoothThreads, GivesEachAnswerToItsCallbackAndEndsWithTheRightOne) {
  static const BT_HCI_BUFFER kData{};
  static const BT_HCI_TX_PURE_TEST_CMD kTest{};
  const auto command = [] { return Command(0x0C03, kLong); };
  const auto data = [] { return SP_VELK_BT_SendHCIData(kLong, &kData, OnPacket, nullptr); };
  const struct {
    VELK_RESULT (*call)();
    void (*answers)(Script&);
    VELK_RESULT result;
    Texts on_caller, later = {};
  } cases[] = {
      // These first: nothing takes a callback for statistics away.
      {[] { return SP_VELK_BT_TxPureTest(0, &kTest, nullptr, nullptr); },
       [](Script& s) { Statistics(s, 11, "txstat"); },
       VELK_TIMEOUT,
       {}},
      {command,
       [](Script& s) { Event(Statistics(s, 0xFE, "rxstat").Also(), 0x0E); },
       VELK_SUCCESS,
       {"event E"}},
      {command,
       [](Script& s) { Event(Event(Event(s, 0x0F).Also(), 0x0E).Also(), 0x0E); },
       VELK_SUCCESS,
       {"event F", "event E"},
       {"auto E"}},
      {[] { return Command(0x0C03, kLong, nullptr); },
       [](Script& s) { Event(s, 0x0E); },
       VELK_SUCCESS,
       {"event E"}},
      {command,
       [](Script& s) { Event(Data(s).Also(), 3); },
       VELK_SUCCESS,
       {"data 7 hi"},
       {"auto 3"}},
      {command,
       [](Script& s) { Event(Event(s, 0x0E).Set("status", 2).Also(), 4); },
       VELK_FAILED,
       {},
       {"auto 4"}},
      {command, [](Script& s) { Data(s, 1025); }, VELK_FAILED, {}},
      {command,
       [](Script& s) { Data(Data(Event(s, 0x0E).Also(), 1025).Also()); },
       VELK_SUCCESS,
       {"event E"},
       {"data 7 hi"}},
      {[] { return Command(0x040B, kLong); },
       [](Script& s) { Event(s, 0x0E).Also().Set("eventtype", 9); },
       VELK_SUCCESS,
       {"event E"}},
      {[] { return Command(0x040E, kLong); },
       [](Script& s) { Event(s, 0x0E).Also().Set("status", 1); },
       VELK_FAILED,
       {"event E"}},
      {data,
       [](Script& s) { Event(Event(s, 0x13).Also(), 0x0E); },
       VELK_SUCCESS,
       {"auto 13", "auto E"}},
      {data,
       [](Script& s) {
         s.Set("eventtype", 3).Set("result.hcipacket.len", 1).Set("result.hcipacket.data", "ok");
       },
       VELK_SUCCESS,
       {"packet o"}},
      {[] { return SP_VELK_BT_TxPureTest(kLong, &kTest, OnStatistics, nullptr); },
       [](Script& s) { Statistics(s, 11, "txstat"); },
       VELK_SUCCESS,
       {"statistics 70000 9"}},
      {[] { return SP_VELK_BT_TxPureTest_V2(kLong, &kTest, OnStatistics, nullptr); },
       [](Script& s) { Statistics(s, 0, "txstat_v2", "sent_num"); },
       VELK_SUCCESS,
       {"statistics 70000 9"}},
      {[] { return SP_VELK_BT_RxTestStart_V2(kLong, OnStatistics); },
       [](Script& s) {
         Statistics(s, 0, "rxstat_v2")
             .Set("result.rxstat_v2.stop_flag", 0)
             .Also()
             .Set("result.rxstat_v2.stop_flag", 2);
       },
       VELK_SUCCESS,
       {"statistics 70000 9", "statistics 0 0"}},
      {command,
       [](Script& s) { Statistics(s, 0xFE, "rxstat"); },
       VELK_SUCCESS,
       {"statistics 70000 9"}},
  };
  SP_VELK_BT_RegisterAutoCallback(OnAuto);
  SP_VELK_BT_ReceiveHCIData(OnData);
  for (const auto& row : cases) {
    SCOPED_TRACE(&row - cases);
    {
      Script script = On(AP_FT_BT_REQ);
      row.answers(script);
    }
    EXPECT_EQ(row.call(), row.result);
    Texts wanted = row.on_caller;
    if (row.later.empty()) {
      EXPECT_EQ(g_heard.Await(0), wanted);
    } else {
      wanted.insert(wanted.end(), row.later.begin(), row.later.end());
      EXPECT_EQ(g_heard.Await(wanted.size()), wanted);
    }
  }
}

TEST_F(BluetoothThreads, LosesNoEventThatWaitsWhenTheNextCommandIsSent) {
  static std::promise<void> gate;
  gate = {};
  SP_VELK_BT_RegisterAutoCallback([](const BT_HCI_EVENT* event, int16_t token, void* user) {
    uint32_t id;
    if (event->event == 1) gate.get_future().wait();
    EXPECT_EQ(SP_VELK_BT_GetChipID(kLong, &id), VELK_SUCCESS);
    OnAuto(event, token, user);
  });
  const auto report = [&](std::size_t command, int code) {
    Report(Sent(AP_FT_BT_REQ, AP_FT_BT_OP_HCI_SEND_COMMAND, command), [&](auto& event) {
      event.Set("eventtype", 1);
      event.Set("result.hcievent.event", code);
    });
  };
  EXPECT_EQ(Command(0x0C03, kLong), VELK_SUCCESS);
  for (const int code : {1, 2, 0x0E}) report(1, code);
  EXPECT_EQ(Command(0x0C03, kLong), VELK_SUCCESS);
  report(1, 4);  // too late
  report(2, 5);
  gate.set_value();
  EXPECT_EQ(g_heard.Await(6),
            (Texts{"event E", "event E", "auto 1", "auto 2", "auto E", "auto 5"}));
}

TEST_F(BluetoothThreads, ShowsNoKeysInTheTrace) {
  RecordedTrace trace;
  VELK_SetDebugLevel_r(0, TLogger::kVerbose);
  const BT_HCI_COMMAND reply{0x040B, 4, {0xA5, 0xA6, 0xA7, 0xA8}};
  On(AP_FT_BT_REQ)
      .Set("eventtype", 1)
      .Set("result.hcievent.event", 0x18)
      .Set("result.hcievent.parms[6]", 0xB7)
      .Also()
      .Set("eventtype", 0);
  EXPECT_EQ(SP_VELK_BT_SendHCICommand(kLong, &reply, OnEvent, nullptr, 0x18), VELK_SUCCESS);

  const BT_NVRAM_READ_CMD read{7};
  const BT_NVRAM_WRITE_CMD write{7, {0xC5, 0xC6, 0xC7}, 3};
  const BT_NVRAM_WRITE_CMD_V2 write_v2{7, {0xC5, 0xC6, 0xC7}, 3};
  BT_NVRAM_READ_RESULT field;
  BT_NVRAM_READ_RESULT_V2 field_v2;
  for (const std::string result : {"result.nvram_read_result", "result.nvram_read_result_v2"}) {
    On(AP_FT_BT_REQ)
        .Set(result + ".len", 3)
        .Set(result + ".buf[0]", 0xD5)
        .Set(result + ".buf[1]", 0xD6);
    EXPECT_EQ(result.ends_with("v2") ? SP_VELK_BT_Nvram_Read_V2(kLong, &read, &field_v2)
                                     : SP_VELK_BT_Nvram_Read(kLong, &read, &field),
              VELK_SUCCESS);
  }
  EXPECT_EQ(SP_VELK_BT_Nvram_Write(kLong, &write), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_BT_Nvram_Write_V2(kLong, &write_v2), VELK_SUCCESS);

  const std::string text = trace.Take();
  for (const char* shown :
       {"HCI command 0x040B, 4 bytes", "HCI event 0x18", "BT_NVRAM_READ_RESULT_V2 len 3"}) {
    EXPECT_NE(text.find(shown), std::string::npos) << shown;
  }
  for (const char* secret : {"A5 A6", " B7 ", "C5 C6", "D5 D6", "nvram_"}) {
    EXPECT_EQ(text.find(secret), std::string::npos) << secret;
  }
}

// With the callback of the command that it belongs to.
TEST_F(BluetoothThreads, ListensToTheCommandThatACallbackHasSent) {
  SP_VELK_BT_RegisterAutoCallback(OnAuto);
  static bool is_first;
  is_first = true;
  const auto send_next = [](const BT_HCI_EVENT* event, int16_t token, void* user) {
    if (!std::exchange(is_first, false)) return OnEvent(event, token, user);
    Command(0x1009, kLong, nullptr);
  };
  EXPECT_EQ(Command(0x0C03, kLong, send_next), VELK_SUCCESS);
  Report(Sent(AP_FT_BT_REQ, AP_FT_BT_OP_HCI_SEND_COMMAND, 2),
         [](auto& event) { event.Set("eventtype", 1); });
  EXPECT_EQ(g_heard.Await(2), (Texts{"event E", "auto 0"}));
}

// What a command has brought that times out serves the next ones. But reports to a command before
// must not reach it: its caller may have freed what it works with.
TEST_F(BluetoothThreads, KeepsWhatACommandWithoutAnswerHasBroughtForLaterCalls) {
  static int first, second, third;
  const auto tell = [](const BT_HCI_EVENT*, int16_t, void* user) {
    g_heard.Add(user == &first ? "first" : user == &second ? "second" : "third");
  };
  const auto report = [this](std::size_t command, int type) {
    Report(Sent(AP_FT_BT_REQ, AP_FT_BT_OP_HCI_SEND_COMMAND, command),
           [=](auto& event) { event.Set("eventtype", type); });
    return g_heard.Await(1);
  };
  SP_VELK_BT_RegisterAutoCallback(tell);
  On(AP_FT_BT_REQ, AP_FT_BT_OP_HCI_SEND_COMMAND)
      .Set("eventtype", 1)
      .Set("result.hcievent.event", 0x0E);
  const BT_HCI_COMMAND command{0x0C03, 0, {}}, reply{0x040B, 0, {}};
  EXPECT_EQ(SP_VELK_BT_SendHCICommand(kLong, &command, tell, &first, 0x0E), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_BT_SendHCICommand(0, &command, tell, &second, 0x0F), VELK_TIMEOUT);
  EXPECT_EQ(g_heard.Await(2), (Texts{"first", "second"}));
  EXPECT_EQ(report(1, 1), Texts{"first"});
  EXPECT_EQ(SP_VELK_BT_CancelHCICommand(kLong), VELK_SUCCESS);
  EXPECT_EQ(report(1, 1), Texts{"first"});

  On(AP_FT_BT_REQ, AP_FT_BT_OP_HCI_RX_TEST_START).Silent();
  EXPECT_EQ(SP_VELK_BT_RxTestStart(0, OnStatistics), VELK_TIMEOUT);
  EXPECT_EQ(report(1, 0xFE), Texts{"statistics 0 0"}) << "also those that come before its answer";

  EXPECT_EQ(SP_VELK_BT_SendHCICommand(kLong, &command, nullptr, nullptr, 0x0E), VELK_SUCCESS);
  EXPECT_EQ(g_heard.Await(1), Texts{"second"});
  EXPECT_EQ(report(3, 1), Texts{"second"});

  EXPECT_EQ(SP_VELK_BT_SendHCICommand(0, &reply, nullptr, &third, 0), VELK_TIMEOUT);
  EXPECT_EQ(g_heard.Await(1), Texts{"third"});
  EXPECT_EQ(report(3, 1), Texts{"third"}) << "no event ends it";
}

TEST_F(BluetoothThreads, ForgetsCallbacksWhenTheyAreRemovedAndWithTheHandle) {
  RecordedTrace trace;
  SP_VELK_BT_ReceiveHCIData(OnData);
  EXPECT_EQ(SP_VELK_BT_RemoveReceiveHCIDataCallback(), VELK_SUCCESS);
  EXPECT_EQ(trace.Take().find("already NULL"), std::string::npos);
  EXPECT_EQ(SP_VELK_BT_RemoveReceiveHCIDataCallback(), VELK_SUCCESS);
  trace.Expect({"AutoCallback is already NULL!"});

  EXPECT_EQ(Command(0x0C03, kLong), VELK_SUCCESS);
  TearDown();
  SetUp();
  EXPECT_EQ(Command(0x0C03, kLong, nullptr), VELK_SUCCESS);
  EXPECT_EQ(g_heard.Await(0), Texts{});
}

}  // namespace
