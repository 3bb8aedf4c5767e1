// The digital pre-distortion (DPD) of LTE and NR, V9. It works as that of V8 does. Reserved bytes
// are the target's, and travel as they are.
#ifndef VELK_MMRF_DPD_V9_H
#define VELK_MMRF_DPD_V9_H

#include "velk/mmrf/dpd_v8.h"

// --- The items of the calibration data, by their bits in `dpd_cal_data_bitmap`

typedef struct MMDPD_BW_INFO_V9_T {  // bit 0
  uint8_t reserved[12];
} MMDPD_BW_INFO_V9_T;

typedef struct MMTST_DPD_CAL_DATA_CONTROL_V9_T {  // bit 1
  uint8_t reserved[116];
} MMTST_DPD_CAL_DATA_CONTROL_V9_T;

typedef struct MMTST_DPD_CAL_DATA_PA_GAIN_V9_T {  // bit 2
  uint8_t reserved[126];
} MMTST_DPD_CAL_DATA_PA_GAIN_V9_T;

typedef struct MMTST_DPD_CAL_DATA_DPD_LUT_V9_T {  // bit 3
  uint8_t reserved[1904];
} MMTST_DPD_CAL_DATA_DPD_LUT_V9_T;

typedef struct MMTST_DPD_CAL_DATA_CHEQ_V9_T {  // bit 4
  uint8_t reserved[1540];
} MMTST_DPD_CAL_DATA_CHEQ_V9_T;

typedef struct MMDPD_TUNING_DATABASE_V99R2_T {  // bit 5
  uint8_t reserved[200];
} MMDPD_TUNING_DATABASE_V99R2_T;

typedef struct MMDPD_CAL_DATABASE_V99R2_T {  // bit 6
  uint8_t reserved[110];
} MMDPD_CAL_DATABASE_V99R2_T;

typedef struct MMDPD_CHEQ_TUNING_DATABASE_V99R2_T {  // bit 7
  uint8_t reserved[4];
} MMDPD_CHEQ_TUNING_DATABASE_V99R2_T;

typedef struct MMDPD_CHEQ_CAL_DATABASE_V99R2_T {  // bit 8
  uint8_t reserved[3844];
} MMDPD_CHEQ_CAL_DATABASE_V99R2_T;

typedef struct MMRfTestCmd_DpdDataV9_DynSize_T {
  uint8_t data[MMTST_MAX_PEER_BUF_SIZE];
  MMRfTestDataItem items[9];
} MMRfTestCmd_DpdDataV9_DynSize_T;

// --- Writing and reading them

typedef MMRfTestCmd_SetDpdV8_ReqParam MMRfTestCmd_SetDpdV9_ReqParam;

typedef struct MMRfTestCmd_SetDpdV9_CnfParam {
  uint8_t reserved[36];
} MMRfTestCmd_SetDpdV9_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_SetDpd_V9_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_SetDpdV9_ReqParam* req,
                                           const MMRfTestCmd_DpdDataV9_DynSize_T* data,
                                           MMRfTestCmd_SetDpdV9_CnfParam* cnf);

typedef struct MMRfTestCmd_GetDpdV9_ReqParam {
  uint8_t is_last_cmd;
  uint8_t is_write_to_nvram;
  uint16_t rat_idx;
  uint32_t dpd_cal_data_bitmap;
  uint32_t num_of_bw;  // the same as the `count` of the blocks
} MMRfTestCmd_GetDpdV9_ReqParam;

typedef struct MMRfTestCmd_GetDpdV9_ReqPeer {
  const MMDPD_BW_INFO_V9_T* bw_info;
  uint32_t count;
} MMRfTestCmd_GetDpdV9_ReqPeer;

typedef MMRfTestCmd_GetDpdV8_CnfParam MMRfTestCmd_GetDpdV9_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_GetDpd_V9_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_GetDpdV9_ReqParam* req,
                                           const MMRfTestCmd_GetDpdV9_ReqPeer* req_pdu,
                                           MMRfTestCmd_GetDpdV9_CnfParam* cnf,
                                           MMRfTestCmd_DpdDataV9_DynSize_T* data);

// --- Calibrating

typedef struct MMRfTestCmd_SetDpdPatternV9_ReqParam {
  uint32_t reserved_1;
  uint32_t current_pack_size;  // bytes
  uint32_t reserved_2[2];
} MMRfTestCmd_SetDpdPatternV9_ReqParam;

VELK_API VELK_RESULT VELK_MMRf_SetDpdPattern_V9_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_SetDpdPatternV9_ReqParam* req,
                                                  const MMRfTestCmd_SetDpdPatternV8_ReqPdu* req_pdu,
                                                  MMRfTestCmd_SetDpdPatternV8_CnfParam* cnf);

typedef struct MMRfTestCmd_StartDpdFacCalV9_ReqParam {
  uint8_t reserved[12];
} MMRfTestCmd_StartDpdFacCalV9_ReqParam;

typedef MMRfTestCmd_GetDpdV9_ReqPeer MMRfTestCmd_StartDpdFacCalV9_ReqPeer;

typedef MMRfTestCmd_StartDpdFacCalV7_CnfParam MMRfTestCmd_StartDpdFacCalV9_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartDpdFacCalV9_ReqParam* req,
    const MMRfTestCmd_StartDpdFacCalV9_ReqPeer* req_pdu,
    MMRfTestCmd_StartDpdFacCalV9_CnfParam* cnf);

// --- The database of smart characterisation, for envelope tracking too: an output for each input

typedef struct MMRFTestCmd_EnQuerySmartCharDbV9_ReqParam {
  uint16_t reserved_1[3];
  uint16_t blank_query_num;  // inputs in use
  uint16_t reserved_2[2];
} MMRFTestCmd_EnQuerySmartCharDbV9_ReqParam;

typedef struct MMTST_SC_BLANK_INPUT_V9_T {
  uint8_t reserved[36];
} MMTST_SC_BLANK_INPUT_V9_T;

typedef struct MMTST_SC_BLANK_OUTPUT_V9_T {
  uint8_t reserved[68];
} MMTST_SC_BLANK_OUTPUT_V9_T;

typedef struct MMRfTestCmd_EnQuerySmartCharDbV9_CnfParam {
  uint8_t reserved[3];
} MMRfTestCmd_EnQuerySmartCharDbV9_CnfParam;

typedef struct MMRfTestCmd_EnQuerySmartCharDbV9_ReqPdu {
  MMTST_SC_BLANK_INPUT_V9_T blank_input[600];
} MMRfTestCmd_EnQuerySmartCharDbV9_ReqPdu;

typedef struct MMRfTestCmd_EnQuerySmartCharDbV9_CnfPdu {
  uint8_t reserved[6700];
  MMTST_SC_BLANK_OUTPUT_V9_T blank_output[600];
} MMRfTestCmd_EnQuerySmartCharDbV9_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_EnQuerySmartCharDb_V9_r(
    int handle, uint32_t ms_timeout, const MMRFTestCmd_EnQuerySmartCharDbV9_ReqParam* req,
    const MMRfTestCmd_EnQuerySmartCharDbV9_ReqPdu* req_pdu,
    MMRfTestCmd_EnQuerySmartCharDbV9_CnfParam* cnf,
    MMRfTestCmd_EnQuerySmartCharDbV9_CnfPdu* cnf_pdu);

#endif
