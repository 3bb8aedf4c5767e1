// The PMT of the storages that no whole download reaches here.
#include <gmock/gmock.h>

#include <cstring>

#include "BurnkitLib/session.h"

namespace burnkit {
namespace {

using simulator::chip::Command;

TEST(PartitionTableTest, EachStorageHasItsOwnCommands) {
  std::vector<RomFile> partitions(3);
  partitions[0].m_partition_size = partitions[2].m_partition_size = 0x1000;
  const std::tuple<uint32_t, Command, Command> kCases[] = {
      {HW_STORAGE_NOR, Command::kReadNorTable, Command::kWriteNorPmt},
      {HW_STORAGE_NAND, Command::kReadNandTable, Command::kWriteNandPmt},
      {HW_STORAGE_SDMMC, Command::kReadTable, Command::kWritePmt},
  };
  for (const auto& [storage, read, write] : kCases) {
    Session session({.stage = simulator::chip::Stage::kAgent});
    session.Attach();
    ASSERT_EQ(session.ft->m_pt_cmd.UpdatePT(storage, false, partitions), S_DONE);
    std::vector<PART_INFO> records;
    ASSERT_EQ(PTCmd(session.ft->m_da_cmd).load_exist_part_tab(storage, &records), S_DONE);
    EXPECT_EQ(records.size(), 2u);  // with the empty one that ends it
    EXPECT_EQ(session.target.Requests(read).size(), 2u);
    EXPECT_EQ(session.target.Requests(write).size(), 2u);
    EXPECT_EQ(session.ft->m_pt_cmd.UpdatePT(HW_STORAGE_UFS, false, {partitions[0]}),
              S_UNDEFINED_ERROR);
  }
}

// A phone looks for its partitions by their names. But an agent may tell them otherwise than it was
// told, and doesn't get its table anew for that.
TEST(PartitionTableTest, IsWrittenAgainWhenNamesHaveChanged) {
  const std::tuple<const char*, const char*, bool> kCases[] = {
      {"boot_a", "boot", true},
      {"boot", "recovery", true},
      {"vendor_kernel_boot", "vendor_kernel", true},
      {"vendor_kernel_a", "vendor_kernel_b", true},
      {"boot", "boot", false},
      {"boot", "BOOT", false},
      {"boot", "boot    ", false},
      {"boot", "", false},
      {"vendor_kernel_boot", "vendor_kernel_b", false},
      {"vendor_kernel_boot", "vendor_kernel_bo", false},
  };
  Session session({.stage = simulator::chip::Stage::kAgent});
  session.Attach();
  for (const auto& [wanted, found, is_written] : kCases) {
    PART_INFO record{{}, 0x1000, 0x2000, EMMC_PART_USER, {}};
    std::strcpy(record.name, found);
    session.target.Table().Set({1, {reinterpret_cast<const char*>(&record), sizeof(record)}});
    RomFile rom;
    rom.m_name = wanted;
    rom.m_begin_addr = record.begin_addr;
    rom.m_partition_size = record.length;
    rom.m_part_id = record.part_id;
    const size_t before = session.target.Requests(Command::kWriteGpt).size();
    ASSERT_EQ(session.ft->m_pt_cmd.UpdatePT(HW_STORAGE_EMMC, true, {rom}), S_DONE);
    EXPECT_EQ(session.target.Requests(Command::kWriteGpt).size() - before, is_written ? 2u : 0u)
        << wanted << " for " << found;
  }
}

}  // namespace
}  // namespace burnkit
