#include "MessageDatabase/Edb/filter_masks.h"

#include <gtest/gtest.h>

#include <vector>

namespace edb {
namespace {

using Bytes = std::vector<std::uint8_t>;

TEST(FilterMasks, SwitchesOfAGroup) {
  ItemGroup group;
  group.items.resize(32);
  group.is_on = group.items[0].is_on = group.items[9].is_on = group.items[31].is_on = 1;
  ItemGroupMask mask;
  EXPECT_TRUE(GetMask(group, &mask));
  EXPECT_EQ(mask, (ItemGroupMask{1, 1, 2, 0, 0x80}));

  EXPECT_TRUE(SetMask({2, 0x80, 0, 0, 0}, &group));
  EXPECT_TRUE(GetMask(group, &mask));
  EXPECT_EQ(mask, (ItemGroupMask{0, 0x80, 0, 0, 0}));

  group.items.resize(33);
  EXPECT_FALSE(SetMask({1, 1, 1, 1, 1}, &group));
  EXPECT_EQ(group.items[7].is_on, 1);
  EXPECT_FALSE(GetMask(group, &mask));
  EXPECT_EQ(mask, ItemGroupMask{});
}

TEST(FilterMasks, FiltersByNumber) {
  FlagTable flags;
  for (const std::int32_t number : {0, 9, 10, -1, 1000}) flags[number].number = number;
  SetEnabledBits(Bytes{0, 2}, &flags);
  EXPECT_EQ(flags[9].is_on, 1);
  EXPECT_EQ(flags[10].is_on, 0);
  flags[0].flags[0] = flags[0].flags[15] = 1;
  Bytes classes(2, 0xFF);
  GetClassBytes(flags, classes);
  EXPECT_EQ(classes, (Bytes{0x01, 0x80}));
  SetClassBytes(Bytes{0x02, 0}, &flags);
  EXPECT_EQ(flags[0].flags[1], 1);
  EXPECT_EQ(flags[0].flags[15], 0);
}

TEST(FilterMasks, LevelsOfTheTarget) {
  CodeTable levels;
  levels[0].byte = 0x12;
  levels[7].number = 7;  // beyond the arrays
  Bytes bytes(1);
  EXPECT_TRUE(GetLevelBytes(levels, bytes));
  EXPECT_EQ(bytes, Bytes{0x13});
  EXPECT_TRUE(SetLevelBytes(Bytes{0x0F}, &levels));
  EXPECT_EQ(levels[0].byte, 0x0C);
  EXPECT_FALSE(SetLevelBytes(Bytes{0x16}, &levels));
  levels[0].byte = 5;
  EXPECT_FALSE(GetLevelBytes(levels, bytes));
}

}  // namespace
}  // namespace edb
