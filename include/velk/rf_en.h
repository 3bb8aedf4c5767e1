// Records that the LTE radio, the NR radio and the multi-mode commands have in common.
#ifndef VELK_RF_EN_H
#define VELK_RF_EN_H

#include "velk/types.h"

typedef enum MMTST_RAT_E VELK_ENUM {
  MMTST_RAT_LTE = 0,
  MMTST_RAT_NR = 1,
} MMTST_RAT_E;

// --- The RX trigger: the target opens a window, and begins when it receives a signal in it.

typedef enum MMTST_RX_TRIGGER_STAGE_E VELK_ENUM {
  MMTST_RX_TRIGGER_STAGE_WIN_ON = 0,
  MMTST_RX_TRIGGER_STAGE_RSSI_REPORT = 1,
  MMTST_RX_TRIGGER_STAGE_WIN_ON_RSSI_REPORT = 2,
  MMTST_RX_TRIGGER_STAGE_MAX = 0x7FFFFFFF,
} MMTST_RX_TRIGGER_STAGE_E;

typedef enum MMTST_RX_TRIGGER_RESULT_E VELK_ENUM {
  MMTST_RX_TRIGGER_CNF_NO_MEANING = 0,
  MMTST_RX_TRIGGER_CNF_WIN_ON_PASS = 1,
  MMTST_RX_TRIGGER_CNF_WIN_ON_FAIL = 2,
  MMTST_RX_TRIGGER_CNF_RSSI_TRIGGER_PASS = 3,
  MMTST_RX_TRIGGER_CNF_RSSI_TRIGGER_FAIL = 4,
  MMTST_RX_TRIGGER_CNF_RSSI_TRIGGER_OVERTIME = 5,
  MMTST_RX_TRIGGER_CNF_MAX = 0x7FFFFFFF,
} MMTST_RX_TRIGGER_RESULT_E;

typedef struct MMRfTestCmd_EnRxTrigger_ReqParam {
  MMTST_RAT_E rat;
  int16_t dl_power;
  uint16_t trigger_power_offset;
  uint16_t trigger_ant_mask;
  uint16_t band;
  uint16_t verify_idx;
  uint32_t dl_freq_khz;
  uint32_t bw_khz;
  uint32_t dl_signal_type;
  uint32_t timeout_ms;
  MMTST_RX_TRIGGER_STAGE_E rx_trigger_stage;
} MMRfTestCmd_EnRxTrigger_ReqParam;

typedef struct MMRfTestCmd_EnRxTrigger_CnfParam {
  MMTST_RX_TRIGGER_STAGE_E rx_trigger_stage;
  MMTST_RX_TRIGGER_RESULT_E rx_trigger_result;
  uint16_t rssi_report_num;
  uint16_t stop_cnf_time;
} MMRfTestCmd_EnRxTrigger_CnfParam;

// --- What a receiver has sampled on its two paths

typedef struct RfIqDump {
  uint32_t iq_dump_p0[4096];
  uint32_t iq_dump_p1[4096];
} RfIqDump;

// --- Which TX routes go with which RX routes

typedef struct NL1TSTCmd_GetTxRouteElement {
  uint16_t rx_route;
  uint16_t tx_route;
} NL1TSTCmd_GetTxRouteElement;

typedef struct MMRfTestCmd_GetTxRouteListV7_DynSize_Cnt_T {
  uint32_t count;
} MMRfTestCmd_GetTxRouteListV7_DynSize_Cnt_T;

typedef struct MMRfTestCmd_GetTxRouteListV7_DynSize_DataPtr_T {
  NL1TSTCmd_GetTxRouteElement* routes;  // the caller's room for as many as were counted
} MMRfTestCmd_GetTxRouteListV7_DynSize_DataPtr_T;

// The same pairs, gathered by their RX route.
typedef struct RfTxRoutesOfRxRoute {
  uint16_t rx_route;
  uint16_t tx_route_num;
  uint16_t tx_route[100] VELK_COUNTED_BY(tx_route_num);
} RfTxRoutesOfRxRoute;

#endif
