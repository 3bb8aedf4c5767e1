// The calibration of the further couplers of a transmit path (multi-CPL). Reserved bytes are the
// target's, and travel as they are.
#ifndef VELK_MMRF_COUPLER_H
#define VELK_MMRF_COUPLER_H

#include "velk/mmrf/fhc.h"

// --- Which there are

typedef struct MMTST_QUERY_CPL_INFO_T {
  uint16_t cal_idx;
  uint16_t band;
  uint8_t carkit_idx;
  uint8_t state;
  uint8_t mrx_idx;
} MMTST_QUERY_CPL_INFO_T;

typedef struct MMRfTestResult_MultiCPL {
  uint16_t extra_cpl_num;
  MMTST_QUERY_CPL_INFO_T cpl_info[7680];
} MMRfTestResult_MultiCPL;

VELK_API VELK_RESULT VELK_MMRf_EnQueryMultiCPL_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
                                                 MMRfTestResult_MultiCPL* cnf);

// --- Their data. The blocks follow each other in the order of `data_info`.

typedef struct MMTST_MULTI_CPL_LEVHANDLE_T {
  uint16_t reserved;
} MMTST_MULTI_CPL_LEVHANDLE_T;

typedef struct MMTST_SUBBAND_MULTI_CPL_COMP_T {
  uint8_t reserved[50];
} MMTST_SUBBAND_MULTI_CPL_COMP_T;

typedef struct MMTST_MULTI_CPL_TPC_FOR_BLK_T {
  uint16_t bandindex;
  uint8_t calroomtempidx;
  MMTST_MULTI_CPL_LEVHANDLE_T multi_cpl_level_handle[3];
  uint32_t subband_freq_khz[16];
  MMTST_SUBBAND_MULTI_CPL_COMP_T sub_multi_cpl_comp[3];
} MMTST_MULTI_CPL_TPC_FOR_BLK_T;

typedef struct MMTST_MULTI_CPL_SET_DATA_INFO_BY_CID_T {
  uint32_t agg_bw_khz;
  uint16_t total_blk_num;
  uint16_t cal_idx;
  uint8_t mrx_idx;
} MMTST_MULTI_CPL_SET_DATA_INFO_BY_CID_T;

typedef struct MMRfTestCmd_EnMultiCPLSet_ReqPdu {
  MMTST_MULTI_CPL_SET_DATA_INFO_BY_CID_T data_info[260];
  MMTST_MULTI_CPL_TPC_FOR_BLK_T cpl_info[260];
} MMRfTestCmd_EnMultiCPLSet_ReqPdu;

typedef struct MMRfTestCmd_EnSetMultiCPL {
  uint32_t rat;  // one of MMTST_RAT_E
  uint8_t last_cal_data;
  uint16_t extra_cpl_num;
  MMRfTestCmd_EnMultiCPLSet_ReqPdu data;
} MMRfTestCmd_EnSetMultiCPL;

VELK_API VELK_RESULT VELK_MMRf_EnSetMultiCPL_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmd_EnSetMultiCPL* req);

typedef struct MMTST_MULTI_CPL_GET_DATA_INFO_BY_CID_T {
  uint16_t used_blk_this_round;  // 0 ends the table of a result
  uint16_t cal_idx;
  uint32_t agg_bw_khz;
  uint8_t mrx_idx;
} MMTST_MULTI_CPL_GET_DATA_INFO_BY_CID_T;

typedef struct MMRfTestCmd_EnGetMultiCPL {
  uint32_t rat;
  uint16_t access_extra_cpl_num;
  MMTST_MULTI_CPL_GET_DATA_INFO_BY_CID_T data_info[260];
} MMRfTestCmd_EnGetMultiCPL;

typedef struct MMRfTestResult_EnGetMultiCPL {
  MMTST_MULTI_CPL_GET_DATA_INFO_BY_CID_T data_info[260];
  MMTST_MULTI_CPL_TPC_FOR_BLK_T cpl_info[260];
} MMRfTestResult_EnGetMultiCPL;

VELK_API VELK_RESULT VELK_MMRf_EnGetMultiCPL_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmd_EnGetMultiCPL* req,
                                               MMRfTestResult_EnGetMultiCPL* cnf);

// --- Calibrating them

typedef struct MMTST_MULTI_CPL_CAL_CMD_TX_INFO_T {
  uint16_t band;
  uint16_t freq_num;
  uint16_t cal_idx;
  uint16_t sx_list_idx;
  uint32_t agg_bw_khz;
  uint8_t carkit;
  uint8_t state;
  uint8_t mrx_idx;
} MMTST_MULTI_CPL_CAL_CMD_TX_INFO_T;

// For each frequency, and each step of power at it.
typedef struct MMTST_MULTI_CPL_CAL_CMD_TX_RAW_T {
  uint8_t is_256qam_used[16][10];
  uint8_t used_pwr_step_num[16];
  uint32_t ul_freq[16];
  int16_t prf[16][10];
  MMTST_MULTI_CPL_TPC_FOR_BLK_T tpc_settings;
} MMTST_MULTI_CPL_CAL_CMD_TX_RAW_T;

typedef struct MMTST_MULTI_CPL_CAL_CMD_TX_BLK_T {
  MMTST_MULTI_CPL_CAL_CMD_TX_INFO_T info;
  MMTST_MULTI_CPL_CAL_CMD_TX_RAW_T raw;
} MMTST_MULTI_CPL_CAL_CMD_TX_BLK_T;

typedef struct MMRfTestCmd_EnCalMultiCPL {
  uint32_t rat;
  uint8_t switch_time;
  uint16_t extra_cpl_num;
  uint8_t blk_num[450];  // of each coupler
  MMTST_MULTI_CPL_CAL_CMD_TX_BLK_T tx_blk[76];
} MMRfTestCmd_EnCalMultiCPL;

typedef struct MMRfTestResult_EnCalMultiCPL {
  uint16_t extra_cpl_num;
  uint8_t blk_num[450];
  uint8_t freq_num[450];  // the reports of each coupler
  MMTST_FHC_ANCHOR_CAL_RPT_TX_SC_1X_T report[714];
} MMRfTestResult_EnCalMultiCPL;

// VELK_INTERNAL_DB_ERROR for more blocks than the request holds.
VELK_API VELK_RESULT VELK_MMRf_EnMultiCPLCal_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmd_EnCalMultiCPL* req,
                                               MMRfTestResult_EnCalMultiCPL* cnf);

#endif
