// The agent's small commands, and the areas that it keeps apart from the images.
#include <gmock/gmock.h>

#include <cstring>

#include "BurnkitLib/agent/queries.h"
#include "BurnkitLib/agent/unexported.h"
#include "BurnkitLib/flash_session.h"
#include "BurnkitLib/script.h"
#include "simulator/chip/file_fields.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::Command;
using chip::Number;
using chip::Padded;
using testing::ElementsAre;

class QueriesTest : public testing::Test {
 protected:
  const std::unique_ptr<Session> session = ConnectedTo(HW_STORAGE_EMMC);
  chip::Target& target = session->target;
  BURNKIT_API_HANDLE* const ft = session->ft;
  DA_cmd& da = ft->m_da_cmd;
};

TEST_F(QueriesTest, EachGivesItsRecordAndNoCutPasses) {
  char text[64] = "";
  Burnkit_ProductInfo product{};
  Burnkit_Battery_Result battery{};
  Burnkit_FlashStatus_Result flash{};
  Burnkit_Config config{};
  const Burnkit_PostProcess_Arg post{};
  const Burnkit_WatchDog_Arg watchdog{};
  const Burnkit_ChangeBaudrate_Arg speed{UART_BAUD_230400, 0, nullptr, nullptr};
  uint8_t area[] = {1, 2, 3};
  uint32_t length = 0, otp_size = 0;
  SecROInfo info;
  const std::function<STATUS_E()> kCalls[] = {
      [&] { return Burnkit_GetProjectId(ft, text, sizeof(text)); },
      [&] { return Burnkit_GetIMEI_PID_SWV_Info(ft, &product); },
      [&] { return Burnkit_Check_Battery(ft, nullptr, &battery); },
      [&] { return Burnkit_ReadFlashInfo(ft, &flash); },
      [&] { return Burnkit_DisableEMMCHWResetPin(ft); },
      [&] { return ++config.m_bit_ctrl, Burnkit_UpdateConfig(ft, &config); },
      [&] { return Burnkit_PostProcess(ft, &post); },
      [&] { return Burnkit_EnableWatchDogTimeout(ft, &watchdog); },
      [&] { return Burnkit_ChangeBaudrate(ft, &speed); },
      [&] { return CMD_SecRO_Write(da, area); },
      [&] { return CMD_SecRO_GetInfo(da, &info); },
      [&] { return CMD_SecRO_Read(da, area, &length); },
      [&] { return CMD_OTP_CheckDevice(da, DA_EMMC_OTP_CHECKDEVICE_CMD); },
      [&] { return CMD_OTP_GetSize(da, &otp_size, DA_EMMC_OTP_GETSIZE_CMD); },
      [&] { return CMD_OTP_Program(da, 1, area, DA_EMMC_OTP_PROGRAM_CMD, 0); },
      [&] { return CMD_OTP_Read(da, 1, area, DA_EMMC_OTP_READ_CMD, 0); },
      [&] { return CMD_OTP_Lock(da, DA_EMMC_OTP_LOCK_CMD, 0); },
  };
  for (const auto& call : kCalls) {
    SCOPED_TRACE(&call - kCalls);
    ExpectNoCutToPass(*session, call);
    EXPECT_EQ(call(), S_DONE);
  }
  EXPECT_STREQ(text, "ROCKET");
  EXPECT_STREQ(product.m_imei, "490154203237518");
  EXPECT_STREQ(product.m_software_version, "R1.0");
  EXPECT_EQ(battery.m_voltage, 3850u);
  EXPECT_STREQ(flash.m_records[0].m_name, "boot");
  EXPECT_THAT(target.Requests(Command::kGetFlashInfo).back(), ElementsAre(HW_STORAGE_EMMC));
  EXPECT_EQ(std::tuple(info.address, info.length, length, otp_size),
            std::tuple(0x780000, 3, 3, 64));
  EXPECT_THAT(area, ElementsAre(1, 2, 3));

  const Burnkit_CustFlashInfo customer{"line 7"};
  EXPECT_EQ(Burnkit_WriteCustFlashInfo(ft, &customer), S_DONE);
  EXPECT_EQ(Burnkit_UpdateConfig(ft, &config), S_DONE);  // as it is already
  EXPECT_EQ(target.CustomerInfo(), Padded("line 7", 128));
}

TEST_F(QueriesTest, TellsOfRefusalsAndEndsTexts) {
  char text[65] = "";
  EXPECT_EQ(Burnkit_GetProjectId(ft, text, 63), S_BUF_SIZE_TOO_SMALL);
  target.Spoil(Command::kGetProjectId, 1, {.instead = std::string(64, 'x')});
  EXPECT_EQ(Burnkit_GetProjectId(ft, text, 65), S_DONE);
  EXPECT_EQ(text, std::string(63, 'x'));
  target.Spoil(Command::kGetProjectId, 0, {.instead = chip::Join({{S_DA_BLANK_FLASH, 4}})});
  EXPECT_EQ(Burnkit_GetProjectId(ft, text, 64), S_DA_BLANK_FLASH);

  Burnkit_Battery_Result battery{};
  target.Spoil(Command::kGetBattery, 0, {.instead = chip::Join({{0, 4}})});
  EXPECT_EQ(Burnkit_Check_Battery(ft, nullptr, &battery), S_UNSUPPORTED_OPERATION);
  Burnkit_FlashStatus_Result flash;
  target.Spoil(Command::kGetFlashInfo, 0, {.instead = "\xA5"});
  EXPECT_EQ(Burnkit_ReadFlashInfo(ft, &flash), S_DA_READ_FLASH_STATUS_INFO_FAIL);
}

TEST_F(QueriesTest, APostProcessReportsOrIsSkipped) {
  std::vector<int> told;
  const Burnkit_PostProcess_Arg arg{
      nullptr, nullptr,
      [](uint8_t percent, void* all) { static_cast<std::vector<int>*>(all)->push_back(percent); },
      &told};
  const std::tuple<int, std::string, STATUS_E> kCases[] = {
      {0, "?", S_DONE},
      {2, chip::Refusal(S_DA_BYPASS_POST_PROCESS), S_DONE},
      {2, chip::Refusal(S_DA_BLANK_FLASH), S_DA_BLANK_FLASH},
      {4, chip::Refusal(S_DA_SEC_RO_AREA_IS_BLANK), S_BK_POST_PROCESS_FAIL},
      {12, chip::Join({{S_DA_TIMEOUT, 4}}), S_DA_TIMEOUT},
  };
  for (const auto& [answer, instead, result] : kCases) {
    target.Spoil(Command::kPostProcess, answer, {.instead = instead});
    EXPECT_EQ(Burnkit_PostProcess(ft, &arg), result) << answer;
  }
  EXPECT_THAT(told, ElementsAre(25, 50, 75, 100));
}

TEST_F(QueriesTest, TheSecureAreaComesWholeOrNotAtAll) {
  std::vector<uint8_t> area(5000, 7), small(4999);
  uint32_t length = 1;
  EXPECT_EQ(CMD_SecRO_Read(da, small, &length), S_DONE);  // nothing has been written yet
  EXPECT_EQ(length, 0u);
  ASSERT_EQ(CMD_SecRO_Write(da, area), S_DONE);
  EXPECT_EQ(CMD_SecRO_Read(da, small, &length), S_BUF_SIZE_TOO_SMALL);
  EXPECT_EQ(CMD_SecRO_Read(da, area, &length), S_DONE);
  target.Spoil(Command::kReadSecureArea, 2, {.damaged = true});
  EXPECT_EQ(CMD_SecRO_Read(da, area, &length), S_UART_CHKSUM_ERROR);
}

TEST_F(QueriesTest, OtpHasWordsOrBytesAndIsLockedForGood) {
  constexpr uint8_t kRead = 0x90, kProgram = 0x91, kLock = 0x92, kIsLocked = 0x93;
  const uint8_t words[] = {0x34, 0x12, 0x78, 0x56};
  uint8_t read[4] = {};
  EXPECT_EQ(CMD_OTP_Program(da, 2, {words, 3}, kProgram, 0), S_INVALID_ARGUMENTS);
  EXPECT_EQ(CMD_OTP_Read(da, 2, {read, 3}, kRead, 0), S_INVALID_ARGUMENTS);
  EXPECT_EQ(CMD_OTP_Program(da, 2, words, kProgram, 0), S_DONE);
  EXPECT_EQ(CMD_OTP_Read(da, 2, read, kRead, 0), S_DONE);
  EXPECT_THAT(read, testing::ElementsAreArray(words));
  EXPECT_EQ(CMD_OTP_Program(da, 7, {words, 1}, DA_EMMC_OTP_PROGRAM_CMD, 9), S_DONE);
  EXPECT_THAT(target.Requests(Command::kProgramOtp), ElementsAre(ElementsAre(7, 1, 9)));

  EXPECT_EQ(CMD_OTP_Lock_CheckStatus(da, kIsLocked, 0), S_DA_OTP_UNLOCKED);
  EXPECT_EQ(CMD_OTP_Lock(da, kLock, 0), S_DONE);
  EXPECT_EQ(CMD_OTP_Lock_CheckStatus(da, DA_EMMC_OTP_LOCK_CHECK_DONE_CMD, 0), S_DA_OTP_LOCKED);
  EXPECT_EQ(CMD_OTP_Program(da, 0, words, kProgram, 0), 8);
  EXPECT_EQ(target.Otp().substr(0, 9), Bytes("FFFF 1234 5678 FF 34 FF"));
}

TEST_F(QueriesTest, TheLayoutIsKnownWhileItExists) {
  DL_HANDLE* found = nullptr;
  EXPECT_EQ(Burnkit_GetDLHandle(ft, &found), S_DONE);
  EXPECT_EQ(found, &session->layout);
  ft->Bind(*std::make_unique<DL_HANDLE>());
  EXPECT_EQ(Burnkit_GetDLHandle(ft, &found), S_DONE);
  EXPECT_EQ(found, nullptr);
}

TEST(FlashInfoTest, SpreadsEachFormIntoTheRecord) {
  const std::string words = Number(1, 4) + Number(2, 4) + Number(3, 4), a(32, 'a');
  const std::string ends = Padded("C", 16) + std::string(16, 'd');
  // The second record of 128, whose text fills its field.
  const std::string table = Padded(std::string(20, '\0') + words + "12345678", 128 * 20);
  const std::string v1 = a + table + ends + Padded(Padded("", 16) + "name", 128 * 16);
  const std::string nand = a + Padded(Padded("", 16) + words + Number(4, 4), 21 * 16) + ends;
  const struct {
    uint8_t version, storage;
    std::string answer, expected;
  } kCases[] = {
      {0, HW_STORAGE_NAND, nand, "31 ? ,,1,2,3,4 ?"},
      {0, HW_STORAGE_NOR, nand, "31 ? ,,1,2,3,4 ?"},
      {0, HW_STORAGE_SDMMC, a + table + ends, "31 ? ,1234567,1,2,3,0 "},
      {1, HW_STORAGE_NAND, v1, "24 aaaaaaa name,1234567,0,2,3,0 "},
      {7, HW_STORAGE_EMMC, v1, "24 aaaaaaa name,1234567,0,2,3,0 "},
  };
  for (const auto& [version, storage, answer, expected] : kCases) {
    const auto com = std::make_shared<com_sentry>(100, 100);
    const ScriptedTarget target(com.get(), {{chip::Join({{0xA7, 1}, {storage, 1}}),
                                             chip::Join({{0x5A, 1}, {version, 1}}) + answer}});
    DA_cmd da(com, nullptr);
    Burnkit_FlashStatus_Result status{
        .m_text_a = "", .m_text_b = "?", .m_records = {}, .m_text_c = "", .m_text_d = ""};
    status.m_records[20].m_name[0] = '?';
    ASSERT_EQ(ReadFlashInfo(da, storage, &status), S_DONE);
    const Burnkit_FlashStatus_Record& record = status.m_records[1];
    testing::Message found;
    found << std::strlen(status.m_text_a) << ' ' << status.m_text_b << ' ' << record.m_name << ','
          << record.m_text << ',' << record.m_word0 << ',' << record.m_word1 << ','
          << record.m_word2 << ',' << record.m_word3 << ' ' << status.m_records[20].m_name;
    EXPECT_EQ(found.GetString(), expected);
    EXPECT_EQ(status.m_text_c + std::string(status.m_text_d), 'C' + std::string(15, 'd'));
  }
}

}  // namespace
}  // namespace burnkit
