// Tuning by hand in the lab: where to measure, the offset of the envelope's delay, and the
// amplifier's bias. Tables travel whole; the statuses are the caller's to judge.
#ifndef VELK_MMRF_LAB_TUNING_H
#define VELK_MMRF_LAB_TUNING_H

#include "velk/mmrf/types.h"

// --- The bandwidths to check, with their frequencies

typedef struct MMRfTestCmd_GetEtlabTuningParameter_CnfParam {
  uint8_t is_check_et_path_delay_search_pass;
  uint8_t is_last_cmd;
  char check_status_msg[16];
  uint16_t rat_idx;
  uint16_t total_bw_num;  // entries in use of bw_info
} MMRfTestCmd_GetEtlabTuningParameter_CnfParam;

typedef struct MMET_CHECK_BW_INFO_T {
  uint16_t band;
  uint16_t comp_route;
  uint32_t bw_boundary_khz;
  uint32_t freq_tbl_khz[6][32];
} MMET_CHECK_BW_INFO_T;

typedef struct MMRfTestCmd_GetEtlabTuningParameter_peer {
  MMET_CHECK_BW_INFO_T bw_info[75];
} MMRfTestCmd_GetEtlabTuningParameter_peer;

typedef struct MMRfTestCmd_GetEtlabTuningParameter_Confirm {
  MMRfTestCmd_GetEtlabTuningParameter_CnfParam cnfLocal;
  MMRfTestCmd_GetEtlabTuningParameter_peer cnfPeer;
} MMRfTestCmd_GetEtlabTuningParameter_Confirm;

typedef struct MMRfTestCmd_GetDpdSmartCharParam_ReqParam {
  uint16_t reserved;
} MMRfTestCmd_GetDpdSmartCharParam_ReqParam;

VELK_API VELK_RESULT
VELK_MMRf_GetEtLabTuningParameter_V7_r(int handle, uint32_t ms_timeout, uint16_t rat_idx,
                                       MMRfTestCmd_GetEtlabTuningParameter_Confirm* cnf);
// The same for the smart characterisation of the pre-distortion.
VELK_API VELK_RESULT VELK_MMRf_GetDpdSmartCharParameter_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetDpdSmartCharParam_ReqParam* req,
    MMRfTestCmd_GetEtlabTuningParameter_CnfParam* cnf,
    MMRfTestCmd_GetEtlabTuningParameter_peer* cnf_pdu);

// --- The delay of one route and sub-band

typedef struct MMET_SET_DELAY_OFFSET_INFO_T {
  uint16_t band;
  uint16_t comp_route;
  uint16_t et_lut;
  uint16_t Rb_case_idx;
  int16_t Delay_Offset;
  uint32_t bw_boundary_khz;
  uint32_t subbandfreq_khz;
} MMET_SET_DELAY_OFFSET_INFO_T;

typedef union MMRfTestCmd_SetEtDelayOffset_Info {
  MMET_SET_DELAY_OFFSET_INFO_T mm_delay_search_info;
} MMRfTestCmd_SetEtDelayOffset_Info;

typedef struct MMRfTestCmd_SetEtDelayOffset_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_SetEtDelayOffset_Info delay_search_info;
} MMRfTestCmd_SetEtDelayOffset_ReqParam;

typedef struct MMRfTestCmd_SetEtDelayOffset_CnfParam {
  uint8_t is_start_et_path_delay_search_pass;
  char start_status_msg[16];
  uint16_t rat_idx;
} MMRfTestCmd_SetEtDelayOffset_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_SetEtDelayOffset_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtDelayOffset_ReqParam* req,
    MMRfTestCmd_SetEtDelayOffset_CnfParam* cnf);

// --- The bias, V7

typedef struct MMRfTestCmd_GetPaBiasTuningFrequency_CnfParam {
  uint8_t is_pa_bias_tuning_frequency_pass;
  char status_msg[16];
  uint8_t rat_idx;
  uint16_t total_bw_num;  // entries in use of bw_info
} MMRfTestCmd_GetPaBiasTuningFrequency_CnfParam;

typedef struct BW_FREQ_T {
  uint16_t band;
  uint16_t comp_route;
  uint32_t bw_boundary_khz;
  uint32_t freq_tbl_khz[20];
  uint8_t sub_band_num;
} BW_FREQ_T;

typedef struct MMRfTestCmd_GetPaBiasTuningFrequency_peer {
  BW_FREQ_T bw_info[500];
} MMRfTestCmd_GetPaBiasTuningFrequency_peer;

typedef struct MMRfTestCmd_SetPaBias_ReqParam {
  uint8_t rat_idx;
  uint16_t total_bw_num;  // entries in use of bias_info
} MMRfTestCmd_SetPaBias_ReqParam;

typedef struct PA_BIAS_INFO_T {
  uint16_t comp_route;
  uint16_t op_mode;
  uint16_t gain_idx;
  uint32_t sub_band_khz;
  uint32_t bw_boundary_khz;
  uint32_t bias_cw[5];
} PA_BIAS_INFO_T;

typedef struct MMRfTestCmd_SetPaBias_ReqPdu {
  PA_BIAS_INFO_T bias_info[1000];
} MMRfTestCmd_SetPaBias_ReqPdu;

typedef struct MMRfTestCmd_SetPaBias_CnfParam {
  uint8_t is_set_pa_bias_pass;
  char start_status_msg[16];
  uint8_t rat_idx;
} MMRfTestCmd_SetPaBias_CnfParam;

typedef MMRfTestCmd_SetPaBias_CnfParam MMRfTestCmd_PaBiasTuningReset_CnfParam;

VELK_API VELK_RESULT
VELK_MMRf_GetPaBiasTuningFrequency_V7_r(int handle, uint32_t ms_timeout, uint8_t rat_idx,
                                        MMRfTestCmd_GetPaBiasTuningFrequency_CnfParam* cnf,
                                        MMRfTestCmd_GetPaBiasTuningFrequency_peer* cnf_pdu);
VELK_API VELK_RESULT VELK_MMRf_SetPaBias_V7_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_SetPaBias_ReqParam* req,
                                              const MMRfTestCmd_SetPaBias_ReqPdu* req_pdu,
                                              MMRfTestCmd_SetPaBias_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_PaBiasTuningReset_V7_r(int handle, uint32_t ms_timeout,
                                                      uint8_t rat_idx,
                                                      MMRfTestCmd_PaBiasTuningReset_CnfParam* cnf);

// --- The bias, V9: its code words. Reserved bytes are the target's, and travel as they are.

typedef enum MMTST_PA_BIAS_KIND_E VELK_ENUM {
  MMTST_PA_BIAS_APT = 0,
  MMTST_PA_BIAS_ET = 1,
  MMTST_PA_BIAS_DPD = 2,
} MMTST_PA_BIAS_KIND_E;

typedef struct MMRfTestCmd_GetPaBiasCwInfoV9_ReqParam {
  uint32_t reserved;
  uint32_t entry_cnt;
} MMRfTestCmd_GetPaBiasCwInfoV9_ReqParam;

typedef struct MMTST_GET_PA_BIAS_INPUT_T {
  uint8_t reserved[6];
} MMTST_GET_PA_BIAS_INPUT_T;

typedef struct MMRfTestCmd_GetPaBiasCwInfoV9_ReqPdu {
  MMTST_GET_PA_BIAS_INPUT_T input[276];
} MMRfTestCmd_GetPaBiasCwInfoV9_ReqPdu;

typedef struct MMRfTestCmd_GetPaBiasCwInfoV9_CnfParam {
  uint8_t reserved[4];
} MMRfTestCmd_GetPaBiasCwInfoV9_CnfParam;

typedef struct MMTST_GET_PA_BIAS_RESULT_T {
  uint8_t reserved_1[220];
  uint8_t kind;  // one of MMTST_PA_BIAS_KIND_E
  uint8_t reserved_2;
} MMTST_GET_PA_BIAS_RESULT_T;

typedef struct MMRfTestCmd_GetPaBiasCwInfoV9_CnfPdu {
  MMTST_GET_PA_BIAS_RESULT_T result[276];
} MMRfTestCmd_GetPaBiasCwInfoV9_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_EnGetPaBiasCw_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetPaBiasCwInfoV9_ReqParam* req,
    const MMRfTestCmd_GetPaBiasCwInfoV9_ReqPdu* req_pdu,
    MMRfTestCmd_GetPaBiasCwInfoV9_CnfParam* cnf, MMRfTestCmd_GetPaBiasCwInfoV9_CnfPdu* cnf_pdu);

typedef struct MMRfTestCmd_SetPaBiasCwV9_ReqParam {
  uint32_t reserved_1;
  uint32_t entry_cnt;
  uint32_t reserved_2;
} MMRfTestCmd_SetPaBiasCwV9_ReqParam;

typedef struct MMTST_SET_PA_BIAS_T {
  uint8_t reserved_1[4];
  uint8_t kind;  // one of MMTST_PA_BIAS_KIND_E
  uint8_t reserved_2[331];
} MMTST_SET_PA_BIAS_T;

typedef struct MMRfTestCmd_SetPaBiasCwV9_ReqPdu {
  MMTST_SET_PA_BIAS_T entries[109];
  uint8_t reserved[240];
} MMRfTestCmd_SetPaBiasCwV9_ReqPdu;

typedef struct MMRfTestCmd_SetPaBiasCwV9_CnfParam {
  uint8_t reserved[324];
} MMRfTestCmd_SetPaBiasCwV9_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_EnSetPaBiasCw_V9_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_SetPaBiasCwV9_ReqParam* req,
                                                  const MMRfTestCmd_SetPaBiasCwV9_ReqPdu* req_pdu,
                                                  MMRfTestCmd_SetPaBiasCwV9_CnfParam* cnf);

#endif
