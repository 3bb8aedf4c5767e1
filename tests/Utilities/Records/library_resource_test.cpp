#include "Utilities/Records/library_resource.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "System/file.h"
#include "support/scratch_folder.h"

namespace {

TEST(LibraryResource, IsADatabase) {
  for (const int id : {kModemDatabase, kModemDatabaseXml, kApDatabase, kApDatabaseXml}) {
    const std::string_view bytes = LibraryResource(id);
    EXPECT_FALSE(bytes.empty()) << id;
    EXPECT_EQ(LibraryResource(id).data(), bytes.data()) << id;
  }
  EXPECT_TRUE(LibraryResource(kModemDatabaseXml).starts_with("<?xml"));
  EXPECT_TRUE(LibraryResource(2032).empty());
}

TEST(LibraryResource, GivesWayToFilesInTheDataFolder) {
  const ScratchFolder folder;
  EXPECT_EQ(ReadResourceFile(kModemDatabase, folder.path()), std::nullopt);
  ASSERT_TRUE(sys::ReplaceFile(folder / "modem.xml", "layouts"));
  EXPECT_EQ(ReadResourceFile(kModemDatabaseXml, folder.path()), "layouts");
  EXPECT_EQ(ReadResourceFile(kModemDatabase, folder.path()), "layouts");
  ASSERT_TRUE(sys::ReplaceFile(folder / "modem.db", "container"));
  EXPECT_EQ(ReadResourceFile(kModemDatabaseXml, folder.path()), "container");
  EXPECT_EQ(ReadResourceFile(kModemDatabase, folder.path()), "container");
  EXPECT_EQ(ReadResourceFile(kApDatabase, folder.path()), std::nullopt);
  std::filesystem::create_directory(folder / "ap.xml");  // which not even root can read
  EXPECT_EQ(ReadResourceFile(kApDatabase, folder.path()), "");
}

}  // namespace
