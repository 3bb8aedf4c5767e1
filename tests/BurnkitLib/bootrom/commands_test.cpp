// The boot ROM's commands, byte by byte.
#include <gmock/gmock.h>

#include <functional>
#include <sstream>

#include "BurnkitLib/bootrom/brom_qx2550.h"
#include "BurnkitLib/bootrom/chip_remap.h"
#include "BurnkitLib/scoped_settings.h"
#include "BurnkitLib/script.h"
#include "BurnkitLib/security/secure_handle_brom.h"
#include "BurnkitLib/session.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

using simulator::chip::Join;
using testing::ElementsAre;

// A chip with nothing of its own.
class FirstChip : public BRom_QX2550 {
 public:
  using BRom_QX2550::BRom_QX2550;
  STATUS_E SetReg_BootMode(uint32_t) override { return S_DONE; }
  void UseUSB() { m_usb_cable = true; }
};

// "A4 00001000 =0602": the host sends each word and gets it back; "=" is what the target says on
// its own, ">" what it takes without an echo, and "A4:A5" is a wrong echo.
std::vector<ScriptRow> Script(const std::string& text) {
  std::vector<ScriptRow> rows;
  std::istringstream words(text);
  for (std::string word; words >> word;) {
    const size_t colon = word.find(':');
    const std::string sent = Bytes(word.substr(0, colon));
    const std::string echo = colon == std::string::npos ? sent : Bytes(word.substr(colon));
    rows.push_back({word[0] == '=' ? "" : sent, word[0] == '>' ? "" : echo});
  }
  return rows;
}

const uint8_t kData[] = {1, 2, 3, 4};
const BRomDataBlock kBlock{0x1000, kData, 2};
const BRomDataBlock kThreeBlocks[] = {kBlock, {0x2000, kData}, {0x3000, kData}};
const uint16_t kWord[] = {0x1234};
const uint32_t kDword[] = {0x12345678};

TEST(BootRomCommandTest, GoesAsTheTargetExpects) {
  uint8_t verdict = 0, version = 0;
  uint16_t word = 0;
  uint32_t dword = 0, epp_status = 0;
  const auto old_upload = [](std::span<const BRomDataBlock> blocks) {
    return [=](FirstChip& chip) { return chip.BRom_Base::BRom_WriteBuf(blocks, {}); };
  };
  const auto write32 = [](FirstChip& chip) { return chip.BRom_WriteCmd32(0x10, kDword); };
  const auto reserved = [](FirstChip& chip) { return chip.BRom_WriteSysReserved(1, kData); };
  const auto epp = [&](FirstChip& chip) {
    return chip.BRom_EPPCmd(0x1000, {kData, 3}, 0x2000, 8, &epp_status);
  };
  const std::string epp_head = "D9 00001000 00000003 00002000 00000008 =0000 >010203 ";
  const ScopedSettings settings("WatchdogWriteKey=0x5A\nSoftwareResetKey=0x1234\n");
  const std::string key = "5A";
  const BRomDataBlock odd{0, {kData, 3}}, eleven[11];
  const struct {
    std::string script;
    STATUS_E expected;
    std::function<STATUS_E(FirstChip&)> run;
  } kCases[] = {
      // The older commands.
      {"A1 00000010 00000001 1234", S_DONE,
       [](FirstChip& chip) { return chip.BRom_Base::BRom_WriteCmd16(0x10, kWord); }},
      {"D4 00000010 00000001 12345678:12345679", 4,
       [](FirstChip& chip) { return chip.BRom_Base::BRom_WriteCmd32(0x10, kDword); }},
      {"AF 00000010 00000001 =00000007", S_DONE,
       [&](FirstChip& chip) {
         return chip.BRom_Base::BRom_ReadCmd32(0x10, {&dword, 1});
       }},
      {"A1 00001000 00000002 02010403 A4 00001000 00000002 =0602", S_DONE,
       old_upload(kThreeBlocks)},
      {"A1 00001000 00000002 02010403 A4 00001000 00000002 =0603", S_BROM_CHKSUM16_MEM_RESULT_DIFF,
       old_upload({&kBlock, 1})},
      {"A1 00001000 00000002 02010403:02010503", 11, old_upload({&kBlock, 1})},
      {"AD 00001000 00000002 >02010403 A4 00001000 00000002 =0602", S_DONE,
       [&](FirstChip& chip) {
         return chip.UseUSB(), old_upload({&kBlock, 1})(chip);
       }},
      {"", 2, old_upload(eleven)},
      {"", 3, old_upload({eleven, 1})},
      {"", 4, old_upload({&odd, 1})},
      {">12345678", S_DONE, [](FirstChip& chip) { return chip.Write32Data(0x12345678); }},
      {"", S_UNSUPPORTED_OPERATION, [](FirstChip& chip) { return chip.BRom_JumpCmd(0x1000); }},
      {"B7", S_DONE, &FirstChip::BRom_JumpTulmCmd},
      {"B8 =05", 5, &FirstChip::BRom_BootLoaderReady},
      {"A8 40000000 00000002 00000003 =09", 6,
       [&](FirstChip& chip) { return chip.BRom_JumpAndVerify(0x40000000, 2, 3, &verdict); }},
      {"FF", 3, [&](FirstChip& chip) { return chip.BRom_GetVer(&version); }},

      // Those with status words.
      {"D0 00000010 00000001 =0FFF =A55A =1000", 0x1000,
       [&](FirstChip& chip) {
         return chip.BRom_ReadCmd16(0x10, {&word, 1});
       }},
      {"D2 00000010 00000000 =0000 =0000", S_DONE,
       [](FirstChip& chip) { return chip.BRom_WriteCmd16(0x10, {}); }},
      {"D3 00000010 00000001 =0000 >1234 =0000", S_DONE,
       [](FirstChip& chip) { return chip.BRom_WriteCmd16NoEcho(0x10, kWord); }},
      {"D4 00000010 00000001 =0000 12345678:12345679", S_BK_PROTOCOL_EXCEPTION_WITHOUT_EFUSE_VERIFY,
       write32},
      {"", S_BK_COMMUNICATION_ERROR_WITHOUT_EFUSE_VERIFY,
       [&](FirstChip& chip) {
         return static_cast<com_sentry&>(chip.com()).Close(), write32(chip);
       }},
      {"D4 00000010 00000001 =1D04", 0x1D04, write32},
      {"DA 00000003 00000001 00000004 =1000 >01020304 =1000", S_DONE, reserved},
      {"DA 00000003 00000001 00000004 =1001", 6, reserved},
      {"D7 00001000 00000004 00000002 =0000 >01020304 =0602 =0000 "
       "D7 00002000 00000004 00000000 =0000 >01020304 =0602 =0000",
       S_DONE, [](FirstChip& chip) { return chip.BRom_WriteBuf(kThreeBlocks, {}); }},
      {epp_head + "=0202 =0000 =00000000", S_DONE, epp},
      {epp_head + "=0201 =0000 =00000003", S_BROM_CHKSUM16_MEM_RESULT_DIFF, epp},
      {"D6 =1FFF =0000", S_DONE, &FirstChip::BRom_JumpBLCmd},
      {"D6 =0000 =1FFF", 0x1FFF, &FirstChip::BRom_JumpBLCmd},

      // The first chip's registers.
      {"D2 610C0000 00000001 =0000 " + key + "00 =0000", S_DONE,
       &FirstChip::SetReg_DisableWatchDogTimer},
      {"D4 610C0000 00000001 =0000 " + key + "000005 =0000 D2 10007014 00000001 =1000", 1,
       &FirstChip::SetReg_EnableWatchDogTimer},
      {"D1 60000070 00000001 =0000 =00000011 =0000 D4 60000070 00000001 =0000 00000012 =0000",
       S_DONE, &FirstChip::SetReg_Remap},
      {"D1 00000010 00000001 =0000 =000000FF =0000 D4 00000010 00000001 =0000 000000BF", S_DONE,
       [](FirstChip& chip) { return chip.Brom_SetupUSBInternal(0x10, 0x40); }},
  };
  const Session without_pauses;
  for (const auto& [script, expected, run] : kCases) {
    const auto com = std::make_shared<com_sentry>(100, 1500);
    const ScriptedTarget target(com.get(), Script(script));
    FirstChip chip({com});
    EXPECT_EQ(run(chip), expected) << script;
  }
  EXPECT_EQ(std::tie(verdict, version, word, dword, epp_status),
            std::tuple(9, 0xFF, 0xA55A, 7u, 3u));
}

TEST(BootRomCommandTest, TellsHowFarAnUploadIs) {
  Session session;
  session.LoadAgents({.first_stage = 4 * 4096});  // a third of a second each, at 115200 baud
  session.arg.m_boot_arg.m_ext_clock = EXT_26M;
  std::vector<int> told;
  auto& arg = session.arg.m_boot_arg;
  arg.m_cb_download_da_init = [](void* to) { static_cast<std::vector<int>*>(to)->push_back(-1); };
  arg.m_cb_download_da = [](uint8_t percent, uint32_t, uint32_t, void* to) {
    static_cast<std::vector<int>*>(to)->push_back(percent);
  };
  arg.m_cb_download_da_init_arg = arg.m_cb_download_da_arg = &told;
  EXPECT_EQ(session.Connect(), S_DONE);
  EXPECT_THAT(told, ElementsAre(-1, 25, 50, 75, 100));
}

TEST(BootRomCommandTest, SetsThePortByTheClock) {
  const auto com = std::make_shared<com_sentry>(100, 1500);
  const ScriptedTarget target(com.get(), {});
  BRom_Base brom({.com = com, .ext_clock = EXT_26M});
  uint32_t read = 0, write = 0, rate = 0;
  EXPECT_EQ(brom.SetBRomCommTimeouts(100, 300, /*scale=*/true), S_DONE);
  com->GetCommTimeout(&read, &write);
  EXPECT_EQ(std::pair(read, write), std::pair(50u, 150u));
  for (const uint32_t expected : {115200, 19200}) {
    EXPECT_EQ(brom.SwitchBaudrate(), S_DONE);
    EXPECT_TRUE(com->GetCommBaudrate(&rate));
    EXPECT_EQ(rate, expected);
  }
}

TEST(PowerKeyTest, IsHeldForTheAgentAlone) {
  struct Chip : FirstChip {
    using FirstChip::FirstChip;
    STATUS_E SetReg_LockPowerKey() override { return ++locks > failures ? S_DONE : 1; }
    STATUS_E SetReg_ReleasePowerKey() override { return releases += !IsToStop(), S_DONE; }
    int failures = 0, locks = 0, releases = 0;
  };
  const struct {
    int failures;
    bool stops;
    STATUS_E expected;
    int locks, releases;
  } kCases[] = {{3, false, S_DONE, 4, 0},
                {4, false, S_BROM_LOCK_POWERKEY_FAIL, 4, 0},
                {1, true, S_BROM_LOCK_POWERKEY_FAIL, 1, 0},
                {0, true, S_STOP, 1, 1}};
  for (const auto& [failures, stops, expected, locks, releases] : kCases) {
    Session session;
    ASSERT_EQ(session.FindChip(), S_DONE);
    Chip chip(
        {.com = session.ft->m_com, .max_start_cmd_retry_count = 3, .p_bootstop = &session.stop},
        session.ft->m_brom->bbchip_id());
    chip.failures = failures;
    if (stops) session.stop = BOOT_STOP;
    SECURE_HANDLE_BROM security(chip);
    BOOT_RESULT result{};
    EXPECT_EQ(chip.Boot_Burnkit(session.arg.m_boot_arg, security, &result), expected) << failures;
    EXPECT_EQ(std::pair(chip.locks, chip.releases), std::pair(locks, releases)) << failures;
  }
}

TEST(ChipRemapTest, TakesTheFirstItemThatFits) {
  ScratchFolder folder;
  debugconf settings;
  settings.load(folder.Write("settings",
                             "ChipRemap.items_num = 3\n"
                             "ChipRemap.items[0] = 0x1,0x2\n"
                             "ChipRemap.items[1] = 0x1,0x2,0x3,0x4,0x5,0x6,0x7,0x8,0\n"
                             "ChipRemap.items[2] = 0x0,0x0,0x0,0x0,0xA,0xB,0xC,0xD,1\n"));
  BBChipID chip;
  auto& die = chip.DigitalDie;
  const auto identity = [&] {
    return std::tie(die.hw_code, die.hw_subcode, die.hw_ver, die.sw_ver);
  };
  identity() = std::tuple(1, 2, 3, 4);
  EXPECT_FALSE(ChipRemap(debugconf()).lookup(&chip));
  EXPECT_TRUE(ChipRemap(settings).lookup(&chip));
  EXPECT_EQ(identity(), std::tuple(5, 6, 7, 8));
  EXPECT_TRUE(ChipRemap(settings).lookup(&chip));
  EXPECT_EQ(identity(), std::tuple(0xA, 0xB, 0xC, 0xD));
}

}  // namespace
}  // namespace burnkit
