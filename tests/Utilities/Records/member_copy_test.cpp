#include "Utilities/Records/member_copy.h"

#include <gtest/gtest.h>

#include <cstring>

#include "support/rf_messages.h"
#include "support/rf_records.h"

namespace {

using records::RecordOf;

class MemberCopyTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_NE(database_, nullptr); }

  MessageLayout Layout(const char* struct_name, MsgLogEntry* log = nullptr) const {
    return {*database_, struct_name, trace_, log};
  }
  bool Fill(const RssiCmd& cmd, MsgLogEntry* log = nullptr) {
    return FillMembers(Layout("FT_ERF_TEST_REQ", log), Bytes(), "param.rssiRxParam", RecordOf(&cmd),
                       &cmd);
  }
  std::span<char> Bytes() { return {reinterpret_cast<char*>(&message_), sizeof message_}; }

  const CVelkDbParser::Pointer database_ = LoadRfMessages();
  const HandleTrace trace_;
  modem::FT_ERF_TEST_REQ message_{};
  const RssiCmd cmd_{.band = 7,
                     .num_freq = 2,
                     .dl_freq = {100, 200, 300, 400},
                     .gain = {{-1, 2}, {3, -400}},
                     .path = {{true, {1, 2, 3, 4}}, {false, {5, 6, 7, 8}}},
                     .reserved = 99,
                     .user = nullptr};
};

TEST_F(MemberCopyTest, FillsAMessageByTheNamesOfItsMembers) {
  ASSERT_TRUE(Fill(cmd_));
  const modem::RssiParam& param = message_.param.rssiRxParam;
  EXPECT_EQ(param.band, 7);
  EXPECT_EQ(param.num_freq, 2);
  EXPECT_EQ(param.dl_freq[1], 200);
  EXPECT_EQ(param.dl_freq[2], 0) << "only num_freq of them";
  EXPECT_EQ(param.gain[0][0], -1);
  EXPECT_EQ(param.gain[1][1], -400);
  EXPECT_EQ(param.path[0].on, 1);
  EXPECT_EQ(param.path[1].key[3], 8);

  RssiCmd read{};
  ASSERT_TRUE(
      GetMembers(Layout("FT_ERF_TEST_REQ"), Bytes(), "param.rssiRxParam", RecordOf(&read), &read));
  EXPECT_EQ(read.band, 7);
  EXPECT_EQ(read.gain[1][1], -400);
  EXPECT_TRUE(read.path[0].on);
  EXPECT_EQ(read.path[1].key[3], 8);
}

TEST_F(MemberCopyTest, RefusesValuesThatDoNotFit) {
  RssiCmd cmd = cmd_;
  cmd.band = 300;  // the message has a byte for it
  EXPECT_FALSE(Fill(cmd));
  EXPECT_EQ(message_.param.rssiRxParam.band, 0);
  EXPECT_EQ(message_.param.rssiRxParam.num_freq, 2) << "the others are filled";
}

TEST_F(MemberCopyTest, ChangesNoValueOnItsWayIntoANarrowerMember) {
  constexpr struct {
    const char* path;
    std::int32_t value;
    bool fits;
  } kCases[] = {
      {"param.rssiRxParam.band", 255, true},
      {"param.rssiRxParam.band", -128, true},
      {"param.rssiRxParam.band", -129, false},
      {"param.rssiRxParam.gain[0][0]", -32768, true},
      {"param.rssiRxParam.gain[0][0]", -40000, false},
      {"param.rssiRxParam.gain[0][0]", 32768, false},
  };
  for (const auto& [path, value, fits] : kCases) {
    EXPECT_EQ(
        FillMemberField(Layout("FT_ERF_TEST_REQ"), Bytes(), NumberAt<std::int32_t>(path), &value),
        fits)
        << path << " " << value;
  }
  const float real = 1;
  EXPECT_FALSE(FillMemberField(Layout("FT_ERF_TEST_REQ"), Bytes(), NumberAt<float>("type"), &real));
}

TEST_F(MemberCopyTest, StaysInsideOfArrays) {
  RssiCmd cmd = cmd_;
  cmd.num_freq = 200;
  ASSERT_TRUE(Fill(cmd));
  EXPECT_EQ(message_.param.rssiRxParam.dl_freq[3], 400);
  EXPECT_EQ(message_.param.rssiRxParam.gain[0][0], -1);

  // The target counts more values than the record holds, and has wider ones.
  modem::ERfTestResultRSSI target{200, {-512, 5, 6, 7}};
  RssiResult result{};
  EXPECT_TRUE(GetMembers(Layout("ERfTestResultRSSI"),
                         {reinterpret_cast<char*>(&target), sizeof target}, {}, RecordOf(&result),
                         &result));
  EXPECT_EQ(result.rssi[0], -512);
  EXPECT_EQ(result.rssi[2], 6);
}

TEST_F(MemberCopyTest, MissesElementsThatTheTargetHasNoRoomFor) {
  struct {
    std::uint8_t num_freq;
    std::uint16_t dl_freq[5];  // the message has four
  } cmd{};
  const records::Member members[2] = {
      {"num_freq", 0, 1, records::Kind::kUnsigned, 0, {}, nullptr, nullptr},
      {"dl_freq", 2, 2, records::Kind::kUnsigned, 1, {5}, nullptr, &members[0]}};
  const auto fill = [&](std::uint8_t count) {
    cmd.num_freq = count;
    return FillMembers(Layout("FT_ERF_TEST_REQ"), Bytes(), "param.rssiRxParam",
                       {"Cmd", sizeof cmd, false, members}, &cmd);
  };
  EXPECT_TRUE(fill(4));
  EXPECT_FALSE(fill(5));
}

TEST_F(MemberCopyTest, ReadsNothingBeyondAShortMessage) {
  ASSERT_TRUE(Fill(cmd_));
  for (std::size_t length = 0; length < offsetof(modem::FT_ERF_TEST_REQ, param) + 20; ++length) {
    const std::string cut(Bytes().data(), length);  // on the heap, where a sanitizer watches
    RssiCmd read{};
    EXPECT_FALSE(
        GetMembers(Layout("FT_ERF_TEST_REQ"), cut, "param.rssiRxParam", RecordOf(&read), &read));
  }
}

TEST_F(MemberCopyTest, CopiesNumbersByPath) {
  std::uint32_t value = 17;
  EXPECT_TRUE(
      FillMemberField(Layout("FT_ERF_TEST_REQ"), Bytes(), NumberAt<std::uint32_t>("type"), &value));
  EXPECT_EQ(message_.type, 17u);
  message_.param.rssiRxParam.gain[0][1] = -3;
  std::int32_t gain = 0;
  const auto at = NumberAt<std::int32_t>("param.rssiRxParam.gain[0][1]");
  EXPECT_TRUE(GetMemberField(Layout("FT_ERF_TEST_REQ"), Bytes(), at, &gain));
  EXPECT_EQ(gain, -3);
  for (const char* path :
       {"no_such", "param", "param.rssiRxParam.gain", "param.rssiRxParam.gain[2][0]"}) {
    EXPECT_FALSE(
        GetMemberField(Layout("FT_ERF_TEST_REQ"), Bytes(), NumberAt<std::int32_t>(path), &gain))
        << path;
  }
  EXPECT_FALSE(GetMemberField(Layout("no_such"), Bytes(), NumberAt<std::int32_t>("type"), &gain));
}

TEST_F(MemberCopyTest, TellsTheMessageLogAllButSecrets) {
  MsgLogEntry log("FT_ERF_TEST_REQ");
  ASSERT_TRUE(Fill(cmd_, &log));
  const std::string text = log.ToString(1);
  EXPECT_NE(text.find("-400"), text.npos) << text;
  EXPECT_NE(text.find("(secret)"), text.npos) << text;
}

}  // namespace
