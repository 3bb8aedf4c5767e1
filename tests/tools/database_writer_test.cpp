// Every message database that the build makes, in XML and as the container that is written from it:
// both must tell the same of each member.
#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>
#include <string>

#include "MessageDatabase/Edb.h"
#include "Utilities/DataLibraryWrapper/VelkDbParser.h"
#include "tests/support/scratch_folder.h"

namespace {

class DatabaseWriter : public testing::TestWithParam<const char*> {
 protected:
  // Follows a struct down to its last members, through the last element of each array.
  void Compare(const std::string& root, const DlDef& container, const std::string& prefix) {
    for (const DlDef& member : container.members) {
      const std::string name = prefix + member.name;
      CompareMember(root, name);
      std::string element = name;
      for (const std::int32_t extent : member.dimensions) {
        element += '[' + std::to_string(extent - 1) + ']';
      }
      if (member.dimensions.empty() == false && member.size > 0) CompareMember(root, element);
      const bool is_pointer = (member.type & type_word::kPointerLevels) != 0;
      const DlKind kind = member.type & type_word::kUnion ? DlKind::kUnion : DlKind::kStruct;
      const DlDef* inner = xml_->GetResolvedDef(member.type_name, kind);
      if (inner != nullptr && !is_pointer && member.size > 0) Compare(root, *inner, element + '.');
    }
  }

  void CompareMember(const std::string& root, const std::string& path) {
    int offset = -1;
    const DlMember* expected = xml_->GetMemberDefByPath(root, path, &offset);
    ASSERT_NE(expected, nullptr) << root << ' ' << path;
    EXPECT_EQ(EdbGetMemberOffset(container_.get(), root.c_str(), path.c_str(), 0, kind_), offset)
        << root << ' ' << path;
    edb::Declaration found;
    EdbGetMemberDeclaration(container_.get(), root.c_str(), path.c_str(), 0, kind_, &found);
    EXPECT_EQ(found.size, expected->size) << root << ' ' << path;
    EXPECT_EQ(found.description, expected->def->description) << root << ' ' << path;
    EXPECT_TRUE(std::equal(found.dimensions.begin(), found.dimensions.end(),
                           expected->dimensions.begin(), expected->dimensions.end()))
        << root << ' ' << path;
    const edb::Declaration* type = container_->image.Environment(0).ResolveType(found);
    constexpr std::uint32_t kBits = type_word::kKinds | type_word::kUnsigned;
    EXPECT_EQ(type->word & kBits, expected->type & kBits) << root << ' ' << path;
  }

  CVelkDbParser::Pointer xml_;
  std::unique_ptr<edb::DatabaseHandle> container_;
  int kind_ = 0;
};

TEST_P(DatabaseWriter, KeepsAllDefinitions) {
  const ScratchFolder folder;
  const std::string written = folder / "messages.db";
  ASSERT_EQ(std::system((DATABASE_WRITER " " + std::string(GetParam()) + " " + written).c_str()),
            0);
  xml_ = CVelkDbParser::LoadFromFile(DlBackend::kOpenDB, GetParam());
  container_.reset(edb::EdbOpenDatabaseFile(written.c_str()));
  ASSERT_NE(xml_, nullptr);
  ASSERT_NE(container_, nullptr);

  for (const DlDef& def : xml_->GetAllDefs()) {
    if (def.kind == DlKind::kEnum) {
      const edb::EnumDef* found = EdbFindKindEnum(container_.get(), 0, 4, def.name.c_str());
      ASSERT_NE(found, nullptr) << def.name;
      EXPECT_EQ(found->size, def.size) << def.name;
      for (const DlDef& item : def.members) {
        EXPECT_EQ(found->ValueOf(item.name)->value, item.value) << item.name;
      }
    } else if (def.kind == DlKind::kTypedef) {
      const edb::Declaration* found = EdbFindTypeDef(container_.get(), 0, def.name.c_str());
      ASSERT_NE(found, nullptr) << def.name;
      EXPECT_EQ(found->size, def.size) << def.name;
    } else {
      kind_ = def.kind == DlKind::kUnion ? edb::kUnionKind : edb::kStructKind;
      const edb::StructDef* found = EdbFindStructDef(container_.get(), 0, def.name.c_str(), kind_);
      ASSERT_NE(found, nullptr) << def.name;
      EXPECT_EQ(found->size, def.size) << def.name;
      EXPECT_EQ(found->members.size(), def.members.size()) << def.name;
      Compare(def.name, def, "");
    }
  }
  EXPECT_TRUE(*EdbGetLidTable(container_.get()) == xml_->GetNvramLidTable());
  constexpr const char* kVersion = "TARGET_SW_VERSION_FOR_TRAWLIX";
  if (const std::string* version = xml_->GetPlatformInformation(kVersion)) {
    EXPECT_EQ(EdbFindTypeDef(container_.get(), 0, kVersion)->name, *version);
  }
}

INSTANTIATE_TEST_SUITE_P(Databases, DatabaseWriter, testing::Values(MESSAGE_DATABASES));

}  // namespace
