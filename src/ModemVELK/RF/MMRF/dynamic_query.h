// The configuration of the LTE or NR radio of a V7 target, as lists. The commands of those radios
// use it too.
#pragma once

#include <cstdint>
#include <vector>

#include "VelkHandle/fun_log_sentry.h"
#include "velk/mmrf/config_items.h"

// A bit for each member of the result, in their order.
enum QueryV7Bit : std::uint32_t {
  kQueryBands = 1 << 0,
  kQueryTxPartialFreq = 1 << 1,
  kQueryRxPartialFreq = 1 << 2,
  kQueryTxCa = 1 << 3,
  kQueryRxT1Ca = 1 << 4,
  kQueryRxT2Ca = 1 << 5,
  kQueryGainModes = 3 << 6,
  kQueryRoutePairs = 1 << 8,
  kQueryRxBlocks = 3 << 9,
  kQueryTxBlocks = 1 << 11,
  kQueryMaxPrf = 1 << 12,
  kQueryLteTxRoutes = 1 << 13,
  kQueryLteHpueRoutes = 1 << 14,
  kQueryLteMimoBands = 1 << 15,
  kQueryNrTxRoutes = 1 << 16,
  kQueryNrMimoBands = 1 << 17,
  kQueryTxCaV2 = 1 << 18,
  kQueryGainModesV2 = 3 << 19,
  kQueryTxBlocksV2 = 1 << 21,
  kQueryMaxPrfV2 = 1 << 22,
};

struct MMRfTestCmd_EN_QueryV7_Dynamic {
  MMTST_RAT_E rat;
  std::uint32_t req_bit;
};

struct MMRfTestResult_EN_QueryConfigV7_DYN {
  std::vector<MMTST_TRX_BAND_INFO_T> band_info;
  std::vector<MMTST_PARTIAL_FREQ_INFO_T> tx_partial_freq_info, rx_partial_freq_info;
  std::vector<MMTST_TX_INFO_T> tx_ca_info;
  std::vector<MMTST_RX_T1_INFO_T> rx_t1_ca_info;
  std::vector<MMTST_RX_T2_INFO_T> rx_t2_ca_info;
  MMTST_RX_GM_INFO_T rx_gain_mode_hpm{}, rx_gain_mode_lpm{};
  std::vector<MMTST_TRX_ROUTE_PAIRING_INFO_T> tx_rx_route_pair;
  std::vector<MMTST_ROUTE_BLK_INFO_T> rx_t1_runtime_blk, rx_t2_runtime_blk;
  std::vector<MMTST_TX_ROUTE_BLK_INFO_T> tx_runtime_blk;
  std::vector<MMTST_TX_INFO_EXT_T> tx_max_prf;
  std::vector<MMTST_RX_TO_TX_ROUTE_T> lte_tx_route_list;
  std::vector<MMTST_HPUE_ROUTE_INFO_T> lte_hpue_route_info;
  std::vector<MMTST_LTE_MIMO_BAND_INFO_T> lte_mimo_band_info;
  std::vector<MMTST_RX_TO_TX_ROUTE_T> nr_tx_route_list;
  std::vector<MMTST_NR_MIMO_BAND_INFO_T> nr_mimo_band_info;
  std::vector<MMTST_TX_INFO_V2_T> tx_ca_info_v2;
  MMTST_RX_GM_INFO_V2_T rx_gain_mode_v2_hpm{}, rx_gain_mode_v2_lpm{};
  std::vector<MMTST_TX_ROUTE_BLK_INFO_V2_T> tx_runtime_blk_v2;
  std::vector<MMTST_TX_INFO_EXT_V2_T> tx_max_prf_v2;
};

// Appends to the lists, also what has come before a failure. VELK_INVALID_ARGUMENTS when the target
// doesn't complete them in eight rounds. No exception leaves it.
VELK_RESULT VELK_MMRf_EN_Dynamic_Query_r(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                         const MMRfTestCmd_EN_QueryV7_Dynamic& request,
                                         MMRfTestResult_EN_QueryConfigV7_DYN* result);
