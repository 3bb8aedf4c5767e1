// Tuning the envelope tracking in the lab, V7: the biases of modulator ("ETM") and amplifier, and
// the compensation of the gain ("GC").
//
// Each search is started for a candidate; the chosen ones are then written back. Tables travel
// whole; the statuses are the caller's to judge.
#ifndef VELK_MMRF_ET_BIAS_V7_H
#define VELK_MMRF_ET_BIAS_V7_H

#include "velk/mmrf/et_delay_v7.h"

typedef struct MMET_RF_KPI_INFO_T {
  uint32_t freq_khz;
  uint32_t cbw_khz;
  uint16_t scs_khz;
  uint16_t tx_pwr;
  uint16_t rb_length;
} MMET_RF_KPI_INFO_T;

typedef struct MMET_RF_KPI_TBL_T {
  uint8_t case_num;
  MMET_RF_KPI_INFO_T case_tbl[40];
} MMET_RF_KPI_TBL_T;

// What the search of a block starts from.
typedef struct MMET_ETM_PARAMETER_T {
  MMET_LAB_TUNING_PA_INFO_T pa_info;
  MMET_LAB_TUNING_ALG_INFO_T alg_info;
  MMET_LAB_TUNING_ETM_CONFIG_T etm_config;
  MMET_VELK_LAB_DELAY_INI_T group_delay;
  MMET_RF_KPI_TBL_T rf_kpi_tbl;
} MMET_ETM_PARAMETER_T;

typedef MMET_ETM_PARAMETER_T MMET_PA_PARAMETER_T;

typedef MMET_ETM_PARAMETER_T MMET_GC_PARAMETER_T;

// --- The modulator

typedef struct MMRfTestCmd_StartEtmBiasTuning_V7_ReqParam {
  MMTST_RAT_E rat;
  uint16_t num_of_bw_info;
  uint16_t performance_check_switch_bitmap;
  uint16_t dly_step[8];
  uint16_t dly_trial[8];
  uint16_t candidate_index;
  MMET_BW_INFO_V2_T et_bw_info[32];
} MMRfTestCmd_StartEtmBiasTuning_V7_ReqParam;

typedef struct MMRfTestCmd_StartEtmBiasTuning_V7_ReqPdu {
  MMET_ETM_PARAMETER_T etm_input[32];
} MMRfTestCmd_StartEtmBiasTuning_V7_ReqPdu;

typedef struct MMRfTestCmd_StartEtmBiasTuning_V7_CnfParam {
  MMTST_RAT_E rat;
  uint8_t cal_status;
  MMRfTestCmd_StartEtFacCal_V7_CnfInfo et_error_msg;
} MMRfTestCmd_StartEtmBiasTuning_V7_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_StartEtmBiasTuning_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtmBiasTuning_V7_ReqParam* req,
    const MMRfTestCmd_StartEtmBiasTuning_V7_ReqPdu* req_pdu,
    MMRfTestCmd_StartEtmBiasTuning_V7_CnfParam* cnf);

typedef struct MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqParam {
  MMTST_RAT_E rat;
  uint8_t is_write_to_nvram;
  uint16_t etm_data_num;
} MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqParam;

typedef struct MMET_ETM_UPDATE_T {
  uint16_t valid_cnt;
  uint16_t candidate_list[16];
  uint32_t etm_group_idx_list[16];
} MMET_ETM_UPDATE_T;

typedef struct MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqPdu {
  MMET_ETM_UPDATE_T etm_update_tbl[300];
} MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqPdu;

typedef struct MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfParam {
  MMTST_RAT_E rat;
  uint8_t set_status;
  uint16_t etm_data_num;
} MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfParam;

typedef struct MMET_ETM_UPDATE_RESULT_T {
  uint16_t etm_block_idx;
  uint16_t etm_data_idx;
  uint16_t etm_addr[3];
  uint16_t etm_cw[16][3];
} MMET_ETM_UPDATE_RESULT_T;

typedef struct MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfPdu {
  MMET_ETM_UPDATE_RESULT_T etm_update_result_tbl[300];
} MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_SetEtmBiasTuningResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqParam* req,
    const MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqPdu* req_pdu,
    MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfPdu* cnf_pdu);

// --- The amplifier

typedef struct MMRfTestCmd_StartEtPaBiasTuning_V7_ReqParam {
  MMTST_RAT_E rat;
  uint16_t num_of_bw_info;
  uint16_t performance_check_switch_bitmap;
  uint16_t dly_step[8];
  uint16_t dly_trial[8];
  uint16_t candidate_idx;
  MMET_BW_INFO_V2_T et_bw_info[32];
} MMRfTestCmd_StartEtPaBiasTuning_V7_ReqParam;

typedef struct MMRfTestCmd_StartEtPaBiasTuning_V7_ReqPdu {
  MMET_PA_PARAMETER_T pa_input[32];
} MMRfTestCmd_StartEtPaBiasTuning_V7_ReqPdu;

typedef struct MMRfTestCmd_StartEtPaBiasTuning_V7_CnfParam {
  MMTST_RAT_E rat;
  uint8_t cal_status;
  MMRfTestCmd_StartEtFacCal_V7_CnfInfo et_error_msg;
} MMRfTestCmd_StartEtPaBiasTuning_V7_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_StartEtPaBiasTuning_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtPaBiasTuning_V7_ReqParam* req,
    const MMRfTestCmd_StartEtPaBiasTuning_V7_ReqPdu* req_pdu,
    MMRfTestCmd_StartEtPaBiasTuning_V7_CnfParam* cnf);

typedef struct MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqParam {
  MMTST_RAT_E rat;
  uint8_t is_write_to_nvram;
  uint16_t pa_data_num;
} MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqParam;

typedef struct MMET_ET_PA_UPDATE_T {
  uint16_t valid_cnt;
  uint16_t candidate_idx[2];
  uint32_t pa_group_idx_list[2];
} MMET_ET_PA_UPDATE_T;

typedef struct MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqPdu {
  MMET_ET_PA_UPDATE_T pa_update_tbl[500];
} MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqPdu;

typedef struct MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfParam {
  MMTST_RAT_E rat;
  uint8_t set_status;
  uint16_t pa_data_num;
} MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfParam;

typedef struct MMET_ET_PA_UPDATE_RESULT_T {
  uint16_t pa_block_idx;
  uint16_t pa_data_idx;
  uint16_t pa_addr[2][5];
  uint16_t pa_cw[2][5];
} MMET_ET_PA_UPDATE_RESULT_T;

typedef struct MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfPdu {
  MMET_ET_PA_UPDATE_RESULT_T pa_update_result_tbl[500];
} MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_SetEtPaBiasTuningResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqParam* req,
    const MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqPdu* req_pdu,
    MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfPdu* cnf_pdu);

// --- The gain

typedef struct MMET_GC_TUNE_INFO_T {
  int8_t GC[2];
} MMET_GC_TUNE_INFO_T;

typedef struct MMRfTestCmd_StartEtGcTuning_V7_ReqParam {
  MMTST_RAT_E rat;
  uint16_t num_of_bw_info;
  uint16_t performance_check_switch_bitmap;
  uint16_t dly_step[8];
  uint16_t dly_trial[8];
  MMET_BW_INFO_V2_T et_bw_info[32];
  MMET_GC_TUNE_INFO_T gc_tune_info[32];
} MMRfTestCmd_StartEtGcTuning_V7_ReqParam;

typedef struct MMRfTestCmd_StartEtGcTuning_V7_ReqPdu {
  MMET_GC_PARAMETER_T gc_input[32];
} MMRfTestCmd_StartEtGcTuning_V7_ReqPdu;

typedef struct MMRfTestCmd_StartEtGcTuning_V7_CnfPdu {
  uint16_t num_of_bw_info;
  MMET_BW_INFO_V2_T et_bw_info[32];
  MMET_GC_TUNE_INFO_T gc_tune_info[32];
  MMET_DETROUGH_INFO_T detrough_info[32];
} MMRfTestCmd_StartEtGcTuning_V7_CnfPdu;

typedef struct MMRfTestCmd_StartEtGcTuning_V7_CnfParam {
  MMTST_RAT_E rat;
  uint8_t cal_status;
  MMRfTestCmd_StartEtFacCal_V7_CnfInfo et_error_msg;
} MMRfTestCmd_StartEtGcTuning_V7_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_StartEtGcTuning_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtGcTuning_V7_ReqParam* req,
    const MMRfTestCmd_StartEtGcTuning_V7_ReqPdu* req_pdu,
    MMRfTestCmd_StartEtGcTuning_V7_CnfParam* cnf, MMRfTestCmd_StartEtGcTuning_V7_CnfPdu* cnf_pdu);

typedef struct MMRfTestCmd_GetEtFullGcOptResult_V7_ReqParam {
  MMTST_RAT_E rat;
  uint16_t gc_data_num;
} MMRfTestCmd_GetEtFullGcOptResult_V7_ReqParam;

typedef struct MMET_ET_GC_UPDATE_T {
  uint16_t valid_cnt;
  int8_t gc_candidate_list[32];
  uint16_t detrough_list[32];
  uint32_t gc_group_idx_list[32];
} MMET_ET_GC_UPDATE_T;

typedef struct MMRfTestCmd_GetEtFullGcOptResult_V7_ReqPdu {
  MMET_ET_GC_UPDATE_T gc_update_tbl[250];
} MMRfTestCmd_GetEtFullGcOptResult_V7_ReqPdu;

typedef struct MMRfTestCmd_GetEtFullGcOptResult_V7_CnfParam {
  MMTST_RAT_E rat;
  uint8_t set_status;
  uint16_t gc_data_num;
} MMRfTestCmd_GetEtFullGcOptResult_V7_CnfParam;

typedef struct MMET_ET_GC_UPDATE_RESULT_T {
  uint16_t comp_route;
  uint16_t band;
  uint32_t agg_bw_khz;
  uint16_t lut_idx;
  uint16_t blk_num;
  int8_t opt_gc[32];
  uint16_t detrough_list[32];
} MMET_ET_GC_UPDATE_RESULT_T;

typedef struct MMRfTestCmd_GetEtFullGcOptResult_V7_CnfPdu {
  MMET_ET_GC_UPDATE_RESULT_T gc_update_result_tbl[250];
} MMRfTestCmd_GetEtFullGcOptResult_V7_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_GetEtFullGcOptResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtFullGcOptResult_V7_ReqParam* req,
    const MMRfTestCmd_GetEtFullGcOptResult_V7_ReqPdu* req_pdu,
    MMRfTestCmd_GetEtFullGcOptResult_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtFullGcOptResult_V7_CnfPdu* cnf_pdu);

// --- The groups of candidates that the target's database of smart characterisation has for each
// input

typedef struct MMRFTestCmd_EnQueryEtSmartCharDb_ReqParam {
  MMTST_RAT_E rat_idx;
  uint16_t blank_query_num;  // inputs in use
  uint8_t query_etm_bias_info;
  uint8_t query_pa_bias_info;
  uint8_t query_gc_search_info;
} MMRFTestCmd_EnQueryEtSmartCharDb_ReqParam;

typedef struct MMTST_ETSC_GROUP_INPUT_T {
  uint16_t band;
  uint16_t route_idx;
  uint32_t ul_bw_khz;
  uint32_t freq_khz;
  MMTST_SCS_E tx_scs;
  uint16_t rb_length;
  int16_t power;
} MMTST_ETSC_GROUP_INPUT_T;

typedef struct MMRfTestCmd_EnQueryEtSmartCharDb_ReqPdu {
  MMTST_ETSC_GROUP_INPUT_T blank_input[1024];
} MMRfTestCmd_EnQueryEtSmartCharDb_ReqPdu;

typedef struct MMRfTestCmd_EnQueryEtSmartCharDb_CnfParam {
  uint8_t etm_err_cnt;
  uint8_t pa_err_cnt;
  uint8_t gc_err_cnt;
} MMRfTestCmd_EnQueryEtSmartCharDb_CnfParam;

typedef struct MMTST_ETSC_GROUP_OUTPUT_T {
  uint8_t valid;
  uint32_t group_idx;
  uint32_t sub_group_idx;
} MMTST_ETSC_GROUP_OUTPUT_T;

typedef struct MMTST_ETSC_BLANK_OUTPUT_T {
  uint16_t etm_candidate_num;
  uint16_t pa_candidate_num;
  uint8_t lut_idx;
  uint8_t gc_subband_idx;
  uint8_t gc_blk_idx;
  MMTST_ETSC_GROUP_OUTPUT_T etm_group_output;
  MMTST_ETSC_GROUP_OUTPUT_T pa_group_output;
  MMTST_ETSC_GROUP_OUTPUT_T gc_group_output;
} MMTST_ETSC_BLANK_OUTPUT_T;

typedef struct MMRfTestCmd_EnQuerySmartCharDb_CnfPdu {
  char ascii_etm_err_msg[50][70];
  char ascii_pa_err_msg[50][70];
  char ascii_gc_err_msg[50][32];
  MMTST_ETSC_BLANK_OUTPUT_T blank_output[1024];
} MMRfTestCmd_EnQuerySmartCharDb_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_EnQueryEtSmartCharDb_r(
    int handle, uint32_t ms_timeout, const MMRFTestCmd_EnQueryEtSmartCharDb_ReqParam* req,
    const MMRfTestCmd_EnQueryEtSmartCharDb_ReqPdu* req_pdu,
    MMRfTestCmd_EnQueryEtSmartCharDb_CnfParam* cnf, MMRfTestCmd_EnQuerySmartCharDb_CnfPdu* cnf_pdu);

#endif
