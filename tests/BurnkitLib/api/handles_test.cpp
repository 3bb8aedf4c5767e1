// The handles as callers of the exported functions have them.
#include <gmock/gmock.h>

#include <stdexcept>

#include "burnkit.h"
#include "simulator/chip/files.h"
#include "support/scratch_folder.h"

namespace {

using simulator::chip::Image;
using simulator::chip::Layout;
using testing::ElementsAre;
using testing::HasSubstr;

class HandleExportsTest : public testing::Test {
 protected:
  HandleExportsTest() {
    folder.Write("layout.txt",
                 Layout{{{"BOOT", "boot.img", 4096}, {"SYSTEM", "NONE", 4096}}}.Text());
    folder.Write("boot.img", Image(1000));
    DL_Create(&dl);
  }
  ~HandleExportsTest() override { DL_Destroy(&dl); }

  const ScratchFolder folder;
  DL_HANDLE* dl = nullptr;
};

TEST_F(HandleExportsTest, LoadALayoutWithItsImages) {
  const std::string path = folder / "layout.txt";
  EXPECT_FALSE(DL_IsHaveLoadScatter(dl));
  ASSERT_EQ(DL_LoadScatter(dl, path.c_str(), nullptr), S_DONE);
  EXPECT_TRUE(DL_IsHaveLoadScatter(dl));
  ASSERT_EQ(DL_AutoLoadRomImages(dl, path.c_str()), S_DONE);
  EXPECT_EQ(DL_IsReady(dl, nullptr, nullptr, 1), S_DONE);

  uint16_t count = 0;
  ASSERT_EQ(DL_GetCount(dl, &count), S_DONE);
  std::vector<ROM_INFO> roms(count);
  ASSERT_EQ(DL_Rom_GetInfoAll(dl, roms.data(), count), S_DONE);
  std::vector<std::string> names;
  for (const ROM_INFO& rom : roms) names.push_back(rom.name);
  EXPECT_THAT(names, ElementsAre("PRELOADER", "BOOT", "SYSTEM"));
  char text[512];
  EXPECT_EQ(DL_Get_PlatformName(dl, text), S_DONE);
  EXPECT_STREQ(text, "QX2690");
  EXPECT_EQ(DL_Get_ScatterFilePath(dl, text), S_DONE);
  EXPECT_EQ(text, path);
  EXPECT_EQ(DL_Get_ChipVersion(dl, text), S_DONE);
  EXPECT_STREQ(text, "");
  EXPECT_EQ(DL_GetProjectId(dl, text, sizeof(text)), S_ROM_INFO_NOT_FOUND);
}

TEST_F(HandleExportsTest, SumImagesAndVerifyThem) {
  const std::string path = folder / "layout.txt";
  const std::string image = folder.Write("boot.img", "\x01\x02\x03");
  ROMS_MEM_BUF_ARG calculation{};
  calculation.m_scatter_filepath = path.c_str();
  ROMS_MEM_BUF_RESULT sums{};
  for (int i = 0; i < 2; ++i) ASSERT_EQ(DL_CalculateROMsMemBuf(dl, &calculation, &sums), S_DONE);
  ASSERT_EQ(sums.m_count, 1u);
  EXPECT_STREQ(sums.m_checksums->name, "BOOT");
  EXPECT_STREQ(sums.m_checksums->chksum_text, "105");  // with the byte that fills it up

  RomChecksumArg check{};
  check.m_index = static_cast<uint16_t>(sums.m_checksums->index);
  check.m_chksum = sums.m_checksums->chksum;
  EXPECT_EQ(DL_VerifyROMMemBuf(dl, &check, 0), S_DONE);
  std::filesystem::resize_file(image, 33 << 20);  // the file counts as it is now
  std::filesystem::last_write_time(image, {});
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(DL_VerifyROMMemBuf(dl, &check, 0), S_DL_LOAD_REGION_IS_OVERLAP);
  }

  folder.Write("layout.txt", Layout{{{"BOOT", "boot.img", 64 << 20}}}.Text());
  ASSERT_EQ(DL_CalculateROMsMemBuf(dl, &calculation, &sums), S_DONE);
  EXPECT_EQ(sums.m_checksums->chksum, 6);
  EXPECT_EQ(DL_VerifyROMMemBuf(dl, &check, 0), S_CHKSUM_ERROR);
  const int stop = BOOT_STOP;
  check.m_p_stopflag = &stop;
  EXPECT_EQ(DL_VerifyROMMemBuf(dl, &check, 0), S_STOP);
  check.m_index = 0;
  EXPECT_EQ(DL_VerifyROMMemBuf(dl, &check, 0), S_DONE);  // not enabled
  check.m_index = 2;
  EXPECT_EQ(DL_VerifyROMMemBuf(dl, &check, 0), S_INVALID_ARGUMENTS);
  calculation.m_p_stopflag = &stop;
  EXPECT_EQ(DL_CalculateROMsMemBuf(dl, &calculation, &sums), S_STOP);
}

TEST_F(HandleExportsTest, SayWhatTheyMiss) {
  std::string log;
  Brom_Debug_SetVelkCoreLogObserver(&log, [](void* context, uint32_t, const char* line) {
    *static_cast<std::string*>(context) += line;
  });
  Brom_DebugOn();
  EXPECT_EQ(DL_Rom_Unload(dl, 7), S_BKHND_ILLEGAL_INDEX);
  EXPECT_EQ(DL_GetCount(nullptr, nullptr), S_INVALID_ARGUMENTS);
  EXPECT_EQ(DL_Create(nullptr), S_INVALID_ARGUMENTS);
  Brom_DebugOff();
  Brom_Debug_SetVelkCoreLogObserver(nullptr, nullptr);
  EXPECT_THAT(log, HasSubstr("DL_Rom_Unload(): <ERR_CHECKPOINT>[233][error][5004]"));
  EXPECT_THAT(log, HasSubstr("DL_GetCount(): <ERR_CHECKPOINT>[215][error][1002]"));

  const DA_CHIP_ID chip{};
  EXPECT_EQ(DA_Parsing(nullptr, nullptr, nullptr), S_UNKNOWN_TARGET_BBCHIP);
  EXPECT_EQ(DA_Parsing(nullptr, nullptr, &chip), S_INVALID_ARGUMENTS);
  EXPECT_EQ(DL_GetCount(dl, nullptr), S_INVALID_ARGUMENTS);
  EXPECT_EQ(RB_GetAddrTypeFlag(nullptr, nullptr), S_INVALID_ARGUMENTS);
}

TEST(RetiredExportsTest, OnlySayThatTheyAre) {
  for (STATUS_E (*const retired)(...) : {Boot_VELK,
                                         DL_GetJumpTableInfo,
                                         DL_IsNFB,
                                         RB_EnableReadbackFAT,
                                         NvRAMInfoReport,
                                         FlashDownload,
                                         FlashDownload_ByhCOM,
                                         FlashReadback,
                                         FlashReadback_ByhCOM,
                                         FlashFormat,
                                         FlashFormat_ByhCOM,
                                         FlashParameter,
                                         FlashParameter_ByhCOM,
                                         NandUtil_FlashReadback,
                                         NandUtil_FlashFormat,
                                         NandUtil_FlashParameter,
                                         Burnkit_GetFATRanges,
                                         Burnkit_SecRO_GetInfo,
                                         Burnkit_SecRO_Read,
                                         Burnkit_SecRO_Write,
                                         Burnkit_CustPara_GetInfo,
                                         Burnkit_CustPara_Read,
                                         Burnkit_CustPara_Write,
                                         Burnkit_NandUtil_Connect,
                                         Burnkit_WriteUSBDownloadControlBit}) {
    EXPECT_EQ(retired(1, "two", 3.0), S_UNSUPPORTED_OPERATION);
  }
  EXPECT_EQ(DL_Rom_GetResInfo(), S_DL_NOT_RESOURCE_BIN);
}

TEST_F(HandleExportsTest, TellHowALayoutIsSet) {
  ASSERT_EQ(DL_LoadScatter(dl, (folder / "layout.txt").c_str(), nullptr), S_DONE);
  uint8_t level = 7;
  EXPECT_EQ(DL_GetChecksumLevel(dl, &level), S_DONE);
  EXPECT_EQ(level, 0);
  EXPECT_EQ(DL_SetChecksumEnable(dl, 9), S_DONE);
  EXPECT_EQ(DL_GetChecksumLevel(dl, &level), S_DONE);
  EXPECT_EQ(level, 3);
  EXPECT_EQ(DL_SetPacketLength(dl, 0), S_INVALID_ARGUMENTS);
  PlatformInfo platform;
  EXPECT_EQ(DL_GetPlatformInfo(dl, &platform), S_DONE);
  EXPECT_STREQ(platform.m_szStorageType, "EMMC");
  EXPECT_EQ(platform.m_bbchip_type, BBChipTypeFromBBChipName("QX2690"));
  ScatterInfo scatter;
  char version[512];
  EXPECT_EQ(DL_GetScatterInfo(dl, &scatter), S_DONE);
  EXPECT_EQ(DL_GetScatterVersion(dl, version), S_DONE);
  EXPECT_STREQ(scatter.config_version, version);
  uint32_t blocks = 7;
  EXPECT_EQ(DL_GetBMTBlockCount(dl, &blocks), S_INVALID_BMTSIZE);

  folder.Write("BOOT", Image(500));  // called like its partition
  EXPECT_EQ(DL_AutoLoadByScatRegionName(dl, folder.path().c_str(), NORMAL_ROM, 1), S_DONE);
  ROM_INFO rom;
  ASSERT_EQ(DL_Rom_GetInfo(dl, 1, &rom), S_DONE);
  EXPECT_EQ(rom.filesize, 500u);
  EXPECT_EQ(DL_Rom_UnloadAll(dl), S_DONE);
  ASSERT_EQ(DL_Rom_GetInfo(dl, 1, &rom), S_DONE);
  EXPECT_EQ(rom.filesize, 0u);
}

TEST_F(HandleExportsTest, TellWhatAReadBackListHolds) {
  RB_HANDLE* list = nullptr;
  uint8_t buffer[512];
  ASSERT_EQ(RB_Create(&list), S_DONE);
  ASSERT_EQ(RB_Append(list, "one.bin", 0, 512), S_DONE);
  ASSERT_EQ(RB_Append_ReadToBuf(list, 1024, 512, buffer, sizeof(buffer)), S_DONE);
  EXPECT_EQ(RB_SetFilepath(list, 0, "other.bin"), S_DONE);
  EXPECT_EQ(RB_SetReadbackAddr(list, 0, 2048), S_DONE);
  EXPECT_EQ(RB_SetReadbackLength(list, 0, 4096), S_DONE);
  EXPECT_EQ(RB_SetReadbackPartition(list, 0, EMMC_PART_BOOT1), S_DONE);
  EXPECT_EQ(RB_SetReadbackFlag(list, 0, NUTL_READ_SPARE_ONLY), S_DONE);
  EXPECT_EQ(RB_SetAddrTypeFlag(list, 0, NUTL_ADDR_PHYSICAL), S_DONE);
  EXPECT_EQ(RB_SetEnableAttr(list, 0, 2), S_DONE);
  RB_INFO infos[2];
  EXPECT_EQ(RB_GetInfoAll(list, infos, 1), S_INVALID_ARGUMENTS);
  ASSERT_EQ(RB_GetInfoAll(list, infos, 2), S_DONE);
  EXPECT_STREQ(infos[0].filepath, "other.bin");
  EXPECT_EQ(infos[0].readback_addr, 2048u);
  EXPECT_EQ(infos[0].readback_len, 4096u);
  EXPECT_EQ(infos[0].readback_part, uint32_t{EMMC_PART_BOOT1});
  EXPECT_EQ(infos[0].read_flag, uint32_t{NUTL_READ_SPARE_ONLY});
  EXPECT_EQ(infos[0].enable, 0u);
  EXPECT_EQ(infos[1].buf, buffer);
  EXPECT_EQ(infos[1].enable, 1u);
  uint32_t addr_type = 7;
  EXPECT_EQ(RB_GetAddrTypeFlag(list, &addr_type), S_DONE);
  EXPECT_EQ(addr_type, uint32_t{NUTL_ADDR_PHYSICAL});

  uint16_t count = 7;
  EXPECT_EQ(RB_Delete(list, 0), S_DONE);
  EXPECT_EQ(RB_IsReady(list, nullptr), S_DONE);
  EXPECT_EQ(RB_ClearAll(list), S_DONE);
  EXPECT_EQ(RB_GetCount(list, &count), S_DONE);
  EXPECT_EQ(count, 0);
  EXPECT_EQ(RB_Destroy(&list), S_DONE);
}

TEST_F(HandleExportsTest, LetNoExceptionOut) {
  ASSERT_EQ(DL_LoadScatter(dl, (folder / "layout.txt").c_str(), nullptr), S_DONE);
  const auto check = [](const uint8_t*, uint64_t*, void*) -> int { throw std::runtime_error("?"); };
  ASSERT_EQ(DL_SetCallback(dl, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                           nullptr, nullptr, nullptr, check, nullptr, nullptr),
            S_DONE);
  EXPECT_EQ(DL_Rom_Load(dl, 1, (folder / "boot.img").c_str()), S_UNDEFINED_ERROR);
  EXPECT_EQ(DL_Rom_Unload(dl, 1), S_DONE);  // the lock was released
}

TEST_F(HandleExportsTest, GiveCallbacksBack) {
  const auto read = [](const char*, uint8_t*, uint32_t, void*) { return 0; };
  DA_HANDLE* da = nullptr;
  ASSERT_EQ(DA_Create(&da), S_DONE);
  ASSERT_EQ(DA_SetCallback(da, nullptr, nullptr, read, nullptr, nullptr, nullptr, nullptr, nullptr,
                           nullptr, nullptr, nullptr, nullptr),
            S_DONE);
  CALLBACK_REMOTE_READ_FILE of_dl = read, of_da = nullptr;
  EXPECT_EQ(DL_GetRemoteReadFile_Callback(dl, &of_dl, da, &of_da, nullptr, &of_da, nullptr, nullptr,
                                          nullptr, nullptr),
            S_DONE);
  EXPECT_EQ(of_dl, nullptr);
  EXPECT_EQ(of_da, read);
  EXPECT_EQ(DA_Destroy(&da), S_DONE);
  EXPECT_EQ(da, nullptr);
  EXPECT_EQ(DA_Destroy(&da), S_DONE);
}

TEST_F(HandleExportsTest, ListOneLayoutForEachChip) {
  DL_HANDLE* other = nullptr;
  DL_HANDLE_LIST* list = nullptr;
  DL_Create(&other);
  DL_CreateList(&list);
  folder.Write("other.txt",
               Layout{.partitions = {{"BOOT", "NONE", 1}}, .platform = "QX2650"}.Text());
  ASSERT_EQ(DL_LoadScatter(dl, (folder / "layout.txt").c_str(), nullptr), S_DONE);
  ASSERT_EQ(DL_LoadScatter(other, (folder / "layout.txt").c_str(), nullptr), S_DONE);
  EXPECT_EQ(DL_AddHandleToList(list, dl), S_DONE);
  EXPECT_EQ(DL_AddHandleToList(list, other), S_DLIST_SAME_BBCHIP_SW_VER);
  ASSERT_EQ(DL_LoadScatter(other, (folder / "other.txt").c_str(), nullptr), S_DONE);
  EXPECT_EQ(DL_AddHandleToList(list, other), S_DONE);
  EXPECT_EQ(DL_CheckHandleInList(list, other), S_DLIST_DL_HANDLE_ALREADY_IN_LIST);
  EXPECT_EQ(DL_CheckHandleInList(list, nullptr), S_INVALID_ARGUMENTS);
  EXPECT_EQ(DL_DeleteHandleFromList(list, dl), S_DONE);
  EXPECT_EQ(DL_DeleteHandleFromList(list, dl), S_DLIST_DL_HANDLE_NOT_IN_LIST);
  DL_HANDLE* first = nullptr;
  EXPECT_EQ(DL_GetHandleFromList(list, &first), S_DONE);
  EXPECT_EQ(first, other);
  DL_DestroyList(&list);
  DL_Destroy(&other);
}

TEST(DAReportTextTest, DescribesStorageAndMemory) {
  DA_REPORT report{};
  report.m_emmc_ua_size = uint64_t{8} << 30;
  report.m_emmc_cid[0] = 0x00000015;
  report.m_emmc_cid[2] = 0x00000001;
  report.m_ext_ram_type = HW_RAM_DRAM;
  report.m_ext_ram_size = 512 << 20;
  report.m_int_sram_size = 0x10000;
  char summary[100], details[4096], cut[16];
  ASSERT_EQ(ConvertDAReportToString(&report, summary, sizeof(summary), details, sizeof(details)),
            S_DONE);
  EXPECT_STREQ(summary, "EMMC: (64Gb+4096Mb) SAMSUNG 0x1 ");
  EXPECT_THAT(details, HasSubstr(" EMMC_USER_SIZE: \tSize = 0x0000000200000000(8GB)\n"));
  EXPECT_THAT(details, HasSubstr(" INT_SRAM_SIZE: 512Kb (0x00010000)"));
  report.m_emmc_ret = report.m_nand_ret = report.m_nor_ret = report.m_sdmmc_ret = S_TIMEOUT;
  ASSERT_EQ(ConvertDAReportToString(&report, cut, sizeof(cut), nullptr, 0), S_DONE);
  EXPECT_STREQ(cut, "Unknown Device");
  EXPECT_EQ(ConvertDAReportToString(nullptr, cut, sizeof(cut), nullptr, 0), S_INVALID_ARGUMENTS);
}

TEST_F(HandleExportsTest, FindNothingInABufferThatIsMissing) {
  DA_HANDLE* agents = nullptr;
  AUTH_HANDLE* auth = nullptr;
  SCERT_HANDLE* certificate = nullptr;
  ASSERT_EQ(DA_Create(&agents), S_DONE);
  ASSERT_EQ(AUTH_Create(&auth), S_DONE);
  ASSERT_EQ(SCERT_Create(&certificate), S_DONE);
  EXPECT_EQ(DA_LoadBuf(agents, nullptr, 100, 1, 0), S_INVALID_ARGUMENTS);
  EXPECT_NE(AUTH_LoadBuf(auth, nullptr, 100), S_DONE);
  SCERT_INFO info;
  EXPECT_EQ(SCERT_LoadBuf(certificate, nullptr, 100), S_DONE);  // taken like one without a file
  EXPECT_EQ(SCERT_GetInfo(certificate, &info), S_BKHND_FILE_IS_NOT_LOADED_YET);
  DA_Destroy(&agents);
  AUTH_Destroy(&auth);
  SCERT_Destroy(&certificate);
}

}  // namespace
