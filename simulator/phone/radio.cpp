// Tests of the radios. All commands succeed; those that measure find a signal at each frequency
// that they are asked for.
#include <algorithm>
#include <cstring>
#include <string_view>

#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_mmrf.h"
#include "messages/modem/rf_mmrf.h"
#include "simulator/phone/behaviour.h"
#include "simulator/phone/front_end.h"
#include "simulator/phone/mmrf.h"

namespace simulator {
namespace {

template <class Struct>
std::string_view BytesOf(const Struct& values) {
  return {reinterpret_cast<const char*>(&values), sizeof values};
}

void TestAll(Phone& phone, const Message& message, Message* answer) {
  const auto request = message.As<modem::FT_MMRF_TEST_REQ>();
  answer->Set("result", 1);
  mmrf::Answer(phone, message, answer);
  if (request.type != MMRF_TEST_CMD_EN_CW_RSSI && request.type != MMRF_TEST_CMD_EN_CW_RSSI_V8)
    return;
  const MMRfTestCmd_En_RssiV7& asked = request.param.en_cwRssi;
  MMRfTestResult_En_RssiV7 result{};
  result.num_freq = asked.num_freq;
  std::ranges::copy(asked.dl_freq, result.dl_freq);
  for (auto& antennas : result.output.sc.rssi) std::ranges::fill(antennas, kReceivedLevel);
  answer->SetPayload(BytesOf(result));
}

constexpr Behaviour kBehaviours[] = {
    {modem_id::FT_MMRF_TEST_REQ, TestAll},
};

}  // namespace

std::span<const Behaviour> RadioBehaviours() { return kBehaviours; }

}  // namespace simulator
