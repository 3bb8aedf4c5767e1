// Test transmissions of the LTE radio. VELK_ERf_StopTestMode (velk/lte/settings.h) ends them.
// Later generations of targets have commands of their own.
#ifndef VELK_LTE_TX_H
#define VELK_LTE_TX_H

#include "velk/rf_types.h"

typedef struct ERfTestCmdPuschTx {
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint16_t ulFrequency;
  uint16_t cellId;
  int16_t afcdac;
  uint8_t ulBandwidth;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txPwrMode;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
  int16_t bbBackoff;
  uint8_t rfGain;
  uint8_t paMode;
  uint8_t paVcc;
  uint8_t vm0;
  uint8_t vm1;
  uint8_t enableCsr;
  uint16_t dlFrequency;
} ERfTestCmdPuschTx;

typedef struct ERfTestCmdPucchTx {
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint16_t ulFrequency;
  uint16_t cellId;
  int16_t afcdac;
  uint8_t ulBandwidth;
  uint8_t format;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
} ERfTestCmdPucchTx;

typedef struct ERfTestCmdPrachTx {
  uint8_t band;
  uint16_t ulFrequency;
  uint16_t cellId;
  int16_t afcdac;
  uint8_t configIndex;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
} ERfTestCmdPrachTx;

typedef struct ERfTestCmdSrsTx {
  uint8_t band;
  uint8_t duplexMode;
  uint16_t ulFrequency;
  uint16_t cellId;
  int16_t afcdac;
  uint8_t tddCsSrsBwCfg;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
} ERfTestCmdSrsTx;

typedef struct ERfTestCmdAfcSingleToneTx {
  uint8_t duplexMode;
  uint8_t band;
  uint16_t ulFrequency;
  uint8_t capid;
  int16_t afcdac;
  uint8_t afcDataType;
  int16_t txPowerValue;
} ERfTestCmdAfcSingleToneTx;

typedef struct ERfTestCmdTpcSingleToneTx {
  uint8_t duplexMode;
  uint8_t band;
  uint16_t ulFrequency;
  uint8_t bandwidth;
  int16_t ulFrequencyOffset;
  int16_t afcdac;
  uint8_t afcDataType;
  int16_t txPowerValue;
  uint8_t txCloseLoopDisbl;
  uint8_t pa_mode;
} ERfTestCmdTpcSingleToneTx;

typedef struct ERfTestCmdSetTpcPaGain {
  uint8_t band;
  int16_t txPaGain[8];
} ERfTestCmdSetTpcPaGain;

VELK_API VELK_RESULT VELK_ERf_TxPusch(const ERfTestCmdPuschTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxPusch_r(int handle, const ERfTestCmdPuschTx* cmd,
                                        uint32_t ms_timeout);
// The same with the status of layer 1, which may be null. It is 0 when all went well, and also
// given when the target refuses.
VELK_API VELK_RESULT VELK_ERf_StartTraditionalTxNSFT(const ERfTestCmdPuschTx* cmd,
                                                     uint32_t ms_timeout, uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_StartTraditionalTxNSFT_r(int handle, const ERfTestCmdPuschTx* cmd,
                                                       uint32_t ms_timeout, uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_TxPucch(const ERfTestCmdPucchTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxPucch_r(int handle, const ERfTestCmdPucchTx* cmd,
                                        uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxPrach(const ERfTestCmdPrachTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxPrach_r(int handle, const ERfTestCmdPrachTx* cmd,
                                        uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxSrs(const ERfTestCmdSrsTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxSrs_r(int handle, const ERfTestCmdSrsTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_AfcSingleToneTx(const ERfTestCmdAfcSingleToneTx* cmd,
                                              uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_AfcSingleToneTx_r(int handle, const ERfTestCmdAfcSingleToneTx* cmd,
                                                uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ApcSingleToneTx(const ERfTestCmdTpcSingleToneTx* cmd,
                                              uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ApcSingleToneTx_r(int handle, const ERfTestCmdTpcSingleToneTx* cmd,
                                                uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_UpdateRunTimePaGains(const ERfTestCmdSetTpcPaGain* gains,
                                                   uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_UpdateRunTimePaGains_r(int handle,
                                                     const ERfTestCmdSetTpcPaGain* gains,
                                                     uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetPowerDectorValue(uint32_t ms_timeout, int16_t* value);
VELK_API VELK_RESULT VELK_ERf_GetPowerDectorValue_r(int handle, uint32_t ms_timeout,
                                                    int16_t* value);

#endif
