// Files as the download library reads them: in memory, package by package, or through callbacks.
#include "BurnkitLib/images/file_load_unit.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "BurnkitLib/host/last_error.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

using testing::ElementsAre;
using testing::SizeIs;

constexpr uint64_t kLarge = FileLoadUnit::kLargestInMemory + 3;

std::string ToString(std::span<const uint8_t> bytes) { return {bytes.begin(), bytes.end()}; }

class FileLoadUnitTest : public testing::Test {
 protected:
  std::string File(const std::string& bytes) { return folder.Write("image", bytes); }
  // Zeros and then `tail`.
  std::string LargeFile(const std::string& tail) {
    const std::string path = File("");
    std::filesystem::resize_file(path, kLarge - tail.size());
    std::ofstream(path, std::ios::binary | std::ios::app) << tail;
    return path;
  }
  static void Touch(const std::string& path) {
    std::filesystem::last_write_time(
        path, std::filesystem::last_write_time(path) + std::chrono::seconds(1));
  }
  // Lets the file system's clock go on, by which a change shows.
  static void AwaitTick() { std::this_thread::sleep_for(std::chrono::milliseconds(20)); }

  // All packets, until one is empty.
  std::vector<std::string> Packets(uint32_t packet_length) {
    std::vector<std::string> packets;
    DLBufReader reader(unit, packet_length, &checksum);
    EXPECT_EQ(reader.Start(), S_DONE);
    while (true) {
      const std::span<const uint8_t> packet = reader.GetDLBuf();
      if (packet.empty()) return packets;
      packets.push_back(ToString(packet));
    }
  }

  ScratchFolder folder;
  FileLoadUnit unit;
  RomUnitCheckSum checksum;
};

TEST_F(FileLoadUnitTest, SmallFilesAreHeldWithAnEvenLength) {
  ASSERT_EQ(unit.Load(File("abcde"), nullptr), S_DONE);
  EXPECT_EQ(unit.length(), 6u);
  EXPECT_THAT(Packets(4), ElementsAre("abcd", "e\xFF"));
  EXPECT_EQ(checksum.GetCheckSum(), 'a' + 'b' + 'c' + 'd' + 'e' + 0xFF);

  std::array<uint8_t, 2> bytes{};
  EXPECT_TRUE(unit.GetDLFileContentByOffset(4, bytes));
  EXPECT_THAT(bytes, ElementsAre('e', 0xFF));
  EXPECT_FALSE(unit.GetDLFileContentByOffset(5, bytes));
  EXPECT_FALSE(unit.GetDLFileContentByOffset(UINT64_MAX, bytes));
}

TEST_F(FileLoadUnitTest, LargeFilesStayWhereTheyAre) {
  ASSERT_EQ(unit.Load(LargeFile("the end"), nullptr), S_DONE);
  EXPECT_TRUE(unit.IsDLByPkg());
  EXPECT_TRUE(unit.buffer().empty());
  EXPECT_EQ(unit.length(), kLarge);
  const std::vector<std::string> packets = Packets(1 << 20);
  ASSERT_THAT(packets, SizeIs(33));
  EXPECT_EQ(packets.back(), "end");
  EXPECT_EQ(checksum.GetCheckSum(), 't' + 'h' + 'e' + ' ' + 'e' + 'n' + 'd');
  std::array<uint8_t, 3> bytes{};
  EXPECT_TRUE(unit.GetDLFileContentByOffset(kLarge - 3, bytes));
  EXPECT_EQ(ToString(bytes), "end");
}

TEST_F(FileLoadUnitTest, LargeFilesMustNotChangeOnTheWay) {
  const std::string path = LargeFile("the end");
  ASSERT_EQ(unit.Load(path, nullptr), S_DONE);
  const auto time = std::filesystem::last_write_time(path);
  // A build that keeps the file's time shows in the first bytes. Or it is only touched.
  for (const auto& [bytes, last] : {std::pair("", 3u), {"a new build", 0u}}) {
    DLBufReader reader(unit, 4 << 20, &checksum);
    ASSERT_EQ(reader.Start(), S_DONE);
    for (int i = 0; i < 8; ++i) EXPECT_THAT(reader.GetDLBuf(), SizeIs(4 << 20));
    AwaitTick();
    std::fstream(path, std::ios::in | std::ios::out | std::ios::binary) << bytes;
    std::filesystem::last_write_time(path, time);
    EXPECT_THAT(reader.GetDLBuf(), SizeIs(last));
  }

  EXPECT_TRUE(unit.IsFileUpdated());
  EXPECT_EQ(DLBufReader(unit, 1024, &checksum).Start(), S_BKHND_FILE_IS_UPDATED);
}

TEST_F(FileLoadUnitTest, WhatIsHeldDoesNotChangeWithTheFile) {
  const std::string path = File("old one.");
  ASSERT_EQ(unit.Load(path, nullptr), S_DONE);
  FileLoadUnit copy = unit;
  File("new one.");
  Touch(path);
  EXPECT_TRUE(unit.IsFileUpdated());
  EXPECT_THAT(Packets(100), ElementsAre("old one."));
  unit.Unload();
  EXPECT_FALSE(unit.IsLoaded());
  EXPECT_EQ(ToString(copy.buffer()), "old one.");
}

TEST_F(FileLoadUnitTest, SeesAChangeThatKeepsTheFilesTime) {
  const std::string path = File("odd");
  const auto time = std::filesystem::last_write_time(path);
  ASSERT_EQ(unit.Load(path, nullptr), S_DONE);
  EXPECT_FALSE(unit.IsFileUpdated());
  AwaitTick();
  for (const char* const other : {"even", "new"}) {
    File(other);
    std::filesystem::last_write_time(path, time);
    EXPECT_TRUE(unit.IsFileUpdated()) << other;
  }
  File("odd");
  std::filesystem::last_write_time(path, time);
  std::filesystem::create_hard_link(path, folder / "link");
  std::filesystem::permissions(path, std::filesystem::perms::owner_read);
  EXPECT_FALSE(unit.IsFileUpdated());
}

TEST_F(FileLoadUnitTest, FailuresLeaveItEmpty) {
  const int stop = BOOT_STOP;
  const std::string good = File("abcd");
  std::ofstream(folder / "empty");
  const struct {
    std::string path;
    const int* stop;
    STATUS_E result;
  } kCases[] = {
      {"", nullptr, S_INVALID_ARGUMENTS},
      {folder / "missing", nullptr, S_BKHND_FILE_LOAD_FAIL},
      {folder / "empty", nullptr, S_BKHND_FILE_LOAD_FAIL},
      {folder.path(), nullptr, S_BKHND_FILE_LOAD_FAIL},
      {good, &stop, S_STOP},
      {"http://host/image", nullptr, S_INVALID_ARGUMENTS},  // nobody serves it
  };
  for (const auto& test : kCases) {
    ASSERT_EQ(unit.Load(good, nullptr), S_DONE);
    EXPECT_EQ(unit.Load(test.path, test.stop), test.result) << test.path;
    EXPECT_FALSE(unit.IsLoaded());
    if (test.result != S_BKHND_FILE_LOAD_FAIL) continue;
    EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr('"' + test.path + '"'));
  }
}

// What a caller serves. A callback fails when its name is set.
struct RemoteFile {
  std::string content;
  std::string failing;

  FileCallbacks Callbacks() {
    FileCallbacks callbacks;
    callbacks.get_file_len = [](const char*, uint64_t* length, void* arg) {
      *length = Self(arg).content.size();
      return Self(arg).Result("length");
    };
    callbacks.read_file = [](const char*, uint8_t* buffer, uint32_t length, void* arg) {
      Self(arg).content.copy(reinterpret_cast<char*>(buffer), length);
      return Self(arg).Result("read");
    };
    callbacks.get_sig_len = [](const char*, uint32_t* length, void* arg) {
      *length = 3;
      return Self(arg).Result("signature length");
    };
    callbacks.read_sig = [](const char*, uint8_t* buffer, uint32_t length, void* arg) {
      std::fill_n(buffer, length, 's');
      return Self(arg).Result("signature");
    };
    callbacks.integrity_check = [](const uint8_t*, uint64_t* length, void* arg) {
      *length = Self(arg).failing == "longer" ? *length + 1 : *length - 1;
      return Self(arg).Result("integrity");
    };
    callbacks.get_file_len_arg = callbacks.read_file_arg = callbacks.get_sig_len_arg =
        callbacks.read_sig_arg = callbacks.integrity_check_arg = this;
    return callbacks;
  }
  static RemoteFile& Self(void* arg) { return *static_cast<RemoteFile*>(arg); }
  int Result(const char* name) const { return failing == name; }
};

TEST_F(FileLoadUnitTest, RemoteFilesComeThroughTheCallersFunctions) {
  RemoteFile remote{"remote!", ""};
  unit.SetCallback(remote.Callbacks());
  ASSERT_EQ(unit.Load("https://host/image", nullptr), S_DONE);
  EXPECT_EQ(ToString(unit.buffer()), "remote");  // the check has cut it
  EXPECT_EQ(ToString(unit.signature()), "sss");
  EXPECT_FALSE(unit.IsFileUpdated());

  const std::pair<const char*, STATUS_E> kFailures[] = {
      {"length", S_BKHND_CALLBACK_REMOTE_GET_FILE_LEN_FAIL},
      {"read", S_BKHND_CALLBACK_REMOTE_READ_FILE_FAIL},
      {"signature length", S_BKHND_CALLBACK_REMOTE_GET_SIG_LEN_FAIL},
      {"signature", S_BKHND_CALLBACK_REMOTE_READ_SIG_FAIL},
      {"integrity", S_BKHND_CALLBACK_FILE_INTEGRITY_CHECK_FAIL},
      {"longer", S_BKHND_CALLBACK_FILE_INTEGRITY_CHECK_FAIL},
  };
  for (const auto& [failing, result] : kFailures) {
    remote.failing = failing;
    EXPECT_EQ(unit.Load("https://host/image", nullptr), result) << failing;
    EXPECT_FALSE(unit.IsLoaded());
  }
}

TEST(RomCheckSumTest, SumsBytes) {
  const struct {
    size_t count;
    uint8_t byte;
    uint16_t sum;
  } kCases[] = {{0, 0, 0}, {1, 0x80, 0x80}, {257, 0xFF, 0xFFFF}, {258, 0xFF, 0x00FE}};
  for (const auto& test : kCases) {
    EXPECT_EQ(CalcCheckSum16(std::vector<uint8_t>(test.count, test.byte)), test.sum) << test.count;
  }
}

}  // namespace
}  // namespace burnkit
