#include "Utilities/FrameCodec/mipc_codec.h"

#include <gtest/gtest.h>

#include "Utilities/FrameCodec/mipc_tlv.h"
#include "support/bytes.h"

namespace {

class MipcCodecTest : public testing::Test {
 protected:
  const HandleTrace trace_;
  const CVelkRequestMipcFrameEncoder encoder_{trace_};
  const CVelkConfirmMipcFrameDecoder decoder_{trace_};
  std::string frame_;
  PrimitiveMessage message_;
};

const std::string kRequest = Bytes("01 00 08 00 01 00 08 00");

TEST_F(MipcCodecTest, EncodesRequests) {
  ASSERT_TRUE(encoder_.Encode(0x64, {kRequest, {}}, &frame_));
  EXPECT_EQ(Hex(frame_), Hex(Bytes("84 19 54 24 00 00 00 00 10 00 6D 00 01 00 18 00"
                                   "00 01 08 00 01 00 08 00 01 00 08 00 00 00 00 00"
                                   "02 01 01 00 09 00 00 00")));
  ASSERT_TRUE(encoder_.Encode(0x64, {kRequest, Bytes("AA")}, &frame_));
  EXPECT_EQ(Hex(frame_.substr(32)), Hex(Bytes("01 01 01 00 AA 00 00 00  02 01 01 00 A2 00 00 00")));
}

TEST_F(MipcCodecTest, RefusesWhatNoMessageHolds) {
  const std::size_t most = 0xFFF8 - 8 - 4;  // beside the checksum
  EXPECT_TRUE(encoder_.Encode(0, {std::string(most, 'x'), {}}, &frame_));
  EXPECT_FALSE(encoder_.Encode(0, {std::string(most + 1, 'x'), {}}, &frame_));
  EXPECT_FALSE(encoder_.Encode(0, {{}, {}}, &frame_));
}

TEST_F(MipcCodecTest, DecodesWhatATargetSends) {
  const std::string confirm = Bytes(
      "84 19 54 24 00 00 00 00 10 00 6E 00 01 00 18 00"
      "00 01 0C 00 01 00 0C 00 01 00 09 00 54 24 24 54  02 01 01 00 08 00 00 00");
  ASSERT_TRUE(decoder_.Decode(confirm, &message_));
  EXPECT_EQ(Hex(message_.local), Hex(Bytes("01 00 0C 00 01 00 09 00 54 24 24 54")));
  EXPECT_TRUE(message_.peer.empty());

  for (std::size_t length = 0; length < confirm.size(); ++length) {
    std::string cut = confirm.substr(0, length);
    EXPECT_FALSE(decoder_.Decode(cut, &message_)) << length;
    // Nor when the header knows of the cut, but for one between two items.
    if (length < 16 || length == 16 || length == 32 || length >= 37) continue;
    cut[14] = static_cast<char>(length - 16);
    EXPECT_FALSE(decoder_.Decode(cut, &message_)) << length;
  }
  for (std::size_t place = 16; place < 37; ++place) {
    std::string damaged = confirm;
    damaged[place] ^= 0x10;
    if (place == 32 || place == 33) damaged[28] ^= 1;  // a checksum counts, whatever its type
    EXPECT_FALSE(decoder_.Decode(damaged, &message_)) << place;
  }
}

TEST_F(MipcCodecTest, DecodesInAnyOrderAndWithoutChecksum) {
  ASSERT_TRUE(BuildMipcCommandMessage(
      0x6E, 7, {{MipcTlvItem::kPeer, "peer"}, {MipcTlvItem::kLocal, "local"}}, &frame_));
  ASSERT_TRUE(decoder_.Decode(frame_, &message_));
  EXPECT_EQ(message_.local, "local");
  EXPECT_EQ(message_.peer, "peer");

  frame_.resize(frame_.size() - 8);
  frame_[14] -= 8;
  EXPECT_TRUE(decoder_.Decode(frame_, &message_));
  frame_[16] ^= 0x10;
  EXPECT_FALSE(decoder_.Decode(frame_, &message_)) << "a part must not just be missing";
}

TEST_F(MipcCodecTest, DecodesSystemTraces) {
  std::string text;
  ASSERT_TRUE(BuildMipcCommandMessage(0x4019, 0, {{MipcTlvItem::kLocal, "hello"}}, &frame_));
  ASSERT_TRUE(decoder_.DecodeSysTrace(frame_, &text));
  EXPECT_EQ(text, "hello");
  ASSERT_TRUE(BuildMipcCommandMessage(0x4019, 0, {{MipcTlvItem::kPeer, "hello"}}, &frame_));
  EXPECT_FALSE(decoder_.DecodeSysTrace(frame_, &text));
  EXPECT_FALSE(decoder_.DecodeSysTrace(frame_.substr(0, 16), &text));
}

}  // namespace
