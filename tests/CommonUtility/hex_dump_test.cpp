#include "CommonUtility/hex_dump.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>
#include <string>

namespace {

// 'x' stands for a row of 11 to 1F and 10, '0' for a row of zeros; `cut` bytes are missing at the
// end.
std::string Data(const std::string& rows, std::size_t cut = 0) {
  std::string data;
  for (const char row : rows) {
    for (int i = 1; i <= 16; ++i) data += static_cast<char>(row == 'x' ? 0x10 + i % 16 : 0);
  }
  return data.substr(0, data.size() - cut);
}

TEST(HexDump, GathersZeros) {
  const std::string row = ": 11 12 13 14 15 16 17 18 19 1A 1B 1C 1D 1E 1F 10 \n";
  const struct {
    std::string data, text;
  } kCases[] = {
      {"", ""},
      {Data("x"), "\t00000000" + row},
      {Data("x", 14), "\t00000000: 11 12 \n"},
      {Data("000"), "\t00000000 - 0000002F: 00 ...\n"},
      {Data("0", 15), "\t00000000 - 00000000: 00 ...\n"},
      {Data("00x"), "\t00000000 - 00000010: 00 ...\n\t00000020" + row},
      {Data("x0x"), "\t00000000" + row + "\t00000010: 00 ...\n\t00000020" + row},
      {Data("x0", 3), "\t00000000" + row + "\t00000010 - 0000001C: 00 ...\n"},
  };
  for (const auto& c : kCases) {
    EXPECT_EQ(PortableHexDumpToString(c.data.data(), c.data.size()), c.text);
  }
}

TEST(HexDump, FillsRowsOfOneWidth) {
  const std::string data = Data("x", 1) + "a\x7F";
  const std::unique_ptr<char, void (*)(void*)> plain(
      PortableHexDumpAlloc(data.data(), data.size(), false), std::free);
  EXPECT_EQ(std::string(plain.get()),
            "\t00000000: 11 12 13 14 15 16 17 18 19 1A 1B 1C 1D 1E 1F 61 \n"
            "\t00000010: 7F " +
                std::string(45, ' '));
  const std::unique_ptr<char, void (*)(void*)> with_text(
      PortableHexDumpAlloc(data.data(), data.size(), true), std::free);
  const std::string text = with_text.get();
  EXPECT_EQ(text.size(), 2 * 78 - 1);
  EXPECT_EQ(text.substr(58, 20), " ; ...............a\n");
  EXPECT_EQ(PortableHexDumpAlloc(data.data(), 0, false), nullptr);
}

}  // namespace
