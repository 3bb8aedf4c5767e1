// What a blow refuses, and how it ends when fuses, link or caller get in its way.
#include <filesystem>

#include "BurnkitLib/efuse/fused_chip.h"
#include "BurnkitLib/recorded_log.h"
#include "System/file.h"
#include "System/text.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::Fuses;
using testing::ElementsAre;
using testing::HasSubstr;

const std::string kNo(1, '\xA5');

// All are as long as a modulus should be.
const std::string kSignedModulus = "00" + kModulus.substr(2);
const std::string kFilledUpModulus = std::string(256, '0') + kModulus;
const std::string kModulusWithExponent = kModulus.substr(10) + "0203010001";

// Something that every chip would blow first, or last.
Records Ordinary() {
  Records r;
  r.common.emmc_boot_dis = r.secure.sbc_en = r.lock.sec_ctrl_lock = kSet;
  return r;
}

TEST(EfuseThreads, RefusesBeforeTheFirstFuse) {
  using R = Records&;
  using C = FusedChip&;
  const auto options = [](const char* text) { return [=](R, C chip) { chip.Options(text); }; };
  const auto file = [](const std::string& text) {
    return [=](R, C chip) { chip.folder.Write("brom.ini", text); };
  };
  const auto among_registers = [=](const std::string& option) {
    return file("[EFUSE_2660]\nDebugOption=All\nExtraOption=All\n[All]\n" + option);
  };
  const auto blown = [](Words words) {
    return [=](R r, C chip) {
      r.AcKey().UsbId().Spare("01020304F5F6");
      chip.fuses().Preset(words);
    };
  };
  const auto spoil = [](Command command, int answer, std::string instead = kNo) {
    return [=](R, C chip) {
      chip.fuses().Preset(WordsAt(0x70, "A1A2A3A4"));
      chip.target.Spoil(command, answer, {.instead = instead});
    };
  };
  const struct {
    const char* name;
    Model model;
    STATUS_E result;
    std::function<void(R, C)> prepare = [](R, C) {};
    bool is_silent = false;  // not a byte is sent
  } kCases[] = {
      {"no fuses known", {0x3190, 146}, 1002},
      {"needs the agent", {0x2660, 135, kBootRom}, 1002},
      {"only read by the boot ROM", {0x2770, 155, kBootRom}, 1002},
      {"needs the boot ROM", {0x2670, 134}, 1002},
      {"agent not up", kQX2660, 1002, [](R, C chip) { chip.ft->m_agent_runs = false; }, true},
      {"no PMIC command", {0x2690, 140, kBootRom}, 1040, [](R, C) {}, true},
      {"no unlock word", kQX3230, 1040, [](R, C) { ScopedSettings none(""); }, true},
      {"no unlock word, older", kQX2610, 1040, [](R, C) { ScopedSettings none(""); }, true},
      {"no text", kQX2660, 1002, [](R r, C) { r.AcKey(nullptr); }, true},
      {"a digit lost", kQX2660, 1002, [](R r, C) { r.AcKey(kAcKey + 1); }},
      {"a surplus", kQX2840, 1002, [](R r, C) { r.AcKey(kStbKey24); }},
      {"wide elements", kQX2840, 1002,
       [](R r, C) { r.AcKey("A1A2A3A4 B1B2B3B4 C1C2C3C4 D1D2D3D4"); }},
      {"bad HDMI group", kQX3280, 1002,
       [](R r, C) { r.Spare("E1E2E3E4E5E6E7E8E9EAEBECxxEEEFF0"); }},
      {"HDMI length", kQX3280, 1002, [](R r, C) { r.Spare(kHdmiKey).common.spare_len = 20; }},
      {"short key, older", kQX2670, 2037, [](R r, C) { r.AcKey(kAcKey + 2); }, true},
      {"bad spare, older", kQX2670, 2039, [](R r, C) { r.Spare("01020304F5GG"); }},
      {"no exponent", kQX2840, 1002, [](R r, C) { r.PublicKey(nullptr); }},
      {"no hash, blocks", kQX2840, 2039, [](R r, C) { r.PublicKey("00"); }},
      {"no hash", kQX2660, 1002, [](R r, C) { r.PublicKey("00"); }},
      {"no hash, older", kQX2630, 2039, [](R r, C) { r.PublicKey("00"); }},
      {"decimal exponent", kQX2840, 2039, [](R r, C) { r.PublicKey("65537"); }},
      {"decimal exponent, older", kQX2610, 2039, [](R r, C) { r.PublicKey("0x06, 0x55, 0x37"); }},
      {"exponent of a memory dump", kQX2840, 2039, [](R r, C) { r.PublicKey("01000100"); }},
      {"modulus with its sign", kQX2840, 2039,
       [](R r, C) { r.PublicKey().secure.sbc_pubk_modulus = kSignedModulus.c_str(); }},
      {"modulus filled up with zeros", kQX2660, 1002,
       [](R r, C) { r.PublicKey().secure.sbc_pubk_modulus = kFilledUpModulus.c_str(); }},
      {"modulus with the exponent behind it", kQX2610, 2039,
       [](R r, C) { r.PublicKey().secure.sbc_pubk_modulus = kModulusWithExponent.c_str(); }},
      {"short public key", kQX2840, 2039,
       [](R r, C) { r.PublicKey().secure.sbc_pubk_modulus = kModulus.c_str() + 1; }},
      {"short public key, older", kQX2610, 2039,
       [](R r, C) { r.PublicKey().secure.sbc_pubk_modulus = kModulus.c_str() + 2; }},
      {"USB id 0", kQX2660, 1002, [](R r, C) { r.UsbId(0); }},
      {"STB id 0", kQX3230, 1002, [](R r, C) { r.stb.ids[1].blow = kSet; }},
      {"ids and spare", kQX2590, 1002, [](R r, C) { r.UsbId().Spare("1112131415161718"); }},
      {"too wide", kQX2840, 1002, [](R r, C) { r.Number(36, 0x1000); }},
      {"below the mask", kQX3280, 1002, [](R r, C) { r.Number(34, 1); }},
      {"bit 10", kQX2840, 1002, [](R r, C) { r.common.ctrl_bit10 = kSet; }},
      {"bit 11", kQX3230, 1002, [](R r, C) { r.secure.sec_ctrl_bit11 = kSet; }},
      {"unknown name", kQX3230, 1002, [](R r, C) { r.StbKey(0, "stb-key-g8", kStbKey32); }},
      {"no name", kQX3230, 1002, [](R r, C) { r.StbKey(0, nullptr, kStbKey32); }},
      {"two values", kQX3230, 1002,
       [](R r, C) {
         r.StbKey(0, "stb-key-sn", kStbKey24).StbKey(1, "stb-key-sn", kStbKey32 + 16);
       }},
      {"locks alone", kQX2660, 1002, [](R r, C) { r.common = {}, r.secure = {}; }},
      {"a 1 in the last word", kQX2660, 2046, blown({{0x70, 0xA4A3A2A1}, {0x7C, 0x08}})},
      {"a 1 in an id", kQX2660, 2046, blown({{0x30, 0x02}})},
      {"a lock not repeated", kQX2660, 2046, blown({{0x68, 1}})},
      {"a flag behind a lock", kQX2660, 2046, blown({{0x28, 4}})},
      {"a flag behind a lock, older", kQX2670, 2046, blown({{0x28, 4}})},
      {"a key behind a lock, older", kQX2610, 2046, blown({{0x68, 2}})},
      {"a 1 behind a 0, older", kQX2670, 2046, blown({{0x7C, 0x08}})},
      {"a 1 in the spare, older", kQX2610, 2046, blown({{0x48, 0x01}})},
      {"broken", kQX2840, 2041, blown({{0x6A4, 0x10000}})},
      {"broken, older", kQX2630, 2040, blown({{0x100, 2}})},
      {"no bus clock", kQX2610, 1040,
       [](R, C chip) { chip.target.Memory().Write(0x7002610C, "\2"); }},
      {"no watchdog", kQX3240, 1, spoil(Command::kWrite32, 3, "\x10\x01")},
      {"no default vCore", kQX2660, 5, spoil(Command::kReadPower16, 1)},
      {"no PMIC id", kQX3230, 5, spoil(Command::kReadPower16, 1)},
      {"no power", kQX2840, 5, spoil(Command::kWriteRegister32, 0)},
      {"no extra PMIC write", kQX2840, 5, spoil(Command::kWritePower16, 0)},
      {"no second PDN pin", kQX2690, 5, spoil(Command::kWritePower16, 4)},
      {"no broken mark", kQX2660, 5, spoil(Command::kReadRegister32, 7)},
      {"no fSource, older", kQX2670, 0x1001, spoil(Command::kWritePmic, 3, "\x10\x01")},
      {"low vCore", kQX2660, 1002, options("[W]\nvCore=650\n")},
      {"high fSource", kQX2660, 1002, options("[W]\nfSource=20000\n")},
      {"high last pass", kQX2660, 1002, options("[V]\nvCore0=1100\nvCore1=2300\n")},
      {"no second rail", kQX2690, 1002, options("[V]\nvCore2_1=1000\n")},
      {"no number", kQX2660, 1002, options("[W]\nEnableECC=false\n"), true},
      {"other letters", kQX2660, 1002, options("[W]\nENABLEECC=0\n"), true},
      {"other letters, second rail", kQX2690, 1002, options("[W]\nvCore_pdn=1000\n"), true},
      {"a group in other letters", kQX2660, 1002, options("[w]\nEnableECC=0\n"), true},
      {"registers in other letters", kQX2660, 1002, options("[x]\n0x10206100=0x5\n"), true},
      {"an option that counts nowhere", kQX2660, 1002, options("[X]\nEnableECC=0\n"), true},
      {"right under the chip", kQX2660, 1002, options("EnableECC=0\n"), true},
      {"in another group's section", kQX2660, 1002, options("[V]\nEnableECC=0\n"), true},
      {"in a misspelt section", kQX2660, 1002, options("[Write]\nEnableECC=0\n"), true},
      {"in a section of a misspelt group", kQX2660, 1002,
       file("[EFUSE_2660]\nWriteOptoin=W\n[EFUSE_2690]\nWriteOption=W\n[W]\nEnableECC=0\n"), true},
      {"in a section of a misspelt chip", kQX2660, 1002,
       file("[EFUSE_2606]\nWriteOption=W\n[W]\nEnableECC=0\n"), true},
      {"in a section of the chip's other name",
       {0x2770, 158},
       1002,
       file("[EFUSE_2830]\nWriteOption=W\n[W]\nEnableECC=0\n"),
       true},
      {"in a section called like the group", kQX2660, 1002,
       file("[EFUSE_2660]\nVerifyOption=V\n[V]\nvCore0=95%\n[writeoption]\nEnableECC=0\n"), true},
      {"there, beside one that leaves it open", kQX2660, 1002,
       options("[W]\nvCore=105%\n[WriteOption]\nEnableECC=0\n"), true},
      {"under a name with a slip", kQX2660, 1002, options("[W]\nEnabelECC=0\n"), true},
      {"written as in a layout", kQX2660, 1002, options("[W]\n  EnableECC: 0\n"), true},
      {"a group written as in a layout", kQX2660, 1002,
       file("[EFUSE_2660]\nWriteOption: W\n[W]\nEnableECC=0\n"), true},
      {"in a section that comes back", kQX2660, 1002,
       options("[W]\nvCore=105%\n[V]\n[W]\nEnableECC=0\n"), true},
      {"all behind a blank", kQX2660, 1002,
       file(" [EFUSE_2660]\n WriteOption=W\n [W]\n EnableECC=0\n"), true},
      {"another section's, with half a head", kQX2660, 1002,
       options("[W]\nvCore=105%\n[Other\nEnableECC=0\n"), true},
      {"behind another chip's group, with half a head", kQX2660, 1002,
       file("[EFUSE_2690\nWriteOption=V\n[EFUSE_2660]\nWriteOption=W\n[W]\nEnableECC=0\n[V]\n"),
       true},
      {"below half a head", kQX2660, 1002,
       file("[EFUSE_2690]\nWriteOption=V\n[EFUSE_2660]\nWriteOption=W\n[V]\nW]\nEnableECC=0\n"),
       true},
      {"beside another group's", kQX2660, 1002, among_registers("EnableECC=0\n"), true},
      {"a voltage there", kQX2660, 1002, among_registers("fSource=1800\n"), true},
      {"a group there", kQX2660, 1002, among_registers("WriteOption=W\n"), true},
      {"in a file that is out of reach", kQX2660, 1002,
       [](R, C chip) {
         std::filesystem::create_symlink(chip.folder / "share/brom.ini", chip.folder / "brom.ini");
       },
       true},
      {"half a voltage", kQX2660, 1002, options("[V]\nvCore0=1100\nvCore1=1O50\n"), true},
      {"half a fuse", kQX2660, 1002, options("[X]\n0x10206104=0x1\n0x10206108=0x1O\n"), true},
      {"no switch", kQX2690, 1002,
       [](R, C chip) { chip.folder.Write("option.ini", "[BLOWN]\nbrom=on\n"); }, true},
      {"percent of what", kQX2660, 1002,
       [](R, C chip) { chip.LeaveVoltagesToBootRom(), chip.Options("[V]\nvCore0=95%\n"); }},
  };
  for (const auto& c : kCases) {
    SCOPED_TRACE(c.name);
    FusedChip chip(c.model);
    Records r = Ordinary().AcKey();
    c.prepare(r, chip);
    const uint64_t traffic = chip.target.Traffic();
    EXPECT_EQ(chip.Blow(r), c.result);
    EXPECT_EQ(chip.fuses().Burns().size(), 0u);
    EXPECT_TRUE(chip.IsAtRest());
    EXPECT_TRUE(!c.is_silent || chip.target.Traffic() == traffic);
  }
}

TEST(EfuseThreads, TakesATrialKeyThatCountsFromZero) {
  const std::string modulus = "0001" + kModulus.substr(4);
  Records r = Records().PublicKey();
  r.secure.sbc_pubk_modulus = modulus.c_str();
  EXPECT_EQ(FusedChip(kQX2660).Blow(r), S_DONE);
}

TEST(EfuseThreads, ReadsOnlyIntoWholeRecordsAndReportsFailures) {
  FusedChip chip({0x2770, 155, kBootRom});
  Records r;
  EXPECT_EQ(Burnkit_ReadEfuseAll(chip.ft, &r.common, &r.secure, &r.lock), S_DONE);
  EXPECT_EQ(Burnkit_ReadEfuseAll(chip.ft, &r.common, &r.secure, nullptr), 1002);
  EXPECT_EQ(Brom_ReadEfuseAll(chip.ft->m_brom.get(), chip.ft, &r.common, &r.secure, &r.lock, 0),
            1002);
  r.secure.ac_key_len = 16;
  EXPECT_EQ(chip.Read(&r), 1002);

  FusedChip older(kQX2670);
  r = {};
  older.target.Spoil(Command::kRead32, 9, {.instead = "\x10\x01"});
  EXPECT_EQ(older.Read(&r), 0x1001);
}

TEST(EfuseThreads, ServesAConnectionThatStartedTheAgentItself) {
  FusedChip chip(kQX2690);
  Burnkit_Disconnect_BROM(&chip.ft);
  chip.target.Restart(simulator::chip::Stage::kBootRom);
  ASSERT_EQ(chip.Connect(), S_DONE);
  ASSERT_EQ(chip.Blow(Records().AcKey()), S_DONE);
  Words blown = chip.fuses().Blown();
  for (const auto& [offset, bits] : WordsAt(0x70, kAcKey)) EXPECT_EQ(blown[offset], bits);
  EXPECT_TRUE(chip.IsAtRest());
}

TEST(EfuseThreads, TellsBadFusesApart) {
  const Words bit = {{0x38, 0x10}}, stray = {{0x38, 0x01}};
  const struct {
    Model model;
    Fuses::Faults faults;
    STATUS_E result, again;
    Words mark = {};
  } kCases[] = {
      {kQX2660, {.stuck = bit}, 2042, S_DONE, {{0x380, 0xC0000000}}},
      {kQX2660, {.stray = stray}, 2040, 2041, {{0x380, 0x30000000}}},
      {{0x2600, 136}, {.stuck = bit}, 2042, S_DONE, {{0x384, 0xC1800004}}},
      {{0x2600, 136}, {.stray = stray}, 2040, 2041, {{0x384, 0x31800000}}},
      {kQX2590, {.stuck = bit}, 2042, S_DONE, {{0x384, 0x19800004}}},
      {kQX2590, {.stray = stray}, 2040, 2041, {{0x384, 0x7800000}}},
      {{0x2770, 155}, {.stuck = bit}, 2042, S_DONE, {{0x6A4, 0x80000000}}},
      {{0x2770, 155}, {.stray = stray}, 2040, 2041, {{0x6A4, 0x60000000}}},
      {{0x2820, 143}, {.stuck = bit}, 2042, S_DONE, {{0x6B4, 0xC0400044}}},
      {{0x2820, 143}, {.stray = stray}, 2040, 2041, {{0x6A8, 0x70000000}}},
      {kQX2840, {.stuck = bit}, 2042, S_DONE, {{0x6A4, 0xC0000}}},
      {kQX2840, {.stray = stray}, 2040, 2041, {{0x6A4, 0x30000}}},
      {{0x3000, 181}, {.stuck = bit}, 2042, S_DONE, {{0x6C0, 0x30000000}}},
      {{0x3000, 181}, {.stray = stray}, 2040, 2041, {{0x6C0, 0xC0000000}}},
      {kQX3230, {.stuck = bit}, 2042, S_DONE, {{0x1C0, 0xC0000}}},
      {kQX3230, {.stray = stray}, 2040, 2041, {{0x1C0, 0x30000}}},
      {kQX3240, {.stuck = bit}, 2042, S_DONE, {{0x44, 0x30}}},
      {kQX3240, {.stray = stray}, 2040, 2041, {{0x44, 0xC0}}},
      {kQX2660, {.weak = bit}, 2042, S_DONE},
      {kQX3230, {.weak = bit}, 2042, S_DONE},
      {{0x3000, 181}, {.weak = bit}, 2042, S_DONE},
      {kQX2690, {.stuck = {{0x68, 4}}}, 2042, S_DONE},
      {kQX2610, {.weak = bit}, 2040, 2040, {{0x120, 0x18}}},
      {kQX2630, {.stuck = bit}, 2040, 2040, {{0x100, 0x06}}},
      {kQX2670, {.stray = {{0x44, 0x02}}}, 2040, 2040, {{0x28, 0x30}}},
  };
  for (const auto& c : kCases) {
    SCOPED_TRACE(&c - kCases);
    FusedChip chip(c.model);
    Records r = Ordinary().UsbId();
    if (c.model.type < 135) r.Spare("01020304F5F6");
    chip.fuses().Spoil(c.faults);
    EXPECT_EQ(chip.Blow(r), c.result);
    EXPECT_TRUE(chip.IsAtRest());
    EXPECT_EQ(chip.PmicAt(0x21E), Hex(Bytes("0050")));
    EXPECT_FALSE(chip.fuses().Blown().contains(0x68));
    chip.fuses().Spoil({});
    EXPECT_EQ(chip.Blow(r), c.again);
    Words blown = chip.fuses().Blown();
    for (const auto& [offset, bits] : c.mark) EXPECT_EQ(blown[offset], bits);
  }
}

TEST(EfuseThreads, LocksNoWeakFuseOnASecondTry) {
  for (const Model& model : {kQX2660, kQX2690, kQX3240}) {
    FusedChip chip(model);
    chip.fuses().Spoil({.weak = {{0x74, 0x10}}});
    for (int attempt = 0; attempt < 3; ++attempt) EXPECT_EQ(chip.Blow(Ordinary().AcKey()), 2042);
    EXPECT_FALSE(chip.fuses().Blown().contains(0x68));
    EXPECT_TRUE(chip.IsAtRest());
  }
}

// They stand beside the request, its copies, the ECC's switch and the chip's marks.
TEST(EfuseThreads, PassesOverWeakFusesThatNobodyAskedFor) {
  for (const auto& [model, weak] : std::vector<std::pair<Model, Words>>{
           {kQX2660, {{0x20, 0x8000}, {0x60, 0x8000}, {0x380, 1}, {0x384, 1}}},
           {kQX2670, {{0x28, 1}}}}) {
    FusedChip chip(model);
    chip.fuses().Preset(weak);
    chip.fuses().Spoil({.flickering = weak});
    Records r = Records().AcKey();
    if (model.type > 134) r.secure.sbc_en = r.lock.ackey_lock = kSet;
    for (int attempt = 0; attempt < 2; ++attempt) EXPECT_EQ(chip.Blow(r), S_DONE);
  }
}

// The key is there, and its lock isn't written: the mark would be all that this call blows.
TEST(EfuseThreads, MarksNoChipForWhatItFindsBeforeTheLocks) {
  FusedChip chip(kQX2660);
  Records r = Records().AcKey();
  ASSERT_EQ(chip.Blow(r), S_DONE);
  const Words blown = chip.fuses().Blown();
  chip.fuses().Spoil({.weak = {{0x74, 0x02}}});
  r.lock.ackey_lock = kSet;
  EXPECT_EQ(chip.Blow(r), 2040);
  EXPECT_EQ(chip.fuses().Blown(), blown);
}

TEST(EfuseThreads, GivesUpOnABusyController) {
  for (const Model& model : {kQX2660, kQX2670}) {
    FusedChip chip(model);
    chip.fuses().Spoil({.stays_busy = true});
    LimitAnswers(1000);
    EXPECT_EQ(chip.Blow(Ordinary()), 2047);
    EXPECT_TRUE(chip.IsAtRest());
  }
}

TEST(EfuseThreads, MarksOnlyAKeyThatWasBegunBefore) {
  const char* const key = "00000000B1B2B3B4C1C2C3C4D1D2D3D4";
  for (const auto& [model, before, more] : std::vector<std::tuple<Model, Words, Words>>{
           {kQX2660, {}, {{0x20, 0x200}}},
           {kQX2660, WordsAt(0x74, "B1B2B3B4"), {{0x380, 0xC0000000}}},
           {kQX2690, WordsAt(0x74, "B1B2B3B4"), {{0x380, 0xC0000000}, {0x20, 0x200}}}}) {
    FusedChip chip(model);
    chip.fuses().Preset(before);
    EXPECT_EQ(chip.Blow(Records().AcKey(key)), S_DONE);
    EXPECT_EQ(chip.fuses().Blown(), WordsAt(0x74, key + 8) + more);
  }
  FusedChip older(kQX2610);
  older.fuses().Preset(WordsAt(0x70, "A1A2A3A4B1B2B3B4"));
  EXPECT_EQ(older.Blow(Records().AcKey()), S_DONE);
  EXPECT_EQ(older.fuses().Burns().front().offset, 0x78u);
  EXPECT_EQ(older.fuses().Blown(), WordsAt(0x70, kAcKey) + (Words{{0x120, 0x60}}));
}

// The values that one register was given.
std::vector<uint64_t> Writes(FusedChip& chip, Command command, uint64_t address) {
  std::vector<uint64_t> values;
  for (const auto& arguments : chip.target.Requests(command)) {
    if (arguments[0] == address) values.push_back(arguments[1]);
  }
  return values;
}

TEST(EfuseThreads, FollowsTheOptionFiles) {
  Records r;
  r.secure.sbc_en = kSet;
  {
    FusedChip chip(kQX2660);  // at 1200 mV
    chip.Options(
        "[W]\nfSource=1800\nvCore=105%\nvIO18 = ; as the chip has it\n"
        "[V]\nvCore0=1100\nvCore1=95%\nFlipECC=1\n"
        "[D]\nLockVoltage=0\nfSource=1\nEnableECC=1\n[X]\n0x10206100=0x00000005\n");
    ASSERT_EQ(chip.Blow(r), S_DONE);
    EXPECT_THAT(Writes(chip, Command::kWritePower16, 0x21E), ElementsAre(90, 64, 71, 64, 71, 80));
    EXPECT_THAT(Writes(chip, Command::kWriteRegister32, 0x10206404), ElementsAre(4, 3, 4));
    EXPECT_EQ(chip.PmicAt(0x532), Hex(Bytes("0060")));
    EXPECT_EQ(chip.fuses().Blown(), (Words{{0x20, 0x200}, {0x60, 2}, {0x100, 5}, {0x384, 0x40}}));
  }
  {
    FusedChip chip(kQX2660);
    chip.Options("[W]\nEnableECC=0\n[V]\nvCore0=0\n[D]\nAllowEmptyWrite=1\nIgnoreBrokenMark=1\n");
    chip.fuses().Preset({{0x380, 0x30000000}});
    const uint64_t traffic = chip.target.Traffic();
    ASSERT_EQ(chip.Blow(Records()), S_DONE);
    EXPECT_EQ(chip.target.Traffic(), traffic);
    Records locks;
    locks.lock.ctrl_lock = kSet;
    ASSERT_EQ(chip.Blow(locks), S_DONE);
    EXPECT_EQ(chip.fuses().Blown(), (Words{{0x28, 4}, {0x380, 0x30000000}, {0x384, 0x80000}}));
    ASSERT_EQ(chip.Read(&locks), S_DONE);
    EXPECT_EQ(locks.lock.ctrl_lock, kSet);
  }
  {
    FusedChip chip(kQX2660);
    chip.folder.Write("brom.ini",
                      InUtf16("[EFUSE_2660]\nWriteOption=All\nVerifyOption=All\nExtraOption=All\n"
                              "[All]\nfSource=1800\nvIO18=1800\n#0x10206104=0x1\nvCore0=95%\n"
                              "0x10206100=0x5\nEnableECC=0\n"));
    ASSERT_EQ(chip.Blow(r), S_DONE);
    EXPECT_EQ(chip.PmicAt(0x532), Hex(Bytes("0060")));
    EXPECT_EQ(chip.fuses().Blown(), (Words{{0x60, 2}, {0x100, 5}, {0x384, 0x40}}));
  }
  for (const char* const none_counts :
       {"[EFUSE_2660]\n#WriteOption=W\n// WriteOption: W\nReadOption=R\n[EFUSE_2690]\n"
        "WriteOption=Other\n[W]\nEnableECC=0\n[R]\nEnableECC=0\n[Other]\nEnableECC=0\n",
        "[EFUSE_2690_old]\nWriteOption=W\n[W]\nEnableECC=0\n",
        "[EFUSE_2690]\nWriteOption=WriteOption\n[WriteOption]\nEnableECC=0\n",
        "[EFUSE_2660]\nWriteOption=W\n[W]\nEnableECC=1\n[WriteOption]\nEnableECC=0\n"}) {
    FusedChip chip(kQX2660);
    chip.folder.Write("brom.ini", none_counts);
    ASSERT_EQ(chip.Blow(r), S_DONE);
    EXPECT_EQ(chip.fuses().Blown(), (Words{{0x20, 0x200}, {0x60, 2}, {0x384, 0x40}}));
  }
  {
    FusedChip chip(kQX2690);
    chip.Options("[R]\nvCore2=1212\nvCore_PDN=1180\n");
    ASSERT_EQ(chip.Read(&r), S_DONE);
    EXPECT_THAT(Writes(chip, Command::kWritePower16, 0x36C), ElementsAre(81, 82));
    EXPECT_THAT(Writes(chip, Command::kWritePower16, 0x286), ElementsAre(79, 78, 77));
  }
  for (const auto& [id, is_fixed, fsource] : std::vector<std::tuple<const char*, bool, uint64_t>>{
           {"\x97", false, 0x43E}, {"\x97", true, 0x43A}, {"\x51", false, 0}}) {
    FusedChip chip(kQX3230);
    chip.target.Pmic().Write(0x101, id);
    chip.target.Pmic().Write(0x279, "\x50");
    if (is_fixed) chip.folder.Write("option.ini", "[Efuse]\nFixedPmic=1\n");
    ASSERT_EQ(chip.Blow(Ordinary()), S_DONE);
    const auto writes = chip.target.Requests(Command::kWritePower16);
    EXPECT_EQ(writes.empty() ? 0 : writes[0][0], fsource);
  }
}

// The call that blew it may have failed there.
TEST(EfuseThreads, VerifiesWhatAnOlderChipHasAlready) {
  FusedChip chip(kQX2670);
  chip.fuses().Preset(WordsAt(0x70, kAcKey));
  ASSERT_EQ(chip.Blow(Records().AcKey()), S_DONE);
  EXPECT_EQ(chip.fuses().Burns().size(), 0u);
  EXPECT_THAT(Writes(chip, Command::kWritePmic, 0x26A), testing::Contains(0x49));  // 1.155 V
}

TEST(EfuseThreads, TakesNoCheckForPassedThatWasNotMade) {
  FusedChip chip(kQX2660);
  chip.target.Spoil(Command::kWritePower16, 3, {.instead = kNo});  // the second verify voltage
  EXPECT_EQ(chip.Blow(Ordinary()), 5);
  EXPECT_FALSE(chip.fuses().Blown().contains(0x380) || chip.fuses().Blown().contains(0x68));
  EXPECT_TRUE(chip.IsAtRest());
  EXPECT_EQ(chip.PmicAt(0x21E), Hex(Bytes("0050")));
}

TEST(EfuseThreads, SendsNothingAfterAWrongEcho) {
  FusedChip chip(kQX3240);
  // Watchdog, reload and unlock have six answers each; then comes the key's address.
  chip.target.Spoil(Command::kWrite32, 3 * 6 + 1, {.damaged = true});
  EXPECT_EQ(chip.Blow(Records().AcKey()), S_BK_PROTOCOL_EXCEPTION_WITHOUT_EFUSE_VERIFY);
  uint32_t word = 0;
  EXPECT_NE(chip.ft->m_brom->BRom_ReadCmd32(0x100, {&word, 1}), S_DONE);
  EXPECT_EQ(chip.target.Requests().back(),
            (simulator::chip::Request{Command::kWrite32, {0x10009070}}));
}

// An earlier blow broke off before the ECC was on.
TEST(EfuseThreads, LocksNothingThatWasNotReadWithTheEcc) {
  using simulator::chip::Request;
  Records flag, ids = Records().UsbId();
  flag.secure.sbc_en = flag.lock.sec_ctrl_lock = ids.lock.ctrl_lock = kSet;
  const struct {
    Model model;
    Records request;
    Words found;
    uint32_t data, lock;
  } kCases[] = {
      {kQX2660, flag, {{0x60, 2}, {0x384, 0x40}}, 0x10206060, 0x10206068},
      {{0x2820, 143},
       ids,
       {{0x20, 0x200}, {0x30, 0xABCD}, {0x38, 0x1234}, {0x6B4, 0x80000000}},
       0x10206038,
       0x10206028},
  };
  for (const auto& c : kCases) {
    SCOPED_TRACE(&c - kCases);
    FusedChip chip(c.model);
    chip.fuses().Preset(c.found);
    ASSERT_EQ(chip.Blow(c.request), S_DONE);
    const std::vector<Request> sent = chip.target.Requests();
    const auto ecc = std::ranges::find(sent, Request{Command::kWriteRegister32, {0x10206404, 4}});
    const auto lock = std::find(ecc, sent.end(), Request{Command::kWriteRegister32, {c.lock, 4}});
    ASSERT_NE(lock, sent.end());
    EXPECT_NE(std::find(ecc, lock, Request{Command::kReadRegister32, {c.data}}), lock);
  }
}

// An earlier blow broke off between a unit and its copy. Nobody else would ever finish it.
TEST(EfuseThreads, FinishesAUnitThatLacksItsCopy) {
  const struct {
    Model model;
    Records request;
    Words found, added;
  } kCases[] = {
      {kQX2660, Ordinary(), {{0x60, 2}}, {{0x384, 0x40}}},
      {kQX3230, Records().StbKey(0, "stb-key-sn", kStbKey24), WordsAt(0x1E0, kStbKey24),
       WordsAt(0x1F8, kStbKey24)},
  };
  for (const auto& c : kCases) {
    SCOPED_TRACE(&c - kCases);
    FusedChip chip(c.model);
    chip.fuses().Preset(c.found);
    ASSERT_EQ(chip.Blow(c.request), S_DONE);
    const Words blown = chip.fuses().Blown();
    EXPECT_EQ(blown + c.added, blown);
    for (const auto& burn : chip.fuses().Burns()) EXPECT_FALSE(c.found.contains(burn.offset));
  }
}

// Nothing in the protocol would tell. Polls of the controller are left out, for time's sake.
TEST(EfuseThreads, LetsNoSingleAnswerDecide) {
  const struct {
    Model model;
    Command command;
    int first, step;  // its answers that are values
  } kCases[] = {
      {kQX2660, Command::kReadRegister32, 0, 2}, {kQX2660, Command::kReadPower16, 0, 2},
      {kQX2610, Command::kRead16, 4, 6},         {kQX2670, Command::kRead32, 4, 6},
      {kQX2670, Command::kReadPmic, 4, 5},
  };
  const auto voltages = [](FusedChip& chip) {
    std::vector<simulator::chip::Request> found = chip.target.Requests();
    std::erase_if(found, [](const simulator::chip::Request& request) {
      return request.command != Command::kWritePower16 && request.command != Command::kWritePmic &&
             request.command != Command::kWrite16;
    });
    return found;
  };
  Records r;
  r.secure.sbc_en = r.lock.ctrl_lock = kSet;
  for (const auto& c : kCases) {
    FusedChip sound(c.model);
    const size_t before = sound.target.Requests(c.command).size();
    sound.Options("[V]\nvCore0=1100\n");
    ASSERT_EQ(sound.Blow(r), S_DONE);
    const Words whole = sound.fuses().Blown();
    const auto reads = sound.target.Requests(c.command);
    ASSERT_GT(reads.size(), before);
    for (size_t read = before; read < reads.size(); ++read) {
      if (reads[read][0] % 0x1000 < 0x20) continue;
      SCOPED_TRACE(sys::Format("%zu: %zu, [%08lx]", &c - kCases, read, reads[read][0]));
      FusedChip chip(c.model);
      chip.Options("[V]\nvCore0=1100\n");
      chip.target.Spoil(c.command, c.first + c.step * static_cast<int>(read - before),
                        {.flipped = 0x90000081});
      const STATUS_E result = chip.Blow(r);
      ASSERT_EQ(chip.fuses().Blown() + whole, whole);
      ASSERT_TRUE(chip.IsAtRest());
      ASSERT_EQ(chip.target.Pmic().Read(0, 0xB00), sound.target.Pmic().Read(0, 0xB00));
      if (result == S_DONE) {
        ASSERT_EQ(chip.fuses().Blown(), whole);
        ASSERT_EQ(voltages(chip), voltages(sound));
      } else {
        ASSERT_EQ(result, S_BROM_EFUSE_UNKNOW_EXCEPTION_WITHOUT_EFUSE_VERIFY);
        ASSERT_EQ(chip.Blow(r), S_DONE);
      }
    }
  }
}

struct Interruption {
  Model model;
  bool is_cut;           // otherwise the caller stops
  uint64_t first, step;  // the bytes at which
};

// Every byte of the agent's, in shares. The boot ROM's blow is many times as long.
std::vector<Interruption> Interruptions() {
  std::vector<Interruption> all;
  for (const bool is_cut : {true, false}) {
    for (uint64_t first = 0; first < 10; ++first) all.push_back({kQX2660, is_cut, first, 10});
    all.push_back({kQX2670, is_cut, 0, 37});
  }
  return all;
}

class EfuseInterruptionThreads : public testing::TestWithParam<Interruption> {};

TEST_P(EfuseInterruptionThreads, BlowsNothingElseAndIsFinishedLater) {
  const auto [model, is_cut, first, step] = GetParam();
  const bool is_older = model.type < 135;
  Records r;
  if (is_older) {
    r.AcKey();
  } else {
    r.secure.sbc_en = r.lock.ctrl_lock = kSet;
  }
  const auto prepare = [](FusedChip& chip) { chip.Options("[V]\nvCore0=1100\n"); };
  Words whole;
  uint64_t length = 0;
  {
    FusedChip chip(model);
    prepare(chip);
    const uint64_t before = chip.target.Traffic();
    ASSERT_EQ(chip.Blow(r), S_DONE);
    whole = chip.fuses().Blown();
    length = chip.target.Traffic() - before;
  }
  for (uint64_t byte = first; byte < length; byte += step) {
    SCOPED_TRACE(byte);
    FusedChip chip(model);
    prepare(chip);
    const auto stop = [&] { std::atomic_ref(chip.stop).store(BOOT_STOP); };
    is_cut ? chip.target.CutAfter(byte) : chip.target.CallAfter(byte, stop);
    const STATUS_E result = chip.Blow(r);
    Words blown = chip.fuses().Blown();
    ASSERT_EQ(blown + whole, whole);
    ASSERT_TRUE(result == S_DONE ? !is_cut && blown == whole : is_cut || result == S_STOP);
    ASSERT_TRUE(is_cut || (chip.IsAtRest() && chip.PmicAt(0x21E) == Hex(Bytes("0050"))));
    const bool has_its_copies = blown[0x384] == (blown[0x60] << 5 | blown[0x28] << 17);
    ASSERT_TRUE(is_cut || has_its_copies);
    if (blown + whole == blown) continue;
    chip.Reconnect();
    ASSERT_EQ(chip.Blow(r), S_DONE);
    blown = chip.fuses().Blown();
    ASSERT_EQ(blown + whole, is_older ? blown : whole);  // which may be marked as blown again
    ASSERT_EQ(blown + whole, blown);
  }
}

INSTANTIATE_TEST_SUITE_P(, EfuseInterruptionThreads, testing::ValuesIn(Interruptions()),
                         [](const auto& info) {
                           return sys::Format("%s%XFrom%d", info.param.is_cut ? "Cut" : "Stop",
                                              info.param.model.hw_code, int(info.param.first));
                         });

TEST(EfuseThreads, KeepsKeysOutOfBothLogs) {
  std::string logs;
  for (const Model& model : {kQX3230, kQX3240, kQX2670, kQX2590}) {
    FusedChip chip(model);
    chip.Options("[X]\n0x10206070=0x0\n");
    const RecordedLog log;
    Records r = Records().AcKey().StbKey(0, "stb-key-sn", kStbKey24);
    r.Spare(model.type == 134 ? "616263646566" : model.type == 139 ? "6162636465666768" : kHdmiKey);
    chip.fuses().Spoil({.stuck = {{0x7C, 0x01000000}, {0x34, 0x08000000}}, .weak = {{0x7C, 0x10}}});
    EXPECT_NE(chip.Blow(r), S_DONE);
    EXPECT_NE(chip.Blow(r.AcKey(kHdmiKey)), S_DONE);
    char buffer[32];
    r = {};
    r.common.spare.buffer = r.secure.ac_key.buffer = r.stb.keys[10].data.buffer = buffer;
    r.common.spare_len = r.secure.ac_key_len = r.stb.keys[10].length = sizeof(buffer);
    EXPECT_EQ(chip.Read(&r), S_DONE);
    EXPECT_EQ(log.text.find("An STB key is not blown") != std::string::npos, model.type != 141);
    logs += log.text;
  }
  {
    FusedChip chip(kQX3240);
    const RecordedLog log;
    chip.target.Spoil(Command::kWrite32, 3 * 6 + 4, {.damaged = true});  // the key's first word
    EXPECT_NE(chip.Blow(Records().AcKey()), S_DONE);
    logs += log.text;
  }
  FusedChip unlogged(kQX2840);
  unlogged.Options("[X]\n0x10206070=A4A3A2A1\n");
  EXPECT_EQ(unlogged.Blow(Records()), 1002);
  unlogged.Options("");
  Records r = Records().AcKey();
  const std::string item(kStbKey24, 16);
  r.extra.items[40].data.bytes = {kSet, 0, {item.c_str()}};
  EXPECT_EQ(unlogged.Blow(r), S_DONE);
  const std::string own = sys::ReadWholeFile(EfuseLogger::Path()).value();
  EXPECT_THAT(own, HasSubstr("Writing ECC trigger to [10206400] as 0x06810001"));
  EXPECT_THAT(own, HasSubstr("The options are those of " + unlogged.folder.path() + "brom.ini."));
  logs = sys::FoldCase(logs + own);
  for (const auto& [offset, word] : WordsAt(0, std::string(kAcKey) + kHdmiKey + kStbKey24)) {
    EXPECT_EQ(logs.find(sys::Format("%08x", word)), std::string::npos) << offset;
    EXPECT_EQ(logs.find(sys::Format("%08x", __builtin_bswap32(word))), std::string::npos) << offset;
  }
  EXPECT_EQ(logs.find("6b1f93d2"), std::string::npos);
}

TEST(EfuseLogTest, LiesBesideTheFolderAboveTheLibraryLog) {
  for (const auto& [log, folder] :
       std::map<std::string, std::string>{{"/opt/tool/log//x.log", "/opt/tool_EFUSE/"},
                                          {"C:\\Log\\x.log", "C:\\Log_EFUSE/"},
                                          {"/tmp/x.log", "/tmp/"},
                                          {"x.log", ""}}) {
    EXPECT_EQ(EfuseLogger::FolderFor(log), folder);
  }
}

}  // namespace
}  // namespace burnkit
