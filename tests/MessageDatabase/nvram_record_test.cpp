#include "MessageDatabase/nvram_record.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <vector>

#include "System/system.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

NVram_bitdata Field(int count, int offset) {
  NVram_bitdata field;
  field.bit_count = static_cast<std::uint8_t>(count);
  field.bit_offset = static_cast<std::uint8_t>(offset);
  return field;
}

TEST(NvramRecord, StoresBitsBesideTheirNeighbours) {
  const struct {
    int count, offset, value;
    Bytes before, after;
    bool stored;
  } cases[] = {
      {4, 2, 9, {0}, {0x24}, true},
      {4, 2, 16, {0}, {0}, false},
      {4, 2, -15, {0xFF}, {0xC7}, true},
      {4, 2, -16, {0xFF}, {0xFF}, false},
      {12, 6, 0xABC, {0, 0, 0}, {0, 0xAF, 0x02}, true},
      {12, 6, 0, {0xFF, 0xFF, 0xFF}, {0x3F, 0, 0xFC}, true},
      {32, 0, -2, {0, 0, 0, 0}, {0xFE, 0xFF, 0xFF, 0xFF}, true},
      {8, 25, 1, {0, 0, 0, 0, 0}, {0, 0, 0, 0, 0}, false},
      {0, 0, 0, {0xFF}, {0xFF}, false},
  };
  for (const auto& c : cases) {
    Bytes buffer = c.before;
    EXPECT_EQ(Field(c.count, c.offset).SetValue(buffer.data(), c.value), c.stored) << c.value;
    EXPECT_EQ(buffer, c.after) << c.value;
  }
}

TEST(NvramRecord, ReadsBackWhatWasStored) {
  for (int count = 1; count <= 32; ++count) {
    for (int offset = 0; count + offset <= 32; ++offset) {
      const std::uint32_t ones = 0xFFFFFFFFu >> (32 - count);
      const NVram_bitdata field = Field(count, offset);
      Bytes buffer(field.StorageBytes());
      ASSERT_TRUE(field.SetValue(buffer.data(), static_cast<std::int32_t>(ones & 0x5AA5A55A)));
      ASSERT_EQ(field.GetBitFieldValue(buffer.data()), ones & 0x5AA5A55A) << count << " " << offset;
      ASSERT_TRUE(field.SetValue(buffer.data(), -1));
      ASSERT_EQ(field.GetBitFieldValue(buffer.data()), ones) << count << " " << offset;
    }
  }
}

TEST(NvramRecord, Texts) {
  const Bytes letter{65}, number{0x23, 0x01, 0}, all{0xFF, 0xFF, 0xFF, 0xFF};
  EXPECT_EQ(Field(8, 0).BitFieldValueToCharString(letter.data()), "'A'");
  EXPECT_EQ(Field(12, 0).BitFieldValueToCharString(number.data()), "01 23 ");
  EXPECT_EQ(Field(5, 0).BitFieldValueToHexString(number.data()), "0x03");
  EXPECT_EQ(Field(20, 0).BitFieldValueToHexString(number.data()), "0x000123");
  EXPECT_EQ(Field(32, 0).BitFieldValueToString(all.data()), "-1");
}

TEST(NvramRecord, ValueDescriptions) {
  NVram_bitdata field = Field(1, 0);
  field.Bit_value_description_list = {{0, "OFF"}, {1, "ON"}, {1, "ALSO ON"}};
  std::string text = "unchanged";
  std::int32_t value = -5;
  EXPECT_FALSE(field.FindDescription(2, &text));
  EXPECT_FALSE(field.FindValue("on", &value));
  EXPECT_EQ(text, "unchanged");
  EXPECT_EQ(value, -5);
  EXPECT_TRUE(field.FindDescription(1, &text));
  EXPECT_TRUE(field.FindValue("ALSO ON", &value));
  EXPECT_EQ(text, "ON");
  EXPECT_EQ(value, 1);
  EXPECT_TRUE(field.DescriptionsFitWidth());
  field.Bit_value_description_list.push_back({-1, "NEGATIVE"});
  EXPECT_FALSE(field.DescriptionsFitWidth());
}

TEST(NvramRecord, PlacesFieldsWithinTheirStorageUnit) {
  const auto offsets = [](const NVram_bitdata_list& fields) {
    std::vector<int> result;
    for (const auto& field : fields) result.push_back(field.bit_offset);
    return result;
  };
  using Offsets = std::vector<int>;
  EXPECT_EQ(offsets(PlaceBitFields({Field(1, 0), Field(3, 4)})), (Offsets{0, 4})) << "a gap";
  EXPECT_EQ(offsets(PlaceBitFields({Field(3, 0), Field(5, 0), Field(8, 0)})), (Offsets{0, 3, 8}));
  EXPECT_EQ(offsets(PlaceBitFields({Field(0, 0), Field(8, 30), Field(2, 1)})), (Offsets{1}));
  const std::vector<NVram_bitdata> too_many(100000, Field(32, 0));
  EXPECT_EQ(offsets(PlaceBitFields(too_many)), (Offsets{0}));
}

TEST(NvramRecord, FindsLids) {
  NvramRecordTypeMap table;
  for (const auto& [name, id, type] : {std::tuple{"B", 7, "b_struct"}, {"A", 7, "a_struct"}}) {
    table[name].lid_enum = id;
    table[name].struct_name = type;
  }
  std::int32_t id = 0;
  std::string text;
  EXPECT_TRUE(FindIdByName(table, "B", &id));
  EXPECT_EQ(id, 7);
  EXPECT_TRUE(FindNameById(table, 7, &text));
  EXPECT_EQ(text, "A");
  EXPECT_TRUE(FindTypeNameById(table, 7, &text));
  EXPECT_EQ(text, "a_struct");
  EXPECT_FALSE(FindIdByName(table, "C", &id) || FindNameById(table, 8, &text));
}

TEST(NvramRecord, MergingReplacesLids) {
  NvramRecordTypeMap target, source;
  target["A"].lid_enum = 1;
  target["B"].lid_enum = 2;
  source["A"].lid_enum = 3;
  source["C"].lid_enum = 4;
  std::string lines;
  sys::SetDebugSink([&](std::string_view line) { lines += line; });
  MergeRecordTypes(&target, source);
  sys::SetDebugSink(nullptr);
  EXPECT_EQ(lines, "NVRAM ID:A in original Database is replaced!\n");
  ASSERT_EQ(target.size(), 3u);
  EXPECT_EQ(target["A"].lid_enum, 3);
  EXPECT_EQ(target["B"].lid_enum, 2);
}

}  // namespace
