#include "System/file.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

#include "System/file_replacement.h"
#include "System/new_file.h"
#include "System/system.h"
#include "System/wait.h"
#include "support/scratch_folder.h"

namespace fs = std::filesystem;

namespace sys {
namespace {

TEST(File, JoinsOnlyNamesThatStayInside) {
  using namespace std::string_literals;
  const struct {
    std::string name;
    std::optional<std::string> joined;
  } kCases[] = {
      {"a.txt", "/in/a.txt"},
      {"sub\\a.txt", "/in/sub/a.txt"},
      {".//a..b/", "/in/a..b"},
      {"...", "/in/..."},
      {"", {}},
      {".", {}},
      {"/", {}},
      {"..", {}},
      {"/etc/passwd", {}},
      {"\\\\host\\share", {}},
      {"C:\\a", {}},
      {"a/../../b", {}},
      {"a\\..\\b", {}},
      {"sub/..", {}},
      {"a\0/../b"s, {}},
  };
  for (const auto& c : kCases) {
    EXPECT_EQ(JoinInside("/in", c.name), c.joined) << c.name;
    EXPECT_EQ(JoinInside("\\in\\", c.name), c.joined) << c.name;
  }
}

TEST(File, ReplacesThroughLinksAndKeepsTheMode) {
  const ScratchFolder folder;
  const std::string real = folder / "real";
  const std::string link = folder / "link";
  fs::create_symlink("real", link);
  EXPECT_TRUE(ReplaceFile(link, "new"));
  fs::permissions(real, fs::perms(0640));
  EXPECT_TRUE(ReplaceFile(link, "newer"));
  EXPECT_TRUE(fs::is_symlink(link));
  EXPECT_EQ(ReadWholeFile(real), "newer");
  EXPECT_EQ(fs::status(real).permissions(), fs::perms(0640));
  EXPECT_EQ(ListFolder(folder.path()).size(), 2u);
}

TEST(File, FollowsNoLinkAndFillsNoPipeOfAnotherUserInASharedFolder) {
  const ScratchFolder folder;
  fs::create_directory(folder / "tmp");
  const std::string link = folder / "tmp/link";
  ASSERT_TRUE(ReplaceFile(folder / "ours", "ours"));
  fs::create_symlink("../ours", link);
  if (lchown(link.c_str(), 12345, 12345) != 0) GTEST_SKIP() << "needs root";
  EXPECT_TRUE(ReplaceFile(link, "new"));
  fs::permissions(folder / "tmp", fs::perms(01777));
  EXPECT_FALSE(ReplaceFile(link, "newer"));
  EXPECT_EQ(LastError(), kErrorAccessDenied);
  EXPECT_EQ(ReadWholeFile(folder / "ours"), "new");
  EXPECT_TRUE(fs::is_symlink(link));

  const std::string pipe = folder / "tmp/pipe";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0666), 0);
  const int reader = open(pipe.c_str(), O_RDONLY | O_NONBLOCK);
  EXPECT_TRUE(ReplaceFile(pipe, "ours"));
  ASSERT_EQ(chown(pipe.c_str(), 12345, 12345), 0);
  EXPECT_FALSE(ReplaceFile(pipe, "secret"));
  EXPECT_EQ(LastError(), kErrorAccessDenied);
  char got[10];
  EXPECT_EQ(read(reader, got, sizeof got), 4);
  close(reader);
}

TEST(File, WhatADeviceSendsIsForTheUserAlone) {
  const ScratchFolder folder;
  const std::string path = MakeNewFile(folder / "dump", ".txt");
  EXPECT_EQ(fs::status(path).permissions(), fs::perms(0600));
  EXPECT_EQ(MakeNewFile(folder / "dump", ".txt"), folder / "dump_1.txt");
  setenv("XDG_STATE_HOME", (folder / "state").c_str(), 1);
  EXPECT_EQ(fs::status(StateFolder()).permissions(), fs::perms(0700));
  unsetenv("XDG_STATE_HOME");
}

TEST(File, AReplacementInPiecesShowsOnlyWhenItIsCommitted) {
  const ScratchFolder folder;
  const std::string path = folder / "backup";
  ASSERT_TRUE(ReplaceFile(path, "old"));
  EXPECT_TRUE(FileReplacement(path).Write("given up"));
  EXPECT_EQ(ListFolder(folder.path()).size(), 1u);

  FileReplacement file(path);
  EXPECT_TRUE(file.Write("in ") && file.Write("pieces"));
  EXPECT_EQ(file.size(), 9u);
  EXPECT_EQ(ReadWholeFile(path), "old");
  EXPECT_TRUE(file.Commit());
  EXPECT_FALSE(file.Write("late"));
  EXPECT_EQ(ReadWholeFile(path), "in pieces");

  FileReplacement full("/dev/full");
  EXPECT_TRUE(full.IsOpen());
  EXPECT_FALSE(full.Write("x"));
  EXPECT_FALSE(full.Commit());
}

TEST(File, AFullDiskLeavesTheOldFile) {
  const ScratchFolder folder;
  const std::string path = folder / "settings";
  ASSERT_TRUE(ReplaceFile(path, "old"));

  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  const rlimit small{4096, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  const bool replaced = ReplaceFile(path, std::string(10'000, 'x'));
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);

  EXPECT_FALSE(replaced);
  EXPECT_EQ(ReadWholeFile(path), "old");
  EXPECT_EQ(ListFolder(folder.path()).size(), 1u);

  EXPECT_FALSE(ReplaceFile("/dev/full", "x"));
  EXPECT_TRUE(fs::is_character_file("/dev/full"));
  EXPECT_FALSE(ReplaceFile(folder.path(), "x"));
  EXPECT_FALSE(ReplaceFile(folder / "missing/file", "x"));
  EXPECT_EQ(LastError(), kErrorNotFound);
}

TEST(File, ReadsUpToALimit) {
  const ScratchFolder folder;
  const std::string path = folder / "data";
  for (const std::size_t size : {0, 1, 4095, 4096, 100'000}) {
    const std::string content(size, 'x');
    ASSERT_TRUE(ReplaceFile(path, content));
    EXPECT_EQ(ReadWholeFile(path), content);
    EXPECT_EQ(ReadWholeFile(path, size), content);
    if (size > 0) {
      EXPECT_EQ(ReadWholeFile(path, size - 1), std::nullopt);
    }
  }
  EXPECT_FALSE(ReadWholeFile("/proc/self/maps")->empty());  // a file that tells no size
  EXPECT_EQ(ReadWholeFile(folder.path()), std::nullopt);
  EXPECT_EQ(ReadWholeFile(folder / "missing"), std::nullopt);
}

TEST(File, ListsMovesAndMakesFolders) {
  const ScratchFolder folder;
  EXPECT_TRUE(MakeFolders(folder / "b\\c/"));
  EXPECT_TRUE(MakeFolders(folder / "b/c"));
  ASSERT_TRUE(ReplaceFile(folder / "a", "12345"));
  EXPECT_FALSE(MakeFolders(folder / "a"));
  EXPECT_FALSE(MakeFolders(folder / "a/d"));
  fs::create_directory_symlink("b", folder / "link");

  std::string listed;
  for (const bool follow : {true, false}) {
    for (const FolderEntry& entry : ListFolder(folder.path(), follow)) {
      listed += entry.name + (entry.is_folder ? "/ " : ":" + std::to_string(entry.size) + " ");
    }
  }
  EXPECT_EQ(listed, "a:5 b/ link/ a:5 b/ link:0 ");

  ASSERT_TRUE(ReplaceFile(folder / "b/c/old", "old"));
  EXPECT_TRUE(MoveFile(folder / "a", folder / "b\\c\\old"));
  EXPECT_FALSE(FileExists(folder / "a"));
  EXPECT_EQ(FileSize(folder / "b/c/old"), 5u);
  EXPECT_FALSE(MoveFile(folder / "a", folder / "d"));
  EXPECT_FALSE(FileExists(folder / "b"));
  EXPECT_TRUE(FolderExists(folder / "b"));

  const std::string longest = folder / std::string(255, 'n');
  EXPECT_TRUE(ReplaceFile(longest, "new"));
  EXPECT_TRUE(CopyFile(longest, longest));
}

TEST(File, MovesAcrossFileSystems) {
  const ScratchFolder folder;
  const std::string far = "/dev/shm/velk-move-" + std::to_string(CurrentProcessId());
  ASSERT_TRUE(ReplaceFile(far, "far"));
  ASSERT_TRUE(ReplaceFile(folder / "file", "old"));
  EXPECT_TRUE(MoveFile(far, folder / "file"));
  EXPECT_FALSE(FileExists(far));
  EXPECT_EQ(ReadWholeFile(folder / "file"), "far");
  EXPECT_EQ(ListFolder(folder.path()).size(), 1u);
}

TEST(File, RemovesNoDevice) {
  const ScratchFolder folder;
  const std::string device = folder / "null";
  if (mknod(device.c_str(), S_IFCHR | 0600, makedev(1, 3)) != 0) GTEST_SKIP() << "needs root";
  EXPECT_FALSE(RemoveFile(device));
  EXPECT_TRUE(FileExists(device));
}

TEST(File, KnowsItsFolders) {
  const ScratchFolder folder;
  EXPECT_EQ(ModuleFile(), ModuleFolder() + "System_tests");
  EXPECT_LT(FileWriteTime(ModuleFile()), std::chrono::system_clock::now());
  EXPECT_EQ(FileWriteTime("/no/such"), std::nullopt);
  setenv("XDG_STATE_HOME", (folder / "state").c_str(), 1);
  EXPECT_EQ(StateFolder(), folder / "state/velk/");
  EXPECT_TRUE(FolderExists(folder / "state/velk"));
  unsetenv("XDG_STATE_HOME");
  setenv("HOME", folder.path().c_str(), 1);
  EXPECT_EQ(StateFolder(), folder / ".local/state/velk/");
}

}  // namespace
}  // namespace sys
