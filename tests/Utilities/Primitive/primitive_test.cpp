#include <gtest/gtest.h>

#include <string_view>
#include <utility>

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

// Those whose commands are tested by name alone.
TEST(FtNamesTest, KnowsMessagesAndOperationsByTheirNumbers) {
  const std::pair<unsigned, const char*> kMessages[] = {
      {4, "FT_REG_WRITE"},      {6, "FT_ADC_GETMEADATA"}, {10, "FT_POWER_OFF_REQ"},
      {63, "FT_PMIC_REG_READ"}, {77, "FT_CUSTOMER_REQ"},  {112, "FT_DENIED_MSG_ID_CNF"},
  };
  for (const auto& [id, name] : kMessages) EXPECT_STREQ(GetFtMessageIdName(id), name);
  EXPECT_STREQ(GetApMessageIdName(12), "FT_CHECK_VELK_VER_REQ");
  EXPECT_STREQ(GetApMessageIdName(159), "FT_CHIP_INFO_REQ");

  constexpr auto* kModem = GetModemFtOpTypeName;
  constexpr auto* kAp = GetFtOpTypeName;
  const struct {
    const char* (*name_of)(unsigned message, unsigned operation);
    unsigned message, operation;
    const char* name;
  } kOperations[] = {
      {kModem, 73, 1, "FT_MISC_OP_GET_IMEI_VALUE"},
      {kModem, 73, 3, "FT_MISC_OP_VERIFY_TEMP_SML_FILE"},
      {kModem, 73, 4, "FT_MISC_OP_QUERY_NVRAM_FOLDER"},
      {kModem, 73, 5, "FT_MISC_OP_VERIFY_NVRAM_ATTR_SETTING_COMPLETE"},
      {kModem, 73, 7, "FT_MISC_OP_DISABLE_PATH_LIMITION"},
      {kModem, 73, 20, "FT_MISC_OP_CALDATA_INTEGRITY_CHECK_ALL"},
      {kModem, 79, 0, "FT_MISC_EX_OP_GET_ERS_SIZE"},
      {kModem, 79, 1, "FT_MISC_EX_OP_GET_ERS_DATA"},
      {kModem, 79, 3, "FT_MISC_EX_OP_GET_ERS_DATA_INFO_BY_INDEX"},
      {kModem, 79, 9, "FT_MISC_EX_OP_RAMDISK_CHECK_EXIST"},
      {kModem, 79, 11, "FT_MISC_EX_OP_RAMDISK_READ"},
      {kModem, 101, 10, "NL1TST_VELK_CMD_GET_TX_ROUTE"},
      {kAp, 53, 2, "FT_CCT_OP_PREVIEW_LCD_START"},
      {kAp, 53, 3, "FT_CCT_OP_PREVIEW_LCD_STOP"},
      {kAp, 59, 0, "AP_FT_WIFI_TYPE_SET"},
      {kAp, 59, 2, "AP_FT_WIFI_TYPE_WRITE_NVRAM"},
      {kAp, 59, 3, "AP_FT_WIFI_TYPE_READ_NVRAM"},
      {kAp, 59, 7, "AP_FT_WIFI_OP_TVQ"},
      {kAp, 59, 9, "AP_FT_WIFI_OP_AFC"},
      {kAp, 61, 12, "AP_FT_BT_OP_GET_CHIP_ID"},
      {kAp, 61, 15, "AP_FT_BT_OP_QUERY_STATUS"},
      {kAp, 69, 57, "AP_FT_FM_OP_GET_CAPARRY"},
      {kAp, 80, 1, "WM_BAT_READ_SOC"},
      {kAp, 141, 5, "ADC_OP_SET_CAR_TUNE_VALUE"},
      {kAp, 149, 0, "FT_GET_SIM_NUM"},
      {kAp, 155, 0, "HDCP_OP_INSTALL"},
  };
  for (const auto& row : kOperations)
    EXPECT_STREQ(row.name_of(row.message, row.operation), row.name);
}

TEST(FtNamesTest, PutsEachConfirmBehindItsRequest) {
  for (const auto name_of : {GetFtMessageIdName, GetApMessageIdName}) {
    for (unsigned id = 1; id <= 186; ++id) {
      const char* const text = name_of(id);
      const std::string_view name = text == nullptr ? "" : text;
      // The first goes before its request, the other has none.
      if (!name.ends_with("_CNF") || name == "FT_NVRAM_LOCK_CNF" ||
          name == "FT_PROTOCOL_SETTING_CNF") {
        continue;
      }
      EXPECT_TRUE(std::string_view(name_of(id - 1)).starts_with(name.substr(0, name.size() - 4)))
          << name;
    }
  }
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
