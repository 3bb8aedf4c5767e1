// The NR radio. All commands succeed, it finds a signal on each route, and it keeps what it is
// told.
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_nr.h"
#include "messages/modem/rf_nr.h"
#include "simulator/phone/behaviour.h"
#include "simulator/phone/radio_call.h"

namespace simulator {
namespace {

constexpr std::uint32_t kChip = 5;

NRfTestResult_GetMixRxReportV7 MixRxReport() {
  NRfTestResult_GetMixRxReportV7 report{10, {}, {}, 10, 0};
  Receive(report.rssi);
  Receive(report.rsrp);
  return report;
}

// --- Below 6 GHz

void SendCapability(const RadioCall& call) {
  NRfTestCmdRfCapabilityCnf capability{};
  for (const int item : {NRF_ITEM_FR2_SUPPORT, NRF_ITEM_FR2_RF_SELF_CAL, NRF_ITEM_FR2_SFFT_SUPPORT,
                         NRF_ITEM_NR_CMDLINE_LIST_MODE_SUPPORT}) {
    capability.calibrationItems[item] = 1;
  }
  call.Send(modem::NRfTestResultRfCapability{kChip, sizeof(modem::NRfTestResultRfCapability)});
  call.Send(capability.calibrationItems);
}

void TellMimoBands(const RadioCall& call) {
  NRfTestCmd_GetMimoBandCnfV7 bands{};
  for (const FrontEndBand& band : kNrFrontEnd) {
    bands.band[bands.bandCount] = band.band;
    bands.tx_band_type[bands.bandCount] = band.tx_routes > 1;
    bands.rx_band_type[bands.bandCount++] = band.has_4x4;
  }
  call.Tell(bands);
}

void RunNsft(const RadioCall& call) {
  const auto list = call.Data<NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu>();
  NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu report{};
  report.bandNum = Within(list.bandParam, list.bandNum);
  for (int b = 0; b < report.bandNum; ++b) {
    const NRfNsftBand& band = list.bandParam[b];
    report.bandReport[b].bandNo = band.bandNo;
    report.bandReport[b].freqNum = Within(band.freqParam, band.freqNum);
    for (int f = 0; f < report.bandReport[b].freqNum; ++f) {
      const auto& frequency = band.freqParam[f];
      auto& told = report.bandReport[b].freqReport[f];
      told.freq = frequency.rxTxFreqParam.dlFreq;
      told.rxRouteNum = Within(frequency.rxRouteIdx, frequency.rxRouteNum);
      for (int r = 0; r < told.rxRouteNum; ++r) {
        told.rxRoute[r].routeIdx = frequency.rxRouteIdx[r];
        told.rxRoute[r].rxStepNum = Within(frequency.rxStepWidth, frequency.rxStepNum);
      }
    }
  }
  call.Send(report);
}

void AnswerFr1(const RadioCall& call) {
  const auto [header, code, param] = call.request.As<modem::FT_NRF_TEST_REQ>();
  switch (code) {
    case NL1TST_VELK_CMD_GET_RF_CAPABILITY:
      return SendCapability(call);
    case NL1TST_VELK_CMD_GET_MIMO_BAND:
      return TellMimoBands(call);
    case NL1TST_VELK_CMD_GET_TX_ROUTE: {
      std::string pairs;
      call.Tell<std::uint32_t>(AddNrTxRoutes(&pairs));
      call.SendBytes(pairs);
      break;
    }
    case NL1TST_VELK_CMD_GET_MIX_RX_RPT:
      return call.Tell(MixRxReport());
    case NL1TST_VELK_CMD_DUMP_SNR_JUDGEMENT:
      call.Send(RfIqDump{});
      break;
    case NL1TST_VELK_CMD_GET_DS_ENDC_RFSCAN_RPT:
      return call.Tell(modem::NL1TSTCmd_Ds_Endc_Rssi_Rpt_CnfParam{});
    case NL1TST_VELK_CMD_SET_TX_POWER_OFFSET:
      call.Setting("NR power offset", param.setTxPowerOffset.routeNo) =
          call.Bytes(param.setTxPowerOffset.powerOffset);
      break;
    case NL1TST_VELK_CMD_GET_TX_POWER_OFFSET: {
      const std::uint16_t route = param.getTxPowerOffset.routeNo;
      return call.Tell(NRfTestCmdGetTxPowerOffsetAdjustmentCnf{
          route, call.Kept<std::int16_t>("NR power offset", route)});
    }
    case NL1TST_VELK_CMD_LIST_NSFT:
      return RunNsft(call);
    case NL1TST_CMDLINE_LISTMODE_V8:
      return RunList(call, param.list.cmdline_req_cnt);
    case NL1TST_RX_TRIGGER_CMDLINE_LISTMODE_V9:
      return RunTriggeredList(call, param.triggeredList.cmdline_list_mode_cmd.cmdline_req_cnt);
    case NL1TST_CMD_LISTMODE_REPORT_QUERY_V9:
      return ReportTriggeredList(call);
  }
}

// --- Millimetre waves

constexpr char kSelfCal[] = "FR2 self-calibration";

std::uint32_t KeyOf(const NL1TST_FR2_RfSelfCalItem_T& item) {
  return std::uint32_t{item.nvram_lid} << 16 | item.nvram_rid;
}

// A calibration gives one item for each band: its first record, under the band as logical id.
void Calibrate(const RadioCall& call) {
  for (const std::uint16_t band : kFr2Bands) {
    call.Setting(kSelfCal, KeyOf({0, band, 1, 0})) = "calibrated on n" + std::to_string(band);
  }
  call.Tell(NL1TST_FR2_StartSelfCal_CnfParam{1, {}});
}

// One for each item, with the beginning of its data.
void SendSelfCalRecords(const RadioCall& call) {
  std::uint16_t count = 0;
  for (const auto& [key, data] : call.phone.radio_settings[kSelfCal]) {
    call.Send(call.From<NRfFr2SelfCalRecord>(data));
    ++count;
  }
  call.Tell(count);
}

void SendSelfCalItems(const RadioCall& call, const NL1TST_FR2_GetRfSelfCalResult_ReqParam& asked) {
  const auto& kept = call.phone.radio_settings[kSelfCal];
  NL1TST_FR2_GetRfSelfCalResult_CnfParam told{};
  for (auto item : std::span(asked.items, Within(asked.items, asked.total_item_cnt))) {
    const auto data = kept.find(KeyOf(item));
    if (data == kept.end()) continue;
    item.item_size = static_cast<std::uint16_t>(data->second.size());
    told.items[told.total_item_cnt++] = {item, call.SendBytes(data->second)};
  }
  call.Tell(told);
}

void KeepSelfCalItems(const RadioCall& call, const NL1TST_FR2_SetRfSelfCalResult_ReqParam& given) {
  const std::string_view data = call.request.Payload();
  NL1TST_FR2_SetRfSelfCalResult_CnfParam told{};
  for (const auto& [item, offset] :
       std::span(given.items, Within(given.items, given.total_item_cnt))) {
    if (std::size_t{offset} + item.item_size > data.size()) continue;
    call.Setting(kSelfCal, KeyOf(item)) = data.substr(offset, item.item_size);
    told.items[told.total_item_cnt++] = item;
  }
  call.Tell(told);
}

void RunFr2List(const RadioCall& call) {
  using Step = NL1TST_FR2_SFFT_ReqPdu;
  std::uint32_t count = 0;
  for (std::size_t offset = 0; offset < call.request.Payload().size(); offset += sizeof(Step)) {
    const NRfFr2StepType type = call.Data<NRfFr2StepType>(offset);
    if (type != NRF_FR2_STEP_PUSCH_TX && type != NRF_FR2_STEP_MIX_RX) continue;
    NL1TST_FR2_SFFT_CnfPdu report{1, {}};
    if (type == NRF_FR2_STEP_MIX_RX) report.param.Fr2MixRxRptCnf = MixRxReport();
    call.Send(report);
    ++count;
  }
  call.Tell(count);
}

void AnswerFr2(const RadioCall& call) {
  const auto [header, code, param] = call.request.As<modem::FT_NRF_TEST_REQ>();
  switch (code) {
    case NL1TST_FR2_RF_INFO:
      return call.Tell(
          modem::NL1TST_FR2_GetRfInfo_CnfParam{{std::size(kFr2Bands), call.Send(kFr2Bands)},
                                               {1, call.Send(NL1TST_FR2_RfInfo_T{})},
                                               {1, call.Send(NL1TST_FR2_IfInfo_T{})}});
    case NL1TST_FR2_AWV_TRAINING_2:
      return call.Tell(NL1TST_FR2_AwvTraining_CnfParam{1, {}});
    case NL1TST_FR2_GET_CHIP_TEMPERATURE:
      return call.Tell(NL1TST_FR2_GetChipTemperature_CnfParam{});
    case NL1TST_FR2_AIM_INFO_QUERY:
      return call.Tell(NL1TST_FR2_AIMInfo_CnfParam{});
    case kNrfFr2List:
      return RunFr2List(call);
    case NL1TST_FR2_WRITE_PROFILE:
      call.KeepData("FR2 profile");
      return call.Tell(param.writeProfile);
    case NL1TST_FR2_GET_PROFILE_INFO:
      call.SendBytes(call.Setting("FR2 profile"));
      break;
    case NL1TST_FR2_START_SELF_CAL:
      return Calibrate(call);
    case NL1TST_FR2_GET_SELF_CAL_INFO:
    case NL1TST_FR2_GET_SELF_CAL_DBG_INFO:
      return SendSelfCalRecords(call);
    case NL1TST_FR2_GET_SELF_CAL_RESULT:
      return SendSelfCalItems(call, param.getSelfCalResult);
    case NL1TST_FR2_SET_SELF_CAL_RESULT:
      return KeepSelfCalItems(call, param.setSelfCalResult);
  }
}

void TestNr(Phone& phone, const Message& request, Message* answer) {
  answer->Set("result", 1);
  for (const auto topic : {AnswerFr1, AnswerFr2}) topic({phone, request, answer});
}

constexpr Behaviour kBehaviours[] = {{modem_id::FT_NRF_TEST_REQ, TestNr}};

}  // namespace

std::span<const Behaviour> NrBehaviours() { return kBehaviours; }

}  // namespace simulator
