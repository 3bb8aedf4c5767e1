// The five oldest chips: their power latch, chargers, watchdogs and clocks.
#include <gmock/gmock.h>

#include <map>

#include "BurnkitLib/bootrom/chip_reg_map.h"
#include "BurnkitLib/bootrom/pmic.h"
#include "BurnkitLib/bootrom/unexported.h"
#include "BurnkitLib/recorded_log.h"
#include "BurnkitLib/scoped_settings.h"
#include "BurnkitLib/session.h"
#include "support/bytes.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::kTargetSettings;
using simulator::chip::Options;
using simulator::chip::SparseBytes;
using testing::IsEmpty;
using testing::SizeIs;

const Options kQX2610{.hw_code = 0x2610}, kQX2630{.hw_code = 0x2630, .sw_ver = 0xE201};
const Options kQX2640{.hw_code = 0x2640, .hw_subcode = 0x8B00, .sw_ver = 0xE100};
const Options kQX2670{.hw_code = 0x2670}, kQX2680{.hw_code = 0x2680};

using Contents = std::map<uint32_t, std::string>;  // hexadecimal bytes by their address

void Fill(SparseBytes& bytes, const Contents& contents) {
  for (const auto& [address, text] : contents) bytes.Write(address, Bytes(text));
}

void ExpectContents(const SparseBytes& bytes, const Contents& contents) {
  for (const auto& [address, text] : contents) {
    EXPECT_EQ(Hex(bytes.Read(address, Bytes(text).size())), Hex(Bytes(text)))
        << std::hex << address;
  }
}

struct OldChip : Session {
  explicit OldChip(const Options& chip) : Session(chip) {
    Fill(target.Memory(), {{0x70026004, "01CA"}});  // QX2610 shows its version there
    LoadAgents({.hw_code = chip.hw_code,
                .hw_subcode = chip.hw_subcode,
                .sw_ver = chip.hw_code == 0x2610 ? uint16_t{0xCA01} : chip.sw_ver});
  }
  BRom_Base& brom() { return *ft->m_brom; }

  const ScopedSettings settings{kTargetSettings};
};

TEST(LegacyChipTest, IsConnectedWithLatchAndCharger) {
  const Contents charged = {
      {0x21, "18 00 08 00 0C 00 07 02"}, {0x2E, "EF"}, {0x31, "08 00 03"}, {0x38, "24"}};
  const struct {
    Options chip;
    uint32_t type;
    bool latches;
    Contents before, after, pmic;
  } kCases[] = {
      {kQX2610,
       131,
       true,
       {{0x7002FA08, "FF0D"}, {0x7002FA0C, "0010"}, {0x7002FA18, "FF"}, {0x70000070, "0511FFFF"}},
       {{0x7002FE84, "0400"},
        {0x7002FA00, "0018"},
        {0x7002FA08, "FF1A 0000 C000"},
        {0x7002FA18, "EF00"},
        {0x7002FA20, "0008 0000 0001 0000 0001"},
        {0x70025000, "0022"},
        {0x70000070, "06110000"}},
       {}},
      {kQX2630,
       132,
       true,
       {{0xC0000000, "15FF"}},
       {{0xC0000000, "1422"}, {0xC0003070, "02"}},
       charged},
      {kQX2640,
       133,
       true,
       {{0xC0009024, "0080"}, {0xC0009010, "07"}},
       {{0xC0009010, "05"}},
       charged},
      {kQX2670,
       134,
       false,
       {},
       {{0x10000000, "24220022"}, {0x10203070, "02"}},
       {{0x00, "0018"}, {0x08, "000C 0000 0009 0001"}, {0x1A, "0000"}, {0x20, "0008"}}},
      {kQX2680, 138, false, {}, {{0x10007000, "00000022"}, {0x10000500, "00000022"}}, {}},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.type);
    OldChip session(test.chip);
    Fill(session.target.Memory(), test.before);
    Fill(session.target.Pmic(), {{0x2E, "FF"}, {0x1A, "0010"}});
    session.arg.force_charge = 1;
    ASSERT_EQ(session.Connect(), S_DONE);
    EXPECT_EQ(session.report.m_bbchip_type, test.type);
    EXPECT_EQ(session.report.m_emmc_ua_size, uint64_t{8} << 30);
    EXPECT_EQ(session.target.HoldsPower(), test.latches);
    EXPECT_THAT(session.target.Requests(Command::kSynchronise), SizeIs(test.type == 134 ? 2 : 0));
    ExpectContents(session.target.Memory(), test.after);
    ExpectContents(session.target.Pmic(), test.pmic);
  }
}

// Its agent wants to know the host's time and address behind some commands.
TEST(LegacyChipTest, AQX2680IsWrittenAndErased) {
  const std::string image = simulator::chip::Image(5000), other = simulator::chip::Image(1024, 2);
  OldChip session(kQX2680);
  session.layout.m_bbchip_type = 138;
  session.AddImage("boot", 0x100000, image);
  ASSERT_EQ(session.Connect(), S_DONE);
  ASSERT_EQ(session.Download(), S_DONE);
  ASSERT_EQ(session.Format(0x101000, 512), S_DONE);
  Burnkit_WriteFlashMemory_Arg raw{};
  raw.m_storage_type = HW_STORAGE_EMMC;
  raw.m_addr_mode = ADDRESSING_MODE_PHYSICAL;
  raw.m_input = other.data();
  raw.m_length = other.size();
  ASSERT_EQ(Burnkit_WriteFlashMemory(session.ft, &raw, nullptr), S_DONE);
  const simulator::chip::SparseBytes& user = session.target.Storage(EMMC_PART_USER);
  EXPECT_TRUE(user.Read(0, other.size()) == other);
  EXPECT_TRUE(user.Read(0x100000, image.size()) ==
              std::string(image).replace(0x1000, 512, std::string(512, '\0')));
}

TEST(LegacyChipTest, ChargesOnlyWhenAsked) {
  const struct {
    Options chip;
    uint8_t mode;
    Contents pmic;
    bool charges;
    STATUS_E result = S_DONE;
  } kCases[] = {
      {kQX2630, 0, {{0x28, "80"}}, false},   {kQX2630, 2, {}, false},
      {kQX2630, 2, {{0x28, "80"}}, true},    {{.hw_code = 0x2630, .sw_ver = 0xE100}, 1, {}, false},
      {kQX2670, 0, {{0x0E, "1000"}}, false}, {kQX2670, 2, {}, false},
      {kQX2670, 2, {{0x0E, "1000"}}, true},  {kQX2610, 2, {}, false, 1040},
  };
  for (const auto& [chip, mode, pmic, charges, result] : kCases) {
    OldChip session(chip);
    Fill(session.target.Pmic(), pmic);
    session.arg.force_charge = mode;
    EXPECT_EQ(session.FindChip(), result);
    // Both chargers have a bit in this byte.
    EXPECT_EQ(session.target.Pmic().Read(0x21, 1)[0] != 0, charges) << chip.hw_code << +mode;
  }
}

TEST(LegacyChipTest, ReleasesTheLatchWhenTheBootFailsOrIsStopped) {
  for (const bool stops : {false, true}) {
    OldChip session(kQX2630);
    auto& arg = session.arg.m_boot_arg;
    arg.m_cb_download_da_init_arg = arg.m_cb_download_da_arg = &session;
    arg.m_cb_download_da_init = [](void* self) {
      EXPECT_TRUE(static_cast<OldChip*>(self)->target.HoldsPower());
    };
    if (stops) {  // in the middle of the upload
      session.LoadAgents({.hw_code = 0x2630, .sw_ver = 0xE201, .first_stage = 1 << 16});
      arg.m_cb_download_da = [](uint8_t, uint32_t, uint32_t, void* self) {
        static_cast<OldChip*>(self)->stop = BOOT_STOP;
      };
    } else {
      session.target.Spoil(Command::kSendAgent, 5, {.damaged = true});
    }
    EXPECT_EQ(session.Connect(), stops ? 1000 : 2020);
    EXPECT_FALSE(session.target.HoldsPower());
  }
}

TEST(LegacyChipTest, LeavesTheClockAloneUnlessItIsSure) {
  const auto written = [](OldChip& session) {
    std::vector<uint64_t> offsets;
    for (const auto& request : session.target.Requests(Command::kWrite16)) {
      if (request[0] >> 8 == 0xC10030) offsets.push_back(request[0] & 0xFF);
    }
    return offsets;
  };
  {
    OldChip session(kQX2630);
    const ScopedSettings too_few("RtcPowerKey1=1\nRtcPowerKey2=2\nRtcUnlock1=3\nRtcUnlock2=4\n");
    EXPECT_EQ(session.Connect(), 2025);
    EXPECT_THAT(written(session), IsEmpty());
  }
  const RecordedLog log;
  OldChip session(kQX2630);
  Fill(session.target.Memory(), {{0xC1003050, "2B1A 0000 4D3C"}});
  ASSERT_EQ(session.FindChip(), S_DONE);
  // The last status of the second key's read.
  session.target.Spoil(Command::kRead16, 17, {.instead = Bytes("1234")});
  EXPECT_NE(session.brom().SetReg_LockPowerKey(), S_DONE);
  EXPECT_THAT(written(session), IsEmpty());
  EXPECT_EQ(session.brom().SetReg_LockPowerKey(), S_DONE);
  EXPECT_THAT(written(session), testing::ElementsAre(0x68, 0x74, 0x68, 0x74, 0x00, 0x74));

  Fill(session.target.Memory(), {{0xC1210000, "FFFF"}});
  session.target.Spoil(Command::kWrite16, 5, {.instead = Bytes("1234")});
  session.target.Spoil(Command::kWrite32, 5, {.instead = ""});  // it has left the USB
  EXPECT_NE(Brom_Rehabilitate(&session.brom(), session.ft, 0), S_DONE);
  EXPECT_TRUE(session.target.HoldsPower());
  EXPECT_EQ(Brom_Rehabilitate(&session.brom(), session.ft, 3), S_DONE);
  EXPECT_FALSE(session.target.HoldsPower());
  ExpectContents(session.target.Memory(), {{0xC1210000, "FFBF"}});
  EXPECT_EQ(session.brom().SetReg_EnableWatchDogTimer(), S_DONE);
  for (const char* secret : {"1A2B", "3C4D", "5E6F", "70F1", "9A0D", "9A00", "4B1D"}) {
    EXPECT_EQ(log.text.find(secret), std::string::npos) << secret;
  }
}

TEST(LegacyChipTest, TellsItsBusClock) {
  const std::tuple<Options, Contents, uint32_t> kCases[] = {
      {kQX2670, {}, 26000},
      {kQX2670, {{0x10001000, "02000000 18"}}, 32833},
      {kQX2630, {{0xC0001000, "01000000 08"}, {0xC0007120, "5009 0000 30"}}, 16250},
      {kQX2610, {{0x7002610C, "07"}}, 61440},
      {kQX2610, {{0x7002610C, "02"}}, 0},
  };
  for (const auto& [chip, registers, expected] : kCases) {
    OldChip session(chip);
    Fill(session.target.Memory(), registers);
    ASSERT_EQ(session.FindChip(), S_DONE);
    uint32_t khz = 1;
    EXPECT_EQ(session.brom().GetBusFreq(&khz), S_DONE);
    EXPECT_EQ(khz, expected);
  }
}

TEST(LegacyChipTest, ArmsItsWatchdog) {
  const std::pair<Options, Contents> kCases[] = {
      {kQX2610, {{0x70025000, "1522 0000 0828 0000 7119"}}},
      {kQX2640, {{0xC0000000, "1522 0000 0828 0000 7119"}}},
      {kQX2670, {{0x10000000, "1500"}, {0x10000004, "0828 0000 7119"}}},
  };
  for (const auto& [chip, registers] : kCases) {
    OldChip session(chip);
    ASSERT_EQ(session.FindChip(), S_DONE);
    EXPECT_EQ(Brom_SetWatchDogTimeout(&session.brom(), session.ft, 65536 + 5000), S_DONE);
    ExpectContents(session.target.Memory(), registers);
    session.target.Spoil(Command::kWrite16, 5, {.instead = Bytes("1234")});
    EXPECT_EQ(Brom_SetWatchDogTimeout(&session.brom(), session.ft, 1000), 0x1234);
  }
}

TEST(LegacyChipTest, KeepsABootModeAsWideAsItsRegister) {
  const std::pair<Options, Contents> kCases[] = {
      {kQX2610, {{0x70024008, "4523 0000"}}},
      {kQX2640, {{0xC1019008, "4523 0000"}}},
      {kQX2670, {{0x10009008, "4523 0100"}}},
      {kQX2680, {{0x10206008, "4523 0100"}}},
  };
  for (const auto& [chip, registers] : kCases) {
    OldChip session(chip);
    BOOT_ARG arg{};
    arg.m_bbchip_type = AUTO_DETECT_BBCHIP;
    arg.m_ext_clock = AUTO_DETECT_EXT_CLOCK;
    arg.m_baud_rate = 115200;
    arg.m_boot_mode = 0x12345;
    arg.m_symbolic_name_enable = 1;
    session.target.Device().copy(arg.m_symbolic_name, sizeof(arg.m_symbolic_name) - 1);
    EXPECT_EQ(BootROM_BootMode(&arg), S_DONE);
    ExpectContents(session.target.Memory(), registers);
  }
}

TEST(LegacyChipTest, ReachesItsPowerChipInEveryWay) {
  OldChip i2c(kQX2630);
  ASSERT_EQ(i2c.FindChip(), S_DONE);
  Fill(i2c.target.Pmic(), {{0x28, "80"}});
  EXPECT_EQ(pmic_fc_rw(i2c.brom(), 2), S_DONE);
  ExpectContents(i2c.target.Pmic(), {{0x21, "7B 00 8C 00 0C 00 47 82"}, {0x38, "34"}});
  ExpectContents(i2c.target.Memory(), {{0xC1014020, "2000"}});  // 6500 kHz / 2 / 33
  const uint8_t bytes[5] = {};
  uint8_t read[4];
  const auto bus = CreateBRomI2C(i2c.brom(), 3, 2);
  EXPECT_EQ(bus->write8(0x50, bytes), 0xA008);
  EXPECT_EQ(i2c_read(*bus, 0xC0, bytes, read), 0xA101);
  EXPECT_FALSE(CreateBRomI2C(i2c.brom(), 1, 1) || CreateBRomI2C(i2c.brom(), 2, 3) ||
               CreateBRomI2C(i2c.brom(), 4, 2));

  OldChip wrapped(kQX2670);
  ASSERT_EQ(wrapped.FindChip(), S_DONE);
  BRom_Base* const brom = &wrapped.brom();
  const BURNKIT_HCOM port = brom->com().hCOM();
  uint16_t value = 0;
  EXPECT_EQ(Brom_WrapWrite16Cmd(brom, port, 0x184, 0xBEEF), 0x1001);  // before Init
  EXPECT_EQ(Brom_WrapInitCmd(brom, port), S_DONE);
  EXPECT_EQ(Brom_WrapWrite16Cmd(brom, port, 0x184, 0xBEEF), S_DONE);
  EXPECT_EQ(Brom_WrapRead16Cmd(brom, port, 0x184, &value), S_DONE);
  EXPECT_EQ(Brom_WrapDeInitCmd(brom, port), S_DONE);
  EXPECT_EQ(value, 0xBEEF);
  EXPECT_NE(fpga_pwr(*brom), S_DONE);
  Fill(wrapped.target.Pmic(), {{0, "0001 00F2 0004 0080 000F 0000 0001"}});
  EXPECT_EQ(fpga_pwr(*brom), S_DONE);
  EXPECT_EQ(fpga_i2c(*brom), S_DONE);
  ExpectContents(wrapped.target.Pmic(), {{0x184, "BEEF"}, {0x1A, "68 0C"}});
}

TEST(ChipRegMapTest, HoldsEveryRegisterOnce) {
  int types = 0, entries = 0;
  for (uint32_t type = 0; type < 256; ++type) {
    types += ChipRegMap(type).Has(RTC_BBPU);
    for (int id = -1; id < 100; ++id) entries += ChipRegMap(type).Has(id);
  }
  EXPECT_EQ(std::pair(types, entries), std::pair(22, 639));
  const uint32_t kCases[][3] = {{131, 2, 0x70014054},  {132, 21, 0xC1019090}, {132, 26, 0xC1019108},
                                {145, 26, 0x102061C0}, {145, 41, 0x10206300}, {135, 73, 0x10206384},
                                {155, 73, 0x102066A8}, {181, 7, 0x1000D000},  {181, 79, 0x102066C0},
                                {143, 52, 0x102064C4}};
  for (const auto& [type, id, address] : kCases) EXPECT_EQ(ChipRegMap(type)[id], address);
}

}  // namespace
}  // namespace burnkit
