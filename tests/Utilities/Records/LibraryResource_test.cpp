#include "Utilities/Records/LibraryResource.h"

#include <gtest/gtest.h>

#include "System/file.h"
#include "support/scratch_folder.h"

namespace {

TEST(LibraryResource, GivesWayToFilesInTheDataFolder) {
  const ScratchFolder folder;
  const std::string embedded = LibraryResource(kModemDatabaseXml);
  EXPECT_EQ(embedded.substr(0, 5), "<?xml");
  EXPECT_EQ(LibraryResource(kModemDatabaseXml, folder.path()), embedded);
  const std::string ap = LibraryResource(kApDatabase, folder.path());
  EXPECT_FALSE(ap.empty());

  ASSERT_TRUE(sys::ReplaceFile(folder / "modem.xml", "user's layouts"));
  EXPECT_EQ(LibraryResource(kModemDatabaseXml, folder.path()), "user's layouts");
  EXPECT_EQ(LibraryResource(kModemDatabase, folder.path()), "user's layouts");
  ASSERT_TRUE(sys::ReplaceFile(folder / "modem.db", "user's container"));
  EXPECT_EQ(LibraryResource(kModemDatabaseXml, folder.path()), "user's layouts");
  EXPECT_EQ(LibraryResource(kModemDatabase, folder.path()), "user's container");
  EXPECT_EQ(LibraryResource(kApDatabase, folder.path()), ap);
  EXPECT_EQ(LibraryResource(2032), "");
}

}  // namespace
