// What the NR radio receives below 6 GHz. A spacing of subcarriers (scs) is one of NRfScs.
#ifndef VELK_NR_RX_H
#define VELK_NR_RX_H

#include "velk/rf_en.h"

// --- Mixed reception: levels and blocks, perhaps while it transmits

typedef struct NRfTestCmd_StartMixRxCaV7 {
  uint8_t startMixRxOpMode;
  union {
    struct {
      uint8_t reserved[76];
    } normalRsrpRsrqCmd;  // modes 0 and 2
    struct {
      uint8_t reserved1[8];
      uint32_t trxScs;
      uint8_t reserved2[64];
    } forceRsrpRsrqCmd;  // 1 and 3
  } mixRxInput;
} NRfTestCmd_StartMixRxCaV7;

// Ten measurements on each of four paths.
typedef struct NRfTestResult_GetMixRxReportV7 {
  uint8_t measRptCnt;
  int16_t rssi[4][10];
  int16_t rsrp[4][10];
  uint32_t crcOK_cnt;
  uint32_t crcNG_cnt;
} NRfTestResult_GetMixRxReportV7;

// The result of such a step in a list.
typedef struct NRfTestResult_StartMixRxWithReport_CnfParam {
  uint32_t l1cStatus;
  NRfTestResult_GetMixRxReportV7 report;
} NRfTestResult_StartMixRxWithReport_CnfParam;

// VELK_FAILED for another mode, and when the status of layer 1 isn't 0.
VELK_API VELK_RESULT VELK_NRf_StartMixRx_V7_r(int handle, uint32_t ms_timeout,
                                              const NRfTestCmd_StartMixRxCaV7* req,
                                              uint32_t* status);
VELK_API VELK_RESULT VELK_NRf_GetMixRxReport_V7_r(int handle, uint32_t ms_timeout,
                                                  NRfTestResult_GetMixRxReportV7* report);
VELK_API VELK_RESULT VELK_NRf_SetRxDefaultAntMask_r(int handle, uint32_t ms_timeout,
                                                    uint8_t ant_mask);

// --- Sensitivity. With enableDebugMsg the target also sends its samples, which go into the trace.
// The status in a result is the target's: the library doesn't judge it.

typedef struct NRfTestCmdSensitivityQueryReqParam {
  uint8_t reserved1[14];
  uint8_t enableDebugMsg;
  uint8_t reserved2[9];
} NRfTestCmdSensitivityQueryReqParam;
typedef NRfTestCmdSensitivityQueryReqParam NRfTestCmd_SensitivityQuery_ReqParam;

typedef struct NRfTestCmd_SensitivityQueryEx_ReqParam {
  uint8_t reserved1[14];
  uint8_t enableDebugMsg;
  uint8_t reserved2;
  uint32_t bandwidth;
  uint32_t scs;
  uint8_t reserved3[20];
} NRfTestCmd_SensitivityQueryEx_ReqParam;

typedef struct NRfTestCmdSensitivityQueryCnfParam {
  int32_t status;
  uint8_t rxAntMask;
  int32_t snr[2];
  int16_t sen[2];
} NRfTestCmdSensitivityQueryCnfParam;
typedef NRfTestCmdSensitivityQueryCnfParam NRfTestCmd_SensitivityQuery_CnfParam;

typedef struct NL1TSTCmd_DumpSnrJudgement_ReqParam {
  uint16_t band;
  uint16_t rxRoute;
  uint32_t dlFreq;
  uint8_t rxAntMask;
  uint32_t dlBandwidth;
  uint32_t scs;
} NL1TSTCmd_DumpSnrJudgement_ReqParam;

typedef struct NL1TSTCmd_DumpSnrJudgement_CnfParam {
  uint32_t status;
  int32_t snr[2];
} NL1TSTCmd_DumpSnrJudgement_CnfParam;

typedef RfIqDump NL1TSTCmd_DumpSnrJudgement_CnfPdu;

VELK_API VELK_RESULT VELK_NRf_StartSensRx_V7_r(int handle, uint32_t ms_timeout,
                                               const NRfTestCmd_SensitivityQuery_ReqParam* req,
                                               NRfTestCmd_SensitivityQuery_CnfParam* cnf);
VELK_API VELK_RESULT VELK_NRf_StartSensRxEx_V7_r(int handle, uint32_t ms_timeout,
                                                 const NRfTestCmd_SensitivityQueryEx_ReqParam* req,
                                                 NRfTestCmd_SensitivityQuery_CnfParam* cnf);
VELK_API VELK_RESULT VELK_NRf_DumpSnrJudgement_V7_r(int handle, uint32_t ms_timeout,
                                                    const NL1TSTCmd_DumpSnrJudgement_ReqParam* req,
                                                    NL1TSTCmd_DumpSnrJudgement_CnfParam* cnf,
                                                    NL1TSTCmd_DumpSnrJudgement_CnfPdu* pdu);

#endif
