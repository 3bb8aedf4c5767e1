#include "simulator/target.h"

#include <gtest/gtest.h>
#include <snappy.h>

#include "messages/modem/baseband.h"
#include "messages/modem/nvram.h"
#include "messages/modem/utility.h"
#include "messages/modem/version.h"
#include "simulator/host.h"

namespace simulator {
namespace {

using namespace std::chrono_literals;

constexpr int kSoon = 20;  // for what must not come

constexpr const char* kTstAlive =
    "55 00 12 64 03 00 C8 00 01 00 08 00 00 00 01 00 08 00 01 00 08 00 E1";
constexpr const char* kTstAliveAnswer =
    "55 00 21 60 00 00 00 00 00 00 00 00 00 03 C8 00 01 00 0C 00 00 00 00 00 01 00 0C 00 01 00 09 "
    "00 54 24 24 54 D7";
constexpr const char* kDhlAlive =
    "AC DB CF E5 40 01 1C 00 03 00 00 00 00 00 00 00 C8 00 00 00 01 00 00 00 08 00 00 00 01 00 08 "
    "00 01 00 08 00 00 FF 04 00 00 00 E6 5D";
constexpr const char* kDhlAliveAnswer =
    "AC CA 00 FF 28 00 AC DB CF E5 00 09 20 00 00 00 00 00 03 00 00 00 C8 00 00 00 01 00 00 00 0C "
    "00 00 00 01 00 0C 00 01 00 09 00 54 24 24 54";
constexpr const char* kMipcAlive =
    "84 19 54 24 00 00 00 00 10 00 6D 00 01 00 18 00 00 01 08 00 01 00 08 00 01 00 08 00 00 00 00 "
    "00 02 01 01 00 09 00 00 00";
constexpr const char* kMipcAliveAnswer =
    "84 19 54 24 00 00 00 00 10 00 6E 00 01 00 18 00 00 01 0C 00 01 00 0C 00 01 00 09 00 54 24 24 "
    "54 02 01 01 00 08 00 00 00";

// What a host says first, as bytes.
TEST(Target, ConversesInEachProtocol) {
  struct Line {
    const char* sent;
    const char* received;
  };
  const Line lines[] = {
      {"AC DB CF E5 AC DB CF E5 11", ""},
      {kTstAlive, kTstAliveAnswer},
      {kDhlAlive, kDhlAliveAnswer},
      {"84 19 54 24 00 00 00 00 10 00 01 03 03 00 28 00 00 01 04 00 02 00 00 00 01 01 05 00 56 45 "
       "4C 4B 00 00 00 00 00 00 00 00 02 01 01 00 01 00 00 00 03 01 01 00 01 00 00 00",
       "84 19 54 24 00 00 00 00 10 00 02 03 03 00 08 00 00 01 04 00 00 00 00 00"},
      {kMipcAlive, kMipcAliveAnswer},
  };
  Target target;
  Host host(target.Device());
  for (const Line& line : lines) {
    host.Write(Bytes(line.sent));
    const std::string expected = Bytes(line.received);
    EXPECT_EQ(Hex(host.Read(expected.size())), Hex(expected)) << line.sent;
  }
  EXPECT_EQ(target.Requests().size(), 3u);
  EXPECT_EQ(target.Rubbish(), 0u);
}

TEST(Target, UnderstandsOneProtocolWhenTold) {
  Target target({.protocol = Protocol::kDhl});
  Host host(target.Device());
  host.Write(Bytes(kTstAlive) + Bytes(kDhlAlive));
  EXPECT_EQ(Hex(host.Read(46)), Hex(Bytes(kDhlAliveAnswer)));
  EXPECT_EQ(target.Rubbish(), Bytes(kTstAlive).size());
}

std::string TunnelFrame(int channel, std::string_view bytes, std::size_t length) {
  std::string frame{0x55, static_cast<char>(length >> 8), static_cast<char>(length),
                    static_cast<char>(channel)};
  frame += bytes;
  char checksum = 0;
  for (const char byte : frame) checksum ^= byte;
  return frame + checksum;
}

TEST(Target, AnswersThroughTheTunnelOfTheRequest) {
  Target target;
  Host host(target.Device());
  const std::string request = Bytes(kTstAlive);
  const std::string answer = Bytes(kTstAliveAnswer);
  host.Write(TunnelFrame(0xD1, request, request.size()));
  const std::string plain = TunnelFrame(0xD9, answer, answer.size() + 1);
  EXPECT_EQ(Hex(host.Read(plain.size())), Hex(plain));

  std::string packed_request;
  std::string packed_answer;
  snappy::Compress(request.data(), request.size(), &packed_request);
  snappy::Compress(answer.data(), answer.size(), &packed_answer);
  host.Write(TunnelFrame(0xF1, packed_request, packed_request.size()));
  const std::string packed = TunnelFrame(0xF9, packed_answer, packed_answer.size() + 1);
  EXPECT_EQ(Hex(host.Read(packed.size())), Hex(packed));
}

TEST(Target, RemembersLikeAPhone) {
  Target target;
  Host host(target.Device());
  host.Ask(4, modem::FT_REG_WRITE{{}, 0x80000055, 0xA55A});
  EXPECT_EQ(host.Answer<modem::FT_REG_WRITE_CNF>().header.id, 5);
  host.Ask(2, modem::FT_REG_READ{{}, 0x80000055});
  EXPECT_EQ(host.Answer<modem::FT_REG_READ_CNF>().value, 0xA55A);
  host.Ask(63, modem::FT_PMIC_REG_READ{{}, 0x80000055});
  EXPECT_EQ(host.Answer<modem::FT_PMIC_REG_READ_CNF>().value, 0);

  host.Ask(22, modem::FT_NVRAM_READ_REQ{{}, 7, 1, 0, {}});
  EXPECT_NE(host.Answer<modem::FT_NVRAM_READ_CNF>().status, 0);
  host.Ask(24, modem::FT_NVRAM_WRITE_REQ{{}, 7, 1, 1, 0}, 1, "record");
  EXPECT_EQ(host.Answer<modem::FT_NVRAM_WRITE_CNF>().status, 0);
  host.Ask(22, modem::FT_NVRAM_READ_REQ{{}, 7, 1, 0, {}});
  EXPECT_TRUE(host.Answer().ends_with("record"));
}

TEST(Target, SaysWhatItKnows) {
  Target target;
  Host host(target.Device());
  const auto knows = [&](std::uint32_t message, std::uint32_t code) {
    modem::FT_UTILITY_COMMAND_REQ request{};
    request.cmd.CheckIfFuncExist = {message, code};
    host.Ask(14, request);
    return host.Answer<modem::FT_UTILITY_COMMAND_CNF>().status == 0;
  };
  EXPECT_TRUE(knows(123, 0));
  EXPECT_TRUE(knows(14, 30));
  EXPECT_FALSE(knows(14, 1));
  EXPECT_FALSE(knows(71, 17));
  target.With([](Phone& phone) {
    phone.unknown_requests.insert(123);
    phone.more_commands.insert({71, 17});
  });
  EXPECT_FALSE(knows(123, 0));
  EXPECT_TRUE(knows(71, 17));
}

TEST(Target, AnswersByScript) {
  Target target;
  Host host(target.Device());
  target.On(3).Set("value", 1).Then().Set("value", 2).Set("status", 3);
  for (const int value : {1, 2, 2}) {
    host.Ask(2, modem::FT_REG_READ{{}, 5}, 77);
    const auto answer = host.Answer<modem::FT_REG_READ_CNF>();
    EXPECT_EQ(answer.value, value);
    EXPECT_EQ(answer.header.token, 77);
  }
  EXPECT_EQ(target.WaitForRequest(2, {}, 3).Get("addr"), 5);

  target.On(15, 7).Result(0x99).Peer("FT_REG_READ", {{"addr", 0x11223344}}).Also().Silent();
  modem::FT_UTILITY_COMMAND_REQ request{};
  for (const std::uint32_t type : {7, 13}) {
    request.type = type;
    host.Ask(14, request);
    const std::string answer = host.Answer();
    EXPECT_EQ(answer.ends_with(Bytes("44 33 22 11")), type == 7);
    EXPECT_EQ(answer[12], type == 7 ? '\x99' : '\5');
  }

  target.On(3).Do([](const Message& asked, Answer& answer) {
    answer.message.Set("value", asked.Get("addr") + 1);
  });
  host.Ask(2, modem::FT_REG_READ{{}, 5});
  EXPECT_EQ(host.Answer<modem::FT_REG_READ_CNF>().value, 6);

  EXPECT_THROW(target.On(3).Set("valeu", 1), std::invalid_argument);
  EXPECT_THROW(target.On(3).Set("status", 256), std::invalid_argument);
  EXPECT_THROW(target.On(11), std::invalid_argument);
}

TEST(Target, Misbehaves) {
  Target target;
  Host host(target.Device());
  const auto ask = [&] { host.Ask(2, modem::FT_REG_READ{{}, 5}, 77); };
  const std::size_t whole = sizeof(modem::FT_REG_READ_CNF);

  target.On(3).Silent();
  ask();
  target.WaitForRequest(2);
  EXPECT_EQ(host.Answer(kSoon), "");

  target.On(3).Twice().After(1ms);
  ask();
  EXPECT_EQ(host.Answer().size(), whole);
  EXPECT_EQ(host.Answer().size(), whole);

  target.On(3).WithToken(78).CutMessage(9);
  ask();
  const std::string cut = host.Answer();
  EXPECT_EQ(cut.size(), 9u);
  EXPECT_EQ(cut[4], 78);

  target.On(3).BadChecksum();
  ask();
  EXPECT_EQ(host.Answer(), "");

  target.On(3).ClaimLength(0xFFFF);
  ask();
  EXPECT_EQ(Hex(host.Read(22).substr(18)), "FF FF FF FF ");
  host.Read(100, kSoon);

  target.On(3).InPieces(5);
  ask();
  EXPECT_EQ(host.Answer().size(), whole);

  target.On(3).CutFrame(20);
  ask();
  EXPECT_EQ(host.Read(20).size(), 20u);
  EXPECT_EQ(host.Read(1, kSoon), "");

  target.On(3).HangUp();
  ask();
  EXPECT_EQ(host.Read(1), "");
  EXPECT_NE(access(target.Device().c_str(), F_OK), 0);
  target.ComeBack();
  target.On(3);
  Host again(target.Device());
  again.Ask(2, modem::FT_REG_READ{{}, 5});
  EXPECT_EQ(again.Answer().size(), whole);
}

// As a memory dump does it.
TEST(Target, LeavesCommandsToTheTest) {
  Target target;
  target.OnCommand([](const Packet& command) {
    Packet answer = command;
    answer.command = 0;
    answer.local += "data";
    return std::vector{answer};
  });
  Host host(target.Device());
  host.Write(Bytes("AC DB CF E5 00 31 02 00 02 03"));
  EXPECT_EQ(Hex(host.Read(20)), "AC CA 00 FF 0E 00 AC DB CF E5 00 00 06 00 02 03 64 61 74 61 ");
}

TEST(Target, ReadsFilesForMipcCommands) {
  Target target;
  target.With([](Phone& phone) { phone.files["/a"] = "0123456789"; });
  Host host(target.Device());
  // Five bytes from the third on.
  std::string request = Bytes("84 19 54 24 00 00 00 00 10 00 73 00 09 00 98 00 00 01 8C 00") +
                        Bytes("02 00 00 00 02 00 00 00 05 00") + "/a";
  request.resize(16 + 4 + 140);
  char checksum = 0;
  for (std::size_t i = 16; i < request.size(); ++i) checksum ^= request[i];
  request += Bytes("02 01 01 00") + checksum + std::string(3, '\0');
  host.Write(request);
  const std::string answer = host.Read(16 + 8 + 24 + 8);
  EXPECT_EQ(Hex(answer.substr(8, 8)), "10 00 74 00 09 00 28 00 ");
  EXPECT_EQ(Hex(answer.substr(16, 8)), "00 01 04 00 00 00 00 00 ");
  EXPECT_EQ(Hex(answer.substr(24, 12)), "00 01 0D 00 02 00 00 00 00 00 00 00 ");
  EXPECT_EQ(answer.substr(36, 5), "23456");
}

TEST(Target, SpeaksUnasked) {
  Target target;
  Host host(target.Device());
  host.Write(Bytes(kTstAlive));
  host.Answer();
  target.Trace("AB");
  EXPECT_EQ(Hex(host.Read(19)), "A5 0F 00 65 00 00 00 00 00 00 00 00 02 00 00 00 41 42 CE ");
  Message notice;
  notice.local.resize(16);
  notice.SetHeader(112, 0);
  notice.Set("status", 2);
  target.Send(notice);
  EXPECT_EQ(Hex(host.Answer()), "01 00 10 00 00 00 70 00 00 00 00 00 02 00 00 00 ");
}

TEST(TargetThreads, GivesHeldAnswersInAnyOrder) {
  Target target;
  Host host(target.Device());
  target.Hold();
  for (std::uint16_t token = 1; token <= 8; ++token) {
    host.Ask(2, modem::FT_REG_READ{{}, token}, token);
  }
  target.WaitForRequest(2, {}, 8);
  target.Release(Target::Order::kReversed);
  for (std::uint16_t token = 8; token >= 1; --token) {
    EXPECT_EQ(host.Answer<modem::FT_REG_READ_CNF>().header.token, token);
  }
}

}  // namespace
}  // namespace simulator
