#include "CommonUtility/multi_thread_log.h"

#include <gtest/gtest.h>

#include "System/file.h"
#include "System/wait.h"
#include "support/scratch_folder.h"

namespace {

TEST(MultiThreadLog, FindsAFileByItsKeyAndByTheConfirmThread) {
  const ScratchFolder folder;
  const int this_thread = static_cast<int>(sys::CurrentThreadId());
  constexpr int kKey = -7, kHandle = 3;
  MultiThreadLog log;
  log.SetThreadId(kHandle, kKey);
  EXPECT_EQ(log.InsertConfirmThreadId(kHandle), 0);  // no file yet

  sys::ReplaceFile(folder / "a", "old");
  ASSERT_EQ(log.Open(folder / "a", kKey), 0);
  EXPECT_EQ(log.InsertConfirmThreadId(kHandle + 1), 0);
  EXPECT_EQ(log.FileFor(this_thread), nullptr);
  EXPECT_EQ(log.InsertConfirmThreadId(kHandle), 1);
  ASSERT_NE(log.FileFor(this_thread), nullptr);
  EXPECT_EQ(log.FileFor(this_thread), log.FileFor(kKey));
  log.FileFor(this_thread)->Write("new", true);
  EXPECT_EQ(sys::ReadWholeFile(folder / "a"), "new");

  const auto in_use = log.FileFor(kKey);
  EXPECT_EQ(log.Open(folder / "missing/b", kKey), 98);
  EXPECT_EQ(log.FileFor(kKey), in_use);
  ASSERT_EQ(log.Open(folder / "b", kKey), 0);
  EXPECT_NE(log.FileFor(kKey), in_use);
  EXPECT_EQ(log.FileFor(this_thread), log.FileFor(kKey));

  EXPECT_EQ(log.Close(kKey), 0);
  EXPECT_EQ(log.FileFor(kKey), nullptr);
  EXPECT_EQ(log.FileFor(this_thread), nullptr);
  EXPECT_TRUE(in_use->Write("still safe", true));
  EXPECT_EQ(log.Close(kKey), 0);
}

}  // namespace
