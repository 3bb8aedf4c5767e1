#include <gtest/gtest.h>

#include <atomic>
#include <string>

#include "ComEngine/Osal/error.h"
#include "ComEngine/Osal/thread.h"

namespace {

std::atomic<std::uint32_t> g_creator;
std::atomic<std::uint32_t> g_created;
std::string g_line;

TEST(OsalThreads, TheHookRunsBeforeTheThread) {
  OsalSetThreadCreatedHook([](std::uint32_t creator, std::uint32_t created) {
    g_creator = creator;
    g_created = created;
  });
  std::uint32_t known = 0;
  std::uint32_t id = 0;
  const sys::Handle thread = OsalCreateThread([&] { known = g_created; }, 2, &id);
  OsalSetThreadCreatedHook(nullptr);
  EXPECT_EQ(OsalJoinThread(thread), 0);
  EXPECT_EQ(known, id);
  EXPECT_EQ(g_creator, sys::CurrentThreadId());
  EXPECT_EQ(OsalCloseThread(thread), 0);
  EXPECT_EQ(OsalJoinThread(thread), -1);
}

TEST(OsalThreads, AConditionWakesOrRunsOut) {
  OsalLock lock;
  OsalCondition condition;
  EXPECT_FALSE(OsalLockAcquire(lock));
  OsalCreateLock(&lock);
  OsalInitConditionVariable(&condition);

  EXPECT_TRUE(OsalLockAcquire(lock));
  while (OsalWaitConditionVariable(condition, lock, 1) == 0) {
  }
  bool ready = false;
  const sys::Handle thread = OsalCreateThread(
      [&] {
        OsalLockAcquire(lock);
        ready = true;
        OsalBroadcastConditionVariable(condition);
        OsalLockRelease(lock);
      },
      1);
  while (!ready) EXPECT_EQ(OsalWaitConditionVariable(condition, lock, sys::kForever), 0u);
  EXPECT_TRUE(OsalLockRelease(lock));
  OsalJoinThread(thread);
  OsalCloseThread(thread);
}

TEST(Osal, AWaitHasNoCodeForATimeout) {
  const sys::Handle events[] = {OsalCreateEvent(), OsalCreateEvent()};
  EXPECT_EQ(OsalWaitForEvents(events, 2, false, 0), -1);
  EXPECT_EQ(OsalPollEvent(events[1]), -1);
  EXPECT_EQ(OsalSetEvent(events[1]), 0);
  EXPECT_EQ(OsalWaitForEvents(events, 2, false, 0), 101);
  for (const sys::Handle event : events) OsalCloseEvent(event);
}

TEST(Osal, ReportsTheLastError) {
  EngineLogSetCallback([](const char* text, std::int32_t, std::uint16_t) { g_line = text; });
  OsalSetLastError(sys::kErrorAccessDenied);
  OsalLogSystemError(110, 0, true);
  EngineLogSetCallback(nullptr);
  EXPECT_EQ(g_line, "[COM CHANNEL] ExtraCode:110 LastErrorCode:5 Msg:Access is denied.\r\n");
  EXPECT_EQ(OsalFormatSystemError(0), "");
}

}  // namespace
