// How weak a signal the LTE radio can receive. The status in a result is the target's: the library
// doesn't judge it. With enableDebugMsg the target also sends its samples, which go into the trace.
#ifndef VELK_LTE_SENSITIVITY_H
#define VELK_LTE_SENSITIVITY_H

#include "velk/rf_en.h"

typedef struct ERfTestCmdSensitivityQueryReqParam {
  uint8_t band;
  uint16_t dlFrequency;
  uint16_t rxRoute;
  uint8_t rxAntMask;
  int16_t txPowerValue;
  uint8_t enableDebugMsg;
  uint8_t bandwidth;
  uint8_t txRbStart;
  uint8_t txRLbength;
  uint8_t txMcsMode;
} ERfTestCmdSensitivityQueryReqParam;
typedef ERfTestCmdSensitivityQueryReqParam ERfTestCmd_SensitivityQuery_ReqParam;

typedef struct ERfTestCmd_SensitivityQueryEx_ReqParam {
  uint8_t band;
  uint16_t dlFrequency;
  uint16_t rxRoute;
  uint8_t rxAntMask;
  int16_t txPowerValue;
  uint8_t enableDebugMsg;
  uint8_t bandwidth;
  uint8_t txRbStart;
  uint8_t txRbLength;
  uint8_t txMcsMode;
  uint8_t networkSelection;
  bool txCloseLoopDisbl;
  bool amprEnbl;
  int16_t dlPower;
} ERfTestCmd_SensitivityQueryEx_ReqParam;

typedef struct ERfTestCmdSensitivityQueryCnfParam {
  uint8_t status;
  uint8_t rxAntMask;
  uint8_t reserved[3];
  int32_t snr[2];
  int16_t sen[2];
} ERfTestCmdSensitivityQueryCnfParam;
typedef ERfTestCmdSensitivityQueryCnfParam ERfTestCmd_SensitivityQuery_CnfParam;

typedef struct ERfTestCmd_DumpSnrJudgement_ReqParam {
  uint8_t band;
  uint16_t dlFrequency;
  uint16_t rxRoute;
  uint8_t rxAntMask;
  uint8_t bandwidth;
} ERfTestCmd_DumpSnrJudgement_ReqParam;

typedef struct ERfTestCmd_DumpSnrJudgement_CnfParam {
  uint8_t status;
  int32_t snr[2];
} ERfTestCmd_DumpSnrJudgement_CnfParam;

typedef RfIqDump ERfTestCmd_DumpSnrJudgement_CnfPdu;

VELK_API VELK_RESULT VELK_ERf_StartSensRx_V7_r(int handle, uint32_t ms_timeout,
                                               const ERfTestCmd_SensitivityQuery_ReqParam* req,
                                               ERfTestCmd_SensitivityQuery_CnfParam* cnf);
VELK_API VELK_RESULT VELK_ERf_StartSensRxEx_V7_r(int handle, uint32_t ms_timeout,
                                                 const ERfTestCmd_SensitivityQueryEx_ReqParam* req,
                                                 ERfTestCmd_SensitivityQuery_CnfParam* cnf);
VELK_API VELK_RESULT VELK_ERf_DumpSnrJudgement_V7_r(int handle, uint32_t ms_timeout,
                                                    const ERfTestCmd_DumpSnrJudgement_ReqParam* req,
                                                    ERfTestCmd_DumpSnrJudgement_CnfParam* cnf,
                                                    ERfTestCmd_DumpSnrJudgement_CnfPdu* pdu);

#endif
