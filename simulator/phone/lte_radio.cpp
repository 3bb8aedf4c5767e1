// The LTE radio. All commands succeed; those that measure find a signal at each frequency that they
// are asked for.
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_lte.h"
#include "messages/modem/rf_lte.h"
#include "simulator/phone/behaviour.h"
#include "simulator/phone/radio_call.h"

namespace simulator {
namespace {

// Their answers are data from the first byte on, where a verdict would be taken for a value.
constexpr std::uint32_t kReports[] = {
    ERF_TEST_CMD_GET_MIX_RX_RPT,          ERF_TEST_CMD_GET_POWER_DETECTOR_VALUE,
    ERF_TEST_CMD_GET_TEMPERATURE_INFO,    ERF_TEST_CMD_GET_MIX_RX_CA_MODE_RPT,
    ERF_TEST_CMD_GET_MIX_RX_RPT_V2,       ERF_TEST_CMD_GET_MIX_RX_CA_RPT_V3,
    ERF_TEST_CMD_GET_MIX_RX_CA_RPT_V5,    ERF_TEST_CMD_GET_HPUE_ROUTE_INFO,
    ERF_TEST_CMD_FHC_AFC_TX_CAL,          ERF_TEST_CMD_SENSITIVITY_QUERY_V2,
    ERF_TEST_CMD_SENSITIVITY_QUERY_V3,    ERF_TEST_CMD_DUMP_SNR_JUDGEMENT,
    ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE_V5};

constexpr int kTemperatureReading = 555;

template <class Result, class Request>
Result OnFrequencies(const Request& asked) {
  Result result{};
  result.num_freq = asked.num_freq;
  static_assert(sizeof result.dl_freq == sizeof asked.dl_freq);
  std::memcpy(result.dl_freq, asked.dl_freq, sizeof result.dl_freq);
  return result;
}

template <class Result, class Request>
void MeasureBothAntennas(const RadioCall& call, const Request& asked) {
  auto result = OnFrequencies<Result>(asked);
  Receive(result.rssi);
  Receive(result.rssi_rxd);
  call.Send(result);
}

void AnswerMeasurements(const RadioCall& call) {
  const auto [header, code, param] = call.request.As<modem::FT_ERF_TEST_REQ>();
  switch (code) {
    case ERF_TEST_CMD_START_RSSI:
      return MeasureBothAntennas<ERfTestResultRSSI>(call, param.rssiRxParam);
    case ERF_TEST_CMD_START_RSSI_CA_MODE:
      return MeasureBothAntennas<ERfTestResultRSSI_CaMode>(call, param.rssiRxParamCaMode);
    case ERF_TEST_CMD_START_RSSI_V2: {
      auto result = OnFrequencies<ERfTestResultRSSIV2CnfPdu>(param.rssiRxV2Param);
      Receive(result.rssi_path0);
      Receive(result.rssi_path1);
      call.Send(result);
      break;
    }
    case ERF_TEST_CMD_START_RSSI_V3: {
      const auto& asked = param.startRssiV3;
      auto result = OnFrequencies<ERfTestCmd_StartRssiV3_CnfPdu_T>(asked);
      if (asked.routeidx >= ERF_FIRST_GBG_ROUTE_V3 && !asked.is_partialon) {
        Receive(result.StartRssi_output.gbg_rxoutput.rssi);
      } else {
        Receive(result.StartRssi_output.sc_rxoutput.rssi);
      }
      call.Send(result);
      break;
    }
    case ERF_TEST_CMD_GET_RX_GAIN_INFO_V3:
      call.Send(ERfTestCmd_GetRxGainInfoV3_CnfPdu_T{kReceivedLevel, {}});
      break;
    case ERF_TEST_CMD_GET_RX_GAIN_INFO_V5:
      call.Send(ERfTestCmd_GetRxGainInfoV5_CnfPdu{kReceivedLevel, {}});
      break;
    case ERF_TEST_CMD_DUMP_SNR_JUDGEMENT:
      call.Send(RfIqDump{});
      break;
    case ERF_TEST_CMD_GET_RF_TEMP:
      return call.answer->Set("param.rfTemperature.sum", kTemperatureReading * param.measure_count);
    case ERF_TEST_CMD_QUERY_AUXADC_TEMP:
      return call.answer->Set("param.tempAuxAdc.auxadc_temp", kTemperatureReading);
  }
}

void TestLte(Phone& phone, const Message& request, Message* answer) {
  if (std::ranges::count(kReports, request.Code()) == 0) answer->Set("param.result", 1);
  for (const auto topic :
       {AnswerMeasurements, AnswerLteSettings, AnswerLteTables, AnswerLteLists}) {
    topic({phone, request, answer});
  }
}

constexpr Behaviour kBehaviours[] = {{modem_id::FT_ERF_TEST_REQ, TestLte}};

}  // namespace

std::span<const Behaviour> LteBehaviours() { return kBehaviours; }

}  // namespace simulator
