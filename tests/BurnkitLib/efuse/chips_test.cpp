// Where each chip has its fuses, and at which voltages they are blown. No number here is worked
// out by the library's tables.
#include "BurnkitLib/crypto/digital_signature_utility.h"
#include "BurnkitLib/efuse/efuse_legacy.h"
#include "BurnkitLib/efuse/fused_chip.h"

namespace burnkit {
namespace {

using Pmic = std::map<uint32_t, std::string>;  // hexadecimal bytes by their address

constexpr char kItem40[] = "1112131415161718", kItem41[] = "2122232425262728";

std::string PublicKeyHash() {
  std::vector<uint8_t> digest;
  const std::string modulus = Bytes(kModulus);
  GeneratePublicKeyHash({{1, 0, 1}, {modulus.begin(), modulus.end()}}, HashKind::HashSHA256,
                        &digest);
  return std::string(digest.begin(), digest.end());
}

Records Everything(const char* spare) {
  Records r;
  r.AcKey().PublicKey().UsbId();
  if (spare) r.Spare(spare);
  r.common.emmc_boot_dis = r.common.nand_boot_dis = r.common.nand_boot_speedup = kSet;
  r.common.usbdl_type_blow = kSet;
  r.secure.acc_en = r.secure.ack_en = r.secure.sbc_en = r.secure.daa_en = r.secure.sla_en = kSet;
  r.secure.root_cert_en = r.secure.jtag_dis = r.secure.sw_jtag_con_blow = kSet;
  r.lock = {kSet, kSet, kSet, kSet, kSet, kSet};
  r.stb.control[0] = r.stb.control[3] = r.stb.control[10] = kSet;
  r.stb.ids[0] = {kSet, 0x1357, 0};
  r.stb.ids[1] = {kSet, 0x2468, 0};
  r.StbKey(0, "stb-key-sn", kStbKey24).StbKey(5, "stb-key-g3", kStbKey32);
  r.StbKey(6, "stb-key-in0", kStbKey24).StbKey(15, "stb-key-in1", kStbKey32);
  for (const int item : {3, 4, 6, 7, 48, 49}) r.extra.items[item].data.flag = kSet;
  r.Number(34, 0x5A).Number(35, 0xC6).Number(36, 0xABC).Number(37, 0x2DEF);
  r.extra.items[40].data.bytes = {kSet, 0, {kItem40}};
  r.extra.items[41].data.bytes = {kSet, 0, {kItem41}};
  return r;
}

// Records with room for everything.
struct ReadBack : Records {
  ReadBack() {
    common.spare_len = secure.ac_key_len = 16;
    common.spare.buffer = spare;
    secure.ac_key.buffer = ac_key;
    secure.sbc_pubk_hash_len = 32;
    secure.sbc_pubk_hash = reinterpret_cast<uint8_t*>(hash);
    for (int i = 0; i < 16; ++i) stb.keys[i] = {0, {.buffer = names[i]}, 32, {.buffer = keys[i]}};
    for (int i = 0; i < 2; ++i) extra.items[40 + i].data.bytes = {0, 8, {.buffer = items[i]}};
  }

  char spare[16] = {}, ac_key[16] = {}, hash[32] = {};
  char names[16][12] = {}, keys[16][32] = {}, items[2][8] = {};
};

bool Holds(const char* buffer, const std::string& hex) {
  return std::string(buffer, hex.size() / 2) == Bytes(hex);
}

struct Case {
  const char* name;
  std::vector<Model> models;
  Words fuses;  // beside the USB ids and the hash
  std::vector<uint32_t> triggers;
  Pmic supply;  // at the first fuse
  Pmic afterwards;
  const char* spare = nullptr;
};

std::vector<uint32_t> Blocks(std::vector<uint32_t> triggers) {
  for (uint32_t& trigger : triggers) trigger |= 0x6810000;
  return triggers;
}

std::vector<Case> Cases() {
  const Words usual = WordsAt(0x70, kAcKey) + Words{{0x60, 0x7F}, {0x28, 6}, {0x68, 7}};
  const Words like2660 = usual + Words{{0x20, 0x217}, {0x384, 0x05CC0FE7}};
  const Words like3230 =
      like2660 + WordsAt(0x1B0, kHdmiKey) + WordsAt(0x1E0, kStbKey24) + WordsAt(0x1F8, kStbKey24) +
      WordsAt(0x500, kStbKey24) + WordsAt(0x518, kStbKey24) + WordsAt(0x280, kStbKey32) +
      WordsAt(0x530, kStbKey32) + Words{{0x138, 8},      {0x1D0, 0x1204}, {0x210, 0x1357},
                                        {0x214, 0x1357}, {0x218, 0x2468}, {0x21C, 0x2468}};
  const Words items36up = {{0x4C8, 0xABC}, {0x4C4, 0x2DEF}, {0x4CC, 0x33}};
  const Words items34up = items36up + Words{{0x4A0, 0x5A}, {0x4A8, 0xC6}};
  const Words items40up = WordsAt(0x518, kItem40) + WordsAt(0x520, kItem41);
  const Words like2820 = usual + items34up + items40up +
                         Words{{0x20, 0x205},
                               {0x6A8, 0x40000000},
                               {0x6B4, 0x814C0FE7},
                               {0x6B8, 0xC65A},
                               {0x6BC, 0xB7BEAF33}};
  const Words older =
      WordsAt(0x70, kAcKey) + Words{{0x20, 0x17},       {0x28, 7},    {0x60, 0xFF}, {0x68, 7},
                                    {0x40, 0x04030201}, {0x44, 0xF5}, {0x48, 0xF6}};
  const char* const spare = "01020304F5F6";
  const std::vector<uint32_t> small = {2, 1, 4}, stb = {2, 1, 4, 0x100, 0x4000};
  const auto of2770 = Blocks({0x10, 0x20, 1, 2, 4, 8, 0x40});
  const auto of2820 = Blocks({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 0x10, 0xC, 0x18, 0xE, 0x1C});
  const Pmic d1 = {{0x532, "0860"}, {0x50C, "8000"}, {0x21E, "0050"}}, as_found = {{0x21E, "0050"}};
  return {
      {"QX2610", {kQX2610}, older, {}, {}, {}, spare},
      {"QX2630",
       {kQX2630, {0x2640, 133, kBootRom}},
       older,
       {},
       {{0x57, "10"}},
       {{0x57, "10"}},
       spare},
      {"QX2670",
       {kQX2670},
       older,
       {},
       {{0x45A, "0860"}, {0x434, "8000"}, {0x26A, "0038"}},
       {{0x26A, "0038"}},
       spare},
      {"QX2660", {kQX2660}, like2660, small, {{0x532, "0860"}, {0x21E, "0048"}}, as_found},
      {"QX2680",
       {{0x2680, 138}},
       like2660,
       small,
       {{0x532, "0D60"}, {0x50C, "8000"}, {0x6B, "3030"}},
       {{0x6B, "5050"}, {0x50C, "0000"}}},
      {"QX2690",
       {kQX2690},
       like2660,
       small,
       {{0x56C, "0D30"},
        {0x556, "0400"},
        {0x36A, "00300030"},
        {0x24C, "00300030"},
        {0x284, "00300030"}},
       {{0x556, "0000"}, {0x36A, "00380038"}, {0x24C, "00300030"}}},
      {"QX2690BootRom",
       {{0x2690, 140, kBootRom}},
       like2660,
       small,
       {{0x36A, "0050"}},
       {{0x36A, "0050"}}},
      {"QX2990",
       {{0x2990, 154}},
       like2660,
       small,
       {{0x56C, "0D30"}, {0x24C, "00300030"}},
       {{0x556, "0000"}, {0x24C, "00300030"}}},
      {"QX3280",
       {kQX3280},
       like2660 + items34up + WordsAt(0x700, kHdmiKey) +
           Words{{0x138, 8}, {0x4B0, 6}, {0x504, 0x01680630}, {0x514, 0xB7BEAF33}},
       small,
       {{0x43E, "0060"}, {0x422, "8000"}, {0x278, "0038"}},
       {{0x278, "0038"}},
       kHdmiKey},
      {"QX3230", {kQX3230}, like3230, stb, d1, as_found, kHdmiKey},
      {"QX3390",
       {{0x3390, 145}},
       like3230,
       stb,
       {{0x542, "80000080"}, {0x21E, "0048"}},
       {{0x21E, "0048"}},
       kHdmiKey},
      {"QX3250",
       {{0x3250, 161}},
       like3230,
       stb,
       {{0x530, "0080"}, {0x50A, "8000"}},
       {{0x21E, "0048"}},
       kHdmiKey},
      {"QX3240",
       {kQX3240, {0x3240, 137}},
       usual + WordsAt(0x1C8, kHdmiKey) + Words{{0x20, 0x17}, {0x138, 8}},
       {},
       {{0x43E, "00E0"}, {0x422, "8000"}, {0x278, "0038"}},
       {{0x278, "0038"}},
       kHdmiKey},
      {"QX2600",
       {{0x2600, 136}, {0x2030, 144}},
       {{0x20, 0x17}, {0x28, 6}, {0x60, 0xEF}, {0x68, 5}, {0x380, 0x0EF30017}, {0x384, 0x1800005}},
       {1, 4},
       d1,
       as_found},
      {"QX2590",
       {kQX2590},
       {{0x20, 0x4013},
        {0x28, 6},
        {0x60, 0x6F},
        {0x68, 5},
        {0x380, 0x06F34013},
        {0x384, 0x1800005}},
       {1, 4},
       d1,
       as_found},
      {"QX2770",
       {{0x2770, 155}, {0x9310, 157}, {0x9310, 160}},
       usual + Words{{0x20, 0x217}, {0x6A8, 0x014C03FF}},
       of2770,
       {{0xA5E, "0B40"}, {0xA30, "0002"}, {0x616, "00580058"}},
       {{0x616, "00580058"}}},
      {"QX2650",
       {{0x2650, 156}},
       usual + Words{{0x20, 0x217}, {0x6A0, 0x1F0}, {0x6A8, 0x5C07F}},
       of2770,
       {{0x532, "0B60"}, {0x558, "8B00"}, {0x21E, "0048"}},
       {{0x21E, "0048"}}},
      {"QX2820",
       {{0x2820, 143}},
       like2820,
       of2820,
       {{0xA54, "0084"}, {0xA20, "0002"}, {0x662, "00400040"}},
       {{0x662, "00400040"}}},
      {"QX2820BootRom", {{0x2820, 143, kBootRom}}, like2820, of2820, {}, {{0x662, "0000"}}},
      {"QX2840",
       {kQX2840},
       usual + items36up + items40up +
           Words{{0x20, 0x17}, {0x6A8, 0x40000000}, {0x6B0, 0x017C03FF}, {0x6B4, 0xB7BEAF33}},
       Blocks({0, 1, 2, 3, 4, 5, 6, 7, 8}),
       {{0xAF6, "02084000"}, {0xA8C, "0002"}, {0x608, "0058"}},
       {{0x608, "0058"}}},
      {"QX3000",
       {{0x3000, 181}},
       usual + items34up + items40up +
           Words{{0x20, 0x17},
                 {0x6B8, 0x10000000},
                 {0x7A0, 0x017C03FF},
                 {0x7A4, 0xB7BEAF33},
                 {0x7BC, 0xC65A0000}},
       Blocks({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 0x10, 0xC, 0xD, 0xF, 0x10}),
       {{0xAF6, "020B4000"}, {0x608, "0040"}},
       {{0x608, "0040"}}},
  };
}

void ExpectPmic(const std::string& registers, const Pmic& expected) {
  for (const auto& [address, hex] : expected) {
    EXPECT_EQ(Hex(registers.substr(address, hex.size() / 2)), Hex(Bytes(hex)))
        << std::hex << address;
  }
}

void ExpectToReadItBack(FusedChip& chip, const Case& c) {
  const auto has = [&](uint32_t offset, uint32_t bits = UINT32_MAX) {
    return c.fuses.contains(offset) && c.fuses.at(offset) & bits;
  };
  ReadBack r;
  ASSERT_EQ(chip.Read(&r), S_DONE);
  EXPECT_EQ(r.common.usb_vid << 16 | r.common.usb_pid, 0x1234ABCD);
  EXPECT_EQ(r.common.nand_boot_dis == kSet, has(0x20, 2));
  EXPECT_EQ(r.common.usbdl_type, has(0x20, 4));
  EXPECT_EQ(r.secure.root_cert_en == kSet, has(0x60, 0x80));
  EXPECT_EQ(r.lock.spare_lock == kSet, has(0x28, 1) || has(0x138));
  EXPECT_EQ(r.lock.sbc_pubk_hash_lock, kSet);
  EXPECT_EQ(r.secure.ac_key_len, has(0x70) ? 16u : 0u);
  EXPECT_EQ(Holds(r.ac_key, kAcKey), has(0x70));
  EXPECT_EQ(std::string(r.hash, 32), PublicKeyHash());
  EXPECT_TRUE(c.spare ? Holds(r.spare, c.spare) : r.common.spare_len == 0);
  EXPECT_EQ(r.extra.items[34].data.number.value, has(0x4A0) ? 0x5Au : 0);
  EXPECT_EQ(r.extra.items[37].data.number.value, has(0x4C4) ? 0x2DEFu : 0);
  EXPECT_EQ(r.extra.items[49].item == 49 && r.extra.items[49].data.flag == kSet, has(0x4B0));
  EXPECT_EQ(Holds(r.items[1], kItem41), has(0x520) && !has(0x210));
  if (!has(0x210)) return;
  EXPECT_THAT(r.stb.control, testing::ElementsAre(kSet, 0, 0, kSet, 0, 0, 0, 0, 0, 0, kSet));
  EXPECT_EQ(r.stb.ids[1].id << 16 | r.stb.ids[0].copy, 0x24681357u);
  EXPECT_TRUE(Holds(r.keys[3], kStbKey32) && Holds(r.keys[12], kStbKey24));
  EXPECT_EQ(std::string(r.names[8]) + r.names[10] + r.names[11], "stb-key-in1stb-key-in0");
  EXPECT_EQ(r.stb.keys[9].length, 24u);
}

class EfuseChipThreads : public testing::TestWithParam<Case> {};

TEST_P(EfuseChipThreads, GetsExactlyWhatWasAsked) {
  const Case& c = GetParam();
  const Words expected =
      c.fuses + Words{{0x30, 0xABCD}, {0x38, 0x1234}} + WordsAt(0x90, Hex(PublicKeyHash()));
  for (const Model& model : c.models) {
    FusedChip chip(model);
    if (std::string_view(c.name).ends_with("BootRom")) chip.LeaveVoltagesToBootRom();
    ASSERT_EQ(chip.Blow(Everything(c.spare)), S_DONE);
    EXPECT_EQ(chip.fuses().Blown(), expected);
    EXPECT_EQ(chip.fuses().Triggers(), c.triggers);
    Words written;
    for (const auto& burn : chip.fuses().Burns()) {
      EXPECT_EQ(written[burn.offset] & burn.value, 0u) << "what was only read is written back";
      written[burn.offset] |= burn.value;
    }
    EXPECT_TRUE(chip.IsAtRest());
    ExpectPmic(chip.fuses().Burns().front().pmic, c.supply);
    ExpectPmic(chip.target.Pmic().Read(0, 0xB00), c.afterwards);
    ExpectToReadItBack(chip, c);

    chip.Reconnect();
    const size_t burns = chip.fuses().Burns().size();
    EXPECT_EQ(chip.Blow(Everything(c.spare)), S_DONE);
    if (model.type > 134) {
      EXPECT_EQ(chip.fuses().Burns().size(), burns);
    }
  }
}

INSTANTIATE_TEST_SUITE_P(, EfuseChipThreads, testing::ValuesIn(Cases()),
                         [](const auto& info) { return info.param.name; });

TEST(EfuseThreads, HasOneBitForEachFlag) {
  Records r;
  const std::tuple<EfuseFlag*, uint32_t, uint32_t> kFlags[] = {
      {&r.common.emmc_boot_dis, 0x20, 1},
      {&r.common.nand_boot_dis, 0x20, 2},
      {&r.common.nand_boot_speedup, 0x20, 0x10},
      {&r.secure.jtag_dis, 0x60, 1},
      {&r.secure.sbc_en, 0x60, 2},
      {&r.secure.daa_en, 0x60, 4},
      {&r.secure.sla_en, 0x60, 8},
      {&r.secure.ack_en, 0x60, 0x10},
      {&r.secure.acc_en, 0x60, 0x20},
      {&r.secure.root_cert_en, 0x60, 0x80},
      {&r.lock.spare_lock, 0x28, 1},
      {&r.lock.usbid_lock, 0x28, 2},
      {&r.lock.ctrl_lock, 0x28, 4},
      {&r.lock.sbc_pubk_hash_lock, 0x68, 1},
      {&r.lock.ackey_lock, 0x68, 2},
      {&r.lock.sec_ctrl_lock, 0x68, 4},
  };
  FusedChip chip(kQX2670);
  BRom_Base* const brom = chip.ft->m_brom.get();
  Words expected;
  for (const auto& [flag, offset, bit] : kFlags) {
    ASSERT_EQ(Brom_ReadEfuseAll(brom, chip.ft, &r.common, &r.secure, &r.lock, 0), S_DONE);
    EXPECT_NE(*flag, kSet);
    r = {};
    r.common.usbdl_type_blow = 1;  // which isn't "set"
    *flag = kSet;
    ASSERT_EQ(Brom_WriteEfuseCommon(brom, chip.ft, &r.common, 0), S_DONE);
    ASSERT_EQ(Brom_WriteEfuseSecure(brom, chip.ft, &r.secure, 0), S_DONE);
    ASSERT_EQ(Brom_WriteEfuseLock(brom, chip.ft, &r.lock, 0), S_DONE);
    expected[offset] |= bit;
    EXPECT_EQ(chip.fuses().Blown(), expected);
  }
}

TEST(EfuseThreads, KnowsTheFlagsOfSingleChips) {
  Records r;
  const struct {
    Model model;
    EfuseFlag& flag;
    Words fuses;
  } kCases[] = {
      {{0x2600, 136},
       r.secure.root_cert_en,
       {{0x60, 0x40}, {0x380, 0x4000000}, {0x384, 0x1800000}}},
      {{0x2990, 154}, r.secure.sec_ctrl_bit9, {{0x60, 0x200}, {0x384, 0x4000}, {0x20, 0x200}}},
      {kQX3280, r.extra.items[3].data.flag, {{0x4CC, 0x20}, {0x514, 0x20}, {0x20, 0x200}}},
      {kQX3280, r.extra.items[6].data.flag, {{0x4CC, 1}, {0x514, 1}, {0x20, 0x200}}},
      {kQX3280, r.extra.items[48].data.flag, {{0x4B0, 2}, {0x20, 0x200}}},
      {{0x2820, 143}, r.common.nand_boot_dis, {}},
  };
  for (const auto& [model, flag, fuses] : kCases) {
    FusedChip chip(model);
    r = {};
    flag = kSet;
    EXPECT_EQ(chip.Blow(r), S_DONE);
    EXPECT_EQ(chip.fuses().Blown(), fuses);
    r.extra.items[7].data.flag = r.common.usb_id_blow = r.extra.items[36].data.number.blow = kSet;
    EXPECT_EQ(chip.Read(&r), S_DONE);
    EXPECT_EQ(flag == kSet, !fuses.empty());
    // What a record asked for doesn't read as blown.
    EXPECT_EQ(r.common.usb_id_blow, EFUSE_FLAG_CLEAR);
    if (model.type != 142) continue;
    EXPECT_EQ(r.extra.items[7].data.flag | r.extra.items[36].data.number.blow, EFUSE_FLAG_CLEAR);
  }
}

TEST(EfuseThreads, KeepsSpareBytesInPlaceOfUsbIds) {
  FusedChip chip(kQX2590);
  ASSERT_EQ(chip.Blow(Records().Spare(kItem40)), S_DONE);
  EXPECT_EQ(chip.fuses().Blown(), WordsAt(0x30, kItem40) + (Words{{0x384, 0x1800000}}));
  ReadBack r;
  ASSERT_EQ(chip.Read(&r), S_DONE);
  EXPECT_TRUE(Holds(r.spare, kItem40) && r.common.spare_len == 8 && r.common.spare_blow == kSet);
  EXPECT_EQ(r.common.usb_id_blow, EFUSE_FLAG_CLEAR);
}

TEST(EfuseThreads, DrivesTheControllersOfOlderChips) {
  const Records r = Records().UsbId();
  const auto word = [](FusedChip& chip, uint32_t address) {
    return Hex(chip.target.Memory().Read(address, 2));
  };
  FusedChip first(kQX2610);
  first.target.Memory().Write(0x7002610C, "\x03");  // 30,720 kHz
  first.target.Memory().Write(0x7002F900, "\xFF\xFF");
  ASSERT_EQ(first.Blow(r), S_DONE);
  EXPECT_EQ(word(first, 0x70024004), Hex(Bytes("C300")));
  EXPECT_EQ(first.fuses().Burns().front().builtin_vcore, 0xFE4Fu);
  EXPECT_EQ(word(first, 0x7002F900), Hex(Bytes("0FFE")));
  EXPECT_EQ(Test_WriteEfuse(first.ft->m_brom.get(), first.ft), S_DONE);
  EXPECT_EQ(first.fuses().Blown().at(0x40), UINT32_MAX);

  FusedChip second(kQX2630);
  second.target.Memory().Write(0xC0001000, "\x32");  // 197,000 kHz
  ASSERT_EQ(second.Blow(r), S_DONE);
  for (const auto& [address, hex] : Pmic{{0xC1019004, "8601"},
                                         {0xC0001000, "0200"},
                                         {0xC0007048, "4001"},
                                         {0xC0007180, "0100"},
                                         {0xC0007200, "0100"}}) {
    EXPECT_EQ(word(second, address), Hex(Bytes(hex)));
  }

  FusedChip plain(kQX2670);
  EfuseCommonArg common = r.common;
  EXPECT_EQ(EfuseLegacy({134, plain.ft->m_brom.get(), plain.ft->m_com, nullptr}, *PlainFuses(134))
                .WriteAll({&common}),
            S_DONE);
  EXPECT_EQ(word(plain, 0x10009004), Hex(Bytes("C500")));
  EXPECT_EQ(Test_WriteEfuse(plain.ft->m_brom.get(), plain.ft), S_DONE);
  EXPECT_EQ(plain.fuses().Blown(), second.fuses().Blown());
}

}  // namespace
}  // namespace burnkit
