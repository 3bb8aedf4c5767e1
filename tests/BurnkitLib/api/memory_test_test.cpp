#include <gmock/gmock.h>

#include "BurnkitLib/flash_session.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::Command;
using testing::ElementsAre;

constexpr uint64_t kAddress = 0x140000000;

class MemoryTestTest : public testing::Test {
 protected:
  MemoryTestTest() {
    session.Attach();
    arg.m_memory_device = HW_MEM_EXT_DRAM;
    arg.m_start_addr = kAddress;
    arg.m_size = 10000;
    arg.m_cb_progress_arg = &progress;
    arg.m_cb_progress = [](uint32_t value, uint32_t, uint32_t, uint32_t, uint32_t, void* values) {
      static_cast<std::vector<uint32_t>*>(values)->push_back(value);
    };
    result.m_dump_buf = reinterpret_cast<uint8_t*>(dump.data());
  }
  STATUS_E Run() { return Burnkit_MemoryTest(session.ft, &arg, &result); }

  Session session{{.stage = chip::Stage::kAgent,
                   .nand = {.bad_blocks = {1, 3, 9}},
                   .stuck_bit = {kAddress + 0x20007, 0x40}}};
  Burnkit_MemoryTest_Arg arg{};
  Burnkit_MemoryTest_Result result{};
  std::string dump = std::string(10001, '?');
  std::vector<uint32_t> progress;
};

TEST_F(MemoryTestTest, NamesAStuckBitAndCountsBadBlocks) {
  arg.m_test_method = HW_MEM_PATTERN_TEST;
  arg.m_memory_io = HW_MEM_IO_16BIT;
  arg.m_size = 0x80000;
  arg.m_test_pattern = 0xA55A;
  EXPECT_EQ(Run(), S_DONE);
  arg.m_test_pattern = 0x5AA5;
  progress.clear();
  EXPECT_EQ(Run(), S_DA_MT_DEDICATED_PATTERN_ERROR);
  EXPECT_EQ(
      std::tuple(result.m_ret, result.m_fail_addr, result.m_pass_pattern, result.m_fail_pattern),
      std::tuple(S_DA_MT_DEDICATED_PATTERN_ERROR, kAddress + 0x20006, 0x5AA5, 0x1AA5));
  EXPECT_THAT(progress, ElementsAre(0x10000, 0x20000));
  arg.m_test_method = HW_MEM_DATA_BUS_TEST;
  EXPECT_EQ(Run(), S_DA_MT_PIN_LOW);
  EXPECT_EQ(result.m_fail_pin, 30u);

  arg.m_memory_device = HW_MEM_NAND;
  arg.m_test_method = HW_MEM_INC_DEC_TEST;
  arg.m_start_addr = 0;
  EXPECT_EQ(Run(), S_DONE);
  EXPECT_EQ(result.m_bad_block_count, 2u);
}

TEST_F(MemoryTestTest, ADumpEqualsTheMemoryOrFails) {
  const std::string memory = chip::Image(10000);
  arg.m_memory_device = HW_MEM_EMMC;
  session.target.Storage(EMMC_PART_USER).Write(kAddress, memory);
  session.target.Spoil(Command::kReadBackPacket, 1, {.damaged = true, .times = 3});
  session.target.Spoil(Command::kReadBackPacket, 5, {.damaged = true});
  EXPECT_EQ(Run(), S_DONE);
  EXPECT_TRUE(dump == memory + '?');
  EXPECT_THAT(progress, ElementsAre(4096, 8192, 10000));
  EXPECT_THAT(session.target.Requests(Command::kSwitchPartition), ElementsAre(ElementsAre(8)));
  ExpectNoCutToPass(session, [&] { return Run(); });

  for (const uint64_t length : {0, (4 << 20) + 1}) {
    session.target.Spoil(Command::kTestMemory, 1, {.instead = chip::Join({{length, 4}})});
    EXPECT_EQ(Run(), S_BK_MEMORY_TEST_FAIL);
  }
  session.target.Spoil(Command::kReadBackPacket, 0, {.damaged = true, .times = 4});
  EXPECT_EQ(Run(), S_BK_MEMORY_TEST_FAIL);
  EXPECT_EQ(result.m_ret, S_BK_MEMORY_TEST_FAIL);
}

TEST_F(MemoryTestTest, IsStoppedAtTheNextReport) {
  int own = BOOT_STOP;
  arg.m_test_method = HW_MEM_INC_DEC_TEST;
  arg.m_cb_progress = [](uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, void* stop) {
    *static_cast<int*>(stop) = BOOT_STOP;
  };
  for (int* const stop : {&own, &session.stop}) {
    arg.m_cb_progress_arg = arg.m_p_stopflag = stop;
    EXPECT_EQ(Run(), S_BK_MEMORY_TEST_FAIL);
    EXPECT_EQ(result.m_ret, S_STOP);
  }
  arg.m_cb_progress = nullptr;
  EXPECT_EQ(Run(), S_DONE);
}

TEST_F(MemoryTestTest, RefusesWhatAMemoryCannotDo) {
  const std::array<uint32_t, 4> kCases[] = {
      {HW_MEM_NOR, HW_MEM_PATTERN_TEST},
      {HW_MEM_UFS, HW_MEM_PATTERN_TEST},
      {HW_MEM_EXT_DRAM, HW_MEM_PATTERN_TEST, HW_MEM_IO_8BIT, 0x100},
      {HW_MEM_EXT_SRAM, HW_MEM_PATTERN_TEST, HW_MEM_IO_16BIT, 0x10000},
      {HW_MEM_EXT_DRAM, HW_MEM_PATTERN_TEST, 3},
      {HW_MEM_EXT_DRAM, HW_MEM_INC_DEC_TEST, 3},
      {HW_MEM_EXT_DRAM, 5},
      {HW_MEM_EMMC, HW_MEM_ADDR_BUS_TEST},
      {HW_MEM_NAND, HW_MEM_DUMP},
  };
  result.m_dump_buf = nullptr;
  for (const auto& row : kCases) {
    std::tie(arg.m_memory_device, arg.m_test_method, arg.m_memory_io, arg.m_test_pattern) =
        std::tuple_cat(row);
    EXPECT_EQ(Run(), S_INVALID_ARGUMENTS) << row[0] << ' ' << row[1];
  }
  EXPECT_EQ(session.target.Traffic(), 0u);
}

}  // namespace
}  // namespace burnkit
