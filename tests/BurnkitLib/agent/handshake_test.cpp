// What host and agent tell each other before the agent takes commands.
#include <gmock/gmock.h>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/da_sync.h"
#include "BurnkitLib/agent/readback.h"
#include "BurnkitLib/script.h"
#include "BurnkitLib/session.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::Join;
using testing::ElementsAre;

// The agent goes on to tell of its storage: an eMMC, and no NAND.
const std::string kDramNotReady =
    Join({{1, 4}, {S_DONE, 4}, {1, 8}, {2, 8}, {S_DA_NAND_FLASH_NOT_FOUND, 4}, {0, 2}});

TEST(HandshakeTest, SaysWhyAnAgentIsOfNoUse) {
  const struct {
    const char* what;
    Command command;
    int answer;
    std::string instead;
    STATUS_E expected;
  } kCases[] = {
      {"silence", Command::kAgentStart, 0, "", S_BK_DA_NO_RESPONSE},
      {"half a report", Command::kAgentStart, 1, "?", S_BK_DA_NO_RESPONSE},
      {"doesn't know its chip", Command::kAgentStart, 2, "\x03\x02\xFF", S_DA_UNSUPPORTED_BBCHIP},
      {"has no memory yet", Command::kSecondStage, 0, kDramNotReady, S_DL_GET_DRAM_SETTING_FAIL},
      {"refuses the second stage", Command::kSecondStage, 1, "\xA5", S_TIMEOUT},
      {"loses a packet", Command::kSecondStage, 3, "", S_TIMEOUT},
      {"ends its report", Command::kReport, 0, std::string(211, '\0'), S_BK_DA_NO_RESPONSE},
      {"isn't genuine", Command::kReport, 2, "\xCF", S_DA_SOC_CHECK_FAIL},
      {"has an unknown DSP", Command::kGetDspVersion, 0, "\x5A\x12\x34", S_UNKNOWN_TARGET_BBCHIP},
      {"knows no DSP", Command::kGetDspVersion, 0, "\xA5\x12\x34",
       S_BROM_FAIL_TO_GET_BBCHIP_HW_VER},
  };
  for (const auto& [what, command, answer, instead, expected] : kCases) {
    Session session;
    session.target.Spoil(command, answer, {.instead = instead});
    session.ExpectSilence();
    EXPECT_EQ(session.Connect(), expected) << what;
  }
  Session session({.emmc_status = S_DA_EMMC_FLASH_NOT_FOUND});
  EXPECT_EQ(session.Connect(), S_BK_GET_MEMORY_FAIL);
}

TEST(HandshakeTest, FindsTheAgentBehindOtherBytes) {
  Session session;
  session.target.Spoil(Command::kAgentStart, 0, {.instead = "boot...\xC0"});
  EXPECT_EQ(session.Connect(), S_DONE);
}

TEST(HandshakeTest, KeepsAsManyNandIdsAsThereIsRoomFor) {
  std::vector<uint16_t> ids(300);
  for (size_t i = 0; i < ids.size(); ++i) ids[i] = static_cast<uint16_t>(i + 1);
  Session session({.nand_ids = ids});
  ASSERT_EQ(session.Connect(), S_DONE);
  EXPECT_EQ(session.report.m_nand_flash_id_count, 16);
  EXPECT_EQ(session.report.m_nand_flash_dev_code[15], 16);
  EXPECT_EQ(session.report.m_emmc_ua_size, uint64_t{8} << 30);
}

TEST(HandshakeTest, SendsTheSecondStageInPackets) {
  for (const size_t size : {1u, 4095u, 4096u, 8192u, 8193u}) {
    Session session;
    session.LoadAgents({.second_stage = size});
    EXPECT_EQ(session.Connect(), S_DONE) << size;
    EXPECT_EQ(session.target.Memory().Read(0x40000000, size), simulator::chip::Image(size, 4));
  }
}

TEST(HandshakeTest, TellsTheCallerThatTheFirstTimeTakesLonger) {
  Session session;
  session.target.Spoil(Command::kReport, 1, {.instead = "\xA5\x5A" + std::string(8, '\0')});
  int notified = 0;
  session.arg.m_cb_security_pre_process_notify = [](void* arg) { ++*static_cast<int*>(arg); };
  session.arg.m_cb_security_pre_process_notify_arg = &notified;
  EXPECT_EQ(session.Connect(), S_DONE);
  EXPECT_EQ(notified, 1);
}

TEST(HandshakeTest, PassesOnWhatTheLayoutSaysOfTheStorage) {
  Session session;
  session.layout.m_bmt_size_info.block_count = 4;
  session.layout.m_bmt_size_info.block_size = 0x20000;
  session.layout.m_boot_channel = 1;
  session.arg.force_charge = 5;
  session.arg.reset_key = 0x50;
  ASSERT_EQ(session.Connect(), S_DONE);
  EXPECT_THAT(session.target.Requests(Command::kAgentStart),
              ElementsAre(ElementsAre(5, 0xFE, 0, 0, 0, 0x7007FFFF, 1, 0x80000, 2, 0, 2, 1)));
}

TEST(HandshakeTest, GivesUpOnATargetThatNeverStopsTalking) {
  const auto com = std::make_shared<com_sentry>(100, 100);
  const Session session;
  session.ExpectSilence();
  Burnkit_RegComFunctions([](const char*, const char*, uint32_t) -> BURNKIT_HCOM { return 1; },
                          nullptr, nullptr, nullptr,
                          [](BURNKIT_HCOM, void* buffer, uint32_t, uint32_t* read, const char*,
                             uint32_t) { return *static_cast<char*>(buffer) = '?', *read = 1, 1; },
                          nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                          nullptr, nullptr, nullptr, nullptr);
  EXPECT_EQ(com->Open(1, 115200), 0);
  DA_cmd da(com, nullptr);
  DA_REPORT report{};
  EXPECT_EQ(DADownloadBase().DA_Download_Init(da, &report), S_BK_DA_SYNC_INCORRECT);
  com->Close();
  Burnkit_UnRegComFunctions();
}

TEST(HandshakeTest, TellsTheLayoutOfTheSpareBlocks) {
  Session session({.hw_code = 0x3390, .hw_ver = 0xCA04});
  session.LoadAgents({.hw_code = 0x3390});
  session.target.Spoil(Command::kReport, 1, {.instead = Join({{32, 4}, {0x5A, 1}, {0, 8}})});
  ASSERT_EQ(session.Connect(), S_DONE);
  uint32_t count = 0;
  EXPECT_EQ(DL_GetBMTBlockCount(&session.layout, &count), S_DONE);
  EXPECT_EQ(count, 32u);

  DA_REPORT nand{};
  nand.m_nand_pagesize = 4096;
  nand.m_nand_pages_per_block = 64;
  session.layout.m_bmt_size_info = {32, 0x20000, 0};
  DADownloadBase().UpdateBmtInfo(nand, &session.layout);
  EXPECT_EQ(session.layout.m_connected_bmt, (Layout::BmtSizeInfo{16, 0x40000, 0}));
  session.layout.m_is_combo_nand = true;
  DADownloadBase().UpdateBmtInfo(nand, &session.layout);
  EXPECT_EQ(session.layout.m_connected_bmt, (Layout::BmtSizeInfo{32, 0x40000, 0x800000}));
}

// It counts them in its own blocks. Each target of the layout is told what that says itself.
TEST(HandshakeTest, BelievesTheAgentsCountOfSpareBlocks) {
  DL_HANDLE shared;
  shared.m_bmt_size_info = {.block_count = 16, .block_size = 0x40000, .size = 0x400000};
  for (int target = 0; target < 2; ++target) {
    Session session({.hw_code = 0x3390, .hw_ver = 0xCA04, .nand_ids = {0xEC, 0xA1}});
    session.LoadAgents({.hw_code = 0x3390});
    session.target.Spoil(Command::kReport, 1, {.instead = Join({{24, 4}, {0x5A, 1}, {0, 8}})});
    session.arg.m_dl_handle = &shared;
    ASSERT_EQ(session.Connect(), S_DONE);
    EXPECT_EQ(shared.m_connected_bmt, (Layout::BmtSizeInfo{24, 0x20000, 0x400000}));
    EXPECT_EQ(session.target.Requests(Command::kAgentStart).at(0).at(7), 0x400000u) << target;
  }
}

// This code has a row in the table of chips and none anywhere else.
TEST(HandshakeTest, ServesAChipLikeOthersOfItsType) {
  Session session({.hw_code = 0x9300, .hw_ver = 0xCB00, .sw_ver = 0x0101});
  session.LoadAgents({.hw_code = 0x3280});
  EXPECT_EQ(session.Connect(), S_DONE);
}

TEST(HandshakeTest, FinishesAnAgentWhoseTargetIsBroken) {
  Session session({.sram_status = S_DA_INT_RAM_ERROR});
  EXPECT_EQ(session.Connect(), S_DA_INT_RAM_ERROR);
  EXPECT_THAT(session.target.Requests(Command::kFinish), ElementsAre(ElementsAre(0)));
}

TEST(HandshakeTest, NeedsALayoutAndAKnownProtocol) {
  Session session;
  session.arg.m_dl_handle = nullptr;
  EXPECT_EQ(session.Connect(), S_INVALID_ARGUMENTS);

  Session unknown({.hw_code = 0x3110});
  unknown.LoadAgents({.hw_code = 0x3110});
  EXPECT_EQ(unknown.Connect(), S_BK_DA_VERSION_INCORRECT);
}

class ChipsOwnHandshakeTest : public testing::Test {
 protected:
  STATUS_E Sync(uint16_t hw_code, std::vector<ScriptRow> rows) {
    const ScriptedTarget target(com.get(), std::move(rows));
    session.report.m_bbchip_hw_code = hw_code;
    return DACmdBaseFactory::DACmdBaseCreator(hw_code)->SyncWithDA(session.arg, da,
                                                                   &session.report);
  }
  Session session;
  const std::shared_ptr<com_sentry> com = std::make_shared<com_sentry>(100, 100);
  DA_cmd da{com, nullptr};
};

TEST_F(ChipsOwnHandshakeTest, BeginsWithWhatTheAgentWantsToKnow) {
  const ScriptRow dram_not_ready{"", kDramNotReady};
  const uint8_t preloader[] = {1, 2};
  session.layout.m_rom_list[0].m_flu.LoadBuf(preloader);
  session.layout.m_preloader_index = 0;
  session.layout.m_general_setting.skip_write_dl_info = true;
  const std::string nothing = "FF" + std::string(14, '\0') + Bytes("FF000000");
  EXPECT_EQ(
      Sync(0x3230, {{Bytes("00000001"), ""}, {Bytes("00000001") + nothing, ""}, dram_not_ready}),
      S_BK_ENABLE_DRAM_FAIL);

  session.layout.m_slc_percentage = {{"system", 30}, {"a partition's name", 1}};
  EXPECT_EQ(Sync(0x2650, {}), S_DL_SCAT_INCORRECT_FORMAT);
  session.layout.m_slc_percentage = {{"system", 30}};
  const std::string system = "system" + std::string(10, '\0') + Bytes("1E000000");
  EXPECT_EQ(Sync(0x2650, {{Bytes("00000001") + system, ""}, dram_not_ready}),
            S_BK_ENABLE_DRAM_FAIL);
}

TEST_F(ChipsOwnHandshakeTest, LooksForTheNandInATable) {
  session.LoadAgents({.hw_code = 0x2610, .second_stage = 12});
  const std::string table = simulator::chip::Image(12, 4);
  EXPECT_EQ(Sync(0x2610, {{"", Bytes("5A 00000004")},
                          {Bytes("00000003"), "\x5A"},
                          {table.substr(0, 4), "\x69"},
                          {table.substr(4, 4), "\x5A"}}),
            S_DONE);
  EXPECT_EQ(Sync(0x2610, {{"", "\xA5"}}), S_DONE);  // no controller for one
  EXPECT_EQ(Sync(0x2610, {{"", Bytes("5A 00000000")}}), S_BK_DA_INIT_SYNC_ERROR);
}

TEST_F(ChipsOwnHandshakeTest, ReadsNandPages) {
  std::string buffer(8, '\0');
  RB_ENTRY entry;
  entry.m_rb_type = RB_TO_BUF;
  entry.m_buf = reinterpret_cast<uint8_t*>(buffer.data());
  entry.m_buf_len = entry.m_readback_len = buffer.size();
  session.read_back.m_nand_page_size = 4;
  session.read_back.m_nand_spare_size = 1;
  session.read_back.m_packet_length = 4;
  Burnkit_Readback_Arg how{};
  how.m_storage_type = HW_STORAGE_NAND;
  const ScriptedTarget target(
      com.get(), {{Bytes("DF 00 00 0000000000000000 0000000000000008 00000000"),
                   Bytes("5A 00000004 00000001 00000004")},
                  {Bytes("00000001"), Bytes("0000000000000008") + "page" + Bytes("0000")},
                  {"\x69", "page" + Bytes("019D")},
                  {"\x5A", "next" + Bytes("01BF")},
                  {"\x5A", ""}});
  EXPECT_EQ(CMD_NAND_ReadBack(da, session.read_back, entry, how), S_DONE);
  EXPECT_EQ(buffer, "pagenext");
}

}  // namespace
}  // namespace burnkit
