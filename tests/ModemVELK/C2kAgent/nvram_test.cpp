#include <algorithm>
#include <cstring>

#include "ModemVELK/C2kAgent/c2k_phone.h"
#include "ModemVELK/C2kAgent/storage.h"
#include "messages/c2k/agent.h"
#include "support/nvram_database.h"
#include "velk/nvram_database.h"

namespace {

constexpr std::uint16_t kReadIdentity = 20737;

class C2kNvram : public C2kPhone {
 protected:
  void TearDown() override {
    VELK_NVRAM_Init("", nullptr);
    C2kPhone::TearDown();
  }

  // Below 40 a segment, else the first record of that logical id.
  std::string Kept(int number) {
    return WithModem([&](Modem& modem) {
      return number < 40 ? modem.segments[number] : modem.records[{number, 1}];
    });
  }
};

std::string Times(int count, const std::string& text) {
  std::string all;
  while (count-- > 0) all += text;
  return all;
}

// A caller's table with another value in each member: 1, 2 or 4 for an integer of so many bytes,
// 'h' for one of four of which one is kept, 'd' for a double, '-' for a spare byte.
std::string TableOf(const std::string& members) {
  std::string table;
  int number = 0;
  for (const char member : members) {
    const std::size_t size = member == 'd'   ? 8
                             : member == 'h' ? 4
                             : member == '-' ? 1
                                             : member - '0';
    table.resize((table.size() + size - 1) / size * size + size);
    const double real = ++number / 32.;
    const int whole = member == '-' ? 0 : number;
    std::memcpy(&table[table.size() - size],
                member == 'd' ? static_cast<const void*>(&real) : &whole, size);
  }
  return table;
}

TEST_F(C2kNvram, KeepsEachTableInItsPlace) {
  struct Row {
    std::vector<std::pair<unsigned, int>> places;  // dbSeg, and its number for a band of type 1
    std::string members;
    std::size_t size;
    std::vector<std::pair<std::size_t, const char*>> bytes;  // at some offsets
  };
  const std::string stages = "h" + Times(8, "dd2222") + "dddd222";
  const std::string grouped = Times(16, "2") + Times(8, "1");
  const Row rows[] = {
      {{{0, 0}, {16, 550}}, "224", 8, {{0, "0100 0200 03000000"}}},
      {{{1, 1}}, Times(8, "12"), 24, {{3, "03 0400"}}},
      {{{17, 551}, {33, 615}}, Times(8, "12"), 32, {{4, "03 00 0400"}}},
      {{{2, 12}},
       stages,
       111,
       {{0, "01 2D00 2C00 2E00 2F00 3000 3100 2700"}, {97, "3200"}, {109, "3800"}}},
      {{{24, 553}}, stages, 112, {{0, "01 00 2D00 2C00"}}},
      {{{3, 13}}, Times(16, "2ddd"), 128, {{8, "0500 0600"}}},
      {{{4, 14}}, Times(8, "1ddd"), 56, {{7, "05 0600"}}},
      {{{5, 15}, {25, 568}}, "ddd", 6, {{0, "0100 0200 0300"}}},
      {{{6, 16}}, Times(16, "2d"), 64, {{4, "0300 0400"}}},
      {{{7, 17}, {9, 19}}, Times(16, "2dddddddd"), 288, {{18, "0A00 0B00"}}},
      {{{8, 18}, {10, 20}}, Times(8, "1d"), 24, {{3, "03 0400"}}},
      {{{13, 37}},
       "11--11--411--411--" + Times(951, "1"),
       967,
       {{0, "0102 0506 09000000 0A0B 0E000000 0F10 13"}}},
      {{{14, 38}}, Times(92, "1"), 92, {{91, "5C"}}},
      {{{15, 668}}, Times(1000, "2"), 2000, {{980, "EB01"}}},
      {{{18, 583}, {19, 588}, {20, 593}, {21, 598}, {22, 603}, {23, 608}},
       grouped + Times(1024, "d"),
       2368,
       {{296, "1112131415161718 0100"}, {336, "2900 2A00"}, {72, "9900"}}},
      {{{26, 563}, {27, 578}, {28, 558}, {29, 573}},
       grouped + Times(384, "d"),
       888,
       {{336, "9900 9A00"}, {72, "2900"}}},
      {{{30, 614}}, "dddd", 16, {{0, "0000003D"}}},
      {{{31, 779}}, "2d2d", 8, {{0, "0100 0200 0300 0400"}}},
      {{{32, 774}}, "2", 2, {{0, "0100"}}},
  };
  for (const Row& row : rows) {
    const std::string table = TableOf(row.members);
    for (const auto& [dbSeg, number] : row.places) {
      SCOPED_TRACE(dbSeg);
      ASSERT_EQ(Kept(number), "");
      ASSERT_EQ(VELK_C2K_WriteNvram(kLong, 1, dbSeg, table.data(), table.size()), VELK_SUCCESS);
      const std::string kept = Kept(number);
      ASSERT_EQ(kept.size(), row.size);
      for (const auto& [offset, hex] : row.bytes)
        EXPECT_EQ(Hex(kept.substr(offset, Bytes(hex).size())), Hex(Bytes(hex)));
      std::string read(table.size(), '\0');
      ASSERT_EQ(VELK_C2K_ReadNvram(kLong, 1, dbSeg, read.data(), read.size()), VELK_SUCCESS);
      EXPECT_EQ(read, table);
    }
  }
  const Messages sent = TakeRequests();
  EXPECT_EQ(sent[0], Bytes("3001 01 0000 0000 0800 01  0100 0200 03000000"));
  EXPECT_EQ(sent[1], Bytes("2F01 01 0000 0000 0800"));
  EXPECT_EQ(std::ranges::count(sent, Bytes("3901 4702 0100 A807 9801")), 1);
  EXPECT_EQ(std::ranges::count(sent, Bytes("E200")), 1) << "one capability query";
}

TEST_F(C2kNvram, WritesNothingToAPlaceThatIsNotMeant) {
  const C2K_DB_TRIPLE table{{1, 2, 3}};
  const auto write = [&](int band, unsigned dbSeg, int len = 0) {
    return VELK_C2K_WriteNvram(kLong, band, dbSeg, &table, len);
  };
  WithModem([](Modem& modem) { modem.bands = {{0, 2}, {1, 3}, {2, 5}}; });
  QueryChip(16);
  for (const auto& [band, dbSeg] : {std::pair(-1, 5), {16, 25}, {4, 5}, {4, 25}, {1, 5}, {2, 25}}) {
    EXPECT_EQ(write(band, dbSeg), VELK_INVALID_ARGUMENTS) << band << " " << dbSeg;
  }
  EXPECT_EQ(write(0, 15, -1), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(write(0, 15, 65536), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(write(0, 34), VELK_INVALID_LID);
  EXPECT_EQ(write(0, 11), VELK_SUCCESS);
  EXPECT_EQ(TakeRequests(), Messages{});

  ASSERT_EQ(VELK_DisconnectWithTarget(), VELK_SUCCESS);
  WithModem([](Modem& modem) { modem.bands = {{0, 0}}; });
  ConnectBoth();
  EXPECT_EQ(write(0, 5), VELK_SUCCESS);
  EXPECT_EQ(Kept(5), Bytes("2000 4000 6000")) << "by the bands of the next phone";
}

TEST_F(C2kNvram, RefusesResponsesThatAreNotItsOwn) {
  struct Row {
    unsigned dbSeg;
    std::uint16_t id;
    const char* head;
    VELK_RESULT result;
  };
  constexpr Row kRows[] = {
      {0, c2k::kReadSegment, "00 0000 0000 0800", VELK_FAILED},
      {0, c2k::kReadSegment, "01 0100 0000 0800", VELK_FAILED},
      {0, c2k::kReadSegment, "01 0000 0000 0700", VELK_FAILED},
      {14, c2k::kReadSegment, "01 2600 0000 5B00", VELK_BUFFER_SIZE_MISMATCH},
      {14, c2k::kReadSegment, "01 2600 0000 0000", VELK_NOT_IMPLEMENTED},
      {16, c2k::kReadRecord, "2702 0100 0800", VELK_FAILED},
      {16, c2k::kReadRecord, "2602 0200 0800", VELK_FAILED},
      {16, c2k::kReadRecord, "2602 0100 0900", VELK_FAILED},
      {16, c2k::kReadRecord, "2602 0100 0000", VELK_BUFFER_SIZE_MISMATCH},
      {12, kReadIdentity, "00 01", VELK_FAILED},
  };
  std::string table(92, 'x');
  for (const Row& row : kRows) {
    Answer(row.id, Bytes(row.head) + std::string(92, '\0'));
    EXPECT_EQ(VELK_C2K_ReadNvram(kLong, 0, row.dbSeg, table.data(), 0), row.result) << row.head;
  }
  EXPECT_EQ(table, std::string(92, 'x'));
  Answer(c2k::kWriteRecord, Bytes("00000000 01"));
  EXPECT_EQ(VELK_C2K_WriteNvram(kLong, 0, 16, table.data(), 0), VELK_FAILED);
}

TEST_F(C2kNvram, KeepsTheIdentity) {
  const auto write = [](C2K_DB_IDENTITY identity) {
    return VELK_C2K_WriteNvram(kLong, 0, 12, &identity, 0);
  };
  const auto read = [] {
    C2K_DB_IDENTITY identity{};
    EXPECT_EQ(VELK_C2K_ReadNvram(kLong, 0, 12, &identity, 0), VELK_SUCCESS);
    return std::string(identity.meid) + ' ' + identity.esn;
  };
  EXPECT_EQ(write({0, "A1B2G", "1"}), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(write({0, "A1000012345678F", ""}), VELK_INVALID_ARGUMENTS);  // with its check digit
  EXPECT_EQ(write({1, "1", ""}), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(write({0, "1a0000002B", "none"}), VELK_SUCCESS);
  EXPECT_EQ(TakeRequests(), (Messages{Bytes("3705 01"),
                                      Bytes("3005 00000000 00000000 00000000 02 2B000000 1A000000"),
                                      Bytes("3705 00"), Bytes("2E01 00")}));
  EXPECT_EQ(write({1, "none", "12"}), VELK_SUCCESS);
  EXPECT_EQ(read(), "00001A0000002B 00000012");
  Answer(c2k::kWriteIdentity, Bytes("0001"));
  EXPECT_EQ(write({1, "", "12"}), VELK_FAILED);
  EXPECT_EQ(TakeRequests(8).back(), Bytes("3705 00"));

  ASSERT_EQ(VELK_MMC2K_SetTargetGenType_r(0, 1), VELK_SUCCESS);
  EXPECT_EQ(write({0, "x", ""}), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(write({1, "A1B20000C3D4E5", "34"}), VELK_SUCCESS);
  EXPECT_EQ(read(), "A1B20000C3D4E5 00000012");
  EXPECT_EQ(TakeRequests(), Messages{});
}

TEST(C2kMakersWord, IsWholeOrNothing) {
  const std::pair<const char*, std::uint32_t> kCases[] = {{"0xC0FFEE10", 0xC0FFEE10},
                                                          {"0XC0ffee10", 0xC0FFEE10},
                                                          {"010 ; ours", 10},
                                                          {"7;", 7},
                                                          {"0x1234\t# ours", 0x1234},
                                                          {"0xC0FFEE1G", 0},
                                                          {"0xC0FFEE101", 0},
                                                          {"12.5", 0},
                                                          {"", 0}};
  for (const auto& [text, word] : kCases) EXPECT_EQ(c2k::ParseMakersWord(text), word) << text;
}

TEST_F(C2kNvram, FindsRecordsByNameAndVersionsInRecords) {
  std::uintptr_t address;
  ASSERT_EQ(VELK_NVRAM_Init(kNvramDatabase, &address), VELK_SUCCESS);
  char data[4] = "abc";
  EXPECT_EQ(VELK_C2K_WriteNvramEx_r(0, kLong, kWideLid, 2, data, 4), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_C2K_WriteNvramEx_r(0, kLong, "NONE", 2, data, 4), VELK_FAILED);
  EXPECT_EQ(VELK_C2K_WriteNvramEx_r(0, kLong, kAudioLid, 2, "xyz", 4), VELK_SUCCESS);
  EXPECT_EQ(TakeRequests(), Messages{Bytes("3A01 3412 0200 0000 0400 78797A00")});
  EXPECT_EQ(VELK_C2K_ReadNvramEx_r(0, kLong, kAudioLid, 2, data, 4), VELK_SUCCESS);
  EXPECT_STREQ(data, "xyz");

  QueryChip(16);
  C2K_TARGET_VER_INFO versions;
  const auto read = [&] {
    EXPECT_EQ(VELK_C2K_GetTargetVerInfo_r(0, kLong, &versions), VELK_SUCCESS);
    return std::string(versions.SW_VER) + '|' + versions.SW_BRANCH + '|' + versions.SW_FLAVOR;
  };
  WithModem([](Modem& modem) { modem.records = {{{4, 1}, std::string(100, 'v')}, {{0, 2}, "b"}}; });
  EXPECT_EQ(read(), std::string(99, 'v') + "|b|");
  WithModem([](Modem& modem) { modem.records = {{{0, 1}, "old"}, {{0, 3}, "f"}}; });
  EXPECT_EQ(read(), "old||f");
  QueryChip(15);
  EXPECT_EQ(read(), "||");
}

}  // namespace
