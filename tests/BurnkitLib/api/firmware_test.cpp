// A whole firmware onto a blank device, from each form of layout, and what keeps it from there.
#include <gmock/gmock.h>

#include <filesystem>
#include <functional>
#include <future>
#include <thread>

#include "BurnkitLib/session.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::Command;
using chip::Image;
using chip::SparseImage;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Partition = std::tuple<std::string, uint64_t, uint64_t>;

constexpr uint64_t kMiB = 1 << 20;
constexpr uint64_t kUserArea = 8192 * kMiB;
constexpr uint64_t kReserved = 16 * kMiB + 0x80000;

chip::Options Blank(uint64_t user_area = kUserArea) {
  chip::Options options{.dram = {.is_up = false}};
  options.partition_sizes[EMMC_PART_USER] = user_area;
  return options;
}

std::vector<Partition> TableOf(Session& session) {
  std::vector<PART_INFO> infos(128);
  uint32_t count = 0;
  Burnkit_ReadPartitionCount(session.ft, &count);
  Burnkit_ReadPartitionInfo(session.ft, infos.data(), 128);
  std::vector<Partition> table;
  for (const PART_INFO& info : std::span(infos).first(count))
    table.emplace_back(info.name, info.begin_addr, info.length);
  return table;
}

bool HasWritten(const Session& session) {
  return std::ranges::any_of(session.target.Requests(), [](const chip::Request& request) {
    return std::ranges::count(
               std::array{Command::kWriteBootLoaders, Command::kWriteGpt, Command::kWritePmt,
                          Command::kWriteImage, Command::kWriteData, Command::kFormat},
               request.command) != 0;
  });
}

class FirmwareTest : public testing::Test {
 protected:
  FirmwareTest() {
    folder.Write("preloader.bin", preloader.Bytes());
    folder.Write("boot.img", boot);
    folder.Write("system.img", system.Bytes());
  }

  STATUS_E Load(DL_HANDLE* dl, const std::string& name, const std::string& text) {
    const std::string path = folder.Write(name, text);
    const STATUS_E result = DL_LoadScatter(dl, path.c_str(), nullptr);
    return result != S_DONE ? result : DL_AutoLoadRomImages(dl, path.c_str());
  }
  STATUS_E LoadPackage(DL_HANDLE* dl) {
    return DL_LoadSCIScatter(dl, folder.Write("firmware.sci", package.Bytes()).c_str());
  }
  static STATUS_E Connect(Session& session) {
    session.arg.m_storage_type = HW_STORAGE_EMMC;
    return session.Connect();
  }
  // With the YAML layout.
  std::unique_ptr<Session> Connected(chip::Options options = Blank()) {
    auto session = std::make_unique<Session>(options);
    EXPECT_EQ(Load(&session->layout, "layout.txt", layout.Text()), S_DONE);
    EXPECT_EQ(Connect(*session), S_DONE);
    return session;
  }
  void ExpectFirmware(Session& session) {
    const std::string loader = preloader.Bytes(), expanded = system.Expanded();
    EXPECT_EQ(session.target.DramSettings(), preloader.emi_records[0] + preloader.emi_records[1]);
    EXPECT_EQ(session.target.Storage(EMMC_PART_BOOT1).Read(0, loader.size()), loader);
    EXPECT_EQ(session.target.Storage(EMMC_PART_USER).Read(kMiB, boot.size()), boot);
    EXPECT_EQ(session.target.Storage(EMMC_PART_USER).Read(2 * kMiB, expanded.size()), expanded);
    EXPECT_EQ(session.target.Table().Get().mirror, session.target.Table().Get().main);
  }

  const ScratchFolder folder;
  const chip::Preloader preloader;
  const std::string boot = Image(20 * 512);
  const SparseImage system{{{SparseImage::kData, 1, Image(1004, 2)},
                            {SparseImage::kGap, 100},
                            {SparseImage::kFill, 50, "abcd"},
                            {SparseImage::kData, 3, Image(3 * 1004, 3)}},
                           1004};  // which makes its file whole sectors long, as a package needs it
  chip::Layout layout{.partitions = {{"BOOTIMG", "boot.img", kMiB},
                                     {"ANDROID", "system.img", kMiB},
                                     {"USRDATA", "NONE", kMiB}},
                      .preloader = "preloader.bin",
                      .has_gpt = true};
  const std::string blocks[2] = {Image(1024, 8), Image(9216, 9)};
  chip::Package package{
      preloader.Bytes(),
      {{"boot", kMiB, {{kMiB, boot}}},
       {"system", kMiB, {{2 * kMiB, system.Bytes()}}},
       {"data", kMiB, {{3 * kMiB, blocks[0]}, {3 * kMiB + 4096, blocks[1]}}, true},
       {"flashinfo", 16 * kMiB, {{0xFFFF0084, ""}}},
       {"sgpt", 0x80000, {{0xFFFF0004, ""}}}}};
};

TEST_F(FirmwareTest, GoesOntoABlankDeviceWithAGpt) {
  const auto session = Connected();
  uint32_t count = 1;
  EXPECT_EQ(Burnkit_ReadPartitionCount(session->ft, &count), S_DL_READ_PT_FAIL);
  EXPECT_EQ(count, 0u);
  DL_SetChecksumEnable(&session->layout, 1);
  Burnkit_Download_Arg how{};
  how.m_cb_checksum = [](uint8_t, uint64_t verified, uint64_t total, void*) {
    EXPECT_EQ(verified, total);
  };
  ASSERT_EQ(session->Download(how), S_DONE);
  ExpectFirmware(*session);
  EXPECT_EQ(session->target.Requests(Command::kVerifyImage).at(1).at(3), system.Expanded().size());

  // What the device has kept is read anew, and left alone.
  ASSERT_EQ(Burnkit_Disconnect(&session->ft), S_DONE);
  session->target.Restart();
  ASSERT_EQ(Connect(*session), S_DONE);
  EXPECT_THAT(TableOf(*session),
              ElementsAre(Partition{"BOOTIMG", kMiB, kMiB}, Partition{"ANDROID", 2 * kMiB, kMiB},
                          Partition{"USRDATA", 3 * kMiB, kUserArea - 3 * kMiB - kReserved},
                          Partition{"flashinfo", kUserArea - kReserved, 16 * kMiB}));
  ASSERT_EQ(session->Download(), S_DONE);
  EXPECT_THAT(session->target.Requests(Command::kWriteGpt),
              ElementsAre(ElementsAre(1, 4), ElementsAre(0, 4)));
}

TEST_F(FirmwareTest, GoesThereFromATextLayoutWithAPmt) {
  Session session(Blank());
  folder.Write("preloader.map", "fits by its name, comes later, and is no boot loader");
  ASSERT_EQ(Load(&session.layout, "qx2690_scatter_emmc.txt", layout.ScatterText()), S_DONE);
  ASSERT_EQ(Connect(session), S_DONE);
  DL_SetChecksumEnable(&session.layout, 1);
  ASSERT_EQ(session.Download(), S_DONE);
  ExpectFirmware(session);
  ASSERT_EQ(session.Download(), S_DONE);
  EXPECT_THAT(session.target.Requests(Command::kWritePmt),
              ElementsAre(ElementsAre(5, 0), ElementsAre(5, 1)));
  EXPECT_THAT(
      TableOf(session),
      ElementsAre(Partition{"PRELOADER", 0, 13 * kMiB}, Partition{"BOOTIMG", 13 * kMiB, kMiB},
                  Partition{"ANDROID", 14 * kMiB, kMiB},
                  Partition{"USRDATA", 15 * kMiB, kUserArea + (12 - 15 - 21) * kMiB},
                  Partition{"__NODL_BMTPOOL", 0xFFFF00A8, 21 * kMiB}));
}

TEST_F(FirmwareTest, GoesThereFromAPackageWithASuperPartition) {
  Session session(Blank());
  session.target.Storage(EMMC_PART_USER).Write(3 * kMiB + 2048, "between the blocks");
  ASSERT_EQ(LoadPackage(&session.layout), S_DONE);
  ASSERT_EQ(Connect(session), S_DONE);
  std::vector<std::pair<uint64_t, uint64_t>> progress;
  Burnkit_Download_Arg how{};
  how.m_cb_download_flash_arg = &progress;
  how.m_cb_download_flash = [](uint8_t, uint64_t sent, uint64_t total, void* arg) {
    static_cast<decltype(progress)*>(arg)->emplace_back(sent, total);
  };
  ASSERT_EQ(session.Download(how), S_DONE);
  ExpectFirmware(session);
  const std::string data = blocks[0] + std::string(3072, '\0') + blocks[1];
  EXPECT_EQ(session.target.Storage(EMMC_PART_USER).Read(3 * kMiB, data.size()), data);
  EXPECT_THAT(TableOf(session),
              ElementsAre(Partition{"boot", kMiB, kMiB}, Partition{"system", 2 * kMiB, kMiB},
                          Partition{"data", 3 * kMiB, kMiB},
                          Partition{"flashinfo", kUserArea - kReserved, 16 * kMiB}));
  const uint64_t total = boot.size() + 4096 + 10240;
  EXPECT_TRUE(std::ranges::is_sorted(progress));
  EXPECT_EQ(progress.front().second, total);
  EXPECT_EQ(progress.back(), std::pair(total, total));

  Burnkit_Download_Result result;
  how.m_dl_handle = &session.layout;
  EXPECT_EQ(Burnkit_PostDownload(session.ft, &how, &result), S_DONE);
  EXPECT_EQ(DL_Rom_SetEnableAttrByRomName(&session.layout, "data", 0), S_DONE);
  EXPECT_EQ(Burnkit_PostDownload(session.ft, &how, &result), S_DONE);
  DL_Rom_SetEnableAttrByRomName(&session.layout, "data", 1);
  std::filesystem::last_write_time(folder / "firmware.sci", {});
  EXPECT_EQ(Burnkit_PostDownload(session.ft, &how, &result), S_BKHND_FILE_IS_UPDATED);
  EXPECT_EQ(session.Download(), S_BKHND_FILE_IS_UPDATED);
  EXPECT_THAT(session.target.Requests(Command::kFormat), SizeIs(2));

  // New ones with the same time and length, of which only an image or a name differs. The sleep
  // lets the file system's clock tick.
  for (std::string* const part :
       {&package.partitions[0].blocks[0].bytes, &package.partitions[1].name}) {
    ASSERT_EQ(LoadPackage(&session.layout), S_DONE);
    const auto time = std::filesystem::last_write_time(folder / "firmware.sci");
    (*part)[0] ^= 0x20;
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    folder.Write("firmware.sci", package.Bytes());
    std::filesystem::last_write_time(folder / "firmware.sci", time);
    EXPECT_EQ(session.Download(), S_BKHND_FILE_IS_UPDATED);
  }
}

// A module with a second flash, whose caller leaves the storage at 0: that is a NOR.
TEST_F(FirmwareTest, GoesWhollyToTheStorageOfItsLayout) {
  chip::Options with_nor = Blank(), with_nand = Blank();
  with_nor.nor_blocks.assign(35, 0x10000);
  with_nand.nand_ids = {0xEC, 0xA1};
  for (const chip::Options& options : {with_nor, with_nand}) {
    for (const bool is_package : {false, true}) {
      Session session(options);
      ASSERT_EQ(is_package ? LoadPackage(&session.layout)
                           : Load(&session.layout, "qx2690_emmc.txt", layout.ScatterText()),
                S_DONE);
      ASSERT_EQ(session.Connect(), S_DONE);
      session.target.Table().Set({chip::kAck, std::string(96, 'x')});
      EXPECT_THAT(TableOf(session), SizeIs(1));  // the other flash's
      const size_t before = session.target.Requests().size();
      session.layout.m_general_setting.skip_pmt_operate = true;
      ASSERT_EQ(session.Download(), S_DONE);
      session.target.Table().Set({});
      EXPECT_THAT(TableOf(session), IsEmpty());
      session.layout.m_general_setting.skip_pmt_operate = false;
      ASSERT_EQ(session.Download(), S_DONE);
      ExpectFirmware(session);
      EXPECT_THAT(TableOf(session),
                  Contains(is_package ? Partition{"data", 3 * kMiB, kMiB}
                                      : Partition{"USRDATA", 15 * kMiB, kUserArea - 24 * kMiB}));
      const std::vector<chip::Request> requests = session.target.Requests();
      for (const chip::Request& request : std::span(requests).subspan(before)) {
        const Command command = request.command;
        EXPECT_FALSE(command == Command::kReadNorTable || command == Command::kReadNandTable ||
                     command == Command::kWriteNorPmt || command == Command::kWriteNandPmt ||
                     (command == Command::kFormat && request.arguments[0] != HW_STORAGE_EMMC));
      }
    }
  }
}

TEST_F(FirmwareTest, WritesNothingOfALayoutForAnotherStorage) {
  layout.storage = "NAND";
  for (const auto& [name, text, expected] :
       {std::tuple("layout.txt", layout.Text(), S_STORAGE_NOT_MATCH),
        std::tuple("qx2690_nand.txt", layout.ScatterText(), S_STORAGE_NOT_MATCH),
        std::tuple("qx2690.txt", layout.ScatterText(), S_DONE)}) {
    Session session(Blank());
    ASSERT_EQ(Load(&session.layout, name, text), S_DONE);
    ASSERT_EQ(Connect(session), S_DONE);
    EXPECT_EQ(session.Download(), expected) << name;
    EXPECT_EQ(HasWritten(session), expected == S_DONE) << name;
  }
}

TEST_F(FirmwareTest, WritesNoTableWhosePartitionsOverlap) {
  std::string text = layout.Text();
  const std::string size = "partition_size: 0x100000";  // that of BOOTIMG comes first
  text.replace(text.find(size), size.size(), "partition_size: 0x100001");
  Session session(Blank());
  ASSERT_EQ(Load(&session.layout, "layout.txt", text), S_DONE);
  ASSERT_EQ(Connect(session), S_DONE);
  EXPECT_EQ(session.Download(), S_DL_LOAD_REGION_IS_OVERLAP);
  EXPECT_FALSE(HasWritten(session));
  session.layout.m_general_setting.skip_pmt_operate = true;
  EXPECT_EQ(session.Download(), S_DONE);

  // The table's own place isn't in the table.
  const std::string name = "partition_name: BOOTIMG";
  text.replace(text.find(name), name.size(), "partition_name: PGPT");
  ASSERT_EQ(Load(&session.layout, "layout.txt", text), S_DONE);
  EXPECT_EQ(session.Download(), S_DONE);
  EXPECT_THAT(session.target.Requests(Command::kWriteGpt), SizeIs(2));
}

TEST_F(FirmwareTest, WritesNothingOfWhatDoesNotFit) {
  const SparseImage huge{{{SparseImage::kGap, 2048}}};  // 8 MiB
  const uint64_t room = 3 * kMiB + kReserved + 8 * kMiB;
  folder.Write("data.img", huge.Bytes());
  layout.partitions[2].file_name = "data.img";
  for (const uint64_t user_area : {room - 1, 3 * kMiB + kReserved - 1, room}) {
    const auto session = Connected(Blank(user_area));
    session->layout.m_general_setting.skip_pmt_operate = user_area == room - 1;
    EXPECT_EQ(session->Download(), user_area == room ? S_DONE : S_NOT_ENOUGH_STORAGE_SPACE);
    EXPECT_EQ(HasWritten(*session), user_area == room);
  }
  package.partitions[2].blocks[1].address = 11 * kMiB - 8704;
  Session session(Blank(room));
  ASSERT_EQ(LoadPackage(&session.layout), S_DONE);
  ASSERT_EQ(Connect(session), S_DONE);
  EXPECT_EQ(session.Download(), S_NOT_ENOUGH_STORAGE_SPACE);
  EXPECT_FALSE(HasWritten(session));
}

TEST_F(FirmwareTest, RewritesJustTheTablesThatNeedIt) {
  const auto session = Connected();
  ASSERT_EQ(session->Download(), S_DONE);
  const std::string good = session->target.Table().Get().main;
  std::string renamed = good, moved = good;
  renamed[0] = 'x';
  moved[64] = 1;
  const std::pair<chip::PartitionTable, std::vector<uint64_t>> kCases[] = {
      {{6, good}, {}},
      {{6, renamed}, {1, 0}},
      {{2, good}, {1}},
      {{4, good}, {0}},
      {{1, moved}, {1, 0}},
      {{1, ""}, {1, 0}},
      {{1, good + "odd"}, {1, 0}},
      {{1, std::string(129 * 88, 'x')}, {1, 0}},
      {{chip::kAck, std::string(96, 'x')}, {1, 0}},
  };
  for (const auto& [table, mirrors] : kCases) {
    session->target.Table().Set(table);
    const size_t before = session->target.Requests(Command::kWriteGpt).size();
    ASSERT_EQ(session->Download(), S_DONE);
    std::vector<uint64_t> written;
    for (const auto& request : session->target.Requests(Command::kWriteGpt))
      written.push_back(request[0]);
    EXPECT_EQ(std::vector(written.begin() + before, written.end()), mirrors) << table.main.size();
  }
}

TEST_F(FirmwareTest, EndsWithTheReasonWhenTheAgentRefuses) {
  const std::string refusal = chip::Refusal(S_DA_INVALID_RANGE);
  const std::tuple<Command, int, std::string, STATUS_E> kCases[] = {
      {Command::kRemarkBadBlocks, 0, "\x5A\x32\xA5", S_DA_NAND_BAD_BLOCK},
      {Command::kRemarkBadBlocks, 0, "\x5A\x32\x96", S_DONE},
      {Command::kWriteBootLoaders, 1, refusal.substr(1), S_DA_INVALID_RANGE},
      {Command::kWriteBootLoaders, 3, refusal, S_DA_INVALID_RANGE},
      {Command::kWriteBootLoaders, 6, refusal, S_DA_INVALID_RANGE},
      {Command::kWritePmt, 3, "\x5A", S_DL_WRITE_PT_FAIL},    // it has had enough after two records
      {Command::kWritePmt, 8, refusal, S_DA_INVALID_RANGE},   // the end of the mirror
      {Command::kWritePmt, 17, refusal, S_DA_INVALID_RANGE},  // and of the main table
  };
  for (const auto& [command, answer, instead, expected] : kCases) {
    Session session(Blank());
    ASSERT_EQ(Load(&session.layout, "qx2690_emmc.txt", layout.ScatterText()), S_DONE);
    ASSERT_EQ(Connect(session), S_DONE);
    session.target.Spoil(command, answer, {.instead = instead});
    EXPECT_EQ(session.Download(), expected) << static_cast<int>(command) << ' ' << answer;
    EXPECT_EQ(session.target.Requests(Command::kWriteImage).empty(), expected != S_DONE);
    if (answer < 8) continue;
    session.target.Table().Set({});
    EXPECT_THAT(TableOf(session), IsEmpty());  // it isn't taken for written
  }
}

TEST_F(FirmwareTest, ABootLoaderAloneLeavesTheTable) {
  const auto session = Connected();
  for (const uint16_t index : {1, 2}) DL_Rom_SetEnableAttr(&session->layout, index, 0);
  ASSERT_EQ(session->Download(), S_DONE);
  EXPECT_THAT(session->target.Requests(Command::kWriteBootLoaders), SizeIs(1));
  EXPECT_THAT(session->target.Requests(Command::kReadTable), IsEmpty());
}

TEST_F(FirmwareTest, RefusesBootLoadersThatWouldBeLeftOutOrAreForAnotherChip) {
  const auto session = Connected();
  std::vector<RomFile>& roms = session->layout.m_rom_list;
  RomFile second = roms[0];
  second.m_name = "DSP_BL";
  second.m_part_id = EMMC_PART_BOOT2;
  second.m_bl_headers.m_check_config = {1, 1, "QX2690_S01", ""};
  roms.insert(roms.begin() + 1, second);
  EXPECT_EQ(session->Download(), S_DA_DSPBL_CHECK_PLATFORM_FAILED);
  roms[1].m_bl_headers.m_check_config->m_platform_id = "QX2690_S00, and on";
  roms[0].m_enable = false;
  EXPECT_EQ(session->Download(), S_INVALID_ARGUMENTS);
  roms[0].m_enable = true;
  roms[1].m_part_id = EMMC_PART_UNKNOWN;  // it would join the first one
  EXPECT_EQ(session->Download(), S_DL_SCAT_INCORRECT_FORMAT);
  EXPECT_FALSE(HasWritten(*session));
  roms[1].m_part_id = EMMC_PART_BOOT2;
  EXPECT_EQ(session->Download(), S_DONE);
}

TEST_F(FirmwareTest, WritesNothingWhenALargeImageHasGone) {
  const std::string large = folder.Write("data.img", "");
  std::filesystem::resize_file(large, FileLoadUnit::kLargestInMemory + 2);
  layout.partitions.back() = {"USRDATA", "data.img", 64 * kMiB};
  const auto session = Connected();
  std::filesystem::remove(large);
  EXPECT_EQ(session->Download(), S_BKHND_FILE_LOAD_FAIL);
  EXPECT_FALSE(HasWritten(*session));
}

TEST_F(FirmwareTest, TellsWhatTheLayoutWouldBeOnThisTarget) {
  const auto session = Connected();
  uint32_t count = 0;
  ROM_INFO infos[5], own;
  uint64_t reserved = 0;
  ASSERT_EQ(Burnkit_RomGetCount(session->ft, &session->layout, &count, 0), S_DONE);
  EXPECT_EQ(count, 4u);
  EXPECT_EQ(Burnkit_RomGetInfoAll(session->ft, &session->layout, infos, 5, 0),
            S_DL_LOAD_REGION_NOT_FOUND);
  ASSERT_EQ(Burnkit_RomGetInfoAll(session->ft, &session->layout, infos, 4, 0), S_DONE);
  EXPECT_EQ(infos[3].begin_addr, kUserArea - kReserved);
  DL_Rom_GetInfo(&session->layout, 3, &own);
  EXPECT_EQ(own.partition_size, kUserArea - 3 * kMiB - kReserved);
  EXPECT_EQ(Burnkit_GetReservedRomSize(session->ft, &session->layout, &reserved), S_DONE);
  EXPECT_EQ(reserved, kReserved);
}

// A download holds the layout to its end.
TEST_F(FirmwareTest, TellsThePartitionsWhileOthersDownloadTheLayout) {
  const auto session = Connected();
  uint32_t count = 0;
  uint64_t reserved = 0;
  ASSERT_EQ(Burnkit_RomGetCount(session->ft, &session->layout, &count, 0), S_DONE);
  const rwlock_read_sentry download(session->layout.m_rwlock);
  EXPECT_EQ(Burnkit_RomGetCount(session->ft, &session->layout, &count, 0), S_DONE);
  EXPECT_EQ(count, 4u);
  EXPECT_EQ(Burnkit_GetReservedRomSize(session->ft, &session->layout, &reserved), S_DONE);
}

using FirmwareThreads = FirmwareTest;

TEST_F(FirmwareThreads, WritesNoTableAfterAReadThatBrokeOff) {
  for (const bool is_stopped : {false, true}) {
    for (int answer = 0; answer < 3; ++answer) {
      const auto session = Connected();
      session->target.Table().Set({1, std::string(88, 'x')});
      session->target.Spoil(Command::kReadTable, answer, {.instead = "", .hang_up = !is_stopped});
      const std::jthread caller([&](std::stop_token done) {
        while (!done.stop_requested() && session->target.Requests(Command::kReadTable).empty()) {
          std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        if (is_stopped) std::atomic_ref(session->stop) = BOOT_STOP;
      });
      EXPECT_EQ(session->Download(), is_stopped ? S_STOP : S_DL_READ_PT_FAIL) << answer;
      EXPECT_THAT(session->target.Requests(Command::kWriteGpt), IsEmpty());
    }
  }
}

TEST_F(FirmwareThreads, TwoDevicesOfOneLayoutEachGetTheirOwnTable) {
  const uint64_t sizes[] = {kUserArea, kUserArea / 2};
  DL_HANDLE shared;
  ASSERT_EQ(Load(&shared, "layout.txt", layout.Text()), S_DONE);
  Session sessions[] = {Session(Blank(sizes[0])), Session(Blank(sizes[1]))};
  {
    std::vector<std::jthread> threads;
    for (Session& session : sessions) {
      threads.emplace_back([&] {
        session.arg.m_dl_handle = &shared;
        ASSERT_EQ(Connect(session), S_DONE);
        EXPECT_EQ(session.Download(), S_DONE);
      });
    }
  }
  for (int i = 0; i < 2; ++i) {
    ExpectFirmware(sessions[i]);
    const std::string records = sessions[i].target.Table().Get().main;
    PART_INFO last{};
    records.copy(reinterpret_cast<char*>(&last), sizeof(last), 2 * sizeof(last));
    EXPECT_EQ(last.length, sizes[i] - 3 * kMiB - kReserved);
  }
  EXPECT_EQ(shared.m_rom_list.back().m_partition_size, kMiB);
}

// On a factory line somebody is always downloading.
TEST_F(FirmwareThreads, TellOfTheirLayoutWhileAnotherDeviceGetsIt) {
  const auto busy = Connected(), asking = Connected(Blank(kUserArea / 2));
  const auto ask = [&] {
    ROM_INFO infos[4]{};
    EXPECT_EQ(Burnkit_RomGetInfoAll(asking->ft, &busy->layout, infos, 4, 0), S_DONE);
    return infos[3].begin_addr;
  };
  std::future<uint64_t> answer;
  const std::function<bool()> is_answered = [&] {
    answer = std::async(std::launch::async, ask);
    return answer.wait_for(std::chrono::seconds(10)) == std::future_status::ready;
  };
  Burnkit_Download_Arg how{};
  how.m_cb_da_report_arg = const_cast<std::function<bool()>*>(&is_answered);
  how.m_cb_da_report = [](const DA_REPORT*, void* is_answered) -> int {
    return !(*static_cast<const std::function<bool()>*>(is_answered))();
  };
  EXPECT_EQ(busy->Download(how), S_DONE);
  EXPECT_EQ(answer.get(), kUserArea / 2 - kReserved);
}

}  // namespace
}  // namespace burnkit
