// Tuning the envelope tracking in the lab, V7: what all searches start from, and the search for the
// delay of the path.
//
// Tables travel whole; the statuses are the caller's to judge.
#ifndef VELK_MMRF_ET_DELAY_V7_H
#define VELK_MMRF_ET_DELAY_V7_H

#include "velk/mmrf/et_v7.h"

// The factory calibration, and then the searches in the order in which they are run. "ETM" is the
// modulator, "GC" the compensation of the gain.
typedef enum MMET_CALIBRATION_E VELK_ENUM {
  MMET_FACTORY_K = 0,
  MMET_INITIAL_DELAY_SEARCH = 1,
  MMET_ETM_BIAS_SEARCH = 2,
  MMET_PA_BIAS_SEARCH = 3,
  MMET_GC_SEARCH = 4,
  MMET_FINAL_DELAY_SEARCH = 5,
} MMET_CALIBRATION_E;

typedef enum MMET_DELAY_TUNING_E VELK_ENUM {
  MMET_DELAY_TUNING_INITIAL = 0,
  MMET_DELAY_TUNING_FINAL = 1,
  MMET_PA_BIAS_TUNING = 2,
  MMET_ETM_BIAS_TUNING = 3,
  MMET_GC_TUNING = 4,
  MMET_DELAY_TUNING_MAX = 2147483647,
} MMET_DELAY_TUNING_E;

typedef struct MMET_BW_INFO_V2_T {
  uint16_t comp_route;
  uint16_t band;
  uint32_t agg_bw_khz;
  uint16_t num_of_blk;
  uint8_t data_start;
} MMET_BW_INFO_V2_T;

typedef struct MMET_LAB_TUNING_PA_INFO_T {
  uint8_t is_et_pa_temp_compensation_optimized;
  uint8_t pa_section_used;
  uint16_t et_mode_threshold;
  uint16_t prf[2];
  int16_t pa_temp_compensate_value[8];
} MMET_LAB_TUNING_PA_INFO_T;

typedef struct MMET_LAB_TUNING_ALG_INFO_T {
  uint16_t etdpd_alg_ctrl;
  int16_t tr_value_subband[8];
  int16_t tr_value_edge[3][2];
  uint32_t etdpd_alg_param_0[8];
  uint32_t etdpd_alg_param_1[8];
} MMET_LAB_TUNING_ALG_INFO_T;

typedef struct MMET_LAB_TUNING_ETM_CONFIG_T {
  uint8_t rg_la_zero_bw[8];
  uint8_t etm_ldo_pavcc1[2];
  uint8_t vpa_max[2];
  uint8_t vpa_min[2];
  uint8_t vset_max;
  uint8_t vset_min;
  uint8_t vab_max;
  uint8_t vab_min;
  uint8_t esc_vpa_mean_target_t[2];
  uint8_t esc_vab_target_t[2];
} MMET_LAB_TUNING_ETM_CONFIG_T;

// --- Starting. `delay_tuning_item` chooses the member of both unions.

typedef struct MMET_INITIAL_DELAY_INFO {
  uint8_t fast_search_flag;
  int16_t fast_search_lower_bound;
  int16_t fast_search_upper_bound;
  uint16_t dly_step[8];
  int16_t dly_start[8];
  int16_t dly_end[8];
} MMET_INITIAL_DELAY_INFO;

typedef struct MMET_FINAL_DELAY_INFO {
  uint16_t dly_step[8];
  uint16_t dly_trial[8];
} MMET_FINAL_DELAY_INFO;

typedef union MMET_DELAY_INFO_U {
  MMET_INITIAL_DELAY_INFO initial_delay_info;
  MMET_FINAL_DELAY_INFO final_delay_info;
} MMET_DELAY_INFO_U;

typedef struct MMRfTestCmd_StartEtDelayTuning_V7_ReqParam {
  MMTST_RAT_E rat;
  uint16_t num_of_bw_info;
  uint16_t performance_check_switch_bitmap;
  MMET_DELAY_TUNING_E delay_tuning_item;
  MMET_DELAY_INFO_U delay_info;
  MMET_BW_INFO_V2_T et_bw_info[48];
} MMRfTestCmd_StartEtDelayTuning_V7_ReqParam;

typedef struct MMET_INITIAL_DELAY_INPUT_PARAMETER_T {
  MMET_LAB_TUNING_PA_INFO_T pa_info;
  MMET_LAB_TUNING_ALG_INFO_T alg_info;
  MMET_LAB_TUNING_ETM_CONFIG_T etm_config;
} MMET_INITIAL_DELAY_INPUT_PARAMETER_T;

typedef struct MMET_FINAL_DELAY_INPUT_PARAMETER_T {
  MMET_LAB_TUNING_PA_INFO_T pa_info;
  MMET_LAB_TUNING_ALG_INFO_T alg_info;
  MMET_LAB_TUNING_ETM_CONFIG_T etm_config;
  MMET_VELK_LAB_DELAY_INI_T group_delay;
  MMET_VELK_LAB_GC_INI_T gainComp;
  MMET_DETROUGH_INFO_T detrough_info;
} MMET_FINAL_DELAY_INPUT_PARAMETER_T;

typedef union MMET_DELAY_INPUT_PARAMETER_U {
  MMET_INITIAL_DELAY_INPUT_PARAMETER_T initial_delay_input;
  MMET_FINAL_DELAY_INPUT_PARAMETER_T final_delay_input;
} MMET_DELAY_INPUT_PARAMETER_U;

typedef struct MMRfTestCmd_StartEtDelayTuning_V7_ReqPdu {
  MMET_DELAY_INPUT_PARAMETER_U delay_input[48];
} MMRfTestCmd_StartEtDelayTuning_V7_ReqPdu;

typedef struct MMRfTestCmd_StartEtDelayTuning_V7_CnfParam {
  MMTST_RAT_E rat;
  uint8_t cal_status;
  MMRfTestCmd_StartEtFacCal_V7_CnfInfo et_error_msg;
} MMRfTestCmd_StartEtDelayTuning_V7_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_StartEtDelayTuning_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtDelayTuning_V7_ReqParam* req,
    const MMRfTestCmd_StartEtDelayTuning_V7_ReqPdu* req_pdu,
    MMRfTestCmd_StartEtDelayTuning_V7_CnfParam* cnf);

// --- The delays that were found

typedef struct MMRfTestCmd_GetEtDelayTuningResult_V7_ReqParam {
  MMTST_RAT_E rat;
  uint16_t num_of_bw_info;
  MMET_BW_INFO_V2_T et_bw_info[48];
} MMRfTestCmd_GetEtDelayTuningResult_V7_ReqParam;

typedef struct MMRfTestCmd_GetEtDelayTuningResult_V7_CnfParam {
  MMTST_RAT_E rat;
  uint16_t num_of_bw_info;
  MMET_BW_INFO_V2_T et_bw_info[48];
} MMRfTestCmd_GetEtDelayTuningResult_V7_CnfParam;

typedef struct MMET_DELAY_RESULT_T {
  MMET_VELK_LAB_DELAY_INI_T group_delay;
} MMET_DELAY_RESULT_T;

typedef struct MMRfTestCmd_GetEtDelayTuningResult_V7_CnfPdu {
  MMET_DELAY_RESULT_T delay_result[48];
} MMRfTestCmd_GetEtDelayTuningResult_V7_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_GetEtDelayTuningResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtDelayTuningResult_V7_ReqParam* req,
    MMRfTestCmd_GetEtDelayTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtDelayTuningResult_V7_CnfPdu* cnf_pdu);

// --- The report of the search, one pack with each call

typedef struct MMRfTestCmd_GetEtDelayTuningRpt_V7_ReqParam {
  MMTST_RAT_E rat;
  uint16_t pack_index;
} MMRfTestCmd_GetEtDelayTuningRpt_V7_ReqParam;

typedef struct MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfParam {
  MMTST_RAT_E rat;
  uint16_t total_num_of_pack;
  uint16_t pack_idx;
  uint16_t info_num;  // entries in use of info_table
  uint16_t rpt_num;   // and of rpt_table
} MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfParam;

typedef struct MMET_LABTUNING_LOG_INFO_T {
  uint16_t band;
  uint16_t comp_route;
  uint32_t agg_bw_khz;
  uint16_t subband_idx;
  uint16_t rb_case;
  uint16_t tbl_start;
  uint8_t tbl_offset[2][2];
} MMET_LABTUNING_LOG_INFO_T;

typedef struct MMET_LABTUNING_LOG_REPORT_T {
  int16_t delay;
  uint16_t aclr;
} MMET_LABTUNING_LOG_REPORT_T;

typedef struct MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfPdu {
  MMET_LABTUNING_LOG_INFO_T info_table[672];
  MMET_LABTUNING_LOG_REPORT_T rpt_table[12000];
} MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_GetEtDelayTuningRpt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtDelayTuningRpt_V7_ReqParam* req,
    MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfPdu* cnf_pdu);

#endif
