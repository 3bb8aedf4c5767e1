// The sum that the agent will find when it reads a sparse image back.
#include <gtest/gtest.h>

#include "BurnkitLib/images/rom_checksum.h"
#include "simulator/chip/files.h"

namespace burnkit {
namespace {

using simulator::chip::Image;
using simulator::chip::SparseImage;

std::span<const uint8_t> Span(std::string_view bytes) {
  return {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()};
}

RomUnitCheckSum Sent(std::string_view bytes, size_t packet_length) {
  RomUnitCheckSum sum;
  for (size_t done = 0; done < bytes.size(); done += packet_length) {
    sum.UpdateDLBufCheckSum(Span(bytes.substr(done, packet_length)));
  }
  return sum;
}

TEST(UnsparseTest, IsTheSameHoweverPacketsCutTheImage) {
  const SparseImage::Chunk data{SparseImage::kData, 3, Image(24)}, gap{SparseImage::kGap, 9},
      fill{SparseImage::kFill, 500, "\x01\x02\x03\xF4"}, empty{SparseImage::kData, 0};
  for (const SparseImage& image : {SparseImage{{data, fill, gap, empty, fill, data}, 8},
                                   SparseImage{{data, gap, empty, data, gap}, 8, true}}) {
    const std::string bytes = image.Bytes(), expanded = image.Expanded();
    for (size_t packet_length = 1; packet_length <= bytes.size(); ++packet_length) {
      const RomUnitCheckSum sum = Sent(bytes, packet_length);
      EXPECT_EQ(sum.GetVerifyCheckSum(), CalcCheckSum16(Span(expanded))) << packet_length;
      EXPECT_EQ(sum.GetSparseExpandedSize(), expanded.size());
      EXPECT_EQ(sum.GetCheckSum(), CalcCheckSum16(Span(bytes)));
    }
  }
}

TEST(UnsparseTest, LeavesOutWhatFillsUpTheLastSector) {
  const SparseImage image{{{SparseImage::kData, 3, Image(24)}, {SparseImage::kFill, 5, "abcd"}}, 8};
  const RomUnitCheckSum sum = Sent(image.Bytes() + std::string(400, '\0'), 64);
  EXPECT_EQ(sum.GetSparseExpandedSize(), image.Expanded().size());
  EXPECT_EQ(sum.GetVerifyCheckSum(), CalcCheckSum16(Span(image.Expanded())));
}

// Counted in 32 bits, the chunk would end within the bytes that follow.
TEST(UnsparseTest, CountsChunksOfMoreThan4GiB) {
  const std::string data = Image(100);
  const RomUnitCheckSum sum =
      Sent(SparseImage{{{SparseImage::kFill, 0xC0000001, "\x01\x02\x03\x04"},
                        {SparseImage::kData, 0x20000001, data}},
                       8}
               .Bytes(),
           64);
  EXPECT_EQ(sum.GetSparseExpandedSize(), uint64_t{0xE0000002} * 8);
  EXPECT_EQ(sum.GetVerifyCheckSum(), 20 + CalcCheckSum16(Span(data)));
}

TEST(UnsparseTest, FallsBackToThePlainSumAtAnUnknownChunk) {
  for (const SparseImage& image : {SparseImage{{{SparseImage::kGap, 1}, {0xCAC4, 0, "crc!"}}},
                                   SparseImage{{{SparseImage::kFill, 1, "abcd"}}, 8, true}}) {
    const RomUnitCheckSum sum = Sent(image.Bytes(), 16);
    EXPECT_EQ(sum.GetVerifyCheckSum(), sum.GetCheckSum());
    EXPECT_FALSE(sum.GetSparseExpandedSize());
  }
}

}  // namespace
}  // namespace burnkit
