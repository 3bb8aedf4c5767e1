// The table that a layout gets on each kind of storage.
#include "BurnkitLib/storage/fit_layout.h"

#include <gtest/gtest.h>

#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint64_t kSize = 0x10000000, kBlock = 0x40000;

DA_REPORT ReportOf(uint32_t storage) {
  DA_REPORT report{};
  report.m_nor_ret = storage != HW_STORAGE_NOR;
  report.m_nand_ret = storage != HW_STORAGE_NAND;
  report.m_emmc_ret = storage != HW_STORAGE_EMMC;
  report.m_sdmmc_ret = storage != HW_STORAGE_SDMMC;
  report.m_nor_flash_size = report.m_nand_flash_size = report.m_sdmmc_ua_size =
      report.m_emmc_ua_size = kSize;
  report.m_emmc_boot1_size = 0x400000;
  report.m_nand_pagesize = 4096;
  report.m_nand_pages_per_block = 64;
  return report;
}

Layout TextLayout(uint32_t storage) {
  Layout layout;
  layout.m_layout_file_type = LAYOUT_SCATTER_FILE;
  ParseScatterFile("A 0x0 B 0x100000 __NODL_RSV_OTP 0xFFFF0030 __NODL_BMTPOOL 0xFFFF0020", "",
                   nullptr, &layout);
  layout.m_storage_type = storage;
  return layout;
}

std::string TableOf(Layout layout) {
  std::vector<RomFile> table;
  const STATUS_E result = RegulatePTInfo(ReportOf(layout.m_storage_type), &layout, &table);
  if (result != S_DONE) return StatusToString(result);
  std::string text;
  for (const RomFile& rom : table)
    text += sys::Format("%lx+%lx;", rom.m_begin_addr, rom.m_partition_size);
  return text;
}

TEST(FitLayoutTest, GivesTheLastPartitionWhatTheReservedOnesLeave) {
  EXPECT_EQ(TableOf(TextLayout(HW_STORAGE_EMMC)),
            "0+100000;100000+f900000;ffff0030+600000;ffff0020+400000;");
  EXPECT_EQ(TableOf(TextLayout(HW_STORAGE_SDMMC)),
            "0+100000;100000+f500000;ffff0030+600000;ffff0020+400000;");
  EXPECT_EQ(TableOf(TextLayout(HW_STORAGE_NAND)),
            "0+100000;100000+ea80000;ffff0030+c00000;ffff0020+0;");
  EXPECT_EQ(TableOf(TextLayout(HW_STORAGE_NOR)), "0+100000;100000+ffef0030;ffff0030+0;ffff0020+0;");
  EXPECT_EQ(TableOf(TextLayout(HW_STORAGE_NONE)), "");

  Layout beyond = TextLayout(HW_STORAGE_EMMC);
  beyond.m_rom_list.back().m_begin_addr = kSize + 0x400000;
  EXPECT_EQ(TableOf(beyond), "S_NOT_ENOUGH_STORAGE_SPACE");

  Layout pool = TextLayout(HW_STORAGE_NAND);
  pool.m_bmt_size_info = {0x10, kBlock, 0x10 * kBlock};
  EXPECT_EQ(TableOf(pool), "0+100000;100000+ee80000;ffff0030+c00000;ffff0010+0;");
  pool.m_bmt_size_info.size = kSize;
  EXPECT_EQ(TableOf(pool), "S_NOT_ENOUGH_STORAGE_SPACE");

  Layout gpt = TextLayout(HW_STORAGE_NAND);
  gpt.m_rsv_rom_list.back().m_name = "sgpt";
  EXPECT_EQ(TableOf(gpt), "");
}

TEST(FitLayoutTest, ListsASuperPartitionOfAPackageForACard) {
  const auto rom_at = [](uint64_t address, uint64_t size) {
    RomFile rom;
    rom.m_begin_addr = address;
    rom.m_partition_size = size;
    return rom;
  };
  Layout package;
  package.m_is_sci_dl = true;
  package.m_storage_type = HW_STORAGE_SDMMC;
  package.m_rom_list = {rom_at(0, 0x100000), rom_at(0x300000, 1)};
  package.m_super_boost_map["super"] = {rom_at(0x100000, 0x200000), rom_at(0x180000, 0x1000)};
  EXPECT_EQ(TableOf(package), "0+100000;100000+200000;300000+fd00000;");
  package.m_rom_list.pop_back();
  EXPECT_EQ(TableOf(package), "0+100000;100000+200000;");
}

TEST(FitLayoutTest, MeasuresTheLastImageAgainstTheStorageAndNotItsPlaceholder) {
  const std::vector<uint8_t> image(1000);
  Layout layout = TextLayout(HW_STORAGE_NOR);
  RomFile& last = layout.m_rom_list.back();
  last.m_flu.LoadBuf(image);
  last.m_enable = true;
  layout.m_rsv_rom_list[0].m_partition_size = kSize - 0x100000 - 1000;
  EXPECT_EQ(CheckImagesFit(ReportOf(HW_STORAGE_NOR), layout), S_DONE);
  ++layout.m_rsv_rom_list[0].m_partition_size;
  EXPECT_EQ(CheckImagesFit(ReportOf(HW_STORAGE_NOR), layout), S_NOT_ENOUGH_STORAGE_SPACE);
  last.m_must_fit = false;
  EXPECT_EQ(CheckImagesFit(ReportOf(HW_STORAGE_NOR), layout), S_DONE);
}

TEST(FitLayoutTest, TellsReservedSizesByTheDistancesOfTheirAddresses) {
  Layout layout = TextLayout(HW_STORAGE_NAND);
  uint64_t reserved = 0;
  ASSERT_EQ(CalcReservedRomSize(ReportOf(HW_STORAGE_NAND), &layout, &reserved), S_DONE);
  EXPECT_EQ(reserved, (0x30 + 2) * kBlock);
  EXPECT_EQ(layout.m_rsv_rom_list[0].m_partition_size, 0x10 * kBlock);
  EXPECT_EQ(layout.m_rom_list[1].m_partition_size, kSize - reserved - 0x100000);
}

}  // namespace
}  // namespace burnkit
