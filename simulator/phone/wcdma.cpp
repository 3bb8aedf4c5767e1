// A radio with two receivers, which find a signal at each frequency. It takes every setting.
#include "simulator/phone/wcdma.h"

#include <algorithm>

#include "messages/modem/codes/message_ids.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

constexpr std::uint32_t kChip = 24;
constexpr std::uint32_t kBands = 0x93;  // 1, 2, 5 and 8
constexpr std::uint32_t kDiversity = 0x40;
constexpr std::uint16_t kSamples = 64;

// All requests for a scan begin alike.
template <class Result, class... Levels>
void Scan(WcdmaCall& call, Levels Result::*... levels) {
  const auto asked = call.Data<URfTestCmdRSSI>();
  Result result{};
  if constexpr (requires { result.ok; }) result.ok = true;
  result.num_freq = asked.num_freq;
  std::ranges::copy(asked.dl_freq, result.dl_freq);
  (std::ranges::fill(result.*levels, kReceivedLevel), ...);
  call.Append(result);
}

template <class Result>
Result Levels(std::uint16_t uarfcn) {
  return {.ok = 1, .uarfcn = uarfcn, .rx_rssi = kReceivedLevel, .rxd_rssi = kReceivedLevel};
}

void TellCapabilityTables(WcdmaCall& call) {
  const std::uint32_t capability[2] = {kBands, 1};  // MIPI amplifiers, the gain sweep
  std::uint32_t items[21] = {};
  for (const URfCalibrationItem item :
       {URF_CALIBRATION_ITEM_TEMPERATURE_INFO, URF_CALIBRATION_ITEM_LIST_MODE_SUPPORT,
        URF_CALIBRATION_ITEM_NVRAM_ACCESS_INTERFACE, URF_CALIBRATION_ITEM_NSFT_GET_RSSI,
        URF_CALIBRATION_ITEM_NSFT_RESET_BER_RESULT, URF_CALIBRATION_ITEM_WCDMA_IQ_DUMP}) {
    items[item] = 1;
  }
  constexpr std::uint32_t kHead = sizeof(modem::UL1TSTResultGetRfCapability);
  call.Append(modem::UL1TSTResultGetRfCapability{kHead, kHead + sizeof capability});
  call.Append(capability);
  call.Append(items);
}

void Answer(WcdmaCall& call) {
  const auto& asked = call.request.param;
  auto& told = call.confirm.param;
  told.ok = 1;
  switch (call.request.type) {
    case URF_TEST_CMD_RSSI:
    case URF_TEST_CMD_RSSI_LPM:
      return Scan(call, &URfTestResultRSSI::rssi);
    case URF_TEST_CMD_RSSI_RXD:
    case URF_TEST_CMD_RSSI_RXD_LPM:
      return Scan(call, &URfTestResultRSSIRxD::rssi, &URfTestResultRSSIRxD::rssi_rxd);
    case URF_TEST_CMD_GET_RSSI_ELNA:
      return Scan(call, &URfTestResultELNARSSI::rx_rssi, &URfTestResultELNARSSI::rxd_rssi);
    case URF_TEST_CMD_RX_GAIN_SWEEP:
      return Scan(call, &URfTestResultRxGainSweep::inband_pow);
    case URF_TEST_CMD_RSCP:
    case URF_TEST_CMD_RSCP_V3:
      return call.Append(URfTestResultRSCP{.ok = true});
    case URF_TEST_CMD_GET_RSSI_V3:
      told.get_rssi_v3 = Levels<URfTestResultGetRssiV3>(asked.get_rssi_v3.uarfcn);
      break;
    case URF_TEST_CMD_GET_RSSI_V5:
      told.get_rssi_v5 = Levels<URfTestResultGetRssiV5>(asked.get_rssi_v5.uarfcn);
      break;
    case URF_TEST_CMD_GET_RSSI_V7:
      told.get_rssi_v7 = Levels<URfTestResultGetRssiV7>(asked.get_rssi_v7.uarfcn);
      break;
    case URF_TEST_CMD_NSFT_GET_RSSI:
      told.rssi_nsft = {true, kReceivedLevel, kReceivedLevel};
      break;
    case URF_TEST_CMD_GET_IQ_DUMP_RESULT_V3:
      told.get_iq_dump_v3 = {1, kSamples};
      for (std::int16_t i = 0; i < kSamples; ++i) call.Append(URfIqSample{i, std::int16_t(-i)});
      break;
    case URF_TEST_CMD_GET_TEMPERATURE_INFO:
      told.rfTemperatureInfo = {.temperature = 25};
      break;
    case URF_TEST_CMD_GET_RFID:
      told.rfid = {kChip};
      break;
    case URF_TEST_CMD_QUERY_TARGET_CAPABILITY:
      told.m_rTargetCapability = {kDiversity, kBands, kBands};
      break;
    case URF_TEST_CMD_GET_RF_CAPABILITY:
      return TellCapabilityTables(call);
  }
}

void TestWcdma(Phone& phone, const Message& request, Message* answer) {
  WcdmaCall call("WCDMA", {phone, request, answer});
  if (!AnswerWcdmaTables(call) && !AnswerWcdmaLists(call)) Answer(call);
  call.Answer();
}

constexpr Behaviour kBehaviours[] = {{modem_id::FT_URF_TEST_REQ, TestWcdma}};

}  // namespace

std::span<const Behaviour> WcdmaBehaviours() { return kBehaviours; }

}  // namespace simulator
