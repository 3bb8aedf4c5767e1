// The WCDMA radio runs lists: it finds a signal at each frequency and power that they count.
#include <algorithm>
#include <span>

#include "simulator/phone/wcdma.h"

namespace simulator {
namespace {

void Hear(std::span<std::int16_t> levels, std::size_t count) {
  std::fill_n(levels.begin(), std::min(count, levels.size()), kReceivedLevel);
}

template <class List, class Result>
std::string Hop(const WcdmaCall& call) {
  const auto list = call.Data<List>();
  Result result{true, list.freq_count, list.pwr_count, list.freq_start_idx, list.pwr_start_idx};
  Hear(result.rssi, list.freq_count * list.pwr_count);
  if constexpr (requires { result.rxd_rssi; })
    Hear(result.rxd_rssi, list.freq_count * list.pwr_count);
  return std::string(RadioCall::Bytes(result));
}

template <class Band, class Report>
std::string HopOverBands(const WcdmaCall& call) {
  std::string reports;
  for (std::size_t offset = 0; offset < call.data.size(); offset += sizeof(Band)) {
    const auto band = call.Data<Band>(offset);
    Report report{band.band};
    for (std::size_t i = 0; i < std::min<std::size_t>(band.freq_count, std::size(band.dl_uarfcn));
         ++i) {
      report.pd_result[i].ul_uarfcn = band.ul_uarfcn[i];
      for (auto* levels : {&report.rx_rssi_result[i], &report.rxd_rssi_result[i]}) {
        levels->dl_uarfcn = band.dl_uarfcn[i];
        Hear(levels->hpm_rssi, band.hpm_cal_point);
        Hear(levels->lpm_rssi, band.lpm_cal_point);
      }
    }
    reports += RadioCall::Bytes(report);
  }
  return reports;
}

void Start(WcdmaCall& call, std::string_view result) {
  call.StartList(result);
  call.confirm.param.ok = 1;
}

// Answers how many such records it has told.
template <class Record>
std::uint8_t Fetch(WcdmaCall& call) {
  const auto result = call.ListResult();
  call.confirm.param.ok = result.has_value();
  call.told = result.value_or("");
  return call.told.size() / sizeof(Record);
}

// One point for each band, at the level that is heard.
template <class Info, class Request>
void TellPoints(WcdmaCall& call, const Request& asked) {
  const auto bands =
      std::span(asked.cal_band)
          .first(std::min<std::size_t>(asked.cal_band_number, std::size(asked.cal_band)));
  call.confirm.param.get_cal_info_v3.support_band_number = bands.size();  // alike in all
  for (const std::uint8_t band : bands) {
    call.Append(Info{.band = band, .cal_point_hpm = 1, .rx_cal_dl_power = {kReceivedLevel}});
  }
}

void RunFinalTest(WcdmaCall& call) {
  constexpr std::int16_t kBits = 1000;
  URfNsftListModeCnf result{};
  result.current_idx =
      std::min<std::size_t>(call.Data<URfNsftListModeReq>().valid_freq, std::size(result.rssi));
  for (int i = 0; i < result.current_idx; ++i) {
    std::ranges::fill(result.total_bits[i], kBits);
    std::ranges::fill(result.rssi[i], kReceivedLevel);
    std::ranges::fill(result.rssi_rxd[i], kReceivedLevel);
  }
  call.Append(result);
}

}  // namespace

bool AnswerWcdmaLists(WcdmaCall& call) {
  const auto& asked = call.request.param;
  auto& told = call.confirm.param;
  switch (call.request.type) {
    case URF_TEST_CMD_START_FHC:
      call.told = Hop<UL1D_RF_FHC_REQ_T, UL1D_RF_FHC_CNF_T>(call);
      told.ok = 1;
      break;
    case URF_TEST_CMD_START_FHC_NO_WAIT:
      Start(call, Hop<UL1D_RF_FHC_REQ_T, UL1D_RF_FHC_CNF_T>(call));
      break;
    case URF_TEST_CMD_START_FHC_EX:
      Start(call, Hop<UL1D_RF_FHC_EX_REQ_T, UL1D_RF_FHC_EX2_CNF_T>(call));
      break;
    case URF_TEST_CMD_FHC_ELNA:
      Start(call, Hop<UL1D_RF_FHC_ELNA_REQ_T, UL1D_RF_FHC_EX2_CNF_T>(call));
      break;
    case URF_TEST_CMD_GET_FHC_RESULT:
    case URF_TEST_CMD_GET_FHC_EX_RESULT:
      Fetch<char>(call);
      break;
    case URF_TEST_CMD_GET_CALIBRATION_INFO_V3:
      TellPoints<URfCalBandInfoV3>(call, asked.get_cal_info_v3);
      break;
    case URF_TEST_CMD_GET_CALIBRATION_INFO_V5:
      TellPoints<URfCalBandInfoV5>(call, asked.get_cal_info_v5);
      break;
    case URF_TEST_CMD_GET_CALIBRATION_INFO_V7:
      TellPoints<URfCalBandInfoV7>(call, asked.get_cal_info_v7);
      break;
    case URF_TEST_CMD_START_FHC_V3:
      Start(call, HopOverBands<URfFhcBandParamV3, URfFhcBandReportV3>(call));
      break;
    case URF_TEST_CMD_GET_FHC_RESULT_V3:
      told.get_fhc_result_v3.band_number = Fetch<URfFhcBandReportV3>(call);
      break;
    case URF_TEST_CMD_START_FHC_V5:
      Start(call, HopOverBands<URfFhcBandParamV5, URfFhcBandReportV5>(call));
      break;
    case URF_TEST_CMD_GET_FHC_RESULT_V5:
      told.get_fhc_result_v5.band_number = Fetch<URfFhcBandReportV5>(call);
      break;
    case URF_TEST_CMD_START_FHC_V7:
      call.told = HopOverBands<URfFhcBandParamV7, URfFhcBandReportV7>(call);
      told.get_fhc_result_v7 = {1, 0, asked.fhc_v7.cal_band_number};
      break;
    case URF_TEST_CMD_START_NSFT_LIST_MODE:
      RunFinalTest(call);
      break;
    default:
      return false;
  }
  return true;
}

}  // namespace simulator
