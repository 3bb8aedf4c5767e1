// The envelope tracking (ET) of LTE and NR, V9. It works as that of V8 does. Reserved bytes are the
// target's, and travel as they are.
#ifndef VELK_MMRF_ET_V9_H
#define VELK_MMRF_ET_V9_H

#include "velk/mmrf/et_v8.h"

// --- The items of the calibration data, by their bits in `et_cal_data_bitmap`

typedef struct MMET_BW_INFO_V9_T {  // bit 0
  uint8_t reserved[12];
} MMET_BW_INFO_V9_T;

typedef struct MMET_FAC_CAL_INFO_V9_T {  // bit 1
  uint8_t reserved[44];
} MMET_FAC_CAL_INFO_V9_T;

typedef struct MMET_CAL_CONTROL_DATA_V9_T {  // bit 2
  uint8_t reserved[1316];
} MMET_CAL_CONTROL_DATA_V9_T;

typedef struct MMET_ETM_VPA_CONFIG_V9_T {  // bit 3
  uint8_t reserved[11];
} MMET_ETM_VPA_CONFIG_V9_T;

typedef struct MMET_TPC_CAL_DATA_V9_T {  // bit 4
  uint8_t reserved[78];
} MMET_TPC_CAL_DATA_V9_T;

typedef struct MMET_CAL_DATA_V9_T {  // bit 5
  uint8_t reserved[1344];
} MMET_CAL_DATA_V9_T;

typedef struct MMET_FAC_CAL_INFO_V99R_T {  // bit 6
  uint8_t reserved[44];
} MMET_FAC_CAL_INFO_V99R_T;

typedef struct MMET_CAL_CONTROL_DATA_V99R_T {  // bit 7
  uint8_t reserved[616];
} MMET_CAL_CONTROL_DATA_V99R_T;

typedef struct MMET_ETM_VPA_CONFIG_V99R_T {  // bit 8
  uint8_t reserved[6];
} MMET_ETM_VPA_CONFIG_V99R_T;

typedef struct MMET_TPC_CAL_DATA_V99R_T {  // bit 9
  uint8_t reserved[94];
} MMET_TPC_CAL_DATA_V99R_T;

typedef struct MMET_FAC_CAL_DATA_V99R_T {  // bit 10
  uint8_t reserved[640];
} MMET_FAC_CAL_DATA_V99R_T;

typedef struct MMET_TUNING_DATABASE_V99R2_T {  // bit 11
  uint8_t reserved[1884];
} MMET_TUNING_DATABASE_V99R2_T;

typedef struct MMET_CAL_DATABASE_V99R2_T {  // bit 12
  uint8_t reserved[1086];
} MMET_CAL_DATABASE_V99R2_T;

typedef struct MMET_FAC_DPD_LUT_V99R2_T {  // bit 13
  uint8_t reserved[580];
} MMET_FAC_DPD_LUT_V99R2_T;

typedef struct MMET_TUNING_DATABASE_V99R3_T {  // bit 14
  uint8_t reserved[1276];
} MMET_TUNING_DATABASE_V99R3_T;

typedef struct MMRfTestCmd_EtDataV9_DynSize_T {
  uint8_t data[MMTST_MAX_PEER_BUF_SIZE];
  MMRfTestDataItem items[15];
} MMRfTestCmd_EtDataV9_DynSize_T;

// --- Writing and reading them

typedef MMRfTestCmd_SetEtV8_ReqParam MMRfTestCmd_SetEtV9_ReqParam;

typedef struct MMRfTestCmd_SetEtV9_CnfParam {
  uint8_t reserved[36];
} MMRfTestCmd_SetEtV9_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_SetEt_V9_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmd_SetEtV9_ReqParam* req,
                                          const MMRfTestCmd_EtDataV9_DynSize_T* data,
                                          MMRfTestCmd_SetEtV9_CnfParam* cnf);

typedef struct MMRfTestCmd_GetEtV9_ReqParam {
  uint8_t is_last_cmd;
  uint8_t is_write_to_nvram;
  uint16_t rat_idx;
  uint32_t et_cal_data_bitmap;
  uint32_t num_of_bw;  // the same as the `count` of the blocks
} MMRfTestCmd_GetEtV9_ReqParam;

typedef struct MMRfTestCmd_GetEtV9_ReqPeer {
  const MMET_BW_INFO_V9_T* bw_info;
  uint32_t count;
} MMRfTestCmd_GetEtV9_ReqPeer;

typedef MMRfTestCmd_GetEtV8_CnfParam MMRfTestCmd_GetEtV9_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_GetEt_V9_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmd_GetEtV9_ReqParam* req,
                                          const MMRfTestCmd_GetEtV9_ReqPeer* req_pdu,
                                          MMRfTestCmd_GetEtV9_CnfParam* cnf,
                                          MMRfTestCmd_EtDataV9_DynSize_T* data);

// --- Calibrating, and the searches of the lab

typedef struct MMRfTestCmd_StartEtFacCalV9_ReqParam {
  uint8_t reserved[12];
} MMRfTestCmd_StartEtFacCalV9_ReqParam;

typedef struct MMRfTestCmd_StartEtFacCalV9_CnfParam {
  uint8_t reserved[1464];
} MMRfTestCmd_StartEtFacCalV9_CnfParam;

typedef MMRfTestCmd_GetEtV9_ReqPeer MMRfTestCmd_StartEtFacCalV9_ReqPeer;

VELK_API VELK_RESULT VELK_MMRf_StartEtFacCal_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtFacCalV9_ReqParam* req,
    const MMRfTestCmd_StartEtFacCalV9_ReqPeer* req_pdu, MMRfTestCmd_StartEtFacCalV9_CnfParam* cnf);

// What a search tries are items. The bits 0 to 2 are those of V8.
typedef struct MMET_LAB_GC_V99R2_T {  // bit 3
  uint8_t reserved[48];
} MMET_LAB_GC_V99R2_T;

typedef struct MMET_INITIAL_DELAY_INFO_V99R_T {  // bit 4
  uint8_t reserved[42];
} MMET_INITIAL_DELAY_INFO_V99R_T;

typedef struct MMET_FINAL_DELAY_INFO_V99R_T {  // bit 5
  uint8_t reserved[24];
} MMET_FINAL_DELAY_INFO_V99R_T;

VELK_API VELK_RESULT VELK_MMRf_SetEtCandidate_V9R_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtCandidate_V8_ReqParam* req,
    const MMRfTestCmd_SetEtCandidate_V8_DynSize_T* data, MMRfTestCmd_SetEtV8_CnfParam* cnf);

// The entries of the log, whose size is the target's affair too.
typedef struct MMET_LABTUNING_LOG_INFO_V99R_T {
  uint8_t reserved[13440];
} MMET_LABTUNING_LOG_INFO_V99R_T;

typedef struct MMRfTestCmd_GetEtDelayTuningRpt_V99R_CnfPdu {
  MMET_LABTUNING_LOG_INFO_V99R_T info_table;
  uint8_t reserved[48000];
} MMRfTestCmd_GetEtDelayTuningRpt_V99R_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_GetEtDelayTuningRpt_V9R_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtDelayTuningRpt_V7_ReqParam* req,
    MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtDelayTuningRpt_V99R_CnfPdu* cnf_pdu);

#endif
