// Test transmissions of LTE radios whose front end has routes: the second generation and later.
//
// All carriers of a request are sent, whatever its count of them says. Where a function has the
// status of layer 1, that is 0 when all went well, and also given when the target refuses.
// VELK_INTERNAL_DB_ERROR when the target lacks a member of the request, but for the two AFC tones.
#ifndef VELK_LTE_TX_ROUTES_H
#define VELK_LTE_TX_ROUTES_H

#include "velk/types.h"

// --- Second generation

typedef struct ERfTestCmdAfcSingleToneTxV2 {
  uint16_t band;
  uint16_t routeidx;
  uint16_t tx_path_sel_bitmap;
  uint16_t ulFrequency;
  uint8_t capid;
  uint16_t afcdac;
  int32_t afcDataType;
  uint16_t txPowerValue;
} ERfTestCmdAfcSingleToneTxV2;

typedef struct ERfTestCmdTpcSingleToneTxV2 {
  uint16_t band;
  uint16_t txRoute;
  uint16_t tx_path_sel_bitmap;
  uint8_t cc_num;
  uint16_t ulFrequency[2];
  int32_t ulFrequencyOffset;
  uint16_t afcdac;
  uint32_t tx_bw[2] VELK_LOW_BYTES;
  uint32_t pga_mode VELK_LOW_BYTES;
  uint16_t txPowerValue;
  uint32_t afcDataType VELK_LOW_BYTES;
} ERfTestCmdTpcSingleToneTxV2;

typedef struct ERfPuschCarrierV2 {
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint16_t ulFrequency;
  uint16_t cellId;
  uint8_t ulBandwidth;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
  uint8_t txPwrMode;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
  int16_t bbBackoff;
  uint8_t rfGain;
  uint8_t paMode;
  uint8_t paVcc;
  uint8_t vm0;
  uint8_t vm1;
  uint16_t txRoute;
  uint8_t enableMultiCluster;
  uint8_t multiClusterVrbStart;
  uint8_t multiClustervrbLength;
  uint8_t enableCsr;
  uint16_t dlFrequency;
  uint16_t txPathSelBitmap;
} ERfPuschCarrierV2;

typedef struct ERfTestCmdPuschTxV2 {
  uint8_t ulCCNum;
  int16_t afcdac;
  ERfPuschCarrierV2 puschTxParam[2];
} ERfTestCmdPuschTxV2;

typedef struct ERfTestCmdPucchTxV2 {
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
  uint16_t txRoute;
  uint16_t txPathSelBitmap;
} ERfTestCmdPucchTxV2;

typedef struct ERfSrsCarrierV2 {
  uint8_t band;
  uint8_t duplexMode;
  uint16_t ulFrequency;
  uint16_t cellId;
  uint8_t tddCsSrsBwCfg;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
  uint16_t txRoute;
  uint16_t txPathSelBitmap;
} ERfSrsCarrierV2;

typedef struct ERfTestCmdSrsTxV2 {
  uint8_t ulCCNum;
  int16_t afcdac;
  ERfSrsCarrierV2 srsTxParam[2];
} ERfTestCmdSrsTxV2;

typedef struct ERfTestCmdPrachTxV2 {
  uint8_t band;
  uint16_t ulFrequency;
  uint16_t cellId;
  int16_t afcdac;
  uint8_t configIndex;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
  uint16_t txRoute;
  uint16_t txPathSelBitmap;
} ERfTestCmdPrachTxV2;

typedef struct ERfTestCmd_FhcAfcTxCal_ReqParam {
  uint16_t band;
  uint16_t ulFrequency;
  int16_t txPowerValue;
} ERfTestCmd_FhcAfcTxCal_ReqParam;

typedef struct ERfTestCmd_FhcAfcTxCal_CnfParam {
  uint16_t used_cap_id_array[32];
} ERfTestCmd_FhcAfcTxCal_CnfParam;

VELK_API VELK_RESULT VELK_ERf_AfcSingleToneTx_V2(uint32_t ms_timeout,
                                                 const ERfTestCmdAfcSingleToneTxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_AfcSingleToneTx_V2_r(int handle, uint32_t ms_timeout,
                                                   const ERfTestCmdAfcSingleToneTxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_TpcSingleToneTx_V2(uint32_t ms_timeout,
                                                 const ERfTestCmdTpcSingleToneTxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_TpcSingleToneTx_V2_r(int handle, uint32_t ms_timeout,
                                                   const ERfTestCmdTpcSingleToneTxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_TxPusch_V2(uint32_t ms_timeout, const ERfTestCmdPuschTxV2* cmd,
                                         uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_TxPusch_V2_r(int handle, uint32_t ms_timeout,
                                           const ERfTestCmdPuschTxV2* cmd, uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_TxPucch_V2(uint32_t ms_timeout, const ERfTestCmdPucchTxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_TxPucch_V2_r(int handle, uint32_t ms_timeout,
                                           const ERfTestCmdPucchTxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_TxPrach_V2(uint32_t ms_timeout, const ERfTestCmdPrachTxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_TxPrach_V2_r(int handle, uint32_t ms_timeout,
                                           const ERfTestCmdPrachTxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_TxSrs_V2(uint32_t ms_timeout, const ERfTestCmdSrsTxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_TxSrs_V2_r(int handle, uint32_t ms_timeout,
                                         const ERfTestCmdSrsTxV2* cmd);
// A tone that hops over the crystal's capacitors, to calibrate the AFC.
VELK_API VELK_RESULT VELK_ERf_FhcAfcTxCal(uint32_t ms_timeout,
                                          const ERfTestCmd_FhcAfcTxCal_ReqParam* req,
                                          ERfTestCmd_FhcAfcTxCal_CnfParam* result);
VELK_API VELK_RESULT VELK_ERf_FhcAfcTxCal_r(int handle, uint32_t ms_timeout,
                                            const ERfTestCmd_FhcAfcTxCal_ReqParam* req,
                                            ERfTestCmd_FhcAfcTxCal_CnfParam* result);

// --- Fifth generation

typedef struct ERfPuschCarrierV5 {
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint16_t ulFrequency;
  uint16_t cellId;
  uint8_t ulBandwidth;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
  uint16_t txRoute;
  uint8_t enableMultiCluster;
  uint8_t vrbStart2;
  uint8_t vrbLength2;
  uint8_t enableCsr;
  uint16_t dlFrequency;
} ERfPuschCarrierV5;

typedef struct ERfTestCmd_StartPuschTxCaV5_ReqParam {
  uint8_t ulCCNum;
  int16_t afcdac;
  uint8_t isforcemode;
  ERfPuschCarrierV5 puschTxParam[3];
} ERfTestCmd_StartPuschTxCaV5_ReqParam;

typedef struct ERfSrsCarrierV5 {
  uint8_t band;
  uint8_t duplexMode;
  uint16_t ulFrequency;
  uint16_t cellId;
  uint8_t tddCsSrsBwCfg;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
  uint16_t txRoute;
} ERfSrsCarrierV5;

typedef struct ERfTestCmd_StartSrsTxCaV5_ReqParam {
  uint8_t ulCCNum;
  uint16_t afcdac;
  ERfSrsCarrierV5 srsTxParam[3];
} ERfTestCmd_StartSrsTxCaV5_ReqParam;

typedef struct ERfTestCmdTxCfgUpdt {
  uint8_t chg_bitmap;
  uint16_t txRoute;
  int16_t txPowerValue;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
} ERfTestCmdTxCfgUpdt;

VELK_API VELK_RESULT VELK_ERf_TxPusch_V5(uint32_t ms_timeout,
                                         const ERfTestCmd_StartPuschTxCaV5_ReqParam* req,
                                         uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_TxPusch_V5_r(int handle, uint32_t ms_timeout,
                                           const ERfTestCmd_StartPuschTxCaV5_ReqParam* req,
                                           uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_TxSrs_V5(uint32_t ms_timeout,
                                       const ERfTestCmd_StartSrsTxCaV5_ReqParam* req);
VELK_API VELK_RESULT VELK_ERf_TxSrs_V5_r(int handle, uint32_t ms_timeout,
                                         const ERfTestCmd_StartSrsTxCaV5_ReqParam* req);
// Changes a transmission that is running.
VELK_API VELK_RESULT VELK_ERf_TxCfgUpdate(uint32_t ms_timeout, const ERfTestCmdTxCfgUpdt* req);
VELK_API VELK_RESULT VELK_ERf_TxCfgUpdate_r(int handle, uint32_t ms_timeout,
                                            const ERfTestCmdTxCfgUpdt* req);

// --- Seventh generation

typedef struct ERfTestCmdSfftPuschTxParamV7 {
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint16_t ulFrequency;
  uint8_t ulBandwidth;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
  int16_t txPowerValue;
  uint8_t networkSelection;
  bool txCloseLoopDisbl;
  bool amprEnbl;
  uint16_t txRoute;
  uint8_t enableMultiCluster;
  uint8_t vrbStart2;
  uint8_t vrbLength2;
  uint16_t syncRoute;
  uint8_t syncBand;
  uint16_t syncFreq;
  uint8_t syncRxMask;
} ERfTestCmdSfftPuschTxParamV7;

typedef struct ERfTestCmd_StartSfftPuschTxV7_ReqParam {
  uint8_t ulCCNum;
  bool isforcemode;
  ERfTestCmdSfftPuschTxParamV7 puschTxParam[3];
} ERfTestCmd_StartSfftPuschTxV7_ReqParam;

// Succeeds when the target has taken the request, whatever the status is.
VELK_API VELK_RESULT VELK_ERf_TxSfftPusch_V7_r(int handle, uint32_t ms_timeout,
                                               const ERfTestCmd_StartSfftPuschTxV7_ReqParam* req,
                                               uint32_t* l1_status);

#endif
