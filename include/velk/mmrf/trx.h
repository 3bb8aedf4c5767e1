// Writing and reading the calibration blocks of routes, V7 and V8.
//
// There are three groups: receive routes of type 1 and 2, and transmit routes. A table names the
// routes of each group and how many blocks each has in this call; their blocks follow each other in
// the group's array, in the order of the table. One call moves at most 61,440 bytes of blocks. A
// count beyond its array gives VELK_INVALID_ARGUMENTS. Status texts needn't end in a zero.
#ifndef VELK_MMRF_TRX_H
#define VELK_MMRF_TRX_H

#include "velk/mmrf/trx_blocks.h"
#include "velk/mmrf/types.h"

// --- Writing

typedef struct MMTST_RX_T1_SET_DATA_INFO_BY_ROUTE_V8_T {
  uint16_t total_blk_num;
  uint16_t route_idx;
} MMTST_RX_T1_SET_DATA_INFO_BY_ROUTE_V8_T;

typedef struct MMTST_RX_T2_SET_DATA_INFO_BY_ROUTE_V8_T {
  uint16_t total_blk_num;
  uint16_t used_blk_this_round;  // those of them that this call carries
  uint16_t blk_idx[4];
  uint16_t route_idx;
} MMTST_RX_T2_SET_DATA_INFO_BY_ROUTE_V8_T;

typedef struct MMTST_TX_SET_DATA_INFO_BY_ROUTE_V8_T {
  uint32_t agg_bw_khz;
  uint16_t total_blk_num;
  uint16_t route_idx;
} MMTST_TX_SET_DATA_INFO_BY_ROUTE_V8_T;

typedef struct MMTST_TRX_SET_DATA_INFO_BY_ROUTE_T {
  MMTST_RX_T1_SET_DATA_INFO_BY_ROUTE_V8_T rx_t1[55];
  MMTST_RX_T2_SET_DATA_INFO_BY_ROUTE_V8_T rx_t2[3];
  MMTST_TX_SET_DATA_INFO_BY_ROUTE_V8_T tx[135];
} MMTST_TRX_SET_DATA_INFO_BY_ROUTE_T;

typedef struct MMRfTestCmd_EN_SetTRxSettingV7 {
  MMTST_RAT_E rat;
  uint8_t last_cal_data;  // set in the last call of a series
  uint16_t rx_t1_route_count;
  uint16_t rx_t2_route_count;
  uint16_t tx_route_count;
  MMTST_TRX_SET_DATA_INFO_BY_ROUTE_T data_info;
  MMTST_RX_PL_T1_V7_FOR_BLK_T rx_t1_blk_data[55];
  MMTST_RX_PL_T2_V7_FOR_BLK_T rx_t2_blk_data[3];
  MMTST_TX_TPC_V7_FOR_BLK_T tx_blk_data[135];
} MMRfTestCmd_EN_SetTRxSettingV7;

typedef struct MMRfTestResult_EN_SetTRxSettingV7 {
  uint8_t status;  // any but 1 gives VELK_FAILED
  char rx_t1_status_code[64];
  char rx_t2_status_code[64];
  char tx_status_code[64];
} MMRfTestResult_EN_SetTRxSettingV7;

VELK_API VELK_RESULT VELK_MMRf_EN_SetTRxSetting_V7_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmd_EN_SetTRxSettingV7* req,
                                                     MMRfTestResult_EN_SetTRxSettingV7* cnf);

typedef struct MMTST_TRX_SET_DATA_INFO_BY_ROUTE_V8_T {
  MMTST_RX_T1_SET_DATA_INFO_BY_ROUTE_V8_T rx_t1[43];
  MMTST_RX_T2_SET_DATA_INFO_BY_ROUTE_V8_T rx_t2[2];
  MMTST_TX_SET_DATA_INFO_BY_ROUTE_V8_T tx[131];
} MMTST_TRX_SET_DATA_INFO_BY_ROUTE_V8_T;

typedef struct MMRfTestCmd_EnSetTrxSetting_V8 {
  MMTST_RAT_E rat;
  uint8_t last_cal_data;
  uint16_t rx_t1_route_count;
  uint16_t rx_t2_route_count;
  uint16_t tx_route_count;
  MMTST_TRX_SET_DATA_INFO_BY_ROUTE_V8_T data_info;
  MMTST_RX_PL_T1_V8_FOR_BLK_T rx_t1_blk_data[43];
  MMTST_RX_PL_T2_V8_FOR_BLK_T rx_t2_blk_data[2];
  MMTST_TX_TPC_V8_FOR_BLK_T tx_blk_data[131];
} MMRfTestCmd_EnSetTrxSetting_V8;

typedef struct MMRfTestResult_EnSetTrxSetting_V8_CnfParam {
  uint8_t status;  // 1 is success. The caller must look
  char rx_t1_status_code[128];
  char rx_t2_status_code[128];
  char tx_status_code[128];
} MMRfTestResult_EnSetTrxSetting_V8_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_EN_SetTRxSetting_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetTrxSetting_V8* req,
    MMRfTestResult_EnSetTrxSetting_V8_CnfParam* cnf);

// --- Reading. The result has the table that the target has served. A status other than 1 gives
// VELK_FAILED, and only status and texts are written then.

typedef struct MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_T {
  uint16_t used_blk_this_round;
  uint16_t route_idx;
} MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_T;

typedef struct MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_T {
  uint16_t used_blk_this_round;
  uint16_t route_idx;
  uint16_t blk_idx[4];
} MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_T;

typedef struct MMTST_TX_GET_DATA_INFO_BY_ROUTE_T {
  uint16_t used_blk_this_round;
  uint16_t route_idx;
  uint32_t agg_bw_khz;
} MMTST_TX_GET_DATA_INFO_BY_ROUTE_T;

typedef struct MMRfTestCmd_EN_GetTRxSettingV7 {
  MMTST_RAT_E rat;
  uint8_t rx_t1_access_route_num;
  uint8_t rx_t2_access_route_num;
  uint8_t tx_access_route_num;
  MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_T rx_t1[55];
  MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_T rx_t2[3];
  MMTST_TX_GET_DATA_INFO_BY_ROUTE_T tx[135];
} MMRfTestCmd_EN_GetTRxSettingV7;

typedef struct MMRfTestResult_EN_GetTrxSettingV7 {
  uint8_t status;
  char rx_t1_status_code[64];
  char rx_t2_status_code[64];
  char tx_status_code[64];
  uint16_t rx_t1_access_route_num;
  uint16_t rx_t2_access_route_num;
  uint16_t tx_access_route_num;
  MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_T rx_t1_blk_info[55];
  MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_T rx_t2_blk_info[3];
  MMTST_TX_GET_DATA_INFO_BY_ROUTE_T tx_blk_info[135];
  MMTST_RX_PL_T1_V7_FOR_BLK_T rx_t1_blk_data[55];
  MMTST_RX_PL_T2_V7_FOR_BLK_T rx_t2_blk_data[3];
  MMTST_TX_TPC_V7_FOR_BLK_T tx_blk_data[135];
} MMRfTestResult_EN_GetTrxSettingV7;

VELK_API VELK_RESULT VELK_MMRf_EN_GetTRxSetting_V7_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmd_EN_GetTRxSettingV7* req,
                                                     MMRfTestResult_EN_GetTrxSettingV7* cnf);

typedef struct MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_V8_T {
  uint8_t used_blk_this_round;
  uint8_t is_golden_cal_data_flag;
  uint16_t route_idx;
} MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_V8_T;

typedef struct MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_V8_T {
  uint8_t used_blk_this_round;
  uint8_t is_golden_cal_data_flag;
  uint16_t route_idx;
  uint16_t blk_idx[4];
} MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_V8_T;

typedef struct MMTST_TX_GET_DATA_INFO_BY_ROUTE_V8_T {
  uint8_t used_blk_this_round;
  uint8_t is_golden_cal_data_flag;
  uint16_t route_idx;
  uint32_t agg_bw_khz;
} MMTST_TX_GET_DATA_INFO_BY_ROUTE_V8_T;

typedef struct MMRfTestCmd_EnGetTrxSetting_V8 {
  MMTST_RAT_E rat;
  uint8_t rx_t1_access_route_num;
  uint8_t rx_t2_access_route_num;
  uint8_t tx_access_route_num;
  MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_V8_T rx_t1[43];
  MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_V8_T rx_t2[2];
  MMTST_TX_GET_DATA_INFO_BY_ROUTE_V8_T tx[131];
} MMRfTestCmd_EnGetTrxSetting_V8;

typedef struct MMRfTestResult_EnGetTrxSetting_V8 {
  uint8_t status;
  char rx_t1_status_code[128];
  char rx_t2_status_code[128];
  char tx_status_code[128];
  uint16_t rx_t1_access_route_num;
  uint16_t rx_t2_access_route_num;
  uint16_t tx_access_route_num;
  MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_V8_T rx_t1_blk_info[43];
  MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_V8_T rx_t2_blk_info[2];
  MMTST_TX_GET_DATA_INFO_BY_ROUTE_V8_T tx_blk_info[131];
  MMTST_RX_PL_T1_V8_FOR_BLK_T rx_t1_blk_data[43];
  MMTST_RX_PL_T2_V8_FOR_BLK_T rx_t2_blk_data[2];
  MMTST_TX_TPC_V8_FOR_BLK_T tx_blk_data[131];
} MMRfTestResult_EnGetTrxSetting_V8;

VELK_API VELK_RESULT VELK_MMRf_EN_GetTRxSetting_V8_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmd_EnGetTrxSetting_V8* req,
                                                     MMRfTestResult_EnGetTrxSetting_V8* cnf);

#endif
