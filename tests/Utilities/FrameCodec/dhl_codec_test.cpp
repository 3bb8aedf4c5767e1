#include "Utilities/FrameCodec/dhl_codec.h"

#include <gtest/gtest.h>

#include "Utilities/FrameCodec/library_database.h"
#include "support/bytes.h"

namespace {

class DhlCodecTest : public testing::Test {
 protected:
  const HandleTrace trace_;
  const CVelkRequestDhlFrameEncoder encoder_{trace_, LibraryDatabase()};
  const CVelkConfirmDhlFrameDecoder decoder_{trace_, LibraryDatabase()};
  std::string frame_;
  PrimitiveMessage message_;
  std::string text_;
};

constexpr char kHeader[] = "00 00 00 00 03 00 00 00 C8 00 00 00 01 00 00 00 0C 00 02 00";
constexpr char kAlive[] = "01 00 0C 00 01 00 09 00 54 24 24 54";

TEST_F(DhlCodecTest, EncodesRequests) {
  ASSERT_TRUE(encoder_.Encode(0x64, {Bytes("01 00 08 00 01 00 08 00"), {}}, &frame_));
  EXPECT_EQ(Hex(frame_), Hex(Bytes("AC DB CF E5  40 01 1C 00"
                                   "03 00 00 00 00 00 00 00 C8 00 00 00 01 00 00 00 08 00 00 00"
                                   "01 00 08 00 01 00 08 00  00 FF 04 00 00 00 E6 5D")));
}

TEST_F(DhlCodecTest, RefusesWhatNoFrameHolds) {
  const std::string longest(0x10000 - 4 - 20, 'x');
  EXPECT_TRUE(encoder_.Encode(0, {longest, {}}, &frame_));
  EXPECT_FALSE(encoder_.Encode(0, {longest, "x"}, &frame_));
}

TEST_F(DhlCodecTest, EncodesCommands) {
  const std::string content = Bytes("01 02 03 04 05 06 07 08 09");
  EXPECT_EQ(Hex(MakeDhlCommand(0x32, content, false)),
            Hex(Bytes("AC DB CF E5  00 32 09 00") + content));
  EXPECT_EQ(Hex(MakeDhlCommand(0x32, content, true)),
            Hex(Bytes("AC DB CF E5  40 32 09 00") + content + Bytes("00 FF 04 00 00 00 2D 00")));
}

TEST_F(DhlCodecTest, DecodesWhatATargetSends) {
  const struct {
    const char* head;
    bool good;
  } cases[] = {
      {"00 09 22 00", true},
      {"20 09 22 00  AA BB CC 4B", true},  // the last byte is the head's sum
      {"20 09 22 00  AA BB CC 4C", false},
      {"21 09 25 00  AA BB CC 4F  02 EE EE", true},  // two bytes of options
      {"01 09 23 00  00", true},
      {"01 09 25 00  FF EE EE", false},
  };
  for (const auto& [head, good] : cases) {
    const std::string frame = Bytes(head) + Bytes(kHeader) + Bytes(kAlive) + "!?";
    EXPECT_EQ(decoder_.Decode(frame, &message_), good) << head;
    if (!good) continue;
    EXPECT_EQ(Hex(message_.local), Hex(Bytes(kAlive))) << head;
    EXPECT_EQ(message_.peer, "!?") << head;
    for (std::size_t length = 0; length < frame.size(); ++length) {
      EXPECT_FALSE(decoder_.Decode(frame.substr(0, length), &message_)) << head << ' ' << length;
    }
  }
}

TEST_F(DhlCodecTest, DecodesSystemTraces) {
  ASSERT_TRUE(decoder_.DecodeSysTrace(Bytes("00 03 08 00  00 00 11 22") + "hello", &text_));
  EXPECT_EQ(text_, "hello");
  ASSERT_TRUE(decoder_.DecodeSysTrace(Bytes("00 03 08 00  00 00 11 22"), &text_));
  EXPECT_EQ(text_, "");
  for (const char* frame : {"00 02 05 00  00 00 00 00 41", "00 03 05 00  01 00 00 00 41",
                            "00 03 03 00  00 00 00", "00 03", "20 03 05 00  00 00 00 00 41"}) {
    EXPECT_FALSE(decoder_.DecodeSysTrace(Bytes(frame), &text_)) << frame;
  }
}

}  // namespace
