#include "ModemVELK/RF/MMRF/dynamic_query.h"

#include <utility>

#include "ModemVELK/RF/MMRF/mmrf.h"
#include "ModemVELK/RF/MMRF/query_rounds.h"
#include "ModemVELK/RF/MMRF/unexported.h"

namespace {

bool ShowBand(const HandleTrace& trace, const MMTST_TRX_BAND_INFO_T& entry, int) {
  trace.Info().Print("BandInfo: %d", entry.band);
  return true;
}

bool ShowLteMimo(const HandleTrace& trace, const MMTST_LTE_MIMO_BAND_INFO_T& entry, int) {
  trace.Info().Print("LTE Mimo BandInfo: %d, rx_band_type: %d", entry.band, entry.rx_band_type);
  return true;
}

bool ShowNrMimo(const HandleTrace& trace, const MMTST_NR_MIMO_BAND_INFO_T& entry, int) {
  trace.Info().Print("NR Mimo BandInfo: %d, tx_band_type: %d, rx_band_type: %d", entry.band,
                     entry.tx_band_type, entry.rx_band_type);
  return true;
}

std::vector<QueryItem> ItemsOf(MMRfTestResult_EN_QueryConfigV7_DYN* to) {
  return {
      Appended(&to->band_info, ShowBand),
      Appended(&to->tx_partial_freq_info),
      Appended(&to->rx_partial_freq_info),
      Appended(&to->tx_ca_info),
      Appended(&to->rx_t1_ca_info),
      Appended(&to->rx_t2_ca_info),
      Overwritten(&to->rx_gain_mode_hpm),
      Overwritten(&to->rx_gain_mode_lpm),
      Appended(&to->tx_rx_route_pair),
      Appended(&to->rx_t1_runtime_blk),
      Appended(&to->rx_t2_runtime_blk),
      Appended(&to->tx_runtime_blk),
      Appended(&to->tx_max_prf),
      Appended(&to->lte_tx_route_list),
      Appended(&to->lte_hpue_route_info),
      Appended(&to->lte_mimo_band_info, ShowLteMimo),
      Appended(&to->nr_tx_route_list),
      Appended(&to->nr_mimo_band_info, ShowNrMimo),
      Appended(&to->tx_ca_info_v2),
      Overwritten(&to->rx_gain_mode_v2_hpm),
      Overwritten(&to->rx_gain_mode_v2_lpm),
      Appended(&to->tx_runtime_blk_v2),
      Appended(&to->tx_max_prf_v2),
  };
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_Dynamic_Query_r(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                         const MMRfTestCmd_EN_QueryV7_Dynamic& request,
                                         MMRfTestResult_EN_QueryConfigV7_DYN* result) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  call.trace().Info().Print("RAT: %s, req_bit:%x", RatName(request.rat), request.req_bit);
  if (request.req_bit == 0) return VELK_SUCCESS;
  return call.Run([&] {
    return QueryInRounds(call, ms_timeout, request.rat, request.req_bit,
                         {.code = MMRF_TEST_CMD_EN_DYNAMIC_QUERY_CONFIG, .mask_words = 1},
                         ItemsOf(result));
  });
}

VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_r(const CVELKFunLogSentry& call,
                                                std::uint32_t ms_timeout, MMTST_RAT_E rat,
                                                MMTST_TX_ROUTE_INFO_EXT_DQ_T* list) {
  MMRfTestResult_EN_QueryConfigV7_DYN lists;
  const VELK_RESULT result =
      VELK_MMRf_EN_Dynamic_Query_r(call, ms_timeout, {rat, kQueryMaxPrf}, &lists);
  *list = std::move(lists.tx_max_prf);
  return result;
}
