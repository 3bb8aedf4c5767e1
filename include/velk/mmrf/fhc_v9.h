// Fast hopping calibration of V9.
//
// The caller builds a plan of three parts, without gaps:
//
// 1. `verify_seq_cnt` MMTST_VELK_VERIFY_SEQ_T.
// 2. From `blk_ind_data_offset` on, the block indications that those steps count, sorted by type in
// the order 0, 1, 6, 7, 2, 3, 4, 5, 8, 9.
// 3. `elm_raw_cnt` request elements.
//
// A report is `elm_raw_cnt` times a MMTST_TRX_TYPE_E followed by the confirm element of that type.
// Whatever goes wrong with the exchange, a time-out and a cancel too, gives
// VELK_COMMUNICATION_ERROR. Reserved bytes are the target's, and travel as they are.
#ifndef VELK_MMRF_FHC_V9_H
#define VELK_MMRF_FHC_V9_H

#include "velk/mmrf/types.h"

typedef enum MMTST_TRX_TYPE_E VELK_ENUM {
  MMTST_BASE_TX_TYPE = 0,
  MMTST_TX_TAS_TYPE = 1,
  MMTST_BASE_RX_TYPE = 2,
  MMTST_RX_SX_LMHB_TYPE = 3,
  MMTST_RX_SX_CB_TYPE = 4,
  MMTST_RX_TAS_TYPE = 5,
  MMTST_PD_EXT1_BASE_TX_TYPE = 6,
  MMTST_PD_EXT1_TX_TAS_TYPE = 7,
  MMTST_CYS1_BASE_TX_TYPE = 8,
  MMTST_CYS1_BASE_RX_TYPE = 9,
} MMTST_TRX_TYPE_E;

typedef struct MMTST_VELK_VERIFY_SEQ_T {
  MMTST_TRX_TYPE_E trx_type;
  uint8_t tas_state;
  uint8_t blk_ind_cnt;
  uint16_t verify_idx;
  uint16_t band;
  uint32_t agg_bw_khz;
} MMTST_VELK_VERIFY_SEQ_T;

// --- Block indications, in the order of the plan

typedef struct MMTST_VELK_TX_REQ_BLK_IND_T {
  uint8_t reserved[452];
} MMTST_VELK_TX_REQ_BLK_IND_T;

typedef struct MMTST_VELK_TX_TAS_REQ_BLK_IND_LTE_T {
  uint8_t reserved[128];
} MMTST_VELK_TX_TAS_REQ_BLK_IND_LTE_T;

typedef struct MMTST_VELK_TX_TAS_REQ_BLK_IND_NR_T {
  uint8_t reserved[128];
} MMTST_VELK_TX_TAS_REQ_BLK_IND_NR_T;

typedef struct MMTST_VELK_TX_REQ_BLK_IND_PD_EXT1_T {
  uint8_t reserved[516];
} MMTST_VELK_TX_REQ_BLK_IND_PD_EXT1_T;

typedef struct MMTST_VELK_TX_TAS_REQ_BLK_IND_PD_EXT1_T {
  uint8_t reserved[160];
} MMTST_VELK_TX_TAS_REQ_BLK_IND_PD_EXT1_T;

typedef struct MMTST_VELK_RX_REQ_BLK_IND_T {
  uint8_t reserved[72];
} MMTST_VELK_RX_REQ_BLK_IND_T;

typedef struct MMTST_VELK_RX_LMHB_REQ_BLK_IND_T {
  uint8_t reserved[48];
} MMTST_VELK_RX_LMHB_REQ_BLK_IND_T;

typedef struct MMTST_VELK_RX_CB_REQ_BLK_IND_T {
  uint8_t reserved[48];
} MMTST_VELK_RX_CB_REQ_BLK_IND_T;

typedef struct MMTST_VELK_RX_TAS_REQ_BLK_IND_T {
  uint8_t reserved[24];
} MMTST_VELK_RX_TAS_REQ_BLK_IND_T;

typedef struct MMTST_VELK_TX_REQ_BLK_IND_CYS1_T {
  uint8_t reserved[268];
} MMTST_VELK_TX_REQ_BLK_IND_CYS1_T;

typedef struct MMTST_VELK_RX_REQ_BLK_IND_CYS1_T {
  uint8_t reserved[56];
} MMTST_VELK_RX_REQ_BLK_IND_CYS1_T;

// --- Request elements

// Of the types 0 and 1.
typedef struct MMTST_VELK_TX_REQ_ELM_T {
  MMTST_TRX_TYPE_E trx_type;
  uint8_t reserved[44];
} MMTST_VELK_TX_REQ_ELM_T;

// 2 to 5, and 9.
typedef struct MMTST_VELK_RX_REQ_ELM_T {
  MMTST_TRX_TYPE_E trx_type;
  uint8_t reserved[8];
} MMTST_VELK_RX_REQ_ELM_T;

// 6 to 8.
typedef struct MMTST_VELK_TX_REQ_ELM_PD_EXT1_T {
  MMTST_TRX_TYPE_E trx_type;
  uint8_t reserved[76];
} MMTST_VELK_TX_REQ_ELM_PD_EXT1_T;

// --- Confirm elements

// Of the types 0 and 1.
typedef struct MMTST_VELK_TX_CNF_ELM_RAW_T {
  uint8_t reserved[92];
} MMTST_VELK_TX_CNF_ELM_RAW_T;

// 2 and 9.
typedef struct MMTST_VELK_RX_CNF_ELM_BASE_T {
  uint8_t reserved[80];
} MMTST_VELK_RX_CNF_ELM_BASE_T;

// 3 and 4.
typedef struct MMTST_VELK_RX_CNF_ELM_SX_T {
  uint8_t reserved[48];
} MMTST_VELK_RX_CNF_ELM_SX_T;

// 5.
typedef struct MMTST_VELK_RX_CNF_ELM_TAS_T {
  uint8_t reserved[16];
} MMTST_VELK_RX_CNF_ELM_TAS_T;

// 6 to 8.
typedef struct MMTST_VELK_TX_CNF_ELM_RAW_PD_EXT1_T {
  uint8_t reserved[172];
} MMTST_VELK_TX_CNF_ELM_RAW_PD_EXT1_T;

// --- The calibration of antenna states and synthesizer offsets

typedef struct MMRfTestCmd_EnFhcSxOffsetCal_ReqParam {
  MMTST_RAT_E rat;
  uint8_t switch_time;
  uint8_t tx_rx_switch_time;
  uint16_t rx_instrument_meas_start_offset;
  uint16_t blk_ind_data_offset;
  uint16_t elm_raw_data_offset;
  uint16_t verify_seq_cnt;
  int32_t elm_raw_cnt;
} MMRfTestCmd_EnFhcSxOffsetCal_ReqParam;

typedef struct MMRfTestCmd_EnFhcSxOffsetCal_CnfParam {
  uint8_t status;  // 1 is success
  char set_ini_status_code[128];
  int32_t elm_raw_cnt;
} MMRfTestCmd_EnFhcSxOffsetCal_CnfParam;

// VELK_FAILED for a bad status, with `cnf` and the report filled; and for a report that is
// incomplete or larger than its room.
VELK_API VELK_RESULT VELK_MMRf_EN_FHC_TAS_SX_OFFSET_CAL_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnFhcSxOffsetCal_ReqParam* req,
    const void* plan, int32_t plan_length, MMRfTestCmd_EnFhcSxOffsetCal_CnfParam* cnf, void* report,
    int32_t report_room);

// --- A plan that begins when the target receives a signal

typedef struct MMRfTestCmd_RXTriggerFhc_Reqparam {
  MMTST_RAT_E rat;
  uint8_t switch_time;
  uint8_t tx_rx_switch_time;
  uint16_t rx_instrument_meas_start_offset;
  uint16_t blk_ind_data_offset;
  uint16_t elm_raw_data_offset;
  uint16_t verify_seq_cnt;
  int32_t elm_raw_cnt;
  uint32_t trigger_signal_to_cal_signal_time;
  MMRfTestCmd_EnRxTrigger_ReqParam rx_trigger_sync_info;
} MMRfTestCmd_RXTriggerFhc_Reqparam;

typedef struct MMRfTestCmd_RXTriggerFhc_CnfParam {
  uint8_t reserved[129];
} MMRfTestCmd_RXTriggerFhc_CnfParam;

typedef struct MMRfTestCmd_RXTriggerFhc_GetReport_ReqParam {
  uint8_t reserved;
} MMRfTestCmd_RXTriggerFhc_GetReport_ReqParam;

// A type other than MMTST_BASE_RX_TYPE and MMTST_CYS1_BASE_RX_TYPE gives VELK_FAILED, and nothing
// is sent.
VELK_API VELK_RESULT VELK_MMRf_EN_RX_TRIGGER_FHC_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmd_RXTriggerFhc_Reqparam* req,
                                                   const void* plan, int32_t plan_length,
                                                   MMRfTestCmd_RXTriggerFhc_CnfParam* cnf);
// Status 2 says that the trigger failed, any other but 1 that the start did.
VELK_API VELK_RESULT VELK_MMRf_EN_RX_TRIGGER_FHC_GET_REPORT_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_RXTriggerFhc_GetReport_ReqParam* req,
    MMRfTestCmd_EnFhcSxOffsetCal_CnfParam* cnf, void* report, int32_t report_room);

#endif
