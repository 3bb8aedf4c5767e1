// Tests of the radios. All commands succeed; those that measure find a signal at each frequency
// that they are asked for.
#include <algorithm>
#include <cstring>
#include <string_view>

#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_3g.h"
#include "messages/modem/codes/rf_gsm.h"
#include "messages/modem/codes/rf_mmrf.h"
#include "messages/modem/rf_3g.h"
#include "messages/modem/rf_gsm.h"
#include "messages/modem/rf_mmrf.h"
#include "simulator/phone/behaviour.h"
#include "simulator/phone/mmrf.h"

namespace simulator {
namespace {

constexpr std::int16_t kLevel = -60 * 8;  // in 1/8 dBm

template <class Struct>
std::string_view BytesOf(const Struct& values) {
  return {reinterpret_cast<const char*>(&values), sizeof values};
}

void TestGsm(Phone&, const Message& message, Message* answer) {
  if (message.Code() > 1) {
    answer->Set("param.ok", 1);
  } else if (message.Code() == 0) {  // RF_TEST_CMD_PM
    answer->Set("param.pm.power", kLevel);
    answer->Set("param.pm.ok", 1);
  } else {
    answer->Set("param.afc.ok", 1);
  }
}

void TestWcdma(Phone&, const Message& message, Message* answer) {
  answer->Set("param.ok", 1);
  if (message.Code() != 4) return;  // URF_TEST_CMD_RSSI
  URfTestCmdRSSI asked{};
  const std::string_view payload = message.Payload();
  std::memcpy(&asked, payload.data(), std::min(payload.size(), sizeof asked));
  URfTestResultRSSI result{};
  result.ok = true;
  result.num_freq = asked.num_freq;
  std::ranges::copy(asked.dl_freq, result.dl_freq);
  std::ranges::fill(result.rssi, kLevel);
  answer->SetPayload(BytesOf(result));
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
  for (auto& antennas : result.output.sc.rssi) std::ranges::fill(antennas, kLevel);
  answer->SetPayload(BytesOf(result));
}

constexpr Behaviour kBehaviours[] = {
    {modem_id::FT_RF_TEST_REQ, TestGsm},
    {modem_id::FT_URF_TEST_REQ, TestWcdma},
    {modem_id::FT_MMRF_TEST_REQ, TestAll},
};

}  // namespace

std::span<const Behaviour> RadioBehaviours() { return kBehaviours; }

}  // namespace simulator
