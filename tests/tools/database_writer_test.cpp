// Every message database that the build makes, in XML and as the container that is written from it:
// both must hold the same.
#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "tests/support/scratch_folder.h"

namespace {

class DatabaseWriter : public testing::TestWithParam<const char*> {};

TEST_P(DatabaseWriter, KeepsAllDefinitions) {
  const ScratchFolder folder;
  const std::string written = folder / "messages.db";
  const std::string command =
      "'" DATABASE_WRITER "' '" + std::string(GetParam()) + "' '" + written + "'";
  ASSERT_EQ(std::system(command.c_str()), 0);
  const auto xml = CVelkDbParser::LoadFromFile(GetParam());
  const auto container = CVelkDbParser::LoadFromFile(written);
  ASSERT_NE(xml, nullptr);
  ASSERT_NE(container, nullptr);
  EXPECT_GT(xml->types().structs.size(), 5u);

  // XML knows no alignments and no settings.
  edb::DatabaseImage image = container->database().image;
  edb::TypeEnvironment& types = image.Environment(0);
  types.settings = {};
  for (auto* table : {&types.structs, &types.unions}) {
    for (auto& [name, definition] : *table) {
      EXPECT_EQ(definition.alignment > 0, !definition.members.empty()) << name;
      definition.alignment = 0;
      for (edb::Declaration& member : definition.members) member.alignment = 0;
    }
  }
  EXPECT_TRUE(image == xml->database().image);
}

INSTANTIATE_TEST_SUITE_P(Databases, DatabaseWriter, testing::Values(MESSAGE_DATABASES));

}  // namespace
