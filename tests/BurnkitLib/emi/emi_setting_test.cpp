// From a preloader's records and what the agent has found to the bytes on the wire.
#include <gmock/gmock.h>

#include <cstring>

#include "BurnkitLib/agent/enable_dram.h"
#include "BurnkitLib/emi/dump_emi_setting.h"
#include "BurnkitLib/emi/records.h"
#include "BurnkitLib/session.h"
#include "simulator/chip/file_fields.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::Command;
using chip::Dram;
using chip::Number;
using testing::ElementsAre;
using testing::HasSubstr;

const std::string kCid = "an eMMC of 8 GiB";
const std::string kNandId = "\xEC\xD3\x51\x95\x58";
const std::string kDummyCid("\x15\x01\0KJS00M and on", 16);

// A record whose bytes are its own, with some of them set.
struct Record : std::string {
  Record(size_t size, uint32_t seed) : std::string(chip::Image(size, seed)) {}
  Record With(size_t offset, const std::string& bytes) const {
    Record changed = *this;
    changed.replace(offset, bytes.size(), bytes);
    return changed;
  }
  Record With(size_t offset, uint32_t word) const { return With(offset, Number(word, 4)); }
  Record Swapped(size_t a, size_t b) const { return With(a, substr(b, 4)).With(b, substr(a, 4)); }
};

// Versions 10 to 13, and version 11.
Record Later(size_t size, uint32_t seed, uint32_t type, const std::string& id = "?",
             uint32_t sub_version = 0) {
  return Record(size, seed).With(0, sub_version).With(4, type).With(8, id.size()).With(16, id);
}
Record V11(uint32_t seed, uint32_t type, const std::string& id, uint32_t maker = 0) {
  return Record(168, seed)
      .With(0, type)
      .With(4, id)
      .With(20, id.size())
      .With(144, 7)
      .With(148, 8)
      .With(160, maker);
}

struct Case {
  const char* what;
  uint32_t chip_type, storage;
  int version;
  std::vector<std::string> records;
  Dram dram;
  uint32_t announced;
  std::string sent;
  STATUS_E result = S_DONE;
  std::string cid = kCid;
};

class EMISettingTest : public testing::Test {
 protected:
  std::unique_ptr<Session> Start(const Case& row) {
    auto session =
        std::make_unique<Session>(chip::Options{.stage = chip::Stage::kAgent, .dram = row.dram});
    session->Attach();
    preloader = chip::Preloader{.emi_version = row.version, .emi_records = row.records}.Bytes();
    session->layout.m_rom_list[0].m_flu.LoadBuf(
        {reinterpret_cast<const uint8_t*>(preloader.data()), preloader.size()});
    session->layout.m_preloader_index = 0;
    DA_REPORT& report = session->ft->m_da_report;
    report.m_bbchip_type = session->layout.m_bbchip_type = row.chip_type;
    report.m_nand_ret = row.storage != HW_STORAGE_NAND;
    report.m_emmc_ret = row.storage != HW_STORAGE_EMMC;
    report.m_nor_ret = report.m_sdmmc_ret = report.m_ext_ram_ret = S_DA_DEVICE_NOT_FOUND;
    std::memcpy(report.m_emmc_cid, row.cid.data(), 16);
    for (int i = 0; i < 5; ++i) report.m_nand_flash_dev_code[i] = static_cast<uint8_t>(kNandId[i]);
    return session;
  }
  static STATUS_E Enable(Session& session) {
    EMISetting emi = CreateEMISetting(session.layout, session.ft->m_da_report).value();
    return DoEnableDramCmd(session.ft->m_da_cmd, emi, &session.ft->m_da_report);
  }

  std::string preloader;
};

TEST_F(EMISettingTest, SendsWhatEachFamilyNeedsForTheTargetsMemory) {
  constexpr uint32_t kNand = HW_STORAGE_NAND, kEmmc = HW_STORAGE_EMMC, kOwn = kAgentsOwnSetting;
  constexpr STATUS_E kNoRecord = S_DA_DRAM_NOT_SUPPORT,
                     kWrongLoader = S_UNSUPPORTED_VER_OF_BOOTLOADER;
  const auto one = [](uint32_t size) { return Dram{true, Dram::kOneRecord, size}; };
  const auto two = [](uint32_t size, uint32_t maker) {
    return Dram{true, Dram::kSecondRecordByMaker, size, maker};
  };
  const auto list = [](uint32_t size) { return Dram{true, Dram::kWholeList, size}; };
  const Dram told{true, Dram::kRecordByIdentity, 168, 0, {2, 6, 7, 8}};
  const auto text = [](const EMI_SETTINGS& record, size_t size) {
    return std::string(reinterpret_cast<const char*>(&record), size);
  };

  const Record v6 = Record(60, 1).With(0, 0xECD3);
  const Record v9 = Record(100, 2).With(4, kNandId.substr(0, 3)).With(16, 3);
  const Record v8 = Record(136, 3).With(0, 0x202).With(4, kCid.substr(0, 9)).With(112, 0);
  const Record v801 = v8.With(100, kCid.substr(9, 3)).With(108, 12).With(112, 1);
  const Record v8_nand = v8.With(4, kNandId), v8_discrete = Record(136, 4).With(0, 2);
  const Record v10 = Later(184, 5, 0x202, kCid.substr(0, 9), 2),
               v10_discrete = Later(184, 6, 2, "?", 2);
  const Record v10_first = v10_discrete.With(0, 1), v10_maker = v10_discrete.With(180, 6);
  const Record v12 = Later(188, 7, 0x202, kCid),
               v12_nand = Later(188, 8, 0x102, kNandId.substr(0, 2));
  const Record other = Later(188, 9, 0x202, "another"), first = Later(188, 10, 2),
               maker = Later(188, 11, 3).With(176, 6);
  const Record good = V11(12, 2, "another"), best = V11(13, 2, "an", 6),
               perfect = V11(14, 0x202, "an eMMC");
  const Record v20(188, 15), v23(156, 16);

  const Case kCases[] = {
      {"6", 131, kNand, 6, {Record(60, 2), v6}, one(64), 6, v6 + Number(0, 4)},
      {"9 becomes 7",
       131,
       kNand,
       9,
       {v9.With(16, 0), v9},
       one(64),
       7,
       v9.substr(0, 4) + v9.substr(24, 60)},
      {"7, another NAND", 131, kNand, 7, {Record(64, 1)}, one(64), 0, "", kNoRecord},
      {"7 without NAND", 131, kEmmc, 7, {Record(64, 1)}, one(64), 0, "", kWrongLoader},
      {"8", 132, kEmmc, 8, {v8_nand, v8, v8_discrete}, one(136), 8, v8},
      {"8, NAND", 133, kNand, 8, {v8, v8_nand}, one(136), 8, v8_nand},
      {"8.1", 132, kEmmc, 8, {v801.With(102, "x"), v801.With(108, 17), v801}, one(136), 8, v801},
      {"8, discrete last", 132, kEmmc, 8, {v8_nand, v8_discrete}, one(136), 8, v8_discrete},
      {"8, package last", 132, kEmmc, 8, {v8_nand}, one(136), 0, "", kNoRecord},
      {"10 becomes 10.1",
       134,
       kEmmc,
       10,
       {v10_discrete, v10},
       one(184),
       10,
       v10.With(124, 1).With(160, v10.substr(164, 20)).Swapped(96, 100)},
      {"10.1", 137, kEmmc, 10, {v10.With(0, 1)}, one(184), 10, v10.With(0, 0)},
      {"10, discrete",
       134,
       kEmmc,
       10,
       {v10_discrete},
       one(184),
       10,
       v10_discrete.With(0, 0).Swapped(92, 100)},
      {"10.1 by maker",
       134,
       kEmmc,
       10,
       {v10_first, v10_maker},
       two(184, 6),
       10,
       v10_first + v10_maker.Swapped(96, 100)},
      {"10 by maker", 134, kEmmc, 10, {v10_discrete, v10_maker}, two(184, 6), 0, "", kWrongLoader},
      {"8 of no use", 134, kEmmc, 8, {v10.With(112, 0), v10}, one(184), 0, "", kNoRecord},
      {"12",
       135,
       kEmmc,
       12,
       {other, v12.With(8, 0), v12.With(8, 17), v12},
       one(188),
       12,
       v12.With(0, 0x10000)},
      {"12, NAND", 135, kNand, 12, {v12_nand}, one(188), 12, v12_nand.With(0, 0x10000)},
      {"13, NAND", 138, kNand, 13, {v12_nand}, one(188), 13, v12_nand},
      {"built in",
       135,
       kEmmc,
       0,
       {},
       one(188),
       12,
       Number(0x10000, 4) + text(ApplyDefaultEMISetting(), 188).substr(4)},
      {"16, discrete", 141, kEmmc, 16, {first}, one(188), 16, first.With(0, 0x10000)},
      {"16 falls back", 141, kEmmc, 16, {other, first}, one(188), 13, first.With(0, 0x10000)},
      {"12 falls back to two",
       135,
       kEmmc,
       12,
       {first, other, maker},
       two(188, 6),
       12,
       first.With(0, 0x20000) + maker},
      {"unknown maker",
       138,
       kEmmc,
       13,
       {first, maker},
       two(188, 5),
       13,
       first.With(0, 0x20000),
       kNoRecord},
      {"maker twice",
       138,
       kEmmc,
       13,
       {first, maker, maker},
       two(188, 6),
       13,
       first.With(0, 0x20000),
       kNoRecord},
      {"no fallback",
       135,
       kEmmc,
       12,
       {other, first, maker},
       one(188),
       0,
       "",
       S_DL_GET_DRAM_SETTING_FAIL},
      {"perfect", 139, kEmmc, 11, {good, best, perfect.With(0, 0x203), perfect}, told, 11, perfect},
      {"best", 136, kEmmc, 14, {good, best.With(160, 5), best}, told, 14, best},
      {"good", 144, kNand, 11, {perfect, good, best}, told, 11, good},
      {"none ranked", 139, kEmmc, 11, {perfect.With(4, "x")}, told, 11, "", kNoRecord},
      {"agent's own", 139, kEmmc, 0, {}, told, kOwn, ""},
      {"20", 157, kEmmc, 20, {v20, other}, list(188), 20, v20 + other},
      {"23", 181, kNand, 23, {v23}, list(156), 23, v23},
      {"0, zero record", 140, kEmmc, 0, {}, list(176), kOwn, std::string(176, '\0')},
      {"0, no record", 156, kEmmc, 0, {}, list(188), kOwn, ""},
      {"0, records missing", 155, kEmmc, 0, {}, list(188), 0, "", kWrongLoader},
      {"records too short", 155, kEmmc, 20, {v23}, list(188), 0, "", kWrongLoader},
      {"another version", 140, kEmmc, 20, {v20}, list(176), 0, "", kWrongLoader},
      {"another chip", 148, kEmmc, 18, {v20}, list(188), 0, "", kWrongLoader},
      {"agent's length 0", 155, kEmmc, 20, {v20}, list(0), 20, "", 13},
      {"agent's length differs", 132, kEmmc, 8, {v8}, one(152), 8, "", 13},
  };
  for (const Case& row : kCases) {
    const auto session = Start(row);
    EXPECT_EQ(Enable(*session), row.result) << row.what;
    EXPECT_EQ(session->target.DramSettings(), row.sent) << row.what;
    const auto requests = session->target.Requests(Command::kEnableDram);
    EXPECT_EQ(requests.empty() ? 0 : requests[0].at(0), row.announced) << row.what;
    if (row.result == S_DONE) {
      EXPECT_EQ(session->ft->m_da_report.m_ext_ram_size, 512u << 20) << row.what;
    }
  }

  const auto session =
      Start({"", 134, kEmmc, 8, {v10.With(112, 0), v10}, one(184), 0, "", S_DONE, kDummyCid});
  ASSERT_EQ(Enable(*session), S_DONE);
  EXPECT_EQ(session->target.DramSettings().substr(156, 12),
            Number(0, 4) + Number(0x330001, 4) + Number(0x60002, 4));
}

TEST_F(EMISettingTest, ADownloadOrItsCallerBringsTheDramUpLater) {
  const Record record = Record(136, 3)
                            .With(4, kCid.substr(0, 9))
                            .With(100, kCid.substr(9, 3))
                            .With(108, 12)
                            .With(112, 1);
  const auto session =
      Start({"", 132, HW_STORAGE_EMMC, 8, {record}, {true, Dram::kOneRecord, 136}, 0, ""});
  const std::string image = chip::Image(100);
  session->AddImage("boot", 0x100000, image);
  DA_REPORT& report = session->ft->m_da_report;
  EXPECT_EQ(session->Download(), S_DA_EMMC_FW_VER_CHECK_FAIL);
  std::memcpy(report.m_emmc_fwver, &kCid[9], 4);
  session->target.Spoil(Command::kEnableDram, 2, {.damaged = true});  // the sum
  EXPECT_EQ(session->Download(), S_BK_ENABLE_DRAM_FAIL);
  session->target.Spoil(Command::kEnableDram, 3,
                        {.instead = chip::Join({{S_DA_EXT_RAM_ERROR, 4}})});
  EXPECT_EQ(session->Download(), S_DA_EXT_RAM_ERROR);
  EXPECT_EQ(session->Download(), S_DONE);
  EXPECT_EQ(report.m_ext_ram_ret, S_DONE);

  EXT_RAM_RESULT found{};
  DRAMSettingRecord setting{{}, &found};
  ASSERT_EQ(DL_GetDRAMSetting(&session->layout, &setting.m_dram_setting, &report), S_DONE);
  EXPECT_EQ(setting.m_dram_setting.emi_setting.m_v0801.m_id_length, 12);
  setting.m_dram_setting.m_version = 9;
  ASSERT_EQ(Burnkit_EnableDRAM(session->ft, setting), S_DONE);
  EXPECT_THAT(session->target.Requests(Command::kEnableDram).back(),
              ElementsAre(0xFFFFFFFF, 0x80000001));
  EXPECT_EQ(found.m_ext_ram_size, 512u << 20);
}

TEST(EMIBloaderInfoTest, IsNeverLookedForOutsideThePreloader) {
  const std::string whole = chip::Preloader{.content = ""}.Bytes();
  for (size_t size = 0; size <= whole.size(); ++size) {
    const std::vector<uint8_t> cut(whole.begin(), whole.begin() + size);
    EXPECT_EQ(ParseEMIInforFromBloaderBuff("", cut).m_bloader_ver, size == whole.size() ? 15 : 24)
        << size;
  }
}

// Each byte of the record is its own offset.
TEST(DumpEMISettingTest, HasALineForEachField) {
  EMI_SETTINGS record;
  for (size_t i = 0; i < sizeof(record); ++i)
    reinterpret_cast<uint8_t*>(&record)[i] = static_cast<uint8_t>(i);
  const std::tuple<int, int, int, const char*> kCases[] = {
      {6, 0, 14, "\t\t\tm_nand_id: 0x3020100\n"},
      {7, 0, 15, "m_emi_gena : 0x23222120\n\t\t\tm_emi_drct : 0x2B2A2928\n"},
      {8, 0, 28, "m_dramc_clk_output_dly : 0x4B4A4948\n\t\t\tddr1.m_mode : 0x77767574\n"},
      {8, 1, 42, "m_emmc_fw_version[7] : 0x0000006B\n"},
      {9, 0, 18, "m_id : 0x0405060708090A0B0C0D0E0F\n"},
      {10, 0, 35, "ddr2.m_vender_id : 0xB7B6B5B4\n"},
      {11, 0, 37, "m_emi_gend_value : 0x8F8E8D8C\n"},
      {12, 0, 44, "\t\t\t m_dramc_actim05t_val : 0x6B6A6968\n"},
      {18, 0, 46, "pc_ddr3.m_mode_reg_63 : 0xBBBAB9B8\n"},
      {15, 0, 35, "m_dramc_actim05t_val : 0x57565554\n"},
      {19, 0, 39, "lp_ddr1.m_mode_reg : 0x9B9A9998\n\t\t\t pc_ddr3.m_mode_reg_0 :"},
      {21, 0, 46, "DRAMC_ACTIM05T_VAL : 0x6B6A6968\n"},
      {22, 0, 41, "DRAMC_TEST2_4_VAL : 0x5F5E5D5C\n"},
      {23, 0, 24, "DRAM_RANK_SIZE[3] : 0x73727170\n"},
      {14, 0, 0, ""},
  };
  for (const auto& [version, sub_version, lines, part] : kCases) {
    const std::string text = EMISettingText(record, version, sub_version);
    EXPECT_EQ(std::ranges::count(text, '\n'), lines) << version;
    EXPECT_THAT(text, HasSubstr(part));
  }
}

TEST(DramConfigFileTest, IsTakenWholeOrNotAtAll) {
  const ScratchFolder folder;
  ExternalMemorySetting setting{};
  const auto load = [&](const std::string& type, const std::string& version,
                        const std::string& config) {
    const std::string text = "external_memory: {type: " + type + ", init_flow_version: " + version +
                             ", config: " + config + "}";
    return Burnkit_LoadConfigFile(&setting, folder.Write("dram.yaml", text).c_str());
  };
  ASSERT_EQ(load("DDR", "01", "{EMI_DUTB: 0x12UL, EMI_CONI: 12abc, EMI_DUTB: 7}"), S_DONE);
  EXPECT_EQ(load("ddr", "1", "{}"), S_DL_GET_DRAM_SETTING_FAIL);
  EXPECT_EQ(load("DDR", "2", "{}"), S_DL_GET_DRAM_SETTING_FAIL);
  for (const char* config : {"{EMI_CONI: 1, EMI_CONN: 1}", "{EMI_CONI: abc}", "[1]", "{"}) {
    EXPECT_EQ(load("DDR", "1", config), S_DL_GET_DRAM_SETTING_FAIL) << config;
  }
  EXPECT_EQ(Burnkit_LoadConfigFile(&setting, (folder / "missing").c_str()), S_BKHND_FILE_LOAD_FAIL);
  EXPECT_THAT((std::bit_cast<std::array<uint32_t, 16>>(setting)),
              ElementsAre(2, 1, 12, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x12));
}

}  // namespace
}  // namespace burnkit
