// The transmit power of LTE and NR: its control, its offsets and its limits. Reserved bytes are the
// target's, and travel as they are.
#ifndef VELK_MMRF_POWER_H
#define VELK_MMRF_POWER_H

#include "velk/mmrf/types.h"

#define MMTST_TPC_CUSTOM_MAX_SUPPORT_ROUTE_NUM 200

// --- What the power control is doing

typedef struct MMRfTestCmd_FetchTpcInfo_ReqParam {
  uint16_t rat;  // one of MMTST_RAT_E
} MMRfTestCmd_FetchTpcInfo_ReqParam;

typedef struct MMRfTestCmd_FetchTpcInfo_ReqParam_2 {
  uint16_t rat;  // one of MMTST_RAT_E
} MMRfTestCmd_FetchTpcInfo_ReqParam_2;

typedef struct MMRfTestCmd_FetchTpcInfo_CnfParam {
  uint8_t temp_idx;
  int16_t temp_celsius_degree;
  int16_t target_power;
  int16_t antenna_output_power;
  int16_t transceiver_output_power;
  int16_t max_transceiver_output_power;
} MMRfTestCmd_FetchTpcInfo_CnfParam;

typedef struct MMRfTestCmd_FetchTpcInfo_CnfParam_2 {
  uint8_t op_mode;
  uint8_t temp_idx;
  int16_t temp_celsius_degree;
  int16_t target_power;
  int16_t antenna_output_power;
  int16_t transceiver_output_power;
  int16_t max_transceiver_output_power;
} MMRfTestCmd_FetchTpcInfo_CnfParam_2;

VELK_API VELK_RESULT VELK_MMRf_GetTpcInfo_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_FetchTpcInfo_ReqParam* req,
                                            MMRfTestCmd_FetchTpcInfo_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetTpcInfo_2_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_FetchTpcInfo_ReqParam_2* req,
                                              MMRfTestCmd_FetchTpcInfo_CnfParam_2* cnf);

// --- An offset for each bandwidth and calibration index (TPWO)

typedef struct MMTST_TPWO_T {
  uint32_t tx_bw_kHz;
  uint16_t tx_cal_idx;
  int16_t offset_value;
} MMTST_TPWO_T;

typedef struct MMTST_TPWO_QUERY_T {
  uint32_t tx_bw_kHz;
  uint16_t tx_cal_idx;
} MMTST_TPWO_QUERY_T;

typedef struct MMRfTestCmd_EnSetTPWO {
  MMTST_RAT_E rat;
  uint16_t tx_info_cnt;
  MMTST_TPWO_T tpwo[7680];
} MMRfTestCmd_EnSetTPWO;

typedef struct MMRfTestCmd_EnGetTPWO {
  MMTST_RAT_E rat;
  uint16_t tx_info_cnt;
  MMTST_TPWO_QUERY_T query_info[7680];
} MMRfTestCmd_EnGetTPWO;

typedef struct MMRfTestResult_EnGetTPWO {
  uint16_t tx_info_cnt;
  int16_t wanted_offset_value[30720];  // in the order of the queries
} MMRfTestResult_EnGetTPWO;

VELK_API VELK_RESULT VELK_MMRf_EN_SetTPWO_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EnSetTPWO* req);
VELK_API VELK_RESULT VELK_MMRf_EN_GetTPWO_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EnGetTPWO* req,
                                            MMRfTestResult_EnGetTPWO* cnf);

// --- What the target would make of a wanted power

typedef struct MMRfTestCmd_EnQueryTxPowerOffsetInfo_ReqParam {
  uint32_t unit_cnt;
} MMRfTestCmd_EnQueryTxPowerOffsetInfo_ReqParam;

typedef struct MMTST_TX_POWER_OFFSET_REQ_T {
  uint32_t rat;
  uint16_t verify_idx;
  uint16_t band;
  uint32_t ulFrequency;
  uint32_t ulBandwidth;
  uint16_t vrbStart;
  uint16_t vrbLength;
  uint32_t txScs;
  uint32_t mcsMode;
  int16_t txPowerValue;
  uint16_t ctrlBitmap;
  uint8_t reserved[4];
} MMTST_TX_POWER_OFFSET_REQ_T;

typedef struct MMRfTestCmd_EnQueryTxPowerOffsetInfo_CnfParam {
  uint32_t unit_cnt;
  uint8_t reserved[128];
} MMRfTestCmd_EnQueryTxPowerOffsetInfo_CnfParam;

typedef struct MMTST_TX_POWER_OFFSET_CNF_T {
  uint16_t verify_idx;
  uint16_t err_index;
  int16_t final_offset;
  int16_t mpr;
  int16_t wanted_power_offset;
  int16_t pcmax_offset;
} MMTST_TX_POWER_OFFSET_CNF_T;

// The buffers hold MMTST_TX_POWER_OFFSET_REQ_T and MMTST_TX_POWER_OFFSET_CNF_T. VELK_FAILED unless
// the second is exactly as long as the answer.
VELK_API VELK_RESULT VELK_MMRf_QueryAdjustedTxPowerInfo_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryTxPowerOffsetInfo_ReqParam* req,
    const void* req_units, int32_t req_length, MMRfTestCmd_EnQueryTxPowerOffsetInfo_CnfParam* cnf,
    void* cnf_units, int32_t cnf_length);

// --- The customer's offsets of the highest power (PCMAX)

// For each power class, with one transmitter and with two.
typedef struct MMTST_ERF_TX_PCMAX_OFFSET_FORMAT_IDX0_T {
  int8_t PC1P5_1TX;
  int8_t PC1P5_2TX;
  int8_t PC2_1TX;
  int8_t PC2_2TX;
  int8_t PC3_1TX;
  int8_t PC3_2TX;
} MMTST_ERF_TX_PCMAX_OFFSET_FORMAT_IDX0_T;

typedef MMTST_ERF_TX_PCMAX_OFFSET_FORMAT_IDX0_T MMTST_NRF_TX_PCMAX_OFFSET_FORMAT_IDX0_T;

typedef struct MMRfTestCmd_EnSetPcmaxCustomSetting_ReqParam {
  MMTST_RAT_E rat;
  uint32_t format_idx;  // 0
  uint32_t set_num;
  uint32_t reserved;
  uint16_t set_cid_ary[MMTST_TPC_CUSTOM_MAX_SUPPORT_ROUTE_NUM];
} MMRfTestCmd_EnSetPcmaxCustomSetting_ReqParam;

typedef struct MMRfTestCmd_EnSetPcmaxCustomSetting_CnfParam {
  uint32_t set_num_result;
  uint8_t reserved[128];
} MMRfTestCmd_EnSetPcmaxCustomSetting_CnfParam;

typedef struct MMRfTestCmd_EnGetPcmaxCustomSetting_ReqParam {
  MMTST_RAT_E rat;
  uint32_t format_idx;  // 0
  uint32_t get_num;
  uint16_t get_cid_ary[MMTST_TPC_CUSTOM_MAX_SUPPORT_ROUTE_NUM];
  uint32_t reserved;
} MMRfTestCmd_EnGetPcmaxCustomSetting_ReqParam;

typedef struct MMRfTestCmd_EnGetPcmaxCustomSetting_CnfParam {
  MMTST_RAT_E rat;
  uint32_t format_idx;
  uint32_t get_num_result;
  uint16_t get_cid_ary[MMTST_TPC_CUSTOM_MAX_SUPPORT_ROUTE_NUM];
  char debug_msg[128];
} MMRfTestCmd_EnGetPcmaxCustomSetting_CnfParam;

// The buffer holds exactly one entry for each CID, or the result is VELK_FAILED.
VELK_API VELK_RESULT VELK_MMRf_EN_SetPCMaxCustomSetting_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetPcmaxCustomSetting_ReqParam* req,
    const void* entries, uint32_t entries_size, MMRfTestCmd_EnSetPcmaxCustomSetting_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_EN_GetPCMaxCustomSetting_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnGetPcmaxCustomSetting_ReqParam* req,
    MMRfTestCmd_EnGetPcmaxCustomSetting_CnfParam* cnf, void* entries, uint32_t entries_size);

// --- The table of power limits

typedef struct MMTST_PowerLimit_Data_Unit {
  uint8_t reserved[12];
} MMTST_PowerLimit_Data_Unit;

typedef struct MMRfTestCmd_WritePowerLimit_ReqParam {
  uint32_t reserved;
  uint32_t entry_cnt;
} MMRfTestCmd_WritePowerLimit_ReqParam;

typedef struct MMRfTestCmd_WritePowerLimit_ReqPdu {
  const MMTST_PowerLimit_Data_Unit* entries;
} MMRfTestCmd_WritePowerLimit_ReqPdu;

typedef struct MMRfTestCmd_WritePowerLimit_CnfParam {
  uint8_t reserved[8];
} MMRfTestCmd_WritePowerLimit_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_WritePowerLimitInfo_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_WritePowerLimit_ReqParam* req,
    const MMRfTestCmd_WritePowerLimit_ReqPdu* req_pdu, MMRfTestCmd_WritePowerLimit_CnfParam* cnf);

typedef struct MMRfTestCmd_ReadPowerLimit_ReqParam {
  uint16_t reserved;
} MMRfTestCmd_ReadPowerLimit_ReqParam;

typedef struct MMRfTestCmd_ReadPowerLimit_Cnt_T {
  uint32_t entry_cnt;
} MMRfTestCmd_ReadPowerLimit_Cnt_T;

typedef struct MMRfTestCmd_ReadPowerLimit_DynSize_T {
  MMRfTestCmd_ReadPowerLimit_ReqParam req;
  uint32_t entry_cnt;  // the room
} MMRfTestCmd_ReadPowerLimit_DynSize_T;

typedef struct MMRfTestCmd_ReadPowerLimit_DataPtr_T {
  MMTST_PowerLimit_Data_Unit* entries;
} MMRfTestCmd_ReadPowerLimit_DataPtr_T;

VELK_API VELK_RESULT VELK_MMRf_ReadPowerLimitInfo_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_ReadPowerLimit_ReqParam* req,
    MMRfTestCmd_ReadPowerLimit_Cnt_T* cnt);
// Asks anew. VELK_FAILED, and nothing copied, when the table has outgrown the room.
VELK_API VELK_RESULT VELK_MMRf_ReadPowerLimitInfo_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_ReadPowerLimit_DynSize_T* req,
    MMRfTestCmd_ReadPowerLimit_DataPtr_T* data);

#endif
