/*
 * Checks the conversion of number and text lists to and from separated text, and of bytes to and
 * from hexadecimal text, with the stress on odd input.
 */
#include "CommonUtility/value_list.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "CommonUtility/hex_text.h"
#include "CommonUtility/unexported.h"

namespace {

TEST(ValueList, FormatsAndParses) {
  const std::vector<std::int32_t> numbers = {1, -2, 3};
  EXPECT_EQ(FormatIntList(numbers, ','), "1,-2,3");
  EXPECT_EQ(FormatIntList({}, ','), "");
  EXPECT_EQ(FormatSCharList(std::vector<std::int8_t>{65, -1}, ' '), "65 -1");
  EXPECT_EQ(FormatCharList(std::vector<char>{'a', 'b'}, ','), "a,b");
  EXPECT_EQ(FormatDoubleList(std::vector<double>{1.5, 2.25}, ' ', 2), "1.50 2.25");

  // Blanks, commas and semicolons separate alike, and repeated ones add no empty items.
  for (const char* text : {"1,-2,3", "1 -2 3", " 1;-2;;3; "})
    EXPECT_EQ(ParseIntList(text, 10), numbers) << text;
  // The second argument limits the number of items; the rest is left out.
  EXPECT_EQ(ParseIntList("1,-2,3", 2), (std::vector<std::int32_t>{1, -2}));
  EXPECT_EQ(ParseIntList("1-2", 9), (std::vector<std::int32_t>{1}));
  EXPECT_EQ(ParseDigitList("5-7", 9), (std::vector<std::int32_t>{5, 7}));
  EXPECT_EQ(ParseIntList("99999999999", 9), (std::vector<std::int32_t>{2147483647}));
  // Exponents are understood, -1 wraps round to 4294967295, and 1e99 gives 0.
  EXPECT_EQ(ParseUIntList("4294967295 1.5e3 -1 1e99", 9),
            (std::vector<std::uint32_t>{4294967295, 1500, 4294967295, 0}));
  EXPECT_EQ(ParseDoubleList("1.5e1,x,-.5", 9), (std::vector<double>{15, -0.5}));
  EXPECT_EQ(ParseCharList("a, b,c", 9), (std::vector<char>{'a', 'b', 'c'}));
  EXPECT_EQ(ParseStringList("alpha beta", 9), (std::vector<std::string>{"alpha", "beta"}));
}

TEST(HexText, GoesBothWays) {
  EXPECT_EQ(HexByteText(std::vector<std::uint8_t>{0x01, 0xAB}), "01 AB");
  EXPECT_EQ(HexByteText({}), "");
  EXPECT_EQ(HexTextBytes("01 ab"), (std::vector<std::uint8_t>{0x01, 0xAB}));
  for (const char* text : {"01ab", "01 a", "0x 01", "01,02"})
    EXPECT_EQ(HexTextBytes(text), std::nullopt) << text;

  std::uint8_t byte = 0;
  // Blanks between digits are skipped here, unlike in HexTextBytes.
  EXPECT_TRUE(ParseHexByte("1 2", &byte));
  EXPECT_EQ(byte, 0x12);
  // Of more than two digits the low byte counts: 0x123 leaves 0x23, which the refused texts below
  // must not overwrite.
  EXPECT_TRUE(ParseHexByte("123", &byte));
  for (const std::string& text : {std::string(), std::string("1G"), std::string(256, '1')})
    EXPECT_FALSE(ParseHexByte(text, &byte)) << text;
  EXPECT_EQ(byte, 0x23);
}

}  // namespace
