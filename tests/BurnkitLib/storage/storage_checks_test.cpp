#include "BurnkitLib/storage/storage_checks.h"

#include <gtest/gtest.h>

#include "BurnkitLib/host/last_error.h"

namespace burnkit {
namespace {

class StorageChecksTest : public testing::Test {
 protected:
  StorageChecksTest() {
    report.m_nor_ret = S_DA_NOR_FLASH_NOT_FOUND;
    report.m_nand_ret = S_DA_NAND_FLASH_NOT_FOUND;
    report.m_sdmmc_ret = S_DA_SDMMC_FLASH_NOT_FOUND;
    report.m_emmc_boot1_size = 1000;
    report.m_emmc_ua_size = 99000;
    dl.m_storage_type = HW_STORAGE_EMMC;
  }
  void AddImage(const char* name, uint64_t address, std::span<const uint8_t> image) {
    RomFile rom;
    rom.m_name = name;
    rom.m_begin_addr = address;
    rom.m_enable = true;
    rom.m_flu.LoadBuf(image);
    dl.m_rom_list.push_back(rom);
  }

  DA_REPORT report{};
  Layout dl;
  const std::vector<uint8_t> image = std::vector<uint8_t>(1000);
};

TEST_F(StorageChecksTest, WorksOnTheStorageThatThereIs) {
  EXPECT_EQ(GetTargetStorageType(HW_STORAGE_EMMC, report), uint32_t{HW_STORAGE_EMMC});
  EXPECT_EQ(GetTargetStorageType(HW_STORAGE_UFS, report), uint32_t{HW_STORAGE_EMMC});
  EXPECT_EQ(IsStorageTypeMatch(dl, report), S_DONE);
  dl.m_storage_type = HW_STORAGE_NAND;
  EXPECT_EQ(IsStorageTypeMatch(dl, report), S_STORAGE_NOT_MATCH);
  EXPECT_EQ(GetLastErrorMessage(),
            "Storage type mismatch!\nscatter storage type is \tHW_STORAGE_NAND\n"
            "target storage type is \tHW_STORAGE_EMMC\n");
  report.m_emmc_ret = S_DA_EMMC_FLASH_NOT_FOUND;
  EXPECT_EQ(GetTargetStorageType(HW_STORAGE_EMMC, report), uint32_t{HW_STORAGE_NONE});
}

TEST_F(StorageChecksTest, MeasuresTheLastImage) {
  const auto fits = [&] { return IsStorageSizeEnough(dl, report) == S_DONE; };
  EXPECT_TRUE(fits());
  AddImage("system", 99000, image);
  EXPECT_TRUE(fits());  // to the last byte
  AddImage("__NODL_RSV_OTP", 1 << 20, image);
  EXPECT_TRUE(fits());  // reserved places don't count
  dl.m_super_boost_map["super"] = {dl.m_rom_list[0]};
  dl.m_rom_list[0].m_begin_addr += 1;
  EXPECT_FALSE(fits());
  EXPECT_EQ(GetLastErrorMessage(),
            "ROM(system): 0x3e8 bytes at 0x182b9 don't fit into the storage, which has 0x186a0.");
  dl.m_rom_list[0].m_enable = false;
  EXPECT_TRUE(fits());
  dl.m_rom_list[0].m_enable = true;
  dl.m_rom_list[0].m_begin_addr = UINT64_MAX - 10;
  EXPECT_FALSE(fits());
}

TEST_F(StorageChecksTest, ANorLiesWhereItsFirstPartitionDoes) {
  dl.m_storage_type = HW_STORAGE_NOR;
  report.m_nor_flash_size = 0x101000;
  for (const uint64_t base : {0x00000000, 0x08000000, 0x10000000}) {
    dl.m_rom_list.clear();
    AddImage("code", base + 0x1000, image);
    AddImage("data", base + 0x100000, image);
    EXPECT_EQ(IsStorageSizeEnough(dl, report), S_DONE) << base;
    dl.m_rom_list[1].m_begin_addr += 0x08000000;  // where agents would take it for the same
    EXPECT_EQ(IsStorageSizeEnough(dl, report), S_NOT_ENOUGH_STORAGE_SPACE) << base;
  }
}

TEST_F(StorageChecksTest, MeasuresSparseImagesAsTheyWillBe) {
  std::vector<uint8_t> sparse = image;
  const uint8_t head[] = {0x3A, 0xFF, 0x26, 0xED, 1, 0, 0, 0, 28, 0, 12, 0, 0, 16, 0, 0, 20};
  std::ranges::copy(head, sparse.begin());  // 20 blocks of 4096 bytes
  AddImage("system", 100000 - 81920, sparse);
  EXPECT_EQ(IsStorageSizeEnough(dl, report), S_DONE);
  dl.m_rom_list[0].m_begin_addr += 1;
  EXPECT_EQ(IsStorageSizeEnough(dl, report), S_NOT_ENOUGH_STORAGE_SPACE);
}

}  // namespace
}  // namespace burnkit
