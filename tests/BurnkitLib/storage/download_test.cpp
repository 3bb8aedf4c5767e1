// The whole road of a download against a simulated chip, and what happens when it breaks off.
#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "BurnkitLib/session.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::Fault;
using simulator::chip::Image;
using simulator::chip::Join;
using simulator::chip::Options;
using simulator::chip::Refusal;
using simulator::chip::Stage;
using testing::ElementsAre;

constexpr uint64_t kAddress = 0x100000;

// A target whose agent runs already.
class DownloadTest : public testing::Test {
 protected:
  std::unique_ptr<Session> Start(Options options = {}) {
    options.stage = Stage::kAgent;
    auto session = std::make_unique<Session>(std::move(options));
    session->com->Open(session->target.Device(), 115200);
    session->security = std::make_unique<SECURE_HANDLE_MAIN>(session->da, 0);
    return session;
  }
  std::string Stored(Session& session, uint64_t address, size_t size) {
    return session.target.Storage(EMMC_PART_USER).Read(address, size);
  }

  const std::string image = Image(10000);
};

TEST(DownloadRoadTest, WritesReadsErasesAndDisconnects) {
  Session session;
  const std::string images[] = {Image(300000), Image(4096, 2)};
  session.AddImage("boot", 0x100000, images[0]);
  session.AddImage("system", 0x200000, images[1]);
  ASSERT_EQ(session.Connect(), S_DONE);
  ASSERT_EQ(session.Download(), S_DONE);
  auto& storage = session.target.Storage(EMMC_PART_USER);
  EXPECT_EQ(storage.Read(0x100000, images[0].size()), images[0]);
  EXPECT_EQ(storage.Read(0x200000, images[1].size()), images[1]);

  std::string read(299520, '\0');
  ASSERT_EQ(session.ReadBack(0x100000, &read), S_DONE);
  EXPECT_EQ(read, images[0].substr(0, read.size()));

  Burnkit_Format_Arg format{};
  format.m_storage_type = HW_STORAGE_EMMC;
  format.m_format_addr = 0x100000;
  format.m_format_length = 0x100000;
  FormatStatisticsReport_T report;
  ASSERT_EQ(CMD_ReadBMT(session.da, session.report), S_DONE);
  ASSERT_EQ(CMD_FormatFlash(session.da, format, &report), S_DONE);
  EXPECT_EQ(storage.Read(0x100000, 300000), std::string(300000, '\0'));
  EXPECT_EQ(storage.Read(0x200000, images[1].size()), images[1]);
  EXPECT_EQ(CMD_Finish(session.da, DISCONNECT_USB_AND_RELEASE_POWERKEY), S_DONE);
}

// Wherever the cable is pulled, nobody is told that the image has arrived.
TEST(DownloadRoadTest, FailsWhenTheLineIsCutAnywhere) {
  const std::string image = Image(9000);
  uint64_t traffic = 0;
  {
    Session session;
    session.AddImage("boot", kAddress, image);
    ASSERT_EQ(session.Connect(), S_DONE);
    ASSERT_EQ(session.Download(), S_DONE);
    traffic = session.target.Traffic();
  }
  for (uint64_t cut = 0; cut < traffic; cut += 211) {
    Session session;
    session.AddImage("boot", kAddress, image);
    session.target.CutAfter(cut);
    const STATUS_E connected = session.Connect();
    EXPECT_NE(connected == S_DONE ? session.Download() : connected, S_DONE) << cut;
  }
}

TEST_F(DownloadTest, EndsWithTheReasonWhenTheAgentFails) {
  const struct {
    const char* what;
    Command command;
    int answer;
    Fault fault;
    STATUS_E expected;
  } kCases[] = {
      {"no packet length", Command::kWriteImage, 0, {.instead = ""}, S_BK_DOWNLOAD_FAIL},
      {"range refused",
       Command::kWriteImage,
       1,
       {.instead = Refusal(S_DA_INVALID_RANGE)},
       S_BK_DOWNLOAD_FAIL},
      {"storage fails",
       Command::kPacket,
       1,
       {.instead = Refusal(S_DA_SDMMC_WRITE_FAILED)},
       S_DA_SDMMC_WRITE_FAILED},
      {"packet damaged",
       Command::kPacket,
       1,
       {.instead = Refusal(S_DA_UART_DATA_CKSUM_ERROR)},
       S_DA_UART_DATA_CKSUM_ERROR},
      {"silence", Command::kPacket, 2, {.instead = ""}, S_BK_DOWNLOAD_FAIL},
      {"agent ends too soon", Command::kPacket, 0, {.instead = "\x96"}, S_BK_DOWNLOAD_FAIL},
      {"unknown answers", Command::kPacket, 0, {.instead = "?", .times = 100}, S_BK_DOWNLOAD_FAIL},
      {"other bytes on the storage",
       Command::kWriteImage,
       2,
       {.instead = "\xA5\x12\x34"},
       S_BK_DOWNLOAD_FAIL},
      {"security says no",
       Command::kUpdateRomInfo,
       1,
       {.instead = "\xA5"},
       S_SECURITY_SECURE_USB_DL_ROM_INFO_UPDATE_REQUEST_FAIL},
      {"agent checks all images",
       Command::kCheckSecurity,
       0,
       {.instead = std::string("\0\0\x17\x9A", 4)},
       S_UNSUPPORTED_OPERATION},
  };
  for (const auto& [what, command, answer, fault, expected] : kCases) {
    const auto session = Start();
    session->AddImage("boot", kAddress, image);
    session->target.Spoil(command, answer, fault);
    session->ExpectSilence();
    EXPECT_EQ(session->Download(), expected) << what;
  }
}

TEST_F(DownloadTest, SendsAPacketAgainAfterAnAnswerThatNobodyKnows) {
  const auto session = Start();
  session->AddImage("boot", kAddress, image);
  session->target.Spoil(Command::kPacket, 1, {.instead = "?", .times = 3});
  EXPECT_EQ(session->Download(), S_DONE);
  EXPECT_EQ(Stored(*session, kAddress, image.size()), image);
}

TEST_F(DownloadTest, RefusesPacketsOfAnAbsurdLength) {
  for (const uint32_t length : {0u, 0x400001u, 0xFFFFFFFFu}) {
    const auto session = Start({.packet_length = length});
    session->AddImage("boot", kAddress, image);
    EXPECT_EQ(session->Download(), S_BK_DOWNLOAD_FAIL) << length;
  }
}

TEST_F(DownloadTest, TellsTheAgentWhichImagesItGets) {
  const auto session = Start();
  for (int i = 0; i < 5; ++i) session->AddImage("part" + std::to_string(i), kAddress * i, image);
  session->layout.m_rom_list[0].m_enable = false;
  session->layout.m_rom_list[3].m_enable = false;
  ASSERT_EQ(session->Download(), S_DONE);
  std::vector<std::vector<uint64_t>> places;
  for (const auto& request : session->target.Requests(Command::kWriteImage)) {
    places.push_back({request[4], request[5]});
  }
  EXPECT_THAT(places, ElementsAre(ElementsAre(1, 1), ElementsAre(2, 0), ElementsAre(4, 2)));
}

// Nothing is written of a layout that can't be written whole.
TEST_F(DownloadTest, RefusesWhatItCannotWrite) {
  const struct {
    const char* what;
    void (*change)(DL_HANDLE& layout);
  } kCases[] = {
      {"boot loader", [](DL_HANDLE& dl) { dl.m_rom_list[0].m_rom_type = SV5_BL_BIN; }},
      {"boot record", [](DL_HANDLE& dl) { dl.m_rom_list[0].m_rom_type = MBR_BIN; }},
      {"partition table", [](DL_HANDLE& dl) { dl.m_general_setting.skip_pmt_operate = false; }},
      {"NAND", [](DL_HANDLE& dl) { dl.m_storage_type = HW_STORAGE_NAND; }},
  };
  for (const auto& [what, change] : kCases) {
    const auto session = Start();
    session->AddImage("boot", kAddress, image);
    session->AddImage("system", 2 * kAddress, image);
    change(session->layout);
    EXPECT_EQ(session->Download(), S_UNSUPPORTED_OPERATION) << what;
    EXPECT_TRUE(session->target.Requests(Command::kWriteImage).empty()) << what;
  }
}

TEST_F(DownloadTest, RefusesImagesThatItCannotProveOrDecrypt) {
  const struct {
    const char* magic;
    STATUS_E expected;
  } kCases[] = {{"cccc", S_SECURITY_CIPHER_KEY_INVALID},
                {"SSSS", S_UNSUPPORTED_OPERATION},
                {"BFBF", S_UNSUPPORTED_OPERATION}};
  for (const auto& [magic, expected] : kCases) {
    const auto session = Start();
    const std::string protected_image = magic + image;
    session->AddImage("boot", kAddress, protected_image);
    EXPECT_EQ(session->Download(), expected) << magic;
    EXPECT_TRUE(session->target.Requests(Command::kWriteImage).empty()) << magic;
  }
}

TEST_F(DownloadTest, StopsBetweenTwoPackets) {
  const auto session = Start();
  session->AddImage("boot", kAddress, image);
  DownloadProgress progress;
  progress.progress = [](uint8_t, uint64_t, uint64_t, void* stop) {
    *static_cast<int*>(stop) = BOOT_STOP;
  };
  progress.progress_arg = &session->stop;
  EXPECT_EQ(session->Download(progress), S_STOP);
  EXPECT_EQ(Stored(*session, kAddress, 8192), image.substr(0, 8192));
  EXPECT_EQ(Stored(*session, kAddress + 8192, 1), std::string(1, '\0'));
  // The agent has been told: it takes commands again, also this one that can't be stopped.
  EXPECT_EQ(CMD_Finish(session->da, DISCONNECT_USB_ONLY), S_DONE);
}

TEST_F(DownloadTest, ReportsItsProgress) {
  const auto session = Start({.packet_length = 300});
  const std::string data = Image(1000);
  session->AddImage("boot", kAddress, data);
  std::vector<int> percents;
  DownloadProgress progress;
  progress.progress = [](uint8_t percent, uint64_t, uint64_t total, void* arg) {
    EXPECT_EQ(total, 1000u);
    static_cast<std::vector<int>*>(arg)->push_back(percent);
  };
  progress.progress_arg = &percents;
  ASSERT_EQ(session->Download(progress), S_DONE);
  EXPECT_THAT(percents, ElementsAre(30, 60, 90, 100));
}

TEST_F(DownloadTest, VerifiesAllImagesAtTheEnd) {
  const auto session = Start();
  session->AddImage("boot", kAddress, image);
  session->AddImage("system", 2 * kAddress, image);
  ASSERT_EQ(session->Download(), S_DONE);
  const auto verify = [&] {
    return CMD_VerifyImageChecksum(session->da, session->layout, nullptr, nullptr, nullptr,
                                   nullptr);
  };
  EXPECT_EQ(verify(), S_DONE);
  session->target.Storage(EMMC_PART_USER).Write(2 * kAddress, "?");
  EXPECT_EQ(verify(), 17);
}

TEST_F(DownloadTest, WritesAnyStretch) {
  const auto session = Start();
  const std::span<const uint8_t> data(reinterpret_cast<const uint8_t*>(image.data()), image.size());
  const TransferProgress progress{.total = image.size()};
  session->target.Spoil(Command::kPacket, 1, {.instead = Refusal(S_DA_UART_RX_BUF_FULL)});
  ASSERT_EQ(CMD_SDMMC_WriteData(session->da, EMMC_PART_USER, 512, image.size(), 4096), S_DONE);
  EXPECT_EQ(SendDataWithRetransmission(session->da, data, 4096, progress), S_DONE);
  EXPECT_EQ(Stored(*session, 512, image.size()), image);
  EXPECT_EQ(CMD_SDMMC_WriteData(session->da, EMMC_PART_USER, uint64_t{1} << 40, 1, 4096),
            S_DA_INVALID_RANGE);
}

TEST_F(DownloadTest, AsksForBrokenPacketsAgain) {
  const struct {
    Fault fault;
    STATUS_E expected;
  } kCases[] = {{{.damaged = true, .times = 3}, S_DONE},
                {{.damaged = true, .times = 4}, 12},
                {{.instead = "broken off"}, S_DONE},
                {{.instead = "", .times = 4}, 12}};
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

TEST_F(DownloadTest, StopsReadingInTheMiddleOfAPacket) {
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

TEST_F(DownloadTest, ReadsOnlyWhatThereIsRoomFor) {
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
    return CMD_ReadBack(session->da, session->read_back, entry, how);
  };
  EXPECT_EQ(read(512, 1024), S_DONE);
  EXPECT_EQ(read(512, 1536), S_BUF_SIZE_TOO_SMALL);
  EXPECT_EQ(read(511, 512), S_BK_NAND_READADDR_NOT_PAGE_ALIGNMENT);
  EXPECT_EQ(read(512, 511), S_BK_NAND_READLEN_NOT_PAGE_ALIGNMENT);
  EXPECT_EQ(read(uint64_t{1} << 40, 512), S_DA_INVALID_RANGE);
  how.m_storage_type = HW_STORAGE_NOR;
  EXPECT_EQ(read(511, 3), S_DONE);
  how.m_storage_type = HW_STORAGE_UFS;
  EXPECT_EQ(read(512, 512), S_UNSUPPORTED_OPERATION);
}

TEST_F(DownloadTest, ErasesAsFarAsTheAgentGoes) {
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
      {"silence", 2, "", 10, {}},
  };
  for (const auto& [what, answer, instead, expected, percents] : kCases) {
    const auto session = Start();
    session->target.Spoil(Command::kFormat, answer, {.instead = instead});
    session->ExpectSilence();
    std::vector<int> reported;
    Burnkit_Format_Arg format{};
    format.m_storage_type = HW_STORAGE_EMMC;
    format.m_format_length = 4096;
    format.m_cb_format_progress = [](uint8_t percent, void* arg) {
      static_cast<std::vector<int>*>(arg)->push_back(percent);
    };
    format.m_cb_format_progress_arg = &reported;
    FormatStatisticsReport_T report;
    EXPECT_EQ(CMD_FormatFlash(session->da, format, &report), expected) << what;
    EXPECT_EQ(reported, percents) << what;
  }
}

TEST_F(DownloadTest, TellsTheAgentToStopErasing) {
  const auto session = Start();
  Burnkit_Format_Arg format{};
  format.m_storage_type = HW_STORAGE_EMMC;
  FormatStatisticsReport_T report;
  EXPECT_EQ(CMD_FormatFlash(session->da, format, &report), S_DA_INVALID_RANGE);
  format.m_format_length = 4096;
  format.m_cb_format_progress = [](uint8_t, void* stop) { *static_cast<int*>(stop) = BOOT_STOP; };
  format.m_cb_format_progress_arg = &session->stop;
  EXPECT_EQ(CMD_FormatFlash(session->da, format, &report), S_STOP);
  EXPECT_EQ(CMD_Finish(session->da, DISCONNECT_USB_ONLY), S_DONE);
}

TEST_F(DownloadTest, TouchesOnlyTargetsOfItsOwnCustomer) {
  AUTH_HANDLE auth;
  const uint8_t file[] = {1};
  auth.m_flu.LoadBuf(file);
  auth.m_secure_custom_name = "ACME";
  for (const auto& [name, expected] : std::map<std::string, STATUS_E>{
           {"", S_DONE},
           {"ACME", S_DONE},
           {"Other", S_SECURITY_SECURE_CUSTOM_NAME_NOT_MATCH_BETWEEN_AUTH_AND_DL_HANDLE}}) {
    const auto session = Start({.customer_name = name});
    EXPECT_EQ(session->security->onReadbackWillBegin(), S_DONE) << "without a file";
    session->security->SetAuthHandle(&auth);
    EXPECT_EQ(session->security->onReadbackWillBegin(), expected) << name;

    // A boot loader names its customer in one of its header blocks.
    std::string boot_loader = "xxMMM\x01" + std::string("\x2C\0\x08\0\0\0\0\0", 8) + name;
    boot_loader.resize(100);
    session->AddImage("PRELOADER", 0, boot_loader);
    session->layout.m_rom_list[0].m_rom_type = SV5_BL_BIN;
    EXPECT_EQ(session->security->onDownloadWillBegin(session->layout), expected) << name;
  }
}

}  // namespace
}  // namespace burnkit
