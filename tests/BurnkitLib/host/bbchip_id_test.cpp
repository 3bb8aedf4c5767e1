#include "BurnkitLib/host/bbchip_id.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace burnkit {
namespace {

TEST(BBChipIDTest, FindsTheFirstRowThatFits) {
  EXPECT_EQ(BBChipIDMap::Find(0x9300).DigitalDie.hw_ver, 0xCB00);
  EXPECT_STREQ(BBChipIDMap::Find(0x2630).m_bbchip_name, "QX2630");
  EXPECT_STREQ(BBChipIDMap::Find(0x2630, 0x8B00, 0xE100).m_bbchip_name, "QX2640");
  EXPECT_STREQ(BBChipIDMap::Find(0x2660, 0x8A00).m_bbchip_name, "QX2660");
  EXPECT_EQ(BBChipIDMap::FindByName("qx2640").DigitalDie.hw_code, 0x2630);
  EXPECT_FALSE(BBChipIDMap::FindByName("").IsKnown());
  EXPECT_FALSE(BBChipIDMap::Find(0x1234).IsKnown());
}

TEST(BBChipIDTest, NamesTypes) {
  EXPECT_STREQ(BBChipTypeToName(184), "QX2810");
  EXPECT_STREQ(BBChipTypeToName(AUTO_DETECT_BBCHIP), "AUTO_DETECT_BBCHIP");
  EXPECT_STREQ(BBChipTypeToName(148), "UNKNOWN_BBCHIP_TYPE");
  EXPECT_STREQ(ChipTypeToString(185), "TORVEN");
  EXPECT_STREQ(ChipTypeToString(100), "unknown chip type");
  EXPECT_EQ(BBChipTypeFromBBChipName("torvan"), 185u);
  EXPECT_EQ(BBChipTypeFromBBChipName(nullptr), uint32_t{UNKNOWN_BBCHIP_TYPE});
  EXPECT_EQ(GetBaseBBChipType(150), 145u);
  EXPECT_EQ(GetBaseBBChipType(141), 141u);
}

TEST(BBChipIDTest, KnowsWhichRevisionsFitEachOther) {
  const BBChipID image = BBChipIDMap::Find(0x3240, 0x8A00, 0x0101);
  BBChipID target = image;
  target.DigitalDie.hw_ver = 0xCB07;
  EXPECT_EQ(image.CompareHWVersion(target), S_DONE);
  target.DigitalDie.hw_ver = 0xCA00;
  EXPECT_EQ(image.CompareHWVersion(target), S_BROM_BBCHIP_HW_VER_INCORRECT);
  // Without a software version nothing proves that they do.
  const BBChipID unversioned = BBChipIDMap::Find(0x2690);
  EXPECT_EQ(unversioned.CompareHWVersion(unversioned), S_BROM_BBCHIP_HW_VER_INCORRECT);
}

TEST(BBChipIDTest, KnowsARevisionByItsDSPVersion) {
  BBChipID chip = BBChipIDMap::Find(0x2690);
  for (const auto& [dsp_ver, is_known] : {std::pair{0, true}, {0x8A00, true}, {7, false}}) {
    chip.DigitalDie.dsp_ver = static_cast<uint16_t>(dsp_ver);
    EXPECT_EQ(BBChipIDMap::FindByDSPVersion(chip).IsKnown(), is_known) << dsp_ver;
  }
}

TEST(BBChipIDTest, ComparesRecordsAndNamedChips) {
  BBChipID chip;
  ASSERT_TRUE(BBChipIDMap::GetRow(2, &chip));
  EXPECT_FALSE(BBChipIDMap::GetRow(105, &chip));
  chip.DigitalDie.hw_subcode = 1;
  EXPECT_TRUE(chip == BBChipIDMap::Find(0x2630));
  EXPECT_FALSE(chip == BBChipIDMap::Find(0x2630, 0x8A00, 0xE201));
  EXPECT_EQ(chip.CompareBBChipHWID("qx2630"), S_DONE);
  EXPECT_EQ(chip.CompareBBChipHWID("QX2640"), S_BROM_BBCHIP_HW_VER_INCORRECT);
  EXPECT_EQ(chip.CompareBBChipHWID("QX0"), S_UNKNOWN_TARGET_BBCHIP);
  EXPECT_EQ(chip.CompareBBChipHWID(nullptr), S_SKIP_BBCHIP_HW_VER_CHECK);
}

TEST(BBChipIDTest, ListsEachRunOfAType) {
  const std::vector<uint32_t> types = ListBBChipTypes();
  EXPECT_EQ(types.size(), 74u);
  EXPECT_EQ(std::ranges::count(types, 135u), 2);
  EXPECT_EQ(ListBBChipNames().at(1), "QX2630");
}

}  // namespace
}  // namespace burnkit
