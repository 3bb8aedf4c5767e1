#include "velk/misc.h"

#include <functional>
#include <vector>

#include "ModemVELK/Misc/misc_commands.h"
#include "ModemVELK/Misc/unexported.h"
#include "messages/modem/codes/misc.h"
#include "support/bytes.h"
#include "support/nvram_database.h"
#include "support/phone_with_files.h"
#include "velk/nvram_database.h"
#include "velk/utility.h"

namespace {

using simulator::Phone;

constexpr std::uint16_t kVersion = 51, kMisc = 73, kMiscEx = 79;
constexpr unsigned kLong = 10000;

class MiscThreads : public PhoneWithFiles {
 protected:
  void TearDown() override {
    VELK_NVRAM_Init("", nullptr);
    PhoneWithFiles::TearDown();
  }

  // The target's result, as bytes.
  void Answer(std::uint32_t code, const char* hex, const std::string& data = "") {
    std::string result = Bytes(hex);
    result.resize(26);
    phone_.On(kMisc, code).Local(10, result).Peer(data);
  }
  // The parameters of the last request, without the zeros behind them.
  std::string Sent() {
    const simulator::Message request = phone_.Requests().back();
    const std::string bytes = request.local.substr(request.Id() == kMisc ? 10 : 12);
    return Hex(bytes.substr(0, bytes.find_last_not_of('\0') + 1));
  }
};

// Turns a command into one that gives its number.
template <class Number, class... Arguments>
std::function<std::int64_t()> Asks(auto command, Arguments... arguments) {
  return [=]() -> std::int64_t {
    Number value{};
    return command(kLong, arguments..., &value) == VELK_SUCCESS ? std::int64_t{value} : -1;
  };
}
template <class... Arguments>
std::function<std::int64_t()> Tells(auto command, Arguments... arguments) {
  return [=] { return command(kLong, arguments...) == VELK_SUCCESS ? 0 : -1; };
}

TEST_F(MiscThreads, EachCommandHasItsCodeParametersResultAndSupportRow) {
  ASSERT_EQ(VELK_NVRAM_Init(kNvramDatabase, nullptr), 0);
  const VELK_MISC_CAL_DATA_ONE_T item{kAudioLid, 2};
  const uint8_t bytes[] = {1, 2, 3, 4, 5, 6};
  const struct {
    const char* name;
    std::uint32_t code;
    std::function<std::int64_t()> call;
    std::int64_t value = 0;
    const char* sent = "";
  } kCommands[] = {
#define ASKS(name, code, type, ...) \
#name, code, Asks < type>(VELK_MISC_##name __VA_OPT__(, ) __VA_ARGS__)
#define TELLS(name, code, ...) #name, code, Tells(VELK_MISC_##name __VA_OPT__(, ) __VA_ARGS__)
      {ASKS(GetIMEILocation, 0, uint32_t), 0x81},
      {ASKS(GetIMEIRecNum, 8, uint16_t), 0x8281},
      {ASKS(QueryNVRAMFolderAmount, 10, uint8_t), 0x81},
      {ASKS(CheckSIM1Inserted, 11, uint8_t), 0x81},
      {ASKS(CheckSIM2Inserted, 12, uint8_t), 0x81},
      {TELLS(SetMuicChargerMode, 13, &bytes[2]), 0, "03 "},
      {TELLS(CalDataIntegrity_StartRec, 14)},
      {ASKS(CalDataIntegrity_StopRec, 15, uint32_t), 0x81},
      {TELLS(CalDataIntegrity_AddOne, 16, &item), 0, "34 12 02 "},
      {TELLS(CalDataIntegrity_DelOne, 17, &item), 0, "34 12 02 "},
      {TELLS(CalDataIntegrity_DelAll, 18)},
      {TELLS(CalDataIntegrity_CheckOne, 19, &item), 0, "34 12 02 "},
      {ASKS(GetCalFlagEnum, 22, uint16_t), 0x8281},
      {ASKS(GetRfCalEnvEnum, 23, uint16_t), 0x8281},
      {ASKS(GetRfCalLossSettingEnum, 24, uint16_t), 0x8281},
      {ASKS(GetRfTestPowerResultEnum, 25, uint16_t), 0x8281},
      {ASKS(GetADCMaxChannel, 26, uint8_t), 0x81},
      {ASKS(GetTADCChannelIndex, 27, uint8_t), 0x81},
      {ASKS(CheckFanoliPlusSIMInserted, 29, uint8_t, 3), 0x81, "03 "},
      {ASKS(GetMmiCacheEnumIndex, 30, uint16_t, 0x1234), 0x8281, "34 12 "},
      {ASKS(SetWifiMacAddr, 31, uint32_t, &bytes[0]), 0, "01 02 03 04 05 06 "},
      {ASKS(SimHwTest, 33, uint32_t, 1), 0x04838281, "01 "},
      {TELLS(CalDataIntegrity_StartRec_Ex, 34)},
      {ASKS(CalDataIntegrity_StopRec_Ex, 35, uint32_t), 0x8281},
      {TELLS(CalDataIntegrity_AddOne_Ex, 36, &item), 0, "34 12 02 "},
      {TELLS(CalDataIntegrity_DelOne_Ex, 37, &item), 0, "34 12 02 "},
      {TELLS(CalDataIntegrity_DelAll_Ex, 38)},
      {ASKS(EX_GetErsCount, 2, int32_t), 0x04838281},
      {TELLS(EX_InitBPAreaFromNVRAM, 4)},
      {ASKS(EX_VerifyBPArea, 5, uint32_t, &bytes[0]), 4, "01 "},
      {ASKS(EX_BackupCalibrationToStorage, 8, uint32_t, 0x102), 0x04838281, "02 01 "},
      {TELLS(EX_SetCommandToSystem, 12, SYSTEM_EX_CMD{7}), 0, "07 "},
  };
  for (const auto& command : kCommands) {
    SCOPED_TRACE(command.name);
    const std::string name = std::string("VELK_MISC_") + command.name;
    const std::uint16_t id = name.starts_with("VELK_MISC_EX") ? kMiscEx : kMisc;
    if (id == kMisc) Answer(command.code, "81 82 83 04");
    if (id == kMiscEx) phone_.On(id, command.code).Set("result.m_u4BPStatus", 0x04838281);
    EXPECT_EQ(command.call(), command.value);
    EXPECT_EQ(phone_.Requests().back().Id(), id);
    EXPECT_EQ(phone_.Requests().back().Code(), command.code);
    EXPECT_EQ(Sent(), command.sent);
    phone_.On(id, command.code).Set("status", 1);
    EXPECT_EQ(command.call(), -1);
    EXPECT_EQ(VELK_QueryIfFunctionSupportedByTarget(kLong, name.c_str()), 0);
    EXPECT_EQ(phone_.Requests().back().Get("cmd.CheckIfFuncExist.query_op_code"), command.code);
  }
  for (const char* lid : {kWideLid, "NVRAM_EF_NONE_LID"}) {
    const VELK_MISC_CAL_DATA_ONE_T other{lid, 1};
    EXPECT_EQ(VELK_MISC_CalDataIntegrity_AddOne(kLong, &other), 10);
  }
}

TEST_F(MiscThreads, AnImeiIsCheckedPackedAndReadBack) {
  uint16_t index;
  const auto set = [&](std::string_view digits) {
    VELK_MISC_IMEI_SET_REQ_T req{{}, 2, 9};
    digits.copy(req.imei, sizeof req.imei);
    return VELK_MISC_SetIMEIValue(kLong, &req, &index);
  };
  EXPECT_EQ(set("4901542032375"), 10);
  EXPECT_EQ(set("4901542032375180"), 10);
  EXPECT_EQ(set("490154203237517"), 33);
  EXPECT_EQ(set("00000000000000X"), 33);
  EXPECT_EQ(Count(kMisc, FT_MISC_OP_SET_IMEI_VALUE), 0);
  EXPECT_EQ(set("49015420323751"), 0);
  EXPECT_EQ(Sent(), "02 00 94 10 45 02 23 73 15 08 09 ");
  EXPECT_EQ(index, 2);

  VELK_MISC_IMEI_VALUE_T value{2, {}, 0};
  EXPECT_EQ(VELK_MISC_GetIMEIValue(0, &value), 0);
  EXPECT_STREQ(value.imei, "490154203237518");
  EXPECT_EQ(value.svn, 9);
  phone_.On(kMisc, FT_MISC_OP_GET_IMEI_VALUE).Set("result.m_rIMEIData.buf_len", 21);
  EXPECT_EQ(VELK_MISC_GetIMEIValue(0, &value), 1);
  EXPECT_STREQ(value.imei, "000000000000000");
}

TEST_F(MiscThreads, TextsStayInsideTheCallersRoom) {
  char text[16] = "";
  Answer(28, "10 1A 2B 3C");
  EXPECT_EQ(VELK_MISC_GetRID(kLong, text, 2), 0);
  EXPECT_STREQ(text, "1A2B");
  EXPECT_EQ(VELK_MISC_GetRID(kLong, text, 17), 10);

  VELK_MISC_BARCODE_T barcode{3, 14, text};
  EXPECT_EQ(VELK_MISC_GetBarCodeValue(kLong, &barcode), 1);
  EXPECT_STREQ(text, "");
  barcode.buf_len = 15;
  EXPECT_EQ(VELK_MISC_GetBarCodeValue(kLong, &barcode), 0);
  EXPECT_STREQ(text, "SIMULATED-0001");
  EXPECT_EQ(Sent(), "03 ");

  VELK_MISC_EX_ERS_DATA_INFO info;
  for (const std::size_t size : {199, 200}) {
    phone_.On(kMiscEx, FT_MISC_EX_OP_GET_ERS_DATA_INFO_BY_INDEX)
        .Set("result.m_rErsDataTime.year", 26)
        .Peer(std::string(size, 'x'));
    EXPECT_EQ(VELK_MISC_EX_GetErsDataInfoByIndex(kLong, -1, &info), 0);
    EXPECT_EQ(info.text, std::string(size % 200, 'x'));
    EXPECT_EQ(info.year, 26);
  }
}

TEST_F(MiscThreads, RecordsAreCopiedAlsoWhenTheTargetRefuses) {
  VELK_MISC_CAL_CHECK_ALL_T all;
  phone_.On(kMisc, FT_MISC_OP_CALDATA_INTEGRITY_CHECK_ALL)
      .Local(10, Bytes("0200 3412 0500") + std::string(20, '\1'));
  EXPECT_EQ(VELK_MISC_CalDataIntegrity_CheckAll(kLong, &all), 1);
  EXPECT_EQ(std::vector<int>({all.bAllPass, all.u2LastLID, all.u2LastRID}),
            std::vector({0, 0x1234, 5}));

  VELK_MISC_ADC_FROM_EFUSE_T adc{0, 0, {9, 9, 9}, {9, 9}};
  Answer(21, "0100 0200", Bytes("01000000 02000000 FDFFFFFF 04000000"));
  EXPECT_EQ(VELK_MISC_GetADCFromEFuse(kLong, &adc), 0);
  EXPECT_EQ(
      std::vector({adc.i4ADCSlope[1], adc.i4ADCSlope[2], adc.i4ADCOffset[0], adc.i4ADCOffset[1]}),
      std::vector({2, 9, -3, 4}));
  Answer(21, "0100 0200", Bytes("01000000 02000000 FDFFFFFF 04"));
  EXPECT_EQ(VELK_MISC_GetADCFromEFuse(kLong, &adc), 1) << "not an offset of 0";
  Answer(21, "0000 0200", "");
  EXPECT_EQ(VELK_MISC_GetADCFromEFuse(kLong, &adc), 0) << "it has stored none";
  Answer(21, "0100 FF00", std::string(2040, '\1'));
  EXPECT_EQ(VELK_MISC_GetADCFromEFuse(kLong, &adc), 0);
  EXPECT_EQ(adc.u2ADCChnNum, 255u);
}

TEST_F(MiscThreads, TheListOfCalibrationFilesIsWholeOrNone) {
  const CVELKFunLogSentry call(0, "test");
  std::vector<CalibrationFileRecord> records;
  phone_.With([](Phone& phone) { phone.calibration.files.push_back({0x102, 0, "PACK"}); });
  ASSERT_EQ(VELK_FindCalibrFileInfo_Start_r(call, kLong, &records), 0);
  ASSERT_EQ(records.size(), 7u);
  EXPECT_EQ(records[4].type, kSmlFile);
  EXPECT_EQ(records[5].lid_number, 0x102);
  EXPECT_EQ(records[6].prefix + records[6].version, "INFOLID");
  Answer(2, "01", Bytes("0100 00") + "ABCD000");
  EXPECT_EQ(VELK_FindCalibrFileInfo_Start_r(call, kLong, &records), 1);
}

TEST_F(MiscThreads, ErsDataAndRamDiskComeInPieces) {
  const CVELKFunLogSentry call(0, "test");
  phone_.On(kMiscEx, FT_MISC_EX_OP_GET_ERS_DATA)
      .Peer("abc")
      .Also()
      .Set("result.m_rErsDataFrm.m_u4CurOffset", 3)
      .Set("result.m_rErsDataFrm.m_bLastFrm", 1)
      .Peer("de");
  std::string buffer = "....";
  EXPECT_EQ(VELK_MISC_EX_GetErsData_r(call, kLong, "ERS", buffer), 5);
  EXPECT_EQ(buffer, "abc.");
  buffer += '.';
  EXPECT_EQ(VELK_MISC_EX_GetErsData_r(call, kLong, "ERS", buffer), 0);
  EXPECT_EQ(buffer, "abcde");

  std::uint32_t size = 0;
  std::int8_t exists = 0;
  phone_.On(kMiscEx, FT_MISC_EX_OP_GET_ERS_SIZE).Set("result.m_u4ErsDataSize", 70'000);
  phone_.On(kMiscEx, FT_MISC_EX_OP_RAMDISK_CHECK_EXIST).Set("result.m_cRamDiskExist", 1);
  EXPECT_EQ(VELK_MISC_EX_GetErsSize_r(call, kLong, &size), 0);
  EXPECT_EQ(size, 70'000u);
  EXPECT_EQ(VELK_MISC_CheckRamDiskExist_r(call, kLong, &exists), 0);
  EXPECT_EQ(exists, 1);

  phone_.With([](Phone& phone) { phone.calibration.ram_disk = Pattern(5000); });
  const auto back_up = [&] {
    return VELK_MISC_EX_RamDisk_Backup_To_File_r(call, folder_ / "disk", nullptr, nullptr, nullptr,
                                                 nullptr);
  };
  EXPECT_EQ(back_up(), 0);
  phone_.On(kMiscEx, FT_MISC_EX_OP_RAMDISK_READ).Then().Set("status", 1);
  EXPECT_EQ(back_up(), 1);
  EXPECT_EQ(OnPc(folder_ / "disk"), Pattern(5000));
}

TEST_F(MiscThreads, TheSystemCommandFallsBackOnRegisters) {
  phone_.With([](Phone& phone) {
    phone.unknown_commands = {{kMiscEx, 12}};
    phone.registers[0x80170060] = 0x1234;
  });
  EXPECT_EQ(VELK_MISC_EX_SetCommandToSystem(kLong, SYSTEM_EX_CMD_SET), 1);
  phone_.On(kVersion).Set("BB_CHIP", "QX2550");
  using Registers = std::map<std::uint32_t, std::uint16_t>;
  EXPECT_EQ(VELK_MISC_EX_SetCommandToSystem(kLong, SYSTEM_EX_CMD_SET), 0);
  EXPECT_EQ(VELK_MISC_EX_SetCommandToSystem(kLong, SYSTEM_EX_CMD{2}), 1);
  EXPECT_EQ(State().registers, Registers({{0x80170060, 0x1235}, {0x80170074, 1}}));
  EXPECT_EQ(VELK_MISC_EX_SetCommandToSystem(kLong, SYSTEM_EX_CMD_CLEAR), 0);
  EXPECT_EQ(State().registers, Registers({{0x80170060, 0x1234}, {0x80170074, 0}}));
  EXPECT_EQ(Count(kMiscEx, FT_MISC_EX_OP_SET_COMMAND_TO_SYSTEM), 0);
}

}  // namespace
