#include "System/descriptor.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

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

}  // namespace
