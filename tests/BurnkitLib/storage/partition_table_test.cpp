// The PMT of the storages that no whole download reaches here.
#include <gmock/gmock.h>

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

}  // namespace
}  // namespace burnkit
