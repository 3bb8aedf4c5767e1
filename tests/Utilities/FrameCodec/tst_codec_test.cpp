#include "Utilities/FrameCodec/tst_codec.h"

#include <gtest/gtest.h>

#include "Utilities/FrameCodec/library_database.h"
#include "support/bytes.h"

namespace {

class TstCodecTest : public testing::Test {
 protected:
  const HandleTrace trace_;
  const CVelkRequestTstFrameEncoder encoder_{trace_, LibraryDatabase()};
  const CVelkConfirmTstFrameDecoder decoder_{trace_, LibraryDatabase()};
  std::string frame_;
};

// A frame as the engine's parser hands it on, around a payload.
std::string Received(std::uint8_t channel, const std::string& payload) {
  return std::string("\x55\0\0", 3) + static_cast<char>(channel) + payload + '\0';
}

TEST_F(TstCodecTest, EncodesRequests) {
  const std::string alive = Bytes("01 00 08 00 01 00 08 00");
  ASSERT_TRUE(encoder_.Encode(0x64, {alive, {}}, &frame_));
  EXPECT_EQ(Hex(frame_), Hex(Bytes("55 00 12 64  03 00 C8 00 01 00 08 00 00 00"
                                   "01 00 08 00 01 00 08 00  E1")));

  // Start and escape bytes are escaped wherever they stand.
  const std::string local = Bytes("01 00 0E 00 02 00 18 00 34 12 01 00 01 00");
  const std::string peer = Bytes("04 00 01 00 00 00 00 00 55 5A A5 00");
  ASSERT_TRUE(encoder_.Encode(0x64, {local, peer}, &frame_));
  EXPECT_EQ(Hex(frame_), Hex(Bytes("55 00 24 64 03 00 C8 00 01 00 0E 00 0C 00"
                                   "01 00 0E 00 02 00 18 00 34 12 01 00 01 00"
                                   "04 00 01 00 00 00 00 00 5A 01 5A 5A A5 00 41")));
}

TEST_F(TstCodecTest, EncodesForTheApplicationProcessor) {
  ASSERT_TRUE(encoder_.Encode(kTstToAp, {Bytes("01 00 08 00"), Bytes("AA")}, &frame_));
  EXPECT_EQ(Hex(frame_), Hex(Bytes("55 00 09 66  04 00 01 00  01 00 08 00 AA  9C")));
}

TEST_F(TstCodecTest, LeavesTunnelledDataAsTheyAre) {
  ASSERT_TRUE(CVelkTstFrameEncoder::EncodeTunnelFrame(0xD0, Bytes("55 5A 01"), &frame_));
  EXPECT_EQ(Hex(frame_), Hex(Bytes("55 00 03 D0  55 5A 01  88")));
}

TEST_F(TstCodecTest, RefusesWhatNoFrameHolds) {
  const std::size_t header = 10;
  const std::string longest(0xFFFF - header, 'x');
  EXPECT_TRUE(encoder_.Encode(0x64, {longest, {}}, &frame_));
  EXPECT_FALSE(encoder_.Encode(0x64, {longest, "x"}, &frame_));
  EXPECT_TRUE(encoder_.Encode(kTstToAp, {longest, "123456"}, &frame_));
  EXPECT_FALSE(encoder_.Encode(kTstToAp, {longest, "1234567"}, &frame_));
  EXPECT_FALSE(CVelkTstFrameEncoder::EncodeTunnelFrame(0xD0, std::string(0x10000, 'x'), &frame_));
}

TEST_F(TstCodecTest, DecodesWhatATargetSends) {
  const CVelkConfirmTstFrameEncoder target(trace_, LibraryDatabase());
  const std::string alive = Bytes("01 00 0C 00 01 00 09 00 54 24 24 54");
  ASSERT_TRUE(target.Encode(0x60, {alive, {}}, &frame_));
  EXPECT_EQ(frame_.substr(0, 4), Bytes("55 00 21 60"));
  EXPECT_EQ(frame_.size(), 37u);

  PrimitiveMessage message;
  ASSERT_TRUE(decoder_.Decode(frame_, &message));
  EXPECT_EQ(message.local, alive);
  EXPECT_TRUE(message.peer.empty());
}

TEST_F(TstCodecTest, RefusesEveryCutAndEveryLengthThatIsTooLong) {
  const std::string header = Bytes("00 00 00 00 00 00 00 00 03 00 C8 00 01 00");
  const std::string payload = header + Bytes("04 00 02 00 00 00") + "partsX";
  PrimitiveMessage message;
  const std::string whole = Received(0x60, payload);  // the message is a view of it
  ASSERT_TRUE(decoder_.Decode(whole, &message));
  EXPECT_EQ(message.local, "part");
  EXPECT_EQ(message.peer, "sX");
  for (std::size_t length = 0; length < payload.size(); ++length) {
    EXPECT_FALSE(decoder_.Decode(Received(0x60, payload.substr(0, length)), &message)) << length;
  }
  for (const std::size_t place : {header.size(), header.size() + 2}) {
    std::string damaged = payload;
    damaged.replace(place, 2, "\xFF\xFF");
    EXPECT_FALSE(decoder_.Decode(Received(0x60, damaged), &message)) << place;
  }
}

TEST_F(TstCodecTest, ChecksTheLengthsOfTheApplicationProcessor) {
  const CVelkApConfirmTstFrameDecoder decoder(trace_);
  const std::string payload = Bytes("04 00 02 00") + "partsX";
  PrimitiveMessage message;
  for (std::size_t length = 0; length <= payload.size(); ++length) {
    EXPECT_EQ(decoder.Decode(Received(0x60, payload.substr(0, length)), &message),
              length == payload.size());
  }
}

TEST_F(TstCodecTest, DecodesSystemTraces) {
  const std::string head = Bytes("00 00 00 00 00 00 00 00");
  std::string text;
  ASSERT_TRUE(
      decoder_.DecodeSysTrace(Received(0x65, head + Bytes("05 00 00 00") + "hello, all"), &text));
  EXPECT_EQ(text, "hello");
  // A length beyond the frame gives what is there.
  ASSERT_TRUE(
      decoder_.DecodeSysTrace(Received(0x65, head + Bytes("FF FF 00 00") + "hello"), &text));
  EXPECT_EQ(text, "hello");
  ASSERT_TRUE(decoder_.DecodeSysTrace(
      Received(0x65, head + Bytes("FF FF 00 00") + std::string(3000, 'x')), &text));
  EXPECT_EQ(text.size(), 2047u);
  EXPECT_FALSE(decoder_.DecodeSysTrace(Received(0x65, head), &text));
}

TEST_F(TstCodecTest, NeedsItsHeaderInTheDatabase) {
  const auto other = CVelkDbParser::LoadFromBuffer(
      "<?xml version=\"1.0\"?><DB version=\"1.0.0.0\"><struct "
      "name=\"tst_inject_primitive_header_struct\""
      " size=\"1\"></struct></DB>");
  ASSERT_NE(other, nullptr);
  EXPECT_FALSE(CVelkRequestTstFrameEncoder(trace_, *other).IsBound());
  EXPECT_FALSE(CVelkConfirmTstFrameDecoder(trace_, *other).IsBound());
}

}  // namespace
