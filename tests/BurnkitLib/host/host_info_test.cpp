#include "BurnkitLib/host/host_info.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/fsuid.h>

#include <vector>

#include "BurnkitLib/host/unexported.h"
#include "System/file.h"
#include "burnkit/debug.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

TEST(HostInfoTest, TellsOfTheLibrary) {
  const char *version = nullptr, *load_path = nullptr;
  ASSERT_EQ(Brom_GetDLLInfo(&version, nullptr, nullptr, &load_path), S_DONE);
  EXPECT_THAT(version, testing::MatchesRegex("VARA_ZOR_v[0-9]+\\.[0-9]+\\.[0-9][0-9]+"));
  EXPECT_TRUE(sys::FileExists(load_path));
  EXPECT_EQ(ResolveLibraryPath("brom.ini"), GetFileFolder(load_path) + "/brom.ini");
  EXPECT_EQ(ResolveLibraryPath("\\etc\\brom.ini"), "/etc/brom.ini");
}

TEST(HostInfoTest, FindsFilesByPartsOfTheirNames) {
  const ScratchFolder folder;
  for (const char* const name : {"boot.img", "boot2.IMG", "system.img"}) folder.Write(name, "x");
  sys::MakeFolders(folder / "boots");
  std::vector<std::string> names;
  const auto note = [&](const std::string& name) { names.push_back(name); };
  const int stop = BOOT_STOP;
  EXPECT_TRUE(GetFileList(folder / "boot", note, &stop));
  EXPECT_FALSE(GetFileList(folder / "vendor", note, nullptr));
  EXPECT_TRUE(GetFileList(folder / "boots/", note, nullptr));
  EXPECT_TRUE(GetFileList(folder / "boot", note, nullptr));
  EXPECT_THAT(names, testing::ElementsAre("boot.img", "boot2.IMG"));

  std::filesystem::permissions(folder.path(), std::filesystem::perms(0311));
  const int user = setfsuid(65534);  // root may list any folder
  EXPECT_FALSE(GetFileList(folder.path(), note, nullptr));
  setfsuid(user);
  std::filesystem::permissions(folder.path(), std::filesystem::perms(0755));

  EXPECT_EQ(FindFileName(folder / "B*t?.img"), "boot2.IMG");
  EXPECT_EQ(FindFileName(folder / "*.bin"), std::nullopt);
  EXPECT_EQ(GetFileFolder(folder / "boots\\"), folder / "boots");
}

}  // namespace
}  // namespace burnkit
