#include "System/shmslot.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <filesystem>
#include <fstream>
#include <thread>

#include "System/system.h"
#include "System/wait.h"
#include "support/asleep.h"

namespace {

constexpr std::uint32_t kSize = 4 + 100;

class SharedSlotThreads : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(reader_.Open(name_, kSize, true));
    ASSERT_TRUE(writer_.Open(name_, kSize));
  }

  std::string Read(std::uint32_t size = 100) {
    std::string buffer(size, '\0');
    buffer.resize(reader_.Read(buffer.data(), size));
    return buffer;
  }

  const std::string name_ = "velk-test-" + std::to_string(getpid());
  sys::SharedSlot reader_;
  sys::SharedSlot writer_;
};

TEST_F(SharedSlotThreads, HandsOverOneMessageAfterTheOther) {
  std::thread writer([this] {
    EXPECT_EQ(writer_.Write("first", 5, sys::kForever), 5);
    EXPECT_EQ(writer_.Write(std::string(100, 'x').data(), 100, sys::kForever), 100);
    EXPECT_EQ(writer_.Write("last", 4, sys::kForever), 4);
  });
  EXPECT_EQ(Read(), "first");
  EXPECT_EQ(Read(3), "xxx");
  EXPECT_EQ(Read(), "last");
  writer.join();

  EXPECT_EQ(writer_.Write("", 0, 0), 0);
  EXPECT_EQ(writer_.Write(std::string(101, 'x').data(), 101, 0), 0);
}

TEST(SharedSlot, RefusesMemoryThatAnotherUserMade) {
  const std::string name = "velk-foreign-" + std::to_string(getpid());
  const std::string path = "/dev/shm/" + name + "_Map";
  std::ofstream(path) << "";
  const bool is_foreign = chown(path.c_str(), 12345, 12345) == 0;  // needs root
  EXPECT_EQ(sys::SharedSlot().Open(name, kSize), !is_foreign);
  unlink(path.c_str());
}

TEST_F(SharedSlotThreads, WithdrawsWhatNobodyTookInTime) {
  EXPECT_EQ(writer_.Write("old", 3, 1), 0);
  std::string got;
  std::thread reader([&] { got = Read(); });
  EXPECT_EQ(writer_.Write("new", 3, sys::kForever), 3);
  reader.join();
  EXPECT_EQ(got, "new");
}

TEST_F(SharedSlotThreads, CancelEndsTheCallsOfItsSideAlone) {
  std::atomic<std::uint32_t> id = 0;
  std::thread reader([&] {
    id = sys::CurrentThreadId();
    id.notify_one();
    EXPECT_EQ(Read(), "");
    EXPECT_EQ(Read(), "");
  });
  id.wait(0);
  AwaitSleep(id);
  reader_.Cancel();
  reader.join();
  EXPECT_EQ(writer_.Write("lost", 4, 1), 0);
  writer_.Cancel();
  EXPECT_EQ(writer_.Write("lost", 4, sys::kForever), -1);
}

TEST_F(SharedSlotThreads, MayAskForAReaderThatIsReady) {
  EXPECT_EQ(writer_.Write("x", 1, sys::kForever, true), -1);
  reader_.SetReady(true);
  EXPECT_EQ(writer_.Write("x", 1, 1, true), 0);
  reader_.SetReady(false);
  EXPECT_EQ(writer_.Write("x", 1, sys::kForever, true), -1);
}

TEST(SharedSlot, HasOneOwnerAndGoesWithTheLastUser) {
  const std::string name = "velk-test-owner-" + std::to_string(getpid());
  const auto exists = [&] { return std::filesystem::exists("/dev/shm/" + name + "_Map"); };
  sys::SharedSlot first, second;
  ASSERT_TRUE(first.Open(name, kSize, true));
  EXPECT_FALSE(second.Open(name, kSize, true));
  EXPECT_EQ(sys::LastError(), sys::kErrorBusy);
  EXPECT_FALSE(second.Open(name, kSize + 64));
  EXPECT_TRUE(second.Open(name, kSize));
  first.Close();
  EXPECT_TRUE(exists());
  EXPECT_TRUE(first.Open(name, kSize, true));
  first.Close();
  second.Close();
  EXPECT_FALSE(exists());
  EXPECT_FALSE(first.Open("no/such", kSize));
}

// The reader is another process, which is killed while it waits for its second message.
TEST(SharedSlot, SurvivesAPeerThatDies) {
  const std::string name = "velk-test-peer-" + std::to_string(getpid());
  sys::SharedSlot writer;
  ASSERT_TRUE(writer.Open(name, kSize));
  for (int i = 0; i < 3; ++i) {
    const pid_t peer = fork();
    if (peer == 0) {
      sys::SharedSlot reader;
      char byte;
      if (reader.Open(name, kSize, true)) {
        while (reader.Read(&byte, 1) != 0) {
        }
      }
      _exit(1);
    }
    EXPECT_EQ(writer.Write("x", 1, 10'000), 1);
    kill(peer, SIGKILL);
    int status = 0;
    waitpid(peer, &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status));
  }
  EXPECT_EQ(writer.Write("x", 1, 1), 0);
}

}  // namespace
