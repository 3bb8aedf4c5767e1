#include "MessageDatabase/typed_value.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <limits>
#include <sstream>
#include <vector>

namespace {

using Bytes = std::vector<std::uint8_t>;

QBTtype Converted(QBTtype value, int tag) {
  value.ConvertTo(tag);
  return value;
}

TEST(TypedValue, ConversionExtendsByTheSourceSign) {
  EXPECT_EQ(Converted(QBTtype(300), QBTtype::kUChar).AsInt64(), 44);
  EXPECT_EQ(Converted(QBTtype(std::int8_t{-1}), QBTtype::kULongLong).AsUInt64(), ~0ull);
  EXPECT_EQ(Converted(QBTtype(std::int8_t{-1}), QBTtype::kUInt).AsUInt64(), 0xFFFFFFFFu);
  EXPECT_EQ(Converted(QBTtype(std::uint8_t{255}), QBTtype::kInt).AsInt64(), 255);
  EXPECT_EQ(QBTtype(std::int8_t{-1}).AsUInt16(), 0xFFFF);
  EXPECT_EQ(QBTtype(std::uint8_t{0xFF}).AsInt16(), 0xFF);

  QBTtype narrow(std::uint8_t{0});
  narrow = QBTtype(0x1234);
  EXPECT_EQ(narrow.tag, QBTtype::kUChar);
  EXPECT_EQ(narrow.AsUInt64(), 0x34u);
}

TEST(TypedValue, CommonTypeOfTwoOperands) {
  const struct {
    int left, right, common;
  } cases[] = {{7, 2, 7}, {5, 1, 2}, {7, 4, 2}, {0, 0, 0}, {8, 7, 8}, {0, 9, 9}, {4, 1, 4}};
  for (const auto& c : cases) {
    EXPECT_EQ(PromoteTags(c.left, c.right), c.common) << c.left << " " << c.right;
    EXPECT_EQ(PromoteTags(c.right, c.left), c.common) << c.left << " " << c.right;
  }
}

TEST(TypedValue, ArithmeticInTheCommonType) {
  const QBTtype sum = QBTtype(std::int8_t{100}) + QBTtype(1000);
  EXPECT_EQ(sum.tag, QBTtype::kInt);
  EXPECT_EQ(sum.AsInt32(), 1100);
  EXPECT_EQ((QBTtype(std::int8_t{100}) + QBTtype(std::int8_t{100})).AsInt64(), -56);
  EXPECT_FALSE(QBTtype(std::int8_t{5}) == QBTtype(261));
  EXPECT_TRUE(QBTtype(-1) < QBTtype(std::int8_t{0}));
  EXPECT_FALSE(QBTtype(-1) < QBTtype(0u)) << "compared as unsigned";
  EXPECT_TRUE(QBTtype(3) >= QBTtype(3) && QBTtype(3) <= QBTtype(3));

  EXPECT_EQ((QBTtype(-7) / QBTtype(2)).AsInt64(), -3);
  EXPECT_EQ((QBTtype(-7) % QBTtype(2)).AsInt64(), -1);
  const QBTtype lowest(std::numeric_limits<std::int64_t>::min());
  const QBTtype minus_one(std::int64_t{-1});
  EXPECT_EQ((lowest / minus_one).AsInt64(), std::numeric_limits<std::int64_t>::min());
  EXPECT_EQ((lowest % minus_one).AsInt64(), 0);
  EXPECT_EQ((QBTtype(1) / QBTtype(0)).AsInt64(), 0);

  EXPECT_EQ((QBTtype(-8) >> QBTtype(33)).AsInt64(), -4) << "counts repeat after 32 bits";
  EXPECT_EQ((QBTtype(std::int64_t{-8}) >> QBTtype(std::int64_t{64})).AsInt64(), -1);
  EXPECT_EQ((QBTtype(std::uint64_t{8}) >> QBTtype(std::uint64_t{64})).AsInt64(), 0);
  EXPECT_EQ((~QBTtype(std::uint8_t{0x0F})).AsUInt64(), 0xF0u);
}

TEST(TypedValue, WritesAnyWidthInEitherOrder) {
  const struct {
    QBTtype value;
    int size;
    bool big_endian;
    Bytes bytes;
  } cases[] = {
      {QBTtype(std::int16_t{-1}), 4, true, {0xFF, 0xFF, 0xFF, 0xFF}},
      {QBTtype(std::uint16_t{0x1234}), 4, true, {0, 0, 0x12, 0x34}},
      {QBTtype(std::uint8_t{255}), 4, false, {0xFF, 0, 0, 0}},
      {QBTtype(0x11223344), 2, false, {0x44, 0x33}},
      {QBTtype(0x11223344), 3, false, {0xEE, 0xEE, 0xEE}},
      {QBTtype(1, QBTtype::kNone), 2, false, {0xEE, 0xEE}},
  };
  for (const auto& c : cases) {
    Bytes buffer(c.bytes.size(), 0xEE);
    c.value.WriteBytes(buffer.data(), c.size, c.big_endian);
    EXPECT_EQ(buffer, c.bytes) << c.value.ToString();
  }
}

TEST(TypedValue, ReadingKeepsTheType) {
  const struct {
    Bytes bytes;
    int tag;
    std::uint64_t value;
  } cases[] = {
      {{0xFF}, QBTtype::kInt, ~0ull},
      {{0xFF}, QBTtype::kUInt, 255},
      {{0xFF, 0xFF}, QBTtype::kInt, 65535},
      {{0xFF, 0xFF}, QBTtype::kShort, ~0ull},
      {{0xFF, 0xFF, 0xFF, 0xFF}, QBTtype::kULongLong, ~0ull},
      {{1, 2, 3, 4, 5, 6, 7, 8}, QBTtype::kUShort, 0x0201},
  };
  for (const auto& c : cases) {
    QBTtype value(0, c.tag);
    value.ReadBytes(c.bytes.data(), static_cast<int>(c.bytes.size()));
    EXPECT_EQ(value.AsUInt64(), c.value) << c.bytes.size() << " bytes into " << c.tag;
    EXPECT_EQ(value.tag, c.tag);
  }
}

TEST(TypedValue, Texts) {
  EXPECT_EQ(QBTtype(std::uint8_t{10}).ToHexString(), "0x0a");
  EXPECT_EQ(QBTtype(std::int64_t{-2}).ToHexString(), "0xfffffffffffffffe");
  EXPECT_EQ(QBTtype(std::int8_t{-1}).ToString(), "-1");
  EXPECT_EQ(QBTtype(~std::uint64_t{0}).ToString(), "18446744073709551615");
  EXPECT_EQ(QBTtype(std::uint8_t{255}).ToOctalString(), "0377");
  EXPECT_EQ(QBTtype(-1).ToOctalString(), "037777777777");
  EXPECT_EQ(QBTtype(std::uint64_t{1} << 32).ToOctalString(), "00000000000100000000000");
  EXPECT_EQ(QBTtype(std::uint8_t{5}).ToBinaryString(), "00000101");
  EXPECT_EQ(QBTtype(std::int8_t{65}).ToCharString(), "A");
  EXPECT_EQ(QBTtype(std::int8_t{10}).ToCharString(), " ");
  EXPECT_EQ(QBTtype(std::int16_t{0x1234}).ToCharString(), "12 34 ");
  EXPECT_EQ(QBTtype(1, 10).ToString() + QBTtype(1, -1).ToHexString(), "");
}

TEST(TypedValue, StreamForm) {
  std::stringstream stream;
  QBTtype(std::uint16_t{0x1234}).WriteTo(stream);
  ASSERT_EQ(stream.str(), std::string("\x06\0\0\0\x34\x12\0\0\0\0\0\0", 12));
  QBTtype read;
  read.ReadFrom(stream);
  EXPECT_EQ(read.tag, QBTtype::kUShort);
  EXPECT_EQ(read.AsInt32(), 0x1234);
}

}  // namespace
