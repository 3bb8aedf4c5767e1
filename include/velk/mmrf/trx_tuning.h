// What V9 keeps for each CID beside its calibration: compensation of the temperature, and tuning
// data. Reserved bytes are the target's, and travel as they are.
#ifndef VELK_MMRF_TRX_TUNING_H
#define VELK_MMRF_TRX_TUNING_H

#include "velk/mmrf/types.h"

// A status other than 0 gives VELK_FAILED.
typedef struct MMRfTestCmd_EnGetTrxTempComp_CnfParam {
  uint8_t status;
  uint8_t reserved[9];
  uint16_t cid_num;
} MMRfTestCmd_EnGetTrxTempComp_CnfParam;

typedef struct MMRfTestCmd_EnGetTrxTempComp_ReqParam {
  uint32_t reserved;
  uint8_t is_head_only;
  uint16_t cid_num;  // up to 53
} MMRfTestCmd_EnGetTrxTempComp_ReqParam;

typedef struct MMRfTestCmd_EnGetTrxTempComp_V9 {
  MMRfTestCmd_EnGetTrxTempComp_ReqParam reqLocal;
  uint16_t cid[54];
} MMRfTestCmd_EnGetTrxTempComp_V9;

// Only one of the two is written, as the request chooses.
typedef struct MMTST_TRX_TEMPERATURE_COMPENSATE_T {
  uint8_t head[32];
  uint8_t data[1152];
} MMTST_TRX_TEMPERATURE_COMPENSATE_T;

typedef struct MMRfTestResult_EnGetTrxTempComp_V9 {
  MMRfTestCmd_EnGetTrxTempComp_CnfParam cnfLocal;
  MMTST_TRX_TEMPERATURE_COMPENSATE_T entries[53];
} MMRfTestResult_EnGetTrxTempComp_V9;

VELK_API VELK_RESULT VELK_MMRf_EN_GetTRxTempCompensation_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnGetTrxTempComp_V9* req,
    MMRfTestResult_EnGetTrxTempComp_V9* cnf);

// --- Reading tuning data

typedef struct MMRfTestCmd_En_Get_Trx_Rf_Tuning_Data_ReqParam {
  uint32_t reserved;
  uint8_t is_rx;
  uint16_t cid_num;
} MMRfTestCmd_En_Get_Trx_Rf_Tuning_Data_ReqParam;

typedef struct MMTST_GET_CID_DATA_REQ_T {
  uint16_t cid;
} MMTST_GET_CID_DATA_REQ_T;

typedef struct MMRfTestCmd_EnGetTrxRfTunningData {
  MMRfTestCmd_En_Get_Trx_Rf_Tuning_Data_ReqParam reqLocal;
  MMTST_GET_CID_DATA_REQ_T cids[480];
} MMRfTestCmd_EnGetTrxRfTunningData;

// A status other than 0 gives VELK_FAILED.
typedef struct MMRfTestCmd_En_Get_Trx_Rf_Tuning_Data_CnfParam {
  uint8_t status;
  uint8_t reserved[9];
  uint16_t cid_num;
} MMRfTestCmd_En_Get_Trx_Rf_Tuning_Data_CnfParam;

typedef struct MMTST_TX_GET_RF_TUNING_DATA_BY_CID_T {
  uint8_t reserved[128];
} MMTST_TX_GET_RF_TUNING_DATA_BY_CID_T;

typedef struct MMTST_RX_GET_RF_TUNING_DATA_BY_CID_T {
  uint8_t reserved[72];
} MMTST_RX_GET_RF_TUNING_DATA_BY_CID_T;

typedef union MMTST_GET_RF_TUNING_DATA_U {
  MMTST_TX_GET_RF_TUNING_DATA_BY_CID_T tx;
  MMTST_RX_GET_RF_TUNING_DATA_BY_CID_T rx;
} MMTST_GET_RF_TUNING_DATA_U;

typedef struct MMRfTestResult_EnGetTrxRfTunningData {
  MMRfTestCmd_En_Get_Trx_Rf_Tuning_Data_CnfParam cnfLocal;
  MMTST_GET_RF_TUNING_DATA_U trxTuningData[480];
} MMRfTestResult_EnGetTrxRfTunningData;

VELK_API VELK_RESULT VELK_MMRf_EN_GET_TRX_RF_TUNNING_DATA_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnGetTrxRfTunningData* req,
    MMRfTestResult_EnGetTrxRfTunningData* cnf);

// --- Writing them

typedef struct MMRfTestCmd_En_Set_Trx_Rf_Tuning_Data_ReqParam {
  uint32_t reserved;
  uint8_t is_rx;
  uint16_t cid_num;
} MMRfTestCmd_En_Set_Trx_Rf_Tuning_Data_ReqParam;

typedef struct MMTST_TX_SET_RF_TUNING_DATA_BY_CID_T {
  uint8_t reserved[128];
} MMTST_TX_SET_RF_TUNING_DATA_BY_CID_T;

typedef struct MMTST_RX_SET_RF_TUNING_DATA_BY_CID_T {
  uint8_t reserved[72];
} MMTST_RX_SET_RF_TUNING_DATA_BY_CID_T;

typedef union MMTST_SET_RF_TUNING_DATA_U {
  MMTST_TX_SET_RF_TUNING_DATA_BY_CID_T tx;
  MMTST_RX_SET_RF_TUNING_DATA_BY_CID_T rx;
} MMTST_SET_RF_TUNING_DATA_U;

typedef struct MMTST_SET_RF_TUNING_DATA_T {
  uint16_t cid;
  uint8_t reserved[2];
  MMTST_SET_RF_TUNING_DATA_U data;
} MMTST_SET_RF_TUNING_DATA_T;

typedef struct MMRfTestCmd_EnSetTrxRfTunningData {
  MMRfTestCmd_En_Set_Trx_Rf_Tuning_Data_ReqParam reqLocal;
  MMTST_SET_RF_TUNING_DATA_T trxTuningData[464];
} MMRfTestCmd_EnSetTrxRfTunningData;

typedef struct MMRfTestCmd_En_Set_Trx_Rf_Tuning_Data_CnfParam {
  uint8_t reserved[12];
} MMRfTestCmd_En_Set_Trx_Rf_Tuning_Data_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_EN_SET_TRX_RF_TUNNING_DATA_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetTrxRfTunningData* req,
    MMRfTestCmd_En_Set_Trx_Rf_Tuning_Data_CnfParam* cnf);

#endif
