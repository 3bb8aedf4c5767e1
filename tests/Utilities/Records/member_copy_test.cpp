#include "Utilities/Records/member_copy.h"

#include <gtest/gtest.h>

#include <cstring>

#include "CommonUtility/msg_log_entry.h"
#include "support/rf_messages.h"
#include "support/rf_records.h"

namespace {

using enum Copied;
constexpr char kParam[] = "param.rssiRxParam";

class MemberCopyTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_NE(database_, nullptr); }

  MessageLayout Layout(MemberRules rules = {}, const char* struct_name = "FT_ERF_TEST_REQ") const {
    return {*database_, struct_name, trace_, nullptr, false, rules};
  }
  Copied Fill(const RssiCmd& cmd, MemberRules rules = {}) { return Fill(kParam, cmd, rules); }
  Copied Fill(std::string_view path, const Source& source, MemberRules rules = {}) {
    return FillMembers(Layout(rules), Bytes(), path, source);
  }
  Copied Get(std::string_view path, const Destination& destination, MemberRules rules = {}) {
    return GetMembers(Layout(rules), Bytes(), path, destination);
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
  ASSERT_EQ(Fill(cmd_), kAll);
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
  ASSERT_EQ(Get(kParam, &read), kAll);
  EXPECT_EQ(read.band, 7);
  EXPECT_EQ(read.gain[1][1], -400);
  EXPECT_TRUE(read.path[0].on);
  EXPECT_EQ(read.path[1].key[3], 8);
}

TEST_F(MemberCopyTest, RefusesValuesThatDoNotFit) {
  RssiCmd cmd = cmd_;
  cmd.band = 300;  // the message has a byte for it
  EXPECT_EQ(Fill(cmd), kNotAll);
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
    EXPECT_EQ(Fill(path, value), fits ? kAll : kNotAll) << path << " " << value;
  }
  EXPECT_EQ(Fill("type", 1.0f), kNotAll);
}

TEST_F(MemberCopyTest, RefusesACountBeyondItsArrayUnlessItIsCapped) {
  RssiCmd cmd = cmd_;
  cmd.num_freq = 200;
  EXPECT_EQ(Fill(cmd), kBadCount);
  RssiCmd read{};
  EXPECT_EQ(Get(kParam, &read), kBadCount);
  EXPECT_EQ(read.num_freq, 0u) << "a caller may loop over it all the same";

  records::Member members[2] = {records::kRssiCmd[1], records::kRssiCmd[2]};
  members[1].count = &members[0];
  members[1].marks = records::kCapped;
  const records::Record capped{"Capped", sizeof cmd, false, members};
  EXPECT_EQ(FillMembers(Layout(), Bytes(), kParam, Values(capped, &cmd)), kAll);
  EXPECT_EQ(message_.param.rssiRxParam.num_freq, 200);
  EXPECT_EQ(GetMembers(Layout(), Bytes(), kParam, Values(capped, &read)), kAll);
  EXPECT_EQ(read.num_freq, 4u);
  EXPECT_EQ(read.dl_freq[3], 400);
}

TEST_F(MemberCopyTest, SkipsOnlyWhatTheDatabaseLacks) {
  MessageLayout layout{*database_, "FT_ERF_TEST_REQ", trace_, nullptr, true};
  const auto fill = [&](std::string_view path, const Source& source, std::size_t length = 76) {
    return FillMembers(layout, Bytes().first(length), path, source);
  };
  EXPECT_EQ(fill("param.rssiRxParam.no_such", 7), kAll);
  int read;
  EXPECT_EQ(GetMembers(layout, Bytes(), "param.rssiRxParam.no_such", Destination(&read)), kNotAll)
      << "it would pass for 0";
  EXPECT_EQ(fill("param.no_such", cmd_), kNotAll) << "an arm of a union is all of a command";
  EXPECT_EQ(fill("param.no_such.band", 7), kNotAll);
  EXPECT_EQ(fill("param", cmd_), kNotAll) << "its members would be arms";
  EXPECT_EQ(fill(kParam, cmd_, 20), kNotAll) << "beyond the message";
  EXPECT_EQ(fill("param.steps[0]", RssiStep{}), kNotAll) << "a union of another size";
  const std::int16_t gain[3][2] = {};
  EXPECT_EQ(fill("param.rssiRxParam.gain", gain), kAll) << "a row that it lacks";
  EXPECT_EQ(fill("param.rssiRxParam.gain", std::span(gain)), kBadCount) << "one that is counted";
  layout.struct_name = "NoSuch";
  EXPECT_EQ(fill("", cmd_), kNotAll);
}

TEST_F(MemberCopyTest, NeedsNothingBehindTheLastElementThatCounts) {
  const modem::ERfTestResultRSSI target{2, {-512, 5}};
  for (std::size_t length = 0; length <= 12; ++length) {
    const std::vector<char> cut(reinterpret_cast<const char*>(&target),
                                reinterpret_cast<const char*>(&target) + length);
    RssiResult result{};
    EXPECT_EQ(GetMembers(Layout({}, "ERfTestResultRSSI"), cut, {}, Destination(&result)),
              length == 12 ? kAll : kNotAll);
    EXPECT_EQ(result.rssi[1], length == 12 ? 5 : 0);
  }
}

TEST_F(MemberCopyTest, CopiesTheSameOfACutArrayWhetherItIsLoggedOrNot) {
  ASSERT_EQ(Fill(cmd_), kAll);
  MsgLogEntry log("FT_ERF_TEST_REQ");
  for (MsgLogEntry* const logged : {static_cast<MsgLogEntry*>(nullptr), &log}) {
    std::uint16_t frequencies[4] = {};
    EXPECT_EQ(GetMembers({*database_, "FT_ERF_TEST_REQ", trace_, logged}, Bytes().first(18),
                         "param.rssiRxParam.dl_freq", Destination(&frequencies)),
              kNotAll);
    EXPECT_EQ(frequencies[0], 0);
  }
}

TEST_F(MemberCopyTest, CopiesOfEachUnionTheArmInUse) {
  const MemberRule arms[] = {ArmBy(
      "value", +[](const RssiStep& step) { return step.mode & 1 ? "gain" : "power"; })};
  const RssiStep steps[2] = {{{.power = 200}, 0x700}, {{.gain = {-3, 4}}, 1}};
  ASSERT_EQ(Fill("param.steps", steps, arms), kAll);
  EXPECT_EQ(std::string_view(Bytes().data() + 12, 6), std::string_view("\0\xC8\0\1\xFD\4", 6))
      << "with the low byte of the mode";
  RssiStep read[2] = {};
  ASSERT_EQ(Get("param.steps", &read, arms), kAll);
  EXPECT_EQ(read[0].value.power, 200u);
  EXPECT_EQ(read[1].value.gain[0], -3);
  EXPECT_EQ(Fill("param.steps", steps, {Arm("value", "no_such")}), kNotAll);
}

TEST_F(MemberCopyTest, FollowsTheRulesOfACommand) {
  ASSERT_EQ(Fill(cmd_, {LeftOut("on"), Called("band", "dl_freq[3]"), First("key", 1),
                        FirstRows("gain", 1), Called("num_freq", "x"), MayBeMissing("num_freq")}),
            kAll);
  const modem::RssiParam wanted{0, 0, {100, 200, 0, 7}, {{-1, 2}}, {{0, {1}}, {0, {5}}}};
  EXPECT_EQ(std::memcmp(&message_.param, &wanted, sizeof wanted), 0);
  EXPECT_EQ(Fill(cmd_, {First("key", 5)}), kBadCount);
  EXPECT_EQ(Fill("param.no_such", 7, {MayBeMissing()}), kAll);
}

TEST_F(MemberCopyTest, CopiesNumbersAndTextsByPath) {
  EXPECT_EQ(Fill("type", 17), kAll);
  EXPECT_EQ(message_.type, 17u);
  message_.param.rssiRxParam.gain[0][1] = -3;
  std::int32_t gain = 0;
  EXPECT_EQ(Get("param.rssiRxParam.gain[0][1]", &gain), kAll);
  EXPECT_EQ(gain, -3);
  for (const char* path :
       {"no_such", "param", "param.rssiRxParam.gain", "param.rssiRxParam.gain[2][0]"}) {
    EXPECT_EQ(Get(path, &gain), kNotAll) << path;
  }
  EXPECT_EQ(Fill("param.raw", std::string(64, 'x')), kAll);
  EXPECT_EQ(Fill("param.raw", std::string(65, 'y')), kBadCount);
  char buffer[70] = {};
  EXPECT_EQ(Get("param.raw", &buffer), kAll) << "ends with the shorter side";
  EXPECT_EQ(buffer, std::string(64, 'x'));
}

TEST_F(MemberCopyTest, TellsTheMessageLogAllButSecrets) {
  MsgLogEntry log("FT_ERF_TEST_REQ");
  ASSERT_EQ(
      FillMembers(
          {*database_, "FT_ERF_TEST_REQ", trace_, &log, false, {Called("band", "dl_freq[3]")}},
          Bytes(), kParam, Source(cmd_)),
      kAll);
  const std::string text = log.ToString(1);
  EXPECT_NE(text.find("-400"), text.npos) << text;
  EXPECT_NE(text.find("(secret)"), text.npos) << text;
  EXPECT_NE(text.find("[3]:7"), text.npos) << "by the message's names: " << text;
}

}  // namespace
