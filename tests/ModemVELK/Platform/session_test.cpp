// Taking handles and giving them back.
#include "velk/session.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <future>
#include <thread>
#include <vector>

#include "System/wait.h"
#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/utility.h"
#include "support/connected_phone.h"
#include "support/recorded_trace.h"
#include "support/signal_mask.h"
#include "velk/baseband.h"
#include "velk/log.h"
#include "velk/utility.h"

namespace {

using enum modem_id::ModemMessage;

TEST(SessionTest, HasNoDefaultHandleBetweenDeinitAndInit) {
  ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
  VELK_Deinit();
  EXPECT_EQ(VELK_StartTimer(), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_Init_Ex(nullptr, nullptr, nullptr, nullptr, nullptr), VELK_INVALID_HANDLE);
  ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
  EXPECT_EQ(VELK_StartTimer(), VELK_SUCCESS);
  VELK_Deinit();
}

TEST(SessionTest, HandsOutAllHandlesAndTakesThemBack) {
  EXPECT_EQ(VELK_GetAvailableHandle(nullptr), VELK_INVALID_ARGUMENTS);
  std::vector<int> handles;
  for (int handle; VELK_GetAvailableHandle(&handle) == VELK_SUCCESS;) handles.push_back(handle);
  EXPECT_EQ(handles.size(), 32u);
  int none = 40;
  VELK_Deinit_r(&none);
  VELK_Deinit_r(nullptr);
  EXPECT_EQ(none, 40);
  for (int& handle : handles) VELK_Deinit_r(&handle);
  EXPECT_EQ(handles, std::vector<int>(32, -1));
}

TEST(SessionTest, ForgetsTheCallbacksThatAreNotGivenAgain) {
  const auto type_switch = [](VELK_MDTYPE_Switch_Param_T, void*) { return 0; };
  const VELK_HANDLE& handle = MHA::Instance().GetHandle(0);
  ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
  EXPECT_EQ(VELK_Init_Ex_2(nullptr, nullptr, nullptr, nullptr, nullptr, type_switch, nullptr),
            VELK_SUCCESS);
  EXPECT_NE(handle.callbacks().m_MdTypeSwitch_CB, nullptr);
  EXPECT_EQ(VELK_Init_Ex(nullptr, nullptr, nullptr, nullptr, nullptr), VELK_SUCCESS);
  EXPECT_EQ(handle.callbacks().m_MdTypeSwitch_CB, nullptr);
  VELK_Deinit();
}

[[noreturn]] void ExitWithAnOpenLink() {
  static const char* library;
  std::atexit([] {
    if (VELK_WaitForTargetReady(10000, 1) != VELK_SUCCESS) std::_Exit(2);
    if (!std::filesystem::exists(library)) std::_Exit(3);
  });
  VELK_GetDLLInfo(nullptr, nullptr, nullptr, &library);
  static const simulator::Target& phone = *new simulator::Target;
  VELK_ConnectModemRequest request{};
  request.port.port_name = phone.Device().c_str();
  request.connection_kind = VELK_IO_CHANNEL_USB;
  request.connectTimoutInMs = 10000;
  VELK_Init(nullptr);
  VELK_DebugOn_With_FilePath("/dev/null");
  const VELK_RESULT result = VELK_ConnectModem_r(0, &request, nullptr);
  std::filesystem::remove(phone.Device());  // nothing destroys the phone
  std::exit(result);
}

TEST(SessionDeathTest, ServesTheExitHandlersOfItsHost) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(ExitWithAnOpenLink(), testing::ExitedWithCode(0), "");
}

// The observer takes longer than an exit would wait for it.
[[noreturn]] void UnloadWhileAnObserverRuns() {
  void* const library = dlopen(VELK_LIBRARY, RTLD_NOW | RTLD_LOCAL);
  const auto observe = reinterpret_cast<decltype(&VELK_RegisterLogObserver_r)>(
      dlsym(library, "VELK_RegisterLogObserver_r"));
  const auto print = reinterpret_cast<decltype(&VELK_Print)>(dlsym(library, "VELK_Print"));
  static std::atomic<bool> called, ended;
  observe(-1, -1, [](int, const char*) {
    if (called.exchange(true)) return;
    sys::Sleep(3200);
    ended = true;
  });
  print(0, "", "");
  while (!called) sys::Sleep(1);
  dlclose(library);
  std::_Exit(ended ? 0 : 1);
}

TEST(SessionDeathTest, StaysLoadedWhileAnObserverRuns) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(UnloadWhileAnObserverRuns(), testing::ExitedWithCode(0), "");
}

// As a test bench does that loads the library for each of its plans.
[[noreturn]] void LoadAgainAndAgain() {
  std::size_t at_first = 0;
  for (int i = 0; i < 4; ++i) {
    void* const library = dlopen(VELK_LIBRARY, RTLD_NOW | RTLD_LOCAL);
    const auto init = reinterpret_cast<decltype(&VELK_Init)>(dlsym(library, "VELK_Init"));
    if (init(nullptr) != VELK_SUCCESS || dlclose(library) != 0) std::_Exit(2);
    if (i == 0) at_first = mallinfo2().uordblks;
  }
  std::_Exit(mallinfo2().uordblks > at_first + 1'000'000 ? 1 : 0);
}

TEST(SessionDeathTest, LeavesNoDatabasesBehindWhenUnloaded) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(LoadAgainAndAgain(), testing::ExitedWithCode(0), "");
}

bool g_is_forked_child = false;

class ForkedHost : public ConnectedPhone {
 protected:
  // Runs it in a forked child that then exits in good order, and lets the phone speak meanwhile.
  // 0, or what went wrong.
  int InChild(const std::function<int()>& body) {
    const pid_t child = fork();
    if (child == 0) {
      g_is_forked_child = true;
      alarm(20);  // ends it if it hangs
      std::exit(body());
    }
    int status = -1;
    for (; waitpid(child, &status, WNOHANG) == 0; sys::Sleep(10)) phone_.Trace("ready");
    return status;
  }

  static bool HearsThePhone() {
    static std::atomic<int> lines;
    lines = 0;
    VELK_SetSysTraceCallback([](const char*, void*) { ++lines; }, nullptr);
    for (int i = 0; i < 1000 && lines == 0; ++i) sys::Sleep(10);
    return lines != 0;
  }

  simulator::Target other_;
};

// It has the memory of the link, but none of its threads.
TEST_F(ForkedHost, LeavesItsParentsLinkAlone) {
  const std::function<int()> kChildren[] = {
      [] { return 0; },
      [] { return std::atexit(VELK_Deinit); },
      [] { return static_cast<int>(VELK_Init(nullptr)); },
      [this] {
        VELK_ConnectModemRequest request = RequestFor(other_);
        int handle;
        if (VELK_GetAvailableHandle(&handle) != VELK_SUCCESS) return 1;
        return static_cast<int>(VELK_ConnectModem_r(handle, &request, nullptr));
      },
  };
  for (const auto& child : kChildren) {
    EXPECT_EQ(InChild(child), 0) << &child - kChildren;
    EXPECT_EQ(VELK_WaitForTargetReady(10000, 1), VELK_SUCCESS) << &child - kChildren;
  }
}

// As a service does that tries its phone before it goes into the background.
TEST_F(ForkedHost, GoesOnWithAHandleThatWasDisconnected) {
  {
    const std::jthread phone([this](const std::stop_token& stop) {
      for (; !stop.stop_requested(); sys::Sleep(10)) phone_.Trace("ready");
    });
    EXPECT_TRUE(HearsThePhone());
  }
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(InChild([this] { return Connect() == VELK_SUCCESS && HearsThePhone() ? 0 : 1; }), 0);
  // Neither takes the answers to the other for its own.
  cb_map& confirms = MHA::Instance().GetHandle(0).confirms();
  const std::int16_t last = confirms.NewToken();
  const auto is_next = [&] { return std::uint16_t(confirms.NewToken() - last) < 100; };
  EXPECT_FALSE(InChild(is_next) && InChild(is_next));
}

TEST_F(ForkedHost, LeavesAHandleThatIsJustOpenedOrClosed) {
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  HandleSession& session = MHA::Instance().GetHandle(0).session();
  std::promise<void> begun, forked;
  const auto change = std::async(std::launch::async, [&] {
    return HandleSession::Claim(session).Run([&] {
      begun.set_value();
      forked.get_future().wait();
      return VELK_SUCCESS;
    });
  });
  begun.get_future().wait();
  EXPECT_EQ(InChild([] { return static_cast<int>(VELK_Init(nullptr)); }), 0);
  forked.set_value();
}

using SessionThreads = ConnectedPhone;

TEST_F(SessionThreads, LendTheToolsSignalsToCallbacksButNotToObserversOfTheLog) {
  const RecordedTrace log;  // earlier tests may have switched it off
  static std::atomic<bool> observed, traced;
  const int id =
      VELK_RegisterLogObserver_r(0, -1, [](int, const char*) { observed = IsBlocked(SIGTERM); });
  VELK_SetSysTraceCallback([](const char*, void*) { traced = !IsBlocked(SIGTERM); }, nullptr);
  VELK_Print(0, "", "");
  phone_.Trace("ready");
  EXPECT_TRUE(Eventually([] { return observed && traced; }));
  VELK_UnRegisterLogObserver_r(0, id);
}

// Over MIPC a question that fails is asked again in another way, but not one that was cancelled.
TEST_F(SessionThreads, EndsTheCallsOfAllHandles) {
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  ASSERT_EQ(Connect(0, VELK_MODEM_SRV_MIPC), VELK_SUCCESS);
  phone_.ForgetRequests();
  phone_.On(FT_UTILITY_COMMAND_CNF, FT_UTILCMD_CHECK_IF_FUNC_EXIST).Silent();
  auto question = std::async(std::launch::async, [] {
    return VELK_QueryIfFunctionSupportedByTarget(60000, "VELK_BB_RegRead");
  });
  phone_.WaitForRequest(FT_UTILITY_COMMAND_REQ, FT_UTILCMD_CHECK_IF_FUNC_EXIST);
  VELK_ForceCancelAllBlockingCall();
  EXPECT_EQ(question.get(), VELK_CANCELED);
}

}  // namespace

// The leak sanitizer asks this when a process ends. What only its parent's threads know counts as
// leaked in a forked child.
extern "C" __attribute__((visibility("default"))) int __lsan_is_turned_off() {
  return g_is_forked_child;
}
