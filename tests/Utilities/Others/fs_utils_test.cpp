#include "Utilities/Others/fs_utils.h"

#include <gtest/gtest.h>

#include "System/file.h"
#include "System/system.h"
#include "System/text.h"
#include "support/scratch_folder.h"

namespace {

class FsUtilsTest : public testing::Test {
 protected:
  std::wstring Wide(const std::string& name) const { return sys::Widen(folder_ / name); }

  const ScratchFolder folder_;
};

TEST_F(FsUtilsTest, WritesAndReadsWholeFiles) {
  ASSERT_EQ(WriteBufferToFile(Wide("new\\földer/file").c_str(), "bytes"), WriteFileResult::kDone);
  EXPECT_TRUE(IsFolderExistW(Wide("new/földer").c_str()));
  EXPECT_TRUE(IsPathExistW(Wide("new/földer/file").c_str()));
  EXPECT_FALSE(IsFolderExistW(Wide("new/földer/file").c_str()));
  std::string content;
  EXPECT_EQ(ReadFileToBuffer((folder_ / "new/földer/file").c_str(), &content),
            ReadFileResult::kDone);
  EXPECT_EQ(content, "bytes");
  EXPECT_EQ(CreateFolderRecursivelyW(Wide("a\\b\\c").c_str()), 0u);
  EXPECT_TRUE(IsFolderExistW(Wide("a/b/c").c_str()));
}

TEST_F(FsUtilsTest, TellsWhatWentWrong) {
  ASSERT_TRUE(sys::ReplaceFile(folder_ / "empty", ""));
  std::string content;
  EXPECT_EQ(ReadFileToBuffer(nullptr, &content), ReadFileResult::kNoArgument);
  EXPECT_EQ(ReadFileToBuffer((folder_ / "missing").c_str(), &content), ReadFileResult::kNotOpened);
  EXPECT_EQ(ReadFileToBuffer((folder_ / "empty").c_str(), &content), ReadFileResult::kEmpty);
  EXPECT_EQ(WriteBufferToFile(Wide("file").c_str(), ""), WriteFileResult::kNoArgument);
  EXPECT_EQ(WriteBufferToFile(Wide("empty/file").c_str(), "x"), WriteFileResult::kNotCreated);
  EXPECT_EQ(WriteBufferToFile(L"/dev/full", "x"), WriteFileResult::kNotWritten);
  EXPECT_NE(CreateFolderRecursivelyW(Wide("empty/folder").c_str()), 0u);
  EXPECT_FALSE(IsPathExistW(Wide("missing").c_str()) || IsPathExistW(nullptr));
}

TEST(SystemVersionTest, IsTheKernels) {
  unsigned major, minor, build;
  ASSERT_TRUE(GetNtVersionNumbers(&major, &minor, &build));
  EXPECT_TRUE(sys::KernelVersion().starts_with(sys::Format("%u.%u", major, minor)));
}

}  // namespace
