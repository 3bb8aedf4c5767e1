// The storage commands that no simulated chip serves, byte by byte.
#include <gmock/gmock.h>

#include "BurnkitLib/agent/readback.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/script.h"
#include "BurnkitLib/storage/image_checksum.h"
#include "BurnkitLib/storage/image_download.h"
#include "BurnkitLib/storage/nor_download.h"
#include "BurnkitLib/storage/partition_records.h"

namespace burnkit {
namespace {

using testing::ElementsAre;

// Its rows are written in hexadecimal.
class Agent {
 public:
  explicit Agent(std::vector<ScriptRow> rows) : m_target(m_com.get(), Decoded(std::move(rows))) {}

 private:
  static std::vector<ScriptRow> Decoded(std::vector<ScriptRow> rows) {
    for (ScriptRow& row : rows) row = {Bytes(row.expected), Bytes(row.answer)};
    return rows;
  }
  const std::shared_ptr<com_sentry> m_com = std::make_shared<com_sentry>(100, 100);
  ScriptedTarget m_target;

 public:
  int stop = 0;
  DA_cmd da{m_com, &stop};
};

RomFile Rom(const char* name, uint32_t type, std::span<const uint8_t> image) {
  RomFile rom;
  rom.m_name = name;
  rom.m_rom_type = type;
  rom.m_part_id = EMMC_PART_USER;
  rom.m_begin_addr = 0x200;
  rom.m_enable = true;
  rom.m_flu.LoadBuf(image);
  return rom;
}

TEST(StorageCommandsTest, WritesOnlyTheBootRecords) {
  const uint8_t record[] = {1, 2, 3, 4};
  Layout dl;
  dl.m_rom_list = {Rom("BOOT", NORMAL_ROM, record), Rom("MBR", MBR_BIN, record)};
  const ScriptRow range{"61 00 08 0000000000000200 0000000000000004", "5A"};
  const std::string packet = "5A 01020304 000A";
  const std::pair<std::vector<ScriptRow>, STATUS_E> kCases[] = {
      {{range, {packet, "A5 00000BF9"}, {packet, "69"}, {"000A", "5A"}}, S_DONE},
      {{{range.expected, "A5 00000BE0"}}, 10},
      {{range, {packet, "A5 00000BE0"}}, 11},
      {{range, {packet, "69"}, {"000A", "A5 000B"}}, 12},
  };
  for (const auto& [rows, result] : kCases) {
    Agent agent(rows);
    EXPECT_EQ(CMD_SDMMC_WriteMBR(agent.da, dl, 0, {}), result);
  }
}

// The other bits tell where the chip's bus has the flash.
TEST(StorageCommandsTest, SerialFlashGets27BitsOfAnAddress) {
  const uint8_t image[] = {1, 2, 3, 4};
  Layout layout;
  layout.m_rom_list = {Rom("CODE", NORMAL_ROM, image)};
  layout.m_rom_list[0].m_begin_addr = 0x0C000200;
  Agent agent({{"B8 04000200 00000004", "5A"}, {"5A 01020304 000A", "69"}, {"000A", "5A"}});
  EXPECT_EQ(CMD_SF_WriteImage(agent.da, layout, {}), S_DONE);
}

TEST(StorageCommandsTest, VerifiesNandImagesWithoutTheirSpareBytes) {
  const uint8_t pages[] = {1, 2, 3, 4, 9, 9, 5, 6, 7, 8, 9, 9};
  Layout layout;
  layout.m_rom_list = {Rom("PRELOADER", SV5_BL_BIN, pages), Rom("SYSTEM", YAFFS_IMG, pages)};
  const ScriptRow first{"08 0024 0000", "00000BD1 32 00000006"};
  const ScriptRow second{"5A", "00000000 64 0000000C"};
  const std::pair<std::vector<ScriptRow>, STATUS_E> kCases[] = {
      {{first, second, {"5A", "5A"}}, S_DONE},
      {{first, second, {"5A", "A5 0025"}}, 4},
      {{first, {"5A", "00000BE5 00000001"}}, S_DA_NAND_BAD_BLOCK},
  };
  for (const auto& [rows, result] : kCases) {
    Agent agent(rows);
    EXPECT_EQ(VerifyImageChecksum(agent.da, layout, {}), 31) << "before it was sent";
    RomUnitCheckSum& sum = UpdateCheckSumObjMap(agent.da, "SYSTEM");
    sum.SetNandImage(YAFFS_IMG, 4, 2);
    sum.UpdateDLBufCheckSum(pages);
    EXPECT_EQ(sum.GetCheckSum(), 72);
    EXPECT_EQ(VerifyImageChecksum(agent.da, layout, {}), result);
  }
}

// Two pages of 2 + 1 bytes, one in each packet, of which the agent sends the 2.
TEST(StorageCommandsTest, ReadsNandPages) {
  const std::string command = "DF 01 00 0000000000000008 0000000000000004";
  const ScriptRow plain{command + "00000000", "5A 00000002 00000001 00000002"};
  const ScriptRow with_container{command + "00000007", plain.answer};
  const std::string total = "0000000000000004";
  const std::string good = "0102 0003";
  const std::string bad = "0102 0004";
  const ScriptRow again{"69", bad};
  const struct {
    const char* what;
    std::vector<ScriptRow> rows;
    STATUS_E result;
    uint64_t bytes_read;
    uint32_t container = 0;
    bool stops = false;
    bool falls_silent = false;
  } kCases[] = {
      {"three broken",
       {plain,
        {"00000001", total + bad},
        again,
        again,
        {"69", good},
        {"5A", "0304 0007"},
        {"5A", ""}},
       S_DONE,
       4},
      {"four broken", {plain, {"00000001", total + bad}, again, again, again, {"A5", ""}}, 23, 0},
      {"one twice", {plain, {"00000001", total + good + good}, {"A5", ""}}, 23, 0},
      {"none comes", {plain, {"00000001", total}, {"A5", ""}}, 23, 0, 0, false, true},
      {"a late rest and its copy",
       {plain, {"00000001", total + "00"}, {"69", "00 0000 0000 0000"}, {"A5", ""}},
       23,
       0,
       0,
       false,
       true},
      {"stopped", {plain, {"00000001", total + good}, {"96", ""}}, S_STOP, 2, 0, true},
      {"the container ends",
       {with_container, {"00000001", total + "5A" + bad}, {"69", good}, {"5A", "A5 00000C2A"}},
       S_DA_NAND_EXCEED_CONTAINER_LIMIT,
       2,
       7},
      {"nothing to read", {plain, {"00000001", "0000000000000000"}}, 12, 0},
      {"a page too few", {plain, {"00000001", "0000000000000002"}}, 12, 0},
      {"pages without bytes", {{plain.expected, "5A 00000000 00000000 00000000"}}, 8, 0},
      {"more than a page has", {{plain.expected, "5A 00000002 00000001 00000004"}}, 8, 0},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.what);
    LimitAnswers(test.falls_silent ? 1500 : UINT32_MAX);
    Agent agent(test.rows);
    uint8_t buffer[4] = {};
    RB_HANDLE list;
    list.m_packet_length = list.m_nand_page_size = 2;
    list.m_nand_spare_size = 1;
    list.Append_ReadToBuf(8, 4, buffer, sizeof(buffer));
    RB_ENTRY& entry = list.m_rb_list[0];
    entry.m_read_flag = NUTL_READ_PAGE_ONLY;
    entry.m_container_len = test.container;
    Burnkit_Readback_Arg arg{};
    arg.m_progress_steps = 100;
    arg.m_cb_readback_flash = [](uint8_t, uint64_t, uint64_t, void* stop) {
      if (stop) *static_cast<int*>(stop) = BOOT_STOP;
    };
    arg.m_cb_readback_flash_arg = test.stops ? &agent.stop : nullptr;
    uint64_t bytes_read = 99;
    EXPECT_EQ(CMD_NAND_ReadBack(agent.da, list, entry, arg, &bytes_read), test.result);
    EXPECT_EQ(bytes_read, test.bytes_read);
    if (test.result == S_DONE) {
      EXPECT_THAT(buffer, ElementsAre(1, 2, 3, 4));
    }
  }
}

TEST(PartitionRecordsTest, NamesFromATargetAreEnded) {
  PMT_PART_INFO record{{}, 0x2000, EMMC_PART_USER, 0x1000, 0xFF};
  std::ranges::fill(record.name, 'n');
  const PART_INFO info = ToPartInfo(record);
  EXPECT_EQ(info.name, std::string(63, 'n'));
  EXPECT_EQ(info.begin_addr, 0x1000u);
  record = ToPmtPartInfo(info);
  EXPECT_EQ(std::string(reinterpret_cast<const char*>(&record) + 64, 32),
            Bytes("0020000000000000 0800000000000000 0010000000000000 0000000000000000"));
}

}  // namespace
}  // namespace burnkit
