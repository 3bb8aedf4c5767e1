#include <gtest/gtest.h>

#include "Utilities/Primitive/ft_names.h"
#include "Utilities/Primitive/uint16_array.h"
#include "Utilities/Primitive/velk_primitive.h"
#include "Utilities/Records/library_resource.h"
#include "support/bytes.h"

namespace {

TEST(FtNamesTest, NamesMessagesAndTheirOperations) {
  EXPECT_STREQ(GetFtMessageIdName(125), "FT_PROTOCOL_SETTING_CNF");
  EXPECT_STREQ(GetFtMessageIdName(126), "PRIMITIVE_TYPE_ERROR");
  EXPECT_STREQ(GetFtMessageIdName(11), "N/A");
  EXPECT_STREQ(GetApMessageIdName(0), "N/A");
  EXPECT_STREQ(GetApMessageIdName(20), "FT_NVRAM_LOCK_CNF");
  EXPECT_STREQ(GetApMessageIdName(76), "FT_WM_Bat_REQ");
  EXPECT_STREQ(GetApMessageIdName(84), "FT_WM_Bat_REQ");
  EXPECT_STREQ(GetApMessageIdName(186), "FT_VER_INFO_V2_Ex_CNF");
  EXPECT_STREQ(GetApMessageIdName(187), nullptr);
  EXPECT_STREQ(GetModemFtOpTypeName(26, 3), "FT_FAT_OP_OPEN|FT_FAT_OP_READ");
  EXPECT_STREQ(GetModemFtOpTypeName(102, 4), "NA");
  EXPECT_STREQ(GetModemFtOpTypeName(60, 0), nullptr);
  EXPECT_STREQ(GetFtOpTypeName(141, 2), "ADC_OP_BAT_VOL");
  // The target chooses both numbers.
  EXPECT_STREQ(GetModemFtOpTypeName(2, 0), "NO_TYPE");
  EXPECT_STREQ(GetModemFtOpTypeName(92, 0xFFFFFFFF), "NO_TYPE");
  EXPECT_STREQ(GetModemFtOpTypeName(0xFFFFFFFF, 0), "NO_TYPE");
}

TEST(Uint16ArrayTest, CarriesTextsBothWays) {
  std::string array = "x";
  EXPECT_TRUE(FillWideStringToUInt16Array("é😀", &array));
  EXPECT_EQ(Hex(array), Hex(Bytes("78 E9 00 3D D8 00 DE 00 00")));
  EXPECT_FALSE(FillWideStringToUInt16Array("", &array));
  EXPECT_EQ(GetWideStringFromUInt16Array(array.substr(1) + "rest"), "é😀");
  MsgLogEntry log("uint16");
  EXPECT_EQ(GetWideStringFromUInt16Array(Bytes("41 00 42 00 43"), &log), "AB") << "without an end";
  EXPECT_NE(log.ToString(0).find("66"), std::string::npos);
}

TEST(VelkPrimitiveTest, BeginsEachMessageWithItsHeader) {
  const auto primitive =
      CVelkPrimitive::Bind(CVelkDbParser::LoadEmbedded(LibraryResource(kModemDatabaseXml)));
  ASSERT_NE(primitive, nullptr);
  std::string local, peer;
  ASSERT_EQ(primitive->FillVelkPrimitiveFtHeader(0x1234, 2, &local), CVelkPrimitive::kDone);
  EXPECT_EQ(Hex(local), Hex(Bytes("01 00 0C 00 34 12 02 00 00 00 00 00")));
  EXPECT_EQ(primitive->FillVelkPrimitiveFtHeader(1, 11, &local), CVelkPrimitive::kNoStruct);
  EXPECT_EQ(primitive->FillVelkPrimitiveFtHeader(1, 999, &local), CVelkPrimitive::kNoStruct);

  ASSERT_EQ(primitive->FillVelkPrimitivePeerHeader(2, 10, &peer), CVelkPrimitive::kDone);
  EXPECT_EQ(Hex(peer), Hex(Bytes("02 00 01 00 00 00 00 00 00 00")));
  EXPECT_EQ(primitive->FillVelkPrimitivePeerHeader(3, 10, &peer), CVelkPrimitive::kTooLong);
  EXPECT_EQ(primitive->FillVelkPrimitivePeerHeader(65528, 67072, &peer), CVelkPrimitive::kTooLong);
}

TEST(VelkPrimitiveTest, NeedsAllOfBothHeaders) {
  for (const std::string name : {"FT_H", "token", "peer_buff_struct", "free_tail_space"}) {
    std::string xml(LibraryResource(kModemDatabaseXml));
    for (std::size_t at; (at = xml.find('"' + name + '"')) != xml.npos;) xml[at + 1] = 'X';
    const auto database = CVelkDbParser::LoadFromBuffer(xml);
    ASSERT_NE(database, nullptr);
    EXPECT_EQ(CVelkPrimitive::Bind(database), nullptr) << name;
  }
}

}  // namespace
