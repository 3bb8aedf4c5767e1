// Reading and erasing a simulated chip's storage, and what happens when that goes wrong.
#include <gmock/gmock.h>

#include <thread>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/readback.h"
#include "BurnkitLib/session.h"
#include "System/file.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

using namespace std::chrono_literals;
using simulator::chip::Command;
using simulator::chip::Fault;
using simulator::chip::Image;
using simulator::chip::Join;
using simulator::chip::Refusal;
using simulator::chip::Stage;

constexpr uint64_t kAddress = 0x100000;

class StorageTest : public testing::Test {
 protected:
  std::unique_ptr<Session> Start() {
    auto session = std::make_unique<Session>(
        simulator::chip::Options{.stage = Stage::kAgent, .nor_blocks = {0x1000}});
    session->Attach();
    return session;
  }

  const std::string image = Image(10000);
};

TEST_F(StorageTest, AsksForBrokenPacketsAgain) {
  const struct {
    Fault fault;
    STATUS_E expected;
  } kCases[] = {{{.damaged = true, .times = 3}, S_DONE},
                {{.damaged = true, .times = 4}, S_BK_READBACK_FAIL},
                {{.instead = "broken off"}, S_DONE},
                {{.before = "?"}, S_DONE},
                // Nobody knows whether the next packet stands behind the copy.
                {{.again = 0ms}, S_BK_READBACK_FAIL},
                {{.again = 2ms}, S_BK_READBACK_FAIL},
                // It may still come, and then its copy would pass for the next one.
                {{.instead = ""}, S_BK_READBACK_FAIL}};
  for (const auto& [fault, expected] : kCases) {
    const auto session = Start();
    session->target.Storage(EMMC_PART_USER).Write(kAddress, image);
    session->target.Spoil(Command::kReadBackPacket, 1, fault);
    session->ExpectSilence();
    session->read_back.m_packet_length = 2048;
    std::string read(9728, '\0');
    EXPECT_EQ(session->ReadBack(kAddress, &read), expected);
    EXPECT_EQ(read == image.substr(0, read.size()), expected == S_DONE);
  }
}

TEST_F(StorageTest, StopsReadingInTheMiddleOfAPacket) {
  const auto session = Start();
  session->target.Spoil(Command::kReadBackPacket, 0, {.instead = "never more than this"});
  std::thread user([&] {
    while (session->target.Requests(Command::kReadBack).empty()) std::this_thread::yield();
    std::atomic_ref(session->stop) = BOOT_STOP;
  });
  std::string read(1 << 20, '\0');
  EXPECT_EQ(session->ReadBack(0, &read), S_STOP);
  user.join();
}

TEST_F(StorageTest, ReadsOnlyWhatThereIsRoomFor) {
  const auto session = Start();
  Burnkit_Readback_Arg how{};
  how.m_storage_type = HW_STORAGE_EMMC;
  std::string buffer(1024, '\0');
  RB_ENTRY entry;
  entry.m_rb_type = RB_TO_BUF;
  entry.m_buf = reinterpret_cast<uint8_t*>(buffer.data());
  entry.m_buf_len = buffer.size();
  const auto read = [&](uint64_t address, uint64_t length) {
    entry.m_readback_addr = address;
    entry.m_readback_len = length;
    return CMD_ReadBack(session->ft->m_da_cmd, session->read_back, entry, how);
  };
  EXPECT_EQ(read(512, 1024), S_DONE);
  EXPECT_EQ(read(512, 1536), S_BUF_SIZE_TOO_SMALL);
  EXPECT_EQ(read(511, 512), S_BK_NAND_READADDR_NOT_PAGE_ALIGNMENT);
  EXPECT_EQ(read(512, 511), S_BK_NAND_READLEN_NOT_PAGE_ALIGNMENT);
  EXPECT_EQ(read(uint64_t{1} << 40, 512), S_DA_INVALID_RANGE);
  how.m_storage_type = HW_STORAGE_NOR;
  EXPECT_EQ(read(511, 3), S_DONE);
}

TEST_F(StorageTest, SucceedsOnlyWhenTheFileHoldsEverything) {
  const ScratchFolder folder;
  const struct {
    std::string path;
    uint32_t storage;
    STATUS_E expected;
    uint64_t address = 512;
  } kCases[] = {
      {folder.Write("copy", image), HW_STORAGE_EMMC, S_DONE},
      {folder / "copy", HW_STORAGE_EMMC, S_DA_INVALID_RANGE, uint64_t{1} << 40},  // which keeps it
      {"/dev/full", HW_STORAGE_EMMC, S_BK_READBACK_FAIL},
      {folder / "no/folder", HW_STORAGE_EMMC, S_BK_READBACK_FAIL},
      {folder / "other", HW_STORAGE_NAND, S_DA_NAND_FLASH_NOT_FOUND},
      {folder / "other", HW_STORAGE_UFS, S_UNSUPPORTED_OPERATION},
  };
  for (const auto& [path, storage, expected, address] : kCases) {
    const auto session = Start();
    session->target.Storage(EMMC_PART_BOOT2).Write(512, image);
    RB_Append(&session->read_back, path.c_str(), address, 1024);
    RB_SetReadbackPartition(&session->read_back, 0, EMMC_PART_BOOT2);
    Burnkit_Readback_Arg how{};
    Burnkit_Readback_Result result;
    how.m_storage_type = storage;
    how.m_rb_handle = &session->read_back;
    EXPECT_EQ(Burnkit_Readback(session->ft, &how, &result), expected) << path;
  }
  EXPECT_EQ(sys::ReadWholeFile(folder / "copy"), image.substr(0, 1024));
}

TEST_F(StorageTest, ErasesAsFarAsTheAgentGoes) {
  const std::string bad_block = Join({{S_DA_SDMMC_WRITE_FAILED, 4}, {0x1000, 8}});
  const std::string in_progress = Join({{S_DA_IN_PROGRESS, 4}, {50, 1}});
  const struct {
    const char* what;
    int answer;  // 2 the first report of progress, 3 the second, 4 the end
    std::string instead;
    STATUS_E expected;
    std::vector<int> percents;
  } kCases[] = {
      {"no such range", 1, Refusal(S_DA_INVALID_RANGE), S_DA_INVALID_RANGE, {}},
      {"ends at a bad block", 2, in_progress + bad_block + "?", S_DA_SDMMC_WRITE_FAILED, {50}},
      {"goes on after a bad block",
       2,
       bad_block + "\x69" + in_progress + Join({{S_DONE, 4}, {100, 1}}) + "\x5A\x5A",
       S_DONE,
       {50, 100}},
      {"absurd percentage",
       2,
       Join({{S_DA_IN_PROGRESS, 4}, {101, 1}}) + Join({{S_DONE, 4}, {100, 1}}) + "\x5A\x5A",
       S_DONE,
       {0, 100}},
      {"silence", 2, "", S_BK_FORMAT_FAIL, {}},
  };
  for (const auto& [what, answer, instead, expected, percents] : kCases) {
    const auto session = Start();
    session->target.Spoil(Command::kFormat, answer, {.instead = instead});
    session->ExpectSilence();
    std::vector<int> reported;
    Burnkit_Format_Arg format{};
    format.m_cb_format_progress = [](uint8_t percent, void* arg) {
      static_cast<std::vector<int>*>(arg)->push_back(percent);
    };
    format.m_cb_format_progress_arg = &reported;
    EXPECT_EQ(session->Format(0, 4096, format), expected) << what;
    EXPECT_EQ(reported, percents) << what;
  }
}

TEST_F(StorageTest, TellsWhatTheAgentCounted) {
  const auto session = Start();
  const std::string statistics = Join({{0, 1}, {512, 8}, {4096, 8}, {8, 4}, {2, 4}, {1, 4}});
  session->target.Spoil(Command::kFormat, 4, {.instead = statistics + "\xA5"});
  FormatStatisticsReport_T told{};
  Burnkit_Format_Arg format{};
  format.m_erase_flag = 0x100 + NUTL_MARK_BAD_BLOCK;  // nothing that anybody knows
  format.m_cb_format_statistics = [](const FormatStatisticsReport_T* report, void* arg) {
    *static_cast<FormatStatisticsReport_T*>(arg) = *report;
  };
  format.m_cb_format_statistics_arg = &told;
  EXPECT_EQ(session->Format(512, 4096, format), S_DONE);
  EXPECT_THAT(told, testing::FieldsAre(512, 4096, 8, 2, 1));
  EXPECT_THAT(session->target.Requests(Command::kFormat).at(0),
              testing::ElementsAre(HW_STORAGE_EMMC, NUTL_ERASE, 0, 0, 512, 4096));
}

TEST_F(StorageTest, TellsTheAgentToStopErasing) {
  const auto session = Start();
  EXPECT_EQ(session->Format(0, 0), S_DA_INVALID_RANGE);
  Burnkit_Format_Arg format{};
  format.m_cb_format_progress = [](uint8_t, void* stop) { *static_cast<int*>(stop) = BOOT_STOP; };
  format.m_cb_format_progress_arg = &session->stop;
  EXPECT_EQ(session->Format(0, 4096, format), S_STOP);
  EXPECT_EQ(CMD_Finish(session->ft->m_da_cmd, DISCONNECT_USB_ONLY), S_DONE);
}

TEST_F(StorageTest, AStopAfterErasingLeavesTheAgentInStep) {
  const auto session = Start();
  const uint64_t before = session->target.Traffic();
  ASSERT_EQ(session->Format(0, 4096), S_DONE);
  const uint64_t length = session->target.Traffic() - before;
  // In the middle of what the agent says of its bad blocks.
  session->target.CallAfter(length - 2, [&] { std::atomic_ref(session->stop) = BOOT_STOP; });
  EXPECT_EQ(session->Format(0, 4096), S_STOP);
  session->stop = 0;
  EXPECT_EQ(session->Format(0, 4096), S_DONE);
}

}  // namespace
}  // namespace burnkit
