// A tool that ends while the library calls it back. When that is a linked library, as here, its
// objects are destroyed in another order than when the program has loaded it.
#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <thread>

#include "simulator/target.h"
#include "velk.h"

namespace {

// The callback wants a lock that the thread which ends the process never gives back.
[[noreturn]] void ExitWhileACallbackWaits() {
  static std::mutex& lock = *new std::mutex;
  static std::atomic<bool> called;
  lock.lock();
  simulator::Target& phone = *new simulator::Target;
  VELK_ConnectModemRequest request{};
  request.port.port_name = phone.Device().c_str();
  request.connection_kind = VELK_IO_CHANNEL_USB;
  request.connectTimoutInMs = 10000;
  VELK_Init(nullptr);
  const VELK_RESULT result = VELK_ConnectModem_r(0, &request, nullptr);
  const auto wait = [](const char*, void*) {
    called = true;
    lock.lock();
  };
  VELK_SetSysTraceCallback(wait, nullptr);
  phone.Trace("ready");
  while (!called) std::this_thread::yield();
  std::filesystem::remove(phone.Device());  // nothing destroys the phone
  std::exit(result);
}

TEST(ExitDeathTest, EndsThoughACallbackNeverDoes) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(ExitWhileACallbackWaits(), testing::ExitedWithCode(0), "");
}

}  // namespace
