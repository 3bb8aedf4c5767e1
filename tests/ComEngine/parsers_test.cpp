// What the parsers cut out of a stream, whether it comes whole or byte by byte.
#include <gmock/gmock.h>

#include <algorithm>
#include <memory>
#include <random>

#include "ComEngine/demux.h"
#include "ComEngine/dhl_frame_parser.h"
#include "ComEngine/engine_log.h"
#include "ComEngine/mipc_frame_parser.h"
#include "ComEngine/tst_frame_parser.h"
#include "frame_collector.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;

// A DHL parser alone, fed with payloads that follow one another.
class DhlStream final : public StreamParser {
 public:
  explicit DhlStream(std::uint32_t core) : parser_(core) {}
  bool Configure(const FrameCommConfig& config) override {
    parser_.Configure(config.dhl_callbacks[0], config.dhl_header_format == 1);
    return true;
  }
  void Consume(ByteSpan data) override {
    parser_.Deliver(data, position_);
    position_ += data.size();
  }
  void Abandon() override { parser_.Abandon(); }

 private:
  DHLFrameParser parser_;
  std::uint64_t position_ = 0;
};

std::unique_ptr<StreamParser> Dhl() { return std::make_unique<DhlStream>(0); }
std::unique_ptr<StreamParser> DhlInFrames() { return std::make_unique<DhlStream>(1); }
template <class Parser>
std::unique_ptr<StreamParser> A() {
  return std::make_unique<Parser>();
}

struct Case {
  const char* name;
  std::unique_ptr<StreamParser> (*make)();
  const char* input;
  std::vector<std::string> frames{};
  std::uint32_t dhl_header_format = 0;
  bool icd_framing = false;
};
void PrintTo(const Case& c, std::ostream* out) { *out << c.name; }

const Case kCases[] = {
    {"DhlMarkerThenFrame",
     Dhl,
     "AC DB CF E5 00 02 03 00 11 22 33",
     {"0/5@0: AC DB CF E5", "0/2@4: 00 02 03 00 11 22 33"}},
    {"DhlKnownMessages",
     DhlInFrames,
     "20 00 03 00 A1 A2 A3 A4 A5 A6 A7 00 01 02 00 AA BB 00 05 01 00 42 AC DB CF E5",
     {"1/1@0: 20 00 03 00 A1 A2 A3 A4 A5 A6 A7", "1/3@17: 00 05 01 00 42", "1/5@-1: AC DB CF E5"}},
    {"DhlRawBytesBeforeMarker",
     Dhl,
     "99 AC AC DB CF E5 00 09 01 00 EE",
     {"0/0@2: 99 AC", "0/5@2: AC DB CF E5", "0/4@6: 00 09 01 00 EE"}},
    {"DhlMarkerInRefusedHeader",
     DhlInFrames,
     "00 FF AC DB CF E5 AC AC DB CF E5 00 02 00 00 AC DB CF E5",
     {"1/0@2: 00 FF", "1/5@2: AC DB CF E5", "1/0@7: AC", "1/5@7: AC DB CF E5",
      "1/0@15: 00 02 00 00", "1/5@15: AC DB CF E5"}},
    {"DhlLongHeaders",
     Dhl,
     "17 17 08 00 00 AC DB CF E5 15 0A 00 00 01 02 00 03 C1 C2 17 08 00 00 AC DB CF E5",
     {"0/0@1: 17", "0/5@1: 17 08 00 00 AC DB CF E5", "0/2@9: 15 0A 00 00 01 02 00 03 C1 C2",
      "0/5@-1: 17 08 00 00 AC DB CF E5"},
     1},
    // A length that doesn't cover the header, a wrong check byte.
    {"DhlRefusedLongHeaders",
     DhlInFrames,
     "15 07 00 00 01 02 00 03 17 08 00 00 AC DB CF E5 15 0A 00 00 01 02 00 04 17 08 00 00 AC DB CF "
     "E5",
     {"1/0@8: 15 07 00 00 01 02 00 03", "1/5@8: 17 08 00 00 AC DB CF E5",
      "1/0@24: 15 0A 00 00 01 02 00 04", "1/5@24: 17 08 00 00 AC DB CF E5"},
     1},

    {"MuxPayload",
     A<Demux>,
     "AC CA 00 FF 0B 00 AC DB CF E5 00 02 03 00 11 22 33",
     {"0/5@6: AC DB CF E5", "0/2@10: 00 02 03 00 11 22 33"}},
    // Noise, a wrong complement, a source without a parser, one that nobody knows.
    {"MuxOtherSources",
     A<Demux>,
     "55 AC CA 00 FE AC CA 05 FA 02 00 AA BB AC CA 81 7E 05 00 00 05 01 00 7F AC CA C8 37 01 00 "
     "AC CA 81 7E 05 00 00 05 01 00 7E",
     {"1/3@19: 00 05 01 00 7F", "1/3@36: 00 05 01 00 7E"}},
    {"MuxFrameInTwoPayloads",
     A<Demux>,
     "AC CA 81 7E 03 00 00 05 01 AC CA 81 7E 02 00 00 7F",
     {"1/3@6: 00 05 01 00 7F"}},
    {"IcdPayload",
     A<Demux>,
     "AC CA EF 10 AC CA EF 10 05 00 00 00 00 81 00 00 A9 4B EF 10 00 05 01 00 7F",
     {"1/3@20: 00 05 01 00 7F"},
     0,
     true},

    {"TstFrame",
     A<TstFrameParser>,
     "55 00 02 64 41 72 13 55 00 02 64 41 24",
     {"0/7@0: 55 00 02 64 41 72", "0/6@0: 55 00 02 64 41 24"}},
    {"TstEscapes",
     A<TstFrameParser>,
     "55 00 04 64 5A 01 5A 5A 10 DA 55 00 02 64 69 5A 5A",
     {"0/7@0: 55 00 04 64 A5 5A 10 DA", "0/7@0: 55 00 02 64 69 5A"}},
    {"TstRawChannel", A<TstFrameParser>, "55 00 03 D0 5A 01 DD", {"0/7@0: 55 00 03 D0 5A 01 DD"}},
    {"TstSecondKindInside",
     A<TstFrameParser>,
     "55 00 03 64 41 A5 02 00 31 32 A4 42 31",
     {"0/7@0: A5 02 00 31 32 A4", "0/7@0: 55 00 03 64 41 42 31"}},
    {"TstSecondKindInsideEscape",
     A<TstFrameParser>,
     "55 00 02 64 5A A5 00 00 A5 01 96",
     {"0/7@0: A5 00 00 A5", "0/7@0: 55 00 02 64 A5 96"}},
    {"TstBrokenSecondKindEndsTheFrame",
     A<TstFrameParser>,
     "55 00 03 64 41 A5 00 00 00 42 31 A5 01 20 A5 00 00 A5",
     {"0/6@0: A5 00 00 00", "0/7@0: A5 00 00 A5"}},
    {"TstOtherChannels",
     A<TstFrameParser>,
     "55 00 02 5E 55 00 02 64 41 72 55 00 02 5A 01 41 B3 55 00 05 10 01 02 03 04 44",
     {"0/0@0: 55", "0/7@0: 55 00 02 64 41 72", "0/8@0: 55 00 02 A5 41 B3", "0/0@0: 55 00 05 10",
      "0/9@0: 55 00 05 10 01 02 03 04 44"}},
    {"TstBrokenFrames",
     A<TstFrameParser>,
     "55 00 01 64 55 00 00 64 55 00 04 64 5A 02 55 00 02 64 41 72",
     {"0/7@0: 55 00 02 64 41 72"}},

    {"MipcFrames",
     A<MipcFrameParser>,
     "84 84 19 54 24 01 00 00 00 00 00 19 40 01 00 00 00 "
     "84 19 54 24 DE AD BE EF 01 02 6E 00 05 00 03 00 AA BB CC",
     {"0/12@0: 84 19 54 24 00 00 00 00 00 00 19 40 01 00 00 00",
      "0/10@0: 84 19 54 24 00 00 00 00 01 02 6E 00 05 00 03 00 AA BB CC"}},
};

std::unique_ptr<StreamParser> Make(const Case& c, FrameCollector* collector) {
  FrameCommConfig config;
  config.dhl_callbacks.fill(collector->Callback());
  config.tst_callback = config.mipc_callback = collector->Callback();
  config.dhl_header_format = c.dhl_header_format;
  config.icd_framing = c.icd_framing;
  auto parser = c.make();
  EXPECT_TRUE(parser->Configure(config));
  return parser;
}

// `next_size` gives the size of each block.
template <class NextSize>
std::vector<std::string> Cut(const Case& c, const std::vector<std::uint8_t>& input,
                             NextSize next_size) {
  FrameCollector collector;
  const auto parser = Make(c, &collector);
  for (ByteSpan rest(input); !rest.empty();) {
    const std::size_t size = std::min<std::size_t>(next_size(), rest.size());
    parser->Consume(rest.first(size));
    rest = rest.subspan(size);
  }
  return collector.Frames();
}

class Parsers : public testing::TestWithParam<Case> {};

TEST_P(Parsers, CutTheSameFramesFromABlockAndFromBytes) {
  const auto input = FromHex(GetParam().input);
  EXPECT_EQ(Cut(GetParam(), input, [&] { return input.size(); }), GetParam().frames);
  EXPECT_EQ(Cut(GetParam(), input, [] { return 1; }), GetParam().frames);
}

// Noise made of the bytes that mean something to the parser: the good stream, cut up and shuffled.
TEST_P(Parsers, CutTheSameFramesFromNoise) {
  const auto good = FromHex(GetParam().input);
  std::mt19937 random(1);
  std::vector<std::uint8_t> noise;
  while (noise.size() < 50'000) {
    const std::size_t begin = random() % good.size();
    const std::size_t size = random() % 4 == 0 ? good.size() : 1 + random() % 8;
    noise.insert(noise.end(), good.begin() + begin,
                 good.begin() + std::min(begin + size, good.size()));
  }
  const auto frames = Cut(GetParam(), noise, [&] { return noise.size(); });
  EXPECT_FALSE(frames.empty());
  EXPECT_EQ(Cut(GetParam(), noise, [] { return 1; }), frames);
  EXPECT_EQ(Cut(GetParam(), noise, [&] { return 1 + random() % 5000; }), frames);
}

INSTANTIATE_TEST_SUITE_P(Golden, Parsers, testing::ValuesIn(kCases),
                         [](const auto& info) { return info.param.name; });

// What might begin a marker is kept back when collected bytes are delivered.
TEST(DhlParser, DeliversARunOfMarkerStartsInParts) {
  for (const Case& c : {Case{.name = "short", .make = Dhl, .input = "AC DB CF E5"},
                        Case{.name = "long",
                        .make = Dhl,
                        .input = "17 08 00 00 AC DB CF E5",
                        .dhl_header_format = 1}}) {
    const auto marker = FromHex(c.input);
    std::vector<std::uint8_t> input(300'000, marker[0]);
    input.insert(input.end(), marker.begin(), marker.end());
    const auto frames = Cut(c, input, [] { return 10'000; });
    ASSERT_EQ(frames.size(), 4);
    EXPECT_EQ(frames[0].size(), frames[1].size());
    EXPECT_TRUE(frames[0].starts_with("0/0@131069: "));
    EXPECT_TRUE(frames[2].starts_with("0/0@300000: "));
    const auto size = [](const std::string& frame) {
      return std::count(frame.begin(), frame.end(), ' ');
    };
    EXPECT_EQ(size(frames[0]) + size(frames[1]) + size(frames[2]), 300'000);
    EXPECT_EQ(frames[3], "0/5@300000: " + std::string(c.input));
  }
}

class DemuxLog : public testing::Test {
 protected:
  DemuxLog() {
    lines.clear();
    EngineLogSetCallback(
        [](const char* text, std::int32_t, std::uint16_t) { lines.push_back(text); });
  }
  ~DemuxLog() override { EngineLogSetCallback(nullptr); }

  static inline std::vector<std::string> lines;
};

TEST_F(DemuxLog, ShowsWhatItCantRecognise) {
  const Case c{.name = "", .make = A<Demux>, .input = ""};
  Cut(c,
      FromHex("01 02 03 04 05 06 07 08 09 0A 0B 0C 0D 0E 0F 10 AC AC CA C8 37 01 00 AA AC CA 05 FA "
              "00 00"),
      [] { return 7; });
  EXPECT_THAT(lines,
              ElementsAre("Demux can't recognized these data: (position: 0x0, Length: 17)",
                          "01 02 03 04 05 06 07 08 - 09 0A 0B 0C 0D 0E 0F 10 ", "AC ",
                          StartsWith("** Assert m_logSource < MUX_ID_SIZE"),
                          "[DEMUX] Invalid MUX ID: 200, muxHeaderOffset : 17",
                          "Demux can't recognized these data: (position: 0x17, Length: 1)", "AA "));
}

// Long payloads of the 16-byte header: one that is read and one that is refused.
TEST_F(DemuxLog, EnlargesItsBufferWithinALimit) {
  const Case c{.name = "", .make = A<Demux>, .input = "", .icd_framing = true};
  const auto header = [](std::uint32_t length) {
    const std::uint32_t words[] = {0x10EFCAAC, length, 0x8100, 0x10EFCAAC ^ length ^ 0x8100};
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(words);
    return std::vector<std::uint8_t>(bytes, bytes + sizeof(words));
  };
  std::vector<std::uint8_t> payload = FromHex("00 01 FF FF");  // of a known kind, not delivered
  payload.resize(4 + 0xFFFF);
  constexpr int kFrames = 400;
  const auto last = FromHex("00 05 01 00 7F");
  std::vector<std::uint8_t> input = header(64 << 20);
  const auto append = [&](const std::vector<std::uint8_t>& bytes) {
    input.insert(input.end(), bytes.begin(), bytes.end());
  };
  append(header(kFrames * payload.size() + last.size()));
  for (int i = 0; i < kFrames; ++i) append(payload);
  append(last);
  EXPECT_THAT(Cut(c, input, [] { return 65'536; }), ElementsAre("1/3@26215632: 00 05 01 00 7F"));
  EXPECT_THAT(lines, ElementsAre("MUX payload length 67108864 > 64MB, demux would skip it (source: "
                                 "129, mux header offset: 0)",
                                 "MUX payload length 26215605 > 20MB, enlarge mux buffer (source: "
                                 "129, mux header offset: 16)"));
}

}  // namespace
