// Writing and reading the calibration blocks of V9, by CID.
//
// A table names the CIDs of each class and how many blocks each has in this call; their blocks
// follow each other in the class's array, in the order of the table. A count beyond its array, or
// more blocks than one request carries, gives VELK_INVALID_ARGUMENTS. A status of 1 is success:
// after a write the caller must look, a read gives VELK_FAILED for any other. Status texts needn't
// end in a zero.
#ifndef VELK_MMRF_TRX_V9_H
#define VELK_MMRF_TRX_V9_H

#include "velk/mmrf/trx_blocks.h"
#include "velk/mmrf/types.h"

typedef struct MMTST_TRX_SETTING_ENTRY_T {
  uint16_t cid_count;
  uint16_t raw_data_offset;  // the library's affair
} MMTST_TRX_SETTING_ENTRY_T;

// --- Writing: table and blocks together may have 60,928 bytes.

typedef struct MMRfTestCmd_EnSetTrxSetting_V9_ReqParam {
  MMTST_RAT_E rat;
  uint8_t last_cal_data;  // set in the last call of a series
  MMTST_TRX_SETTING_ENTRY_T rx_base_entry;
  MMTST_TRX_SETTING_ENTRY_T rx_offset_lmhb_entry;
  MMTST_TRX_SETTING_ENTRY_T rx_offset_cblaa_entry;
  MMTST_TRX_SETTING_ENTRY_T tx_entry;
} MMRfTestCmd_EnSetTrxSetting_V9_ReqParam;

typedef struct MMTST_RX_SET_DATA_INFO_BY_CID_V9_T {
  uint16_t total_blk_num;
  uint16_t cid_idx;
} MMTST_RX_SET_DATA_INFO_BY_CID_V9_T;

typedef struct MMTST_TX_SET_DATA_INFO_BY_CID_V9_T {
  uint32_t agg_bw_khz;
  uint16_t total_blk_num;
  uint16_t cid_idx;
} MMTST_TX_SET_DATA_INFO_BY_CID_V9_T;

typedef struct MMTST_TRX_SET_DATA_INFO_BY_CID_V9_T {
  MMTST_RX_SET_DATA_INFO_BY_CID_V9_T rx_base[51];
  MMTST_RX_SET_DATA_INFO_BY_CID_V9_T rx_offset_lmhb[573];
  MMTST_RX_SET_DATA_INFO_BY_CID_V9_T rx_offset_cblaa[20];
  MMTST_TX_SET_DATA_INFO_BY_CID_V9_T tx[126];
} MMTST_TRX_SET_DATA_INFO_BY_CID_V9_T;

typedef struct MMRfTestCmd_EnSetTrxSetting_V9 {
  MMRfTestCmd_EnSetTrxSetting_V9_ReqParam reqLocal;
  MMTST_TRX_SET_DATA_INFO_BY_CID_V9_T data_info;
  MMTST_RX_PL_BS_V9_FOR_BLK_T rx_base_blk_data[51];
  MMTST_RX_PL_SX_OFFSET_LMHB_GROUP_V9_T rx_offset_lmhb_blk_data[573];
  MMTST_RX_PL_SX_OFFSET_CB_LAA_GROUP_V9_T rx_offset_cblaa_blk_data[20];
  MMTST_TX_TPC_V9_FOR_BLK_T tx_blk_data[126];
} MMRfTestCmd_EnSetTrxSetting_V9;

typedef struct MMRfTestResult_EnSetTrxSetting_V9_CnfParam {
  uint8_t status;
  char rx_base_status_code[128];
  char rx_offset_lmhb_status_code[128];
  char rx_offset_cblaa_status_code[128];
  char tx_status_code[128];
} MMRfTestResult_EnSetTrxSetting_V9_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_EN_SetTRxSetting_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetTrxSetting_V9* req,
    MMRfTestResult_EnSetTrxSetting_V9_CnfParam* cnf);

// --- Reading. The result has the table that the target has served.

typedef struct MMRfTestCmd_EnGetTrxSetting_V9_ReqParam {
  MMTST_RAT_E rat;
  uint8_t rx_base_access_cid_num;
  uint8_t rx_offset_lmhb_access_cid_num;
  uint8_t rx_offset_cblaa_access_cid_num;
  uint8_t tx_access_cid_num;
} MMRfTestCmd_EnGetTrxSetting_V9_ReqParam;

typedef struct MMTST_RX_GET_DATA_INFO_BY_CID_V9_T {
  uint16_t used_blk_this_round;
  uint16_t cid_idx;
} MMTST_RX_GET_DATA_INFO_BY_CID_V9_T;

typedef struct MMTST_TX_GET_DATA_INFO_BY_CID_V9_T {
  uint16_t used_blk_this_round;
  uint16_t cid_idx;
  uint32_t agg_bw_khz;
} MMTST_TX_GET_DATA_INFO_BY_CID_V9_T;

typedef struct MMTST_TRX_GET_DATA_INFO_BY_CID_V9_T {
  MMTST_RX_GET_DATA_INFO_BY_CID_V9_T rx_base[51];
  MMTST_RX_GET_DATA_INFO_BY_CID_V9_T rx_offset_lmhb[573];
  MMTST_RX_GET_DATA_INFO_BY_CID_V9_T rx_offset_cblaa[20];
  MMTST_TX_GET_DATA_INFO_BY_CID_V9_T tx[126];
} MMTST_TRX_GET_DATA_INFO_BY_CID_V9_T;

typedef struct MMRfTestCmd_EnGetTrxSetting_V9 {
  MMRfTestCmd_EnGetTrxSetting_V9_ReqParam reqLocal;
  MMTST_TRX_GET_DATA_INFO_BY_CID_V9_T data_info;
} MMRfTestCmd_EnGetTrxSetting_V9;

typedef struct MMRfTestResult_EnGetTrxSetting_V9 {
  uint8_t status;
  char rx_base_status_code[128];
  char rx_offset_lmhb_status_code[128];
  char rx_offset_cblaa_status_code[128];
  char tx_status_code[128];
  uint16_t rx_base_access_cid_num;
  uint16_t rx_offset_lmhb_access_cid_num;
  uint16_t rx_offset_cblaa_access_cid_num;
  uint16_t tx_access_cid_num;
  MMTST_RX_GET_DATA_INFO_BY_CID_V9_T rx_base_blk_info[51];
  MMTST_RX_GET_DATA_INFO_BY_CID_V9_T rx_offset_lmhb_blk_info[573];
  MMTST_RX_GET_DATA_INFO_BY_CID_V9_T rx_offset_cblaa_blk_info[20];
  MMTST_TX_GET_DATA_INFO_BY_CID_V9_T tx_blk_info[126];
  MMTST_RX_PL_BS_V9_FOR_BLK_T rx_base_blk_data[51];
  MMTST_RX_PL_SX_OFFSET_LMHB_GROUP_V9_T rx_offset_lmhb_blk_data[573];
  MMTST_RX_PL_SX_OFFSET_CB_LAA_GROUP_V9_T rx_offset_cblaa_blk_data[20];
  MMTST_TX_TPC_V9_FOR_BLK_T tx_blk_data[126];
} MMRfTestResult_EnGetTrxSetting_V9;

VELK_API VELK_RESULT VELK_MMRf_EN_GetTRxSetting_V9_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmd_EnGetTrxSetting_V9* req,
                                                     MMRfTestResult_EnGetTrxSetting_V9* cnf);

// --- MRx10: two classes, and a longer transmit block. A request may have 61,140 bytes.

typedef struct MMTST_MRX10_RX_DATA_IND_T {
  uint16_t used_blk_this_round;
  uint16_t cid_idx;
} MMTST_MRX10_RX_DATA_IND_T;

typedef struct MMTST_MRX10_TX_DATA_IND_T {
  uint16_t used_blk_this_round;
  uint16_t cid_idx;
  uint32_t agg_bw_khz;
} MMTST_MRX10_TX_DATA_IND_T;

typedef struct MMTST_CAL_DATA_INFO_MRX10_T {
  MMTST_MRX10_RX_DATA_IND_T rx_base[53];
  MMTST_MRX10_TX_DATA_IND_T tx[116];
} MMTST_CAL_DATA_INFO_MRX10_T;

typedef struct MMRfTestCmd_EnSetTrxSetting_MRx10_V9_ReqParam {
  MMTST_RAT_E rat;
  uint8_t last_cal_data;
  MMTST_TRX_SETTING_ENTRY_T rx_base_entry;
  MMTST_TRX_SETTING_ENTRY_T tx_entry;
} MMRfTestCmd_EnSetTrxSetting_MRx10_V9_ReqParam;

typedef struct MMRfTestCmd_EnSetTrxSetting_MRx10_V9 {
  MMRfTestCmd_EnSetTrxSetting_MRx10_V9_ReqParam reqLocal;
  MMTST_CAL_DATA_INFO_MRX10_T data_info;
  MMTST_RX_PL_BS_V9_FOR_BLK_T rx_base_blk_data[53];
  MMTST_TX_TPC_V9R_FOR_BLK_T tx_blk_data[116];
} MMRfTestCmd_EnSetTrxSetting_MRx10_V9;

typedef struct MMRfTestResult_EnSetTrxSetting_MRx10_V9_CnfParam {
  uint8_t status;
  char rx_base_status_code[128];
  char tx_status_code[128];
} MMRfTestResult_EnSetTrxSetting_MRx10_V9_CnfParam;

typedef struct MMRfTestCmd_EnGetTrxSetting_MRx10_V9 {
  MMTST_RAT_E rat;
  uint8_t rx_base_access_cid_num;
  uint8_t tx_access_cid_num;
  MMTST_MRX10_RX_DATA_IND_T rx_base[53];
  MMTST_MRX10_TX_DATA_IND_T tx[116];
} MMRfTestCmd_EnGetTrxSetting_MRx10_V9;

typedef struct MMRfTestResult_EnGetTrxSetting_MRx10_V9 {
  uint8_t status;
  char rx_base_status_code[128];
  char tx_status_code[128];
  uint16_t rx_base_access_cid_num;
  uint16_t tx_access_cid_num;
  MMTST_MRX10_RX_DATA_IND_T rx_base_blk_info[53];
  MMTST_MRX10_TX_DATA_IND_T tx_blk_info[116];
  MMTST_RX_PL_BS_V9_FOR_BLK_T rx_base_blk_data[51];  // fewer than there are CIDs
  MMTST_TX_TPC_V9R_FOR_BLK_T tx_blk_data[116];
} MMRfTestResult_EnGetTrxSetting_MRx10_V9;

VELK_API VELK_RESULT VELK_MMRf_EN_SetTRxSetting_MRx10_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetTrxSetting_MRx10_V9* req,
    MMRfTestResult_EnSetTrxSetting_MRx10_V9_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_EN_GetTRxSetting_MRx10_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnGetTrxSetting_MRx10_V9* req,
    MMRfTestResult_EnGetTrxSetting_MRx10_V9* cnf);

// --- Blocks of several kinds in one call
//
// A buffer holds the transmit items and then the receive items, without gaps. An item is a header
// and `blk_num` blocks of the type that its version names.

typedef enum MMTST_TX_MULTI_CALDATA_VER_E VELK_ENUM {
  MMTST_D_CYS1_TX_CALDATA = 0,     // MMTST_TX_TPC_CYS1_FOR_BLK_T
  MMTST_T_CYS1_TX_CALDATA = 1,     // MMTST_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_CYS1_T
  MMTST_D_MRX3_TX_CALDATA = 100,   // MMTST_TX_TPC_V9_FOR_BLK_T
  MMTST_D_MRX10_TX_CALDATA = 101,  // MMTST_TX_TPC_V9R_FOR_BLK_T
  MMTST_T_MRX3_TX_CALDATA = 102,   // MMTST_EN_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T
  MMTST_T_MRX10_TX_CALDATA = 103,  // MMTST_EN_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T
  MMTST_INVALID_TX_CALDATA = 2147483647,
} MMTST_TX_MULTI_CALDATA_VER_E;

typedef enum MMTST_RX_MULTI_CALDATA_VER_E VELK_ENUM {
  MMTST_D_CYS1_RX_CALDATA = 0,                 // MMTST_RX_PL_BS_CYS1_FOR_BLK_T
  MMTST_T_CYS1_RX_CALDATA = 1,                 // MMTST_VELK_RX_CARKIT_CALDATA_CYS1_T
  MMTST_D_GEAR8_RX_CALDATA = 100,              // MMTST_RX_PL_BS_V9_FOR_BLK_T
  MMTST_D_GEAR2_SB1_SX_LMHB_RX_CALDATA = 101,  // MMTST_RX_PL_SX_OFFSET_LMHB_GROUP_V9_T
  MMTST_D_GEAR2_SB2_SX_CB_RX_CALDATA = 102,    // MMTST_RX_PL_SX_OFFSET_CB_LAA_GROUP_V9_T
  MMTST_T_GEAR1_CKT7_RX_CALDATA = 103,         // MMTST_VELK_RX_CARKIT_CALDATA_T
  MMTST_T_GEAR1_CKT2_RX_CALDATA = 104,         // MMTST_VELK_RX_CARKIT_CALDATA_V9R_T
  MMTST_INVALID_RX_CALDATA = 2147483647,
} MMTST_RX_MULTI_CALDATA_VER_E;

typedef struct MMTST_TX_MULTI_CALDATA_HEADER_T {
  MMTST_TX_MULTI_CALDATA_VER_E tx_caldata_version;
  uint16_t blk_num;
  uint16_t cal_idx;
  uint8_t bw_idx;
  uint8_t carkit_idx;
  uint8_t is_golden_caldata;
  uint8_t reserved;
} MMTST_TX_MULTI_CALDATA_HEADER_T;

typedef struct MMTST_RX_MULTI_CALDATA_HEADER_T {
  MMTST_RX_MULTI_CALDATA_VER_E rx_caldata_version;
  uint16_t blk_num;
  uint16_t cal_idx;
  uint8_t is_golden_caldata;
  uint8_t reserved[3];
} MMTST_RX_MULTI_CALDATA_HEADER_T;

typedef struct MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam {
  MMTST_RAT_E rat;
  uint16_t tx_cal_data_num;
  uint16_t rx_cal_data_num;
  uint8_t last_cal_data;
} MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam;

typedef struct MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam {
  MMTST_RAT_E rat;
  char status_code[128];
  uint16_t tx_cal_data_num;
  uint16_t rx_cal_data_num;
  uint8_t last_cal_data;
} MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam;

// Each buffer must be exactly as long as its items, or the result is VELK_FAILED; and at most
// 61,440 bytes. A read names the items that it wants by their headers alone.
VELK_API VELK_RESULT VELK_MMRf_EN_SetMultiTRxCalData_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam* req,
    const void* items, uint32_t items_length, MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_EN_GetMultiTRxCalData_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam* req,
    const void* headers, uint32_t headers_length,
    MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam* cnf, void* items, uint32_t items_length);

#endif
