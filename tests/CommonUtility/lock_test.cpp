#include "CommonUtility/lock.h"

#include <gtest/gtest.h>

#include "CommonUtility/Portable/wait.h"

namespace {

bool OthersGet(CLockableObject* lock) {
  bool got = false;
  const sys::Handle thread =
      PortableStartThread([&] { got = CLockableTrySentry(lock).locked(); }, 1);
  EXPECT_EQ(PortableWaitForObject(thread, 10'000), kWaitSignalled);
  PortableCloseHandle(thread);
  return got;
}

TEST(LockThreads, SentriesHoldARecursiveLock) {
  PortableCriticalSection lock;
  {
    const CLockableSentry outer(&lock);
    {
      const CLockableTrySentry inner(&lock);
      EXPECT_TRUE(inner.locked());
    }
    EXPECT_FALSE(OthersGet(&lock));
  }
  EXPECT_TRUE(OthersGet(&lock));
  const CLockableSentry nothing;
}

TEST(PortableWait, TellsResultsByNumber) {
  PortableEvent first(true, false);
  PortableEvent second(false, true);
  const sys::Handle both[] = {first.handle(), second.handle()};
  EXPECT_EQ(PortableWaitForObjects(both, 2, true, 0), 111);
  EXPECT_EQ(PortableWaitForObjects(both, 2, false, 0), 101);
  EXPECT_EQ(PortableWaitForObject(both[1], 0), 111);
  EXPECT_TRUE(first.Set());
  EXPECT_EQ(PortableWaitForObject(both[0], 0), 100);
  EXPECT_EQ(PortableResetEvent(both[0]), 0);

  EXPECT_TRUE(first.Close());
  EXPECT_FALSE(first.Close());
  EXPECT_FALSE(first.Set());
  EXPECT_EQ(PortableSetEvent(both[0]), -1);
  EXPECT_EQ(PortableWaitForObjects(both, 2, false, 0), -1);
}

}  // namespace
