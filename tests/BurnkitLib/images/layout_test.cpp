// Layout files: good ones, and all the ways in which they can be broken.
#include "BurnkitLib/images/layout.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/images/layout_enums.h"
#include "BurnkitLib/images/partition_defaults.h"
#include "simulator/chip/files.h"

namespace burnkit {
namespace {

using testing::HasSubstr;

std::string GoodLayout() {
  return simulator::chip::Layout{{{"LOGO", "logo.bin", 0x100000}, {"BOOT", "boot.img", 0x200000}}}
      .Text();
}

// Replaces the last occurrence, so that it hits a partition rather than the head.
std::string With(std::string text, const std::string& old_text, const std::string& new_text) {
  const size_t place = text.rfind(old_text);
  EXPECT_NE(place, std::string::npos) << old_text;
  return text.replace(place, old_text.size(), new_text);
}

std::vector<std::string> Lines(const std::string& text) {
  std::vector<std::string> lines;
  for (size_t start = 0; start < text.size();) {
    const size_t end = text.find('\n', start) + 1;
    lines.push_back(text.substr(start, end - start));
    start = end;
  }
  return lines;
}

STATUS_E Parse(const std::string& text, Layout* layout) {
  const STATUS_E result = ParseLayoutConfigFile(text, nullptr, layout);
  return result == S_DONE ? ScatterValidateCheck(*layout) : result;
}
STATUS_E Parse(const std::string& text) {
  Layout layout;
  return Parse(text, &layout);
}

TEST(LayoutTest, TellsPartitionsAndSettings) {
  Layout layout;
  ASSERT_EQ(Parse(GoodLayout(), &layout), S_DONE);
  EXPECT_EQ(layout.m_storage_type, HW_STORAGE_EMMC);
  EXPECT_EQ(layout.m_bbchip_type, 140u);
  EXPECT_EQ(layout.m_boot_channel, 0u);
  EXPECT_TRUE(layout.m_general_setting.skip_pmt_operate);
  EXPECT_EQ(layout.m_general_setting.block_size, 0x20000u);
  ASSERT_EQ(layout.m_rom_list.size(), 3u);
  EXPECT_EQ(layout.m_preloader_index, 0u);
  EXPECT_EQ(layout.m_rom_list[0].m_rom_type, SV5_BL_BIN);
  EXPECT_EQ(layout.m_rom_list[0].m_part_id, EMMC_PART_BOOT1);
  const RomFile& boot = layout.m_rom_list[2];
  EXPECT_EQ(boot.m_name, "BOOT");
  EXPECT_EQ(boot.m_file_name, "boot.img");
  EXPECT_EQ(boot.m_begin_addr, 0x200000u);
  EXPECT_EQ(boot.m_partition_size, 0x200000u);
  EXPECT_EQ(boot.m_part_id, EMMC_PART_USER);
  EXPECT_EQ(boot.m_operation_type, UPDATE);
  EXPECT_TRUE(boot.m_is_download);
  EXPECT_FALSE(boot.m_enable);
  EXPECT_TRUE(layout.m_rom_list[1].m_boundary_check);
  EXPECT_FALSE(boot.m_boundary_check);  // nothing follows
}

TEST(LayoutTest, ItsStorageMayStandInSmallLetters) {
  Layout layout;
  ASSERT_EQ(Parse(With(GoodLayout(), "storage: EMMC", "storage: emmc"), &layout), S_DONE);
  EXPECT_TRUE(layout.IsNewEMMCLayout());
  EXPECT_EQ(layout.m_rom_list[0].m_part_id, EMMC_PART_BOOT1);
}

TEST(LayoutTest, ADownloadTypeHoldsForItsPartitionAlone) {
  Layout layout;
  ASSERT_EQ(
      Parse(With(GoodLayout(), "logo.bin\n", "logo.bin\n  download_type: FULL_PAGE\n"), &layout),
      S_DONE);
  EXPECT_EQ(layout.m_rom_list[1].m_download_type, FULL_PAGE);
  EXPECT_EQ(layout.m_rom_list[2].m_download_type, 0u);
}

TEST(LayoutTest, IsRefusedWithoutAnyOfItsKeys) {
  const std::vector<std::string> lines = Lines(GoodLayout());
  int refused = 0;
  for (size_t missing = 0; missing < lines.size(); ++missing) {
    // These may be left out: the last one only in the head.
    const bool is_optional = lines[missing].find("skip_") != std::string::npos ||
                             lines[missing].find("linear_start_addr") != std::string::npos ||
                             lines[missing] == "      type: NORMAL\n";
    // A key that opens a list item takes the item with it.
    if (lines[missing].find("- ") != std::string::npos || is_optional) continue;
    std::string text;
    for (size_t i = 0; i < lines.size(); ++i) text += i == missing ? "" : lines[i];
    EXPECT_EQ(Parse(text), S_DL_SCAT_INCORRECT_FORMAT) << lines[missing];
    ++refused;
  }
  EXPECT_EQ(refused, 6 + 3 * 12);  // of the head, of each partition
}

TEST(LayoutTest, IsRefusedWhenItBreaksOff) {
  const std::vector<std::string> lines = Lines(GoodLayout());
  std::string text;
  for (size_t i = 0; i + 1 < lines.size(); ++i) {
    text += lines[i];
    const bool ends_a_partition = lines[i].find("reserve:") != std::string::npos;
    EXPECT_EQ(Parse(text) == S_DONE, ends_a_partition) << text;
  }
}

TEST(LayoutTest, VersionsDifferInTheirKeys) {
  const struct {
    const char* version;
    const char* keys;  // of the head
    std::function<bool(const Layout&)> holds;
  } kCases[] = {
      {"V1.1.1", "",
       [](const Layout& l) { return l.m_rom_list[1].m_part_id == 255 && !l.IsNewEMMCLayout(); }},
      {"V1.1.3", "ext_id_check: yes\n      ext_id_reg: 0x10\n      ext_id_value: 010",
       [](const Layout& l) {
         return l.m_general_setting.ext_id_check && l.m_general_setting.ext_id_reg == 16 &&
                l.m_general_setting.ext_id_value == 8;
       }},
      {"V1.1.4", "target_board_platform: qx2670",
       [](const Layout& l) { return l.m_bbchip_type == 134; }},
      {"V1.1.6", "check_bootloaders_consistency: true",
       [](const Layout& l) { return l.m_general_setting.check_bootloaders_consistency; }},
      {"V1.1.8", "modem_check: true\n      modem: LTE",
       [](const Layout& l) { return l.m_general_setting.modem == "LTE"; }},
      {"V1.2.0", "", [](const Layout& l) { return l.IsNewEMMCLayout(); }},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.version);
    const std::string text = With(GoodLayout(), "V1.1.2", test.version);
    Layout layout;
    ASSERT_EQ(
        Parse(With(text, "type: NORMAL\n", std::string("type: NORMAL\n      ") + test.keys + "\n"),
              &layout),
        S_DONE);
    EXPECT_TRUE(test.holds(layout));
    EXPECT_EQ(Parse(text), *test.keys ? S_DL_SCAT_INCORRECT_FORMAT : S_DONE);
  }
}

TEST(LayoutTest, ReadsTheSecondForm) {
  // The partitions and what concerns the storage move into a list of their own.
  std::string text = With(GoodLayout(), "V1.1.2", "V2.1.0");
  text = With(text, "      storage: EMMC\n      boot_channel: MSDC_0\n      block_size: 0x20000\n",
              "");
  const size_t first = text.find("- partition_index");
  std::string partitions;
  for (const std::string& line : Lines(text.substr(first))) partitions += "    " + line;
  const std::string head = text.substr(0, first);
  const std::string storage =
      "- description:\n    - info:\n        - storage: UFS\n          boot_channel: MSDC_1\n"
      "          block_size: 4096\n";
  Layout layout;
  ASSERT_EQ(Parse(head + storage + partitions, &layout), S_DONE);
  EXPECT_EQ(layout.m_rom_list.size(), 3u);
  EXPECT_EQ(layout.m_storage_type, HW_STORAGE_UFS);
  EXPECT_EQ(layout.m_boot_channel, 1u);
  const std::string kept = "  was:\n    partition_name: X\n";
  EXPECT_EQ(Parse(head + kept + storage + partitions), S_DONE);
  EXPECT_EQ(Parse(head), S_DL_SCAT_INCORRECT_FORMAT);
  EXPECT_EQ(Parse(head + "- description: none\n"), S_DL_SCAT_INCORRECT_FORMAT);
}

TEST(LayoutTest, SetsReservedPartitionsApart) {
  std::string text = With(GoodLayout(), "partition_name: BOOT", "partition_name: bmtpool");
  text = With(text, "is_reserved: false", "is_reserved: true");
  text = With(text, "partition_size: 0x200000", "partition_size: 0x2800000");
  Layout layout;
  ASSERT_EQ(Parse(text, &layout), S_DONE);
  EXPECT_EQ(layout.m_rom_list.size(), 2u);
  EXPECT_EQ(layout.m_rsv_rom_list.size(), 1u);
  EXPECT_EQ(layout.m_bmt_size_info.block_count, 320u);
  EXPECT_FALSE(layout.m_is_combo_nand);
  EXPECT_FALSE(layout.m_rom_list[1].m_boundary_check);
}

TEST(LayoutTest, HostileFilesAreRefused) {
  std::string many = GoodLayout();
  const std::string partition = many.substr(many.rfind("- partition_index"));
  for (int i = 0; i < 126; ++i) many += partition;
  const struct {
    const char* what;
    std::string text;
    STATUS_E result;
  } kCases[] = {
      {"nothing", "", S_DL_SCAT_INCORRECT_FORMAT},
      {"text", "hello", S_DL_SCAT_INCORRECT_FORMAT},
      {"a syntax error", GoodLayout() + "- {", S_DL_SCAT_INCORRECT_FORMAT},
      {"bytes", std::string("\0\xFF\x80- general", 12), S_DL_SCAT_INCORRECT_FORMAT},
      {"depth", std::string(100000, '['), S_DL_SCAT_INCORRECT_FORMAT},
      {"too many partitions", many, S_DL_SCAT_INCORRECT_FORMAT},
      {"no partition", GoodLayout().substr(0, GoodLayout().find("- partition_index")),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"an unknown version", With(GoodLayout(), "V1.1.2", "V1.9.0"), S_DL_SCAT_VERSION_UNSUPPORTED},
      {"the text form's version", With(GoodLayout(), "V1.1.2", "V0.0.0"),
       S_DL_SCAT_VERSION_UNSUPPORTED},
      {"a flag that is none",
       With(GoodLayout(), "skip_pmt_operate: true", "skip_pmt_operate: ture"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a flag whose key is misspelt",
       With(GoodLayout(), "skip_pmt_operate: true", "skip-pmt-operate: true"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a number that is none", With(GoodLayout(), "size: 0x200000", "size: 0xsize"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a negative number", With(GoodLayout(), "size: 0x200000", "size: -1"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a number that doesn't fit",
       With(GoodLayout(), "size: 0x200000", "size: 0x12345678123456781"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a letter for a digit", With(GoodLayout(), "addr: 0x200000", "addr: 0x20O000"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a unit", With(GoodLayout(), "size: 0x200000", "size: 2M"), S_DL_SCAT_INCORRECT_FORMAT},
      {"a unit apart", With(GoodLayout(), "size: 0x200000", "size: 2 MiB"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"groups of digits", With(GoodLayout(), "size: 0x200000", "size: 2,097,152"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"groups with blanks", With(GoodLayout(), "addr: 0x200000", "addr: 0x20 F000"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a product", With(GoodLayout(), "size: 0x200000", "size: 2048 * 1024"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a partition that is no item", With(GoodLayout(), "- partition_index", "partition_index"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"the first partition without its first line",
       With(GoodLayout(), "- partition_index: SYS0", "#- partition_index: SYS0"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a partition in the head",
       With(GoodLayout(), "- partition_index: SYS0",
            "    - partition_name: LOST\n- partition_index: SYS0"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a partition behind the list", GoodLayout() + "partition_name: LOST\n",
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a word behind the list", GoodLayout() + "\x1A", S_DONE},
      {"a comma behind the list", GoodLayout() + ",\n", S_DONE},
      {"a note behind the list", GoodLayout() + "Note: as of June: final\n", S_DONE},
      {"a partition taken out behind a note", GoodLayout() + "Note\n#- partition_name: OLD\n",
       S_DONE},
      {"a line of dashes in the list",
       With(GoodLayout(), "- partition_index", "-------- own\n- partition_index"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"another document", GoodLayout() + "---\n" + GoodLayout(), S_DONE},
      {"a remark that becomes a name", With(GoodLayout(), "name: BOOT", "name: BOOT // new"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a name with a blank", With(GoodLayout(), "name: BOOT", "name: BOOT 2"), S_DONE},
      {"a remark", With(GoodLayout(), "size: 0x200000", "size: 0x200000 (2 MiB)"), S_DONE},
      {"a remark like a unit", With(GoodLayout(), "size: 0x200000", "size: 0x1000000 16 MB"),
       S_DONE},
      {"a remark in words", With(GoodLayout(), "size: 0x200000", "size: 2097152 bytes"), S_DONE},
      {"a suffix of C", With(GoodLayout(), "size: 0x200000", "size: 0x200000ULL"), S_DONE},
      {"a key twice", With(GoodLayout(), "  region:", "  partition_size: 0x300000\n  region:"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a key twice, with one value",
       With(GoodLayout(), "  region:", "  partition_size: 0x200000\n  region:"), S_DONE},
      {"a key of its author's",
       With(GoodLayout(), "  region:", "  partition_name_was: X\n  region:"), S_DONE},
      {"a partition kept in a key of its author's",
       With(GoodLayout(), "  region:", "  was:\n    partition_name: X\n  region:"), S_DONE},
      {"a partition kept as a text",
       With(GoodLayout(), "  region:", "  was: |\n    - partition_name: X\n  region:"), S_DONE},
      {"a text that goes on at the left",
       With(GoodLayout(), "  region:", "  was: \"\npartition_name: X\"\n  region:"), S_DONE},
      {"a key of the head twice",
       With(GoodLayout(), "      boot_channel:", "      storage: NAND\n      boot_channel:"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"a partition without a name", With(GoodLayout(), "name: BOOT", "name:"),
       S_DL_SCAT_INCORRECT_FORMAT},
      {"an odd address",
       With(GoodLayout(), "physical_start_addr: 0x200000", "physical_start_addr: 0x200002"),
       S_DL_SCAT_ADDR_IS_NOT_WORD_ALIGN},
      {"the same address twice",
       With(GoodLayout(), "physical_start_addr: 0x200000", "physical_start_addr: 0x100000"),
       S_DL_SCAT_ADDR_IS_NOT_ASCENDING_ORDER},
      {"an image without a file", With(GoodLayout(), "boot.img", "NONE"), 5080},
  };
  for (const auto& test : kCases) EXPECT_EQ(Parse(test.text), test.result) << test.what;
}

TEST(LayoutTest, SaysWhatIsWrongAndWhere) {
  const struct {
    std::string text;
    const char* message;
  } kCases[] = {
      {With(GoodLayout(), "region: EMMC_USER", "regoin: EMMC_USER"),
       "Line 40 of the layout file: region is missing"},
      {With(GoodLayout(), "size: 0x200000", "size: 2M"),
       "Line 47 of the layout file: partition_size is no whole number"},
      {With(GoodLayout(), "- partition_index", "partition_index"),
       "Line 40 of the layout file: this belongs to no partition"},
      {With(GoodLayout(), "V1.1.2", "V1.9.0"), "scatter version(V1.9.0) is not supported."},
  };
  for (const auto& [text, message] : kCases) {
    EXPECT_NE(Parse(text), S_DONE);
    EXPECT_EQ(GetLastErrorMessage(), message);
  }
  Layout layout;
  EXPECT_EQ(ParseScatterFile("LOGO 0x0\n{\n}\nBOOT BOOT 0x10\n", "", nullptr, &layout),
            S_DL_SCAT_INCORRECT_FORMAT);
  EXPECT_EQ(GetLastErrorMessage(), "Line 4 of the layout file: an address was expected");
}

TEST(LayoutTest, CanBeStopped) {
  const int stop = BOOT_STOP;
  Layout layout;
  EXPECT_EQ(ParseLayoutConfigFile(GoodLayout(), &stop, &layout), S_STOP);
}

TEST(LayoutTest, FilesAreKnownByTheirFirstLines) {
  EXPECT_EQ(UpdateLayoutFileType(GoodLayout()), LAYOUT_CONFIG_FILE);
  EXPECT_EQ(UpdateLayoutFileType("#\r\n# x\r\n- general: QBT_PLATFORM_CFG\r\n"),
            LAYOUT_CONFIG_FILE);
  EXPECT_EQ(UpdateLayoutFileType(std::string(10, '\n') + GoodLayout()), LAYOUT_UNKNWON_FILE);
  EXPECT_EQ(UpdateLayoutFileType("PRELOADER 0x0\r\n{\r\n}\r\n"), LAYOUT_SCATTER_FILE);
  EXPECT_EQ(UpdateLayoutFileType("PRELOADER 0x0\n{ \n}\n"), LAYOUT_UNKNWON_FILE);
  EXPECT_EQ(UpdateLayoutFileType(""), LAYOUT_UNKNWON_FILE);
}

TEST(LayoutTest, WordsStandForValues) {
  EXPECT_EQ(QueryStorageEnumValue("ufs"), HW_STORAGE_UFS);
  EXPECT_EQ(QueryStorageEnumValue(" EMMC"), HW_STORAGE_NONE);
  EXPECT_EQ(QueryBootChannelEnumValue("msdc_1"), 1u);
  EXPECT_EQ(QueryBootChannelEnumValue("MSDC_5"), 5u);
  EXPECT_EQ(QueryBBChipEnumValue("no such chip"), UNKNOWN_BBCHIP_TYPE);
  EXPECT_EQ(StrToRomType("yaffs_img"), UNKNOWN_ROM);
  EXPECT_EQ(StrToEMMCPart("EMMC_BOOT1_BOOT2"), 10u);
  EXPECT_EQ(StrToUFSPart("UFS_LU2"), 3u);
  EXPECT_EQ(QueryDefaultRomType("HW_STORAGE_NAND", "FAT"), UBI_IMG);
  EXPECT_EQ(QueryDefaultRomType("hw_storage_nand", "FAT"), FAT_IMG);
  EXPECT_EQ(QueryDefaultRomType("HW_STORAGE_EMMC", "SYSTEM"), NORMAL_ROM);
  EXPECT_EQ(RomOperType("__NODL_NVRAM"), BINREGION);
  EXPECT_EQ(RomOperType("preloader"), UNKNOWN_PARTITION_OPERATION);
  EXPECT_EQ(RomDefaultType("ANDROID"), YAFFS_IMG);
  EXPECT_EQ(ImagePrefix("TEE1"), "tz,tz.img");
  EXPECT_EQ(ImageSuffix("BOOT"), "nonsecure");
  EXPECT_EQ(ImageSuffix("MBR"), "");
}

TEST(RegionNameTest, FindsAPartitionByItsNameOrItsBeginning) {
  Layout layout;
  for (const char* const name : {"SYSTEM_B", "SYSTEM"})
    layout.m_rom_list.emplace_back().m_name = name;
  EXPECT_EQ(layout.GetRomFileFromRomList("SYSTEM"), 1u);
  EXPECT_EQ(layout.GetRomFileFromRomList("SYS"), std::nullopt);
  EXPECT_EQ(layout.GetRomIndexByName("SYSTEM"), 0u);
  EXPECT_EQ(layout.GetRomIndexByName(""), std::nullopt);
}

TEST(RegionNameTest, SetsReservedRegionsApartAndNotesTheirSizes) {
  const struct {
    const char* name;
    uint64_t start;
    bool is_skipped;
  } kCases[] = {
      {"__NODL_RSV_BMTPOOL", 0xFFFF0050, true},
      {"__NODL_RSV_OTP", 0xFFFF0200, true},
      {"__HIDDEN_BMTPOOL", 0x60, true},
      {"CACHE", 0x1FFFF0000, true},
      {"CACHE", 0x1FFFE0000, false},
  };
  Layout layout;
  for (const auto& [name, start, is_skipped] : kCases) {
    EXPECT_EQ(layout.IsSkipTheScatterRegionInit(name, start, 0), is_skipped) << name;
  }
  EXPECT_EQ(layout.m_bmt_size_info.block_count, 0x50u);
  EXPECT_EQ(layout.m_otp_block_num, 0xFFFF0200u);
}

TEST(RegionNameTest, ReadsTheWordsOfPackages) {
  EXPECT_EQ(StringToStorageType("NAND_emmc"), HW_STORAGE_EMMC);
  EXPECT_EQ(StringToStorageType("Nand"), HW_STORAGE_NONE);
  std::string_view name = "EMMC_BOOTP2_A";
  EXPECT_EQ(ParsePartitionType(&name), EMMC_PART_BOOT2);
  EXPECT_EQ(ParsePartitionType(&name), EMMC_PART_USER);
  EXPECT_EQ(name, "EMMC");
}

}  // namespace
}  // namespace burnkit
