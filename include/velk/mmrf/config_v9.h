// The configuration of the LTE and NR radios of a V9 target, as numbered lists.
//
// The caller chooses lists by their bits and counts them with a "cnt" function. He then points each
// item_data at an array of item_num entries, and passes the same record to the "data" function.
// Lists that the target doesn't support stay empty.
#ifndef VELK_MMRF_CONFIG_V9_H
#define VELK_MMRF_CONFIG_V9_H

#include "velk/mmrf/config_v8.h"

// --- The entries. A CID names the calibration data of a path, a golden index those of the golden
// sample. Powers are in 1/32 units.

typedef struct MMTST_VERIFY_IDX_INFO_V9_T {
  uint16_t verify_idx;
  uint16_t band;
  uint16_t fe_unit;
  uint16_t fe_lgp;
  uint32_t rf_route_idx;
  uint8_t source;
  uint16_t cid;
  uint32_t start_freq;
  uint32_t end_freq;
  uint8_t is_default_path;
  uint8_t is_single_band;
} MMTST_VERIFY_IDX_INFO_V9_T;

// The name of a port needn't end in a zero.
typedef struct MMRfTestResult_QUERY_RX_HW_INFO_V9_T {
  uint16_t verify_idx;
  char rxm_port[16];
  char rxd_port[16];
} MMRfTestResult_QUERY_RX_HW_INFO_V9_T;

typedef struct MMRfTestResult_QUERY_TX_HW_INFO_V9_T {
  uint16_t verify_idx;
  char port[16];
  uint8_t bw_number;
  uint32_t bw_khz[5];
} MMRfTestResult_QUERY_TX_HW_INFO_V9_T;

typedef struct MMTST_TX_RX_VERIFY_INFO_V9_T {
  uint16_t band;
  uint16_t tx_verify_idx;
  uint16_t rx_verify_idx;
} MMTST_TX_RX_VERIFY_INFO_V9_T;

typedef struct MMTST_RX_TX_VERIFY_INFO_V9_T {
  uint16_t band;
  uint16_t rx_verify_idx;
  uint16_t tx_verify_idx;
} MMTST_RX_TX_VERIFY_INFO_V9_T;

typedef struct MMTST_CID_BLK_INFO_RX_V9_T {
  uint16_t cid;
  uint16_t total_blk_num;
} MMTST_CID_BLK_INFO_RX_V9_T;

// For each bandwidth.
typedef struct MMTST_CID_BLK_INFO_TX_BW_V9_T {
  uint16_t cid[5];
  uint16_t total_blk_num[5];
} MMTST_CID_BLK_INFO_TX_BW_V9_T;

typedef struct MMTST_TX_INFO_V9_T {
  uint16_t band;
  uint16_t verify_idx;
  uint32_t bw_segment;  // boundaries in use
  uint32_t bw_boundary_khz[5];
  uint16_t max_prf[5];
} MMTST_TX_INFO_V9_T;

typedef struct MMTST_GET_MIMO_BAND_INFO_V9_T {
  uint16_t band;
  uint8_t tx_band_type;
  uint8_t rx_band_type;
} MMTST_GET_MIMO_BAND_INFO_V9_T;

typedef struct MMTST_RX_ELNA_INFO_V9_T {
  uint16_t cid;
  uint8_t rxm_elna_type;
  uint8_t rxd_elna_type;
} MMTST_RX_ELNA_INFO_V9_T;

typedef struct MMTST_RX_GAIN_STEP_V9_T {
  uint8_t nv_idx;
  uint8_t mlna;
  uint8_t ilna;
  uint8_t aelna;
} MMTST_RX_GAIN_STEP_V9_T;

// The steps of a calibration. The last index is 0 for the main receiver, 1 for diversity.
typedef struct MMTST_RX_BASE_CAL_INFO_V9_T {
  uint16_t seq_num;  // entries in use of all arrays
  int16_t dlpow_default[9];
  int16_t dlpow_max[9];
  int16_t dlpow_min[9];
  uint8_t nv_idx[9][2];
  uint8_t mlna[9][2];
  uint8_t ilna[9][2];
  uint8_t aelna[9][2];
} MMTST_RX_BASE_CAL_INFO_V9_T;

typedef struct MMTST_RX_SX_OFFSET_CAL_INFO_V9_T {
  uint16_t seq_num;  // entries in use of all arrays
  int16_t dlpow_default[5];
  int16_t dlpow_max[5];
  int16_t dlpow_min[5];
  uint8_t nv_idx[5][2];
  uint8_t mlna[5][2];
  uint8_t ilna[5][2];
  uint8_t aelna[5][2];
} MMTST_RX_SX_OFFSET_CAL_INFO_V9_T;

typedef struct MMTST_RX_GM_INFO_V9_T {
  uint8_t rxm_elna_type;
  uint8_t rxd_elna_type;
  uint8_t seq_num;  // steps of the gain table
  MMTST_RX_GAIN_STEP_V9_T gain_table[9][2];
  MMTST_RX_BASE_CAL_INFO_V9_T base;
  MMTST_RX_SX_OFFSET_CAL_INFO_V9_T sx_offset;
} MMTST_RX_GM_INFO_V9_T;

typedef struct MMTST_SPLIT_BAND_INFO_V9_T {
  uint16_t band;
  uint16_t cal_idx;
  uint16_t split_count;           // entries in use
  uint32_t split_freq_1k[10][2];  // start and end of each range
} MMTST_SPLIT_BAND_INFO_V9_T;

typedef struct MMTST_GDN_BLK_INFO_RX_V9_T {
  uint16_t golden_idx;
  uint16_t total_blk_num;
} MMTST_GDN_BLK_INFO_RX_V9_T;

typedef struct MMTST_GDN_BLK_INFO_TX_BW_V9_T {
  uint16_t golden_idx[5];
  uint16_t total_blk_num[5];
} MMTST_GDN_BLK_INFO_TX_BW_V9_T;

typedef struct MMTST_MRX_CAL_GEAR_T {
  int16_t prf;
  uint16_t channels;  // bit 0: the middle channel, bit 1: the sub-channels
} MMTST_MRX_CAL_GEAR_T;

typedef struct MMTST_MRX_CAL_INFO_T {
  MMTST_MRX_CAL_GEAR_T gear[10];
} MMTST_MRX_CAL_INFO_T;

typedef struct MMTST_RX_TAS_CAL_GAIN_INFO_V9_T {
  uint8_t elna[2];
  uint8_t power_mode;  // one of MMTST_PWR_MODE_E
  uint8_t num;
  uint8_t seq_idx[2];
  uint8_t reserved[2];
} MMTST_RX_TAS_CAL_GAIN_INFO_V9_T;

typedef struct MMTST_TRX_CALDATA_VERSION_INFO_T {
  uint32_t attribute;
  uint8_t version;
} MMTST_TRX_CALDATA_VERSION_INFO_T;

typedef struct MMTST_FHC_TRX_TYPE_VERSION_INFO_T {
  uint32_t attribute;
  uint32_t type_version;
} MMTST_FHC_TRX_TYPE_VERSION_INFO_T;

typedef struct MMTST_DUPLEX_MODE_INFO_T {
  uint16_t band;
  uint8_t duplex_mode;
} MMTST_DUPLEX_MODE_INFO_T;

// A subcarrier spacing of a band, with its channel bandwidths.
typedef struct MMTST_SCS_CBW_INFO_T {
  uint16_t band;
  uint16_t scs;
  uint32_t cbw[20];
} MMTST_SCS_CBW_INFO_T;

// --- The lists, each with the type of its entries

typedef enum MMTST_CONFIG_ITEM_V9_E VELK_ENUM {
  MMTST_ITEM_BAND = 0,               // MMTST_TRX_BAND_INFO_T
  MMTST_ITEM_TX_VERIFY_IDX = 1,      // MMTST_VERIFY_IDX_INFO_V9_T
  MMTST_ITEM_RX_VERIFY_IDX = 2,      // MMTST_VERIFY_IDX_INFO_V9_T
  MMTST_ITEM_RX_HW = 3,              // MMRfTestResult_QUERY_RX_HW_INFO_V9_T
  MMTST_ITEM_TX_HW = 4,              // MMRfTestResult_QUERY_TX_HW_INFO_V9_T
  MMTST_ITEM_TX_TO_RX = 5,           // MMTST_TX_RX_VERIFY_INFO_V9_T
  MMTST_ITEM_RX_TO_TX = 6,           // MMTST_RX_TX_VERIFY_INFO_V9_T
  MMTST_ITEM_RX_BLK = 7,             // MMTST_CID_BLK_INFO_RX_V9_T
  MMTST_ITEM_TX_BLK = 8,             // MMTST_CID_BLK_INFO_TX_BW_V9_T
  MMTST_ITEM_TX_MAX_PRF = 9,         // MMTST_TX_INFO_V9_T
  MMTST_ITEM_MIMO_BAND = 10,         // MMTST_GET_MIMO_BAND_INFO_V9_T
  MMTST_ITEM_DPD_ROUTE = 11,         // MMTST_DPD_ROUTE_INFO_V8_T
  MMTST_ITEM_ET_ROUTE = 12,          // MMTST_ET_ROUTE_INFO_V8_T
  MMTST_ITEM_DPD_CAL_DATA = 13,      // MMTST_DPD_CAL_DATA_INFO_V8_T
  MMTST_ITEM_ET_CAL_DATA = 14,       // MMTST_ET_CAL_DATA_INFO_V8_T
  MMTST_ITEM_MRX_PRF_BOUNDARY = 15,  // MMTST_MRX_CAL_PRF_USED_BOUNDARY_INFO_V8_T
  MMTST_ITEM_RX_ELNA = 16,           // MMTST_RX_ELNA_INFO_V9_T
  MMTST_ITEM_RX_HPM = 17,            // MMTST_RX_GM_INFO_V9_T
  MMTST_ITEM_RX_LPM = 18,            // MMTST_RX_GM_INFO_V9_T
  MMTST_ITEM_TX_SPLIT_BAND = 19,     // MMTST_SPLIT_BAND_INFO_V9_T
  MMTST_ITEM_RX_SPLIT_BAND = 20,     // MMTST_SPLIT_BAND_INFO_V9_T
  MMTST_ITEM_GOLDEN_RX_BLK = 21,     // MMTST_GDN_BLK_INFO_RX_V9_T
  MMTST_ITEM_GOLDEN_TX_BLK = 22,     // MMTST_GDN_BLK_INFO_TX_BW_V9_T
  MMTST_ITEM_PD_GEAR_CAL = 23,       // MMTST_MRX_CAL_INFO_T
  MMTST_ITEM_RX_TAS_CAL_GAIN = 24,   // MMTST_RX_TAS_CAL_GAIN_INFO_V9_T
  MMTST_ITEM_CALDATA_VERSION = 25,   // MMTST_TRX_CALDATA_VERSION_INFO_T
  MMTST_ITEM_FHC_TYPE_VERSION = 26,  // MMTST_FHC_TRX_TYPE_VERSION_INFO_T
} MMTST_CONFIG_ITEM_V9_E;

typedef enum MMTST_BAND_ITEM_E VELK_ENUM {
  MMTST_BAND_ITEM_DUPLEX_MODE = 0,  // MMTST_DUPLEX_MODE_INFO_T
  MMTST_BAND_ITEM_TX_SCS_CBW = 1,   // MMTST_SCS_CBW_INFO_T
  MMTST_BAND_ITEM_RX_SCS_CBW = 2,   // MMTST_SCS_CBW_INFO_T
} MMTST_BAND_ITEM_E;

// --- The queries

typedef struct MMRfTestCmd_EN_QueryConfigV9 {
  MMTST_RAT_E rat;
  uint32_t req_bit[4];  // list n is bit n % 32 of word n / 32
} MMRfTestCmd_EN_QueryConfigV9;

typedef MMRfTestCmd_EN_QueryConfigV9 MMRfTestCmd_EN_Band_QueryConfig;

typedef struct MMRfTestResult_EN_QueryConfigV9 {
  uint32_t item_num[128];
  void* item_data[128];  // the caller's. Null for a list that he doesn't want
} MMRfTestResult_EN_QueryConfigV9;

typedef MMRfTestResult_EN_QueryConfigV9 MMRfTestResult_EN_Band_QueryConfig;

// VELK_INVALID_ARGUMENTS for a bit that names no list, and when the target doesn't complete the
// lists in eight rounds. VELK_NOT_IMPLEMENTED when it can't tell its capability; the query of the
// bands doesn't ask for that.
//
// The data functions take item_num for the room. Only when they succeed do they replace it with the
// count, for the lists that were asked for. A list that has outgrown its room isn't copied, and
// gives VELK_FAILED. So before you fetch into the same arrays again, as for the other radio, set
// item_num to their room.
//
// A count replaces all of item_num, with 0 for the lists that it isn't asked for: count all lists
// that you will fetch in one call. After one that failed, count again.
VELK_API VELK_RESULT VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV9* req,
    MMRfTestResult_EN_QueryConfigV9* result);
VELK_API VELK_RESULT VELK_MMRf_EN_Dynamic_Query_V9_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV9* req,
    MMRfTestResult_EN_QueryConfigV9* result);
VELK_API VELK_RESULT VELK_MMRf_EN_Band_Info_Dynamic_Query_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_Band_QueryConfig* req,
    MMRfTestResult_EN_Band_QueryConfig* result);
VELK_API VELK_RESULT VELK_MMRf_EN_Band_Info_Dynamic_Query_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_Band_QueryConfig* req,
    MMRfTestResult_EN_Band_QueryConfig* result);

// Which lists of the configuration the target has.
typedef struct MMRfTestCmd_EN_GetSupportedDQConfig_CnfParam {
  uint32_t supported_bit[4];
} MMRfTestCmd_EN_GetSupportedDQConfig_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_EN_Get_SupportedDQBitmap_r(
    int handle, uint32_t ms_timeout, MMRfTestCmd_EN_GetSupportedDQConfig_CnfParam* cnf);

#endif
