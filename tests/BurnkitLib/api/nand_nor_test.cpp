// Whole firmwares onto NAND and NOR flash.
#include <gmock/gmock.h>

#include "BurnkitLib/flash_session.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::Command;
using chip::Image;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr uint64_t kMiB = 1 << 20;
constexpr uint64_t kPage = 2048, kWholePage = 2112, kBlock = 64 * kPage;

class NandNorTest : public testing::Test {
 protected:
  void Load(Session& session, const chip::Layout& layout) {
    folder.Write("preloader.bin", preloader);
    const std::string path = folder.Write("layout.txt", layout.Text());
    ASSERT_EQ(DL_LoadScatter(&session.layout, path.c_str(), nullptr), S_DONE);
    ASSERT_EQ(DL_AutoLoadRomImages(&session.layout, path.c_str()), S_DONE);
  }
  static std::string ReadBack(Session& session, uint32_t storage_type, uint64_t address,
                              uint64_t length, uint32_t flag = NUTL_READ_PAGE_ONLY) {
    std::string data(flag == NUTL_READ_PAGE_SPARE ? length / kPage * kWholePage : length, '\0');
    RB_HANDLE list;
    list.Append_ReadToBuf(address, length, reinterpret_cast<uint8_t*>(data.data()), data.size());
    list.m_rb_list[0].m_read_flag = flag;
    Burnkit_Readback_Arg arg{};
    arg.m_storage_type = storage_type;
    arg.m_rb_handle = &list;
    Burnkit_Readback_Result result;
    EXPECT_EQ(Burnkit_Readback(session.ft, &arg, &result), S_DONE);
    return data;
  }
  // An image of three packets.
  std::unique_ptr<Session> WithYaffsImage() {
    auto session = ConnectedTo(HW_STORAGE_NAND);
    session->AddImage("system", kMiB, yaffs);
    session->layout.m_rom_list[1].m_rom_type = YAFFS_IMG;
    session->layout.m_checksum_level = 2;
    return session;
  }

  ScratchFolder folder;
  const std::string preloader = chip::Preloader{}.Bytes();
  const std::string yaffs = Image(25 * kWholePage, 2);
};

TEST_F(NandNorTest, AFirmwareGoesAroundBadBlocks) {
  const std::string boot = Image(kMiB + 3 * kPage), ftl = Image(kMiB + 5 * kPage, 3);
  folder.Write("boot.img", boot);
  folder.Write("system.img", yaffs);
  folder.Write("data.img", ftl);
  const auto session = ConnectedTo(HW_STORAGE_NAND);
  Load(*session, {.partitions = {{"boot", "boot.img", 2 * kMiB},
                                 {"cache", "NONE", kMiB},
                                 {"system", "system.img", kMiB, "YAFFS_IMG"},
                                 {"data", "data.img", 2 * kMiB, "FTL20_IMG"}},
                  .preloader = "preloader.bin",
                  .storage = "NAND"});
  DL_SetChecksumLevel(&session->layout, 3);
  std::string told;
  Burnkit_Download_Arg how{};
  how.m_nand_write_param = 2;
  how.m_cb_download_flash_arg = how.m_cb_security_post_process_notify_arg = &told;
  how.m_cb_checksum_init_arg = &told;
  how.m_cb_download_flash = [](uint8_t percent, uint64_t, uint64_t, void* text) {
    *static_cast<std::string*>(text) += std::to_string(percent) + ' ';
  };
  how.m_cb_security_post_process_notify = [](void* text) {
    *static_cast<std::string*>(text) += "security ";
  };
  how.m_cb_checksum_init = [](void* text, const char* name) {
    *static_cast<std::string*>(text) += name;
  };
  ASSERT_EQ(session->Download(how), S_DONE);
  EXPECT_EQ(told, "50 100 security bootsystemdata");

  EXPECT_TRUE(session->target.Storage(EMMC_PART_BOOT1).Read(0, preloader.size()) == preloader);
  EXPECT_TRUE(ReadBack(*session, HW_STORAGE_NAND, kMiB, boot.size()) == boot);
  EXPECT_TRUE(ReadBack(*session, HW_STORAGE_NAND, 4 * kMiB, 25 * kPage, NUTL_READ_PAGE_SPARE) ==
              yaffs);
  EXPECT_TRUE(ReadBack(*session, HW_STORAGE_NAND, 5 * kMiB, ftl.size()) == ftl);
  EXPECT_TRUE(session->target.NandFlash().ReadPhysical(1023 * 64, kPage) ==
              boot.substr(64 * kPage, kPage));

  const auto list = session->target.Requests(Command::kListNandImages).at(0);
  EXPECT_THAT(std::vector(list.begin(), list.begin() + 7),
              ElementsAre(0xA5, 0xA5, 0xA5, 4, 3, 0, 0xFFFFFFFF));
  const uint64_t rest = 128 * kMiB - 2 * 0x20000 - 5 * kMiB;  // but for the table's two blocks
  EXPECT_THAT(std::vector(list.end() - 6, list.end()),
              ElementsAre(1, 5 * kMiB, 5 * kMiB + ftl.size() - 1, 0, rest, FTL20_IMG));
  const auto write = session->target.Requests(Command::kWriteNandImages).at(0);
  EXPECT_THAT(std::vector(write.begin(), write.begin() + 4),
              ElementsAre(0x100000, 21120, 0x100800, 2));
  EXPECT_THAT(session->target.Requests(Command::kWriteNandPmt), SizeIs(2));
}

TEST_F(NandNorTest, WritesNothingOfAnImageThatWouldArriveAsAnother) {
  folder.Write("whole.img", yaffs);
  folder.Write("cut.img", yaffs.substr(2));
  for (const auto& [file, type, expected] :
       {std::tuple("whole.img", "YAFFS2_IMG", S_DL_SCAT_INCORRECT_FORMAT),
        std::tuple("cut.img", "YAFFS_IMG", S_BK_NAND_READLEN_NOT_PAGE_ALIGNMENT),
        std::tuple("cut.img", "UBI_IMG", S_DONE)}) {
    const auto session = ConnectedTo(HW_STORAGE_NAND);
    Load(*session, {.partitions = {{"system", file, kMiB, type}},
                    .preloader = "preloader.bin",
                    .storage = "NAND"});
    EXPECT_EQ(session->Download(), expected) << type;
    EXPECT_EQ(session->target.Requests(Command::kWriteBootLoaders).empty(), expected != S_DONE);
  }
}

TEST_F(NandNorTest, ANandPacketIsSentFourTimesAtMost) {
  const std::string kDamaged = chip::Refusal(S_DA_UART_GET_CHKSUM_MSB_TIMEOUT);
  const auto session = WithYaffsImage();
  session->target.Spoil(Command::kPacket, 0, {.instead = kDamaged, .times = 3});
  session->target.Spoil(Command::kPacket, 4, {.instead = kDamaged, .times = 3});
  EXPECT_EQ(session->Download(), S_DONE);
  EXPECT_TRUE(session->target.NandFlash().ReadLogical(kMiB / kPage, 25, kWholePage) == yaffs);
  session->target.Spoil(Command::kPacket, 1, {.instead = kDamaged, .times = 4});
  EXPECT_EQ(session->Download(), S_BK_NFB_DOWNLOAD_CODE_FAIL);
  EXPECT_EQ(session->Download(), S_DONE);  // the agent has been told
}

TEST_F(NandNorTest, ErasesTheBlocksThatStandInForBadOnes) {
  const auto session = ConnectedTo(HW_STORAGE_NAND);
  const std::string image = Image(3 * kBlock);
  session->AddImage("data", 8 * kBlock, image);
  ASSERT_EQ(session->Download(), S_DONE);
  Burnkit_Format_Arg arg{};
  arg.m_storage_type = HW_STORAGE_NAND;
  arg.m_format_addr = 9 * kBlock;  // a bad one
  arg.m_format_length = kBlock;
  FormatStatisticsReport_T statistics;
  ASSERT_EQ(Burnkit_Format(session->ft, &arg, &statistics), S_DONE);
  EXPECT_TRUE(ReadBack(*session, HW_STORAGE_NAND, 8 * kBlock, 3 * kBlock) ==
              image.substr(0, kBlock) + std::string(kBlock, '\xFF') + image.substr(2 * kBlock));
}

TEST_F(NandNorTest, TellsWhyANandDownloadEnds) {
  constexpr STATUS_E kFailed = S_BK_NFB_DOWNLOAD_CODE_FAIL;
  const std::string kRefusal = chip::Refusal(S_DA_NAND_BAD_BLOCK);
  const struct {
    Command command;
    int answer;
    std::string instead;
    STATUS_E result;
  } kCases[] = {
      {Command::kListNandImages, 1, kRefusal, S_DA_NAND_BAD_BLOCK},
      {Command::kListNandImages, 0, chip::Refusal(S_DONE), S_BK_SET_DOWNLOAD_BLOCK_FAIL},
      {Command::kWriteNandImages, 2, kRefusal, S_DA_NAND_BAD_BLOCK},
      {Command::kWriteNandImages, 3, kRefusal, kFailed},
      {Command::kWriteNandImages, 4, chip::Join({{512, 4}}), kFailed},
      {Command::kWriteNandImages, 4, chip::Join({{4096, 4}}), S_BK_NAND_READLEN_NOT_PAGE_ALIGNMENT},
      {Command::kPacket, 1, kRefusal, S_DA_NAND_BAD_BLOCK},
      {Command::kPacket, 1, chip::Refusal(S_DONE), kFailed},
      {Command::kWriteNandImages, 5, "\xA5", kFailed},
      {Command::kWriteNandImages, 10, "\xA5\x12\x34", kFailed},  // the verdict on its sum
  };
  for (const auto& [command, answer, instead, result] : kCases) {
    const auto session = WithYaffsImage();
    session->target.Spoil(command, answer, {.instead = instead});
    EXPECT_EQ(session->Download(), result) << static_cast<int>(command) << ' ' << answer;
  }
}

TEST_F(NandNorTest, AStopLeavesTheAgentInStep) {
  for (const uint32_t storage : {HW_STORAGE_NAND, HW_STORAGE_NOR}) {
    const auto session = storage == HW_STORAGE_NAND ? WithYaffsImage() : ConnectedTo(storage);
    if (storage == HW_STORAGE_NOR) session->AddImage("system", kMiB, yaffs);
    Burnkit_Download_Arg how{};
    how.m_cb_download_flash_arg = &session->stop;
    how.m_cb_download_flash = [](uint8_t, uint64_t, uint64_t, void* stop) {
      *static_cast<int*>(stop) = BOOT_STOP;
    };
    EXPECT_EQ(session->Download(how), S_STOP);
    session->stop = 0;
    EXPECT_EQ(session->Download(), S_DONE);
  }
}

TEST_F(NandNorTest, TheImageListDependsOnTheChip) {
  constexpr uint64_t kHigh = uint64_t{1} << 32;
  chip::Options options = ChipWith(HW_STORAGE_NAND);
  options.nand.blocks = 1 << 16;
  options.nand_list = {true, true, true};
  const auto session = ConnectedTo(HW_STORAGE_NAND, options);
  const std::string image = Image(kPage);
  session->AddImage("mbr", kHigh, image);
  EXPECT_EQ(session->Download(), S_NOT_ENOUGH_STORAGE_SPACE);
  EXPECT_THAT(session->target.Requests(Command::kListNandImages), IsEmpty());

  session->layout.m_bbchip_type = session->ft->m_da_report.m_bbchip_type = 161;
  RomFile& rom = session->layout.m_rom_list[1];
  rom.m_rom_type = MBR_BIN;
  rom.m_download_type = FULL_PAGE;
  rom.m_partition_size = kMiB;
  session->layout.m_rom_id.m_rom_info = {0x200, 0x100};
  session->layout.m_rom_id.m_sec_info = {2, {}, {0x400, 84}, {0x8000, 84}};
  ASSERT_EQ(session->Download(), S_DONE);
  const std::vector<uint64_t> expected = {0xA5,     0xA5,   0xA5,
                                          1,        1,      0x400,
                                          0x453,    0x8000, 0x8053,
                                          0x200,    0x2FF,  //
                                          1,        kHigh,  kHigh + kPage - 1,
                                          0,        kMiB,   MBR_BIN,
                                          FULL_PAGE};
  EXPECT_THAT(session->target.Requests(Command::kListNandImages), ElementsAre(expected));
  EXPECT_TRUE(session->target.NandFlash().ReadLogical(kHigh / kPage, 1, kPage) == image);
}

TEST_F(NandNorTest, AFirmwareGoesOntoSerialFlash) {
  const std::string code = Image(70000), table = Image(2500, 2);
  folder.Write("code.img", code);
  folder.Write("table.img", table);
  for (const uint64_t place_on_bus : {0x00000000, 0x08000000}) {
    const auto session = ConnectedTo(HW_STORAGE_NOR);
    Load(*session, {.partitions = {{"code", "code.img", 0x20000}, {"table", "table.img", 0x10000}},
                    .first_address = place_on_bus + kMiB,
                    .preloader = "preloader.bin",
                    .storage = "NOR"});
    uint64_t reserved = 0;
    EXPECT_EQ(Burnkit_GetReservedRomSize(session->ft, &session->layout, &reserved), S_DONE);
    ASSERT_EQ(session->Download(), S_DONE);
    EXPECT_TRUE(ReadBack(*session, HW_STORAGE_NOR, kMiB, code.size()) == code);
    EXPECT_TRUE(ReadBack(*session, HW_STORAGE_NOR, kMiB + 0x20000, table.size()) == table);
    EXPECT_THAT(session->target.Requests(Command::kWriteNorPmt), SizeIs(2));

    for (const int answer : {0, 1}) {  // to the range, and to the sum
      session->target.Spoil(Command::kWriteNorImage, answer,
                            {.instead = answer ? "\xA5\x12\x34" : chip::Refusal(S_DA_TIMEOUT)});
      EXPECT_EQ(session->Download(), S_BK_NFB_DOWNLOAD_CODE_FAIL);
    }
  }
}

TEST_F(NandNorTest, NoCutPasses) {
  const std::string image = Image(kWholePage);
  for (const uint32_t storage : {HW_STORAGE_NAND, HW_STORAGE_NOR}) {
    const auto session = ConnectedTo(storage);
    session->AddImage("system", kMiB, image);
    session->layout.m_rom_list[1].m_rom_type = YAFFS_IMG;
    session->layout.m_checksum_level = 2;
    ExpectNoCutToPass(*session, [&] { return session->Download(); });
  }
}

// Phones of one model come with NANDs of several makers.
TEST_F(NandNorTest, TwoDevicesOfOneLayoutEachHaveTheirOwnReservedBlocks) {
  chip::Options larger_blocks = ChipWith(HW_STORAGE_NAND);
  larger_blocks.nand.pages_per_block = 128;
  const auto session = ConnectedTo(HW_STORAGE_NAND);
  DL_HANDLE& layout = session->layout;
  layout.m_general_setting.skip_pmt_operate = false;
  layout.m_bmt_size_info = {80, kBlock, 80 * kBlock};
  for (const auto& [name, address] :
       {std::pair("__NODL_RSV_OTP", 0xFFFF0060), std::pair("__NODL_BMTPOOL", 0xFFFF0050)}) {
    RomFile reserved;
    reserved.m_name = name;
    reserved.m_region_addr = reserved.m_begin_addr = address;
    layout.m_rsv_rom_list.push_back(reserved);
  }
  session->AddImage("boot", kMiB, yaffs);

  Session other(larger_blocks);
  other.arg = session->arg;
  ASSERT_EQ(other.Connect(), S_DONE);
  Session last(ChipWith(HW_STORAGE_NAND));
  last.arg = session->arg;
  {
    const rwlock_read_sentry somebody_is_downloading(layout.m_rwlock);
    ASSERT_EQ(last.Connect(), S_DONE);
  }
  for (const auto& [device, blocks] :
       {std::pair(session.get(), 80), std::pair(&other, 40), std::pair(&last, 80)}) {
    const uint64_t block = 80 * kBlock / blocks;
    uint32_t count = 0;
    uint64_t reserved = 0;
    ROM_INFO infos[4], shown[4];
    ASSERT_EQ(Burnkit_RomGetCount(device->ft, &layout, &count, 0), S_DONE);
    ASSERT_EQ(Burnkit_RomGetInfoAll(device->ft, &layout, infos, 4, 0), S_DONE);
    EXPECT_EQ(infos[3].begin_addr, 0xFFFF0000u + blocks);
    ASSERT_EQ(Burnkit_GetReservedRomSize(device->ft, &layout, &reserved), S_DONE);
    EXPECT_EQ(reserved, (2 + 16) * block + 80 * kBlock);
    ASSERT_EQ(DL_Rom_GetInfoAll(&layout, shown, 4), S_DONE);
    EXPECT_EQ(shown[2].partition_size, 16 * block);
    EXPECT_EQ(shown[3].begin_addr, 0xFFFF0000u + blocks);
    ASSERT_EQ(device->Download(), S_DONE);
    std::vector<PART_INFO> table(4);
    ASSERT_EQ(Burnkit_ReadPartitionInfo(device->ft, table.data(), 4), S_DONE);
    EXPECT_EQ(table[3].begin_addr, 0xFFFF0000u + blocks);
  }
}

}  // namespace
}  // namespace burnkit
