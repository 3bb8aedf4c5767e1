// Handles, logs and texts, and the forwards to the flash-download API.
#include "sp_velk/log.h"

#include <filesystem>
#include <thread>

#include "BurnkitLib/host/pause.h"
#include "System/file.h"
#include "VelkHandle/handle_table.h"
#include "simulator/pseudo_terminal.h"
#include "sp_velk/flash.h"
#include "support/connected_smartphone.h"
#include "support/plugged_port.h"
#include "support/scratch_folder.h"
#include "velk/log.h"

namespace {

class ApLogTest : public ConnectedSmartphone {
 protected:
  void TearDown() override {
    burnkit::LimitPauses(UINT32_MAX);
    SP_VELK_DebugOffThePath();
    ConnectedSmartphone::TearDown();
  }

  bool Holds(const std::string& file, const std::string& text) const {
    return sys::ReadWholeFile(folder_ / file).value_or("").find(text) != std::string::npos;
  }

  const ScratchFolder folder_;
};

TEST_F(ApLogTest, InitLeavesTheModemsCallbacksAndTheDefaultHandle) {
  const VELK_MdSwitchCallback callback = [](void*) { return 0; };
  int handle;
  ASSERT_EQ(SP_VELK_GetAvailableHandle(&handle), VELK_SUCCESS);
  VELK_Init_Ex_r(handle, nullptr, nullptr, nullptr, callback, nullptr);
  SP_VELK_Deinit();
  EXPECT_EQ(SP_VELK_Init_r(handle, nullptr), VELK_SUCCESS);
  EXPECT_EQ(MHA::Instance().GetHandle(handle).callbacks().m_MdSwitch_CB, callback);
  EXPECT_EQ(g_DefaultHandle, -1);
  SP_VELK_Deinit_r(&handle);
  EXPECT_EQ(handle, -1);
}

TEST_F(ApLogTest, NamesALogAfterThePortAndNeverEmptiesIt) {
  const PluggedPort port(300, phone_.Device());
  const VELK_ConnectByUSB_Req request{300, {}, kLong};
  VELK_ConnectByUSB_Report report;
  ASSERT_EQ(SP_VELK_ConnectWithTargetByUSB(&request, nullptr, &report), VELK_SUCCESS);
  ASSERT_EQ(SP_VELK_DebugOnThePath_ex(0, (folder_ / "").c_str()), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_DebugOnThePath_ex(0, (folder_ / "none").c_str()), VELK_FILE_ERROR);
  EXPECT_EQ(SP_VELK_DebugOn_ex(32), VELK_INVALID_HANDLE);
  SP_VELK_WaitForTargetReady(kLong, 1);
  SP_VELK_DebugClear();
  SP_VELK_DebugOff();
  SP_VELK_ShutDownTarget();
  EXPECT_TRUE(Holds("SP_VELK_DLL300.log", "req=FT_IS_ALIVE_REQ(8)"));
  EXPECT_TRUE(Holds("SP_VELK_DLL300.log", "purge debug log."));
  EXPECT_FALSE(Holds("SP_VELK_DLL300.log", "FT_POWER_OFF_REQ"));
}

TEST_F(ApLogTest, CopiesThePortFromTheNextStartOn) {
  const std::string folder = folder_ / "";
  const VELK_COMM_TRACE_PARA_T copy{1, folder.c_str()};
  EXPECT_EQ(SP_VELK_SetComrEdede_r(-1, &copy), VELK_INVALID_HANDLE);
  ASSERT_EQ(SP_VELK_SetComrEdede_r(0, &copy), VELK_SUCCESS);
  SP_VELK_DisconnectInVelkMode();
  EXPECT_TRUE(std::filesystem::is_empty(folder));
  EXPECT_EQ(SP_VELK_WaitForTargetReady(kLong, 1), VELK_SUCCESS);
  EXPECT_FALSE(std::filesystem::is_empty(folder));
}

TEST_F(ApLogTest, NamesEachFailureRightly) {
  EXPECT_STREQ(SP_VELK_GetErrorString(VELK_NO_RESPONSE), "Target/IPC process had no response.");
  EXPECT_STREQ(SP_VELK_GetErrorString(VELK_TIMEOUT), "Operation timeout");
  EXPECT_STREQ(SP_VELK_GetErrorString(VELK_RESULT{151}), "?");
  EXPECT_STREQ(SP_VELK_BaudrateEnumToName(VELK_BAUD921600), "921600");
  EXPECT_STREQ(SP_VELK_BaudrateEnumToName(VELK_BAUD1500000), "?");
}

TEST_F(ApLogTest, GivesTheFlashLogToTheHandleOfTheThread) {
  burnkit::LimitPauses(1);  // between the attempts to open a port
  int second;
  ASSERT_EQ(SP_VELK_GetAvailableHandle(&second), VELK_SUCCESS);
  ASSERT_EQ(SP_VELK_DebugOnThePath((folder_ / "first").c_str()), VELK_SUCCESS);
  ASSERT_EQ(VELK_DebugOn_With_Handle_FilePath(second, (folder_ / "second").c_str()), VELK_SUCCESS);
  // The flash-download API reports a port that it can't open.
  const auto boot = [](int handle, const std::string& port) {
    BOOT_ARG arg{};
    arg.m_ms_boot_timeout = 1;
    arg.m_symbolic_name_enable = 1;
    port.copy(arg.m_symbolic_name, port.size());
    return SP_BootROM_BootMode_r(handle, &arg);
  };
  EXPECT_NE(boot(second, "/dev/null/one"), S_DONE);
  boot(0, "/dev/null/two");
  std::thread(boot, 0, "/dev/null/three").join();
  VELK_DebugOff_With_Handle(second);
  SP_VELK_Deinit_r(&second);
  boot(0, "/dev/null/four");
  EXPECT_TRUE(Holds("second", "[AP_VELK] BROM: <1> "));
  for (const std::string port : {"one", "two", "three", "four"}) {
    const bool is_seconds = port == "one" || port == "two";
    EXPECT_EQ(Holds("second", "/dev/null/" + port), is_seconds) << port;
    EXPECT_EQ(Holds("first", "/dev/null/" + port), !is_seconds) << port;
  }
}

TEST_F(ApLogTest, ForwardsGiveWhatTheFlashApiGives) {
  AUTH_HANDLE* auth = nullptr;
  SCERT_HANDLE* scert = nullptr;
  ASSERT_EQ(SP_AUTH_Create_r(0, &auth), S_DONE);
  ASSERT_EQ(SP_SCERT_Create(&scert), S_DONE);
  const std::string missing = folder_ / "missing";
  AUTH_INFO info;
  EXPECT_EQ(SP_AUTH_Load(auth, missing.c_str()), AUTH_Load(auth, missing.c_str()));
  EXPECT_EQ(SP_AUTH_IsReady_r(0, auth, &info, 1), AUTH_IsReady(auth, &info, 1));
  EXPECT_EQ(SP_SCERT_IsReady(scert, &info, 0), SCERT_IsReady(scert, &info, 0));
  EXPECT_EQ(SP_AUTH_Destroy(&auth), S_DONE);
  EXPECT_EQ(SP_SCERT_Destroy_r(0, &scert), S_DONE);

  const PseudoTerminal terminal;
  const PluggedPort plugged(901, terminal.Device(), "USB\\VID_F00D");
  const char* const id = "VID_F00D";
  const COM_FILTER_SETTING filter{1, COM_FILTER_WHITE, &id, nullptr};
  COM_PORT_INFO port{}, same{};
  uint32_t count = 0;
  ASSERT_EQ(SP_GetCurrentCOMPortNumberWithFilter_r(0, &filter, nullptr, 1, &count), S_DONE);
  ASSERT_EQ(count, 1u);
  EXPECT_EQ(SP_GetCurrentCOMPortInfoWithFilter(&filter, nullptr, 1, &port, &count), S_DONE);
  EXPECT_EQ(SP_GetUSBCOMPortWithFilter_r(0, &filter, &same, 0, nullptr, 5), S_DONE);
  EXPECT_EQ(std::pair(port.m_uNumber, same.m_uNumber), std::pair(901u, 901u));
  const int stop = SCAN_STOP;
  EXPECT_EQ(
      SP_GetIncrementCOMPortWithFilter_r(0, &filter, &port, &GUID_DEVCLASS_PORTS, 0, &stop, 60),
      S_STOP);
  BOOT_ARG arg{};
  arg.m_ms_boot_timeout = 1;
  arg.m_symbolic_name_enable = 1;
  EXPECT_EQ(SP_Preloader_BootMode(&arg), Preloader_BootMode(&arg));
  EXPECT_EQ(SP_Preloader_BootMode_r(0, nullptr), Preloader_BootMode(nullptr));
}

}  // namespace
