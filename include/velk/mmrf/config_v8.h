// The configuration of the LTE and NR radios of a V8 target.
//
// A "cnt" function counts, the caller allocates, and a "data" function fetches. Each asks the
// target anew. The data functions aren't told how much room there is: they copy each list whole, so
// the configuration must not change in between. They pass over a null pointer.
#ifndef VELK_MMRF_CONFIG_V8_H
#define VELK_MMRF_CONFIG_V8_H

#include "velk/mmrf/config_items.h"

// --- The entries. A verify index names a path as tests use it, a calibration index its calibration
// data. "fe" is a route of the front end, "sx" a synthesizer.

typedef struct MMTST_VERIFY_IDX_INFO_V8_T {
  uint16_t verify_idx;
  uint16_t band;
  uint16_t fe;
  uint16_t sx;
  uint16_t source;
  uint16_t idx;
  uint32_t start_freq;
  uint32_t end_freq;
  uint8_t is_default_path;
  uint8_t is_single_band;
  uint8_t is_multi_on;
  uint16_t duplicate_fe;
} MMTST_VERIFY_IDX_INFO_V8_T;

typedef struct MMTST_RX_T2_VERIFY_IDX_INFO_V8_T {
  uint16_t verify_idx;
  uint16_t band;
  uint16_t fe;
  uint16_t sx[2];
  uint16_t source;
  uint16_t idx;
  uint32_t start_freq;
  uint32_t end_freq;
  uint8_t is_default_path;
  uint8_t is_single_band;
  uint8_t is_multi_on;
  uint16_t duplicate_fe;
} MMTST_RX_T2_VERIFY_IDX_INFO_V8_T;

typedef struct MMTST_SX_FE_V8_T {
  uint16_t sx;
  uint16_t fe;
} MMTST_SX_FE_V8_T;

typedef struct MMTST_TX_CAL_IDX_INFO_V8_T {
  uint16_t cal_idx;
  uint16_t band;
  uint16_t bw_segment;  // boundaries in use
  uint32_t bw_boundary_khz[5];
  uint32_t start_freq;
  uint32_t end_freq;
  MMTST_SX_FE_V8_T sx_list[5];
  uint16_t based_sx_idx;
  uint8_t used_sx_num;  // entries in use of sx_list
} MMTST_TX_CAL_IDX_INFO_V8_T;

typedef struct MMTST_RX_T1_CAL_IDX_INFO_V8_T {
  uint16_t cal_idx;
  uint16_t band;
  uint32_t start_freq;
  uint32_t end_freq;
  MMTST_SX_FE_V8_T sx_list[5];
  uint16_t based_sx_idx;
  uint16_t self_k_used_key;
  uint8_t used_sx_num;  // entries in use of sx_list
} MMTST_RX_T1_CAL_IDX_INFO_V8_T;

typedef struct MMTST_RX_T2_SX_FE_V8_T {
  uint16_t sx[2];
  uint16_t fe;
  uint8_t is_en;
} MMTST_RX_T2_SX_FE_V8_T;

typedef struct MMTST_RX_T2_CAL_IDX_INFO_V8_T {
  uint16_t cal_idx;
  uint16_t band;
  uint32_t start_freq;
  uint32_t end_freq;
  MMTST_RX_T2_SX_FE_V8_T sx_list[6];
  uint16_t based_sx_idx;
  uint16_t self_k_used_key[2];
  uint8_t used_sx_num;
} MMTST_RX_T2_CAL_IDX_INFO_V8_T;

// The steps of a receiver's calibration, and those among them that are anchors. Powers are in 1/32
// units.
typedef struct MMTST_RX_GM_CAL_INFO_V8_T {
  uint16_t seq_t1_num;         // entries in use of the arrays "t1"
  uint16_t seq_t2_num;         // and of "t2"
  uint16_t anchor_seq_t1_num;  // of anchor_t1_seq_pos
  uint16_t anchor_seq_t2_num;  // of anchor_t2_seq_pos
  uint8_t anchor_t1_seq_pos[10];
  int16_t t1_dlpow_default[10];
  int16_t t1_dlpow_max[10];
  int16_t t1_dlpow_min[10];
  MMTST_RX_T1_LNA_T t1_lna_idx[10];
  uint8_t t1_nv_idx[10];
  uint8_t t1_cal_name[10][2];  // Elna, Ilna
  uint8_t anchor_t2_seq_pos[48];
  int16_t t2_dlpow_default[48];
  int16_t t2_dlpow_max[48];
  int16_t t2_dlpow_min[48];
  MMTST_RX_T2_GAIN_IDX_T t2_nv_idx[48];
  uint8_t t2_cal_name[48][3];  // Elna, Ilna0, Ilna1
} MMTST_RX_GM_CAL_INFO_V8_T;

typedef struct MMTST_RX_GM_INFO_V8_T {
  MMTST_RX_GM_USED_INFO_V2_T rx_used_info;
  MMTST_RX_GM_CAL_INFO_V8_T rx_cal_info;
} MMTST_RX_GM_INFO_V8_T;

typedef struct MMTST_TX_RX_VERIFY_INFO_V8_T {
  uint16_t band;
  uint16_t tx_verify_idx;
  uint16_t rx_verify_idx;
} MMTST_TX_RX_VERIFY_INFO_V8_T;

typedef struct MMTST_DPD_ROUTE_INFO_V8_T {
  uint16_t band;
  uint16_t comp_route;  // a verify index, in V9 a CID
  uint16_t bw_segment;  // segments in use
  uint16_t blk_num[5];
  uint32_t bw_boundary_khz[5];
  uint32_t dpd_switch_on[5];
} MMTST_DPD_ROUTE_INFO_V8_T;

typedef struct MMTST_ET_ROUTE_INFO_V8_T {
  uint16_t band;
  uint16_t comp_route;  // in V9 a CID
  uint16_t bw_segment;  // segments in use
  uint16_t blk_num[5];
  uint32_t bw_boundary_khz[5];
  uint32_t et_switch_on[5];
} MMTST_ET_ROUTE_INFO_V8_T;

typedef struct MMTST_DPD_CAL_DATA_INFO_V8_T {
  uint32_t cal_item;
  uint32_t dpd_cal_data_bitmap;
  uint8_t is_write_to_nvram;
} MMTST_DPD_CAL_DATA_INFO_V8_T;

typedef struct MMTST_ET_CAL_DATA_INFO_V8_T {
  uint32_t cal_item;
  uint32_t et_cal_data_bitmap;
  uint8_t is_write_to_nvram;
} MMTST_ET_CAL_DATA_INFO_V8_T;

typedef struct MMTST_MRX_CAL_PRF_USED_BOUNDARY_INFO_V8_T {
  int16_t prf_0;
  int16_t prf_1;
} MMTST_MRX_CAL_PRF_USED_BOUNDARY_INFO_V8_T;

typedef struct MMTST_SPLIT_BAND_INFO_V8_T {
  int16_t band;
  int16_t cal_idx;
  int16_t split_count;           // entries in use
  int32_t split_freq_1k[10][2];  // start and end of each range
} MMTST_SPLIT_BAND_INFO_V8_T;

// --- The queries

// The functions below choose the bitmaps themselves.
typedef struct MMRfTestCmd_EN_QueryConfigV8 {
  MMTST_RAT_E rat;
  uint32_t info_query_bitmap_1;
  uint32_t info_query_bitmap_2;
  uint32_t info_query_bitmap_3;
  uint32_t info_query_bitmap_4;
} MMRfTestCmd_EN_QueryConfigV8;

typedef struct MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T {
  uint32_t band_info;
  uint32_t tx_verify_idx_info;
  uint32_t rx_t1_verify_idx_info;
  uint32_t rx_t2_verify_idx_info;
  uint32_t tx_cal_idx_info;
  uint32_t rx_t1_cal_idx_info;
  uint32_t rx_t2_cal_idx_info;
  uint32_t rx_hpm_info;  // 1
  uint32_t rx_lpm_info;  // 1
  uint32_t tx_to_rx_info;
  uint32_t rx_t1_blk_info;
  uint32_t rx_t2_blk_info;
  uint32_t tx_blk_info;
  uint32_t tx_max_prf_info;
  uint32_t lte_rx_to_tx_info;
  uint32_t lte_hpue_info;
  uint32_t lte_mimo_info;
  uint32_t nr_rx_to_tx_info;
  uint32_t nr_mimo_info;
  uint32_t dpd_route_info;
  uint32_t dpd_cal_data_info;
  uint32_t et_route_info;
  uint32_t et_cal_data_info;
  uint32_t mrx_cal_prf_used_boundary_info;
  uint32_t tx_split_band_info;
  uint32_t rx_t1_split_band_info;
  uint32_t rx_t2_split_band_info;
} MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T;

typedef struct MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T {
  MMTST_TRX_BAND_INFO_T* band_info;
  MMTST_VERIFY_IDX_INFO_V8_T* tx_verify_idx_info;
  MMTST_VERIFY_IDX_INFO_V8_T* rx_t1_verify_idx_info;
  MMTST_RX_T2_VERIFY_IDX_INFO_V8_T* rx_t2_verify_idx_info;
  MMTST_TX_CAL_IDX_INFO_V8_T* tx_cal_idx_info;
  MMTST_RX_T1_CAL_IDX_INFO_V8_T* rx_t1_cal_idx_info;
  MMTST_RX_T2_CAL_IDX_INFO_V8_T* rx_t2_cal_idx_info;
  MMTST_RX_GM_INFO_V8_T* rx_hpm_info;
  MMTST_RX_GM_INFO_V8_T* rx_lpm_info;
  MMTST_TX_RX_VERIFY_INFO_V8_T* tx_to_rx_info;
  MMTST_ROUTE_BLK_INFO_T* rx_t1_blk_info;
  MMTST_ROUTE_BLK_INFO_T* rx_t2_blk_info;
  MMTST_TX_ROUTE_BLK_INFO_V2_T* tx_blk_info;
  MMTST_TX_INFO_EXT_V2_T* tx_max_prf_info;
  MMTST_RX_TO_TX_ROUTE_T* lte_rx_to_tx_info;
  MMTST_HPUE_ROUTE_INFO_T* lte_hpue_info;
  MMTST_LTE_MIMO_BAND_INFO_T* lte_mimo_info;
  MMTST_RX_TO_TX_ROUTE_T* nr_rx_to_tx_info;
  MMTST_NR_MIMO_BAND_INFO_T* nr_mimo_info;
  MMTST_DPD_ROUTE_INFO_V8_T* dpd_route_info;
  MMTST_DPD_CAL_DATA_INFO_V8_T* dpd_cal_data_info;
  MMTST_ET_ROUTE_INFO_V8_T* et_route_info;
  MMTST_ET_CAL_DATA_INFO_V8_T* et_cal_data_info;
  MMTST_MRX_CAL_PRF_USED_BOUNDARY_INFO_V8_T* mrx_cal_prf_used_boundary_info;
  MMTST_SPLIT_BAND_INFO_V8_T* tx_split_band_info;
  MMTST_SPLIT_BAND_INFO_V8_T* rx_t1_split_band_info;
  MMTST_SPLIT_BAND_INFO_V8_T* rx_t2_split_band_info;
} MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T;

// All lists but those of DPD and ET, as far as the target's capability allows them. The two ET
// counts are left alone. VELK_INVALID_ARGUMENTS when the target doesn't complete them in eight
// rounds, VELK_NOT_IMPLEMENTED when it can't tell its capability.
//
// The second function of each pair asks anew, for arrays with room for as many as the first one has
// counted, or null for a list that isn't wanted. VELK_FAILED when there are more by then, or when
// the target doesn't tell a list again that had entries.
VELK_API VELK_RESULT VELK_MMRf_EN_Dynamic_Query_V8_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T* cnt);
VELK_API VELK_RESULT VELK_MMRf_EN_Dynamic_Query_V8_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T* data);
// The four lists of DPD and ET. All other counts become 0.
VELK_API VELK_RESULT VELK_MMRf_EN_QueryEtDpd_V8_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T* cnt);
VELK_API VELK_RESULT VELK_MMRf_EN_QueryEtDpd_V8_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T* data);

// The blocks of the golden calibration data, by golden index.
typedef struct MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_Cnt_T {
  uint32_t golden_rx_t1_blk_info;
  uint32_t golden_rx_t2_blk_info;
  uint32_t golden_tx_blk_info;
} MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_Cnt_T;

typedef struct MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_DataPtr_T {
  MMTST_ROUTE_BLK_INFO_T* golden_rx_t1_blk_info;
  MMTST_ROUTE_BLK_INFO_T* golden_rx_t2_blk_info;
  MMTST_TX_ROUTE_BLK_INFO_V2_T* golden_tx_blk_info;
} MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_DataPtr_T;

VELK_API VELK_RESULT VELK_MMRf_EN_Golden_Dynamic_Query_V8_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_Cnt_T* cnt);
VELK_API VELK_RESULT VELK_MMRf_EN_Golden_Dynamic_Query_V8_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_DataPtr_T* data);

#endif
