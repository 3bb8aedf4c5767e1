// Test transmissions of the NR radio below 6 GHz.
#ifndef VELK_NR_TX_H
#define VELK_NR_TX_H

#include "velk/types.h"

typedef enum NRfScs VELK_ENUM {
  NRF_SCS_15KHZ = 0,
  NRF_SCS_30KHZ = 1,
  NRF_SCS_60KHZ = 2,
  NRF_SCS_120KHZ = 3,
  NRF_SCS_240KHZ = 4,
} NRfScs;

typedef enum NRfPuschOpMode VELK_ENUM {
  NRF_PUSCH_NORMAL = 0,
  NRF_PUSCH_FORCE = 1,
  NRF_PUSCH_SFFT_WITH_RX_ROUTE = 2,
} NRfPuschOpMode;

typedef struct NRfTestResult_CommonStatus {
  uint32_t l1cStatus;  // 0 when all went well
  uint32_t debug[3];
} NRfTestResult_CommonStatus;

typedef struct NRfPuschCarrierV7 {
  uint8_t reserved1[20];
  uint32_t txScs;  // one of NRfScs, as everywhere
  uint8_t reserved2[20];
} NRfPuschCarrierV7;

typedef struct NRfNormalPuschTxV7 {
  uint8_t ulCCNum;  // how many carriers there are
  NRfPuschCarrierV7 carrier[2];
} NRfNormalPuschTxV7;

typedef struct NRfForcePuschTxV7 {
  uint8_t reserved1[20];
  uint32_t txScs;
  uint8_t reserved2[68];
} NRfForcePuschTxV7;

typedef struct NRfTestCmd_StartPuschTxCaV7 {
  uint8_t puschOpMode;  // one of NRfPuschOpMode, which says what the union holds
  union {
    NRfNormalPuschTxV7 normalPuschTxReq;
    NRfForcePuschTxV7 forcePuschTxReq;
    NRfForcePuschTxV7 sfftPuschTxReq;
  } puschTxInput;
} NRfTestCmd_StartPuschTxCaV7;

typedef struct NRfPuschMcCarrier {
  uint8_t reserved1[20];
  uint32_t txScs;
  uint8_t reserved2[24];
} NRfPuschMcCarrier;

typedef struct NRfNormalPuschMcTx {
  uint8_t ulCCNum;
  NRfPuschMcCarrier carrier[2];
} NRfNormalPuschMcTx;

typedef struct NRfForcePuschMcTx {
  uint8_t reserved1[20];
  uint32_t txScs;
  uint8_t reserved2[76];
} NRfForcePuschMcTx;

// The same with several clusters on each carrier.
typedef struct NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam {
  uint8_t puschOpMode;
  union {
    NRfNormalPuschMcTx normalPuschMcTxReq;
    NRfForcePuschMcTx forcePuschMcTxReq;
    NRfForcePuschMcTx sfftPuschTxReq;
  } puschTxInput;
} NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam;

typedef struct NRfTestCmd_GetDlFreqV7 {
  uint16_t band;
  uint32_t ulFreq;
  uint8_t puschOpMode;
  uint16_t txRoute;
} NRfTestCmd_GetDlFreqV7;

typedef struct NRfTestResult_GetDlFreqV7 {
  uint32_t status;  // of layer 1: 0 when all went well
  uint32_t dlFreq;
} NRfTestResult_GetDlFreqV7;

typedef struct NRfTestCmd_TRX_Updt_ReqParam {
  uint8_t opMode;  // what is updated: 0 a PUSCH transmission, 1 a mixed reception
  union {
    uint16_t puschUpdt[5];
    uint16_t mixRxUpdt[5];
  } updtInput;
} NRfTestCmd_TRX_Updt_ReqParam;

// The first stops the running test, the second resets the target's test counters.
VELK_API VELK_RESULT VELK_NRf_TestStop_V7_r(int handle, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_NRf_ResetCounter_r(int handle, uint32_t ms_timeout);

// `status` gets that of layer 1: 0 when the transmission has started.
VELK_API VELK_RESULT VELK_NRf_TxPusch_V7_r(int handle, uint32_t ms_timeout,
                                           const NRfTestCmd_StartPuschTxCaV7* req,
                                           uint32_t* status);
VELK_API VELK_RESULT VELK_NRf_TxPusch_V8(int handle, uint32_t ms_timeout,
                                         const NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam* req,
                                         uint32_t* status);

// The downlink frequency that goes with an uplink. With a status other than 0 the result is
// VELK_FAILED; the record is filled then too.
VELK_API VELK_RESULT VELK_NRf_GetPuschTxDLFreq_V7_r(int handle, uint32_t ms_timeout,
                                                    const NRfTestCmd_GetDlFreqV7* req,
                                                    NRfTestResult_GetDlFreqV7* cnf);
VELK_API VELK_RESULT VELK_NRf_TrxCfgUpdateCfg_r(int handle, uint32_t ms_timeout,
                                                NRfTestCmd_TRX_Updt_ReqParam* req);

#endif
