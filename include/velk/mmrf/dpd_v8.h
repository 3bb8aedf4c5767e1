// The digital pre-distortion (DPD) of LTE and NR, V8. Reserved bytes are the target's, and travel
// as they are. The statuses are the caller's to judge.
#ifndef VELK_MMRF_DPD_V8_H
#define VELK_MMRF_DPD_V8_H

#include "velk/mmrf/data_items.h"
#include "velk/mmrf/dpd_v7.h"

// --- The items of the calibration data, by their bits in `dpd_cal_data_bitmap`

typedef struct MMDPD_BW_INFO_V8_T {  // bit 0
  uint16_t band;
  uint16_t comp_route;
  uint16_t blk_num;
  uint32_t bw_boundary_khz;
} MMDPD_BW_INFO_V8_T;

typedef struct MMTST_DPD_CAL_DATA_CONTROL_V8_T {  // bit 1
  uint8_t reserved[124];
} MMTST_DPD_CAL_DATA_CONTROL_V8_T;

typedef struct MMTST_DPD_CAL_DATA_PA_GAIN_V8_T {  // bit 2
  uint8_t reserved[204];
} MMTST_DPD_CAL_DATA_PA_GAIN_V8_T;

typedef struct MMTST_DPD_CAL_DATA_DPD_LUT_V8_T {  // bit 3
  uint8_t reserved[3192];
} MMTST_DPD_CAL_DATA_DPD_LUT_V8_T;

typedef struct MMTST_DPD_CAL_DATA_CHEQ_V8_T {  // bit 4
  uint8_t reserved[1540];
} MMTST_DPD_CAL_DATA_CHEQ_V8_T;

typedef struct MMRfTestCmd_DpdDataV8_DynSize_T {
  uint8_t data[MMTST_MAX_PEER_BUF_SIZE];
  MMRfTestDataItem items[5];
} MMRfTestCmd_DpdDataV8_DynSize_T;

// --- Writing and reading them

typedef struct MMRfTestCmd_SetDpdV8_ReqParam {
  uint8_t is_last_cmd;
  uint8_t is_write_to_nvram;
  uint16_t rat_idx;
  uint32_t dpd_cal_data_bitmap;
} MMRfTestCmd_SetDpdV8_ReqParam;

typedef struct MMRfTestCmd_SetDpdV8_CnfParam {
  uint16_t rat_idx;
  uint16_t num_of_bw;
  uint8_t coarse_status[32];
} MMRfTestCmd_SetDpdV8_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_SetDpd_V8_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_SetDpdV8_ReqParam* req,
                                           const MMRfTestCmd_DpdDataV8_DynSize_T* data,
                                           MMRfTestCmd_SetDpdV8_CnfParam* cnf);

typedef struct MMRfTestCmd_GetDpdV8_ReqParam {
  uint8_t is_last_cmd;
  uint8_t is_write_to_nvram;
  uint16_t rat_idx;
  uint32_t dpd_cal_data_bitmap;
  uint32_t num_of_bw;  // the same as the `count` of the blocks
} MMRfTestCmd_GetDpdV8_ReqParam;

typedef struct MMRfTestCmd_GetDpdV8_ReqPeer {
  const MMDPD_BW_INFO_V8_T* bw_info;
  uint32_t count;
} MMRfTestCmd_GetDpdV8_ReqPeer;

typedef struct MMRfTestCmd_GetItems_CnfInfo {
  char get_status[32];
  uint16_t num_of_bw;
} MMRfTestCmd_GetItems_CnfInfo;

typedef struct MMRfTestCmd_GetDpdV8_CnfParam {
  uint16_t rat_idx;
  uint32_t dpd_cal_data_bitmap;
  MMRfTestCmd_GetItems_CnfInfo get_dpd_cnf;
} MMRfTestCmd_GetDpdV8_CnfParam;

// VELK_FAILED unless the answer repeats the request's bitmap and num_of_bw.
VELK_API VELK_RESULT VELK_MMRf_GetDpd_V8_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_GetDpdV8_ReqParam* req,
                                           const MMRfTestCmd_GetDpdV8_ReqPeer* req_pdu,
                                           MMRfTestCmd_GetDpdV8_CnfParam* cnf,
                                           MMRfTestCmd_DpdDataV8_DynSize_T* data);

// --- Calibrating

// One pack of the pattern, which envelope tracking uses too.
typedef struct MMRfTestCmd_SetDpdPatternV8_ReqParam {
  uint32_t current_pack_size;  // bytes
  uint16_t rat_idx;
  uint32_t etdpd_cal_type;
} MMRfTestCmd_SetDpdPatternV8_ReqParam;

// A shorter buffer will do: only the bytes of the pack are read.
typedef struct MMRfTestCmd_SetDpdPatternV8_ReqPdu {
  uint8_t raw_data[MMTST_MAX_PEER_BUF_SIZE];
} MMRfTestCmd_SetDpdPatternV8_ReqPdu;

typedef struct MMRfTestCmd_SetDpdPatternV8_CnfParam {
  uint8_t set_status;
  char status_msg[32];
} MMRfTestCmd_SetDpdPatternV8_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_SetDpdPattern_V8_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_SetDpdPatternV8_ReqParam* req,
                                                  const MMRfTestCmd_SetDpdPatternV8_ReqPdu* req_pdu,
                                                  MMRfTestCmd_SetDpdPatternV8_CnfParam* cnf);

typedef struct MMRfTestCmd_StartDpdFacCalV8_ReqParam {
  uint16_t rat_idx;
  uint16_t num_of_bw;  // the same as the `count` of the blocks
  uint16_t performance_check_switch_bitmap;
  uint32_t etdpd_cal_type;
} MMRfTestCmd_StartDpdFacCalV8_ReqParam;

typedef MMRfTestCmd_GetDpdV8_ReqPeer MMRfTestCmd_StartDpdFacCalV8_ReqPeer;

typedef MMRfTestCmd_StartDpdFacCalV7_CnfParam MMRfTestCmd_StartDpdFacCalV8_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartDpdFacCalV8_ReqParam* req,
    const MMRfTestCmd_StartDpdFacCalV8_ReqPeer* req_pdu,
    MMRfTestCmd_StartDpdFacCalV8_CnfParam* cnf);

// Which table the pre-distortion works with: none, the default, the factory's, or one that is
// calibrated on the fly.
typedef enum MMTST_DPD_FUNCTIONALITY_E VELK_ENUM {
  MMTST_DPD_FUNC_DEFAULT_STATE = 0,
  MMTST_DPD_FUNC_DEFAULT_LUT = 1,
  MMTST_DPD_FUNC_FAC_LUT = 2,
  MMTST_DPD_FUNC_OTFC_LUT = 3,
  MMTST_DPD_FUNC_MAX_NUM = 2147483647,
} MMTST_DPD_FUNCTIONALITY_E;

typedef struct MMRfTestCmd_DpdFuncCheck_ReqParam {
  MMTST_RAT_E rat;
  MMTST_DPD_FUNCTIONALITY_E dpd_func;
} MMRfTestCmd_DpdFuncCheck_ReqParam;

VELK_API VELK_RESULT VELK_MMRf_CheckDpdFunctionality_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_DpdFuncCheck_ReqParam* req);

// --- Smart characterisation: the search for the amplifier's bias and supply voltage ("VPA")

typedef struct MMRfTestCmd_EnDpdSCInitDeinitV8_ReqParam {
  uint8_t reserved[8];
} MMRfTestCmd_EnDpdSCInitDeinitV8_ReqParam;

VELK_API VELK_RESULT VELK_MMRf_DpdSCInitDeinit_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnDpdSCInitDeinitV8_ReqParam* req);

// The candidates are items. Bit 0 is MMDPD_BW_INFO_V8_T.
typedef struct MMTST_DPD_PA_BIAS_CANDIDATE_V8_T {  // bit 1
  uint16_t pa_candidate_idx;
} MMTST_DPD_PA_BIAS_CANDIDATE_V8_T;

typedef struct MMTST_DPD_VPA_CANDIDATE_V8_T {  // bit 2
  uint8_t dc2dc_lvl_subband[8][6];
} MMTST_DPD_VPA_CANDIDATE_V8_T;

typedef struct MMRfTestCmd_SetDpdCandidateV8_ReqParam {
  uint16_t rat_idx;
  uint32_t candidate_bitmap;
  uint32_t num_of_bw;
} MMRfTestCmd_SetDpdCandidateV8_ReqParam;

typedef struct MMRfTestCmd_SetDpdCandidateV8_DynSize_T {
  uint8_t data[MMTST_MAX_PEER_BUF_SIZE];
  MMRfTestDataItem items[3];
} MMRfTestCmd_SetDpdCandidateV8_DynSize_T;

VELK_API VELK_RESULT VELK_MMRf_SetDpdCandidate_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetDpdCandidateV8_ReqParam* req,
    const MMRfTestCmd_SetDpdCandidateV8_DynSize_T* data, MMRfTestCmd_SetDpdV8_CnfParam* cnf);

// The target's database has an output for each input.
typedef struct MMRfTestCmd_EnQueryDpdSmartCharDb_ReqParam {
  MMTST_RAT_E rat_idx;
  uint16_t blank_query_num;  // inputs in use
  uint8_t query_pa_bias_info;
  uint8_t query_vpa_search_info;
} MMRfTestCmd_EnQueryDpdSmartCharDb_ReqParam;

typedef struct MMRfTestCmd_EnQueryDpdSmartCharDb_CnfParam {
  uint8_t pa_err_cnt;
  uint8_t vpa_err_cnt;
} MMRfTestCmd_EnQueryDpdSmartCharDb_CnfParam;

typedef struct MMTST_DSC_BLANK_INPUT_T {
  uint8_t reserved[28];
} MMTST_DSC_BLANK_INPUT_T;

typedef struct MMTST_DSC_BLANK_OUTPUT_T {
  uint8_t reserved[32];
} MMTST_DSC_BLANK_OUTPUT_T;

typedef struct MMTST_DSC_BLANK_INPUT_V8_2_T {
  uint8_t reserved[36];
} MMTST_DSC_BLANK_INPUT_V8_2_T;

typedef struct MMTST_DSC_BLANK_OUTPUT_V8_2_T {
  uint8_t reserved[32];
} MMTST_DSC_BLANK_OUTPUT_V8_2_T;

typedef struct MMRfTestCmd_EnQueryDpdSmartCharDb_ReqPeer {
  MMTST_DSC_BLANK_INPUT_T blank_input[1024];
} MMRfTestCmd_EnQueryDpdSmartCharDb_ReqPeer;

typedef struct MMRfTestCmd_EnQueryDpdSmartCharDb_CnfPeer {
  uint8_t reserved[5100];
  MMTST_DSC_BLANK_OUTPUT_T blank_output[1024];
} MMRfTestCmd_EnQueryDpdSmartCharDb_CnfPeer;

typedef struct MMRfTestCmd_EnQueryDpdSmartCharDbV8_2_ReqPeer {
  MMTST_DSC_BLANK_INPUT_V8_2_T blank_input[1024];
} MMRfTestCmd_EnQueryDpdSmartCharDbV8_2_ReqPeer;

typedef struct MMRfTestCmd_EnQueryDpdSmartCharDbV8_2_CnfPeer {
  uint8_t reserved[5100];
  MMTST_DSC_BLANK_OUTPUT_V8_2_T blank_output[1024];
} MMRfTestCmd_EnQueryDpdSmartCharDbV8_2_CnfPeer;

VELK_API VELK_RESULT VELK_MMRf_EnQueryDpdSmartCharDb_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryDpdSmartCharDb_ReqParam* req,
    const MMRfTestCmd_EnQueryDpdSmartCharDb_ReqPeer* req_pdu,
    MMRfTestCmd_EnQueryDpdSmartCharDb_CnfParam* cnf,
    MMRfTestCmd_EnQueryDpdSmartCharDb_CnfPeer* cnf_pdu);
VELK_API VELK_RESULT VELK_MMRf_EnQueryDpdSmartCharDb_V8_2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryDpdSmartCharDb_ReqParam* req,
    const MMRfTestCmd_EnQueryDpdSmartCharDbV8_2_ReqPeer* req_pdu,
    MMRfTestCmd_EnQueryDpdSmartCharDb_CnfParam* cnf,
    MMRfTestCmd_EnQueryDpdSmartCharDbV8_2_CnfPeer* cnf_pdu);

// The chosen biases.
typedef struct MMRfTestCmd_SetDpdPaBiasTuningResult_ReqParam {
  MMTST_RAT_E rat_idx;
  uint8_t is_write_to_nvram;
  uint16_t pa_data_num;  // entries in use of the tables
} MMRfTestCmd_SetDpdPaBiasTuningResult_ReqParam;

typedef struct MMRfTestCmd_SetDpdPaBiasTuningResult_CnfParam {
  MMTST_RAT_E rat_idx;
  uint8_t set_status;
  uint16_t pa_data_num;
} MMRfTestCmd_SetDpdPaBiasTuningResult_CnfParam;

typedef struct MMDPD_PA_UPDATE_INPUT_T {
  uint8_t reserved[40];
} MMDPD_PA_UPDATE_INPUT_T;

typedef struct MMDPD_PA_UPDATE_OUTPUT_T {
  uint8_t reserved[124];
} MMDPD_PA_UPDATE_OUTPUT_T;

typedef struct MMRfTestCmd_SetDpdPaBiasTuningResult_ReqPeer {
  MMDPD_PA_UPDATE_INPUT_T pa_update_tbl[450];
} MMRfTestCmd_SetDpdPaBiasTuningResult_ReqPeer;

typedef struct MMRfTestCmd_SetDpdPaBiasTuningResult_CnfPeer {
  MMDPD_PA_UPDATE_OUTPUT_T pa_update_result_tbl[450];
} MMRfTestCmd_SetDpdPaBiasTuningResult_CnfPeer;

VELK_API VELK_RESULT VELK_MMRf_SetDpdPaBiasResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetDpdPaBiasTuningResult_ReqParam* req,
    const MMRfTestCmd_SetDpdPaBiasTuningResult_ReqPeer* req_pdu,
    MMRfTestCmd_SetDpdPaBiasTuningResult_CnfParam* cnf,
    MMRfTestCmd_SetDpdPaBiasTuningResult_CnfPeer* cnf_pdu);

// The best voltages.
typedef struct MMRfTestCmd_GetDpdFullVpaResult_ReqParam {
  MMTST_RAT_E rat_idx;
  uint16_t vpa_data_num;  // entries in use of the tables
} MMRfTestCmd_GetDpdFullVpaResult_ReqParam;

typedef struct MMRfTestCmd_GetDpdFullVpaResult_CnfParam {
  MMTST_RAT_E rat_idx;
  uint8_t set_status;
  uint16_t vpa_data_num;
} MMRfTestCmd_GetDpdFullVpaResult_CnfParam;

typedef struct MMDPD_VPA_UPDATE_INPUT_T {
  uint8_t reserved[164];
} MMDPD_VPA_UPDATE_INPUT_T;

typedef struct MMDPD_VPA_UPDATE_OUTPUT_T {
  uint8_t reserved[44];
} MMDPD_VPA_UPDATE_OUTPUT_T;

typedef struct MMRfTestCmd_GetDpdFullVpaResult_ReqPeer {
  MMDPD_VPA_UPDATE_INPUT_T vpa_update_tbl[350];
} MMRfTestCmd_GetDpdFullVpaResult_ReqPeer;

typedef struct MMRfTestCmd_GetDpdFullVpaResult_CnfPeer {
  MMDPD_VPA_UPDATE_OUTPUT_T vpa_update_result_tbl[350];
} MMRfTestCmd_GetDpdFullVpaResult_CnfPeer;

VELK_API VELK_RESULT VELK_MMRf_GetDpdFullVpaResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetDpdFullVpaResult_ReqParam* req,
    const MMRfTestCmd_GetDpdFullVpaResult_ReqPeer* req_pdu,
    MMRfTestCmd_GetDpdFullVpaResult_CnfParam* cnf,
    MMRfTestCmd_GetDpdFullVpaResult_CnfPeer* cnf_pdu);

#endif
