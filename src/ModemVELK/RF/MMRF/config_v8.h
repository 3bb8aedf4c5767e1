// The configuration of a V8 target as lists, in the order of their bits.
#pragma once

#include <vector>

#include "CommonUtility/handle_trace.h"
#include "velk/mmrf/config_v8.h"

struct MMRfTestResult_EN_QueryConfigV8 {
  std::vector<MMTST_TRX_BAND_INFO_T> band_info;
  std::vector<MMTST_VERIFY_IDX_INFO_V8_T> tx_verify_idx_info, rx_t1_verify_idx_info;
  std::vector<MMTST_RX_T2_VERIFY_IDX_INFO_V8_T> rx_t2_verify_idx_info;
  std::vector<MMTST_TX_CAL_IDX_INFO_V8_T> tx_cal_idx_info;
  std::vector<MMTST_RX_T1_CAL_IDX_INFO_V8_T> rx_t1_cal_idx_info;
  std::vector<MMTST_RX_T2_CAL_IDX_INFO_V8_T> rx_t2_cal_idx_info;
  MMTST_RX_GM_INFO_V8_T rx_hpm_info{}, rx_lpm_info{};
  std::vector<MMTST_TX_RX_VERIFY_INFO_V8_T> tx_to_rx_info;
  std::vector<MMTST_ROUTE_BLK_INFO_T> rx_t1_blk_info, rx_t2_blk_info;
  std::vector<MMTST_TX_ROUTE_BLK_INFO_V2_T> tx_blk_info;
  std::vector<MMTST_TX_INFO_EXT_V2_T> tx_max_prf_info;
  std::vector<MMTST_RX_TO_TX_ROUTE_T> lte_rx_to_tx_info;
  std::vector<MMTST_HPUE_ROUTE_INFO_T> lte_hpue_info;
  std::vector<MMTST_LTE_MIMO_BAND_INFO_T> lte_mimo_info;
  std::vector<MMTST_RX_TO_TX_ROUTE_T> nr_rx_to_tx_info;
  std::vector<MMTST_NR_MIMO_BAND_INFO_T> nr_mimo_info;
  std::vector<MMTST_DPD_ROUTE_INFO_V8_T> dpd_route_info;
  std::vector<MMTST_DPD_CAL_DATA_INFO_V8_T> dpd_cal_data_info;
  std::vector<MMTST_ET_ROUTE_INFO_V8_T> et_route_info;
  std::vector<MMTST_ET_CAL_DATA_INFO_V8_T> et_cal_data_info;
  std::vector<MMTST_MRX_CAL_PRF_USED_BOUNDARY_INFO_V8_T> mrx_cal_prf_used_boundary_info;
  std::vector<MMTST_SPLIT_BAND_INFO_V8_T> tx_split_band_info, rx_t1_split_band_info,
      rx_t2_split_band_info;
};

struct MMRfTestResult_EN_Golden_QueryConfigV8 {
  std::vector<MMTST_ROUTE_BLK_INFO_T> golden_rx_t1_blk_info, golden_rx_t2_blk_info;
  std::vector<MMTST_TX_ROUTE_BLK_INFO_V2_T> golden_tx_blk_info;
};

void VELK_MMRf_EN_QueryConfig_Log_Print_V8(const HandleTrace& trace,
                                           const MMRfTestResult_EN_QueryConfigV8& config);
void VELK_MMRf_EN_Golden_QueryConfig_Log_Print_V8(
    const HandleTrace& trace, const MMRfTestResult_EN_Golden_QueryConfigV8& config);
