#include "ComEngine/ring_buffer.h"

#include <gtest/gtest.h>

#include <atomic>
#include <string>
#include <thread>

#include "System/wait.h"
#include "support/asleep.h"

namespace {

class RingBufferThreads : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(buffer_.Open(10)); }

  bool Write(const std::string& text) {
    return buffer_.Write(reinterpret_cast<const std::uint8_t*>(text.data()), text.size());
  }
  std::string Read(std::size_t maximum, std::uint32_t timeout_ms = 0) {
    std::string text(maximum, '\0');
    text.resize(buffer_.Read(reinterpret_cast<std::uint8_t*>(text.data()), maximum, timeout_ms));
    return text;
  }

  // Runs a call that has to wait, and returns once it does.
  template <class Call>
  std::thread Blocked(Call call) {
    std::atomic<std::uint32_t> id = 0;
    std::thread thread([&id, call] {
      id = sys::CurrentThreadId();
      id.notify_one();
      call();
    });
    id.wait(0);
    AwaitSleep(id);
    return thread;
  }

  RingBuffer buffer_;
};

TEST_F(RingBufferThreads, KeepsTheOrderAcrossItsEnd) {
  EXPECT_TRUE(Write("1234567"));
  EXPECT_EQ(Read(5), "12345");
  EXPECT_TRUE(Write("abcdef"));
  EXPECT_EQ(buffer_.GetUsed(), 8);
  EXPECT_EQ(buffer_.GetFree(), 1);
  EXPECT_EQ(Read(4), "67ab");
  EXPECT_EQ(buffer_.Skip(1), 1);
  EXPECT_EQ(Read(100), "def");
  EXPECT_EQ(Read(100), "");
  EXPECT_TRUE(Write("xyz"));
  EXPECT_EQ(buffer_.Clear(), 3);
  EXPECT_TRUE(buffer_.IsEmpty());
}

TEST_F(RingBufferThreads, RefusesWhatNeverFitsAndWaitsForRoom) {
  EXPECT_TRUE(Write(""));
  EXPECT_FALSE(Write("0123456789"));
  EXPECT_TRUE(Write("012345678"));
  EXPECT_TRUE(buffer_.IsFull());
  std::thread writer = Blocked([&] { EXPECT_TRUE(Write("ab")); });
  EXPECT_EQ(Read(9), "012345678");
  EXPECT_TRUE(buffer_.WaitForData(2, sys::kForever));
  writer.join();
  EXPECT_FALSE(buffer_.WaitForData(3, 1));
  std::thread drained = Blocked([&] { buffer_.WaitUntilDrained(); });
  EXPECT_EQ(Read(9), "ab");
  drained.join();
}

TEST_F(RingBufferThreads, ClosingEndsAllWaits) {
  std::thread reader = Blocked([&] { EXPECT_EQ(Read(1, sys::kForever), ""); });
  buffer_.Close();
  reader.join();
  EXPECT_FALSE(Write("a"));
  EXPECT_FALSE(buffer_.IsFull());
  EXPECT_TRUE(buffer_.IsEmpty());

  ASSERT_TRUE(buffer_.Open(10));
  EXPECT_TRUE(Write("012345678"));
  std::thread writer = Blocked([&] { EXPECT_FALSE(Write("a")); });
  buffer_.Close();
  writer.join();
}

}  // namespace
