// The path losses that an anchor calibration (VELK_MMRf_EN_FHC_ANCHOR_CAL_V8_r) has found, for the
// target to store.
#ifndef VELK_MMRF_ANCHOR_H
#define VELK_MMRF_ANCHOR_H

#include "velk/mmrf/types.h"

// --- Receive routes of type 1

typedef struct MMTST_SET_ANCHOR_RX_SETTING_FREQ_INFO_T {
  uint32_t freq_khz;
} MMTST_SET_ANCHOR_RX_SETTING_FREQ_INFO_T;

typedef struct MMTST_SET_ANCHOR_RX_SETTING_SC_RESULT_ENTRY_T {
  uint8_t elna_name_idx;
  uint8_t ilna_name_idx;
  int16_t pathloss;
} MMTST_SET_ANCHOR_RX_SETTING_SC_RESULT_ENTRY_T;

typedef struct MMTST_SET_ANCHOR_RX_SETTING_T1_RESULT_T {
  MMTST_SET_ANCHOR_RX_SETTING_SC_RESULT_ENTRY_T anchor_sc_pathloss_result[2];
} MMTST_SET_ANCHOR_RX_SETTING_T1_RESULT_T;

typedef struct MMTST_SET_ANCHOR_RX_T1_BY_FREQ {
  MMTST_SET_ANCHOR_RX_SETTING_FREQ_INFO_T anchor_rx_t1_freq_info;
  MMTST_SET_ANCHOR_RX_SETTING_T1_RESULT_T anchor_rx_t1_hpm_result[12];
  MMTST_SET_ANCHOR_RX_SETTING_T1_RESULT_T anchor_rx_t1_lpm_result[12];
} MMTST_SET_ANCHOR_RX_T1_BY_FREQ;

typedef struct MMTST_SET_ANCHOR_RX_SETTING_T1_MAIN_INFO_T {
  uint16_t band;
  uint16_t base_cal_idx;
  uint16_t current_anchor_sx;
  uint16_t freq_num;
} MMTST_SET_ANCHOR_RX_SETTING_T1_MAIN_INFO_T;

typedef struct MMTST_SET_ANCHOR_RX_T1_BY_ROUTE {
  MMTST_SET_ANCHOR_RX_SETTING_T1_MAIN_INFO_T anchor_rx_t1_main_info;
  MMTST_SET_ANCHOR_RX_T1_BY_FREQ anchor_rx_t1_by_freq[6];
} MMTST_SET_ANCHOR_RX_T1_BY_ROUTE;

// --- Of type 2: for a single carrier ("sc"), and gain by gain ("gbg")

typedef struct MMTST_SET_ANCHOR_RX_SETTING_T2_SC_RESULT_T {
  MMTST_SET_ANCHOR_RX_SETTING_SC_RESULT_ENTRY_T anchor_sc_pathloss_result[2][2];
} MMTST_SET_ANCHOR_RX_SETTING_T2_SC_RESULT_T;

typedef struct MMTST_SET_ANCHOR_RX_SETTING_GBG_RESULT_ENTRY_T {
  uint8_t elna_name_idx;
  uint8_t ilna_p0_name_idx;
  uint8_t ilna_p1_name_idx;
  int16_t pathloss;
  uint8_t padding[2];
} MMTST_SET_ANCHOR_RX_SETTING_GBG_RESULT_ENTRY_T;

typedef struct MMTST_SET_ANCHOR_RX_SETTING_T2_GBG_RESULT_T {
  MMTST_SET_ANCHOR_RX_SETTING_GBG_RESULT_ENTRY_T anchor_gbg_pathloss_result[2][2];
} MMTST_SET_ANCHOR_RX_SETTING_T2_GBG_RESULT_T;

typedef struct MMTST_SET_ANCHOR_RX_T2_BY_FREQ {
  MMTST_SET_ANCHOR_RX_SETTING_FREQ_INFO_T anchor_rx_t2_freq_info;
  MMTST_SET_ANCHOR_RX_SETTING_T2_SC_RESULT_T anchor_rx_sc_t2_hpm_result[12];
  MMTST_SET_ANCHOR_RX_SETTING_T2_SC_RESULT_T anchor_rx_sc_t2_lpm_result[12];
  MMTST_SET_ANCHOR_RX_SETTING_T2_GBG_RESULT_T anchor_rx_gbg_t2_hpm_result[12];
  MMTST_SET_ANCHOR_RX_SETTING_T2_GBG_RESULT_T anchor_rx_gbg_t2_lpm_result[12];
} MMTST_SET_ANCHOR_RX_T2_BY_FREQ;

typedef struct MMTST_SET_ANCHOR_RX_SETTING_T2_MAIN_INFO_T {
  uint16_t band;
  uint16_t base_cal_idx;
  uint16_t current_anchor_sx[2];
  uint16_t freq_num;
  uint8_t padding[2];
} MMTST_SET_ANCHOR_RX_SETTING_T2_MAIN_INFO_T;

typedef struct MMTST_SET_ANCHOR_RX_T2_BY_ROUTE {
  MMTST_SET_ANCHOR_RX_SETTING_T2_MAIN_INFO_T anchor_rx_t2_main_info;
  MMTST_SET_ANCHOR_RX_T2_BY_FREQ anchor_rx_t2_by_freq[6];
} MMTST_SET_ANCHOR_RX_T2_BY_ROUTE;

// --- The command

// The step counts hold for every route and frequency.
typedef struct MMRfTestCmd_EnSetAnchorRxSetting_V8 {
  MMTST_RAT_E rat;
  uint8_t is_update_nvram;
  uint16_t anchor_rx_t1_route_count;
  uint16_t anchor_rx_t1_hpm_step_count;
  uint16_t anchor_rx_t1_lpm_step_count;
  uint16_t anchor_rx_t2_route_count;
  uint16_t anchor_rx_t2_sc_hpm_step_count;
  uint16_t anchor_rx_t2_sc_lpm_step_count;
  uint16_t anchor_rx_t2_gbg_hpm_step_count;
  uint16_t anchor_rx_t2_gbg_lpm_step_count;
  MMTST_SET_ANCHOR_RX_T1_BY_ROUTE anchor_rx_t1_by_route[50];
  MMTST_SET_ANCHOR_RX_T2_BY_ROUTE anchor_rx_t2_by_route[8];
} MMRfTestCmd_EnSetAnchorRxSetting_V8;

typedef struct MMRfTestCmd_EnSetAnchorRxSetting_CnfParam {
  uint8_t status;  // the caller must look
  char set_ini_status_code[128];
} MMRfTestCmd_EnSetAnchorRxSetting_CnfParam;

// Only what is counted travels. VELK_INVALID_ARGUMENTS when that is more than 61,440 bytes, or when
// a count exceeds its array.
VELK_API VELK_RESULT VELK_MMRf_EN_SetAnchorRxSetting_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetAnchorRxSetting_V8* req,
    MMRfTestCmd_EnSetAnchorRxSetting_CnfParam* cnf);

#endif
