#include "System/descriptor.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <functional>
#include <string>

#include "System/file.h"
#include "System/file_replacement.h"
#include "System/serial.h"
#include "System/shmslot.h"
#include "support/pty_peer.h"
#include "support/scratch_folder.h"

namespace {

constexpr std::uint32_t kSlotSize = 64;

// What a child returns that runs it.
int InChild(const std::function<int()>& body) {
  const pid_t child = fork();
  if (child == 0) _exit(body());
  int status = -1;
  waitpid(child, &status, 0);
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

class DescriptorTest : public testing::Test {
 protected:
  ~DescriptorTest() override { sys::SharedSlot().Open(slot_name_, kSlotSize); }  // its last user

  PtyPeer peer_;
  const ScratchFolder folder_;
  const std::string slot_name_ = "velk-descriptor-test-" + std::to_string(getpid());
};

// Services are started so. What they print must reach no phone.
TEST_F(DescriptorTest, LeavesClosedStandardStreamsToTheHost) {
  const std::string file = folder_ / "file";
  const std::function<bool()> kOpen[] = {
      [&] { return sys::OpenSerial(peer_.Device()) != sys::kNoHandle; },
      [&] { return sys::OpenFile(file, "w") != nullptr; },
      [&] { return (new sys::FileReplacement(file))->IsOpen(); },
      [&] { return (new sys::SharedSlot)->Open(slot_name_, kSlotSize); },
  };
  for (const auto& open : kOpen) {
    const auto run = [&] {
      for (int stream = 0; stream < 3; ++stream) close(stream);
      if (!open()) return 10;
      int taken = 0;
      for (int stream = 0; stream < 3; ++stream) {
        taken +=
            std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(stream)) != "/dev/null";
      }
      return taken;
    };
    EXPECT_EQ(InChild(run), 0) << &open - kOpen;
  }
}

// As when a tool is killed whose workers go on.
TEST_F(DescriptorTest, KeepsNothingBusyInAForkedChild) {
  int worker[2];
  ASSERT_EQ(pipe(worker), 0);
  const auto tool = [&] {
    if (sys::OpenSerial(peer_.Device()) == sys::kNoHandle) return 1;
    if (!(new sys::SharedSlot)->Open(slot_name_, kSlotSize, true)) return 2;
    if (fork() != 0) return 0;
    alarm(20);
    const pid_t self = getpid();
    if (write(worker[1], &self, sizeof self) == sizeof self) pause();
    return 3;
  };
  ASSERT_EQ(InChild(tool), 0);
  pid_t child = 0;
  ASSERT_EQ(read(worker[0], &child, sizeof child), static_cast<ssize_t>(sizeof child));
  peer_.LetOthersIn();
  const sys::Handle port = sys::OpenSerial(peer_.Device());
  EXPECT_NE(port, sys::kNoHandle);
  sys::CloseHandle(port);
  EXPECT_TRUE(sys::SharedSlot().Open(slot_name_, kSlotSize, true));
  kill(child, SIGKILL);
  for (const int end : worker) close(end);
}

// A service closes whatever it finds open.
TEST_F(DescriptorTest, LeavesAForkedChildWhatTheHostHasOpenedInPlaceOfAPort) {
  const auto host = [&] {
    const int number = dup(STDERR_FILENO);
    close(number);
    if (sys::OpenSerial(peer_.Device()) == sys::kNoHandle) return 1;
    if (dup2(open("/", O_RDONLY), number) != number) return 2;
    const std::string link = "/proc/self/fd/" + std::to_string(number);
    return InChild([&] { return std::filesystem::read_symlink(link) == "/" ? 0 : 3; });
  };
  EXPECT_EQ(InChild(host), 0);
}

TEST_F(DescriptorTest, LetsAForkedChildGoOnWithAPort) {
  const sys::Handle port = sys::OpenSerial(peer_.Device(), sys::ForkedChildren::kGoOn);
  std::uint32_t count = 0;
  EXPECT_EQ(InChild([&] { return sys::WriteSerial(port, "child", 5, &count) ? 0 : 1; }), 0);
  EXPECT_EQ(peer_.Receive(5), "child");
  sys::CloseHandle(port);
}

}  // namespace
