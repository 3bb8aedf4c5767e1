// Raw reads and writes, and the choice of a configuration that is written that way.
#include <gmock/gmock.h>

#include "BurnkitLib/flash_session.h"
#include "BurnkitLib/storage/flash_access.h"
#include "System/file.h"
#include "simulator/chip/file_fields.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using namespace std::chrono_literals;
using chip::Command;
using chip::Image;

constexpr uint32_t kBlocks = ADDRESSING_MODE_BLOCK, kPhysical = ADDRESSING_MODE_PHYSICAL,
                   kLogical = ADDRESSING_MODE_LOGICAL;
constexpr uint32_t kNor = HW_STORAGE_NOR, kNand = HW_STORAGE_NAND, kEmmc = HW_STORAGE_EMMC;
constexpr uint64_t kNandBlock = 0x20000, kWatched = 3 * kNandBlock, k4GiB = uint64_t{1} << 32;

Burnkit_WriteFlashMemory_Arg To(uint32_t storage, uint32_t mode, uint64_t address,
                                const std::string& data) {
  return {storage, mode,        address, 0,       FLASH_DATA_BUFFER, data.data(),
          0,       data.size(), 0,       nullptr, nullptr,           0};
}

Burnkit_ReadFlashMemory_Arg From(uint32_t storage, uint32_t mode, uint64_t address, uint64_t length,
                                 std::string* data) {
  return {storage, mode, address, length, 0, FLASH_DATA_BUFFER, data->data(), nullptr, nullptr};
}

STATUS_E Write(Session& session, const Burnkit_WriteFlashMemory_Arg& arg) {
  return Burnkit_WriteFlashMemory(session.ft, &arg, nullptr);
}

STATUS_E Read(Session& session, const Burnkit_ReadFlashMemory_Arg& arg,
              uint64_t* length = nullptr) {
  Burnkit_ReadFlashMemory_Result result{};
  const STATUS_E status = Burnkit_ReadFlashMemory(session.ft, &arg, &result);
  if (length) *length = result.m_length;
  return status;
}

// The storage's first bytes, as the simulator has them.
std::string Held(Session& session, uint32_t storage) {
  if (storage == kNand) return session.target.NandFlash().ReadLogical(0, kWatched / 2048, 2048);
  return session.target.Storage(storage == kNor ? chip::kNorFlash : uint32_t{EMMC_PART_USER})
      .Read(0, kWatched);
}

TEST(FlashAccessTest, WritesWhatItIsGivenAndNothingElse) {
  const struct {
    uint32_t storage, mode;
    uint64_t address, length, byte_address;
  } kCases[] = {
      {kNor, kPhysical, 0x1010, 32, 0x1010},
      {kNor, kLogical, 0x1FFF, 0x2002, 0x1FFF},
      {kNor, kPhysical, 0x2000, 0x2000, 0x2000},
      {kNor, kPhysical, 0x3001, 0xFFF, 0x3001},
      {kNor, kBlocks, 3, 0xC001, 0x4000},
      {kEmmc, kBlocks, 4, 1024, 2048},
      {kEmmc, kLogical, 0x600, 9000, 0x600},
      {kNand, kBlocks, kNandBlock, 1000, kNandBlock},
      {kNand, kLogical, 0, kNandBlock, 0},
      {kNand, kLogical, kNandBlock - 10, 20, kNandBlock - 10},
  };
  const ScratchFolder folder;
  const std::string before = Image(kWatched);
  for (const auto& [storage, mode, address, length, at] : kCases) {
    const auto session = ConnectedTo(storage);
    for (const bool from_file : {false, true}) {
      SCOPED_TRACE(testing::Message()
                   << storage << ' ' << mode << ' ' << address << ' ' << from_file);
      ASSERT_EQ(Write(*session, To(storage, kLogical, 0, before)), S_DONE);
      const std::string data = Image(length, 2), path = folder.Write("data", data);
      Burnkit_WriteFlashMemory_Arg arg = To(storage, mode, address, from_file ? path : data);
      arg.m_input_type = from_file;
      ASSERT_EQ(Write(*session, arg), S_DONE);
      std::string expected = before;
      for (uint64_t i = at / kNandBlock; storage == kNand && i * kNandBlock < at + length; ++i) {
        std::fill_n(&expected[i * kNandBlock], kNandBlock, '\xFF');
      }
      EXPECT_TRUE(Held(*session, storage) == expected.replace(at, length, data));
    }
  }
}

TEST(FlashAccessTest, ReadsWhatItIsAskedForAndNothingElse) {
  const struct {
    uint32_t storage, mode;
    uint64_t address, length, byte_address, bytes;
  } kCases[] = {
      {kNor, kBlocks, 1, 3, 0x1000, 0xF000},       {kNor, kLogical, 0xFFF, 3, 0xFFF, 3},
      {kEmmc, kBlocks, 3, 2, 1536, 1024},          {kEmmc, kLogical, 512, 512, 512, 512},
      {kNand, kBlocks, 1, 2, kNandBlock, 0x40000}, {kNand, kPhysical, 10, 100, 10, 100},
      {kNand, kLogical, 2040, 2056, 2040, 2056},
  };
  const ScratchFolder folder;
  const std::string held = Image(kWatched);
  for (const auto& [storage, mode, address, length, at, bytes] : kCases) {
    SCOPED_TRACE(testing::Message() << storage << ' ' << mode << ' ' << address);
    const auto session = ConnectedTo(storage);
    ASSERT_EQ(Write(*session, To(storage, kLogical, 0, held)), S_DONE);
    std::string data(bytes + 1, '?'), path = folder / "read";
    uint64_t count = 0;
    EXPECT_EQ(Read(*session, From(storage, mode, address, length, &data), &count), S_DONE);
    EXPECT_EQ(count, bytes);
    EXPECT_TRUE(data == held.substr(at, bytes) + '?');
    Burnkit_ReadFlashMemory_Arg arg = From(storage, mode, address, length, &path);
    arg.m_output_type = FLASH_DATA_FILE;
    EXPECT_EQ(Read(*session, arg), S_DONE);
    EXPECT_TRUE(sys::ReadWholeFile(path) == held.substr(at, bytes));
  }
}

TEST(FlashAccessTest, KnowsSpareBytesContainersAndBootParts) {
  const auto session = ConnectedTo(kNand);
  const std::string pages = Image(65 * 2112);
  Burnkit_WriteFlashMemory_Arg write = To(kNand, kLogical, 8 * kNandBlock, pages);
  write.m_write_flag = 1;
  ASSERT_EQ(Write(*session, write), S_DONE);
  EXPECT_TRUE(session->target.NandFlash().ReadLogical(8 * 64, 66, 2112) ==
              pages + std::string(2112, '\xFF'));
  write.m_address += 2048;
  EXPECT_EQ(Write(*session, write), S_INVALID_ARGUMENTS);

  std::string data(2 << 20, '?');
  Burnkit_ReadFlashMemory_Arg read = From(kNand, kLogical, 10, data.size(), &data);
  read.m_read_option = 1 << 20;
  uint64_t count = 0;
  EXPECT_EQ(Read(*session, read, &count), S_DA_NAND_EXCEED_CONTAINER_LIMIT);
  EXPECT_EQ(count, (1 << 20) - 10);
  EXPECT_EQ(data.find('?'), count);

  write = To(kEmmc, kBlocks, 1, pages);
  write.m_region = EMMC_PART_BOOT2;
  ASSERT_EQ(Write(*session, write), S_DONE);
  EXPECT_TRUE(session->target.Storage(EMMC_PART_BOOT2).Read(512, pages.size()) == pages);
}

TEST(FlashAccessTest, RefusesWhatWouldGoElsewhere) {
  chip::Options options = ChipWith(kNand);
  options.nor_blocks = ChipWith(kNor).nor_blocks;
  const auto session = ConnectedTo(kNand, options);
  std::string data(0x2000, 'x');
  EXPECT_EQ(Write(*session, To(kNand, kPhysical, 0, data)), S_UNSUPPORTED_OPERATION);
  for (const auto& arg :
       {To(kNand, kBlocks, 5, data), To(kNand, kLogical, k4GiB * kNandBlock, data),
        To(kNor, kPhysical, k4GiB, data), To(kNor, kBlocks, k4GiB + 1, data),
        To(kNor, kPhysical, 0x1FFFFF, data), To(kEmmc, kBlocks, k4GiB << 23, data),
        To(HW_STORAGE_UFS, kBlocks, 0, data), To(kEmmc, 3, 0, data)}) {
    EXPECT_EQ(Write(*session, arg), S_INVALID_ARGUMENTS)
        << arg.m_storage_type << ' ' << arg.m_address;
  }
  for (const auto& arg :
       {From(kEmmc, kPhysical, 0x200, 0x300, &data), From(kNor, kPhysical, 0, k4GiB + 1, &data),
        From(kNand, kBlocks, 0, k4GiB << 15, &data), From(kNor, kBlocks, 35, 1, &data)}) {
    EXPECT_EQ(Read(*session, arg), S_INVALID_ARGUMENTS)
        << arg.m_storage_type << ' ' << arg.m_length;
  }
  // Where the agent says that the second block begins.
  for (const uint64_t address : {0u, 0xFFFFFFF0u}) {
    session->target.Spoil(Command::kNorBlockToAddress, 2, {.instead = chip::Join({{address, 4}})});
    EXPECT_EQ(Read(*session, From(kNor, kBlocks, 0, 1, &data)), S_INVALID_ARGUMENTS);
    session->target.Spoil(Command::kNorBlockToAddress, 2, {.instead = chip::Join({{address, 4}})});
    EXPECT_EQ(Write(*session, To(kNor, kPhysical, 0, data)), S_INVALID_ARGUMENTS);
  }
  session->ft->m_da_report.m_nand_pagesize = 0;
  EXPECT_EQ(Write(*session, To(kNand, kLogical, 0, data)), S_INVALID_ARGUMENTS);
  EXPECT_EQ(Read(*session, From(kNand, kLogical, 0, 1, &data)), S_INVALID_ARGUMENTS);
  for (const Command command :
       {Command::kWriteNorData, Command::kWriteNandData, Command::kWriteData}) {
    EXPECT_THAT(session->target.Requests(command), testing::IsEmpty());
  }
}

// Erased flash makes packets that look like copies.
TEST(FlashAccessTest, ReadsErasedFlash) {
  const auto session = ConnectedTo(kEmmc);
  const std::string erased(3 << 20, '\xFF');
  session->target.Storage(EMMC_PART_USER).Write(0, erased);
  std::string data(erased.size(), '?');
  EXPECT_EQ(Read(*session, From(kEmmc, kLogical, 0, data.size(), &data)), S_DONE);
  EXPECT_TRUE(data == erased);
  session->target.Spoil(Command::kReadBackPacket, 2, {.before = "\xFF"});
  EXPECT_EQ(Read(*session, From(kEmmc, kLogical, 0, data.size(), &data)), S_DONE);
}

TEST(FlashAccessTest, AnAnswerThatComesTwiceStandsForOnePacket) {
  const std::string damaged = chip::Refusal(S_DA_UART_DATA_CKSUM_ERROR);
  const std::string refused = chip::Refusal(S_DA_SDMMC_WRITE_FAILED);
  const struct {
    uint32_t storage;
    chip::Fault first, last;
    STATUS_E expected = S_DONE;
    int first_at = 0, last_at = 3;
  } kCases[] = {
      {kNor, {.again = 0ms}, {}},
      {kNor, {.again = 0ms}, {.instead = refused}, S_BK_DOWNLOAD_FAIL},
      {kNor, {.instead = damaged, .again = 0ms}, {}},
      {kEmmc, {.again = 0ms}, {.instead = refused}, S_DA_SDMMC_WRITE_FAILED},
      {kEmmc, {.again = 2ms}, {}},
      {kEmmc, {.again = 2ms}, {.instead = refused}, S_DA_SDMMC_WRITE_FAILED},
      // The copy stands for the next packet's answer, which comes when the host has gone on.
      {kNor, {.again = 2ms}, {.instead = refused, .late = 5ms}, S_BK_DOWNLOAD_FAIL, 2},
      {kNor, {.again = 100ms}, {.instead = damaged, .late = 5ms}, S_BK_DOWNLOAD_FAIL, 1, 2},
      // A refusal may come before the next packet, and keeps its reason.
      {kEmmc, {.instead = '\x69' + refused}, {}, S_DA_SDMMC_WRITE_FAILED},
  };
  for (const auto& [storage, first, last, expected, first_at, last_at] : kCases) {
    SCOPED_TRACE(testing::Message() << storage << ' ' << expected << ' ' << last_at);
    const auto session = ConnectedTo(storage);
    const uint32_t packet_length =
        storage == kNor ? 1024 : SdmmcPacketLength(session->ft->m_da_report);
    const std::string data = Image(4 * packet_length);
    session->target.Spoil(Command::kPacket, first_at, first);
    session->target.Spoil(Command::kPacket, last_at + (first.instead ? 1 : 0), last);
    EXPECT_EQ(Write(*session, To(storage, kLogical, 0, data)), expected);
    if (expected != S_DONE) continue;
    EXPECT_TRUE(
        session->target.Storage(storage == kNor ? chip::kNorFlash : uint32_t{EMMC_PART_USER})
            .Read(0, data.size()) == data);
  }
}

// Nobody waits for it after a single packet, so it comes with the answer to the next command.
TEST(FlashAccessTest, APacketsCopyIsNoAnswerToTheNextWrite) {
  const auto session = ConnectedTo(kEmmc);
  const std::string data = Image(512);
  const auto arg = To(kEmmc, kLogical, 0, data);
  session->target.Spoil(Command::kPacket, 0, {.again = 20ms});
  EXPECT_EQ(Write(*session, arg), S_DONE);
  EXPECT_EQ(Write(*session, arg), S_DONE);
  session->target.Spoil(Command::kWriteData, 0, {.instead = std::string(100, chip::kContinue)});
  EXPECT_EQ(Write(*session, arg), 11);
}

// What a write keeps of a NOR's blocks is nowhere else while they are erased.
TEST(FlashAccessTest, AStopLosesNothingThatIsKept) {
  const std::string before = Image(kWatched);
  const std::pair<uint64_t, uint64_t> kRanges[] = {
      {0x1010, 32}, {0x1800, 0x2000}, {0x3FFF, 0x20000}};
  for (const auto& [address, length] : kRanges) {
    const auto session = ConnectedTo(kNor);
    const std::string data = Image(length, 2);
    const uint64_t start = session->target.Traffic();
    ASSERT_EQ(Write(*session, To(kNor, kLogical, address, data)), S_DONE);
    const uint64_t traffic = session->target.Traffic() - start;
    for (uint64_t at = 0; at < traffic; at += traffic / 16 + 1) {
      SCOPED_TRACE(testing::Message() << address << ' ' << at);
      session->target.Restart(chip::Stage::kAgent);
      ASSERT_EQ(session->ft->m_com->Open(session->target.Device(), 115200), 0);
      session->target.Storage(chip::kNorFlash).Write(0, before);
      session->target.CallAfter(at, [&] { std::atomic_ref(session->stop) = BOOT_STOP; });
      EXPECT_EQ(Write(*session, To(kNor, kLogical, address, data)), S_STOP);
      session->stop = 0;
      const std::string held = Held(*session, kNor);
      EXPECT_TRUE(held.substr(0, address) == before.substr(0, address));
      EXPECT_TRUE(held.substr(address + length) == before.substr(address + length));
    }
  }
}

TEST(FlashAccessTest, NoCutPasses) {
  std::string data = Image(512);
  for (const uint32_t storage : {kNor, kNand, kEmmc}) {
    SCOPED_TRACE(storage);
    chip::Options options = ChipWith(storage);
    options.nand.pages_per_block = 2;
    const auto session = ConnectedTo(storage, options);
    ExpectNoCutToPass(*session, [&] { return Write(*session, To(storage, kLogical, 512, data)); });
    ExpectNoCutToPass(
        *session, [&] { return Read(*session, From(storage, kLogical, 512, 512, &data)); }, 1);
  }
}

std::string RscFile(const std::string& from = "", const std::string& to = "") {
  std::string text =
      "<runtime_switchable_config version='3'><magic>0x5253434d</magic>"
      "<part_info><name>para</name><offset>FF00</offset></part_info><proj_info><note/>"
      "<proj_item index='007'><name>R&amp;D</name><operator> OP01</operator></proj_item>"
      "<proj_item index='abc'><name>" +
      std::string(60, 'p') + "</name><operator>" + std::string(30, 'o') +
      "</operator></proj_item></proj_info></runtime_switchable_config>";
  return text.replace(text.find(from), from.size(), to);
}

TEST(RscTest, ListsTheItemsOfAWholeFile) {
  const ScratchFolder folder;
  const std::string path = folder.Write("rsc.xml", RscFile());
  uint32_t count = 0;
  RSC_ITEM items[2];
  EXPECT_EQ(Burnkit_GetRSCCnt(path.c_str(), &count), S_DONE);
  EXPECT_EQ(Burnkit_GetRSCInfo(path.c_str(), items, 1), S_DL_RSC_INVALID_PARAMETER);
  ASSERT_EQ(Burnkit_GetRSCInfo(path.c_str(), items, count), S_DONE);
  EXPECT_EQ(std::pair(items[0].index, items[1].index), std::pair(7u, 0u));
  EXPECT_STREQ(items[0].pr_name, "R&D");
  EXPECT_STREQ(items[0].op_name, " OP01");

  const std::tuple<const char*, const char*, STATUS_E> kCases[] = {
      {"0x5253434d", "RSCM", S_DL_RSC_MAGIC_ERR},
      {"pp", "ppp", S_DL_RSC_FILE_INVALID},
      {"oo", "ooo", S_DL_RSC_FILE_INVALID},
      {"'3'", "'3a'", S_DL_RSC_FILE_ERR},
      {"</magic>", "", S_DL_RSC_FILE_ERR},
      {"FF00", "FFO0", S_DL_RSC_FILE_ERR},
      {"FF00", " 0xFF00\n", S_DONE},
      {"<operator> OP01</operator>", "", S_DL_RSC_FILE_ERR},
  };
  for (const auto& [from, to, result] : kCases) {
    EXPECT_EQ(Burnkit_GetRSCCnt(folder.Write("other", RscFile(from, to)).c_str(), &count), result)
        << from;
  }
  EXPECT_EQ(Burnkit_GetRSCCnt((folder / "none").c_str(), &count), S_DL_RSC_FILE_NOT_FOUND);

  folder.Write("rsc.xml", "<!DOCTYPE x [<!ENTITY e SYSTEM '" + folder.Write("secret", "key") +
                              "'>]>" + RscFile("R&amp;D", "&e;"));
  ASSERT_EQ(Burnkit_GetRSCInfo(path.c_str(), items, 2), S_DONE);
  EXPECT_STREQ(items[0].pr_name, "");
}

TEST(RscTest, WritesAnItemIntoItsPartition) {
  const ScratchFolder folder;
  RSC_ITEM items[2];
  ASSERT_EQ(Burnkit_GetRSCInfo(folder.Write("rsc.xml", RscFile()).c_str(), items, 2), S_DONE);
  items[1].index = 9;
  for (const uint32_t storage : {kEmmc, kNand, kNor}) {
    const auto session = ConnectedTo(storage);
    const auto set = [&](const std::string& text) {
      return Burnkit_SetRSCInfo(session->ft, folder.Write("rsc.xml", text).c_str(), &items[1]);
    };
    EXPECT_EQ(set(RscFile()), S_DL_READ_PT_FAIL);
    using chip::Number;
    session->target.Table().Set({chip::kAck, chip::Padded("para", 64) + Number(0x10000, 8) +
                                                 Number(EMMC_PART_USER, 8) + Number(kNandBlock, 8) +
                                                 Number(0, 8)});
    EXPECT_EQ(set(RscFile("para", "PARA")), S_ROM_INFO_NOT_FOUND);
    EXPECT_EQ(set(RscFile("FF00", "FF01")), S_DL_RSC_FILE_INVALID);
    EXPECT_EQ(set(RscFile("FF00", "FFFFFFFFFFFFFF80")), S_DL_RSC_FILE_INVALID);
    ASSERT_EQ(set(RscFile()), S_DONE);
    EXPECT_EQ(Held(*session, storage).substr(kNandBlock + 0xFF00, 256),
              chip::Padded("MCSR" + Number(3, 4) + Number(9, 4) + std::string(60, 'p') +
                               std::string(30, 'o'),
                           256));
  }
}

TEST(RscTest, GoesWhereThePartitionIsNow) {
  const ScratchFolder folder;
  const std::string path = folder.Write("rsc.xml", RscFile());
  const RSC_ITEM item{7, "R&D", "OP01"};
  chip::Options options = ChipWith(kNand);
  options.emmc_status = S_DONE;
  const auto session = ConnectedTo(kNand, options);
  for (const uint64_t address : {uint64_t{0}, kNandBlock}) {  // an image may hold a new table
    session->target.Table().Set({1, chip::Padded("para", 64) + chip::Number(address, 8) +
                                        chip::Number(0x10000, 8) + chip::Number(0, 8)});
    uint32_t count = 0;
    EXPECT_EQ(Burnkit_ReadPartitionCount(session->ft, &count), S_DONE);
  }
  ASSERT_EQ(Burnkit_SetRSCInfo(session->ft, path.c_str(), &item), S_DONE);
  EXPECT_EQ(Held(*session, kNand).substr(kNandBlock + 0xFF00, 4), "MCSR");
  EXPECT_THAT(session->target.Requests(Command::kWriteData), testing::IsEmpty());

  DA_REPORT report = session->ft->m_da_report;
  report.m_nand_ret = report.m_emmc_ret = S_DA_TIMEOUT;
  ASSERT_EQ(Burnkit_SetDAReport(&session->ft, &report), S_DONE);
  EXPECT_EQ(Burnkit_SetRSCInfo(session->ft, path.c_str(), &item), S_DA_DEVICE_NOT_FOUND);
  EXPECT_THAT(session->target.Requests(Command::kWriteData), testing::IsEmpty());
}

}  // namespace
}  // namespace burnkit
