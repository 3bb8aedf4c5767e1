// The whole road of a download against a simulated chip, and what happens when it breaks off.
#include <gmock/gmock.h>

#include <chrono>
#include <functional>
#include <future>
#include <thread>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/api/super_partition.h"
#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/session.h"
#include "BurnkitLib/storage/image_download.h"
#include "support/scratch_folder.h"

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
    session->Attach();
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

  ASSERT_EQ(session.Format(0x100000, 0x100000), S_DONE);
  EXPECT_EQ(storage.Read(0x100000, 300000), std::string(300000, '\0'));
  EXPECT_EQ(storage.Read(0x200000, images[1].size()), images[1]);
  EXPECT_EQ(Burnkit_Disconnect(&session.ft), S_DONE);
  EXPECT_EQ(session.ft, nullptr);
  EXPECT_EQ(session.target.Requests(Command::kFinish).size(), 1u);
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
  // Closer to each other at the end, where most has arrived.
  for (uint64_t cut = 0; cut<traffic; cut += traffic - cut> 500 ? 211 : 7) {
    Session session;
    session.AddImage("boot", kAddress, image);
    session.target.CutAfter(cut);
    const STATUS_E connected = session.Connect();
    EXPECT_NE(connected == S_DONE ? session.Download() : connected, S_DONE) << cut;
  }
}

// Two images in small packets, verified again at the end: every kind of byte that a download has.
class DownloadSweepTest : public DownloadTest {
 protected:
  std::unique_ptr<Session> StartSmall() {
    auto session = Start({.packet_length = 16});
    session->AddImage("boot", kAddress, images[0]);
    session->AddImage("system", 2 * kAddress, images[1]);
    session->layout.m_checksum_level = 3;
    return session;
  }
  bool HasArrived(Session& session) {
    return Stored(session, kAddress, images[0].size()) == images[0] &&
           Stored(session, 2 * kAddress, images[1].size()) == images[1];
  }

  // An agent that is out of step takes data for commands: none of these bytes is one.
  const std::string images[2] = {"0123456789ABCDEFGHIJKLMNOPQ!#$%&()*+-./:", "PONMLKJIHGFEDCBA"};
};

TEST_F(DownloadSweepTest, FailsWhenTheLineIsCutAtAnyByte) {
  const auto whole = StartSmall();
  ASSERT_EQ(whole->Download(), S_DONE);
  ASSERT_TRUE(HasArrived(*whole));
  for (uint64_t cut = 0; cut < whole->target.Traffic(); ++cut) {
    const auto session = StartSmall();
    session->target.CutAfter(cut);
    const STATUS_E result = session->Download();
    EXPECT_GT(result, S_STOP) << cut;  // a status with a name, not the number of a step
  }
}

TEST_F(DownloadSweepTest, NoWrongAnswerHidesAMissingByte) {
  const std::pair<Command, int> kAnswers[] = {
      {Command::kWriteImage, 6}, {Command::kPacket, 4}, {Command::kVerifyImage, 4}};
  const Fault kFaults[] = {{.damaged = true},
                           {.instead = "\x5A"},
                           {.instead = "\x69"},
                           {.instead = "\x96"},
                           {.instead = Refusal(S_DONE)}};
  for (const auto& [command, count] : kAnswers) {
    for (int answer = 0; answer < count; ++answer) {
      for (const Fault& fault : kFaults) {
        const auto session = StartSmall();
        session->target.Spoil(command, answer, fault);
        LimitAnswers(50);  // on a busy machine that is one more way to fail
        const STATUS_E result = session->Download();
        EXPECT_TRUE(result == S_DONE ? HasArrived(*session) : result > S_STOP)
            << result << " at answer " << answer << " to " << static_cast<int>(command);
      }
    }
  }
}

TEST_F(DownloadSweepTest, EndsAsStoppedWheneverTheCallerStops) {
  struct Caller {
    int calls_left;
    int* stop;
    static void Hear(void* arg) {
      Caller& caller = *static_cast<Caller*>(arg);
      if (caller.calls_left-- == 0) *caller.stop = BOOT_STOP;
    }
  };
  Burnkit_Download_Arg how{};
  how.m_cb_download_flash_init = [](void* arg, void*) { Caller::Hear(arg); };
  how.m_cb_checksum_init = [](void* arg, const char*) { Caller::Hear(arg); };
  how.m_cb_download_flash =
      how.m_cb_checksum = [](uint8_t, uint64_t, uint64_t, void* arg) { Caller::Hear(arg); };
  constexpr int kCalls = 1 + 4 + 2 * 2;
  for (int call = 0; call <= kCalls; ++call) {
    const auto session = StartSmall();
    Caller caller{call, &session->stop};
    how.m_cb_download_flash_init_arg = how.m_cb_download_flash_arg = &caller;
    how.m_cb_checksum_init_arg = how.m_cb_checksum_arg = &caller;
    EXPECT_EQ(session->Download(how), call < kCalls ? S_STOP : S_DONE) << call;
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
      {"one unknown answer", Command::kPacket, 1, {.instead = "?"}, S_BK_DOWNLOAD_FAIL},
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
       S_SECURITY_SECURE_USB_DL_IMAGE_SIGN_HEADER_NOT_FOUND},
  };
  for (const auto& [what, command, answer, fault, expected] : kCases) {
    const auto session = Start();
    session->AddImage("boot", kAddress, image);
    session->target.Spoil(command, answer, fault);
    session->ExpectSilence();
    EXPECT_EQ(session->Download(), expected) << what;
  }
}

TEST_F(DownloadTest, FailsWhenItHasSentOtherBytesThanItLoaded) {
  const auto session = Start();
  session->AddImage("boot", kAddress, image);
  RomFile& rom = session->layout.m_rom_list[1];
  rom.m_checksum.SetCheckSum(CalcCheckSum16(rom.m_flu.buffer()) + 1);
  EXPECT_EQ(session->Download(), S_BK_DOWNLOAD_FAIL);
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
  session->layout.m_rom_list[1].m_enable = false;
  session->layout.m_rom_list[4].m_enable = false;
  ASSERT_EQ(session->Download(), S_DONE);
  std::vector<std::vector<uint64_t>> places;
  for (const auto& request : session->target.Requests(Command::kWriteImage)) {
    places.push_back({request[4], request[5]});
  }
  EXPECT_THAT(places, ElementsAre(ElementsAre(2, 1), ElementsAre(3, 0), ElementsAre(5, 2)));
}

TEST_F(DownloadTest, ANandLayoutTakesTheStorageOfTheConnection) {
  const auto session = Start();
  session->AddImage("boot", kAddress, image);
  session->layout.m_storage_type = HW_STORAGE_NAND;
  session->ft->m_da_report.m_nand_ret = S_DONE;
  session->ft->m_da_report.m_nand_flash_size = uint64_t{1} << 30;
  session->ft->m_local_storage_type = HW_STORAGE_EMMC;
  EXPECT_EQ(session->Download(), S_DONE);
  EXPECT_EQ(Stored(*session, kAddress, image.size()), image);
}

TEST_F(DownloadTest, ABootRecordIsNotLeftOutWithTheBootLoader) {
  const auto session = Start();
  session->AddImage("mbr", kAddress, image);
  session->layout.m_rom_list[1].m_rom_type = MBR_BIN;
  session->ExpectSilence();  // the simulated agent knows only the command's longer form
  EXPECT_EQ(session->Download(), S_BK_DOWNLOAD_FAIL);
  EXPECT_THAT(session->target.Requests(Command::kWriteImage),
              ElementsAre(ElementsAre(0, EMMC_PART_USER, kAddress, image.size())));
}

TEST_F(DownloadTest, LeavesTheBootRecordWhenTheNewOneHasSecurityData) {
  for (const std::string magic : {"cccc", "SSSS", "BFBF"}) {
    const std::string record = magic + image;
    const auto session = Start();
    session->AddImage("mbr", kAddress, record);
    session->layout.m_rom_list[1].m_rom_type = MBR_BIN;
    EXPECT_EQ(session->Download(), S_SECURITY_SECURE_USB_DL_IMAGE_HASH_FAIL) << magic;
    EXPECT_EQ(session->target.Requests(Command::kWriteImage).size(), 0u);
  }
}

TEST_F(DownloadTest, StopsBetweenTwoPackets) {
  const auto session = Start();
  session->AddImage("boot", kAddress, image);
  Burnkit_Download_Arg how{};
  how.m_cb_download_flash = [](uint8_t, uint64_t, uint64_t, void* stop) {
    *static_cast<int*>(stop) = BOOT_STOP;
  };
  how.m_cb_download_flash_arg = &session->stop;
  EXPECT_EQ(session->Download(how), S_STOP);
  EXPECT_EQ(Stored(*session, kAddress, 8192), image.substr(0, 8192));
  EXPECT_EQ(Stored(*session, kAddress + 8192, 1), std::string(1, '\0'));
  // The agent has been told: it takes commands again, also this one that can't be stopped.
  EXPECT_EQ(CMD_Finish(session->ft->m_da_cmd, DISCONNECT_USB_ONLY), S_DONE);
}

TEST_F(DownloadTest, ReportsItsProgress) {
  const auto session = Start({.packet_length = 300});
  const std::string data = Image(1000);
  session->AddImage("boot", kAddress, data);
  std::vector<int> percents;
  Burnkit_Download_Arg how{};
  how.m_cb_download_flash = [](uint8_t percent, uint64_t, uint64_t total, void* arg) {
    EXPECT_EQ(total, 1000u);
    static_cast<std::vector<int>*>(arg)->push_back(percent);
  };
  how.m_cb_download_flash_arg = &percents;
  ASSERT_EQ(session->Download(how), S_DONE);
  EXPECT_THAT(percents, ElementsAre(30, 60, 90, 100));
}

TEST_F(DownloadTest, VerifiesAllImagesAtTheEnd) {
  for (const bool is_damaged : {false, true}) {
    const auto session = Start();
    session->AddImage("boot", kAddress, image);
    session->AddImage("system", 2 * kAddress, image);
    session->layout.m_checksum_level = 3;
    if (is_damaged) session->target.Spoil(Command::kVerifyImage, 1, {.instead = "\xA5\x12\x34"});
    EXPECT_EQ(session->Download(), is_damaged ? S_CHKSUM_ERROR : S_DONE);
    EXPECT_EQ(session->target.Requests(Command::kVerifyImage).size(), is_damaged ? 1u : 2u);
  }
}

TEST_F(DownloadTest, WritesAnyStretch) {
  const auto session = Start();
  DA_cmd& da = session->ft->m_da_cmd;
  const std::span<const uint8_t> data(reinterpret_cast<const uint8_t*>(image.data()), image.size());
  session->target.Spoil(Command::kPacket, 1, {.instead = Refusal(S_DA_UART_RX_BUF_FULL)});
  EXPECT_EQ(CMD_SDMMC_WriteData(da, EMMC_PART_USER, 512, data, 4096, {}), S_DONE);
  EXPECT_EQ(Stored(*session, 512, image.size()), image);
  EXPECT_EQ(CMD_SDMMC_WriteData(da, EMMC_PART_USER, uint64_t{1} << 40, data, 4096, {}),
            S_DA_INVALID_RANGE);

  const ScratchFolder folder;
  const std::string file = folder.Write("data", image);
  for (const size_t length : {image.size() + 1, image.size() - 1}) {
    CStreamIoMgr stream(CreateFileMgr(file, {}), 4096);
    ASSERT_TRUE(stream.Start(0));
    EXPECT_EQ(CMD_SDMMC_WriteData(da, EMMC_PART_USER, kAddress, stream, length, 4096, {}),
              length > image.size() ? 10 : S_DONE);
  }
  EXPECT_EQ(Stored(*session, kAddress, image.size()), image.substr(0, image.size() - 1) + '\0');
}

TEST_F(DownloadTest, ErasesASuperPartitionAndWritesItsBlocks) {
  const auto session = Start();
  session->target.Storage(EMMC_PART_USER).Write(kAddress, "old");
  session->AddImage("super", kAddress + 4, image);
  const RomFile& block = session->layout.m_rom_list[1];
  BURNKIT_API_HANDLE& ft = *session->ft;
  EXPECT_EQ(Burnkit_DownloadOneSCISuperBlock(ft, block, {}), S_INVALID_ARGUMENTS);
  ft.m_local_storage_type = ft.m_target_storage_type = HW_STORAGE_EMMC;
  EXPECT_EQ(Burnkit_FormatOneSuperPartition(ft, {"super", kAddress, kAddress, EMMC_PART_USER}),
            S_DONE);
  for (const uint64_t dram : {0, 1 << 20}) {
    ft.m_da_report.m_ext_ram_size = dram;
    EXPECT_EQ(Burnkit_DownloadOneSCISuperBlock(ft, block, {}), S_DONE);
    EXPECT_EQ(session->target.Requests(Command::kWriteData).back().back(), dram ? dram : 8192);
  }
  EXPECT_EQ(Stored(*session, kAddress, 4 + image.size()), std::string(4, '\0') + image);
}

// Nobody waits between two blocks: what a copy has held up comes with the next one's command.
TEST_F(DownloadTest, HearsOfEachBlockOfASuperPartition) {
  const Fault twice{.again = std::chrono::milliseconds(2)};
  const Fault refused{.instead = Refusal(S_DA_SDMMC_WRITE_FAILED)};
  const std::tuple<int, Fault, STATUS_E> kCases[] = {
      {1, {}, S_DONE},  // the first block's last answer
      {0, refused, S_DA_SDMMC_WRITE_FAILED},
      {2, refused, S_DA_SDMMC_WRITE_FAILED},
  };
  for (const auto& [answer, next, expected] : kCases) {
    SCOPED_TRACE(testing::Message() << answer << ' ' << expected);
    const auto session = Start();
    for (const uint64_t address : {kAddress, 2 * kAddress}) {
      session->AddImage("super", address, image);
      session->layout.m_super_boost_map["super"].push_back(session->layout.m_rom_list.back());
      session->layout.m_rom_list.pop_back();
    }
    session->layout.m_super_boost_map["super"][0].m_partition_size = 2 * kAddress;
    session->ft->m_target_storage_type = HW_STORAGE_EMMC;
    session->target.Spoil(Command::kPacket, answer, twice);
    session->target.Spoil(Command::kPacket, answer + 1, next);
    EXPECT_EQ(WriteSuperPartitions(*session->ft, session->layout, {}), expected);
    if (expected != S_DONE) continue;
    EXPECT_EQ(Stored(*session, kAddress, image.size()), image);
    EXPECT_EQ(Stored(*session, 2 * kAddress, image.size()), image);
  }
}

TEST_F(DownloadTest, WritesOneImageToThePartThatTheCallerNames) {
  const auto session = Start();
  session->AddImage("one", 512, image);
  const RomFile& rom = session->layout.m_rom_list[1];
  BURNKIT_API_HANDLE& ft = *session->ft;
  EXPECT_EQ(Burnkit_WriteMemoryFromRomFile(ft, rom, EMMC_PART_BOOT2, {}), S_INVALID_ARGUMENTS);
  EXPECT_TRUE(session->target.Requests().empty());
  ft.m_target_storage_type = HW_STORAGE_EMMC;
  ASSERT_EQ(Burnkit_WriteMemoryFromRomFile(ft, rom, EMMC_PART_BOOT2, {}), S_DONE);
  EXPECT_EQ(session->target.Requests(Command::kSwitchPartition).size(), 1u);
  EXPECT_EQ(session->target.Storage(EMMC_PART_BOOT2).Read(512, image.size()), image);
}

TEST_F(DownloadTest, TheConnectionKeepsTheFirstReservedRegion) {
  const auto session = Start();
  session->AddImage("boot", kAddress, image);
  for (const uint64_t address : {0, 0x200, 0x300}) {
    session->layout.m_otp_block_num = address;
    ASSERT_EQ(session->Download(), S_DONE);
  }
  EXPECT_EQ(session->ft->m_reserved_region_addr, 0x200u);

  session->AddImage("__NODL_RSV_OTP", 2 * kAddress, image);
  session->ft->SetReservedRegionAddr(0x400, session->layout);
  EXPECT_EQ(session->layout.m_rom_list[1].m_begin_addr, kAddress);
  EXPECT_EQ(session->layout.m_rom_list[2].m_begin_addr, 0x400u);
}

// Nothing is said to the target that could change it.
TEST_F(DownloadTest, ChecksTheTargetFirst) {
  const struct {
    const char* what;
    void (*change)(Session& session);
    STATUS_E expected;
    const char* told = "";
  } kCases[] = {
      {"for another chip", [](Session& s) { s.layout.m_bbchip_type = 156; }, S_INVALID_BBCHIP_TYPE,
       "QX2650"},
      {"too large", [](Session& s) { s.ft->m_da_report.m_emmc_ua_size = kAddress; },
       S_NOT_ENOUGH_STORAGE_SPACE, "ROM(boot)"},
      {"for a region that there isn't",
       [](Session& s) { s.layout.m_rom_list[1].m_part_id = EMMC_PART_UNKNOWN; },
       S_DL_SCAT_INCORRECT_FORMAT, "ROM(boot)"},
      {"without a boot loader", [](Session& s) { s.layout.m_rom_list[0].m_rom_type = NORMAL_ROM; },
       S_INVALID_ARGUMENTS, "SV5_BL_BIN"},
      {"with a super partition for a NOR",
       [](Session& s) {
         s.ft->m_da_report.m_nor_ret = S_DONE;
         s.ft->m_local_storage_type = s.layout.m_storage_type = HW_STORAGE_NOR;
         s.layout.m_super_boost_map["super"] = {s.layout.m_rom_list[1]};
       },
       S_INVALID_ARGUMENTS},
      {"for a storage that nothing writes",
       [](Session& s) {
         s.layout.m_storage_type = HW_STORAGE_UFS;
         s.layout.m_rom_list[0] = s.layout.m_rom_list[1];
         s.layout.m_rom_list[0].m_rom_type = SV5_BL_BIN;
         s.layout.m_rom_list.emplace_back();  // the last one is compared with the storage
       },
       S_BK_DOWNLOAD_FAIL},
      {"without a boot loader's place",
       [](Session& s) { s.layout.m_rom_list.erase(s.layout.m_rom_list.begin()); },
       S_INVALID_ARGUMENTS},
      {"nothing enabled", [](Session& s) { s.layout.m_rom_list[1].m_enable = false; },
       S_BKHND_LIST_IS_EMPTY},
      {"no storage", [](Session& s) { s.ft->m_da_report.m_emmc_ret = S_DA_EMMC_FLASH_NOT_FOUND; },
       S_STORAGE_NOT_MATCH, "HW_STORAGE_EMMC"},
      {"no DRAM", [](Session& s) { s.ft->m_da_report.m_ext_ram_ret = S_DA_EXT_RAM_ERROR; },
       S_DL_GET_DRAM_SETTING_FAIL},
  };
  for (const auto& [what, change, expected, told] : kCases) {
    const auto session = Start();
    session->AddImage("boot", kAddress, image);
    change(*session);
    SetLastErrorMessage("");
    EXPECT_EQ(session->Download(), expected) << what;
    EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr(told)) << what;
    EXPECT_EQ(session->target.Requests().size(),
              session->target.Requests(Command::kCheckSecurityInfo).size())
        << what;
  }
  const auto session = Start();
  session->AddImage("boot", kAddress, image);
  Burnkit_Download_Arg how{};
  how.m_cb_da_report = [](const DA_REPORT* report, void*) { return report ? 1 : 0; };
  EXPECT_EQ(session->Download(how), S_BK_CALLBACK_DA_REPORT_FAIL);
  EXPECT_TRUE(session->target.Requests().empty());
}

TEST_F(DownloadTest, TakesTheLayoutThatFitsTheTarget) {
  const auto session = Start();
  session->ft->m_bbchip_id = BBChipIDMap::FindByType(140);
  session->AddImage("boot", kAddress, image);
  DL_HANDLE other;
  other.m_rom_list = session->layout.m_rom_list;
  other.m_bbchip_type = 156;
  other.m_storage_type = HW_STORAGE_EMMC;
  DL_HANDLE_LIST list;
  list.m_handles = {&other, &session->layout};
  Burnkit_Download_Arg how{};
  how.m_dl_handle_list = &list;
  EXPECT_EQ(session->Download(how), S_INVALID_BBCHIP_TYPE);  // the first one, unless told
  how.m_enable_bbchip_ver_check = 1;
  EXPECT_EQ(session->Download(how), S_DONE);
  EXPECT_EQ(Stored(*session, kAddress, image.size()), image);
  // Nothing tells a QX2810 from a QX2840.
  session->ft->m_bbchip_id = BBChipIDMap::FindByType(180);
  session->ft->m_da_report.m_bbchip_type = 180;
  session->layout.m_bbchip_type = 184;
  EXPECT_EQ(session->Download(how), S_DONE);
  list.m_handles.pop_back();
  EXPECT_EQ(session->Download(how), S_DLIST_BBCHIP_HW_VER_NOT_MATCHED);
}

// From files alone, as a caller's program does it.
TEST_F(DownloadTest, WritesTheFilesAsTheyAreNow) {
  const ScratchFolder folder;
  const std::string layout =
      folder.Write("layout.txt", simulator::chip::Layout{{{"BOOT", "boot.img", 1 << 20}}}.Text());
  const std::string file = folder.Write("boot.img", "old");
  const auto session = Start();
  ASSERT_EQ(DL_LoadScatter(&session->layout, layout.c_str(), nullptr), S_DONE);
  ASSERT_EQ(DL_AutoLoadRomImages(&session->layout, layout.c_str()), S_DONE);
  folder.Write("boot.img", image);
  std::filesystem::last_write_time(file, std::filesystem::file_time_type{});
  ASSERT_EQ(session->Download(), S_DONE);
  EXPECT_EQ(Stored(*session, kAddress, image.size()), image);

  // A layout that breaks off is none: what was loaded before stays.
  const std::string text = simulator::chip::Layout{{{"BOOT", "boot.img", 1 << 20}}}.Text();
  folder.Write("layout.txt", text.substr(0, text.size() - 30));
  EXPECT_EQ(DL_LoadScatter(&session->layout, layout.c_str(), nullptr), S_DL_SCAT_INCORRECT_FORMAT);
  DL_HANDLE empty;
  session->arg.m_dl_handle = &empty;
  EXPECT_EQ(DL_LoadScatter(&empty, layout.c_str(), nullptr), S_DL_SCAT_INCORRECT_FORMAT);
  Burnkit_Download_Arg how{};
  Burnkit_Download_Result result;
  how.m_dl_handle = &empty;
  const size_t requests = session->target.Requests().size();
  EXPECT_EQ(Burnkit_Download(session->ft, &how, &result), S_BKHND_LIST_IS_EMPTY);
  EXPECT_EQ(session->target.Requests().size(), requests);
}

// A file above 32 MiB is read while it is sent, from the file that was there at the beginning.
TEST_F(DownloadTest, SendsALargeFileThatIsDeletedMeanwhile) {
  const ScratchFolder folder;
  std::string large = Image((1 << 20) + 1);  // no two packets alike
  while (large.size() <= FileLoadUnit::kLargestInMemory) large += large;
  const std::string file = folder.Write("system.img", large);
  const auto session = Start({.packet_length = 1 << 20});
  session->AddImage("boot", kAddress, image);
  session->AddImage("system", 2 * kAddress, image);
  ASSERT_EQ(DL_Rom_Load(&session->layout, 2, file.c_str()), S_DONE);
  EXPECT_TRUE(session->layout.m_rom_list[2].m_flu.buffer().empty());
  Burnkit_Download_Arg how{};
  how.m_cb_download_flash_init_arg = const_cast<char*>(file.c_str());
  how.m_cb_download_flash_init = [](void* path, void*) {
    std::filesystem::remove(static_cast<const char*>(path));
  };
  EXPECT_EQ(session->Download(how), S_DONE);
  EXPECT_TRUE(Stored(*session, 2 * kAddress, large.size()) == large);
}

TEST_F(DownloadTest, FailsWhenAFileChangesOnTheWay) {
  const ScratchFolder folder;
  const std::string file = folder.Write("boot.img", "");
  std::filesystem::resize_file(file, FileLoadUnit::kLargestInMemory + 2);
  const auto session = Start({.packet_length = 1 << 20});
  session->AddImage("boot", kAddress, image);
  ASSERT_EQ(DL_Rom_Load(&session->layout, 1, file.c_str()), S_DONE);
  Burnkit_Download_Arg how{};
  how.m_cb_download_flash_arg = const_cast<char*>(file.c_str());
  how.m_cb_download_flash = [](uint8_t, uint64_t, uint64_t, void* path) {
    std::filesystem::last_write_time(static_cast<const char*>(path), {});
  };
  EXPECT_EQ(session->Download(how), S_BKHND_FILE_IS_UPDATED);
  // The agent has been told, and takes commands again.
  EXPECT_EQ(Burnkit_Disconnect(&session->ft), S_DONE);
  EXPECT_EQ(session->target.Requests(Command::kFinish).size(), 1u);
}

// Its end may come before anything is written, or later. What was whole when it was loaded goes
// out, though somebody builds the next one.
TEST_F(DownloadTest, FailsWhenAnImageWasLoadedWhileItWasCopied) {
  enum Moment { kBeforeAll, kBeforeImages, kBehindImages };
  const std::string half = image.substr(0, 5001);
  const struct {
    std::string loaded, later;
    Moment moment;
    STATUS_E result;
  } kCases[] = {
      {half, image, kBeforeAll, S_BKHND_FILE_IS_UPDATED},
      {half, image, kBeforeImages, S_BKHND_FILE_IS_UPDATED},
      {half, image, kBehindImages, S_BKHND_FILE_IS_UPDATED},
      {half + std::string(4999, '\0'), image, kBeforeAll, S_BKHND_FILE_IS_UPDATED},
      {image, half, kBeforeAll, S_DONE},
      {image, Image(20000, 2), kBeforeAll, S_DONE},
      {image, Image(20000, 2), kBehindImages, S_DONE},
      {image, image, kBeforeImages, S_DONE},
  };
  for (const auto& [loaded, later, moment, expected] : kCases) {
    const ScratchFolder folder;
    const auto session = Start();
    session->AddImage("boot", kAddress, image);
    session->AddImage("system", 2 * kAddress, image);
    ASSERT_EQ(DL_Rom_Load(&session->layout, 2, folder.Write("system.img", loaded).c_str()), S_DONE);
    std::function<void()> go_on = [&] { folder.Write("system.img", later); };
    Burnkit_Download_Arg how{};
    how.m_cb_da_report_arg = moment == kBeforeAll ? &go_on : nullptr;
    how.m_cb_da_report = [](const DA_REPORT*, void* arg) {
      if (arg) (*static_cast<std::function<void()>*>(arg))();
      return 0;
    };
    how.m_cb_download_flash_init_arg = moment == kBeforeImages ? &go_on : nullptr;
    how.m_cb_download_flash_init = [](void* arg, void*) {
      if (arg) (*static_cast<std::function<void()>*>(arg))();
    };
    how.m_cb_download_flash_arg = moment == kBehindImages ? &go_on : nullptr;
    how.m_cb_download_flash = [](uint8_t, uint64_t sent, uint64_t total, void* arg) {
      if (arg && sent == total) (*static_cast<std::function<void()>*>(arg))();
    };
    EXPECT_EQ(session->Download(how), expected);
    const size_t begun = expected != S_DONE && moment == kBeforeAll ? 0 : 2;
    EXPECT_EQ(session->target.Requests(Command::kWriteImage).size(), begun);
    if (expected != S_DONE) continue;
    EXPECT_EQ(Stored(*session, 2 * kAddress, loaded.size()), loaded);
  }
}

TEST_F(DownloadTest, FailsWhenASparseImageHasNoEnd) {
  const std::string sparse =
      simulator::chip::SparseImage{{{simulator::chip::SparseImage::kData, 2, Image(8192)}}}.Bytes();
  for (const size_t missing : {0, 1, 4096}) {
    const auto session = Start();
    const std::string cut = sparse.substr(0, sparse.size() - missing);
    session->AddImage("system", kAddress, cut);
    EXPECT_EQ(session->Download(), missing == 0 ? S_DONE : S_BKHND_FILE_LOAD_FAIL);
  }
}

// Connections share a layout, and a new build comes while one of them is at work.
using SharedLayoutThreads = DownloadTest;

TEST_F(SharedLayoutThreads, IsLoadedAgainForAllThatWait) {
  constexpr std::chrono::seconds kLong(5);
  const ScratchFolder folder;
  const auto first = Start(), second = Start(), third = Start(), stopped = Start();
  first->AddImage("boot", kAddress, image);
  ASSERT_EQ(DL_Rom_Load(&first->layout, 1, folder.Write("boot.img", "old").c_str()), S_DONE);

  struct Meeting {
    std::promise<void> came, go;
    static void Wait(void* arg, void*) {
      static_cast<Meeting*>(arg)->came.set_value();
      static_cast<Meeting*>(arg)->go.get_future().wait();
    }
  };
  Meeting meetings[3];
  const auto start = [&](Session& session, Meeting* meeting) {
    session.arg.m_dl_handle = &first->layout;
    Burnkit_Download_Arg how{};
    how.m_cb_download_flash_init = meeting ? Meeting::Wait : nullptr;
    how.m_cb_download_flash_init_arg = meeting;
    return std::async(std::launch::async, [&session, how] { return session.Download(how); });
  };
  const auto comes = [&](const auto& future) {
    return future.wait_for(kLong) == std::future_status::ready;
  };

  auto old = start(*first, &meetings[0]);
  ASSERT_TRUE(comes(meetings[0].came.get_future()));
  folder.Write("boot.img", image);
  stopped->stop = BOOT_STOP;
  auto stop = start(*stopped, nullptr);
  EXPECT_TRUE(comes(stop));
  auto one = start(*second, &meetings[1]), other = start(*third, &meetings[2]);
  meetings[0].go.set_value();
  EXPECT_TRUE(comes(meetings[1].came.get_future()) && comes(meetings[2].came.get_future()))
      << "one after the other";
  meetings[1].go.set_value();
  meetings[2].go.set_value();
  EXPECT_EQ(stop.get(), S_STOP);
  for (auto* const download : {&old, &one, &other}) EXPECT_EQ(download->get(), S_DONE);
  EXPECT_EQ(Stored(*first, kAddress, 3), "old");
  EXPECT_EQ(Stored(*second, kAddress, image.size()), image);
  EXPECT_EQ(Stored(*third, kAddress, image.size()), image);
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
    EXPECT_EQ(session->ft->m_sec_handle.onReadbackWillBegin(), S_DONE) << "without a file";
    session->ft->m_sec_handle.SetAuthHandle(&auth);
    EXPECT_EQ(session->ft->m_sec_handle.onReadbackWillBegin(), expected) << name;

    // A boot loader names its customer in one of its header blocks.
    std::string boot_loader = "xxMMM\x01" + std::string("\x2C\0\x08\0\0\0\0\0", 8) + name;
    boot_loader.resize(100);
    session->AddImage("PRELOADER", 0, boot_loader);
    session->layout.m_rom_list[1].m_rom_type = SV5_BL_BIN;
    EXPECT_EQ(session->ft->m_sec_handle.onDownloadWillBegin(session->layout), expected) << name;
  }
}

}  // namespace
}  // namespace burnkit
