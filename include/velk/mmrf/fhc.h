// Fast hopping calibration (FHC) of V7 and V8: the target runs through a plan of measurements in
// one go, while the tester follows the same plan.
//
// A plan has three groups: transmit ("TX SC 1x"), receive on a single carrier ("RX SC 2x"), and
// receive gain by gain ("RX GBG 2x"). An entry counts the blocks of a group for each route; the
// blocks follow each other in the group's array. A count beyond its array gives
// VELK_INVALID_ARGUMENTS, a status that isn't good VELK_FAILED. The results are too large for a
// stack.
#ifndef VELK_MMRF_FHC_H
#define VELK_MMRF_FHC_H

#include "velk/mmrf/types.h"

// --- V7

// Each begins with band, route and number of frequencies; the layout is the target's.
typedef struct MMTST_FHC_CMD_TX_SC_1X_BLK_T {
  uint8_t reserved[864];
} MMTST_FHC_CMD_TX_SC_1X_BLK_T;

typedef struct MMTST_FHC_CMD_RX_SC_2X_BLK_T {
  uint8_t reserved[136];
} MMTST_FHC_CMD_RX_SC_2X_BLK_T;

typedef struct MMTST_FHC_CMD_RX_GBG_2X_BLK_T {
  uint8_t reserved[284];
} MMTST_FHC_CMD_RX_GBG_2X_BLK_T;

// What was measured at one frequency.
typedef struct MMTST_FHC_RPT_TX_SC_1X_T {
  int16_t tx_pd_value[10];  // of the power detector
} MMTST_FHC_RPT_TX_SC_1X_T;

typedef struct MMTST_FHC_RPT_RX_SC_2X_T {
  int16_t rssi[2][2][10];
} MMTST_FHC_RPT_RX_SC_2X_T;

typedef struct MMTST_FHC_RPT_RX_GBG_2X_T {
  int16_t rssi[2][2][2][48];
} MMTST_FHC_RPT_RX_GBG_2X_T;

typedef struct MMTST_FHC_RPT_TX_SC_1X_BLK_T {
  MMTST_FHC_RPT_TX_SC_1X_T freq[16];
} MMTST_FHC_RPT_TX_SC_1X_BLK_T;

typedef struct MMTST_FHC_RPT_RX_SC_2X_BLK_T {
  MMTST_FHC_RPT_RX_SC_2X_T freq[16];
} MMTST_FHC_RPT_RX_SC_2X_BLK_T;

typedef struct MMTST_FHC_RPT_RX_GBG_2X_BLK_T {
  MMTST_FHC_RPT_RX_GBG_2X_T freq[16];
} MMTST_FHC_RPT_RX_GBG_2X_BLK_T;

typedef struct MMTST_FHC_ENTRY_T {
  uint8_t route_cnt;
  uint8_t blk_cnt_by_route[100] VELK_COUNTED_BY(route_cnt);
  uint16_t raw_data_offset;  // the library's affair
} MMTST_FHC_ENTRY_T;

typedef struct MMRfTestCmd_EN_StartFHCV7 {
  MMTST_RAT_E rat;
  uint8_t switch_time;
  uint8_t tx_rx_switch_time;
  uint16_t rx_instrument_meas_start_offset;
  MMTST_FHC_ENTRY_T tx_data;
  MMTST_FHC_ENTRY_T rx_sc_2x_data;
  MMTST_FHC_ENTRY_T rx_gbg_2x_data;
  MMTST_FHC_CMD_TX_SC_1X_BLK_T tx_blk[71];
  MMTST_FHC_CMD_RX_SC_2X_BLK_T rx_sc_2x_blk[451];
  MMTST_FHC_CMD_RX_GBG_2X_BLK_T rx_gbg_2x_blk[216];
} MMRfTestCmd_EN_StartFHCV7;

typedef struct MMRfTestResult_EN_StartFHCV7 {
  MMTST_FHC_ENTRY_T tx_data;
  MMTST_FHC_ENTRY_T rx_sc_2x_data;
  MMTST_FHC_ENTRY_T rx_gbg_2x_data;
  MMTST_FHC_RPT_TX_SC_1X_BLK_T tx_blk[100];
  MMTST_FHC_RPT_RX_SC_2X_BLK_T rx_sc_2x_blk[100];
  MMTST_FHC_RPT_RX_GBG_2X_BLK_T rx_gbg_2x_blk[5];
} MMRfTestResult_EN_StartFHCV7;

// VELK_INTERNAL_DB_ERROR for more than 61,440 bytes of blocks.
VELK_API VELK_RESULT VELK_MMRf_EN_FHC_V7_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_EN_StartFHCV7* req,
                                           MMRfTestResult_EN_StartFHCV7* cnf);

typedef struct MMTST_FHC_ENTRY_2_T {
  uint8_t route_cnt;
  uint8_t blk_cnt_by_route[300];
  uint16_t raw_data_offset;
} MMTST_FHC_ENTRY_2_T;

typedef struct MMRfTestCmd_EN_StartFHCV7_2 {
  MMTST_RAT_E rat;
  uint8_t switch_time;
  uint8_t tx_rx_switch_time;
  uint16_t rx_instrument_meas_start_offset;
  MMTST_FHC_ENTRY_2_T tx_data;
  MMTST_FHC_ENTRY_2_T rx_sc_2x_data;
  MMTST_FHC_ENTRY_2_T rx_gbg_2x_data;
  MMTST_FHC_CMD_TX_SC_1X_BLK_T tx_blk[71];
  MMTST_FHC_CMD_RX_SC_2X_BLK_T rx_sc_2x_blk[451];
  MMTST_FHC_CMD_RX_GBG_2X_BLK_T rx_gbg_2x_blk[216];
} MMRfTestCmd_EN_StartFHCV7_2;

typedef struct MMRfTestResult_EN_StartFHCV7_2 {
  MMTST_FHC_ENTRY_2_T tx_data;
  MMTST_FHC_ENTRY_2_T rx_sc_2x_data;
  MMTST_FHC_ENTRY_2_T rx_gbg_2x_data;
  MMTST_FHC_RPT_TX_SC_1X_BLK_T tx_blk[300];
  MMTST_FHC_RPT_RX_SC_2X_BLK_T rx_sc_2x_blk[300];
  MMTST_FHC_RPT_RX_GBG_2X_BLK_T rx_gbg_2x_blk[5];
} MMRfTestResult_EN_StartFHCV7_2;

// Whatever goes wrong with the exchange, a time-out and a cancel too, gives
// VELK_COMMUNICATION_ERROR.
VELK_API VELK_RESULT VELK_MMRf_EN_FHC_V7_2_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestCmd_EN_StartFHCV7_2* req,
                                             MMRfTestResult_EN_StartFHCV7_2* cnf);

// How amplifier and power detector were compensated for the temperature during the last plan.
typedef struct MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_INFO_STEP_T {
  int16_t degree;
  int16_t pa_temp_comp;
  int16_t pd_temp_comp;
} MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_INFO_STEP_T;

typedef struct MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_FREQ_T {
  MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_INFO_STEP_T step[10];
} MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_FREQ_T;

typedef struct MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_INFO_BLK_T {
  MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_FREQ_T freq[16];
} MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_INFO_BLK_T;

typedef struct MMRfTestResultBlockNumReq {
  int16_t block_num;  // to read, 0 to 71
} MMRfTestResultBlockNumReq;

typedef struct MMRfTestResultGetFhcPaPdTempCompArray {
  MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_INFO_BLK_T blk[71];
} MMRfTestResultGetFhcPaPdTempCompArray;

VELK_API VELK_RESULT VELK_MMRf_EnGetPaPdTempComp_V7_r(int handle, uint32_t ms_timeout,
                                                      const MMRfTestResultBlockNumReq* req,
                                                      MMRfTestResultGetFhcPaPdTempCompArray* cnf);

// --- The anchor calibration of V8. It counts blocks for each calibration item, and reports each
// frequency of each block in a record of its own.

// Each begins with band, number of frequencies, calibration index and index of the synthesizer
// list.
typedef struct MMTST_FHC_ANCHOR_CAL_CMD_TX_SC_1X_BLK_T {
  uint8_t reserved[1024];
} MMTST_FHC_ANCHOR_CAL_CMD_TX_SC_1X_BLK_T;

typedef struct MMTST_FHC_ANCHOR_CAL_CMD_RX_SC_2X_BLK_T {
  uint8_t reserved[180];
} MMTST_FHC_ANCHOR_CAL_CMD_RX_SC_2X_BLK_T;

typedef struct MMTST_FHC_ANCHOR_CAL_CMD_RX_GBG_2X_BLK_T {
  uint8_t reserved[480];
} MMTST_FHC_ANCHOR_CAL_CMD_RX_GBG_2X_BLK_T;

typedef struct MMTST_FHC_ANCHOR_CAL_RPT_TX_SC_1X_T {
  uint16_t cal_cnt_idx;
  uint8_t blk_idx;
  uint8_t freq_idx;
  uint16_t rpt_freq_idx;
  int16_t tx_pd_value[10];
  int16_t degree[10];
  int16_t pa_temp_comp[10];
  int16_t pd_temp_comp[10];
} MMTST_FHC_ANCHOR_CAL_RPT_TX_SC_1X_T;

typedef struct MMTST_FHC_ANCHOR_CAL_RPT_TX_SC_1X_BLK_T {
  MMTST_FHC_ANCHOR_CAL_RPT_TX_SC_1X_T report;
} MMTST_FHC_ANCHOR_CAL_RPT_TX_SC_1X_BLK_T;

typedef struct MMTST_FHC_ANCHOR_CAL_RPT_RX_SC_2X_BLK_T {
  uint8_t reserved[86];
} MMTST_FHC_ANCHOR_CAL_RPT_RX_SC_2X_BLK_T;

typedef struct MMTST_FHC_ANCHOR_CAL_RPT_RX_GBG_2X_BLK_T {
  uint8_t reserved[774];
} MMTST_FHC_ANCHOR_CAL_RPT_RX_GBG_2X_BLK_T;

typedef struct MMTST_FHC_ANCHOR_REQ_ENTRY_T {
  uint16_t cal_cnt;
  uint8_t blk_cnt_by_srx_idx[450];
  uint16_t raw_data_offset;
} MMTST_FHC_ANCHOR_REQ_ENTRY_T;

typedef struct MMTST_FHC_ANCHOR_CNF_ENTRY_T {
  uint16_t cal_cnt;
  uint8_t blk_cnt_by_srx_idx[450];
  uint8_t freq_num[450];  // of each block
  uint16_t raw_data_offset;
} MMTST_FHC_ANCHOR_CNF_ENTRY_T;

typedef struct MMRfTestCmd_EN_StartFHCV8 {
  MMTST_RAT_E rat;
  uint8_t switch_time;
  uint8_t tx_rx_switch_time;
  uint16_t rx_instrument_meas_start_offset;
  MMTST_FHC_ANCHOR_REQ_ENTRY_T tx_sc_1x_data;
  MMTST_FHC_ANCHOR_REQ_ENTRY_T rx_sc_2x_data;
  MMTST_FHC_ANCHOR_REQ_ENTRY_T rx_gbg_2x_data;
  uint8_t reserved[2];
  MMTST_FHC_ANCHOR_CAL_CMD_TX_SC_1X_BLK_T tx_blk[60];
  MMTST_FHC_ANCHOR_CAL_CMD_RX_SC_2X_BLK_T rx_sc_2x_blk[341];
  MMTST_FHC_ANCHOR_CAL_CMD_RX_GBG_2X_BLK_T rx_gbg_2x_blk[128];
} MMRfTestCmd_EN_StartFHCV8;

typedef struct MMRfTestResult_EN_StartFHCV8 {
  uint8_t reserved[130];
  MMTST_FHC_ANCHOR_CNF_ENTRY_T tx_sc_1x_data;
  MMTST_FHC_ANCHOR_CNF_ENTRY_T rx_sc_2x_data;
  MMTST_FHC_ANCHOR_CNF_ENTRY_T rx_gbg_2x_data;
  MMTST_FHC_ANCHOR_CAL_RPT_TX_SC_1X_BLK_T tx_blk[714];
  MMTST_FHC_ANCHOR_CAL_RPT_RX_SC_2X_BLK_T rx_sc_2x_blk[714];
  MMTST_FHC_ANCHOR_CAL_RPT_RX_GBG_2X_BLK_T rx_gbg_2x_blk[79];
} MMRfTestResult_EN_StartFHCV8;

// VELK_INTERNAL_DB_ERROR for more than 61,440 bytes of blocks, VELK_COMMUNICATION_ERROR for
// whatever goes wrong with the exchange.
VELK_API VELK_RESULT VELK_MMRf_EN_FHC_ANCHOR_CAL_V8_r(int handle, uint32_t ms_timeout,
                                                      const MMRfTestCmd_EN_StartFHCV8* req,
                                                      MMRfTestResult_EN_StartFHCV8* cnf);

#endif
