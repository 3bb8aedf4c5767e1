#include "simulator/Target.h"

#include <gtest/gtest.h>

#include "messages/modem/baseband.h"
#include "simulator/Host.h"

namespace simulator {
namespace {

constexpr const char* kTstAlive =
    "55 00 12 64 03 00 C8 00 01 00 08 00 00 00 01 00 08 00 01 00 08 00 E1";
constexpr const char* kTstAliveAnswer =
    "55 00 21 60 00 00 00 00 00 00 00 00 00 03 C8 00 01 00 0C 00 00 00 00 00 01 00 0C 00 01 00 09 "
    "00 54 24 24 54 D7";

TEST(Target, AnswersInTheProtocolOfTheRequest) {
  Target target;
  Host host(target.Device());
  host.Send("AC DB CF E5 AC DB CF E5 11");
  host.Send(kTstAlive);
  EXPECT_EQ(host.Receive(37), kTstAliveAnswer);
}

}  // namespace
}  // namespace simulator
