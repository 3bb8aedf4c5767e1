#include "ComEngine/flow_control.h"

#include <gtest/gtest.h>

#include <string>
#include <string_view>

namespace {

using namespace std::string_literals;

std::span<const std::uint8_t> Bytes(std::string_view text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

std::string Escape(std::uint32_t mode, std::string_view block) {
  std::vector<std::uint8_t> escaped;
  EscapeFlowControl(mode, Bytes(block), &escaped);
  return {escaped.begin(), escaped.end()};
}

// Reads the line in blocks of this size.
std::string Unescape(std::uint32_t mode, std::string_view line, std::size_t block_size) {
  FlowControlUnescaper unescaper;
  std::string data;
  for (; !line.empty(); line.remove_prefix(std::min(block_size, line.size()))) {
    std::string block(line.substr(0, block_size));
    const std::span<std::uint8_t> bytes(reinterpret_cast<std::uint8_t*>(block.data()),
                                        block.size());
    data += block.substr(0, unescaper.Unescape(mode, bytes));
  }
  return data;
}

struct Case {
  std::uint32_t mode;
  std::string data;
  std::string line;
};

TEST(FlowControlTest, EscapesAsTheModeSays) {
  const Case cases[] = {
      {kNumberedEscapes, "\x11\x77\x13\x41", "\x77\x01\x77\x03\x77\x02\x41"},
      {kComplementEscapes, "\x11\x77\x13\x41", "\x77\xEE\x77\x88\x77\xEC\x41"},
      {kNumberedEscapesRawHeader, "\x55\x00\x11\x77\x11"s, "\x55\x00\x11\x77\x77\x01"s},
      {kNumberedEscapesRawHeader, "\x55\x5A\x01\x00\x11\x13\x13"s,
       "\x55\x5A\x01\x00\x11\x77\x02\x77\x02"s},
      {kNumberedEscapesRawHeader, "\x55\x11", "\x55\x11"},
      {kNumberedEscapes, "", ""},
  };
  for (const Case& c : cases) EXPECT_EQ(Escape(c.mode, c.data), c.line);
}

TEST(FlowControlTest, UnescapesWholeBlocksAndSingleBytes) {
  std::string all;
  for (int i = 0; i < 1024; ++i) all += static_cast<char>(i * 7 / 4);
  const Case cases[] = {
      {kNumberedEscapes, "\x41\x11\x42", "\x41\x77\x01\x42"},
      {kNumberedEscapes, "\x11\x41", "\x77\x77\x01\x41"},  // a repeated escape byte counts once
      {kComplementEscapes, "\x05\x41", "\x77\x05\x41"},    // an unknown code is taken as data
      {kNumberedEscapes, all, Escape(kNumberedEscapes, all)},
      {kComplementEscapes, all, Escape(kComplementEscapes, all)},
  };
  for (const Case& c : cases) {
    for (const std::size_t size : {std::size_t{1}, std::size_t{3}, c.line.size()}) {
      EXPECT_EQ(Unescape(c.mode, c.line, size), c.data) << "in blocks of " << size;
    }
  }
}

}  // namespace
