// The configuration of the LTE and NR radios of a V7 target.
//
// Each table comes in a record of fixed size, and as lists of any length. For those a "cnt"
// function counts, the caller allocates, and a "data" function fetches. Each of the two asks the
// target anew; when a list hasn't the length that the caller passes, the result is VELK_FAILED and
// nothing is written. The pointer of an empty list may be null.
#ifndef VELK_MMRF_CONFIG_V7_H
#define VELK_MMRF_CONFIG_V7_H

#include "velk/mmrf/config_items.h"

#define MMTST_MAX_TX_NUM_V7 100
#define MMTST_MAX_TX_NUM_V7_2 300

typedef struct MMRfTestCmd_EN_QueryConfigV7 {
  MMTST_RAT_E rat;
} MMRfTestCmd_EN_QueryConfigV7;

// --- Bands, routes and gain modes

typedef struct MMTST_PARTIAL_FREQ_TABLE_T {
  uint8_t count;
  uint16_t band[14];
  uint16_t comp_route[14];
  uint32_t start_freq_khz[14];
  uint32_t end_freq_khz[14];
} MMTST_PARTIAL_FREQ_TABLE_T;

typedef struct MMRfTestResult_EN_QueryConfigV7 {
  uint32_t band_num;
  MMTST_TRX_BAND_INFO_T band_info[25];
  MMTST_PARTIAL_FREQ_TABLE_T tx_partial_freq_info;
  MMTST_PARTIAL_FREQ_TABLE_T rx_partial_freq_info;
  uint8_t tx_ca_num;
  uint8_t reserved_1;
  uint8_t rx_t1_ca_num;
  uint8_t reserved_2;
  uint8_t rx_t2_ca_num;
  MMTST_TX_INFO_T tx_ca_info[100];
  MMTST_RX_T1_INFO_T rx_t1_ca_info[100];
  MMTST_RX_T2_INFO_T rx_t2_ca_info[100];
  MMTST_RX_GM_INFO_T rx_gain_mode_hpm;
  MMTST_RX_GM_INFO_T rx_gain_mode_lpm;
  uint16_t tx_rx_route_pair_num;
  MMTST_TRX_ROUTE_PAIRING_INFO_T tx_rx_route_pair[100];
} MMRfTestResult_EN_QueryConfigV7;

typedef struct MMRfTestResult_EN_QueryConfigV7_2 {
  uint32_t band_num;
  MMTST_TRX_BAND_INFO_T band_info[25];
  MMTST_PARTIAL_FREQ_TABLE_T tx_partial_freq_info;
  MMTST_PARTIAL_FREQ_TABLE_T rx_partial_freq_info;
  uint8_t tx_ca_num;
  uint8_t reserved_1;
  uint8_t rx_t1_ca_num;
  uint8_t reserved_2;
  uint8_t rx_t2_ca_num;
  MMTST_TX_INFO_T tx_ca_info[300];
  MMTST_RX_T1_INFO_T rx_t1_ca_info[300];
  MMTST_RX_T2_INFO_T rx_t2_ca_info[300];
  MMTST_RX_GM_INFO_T rx_gain_mode_hpm;
  MMTST_RX_GM_INFO_T rx_gain_mode_lpm;
  uint16_t tx_rx_route_pair_num;
  MMTST_TRX_ROUTE_PAIRING_INFO_T tx_rx_route_pair[300];
} MMRfTestResult_EN_QueryConfigV7_2;

VELK_API VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmd_EN_QueryConfigV7* req,
                                                   MMRfTestResult_EN_QueryConfigV7* cnf);
VELK_API VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_2_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmd_EN_QueryConfigV7* req,
                                                     MMRfTestResult_EN_QueryConfigV7_2* cnf);

typedef struct MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_T {
  uint32_t band_info_size;
  uint32_t tx_partial_freq_info;
  uint32_t rx_partial_freq_info;
  uint32_t tx_info;
  uint32_t rx_t1_info;
  uint32_t rx_t2_info;
  uint32_t rx_gain_mode_hpm;  // 1
  uint32_t rx_gain_mode_lpm;  // 1
  uint32_t tx_to_rx_route_info;
} MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_T;

typedef struct MMRfTestCmd_EN_QueryV7_DynSize_T {
  MMTST_RAT_E rat;
  MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_T cnt;
} MMRfTestCmd_EN_QueryV7_DynSize_T;

typedef struct MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_T {
  MMTST_TRX_BAND_INFO_T* band_info;
  MMTST_PARTIAL_FREQ_INFO_T* tx_partial_freq_info;
  MMTST_PARTIAL_FREQ_INFO_T* rx_partial_freq_info;
  MMTST_TX_INFO_T* tx_info;
  MMTST_RX_T1_INFO_T* rx_t1_info;
  MMTST_RX_T2_INFO_T* rx_t2_info;
  MMTST_RX_GM_INFO_T* rx_gain_mode_hpm;
  MMTST_RX_GM_INFO_T* rx_gain_mode_lpm;
  MMTST_TRX_ROUTE_PAIRING_INFO_T* tx_to_rx_route_info;
} MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_T;

VELK_API VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV7* req,
    MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_T* cnt);
VELK_API VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryV7_DynSize_T* req,
    MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_T* data);

// The same with the second layouts. `extended_gain` asks for the "v2" gain modes in place of the
// others, `tx_ca_five_bw` for tx_info_ext in place of tx_info. What isn't asked for counts 0.
typedef struct MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_V2_T {
  MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_T base;
  uint32_t tx_info_ext;
  uint32_t rx_gain_mode_v2_hpm;
  uint32_t rx_gain_mode_v2_lpm;
} MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_V2_T;

typedef struct MMRfTestCmd_EN_QueryV7_DynSize_V2_T {
  MMTST_RAT_E rat;
  MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_V2_T cnt;
} MMRfTestCmd_EN_QueryV7_DynSize_V2_T;

typedef struct MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_V2_T {
  MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_T base;
  MMTST_TX_INFO_V2_T* tx_info_ext;
  MMTST_RX_GM_INFO_V2_T* rx_gain_mode_v2_hpm;
  MMTST_RX_GM_INFO_V2_T* rx_gain_mode_v2_lpm;
} MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_V2_T;

VELK_API VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_DQ_cnt_EXT_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV7* req,
    MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_V2_T* cnt, bool extended_gain, bool tx_ca_five_bw);
// Also VELK_FAILED when a gain mode counts more steps than it holds.
VELK_API VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_DQ_data_EXT_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryV7_DynSize_V2_T* req,
    MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_V2_T* data, bool extended_gain,
    bool tx_ca_five_bw);

// --- Blocks of calibration data by route

typedef struct MMRfTestResult_EN_TrxBlkInfoByRouteV7 {
  uint16_t rx_t1_comp_route_used;
  uint16_t rx_t2_comp_route_used;
  uint16_t tx_comp_route_used;
  MMTST_ROUTE_BLK_INFO_T rx_t1_blk_num_by_route[100];
  MMTST_ROUTE_BLK_INFO_T rx_t2_blk_num_by_route[100];
  MMTST_ROUTE_BLK_INFO_T tx_blk_num_by_route[100][4];  // for each bandwidth
} MMRfTestResult_EN_TrxBlkInfoByRouteV7;

typedef struct MMRfTestResult_ENTrxBlkInfoByRouteV7_2 {
  uint16_t rx_t1_comp_route_used;
  uint16_t rx_t2_comp_route_used;
  uint16_t tx_comp_route_used;
  MMTST_ROUTE_BLK_INFO_T rx_t1_blk_num_by_route[300];
  MMTST_ROUTE_BLK_INFO_T rx_t2_blk_num_by_route[300];
  MMTST_ROUTE_BLK_INFO_T tx_blk_num_by_route[300][4];
} MMRfTestResult_ENTrxBlkInfoByRouteV7_2;

VELK_API VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat, MMRfTestResult_EN_TrxBlkInfoByRouteV7* cnf);
VELK_API VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_2_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat, MMRfTestResult_ENTrxBlkInfoByRouteV7_2* cnf);

typedef struct MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_Cnt_T {
  uint32_t rx_t1_comp_route_size;
  uint32_t rx_t2_comp_route_cnt;
  uint32_t tx_comp_route_cnt;
} MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_Cnt_T;

typedef struct MMRfTestCmd_EN_TrxBlkInfoByRouteV7_DynSize_T {
  MMTST_RAT_E rat;
  MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_Cnt_T cnt;
} MMRfTestCmd_EN_TrxBlkInfoByRouteV7_DynSize_T;

typedef struct MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_T {
  MMTST_ROUTE_BLK_INFO_T* rx_t1;
  MMTST_ROUTE_BLK_INFO_T* rx_t2;
  MMTST_TX_ROUTE_BLK_INFO_T* tx;
} MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_T;

typedef struct MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_V2_T {
  MMTST_ROUTE_BLK_INFO_T* rx_t1;
  MMTST_ROUTE_BLK_INFO_T* rx_t2;
  MMTST_TX_ROUTE_BLK_INFO_V2_T* tx;
} MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_V2_T;

// `second_layout` counts for the "V2" function.
VELK_API VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
    MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_Cnt_T* cnt, bool second_layout);
VELK_API VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_TrxBlkInfoByRouteV7_DynSize_T* req,
    MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_T* data);
VELK_API VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_data_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_TrxBlkInfoByRouteV7_DynSize_T* req,
    MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_V2_T* data);

// --- The highest power by route

typedef struct MMTST_TX_ROUTE_INFO_EXT_T {
  uint16_t tx_comp_route_used;
  MMTST_TX_INFO_EXT_T tx_info[MMTST_MAX_TX_NUM_V7];
} MMTST_TX_ROUTE_INFO_EXT_T;

typedef struct MMTST_TX_ROUTE_INFO_EXT_2_T {
  uint16_t tx_comp_route_used;
  MMTST_TX_INFO_EXT_T tx_info[MMTST_MAX_TX_NUM_V7_2];
} MMTST_TX_ROUTE_INFO_EXT_2_T;

// `rat` is one of MMTST_RAT_E. VELK_FAILED, with the result filled, when it counts more routes or
// segments than it holds.
VELK_API VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_r(int handle, uint32_t ms_timeout, uint32_t rat,
                                                      MMTST_TX_ROUTE_INFO_EXT_T* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_2_r(int handle, uint32_t ms_timeout,
                                                        uint32_t rat,
                                                        MMTST_TX_ROUTE_INFO_EXT_2_T* cnf);

typedef struct MMRfTestResult_MaxPrf_DynSize_Cnt_T {
  uint32_t tx_maxprf_size;
} MMRfTestResult_MaxPrf_DynSize_Cnt_T;

typedef struct MMRfTestCmd_MaxPrf_DynSize_T {
  MMTST_RAT_E rat;
  uint32_t tx_maxprf_size;
} MMRfTestCmd_MaxPrf_DynSize_T;

typedef struct MMRfTestResult_MaxPrf_DynSize_DataPtr_T {
  MMTST_TX_INFO_EXT_T* tx_max_prf;
} MMRfTestResult_MaxPrf_DynSize_DataPtr_T;

typedef struct MMRfTestResult_MaxPrf_DynSize_DataPtr_V2_T {
  MMTST_TX_INFO_EXT_V2_T* tx_max_prf;
} MMRfTestResult_MaxPrf_DynSize_DataPtr_V2_T;

VELK_API VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV7* req,
    MMRfTestResult_MaxPrf_DynSize_Cnt_T* cnt, bool second_layout);
VELK_API VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_MaxPrf_DynSize_T* req,
    MMRfTestResult_MaxPrf_DynSize_DataPtr_T* data);
VELK_API VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_data_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_MaxPrf_DynSize_T* req,
    MMRfTestResult_MaxPrf_DynSize_DataPtr_V2_T* data);

#endif
