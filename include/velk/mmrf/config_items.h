// The entries of the lists in which a target of V7 tells how its LTE and NR radios are configured.
// Later generations keep some of them.
//
// A composite route ("comp_route") is a path through the front end. Receive routes are of type 1
// or, with two paths, of type 2. A flag is set when it isn't 0.
#ifndef VELK_MMRF_CONFIG_ITEMS_H
#define VELK_MMRF_CONFIG_ITEMS_H

#include "velk/mmrf/types.h"

#define MMTST_MAX_TX_BW_SEGMENT_V7 4

typedef struct MMTST_TRX_BAND_INFO_T {
  uint16_t band;
  uint8_t is_rx_only;
  uint8_t is_sul;  // a supplementary uplink
} MMTST_TRX_BAND_INFO_T;

// A route that serves only a part of its band.
typedef struct MMTST_PARTIAL_FREQ_INFO_T {
  uint16_t band;
  uint16_t comp_route;
  uint32_t start_freq_khz;
  uint32_t end_freq_khz;
} MMTST_PARTIAL_FREQ_INFO_T;

// A bandwidth segment begins at the boundary of the one before it, the first at 0.
typedef struct MMTST_TX_INFO_T {
  uint16_t band;
  uint16_t comp_route;
  uint16_t bw_segment;  // boundaries in use
  uint32_t bw_boundary_khz[MMTST_MAX_TX_BW_SEGMENT_V7];
} MMTST_TX_INFO_T;

typedef struct MMTST_TX_INFO_V2_T {
  uint16_t band;
  uint16_t comp_route;
  uint16_t bw_segment;
  uint32_t bw_boundary_khz[5];
} MMTST_TX_INFO_V2_T;

typedef struct MMTST_RX_T1_INFO_T {
  uint16_t band;
  uint16_t comp_route;
} MMTST_RX_T1_INFO_T;

typedef struct MMTST_RX_T2_INFO_T {
  uint16_t band;
  uint16_t comp_route;
  uint16_t t1_route_for_path0;
  uint16_t t2_route_for_path1;
  uint8_t is_en_route;
} MMTST_RX_T2_INFO_T;

typedef struct MMTST_TRX_ROUTE_PAIRING_INFO_T {
  uint16_t band;
  uint16_t tx_comp_route;
  uint16_t rx_comp_route;
} MMTST_TRX_ROUTE_PAIRING_INFO_T;

// --- Gain modes of the receivers. Powers are in 1/32 units.

typedef struct MMTST_RX_T1_LNA_T {
  uint8_t elna_idx;
  uint8_t ilna_idx;
} MMTST_RX_T1_LNA_T;

typedef struct MMTST_RX_T2_GAIN_IDX_T {
  uint8_t G_idx;
  uint8_t g_p0_idx;
  uint8_t g_p1_idx;
} MMTST_RX_T2_GAIN_IDX_T;

// 1 for each combination of gains that is used.
typedef struct MMTST_RX_GM_USED_INFO_T {
  uint8_t t1_used[7][3];     // [G][g]
  uint8_t t2_used[7][3][3];  // [G][g0][g1]
} MMTST_RX_GM_USED_INFO_T;

// The steps of a calibration.
typedef struct MMTST_RX_GM_CAL_INFO_T {
  uint16_t seq_t1_num;  // entries in use of the arrays "t1"
  uint16_t seq_t2_num;  // and of "t2"
  int16_t t1_dlpow_default[10];
  int16_t t1_dlpow_max[10];
  int16_t t1_dlpow_min[10];
  MMTST_RX_T1_LNA_T t1_lna_idx[10];
  uint8_t t1_nv_idx[10];
  int16_t t2_dlpow_default[48];
  int16_t t2_dlpow_max[48];
  int16_t t2_dlpow_min[48];
  MMTST_RX_T2_GAIN_IDX_T t2_nv_idx[48];
} MMTST_RX_GM_CAL_INFO_T;

typedef struct MMTST_RX_GM_INFO_T {
  MMTST_RX_GM_USED_INFO_T rx_used_info;
  MMTST_RX_GM_CAL_INFO_T rx_cal_info;
} MMTST_RX_GM_INFO_T;

typedef struct MMTST_RX_T1_GAIN_USED_T {
  uint8_t is_used;
  uint8_t gain_name[2];
} MMTST_RX_T1_GAIN_USED_T;

typedef struct MMTST_RX_T2_GAIN_USED_T {
  uint8_t is_used;
  uint8_t gain_name[3];
} MMTST_RX_T2_GAIN_USED_T;

typedef struct MMTST_RX_GM_USED_INFO_V2_T {
  MMTST_RX_T1_GAIN_USED_T t1_used[9][3];     // [ELNA][ILNA]
  MMTST_RX_T2_GAIN_USED_T t2_used[8][3][3];  // [ELNA][ILNA of path 0][of path 1]
} MMTST_RX_GM_USED_INFO_V2_T;

typedef struct MMTST_RX_GM_CAL_INFO_V2_T {
  uint16_t seq_t1_num;
  uint16_t seq_t2_num;
  int16_t t1_dlpow_default[10];
  int16_t t1_dlpow_max[10];
  int16_t t1_dlpow_min[10];
  MMTST_RX_T1_LNA_T t1_lna_idx[10];
  uint8_t t1_nv_idx[10];
  uint8_t reserved_1[20];
  int16_t t2_dlpow_default[48];
  int16_t t2_dlpow_max[48];
  int16_t t2_dlpow_min[48];
  MMTST_RX_T2_GAIN_IDX_T t2_nv_idx[48];
  uint8_t reserved_2[192];
} MMTST_RX_GM_CAL_INFO_V2_T;

typedef struct MMTST_RX_GM_INFO_V2_T {
  MMTST_RX_GM_USED_INFO_V2_T rx_used_info;
  MMTST_RX_GM_CAL_INFO_V2_T rx_cal_info;
} MMTST_RX_GM_INFO_V2_T;

// --- How many blocks of calibration data a route has; a transmit route for each bandwidth.

typedef struct MMTST_ROUTE_BLK_INFO_T {
  uint16_t comp_route;
  uint16_t total_blk_num;
} MMTST_ROUTE_BLK_INFO_T;

typedef struct MMTST_TX_ROUTE_BLK_INFO_T {
  uint16_t comp_route[4];
  uint16_t total_blk_num[4];
} MMTST_TX_ROUTE_BLK_INFO_T;

typedef struct MMTST_TX_ROUTE_BLK_INFO_V2_T {
  uint16_t comp_route[5];
  uint16_t total_blk_num[5];
} MMTST_TX_ROUTE_BLK_INFO_V2_T;

// --- The highest power of a transmit route for each bandwidth segment, in 1/32 units.

typedef struct MMTST_TX_BW_MAX_PRF_T {
  uint32_t bw_boundary_khz[MMTST_MAX_TX_BW_SEGMENT_V7];
  uint16_t max_prf[MMTST_MAX_TX_BW_SEGMENT_V7];
} MMTST_TX_BW_MAX_PRF_T;

typedef struct MMTST_TX_INFO_EXT_T {
  uint16_t band;
  uint16_t comp_route;
  uint16_t bw_segment;
  MMTST_TX_BW_MAX_PRF_T bw_mprf;
} MMTST_TX_INFO_EXT_T;

typedef struct MMTST_TX_INFO_EXT_V2_T {
  uint16_t band;
  uint16_t comp_route;  // from V8 on a verify index
  uint16_t bw_segment;
  uint32_t bw_boundary_khz[5];
  uint16_t max_prf[5];
} MMTST_TX_INFO_EXT_V2_T;

// --- Lists that only one of the radios has.

// From V8 on these are verify indices.
typedef struct MMTST_RX_TO_TX_ROUTE_T {
  uint16_t rx_route;
  uint16_t tx_route;
} MMTST_RX_TO_TX_ROUTE_T;

// A route for high power.
typedef struct MMTST_HPUE_ROUTE_INFO_T {
  uint16_t band;
  uint16_t comp_route;
} MMTST_HPUE_ROUTE_INFO_T;

typedef struct MMTST_LTE_MIMO_BAND_INFO_T {
  uint16_t band;
  uint16_t rx_band_type;  // 0: 2x2, 1: 4x4
} MMTST_LTE_MIMO_BAND_INFO_T;

typedef struct MMTST_NR_MIMO_BAND_INFO_T {
  uint16_t band;
  uint8_t tx_band_type;  // 0: 1x1, 1: 2x2
  uint8_t rx_band_type;  // 0: 2x2, 1: 4x4
} MMTST_NR_MIMO_BAND_INFO_T;

#endif
