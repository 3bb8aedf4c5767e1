// Layouts with their images: loading, and the checks before a download.
#include "BurnkitLib/images/dl_handle.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>

#include "BurnkitLib/host/last_error.h"
#include "simulator/chip/files.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

using simulator::chip::Image;
using simulator::chip::SparseImage;

class DLHandleTest : public testing::Test {
 protected:
  // Partitions 1 and 2, behind the boot loader's.
  std::string LayoutFile(const std::string& first = "logo.bin",
                         const std::string& second = "boot.img") {
    return folder.Write(
        "layout.txt",
        simulator::chip::Layout{{{"LOGO", first, 0x1000}, {"BOOT", second, 0x1000}}}.Text());
  }
  STATUS_E LoadLayout() { return dl.LoadScatter(LayoutFile().c_str(), nullptr); }

  ScratchFolder folder;
  DL_HANDLE dl;
};

TEST_F(DLHandleTest, ALayoutThatFailsLeavesTheOneBefore) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  ASSERT_EQ(dl.Rom_Load(1, folder.Write("image", "1234").c_str()), S_DONE);
  const std::string whole = simulator::chip::Layout{{{"OTHER", "x", 0x1000}}}.Text();
  const std::pair<std::string, STATUS_E> kCases[] = {
      {whole.substr(0, whole.size() - 20), S_DL_SCAT_INCORRECT_FORMAT},
      {"PRELOADER 0x0\n{\n}\nLOGO", S_DL_SCAT_INCORRECT_FORMAT},
      {"", STATUS_SCATTER_FILE_INVALID},
  };
  for (const auto& [text, result] : kCases) {
    EXPECT_EQ(dl.LoadScatter(folder.Write("broken.txt", text).c_str(), nullptr), result) << text;
  }
  EXPECT_EQ(dl.LoadScatter((folder / "missing").c_str(), nullptr), STATUS_SCATTER_FILE_INVALID);
  EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr("missing\" can't be read"));
  const std::string package = folder.Write("package", "");
  std::filesystem::resize_file(package, 17 << 20);
  EXPECT_EQ(dl.LoadScatter(package.c_str(), nullptr), STATUS_SCATTER_FILE_INVALID);
  EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr("package\" is no layout file"));
  EXPECT_EQ(dl.LoadScatter("", nullptr), S_INVALID_ARGUMENTS);
  EXPECT_EQ(dl.m_rom_list[1].m_name, "LOGO");
  EXPECT_EQ(dl.IsReady(nullptr, false), S_DONE);

  EXPECT_EQ(dl.LoadScatter(folder.Write("other.txt", whole).c_str(), nullptr), S_DONE);
  EXPECT_EQ(dl.m_rom_list[1].m_name, "OTHER");
  EXPECT_EQ(dl.IsReady(nullptr, false), S_BKHND_LIST_IS_EMPTY);
}

TEST_F(DLHandleTest, TheCallerMayNameTheChip) {
  simulator::chip::Layout layout{{{"LOGO", "logo.bin", 0x1000}}};
  layout.platform = "QXNEW";
  const std::string path = folder.Write("layout.txt", layout.Text());
  ASSERT_EQ(dl.LoadScatter(path.c_str(), nullptr), S_DONE);
  EXPECT_EQ(dl.m_bbchip_type, UNKNOWN_BBCHIP_TYPE);
  ASSERT_EQ(dl.LoadScatter(path.c_str(), "qx2690"), S_DONE);
  PlatformInfo info;
  EXPECT_EQ(dl.GetPlatformInfo(&info), S_DONE);
  EXPECT_STREQ(info.m_szBBChipType, "QX2690");
  EXPECT_STREQ(info.m_szStorageType, "EMMC");
  ScatterInfo scatter;
  EXPECT_EQ(dl.GetScatterInfo(&scatter), S_DONE);
  EXPECT_STREQ(scatter.platform, "qx2690");
  EXPECT_EQ(scatter.skip_pmt_operate, 1);
}

TEST_F(DLHandleTest, ImagesMustFitTheirPartitions) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  const struct {
    std::string what;
    uint16_t index;
    std::string bytes;
    STATUS_E result;
  } kCases[] = {
      {"whole partition", 1, Image(0x1000), S_DONE},
      {"one byte more", 1, Image(0x1001), S_DL_LOAD_REGION_IS_OVERLAP},
      {"nothing", 1, "", S_BKHND_FILE_LOAD_FAIL},
      {"sparse", 1, SparseImage{{{SparseImage::kData, 1, Image(0x1000)}}}.Bytes(), S_DONE},
      {"sparse, a block more", 1, SparseImage{{{SparseImage::kGap, 2}}}.Bytes(),
       S_DL_LOAD_REGION_IS_OVERLAP},
      {"last partition", 2, Image(0x1001), S_DONE},
      {"no such partition", 3, "1234", S_BKHND_ILLEGAL_INDEX},
  };
  for (const auto& test : kCases) {
    EXPECT_EQ(dl.Rom_Load(test.index, folder.Write("image", test.bytes).c_str()), test.result)
        << test.what;
    if (test.index > 2) continue;
    EXPECT_EQ(dl.m_rom_list[test.index].IsLoaded(), test.result == S_DONE) << test.what;
  }
  EXPECT_EQ(dl.m_rom_list[2].m_end_addr, 0x101000 + 0x1001u);
}

TEST_F(DLHandleTest, SparseImagesMustHaveAllTheirChunks) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  const auto load = [&](const std::string& bytes) {
    return dl.Rom_Load(2, folder.Write("image", bytes).c_str());
  };
  const SparseImage::Chunk data{SparseImage::kData, 3, Image(24)}, gap{SparseImage::kGap, 9},
      fill{SparseImage::kFill, 5, "abcd"}, crc{0xCAC4, 0, "crc!"};
  for (const SparseImage& image :
       {SparseImage{{data, fill, gap, data}, 8}, SparseImage{{data, gap, data, gap}, 8, true},
        SparseImage{{data, crc, fill, data}, 8}}) {
    const std::string bytes = image.Bytes();
    EXPECT_EQ(load(bytes), S_DONE);
    EXPECT_EQ(load(bytes + std::string(101, '\0')), S_DONE) << "filled up to whole blocks";
    for (size_t length = 4; length < bytes.size(); ++length) {
      EXPECT_EQ(load(bytes.substr(0, length)), S_BKHND_FILE_LOAD_FAIL) << length;
    }
  }
  EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr("BOOT"));

  const std::string large =
      folder.Write("large", SparseImage{{{SparseImage::kData, 9000}}}.Bytes());
  std::filesystem::resize_file(large, 28 + 12 + 9000 * 4096);
  EXPECT_EQ(dl.Rom_Load(2, large.c_str()), S_DONE);
  EXPECT_TRUE(dl.m_rom_list[2].m_flu.IsDLByPkg());
  std::filesystem::resize_file(large, 28 + 12 + 9000 * 4096 - 1);
  EXPECT_EQ(dl.Rom_Load(2, large.c_str()), S_BKHND_FILE_LOAD_FAIL);

  // One count may be wrong.
  const std::string whole = SparseImage{{data, gap, crc}, 8}.Bytes();
  EXPECT_EQ(load(whole), S_DONE);
  EXPECT_EQ(load(whole.substr(0, whole.size() - 16)), S_DONE);
  for (const auto& [offset, count] : {std::pair(16, '\xFF'), {20, '\xFF'}, {20, '\1'}}) {
    std::string other = SparseImage{{data, gap}, 8}.Bytes();
    other[offset] = count;
    EXPECT_EQ(load(other), S_DONE) << offset;
  }
}

TEST_F(DLHandleTest, BootLoadersAreNotLoadedYet) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  const std::string image = folder.Write("image", "1234");
  EXPECT_EQ(dl.Rom_Load(0, image.c_str()), S_DONE);  // the layout wants none
  EXPECT_FALSE(dl.Preloader()->IsLoaded());
  dl.m_rom_list[0].m_is_download = true;
  EXPECT_EQ(dl.Rom_Load(0, image.c_str()), S_DL_PC_BL_INVALID_GFH_FILE_INFO);
  EXPECT_FALSE(dl.Preloader()->IsLoaded());
  EXPECT_FALSE(dl.Preloader()->m_enable);
}

TEST_F(DLHandleTest, ARefusedMainCodeDoesNotKeepTheOtherImagesBack) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  dl.m_rom_list[1].m_name = "ROM";
  const std::string without_identity = "QBT_SEC_INFO" + std::string(200, '\0');
  EXPECT_EQ(dl.Rom_Load(1, folder.Write("rom", without_identity).c_str()),
            S_SECURITY_DOWNLOAD_FILE_IS_CORRUPTED);
  EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr("is invalid or corrupted"));
  ASSERT_EQ(dl.Rom_Load(2, folder.Write("image", "1234").c_str()), S_DONE);
  EXPECT_EQ(dl.IsReady(nullptr, false), S_DONE);
}

TEST_F(DLHandleTest, IsReadyWhenAllEnabledImagesAre) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  EXPECT_EQ(dl.IsReady(nullptr, true), S_BKHND_LIST_IS_EMPTY);
  const std::string image = folder.Write("image", "1234");
  ASSERT_EQ(dl.Rom_Load(1, image.c_str()), S_DONE);
  EXPECT_EQ(dl.IsReady(nullptr, true), S_DONE);

  ROM_INFO info{};
  ASSERT_EQ(dl.Rom_SetEnableAttrByRomName("BOOT", 1), S_DONE);
  EXPECT_EQ(dl.IsReady(&info, true), S_BKHND_FILE_IS_NOT_LOADED_YET);
  EXPECT_STREQ(info.name, "BOOT");
  ASSERT_EQ(dl.Rom_SetEnableAttr(2, 2), S_DONE);  // 1 alone enables

  std::filesystem::last_write_time(
      image, std::filesystem::last_write_time(image) + std::chrono::seconds(1));
  EXPECT_EQ(dl.IsReady(&info, false), S_DONE);
  EXPECT_EQ(dl.IsReady(&info, true), S_BKHND_FILE_IS_UPDATED);
  EXPECT_EQ(info.filepath, image);
  EXPECT_EQ(dl.Rom_Load(1, dl.m_rom_list[1].m_flu.filepath().c_str()), S_DONE);
  EXPECT_EQ(dl.IsReady(&info, true), S_DONE);

  EXPECT_EQ(dl.Rom_SetEnableAttrByRomName("NONE", 1), S_ROM_INFO_NOT_FOUND);
  EXPECT_EQ(dl.Rom_SetEnableAttr(3, 1), S_BKHND_ILLEGAL_INDEX);
}

// As while it is being built.
TEST_F(DLHandleTest, TriesAnImageAgainThatWasWrongForAWhile) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  const std::string image = folder.Write("image", "old");
  ASSERT_EQ(dl.Rom_Load(1, image.c_str()), S_DONE);
  const std::pair<std::string, STATUS_E> kCases[] = {
      {"", S_BKHND_FILE_LOAD_FAIL},
      {Image(0x1001), S_DL_LOAD_REGION_IS_OVERLAP},
      {"new one.", S_DONE},
  };
  for (const auto& [bytes, result] : kCases) {
    folder.Write("image", bytes);
    EXPECT_EQ(dl.AutoReloadUpdatedImage(), result);
    EXPECT_EQ(dl.IsReady(nullptr, true), result == S_DONE ? S_DONE : S_BKHND_FILE_IS_UPDATED);
  }
  EXPECT_EQ(dl.m_rom_list[1].m_flu.length(), 8u);
}

TEST_F(DLHandleTest, RelativePartitionsFollowTheImageBefore) {
  dl.m_rom_list.resize(3);
  for (RomFile& rom : dl.m_rom_list) rom.m_is_download = true;
  for (const int i : {1, 2}) {
    dl.m_rom_list[i].m_is_relative_addr = true;
    dl.m_rom_list[i].m_region_addr = 0x100;
  }
  const std::string image = folder.Write("image", Image(0x1002));
  ASSERT_EQ(dl.Rom_Load(2, image.c_str()), S_DONE);
  EXPECT_EQ(dl.IsReady(nullptr, false), S_BKHND_FILE_IS_NOT_LOADED_YET);
  ASSERT_EQ(dl.Rom_Load(0, image.c_str()), S_DONE);
  EXPECT_EQ(dl.m_rom_list[1].m_begin_addr, 0x1104u);
  ASSERT_EQ(dl.Rom_Load(1, image.c_str()), S_DONE);
  EXPECT_EQ(dl.m_rom_list[2].m_begin_addr, 0x2208u);
  EXPECT_EQ(dl.m_rom_list[2].m_end_addr, 0x2208u + 0x1001);
  EXPECT_EQ(dl.IsReady(nullptr, false), S_DONE);
}

TEST_F(DLHandleTest, FindsTheImagesBesideALayout) {
  const std::string layout = LayoutFile();
  ASSERT_EQ(dl.LoadScatter(layout.c_str(), nullptr), S_DONE);
  EXPECT_EQ(dl.AutoLoadRomImages(layout.c_str()), S_FILEPATH_NOT_SPECIFIED_YET);
  folder.Write("boot.img", "plain");
  EXPECT_EQ(dl.AutoLoadRomImages(layout.c_str()), S_DONE);
  EXPECT_FALSE(dl.m_rom_list[1].IsLoaded());
  EXPECT_EQ(dl.m_rom_list[2].m_flu.filepath(), folder / "boot.img");
  folder.Write("boot-verified.img", "verified");
  EXPECT_EQ(dl.AutoLoadRomImages(layout.c_str()), S_DONE);
  EXPECT_EQ(dl.m_rom_list[2].m_flu.filepath(), folder / "boot-verified.img");
  folder.Write("boot-sign.img", "signed");
  EXPECT_EQ(dl.AutoLoadRomImages(layout.c_str()), S_DONE);
  EXPECT_EQ(dl.m_rom_list[2].m_flu.filepath(), folder / "boot-sign.img");
  std::filesystem::create_symlink("nowhere", folder / "logo.bin");
  EXPECT_EQ(dl.AutoLoadRomImages(layout.c_str()), S_BKHND_FILE_LOAD_FAIL);

  folder.Write("LOGO", "by its partition's name");
  EXPECT_EQ(dl.AutoLoadByScatRegionName(folder.path().c_str(), 0), S_DONE);
  EXPECT_FALSE(dl.m_rom_list[1].IsLoaded());
  EXPECT_EQ(dl.AutoLoadByScatRegionName(folder.path().c_str(), NORMAL_ROM), S_DONE);
  EXPECT_TRUE(dl.m_rom_list[1].IsLoaded());
}

// As people have them: with sums, copies, older builds and code for a debugger.
TEST_F(DLHandleTest, FindsEachImageInTheFolderOfATextLayout) {
  const struct {
    const char* partition;
    std::vector<std::string> files;
    std::string chosen;  // empty for none
  } kCases[] = {
      {"ANDROID",
       {"system.img", "system.img.md5", "system.img.old", "system_old.img"},
       "system.img"},
      {"ANDROID", {"system.IMG", "system.txt", "system_b.img"}, "system.IMG"},
      {"ANDROID", {"system_QX2630_PCB01.V1", "boot.img"}, "system_QX2630_PCB01.V1"},
      {"ANDROID", {"system.img.bak", "system.img.MD5", "QX2630_system.img"}, ""},
      {"ANDROID",
       {"system.img.tmp", "system.img.part", "system.img.crdownload", "system.img~"},
       ""},
      {"ANDROID", {"system.img.gz", "system.img.gz.sha512", "system.img.tar.xz", "system.ZIP"}, ""},
      {"LOGO", {"logo.bmp.gz"}, "logo.bmp.gz"},
      {"RAMDISK", {"Unknown.img.gz"}, "Unknown.img.gz"},
      {"UBOOT", {"lk", "lk-verified.bin", "lk.bin", "lk.elf"}, "lk.bin"},
      {"UBOOT", {"lk", "lk_QX2630_PCB01.bin"}, "lk_QX2630_PCB01.bin"},
      {"UBOOT", {"lk.bin", "uboot_QX2630.bin", "uboot_QX2630_old.bin"}, "uboot_QX2630.bin"},
      {"MBR", {"MBR", "MBR.txt", "MBR_old.bin"}, "MBR"},
      {"LOGO", {"logo_1.bin", "logo_2.bin"}, "logo_2.bin"},
  };
  for (const auto& test : kCases) {
    const ScratchFolder images;
    const std::string layout =
        images.Write("qx2690.txt", test.partition + std::string(" 0x0\n{\n}\n"));
    for (const std::string& name : test.files) images.Write(name, "1234");
    std::filesystem::create_directory(images / "system");
    ASSERT_EQ(dl.LoadScatter(layout.c_str(), nullptr), S_DONE);
    EXPECT_EQ(dl.AutoLoadRomImages(layout.c_str()), S_DONE);
    EXPECT_EQ(dl.m_rom_list[0].m_flu.filepath(), test.chosen.empty() ? "" : images / test.chosen);
    EXPECT_EQ(dl.m_rom_list[0].m_enable, !test.chosen.empty());
  }
}

TEST_F(DLHandleTest, FailsWhenAnImageBesideATextLayoutDoesNotLoad) {
  const std::string layout = folder.Write(
      "qx2690.txt", "PRELOADER 0x0\n{\n}\nLOGO 0x1000\n{\n}\nANDROID 0x2000\n{\n}\nCACHE 0x3000");
  const std::string logo = folder.Write("logo.bin", "1234");
  folder.Write("preloader.map", "which is no boot loader");
  const auto load = [&] { return dl.AutoLoadRomImages(layout.c_str()); };
  ASSERT_EQ(dl.LoadScatter(layout.c_str(), nullptr), S_DONE);
  EXPECT_EQ(load(), S_DONE);
  folder.Write("preloader_qx2690.bin", "damaged");
  EXPECT_EQ(load(), S_DL_PC_BL_INVALID_GFH_FILE_INFO);
  EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr("preloader_qx2690.bin\""));
  EXPECT_EQ(dl.m_rom_list[1].m_flu.filepath(), logo);
  std::filesystem::remove(folder / "preloader_qx2690.bin");
  folder.Write("system.img", Image(0x1001));
  EXPECT_EQ(load(), S_DL_LOAD_REGION_IS_OVERLAP);
  std::filesystem::remove(folder / "system.img");
  std::filesystem::create_symlink("nowhere", folder / "system.img");
  EXPECT_EQ(load(), S_BKHND_FILE_LOAD_FAIL);
}

TEST_F(DLHandleTest, LoadsImagesByTheNamesOfTheirPartitions) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  RomFile& loader = dl.m_rom_list[0];
  loader.m_name = "BOOTLOADER";
  loader.m_rom_type = NORMAL_ROM;
  loader.m_is_download = true;
  const auto load = [&] { return dl.AutoLoadByScatRegionName((folder / "layout.txt").c_str(), 1); };
  for (const char* name : {"A_BOOTLOADER_DA.bin", "B.bin", "LOGO"}) folder.Write(name, "1234");
  EXPECT_EQ(load(), S_FILEPATH_NOT_SPECIFIED_YET);
  EXPECT_TRUE(dl.m_rom_list[1].IsLoaded());
  int stop = BOOT_STOP;
  dl.m_p_stop_flag = &stop;
  EXPECT_EQ(load(), S_STOP);
  stop = 0;

  const std::string found = folder.Write("C_BOOTLOADER_V1.bin", "1234");
  const std::string chosen = folder.Write("other logo", "1234");
  ASSERT_EQ(dl.Rom_Load(1, chosen.c_str()), S_DONE);
  folder.Write("BOOT", "");
  EXPECT_EQ(load(), S_BKHND_FILE_LOAD_FAIL);  // though the last one that it tries is loaded
  EXPECT_EQ(loader.m_flu.filepath(), found);
  EXPECT_EQ(dl.m_rom_list[1].m_flu.filepath(), chosen);
}

TEST_F(DLHandleTest, ALayoutNamesNoFilesElsewhere) {
  folder.Write("secret", "1234");
  std::filesystem::create_directory(folder / "images");
  const std::string names[] = {"../secret", "..\\secret", folder / "secret"};
  for (const std::string& name : names) {
    const std::string layout = LayoutFile(name);
    const std::string inside = folder / "images/layout.txt";
    std::filesystem::rename(layout, inside);
    ASSERT_EQ(dl.LoadScatter(inside.c_str(), nullptr), S_DONE);
    EXPECT_EQ(dl.AutoLoadRomImages(inside.c_str()), S_DL_SCAT_INCORRECT_FORMAT) << name;
    EXPECT_FALSE(dl.m_rom_list[1].IsLoaded());
    dl.m_rom_list[1].m_name = name;
    EXPECT_EQ(dl.AutoLoadByScatRegionName(inside.c_str(), NORMAL_ROM), S_DL_SCAT_INCORRECT_FORMAT);
    EXPECT_FALSE(dl.m_rom_list[1].IsLoaded());
  }
}

TEST_F(DLHandleTest, ListsReservedPartitionsLast) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  dl.m_rsv_rom_list.resize(1);
  dl.m_rsv_rom_list[0].m_name = std::string(70, 'n');
  ROM_INFO infos[4];
  EXPECT_EQ(dl.Rom_GetInfoAll(infos, 3), S_INVALID_ARGUMENTS);
  ASSERT_EQ(dl.Rom_GetInfoAll(infos, 4), S_DONE);
  EXPECT_STREQ(infos[2].name, "BOOT");
  EXPECT_EQ(infos[3].index, 3);
  EXPECT_EQ(infos[3].name, std::string(63, 'n'));
}

TEST_F(DLHandleTest, AListFindsTheLayoutForAChip) {
  ASSERT_EQ(LoadLayout(), S_DONE);
  DL_HANDLE other;
  DL_HANDLE_LIST list;
  DL_HANDLE* found = nullptr;
  const BBChipID chip = BBChipIDMap::FindByName("QX2690");
  EXPECT_EQ(list.CheckAllHandleReady(nullptr, false), S_INVALID_ARGUMENTS);
  EXPECT_EQ(list.CompareAllBBChipHWID(chip, &found), S_INVALID_ARGUMENTS);
  list.m_handles = {&other, &dl};
  EXPECT_EQ(list.CheckAllHandleReady(nullptr, false), S_BKHND_LIST_IS_EMPTY);
  EXPECT_EQ(list.CompareAllBBChipHWID(chip, &found), S_DONE);
  EXPECT_EQ(found, &dl);
  EXPECT_EQ(list.CompareAllBBChipHWID(BBChipIDMap::FindByName("QX2670"), &found),
            S_DLIST_BBCHIP_HW_VER_NOT_MATCHED);
}

TEST_F(DLHandleTest, AListTellsRevisionsApartByTheirMainCode) {
  DL_HANDLE first, second, again;
  const BBChipID newer = BBChipIDMap::Find(0x2690, 0x8A00, 1);
  first.m_bbchip_type = second.m_bbchip_type = again.m_bbchip_type = 140;
  first.m_rom_id.m_bbchip_id = BBChipIDMap::Find(0x2690, 0x8A00, 0);
  second.m_rom_id.m_bbchip_id = again.m_rom_id.m_bbchip_id = newer;
  DL_HANDLE_LIST list;
  DL_HANDLE* found = nullptr;
  ASSERT_EQ(list.Add(&first), S_DONE);
  EXPECT_EQ(list.CompareAllBBChipHWID(newer, &found), S_DLIST_BBCHIP_HW_VER_NOT_MATCHED);
  EXPECT_EQ(list.Add(&second), S_DONE);
  EXPECT_EQ(list.Add(&again), S_DLIST_SAME_BBCHIP_SW_VER);
  for (DL_HANDLE* const wanted : {&first, &second}) {
    EXPECT_EQ(list.CompareAllBBChipHWID(wanted->m_rom_id.m_bbchip_id, &found), S_DONE);
    EXPECT_EQ(found, wanted);
  }
}

TEST_F(DLHandleTest, RoundsPacketLengths) {
  const std::pair<uint16_t, uint32_t> kCases[] = {{1, 256}, {256, 256}, {257, 512}, {65535, 51200}};
  for (const auto& [length, rounded] : kCases) {
    EXPECT_EQ(dl.SetPacketLength(length), S_DONE);
    EXPECT_EQ(dl.m_packet_length, rounded);
  }
  EXPECT_EQ(dl.SetPacketLength(0), S_INVALID_ARGUMENTS);
}

TEST_F(DLHandleTest, KnowsTheKindOfItsPartitionTable) {
  EXPECT_FALSE(dl.IsGPTLayout());
  dl.m_rsv_rom_list.resize(2);
  dl.m_rsv_rom_list[0].m_name = "sgpt";
  EXPECT_FALSE(dl.IsGPTLayout());
  dl.m_rsv_rom_list[1].m_name = "sgpt";
  EXPECT_TRUE(dl.IsGPTLayout());
}

}  // namespace
}  // namespace burnkit
