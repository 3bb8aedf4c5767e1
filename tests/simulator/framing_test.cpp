#include "simulator/frames/framing.h"

#include <gtest/gtest.h>

#include "support/bytes.h"

namespace simulator {
namespace {

constexpr const char* kAliveRequest = "01 00 08 00 01 00 08 00";
constexpr const char* kAliveConfirm = "01 00 0C 00 01 00 09 00 54 24 24 54";

struct Golden {
  const char* name;
  Packet packet;
  const char* frame;
};

Packet Make(Packet::Content content, Protocol protocol, const char* local, const char* peer = "",
            std::uint16_t command = 0, std::uint16_t token = 0) {
  Packet packet;
  packet.content = content;
  packet.protocol = protocol;
  packet.command = command;
  packet.token = token;
  packet.local = Bytes(local);
  packet.peer = Bytes(peer);
  return packet;
}

Packet ToModem(unsigned modem, Packet packet) {
  packet.modem = modem;
  return packet;
}

Packet Through(const Tunnel& tunnel, const char* bytes) {
  Packet packet = Make(Packet::kTunnel, Protocol::kTst, bytes);
  packet.tunnel = tunnel;
  return packet;
}

const Golden kFromHost[] = {
    {"TST", Make(Packet::kModem, Protocol::kTst, kAliveRequest),
     "55 00 12 64 03 00 C8 00 01 00 08 00 00 00 01 00 08 00 01 00 08 00 E1"},
    {"TST with escapes",
     Make(Packet::kModem, Protocol::kTst, "01 00 0E 00 02 00 18 00 34 12 01 00 01 00",
          "04 00 01 00 00 00 00 00 55 5A A5 00"),
     "55 00 24 64 03 00 C8 00 01 00 0E 00 0C 00 01 00 0E 00 02 00 18 00 34 12 01 00 01 00 04 00 01 "
     "00 00 00 00 00 5A 01 5A 5A A5 00 41"},
    {"TST, fourth modem", ToModem(3, Make(Packet::kModem, Protocol::kTst, kAliveRequest)),
     "55 00 12 A2 03 00 C8 00 01 00 08 00 00 00 01 00 08 00 01 00 08 00 27"},
    {"TST, application processor", Make(Packet::kAp, Protocol::kTst, "07 00 08 00 00 00 00 00"),
     "55 00 0C 66 08 00 00 00 07 00 08 00 00 00 00 00 38"},
    {"TST, tunnel", Through({1, false}, "55 5A 01"), "55 00 03 D1 55 5A 01 89"},
    {"DHL", Make(Packet::kModem, Protocol::kDhl, kAliveRequest),
     "AC DB CF E5 40 01 1C 00 03 00 00 00 00 00 00 00 C8 00 00 00 01 00 00 00 08 00 00 00 01 00 08 "
     "00 01 00 08 00 00 FF 04 00 00 00 E6 5D"},
    {"DHL command", Make(Packet::kCommand, Protocol::kDhl, "02 03", "", 0x31),
     "AC DB CF E5 40 31 02 00 02 03 00 FF 04 00 00 00 05 00"},
    {"MIPC", Make(Packet::kModem, Protocol::kMipc, kAliveRequest, "", 0x6D, 1),
     "84 19 54 24 00 00 00 00 10 00 6D 00 01 00 18 00 00 01 08 00 01 00 08 00 01 00 08 00 00 00 00 "
     "00 02 01 01 00 09 00 00 00"},
    {"MIPC command", Make(Packet::kCommand, Protocol::kMipc, "19 40", "", 0x307, 4),
     "84 19 54 24 00 00 00 00 10 00 07 03 04 00 08 00 00 01 02 00 19 40 00 00"},
};

const Golden kToHost[] = {
    {"TST", Make(Packet::kModem, Protocol::kTst, kAliveConfirm),
     "55 00 21 60 00 00 00 00 00 00 00 00 00 03 C8 00 01 00 0C 00 00 00 00 00 01 00 0C 00 01 00 09 "
     "00 54 24 24 54 D7"},
    {"TST with escapes", ToModem(2, Make(Packet::kModem, Protocol::kTst, "55 A5 5A")),
     "55 00 18 B1 00 00 00 00 00 00 00 00 00 03 C8 00 01 00 03 00 00 00 00 00 55 5A 01 5A 5A 9F"},
    {"TST, application processor", Make(Packet::kAp, Protocol::kTst, "07 00 09 00 00 00 00 00"),
     "55 00 0D 60 08 00 00 00 07 00 09 00 00 00 00 00 3E"},
    {"TST, tunnel", Through({1, false}, "A5 5A 01"), "55 00 04 D9 A5 5A 01 76"},
    {"TST, trace", Make(Packet::kTrace, Protocol::kTst, "41 42"),
     "A5 0F 00 65 00 00 00 00 00 00 00 00 02 00 00 00 41 42 CE"},
    {"DHL", Make(Packet::kModem, Protocol::kDhl, kAliveConfirm),
     "AC CA 00 FF 28 00 AC DB CF E5 00 09 20 00 00 00 00 00 03 00 00 00 C8 00 00 00 01 00 00 00 0C "
     "00 00 00 01 00 0C 00 01 00 09 00 54 24 24 54"},
    {"MIPC", Make(Packet::kModem, Protocol::kMipc, kAliveConfirm),
     "84 19 54 24 00 00 00 00 10 00 6E 00 01 00 18 00 00 01 0C 00 01 00 0C 00 01 00 09 00 54 24 24 "
     "54 02 01 01 00 08 00 00 00"},
    {"MIPC command", Make(Packet::kCommand, Protocol::kMipc, "00 00 00 00", "", 0x302, 3),
     "84 19 54 24 00 00 00 00 10 00 02 03 03 00 08 00 00 01 04 00 00 00 00 00"},
};

TEST(Framing, ReadsWhatTheHostSends) {
  for (const Golden& golden : kFromHost) {
    SCOPED_TRACE(golden.name);
    const std::string frame = Bytes(golden.frame);
    const Cut cut = CutFrame(frame + Bytes("55"), FlowControl::kNone);
    ASSERT_EQ(cut.kind, Cut::kPacket);
    EXPECT_EQ(cut.size, frame.size());
    EXPECT_EQ(cut.packet.content, golden.packet.content);
    EXPECT_EQ(cut.packet.protocol, golden.packet.protocol);
    EXPECT_EQ(cut.packet.modem, golden.packet.modem);
    EXPECT_EQ(cut.packet.tunnel.value_or(Tunnel{}).modem,
              golden.packet.tunnel.value_or(Tunnel{}).modem);
    EXPECT_EQ(cut.packet.command, golden.packet.command);
    EXPECT_EQ(cut.packet.token, golden.packet.token);
    EXPECT_EQ(Hex(cut.packet.local), Hex(golden.packet.local));
    EXPECT_EQ(Hex(cut.packet.peer), Hex(golden.packet.peer));

    for (std::size_t size = 0; size < frame.size(); ++size) {
      EXPECT_EQ(CutFrame(frame.substr(0, size), FlowControl::kNone).kind, Cut::kIncomplete) << size;
    }
    std::string damaged = frame;
    damaged[damaged.size() / 2 + 1] ^= 2;
    if (golden.packet.content != Packet::kCommand) {
      EXPECT_NE(CutFrame(damaged + std::string(65536, 0), FlowControl::kNone).kind, Cut::kPacket);
    }
  }
}

TEST(Framing, WritesWhatTheHostExpects) {
  for (const Golden& golden : kToHost) {
    EXPECT_EQ(Hex(MakeFrame(golden.packet)), Hex(Bytes(golden.frame))) << golden.name;
  }
}

TEST(Framing, FindsFramesBehindOtherBytes) {
  struct Case {
    const char* bytes;
    Cut::Kind kind;
    std::size_t size;
  };
  for (const Case& c : {
           Case{"11 55", Cut::kFiller, 1}, Case{"AC DB CF E5 55", Cut::kFiller, 4},
           Case{"AC DB CF E5 AC DB", Cut::kFiller, 4},
           Case{"AC DB CF E5", Cut::kIncomplete, 0},  // a DHL frame may follow
           Case{"AC DB 55", Cut::kRubbish, 1}, Case{"00", Cut::kRubbish, 1},
           Case{"55 00 12 64 03 00 55", Cut::kRubbish, 1},  // the host began again
       }) {
    const Cut cut = CutFrame(Bytes(c.bytes), FlowControl::kNone);
    EXPECT_EQ(cut.kind, c.kind) << c.bytes;
    EXPECT_EQ(cut.size, c.size) << c.bytes;
  }
}

TEST(Framing, UndoesFlowControl) {
  struct Case {
    FlowControl flow_control;
    const char* plain;
    const char* sent;
  };
  for (const Case& c : {
           Case{FlowControl::kSoftware, "11 77 13 41", "77 01 77 03 77 02 41"},
           Case{FlowControl::kAdvanced, "11 77 13 41", "77 EE 77 88 77 EC 41"},
           Case{FlowControl::kTst, "55 00 11 77 11 00 00 00", "55 00 11 77 77 01 00 00 00"},
           Case{FlowControl::kTst, "55 5A 01 00 11 13 13 00", "55 5A 01 00 11 77 02 77 02 00"},
       }) {
    const std::string plain = Bytes(c.plain);
    const std::string sent = Bytes(c.sent);
    HostBytes bytes(sent, c.flow_control);
    EXPECT_EQ(Hex(bytes.Next(plain.size())), Hex(plain)) << c.sent;
    if (c.flow_control != FlowControl::kTst) {
      EXPECT_EQ(Hex(EscapeForFlowControl(plain, c.flow_control)), Hex(sent));
    }
  }
}

}  // namespace
}  // namespace simulator
