#include "VelkHandle/folder_copy.h"

#include <gtest/gtest.h>
#include <sys/fsuid.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "System/file.h"
#include "support/scratch_folder.h"

namespace {

// A folder of this machine, under names with backslashes, stands for the target.
class FolderOnDisk : public TargetFiles {
 public:
  std::string LocalPath(const std::string& path) const { return folder_.path() + path; }

  VELK_RESULT List(const std::string&, const int*, std::vector<CopiedFile>* files) override {
    *files = listed;
    return VELK_SUCCESS;
  }
  VELK_RESULT Read(const std::string& path, const std::string& local_path, const Progress& progress,
                   const int*) override {
    return Copy(LocalPath(path), local_path, progress);
  }
  VELK_RESULT Write(const std::string& path, const std::string& local_path,
                    const Progress& progress, const int*) override {
    written.push_back(path);
    const std::string to = sys::NativePath(LocalPath(path));
    sys::MakeFolders(to.substr(0, to.rfind('/')));
    return Copy(local_path, to, progress);
  }

  std::vector<CopiedFile> listed;
  std::vector<std::string> written;
  int* stop_after_file = nullptr;

 private:
  VELK_RESULT Copy(const std::string& from, const std::string& to, const Progress& progress) {
    const std::uint64_t size = sys::FileSize(from).value_or(0);
    progress(size / 2, 7);
    if (!sys::CopyFile(from, to)) return VELK_FILE_ERROR;
    progress(size, 7);
    if (stop_after_file != nullptr) *stop_after_file = BOOT_STOP;
    return VELK_SUCCESS;
  }

  const ScratchFolder folder_;
};

class FolderCopyTest : public testing::Test {
 protected:
  FolderCopy Copier(COPY_SRC source) { return {{}, &target_, source, Report, this, &stop_}; }

  static int Report(unsigned char percent, int, int total, short token, void* argument) {
    auto& test = *static_cast<FolderCopyTest*>(argument);
    test.percents_.push_back(percent);
    EXPECT_EQ(total, 40000);
    EXPECT_EQ(token, 7);
    return -1;
  }

  void MakeFile(const std::string& path, std::size_t size) {
    sys::MakeFolders(path.substr(0, path.rfind('/')));
    ASSERT_TRUE(sys::ReplaceFile(path, std::string(size, 'x')));
  }

  FolderOnDisk target_;
  const ScratchFolder folder_;
  std::vector<int> percents_;
  int stop_ = 0;
};

TEST_F(FolderCopyTest, CopiesBothWays) {
  MakeFile(folder_ / "in/a/one", 10000);
  MakeFile(folder_ / "in/two", 30000);
  sys::MakeFolders(folder_ / "in/empty");
  std::vector<CopiedFile> files;
  const FolderCopy upload = Copier(COPY_SRC::kPc);
  ASSERT_EQ(upload.TraverseFolder(folder_ / "in", &files), VELK_SUCCESS);
  ASSERT_EQ(files.size(), 2u);
  EXPECT_EQ(upload.FillInDestFilePathAndCopy(folder_ / "in", files, "D:\\out"), VELK_SUCCESS);
  EXPECT_EQ(target_.written, (std::vector<std::string>{"D:\\out\\a\\one", "D:\\out\\two"}));
  EXPECT_EQ(percents_, (std::vector<int>{12, 25, 62, 100}));

  target_.listed = {{"D:\\out\\a\\one", 10000}, {"D:\\out\\two", 30000}};
  const FolderCopy download = Copier(COPY_SRC::kTarget);
  ASSERT_EQ(download.TraverseFolder("D:\\out", &files), VELK_SUCCESS);
  EXPECT_EQ(download.FillInDestFilePathAndCopy("D:\\out\\", files, folder_ / "back"), VELK_SUCCESS);
  EXPECT_EQ(sys::FileSize(folder_ / "back/a/one"), 10000u);
  EXPECT_EQ(sys::FileSize(folder_ / "back/two"), 30000u);
}

TEST_F(FolderCopyTest, NeverLeavesTheDestination) {
  const FolderCopy copy = Copier(COPY_SRC::kTarget);
  for (const char* path : {"D:\\out\\..\\..\\x", "D:\\out\\a/../../x", "D:\\outside\\x",
                           "d:\\out\\x", "D:\\out\\", "/x"}) {
    EXPECT_EQ(copy.FillInDestFilePathAndCopy("D:\\out", {{path, 1}}, folder_ / "back"),
              VELK_FAT_INVALID_SOURCE_FOLDER)
        << path;
  }
  EXPECT_FALSE(sys::FolderExists(folder_ / "back"));
  EXPECT_EQ(copy.FillInDestFilePathAndCopy("D:\\out", {}, ""), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(copy.FillInDestFilePathAndCopy("", {}, "x"), VELK_INVALID_ARGUMENTS);
}

TEST_F(FolderCopyTest, SendsNothingFromOutsideTheSource) {
  MakeFile(folder_ / "in/file", 40000);
  MakeFile(folder_ / "secret", 1);
  std::filesystem::create_symlink("../secret", folder_ / "in/link");
  std::filesystem::create_directory_symlink("..", folder_ / "in/up");
  std::vector<CopiedFile> files;
  const FolderCopy upload = Copier(COPY_SRC::kPc);
  ASSERT_EQ(upload.TraverseFolder(folder_ / "in/", &files), VELK_SUCCESS);
  EXPECT_EQ(upload.FillInDestFilePathAndCopy(folder_ / "in/", files, "D:\\"), VELK_SUCCESS);
  EXPECT_EQ(target_.written, std::vector<std::string>{"D:\\file"});

  std::ofstream(folder_.path() + "/in/..\\secret") << "a name that is a path";
  EXPECT_EQ(upload.TraverseFolder(folder_ / "in", &files), VELK_FAT_INVALID_SOURCE_FOLDER);
  EXPECT_EQ(upload.FillInDestFilePathAndCopy(folder_ / "in", {{folder_ / "in/../secret", 1}}, "D:"),
            VELK_FAT_INVALID_SOURCE_FOLDER);
}

// As after "chmod -R 644": it can be listed, but nobody learns what is in it.
TEST_F(FolderCopyTest, RefusesAFolderThatCantBeSearched) {
  using std::filesystem::perms;
  MakeFile(folder_ / "in/sub/file", 1);
  std::filesystem::permissions(folder_.path(), perms(0755));
  std::filesystem::permissions(folder_ / "in/sub", perms(0644));
  const int user = setfsuid(65534);  // root may search any folder
  std::vector<CopiedFile> files;
  EXPECT_EQ(Copier(COPY_SRC::kPc).TraverseFolder(folder_ / "in", &files), VELK_FAILED);
  setfsuid(user);
  std::filesystem::permissions(folder_ / "in/sub", perms(0755));
}

TEST_F(FolderCopyTest, EndsWithTheFirstFailure) {
  MakeFile(folder_ / "in/one", 20000);
  MakeFile(folder_ / "in/two", 20000);
  std::vector<CopiedFile> files;
  const FolderCopy upload = Copier(COPY_SRC::kPc);
  EXPECT_EQ(upload.TraverseFolder(folder_ / "missing", &files), VELK_FAILED);
  ASSERT_EQ(upload.TraverseFolder(folder_ / "in", &files), VELK_SUCCESS);
  target_.stop_after_file = &stop_;
  EXPECT_EQ(upload.FillInDestFilePathAndCopy(folder_ / "in", files, "D:"), VELK_STOPPED_BY_USER);
  EXPECT_EQ(target_.written.size(), 1u);
  EXPECT_EQ(upload.TraverseFolder(folder_ / "in", &files), VELK_STOPPED_BY_USER);
  sys::MakeFolders(folder_ / "empty");
  EXPECT_EQ(upload.TraverseFolder(folder_ / "empty", &files), VELK_STOPPED_BY_USER);

  stop_ = 0;
  const FolderCopy download = Copier(COPY_SRC::kTarget);
  EXPECT_EQ(download.FillInDestFilePathAndCopy("D:", {{"D:\\x\\y", 40000}}, folder_ / "in/one"),
            VELK_FAT_CREATE_FOLDER_FAILED);
}

}  // namespace
