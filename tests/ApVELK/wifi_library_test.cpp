#include "sp_velk/wifi_library.h"

#include <cstring>
#include <future>
#include <tuple>

#include "ApVELK/WiFi/Library/tvq_call.h"
#include "ApVELK/radio_fixture.h"
#include "System/system.h"
#include "VelkHandle/handle_table.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/ap/codes/wireless.h"
#include "support/bytes.h"
#include "support/recorded_trace.h"

namespace {

using enum ap_id::ApMessage;
using enum ap::ApWifiOperation;

// What the stand-in takes for a result and an output.
std::string Reply(char result, char output = 0) {
  return {9, 9, 9, 9, result, 0, 0, 0, output, 0, 0, 0};
}

// An instance stays with its handle for ever, so 0 never gets one.
class WifiLibraryThreads : public RadioFixture<59> {
 protected:
  void SetUp() override {
    ASSERT_NE(sys::LoadLibrary(WIFI_TEST_LIBRARY), nullptr);
    RadioFixture::SetUp();
    On(FT_WM_WIFI_REQ, AP_FT_WIFI_OP_TVQ).Peer(Reply(1));
  }

  template <class... Parameters>
  void ExpectHandedOn(VELK_RESULT (*function)(unsigned, Parameters...), std::string command) {
    static uint32_t buffers[20][400];
    uint32_t number = 0;
    [[maybe_unused]] const auto next = [&]<class Parameter>(std::type_identity<Parameter>) {
      Parameter argument;
      if constexpr (std::is_pointer_v<Parameter>) {
        argument = reinterpret_cast<Parameter>(buffers[++number]);
      } else {
        argument = static_cast<Parameter>(++number);
      }
      command.append(reinterpret_cast<const char*>(&argument), sizeof argument)
          .append(8 - sizeof argument, '\0');
      return argument;
    };
    SCOPED_TRACE(command);
    const std::tuple arguments{kLong, next(std::type_identity<Parameters>())...};
    EXPECT_EQ(std::apply(function, arguments), VELK_SUCCESS);
    EXPECT_EQ(phone_.Requests().back().Payload().substr(12), command);
  }

  void ExpectAllHandedOn(const std::string& command_id = "\x12\x34") {
    phone_.ForgetRequests();
    ExpectHandedOn(SP_VELK_WiFi_TVQ_OpenAdapter, "OpenAdapter");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_GetChipCapability, "GetChipCapability");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_CloseAdapter, "CloseAdapter");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_SetBandMode, "SetBandMode");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_SetTxPath, "SetTxPath");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_SetRxPath, "SetRxPath");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_SetTxPathv2, "SetTxPathv2");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_SetRxPathv2, "SetRxPathv2");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_AntSwapCap, "AntSwapCap");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_AntSwapSet, "AntSwapSet");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_DBDCSetChannel, "DBDCSetChannel");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_SetTxPowerExt, "SetTxPowerExt");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_DBDCSetTXContent, "DBDCSetTXContent");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_SetRUSettings, "SetRUSettings");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_SetRUSettingsV2_Alias, "SetRUSettingsV2_Alias");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_SetMaxPacExt, "SetMaxPacExt");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_DBDCStartTX, "DBDCStartTX");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_DBDCStopTX, "DBDCStopTX");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_DBDCContinuousTX, "DBDCContinuousTX");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_DBDCTXTone, "DBDCTXTone");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_GetAFactor, "GetAFactor");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_GetTxInfo, "GetTxInfo");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_DBDCStartRXExt, "DBDCStartRXExt");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_DBDCStopRX, "DBDCStopRX");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_GetAXRXInfoAll, "GetAXRXInfoAll");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_ResetTxRxCounterBand, "ResetTxRxCounterBand");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_ListModeTxSegment, "ListModeTxSegment");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_ListModeTxStart, "ListModeTxStart");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_ListModeTxStop, "ListModeTxStop");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_ListModeTxGetStatus, "ListModeTxGetStatus");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_ListModeRxSegment, "ListModeRxSegment");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_ListModeRxStart, "ListModeRxStart");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_ListModeRxStop, "ListModeRxStop");
    ExpectHandedOn(SP_VELK_WiFi_TVQ_ListModeRxGetStatus, "ListModeRxGetStatus");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_SetFreqOffsetV3, "SetFreqOffsetV3");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_GetFreqOffset, "GetFreqOffset");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_GetFreqOffsetC2, "GetFreqOffsetC2");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_MacRegWrite, "MacRegWrite");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_MacRegBulkRead, "MacRegBulkRead");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_RfRegWriteV2, "RfRegWriteV2");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_RfRegReadV2, "RfRegReadV2");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_RfRegBulkReadV2, "RfRegBulkReadV2");
    ExpectHandedOn(SP_VELK_WIFI_TVQ_GetNvramInfo, "GetNVRAMInfo");
    for (const simulator::Message& request : phone_.Requests()) {
      EXPECT_EQ(request.Payload().substr(6, 2), command_id);
    }
  }
};

TEST(WifiLibraryDeathTest, FailsWithoutTheLibraryAndNamesIt) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // a process in which no test has loaded it
  const auto check = [] {
    SP_VELK_Init(nullptr);
    RecordedTrace trace;
    return SP_VELK_WiFi_TVQ_OpenAdapter(0) == VELK_FAILED &&
           SP_VELK_WiFi_TVQ_CreatInstance_r(0) == VELK_FAILED &&
           trace.Take().find("(libTVQDLL.so) can't be loaded: ") != std::string::npos;
  };
  EXPECT_EXIT(std::exit(check()), testing::ExitedWithCode(true), "");
}

TEST_F(WifiLibraryThreads, HandsEveryArgumentToTheFunctionOfItsName) {
  RecordedTrace trace;
  ExpectAllHandedOn();
  SP_VELK_WiFi_TVQ_OpenAdapter(kLong);
  trace.Expect({"TVQ_GetDLLInfo(): TVQ_DLL_v3.2.01", "Build-Date: 2", "pSeg 9 = 0", "pBSSID=NULL",
                "DLL_PER=0.000000"});
}

TEST_F(WifiLibraryThreads, HandsThemToAnInstanceLikewise) {
  int handle;
  ASSERT_EQ(SP_VELK_GetAvailableHandle(&handle), VELK_SUCCESS);
  SP_VELK_DisconnectInVelkMode();
  ASSERT_EQ(Connect(phone_, handle), VELK_SUCCESS);
  ASSERT_EQ(SP_VELK_WiFi_TVQ_CreatInstance_r(handle), VELK_SUCCESS);
  g_DefaultHandle = handle;
  ExpectAllHandedOn("\x12\x35");
  SP_VELK_Deinit_r(&handle);
}

TEST_F(WifiLibraryThreads, SucceedsOnlyWhenTheLibraryDoes) {
  RecordedTrace trace;  // which looks at no null pointer
  EXPECT_EQ(SP_VELK_WiFi_TVQ_DBDCStopTX(kLong, 0, nullptr, nullptr, nullptr), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_WiFi_TVQ_SetRUSettings(kLong, 0, 0, 0, nullptr, nullptr, nullptr, nullptr),
            VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_WiFi_TVQ_ListModeRxSegment(kLong, nullptr, 2, 3, nullptr), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_WiFi_TVQ_GetChipCapability(kLong, nullptr, nullptr), VELK_FAILED);
  for (const int handle : {-1, 5, 32})
    EXPECT_EQ(SP_VELK_WiFi_TVQ_CloseAdapter_r(handle, kLong), VELK_FAILED);
  EXPECT_EQ(SP_VELK_WiFi_TVQ_CreatInstance_r(32), VELK_FAILED);
  On(FT_WM_WIFI_REQ, AP_FT_WIFI_OP_TVQ).Peer(Reply(2));
  EXPECT_EQ(SP_VELK_WiFi_TVQ_CloseAdapter(kLong), VELK_FAILED);
}

TEST_F(WifiLibraryThreads, CarriesACommandAndItsAnswer) {
  TVQ_CALLBACK_CTX_T context{{0, "Test"}, kLong};
  uint8_t data[] = {1, 2, 3};
  std::vector<uint8_t> output(1500, 0xEE);
  const auto send = [&](uint32_t length) {
    return VELK_TVQ_CallBack(0x1234, data, length, output.data(), &context);
  };
  On(FT_WM_WIFI_REQ, AP_FT_WIFI_OP_TVQ)
      .Peer("skipAB")
      .Set("drv_status", 2)
      .Then()
      .Set("drv_status", 0)
      .Then()
      .Peer(std::string(1501, 'x'))
      .Then()
      .Peer(std::string(1500, 'x'));
  EXPECT_EQ(send(3), 6u);
  EXPECT_EQ(Sent(FT_WM_WIFI_REQ, AP_FT_WIFI_OP_TVQ).Payload(),
            Bytes("18 14 28 80 00 05 12 34 00 03 FF FF 01 02 03"));
  EXPECT_EQ(send(0), 0u);
  EXPECT_EQ(send(0), 0u);
  EXPECT_EQ(std::string(output.begin(), output.begin() + 7), Bytes("41 42 00 00 00 00 EE"));
  EXPECT_EQ(send(0), 1500u);

  phone_.ForgetRequests();
  EXPECT_EQ(send(0xFFFFFFFF), 0u);
  EXPECT_EQ(VELK_TVQ_CallBack(0, nullptr, 61429, output.data(), &context), 0u);
  EXPECT_EQ(VELK_TVQ_CallBack(0, data, 3, output.data(), nullptr), 0u);
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(WifiLibraryThreads, ReachesThePhoneOfEachHandleAtTheSameTime) {
  simulator::Target phones[2];
  int handles[2];
  for (int i = 0; i < 2; ++i) {
    ASSERT_EQ(SP_VELK_GetAvailableHandle(&handles[i]), VELK_SUCCESS);
    ASSERT_EQ(Connect(phones[i], handles[i]), VELK_SUCCESS);
    phones[i].On(FT_WM_WIFI_REQ, AP_FT_WIFI_OP_TVQ, kToAp).Peer(Reply(1, char(handles[i])));
  }
  const auto work = [](int handle) {
    for (int round = 0; round < 100; ++round) {
      uint32_t told = 0;
      ASSERT_EQ(SP_VELK_WiFi_TVQ_GetTxInfo_r(handle, kLong, 0, 0, &told), VELK_SUCCESS);
      ASSERT_EQ(told, uint32_t(handle));
    }
  };
  const auto work_on_both = [&] {
    const auto other = std::async(std::launch::async, work, handles[0]);
    work(handles[1]);
  };
  work_on_both();
  for (const int handle : {handles[0], handles[1], handles[1]})
    EXPECT_EQ(SP_VELK_WiFi_TVQ_CreatInstance_r(handle), VELK_SUCCESS);
  work_on_both();
  EXPECT_EQ(phones[1].Requests().back().Payload().substr(6, 2), "\x12\x35") << "by the instance";
  for (int& handle : handles) SP_VELK_Deinit_r(&handle);
}

}  // namespace
