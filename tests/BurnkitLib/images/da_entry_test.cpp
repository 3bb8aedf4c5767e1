#include "BurnkitLib/images/da_entry.h"

#include <gtest/gtest.h>

#include "simulator/chip/files.h"

namespace burnkit {
namespace {

using simulator::chip::AgentFile;

STATUS_E Parse(DAEntrySet* set, const std::string& file) {
  return set->Parse({reinterpret_cast<const uint8_t*>(file.data()), file.size()});
}

TEST(DAEntryTest, FindsTheStagesByTheFilesVersion) {
  for (const auto& [version, has_loop] : {std::pair{4, true}, {3, false}}) {
    const std::string file = AgentFile{.version = static_cast<uint32_t>(version)}.Bytes();
    DAEntrySet set;
    ASSERT_EQ(Parse(&set, file), S_DONE);
    const DAEntry* const entry = set.GetDAEntry(0x2690, 0x55);
    ASSERT_NE(entry, nullptr);
    DALoadRegion region;
    EXPECT_EQ(entry->QueryDALoadRegion(DA_SECTION_DA_INIT, &region), S_DONE);
    EXPECT_EQ(region.m_buf.size(), 3000u);
    EXPECT_EQ(entry->QueryDALoadRegion(DA_SECTION_DA_LOOP, &region) == S_DONE, has_loop);
    EXPECT_EQ(entry->QueryDALoadRegion(DA_SECTION_NAND_TABLE, &region) == S_DONE, !has_loop);
    EXPECT_EQ(set.GetDAEntry(0x3240, 0), nullptr);
  }
}

// No byte of a damaged file makes the parser look beyond its end.
TEST(DAEntryTest, RefusesDamagedFiles) {
  const std::string file = AgentFile{}.Bytes();
  const struct {
    const char* what;
    size_t offset;
    std::string bytes;
  } kCases[] = {
      {"identifier", 0, "X"},
      {"version", 96, "\x05"},
      {"magic", 100, "\x01"},
      {"many agents", 104, "\xFF\xFF\xFF\xFF"},
      {"no regions", 108 + 18, std::string(1, '\0')},
      {"ten regions", 108 + 18, "\x0A"},
      {"region outside", 108 + 20, "\xFF\xFF\xFF\xFF"},
      {"long region", 108 + 24, "\xFF\xFF\xFF\xFF"},
      {"signature outside", 108 + 32, "\xFF\xFF\xFF\x7F"},
      {"long signature", 108 + 36, "\xFF\xFF\xFF\xFF"},
  };
  DAEntrySet set;
  for (const auto& [what, offset, bytes] : kCases) {
    std::string damaged = file;
    damaged.replace(offset, bytes.size(), bytes);
    EXPECT_EQ(Parse(&set, damaged), S_INVALID_DA_FILE) << what;
  }
  for (size_t size = 0; size < file.size(); size += 61) {
    EXPECT_EQ(Parse(&set, file.substr(0, size)), S_INVALID_DA_FILE) << size;
  }
}

TEST(DAEntryTest, TakesTheNextNewerVersion) {
  // Two records of one file, of versions 0x00 and 0x10.
  std::string file = AgentFile{}.Bytes();
  std::string record = file.substr(108, 220);
  record[8] = 0x10;
  file[104] = 2;
  file.insert(328, record);
  DAEntrySet set;
  ASSERT_EQ(Parse(&set, file), S_DONE);
  for (const auto& [wanted, found] : {std::pair{0, 0}, {5, 0x10}, {0x10, 0x10}, {0x11, 0}}) {
    EXPECT_EQ(set.GetDAEntry(0x2690, static_cast<uint16_t>(wanted))->m_bbchip_sw_ver, found);
  }
}

TEST(DAEntryTest, ServesRelatedChipsAndNoOthers) {
  const std::string file = AgentFile{.hw_code = 0x2770}.Bytes();
  DAEntrySet set;
  ASSERT_EQ(Parse(&set, file), S_DONE);
  for (const uint16_t hw_code : {0x2770, 0x9310, 0x9311, 0x2830}) {
    EXPECT_NE(set.GetDAEntry(hw_code, 0), nullptr) << hw_code;
  }
  EXPECT_EQ(set.GetDAEntry(0x9300, 0), nullptr);
}

TEST(DAEntryTest, TakesOtherBytesForAnyChip) {
  const uint8_t bytes[] = {1, 2, 3};
  DAEntrySet set;
  set.ParseRaw(bytes, 0x40000800);
  DALoadRegion region;
  ASSERT_EQ(set.GetDAEntry(0x1234, 5)->QueryDALoadRegion(DA_SECTION_DA_INIT, &region), S_DONE);
  EXPECT_EQ(region.m_start_addr, 0x40000800u);
  EXPECT_EQ(region.m_buf.size(), 3u);
}

}  // namespace
}  // namespace burnkit
