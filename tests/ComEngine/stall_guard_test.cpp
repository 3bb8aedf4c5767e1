#include "ComEngine/stall_guard.h"

#include <gtest/gtest.h>

#include "System/wait.h"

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

}  // namespace
