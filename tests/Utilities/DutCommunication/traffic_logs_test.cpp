#include "Utilities/DutCommunication/traffic_logs.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "support/scratch_folder.h"

namespace {

TEST(PortMonitor, GoesOnForTheUserAloneAfterAFullDisk) {
  const ScratchFolder folder;
  const auto monitor = PortMonitor::Create({}, folder.path());
  ASSERT_NE(monitor, nullptr);
  const std::string path = folder / sys::ListFolder(folder.path()).at(0).name;

  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  const rlimit full{0, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  monitor->OnSent("lost");
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);

  std::filesystem::remove(path);
  monitor->OnSent("kept");
  EXPECT_GT(sys::FileSize(path).value_or(0), 0u);
  EXPECT_EQ(std::filesystem::status(path).permissions(), std::filesystem::perms(0600));
}

}  // namespace
