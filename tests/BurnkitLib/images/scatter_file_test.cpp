// Text layouts, and the installation's own rules for their partitions.
#include <gmock/gmock.h>

#include "BurnkitLib/images/cust_part_info.h"
#include "BurnkitLib/images/layout.h"
#include "System/text.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

std::string Listed(const std::vector<RomFile>& roms) {
  std::string text;
  for (const RomFile& rom : roms) {
    text +=
        sys::Format("%s %lx+%lx%s%s;", rom.m_name.c_str(), rom.m_begin_addr, rom.m_partition_size,
                    rom.m_is_download ? " load" : "", rom.m_boundary_check ? " check" : "");
  }
  return text;
}

TEST(ScatterFileTest, TakesNamesAndAddressesOutsideOfBraces) {
  Layout layout;
  ASSERT_EQ(ParseScatterFile("PRELOADER 0x0 0x20000\r\n{\r\n inner 0x5 { more } # }\n}\n"
                             "; LOGO 0x10\n9EBR1 + 0X1f00 4096\n__NODL_FAT-0x2000SYSTEM 0x3000\n"
                             "__NODL_RSV_OTP 0xFFFF0200 __NODL_RSV_BMTPOOL +0xffff0050",
                             "a_qx2670_NORMAL.txt", nullptr, &layout),
            S_DONE);
  EXPECT_EQ(Listed(layout.m_rom_list),
            "PRELOADER 0+1f00 load;EBR1 1f00+100 load check;__NODL_FAT 2000+1000 check;"
            "SYSTEM 3000+fffed200 load;");
  EXPECT_EQ(Listed(layout.m_rsv_rom_list),
            "__NODL_RSV_OTP ffff0200+0;__NODL_RSV_BMTPOOL ffff0050+0;");
  EXPECT_EQ(layout.m_otp_block_num, 0x200u);
  EXPECT_EQ(layout.m_bmt_size_info, (Layout::BmtSizeInfo{0x50, 0, 0x50}));
  EXPECT_EQ(layout.m_bbchip_type, 134u);
  EXPECT_EQ(layout.m_storage_type, uint32_t{HW_STORAGE_NOR});
  EXPECT_EQ(layout.Preloader()->m_rom_type, uint32_t{SV5_BL_BIN});
}

TEST(ScatterFileTest, IsRefusedWholeWhenItBreaksOff) {
  std::string many;
  for (int i = 0; i < 129; ++i) many += "A 0x0\n";
  for (const std::string& text : std::vector<std::string>{
           "", "0x0 A 0x0", "A 0x0 B", "A B 0x0", "A 0x0 { B 0x10", "A 0x0 } B 0x10 {", "A 0|1F",
           "A 0x10000000000000000", "A 0x0 // was 0x10", "A 0x0 {} /*\nB 0x10 {}\n*/",
           "A 0x0 /*\n// B 0x10", std::string(100, 'A') + " 0x0", many}) {
    Layout layout;
    EXPECT_EQ(ParseScatterFile(text, "", nullptr, &layout), S_DL_SCAT_INCORRECT_FORMAT) << text;
  }
  Layout layout;  // whose other marks as in C stand in remarks and blocks
  EXPECT_EQ(ParseScatterFile("A 0x0 { a/*.o }\n#/*\nB 0x10 {}\n#*/", "", nullptr, &layout), S_DONE);
  std::string open = "A 0x0";  // which mustn't take minutes
  for (int i = 0; i < 300'000; ++i) open += " /*";
  EXPECT_EQ(ParseScatterFile(open, "", nullptr, &layout), S_DONE);
}

TEST(CustPartInfoTest, CountsOnlyWhenAllItsSectionsAreComplete) {
  const ScratchFolder folder;
  const std::string own =
      "[CustPart1]\nscatter=LOGO\nprefix=,pic,img\nrom_type=yaffs_img\noper_type=PROTECTED\nsuffix="
      ".bak\n"
      "[CustPart2]\nscatter=NEW\nprefix=new\nrom_type=UBI_IMG\noper_type=UPDATE\nsuffix=x\n";
  const RomCustPartInfo info(folder.Write("whole.ini", own + "[Empty]\n"));
  EXPECT_TRUE(info.IsImagePrefixMatched("img1", "LOGO"));
  EXPECT_FALSE(info.IsImagePrefixMatched("logo.bin", "LOGO"));
  EXPECT_TRUE(info.IsImagePrefixMatched("u-boot.bin", "UBOOT"));
  EXPECT_TRUE(info.IsImagePrefixMatched("Unknown.bin", "OTHER"));
  EXPECT_TRUE(info.IsImageSuffixMatched("pic.bak", "LOGO"));
  EXPECT_FALSE(info.IsImageSuffixMatched("pic.bak.bak", "LOGO"));
  EXPECT_EQ(info.OperType("NEW"), UPDATE);
  EXPECT_EQ(info.DefaultType("NEW"), UNKNOWN_ROM);  // that table ended at the unknown word

  for (const std::string& text :
       {"key=value\n" + own, own + "[Other]\nkey=value\n", own.substr(0, own.size() - 2)}) {
    EXPECT_EQ(RomCustPartInfo(folder.Write("other.ini", text)).OperType("LOGO"), UPDATE) << text;
  }
}

}  // namespace
}  // namespace burnkit
