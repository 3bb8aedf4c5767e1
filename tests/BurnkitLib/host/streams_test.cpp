// Reading files and buffers, whole or in packages.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <numeric>
#include <stdexcept>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/stream_io_mgr.h"
#include "support/scratch_folder.h"
#include "support/signal_mask.h"

namespace burnkit {
namespace {

using testing::ElementsAre;

class StreamsTest : public testing::Test {
 protected:
  std::string File(const std::string& bytes) { return folder.Write("image", bytes); }

  // The packages up to the end, or to the failure (a negative number).
  static std::vector<std::string> Packages(CStreamIoMgr& stream, int64_t* end) {
    std::vector<std::string> packages;
    const uint8_t* data = nullptr;
    int64_t length = 0;
    while ((length = stream.GetNextPackage(&data)) > 0) {
      packages.emplace_back(data, data + length);
    }
    *end = length;
    return packages;
  }

  ScratchFolder folder;
};

TEST_F(StreamsTest, PackagesCoverExactlyTheStretch) {
  struct {
    uint64_t offset, length;
    std::vector<std::string> packages;
  } const kCases[] = {
      {0, 0, {"0123", "4567", "89"}}, {6, 0, {"6789"}}, {10, 0, {}}, {1, 5, {"1234", "5"}}};
  const std::string path = File("0123456789");
  for (const auto& [offset, length, packages] : kCases) {
    CStreamIoMgr stream(CreateFileMgr(path, {}), 4);
    const uint8_t* data = nullptr;
    EXPECT_EQ(stream.GetNextPackage(&data), -2);
    ASSERT_TRUE(stream.Start(offset, length));
    int64_t end = 0;
    EXPECT_EQ(Packages(stream, &end), packages) << offset;
    EXPECT_EQ(end, 0);
  }
  EXPECT_FALSE(CStreamIoMgr(CreateFileMgr(path, {}), 4).Start(6, 5));
  EXPECT_FALSE(CStreamIoMgr(CreateFileMgr(path, {}), 0).Start(0));
  EXPECT_FALSE(CStreamIoMgr(CreateFileMgr(path, {}), (4 << 20) + 1).Start(0));
  EXPECT_FALSE(CStreamIoMgr(CreateFileMgr(folder / "missing", {}), 4).Start(0));
}

using ReadAheadThreads = StreamsTest;

// Packages of 3 MiB, so that the reader has to go on while they are taken.
TEST_F(ReadAheadThreads, DeliverTheWholeFile) {
  std::string image(10'000'000, '\0');
  std::iota(image.begin(), image.end(), '\0');
  CStreamIoMgr stream(CreateFileMgr(File(image), {}), 3 << 20);
  ASSERT_TRUE(stream.Start(0));
  int64_t end = 0;
  std::string whole;
  for (const std::string& package : Packages(stream, &end)) whole += package;
  EXPECT_EQ(end, 0);
  EXPECT_TRUE(whole == image);

  CStreamIoMgr abandoned(CreateFileMgr(folder / "image", {}), 1024);
  ASSERT_TRUE(abandoned.Start(0));
}

TEST_F(StreamsTest, AFileThatShrinksEndsInAFailure) {
  const std::string path = File(std::string(9 << 20, 'x'));
  CStreamIoMgr stream(CreateFileMgr(path, {}), 4 << 20);
  ASSERT_TRUE(stream.Start(0));
  std::filesystem::resize_file(path, 100);
  int64_t end = 0;
  Packages(stream, &end);
  EXPECT_EQ(end, -1);
}

TEST_F(StreamsTest, RemoteFilesAreServedByTheCaller) {
  FileCallbacks callbacks;
  EXPECT_FALSE(CStreamIoMgr(CreateFileMgr("ftp://image", callbacks), 4).Start(0));

  callbacks.get_file_len = [](const char*, uint64_t* length, void*) {
    *length = 6;
    return 0;
  };
  callbacks.read_file_by_package = [](const char* path, uint64_t offset, uint8_t* buffer,
                                      uint32_t length, void*) {
    std::copy_n(path + offset, length, buffer);
    return IsBlocked(SIGTERM) ? 1 : 0;  // a program that it starts must end when it is told to
  };
  CStreamIoMgr stream(CreateFileMgr("ftp://image", callbacks), 4);
  ASSERT_TRUE(stream.Start(0));
  int64_t end = 0;
  EXPECT_THAT(Packages(stream, &end), ElementsAre("ftp:", "//"));
}

TEST_F(ReadAheadThreads, EndInAFailureWhenACallbackThrows) {
  FileCallbacks callbacks;
  callbacks.get_file_len = [](const char*, uint64_t* length, void*) { return *length = 6, 0; };
  callbacks.read_file_by_package = [](const char*, uint64_t, uint8_t*, uint32_t, void*) -> int {
    throw std::runtime_error("no network");
  };
  CStreamIoMgr stream(CreateFileMgr("ftp://image", callbacks), 4);
  ASSERT_TRUE(stream.Start(0));
  ASSERT_TRUE(stream.Start(0));  // and no second thread
  const uint8_t* data = nullptr;
  EXPECT_EQ(stream.GetNextPackage(&data), -1);
}

TEST(ByteReaderTest, NeverLeavesItsBytes) {
  const uint8_t bytes[] = {1, 2, 3, 4, 'a', 0, 'b'};
  ByteReader reader(bytes);
  EXPECT_EQ(reader.U16(0), 0x0201);
  EXPECT_EQ(reader.U32(0), 0x04030201u);
  EXPECT_EQ(reader.Text(4, 3), "a");
  EXPECT_TRUE(reader.ok());
  EXPECT_EQ(reader.U32(4), 0u);
  EXPECT_FALSE(reader.ok());
  EXPECT_TRUE(reader.Bytes(UINT64_MAX, 2).empty());
  EXPECT_TRUE(reader.Bytes(2, UINT64_MAX).empty());
}

}  // namespace
}  // namespace burnkit
