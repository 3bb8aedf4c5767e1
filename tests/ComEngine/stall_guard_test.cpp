#include "ComEngine/stall_guard.h"

#include <gmock/gmock.h>

#include "ComEngine/demux.h"
#include "ComEngine/tst_frame_parser.h"
#include "System/wait.h"
#include "frame_collector.h"

namespace {

struct SlowParser final : StreamParser {
  bool Configure(const FrameCommConfig&) override { return true; }
  void Consume(ByteSpan) override { sys::Sleep(250); }
  void Abandon() override { ++dropped; }
  int dropped = 0;
};

TEST(StallGuard, DropsAFrameOnlyAfterASilenceAndAMissedAnswer) {
  SlowParser parser;
  StallGuard guard(&parser);
  guard.Consume({});
  sys::Sleep(250);
  guard.Consume({});
  EXPECT_EQ(parser.dropped, 0) << "nobody misses anything";
  guard.NoteMissedAnswer();
  guard.Consume({});
  EXPECT_EQ(parser.dropped, 0) << "it is still arriving";
  guard.NoteMissedAnswer();
  sys::Sleep(250);
  guard.Consume({});
  EXPECT_EQ(parser.dropped, 1);
}

// A trace comes within the frames of answers, so it doesn't fill up one that has lost its end.
TEST(StallGuard, DropsAHalfAnswerAlsoWhileATargetTracesWithoutAPause) {
  FrameCollector collector;
  FrameCommConfig config;
  config.tst_callback = collector.Callback();
  TstFrameParser parser;
  StallGuard guard(&parser);
  guard.Configure(config);
  const auto arrive = [&](const char* hex) { guard.Consume(FromHex(hex)); };
  const char* const answer = "55 00 02 64 41 72";

  arrive("55 7F 00 60 01");
  arrive(answer);
  for (int i = 0; i < 5; ++i) {
    sys::Sleep(50);
    arrive("A5 02 00 31 32 A4");
  }
  EXPECT_EQ(collector.Frames().size(), 5u);
  arrive("A5 02 00");
  guard.NoteMissedAnswer();
  arrive("31 32 A4");
  arrive(answer);
  EXPECT_THAT(collector.Frames(), testing::SizeIs(7)) << "a trace under way isn't lost";
  EXPECT_EQ(collector.Frames().back(), "0/7@0: 55 00 02 64 41 72");
}

// A DHL target may mark the start of its stream alone. An answer may be missed because none was
// sent, because its end was lost, or because its head is damaged.
TEST(StallGuard, NeedsNoMarkerToGoOn) {
  for (const char* missed : {"", "AC CA 00 FF 05 00 00 09 02 00 41 AC CA 00 FF 05 00 42",
                             "AC CA 00 FF 05 00 00 FF 01 00 41"}) {
    SCOPED_TRACE(missed);
    FrameCollector collector;
    FrameCommConfig config;
    config.dhl_callbacks.fill(collector.Callback());
    Demux parser;
    StallGuard guard(&parser);
    ASSERT_TRUE(guard.Configure(config));
    guard.Consume(FromHex("AC CA 00 FF 04 00 AC DB CF E5"));
    guard.Consume(FromHex(missed));
    guard.NoteMissedAnswer();
    sys::Sleep(250);
    guard.Consume(FromHex("AC CA 00 FF 05 00 00 09 01 00 43"));
    EXPECT_TRUE(collector.Frames().back().ends_with(": 00 09 01 00 43"));
  }
}

}  // namespace
